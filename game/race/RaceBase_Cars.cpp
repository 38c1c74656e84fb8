// The cars of a race: creating them, putting them on the grid and ranking them.
#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/render/TextMesh.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarAIStrategy.h"
#include "game/cars/CarDriveBase.h"
#include "game/cars/RecordModel.h"
#include "game/cars/collision/CarCarCollision.h"
#include "game/cars/looks/CarEffectController.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/core/GameConfig.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/player/PlayerCars.h"
#include "game/player/PlayerInfo.h"
#include "game/player/RacePlayerManager.h"
#include "game/race/AllCarLoadOperation.h"
#include "game/race/ModuleSingleRace.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/race/TestStart.h"
#include "game/track/LapCollector.h"
#include "game/track/LevelManager.h"
#include "game/ui/UIManager.h"

namespace {

constexpr int fullField = 6;  ///< cars of a race; AI cars fill it up

/// Until every load has ended, those that failed included: the race then starts without their cars.
Routine WaitForAll(std::vector<RoutineHandle> loads) {
    for (RoutineHandle& load : loads)
        if (load.IsRunning()) co_await load;
}

void PaintCar(BaseCar& car, const std::array<int, 7>& look) {
    car.SetCarOutlook(look[0], look[1], look[2], look[3], look[4], look[5], look[6]);
}

BaseCar& CarOf(const Ref<SceneObject>& object) { return *object->GetComponent<BaseCar>(); }

/// The server adds what the parts of the player's car do to it.
void TakePartsFigures(BaseCar& car) {
    auto own = PlayerCars::GetCarPropByType(car.CarId);
    const auto* properties = own ? own->serverCarPropDic.Find(own->idCar) : nullptr;
    if (!properties) return;
    auto figures = std::make_shared<NetPlayerInfo>();
    for (auto& [id, value] : *properties) figures->SetCarProperty(id, uint32_t(value));
    car.SetCarDataFromNetwork(figures);
}

}  // namespace

// --- creating -------------------------------------------------------------------------------------------------------

Routine RaceBase::CreateCars() {
    NeedCreateCarCount = 0;
    auto operation = std::make_shared<AllCarLoadOperation>(3);
    // A started routine runs its first step at once: the player's car is counted before the AI cars fill the field.
    Run(CreateLocalCar(operation));
    Run(CreateAICars(operation));
    Run(CreateNPCCars(operation));
    co_await operation;
}

Routine RaceBase::CreateLocalCar(std::shared_ptr<AllCarLoadOperation> loadOperation) {
    ++NeedCreateCarCount;
    co_await BaseCar::CreateRaceCar(PlayerCars::CarType, CAR_TYPE::Local, [this](Ref<SceneObject> object) {
        BaseCar& car = CarOf(object);
        object->Place().SetPose({}, {});
        AddCarToList(car);
        AddCarToRankList(car);
        carObject = object;
        if (GameConfig::Instance()->UseNetWork) {
            std::array<int, 7> look;
            for (int slot = 0; slot < 7; ++slot) look[slot] = PlayerCars::GetSinglePart(slot);
            PaintCar(car, look);
            TakePartsFigures(car);
        }
        car.PlayerName = PlayerInfo::PlayerName();
        if (raceType == RaceType::eAutoTestGhostRace) car.EnableAutoDrive = true;
    });
    ++loadOperation->nCurrentCarsNum;
}

Routine RaceBase::CreateAICars(std::shared_ptr<AllCarLoadOperation> loadOperation) {
    if (levelMgr) {
        int count = std::clamp(fullField - NeedCreateCarCount, 0, int(levelMgr->lstAICars.size()));
        std::vector<RoutineHandle> loads;
        for (int i = 0; i < count; ++i)
            loads.push_back(Run(BaseCar::CreateRaceCar(levelMgr->lstAICars[i].carId, CAR_TYPE::AIRacer,
                                                       [this, i](Ref<SceneObject> object) {
                                                           if (levelMgr) SetUpAICar(*object, levelMgr->lstAICars[i]);
                                                       })));
        co_await WaitForAll(std::move(loads));
    }
    ++loadOperation->nCurrentCarsNum;
}

void RaceBase::SetUpAICar(SceneObject& carObj, LevelAICar& entry) {
    BaseCar& car = *carObj.GetComponent<BaseCar>();
    car.BornID = entry.bornId;
    if (entry.bornId >= 0 && entry.bornId < int(levelMgr->bornPoints.size())) {
        Transform& point = *levelMgr->bornPoints[entry.bornId];
        carObj.Place().SetLocalPosition(point.LocalPosition());
        carObj.Place().SetLocalRotation(point.LocalRotation());
    }
    if (entry.needRandomOutlook) car.GetCarShowSystem()->GetRandomCarPaint(entry.outLookIds);
    PaintCar(car, entry.outLookIds);
    Log::Info("【设置车辆外观】：random? :" + ToText(entry.needRandomOutlook));
    car.aiStrategy = std::make_shared<CarAIStrategy>();
    AddCarToRankList(car);
    AddCarToList(car);
}

