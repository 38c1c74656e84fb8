/*
 * Sweeps one car's box against the boxes of the other cars through the frame's time and answers
 * the earliest hit. Init fills one record per other car; each Update then tests the records, sorts
 * them and acts on the one at the front, so the steps rely on that order. The answer goes to the
 * physics behaviours as forces or rewrites the velocity with the steps of CarCollisionProcessor.
 * With another collision feature configured, Update does nothing and the engine's contacts between
 * car colliders are switched pair by pair instead.
 */
#include "game/cars/collision/CarCarCollision.h"

#include "engine/classes/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/collision/BoxBoundingVolume.h"
#include "game/cars/collision/CarCollisionProcessor.h"
#include "game/cars/looks/CarEffectController.h"
#include "game/core/GameConfig.h"
#include "game/core/RaceState.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/DrivingMath.h"

namespace {

bool IsSweptTestOn() {
    return GameConfig::Instance()->carCarCollisionFeature == CarCarCollisionFeature::eUseCustomCollisionDetect;
}

BoxBoundingVolume GetCollisionBox(const BaseCar& car) {
    const CarBoundingBoxData& box = car.CarBoundingBox();
    Transform& place = car.Place();
    return {box.colBoxExtend, box.colBoxCenterW, place.Right(), place.Up(), place.Forward()};
}

/// Ghosts, and cars whose players are away.
bool IsDrivenThrough(const BaseCar& car) { return car.IsGhostCar || car.IsCarOffLine(); }

RaceState* CurrentRace() { return RaceState::Current(); }

}  // namespace

CarCarCollision::CarCarCollision(BaseCar& carScript) : carScript(&carScript) {}

void CarCarCollision::Describe(ClassDescription<CarCarCollision>& about) {
    about.ForScripts();
    about.Operation("Init", &CarCarCollision::Init);
}

// With the swept test on, the call acts on the whole car layer, so it concerns every pair of cars
// and not just those of carScript. Otherwise each pair with another car's collider is set by
// itself.
void CarCarCollision::SetCarCarCollisionEnable(BaseCar& carScript, bool bEnableCarCarCollision) {
    if (IsSweptTestOn()) {
        Physics::IgnoreLayers(GameConfig::LayerCar, GameConfig::LayerCar, !bEnableCarCarCollision);
        return;
    }
    CarDynamicSystem* own = carScript.GetCarDynamicSystem();
    if (!own || !own->CarCollider()) return;
    for (auto& other : SceneObject::FindAll<CarDynamicSystem>()) {
        if (other.Get() == own || !other->CarCollider()) continue;
        const BaseCar* car = other->CarScript();
        // One ghost is enough to open the pair, and so is an absent player in the other car.
        // Whether the own player is away isn't asked here; Init passes false for such a car.
        bool isSolid = bEnableCarCarCollision && !carScript.IsGhostCar && !(car && IsDrivenThrough(*car));
        Physics::IgnoreColliders(*own->CarCollider(), *other->CarCollider(), !isSolid);
    }
}

void CarCarCollision::Init() {
    RaceState* race = CurrentRace();
    if (!race) return;
    m_vCollisions.clear();
    for (auto& car : race->carList)
        if (car && car != carScript) m_vCollisions.push_back({car});
    // A contact left over from the last race could otherwise be reported as ended in the first
    // frame of this one.
    isInContact = false;
    // The car of a player who never came was made before some of those that are to drive through it.
    if (IsDrivenThrough(*carScript)) SetCarCarCollisionEnable(*carScript, false);
}

void CarCarCollision::Update(float fTime) {
    if (!IsSweptTestOn() || IsDrivenThrough(*carScript)) return;
    CollsionDetect(fTime);
    SortCollisionData();
    ProcessCollision();
}

// The pointer leads into m_vCollisions, whose records change places in the sort: after the next
// Update it may show another car. The record comes back with or without a hit, so bCollided has to
// be asked.
const CollisionData* CarCarCollision::GetCollisionData(const BaseCar& car) const {
    for (auto& record : m_vCollisions)
        if (record.carScript.Get() == &car) return &record;
    return nullptr;
}

const CollisionData* CarCarCollision::GetCollisionData() const {
    return isInContact && !m_vCollisions.empty() ? &m_vCollisions[0] : nullptr;
}

void CarCarCollision::CollsionDetect(float fTime) {
    RaceState* race = CurrentRace();
    if (!race || !race->isPlaying) return;
    for (auto& record : m_vCollisions) {
        record.bCollided = false;  // cars may leave the race, fade into ghosts or lose their players
        if (record.carScript && !IsDrivenThrough(*record.carScript)) Car2Car(fTime, record);
    }
}

