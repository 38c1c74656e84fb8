#include "game/track/NpcLogic.h"

#include "engine/classes/Describe.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/core/ProfileTool.h"
#include "game/core/RaceState.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/WheelCollision.h"
#include "game/track/LevelManager.h"
#include "game/track/RoadPath.h"

void NpcLogic::Describe(ClassDescription<NpcLogic>& about) {
    about.Field("pathID", &NpcLogic::pathID);
    about.Field("horzOffset", &NpcLogic::horzOffset);
    about.Field("moveSpeed", &NpcLogic::moveSpeed);
    about.Field("bornIndex", &NpcLogic::bornIndex);
    about.Field("isReverseDir", &NpcLogic::isReverseDir);
    about.Field("repeat", &NpcLogic::repeat);
    about.Field("pauseOnStart", &NpcLogic::pauseOnStart);
}

void NpcLogic::Init(LevelManager& mgr) {
    levelMgr = &mgr;
    hasStart = false;
    isPause = pauseOnStart;
}

const RoadPath* NpcLogic::Path() const { return levelMgr ? levelMgr->GetPath(pathID) : nullptr; }
bool NpcLogic::IsRollingOver() const { return carDync->IsCarHitRollover(); }

void NpcLogic::StartNpc() {
    carScript = Owner().GetComponentInTree<BaseCar>();
    if (!carScript) return;
    if (!carScript->GetCarDriveController()) carScript->CreateCarDriveController();
    carDync = carScript->GetCarDynamicSystem();
    hasStart = true;
    const RoadPath* path = Path();
    const PathPoint* born = path ? path->GetWayPoint(bornIndex) : nullptr;
    if (!born || !carDync) return;

    const Transform& point = born->Place();
    Vector3 position = point.Position();
    Quaternion rotation = point.Rotation();
    if (const PathPoint* next = isReverseDir ? path->GetPrevWayPoint(bornIndex) : path->GetNextWayPoint(bornIndex)) {
        bool isBehind = Angle(next->Place().Position() - position, point.Forward()) > 90;
        if (isBehind) rotation = Quaternion::LookRotation(-point.Forward(), point.Up());
        position += point.Right() * (isBehind ? -horzOffset : horzOffset);
    }
    carDync->SetAcceptInput(true);
    carScript->ResetPhysicState(position, rotation);
    carDync->ForceUpdateProbePhysicsRayCast();
    carScript->GetCarShowSystem()->UpdateFrame();
    curIndex = bornIndex;
    lastInterpCurvePos = point.Position();
    distHasMoved = 0;
    finalRot = rotation;
}

void NpcLogic::UpdateNpc() {
    if (!hasStart) StartNpc();
    RaceState* race = RaceState::Current();
    const RoadPath* path = Path();
    if (!carScript || !carDync || !race || race->CurrentRaceStatus() != RaceStatus::eRacingContinue || !path) return;

    RigidBody& body = *carDync->CarRigid();
    body.SetUseGravity(IsRollingOver());
    if (isPause) {
        Transform& car = carScript->Place();
        if (!IsRollingOver() && Distance(body.Position(), carDync->CarDummyTransform()->Position()) > 0.1f)
            carScript->SetCarTransform(car.Position(), car.Rotation(), true, true);
        return;
    }
    int count = int(path->pathPoints.size());
    if (repeat) {
        if (curIndex < 0 || curIndex >= count) return;
    } else if (isReverseDir ? curIndex <= 0 : curIndex >= count - 1) {
        carDync->SetAcceptInput(false);
        if (!IsRollingOver()) SetCarAtPoint(std::clamp(curIndex, 0, std::max(count - 1, 0)));
        return;
    }
    ProfileSample sample("NpcLogic.Update");
    if (IsRollingOver()) return;
    if (isReverseDir) MoveCarReverse();
    else MoveCar();
}

void NpcLogic::MoveCar() {
    const RoadPath* path = Path();
    const PathPoint *from = path->GetWayPoint(curIndex), *to = path->GetNextWayPoint(curIndex);
    if (from && to) {
        if (MoveTowards(*from, *to, false)) ++curIndex;
    } else {
        curIndex = 0, distHasMoved = 0;
    }
}

void NpcLogic::MoveCarReverse() {
    const RoadPath* path = Path();
    const PathPoint *from = path->GetWayPoint(curIndex), *to = path->GetPrevWayPoint(curIndex);
    if (from && to) {
        if (MoveTowards(*from, *to, true)) --curIndex;
    } else {
        curIndex = int(path->pathPoints.size()) - 1, distHasMoved = 0;
    }
}

/// One frame along the stretch; true when its end was reached.
bool NpcLogic::MoveTowards(const PathPoint& from, const PathPoint& to, bool isBackwards) {
    float length = Distance(from.Place().Position(), to.Place().Position()), step = moveSpeed * Time::FrameTime();
    distHasMoved += step;
    float ratio = length > 0 ? Clamp01(distHasMoved / length) : 1;
    Vector3 point;
    if (isBackwards) RoadPath::GetCurvePointReverse(&from, &to, ratio, point);
    else RoadPath::GetCurvePoint(&from, &to, ratio, point);

    Vector3 ground = carDync->CarDataCurrentFrame().groundNormal;
    if (ground == Vector3()) ground = Vector3::Up();
    Vector3 forward = ProjectOnPlane(point - lastInterpCurvePos, ground).Normalized();
    if (forward == Vector3())
        forward = ProjectOnPlane(carScript->Place().Forward(), ground).Normalized();  // it stood still
    Vector3 position = point + Cross(ground, forward).Normalized() * horzOffset;
    if (const VertHitRay& below = carDync->RayTesterData().vertHit; below.hit)
        position.y = below.hitInfo.point.y + carDync->MinDistFromCarOriToGround;
    carScript->SetCarTransform(position, Quaternion::LookRotation(forward, ground), true, true);
    lastInterpCurvePos = point;

    if (ratio < 1) return false;
    distHasMoved = step;
    carScript->SetCarVelocity({});
    finalRot = carScript->Place().Rotation();
    return true;
}

void NpcLogic::SetCarAtPoint(int ptID) {
    const RoadPath* path = Path();
    const PathPoint* point = path ? path->GetWayPoint(ptID) : nullptr;
    if (!point || !carDync) return;
    for (auto& wheel : carDync->WheelCollisionArray())
        if (wheel) wheel->SetBrakeTorque(99999);
    Vector3 center = point->Place().Position();
    float near = horzOffset + 0.1f;
    if (Distance(carDync->CarRigid()->Position(), center) <= near &&
        Distance(carScript->Place().Position(), center) <= near)
        return;
    bool isAgainst = Angle(finalRot * Vector3::Forward(), point->Place().Forward()) > 120;
    Vector3 side = point->Place().Right() * (isAgainst ? -horzOffset : horzOffset);
    carScript->SetCarTransform(center + side, finalRot, true, true);
}
