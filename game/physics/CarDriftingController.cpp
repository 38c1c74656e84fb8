/*
 * Runs a car's drift: when it begins and ends, how far the body swings out against the travel, and
 * how the travel turns and changes speed. ProcDrifting does one step, first entering or watching
 * for the end, then moving the travel. Steering is separate: ProcSteering sets the angle between
 * body and travel, which the turning code then applies to the body. All of it works on the car's
 * own state through pointers taken in Init, and pose changes go into the calculator's
 * CarTransDummy position and rotation.
 */
#include "game/physics/CarDriftingController.h"

#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/CarSurroundings.h"
#include "game/physics/DrivingMath.h"

// Keeps pointers into the car's data, so the car must outlive this object, and this has to run
// before any other method.
void CarDriftingController::Init(CarDynamicSystem& carDynamic) {
    masterCarDync = &carDynamic;
    tuning = &carDynamic.FakeDriftExtData();
    state = &carDynamic.CarDataCurrentFrame();
    common = &carDynamic.DebugData().CommonCalcData;
}

// -1 is left, 1 right. Both keys cancel out to 0 just like none, so callers that need the
// difference look at the keys themselves.
int CarDriftingController::KeyDirection() const {
    return int(masterCarDync->StateSteerRight()) - int(masterCarDync->StateSteerLeft());
}

int CarDriftingController::TiltDirection() const {
    const CarPhysicCalculator& step = *masterCarDync->CarPhyCalculator();
    return int(step.HasAccerSteeringRight()) - int(step.HasAccerSteeringLeft());
}

bool CarDriftingController::IsTiltMode() const {
    return masterCarDync->DebugData().AccerInputCollector.IsInUse() &&
           masterCarDync->SteeringData().enableAcceralaterInput;
}

// Asks for the keys one by one, not for KeyDirection, so that holding both still counts as
// steering and keeps a drift from timing out.
bool CarDriftingController::HasSteeringInput() const {
    return masterCarDync->StateSteerLeft() || masterCarDync->StateSteerRight() || TiltDirection() != 0;
}

void CarDriftingController::ProcDrifting(float dt) {
    // A step that starts a drift does not look for its end, but it already moves the travel below.
    if (MayEnterDrift()) EnterDrift(dt);
    else if (state->isCarDrifting) WatchForEnd(dt);
    ProcessPosOnDrifting(dt);
    // Also covers the step that ends a drift; otherwise the next one would begin with the old
    // turning rate.
    if (!state->isCarDrifting) state->curRotSpeed = 0;
}

// Needs a car on the ground, fast enough, going forwards, with steering and handbrake together. A
// handbrake that still has to be released first does not count.
bool CarDriftingController::MayEnterDrift() const {
    CarDynamicSystem& car = *masterCarDync;
    if (state->isCarDrifting || car.IsCarRealInAir() || car.DebugData().JumpCalcData.isJumping) return false;
    if (state->speedKMH < tuning->minEnterDriftingSpeedKMH || state->isCarReversing) return false;
    if (!HasSteeringInput() || !car.StateHandbrake() || car.NeedWaitReleaseHandbrake()) return false;

    float clearance =
        tuning->useDefaultDriftingMinDist ? car.GetMinDistFromCarToWallOnStartDrifting() : tuning->enterDriftingMinDist;
    const HitResult& wall = car.RayTesterData().nearestHitRes;
    // Just a wall as the nearest hit blocks the drift: with a clearance of 2 m, a wall at 1.5 m
    // does and one at 2 m does not.
    bool isClear = !(wall.hasHit && wall.isHitWall && wall.hitDist < clearance);
    bool isTiltedOver = IsTiltMode() && std::fabs(car.DebugData().AccerInputCollector.curAccerAngle) >=
                                            car.SteeringData().acceralaterControlSteering.autoDriftingAngle;
    // Tilting past autoDriftingAngle overrides both the wall check and the steering lock; the
    // conditions above still hold for it.
    return isTiltedOver || (isClear && car.CollisionCalcData().lockSteeringAndThrottleCountDown <= 0);
}

