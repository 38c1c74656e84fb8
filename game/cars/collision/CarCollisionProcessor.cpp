/*
 * Sorts the contact points of one car by what was hit, lets each kind change one velocity in turn,
 * and writes the outcome into the hidden pose and the car's physics. ProcessCollisionEnter runs
 * the full sequence, ProcessCollisionStay a shorter one, and ProcessCollisionExit clears the
 * collision flag. ProcessFixedFrameUpdate runs the timers and puts cars back when their roll-over
 * time ends. Init has to come first, since these handlers do nothing without carDync. The steps
 * after a car hit also serve CarCarCollision.
 */
#include "game/cars/collision/CarCollisionProcessor.h"

#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarDriveController.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/core/GameConfig.h"
#include "game/core/ProfileTool.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/DeadZone.h"
#include "game/physics/DrivingMath.h"

// Shared by the processors of the whole race. Its keys are plain addresses, so entries mustn't
// outlive their colliders: a later collider at the same address would be taken for the old car's.
std::unordered_map<const Collider*, Ref<BaseCar>> CarCollisionProcessor::sColliderColProcMaps;

namespace {
/// The angle to a plane's normal lies within `tolerance` of square: it runs along the plane.
bool IsSquare(Vector3 a, Vector3 b, float tolerance) { return std::fabs(Angle(a, b) - 90) < tolerance; }
}  // namespace

CarStateData& CarCollisionProcessor::State() const { return carDync->CarDataCurrentFrame(); }
CarCollisionCalcData& CarCollisionProcessor::Calc() const { return carDync->CollisionCalcData(); }
const CarCollision& CarCollisionProcessor::Tuning() const { return carDync->CollisionData(); }

void CarCollisionProcessor::Init(BaseCar& car, CarDynamicSystem* physics) {
    carScript = &car;
    carDync = physics;
    for (auto& collider : car.Owner().GetComponentsInTree<Collider>())
        sColliderColProcMaps.try_emplace(collider.Get(), &car);
}

void CarCollisionProcessor::Destroy() {
    ClearHitList();
    sColliderColProcMaps.clear();  // all cars of a race go together
}

BaseCar* CarCollisionProcessor::GetCarScriptByCollider(const Collider* col) {
    ProfileSample sample("GetCarScriptByCollider");
    auto found = sColliderColProcMaps.find(col);
    return found == sColliderColProcMaps.end() ? nullptr : found->second.Get();
}

// A remote player can satisfy both this and IsPlayer, so callers that treat the two differently
// must ask this first.
bool CarCollisionProcessor::CanRollOver(const BaseCar& car) {
    return car.IsAI() || car.IsRecordAI() || car.IsRecordNPC() || car.IsNpc() ||
           (car.IsRemote() && GameConfig::Instance()->netSyncOption.netSyncCanHitRollOverRemotePlayer);
}
bool CarCollisionProcessor::IsPlayer(const BaseCar& car) { return car.IsLocalCar || car.IsRemote(); }

// --- sorting --------------------------------------------------------------------------------------------------------

void CarCollisionProcessor::ClearHitList() {
    for (Points* list : {&carHitCarList, &carHitRigList, &carHitWalList, &carHitCldList, &carHitDeadColliderList})
        list->clear();
}

