// Hits between cars, and between a car and what it can knock away.
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/cars/collision/CarCollisionProcessor.h"
#include "game/cars/looks/CarEffectController.h"
#include "game/core/GameConfig.h"
#include "game/core/ProfileTool.h"
#include "game/core/RaceState.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/DrivingMath.h"

void CarCollisionProcessor::CalcRigCollision(Vector3 srcVeloA, Vector3 srcVeloB, Vector3 vB2A, float massA, float massB,
                                             float reboundRestitution, Vector3& vA, Vector3& vB) {
    Vector3 alongA = Project(srcVeloA, vB2A), alongB = Project(srcVeloB, vB2A);
    Vector3 momentum = alongA * massA + alongB * massB;
    float mass = massA + massB;
    vA = (momentum + (alongB - alongA) * (massB * reboundRestitution)) / mass + (srcVeloA - alongA);
    vB = (momentum + (alongA - alongB) * (massA * reboundRestitution)) / mass + (srcVeloB - alongB);
}

void CarCollisionProcessor::EnterCarHitCar(Vector3& currentCarSpeed) {
    ProfileSample sample("CarCollisionProcessor.ProcessCarHitCar");
    if (CanRollOver(*carScript)) currentCarSpeed = EnterAutoCarHitCar(currentCarSpeed);
    else if (IsPlayer(*carScript)) currentCarSpeed = EnterPlayerCarHitCar(currentCarSpeed);
    Calc().lockSteeringAndThrottleCountDown = Tuning().lockSteeringAndThrottleTime;
}

CarCollisionProcessor::Exchange CarCollisionProcessor::ExchangeVelocity(CarDynamicSystem& other,
                                                                        Vector3 velocity) const {
    RigidBody &bodyA = *carDync->CarRigid(), &bodyB = *other.CarRigid();
    Exchange result{(bodyA.Position() - bodyB.Position()).Normalized(), {}};
    Vector3 ignored;
    CalcRigCollision(velocity, other.CarDataCurrentFrame().velocityLastFrame, result.fromOther, bodyA.Mass(),
                     bodyB.Mass(), Tuning().chassisRestitution * other.CollisionData().chassisRestitution,
                     result.velocity, ignored);
    return result;
}

Vector3 CarCollisionProcessor::KeepLine(Vector3 velocity, Vector3 exchanged, float attenuation) {
    Vector3 kept = velocity * (1 - attenuation), pushed = Project(exchanged, velocity);
    return pushed.Length() > kept.Length() ? pushed : kept;
}

Vector3 CarCollisionProcessor::EnterAutoCarHitCar(Vector3 currentCarSpeed) {
    Vector3 sum;
    for (const ContactPoint& point : carHitCarList) {
        BaseCar* other = GetCarScriptByCollider(point.other);
        if (!other || !other->GetCarDynamicSystem()) continue;
        Exchange exchange = ExchangeVelocity(*other->GetCarDynamicSystem(), currentCarSpeed);
        sum += exchange.velocity;
        if (!carScript->IsCarMatchOver() && IsPlayer(*other)) RollOver(point, *other, exchange, currentCarSpeed);
    }
    return sum / float(carHitCarList.size());
}

/// A player rams this car: hard enough, or with nitro, and it is thrown over.
void CarCollisionProcessor::RollOver(const ContactPoint& point, BaseCar& hitter, const Exchange& exchange,
                                     Vector3 currentCarSpeed) {
    CarDynamicSystem& physics = *hitter.GetCarDynamicSystem();
    Vector3 hitVelocity = physics.CarDataCurrentFrame().velocityLastFrame;
    Vector3 relative =
        currentCarSpeed.Length() > 0.1f ? Project(hitVelocity, currentCarSpeed) - currentCarSpeed : hitVelocity;
    int hitLevel = carDync->CalcCarHitLevel(relative.Length() * kmhPerMs);
    bool isTraffic = carScript->IsNpc() || carScript->IsRecordNPC();
    bool hasNitro = physics.CarDataCurrentFrame().isCarEjectingNitro;
    if (!isTraffic && !CarDynamicSystem::IsHitOnCarFront(physics, point.point)) return;
    if (hitLevel < 1 && !hasNitro) return;

    const VertHitRay& below = physics.RayTesterData().vertHit;
    // Thrown once: the hitting car stays below it for a while, and each new touch would send it higher.
    if (!carDync->IsCarHitRollover() && below.hit && below.distFromHitPointToCarOriPoint < 1) {
        // Mostly upwards, a little away from the car that hits.
        Vector3 direction = Slerp(Vector3::Up(), exchange.fromOther, 0.1f).Normalized();
        Vector3 push = direction * physics.CollisionData().hitCarRolloverForceOnNitroActive, torque = push;
        if (hasNitro) carDync->CarRigid()->AddImpulse(push, point.point);
        if (hitLevel != -1) torque += direction * Tuning().hitLevels[hitLevel].hitCarRolloverForce;
        carDync->CarRigid()->AddTorqueImpulse(torque);
    }
    int levelBefore = Calc().curHitLevel;
    bool slowsDown = hitLevel >= 1 && !carDync->IsCarHitRollover() &&
                     (levelBefore < 1 || physics.CollisionCalcData().slowMotionCountDown <= 0);
    if (slowsDown) StartSlowMotion(hitter, Tuning().slowMotionTimeScale, Tuning().enableSlowMotion);
    SetAutoCarRolling(hitter, exchange.velocity, hitLevel, levelBefore, Tuning().rollOverResetTimeLength);
}

