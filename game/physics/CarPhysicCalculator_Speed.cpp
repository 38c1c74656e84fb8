// Speed levels, the game's gears, and how fast the car is after this step.
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/CarSurroundings.h"
#include "game/physics/DrivingMath.h"

/// What moves the car along its path in this step, in newtons; a locked or shifting car has none of the first three.
struct CarPhysicCalculator::Push {
    float driving = 0, nitro = 0, turbo = 0;
    float rolling = 0;  ///< resistance of the ground; pushes while the driver does not
    float total = 0;    ///< everything together, slope and brakes included

    // Slope and brakes are left out, so ChangeSpeed treats a car as coasting however steep the
    // road is.
    bool BeatsResistance() const { return std::fabs(rolling) < std::fabs(turbo + nitro + driving); }
};

void CarPhysicCalculator::UpdateCarSpeedCurve() {
    // The methods below take the first and last speed level without asking, so an empty table must
    // end here.
    if (!carDync.NeedUpdateSpeedCurve() || carSpeedCurve.speedLevels.empty()) return;
    // Has to be set before StandOnProbedGround, which places the car at this height.
    carDync.MinDistFromCarOriToGround = carStructure.minDistOffset + carStructure.wheelBottomYInCarSpace;
    if (!carDync.AcceptInput() || carDync.ForceStopOnRoad()) {
        StandOnProbedGround();
        if (CarSurroundings::IsWaitingForStart()) {
            // Before the start the car is only placed: without velocity, and with no levels or
            // motion reckoned.
            carDync.SetCarVelocity({});
            return;
        }
    }
    if (carRigid && carRigid->UseGravity()) carRigid->SetUseGravity(false);  // the car falls by its own rules
    if (state.isCarDrifting || (IsCarInAir() && jumpInfo.isJumping)) carDync.SetNeedBlendOnNitroStopDrifting(false);

    // Sets speedLV and shiftRate, which CalcCarSpeedModify needs, so the order of these calls
    // matters.
    CalcCarSpeedLevel();
    CalcCarSpeedModify();
    CalcCarMotion();
}

// Puts the car's origin above the probed point along the road's normal and tilts the car to the
// road while keeping its heading. Without a hit the car stays where it is.
void CarPhysicCalculator::StandOnProbedGround() {
    if (!rays.vertHit.hit) return;
    Vector3 normal = rays.vertHit.hitInfo.normal;
    Quaternion rotation = CarTransDummyRotation();
    dummy->Place().SetPose(rays.vertHit.hitInfo.point + normal * carDync.MinDistFromCarOriToGround,
                           StandOn(rotation, rotation * Vector3::Forward(), normal));
}

// Chooses the speed level by present speed, throttle and steering. At most one branch acts in a
// step, and a running pause holds back the others.
void CarPhysicCalculator::CalcCarSpeedLevel() {
    const auto& levels = carSpeedCurve.speedLevels;
    int top = int(levels.size()) - 1;
    lastSpeedLevel = currentSpeedLevel;
    // The level is used as an index from here on. The old value is kept before clamping, so a
    // corrected level is reported as a change too.
    currentSpeedLevel = std::clamp(currentSpeedLevel, 0, top);
    float shiftTime = state.isCarEjectingNitro ? 0 : carSpeedCurve.gearShiftTime;  // nitro shifts without a pause
    bool isShifting = shiftTime > 0 && shiftSpeedLevelCountDown > 0;
    // Rises from 0 to 1 during the pause: with 0.1 s left of 0.4 s it is 0.75. ReckonPush takes
    // anything but 1 as shifting.
    shiftRate = isShifting ? 1 - std::min(shiftSpeedLevelCountDown, shiftTime) / shiftTime : 1;
    // Stays on the level that the step began with, so a shift made below changes force and cap
    // only in the next step.
    speedLV = &levels[currentSpeedLevel];

    float speed = state.speed, throttle = state.carThrottle;
    bool isFullLock = std::fabs(state.carSteering) == 1;
    // The cap can equal a level's top, and a speed read back from a vector may stay one bit below it for ever.
    if (isShifting) {
        shiftSpeedLevelCountDown -= Dt();
    } else if (accelerateOnShiftUpSpeedLevel) {
        // Something may have stopped the car meanwhile: uphill it would never get away again in a high level.
        if (currentSpeedLevel > 1 && speed < levels[0].topSpeed) currentSpeedLevel = 0;
        // After a shift up no further one is allowed until the car has passed the top speed of the
        // level it left. Testing for level 0 first keeps the index from becoming -1.
        if (currentSpeedLevel == 0 || (throttle > 0 && speed > levels[currentSpeedLevel - 1].topSpeed))
            accelerateOnShiftUpSpeedLevel = false;
        else if (throttle < 0 || (throttle > 0 && isFullLock)) ShiftDownWhenSlow(shiftTime);
    } else if (speed < levels[0].topSpeed - epslonSpeed) {
        // A car slower than the first level's top goes straight to level 0, without a pause and
        // past the levels between.
        currentSpeedLevel = 0;
    } else if (throttle > 0 && speed >= speedLV->topSpeed - epslonSpeed && currentSpeedLevel < top) {
        ++currentSpeedLevel;
        shiftSpeedLevelCountDown = shiftTime;
        accelerateOnShiftUpSpeedLevel = true;
    } else if (throttle < 0 || (throttle > 0 && isFullLock)) {
        ShiftDownWhenSlow(shiftTime);
    }

    // Time under throttle grows with positive and shrinks with negative throttle, and stands still
    // during a pause.
    if (!isShifting)
        throttleTimeLength = std::clamp(throttleTimeLength + Dt() * throttle, 0.0f, carSpeedCurve.maxAccerTimeLength);
    state.speedLevel = currentSpeedLevel;
    if (currentSpeedLevel != lastSpeedLevel) carDync.SetCarShiftSpeedLevel();
}