// The order of the tests decides for a point that fits several kinds: a collider with a rigid body
// never counts as a wall, and a dead collider counts as dead even when it stands upright. Ignored
// track points leave only their hit part.
void CarCollisionProcessor::ClassificationContactPoints(const Contact& collision, bool& needChangeCarDir) {
    ProfileSample sample("CarCollisionProcessor.ClassificationContactPoints");
    ClearHitList();
    float sharpestAngle = 0;
    Vector3 forward = carDync->CarRigid()->Rotation() * Vector3::Forward();
    for (const ContactPoint& point : collision.points) {
        carDync->AddHitPartInfo(CarDynamicSystem::GetHitPartType(*carDync, point.point, true));
        if (RigidBody* body = point.other->AttachedBody()) {
            int layer = body->Owner().Layer();
            bool isCar = GameConfig::IsLayerCar(layer) || layer == GameConfig::LayerCarHeaderCollider;
            (isCar ? carHitCarList : carHitRigList).push_back(point);
            carDync->AddHitObjectInfo(isCar ? eHitCar : eHitOtherRigid);
            continue;
        }
        int layer = point.other->Owner().Layer();
        if (Tuning().ignoreCollisionWithTrack && layer == GameConfig::LayerTrack) continue;
        if (layer == GameConfig::LayerDeadCollider || layer == GameConfig::LayerDeadZone) {
            carHitDeadColliderList.push_back(point);
            carDync->AddHitObjectInfo(eHitDeadCollider);
        } else if (layer == GameConfig::LayerTrackFence || IsSquare(point.normal, Vector3::Up(), 5)) {
            // Of several walls the one that the car faces most directly decides.
            float angle = Angle(forward, point.normal);
            // The normal points towards the car, so head-on is near 180° and a graze near 90°:
            // after a wall at 100°, one at 160° takes its place. The list thus holds one point at
            // most.
            if (carHitWalList.empty()) carHitWalList.push_back(point), sharpestAngle = angle;
            else if (angle > sharpestAngle) carHitWalList[0] = point, sharpestAngle = angle;
            carDync->AddHitObjectInfo(eHitWall);
        } else {
            if (point.normal.y <= 0) needChangeCarDir = true;
            carHitCldList.push_back(point);
            carDync->AddHitObjectInfo(eHitOtherCollider);
        }
    }
}

// --- contact sequences ----------------------------------------------------------------------------------------------

Vector3 CarCollisionProcessor::ContactVelocity() const {
    // In the air the part along gravity is left out, so that falling doesn't count as hitting:
    // (20, -5, 0) with gravity straight down becomes (20, 0, 0).
    Vector3 velocity = carDync->CarVelocity();
    return carDync->IsCarRealInAir() ? ProjectOnPlane(velocity, carDync->DebugData().GravitySetting.gravityDir)
                                     : velocity;
}

void CarCollisionProcessor::ProcessCollisionEnter(const Contact& collision) {
    if (!carDync) return;
    ProfileSample sample("CarCollisionProcessor.ProcessCollisionEnter");
    State().isCarOnCollision = true;
    State().noneCollisionTimeLength = 0;
    // The hit info has to be emptied before ClassificationContactPoints adds to it, as
    // OnlyHitSpecObject is later asked about this contact alone.
    carDync->ResetHitInfo();
    if (carDync->IsCarDeadAndFreeze() || carScript->IsCarMatchOver()) return;

    Vector3 velocity = ContactVelocity();
    Vector3 forward = carDync->CarRigid()->Rotation() * Vector3::Forward();
    bool needChangeCarDir = false;
    ClassificationContactPoints(collision, needChangeCarDir);
    Calc().lockSteeringAndThrottleCountDown = 0;
    if (!carHitDeadColliderList.empty()) {
        EnterCarHitDeadCollider(velocity);
        return;
    }
    // Each step takes the velocity that the one before left, so the order matters: with a car and
    // a wall in the same contact, the wall acts on the velocity after the push.
    if (!carHitCarList.empty()) EnterCarHitCar(velocity);
    if (!carHitRigList.empty()) EnterCarHitRig(velocity);
    if (!carHitWalList.empty()) {
        // leftWallAt is the time of the last parting from a fence. A wall left at 10.0 s and
        // touched again at 10.3 s adds nothing to HitCount; at 10.6 s it adds one.
        EnterCarHitWall(velocity);
        // A nose that leans on a wall bounces off and comes back many times: that is one hit.
        if (Time::GameTime() - leftWallAt > 0.5f) ++carScript->CarRacingStatisticInfo()->HitCount;
    }
    if (!carHitCldList.empty()) EnterCarHitCld(velocity);

    forward = FollowHiddenPose(forward);
    if (!carDync->IsCarHitRollover() && carDync->OnlyHitSpecObject(eHitCar)) AlignAfterCarHit(forward, velocity);
    SnapCarToGround(forward, velocity, Calc().needDamping);
    RefreshCarState(needChangeCarDir || !carHitCarList.empty() || !carHitWalList.empty());
}

