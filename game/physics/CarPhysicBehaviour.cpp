/*
 * Holds one car's tuning and its running state in carData, and leaves the driving step itself to
 * CarPhysicSystem, which works on this object. Init has to run first, as it finds the body, the
 * wheels and the collision box that later calls use. After that, SetInputState supplies the keys,
 * UpdatePyx runs the step, and the setters and resets write carData and the body together. Without
 * a rigid body, UpdatePyx does nothing.
 */
#include "game/physics/CarPhysicBehaviour.h"

#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicSystem.h"
#include "game/physics/DrivingMath.h"
#include "game/physics/WheelCollision.h"

CarPhysicBehaviour::CarPhysicBehaviour() : carPhysicSystem(std::make_unique<CarPhysicSystem>(*this)) {}
// Defined here because unique_ptr needs the complete CarPhysicSystem to delete it, and its header
// is included above.
CarPhysicBehaviour::~CarPhysicBehaviour() = default;

RigidBody* CarPhysicBehaviour::CarRigid() const { return carRigid.Get(); }

void CarPhysicBehaviour::Init() {
    carRigid = GetComponent<RigidBody>();
    if (!carRigid) {
        Log::Error("error ! CarPhysicBehaviour CarRigid is null");
        // Leaving here means that neither the wheels nor the system are set up.
        return;
    }
    InitWheels();
    carPhysicSystem->Init();
    AutoSetCarCollisionBoundVolume();
}

void CarPhysicBehaviour::InitWheels() {
    if (wheelCollisionArray.empty()) {
        wheelCollisionArray = Owner().GetComponentsInTree<WheelCollision>();
        for (Ref<WheelCollision>& wheel : wheelCollisionArray) wheel->Init();
        // Sorting follows Init so that it reads wheelIndex as Init leaves it. The place in the
        // array is what GetWheelCollision takes, and wheels with equal indexes keep the order in
        // which they were found.
        std::stable_sort(wheelCollisionArray.begin(), wheelCollisionArray.end(),
                         [](const auto& a, const auto& b) { return a->wheelIndex < b->wheelIndex; });
        return;
    }
    // A list that was already filled keeps its own order, and empty places in it are skipped.
    for (Ref<WheelCollision>& wheel : wheelCollisionArray)
        if (wheel) wheel->Init();
}

void CarPhysicBehaviour::AutoSetCarCollisionBoundVolume() {
    CarBoundingBoxData& box = carCollisionCfg.carBoundingBox;
    Ref<Collider> body = CarDynamicSystem::FindBodyCollider(Owner());
    // A box with any extent was set on purpose or measured before, so it is left alone.
    if (box.colBoxExtend.SquaredLength() != 0 || !body) return;
    Bounds bounds = body->WorldBounds();
    // The center is stored in car space so that UpdatePyx can carry it along with the body.
    box.colBoxCenterOff = Place().PointToLocal(bounds.Center());
    box.colBoxExtend = bounds.HalfSize() + box.colMargin;
}

void CarPhysicBehaviour::SetInputState(bool left, bool right, bool braked, bool handBraked, bool throttled, bool nitro,
                                       bool turbo) {
    // The old keys must be saved before they are overwritten. Calling this twice with the same
    // keys makes both states equal, and a key press no longer shows as a change.
    lastKeyState = keyState;
    keyState = {left, right, braked, handBraked, throttled, nitro, turbo};
}

bool CarPhysicBehaviour::IsNullOperation() const {
    KeyState keys = keyState;
    // Turbo is cleared in a copy, so holding turbo alone still counts as no operation, while turbo
    // with left does not.
    keys.turboPressed = false;
    return keys == KeyState();
}

void CarPhysicBehaviour::UpdatePyx(int) {
    if (!carRigid) return;
    carPhysicSystem->Update();
    CarBoundingBoxData& box = carCollisionCfg.carBoundingBox;
    // Computed after the step, so the world center matches the body's new position and rotation.
    box.colBoxCenterW = carRigid->Position() + carRigid->Rotation() * box.colBoxCenterOff;
}

void CarPhysicBehaviour::SetCarVelocity(Vector3 v, bool toRigid) {
    // A velocity that is not finite is dropped whole, and the last good one stays in carData and
    // in the body.
    if (!v.IsFinite()) {
        Log::Error("SetCarVelocity velocity float is nan");
        return;
    }
    carData.Velocity = v;
    carData.Speed = v.Length();
    carData.SpeedKMH = carData.Speed * kmhPerMs;
    // With toRigid false the body is stopped while carData keeps the speed: 10 m/s stays 36 km/h
    // there, but the body's own velocity is zero.
    if (carRigid) carRigid->SetVelocity(toRigid ? v : Vector3());
}