// Goes down one level at most, and only below that level's own startSpeed. speedLV must still
// point to the current level.
void CarPhysicCalculator::ShiftDownWhenSlow(float shiftTime) {
    if (currentSpeedLevel == 0 || state.speed >= speedLV->startSpeed) return;
    --currentSpeedLevel;
    shiftSpeedLevelCountDown = shiftTime;
    accelerateOnShiftUpSpeedLevel = false;
}

void CarPhysicCalculator::CalcCarSpeedModify() {
    if (IsCarInAir()) CalcCarSpeedInAir();
    else CalcCarSpeedOnGround();
}

// In the air only gravity and down force change the velocity; throttle, brakes and resistance play
// no part.
void CarPhysicCalculator::CalcCarSpeedInAir() {
    bool isInJump = jumpInfo.isJumping || state.isInJumpingBoardRange;
    float factor = isInJump ? carAero.downForceScaleFactorOnJumping : carAero.downForceScaleFactorOnCommonRun;
    // Down force is in newtons, so dividing by the mass makes it an acceleration that can be added
    // to gravity.
    float gravity = carGravitySetting.gravitySize + state.carAeroDownForce * factor / carDync.CarMass();
    carDync.SetCarVelocity(state.velocity + carGravitySetting.gravityDir * (std::min(gravity, 1000.0f) * Dt()));
}

void CarPhysicCalculator::CalcCarSpeedOnGround() {
    // Wheels off the road but the road close below: there is no contact normal to reckon with.
    Vector3 down = carGravitySetting.gravityDir;
    Vector3 ground = state.groundNormal.SquaredLength() > 0 ? state.groundNormal : -down;
    float groundToGravity = Angle(down, ground);  // 180 on a level road, 90 or less where the road hangs over
    if (groundToGravity <= 90) FallOffOverhang(ground, groundToGravity);
    RefreshAxes();
    // Below here speed is reckoned along the car's path, which suits neither a falling car nor one
    // in a drift.
    if (isCarWillDrop || state.isCarDrifting) return;

    // A push may have turned its way round; a car that spins out of a jump only looks that way.
    bool isBackwards = !jumpInfo.isJumping && Dot(state.velocity, carForward) < (carSpeedWithSign < 0 ? 1 : -1);
    // The limits of 1 and -1 m/s keep the sign from flickering near standstill: a car going
    // forwards at 0.5 m/s that is pushed to -0.5 still counts as going forwards, and turns
    // backwards only below -1.
    carSpeedWithSign = isBackwards ? -state.speed : state.speed;
    float cap = SpeedCap();
    state.carTopSpeedKMH = cap * kmhPerMs;
    // Must be called once per step, since SteeringDrag runs a countdown inside it.
    Push push = ReckonPush(ground, groundToGravity);
    float acceleration = push.total / carDync.CarMass();
    // While heading and travel disagree after a hit, the velocity is worked on as a vector; a
    // single speed along the path would keep the sideways part.
    if (state.combineCarForwardAndVeloOnHitOtherCar) {
        JoinHeadingAndTravel(ground, acceleration * Dt());
    } else {
        ChangeSpeed(push, cap, acceleration * Dt());
        state.speed = std::fabs(carSpeedWithSign);
        state.speedKMH = state.speed * kmhPerMs;
        Vector3 direction = state.velocity.Length() < epslonSpeed ? carForward : state.velocity.Normalized();
        state.velocity = direction * state.speed;
    }
    common.carAacceleration = state.velocity.Normalized() * acceleration;
}