/// The hidden pose takes over where the engine pushed the body; gives the heading that counts from here on.
Vector3 CarCollisionProcessor::FollowHiddenPose(Vector3 forward) {
    CarPhysicCalculator& hidden = *carDync->CarPhyCalculator();
    RigidBody& body = *carDync->CarRigid();
    // While the car rolls over, the hidden pose takes the body's rotation. Otherwise the hidden
    // heading stays and the twist that the engine gave the body isn't taken over. The position
    // comes from the body either way.
    if (carDync->IsCarHitRollover()) hidden.SetCarTransDummyRotation(body.Rotation());
    else forward = hidden.CarTransDummyRotation() * Vector3::Forward();
    hidden.SetCarTransDummyPosition(body.Position());
    return forward;
}

void CarCollisionProcessor::AlignAfterCarHit(Vector3 forward, Vector3 velocity) {
    Calc().lockThrottleCountDownOnCarHitCar = Tuning().throttleLockTimeOnCarHitCar;
    using Align = CarCollision::CarForwardCarVeloAllignType;
    bool aligns = false;
    switch (Tuning().carForwardCarVeloAllignType) {
        case Align::eNone: break;
        case Align::eCarForwardAllignToCarVelocity: aligns = true; break;
        case Align::eCarVelocityAllignToCarForward:
            aligns = Angle(forward, velocity) > 1 && velocity.Length() > 1;
            break;
    }
    if (!aligns) return;
    State().combineCarForwardAndVeloOnHitOtherCar = true;
    carDync->SetCarSteeringAngle(0, true);
}

void CarCollisionProcessor::SnapCarToGround(Vector3 forward, Vector3 velocity, bool isBlockedByWall) {
    ProfileSample sample("snapCarToGroundAfterCollision");
    // A car that rolls over or is on a jumping board must be free to leave the ground, so its
    // velocity is set as it is and its pose left alone.
    if (carDync->IsCarHitRollover() || State().isInJumpingBoardRange) {
        carDync->SetCarSteeringAngle(0, true);
        carDync->SetCarVelocity(velocity, true);
        return;
    }
    const VertHitRay& below = carDync->RayTesterData().vertHit;
    bool isInAir = carDync->IsCarRealInAir(), jumps = isBlockedByWall && carDync->DebugData().JumpCalcData.isJumping;
    Vector3 up = GroundNormal();
    CarPhysicCalculator& hidden = *carDync->CarPhyCalculator();
    if (below.hit && !isInAir) {  // the probe's point is a frame old: only its height counts
        Vector3 place = hidden.CarTransDummyPosition();
        // Moves along up only. With the place at height 1.2 and level ground at 1.0 the car goes
        // down 0.2, and however far back the old point lies, the car isn't pulled towards it.
        hidden.SetCarTransDummyPosition(place + up * Dot(below.hitInfo.point - place, up));
    }
    if (!isInAir && (below.hit || !jumps)) {
        Vector3 along = ProjectOnPlane(forward, up);
        if (along.SquaredLength() > nearZeroLength)
            hidden.SetCarTransDummyRotation(Quaternion::LookRotation(along, up));
    }
    // On the ground the direction is laid flat but the full speed stays: (3, -4, 0) on level
    // ground goes on along x at 5 m/s. In the air the velocity is passed on unchanged.
    if (isInAir) carDync->SetCarVelocity(velocity, true);
    else carDync->SetCarVelocitySplit(ProjectOnPlane(velocity, up).Normalized(), velocity.Length());
}

