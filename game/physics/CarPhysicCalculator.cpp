/*
 * Carries a hidden pose, the dummy, through the driving step and hands it to the rigid body. Init
 * creates the dummy, without which the entry points do nothing. A step saves the last state,
 * probes the ground, runs its stages and ends in PostPhysicFrameEnd, where KeepPoseSane checks the
 * result before the body gets it. During a rollover the flow turns round: the body leads and the
 * dummy copies it. Where bodies move late, UpdateRenderFrame places the body instead of the step.
 */
#include "game/physics/CarPhysicCalculator.h"

#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarSurroundings.h"
#include "game/physics/DrivingMath.h"
#include "game/physics/WheelCollision.h"

namespace {
/// Nothing that a car may do is faster; figures beyond it come from broken tuning or a fall without end.
constexpr float fastestSpeed = 1000;  // m/s
}  // namespace

// Binds references into the car's data and copies none of it, so the car must outlive this object
// and changed tuning is seen at once. The members taken from carDebug rely on it being declared
// before them, as members are initialised in order of declaration.
CarPhysicCalculator::CarPhysicCalculator(CarDynamicSystem& car)
    : carDync(car),
      carStructure(car.StructureData()),
      carThrottle(car.ThrottleData()),
      carSteering(car.SteeringData()),
      carBrake(car.BrakeData()),
      carCollision(car.CollisionData()),
      carNitro(car.NitroData()),
      carTurbo(car.TurboData()),
      carAero(car.AeroData()),
      carSuspension(car.SuspensionData()),
      carModelPoseAdjustment(car.ModelPoseAdjustmentData()),
      carSpeedCurve(car.SpeedCurveData()),
      state(car.CarDataCurrentFrame()),
      carDebug(car.DebugData()),
      common(carDebug.CommonCalcData),
      jumpInfo(carDebug.JumpCalcData),
      keyState(carDebug.KeyStateData),
      carGravitySetting(carDebug.GravitySetting),
      hitData(car.CollisionCalcData()),
      rays(car.RayTesterData()) {}

CarPhysicCalculator::~CarPhysicCalculator() {
    // The dummy is a scene object of its own and would otherwise stay behind; the reference is
    // empty if its scene went first.
    if (dummy) dummy->DestroyAtOnce();
}

void CarPhysicCalculator::Init() {
    InitCarSuspension();
    for (const Ref<WheelCollision>& wheel : carDync.WheelCollisionArray())
        if (wheel) wheel->InitWheelFriction();

    SceneObject& car = carDync.Owner();
    dummy = SceneObject::Create(car.Name() + "_Trans_Dummy");
    // Gives KeepPoseSane a real place to fall back to, should the very first step go wrong.
    lastGoodPosition = car.Place().Position();
    lastGoodRotation = car.Place().Rotation();
    dummy->Place().SetPose(lastGoodPosition, lastGoodRotation);

    carRigid = car.GetComponent<RigidBody>();
    carCollider = CarDynamicSystem::FindBodyCollider(car);
    carDriftingController.Init(carDync);
}

void CarPhysicCalculator::BeginRun() {
    // Must come before the reset, which drops this handle; a tween still running could go on
    // turning the dummy in the new run.
    if (cornerTurn) cornerTurn->Kill();
    // Assigns just the CarRun base. The references, the dummy and the last good pose live in the
    // derived class and stay.
    static_cast<CarRun&>(*this) = {};
}

