// Nitro, turbo and the moves that combine them. These run after the step; what they push acts in the next one.
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/DrivingMath.h"

// Burns and refills the nitro bottle, burns and refills the turbo store, and starts and ends the
// moves that overlap the two. Nitro and turbo take one of two ways in a step: while active they
// use up their supply and leave a force in carNitroForceSize or curTurboForce for ReckonPush,
// otherwise they collect from a drift. Both forces are zeroed first, so that a step which returns
// early leaves no old push behind. The burn times kept along the way are what UpdateCarComboOpera
// uses to tell which of the two came first.
void CarPhysicCalculator::UpdateCarNitro(float dt) {
    state.carNitroForceSize = 0;
    float touchLimit = carCollision.stopNitroOnCollisionTime;
    bool hasTouchedTooLong = touchLimit > 0 && state.collisionTimeLength >= touchLimit;
    bool mustStop = keyState.handBraked || keyState.braked || state.isInJumpingBoardRange || hasTouchedTooLong ||
                    state.inAirTimeLength > 0.1f;
    if (state.isCarEjectingNitro && mustStop) {
        carDync.SetNitroActive(false);
    } else {
        // Comes before the isCarEjectingNitro test below, so that an ejection started here is
        // already burned and pushed in this step.
        if (keyState.nitroed && state.inAirTimeLength < 0.1f && !state.isInJumpingBoardRange) carDync.EjectNitro();
        // While this lock is set, PushByNitro burns volume but gives no force. It ends once both
        // steering keys are up, with the wheels set straight.
        if (common.lockNitroForceOnStopDrifting && !keyState.leftPressed && !keyState.rightPressed) {
            common.lockNitroForceOnStopDrifting = false;
            carDync.SetCarSteeringAngle(0, true);
        }
        if (state.isCarEjectingNitro) PushByNitro(dt);
        else CollectNitro(dt);
    }
    // Stands outside the branches above, so a jump fills the bottle even in a step that burns or
    // stops nitro.
    if (IsCarInAir() && jumpInfo.isJumping && !carDync.IsCarDeadAndFreeze())
        FillBottle(carNitro.nitroBottle.nitroCollectPerSecondOnJumping * dt);
}

void CarPhysicCalculator::PushByNitro(float dt) {
    const CarNitro::NitroBottle& bottle = carNitro.nitroBottle;
    float consume = bottle.nitroConsumePerSecond, force = bottle.nitroEjectForce, topSpeedKMH = 0;
    size_t level = size_t(state.carEjectingNitroLevel);
    // A level without an entry in the table burns and pushes with the bottle's own figures.
    if (level < carNitro.nitroEjectLevels.size()) {
        const CarNitro::EjectLevel& eject = carNitro.nitroEjectLevels[level];
        consume = eject.nitroConsumePerSecond, force = eject.nitroForce, topSpeedKMH = eject.topSpeedKMH;
    }
    // A timer runs only at its own level and falls to 0 at another, so a change of level starts
    // the count afresh.
    common.nitroLV1EjectTimeLength = level == 0 ? common.nitroLV1EjectTimeLength + dt : 0;
    common.nitroLV2EjectTimeLength = level == 1 ? common.nitroLV2EjectTimeLength + dt : 0;

    // During a combined move level 0 burns nothing, so the move cannot empty the bottle.
    bool isFree = level == 0 && common.carComboOperaType != CarComboOperaType::eNone;
    if (!isFree) state.carNitroVolumeRemain -= consume * dt;
    // With 0.5 left and 1.2 to burn the volume would be -0.7: it becomes 0, nitro stops and this
    // step gets no force. Exactly 0 still pushes once more.
    if (state.carNitroVolumeRemain < 0) {
        state.carNitroVolumeRemain = 0;
        carDync.SetNitroActive(false);
        return;
    }
    // These returns follow the burning on purpose of order: a locked or too fast car still pays
    // for its nitro.
    if (common.lockNitroForceOnStopDrifting || common.ignoreNitroForce) return;
    if (carStructure.lockMaxSpeedOnNitroActive && state.speedKMH >= topSpeedKMH) return;

    // Degrees between nose and travel. At 1 m/s or less the direction of travel says little, so it
    // counts as no slide.
    float slide = state.speed > 1 ? Angle(CarTransDummyRotation() * Vector3::Forward(), state.velocity) : 0;
    // Also keeps the linear share below above 0 and its divisor from being 0.
    if (slide >= bottle.maxEjectAngle) return;
    using Calc = CarNitro::NitroBottle::NitroForceCalc;
    // With a slide of 15 and a maxEjectAngle of 60, the cosine leaves about 0.97 of the force and
    // the linear rule 0.75. Other settings leave it whole.
    if (bottle.nitroForceCalc == Calc::eTriangulation) force *= std::cos(slide * degreesToRadians);
    else if (bottle.nitroForceCalc == Calc::eLinear) force *= 1 - slide / bottle.maxEjectAngle;
    state.carNitroForceSize = force;
}

