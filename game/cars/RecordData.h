// What a record keeps of each car: a track of frames, stored only when something happened.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/core/DateTime.h"
#include "game/core/Game.h"
#include "game/physics/CarDataDefine.h"

class BaseCar;
class CarDriveBase;

struct RecordData {
    /// The driving state that a replay needs beyond the pose.
    struct PhyData {
        float carMaxSteeringAngle = 0, carSteeringAngle = 0, carNitroVolumeRemain = 0;
        int carEjectingNitroLevel = 0;
        float curRotSpeed = 0;
        CarRunningState carRunningState{};
        bool needBlendOnNitroStopDrifting = false, needWaitReleaseHandbrake = false;
        float carLandingDeltaSpeed = 0;  ///< km/h lost on the last landing; of the player's car only
    };

    bool HasInputChanged(const CarDriveBase& input) const;
    void CollectCarDataToRecord(CarDriveBase& input);
    void CollectCarPhyDataToRecord(CarDriveBase& input);
    void SetRecordDataToCar(CarDriveBase& input) const;
    void SetRecordInputStateToCar(CarDriveBase& input) const;
    void SetRecordPhyDataToCar(CarDriveBase& input) const;
    bool NeedSyncTrans() const { return carState & 0x01; }

    static constexpr int sInstSize = 112;  ///< bytes, for the statistics

    int frameID = -1;    ///< of the race; 0 for the frame at the end of the race
    int recordTime = 0;  ///< ms since recording started
    int index = 0;       ///< place in the track
    uint8_t carState = 0, inputState = 0;
    float currentDrivingDistance = 0;
    Vector3 currentCarVelocity, carPostion;
    Quaternion rotate, rotChassis;
    PhyData phyData;
};

struct RecordFrames {
    void ApplyLookToCar(BaseCar& car) const;  ///< name and paint
    /// Gives a ghost the tuning that the recorded player's car had.
    void ApplyRecordDataToCar(BaseCar& car) const;

    static constexpr const char* unnamed = "player";  ///< what files call the game's own drivers
    std::string carName;
    int carIndex = 0;             ///< the car's place in its race
    int lastFullSyncFrameID = 0;  ///< race frame of the last forced capture
    int carId = 0;
    int carType = 0;  ///< the CAR_TYPE that replays it
    uint8_t material = 0, color = 0, skinBody = 0, glass = 0, cover = 0, spoiler = 0, wheel = 0;
    std::vector<std::unique_ptr<RecordData>> framsRecordData;
    std::vector<int> frameIDList;
    OrderedMap<int, uint32_t> netCarProperties;
};

/// A record that the player keeps in a file.
struct RecordFileData {
    static void Describe(ClassDescription<RecordFileData>& about);
    std::string GetRecordDateString() const { return recordDate.Format("yyyy/MM/dd HH:mm"); }

    std::string fileName;
    DateTime recordDate;  ///< when the race ended
    std::string sceneName;
    int index = 0;
};