void CarPhysicCalculator::InitCarSuspension() {
    for (const Ref<WheelCollision>& wheel : carDync.WheelCollisionArray()) {
        if (!wheel) continue;
        // Without this switch the wheels keep their own radius and suspension distance; spring and
        // damper are set below either way.
        if (carSuspension.applyToAllWheels) {
            wheel->SetRadius(carSuspension.wheelRadius);
            wheel->SetSuspensionDistance(carSuspension.springLength);
        }
        bool isFront = wheel->wheelIndex == WheelIndex::frontLeft || wheel->wheelIndex == WheelIndex::frontRight;
        // Read, changed and written back, so whatever else the spring holds stays as the wheel had
        // it.
        WheelCollision::JointSpring spring = wheel->SuspensionSpring();
        spring.spring = isFront ? carSuspension.springForceFront : carSuspension.springForceRear;
        spring.damper = isFront ? carSuspension.damperForceFront : carSuspension.damperForceRear;
        wheel->SetSuspensionSpring(spring);
    }
}

void CarPhysicCalculator::UpdateCarPhysic(float dt) {
    if (!dummy) return;
    carDync.IsNoneRacerCar = false;
    // Once the key is up, the wait for its release is over, before any stage of this step runs.
    if (!keyState.handBraked) carDync.SetNeedWaitReleaseHandbrake(false);
    BeforePhysicFrameStart();
    // Asked after the frame start, which has by then copied the body's pose for a rollover. Ground
    // contact is updated in both branches.
    if (IsMovedByOthers()) {
        UpdateCarRunningState(dt);
    } else {
        UpdateKeyPressAccumTime();
        UpdateCarRunningState(dt);
        UpdateCarAeroForce();
        UpdateCarThrottle();
        UpdateCarSteering(dt);
        UpdateCarDrifting(dt);
        UpdateCarPoseAdjustment();
        UpdateCarSpeedCurve();
    }
    PostPhysicFrameEnd();
}

void CarPhysicCalculator::UpdateNoneRaceCarPhysic(float dt) {
    if (!dummy) return;
    // Set before the frame starts, since BeforePhysicFrameStart chooses its probes by it and
    // UpdateCarRigidBody leaves the body alone while it is true.
    carDync.IsNoneRacerCar = true;
    BeforePhysicFrameStart();
    UpdateCarThrottle();
    UpdateCarSteering(dt);
    UpdateCarRunningState(dt);
    PostPhysicFrameEnd();
}

void CarPhysicCalculator::UpdateRenderFrame(float dt) {
    if (!dummy) return;
    // Traffic is not placed from its dummy unless it is rolling over.
    if (!carDync.IsNoneRacerCar || carDync.IsCarHitRollover()) DummyCarToGameCar();
    UpdateCarNitro(dt);
    UpdateCarTurbo(dt);
    UpdateCarComboOpera(dt);
}

/// Tumbling, turned by a tween, or dead: the step only keeps the wheels on the ground.
bool CarPhysicCalculator::IsMovedByOthers() const {
    return carDync.IsCarHitRollover() || IsManualRotateCar() || carDync.IsCarDeadAndFreeze();
}

void CarPhysicCalculator::BeforePhysicFrameStart() {
    // Comes before anything writes to the state, or the last frame's values would already be mixed
    // with this one's.
    state.CopyCurrent2Last();
    jumpInfo.isLastFrameJumping = jumpInfo.isJumping;
    state.canTurboUseLastFrame = carDync.CanTurboUse();
    // These flags hold for a single step, so they are cleared even for a dead or tumbling car.
    state.hasProcCollision = hasTriggerLanding = false;

    // The order decides when several apply: a rollover wins over a corner tween, and both win over
    // a dead car, which needs no probes.
    if (carDync.IsCarHitRollover()) {
        PhysicCarToDummyCarOnHitRollOver();
    } else if (IsManualRotateCar()) {
        state.isCarReversing = false;
    } else if (carDync.IsCarDeadAndFreeze()) {
        return;
    } else if (carDync.IsNoneRacerCar) {
        carDync.ProcessVertRayHits(dummy->Place(), false);
    } else {
        state.isCarReversing = carDync.IsCarReversing();
        // Probes start from the dummy, where the car is meant to be; the body may still be waiting
        // for the render frame.
        carDync.UpdateDriveAidProbePhysicsRayCast(dummy->Place());
    }
}