/// A drift fills the bottle, at the whole rate as soon as it costs speed: the cars' figures count on that, and nothing on
/// maxSpeedKMHDiff.
void CarPhysicCalculator::CollectNitro(float dt) {
    common.nitroLV1EjectTimeLength = common.nitroLV2EjectTimeLength = 0;
    if (!state.isCarDrifting) return;
    const CarNitro::NitroCollectionOnDrifting& collection = carNitro.nitrlCollectionOnDrifting;
    float lost = std::max(common.carSpeedKMHLastRenderFrame - state.speedKMH, 0.0f);
    // The km/h lost are measured against a collect rate: with a maximum of 0.2 per second, losing
    // 0.2 km/h already gives the full rate.
    float share = ShareOfWay(0, collection.maxNitroCollectPerSecond, lost);
    FillBottle(Lerp(collection.minNitroCollectPerSecond, collection.maxNitroCollectPerSecond, share) * dt);
}

void CarPhysicCalculator::FillBottle(float volume) {
    float size = carNitro.nitroBottle.nitroVolumeSize;
    // The test leaves a volume that is already above the bottle's size as it is, instead of
    // cutting it down.
    if (state.carNitroVolumeRemain < size)
        state.carNitroVolumeRemain = std::min(state.carNitroVolumeRemain + volume, size);
}

void CarPhysicCalculator::UpdateCarTurbo(float dt) {
    common.curTurboForce = 0;
    if (!carTurbo.enable) {
        common.ResetTurboParam();
        return;
    }
    if (state.isCarTurboActive) {
        if (common.curTurboRemainTime > 0) common.curTurboRemainTime -= dt;
        float touchLimit = carCollision.stopTurboOnCollisionTime;
        bool hasTouchedTooLong = touchLimit > 0 && state.collisionTimeLength >= touchLimit;
        // Unlike nitro, turbo keeps burning under the foot brake.
        if (common.curTurboRemainTime <= 0 || state.isInJumpingBoardRange || keyState.handBraked || hasTouchedTooLong ||
            state.inAirTimeLength > 0.1f)
            carDync.SetTurboActive(false);
    } else if (keyState.turboPressed && common.curTurboVolume == carTurbo.maxVolume &&
               common.hasUpToTurboCollectThresholdAngle && state.inAirTimeLength < 0.1f &&
               !state.isInJumpingBoardRange) {
        carDync.EjectTurbo();
    }

    // Asked again because the branches above may just have started or stopped the turbo.
    if (state.isCarTurboActive) {
        // accerKMH is a gain in km/h per second: 36 on a car of 1000 kg is 10 m/s², so 10000 N.
        common.curTurboForce = carDync.CarMass() * carTurbo.accerKMH / kmhPerMs;
        common.curTurboActiveTimeLength += dt;
    } else {
        CollectTurbo(dt);
    }
    bool canUse = carDync.CanTurboUse();
    if (canUse != state.canTurboUseLastFrame) carDync.TriggerTurboCanUse(canUse);
}

