// Steering by keys or tilt, and the brakes.
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/DrivingMath.h"
#include "game/physics/WheelCollision.h"

// Turns keys or tilt into a steering angle, and the brake keys into brake levels and wheel
// torques. The largest angle allowed at this speed is found first, then one of the steering ways
// moves the angle within it, and the front wheels are drawn last. In a drift carDriftingController
// takes over both the limit and the steering. The brake levels built up here, carBrake and
// carHandBrake, are also what BrakeForce slows the car by.
void CarPhysicCalculator::UpdateCarSteering(float dt) {
    const AcceralaterInputCollector& tilt = carDebug.AccerInputCollector;
    float judgeAngle = state.isCarDrifting ? carDync.FakeDriftExtData().acceralaterJudgeAngle
                                           : carSteering.acceralaterControlSteering.acceralaterJudgeAngle;
    // Tilt is compared as a sine: a judge angle of 30 degrees needs more than 0.5 on the x axis.
    float threshold = std::sin(judgeAngle * degreesToRadians);
    bool isTiltMode = tilt.IsInUse() && carSteering.enableAcceralaterInput;
    hasAccerSteeringLeft = isTiltMode && tilt.avgAccer.x < -threshold;
    hasAccerSteeringRight = isTiltMode && tilt.avgAccer.x > threshold;
    bool left = keyState.leftPressed, right = keyState.rightPressed;
    isCarSteeringLeft = (left && !right) || (hasAccerSteeringLeft && !hasAccerSteeringRight);
    isCarSteeringRight = (right && !left) || (hasAccerSteeringRight && !hasAccerSteeringLeft);

    ProcessCalcMaxSteeringAngle(dt);
    // During the lock after a hit the steering share stays put, but the angle below still follows
    // the changing limit.
    if (hitData.lockSteeringAndThrottleCountDown <= 0) {
        if (state.isCarDrifting) carDriftingController.ProcSteering(dt);
        else if (isTiltMode) ProcessAcceralaterSteeringOnRacing();
        else if (carSteering.extKeyCtrlSteering.enable) ProcessExtKeySteeringOnRacing();
    }
    state.carSteeringAngle = state.carMaxSteeringAngle * state.carSteering;
    DrawFrontWheels();
}

/// In a drift the wheels point against the slide.
void CarPhysicCalculator::DrawFrontWheels() {
    WheelCollision *left = carDync.FrontLeftWheelCollider(), *right = carDync.FrontRightWheelCollider();
    if (!left || !right) return;
    float target = std::clamp(state.isCarDrifting ? -state.carSteeringAngle : state.carSteeringAngle, -45.0f, 45.0f);
    // Outside a drift each call goes half of the way left: towards 20 degrees the wheels stand at
    // 10, 15, then 17.5. In a drift they jump to the target.
    float angle = state.isCarDrifting ? target : Lerp(left->SteerAngle(), target, 0.5f);
    left->SetSteerAngle(angle);
    right->SetSteerAngle(angle);
}

void CarPhysicCalculator::ProcessCalcMaxSteeringAngle(float dt) {
    if (state.isCarDrifting) carDriftingController.ProcMaxSteeringAngle(dt);
    else state.carMaxSteeringAngle = CalcMaxSteeringAngleOnCommonRun();
}

float CarPhysicCalculator::CalcMaxSteeringAngleOnCommonRun() const {
    float speed = state.speedKMH;
    const CarSteering::SteeringAngleLevel *start, *end;
    // The table of speeds goes first; the low and high speed figures serve where it has no
    // matching pair. Between 30 degrees at 50 km/h and 10 at 100, a speed of 75 gives 20.
    if (carSteering.FindSpeedAngleLevel(start, end, speed))
        return Lerp(start->maxSteeringAngle, end->maxSteeringAngle, ShareOfWay(start->speedKMH, end->speedKMH, speed));
    return Lerp(carSteering.maxSteeringAngleOnLowSpeed, carSteering.maxSteeringAngleOnHighSpeed,
                ShareOfWay(carSteering.lowSpeedKMH, carSteering.highSpeedKMH, speed));
}

/// Degrees per s at the present speed, of turning and of letting go.
CarPhysicCalculator::SteeringSpeeds CarPhysicCalculator::SpeedsBetweenStandAndTop() const {
    const CarSteering::ExtKeyCtrlSteering& keys = carSteering.extKeyCtrlSteering;
    // The top speed is the cap last set by CalcCarSpeedOnGround, so it moves with level, nitro,
    // turbo and slope.
    float share = ShareOfWay(0, state.carTopSpeedKMH, state.speedKMH);
    return {Lerp(keys.steeringSpeed, keys.steeringSpeedAtTopSpeed, share),
            Lerp(keys.steeringReleaseSpeed, keys.steeringReleaseSpeedAtTopSpeed, share)};
}