void CarCollisionProcessor::RefreshCarState(bool changesDirection) {
    ProfileSample sample("refreshCarStateAfterCollision");
    if (changesDirection && !State().isInJumpingBoardRange) {
        using Stop = CarCollision::CollisionStopDriftingType;
        bool stopsDrifting = false;
        switch (Tuning().stopDriftingTypeOnCollide) {
            case Stop::eForceStopOnCollision: stopsDrifting = true; break;
            case Stop::eStopOnSpeedLowerThenMinDriftingSpeed:
                stopsDrifting = carDync->CarSpeedKMH() < carDync->FakeDriftExtData().minEnterDriftingSpeedKMH;
                break;
            case Stop::eDontStop: break;
        }
        carDync->ForceStopDriftingAndNitro(false, stopsDrifting, false, true);
        if (stopsDrifting) carDync->SetNeedWaitReleaseHandbrake(true);
    }
    carDync->AutoShiftGearOnCollision();
    carDync->ApplyCarDataAfterCollision();
    if (Calc().needDamping) carDync->ForceUpdateProbePhysicsRayCast();
}

bool CarCollisionProcessor::EnterCarHitDeadCollider(Vector3 currentCarSpeed) {
    if (carDync->IsCarHitRollover()) return false;
    for (const ContactPoint& point : carHitDeadColliderList) {
        Ref<DeadZone> zone = point.other->GetComponent<DeadZone>();
        if (!zone) continue;
        carDync->SetCarDead(zone.Get());
        carDync->SetCarVelocity({}, true);
        RigidBody& body = *carDync->CarRigid();
        body.SetVelocity({});
        body.SetUseGravity(false);
        carDync->SetCarSteeringAngle(0, true);
        // currentCarSpeed is a copy from before the stop, so the blast still grows with the impact
        // speed: mass 1000, 20 m/s and scale 0.5 give 10000. A zone on another layer has no blast;
        // it snaps the car to ground that is nearer than 0.5.
        if (zone->Owner().Layer() == GameConfig::LayerDeadCollider)
            body.AddExplosionForce(body.Mass() * currentCarSpeed.Length() * zone->explosionForceScale, point.point,
                                   zone->explosionRadius);
        else if (carDync->RayTesterData().vertHit.distFromHitPointToCarOriPoint < 0.5f)
            carDync->SetCarSnapGround(true, true, true);
        return true;
    }
    return false;
}

void CarCollisionProcessor::EnterCarHitCld(Vector3& currentCarSpeed) {
    ProfileSample sample("CarCollisionProcessor.ProcessCarHitCld");
    if (carDync->IsCarHitRollover()) {
        Calc().needDamping = false;
        return;
    }
    float shake = 0;
    for (const ContactPoint& point : carHitCldList) {
        // When only the floor touches, the car slides on along the surface without a rebound: (20,
        // -5, 0) on level ground drops from 20.6 to 20 m/s, a shake of about 2.2 km/h.
        if (carDync->OnlyHitSpecCarPart(eHitFloor)) {
            float before = currentCarSpeed.Length();
            currentCarSpeed = ProjectOnPlane(currentCarSpeed, point.normal);
            shake = (before - currentCarSpeed.Length()) * kmhPerMs;
        } else if (Angle(currentCarSpeed, point.normal) > 90) {
            Vector3 into = Project(currentCarSpeed, point.normal);
            // Taking `into` away once stops the motion towards the surface, and the restitution's
            // share sends the car back: 10 m/s inward at 0.3 becomes 3 m/s outward. The motion
            // along the surface stays.
            currentCarSpeed = currentCarSpeed - into - into * Tuning().chassisRestitution;
            shake = std::max(shake, into.Length() * kmhPerMs);
        }
        Calc().camShakeAction(shake, ShakeType::eFull, {});
    }
}