/// The body swings out by the steering angle; the travel keeps its direction.
void CarDriftingController::EnterDrift(float dt) {
    CarDynamicSystem& car = *masterCarDync;
    CarPhysicCalculator& step = *car.CarPhyCalculator();
    float steering = state->carSteeringAngle;
    ProcMaxSteeringAngle(dt);
    // Set again because the limit, and with it the lock, has just moved.
    car.SetCarSteeringAngle(steering, true);
    // Must come before the body turns. With heading 0, steering angle 10 and speed 20, the travel
    // stays at 0 degrees and the body then points to 10; the other order would send the car off
    // along the swung-out body.
    state->velocity = step.CarTransDummyRotation() * Vector3::Forward() * state->speed;
    step.SetCarTransDummyRotation(step.CarTransDummyRotation() * Yaw(state->carSteeringAngle));
    detectDriftingCountDown = tuning->completeDriftingDetectTime;
    if (tuning->stopNitroOnDriftActive && state->isCarEjectingNitro) car.SetNitroActive(false);
    if (state->isCarTurboActive) car.SetTurboActive(false);
    car.SetDriftingActive(true);
}

// Two timers run one after the other. Letting go of the steering starts m_steerResetCountDown;
// when it is over and the car runs straight under throttle, detectDriftingCountDown runs. Any
// steering refills both.
void CarDriftingController::WatchForEnd(float dt) {
    CarDynamicSystem& car = *masterCarDync;
    if (HasSteeringInput()) {
        detectDriftingCountDown = tuning->completeDriftingDetectTime;
        m_steerResetCountDown = tuning->steerResetTimeOnRelease;
    } else {
        m_steerResetCountDown = std::max(m_steerResetCountDown - dt, 0.0f);
    }

    float slide = Angle(car.CarPhyCalculator()->CarTransDummyRotation() * Vector3::Forward(), state->velocity);
    bool isLetGo = state->carThrottle > 0 && m_steerResetCountDown <= 0;
    // Keys need the steering back at the centre as well; a tilted device is seldom quite level, so
    // there the angle alone decides.
    bool runsStraight = IsTiltMode() ? slide < tuning->acceralaterJudgeAngle : slide < 5 && state->carSteering == 0;
    if (isLetGo && runsStraight && detectDriftingCountDown > 0) {
        // The time is not refilled when the car slides again without steering, it merely pauses.
        // With 0.1 s and steps of 0.04 s the drift ends in the third straight step.
        detectDriftingCountDown -= dt;
        if (detectDriftingCountDown <= 0) EndDriftStraight();
    }
    // The 0.1 s let a drift survive a short hop. Without the probe there is no ray to ask, so this
    // end does not apply.
    bool hasLostGround =
        car.DriveAidData().enableProbe && !car.RayTesterData().vertHit.hit && state->inAirTimeLength > 0.1f;
    if (hasLostGround) car.SetDriftingActive(false);
}

void CarDriftingController::EndDriftStraight() {
    CarDynamicSystem& car = *masterCarDync;
    car.SetDriftingActive(false);
    bool goesOnWithNitro = state->isCarEjectingNitro && state->carNitroVolumeRemain > 0;
    if (goesOnWithNitro && car.NitroData().nitroBottle.enableAutoEjectNitroAfterDrifting) car.SetNitroActive(true);
    // The remaining slide is dropped in favour of the body: steering goes to 0 and the travel
    // takes the heading at unchanged speed. Without this the car would go on sideways after the
    // drift.
    car.SetCarSteeringAngle(0, true);
    state->velocity = car.CarPhyCalculator()->CarTransDummyRotation() * Vector3::Forward() * state->speed;
}

