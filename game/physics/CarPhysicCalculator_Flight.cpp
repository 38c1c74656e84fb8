// How a car hangs in the air: level by itself, turned by the steering keys, or rolling and spinning in a jump.
#include "engine/physics/RigidBody.h"
#include "game/core/ProfileTool.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/DrivingMath.h"

// Turns the car while it flies, by a plain flight or by the kind of jump in jumpInfo. Steering
// keys turn the travel, and mostly the car by the same angle, while levelling draws the car
// upright over the ground below. Drifting jumps spin about the up axis and barrel rolls about the
// forward axis. The stunts keep their progress in jumpInfo from step to step, and a jump goes on
// until SetCarJumping(false) ends it.
void CarPhysicCalculator::ProcessCarFlyingPoseAdjustment() {
    ProfileSample sample("CarPhysicCalculator.ProcessCarFlyingPoseAdjustment");
    if (jumpInfo.isJumping) ProcessCarJumpFlyingPose();
    else ProcessCarCommonFlyingPose();
}

void CarPhysicCalculator::ProcessCarCommonFlyingPose() {
    ProfileSample sample("CarPhysicCalculator.ProcessCarCommonFlyingPose");
    ProcessAutoRotateCarAfterHitWallInCommonFlyingState();
    // The wall reaction above runs in any case, but keys and levelling wait while the car is in a
    // board's range or rolling over from a hit.
    if (!state.isInJumpingBoardRange && !carDync.IsCarHitRollover()) ProcessCarFlyingPoseOnRollingNone();
}

void CarPhysicCalculator::ProcessCarFlyingPoseOnRollingNone() {
    ProfileSample sample("ProcessInAirPose");
    float yaw = YawByKeysInAir();
    // Travel and car turn by the same yaw, so the angle between them stays. Levelling follows and
    // keeps the new heading.
    if (yaw != 0) {
        TurnFlight(yaw);
        YawDummy(yaw);
    }
    LevelToGround();
}

void CarPhysicCalculator::ProcessCarJumpFlyingPose() {
    ProfileSample sample("CarPhysicCalculator.ProcessCarJumpFlyingPose");
    ProcessAutoRotateCarAfterHitWallInJumpingFlyingState();
    // While a wall hit is being damped, the stunt pauses and the drag stays as it is. Otherwise
    // the drag is cleared, so that it does not slow the flight.
    if (!hitData.needDamping) {
        limitDrag = 0;
        if (carRigid) {
            carRigid->SetDrag(0);
            carRigid->SetAngularDrag(0);
        }
        if (jumpInfo.rollType == RollType::eRollDrifting) ProcessDriftingJump();
        else if (jumpInfo.rollType == RollType::eRollByZAxis) ProcessBarrelRoll();
        else if (jumpInfo.rollType == RollType::eRollNone) ProcessPlainJump();
    }
    // touch-down after a finished stunt
    if (!jumpInfo.isJumping || IsCarInAir() || !jumpInfo.isRollOver) return;
    // Reached during damping too, when the stunt methods above are skipped, so a finished stunt
    // can still end on touching down.
    if (jumpInfo.rollType == RollType::eRollDrifting && jumpInfo.rollingSpeed == 0) EndJumpForward();
    else if (jumpInfo.rollType == RollType::eRollByZAxis) carDync.SetCarJumping(false);
}

// In the air this is the common flight. Touching a board or being in its range does not end the
// jump; other contact does.
void CarPhysicCalculator::ProcessPlainJump() {
    bool isOnBoard = state.carRunningState == CarRunningState::eFullOnJumpBoard ||
                     state.carRunningState == CarRunningState::eHalfOnJumpBoard;
    if (IsCarInAir()) ProcessCarFlyingPoseOnRollingNone();
    else if (!isOnBoard && !state.isInJumpingBoardRange) carDync.SetCarJumping(false);
}

