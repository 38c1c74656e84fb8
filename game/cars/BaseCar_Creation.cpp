// How a car object is loaded and set up for the garage, a room or a race.
#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "game/cars/BaseCar.h"
#include "game/cars/BuffStateSystem.h"
#include "game/cars/CarDriveController.h"
#include "game/cars/CarOperateFeedbackSystem.h"
#include "game/cars/collision/CarCarCollision.h"
#include "game/cars/collision/CarCollisionProcessor.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/core/AudioCommon.h"
#include "game/core/SceneHost.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/WheelCollision.h"
#include "game/player/CarProp.h"
#include "game/player/PlayerCars.h"
#include "game/shop/PVPHallRoomMate.h"
#include "game/track/LapCollector.h"

using namespace AudioSounds;

namespace {

constexpr int paintSlots = 7;  ///< material, colour, texture, glass, cover, spoiler, wheel
const char* const kindNames[] = {"Local",          "AIRacer",     "Remote",          "NpcCar",       "RecordCar",
                                 "LocalRecordCar", "AIRecordCar", "RemoteRecordCar", "NpcRecordCar", "GhostCar"};

/// The template of a car's model, or none when its load ended without one.
struct ModelLoad {
    std::shared_ptr<AssetLoad> load;
    explicit ModelLoad(const std::string& model, const std::string& asset)
        : load(Assets::LoadLater<Template>("car/" + model, asset)) {}
    std::shared_ptr<Template> Result() const {
        return load ? std::static_pointer_cast<Template>(load->Result()) : nullptr;
    }
};

/// Slots that the player never painted show the car's own look. Ends when the car wears everything.
Routine PutOnPaint(Ref<BaseCar> car, std::shared_ptr<CarProp> carProp) {
    auto& paint = carProp->paintInfoProp;
    for (int slot = 0; slot < paintSlots; ++slot)
        if (!paint.Contains(slot)) paint.Add(slot, car->GetCarDefault(slot));
    co_await car->GetCarShowSystem()->SetCarOutlookData(paint[0], paint[1], paint[2], paint[3], paint[4], paint[5],
                                                        paint[6]);
}

BaseCar& EntityOf(SceneObject& car) { return car.GetOrAddComponent<BaseCar>(); }

}  // namespace

Routine BaseCar::CreateGarageCar(std::shared_ptr<CarProp> carProp, LoadCarDoneCallback callBack) {
    ModelLoad model(carProp->GetCarPrefab(), carProp->GetCarPrefab() + "_high");
    co_await model.load;
    if (!model.Result()) {
        Log::Error("load car " + ToText(carProp->carType) + "_high error!");
        co_return;
    }
    Ref<SceneObject> car = model.Result()->Instantiate({-1.21f, 0, 0.5f}, Quaternion::Euler(0, 124.547f, 0));
    BaseCar& entity = EntityOf(*car);
    entity.CarPrefab = carProp->GetCarPrefab();
    entity.CarId = carProp->carType;
    entity.bIsRaceCar = false;
    car->SetActive(false);
    co_await entity.InitCarInGarage();
    if (!car) co_return;
    co_await PutOnPaint(car->GetComponent<BaseCar>(), carProp);  // nobody sees it in another colour first
    if (car) callBack(car);
    co_await NextFrame();
}

Routine BaseCar::CreateRaceCar(int nId, CAR_TYPE type, LoadCarDoneCallback callBack) {
    std::shared_ptr<CarProp> carProp = PlayerCars::GetCarPropByType(nId);
    if (!carProp) {
        Log::Error("找不到车辆的配表数据！id = " + ToText(nId));
        co_return;
    }
    ModelLoad model(carProp->GetCarPrefab(), carProp->GetCarPrefab());
    co_await model.load;
    if (!model.Result()) {
        Log::Error("load car " + ToText(nId) + " error!");
        co_return;
    }
    Ref<SceneObject> car = model.Result()->Instantiate();
    car->SetName(ToText(nId) + "_" + kindNames[int(type)]);
    if (!car->GetComponent<CarDynamicSystem>()) {
        Log::Error("车辆 " + car->Name() + " 缺乏CarDynamicSystem组件");
        car->Destroy();
        co_return;
    }
    BaseCar& entity = EntityOf(*car);
    entity.CarPrefab = carProp->GetCarPrefab();
    entity.carType = type;
    entity.bIsRaceCar = true;
    car->SetActive(true);
    entity.CarId = nId;
    entity.IsLocalCar = type == CAR_TYPE::Local || type == CAR_TYPE::LocalRecordCar;
    co_await entity.InitCarInRace();

    Log::Info("InitCarInRace------------------" + ToText(!car));
    if (!car) co_return;  // the race was left meanwhile
    CarLoadComplete(car);
    AudioCommon::LoadBankAssetBundle("Car_" + entity.CarPrefab, false, nullptr);
    if (callBack) Log::Info("InitCarInRace-------------LoadComplete-----");
    callBack(car);
}

