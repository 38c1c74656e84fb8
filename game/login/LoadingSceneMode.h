// Every change of scene after the login: a loading view stands while the old scene goes and the new one comes; then the
// garage or the race takes over.
#pragma once

#include <memory>
#include <string>

#include "game/core/Game.h"
#include "game/core/GameMode.h"
#include "game/core/Singleton.h"

namespace engine {
class Scene;
class SceneLoad;
class Slider;
class Text;
}  // namespace engine

class LoadingSceneMode final : public Singleton<LoadingSceneMode>, public GameMode {
public:
    static void Describe(ClassDescription<LoadingSceneMode>& about);

    static void LoadScene(const std::string& sceneName);
    void Enter() override;
    void Update() override {}
    void Exist() override;

    void ShowLoadingView();  ///< also while a race is built anew in the scene that stands
    static bool SceneLoaded() { return bSceneLoaded; }
    float GetSceneLoadingProgress() const;  ///< 0 .. 1
    void ChangeLoadingSceneTips();          ///< each frame of the loading view
    /// What the race is being set up with; the time since the last text goes to the log.
    static void SetLoadingText(const std::string& text);

private:
    void LoadSceneInteral();
    void ShowPVELoadingView();
    void BeginTips();
    Routine EnterActiveScene();
    Routine ReplaceScene();
    void OnSceneLoaded(Scene& scene);
    void EnterRace(const std::string& scene);
    static int TakeStepTime();  ///< ms since the last mark

    static inline bool bSceneLoaded = false;
    RoutineHandle change;
    std::shared_ptr<SceneLoad> async;
    Ref<Text> txtProgress, txtTips;
    float curTime = 0;  ///< s until the next tip
    double lastUpdateRealTime = 0;
    int curId = 0;
    static inline int timeDeltaInRaceInit = 0;  ///< ms since the start of the program, at the last mark
};

/// On the loading view: how far the load is.
class LoadingUpdate final : public Component {
public:
    static void Describe(ClassDescription<LoadingUpdate>&) {}
    void OnCreate() override;
    void OnFrame() override;

private:
    Ref<Text> txtProgress;
    Ref<Slider> sliderProgress;
};

/// On the loading view of a campaign's stage.
class PVELoadingUpdate final : public Component {
public:
    static void Describe(ClassDescription<PVELoadingUpdate>& about);
    void SetSliderValue(float value);
    void OnCreate() override;
    void OnFrame() override;

private:
    Ref<Text> txtTips;
    Ref<Slider> sliderProgress;
};