void CarCarCollision::Car2Car(float fTime, CollisionData& record) {
    Vector3 otherNormal;
    record.fCollisionTime = 0;
    record.bCollided = BoxBoundingVolume::BoxBoxFindIntersect(
        fTime, GetCollisionBox(*carScript), carScript->GetCarDynamicSystem()->CarVelocity(),
        GetCollisionBox(*record.carScript), record.carScript->GetCarDynamicSystem()->CarVelocity(),
        record.fCollisionTime, record.hitPoint, true, record.hitNormal, otherNormal);
}

/// Hits first, the earliest of them at the front.
void CarCarCollision::SortCollisionData() {
    // Two misses compare as equal and the stable sort leaves them as they stand, so when the last
    // hit ends its car is still at the front for ProcessCarHitCarExit. For example miss, 0.012,
    // 0.004 becomes 0.004, 0.012, miss.
    std::stable_sort(m_vCollisions.begin(), m_vCollisions.end(), [](const CollisionData& a, const CollisionData& b) {
        return a.bCollided != b.bCollided ? a.bCollided : a.bCollided && a.fCollisionTime < b.fCollisionTime;
    });
}

// The front record and isInContact tell three cases apart: a new hit is answered, a lasting one
// only keeps isInContact set, and the first frame without a hit reports the end.
void CarCarCollision::ProcessCollision() {
    CarDynamicSystem& physics = *carScript->GetCarDynamicSystem();
    if (!m_vCollisions.empty() && m_vCollisions[0].bCollided) {
        const CollisionData& hit = m_vCollisions[0];
        if (hit.fCollisionTime > 0.0001f) {  // boxes that touch from the start were answered when they met
            if (carScript->GetCarEffectController())
                carScript->GetCarEffectController()->ProcessCarCarCollisionFx(hit.hitPoint);
            ProcessCarHitCar(hit);
        }
        isInContact = true;
    } else {
        if (isInContact && !m_vCollisions.empty()) ProcessCarHitCarExit(m_vCollisions[0]);
        isInContact = false;
    }
    // The engine's contacts set the same flag in CarCollisionProcessor, so it is cleared only when
    // the sweep has no contact and hitPartType is 0.
    if (!GameConfig::Instance()->useForceForCalculate && !isInContact && physics.CollisionCalcData().hitPartType == 0)
        physics.CarDataCurrentFrame().isCarOnCollision = false;
}

void CarCarCollision::ProcessCarHitCar(const CollisionData& data) {
    if (GameConfig::Instance()->useForceForCalculate)
        carScript->CarPhxBehaviour->ProcessCarHitCar(*data.carScript->CarPhxBehaviour, data.hitPoint, data.hitNormal);
    else ProcessCarHitCarWithNoneForceCalc(data);
}

void CarCarCollision::ProcessCarHitCarExit(const CollisionData& /*data*/) {
    if (GameConfig::Instance()->useForceForCalculate) carScript->CarPhxBehaviour->ProcessCarHitCarExit();
}

// Takes much the same course as CarCollisionProcessor::ProcessCollisionEnter. EnterCarHitCar
// changes the local velocity and SnapCarToGround writes it to the car, so a velocity set on the
// car in between would be overwritten.
void CarCarCollision::ProcessCarHitCarWithNoneForceCalc(const CollisionData& data) {
    CarDynamicSystem& physics = *carScript->GetCarDynamicSystem();
    CarCollisionProcessor& responses = *carScript->GetCarCollisionProcessor();
    physics.CarDataCurrentFrame().isCarOnCollision = true;
    physics.CarDataCurrentFrame().noneCollisionTimeLength = 0;
    physics.ResetHitInfo();
    if (physics.IsCarDeadAndFreeze()) return;

    Vector3 velocity = responses.ContactVelocity(), forward = carScript->Place().Forward();
    physics.CollisionCalcData().lockSteeringAndThrottleCountDown = 0;
    EnterCarHitCar(velocity, data);
    forward = responses.FollowHiddenPose(forward);
    if (!physics.IsCarHitRollover()) responses.AlignAfterCarHit(forward, velocity);
    responses.SnapCarToGround(forward, velocity, physics.CollisionCalcData().needDamping);
    responses.RefreshCarState(true);
}

// CanRollOver is asked first: a remote player whose car may be knocked over is also IsPlayer, and
// must take the first way. Cars of neither kind keep their velocity.
void CarCarCollision::EnterCarHitCar(Vector3& currentCarSpeed, const CollisionData& data) {
    if (CarCollisionProcessor::CanRollOver(*carScript)) currentCarSpeed = EnterAutoCarHitCar(currentCarSpeed, data);
    else if (CarCollisionProcessor::IsPlayer(*carScript)) currentCarSpeed = EnterPlayerCarHitCar(currentCarSpeed, data);
    CarDynamicSystem& physics = *carScript->GetCarDynamicSystem();
    physics.CollisionCalcData().lockSteeringAndThrottleCountDown = physics.CollisionData().lockSteeringAndThrottleTime;
}