/// Speed presses a car onto a ceiling; too little of it, and gravity pulls the car off.
void CarPhysicCalculator::FallOffOverhang(Vector3 ground, float groundToGravity) {
    float mass = carDync.CarMass();
    float holding = mass * state.speed * state.speed + state.carAeroDownForce * carAero.downForceScaleFactorOnCommonRun;
    // 1 under a level ceiling and 0 on a vertical wall, where practically nothing pulls the car
    // off.
    float share = std::cos(groundToGravity * degreesToRadians);
    float pulling = share * mass * carGravitySetting.gravitySize;
    if (holding >= pulling) return;
    // At 60 degrees the share is 0.5. A car of 1000 kg under a gravity of 10 is pulled with 5000;
    // at 2 m/s and without down force 4000 hold it, so the missing 1000 give 2 m/s² along gravity.
    Vector3 gain = carGravitySetting.gravityDir * ((pulling - holding) / share / mass * Dt());
    carDync.SetCarVelocity(state.velocity + gain);
    // The car drops only once its velocity points away from the road surface.
    if (Angle(state.velocity, ground) < 90) isCarWillDrop = true;
}

/// m/s that the car is held at in this step.
float CarPhysicCalculator::SpeedCap() const {
    // Starts from the last level's top speed; nitro can only raise it.
    float cap = carSpeedCurve.speedLevels.back().topSpeedKMH / kmhPerMs;
    size_t nitroLevel = size_t(state.carEjectingNitroLevel);
    if (state.isCarEjectingNitro && nitroLevel < carNitro.nitroEjectLevels.size())
        cap = std::max(cap, carNitro.nitroEjectLevels[nitroLevel].topSpeed);
    // Without nitro the current level sets the cap and steering lowers it: from 40 m/s with 108
    // km/h at full lock, half steering gives 35 m/s.
    if (!state.isCarEjectingNitro && carSteering.maxSpeedKMHOnSteeringMax < speedLV->topSpeedKMH)
        cap = Lerp(speedLV->topSpeed, carSteering.maxSpeedKMHOnSteeringMax / kmhPerMs, std::fabs(state.carSteering));
    if (state.isCarTurboActive) cap += carTurbo.topSpeedKMHIncrement / kmhPerMs;
    if (carSpeedCurve.topSpeedKMHIncrementOnMaxSlpoe != 0 && carSpeedCurve.maxSlopeAngle > 0) {
        // 90 degrees between nose and gravity is level. With a maxSlopeAngle of 20, a nose 10
        // degrees down adds half the increment and one 10 degrees up takes half away.
        float downhill = (90 - Angle(carForward, carGravitySetting.gravityDir)) / carSpeedCurve.maxSlopeAngle;
        cap += std::clamp(downhill, -1.0f, 1.0f) * carSpeedCurve.topSpeedKMHIncrementOnMaxSlpoe / kmhPerMs;
    }
    return std::max(cap, 0.0f);
}

CarPhysicCalculator::Push CarPhysicCalculator::ReckonPush(Vector3 ground, float groundToGravity) {
    float mass = carDync.CarMass(), weight = mass * carGravitySetting.gravitySize;
    bool isShifting = shiftRate != 1, isLocked = hitData.lockSteeringAndThrottleCountDown > 0;

    float throttle = 0;
    // From here on this is a force, negative in reverse, and 0 during a shift or without input.
    if (carDync.AcceptInput() && !isShifting) throttle = speedLV->dragForce * state.carThrottle * state.grip;
    float steeringDrag = SteeringDrag(groundToGravity);

    Push push;
    // Resistance gets the sign opposite to the throttle's. With a weight of 10000 N and a
    // resistance of 0.1 on a level road it is -1000 under throttle and 1000 in reverse.
    push.rolling =
        weight * std::fabs(Dot(ground, carGravitySetting.gravityDir)) * state.resistance * (throttle > 0 ? -1 : 1);
    if (!isLocked) push.driving = throttle * steeringDrag;
    if (!isLocked && !isShifting) push.nitro = state.carNitroForceSize, push.turbo = common.curTurboForce;

    float along = push.rolling;
    if (state.isCarEjectingNitro) {
        if (carNitro.useNitroForceReplaceDrivenForce) push.driving = 0;
        // Steering weakens nitro as it does the driving force, but turbo, added below, stays
        // whole.
        along = steeringDrag * push.nitro + (carNitro.ignoreRollingResistance ? 0 : push.rolling);
    }
    along += push.driving + push.turbo;

    bool isUphill = false;
    float gravity = GravityAlongPath(ground, isUphill) * weight;
    // Gravity comes without a sign. It is added when going downhill without reverse throttle or
    // uphill with it, and subtracted otherwise.
    along += isUphill == (throttle < 0) ? gravity : -gravity;
    float brake = BrakeForce() * mass;
    // Brakes work against the travel: they lower the sum when the car moves nose first and raise
    // it when it moves backwards.
    push.total = jumpInfo.isJumping || Angle(state.velocity, carForward) < 90 ? along - brake : along + brake;
    return push;
}