void CarPhysicCalculator::PostPhysicFrameEnd() {
    // Asked again, because a stage may have started a rollover or a corner tween since the step
    // began.
    if (!IsMovedByOthers() && !carDync.IsNoneRacerCar) {
        if (!jumpInfo.isJumping && carRigid) {
            // Kept in limitDrag as well, since DummyCarToPhysicCar writes that value to the body
            // at the end of the step; a jump leaves the previous one in force.
            limitDrag = carStructure.minDrag;
            carRigid->SetDrag(carStructure.minDrag);
            carRigid->SetAngularDrag(1);
        }
        state.isCarEjectingNitro2 = state.carEjectingNitroLevel > 0;
        bool isEjecting = state.isCarEjectingNitro || state.isCarEjectingNitro2;
        // Counts unbroken time: three steps of 0.02 s give 0.06, and the first step without nitro
        // sets it back to 0. Drifting is timed the same way.
        state.ejectNitroTimeLength = isEjecting ? state.ejectNitroTimeLength + Dt() : 0;
        state.driftingTimeLength = state.isCarDrifting ? state.driftingTimeLength + Dt() : 0;
    }
    // Has to run before the body is updated, so that a broken pose never gets that far.
    KeepPoseSane();
    UpdateCarRigidBody();
}

/// The last gate before the body: a pose or speed that makes no sense gives way to the last one that did.
void CarPhysicCalculator::KeepPoseSane() {
    Vector3 position = CarTransDummyPosition();
    Quaternion rotation = CarTransDummyRotation();
    // One infinite or undefined number is enough to reject the step, as it would spread through
    // the next calculations.
    bool isSane = position.IsFinite() && rotation.IsFinite() && state.velocity.IsFinite() &&
                  std::isfinite(state.speed) && std::isfinite(state.carSteeringAngle) &&
                  std::isfinite(state.carThrottle) && std::isfinite(state.curRotSpeed);
    if (!isSane) {
        dummy->Place().SetPose(lastGoodPosition, lastGoodRotation);
        carDync.SetCarVelocity({});
        // Steering, throttle and turning speed carry over between steps, so going back to a good
        // pose would not help if a broken figure stayed in them.
        state.carSteering = state.carSteeringAngle = state.carThrottle = state.curRotSpeed = carSpeedWithSign = 0;
        carGravitySetting.Reset();
        hitData.needDamping = false;
        hitData.offsetSpeed = {};
        if (jumpInfo.isJumping) carDync.SetCarJumping(false);
        // Leaves before the last good pose is stored, so repeated failures fall back to the same
        // place.
        return;
    }
    // Shortens the speed and keeps its direction: 1500 m/s becomes 1000.
    if (state.speed > fastestSpeed) carDync.SetCarVelocity(state.velocity.Normalized() * fastestSpeed);
    rotation = rotation.Normalized();
    dummy->Place().SetRotation(rotation);  // thousands of small turns would let its length drift
    lastGoodPosition = position;
    lastGoodRotation = rotation;
}

Transform* CarPhysicCalculator::CarTransDummy() const { return dummy ? &dummy->Place() : nullptr; }
// Unlike CarTransDummy, this and the accessors below do not test for the dummy; the caller must
// know that it exists.
Vector3 CarPhysicCalculator::CarTransDummyPosition() const { return dummy->Place().Position(); }
Quaternion CarPhysicCalculator::CarTransDummyRotation() const { return dummy->Place().Rotation(); }
void CarPhysicCalculator::SetCarTransDummyPosition(Vector3 position) { dummy->Place().SetPosition(position); }
void CarPhysicCalculator::SetCarTransDummyRotation(Quaternion rotation) { dummy->Place().SetRotation(rotation); }

