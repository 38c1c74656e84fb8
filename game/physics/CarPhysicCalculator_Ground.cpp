// What is pressed and for how long, what the wheels stand on, and the throttle.
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/DeadZone.h"
#include "game/physics/DrivingMath.h"
#include "game/physics/WheelCollision.h"

// Turns keys and wheel contacts into the values that the rest of the driving step reads. Key times
// run while a key is held and drop to zero on release, and a tilt or a long steering press can
// pull the handbrake by itself. Wheel rays then decide between air, ground and board, report dead
// zones and announce landings. The throttle builds up only when the car is not in the air and goes
// on to the wheels as torque.
void CarPhysicCalculator::UpdateKeyPressAccumTime() {
    float dt = Dt();
    // This comes before the timers, so that a throttle cut by the handbrake counts as released.
    if (keyState.handBraked && carThrottle.handBrakeStopThrottle) keyState.throttled = false;

    common.throttleTimeLength = keyState.throttled ? common.throttleTimeLength + dt : 0;
    common.noneThrottleTimeLength = keyState.throttled ? 0 : common.noneThrottleTimeLength + dt;
    common.steerLeftPressTimeLength = keyState.leftPressed ? common.steerLeftPressTimeLength + dt : 0;
    common.steerRightPressTimeLength = keyState.rightPressed ? common.steerRightPressTimeLength + dt : 0;
    bool isSteering = keyState.leftPressed || keyState.rightPressed;
    common.noSteeringTimeLength = isSteering ? 0 : common.noSteeringTimeLength + dt;

    const AcceralaterInputCollector& tilt = carDebug.AccerInputCollector;
    if (tilt.IsInUse() && carSteering.enableAcceralaterInput &&
        std::fabs(tilt.curAccerAngle) >= carSteering.acceralaterControlSteering.autoDriftingAngle) {
        // The tilt stands in for a held handbrake, so a pending release and a steering lock are
        // lifted with it.
        carDync.SetNeedWaitReleaseHandbrake(false);
        keyState.handBraked = true;
        hitData.lockSteeringAndThrottleCountDown = 0;
    }

    const CarSteering::OneKeyDrifting& oneKey = carSteering.oneKeyDriftingSetting;
    // Both times are added, so holding both keys for 0.3 s counts as 0.6.
    float steeringTime = common.steerLeftPressTimeLength + common.steerRightPressTimeLength;
    if (oneKey.enableOneKeyDrifting && steeringTime > oneKey.activeDriftingKeyPressTime && !state.isCarDrifting) {
        keyState.handBraked = true;
        // The drift starts with the travel along the nose and the speed unchanged.
        state.velocity = CarTransDummyRotation() * Vector3::Forward() * state.speed;
    }
}

// The car is in the air only if no wheel touches and the road is out of reach. Otherwise it is
// fully on with four grounded wheels or a close road, and half on in the remaining cases. In the
// air the method returns early, so groundNormal keeps its last value.
void CarPhysicCalculator::UpdateCarRunningState(float dt) {
    int touching = 0, grounded = 0;
    bool touchesBoard = false;
    Vector3 normals;
    Ref<DeadZone> deadZone, deadCollider;
    carDync.CastWheelRays();
    for (const Ref<WheelCollision>& wheel : carDync.WheelCollisionArray()) {
        if (!wheel) continue;
        carDync.UpdateWheelState(*wheel, dt);
        if (wheel->wheelHitStatus == WheelCollision::WheelHitStatus::eInAir) continue;
        ++touching;
        normals += wheel->wheelState.hitPointNormal;
        // Touching anything counts as contact, but only ground and jump boards count towards the
        // four wheels needed for standing fully.
        if (wheel->wheelHitStatus == WheelCollision::WheelHitStatus::eHitGround ||
            wheel->wheelHitStatus == WheelCollision::WheelHitStatus::eHitJumpBoard)
            ++grounded;
        int layer = wheel->wheelState.hitColliderLayer;
        if (layer == GameConfig::LayerJumpBoard) touchesBoard = true;
        if (layer == GameConfig::LayerDeadZone) deadZone = wheel->wheelState.hitCollider->GetComponent<DeadZone>();
        if (layer == GameConfig::LayerDeadCollider)
            deadCollider = wheel->wheelState.hitCollider->GetComponent<DeadZone>();
    }
    // If several wheels touch such zones, the last one looked at is used, and a dead zone goes
    // before a dead collider.
    if (deadZone) carDync.SetCarDead(deadZone.Get());
    else if (deadCollider) carDync.SetCarDead(deadCollider.Get());

    // Near a board the car may be five times as high and still belong to it: 2.5 m instead of 0.5,
    // for example.
    float dropDist = state.isInJumpingBoardRange ? fastDropDist * 5 : fastDropDist;
    bool isRoadClose = rays.vertHit.distFromHitPointToCarOriPoint <= dropDist;
    bool isNearGround = grounded >= 4 || isRoadClose;
    if (touching == 0 && !isRoadClose) {
        state.inAirTimeLength += Dt();
        state.carRunningState = CarRunningState::eInAir;
        return;
    }
    // Contact with a board does not reset the time in the air; only the ground does.
    if (state.isInJumpingBoardRange || touchesBoard) {
        state.carRunningState = isNearGround ? CarRunningState::eFullOnJumpBoard : CarRunningState::eHalfOnJumpBoard;
    } else {
        state.carRunningState = isNearGround ? CarRunningState::eFullOnGround : CarRunningState::eHalfOnGround;
        state.inAirTimeLength = 0;
    }
    state.groundNormal = normals.Normalized();
    // The landing uses the velocity and normal of the last frame, from before the contact. The
    // flag keeps CalcCarMotion from announcing it a second time.
    if (state.runningStateLastFrame == CarRunningState::eInAir) {
        TriggerLanding(state.velocityLastFrame, state.groundNormalLastFrame);
        hasTriggerLanding = true;
    }
}

/// Remembers how much of the speed went into the ground, and announces the landing.
void CarPhysicCalculator::TriggerLanding(Vector3 velocity, Vector3 groundNormal) {
    // Only the part of the velocity along the normal is lost: falling at 5 m/s while driving at 20
    // over level ground gives 18 km/h.
    common.carSpeedKMHLostOnLanding = Project(velocity, groundNormal).Length() * kmhPerMs;
    carDync.TriggerCarLanding();
}

void CarPhysicCalculator::UpdateCarAeroForce() {
    // A force that is switched off is written as zero, so that no old value goes on working.
    state.carAeroFrictionForce = carAero.enableFrictionForce ? carDync.CalcAeroFrictionForce() : 0;
    state.carAeroDownForce = carAero.enableDownForce ? carDync.CalcAeroDownForce() : 0;
}

// Throttle runs from -1 to 1, and on the ground the gas outranks the brake. Each pedal drops the
// other's share at once: braking at 0.8 goes to 0 or below in one step, and so does gas from a
// negative throttle. With neither, it eases back to 0.
void CarPhysicCalculator::UpdateCarThrottle() {
    float& throttle = state.carThrottle;
    float press = ShareOfTime(Dt(), carThrottle.throttleTime);
    if (keyState.throttled && !IsCarInAir()) throttle = Clamp01(throttle + press);
    else if (keyState.braked) throttle = std::clamp(throttle - press, -1.0f, 0.0f);
    else throttle = MoveTowards(throttle, 0, ShareOfTime(Dt(), carThrottle.throttleReleaseTime));

    for (const Ref<WheelCollision>& wheel : carDync.WheelCollisionArray())
        if (wheel) wheel->SetMotorTorque(throttle * 1200);
}