void CarCollisionProcessor::ProcessCollisionStay(const Contact& collision) {
    if (!carDync) return;
    ProfileSample sample("CarCollisionProcessor.ProcessCollisionStay");
    State().isCarOnCollision = true;
    State().noneCollisionTimeLength = 0;
    carDync->ResetHitInfo();
    if (carDync->IsCarDeadAndFreeze()) return;
    CarPhysicCalculator& hidden = *carDync->CarPhyCalculator();
    hidden.SetCarTransDummyPosition(carDync->CarRigid()->Position());
    hidden.SetCarTransDummyRotation(carDync->CarRigid()->Rotation());
    // A remote player's car takes the first way only if CanRollOver allows it; otherwise it is
    // treated like the local player's.
    bool isKnockable = carScript->IsAI() || carScript->IsNpc() || (carScript->IsRemote() && CanRollOver(*carScript));
    if (isKnockable) StayAutoCarHitCar(collision);
    else if (IsPlayer(*carScript)) StayPlayerCarHitCar(collision);
    carDync->ApplyCarDataAfterCollision();
}

void CarCollisionProcessor::StayPlayerCarHitCar(const Contact& collision) {
    ProfileSample sample("ProcLocalAndRemotePlayerCollision");
    Vector3 velocity = carDync->CarVelocity();
    bool needChangeCarDir = false;
    ClassificationContactPoints(collision, needChangeCarDir);
    EnterCarHitWall(velocity);

    bool aligns = !carDync->IsCarRealInAir() && !(Calc().needDamping && carDync->DebugData().JumpCalcData.isJumping);
    if (aligns) {
        Vector3 up = GroundNormal(), forward = carDync->CarRigid()->Rotation() * Vector3::Forward();
        // A tolerance of 85 shuts out just the angles within 5° of up or down, where the
        // projection on the ground leaves no usable direction. A car that stands on its nose keeps
        // its rotation.
        if (IsSquare(forward, up, 85))
            carDync->CarPhyCalculator()->SetCarTransDummyRotation(
                Quaternion::LookRotation(ProjectOnPlane(forward, up), up));
        if (IsSquare(velocity, up, 85)) {
            carDync->SetCarVelocitySplit(ProjectOnPlane(velocity, up).Normalized(), velocity.Length());
            return;
        }
    }
    carDync->SetCarVelocity(velocity, true);
}

void CarCollisionProcessor::ProcessCollisionExit(const Contact& collision) {
    if (!carDync) return;
    bool wasWall = collision.otherObject && collision.otherObject->Layer() == GameConfig::LayerTrackFence;
    // Kept for the hit count in ProcessCollisionEnter. Only the fence layer sets it, not upright
    // surfaces on other layers.
    if (wasWall) leftWallAt = Time::GameTime();
    ProfileSample sample("CarCollisionProcessor.ProcessCollisionExit");
    State().isCarOnCollision = false;
    carDync->ResetHitInfo();
}

// --- timers and roll-over -------------------------------------------------------------------------------------------

/// By the frame's own time: a lesson that holds up the cars doesn't hold up these.
void CarCollisionProcessor::ProcessFixedFrameUpdate() {
    if (!carDync) return;
    ProcessCollisionTimeUpdate(Time::FrameTime());
    ProcessRolloverUpdate(Time::FrameTime());
}

void CarCollisionProcessor::ProcessCollisionTimeUpdate(float dt) {
    CarStateData& state = State();
    state.collisionTimeLength = state.isCarOnCollision ? state.collisionTimeLength + dt : 0;
    state.noneCollisionTimeLength = state.isCarOnCollision ? 0 : state.noneCollisionTimeLength + dt;
    // A countdown may end a little below zero, as 0.01 less a step of 0.02 is -0.01, and then
    // stays there: ask whether it is > 0, not whether it is 0.
    for (float* countDown : {&Calc().lockSteeringAndThrottleCountDown, &Calc().syncCollisionCountDown})
        if (*countDown > 0) *countDown -= dt;
}