// Only the difference along the own line of travel counts. At 20 m/s, a car that comes from behind
// at 30 m/s gives 10 m/s or 36 km/h, and one that comes head-on at 10 m/s gives 30 m/s or 108
// km/h.
int CarCarCollision::HitLevel(Vector3 currentCarSpeed, Vector3 otherVelocity) const {
    float speed = (Project(otherVelocity, currentCarSpeed) - currentCarSpeed).Length();
    return carScript->GetCarDynamicSystem()->CalcCarHitLevel(speed * kmhPerMs);
}

Vector3 CarCarCollision::EnterAutoCarHitCar(Vector3 currentCarSpeed, const CollisionData& data) {
    BaseCar& other = *data.carScript;
    CarCollisionProcessor& responses = *carScript->GetCarCollisionProcessor();
    CarDynamicSystem &own = *carScript->GetCarDynamicSystem(), &hitter = *other.GetCarDynamicSystem();
    auto [fromOther, after] = responses.ExchangeVelocity(hitter, currentCarSpeed);
    if (carScript->IsCarMatchOver() || !CarCollisionProcessor::IsPlayer(other)) return after;

    // Last frame's velocity, since the hitter's own answer to this hit may already have changed
    // the present one.
    Vector3 otherVelocity = hitter.CarDataCurrentFrame().velocityLastFrame;
    int level = currentCarSpeed.Length() > 0.1f ? HitLevel(currentCarSpeed, otherVelocity)
                                                : own.CalcCarHitLevel(otherVelocity.Length() * kmhPerMs);
    bool hasNitro = hitter.CarDataCurrentFrame().isCarEjectingNitro;
    // An NPC car can be knocked over by any side of the hitter, other cars only by its front.
    if (!carScript->IsNpc() && !CarDynamicSystem::IsHitOnCarFront(hitter, data.hitPoint)) return after;
    if (level <= 0 && !hasNitro) return after;

    const VertHitRay& below = hitter.RayTesterData().vertHit;
    if (below.hit && below.distFromHitPointToCarOriPoint < 1) {
        float force = hasNitro ? hitter.CollisionData().hitCarRolloverForceOnNitroActive : 0;
        // Level -1 has no entry in hitLevels. Only nitro brings it this far, and then the nitro
        // force stands alone.
        if (level != -1) force += own.CollisionData().hitLevels[level].hitCarRolloverForce;
        // A tenth of the way from up to fromOther: if the other car pushes level, that is 9° off
        // the vertical. Normalizing makes the length 5 * force, so a force of 3 gives 15.
        Vector3 push = Slerp(Vector3::Up(), fromOther, 0.1f).Normalized() * (5 * force);
        own.CarRigid()->AddTorqueImpulse(push);
        own.CarRigid()->AddImpulse(push, data.hitPoint);
    }
    int levelBefore = own.CollisionCalcData().curHitLevel;
    // A second knock during the hitter's slow motion mustn't start it again if this car was
    // already hit at a level above 0.
    bool isSlowAlready = hitter.CollisionCalcData().slowMotionCountDown > 0 && level > 0 && levelBefore > 0;
    const CarCollision& tuning = hitter.CollisionData();
    if (!isSlowAlready && level >= 1 && !own.IsCarHitRollover())
        responses.StartSlowMotion(other, tuning.slowMotionTimeScale, tuning.enableSlowMotion);
    responses.SetAutoCarRolling(other, after, level, levelBefore, tuning.rollOverResetTimeLength);
    return after;
}

// The kind of the other car decides how much of the exchange counts: AI cars go through KeepLine,
// traffic changes nothing, and another player's car counts in full.
Vector3 CarCarCollision::EnterPlayerCarHitCar(Vector3 currentCarSpeed, const CollisionData& data) {
    BaseCar& other = *data.carScript;
    CarDynamicSystem& hitter = *other.GetCarDynamicSystem();
    Vector3 after = carScript->GetCarCollisionProcessor()->ExchangeVelocity(hitter, currentCarSpeed).velocity;
    if (other.IsAI() || other.IsRecordAI()) {
        int level = HitLevel(currentCarSpeed, hitter.CarVelocity());
        const CarCollision& tuning = carScript->GetCarDynamicSystem()->CollisionData();
        float attenuation = level != -1 ? std::max(tuning.hitLevels[level].maxSpeedAttenuation, 0.0f) : 0;
        return CarCollisionProcessor::KeepLine(currentCarSpeed, after, attenuation);
    }
    bool isTraffic = other.IsNpc() || other.IsRecordNPC();
    return !isTraffic && CarCollisionProcessor::IsPlayer(other) ? after : currentCarSpeed;
}