/// The share of the weight that pulls along the car's path.
float CarPhysicCalculator::GravityAlongPath(Vector3 ground, bool& isUphill) const {
    Vector3 slope = ProjectOnPlane(carGravitySetting.gravityDir, ground);
    // At walking pace or less the velocity gives no reliable direction, so the nose stands in for
    // it.
    Vector3 travel = state.speed < 0.1f ? carForward : state.velocity;
    isUphill = travel.y > 0 && Angle(travel, {travel.x, 0, travel.z}) > epslonAngle;
    // On a slope of 30 degrees this gives 0.5 straight up or down and 0 straight across. The sign
    // is lost here, which is why isUphill is handed back as well.
    return std::fabs(slope.Length() * std::cos(Angle(slope, travel) * degreesToRadians));
}

/// m/s².
float CarPhysicCalculator::BrakeForce() const {
    // A car hit within the last second after the match is spared the full brake below, so that it
    // can roll out.
    bool rollsOutAfterHit = state.noneCollisionTimeLength < 1 && CarSurroundings::IsMatchOver(carDync);
    // In reverse, forward throttle does the braking.
    float brake = state.isCarReversing ? std::max(state.carThrottle, 0.0f) : state.carBrake;
    if (!carDync.AcceptInput() && !rollsOutAfterHit) brake = 1;
    // Added on top, so both brakes at full give twice brakeDeceleration.
    if (carThrottle.handBrakeStopThrottle) brake += state.carHandBrake;
    return brake * carBrake.brakeDeceleration;
}

/// The share of the driving force that is left.
float CarPhysicCalculator::SteeringDrag(float groundToGravity) {
    float share = 1, scale = carSpeedCurve.dragForceScaleOnSteering;
    switch (carSpeedCurve.dragFoceScaleModeOnSteering) {
        case CarSpeedCurve::DragFoceScaleModeOnSteering::eConst: share = state.carSteering != 0 ? scale : 1; break;
        case CarSpeedCurve::DragFoceScaleModeOnSteering::eLinear:
            // With a scale of 0.6, half steering leaves 0.8 of the force.
            share = Lerp(1, scale, std::fabs(state.carSteering));
            break;
        case CarSpeedCurve::DragFoceScaleModeOnSteering::eTriangulation:
            share = std::cos(state.carSteeringAngle * degreesToRadians);
            break;
    }
    // On an overhang this replaces the steering's share: half the force at 60 degrees, none under
    // a level ceiling.
    if (groundToGravity < 90) share = 1 - std::cos(groundToGravity * degreesToRadians);
    // After a hit between cars there is no driving force until the countdown ends. It runs down
    // here, so a second call in a step would shorten it.
    if (hitData.lockThrottleCountDownOnCarHitCar <= 0) return share;
    hitData.lockThrottleCountDownOnCarHitCar -= Dt();
    return 0;
}

/// After a hit between cars, until heading and travel agree again.
void CarPhysicCalculator::JoinHeadingAndTravel(Vector3 ground, float gain) {
    using Align = CarCollision::CarForwardCarVeloAllignType;
    Vector3 travel = DirectionOn(state.velocity, ground), heading = DirectionOn(carForward, ground);
    float angle = Angle(travel, heading);
    if (carCollision.carForwardCarVeloAllignType == Align::eCarVelocityAllignToCarForward) {
        // Within one degree the two count as joined, and the usual reckoning takes over in the
        // next step.
        if (angle < 1) {
            state.combineCarForwardAndVeloOnHitOtherCar = false;
            return;
        }
        float step = std::fabs(carBrake.brakeDeceleration * Dt());
        Quaternion rotation = CarTransDummyRotation();
        // In the car's own axes x is the sideways slip, which is worn down to 0, and z the speed
        // ahead, which grows only under throttle.
        Vector3 local = rotation.Inverse() * state.velocity;
        local.x = MoveTowards(local.x, 0, step);
        if (keyState.throttled && hitData.lockThrottleCountDownOnCarHitCar <= 0) local.z += gain;
        else local.z = MoveTowards(local.z, 0, step);
        carDync.SetCarVelocity(rotation * local);
    } else if (carCollision.carForwardCarVeloAllignType == Align::eCarForwardAllignToCarVelocity) {
        float turn = carCollision.correctRotSpeedFast * Dt();
        // The last bit is left as it is, which also keeps the division below from meeting an angle
        // of 0.
        if (angle <= turn) {
            state.combineCarForwardAndVeloOnHitOtherCar = false;
            return;
        }
        // At 30 degrees apart and 6 per step the first step goes 0.2 of the way; later ones go a
        // larger share of a smaller rest, so the turning rate stays even.
        SetCarTransDummyRotation(StandOn(CarTransDummyRotation(), Slerp(heading, travel, turn / angle), ground));
        RefreshAxes();
    }
}