void CarDriftingController::ProcMaxSteeringAngle(float dt) {
    float target = masterCarDync->StateHandbrake() ? tuning->maxSteeringAngleOnPressHandbrake
                                                   : tuning->maxSteeringAngleOnReleaseHandbrake;
    // The limit follows at the fastest of the three rates: from 20 towards 40 at 90 degrees per s,
    // a step of 0.02 s reaches 21.8.
    float speed = std::max({tuning->steeringReleaseSpeed, tuning->steeringPullInSpeed, tuning->steeringPullOutSpeed});
    float& limit = state->carMaxSteeringAngle;
    limit = MoveTowards(limit, target, speed * dt);
    // The lock is the angle's share of the limit, 15 of 30 giving 0.5. The clamp is for an angle
    // that a shrinking limit has left behind, the test for a limit of 0.
    state->carSteering = limit > 0 ? std::clamp(state->carSteeringAngle / limit, -1.0f, 1.0f) : 0;
}

// Tilt names a target angle that the car moves to, while keys push the angle on for as long as
// they are held. In the air the keys change nothing, but tilt still does.
void CarDriftingController::ProcSteering(float dt) {
    float angle = state->carSteeringAngle, limit = state->carMaxSteeringAngle, move = 0;
    if (IsTiltMode()) {
        const CarSteering& steering = masterCarDync->SteeringData();
        float tilt = masterCarDync->DebugData().AccerInputCollector.avgAccer.x *
                     steering.acceralaterControlSteering.steeringSensitivity;
        // A mean tilt of 0.25 with sensitivity 2 and a limit of 40 aims at 20 degrees.
        float target = std::clamp(tilt, -1.0f, 1.0f) * limit;
        bool isCounterSteer = target * angle < 0 && steering.extKeyCtrlSteering.overlieTurnSpeedOnCounterSteer;
        move = (tuning->steeringSpeed + (isCounterSteer ? tuning->steeringReleaseSpeed : 0)) * dt;
        angle = MoveTowards(angle, target, move);
    } else {
        bool hasBothKeys = masterCarDync->StateSteerLeft() && masterCarDync->StateSteerRight();
        // Both keys together hold the present angle.
        if (masterCarDync->IsCarRealInAir() || hasBothKeys) return;
        int direction = KeyDirection();
        // The product measures the angle towards the pressed side, so a car at -30 steering right
        // has -30 and may turn back, while one at its limit on that side stays.
        if (direction != 0 && angle * float(direction) < limit) {
            move = SteeringMove(direction, dt);
            angle += move * float(direction);
        } else if (direction == 0 && angle != 0 && m_steerResetCountDown <= 0) {
            // Starts after the reset countdown, so a short gap between two key presses does not
            // straighten the car.
            move = tuning->steeringReleaseSpeed * dt;
            angle = MoveTowards(angle, 0, move);
        }
    }
    // Keeps the last rate when nothing turned, and avoids dividing by a step of no length.
    if (dt > 0 && move != 0) common->carWheelSteeringSpeed = move / dt;
    masterCarDync->SetCarSteeringAngle(angle, true);
}

/// Degrees towards the pressed side; turning back across the middle is faster.
float CarDriftingController::SteeringMove(int direction, float dt) const {
    const CarSteering::ExtKeyCtrlSteering& keys = masterCarDync->SteeringData().extKeyCtrlSteering;
    float turn = tuning->steeringSpeed * dt, release = tuning->steeringReleaseSpeed * dt,
          lock = std::fabs(state->carSteering);
    bool isCounterSteer = state->carSteeringAngle * float(direction) < 0;
    bool isHelped = isCounterSteer && keys.overlieTurnSpeedOnCounterSteer;
    // The own share fades with lock while the release share stays. With turn 2, release 1 and lock
    // 0.5 this gives 2 degrees, or 2.5 when helped.
    if (keys.useLinearSteeringSpeed) return (1 - lock) * turn + release * (isHelped ? 1 + lock : 1);
    // Neither steeringSpeed nor the help for counter-steering enters here.
    if (tuning->useDifferentSteeringSpeed)
        return release + (isCounterSteer ? tuning->steeringPullInSpeed : tuning->steeringPullOutSpeed) * dt;
    // With turn 2 and release 1 this is 3 degrees, or 4 when helped.
    return turn + release * (isHelped ? 2 : 1);
}

