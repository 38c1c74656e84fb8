// Velocity, place and reset from outside, what a contact hit, and figures drawn from the car's motion.
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/DrivingMath.h"
#include "game/physics/JumpingBoard.h"

// Takes velocity, placement and resets from outside, and works out figures from the car's motion
// and from where a contact touched it. Velocity and steering are written straight into the current
// frame's data, while placement is handed on to the calculator and does nothing without one.
// ResetPhysicState ties these together: it stops the boosts, clears the run and the stored data,
// then moves the car and stills the body. The speed, aero and reversing figures read the same
// frame data, so they are only as fresh as the last write to it. Non-finite velocities are dropped
// and the old ones stay.
void CarDynamicSystem::SetCarVelocity(Vector3 velocity, bool) {
    if (!velocity.IsFinite()) return;
    carDataCurrentFrame.velocity = velocity;
    carDataCurrentFrame.speed = velocity.Length();
    carDataCurrentFrame.speedKMH = carDataCurrentFrame.speed * kmhPerMs;
}

// Speed is stored as given, not measured, so direction must have unit length to keep velocity and
// speed in step. The sign survives: direction (0,0,1) with speed -5 stores velocity (0,0,-5) and
// speed -5, where SetCarVelocity would store 5.
void CarDynamicSystem::SetCarVelocitySplit(Vector3 direction, float speed) {
    if (!direction.IsFinite() || !std::isfinite(speed)) return;
    carDataCurrentFrame.velocity = direction * speed;
    carDataCurrentFrame.speed = speed;
    carDataCurrentFrame.speedKMH = speed * kmhPerMs;
}

// Writes the share and the angle together so that they match. With a limit of 30, an angle of 15
// and a share of 0.5 both store 0.5 and 15; an angle of 45 is cut to 1 and 30.
void CarDynamicSystem::SetCarSteeringAngle(float value, bool bAngle) {
    CarStateData& car = carDataCurrentFrame;
    // With no limit set, the low-speed one is taken and stays stored for later calls.
    if (car.carMaxSteeringAngle <= 0) car.carMaxSteeringAngle = carSteering.maxSteeringAngleOnLowSpeed;
    float limit = std::max(car.carMaxSteeringAngle, 0.0f);
    car.carSteering = std::clamp(bAngle && limit > 0 ? value / limit : value, -1.0f, 1.0f);
    car.carSteeringAngle = bAngle ? std::clamp(value, -limit, limit) : car.carSteering * limit;
}

void CarDynamicSystem::SetCarTransform(Vector3 position, Quaternion rotation, bool needSetPos, bool needSetRot) {
    if (carPhysicCalculator) carPhysicCalculator->SetCarTransform(position, rotation, needSetPos, needSetRot);
}

void CarDynamicSystem::SetDummyAndRigidTransform(Vector3 position, Quaternion rotation, bool needSetPos,
                                                 bool needSetRot) {
    if (carPhysicCalculator) carPhysicCalculator->SetDummyAndRigidTransform(position, rotation, needSetPos, needSetRot);
}

// Acts only while the car is in the air. Heading is kept, pitch and roll are dropped.
void CarDynamicSystem::ResetCarInPlace() {
    if (!IsCarRealInAir()) return;
    Place().SetEulerAngles({0, Place().EulerAngles().y, 0});
    for (int i = 0; i < 10; ++i) {
        RayHit ahead;
        if (!Physics::BoxCast(Place().Position(), {2, 2, 3}, {}, Place().Forward(), 1000, ~0u, ahead, rigid.Get()))
            break;
        Place().SetPosition(Place().Position() - ahead.normal);
    }
    // The stop zeroes speed before the snap, which rebuilds velocity from speed and so leaves the
    // car at rest.
    ForceStopDriftingAndNitro(true, true, true, true);
    SetCarSnapGround(true, true, true);
}

