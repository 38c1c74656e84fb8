// How contacts push and turn a car that is driven by forces.
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/core/GameConfig.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarPhysicSystem.h"
#include "game/physics/CarSurroundings.h"
#include "game/physics/DrivingMath.h"

// A trigger gives no push; it is just passed on.
void CarPhysicBehaviour::OnTriggerEnter(Collider& other) {
    if (carRigid) CarSurroundings::PassOnTriggerEnter(Owner(), other);
}

// The push comes first, so whoever receives the contact finds the car's velocity already changed
// by the hit.
void CarPhysicBehaviour::OnContactEnter(const Contact& contact) {
    if (!carRigid) return;
    ProcessCollision(contact);
    CarSurroundings::PassOnContactEnter(Owner(), contact);
}

// Treated like a new contact, so a car that keeps pressing against a wall loses its speed into it
// again at each report and gets a fresh push and turn.
void CarPhysicBehaviour::OnContactStay(const Contact& contact) {
    if (!carRigid) return;
    ProcessCollision(contact);
    CarSurroundings::PassOnContactStay(Owner(), contact);
}

void CarPhysicBehaviour::OnContactExit(const Contact& contact) {
    if (!carRigid) return;
    carPhysicSystem->SubOneStateRun(eCollision);
    // Assigned, not added, so leaving a second contact starts the time anew from the tuned value.
    carPhysicSystem->MotorStopTime = carCollisionCfg.motorStopTimes;
    CarSurroundings::PassOnContactExit(Owner(), contact);
}

// Takes away the speed into the obstacle, then answers with a push along the car and a turn about
// its up axis, both scaled from one force.
void CarPhysicBehaviour::ProcessCollision(const Contact& contact) {
    float angle = 0;
    const ContactPoint* chosen = FindContactPoint(contact, angle);
    if (!chosen) return;
    int layer = chosen->other->Owner().Layer();
    // Touching the road or a jump board is ordinary driving, not a hit.
    if (layer == GameConfig::LayerTrack || layer == GameConfig::LayerJumpBoard) return;
    // Scenery without a body gets -1. The test for 0 or more below keeps it from matching a header
    // layer that is itself -1. Other cars leave here because ProcessCarHitCar handles them.
    int bodyLayer = contact.otherBody ? contact.otherBody->Owner().Layer() : -1;
    if (GameConfig::IsLayerCar(bodyLayer) || (bodyLayer >= 0 && bodyLayer == GameConfig::LayerCarHeaderCollider))
        return;

    const CarCollisionCfg& tuning = carCollisionCfg;
    carPhysicSystem->AddOneStateRun(eCollision);
    // The straighter the hit, the larger the share: 0 degrees gives 1 and 60 degrees gives 0.5,
    // where the tuned limits allow those angles.
    float share = std::cos(std::clamp(angle, tuning.angleMin, tuning.angleMax) * degreesToRadians);
    float speed = std::clamp(carData.Velocity.Length(), tuning.speedMin, tuning.speedMax);
    float force = speed * carRigid->Mass() * tuning.torqueDampingCeof * share;
    float push = std::clamp(force * tuning.forceDampingCeof, -tuning.forceMax, tuning.forceMax);

    int part = GetHitPartType(carRigid->Place(), *chosen);
    // A car struck at the back from below or above is pushed but not turned.
    bool isLifted = (part & eHitBack) && (part & (eHitFloor | eHitTop));
    // Negative yaw turns left, so a hit on the right turns the car away from the obstacle.
    float turn = isLifted ? 0 : part & eHitRight ? -force : force;
    turn = std::clamp(turn, -tuning.torqueMax, tuning.torqueMax);

    float before = carData.Velocity.Length();
    // Keeps the speed along the surface and drops the part along its normal. The length before
    // must be taken first, as the loss below sets how long the turn lasts.
    SetCarVelocity(ProjectOnPlane(carData.Velocity, chosen->normal), false);
    // Fractions are cut off. Dropping from 20 to 12 with a share of 0.5 gives 4; with a
    // torqueTimeCoef of 2 that is 8 frames, if torqueTimeMax permits, and the torque below runs
    // for 9.
    int lost = int((before - carData.Velocity.Length()) * share);
    int frames = std::clamp(tuning.torqueTimeCoef * lost, 0, tuning.torqueTimeMax);
    // A hit at the back pushes the car forwards, one at the front pushes it backwards.
    carPhysicSystem->AddForceLocal({0, 0, part & eHitBack ? push : -push},
                                   float(tuning.forceTimeCeof) * Time::FrameTime());
    carPhysicSystem->AddTorqueLocal({0, turn, 0}, float(frames + 1) * Time::FrameTime());
}

/// The point that looks most straight back at the car.
const ContactPoint* CarPhysicBehaviour::FindContactPoint(const Contact& contact, float& angle) const {
    if (contact.points.empty()) {
        Log::Error("error FindNearImpulsePoint");
        return nullptr;
    }
    const ContactPoint* chosen = &contact.points[0];
    if (contact.points.size() == 1) return chosen;
    // Only normals less than 90 degrees from the car's backward direction can win. With 70 and 20
    // the second is chosen; if none qualifies, the first point stays with an angle of 90.
    angle = 90;
    for (const ContactPoint& point : contact.points) {
        float toBack = Angle(-carRigid->Place().Forward(), point.normal);
        if (toBack < angle) angle = toBack, chosen = &point;
    }
    return chosen;
}