void CarDriftingController::ProcessPosOnDrifting(float dt) {
    if (!state->isCarDrifting || masterCarDync->IsCarRealInAir()) return;
    float speed = SpeedInDrift(state->speed, dt);
    float rotSpeed = RotSpeed(dt);
    // The ground scales the turn: 60 degrees per s over 0.02 s at scale 0.5 turn the travel by 0.6
    // degrees.
    float yaw = rotSpeed * dt * state->driftRotSpeedScale;
    Vector3 travel = state->velocity.Normalized();
    if (yaw != 0) {
        TurnTravel(travel, yaw);
    } else if (!HasSteeringInput()) {
        // With no steering and no turn left, the body stays and the travel swings under it:
        // heading 30 and angle 10 give a travel of 20. As the angle shrinks to 0 both meet, which
        // is what WatchForEnd waits for.
        Quaternion rotation = masterCarDync->CarPhyCalculator()->CarTransDummyRotation();
        travel = rotation * Yaw(-state->carSteeringAngle) * Vector3::Forward();
    }
    // Radius is speed over turning rate: 20 m/s at 60 degrees per s give about 19.1 m, negative to
    // the left. A rate of 0 keeps the last radius.
    if (rotSpeed != 0) common->rotateRadius = speed / (rotSpeed * degreesToRadians);
    masterCarDync->SetCarVelocitySplit(OntoGround(travel), speed);
}

/// Towards a figure that falls as the car swings out; far too fast a car that runs straight loses speed quickly.
float CarDriftingController::SpeedInDrift(float speed, float dt) {
    float straight = tuning->finalDriftingSpeedKMHOnSteeringMin / kmhPerMs;
    float across = tuning->finalDriftingSpeedKMHOnSteeringMax / kmhPerMs;
    float angle = std::fabs(state->carSteeringAngle), target = straight;
    // Applies until the body reaches its present limit; from then on the target depends on the
    // angle.
    if (tuning->enableFastSpeedDown && speed > straight && angle < state->carMaxSteeringAngle) {
        speed = std::max(speed - tuning->fastSpeedDownDamping / kmhPerMs * dt, 0.0f);
    } else {
        target = Lerp(straight, across, ShareOfWay(0, tuning->maxSteeringAngleOnReleaseHandbrake, angle));
        // Read before the speed changes. A car that already had this speed is stopped at the
        // target when it gains, a slower one simply gets its increment.
        bool wasFast = speed >= across;
        if (speed > target) {
            speed = std::max(speed - tuning->speedDownDampingDuringDrifting / kmhPerMs * dt, 0.0f);
        } else if (speed < target) {
            speed += tuning->speedUpDampingDuringDrifting / kmhPerMs * dt;
            if (wasFast) speed = std::min(speed, target);
        }
    }
    // Sets the step's top speed to the drift's target, not to the speed reached.
    state->carTopSpeedKMH = target * kmhPerMs;
    return speed;
}