Routine RaceBase::CreateNPCCars(std::shared_ptr<AllCarLoadOperation> loadOperation) {
    if (levelMgr) {
        std::vector<RoutineHandle> loads;
        for (const LevelNPCCar& entry : levelMgr->lstNPCCars) {
            auto park = [this, number = entry.npcId - 1](Ref<SceneObject> object) {
                if (!levelMgr || number < 0 || number >= int(levelMgr->npcPoints.size())) return;
                object->Place().SetParentKeepLocal(levelMgr->npcPoints[number].Get());
                object->Place().SetLocalPosition({});
                object->Place().SetLocalRotation({});
                CarOf(object).bIsRaceCar = false;
            };
            loads.push_back(Run(BaseCar::CreateRaceCar(entry.carId, CAR_TYPE::NpcCar, park)));
        }
        co_await WaitForAll(std::move(loads));
    }
    ++loadOperation->nCurrentCarsNum;
}

Routine RaceBase::CreateNetCars(std::shared_ptr<AllCarLoadOperation> loadOperation) {
    std::vector<RoutineHandle> loads;
    int place = -1;  // on the grid of an online race; every client must put everybody on the same one
    for (auto& [pdbid, npi] : RacePlayerManager::instance()->GetNetPlayerInfos()) {
        ++place;
        Log::Info("创建网络车辆：npi.modelId = " + ToText(npi->modelId));
        if (npi->car || npi->carResStatus != CarResStatus::UNKNOWN) continue;
        npi->carResStatus = CarResStatus::LOADING;
        ++NeedCreateCarCount;
        CAR_TYPE kind = npi->isLocalCar ? CAR_TYPE::Local : CAR_TYPE::Remote;
        loads.push_back(
            Run(BaseCar::CreateRaceCar(npi->modelId, kind, [this, npi = npi, place](Ref<SceneObject> object) {
                BaseCar& car = CarOf(object);
                if (IsNetworkControlRace()) car.BornID = place;
                if (npi->SystemPersonFlag) car.EnableAutoDrive = true;
                bool isAbsent = npi->PersonSID == 0 && !npi->SystemPersonFlag && !npi->isLocalCar;
                if (isAbsent) Log::Info("【网络车辆的serverId为0，状态置为不在线】,玩家名称为:" + npi->playerName);
                car.SetIsCarOffLine(isAbsent);
                object->Place().SetPose({}, {});
                if (npi->isLocalCar) carObject = object;
                AddCarToList(car);
                AddCarToRankList(car);
                if (npi->SystemPersonFlag) AddCar2AISet(car);
                npi->car = &car;
                npi->carResStatus = CarResStatus::LOADED;
                car.SetCarDataFromNetwork(npi);
                object->SetName(object->Name() + "_" + npi->playerName);
                if (npi->GetCarSkinLength() > 0) {
                    std::array<int, 7> look;
                    for (int slot = 0; slot < 7; ++slot) look[slot] = npi->GetCarSkinPart(slot);
                    PaintCar(car, look);
                }
                car.PlayerName = npi->playerName;
            })));
    }
    co_await WaitForAll(std::move(loads));
    RacePlayerManager::instance()->AllCarsLoaded = true;
    ++loadOperation->nCurrentCarsNum;
}

Routine RaceBase::CreateGhostCar(std::shared_ptr<AllCarLoadOperation> loadOperation, int carID, int recordIndex,
                                 int multiRecFramesID) {
    ++NeedCreateCarCount;
    co_await BaseCar::CreateRaceCar(
        carID, CAR_TYPE::GhostCar, [this, recordIndex, multiRecFramesID](Ref<SceneObject> object) {
            BaseCar& car = CarOf(object);
            car.IsGhostCar = true;
            car.BornID = recordIndex;
            car.MultiRecFramesID = multiRecFramesID;
            AddCarToList(car);
            AddCarToRankList(car);
            if (const RecordFrames* track = RecordModel::instance()->GetCarRecord(multiRecFramesID))
                track->ApplyLookToCar(car);
            if (GameConfig::Instance()->isAutoTest && !GameConfig::Instance()->UseNetWork) carObject = object;
        });
    ++loadOperation->nCurrentCarsNum;
}

// --- the grid -------------------------------------------------------------------------------------------------------

void RaceBase::PrepareCarsForStart() {
    std::erase_if(carList, [](auto& car) { return !car; });
    if (levelMgr) {
        Log::Info("设置车辆初始位置！");
        TakeStartSlots();
    }
    MakeNameLabels();
    for (auto& car : std::vector(carList)) {
        if (!car || !car->Owner().IsActive()) continue;
        if (&car->Owner() == carObject.Get()) localCarScript = car;
        if (car->GetCarCarCollision()) car->GetCarCarCollision()->Init();
    }
}