void CarDynamicSystem::BeginRun() {
    run = {};
    // The member list is emptied before any board is told, so a board that calls back into
    // RemoveJumpBoard cannot disturb this loop.
    for (const Ref<JumpingBoard>& board : std::exchange(inJumpBoardList, {}))
        if (board) board->Forget(*this);
    carDataCurrentFrame.isInJumpingBoardRange = false;
    // Goes through SetCarJumping so that listeners hear the jump end, and only when there is one
    // to end.
    if (carDebug.JumpCalcData.isJumping) SetCarJumping(false);
    carDebug.GravitySetting.Reset();
    carCollisionCalcData.Reset();  // no wall turns it away any more
    // Written after the Reset, so this value is the one that stays.
    carCollisionCalcData.hitRolloverCountDown = -1;
    carRayTester.Reset();  // no road is known below it yet
    if (carPhysicCalculator) carPhysicCalculator->BeginRun();
}

// The stop must come first: it sends leave events only for flags still set, and ResetData resets
// the frame data that holds them.
void CarDynamicSystem::ResetPhysicState(Vector3 position, Quaternion rotation) {
    StopDriftingAndNitro();
    BeginRun();
    ResetData();
    SetCarVelocity({});
    // Sets the car off the track along the surface normal, so on a slope it is lifted square to
    // the slope. With no track within 100 below, the asked position is used as it is.
    RayHit below;
    if (Physics::RayCast(position, -Vector3::Up(), 100, LayerBit(GameConfig::LayerTrack), below))
        position = below.point + below.normal * MinDistFromCarOriToGround;
    SetCarTransform(position, rotation, true, true);
    // The body has a velocity of its own, which clearing the frame data does not touch.
    ForceCarRigidStop();
}

void CarDynamicSystem::ResetData() {
    carDebug.Reset();
    carCollisionCalcData.Reset();
    carDataCurrentFrame.Reset();
    carRayTester.Reset();
}

void CarDynamicSystem::ForceCarRigidStop() {
    if (!rigid) return;
    rigid->SetVelocity({});
    rigid->SetAngularVelocity({});
}

void CarDynamicSystem::ApplyCarDataAfterCollision() {
    if (carPhysicCalculator) carPhysicCalculator->ApplyCarDataAfterCollision();
}

void CarDynamicSystem::UpdateCarRigidBody() {
    if (carPhysicCalculator) carPhysicCalculator->UpdateCarRigidBody();
}

// Over 145 degrees means within 35 degrees of straight back, so a sideways slide at 90 is not
// reversing.
bool CarDynamicSystem::IsCarReversing() const {
    return !carDebug.JumpCalcData.isJumping && Angle(carDataCurrentFrame.velocity, Place().Forward()) > 145;
}

bool CarDynamicSystem::HasReachTopSpeed() const {
    const CarStateData& car = carDataCurrentFrame;
    return car.speedKMH >= (car.isCarReversing ? carStructure.maxReverseSpeed : car.carTopSpeedKMH);
}

// Ranges include both ends, so at a time shared by two levels the earlier one answers. A time
// outside every level gives 0, even past the end of the curve.
float CarDynamicSystem::GetSpeedKMHAtTime(float throttleTime) const {
    for (const CarSpeedCurve::SpeedLevel& level : carSpeedCurve.speedLevels)
        if (level.startTime <= throttleTime && throttleTime <= level.topTime)
            return Lerp(level.startSpeedKMH, level.topSpeedKMH,
                        ShareOfTime(throttleTime - level.startTime, level.accerTimeLength));
    return 0;
}

// The way back from speed to curve time, within the level that CurrentSpeedLevel names. A speed at
// or under the level's start gives its start time, and an index off the curve gives 0.
float CarDynamicSystem::CurrentAccerTimeLength() const {
    int index = CurrentSpeedLevel();
    if (index < 0 || size_t(index) >= carSpeedCurve.speedLevels.size()) return 0;
    const CarSpeedCurve::SpeedLevel& level = carSpeedCurve.speedLevels[size_t(index)];
    if (carDataCurrentFrame.speedKMH <= level.startSpeedKMH) return level.startTime;
    return Lerp(level.startTime, level.topTime,
                ShareOfWay(level.startSpeedKMH, level.topSpeedKMH, carDataCurrentFrame.speedKMH));
}

float CarDynamicSystem::CalcAeroFrictionForce() const { return AeroForce(carAero.aeroFrontalArea); }
float CarDynamicSystem::CalcAeroDownForce() const { return AeroForce(carAero.projArea); }