/// A car that left the board drifting spins, in the air and on the ground, until its nose meets its travel.
void CarPhysicCalculator::ProcessDriftingJump() {
    Vector3 ground = state.groundNormal;
    float& spin = jumpInfo.rollingSpeed;
    // Without spin, the nose is drawn towards the travel in the air, and on the ground the jump
    // ends at once.
    if (spin == 0) {
        ManulRotateCarWhenCarInAir(ground, IsCarInAir());
        Quaternion rotation = CarTransDummyRotation();
        if (IsCarInAir())
            SetCarTransDummyRotation(Slerp(rotation, StandOn(rotation, state.velocity, ground), maxDamping));
        else EndJumpForward();
        return;
    }
    // The spin turns only the car and the keys only the travel, so the two can meet at a new
    // angle.
    YawDummy(spin * Dt());
    ManulRotateCarWhenCarInAir(ground, IsCarInAir());
    if (IsCarInAir()) {
        if (state.velocity.y <= 0) LevelToGround();
        return;
    }
    // Braking stops near 120 degrees per second, so that the nose still comes round. From 150,
    // with an attenuation of 100 and steps of 0.02 s, the spin loses 2 per step and gets there in
    // about 15.
    if (std::fabs(spin) > 120) spin = MoveTowards(spin, 0, jumpInfo.rollingAttenuation * Dt());
    // A standing car has no travel for the nose to meet, so the jump ends here.
    if (state.speed < 0.01f) {
        carDync.SetCarVelocity({});
        carDync.SetCarJumping(false);
        return;
    }
    Vector3 travel = DirectionOn(state.velocity, ground);
    state.velocity = travel * state.speed;
    Quaternion rotation = CarTransDummyRotation();
    float toTravel = Angle(DirectionOn(rotation * Vector3::Forward(), ground), travel);
    // The nose counts as aligned when the rest is no more than one step of spin: at 200 degrees
    // per second and 0.02 s, that is 4 degrees. A tighter test could be stepped over. From 300
    // upwards the car spins on.
    if (std::fabs(spin) >= 300 || toTravel > std::fabs(spin * Dt())) return;
    SetCarTransDummyRotation(StandOn(rotation, travel, ground));
    carDync.SetCarJumping(false);
}

// Spreads rollAngle evenly over rollTime and pitches the nose to the ground meanwhile. Once the
// roll is over, the car levels as soon as it no longer rises, and the jump ends when its origin is
// near the ground. Checking the time first also keeps the division below from a zero.
void CarPhysicCalculator::ProcessBarrelRoll() {
    if (jumpInfo.isRollOver || jumpInfo.rollTime <= 0) {  // a roll without time is a finished one
        jumpInfo.isRollOver = true;
        if (state.velocity.y <= 0) LevelToGround();
        if (IsCarOriginPointOnGround()) carDync.SetCarJumping(false);
        return;
    }
    float yaw = ManulRotateCarWhenCarInAir(state.groundNormal, IsCarInAir());
    // A roll of 360 degrees in 1.2 s turns 6 degrees in a step of 0.02 s.
    float roll = jumpInfo.rollAngle * (Dt() / jumpInfo.rollTime);
    Quaternion rotation = CarTransDummyRotation() * Quaternion::AngleAxis(-roll, Vector3::Forward());
    // ManulRotateCarWhenCarInAir has turned only the travel, so the car gets the same yaw here.
    if (yaw != 0) {
        Vector3 euler = rotation.EulerAngles();
        rotation = Quaternion::Euler(euler.x, euler.y + yaw, euler.z);
    }
    SetCarTransDummyRotation(rotation * PitchTowardsGround(rotation.Inverse() * state.groundNormal));

    // Despite its name this counts up, from the start of the roll towards rollTime.
    jumpInfo.rollCountDown += Dt();
    if (jumpInfo.rollTime > jumpInfo.rollCountDown && !HasJustRolledUpright(std::fabs(roll))) return;
    if (IsCarOriginPointOnGround()) carDync.SetCarJumping(false);
    else jumpInfo.isRollOver = true;
}