void CarPhysicCalculator::ChangeSpeed(const Push& push, float cap, float gain) {
    // A reference, so each change below goes straight into carSpeedWithSign.
    float& speed = carSpeedWithSign;
    bool isLocked = carDync.NeedLockCarTopSpeed(), isAtCap = speed >= cap;
    float damping = carStructure.speedDamping / kmhPerMs * Dt();
    if (!push.BeatsResistance()) {
        if (!isLocked) return;
        bool isHeldByNitro = state.isCarEjectingNitro && isAtCap;
        // A coasting car loses speed without passing 0. With nitro at the cap it only eases down
        // to the cap.
        speed = isHeldByNitro ? MoveTowards(speed, cap, damping) : MoveTowards(speed, 0, std::fabs(gain));
        return;
    }
    if (!isAtCap) {
        // SpeedCap is never below 0, which keeps the two limits of the clamp in order.
        float slowest = -carStructure.maxReverseSpeed / kmhPerMs;
        speed = std::clamp(speed + gain, slowest, cap);
        return;
    }
    if (isLocked) {
        // Also when nitro ends during a turbo: the cap falls at once, the car must not lose 10 m/s in one frame.
        bool isBoosted = state.isCarEjectingNitro || state.isCarTurboActive;
        if (isBoosted || state.speedKMH > carSpeedCurve.speedLevels.back().topSpeedKMH)
            speed = std::max(speed - damping, cap);
        else speed = std::max(speed - carStructure.speedDampingOnSteering / kmhPerMs * Dt(), cap);
    }
    // At the cap a forward gain is dropped, but reverse throttle must still be able to slow the
    // car.
    if (state.carThrottle < 0) speed += gain;
}

// Returns the first level whose top lies above the value: with tops of 10, 20 and 30, a speed of
// 20 gives level 2. Past the last top it stays at the last level; with no levels the result is -1.
int CarPhysicCalculator::GetWantedSpeedLevel(bool byThrottleTime) const {
    const auto& levels = carSpeedCurve.speedLevels;
    for (size_t i = 0; i < levels.size(); ++i)
        if (byThrottleTime ? levels[i].topTime > throttleTimeLength : levels[i].topSpeed > state.speed) return int(i);
    return int(levels.size()) - 1;
}

// Turns a speed back into throttle time along the level's line: from 10 m/s at 2 s to 20 m/s at 4
// s, a speed of 15 gives 3 s.
float CarPhysicCalculator::LookUpThrottleTime(int lv, float speed) const {
    const auto& levels = carSpeedCurve.speedLevels;
    if (lv < 0 || size_t(lv) >= levels.size() || size_t(lastSpeedLevel) >= levels.size()) return 0;
    const CarSpeedCurve::SpeedLevel& level = levels[lv];
    if (speed <= level.startSpeed) return level.startTime;
    return Lerp(level.startTime, level.topTime, ShareOfWay(level.startSpeed, level.topSpeed, speed));
}

// A hit can cost several levels at once, so the level is chosen afresh from the speed and the
// throttle time made to fit it. Clearing pause and flag lets the car pull and shift again at once.
void CarPhysicCalculator::AutoShiftGearOnCollision() {
    currentSpeedLevel = GetWantedSpeedLevel(false);
    throttleTimeLength = LookUpThrottleTime(currentSpeedLevel, state.speed);
    accelerateOnShiftUpSpeedLevel = false;
    shiftSpeedLevelCountDown = 0;
}

// Changes only the gear index in the state; currentSpeedLevel, which decides force and cap, stays
// as it is.
void CarPhysicCalculator::ResetToFirstGear() { state.gearIndex = 0; }