Routine BaseCar::InitCarInGarage() {
    Ref<BaseCar> self = this;
    co_await carShowSys->Init(*this, true);
    if (!self) co_return;
    if (!carShowSys->cubeMap)
        carShowSys->cubeMap = Assets::Load<Texture>(SceneHost::Bundle(), "Cubemap_" + Scenes::Active().Name() + "_01");
    SetReflectionMap(carShowSys->cubeMap);
    if (Ref<RigidBody> body = GetComponent<RigidBody>()) body->SetKinematic(true);
    if (auto smoke = Place().Find("SmokeEmitter")) smoke->SetActive(false);
    if ((carDync = GetComponent<CarDynamicSystem>())) carDync->SetEnabled(false);
    for (auto& wheel : Owner().GetComponentsInWholeTree<WheelCollision>()) wheel->SetEnabled(false);
    carShowSys->SetAcceptSpotLight(false);
}

Routine BaseCar::InitCarInRace() {
    if (hasInitCarInRace) co_return;
    Ref<BaseCar> self = this;
    co_await carShowSys->Init(*this, false);
    if (!self) co_return;
    hasInitCarInRace = true;
    InitCarPhysics();
    buffStateSystem->Init(*this);
    if (!carLapCollector) {
        carLapCollector = std::make_unique<LapCollector>();
        carLapCollector->Init(*this);
        drivingDist = carLapCollector->matchStatus.curDrivingDist;
    }
    CreateCarDriveController();
    if (!carCollisionProcessor) carCollisionProcessor = std::make_unique<CarCollisionProcessor>();
    carCollisionProcessor->Init(*this, carDync.Get());
    if (carDync)
        carDync->RegistCarRunningEvent(Delegate<CarRunningEventType>(this, &BaseCar::OnTriggerCarRunningEvent));
    if (CarPhxBehaviour)
        CarPhxBehaviour->RegistEventDispacher(Delegate<CarRunningEventType>(this, &BaseCar::OnTriggerCarRunningEvent));
    if (!carCarCollision) carCarCollision = std::make_shared<CarCarCollision>(*this);
    carOperateFeedbackSystem->InitOperateFeedbackList(*this, carDync.Get());
}

Routine BaseCar::InitGarageCar(Ref<SceneObject> carObj, int nId, std::shared_ptr<CarProp> carProp,
                               LoadCarDoneCallback callBack) {
    if (!carProp) co_return;
    CarId = nId;
    BaseCar& entity = *carObj->GetComponent<BaseCar>();
    entity.CarPrefab = carProp->GetCarPrefab();
    entity.CarId = carProp->carType;
    entity.bIsRaceCar = false;
    co_await entity.InitCarInGarage();
    if (!carObj) co_return;
    co_await PutOnPaint(carObj->GetComponent<BaseCar>(), carProp);
    co_await NextFrame();
    if (carObj) callBack(carObj);
}

Routine BaseCar::InitRoomCar(int nId, std::shared_ptr<RoomMember_Car> roomData, LoadCarDoneCallback callBack) {
    Ref<BaseCar> self = this;
    CarId = nId;
    CarPrefab = PlayerCars::GetCarPrefab(nId);
    co_await carShowSys->Init(*this, true);
    if (!self) co_return;
    if (roomData && roomData->m_paints.size() >= paintSlots) {
        auto& paint = roomData->m_paints;
        co_await carShowSys->SetCarOutlookData(paint[0], paint[1], paint[2], paint[3], paint[4], paint[5], paint[6]);
    }
    if (self) callBack(&Owner());
}

Routine BaseCar::WaitDestroyCar(Ref<SceneObject>) { co_await NextFrame(); }
