#include "game/cars/RecordModel.h"

#include "engine/base/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarDriveBase.h"
#include "game/cars/CarDriveController.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/core/GameConfig.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarPhysicSystem.h"
#include "game/player/RacePlayerManager.h"

namespace {

constexpr size_t framesOfARace = 24000;  ///< what six cars leave in four laps, and some more

int NowInMilliseconds() { return int(Time::GameTime() * 1000); }

/// The kind that replays a car of the given kind.
int ReplayedKind(CAR_TYPE kind) {
    switch (kind) {
        case CAR_TYPE::Local: return int(CAR_TYPE::LocalRecordCar);
        case CAR_TYPE::AIRacer: return int(CAR_TYPE::AIRecordCar);
        case CAR_TYPE::Remote: return int(CAR_TYPE::RemoteRecordCar);
        case CAR_TYPE::NpcCar: return int(CAR_TYPE::NpcRecordCar);
        default: return 0;
    }
}

std::shared_ptr<RecordFrames> MakeTrack(BaseCar& car) {
    auto track = std::make_shared<RecordFrames>();
    const CarOutlookData& look = car.GetCarShowSystem()->OutlookData();
    track->material = uint8_t(look.materialType);
    track->color = uint8_t(look.maskColor);
    track->skinBody = uint8_t(look.bodySkin);
    track->glass = uint8_t(look.glassId);
    track->cover = uint8_t(look.coverId);
    track->spoiler = uint8_t(look.spoilerId);
    track->wheel = uint8_t(look.wheelId);
    track->carName = car.PlayerName;
    track->carIndex = car.RaceIndex;
    track->carId = car.CarId;
    track->carType = ReplayedKind(car.carType);
    return track;
}

void Append(RecordFrames& track, std::unique_ptr<RecordData> frame) {
    frame->index = int(track.framsRecordData.size());
    track.frameIDList.push_back(frame->index);
    track.framsRecordData.push_back(std::move(frame));
}

}  // namespace

// --- capture --------------------------------------------------------------------------------------------------------

int RecordModel::Elapsed() const { return NowInMilliseconds() - beginRaceTime; }

void RecordModel::StartRecord(int stage) {
    sceneName = Scenes::Active().Name();
    stageId = stage;
    recordTime = 0;
    beginRaceTime = NowInMilliseconds();
    isStartRecord = true;
}

void RecordModel::StopRecord(bool bRaceModel) {
    endRaceTime = Elapsed();
    Log::Info("StopRecord，endRaceTime=" + ToText(endRaceTime));
    isStartRecord = false;
    finishTime = DateTime::Now();
    if (recordTestData) SaveRecordText(bRaceModel);
}

std::unique_ptr<RecordData> RecordModel::Capture(BaseCar& car, int frame) {
    recordTime = Elapsed();
    auto data = CreateRecordData();
    data->frameID = frame;
    data->recordTime = recordTime;
    data->currentDrivingDistance = car.GetCarDrivingDistance();
    data->currentCarVelocity = car.GetCarVelocity();
    data->carPostion = car.Place().Position();
    data->rotate = car.Place().Rotation();
    return data;
}

void RecordModel::RecordPlayerData(BaseCar& car, int nFrame, int carIndex) {
    if (carIndex < 0) return;  // traffic: it drives by itself in a replay as well
    bool isForceModel = GameConfig::Instance()->useForceForCalculate;
    if (CheckRecordOperation(GetLatestRecord(carIndex), car, nFrame, carIndex, false) == RecordOperation::eNone &&
        !isForceModel)
        return;
    auto data = Capture(car, nFrame);
    if (isForceModel && car.CarPhxBehaviour)
        data->rotChassis = car.CarPhxBehaviour->CarPhysicSys().GetChassisRotation();
    data->CollectCarDataToRecord(*car.GetCarDrive());
    SetRecordDataFrame(car, std::move(data));
}

void RecordModel::RecordRecordPlayerData(BaseCar& car, int nFrame, int carIndex) {
    const RecordData* last =
        framesRecord && !framesRecord->framsRecordData.empty() ? framesRecord->framsRecordData.back().get() : nullptr;
    if (CheckRecordOperation(last, car, nFrame, carIndex, true) == RecordOperation::eNone) return;
    auto data = Capture(car, nFrame);
    data->CollectCarDataToRecord(*car.GetCarDrive());
    SetRecordRecordDataFrame(car, std::move(data));
}

void RecordModel::RecordPlayerRaceOver(BaseCar& car, int /*carIndex*/) {
    SetRecordDataFrame(car, Capture(car, 0));
    Log::Info("录像记录操作，time=" + ToText(recordTime));
}

RecordModel::RecordOperation RecordModel::CheckRecordOperation(const RecordData* lastRD, BaseCar& car, int frame,
                                                               int carIndex, bool bRecord) {
    if (!lastRD) return RecordOperation::eSyncInputAndTrans;
    RecordFrames* track = bRecord ? framesRecord.get() : carsRecordFrames.Find(carIndex)->get();
    const GameConfig::RecordOption& option = GameConfig::Instance()->syncOption;
    CarDynamicSystem& physics = *car.GetCarDynamicSystem();
    bool mustSync = (option.enableSyncOnCollision && physics.IsCarOnCollision()) ||
                    (option.enableSyncOnFrameGap && frame - track->lastFullSyncFrameID >= option.syncFrameGap) ||
                    (car.IsLocalCar && physics.DebugData().CommonCalcData.carSpeedKMHLostOnLanding > 0);
    if (mustSync) {
        track->lastFullSyncFrameID = frame;
        return RecordOperation::eSyncInputAndTrans;
    }
    bool isNewInput = lastRD->HasInputChanged(*car.GetCarDrive()) && car.GetCarDriveController()->active;
    return isNewInput ? RecordOperation::eSyncInputAndTrans : RecordOperation::eNone;
}