/// A drift that has swung out far enough fills the store; a full one waits for a while after the drift.
void CarPhysicCalculator::CollectTurbo(float dt) {
    common.curTurboActiveTimeLength = 0;
    if (state.isCarDrifting) {
        float speed = Lerp(carTurbo.minCollectSpeed, carTurbo.maxCollectSpeed, std::fabs(state.carSteering));
        // std::min yields maxVolume itself once the store is full, which the exact comparison
        // before EjectTurbo depends on.
        common.curTurboVolume = std::min(common.curTurboVolume + speed * dt, carTurbo.maxVolume);
        // The flag stays set when the angle shrinks again, so one wide swing is enough for the
        // whole store.
        if (std::fabs(state.carSteeringAngle) >= carTurbo.driftingThresholdAngle)
            common.hasUpToTurboCollectThresholdAngle = true;
    }
    if (!common.isTurboStartStandBy) return;
    common.curTurboStandbyTime += dt;
    if (common.curTurboStandbyTime < carTurbo.maxStandbyTime) return;
    common.curTurboVolume = 0;
    common.isTurboStartStandBy = common.hasUpToTurboCollectThresholdAngle = false;
}

void CarPhysicCalculator::UpdateCarComboOpera(float dt) {
    const CarComboOperaSetting& setting = carDync.CarComboOpera();
    float nitroTime = common.nitroLV1EjectTimeLength, turboTime = common.curTurboActiveTimeLength;
    // Only the eNitroLV1Turbo case writes this time back, so on every other path it drops to 0.
    float timeInMove = std::exchange(common.nitro1TurboTimeLength, 0.0f);
    bool isTouching = state.isCarOnCollision, isLevel1 = state.carEjectingNitroLevel == 0;
    if (common.carComboOperaType != CarComboOperaType::eNone && common.triggerTimeCountDown > 0)
        common.triggerTimeCountDown -= dt;

    switch (common.carComboOperaType) {
        case CarComboOperaType::eNone: {
            if (nitroTime <= 0 || !state.isCarTurboActive) return;
            bool isNitroFirst = nitroTime >= turboTime;
            float allowed = isNitroFirst ? setting.checkTimeOnNitro1Turbo : setting.checkTimeOnTurboNitro1;
            // The longer burn time tells how long ago the first of the two began. With nitro at
            // 0.3 s, turbo at 0.1 s and 0.5 s allowed, the move starts if the last collision is
            // more than 0.5 s past.
            if (allowed < std::max(nitroTime, turboTime) || allowed >= state.noneCollisionTimeLength) return;
            carDync.TriggerComboOperaEvent(isNitroFirst ? CarRunningEventType::eTriggerNitroLV1Turbo
                                                        : CarRunningEventType::eTriggerTurboNitroLV1);
            return;
        }
        case CarComboOperaType::eTurboNitroLV1:
            // A countdown of exactly 0 keeps this move going, while the next case ends on it.
            if (common.triggerTimeCountDown >= 0 && isLevel1 && !isTouching) return;
            carDync.TriggerComboOperaEvent(CarRunningEventType::eStopTurboNitroLV1);
            if (isTouching) carDync.SetNitroActive(false);
            return;
        case CarComboOperaType::eNitroLV1Turbo:
            if (common.triggerTimeCountDown > 0 && isLevel1 && !isTouching) {
                common.nitro1TurboTimeLength = timeInMove + dt;
                return;
            }
            carDync.TriggerComboOperaEvent(CarRunningEventType::eStopNitroLV1Turbo);
            // A move left by changing the nitro level keeps its nitro; one that ran out at level 0
            // or hit something loses it.
            if (isTouching || (isLevel1 && common.triggerTimeCountDown <= 0)) carDync.SetNitroActive(false);
            return;
        case CarComboOperaType::eNitroLV1TurboNitroLV2: return;
    }
}