void CarPhysicCalculator::SetCarTransform(Vector3 position, Quaternion rotation, bool needSetPos, bool needSetRot) {
    // The body is then given the dummy's pose, not the arguments, so a value refused here does not
    // reach it. A part not asked for keeps the body's own value.
    SetDummyAndRigidTransform(position, rotation, needSetPos, needSetRot);
    if (dummy && carRigid)
        carRigid->JumpTo(needSetPos ? CarTransDummyPosition() : carRigid->Position(),
                         needSetRot ? CarTransDummyRotation() : carRigid->Rotation());
}

// Moves the dummy alone; SetCarTransform adds the body. Position and rotation are checked
// separately, so a bad one does not stop the other.
void CarPhysicCalculator::SetDummyAndRigidTransform(Vector3 position, Quaternion rotation, bool needSetPos,
                                                    bool needSetRot) {
    if (!dummy) return;
    if (needSetPos && position.IsFinite()) SetCarTransDummyPosition(position);
    if (needSetRot && IsUsable(rotation)) SetCarTransDummyRotation(rotation.Normalized());
}

void CarPhysicCalculator::PhysicCarToDummyCarOnHitRollOver() {
    if (!carRigid) return;
    dummy->Place().SetPose(carRigid->Position(), carRigid->Rotation());
    // The driving state takes over the body's speed too, so it matches the tumble when driving
    // resumes.
    carDync.SetCarVelocity(carRigid->Velocity());
    // A tumbling car falls by the engine's physics, so its body needs gravity switched on.
    if (!carRigid->UseGravity()) carRigid->SetUseGravity(true);
}

void CarPhysicCalculator::UpdateCarRigidBody() {
    // In a rollover the body is the source of the pose, and writing the dummy back would hold up
    // the tumble.
    if (dummy && !carDync.IsCarHitRollover() && !carDync.IsNoneRacerCar) DummyCarToPhysicCar();
}

void CarPhysicCalculator::DummyCarToPhysicCar() {
    if (!carRigid) return;
    carRigid->SetDrag(limitDrag);
    carRigid->SetVelocity({});  // it is moved by place, never by velocity
    if (!IsBodyMovedByRenderFrame()) MoveBodyToDummy();
}

void CarPhysicCalculator::DummyCarToGameCar() {
    if (IsBodyMovedByRenderFrame()) MoveBodyToDummy();
}

// Decides which caller moves the body, so that it is not moved twice: the physics step when false,
// the render frame when true. A forced sync brings it back into the step.
bool CarPhysicCalculator::IsBodyMovedByRenderFrame() const {
    return CarSurroundings::MovesBodiesLate() && !carDync.ForceSyncInPhyFrame();
}

/// The force-based model moves the body itself.
void CarPhysicCalculator::MoveBodyToDummy() {
    if (carRigid && !CarSurroundings::UsesForceModel())
        carRigid->MoveTo(CarTransDummyPosition(), CarTransDummyRotation());
}

void CarPhysicCalculator::ApplyCarDataAfterCollision() {
    if (!carRigid || !dummy) return;
    // A car driven by the dummy must not keep speed from the impact in its body; a tumbling one
    // needs that speed to go on rolling.
    if (!carDync.IsCarHitRollover()) carDync.ForceCarRigidStop();
    MoveBodyToDummy();
}

// The handle can outlast the tween, so holding one does not mean that the car is still being
// turned.
bool CarPhysicCalculator::IsManualRotateCar() const { return cornerTurn && cornerTurn->IsAlive(); }

// The axes are copies and do not follow the dummy; after a turn they are stale until this runs
// again.
void CarPhysicCalculator::RefreshAxes() {
    Quaternion rotation = CarTransDummyRotation();
    carRight = rotation * Vector3::Right();
    carUp = rotation * Vector3::Up();
    carForward = rotation * Vector3::Forward();
}

// The car's own time per frame, which is separate from the dt handed to the entry points.
float CarPhysicCalculator::Dt() const { return carDync.timeDeltaPerFrame; }