void RecordModel::SetRecordDataFrame(BaseCar& car, std::unique_ptr<RecordData> frameData) {
    auto& track = carsRecordFrames[car.RaceIndex];
    if (!track) {
        track = MakeTrack(car);
        if (car.CarNetInfo) car.CarNetInfo->GetCarProperties(track->netCarProperties);
    }
    Append(*track, std::move(frameData));
}

void RecordModel::SetRecordRecordDataFrame(BaseCar& car, std::unique_ptr<RecordData> frameData) {
    if (!framesRecord) framesRecord = MakeTrack(car);
    Append(*framesRecord, std::move(frameData));
}

const RecordData* RecordModel::GetLatestRecord(int carIndex) const {
    const RecordFrames* track = GetCarRecord(carIndex);
    return track && !track->framsRecordData.empty() ? track->framsRecordData.back().get() : nullptr;
}

// --- the store ------------------------------------------------------------------------------------------------------

std::unique_ptr<RecordData> RecordModel::CreateRecordData() {
    if (RecordDataPool.empty()) return std::make_unique<RecordData>();
    auto data = std::move(RecordDataPool.back());
    RecordDataPool.pop_back();
    *data = {};
    return data;
}

void RecordModel::RecycleRecordDatas() {
    for (auto& [index, track] : carsRecordFrames)
        for (auto& frame : track->framsRecordData) RecordDataPool.push_back(std::move(frame));
}

/// The memory for a whole race is fetched before it begins: fresh memory is slow, and a race would ask for it all the time.
void RecordModel::ResetCacheRecord() {
    RecycleRecordDatas();
    carsRecordFrames.Clear();
    while (RecordDataPool.size() < framesOfARace) RecordDataPool.push_back(std::make_unique<RecordData>());
}

void RecordModel::Clear() {
    RecordDataPool.clear();
    carsRecordFrames.Clear();
}

// --- look-up --------------------------------------------------------------------------------------------------------

const RecordFrames* RecordModel::GetCarRecord(int carIndex) const {
    auto track = carsRecordFrames.Find(carIndex);
    return track ? track->get() : nullptr;
}

const RecordData* RecordModel::GetRecordDataByFrame(int carIndex, int frame) const {
    if (const RecordFrames* track = GetCarRecord(carIndex))
        for (auto& data : track->framsRecordData)
            if (data->frameID == frame) return data.get();
    return nullptr;
}

const RecordData* RecordModel::GetRecordDataByTime(int carIndex, int time, int curRecordIndex) const {
    const RecordFrames* track = GetCarRecord(carIndex);
    int count = track ? int(track->framsRecordData.size()) : 0;
    if (curRecordIndex < 0 || curRecordIndex >= count - 1) return nullptr;
    int index = curRecordIndex;
    while (index + 1 < count && track->framsRecordData[index + 1]->recordTime <= time + 5) ++index;
    return track->framsRecordData[index].get();
}

const RecordData* RecordModel::GetRecordDataByTime(int carIndex, int time) const {
    const RecordFrames* track = GetCarRecord(carIndex);
    if (!track || track->framsRecordData.size() < 2) return nullptr;
    auto& frames = track->framsRecordData;
    for (size_t i = 1; i < frames.size(); ++i)
        if (frames[i]->recordTime > time) return frames[i - 1].get();
    return frames.back().get();
}

const RecordData* RecordModel::GetRecordDataByIndex(int carIndex, int index) const {
    const RecordFrames* track = GetCarRecord(carIndex);
    return track && index >= 0 && index < int(track->framsRecordData.size()) ? track->framsRecordData[index].get()
                                                                             : nullptr;
}

const RecordFrames* RecordModel::GetLocalCarRecFrames() const {
    for (auto& [index, track] : carsRecordFrames)
        if (track->carType == int(CAR_TYPE::LocalRecordCar)) return track.get();
    return nullptr;
}

void RecordModel::GetCarList(std::vector<int>& recordCars, std::vector<int>& recordCarsType, int& localIndex) const {
    localIndex = 0;
    std::vector<int> indices;
    for (auto& [index, track] : carsRecordFrames) indices.push_back(index);
    std::sort(indices.begin(), indices.end());
    for (size_t i = 0; i < indices.size(); ++i) {
        const RecordFrames& track = *GetCarRecord(indices[i]);
        recordCars.push_back(track.carId);
        recordCarsType.push_back(track.carType);
        if (track.carType == int(CAR_TYPE::LocalRecordCar)) localIndex = int(i);
    }
}

void RecordModel::GetRecordInfo() const {
    GameConfig::RecordOption& option = GameConfig::Instance()->syncOption;
    option.recordFrame = option.totalFrame = 0;
    for (auto& [index, track] : carsRecordFrames) {
        option.recordFrame += int(track->framsRecordData.size());
        option.totalFrame += int(track->frameIDList.size());
    }
    double size = double(option.totalFrame) * RecordData::sInstSize;
    if (size < 1024) option.recordMemSize = ToText(int(size)) + " (b)";
    else if (size < 1048576) option.recordMemSize = Fixed(size / 1024, 2) + " (kb)";
    else option.recordMemSize = Fixed(size / 1048576, 2) + " (mb)";
}
