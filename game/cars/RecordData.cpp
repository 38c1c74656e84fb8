#include "game/cars/RecordData.h"

#include "game/cars/BaseCar.h"
#include "game/cars/CarDriveBase.h"
#include "game/cars/looks/CarEffectController.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/DrivingMath.h"
#include "game/player/RacePlayerManager.h"

namespace {

enum Key : uint8_t { throttle = 0x01, brake = 0x02, handBrake = 0x04, left = 0x08, right = 0x10, nitro = 0x20 };
enum State : uint8_t {
    drifting = 0x02,
    ejecting = 0x04,
    ejecting2 = 0x08,
    onCollision = 0x10,
    dead = 0x20,
    inAir = 0x40
};

uint8_t KeysOf(const CarDriveBase& input) {
    return input.hasThrottle * throttle | input.hasBrake * brake | input.hasHandBrake * handBrake |
           input.hasLeft * left | input.hasRight * right | input.hasNitro * nitro;
}

}  // namespace

bool RecordData::HasInputChanged(const CarDriveBase& input) const { return KeysOf(input) != inputState; }

void RecordData::CollectCarDataToRecord(CarDriveBase& input) {
    inputState = KeysOf(input);
    CollectCarPhyDataToRecord(input);
}

void RecordData::CollectCarPhyDataToRecord(CarDriveBase& input) {
    CarDynamicSystem& physics = *input.CarScript().GetCarDynamicSystem();
    const CarStateData& car = physics.CarDataCurrentFrame();
    carState = car.isCarDrifting * drifting | car.isCarEjectingNitro * ejecting | car.isCarEjectingNitro2 * ejecting2 |
               car.isCarOnCollision * onCollision | physics.IsCarDeadAndFreeze() * dead |
               physics.IsCarRealInAir() * inAir;
    phyData.carEjectingNitroLevel = car.carEjectingNitroLevel;
    phyData.carMaxSteeringAngle = car.carMaxSteeringAngle;
    phyData.carSteeringAngle = car.carSteeringAngle;
    phyData.carNitroVolumeRemain = car.carNitroVolumeRemain;
    phyData.curRotSpeed = car.curRotSpeed;
    phyData.carRunningState = car.carRunningState;
    phyData.needBlendOnNitroStopDrifting = physics.NeedBlendOnNitroStopDrifting();
    phyData.needWaitReleaseHandbrake = physics.NeedWaitReleaseHandbrake();
    phyData.carLandingDeltaSpeed = 0;
    float& lostOnLanding = physics.DebugData().CommonCalcData.carSpeedKMHLostOnLanding;
    if (input.CarScript().IsLocalCar && lostOnLanding > 0)
        phyData.carLandingDeltaSpeed = std::exchange(lostOnLanding, 0.0f);
}

void RecordData::SetRecordDataToCar(CarDriveBase& input) const {
    SetRecordInputStateToCar(input);
    SetRecordPhyDataToCar(input);
}

void RecordData::SetRecordInputStateToCar(CarDriveBase& input) const {
    input.ResetInputState();
    input.hasThrottle = inputState & throttle;
    input.hasBrake = inputState & brake;
    input.hasHandBrake = inputState & handBrake;
    input.hasLeft = inputState & left;
    input.hasRight = inputState & right;
    input.hasNitro = inputState & nitro;
}

void RecordData::SetRecordPhyDataToCar(CarDriveBase& input) const {
    BaseCar& entity = input.CarScript();
    CarDynamicSystem& physics = *entity.GetCarDynamicSystem();
    CarStateData& car = physics.CarDataCurrentFrame();
    bool wasEjecting = car.isCarEjectingNitro;
    car.isCarDrifting = carState & drifting;
    car.isCarEjectingNitro = carState & ejecting;
    car.isCarEjectingNitro2 = carState & ejecting2;
    car.isCarOnCollision = carState & onCollision;
    physics.SetIsCarDeadAndFreeze(carState & dead);
    car.carMaxSteeringAngle = phyData.carMaxSteeringAngle;
    car.carSteeringAngle = phyData.carSteeringAngle;
    car.carNitroVolumeRemain = phyData.carNitroVolumeRemain;
    car.curRotSpeed = phyData.curRotSpeed;
    car.carRunningState = phyData.carRunningState;
    physics.SetNeedBlendOnNitroStopDrifting(phyData.needBlendOnNitroStopDrifting);
    physics.SetNeedWaitReleaseHandbrake(phyData.needWaitReleaseHandbrake);
    // The flames follow the record, also where the replayed car itself would have lost its nitro at a touch.
    if (car.isCarEjectingNitro != wasEjecting) {
        if (car.isCarEjectingNitro) car.carEjectingNitroLevel = phyData.carEjectingNitroLevel;
        physics.SetNitroActive(car.isCarEjectingNitro);
    }

    if (entity.carType != CAR_TYPE::LocalRecordCar || phyData.carLandingDeltaSpeed <= 0) return;
    float lost = phyData.carLandingDeltaSpeed;
    physics.CollisionCalcData().camShakeAction(lost, ShakeType::eVert, -car.groundNormal * (lost / kmhPerMs));
    if (entity.GetCarEffectController()) entity.GetCarEffectController()->TriggerLandingFx();
}

void RecordFrames::ApplyLookToCar(BaseCar& car) const {
    auto part = [](uint8_t stored) { return stored == 0xFF ? -1 : int(stored); };  // as the model comes
    car.PlayerName = carName == unnamed ? "" : carName;
    car.SetCarOutlook(part(material), part(color), part(skinBody), part(glass), part(cover), part(spoiler),
                      part(wheel));
}

void RecordFrames::ApplyRecordDataToCar(BaseCar& car) const {
    if (netCarProperties.IsEmpty()) return;
    auto player = std::make_shared<NetPlayerInfo>();
    player->SetCarProperties(netCarProperties);
    car.SetCarDataFromNetwork(player);
    car.CarNetInfo.reset();
}