void CarPhysicCalculator::ProcessAcceralaterSteeringOnRacing() {
    SteeringSpeeds speeds = SpeedsBetweenStandAndTop();
    float tilt = carDebug.AccerInputCollector.avgAccer.x * carSteering.acceralaterControlSteering.steeringSensitivity;
    float target = std::clamp(tilt, -1.0f, 1.0f) * state.carMaxSteeringAngle;
    float step = speeds.turn * Dt();
    // Opposite signs mean that the wheels still point the other way; letting go and turning then
    // add up.
    if (state.carSteeringAngle * target < 0 && carSteering.extKeyCtrlSteering.overlieTurnSpeedOnCounterSteer)
        step += speeds.release * Dt();
    if (Dt() > 0) common.carWheelSteeringSpeed = step / Dt();
    carDync.SetCarSteeringAngle(MoveTowards(state.carSteeringAngle, target, step), true);
}

void CarPhysicCalculator::ProcessExtKeySteeringOnRacing() {
    const CarSteering::ExtKeyCtrlSteering& keys = carSteering.extKeyCtrlSteering;
    SteeringSpeeds speeds = SpeedsBetweenStandAndTop();
    const CarSteering::SteeringAngleLevel *start, *end;
    if (carSteering.FindSpeedAngleLevel(start, end, state.speedKMH)) {
        float share = ShareOfWay(start->speedKMH, end->speedKMH, state.speedKMH);
        // Figures from the table replace the ones between stand and top speed altogether.
        speeds = {Lerp(start->steeringSpeed, end->steeringSpeed, share),
                  Lerp(start->steeringReleaseSpeed, end->steeringReleaseSpeed, share)};
    }

    float angle = state.carSteeringAngle, limit = state.carMaxSteeringAngle, lock = std::fabs(state.carSteering);
    // In linear mode letting go slows down towards the middle, and turning, below, slows down
    // towards full lock: 100 degrees per s at 0.75 lock becomes 25.
    float release = speeds.release * Dt() * (keys.useLinearSteeringSpeed ? lock : 1);
    // Both keys together cancel out and let the steering go back.
    float direction = float(keyState.rightPressed) - float(keyState.leftPressed);
    float move = 0;
    if (direction == 0) {
        if (angle != 0) move = release;
        angle = MoveTowards(angle, 0, move);
    } else if (angle * direction >= limit) {
        // The limit can shrink as the car gets faster, so an angle beyond it is brought back at
        // once.
        angle = limit * direction;
    } else {
        move = speeds.turn * Dt() * (keys.useLinearSteeringSpeed ? 1 - lock : 1);
        if (angle * direction < 0 && keys.overlieTurnSpeedOnCounterSteer) move += release;
        angle += move * direction;
    }
    // Without movement the last wheel speed is kept, and a step of no length must not divide.
    if (move != 0 && Dt() > 0) common.carWheelSteeringSpeed = move / Dt();
    carDync.SetCarSteeringAngle(angle, true);
}

void CarPhysicCalculator::UpdateCarDrifting(float dt) {
    carDriftingController.ProcDrifting(dt);
    ApplyBrakeForce();
}

void CarPhysicCalculator::ApplyBrakeForce() {
    // In reverse under negative throttle the brake key does not brake.
    bool drivesBackwards = state.carThrottle < 0 && state.isCarReversing;
    // The level builds up over handbrakeTime while the key is held and drops to 0 as soon as it is
    // released.
    state.carHandBrake =
        keyState.handBraked ? Clamp01(state.carHandBrake + ShareOfTime(Dt(), carBrake.handbrakeTime)) : 0;
    state.carBrake =
        keyState.braked && !drivesBackwards ? Clamp01(state.carBrake + ShareOfTime(Dt(), carBrake.brakeTime)) : 0;

    float brake = state.carBrake * carBrake.maxBrakeTorque,
          handBrake = state.carHandBrake * carBrake.maxHandBrakeTorque;
    // Without input or on a forced stop, this large torque is added on every wheel, whatever the
    // brake levels are.
    float locked = !carDync.AcceptInput() || carDync.ForceStopOnRoad() ? 99999 : 0;
    // Half for each wheel of the axle: a brake torque of 1000 with a front ratio of 0.6 puts 300
    // on each front wheel.
    float front = 0.5f * (carBrake.frontBrakeRatio * brake + carBrake.frontHandBrakeRatio * handBrake) + locked;
    float rear = 0.5f * (carBrake.rearBrakeRatio * brake + carBrake.rearHandBrakeRatio * handBrake) + locked;
    // Relies on the two front wheels coming first in WheelIndex; a missing wheel is passed over.
    for (int i = 0; i < int(WheelIndex::wheelMax); ++i)
        if (WheelCollision* wheel = carDync.GetWheelCollision(WheelIndex(i)))
            wheel->SetBrakeTorque(i < 2 ? front : rear);
}