/// Degrees per s by which the travel turns once the key has been held long enough.
float CarDriftingController::FullRotSpeed() {
    bool isTilt = IsTiltMode();
    // The handbrake goes before the assistant.
    if (masterCarDync->StateHandbrake())
        return isTilt ? tuning->carForwardRotSpeedAccerCtrlFast : tuning->carForwardRotSpeedKeyCtrlFast;
    if (tuning->enableDriftingAssistant) {
        float slide;
        // An eFast here comes with a measured angle: the one that ProcDriftingAid gives for the
        // handbrake, with -1, cannot occur, as that case has returned above.
        if (ProcDriftingAid(slide) != DriftingAidType::eFast) return tuning->minCarForwardRotSpeed;
        return Lerp(tuning->minCarForwardRotSpeed, tuning->maxCarForwardRotSpeed,
                    ShareOfWay(0, tuning->maxSteeringAngleOnPressHandbrake, slide));
    }
    return isTilt ? tuning->carForwardRotSpeedAccerCtrlCommon : tuning->carForwardRotSpeedKeyCtrlCommon;
}

float CarDriftingController::RotSpeed(float dt) {
    float full = FullRotSpeed();
    if (IsTiltMode()) {
        // Here the rate follows the lock directly, without building up: full 60 at lock -0.5 gives
        // -30.
        if (tuning->useSteeringControlRotSpeedInAcceralater) return state->curRotSpeed = full * state->carSteering;
        if (int direction = TiltDirection()) return CalculateCarRotSpeed(true, direction < 0, full, dt);
        ReleaseRotation(tuning->carForwardRotSpeedDampingOnRelease *
                        tuning->carForwardRotSpeedDampingScaleInAcceralater * dt);
        return state->curRotSpeed;
    }
    if (int direction = KeyDirection()) return CalculateCarRotSpeed(false, direction < 0, full, dt);
    // KeyDirection was 0, so a pressed left key means both. The lock returns 0 but leaves
    // curRotSpeed stored, so the turn resumes from there when one key is let go.
    if (masterCarDync->StateSteerLeft()) return tuning->lockRotateOnLeftRightPress ? 0 : state->curRotSpeed;  // both
    ReleaseRotation(tuning->carForwardRotSpeedDampingOnRelease * dt);
    return state->curRotSpeed;
}

void CarDriftingController::ReleaseRotation(float damping) {
    // The rate holds until the reset countdown is over, then falls towards 0.
    if (m_steerResetCountDown <= 0) state->curRotSpeed = MoveTowards(state->curRotSpeed, 0, damping);
}

float CarDriftingController::CalculateCarRotSpeed(bool bInputAccer, bool bLeft, float maxRotSpeed, float dt) {
    float rate = tuning->carForwardRotSpeedDampingOnPress;
    if (tuning->useDifferentRotSpeedDampingOnPress) {
        // Pulling out means steering to the side where the body already hangs, or from the centre;
        // pulling in brings it back across.
        bool isPullingOut = bLeft ? state->carSteering <= 0 : state->carSteering >= 0;
        rate = isPullingOut ? tuning->carForwardRotSpeedDampingPullOutOnPress
                            : tuning->carForwardRotSpeedDampingPullInOnPress;
    }
    if (bInputAccer) rate *= tuning->carForwardRotSpeedDampingScaleInAcceralater;
    // Left is negative, and a change of side passes through 0: from 10 towards -60 at 200 per s, a
    // step of 0.02 s gives 6.
    state->curRotSpeed = MoveTowards(state->curRotSpeed, bLeft ? -maxRotSpeed : maxRotSpeed, rate * dt);
    return state->curRotSpeed;
}

/// Turns the travel and sets the body across it, about a point ahead of the car when the tuning names one.
void CarDriftingController::TurnTravel(Vector3& travel, float yaw) {
    CarPhysicCalculator& step = *masterCarDync->CarPhyCalculator();
    const CarSpinHandler& spin = masterCarDync->SpinHandlerData();
    Quaternion rotation = step.CarTransDummyRotation();
    Vector3 up = rotation * Vector3::Up();
    // Taken with the old rotation. The position is worked back from it after the turn, so this
    // point stays in place while the tail swings round it.
    Vector3 pivot = step.CarTransDummyPosition() + rotation * Vector3::Forward() * spin.offset.z;
    Quaternion along = StandOn(rotation, travel, up) * Yaw(yaw);
    travel = along * Vector3::Forward();
    // Keeps the rule of the drift that the body stands off the travel by exactly the steering
    // angle.
    rotation = along * Yaw(state->carSteeringAngle);
    step.SetCarTransDummyRotation(rotation);
    if (spin.enable) step.SetCarTransDummyPosition(pivot - rotation * Vector3::Forward() * spin.offset.z);
}