void CarCollisionProcessor::ProcessRolloverUpdate(float dt) {
    CarCollisionCalcData& calc = Calc();
    // Below zero means that no roll-over runs, so only the step that crosses zero reaches the
    // reset: from 0.03 with steps of 0.02 the countdown goes to 0.01 and then to -0.01, which puts
    // the car back.
    if (carDync->IsCarDeadAndFreeze() || calc.hitRolloverCountDown < 0) return;
    calc.hitRolloverCountDown -= dt;
    RigidBody& body = *carDync->CarRigid();
    CarDriveController* input = carScript->GetCarDriveController();
    if (calc.hitRolloverCountDown >= 0) {
        body.SetAngularDrag(0);
        // A replay goes on: it knows how the car lay and came back, and once stopped it would wait for the next start.
        if (input && !carScript->IsRecordCar()) input->active = false;
        return;
    }
    // The level must still stand here, as PutBackAfterRollover picks the reset by it; it is set to
    // -1 only afterwards.
    if (calc.curHitLevel != -1) PutBackAfterRollover();
    if (Transform* shell = carDync->CarColliderTransform()) shell->SetLocalPosition(carDync->OriCarColliderPos());
    body.SetCenterOfMass(carDync->StructureData().carCenterOfMass);
    body.SetAngularDrag(1);
    calc.curHitLevel = -1;
    if (input) input->active = true;
}

void CarCollisionProcessor::PutBackAfterRollover() {
    const CarCollisionCalcData& calc = Calc();
    if (carScript->IsRemote()) {
        carDync->ResetCarInPlace();
    } else if (carScript->IsNpc()) {
        PutBackNpcCar();
    } else {
        auto& levels = Tuning().hitLevels;
        using AIResetType = CarCollision::AIResetType;
        // The caller has ruled out level -1, and a level past the table's end resets nothing: with
        // three entries, level 3 gives eNoReset.
        AIResetType reset =
            calc.curHitLevel < int(levels.size()) ? levels[calc.curHitLevel].aiResetType : AIResetType::eNoReset;
        switch (reset) {
            case AIResetType::eResetToCurPlace: carDync->ResetCarInPlace(); break;
            case AIResetType::eResetToFirstHitPoint:
                carDync->SetCarTransform(calc.firstHitPos, calc.firstHitRot, true, true);
                break;
            case AIResetType::eResetToLastWayPoint:
                if (!carScript->ResetCar()) carDync->ResetCarInPlace();
                break;
            case AIResetType::eNoReset: break;
        }
    }
    // Holds for eNoReset too: the car stays where it lies, but stops.
    carDync->SetCarVelocity({}, true);
}

void CarCollisionProcessor::PutBackNpcCar() {
    carDync->ProcessVertRayHits(*carDync->CarDummyTransform(), true);
    const VertHitRay& below = carDync->RayTesterData().vertHit;
    // Without ground nearer than 2.5 there is nothing to set the car down on, so it goes back to
    // where it was first hit.
    if (!below.hit || below.distFromHitPointToCarOriPoint >= 2.5f) {
        carDync->SetCarTransform(Calc().firstHitPos, Calc().firstHitRot, true, true);
        return;
    }
    // The heading is laid along the slope, so that it is square to the normal that serves as up.
    // The car is then raised along that normal by its own ground distance, or it would start
    // inside the ground.
    Vector3 forward = ProjectOnPlane(carDync->CarTransDummy()->Forward(), below.hitInfo.normal).Normalized();
    carDync->SetCarTransform(below.hitInfo.point + below.hitInfo.normal * carDync->MinDistFromCarOriToGround,
                             Quaternion::LookRotation(forward, below.hitInfo.normal), true, true);
}