void RaceBase::TakeStartSlots() {
    // Cars without a slot come last and take what the others left.
    std::stable_sort(carList.begin(), carList.end(), [](auto& a, auto& b) { return a->BornID > b->BornID; });
    std::vector<bool> isTaken(levelMgr->bornPoints.size());
    size_t firstFree = 0;
    for (size_t i = 0; i < carList.size(); ++i) {
        BaseCar& car = *carList[i];
        if (car.BornID >= 0 && car.BornID < int(isTaken.size())) {
            if (isTaken[car.BornID] && car.IsAI())
                Log::Error("born point " + ToText(car.BornID) + " has exist other ai cars!");
        } else {
            while (firstFree < isTaken.size() && isTaken[firstFree]) ++firstFree;
            if (firstFree == isTaken.size()) {
                Log::Error("the level has no start slot left for " + car.Owner().Name());
                continue;
            }
            car.BornID = int(firstFree);
        }
        isTaken[car.BornID] = true;
        PutOnStartSlot(car, int(i));
    }
}

void RaceBase::PutOnStartSlot(BaseCar& car, int place) {
    if (car.GetCarDrive()) car.GetCarDrive()->Reset();
    if (car.GetCarEffectController()) car.GetCarEffectController()->SetAllEffectActive(false);
    car.StopDriftingAndNitro();
    if (Ref<Transform> point = levelMgr->bornPoints[car.BornID]) {
        car.ResetPhysicState(point->Position(), point->Rotation());
        if (car.CarPhxBehaviour) car.CarPhxBehaviour->ResetPhysicState(point->Position(), point->Rotation());
    }
    car.GetCarShowSystem()->UpdateFrame();
    levelMgr->CreateLineMesh(place);
}

void RaceBase::MakeNameLabels() {
    static constexpr Color teamColors[] = {
        {1, 1, 1, 1}, {0, 128 / 255.0f, 1, 1}, {1, 0, 0, 1}, {1, 235 / 255.0f, 4 / 255.0f, 1}};
    bool hasView = !!UIManager::instance()->GetUI("SingleRace");
    std::shared_ptr<Template> label;
    for (auto& car : carList) {
        if (&car->Owner() == carObject.Get() || car->raceCarRankText) continue;
        if (!label) label = Assets::Load<Template>("ui/singlerace", "RaceRankItem");
        if (!label) return;
        Ref<SceneObject> made = label->Instantiate(&car->Place());
        made->Place().SetLocalPosition({0, 2, 0});
        Ref<TextMesh> text = made->GetComponentInWholeTree<TextMesh>();
        if (!text) return;
        car->raceCarRankText = text;
        if (levelMgr) {
            int team = levelMgr->GetCarTeam(car->BornID, car->IsLocalCar);
            if (hasView && team >= 0 && team < 4) text->color = teamColors[team];
            text->SetText(car->PlayerName.empty() ? levelMgr->GetCarName(car->BornID) : car->PlayerName);
        }
        text->Owner().SetActive(false);
    }
}

// --- ranks ----------------------------------------------------------------------------------------------------------

void RaceBase::AddCarToList(BaseCar& car) {
    carList.push_back(&car);
    car.RaceIndex = car.MultiRecFramesID >= 0 ? car.MultiRecFramesID : int(carList.size()) - 1;
}

void RaceBase::AddCarToRankList(BaseCar& car) {
    rankCarList.push_back(&car);
    if (car.GetLapCollector()) car.GetLapCollector()->matchStatus.rank = int(rankCarList.size());
}

void RaceBase::AddCar2AISet(BaseCar& car) { m_aiCar.insert(car.InstanceId()); }

void RaceBase::RefreshRaceRank() {
    if (TestStart::WHITEBOX_TEST_ENABLE) return;
    std::erase_if(rankCarList, [](auto& car) { return !car; });
    auto distance = [](const Ref<BaseCar>& car) {
        float value = car->GetLapCollector() ? car->GetCarDrivingDistance() : -INFINITY;
        return std::isnan(value) ? -INFINITY : value;
    };
    // On the grid nobody has driven yet: whoever stands further ahead comes first.
    Vector3 ahead = rankCarList.empty() ? Vector3() : rankCarList.front()->Place().Forward();
    auto lead = [&](const Ref<BaseCar>& car) { return Dot(car->Place().Position(), ahead); };
    std::stable_sort(rankCarList.begin(), rankCarList.end(), [&](auto& a, auto& b) {
        float first = distance(a), second = distance(b);
        return first != second ? first > second : lead(a) > lead(b);
    });
    for (size_t i = 0; i < rankCarList.size(); ++i)
        if (LapCollector* laps = rankCarList[i]->GetLapCollector()) laps->matchStatus.rank = int(i) + 1;
}

void RaceBase::GetBehindCars(std::vector<Ref<BaseCar>>& lstCars) const {
    lstCars.clear();
    if (!localCarScript) return;
    for (size_t i = size_t(std::max(localCarScript->Rank(), 0)); i < rankCarList.size(); ++i)
        lstCars.push_back(rankCarList[i]);
}

void RaceBase::SyncAICars() {
    for (auto& car : carList) {
        if (!car || !m_aiCar.count(car->InstanceId())) continue;
        Log::Info("【AI车没有跑完！" + car->PlayerName + "】");
        ModuleSingleRace::MsgBattlePerson_UpdatePersonRunData_Req(0, false, car.Get());
    }
    m_aiCar.clear();
}
