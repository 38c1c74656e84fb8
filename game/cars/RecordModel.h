// The race recorder, and the record in memory that replays and ghosts drive from. A race that replays nothing empties it
// at its start; the result screen can save it.
//
// Its bodies lie in two sources: RecordModel.cpp (capture and look-up) and RecordModel_Files.cpp.
#pragma once

#include "game/cars/RecordData.h"
#include "game/core/DateTime.h"
#include "game/core/Singleton.h"

namespace engine {
class ByteReader;
}
struct RecordFileData;

class RecordModel final : public Singleton<RecordModel> {
public:
    enum class RecordOperation { eNone = 0, eSyncInput = 1, eSyncInputAndTrans = 2 };
    static constexpr int RECORD_FILE_VERSION = 3;

    // capture
    void StartRecord(int stage);  ///< of the campaign; -1 for none
    bool IsStartRecord() const { return isStartRecord; }
    void StopRecord(bool bRaceModel);
    void RecordPlayerData(BaseCar& car, int nFrame, int carIndex);
    void RecordRecordPlayerData(BaseCar& car, int nFrame, int carIndex);  ///< a replayed car, to compare with its race
    void RecordPlayerRaceOver(BaseCar& car, int carIndex);
    RecordOperation CheckRecordOperation(const RecordData* lastRD, BaseCar& car, int frame, int carIndex, bool bRecord);
    const RecordData* GetLatestRecord(int carIndex) const;
    void RefreshRecordTime() { recordTime = Elapsed(); }

    // the store of frames, reused from race to race
    void ResetCacheRecord();
    void Clear();

    // look-up; null when there is no such track or frame. Times in ms since the recorded race began
    const RecordData* GetRecordDataByFrame(int carIndex, int frame) const;
    const RecordData* GetRecordDataByTime(int carIndex, int time, int curRecordIndex) const;  ///< walks on from a frame
    const RecordData* GetRecordDataByTime(int carIndex, int time) const;
    const RecordData* GetRecordDataByIndex(int carIndex, int index) const;
    const RecordFrames* GetCarRecord(int carIndex) const;
    const RecordFrames* GetLocalCarRecFrames() const;
    void GetCarList(std::vector<int>& recordCars, std::vector<int>& recordCarsType, int& localIndex) const;
    bool IsRecordRaceEnd(float timeDelta) const { return timeDelta >= float(endRaceTime); }
    float RecordTime() const { return float(recordTime); }
    const std::string& SceneName() const { return sceneName; }
    int EndRaceTime() const { return endRaceTime; }  ///< ms
    int StageID() const { return stageId; }          ///< -1 for none
    DateTime FinishTime() const { return finishTime; }
    void SetFinishTime(DateTime time) { finishTime = time; }
    void GetRecordInfo() const;  ///< writes the statistics into the game configuration

    // files
    bool SaveRecord();
    bool SavePvpRecord();  ///< as the standard ghost of the race's map
    bool SaveRecordImpl(const std::string& fileName);
    bool LoadRecord(const std::string& fileName);
    bool LoadRecord(const RecordFileData& data);
    bool LoadEarliestRecord(const std::string& fileName);  ///< of the layout without tag and looks
    bool LoadRecordFromAssetBundle(const std::string& bundleName, const std::string& fileName);
    std::string GetFilename(const std::string& sPre) const;
    std::shared_ptr<RecordFileData> ToFileData() const;
    void SaveRecordText(bool modelRace);
    static std::string PlayerFileName();  ///< the player's name, fit for a file's name

    OrderedMap<int, std::shared_ptr<RecordFrames>> carsRecordFrames;  ///< by the car's place in its race
    bool recordTestData = false;  ///< replays are captured as well, and both are written as text

private:
    friend class Singleton<RecordModel>;

    int Elapsed() const;
    std::unique_ptr<RecordData> CreateRecordData();
    void RecycleRecordDatas();
    std::unique_ptr<RecordData> Capture(BaseCar& car, int frame);
    void SetRecordDataFrame(BaseCar& car, std::unique_ptr<RecordData> frameData);
    void SetRecordRecordDataFrame(BaseCar& car, std::unique_ptr<RecordData> frameData);
    enum class Layout { Earliest, Untagged, Tagged };
    static Layout LayoutOf(std::string_view bytes);
    bool LoadBytes(std::string_view bytes, Layout layout);
    bool ReadRecDataImpl(ByteReader& reader, Layout layout);  ///< false for a damaged record

    int curRecFileVersion = RECORD_FILE_VERSION;
    std::shared_ptr<RecordFrames> framesRecord;  ///< the replay to compare
    std::vector<std::unique_ptr<RecordData>> RecordDataPool;
    int recordTime = 0;
    bool isStartRecord = false;
    int endRaceTime = 0, beginRaceTime = 0;
    std::string sceneName;
    int stageId = -1;
    DateTime finishTime;
};