/// A tenth of the way that brings the nose into the ground's plane. `ground` is the normal in the car's own space.
Quaternion CarPhysicCalculator::PitchTowardsGround(Vector3 ground) const {
    Vector3 axis = Cross(ground, Vector3::Forward()).Normalized();
    Vector3 level = DirectionOn(Vector3::Forward(), ground);
    // The angle has no sign, so the cross products below supply the direction. A nose 20 degrees
    // out of the plane comes back by 2.
    float angle = 0.1f * Angle(Vector3::Forward(), level);
    if (Dot(Cross(Vector3::Forward(), level).Normalized(), axis) < 0) angle = -angle;
    return Quaternion::AngleAxis(angle, axis);
}

/// True in the steps in which the roll has passed a position that ends it well, with ground below.
bool CarPhysicCalculator::HasJustRolledUpright(float step) const {
    // This is the attitude from which only whole turns are left. A roll of 400 degrees in steps of
    // 5 has it at 40: at 45 the excess of 5 is below twice the step, and the last full turn can be
    // dropped. The margin of two steps keeps it from being missed.
    float planned = Repeat(std::fabs(jumpInfo.rollAngle), 360);
    float rolled = std::fabs(jumpInfo.rollAngle * (jumpInfo.rollCountDown / jumpInfo.rollTime));
    return rays.vertHit.hit && rolled > planned && Repeat(rolled - planned, 360) < 2 * step;
}

/// Turns the travel by the steering keys and says by how much; the car itself stays as it is.
float CarPhysicCalculator::ManulRotateCarWhenCarInAir(Vector3 groundNormal, bool isCarJumpInAir) {
    // In the air the whole velocity is turned as it is. On the ground it is first laid into the
    // ground's plane and then turned about the normal, with the speed kept.
    float yaw = YawByKeysInAir();
    if (yaw == 0) return 0;
    if (isCarJumpInAir) TurnFlight(yaw);
    else
        state.velocity =
            Quaternion::AngleAxis(yaw, groundNormal) * DirectionOn(state.velocity, groundNormal) * state.speed;
    return yaw;
}

float CarPhysicCalculator::YawByKeysInAir() const {
    if (!carModelPoseAdjustment.enableInAirKeyPressRoateVeloDir) return 0;
    float yaw = carModelPoseAdjustment.horzRotateSpeed * Dt();
    // Left wins if both flags are set.
    return isCarSteeringLeft ? -yaw : isCarSteeringRight ? yaw : 0;
}

void CarPhysicCalculator::TurnFlight(float yaw) { carDync.SetCarVelocity(Yaw(yaw) * state.velocity); }

/// Towards the road below, faster the closer it is.
void CarPhysicCalculator::LevelToGround() {
    const VertHitRay& below = rays.vertHit;
    // Right above the ground the share is maxDamping, and at the end of the ray minDamping. With
    // no ground in reach, the car turns towards the world's up at the slow rate.
    float share = below.hit ? Lerp(maxDamping, minDamping, below.hitInfo.distance / below.rayLength) : minDamping;
    Quaternion rotation = CarTransDummyRotation();
    Vector3 up = below.hit ? below.hitInfo.normal : Vector3::Up();
    SetCarTransDummyRotation(Slerp(rotation, StandOn(rotation, rotation * Vector3::Forward(), up), share));
}

// The full speed goes along the nose, laid into the ground's plane, so a car that lands sideways
// leaves the jump driving forward.
void CarPhysicCalculator::EndJumpForward() {
    Vector3 forward = DirectionOn(CarTransDummyRotation() * Vector3::Forward(), state.groundNormal);
    carDync.SetCarVelocitySplit(forward, state.speed);
    carDync.SetCarJumping(false);
}