int CarPhysicBehaviour::GetHitPartType(const Transform& car, const ContactPoint& contact) {
    Bounds own = contact.own->LocalBounds();
    // Lifts the collider's own bounds to its height on the car. With a lower bound of -0.5 and a
    // height of 0.6, points at 0.1 or below count as floor.
    float height = contact.own->Place().LocalPosition().y;
    Vector3 point = car.PointToLocal(contact.point);
    int parts = point.y <= own.min.y + height ? eHitFloor : 0;
    if (point.y >= own.max.y + height) parts |= eHitTop;
    return parts | (point.x < 0 ? eHitLeft : eHitRight) | (point.z < 0 ? eHitBack : eHitFront);
}

int CarPhysicBehaviour::GetCarCarHitPartType(const CarPhysicBehaviour& car, Vector3 point) {
    // Taking off the box centre makes the signs tell the sides of the box, even where the car's
    // origin lies elsewhere.
    Vector3 local = car.Place().PointToLocal(point) - car.carCollisionCfg.carBoundingBox.colBoxCenterOff;
    int parts = local.x > 0 ? eHitRight : local.x < 0 ? eHitLeft : 0;
    parts |= local.z > 0 ? eHitFront : local.z < 0 ? eHitBack : 0;
    return parts | (local.y > 0 ? eHitTop : local.y < 0 ? eHitFloor : 0);
}

void CarPhysicBehaviour::ProcessCarHitCar(const CarPhysicBehaviour& other, Vector3 hitPoint, Vector3 hitNormal) {
    if (!carRigid) return;
    carPhysicSystem->AddOneStateRun(eCollision);
    // The turn must be reckoned before the line velocity, which overwrites the travel that both
    // angles are measured against. The other car is only read.
    CollisionTurnVelocity(other, hitPoint);
    CollisionLineVelocity(hitPoint, hitNormal);
}

void CarPhysicBehaviour::ProcessCarHitCarExit() { carPhysicSystem->SubOneStateRun(eCollision); }

/// Between the way to the hit and the car's travel, both on the car's own floor.
float CarPhysicBehaviour::AngleOfHit(Vector3 hitPoint) const {
    Vector3 up = carRigid->Place().Up();
    return Angle(ProjectOnPlane(hitPoint - carRigid->Position(), up), ProjectOnPlane(carData.Velocity, up));
}

void CarPhysicBehaviour::CollisionTurnVelocity(const CarPhysicBehaviour& other, Vector3 hitPoint) {
    const CarCollisionCfg& tuning = carCollisionCfg;
    float angle = AngleOfHit(hitPoint);
    // Hits from behind are folded onto those ahead, so 150 becomes 30. The limits keep the sine
    // below from falling under about 0.34.
    angle = std::clamp(angle > 90 ? 180 - angle : angle, 10.0f, 80.0f);
    Vector3 travel = DirectionOn(carData.Velocity, carRigid->Place().Up());
    // Of the other car's speed, only the part across this car's travel helps to turn it; the same
    // speed along that travel adds nothing.
    Vector3 across = other.carData.Velocity - Project(other.carData.Velocity, travel);
    float speeds = across.Length() + carData.Velocity.Length();
    // The doubled angle makes a hit at 45 degrees turn hardest and weakens both straight and
    // sideways ones.
    float torque = std::sin(2 * angle * degreesToRadians) * tuning.torqueCoefCarHitCar * speeds;
    torque = std::clamp(torque, 0.0f, tuning.torqueMaxCarHitCar);
    int part = GetCarCarHitPartType(*this, hitPoint);
    // Front right and rear left turn the car left; other hits, including those on a centre line,
    // turn it right.
    bool turnsLeft = ((part & eHitFront) && (part & eHitRight)) || ((part & eHitLeft) && (part & eHitBack));
    // Gives 1 below 36 degrees and 2 from there to 80, so the torque lasts two or three frames
    // unless the tuned maximum is lower.
    int frames = std::clamp(int(std::sqrt(angle) / 3), 0, tuning.torqueTimeMaxCarHitCar);
    carPhysicSystem->AddTorqueLocal({0, turnsLeft ? -torque : torque, 0}, float(frames + 1) * Time::FrameTime());
}

/// A hit ahead leaves little speed, one from behind adds some.
void CarPhysicBehaviour::CollisionLineVelocity(Vector3 hitPoint, Vector3 hitNormal) {
    float angle = AngleOfHit(hitPoint);
    angle = angle < 90 ? std::clamp(angle, 10.0f, 80.0f) : std::clamp(angle, 100.0f, 170.0f);
    // Before the tuned coefficient, 10 degrees leaves about 0.015 of the speed, 80 leaves 0.83,
    // 100 gives 1.17 and 170 gives 1.98.
    float speed =
        carData.Velocity.Length() * (1 - std::cos(angle * degreesToRadians)) * carCollisionCfg.slefSpeedCoefCarHitCar;
    // The unit direction is not made unit length again after the projection, so travel straight
    // into the other car comes out near zero while a glancing hit keeps most of the speed.
    SetCarVelocity(ProjectOnPlane(carData.Velocity.Normalized(), hitNormal) * speed, false);
}