void CarCollisionProcessor::SetAutoCarRolling(BaseCar& hitter, Vector3 velocity, int hitLevel, int levelBefore,
                                              float rollOverTime) {
    CarCollisionCalcData& calc = Calc();
    RigidBody& body = *carDync->CarRigid();
    calc.curHitLevel = std::max(calc.curHitLevel, hitLevel);
    if (!carDync->IsCarHitRollover()) {
        calc.firstHitPos = body.Position();
        calc.firstHitRot = body.Rotation();
        calc.hitRolloverCountDown = rollOverTime;
        body.SetVelocity(body.Velocity() + velocity);  // the laws of physics move it from here on
        // The shell reaches down to the wheels: the car comes to rest on them, not with them in the road.
        Vector3 shell = carDync->OriCarColliderPos();
        if (Transform* place = carDync->CarColliderTransform()) place->SetLocalPosition({shell.x, 0, shell.z});
        Vector3 center = carDync->StructureData().carCenterOfMass;
        body.SetCenterOfMass({center.x, 0.5f, center.z});
    }
    if (hitLevel >= 1 && levelBefore < 1) {
        if (carScript->GetCarEffectController()) carScript->GetCarEffectController()->TriggerCarBrokenFx();
        ++hitter.CarRacingStatisticInfo()->HitOtherCarRollOverCount;
    }
}

void CarCollisionProcessor::StartSlowMotion(BaseCar& hitter, float timeScale, bool isEnabled) {
    CarDynamicSystem& physics = *hitter.GetCarDynamicSystem();
    const CarCollision& tuning = physics.CollisionData();
    physics.CollisionCalcData().slowMotionCountDown = tuning.slowMotionTimeLength;
    // Only the chase camera ever brings the clock back: without one, time keeps its pace.
    RaceState* race = RaceState::Current();
    if (!isEnabled || !GameConfig::Instance()->enableCollisionCamera || !race || !race->traceCamera) return;
    Time::SetScale(timeScale);
    Time::SetFixedStep(0.01f);
    carScript->StartCollisionCamera(&carScript->Place(), tuning.slowMotionTimeLength, tuning.slowMotionBlendTime);
}

Vector3 CarCollisionProcessor::EnterPlayerCarHitCar(Vector3 currentCarSpeed) {
    Vector3 sum;
    int count = 0;
    bool hitPlayer = false, hitDriven = false;
    std::vector<CarDynamicSystem*> touched;
    for (const ContactPoint& point : carHitCarList) {
        BaseCar* other = GetCarScriptByCollider(point.other);
        CarDynamicSystem* physics = other ? other->GetCarDynamicSystem() : nullptr;
        if (!physics) continue;
        sum += ExchangeVelocity(*physics, currentCarSpeed).velocity;
        ++count;
        if (std::find(touched.begin(), touched.end(), physics) == touched.end()) touched.push_back(physics);
        if (other->IsAI() || other->IsRecordAI() || other->IsNpc() || other->IsRecordNPC()) hitDriven = true;
        else if (IsPlayer(*other)) hitPlayer = true;
    }
    if (count == 0) return currentCarSpeed;
    Vector3 average = sum / float(count);
    if (hitPlayer) currentCarSpeed = average;
    if (!hitDriven) return currentCarSpeed;

    float attenuation = 0;
    for (CarDynamicSystem* other : touched) {
        float relative = (Project(other->CarVelocity(), currentCarSpeed) - currentCarSpeed).Length();
        int level = carDync->CalcCarHitLevel(relative * kmhPerMs);
        if (level != -1) attenuation = std::max(attenuation, Tuning().hitLevels[level].maxSpeedAttenuation);
    }
    return KeepLine(currentCarSpeed, average, attenuation);
}

void CarCollisionProcessor::EnterCarHitRig(Vector3& currentCarSpeed) {
    ProfileSample sample("CarCollisionProcessor.ProcessCarHitRig");
    RigidBody& body = *carDync->CarRigid();
    Vector3 sum;
    for (const ContactPoint& point : carHitRigList) {
        RigidBody& other = *point.other->AttachedBody();
        Vector3 own, others;
        CalcRigCollision(currentCarSpeed, other.Velocity(), (body.Position() - other.Position()).Normalized(),
                         body.Mass(), other.Mass(), Tuning().chassisRestitution, own, others);
        sum += own;
        other.SetVelocity(others);
    }
    currentCarSpeed = currentCarSpeed.Normalized() * (sum / float(carHitRigList.size())).Length();
}

void CarCollisionProcessor::StayAutoCarHitCar(const Contact& collision) {
    ProfileSample sample("ProcNPCCollision");
    for (const ContactPoint& point : collision.points) {
        RigidBody* otherBody = point.other->AttachedBody();
        if (!otherBody || !GameConfig::IsLayerCar(otherBody->Owner().Layer())) continue;
        BaseCar* other = GetCarScriptByCollider(point.other);
        if (!other || !other->GetCarDynamicSystem()) continue;
        if (carScript->IsNpc() ? other->IsNpc() : !IsPlayer(*other)) continue;

        CarDynamicSystem& physics = *other->GetCarDynamicSystem();
        const CarCollision& tuning = physics.CollisionData();
        float force = 0;
        if (physics.CarDataCurrentFrame().isCarEjectingNitro) force = tuning.hitCarRolloverForceOnNitroActive;
        else if (!tuning.hitLevels.empty()) force = tuning.hitLevels[0].hitCarRolloverForce;
        if (force != 0 && !carDync->IsCarHitRollover()) {  // thrown once, as when they met
            RigidBody& body = *carDync->CarRigid();
            Vector3 push =
                Slerp(Vector3::Up(), (body.Position() - other->Place().Position()).Normalized(), 0.1f) * force;
            body.AddImpulse(push, point.point);
            body.AddTorqueImpulse(push);
        }
        State().carThrottle = 0;
        return;
    }
}