void CarPhysicBehaviour::SetCarTransform(Vector3 pos, Quaternion rot, bool bPos, bool bRot) {
    // Position and rotation are checked separately, so a bad position does not hold back a good
    // rotation.
    if (bPos && !pos.IsFinite()) Log::Error("SetCarTransform pos float is nan");
    else if (bPos && carRigid) carRigid->JumpTo(pos, carRigid->Rotation());
    if (bRot && !IsUsable(rot)) Log::Error("SetCarTransform rot float is nan");
    else if (bRot) carData.CarRotation = rot;  // the next step takes its heading from the car all the same
}

void CarPhysicBehaviour::ResetPhysicState(Vector3 pos, Quaternion rot) {
    // This must come first: it sets all of carData back, and would wipe out the rotation that
    // SetCarTransform writes.
    ResetData();
    SetCarVelocity({}, false);
    SetCarTransform(pos, rot, true, true);
    carPhysicSystem->Reset();
}

void CarPhysicBehaviour::ResetData() {
    carData.Reset();
    carPhysicSystem->ClearAllStateRun();
    carPhysicSystem->AddOneStateRun(eRunForward);
}

void CarPhysicBehaviour::OnEnterJumpBoard() { carPhysicSystem->AddOneStateRun(eJumpBoard); }

/// A car that leaves in the air is on the jump until it lands.
void CarPhysicBehaviour::OnExitJumpBoard() {
    // A car that rolls off the board with its wheels on the ground ends the jump here.
    if (!carPhysicSystem->IsInAir()) carPhysicSystem->SubOneStateRun(eJumpBoard);
}

WheelCollision* CarPhysicBehaviour::GetWheelCollision(int index) const {
    // A negative index turns into a very large size_t, so one comparison covers both ends: with
    // four wheels, -1 and 4 both give null.
    return size_t(index) < wheelCollisionArray.size() ? wheelCollisionArray[size_t(index)].Get() : nullptr;
}

float CarPhysicBehaviour::CalcAeroFrictionForce() const { return AeroForce(carFrictionAirCfg.aeroFrontalArea); }
float CarPhysicBehaviour::CalcAeroDownForce() const { return AeroForce(carFrictionAirCfg.projArea); }

float CarPhysicBehaviour::AeroForce(float area) const {
    const CarFrictionAirCfg& air = carFrictionAirCfg;
    // The force grows with the square of the speed. With the default drag values, 20 m/s gives
    // about 170 N and 40 m/s about 681 N.
    return carRigid ? 0.5f * air.aeroDensity * air.aeroFrictionCoefficient * area * carData.Speed * carData.Speed : 0;
}

// Only tuning and the wheel list are described; carData is left out because it is rebuilt at each
// reset.
void CarPhysicBehaviour::Describe(ClassDescription<CarPhysicBehaviour>& about) {
    about.Field("carStructureCfg", &CarPhysicBehaviour::carStructureCfg);
    about.Field("carMotorCfg", &CarPhysicBehaviour::carMotorCfg);
    about.Field("carSuspendCfg", &CarPhysicBehaviour::carSuspendCfg);
    about.Field("carGravityCfg", &CarPhysicBehaviour::carGravityCfg);
    about.Field("carFrictionGroundCfg", &CarPhysicBehaviour::carFrictionGroundCfg);
    about.Field("carOnHillCfg", &CarPhysicBehaviour::carOnHillCfg);
    about.Field("carFrictionAirCfg", &CarPhysicBehaviour::carFrictionAirCfg);
    about.Field("carSteeringCfg", &CarPhysicBehaviour::carSteeringCfg);
    about.Field("carDriftCfg", &CarPhysicBehaviour::carDriftCfg);
    about.Field("carNitrogenCfg", &CarPhysicBehaviour::carNitrogenCfg);
    about.Field("carRayCastCfg", &CarPhysicBehaviour::carRayCastCfg);
    about.Field("carCollisionCfg", &CarPhysicBehaviour::carCollisionCfg);
    // Wheels listed by a template make InitWheels skip its search and its sorting, so they must be
    // listed in index order.
    about.Field("wheelCollisionArray", &CarPhysicBehaviour::wheelCollisionArray);
}
