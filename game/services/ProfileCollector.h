// Writes "ProfileData.txt" in the data folder, anew at every start: the device, how long each step of a loading took, and
// how smoothly the races ran.
#pragma once

#include <string>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

class ProfileCollector final : public Singleton<ProfileCollector> {
public:
    static void Describe(ClassDescription<ProfileCollector>& about);
    static const std::shared_ptr<ProfileCollector>& Instance() { return instance(); }

    void Start();   ///< creates the file
    void Update();  ///< once per frame

    void WriteLog(const std::string& info);
    void WriteLogOnStartLoading(const std::string& info, const std::string& targteSceneName);
    void WriteLogOnStepLoading(const std::string& info);  ///< with the time since the last step
    void WriteLogOnStopLoading(const std::string& info);

    // frame rates of the current race; -1 while there is none
    float MaxFps() const { return maxFps; }
    float MinFps() const { return minFps; }
    float AvgFps() const { return avgFps; }
    int Lower10Count() const { return lower10Count; }
    int Lower24Count() const { return lower24Count; }

private:
    void UpdateFPS();
    void ResetFPS();
    void CollectMemory();
    std::string MemoryText() const;
    std::string RaceText() const;
    std::string StepText(const std::string& info);

    std::string fullPath, sceneName;
    bool isFileExist = false;
    bool canCollectFps = false;  ///< from the end of the first loading on
    float memMonoHeap = 0, memMonoUsed = 0, memTotalReserved = 0, memUnusedReserved = 0;  ///< MB
    float fps = 0, maxFps = 0, minFps = 0, avgFps = 0, totalTime = 0, totalFPS = 0;
    int totalFrameCount = 0, lower10Count = 0, lower24Count = 0;
    double startLoadingTime = 0, lastTagTime = 0;  ///< s since start
};

/// Starts the profiling log and feeds it, once per frame.
class LoggerPanel final : public Component {
public:
    void OnStart() override;
    void OnFrame() override;
};