// Lays the travel along the surface. In a jump board's range just the board itself counts, so a
// ray that meets something else leaves the slope of the travel as it is.
Vector3 CarDriftingController::OntoGround(Vector3 travel) const {
    const CarRayTester& rays = masterCarDync->RayTesterData();
    if (state->isInJumpingBoardRange) {
        bool isOnBoard = rays.carDownHit.HitsLayer(GameConfig::LayerJumpBoard);
        return isOnBoard ? DirectionOn(travel, rays.carDownHit.hitInfo.normal) : travel.Normalized();
    }
    return rays.vertHit.hit ? DirectionOn(travel, rays.vertHit.hitInfo.normal) : travel.Normalized();
}

// Tells whether the driver steers back towards the course of the road, which earns the faster
// turn. The angle stays -1 on each return before it is measured.
CarDriftingController::DriftingAidType CarDriftingController::ProcDriftingAid(float& angleFromVeloToTangent) {
    common->driftingAidTragetTrans = nullptr;
    angleFromVeloToTangent = -1;
    if (!tuning->enableDriftingAssistant) return DriftingAidType::eNone;
    if (masterCarDync->StateHandbrake()) return DriftingAidType::eFast;

    auto [last, previous, next] = CarSurroundings::LastWayPoint(*masterCarDync);
    if (!last) return DriftingAidType::eNone;
    Vector3 here = last->Position(), toCar = masterCarDync->CarPosition() - here;
    // -1 marks a neighbour that does not exist.
    float toPrevious = previous ? Angle(toCar, previous->Position() - here) : -1;
    float toNext = next ? Angle(toCar, next->Position() - here) : -1;
    Transform* target = nullptr;
    // The car lies on the segment whose direction is closer: 150 to the previous and 20 to the
    // next picks the next. A lone neighbour counts up to 90 degrees, beyond which the car is off
    // that segment.
    if (toPrevious > 0 && toNext > 0) target = toPrevious < toNext ? previous : next;
    else if (toPrevious > 0 && toNext < 0 && toPrevious <= 90) target = previous;
    else if (toNext > 0 && toPrevious < 0 && toNext <= 90) target = next;
    if (!target) return DriftingAidType::eNone;
    common->driftingAidTragetTrans = target;

    Vector3 segment = target->Position() - here;
    // How far along the segment the car is: 10 m of 40 give 0.25. Points in the same place would
    // divide by 0.
    float share = segment.Length() > 0 ? Dot(segment.Normalized(), toCar) / segment.Length() : 0;
    Vector3 tangent = Slerp(last->Forward(), target->Forward(), share);
    float slide = Angle(state->velocity, tangent);
    // Way points may face against the travel; 170 degrees become 10 with the tangent turned round.
    if (slide > 90) tangent = -tangent, slide = 180 - slide;
    angleFromVeloToTangent = slide;
    if (slide <= 5) return DriftingAidType::eSlow;

    const VertHitRay& below = masterCarDync->RayTesterData().vertHit;
    Vector3 up = below.hit ? below.hitInfo.normal : Vector3::Up();
    // Compares directions, not places: true when the travel points to the right of the tangent.
    bool isRightOfRoad = Angle(Cross(tangent, state->velocity), up) < 90;
    bool steersBack = isRightOfRoad ? masterCarDync->IsCarSteeringLeft() : masterCarDync->IsCarSteeringRight();
    return steersBack ? DriftingAidType::eFast : DriftingAidType::eSlow;
}