// Grows with the square of speed: density 1.2, coefficient 0.3, area 2 and speed 10 give 36, speed
// 20 gives 144. It is a magnitude; the caller supplies the direction.
float CarDynamicSystem::AeroForce(float area) const {
    float speed = carDataCurrentFrame.speed;
    return rigid ? 0.5f * carAero.aeroDensity * carAero.aeroFrictionCoefficient * area * speed * speed : 0;
}

int CarDynamicSystem::GetHitPartType(const CarDynamicSystem& car, const ContactPoint& contact, bool singleType) {
    return GetHitPartType(car, contact.point, singleType);
}

// Scales the point so each box face lies at 1 or -1, and a side counts from half way out. Shares
// of 0.8, 0.6 and 0.75 in x, y, z give top alone for singleType, otherwise top and right: sides
// win over front and back, so front is dropped. A point in the inner half on all axes gives 0.
int CarDynamicSystem::GetHitPartType(const CarDynamicSystem& car, Vector3 point, bool singleType) {
    if (!car.carCollider) return eHitPartNone;
    const Bounds& body = car.carCollider->LocalBounds();
    Vector3 local = car.carCollider->Place().PointToLocal(point) - body.Center(),
            half = Max(body.HalfSize(), Vector3::One() * 0.01f);
    Vector3 share{local.x / half.x, local.y / half.y, local.z / half.z};
    int floorOrTop = share.y <= -0.5f ? eHitFloor : share.y >= 0.5f ? eHitTop : 0;
    int leftOrRight = share.x <= -0.5f ? eHitLeft : share.x >= 0.5f ? eHitRight : 0;
    int backOrFront = share.z <= -0.5f ? eHitBack : share.z >= 0.5f ? eHitFront : 0;
    if (singleType) return floorOrTop ? floorOrTop : leftOrRight ? leftOrRight : backOrFront;
    return floorOrTop | (leftOrRight ? leftOrRight : backOrFront);
}

// Looks only at signs from the bounding box centre, so up to three parts are joined and the
// slightest offset names one.
int CarDynamicSystem::GetCarCarHitPartType(const CarDynamicSystem& car, Vector3 point) {
    Vector3 local = car.Place().PointToLocal(point) - car.carCollision.carBoundingBox.colBoxCenterOff;
    int parts = local.x > 0 ? eHitRight : local.x < 0 ? eHitLeft : 0;
    parts |= local.z > 0 ? eHitFront : local.z < 0 ? eHitBack : 0;
    parts |= local.y > 0 ? eHitTop : local.y < 0 ? eHitFloor : 0;
    return parts;
}

// Compares heights in car space, which holds for a collider placed directly under the car without
// a tilt of its own. Box minimum -0.4 at local height 0.5 puts the bottom at 0.1: a contact at
// 0.13 counts, one at 0.2 does not.
bool CarDynamicSystem::IsHitOnCarBottom(const CarDynamicSystem& car, const ContactPoint& contact) {
    const Collider& own = *contact.own;
    float bottom = own.LocalBounds().min.y + own.Place().LocalPosition().y;
    return std::fabs(car.Place().PointToLocal(contact.point).y - bottom) <= 0.05f;
}

bool CarDynamicSystem::IsHitOnCarFront(const CarDynamicSystem& car, const ContactPoint& contact) {
    return IsHitOnCarFront(car, contact.point);
}

// Measured from the car's origin, not the middle of a collider; exactly 0 counts as not front.
bool CarDynamicSystem::IsHitOnCarFront(const CarDynamicSystem& car, Vector3 point) {
    return car.Place().PointToLocal(point).z > 0;
}

// Levels must rise in speed difference, since the first that reaches the value wins. With 20, 50
// and 100, a difference of 30 or 50 gives 1 and 150 gives 2, the last. An empty list gives -1, so
// check before indexing.
int CarDynamicSystem::CalcCarHitLevel(float speedKMHDiff) const {
    const auto& levels = carCollision.hitLevels;
    for (size_t i = 0; i < levels.size(); ++i)
        if (levels[i].speedKMHDifference >= speedKMHDiff) return int(i);
    return int(levels.size()) - 1;
}

void CarDynamicSystem::ResetHitInfo() {
    carCollisionCalcData.hitPartType = eHitPartNone;
    carCollisionCalcData.hitObjectType = eHitObjectNone;
}
