// Driving along the designed points of a track.
#include "engine/base/Log.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "game/cars/AICarController.h"
#include "game/cars/BaseCar.h"
#include "game/cars/collision/CarCollisionProcessor.h"
#include "game/core/GameConfig.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/track/LapCollector.h"
#include "game/track/WayPointManager.h"
#include "game/track/WaypointGizmos.h"

namespace {
constexpr int framesUntilStuck = 15;  ///< with the nose against something
constexpr float backOffTime = 0.5f;   ///< s, and as much again each time that it did not help
constexpr int longestBackOff = 4;
constexpr float freeSpeed = 15;         ///< m/s at which the car has got away
constexpr float nearWall = 4;           ///< m
constexpr float sightTime = 1;          ///< s of travel in which slower cars are noticed
constexpr float swingOutDistance = 50;  ///< m before a curve
constexpr float roomToMerge = 3.5f;     ///< m to the middle of the car beside, before one moves over to its side
constexpr float insideBoard = 1.3f;     ///< m from a jump board's edge to the car's middle, for who jumps
constexpr float besideBoard = 2.6f;     ///< m, for who passes it: its flanks slope
constexpr float steepestWay = 0.12f;    ///< m to the side per metre ahead: what a fast driver still manages

using Points = std::vector<RoadAssetPoint>;

/// The designed points from a waypoint to its successor on the same road; null for none.
const Points* PointsOnward(const WaypointGizmos* from) {
    const RoadAssetList* list = from ? from->GetRoadAssetList(from->nextId) : nullptr;
    return list && !list->assetPointLst.empty() ? &list->assetPointLst : nullptr;
}

bool IsLeftCurve(const RoadAssetPoint* point) { return point->roadType == RoadType::LeftCurved; }
bool IsRightCurve(const RoadAssetPoint* point) { return point->roadType == RoadType::RightCurved; }

/// Where the road's cross-section at a designed point meets a plane along the road.
Vector3 MeetCrossSection(const RoadAssetPoint& point, Vector3 planeNormal, Vector3 onPlane) {
    Vector3 across = point.rightPos - point.leftPos;
    float span = Dot(planeNormal, across);
    if (std::fabs(span) < nearZeroLength) return point.centerPos;
    return point.leftPos + across * (Dot(planeNormal, onPlane - point.leftPos) / span);
}
}  // namespace

/// What one step knows and has decided.
struct AICarController::Step {
    CarDynamicSystem& physics;
    const CarStateData& state;
    const WaypointGizmos& cur;
    Vector3 position, forward, velocity;
    float oldBrake;  ///< s of backing off that were left before this step

    WaypointGizmos* routeNext = nullptr;   ///< where to drive to
    WaypointGizmos* targetNext = nullptr;  ///< the waypoint after it
    const Points* targetList = nullptr;    ///< designed points onward from there

    const Transform* aim = nullptr;               ///< a waypoint or a jump board
    const WaypointGizmos* aimWaypoint = nullptr;  ///< none for a board
    const Points* aimList = nullptr;
    bool onBoard = false;               ///< on a jump board or about to be
    bool atBoard = false;               ///< driving at one
    float leftRoom = 0, rightRoom = 0;  ///< m beside the car at the aim

    RoadPlace road;          ///< at the car
    float lookDist = 0;      ///< m to the wall a little later
    bool curveMode = false;  ///< in a curve and not on the way out of it

    Vector3 direction;                 ///< to steer to; length 1
    float velAngle = 0, fwdAngle = 0;  ///< from there to the travel and to the nose

    bool IsInAir() const { return state.carRunningState == CarRunningState::eInAir; }
    bool IsFarFromWalls() const { return road.wallDist > nearWall && lookDist > nearWall; }
    bool Touches(int part) const { return physics.CollisionCalcData().hitPartType & part; }
};

void AICarController::UpdateAIRun() {
    hasThrottle = true;
    hasBrake = hasLeft = hasRight = hasNitro = false;
    const WaypointGizmos *cur = carScript->GetCarCurWayPoint(), *next = carScript->GetCarNextWayPoint();
    if (!cur || !next) return;
    if (cur == next) cur = PointBehindGrid(*next);

    Step step{*carScript->GetCarDynamicSystem(), carScript->GetCarStageData(), *cur,     carScript->Place().Position(),
              carScript->Place().Forward(),      carScript->GetCarVelocity(),  brakeTime};
    ChooseRoute(step);
    ChooseAim(step);
    MeasureRoom(step);
    FollowCurveStage(step);
    ChooseDirection(step);

    SteerAlongRoad(step);
    FollowDesignedLine(step);
    if (step.road.curAssetPoint && step.state.isCarDrifting)
        LockVelocityByRoadForward(step.velocity, step.forward, step.road);
    CheckCurveExit(step);

    BackOffWhenStuck(step);
    if (step.curveMode) hasHandBrake = true;
    if (step.state.isCarOnCollision) hasHandBrake = false;
    ContinueBackOff(step);

    bool isSwingingOut = SwingOutBeforeCurve(step);
    SelDirByRelationshipBetweenCars();
    KeepOffWalls(step);
    KeepOffFlanks(step);
    PassSlowerCar(step);
    CorrectTurnIn(step);
    UseNitroAndTurbo(step, isSwingingOut);

    if (hasNitro || step.physics.NeedWaitReleaseHandbrake()) hasHandBrake = false;
}

/// Who has passed no waypoint yet stands on a ring between its last one and the first.
const WaypointGizmos* AICarController::PointBehindGrid(const WaypointGizmos& first) const {
    const LapCollector& laps = *carScript->GetLapCollector();
    const WaypointGizmos* last =
        LapCollector::wayPtMgr->loop ? laps.GetWaypointGizmos(laps.GetDefaultPreId(first.id)) : nullptr;
    return last ? last : &first;
}

// --- where to -------------------------------------------------------------------------------------------------------

void AICarController::ChooseRoute(Step& step) {
    step.routeNext = SelectAIRouteNextWaypoint(step.cur, carScript->GetCarNextWayPoint());
    step.targetNext = SelectNextTargetWaypoint(step.routeNext);
    step.targetList = PointsOnward(step.targetNext);
    mNextWaypoint = step.routeNext;
    mTargetIdx = step.routeNext->id;
}

void AICarController::ChooseAim(Step& step) {
    CarRunningState running = step.state.carRunningState;
    step.onBoard = running == CarRunningState::eFullOnJumpBoard || running == CarRunningState::eHalfOnJumpBoard ||
                   step.state.isInJumpingBoardRange;
    if (!step.onBoard && !step.IsInAir() && !step.state.isCarDrifting && !step.cur.runtimeJumpboardLst.empty()) {
        auto chosen = waypointSelectJumpboard.find(step.cur.id);
        SceneObject* board =
            chosen != waypointSelectJumpboard.end() ? chosen->second.roadJumpBoard.jumbObj.Get() : nullptr;
        if (board && board->Place().PointToLocal(step.position).z < 0) {  // else it was missed
            step.aim = &board->Place();
            step.atBoard = true;
            return;
        }
    }
    step.aim = &step.routeNext->Place();
    step.aimWaypoint = step.routeNext;
    step.aimList = PointsOnward(step.aimWaypoint);
}

void AICarController::MeasureRoom(Step& step) const {
    const WaypointGizmos* aim = step.aimWaypoint;
    if (!aim || aim->roadAssetPointsSet.empty() || aim->roadAssetPointsSet[0].assetPointLst.empty()) return;
    const RoadAssetPoint& section = aim->roadAssetPointsSet[0].assetPointLst[0];
    Vector3 offset = step.position - aim->Place().Position();
    float near = section.roadWidth / 2 - Project(offset, section.right).Length(), far = section.roadWidth - near;
    bool isRight = Dot(offset, section.right) >= 0;
    step.rightRoom = isRight ? near : far;
    step.leftRoom = isRight ? far : near;
}

void AICarController::FollowCurveStage(Step& step) {
    step.road = CalculateCar2WallDist(step.position, step.cur, *step.routeNext, &lerpAssetPoint);
    Vector3 soon = step.position + step.velocity * (TimeInterval() * 3);
    step.lookDist = CalculateCar2WallDist(soon, step.cur, *step.routeNext).wallDist;

    const RoadAssetPoint* here = step.road.curAssetPoint;
    if (!here) return;
    if (here->roadType != preRoadType) {
        driftStage = here->roadType == RoadType::Straight ? DriftStage::None : DriftStage::Enter;
        preRoadType = here->roadType;
    }
    step.curveMode = here->roadType != RoadType::Straight && driftStage != DriftStage::Leave && !step.IsInAir();
}

void AICarController::ChooseDirection(Step& step) const {
    const Vector3 toAim = step.aim->Position() - step.position;
    const bool isBesideRoad = step.IsInAir() && (step.leftRoom < 0 || step.rightRoom < 0);
    const WaypointGizmos* after = step.targetNext;
    Vector3 direction;
    if ((step.atBoard && toAim.Length() > 10) || step.onBoard || isBesideRoad) {
        direction = toAim;
        if (step.aimWaypoint && step.aimWaypoint->hasBranch() && after)
            direction = after->Place().Position() - step.position;
    } else if (step.atBoard || step.IsInAir()) {
        direction = step.aim->Forward();
    } else if (step.curveMode || step.state.isCarDrifting) {
        direction = step.aim->Forward();
        const RoadAssetPoint* here = step.road.curAssetPoint;
        const RoadAssetPoint* there = step.targetList ? &step.targetList->front() : nullptr;
        if (here && there && (here->roadType == there->roadType || there->roadType == RoadType::Straight)) {
            step.aimWaypoint = after;
            direction = after->Place().Forward();
            const WaypointGizmos* onward =
                after->nextId != 0 ? carScript->GetLapCollector()->GetWaypointGizmos(after->nextId) : nullptr;
            if (onward) direction = onward->Place().Position() - after->Place().Position();
        }
    } else {
        direction = (after ? after->Place().Position() : step.aim->Position()) - step.cur.Place().Position();
    }
    step.direction = direction.Normalized();
    step.velAngle = Angle(step.velocity, step.direction);
    step.fwdAngle = Angle(step.forward, step.direction);
}

// --- steering -------------------------------------------------------------------------------------------------------

void AICarController::SteerAlongRoad(const Step& step) {
    bool isMoving = step.oldBrake > 0 || step.velocity.Length() >= 0.001f;
    if (isMoving && step.road.curAssetPoint && (step.curveMode ? step.fwdAngle : step.velAngle) > 5)
        TurnWheelByVector(step.state.isCarDrifting, step.velocity, step.forward, step.direction);
}

void AICarController::FollowDesignedLine(const Step& step) {
    const RoadAssetPoint* ahead = step.road.nextAssetPoint;
    if (hasLeft || hasRight || !ahead || ahead->designePos == Vector3::Zero()) return;
    if (step.curveMode || step.state.isCarDrifting) return;
    Vector3 toLine = ahead->designePos - step.position;
    if (Project(toLine, ahead->right).Length() <= 0.5f) return;
    const bool isLineLeft = IsVectorRight(toLine, step.velocity);
    if (!step.cur.hasBranch()) {  // at a fork a wall stands ahead; else the line waits until nobody is in the way
        const Neighbours others = FindNeighbours();
        if ((isLineLeft ? others.left : others.right) < roomToMerge) return;
    }
    (isLineLeft ? hasLeft : hasRight) = true;
}

void AICarController::LockVelocityByRoadForward(Vector3 velocity, Vector3 carForward, const RoadPlace& place) {
    const RoadAssetPoint *here = place.curAssetPoint, *ahead = place.nextAssetPoint;
    if (!here || !ahead) return;
    const bool slidesRight = IsVectorRight(carForward, velocity), isLeaving = ahead->driftStage == DriftStage::Leave;
    const Vector3 edge = IsLeftCurve(here) ? lerpAssetPoint.leftForard : lerpAssetPoint.rightForward;
    const float side = velocity.x * edge.z - velocity.z * edge.x;  ///< below 0 the edge runs to the right of the travel

    // Both keys together keep the drift as it is.
    if (side < 0 && slidesRight && IsLeftCurve(here)) {
        bool holds = place.bLeft ? !(isLeaving && IsVectorRight(ahead->forward, velocity))
                                 : !isLeaving && Angle(edge, velocity) > 5;
        if (holds) hasLeft = hasRight = true;
    } else if (side > 0 && !slidesRight && !place.bLeft && IsRightCurve(here)) {
        if (!(isLeaving && !IsVectorRight(ahead->forward, velocity))) hasLeft = hasRight = true;
    } else if (place.wallDist < nearWall) {
        if (IsLeftCurve(here) && place.bLeft && hasLeft) hasRight = true;
        else if (IsRightCurve(here) && !place.bLeft && hasRight) hasLeft = true;
    }
}

void AICarController::CheckCurveExit(const Step& step) {
    const RoadAssetPoint *here = step.road.curAssetPoint, *ahead = step.road.nextAssetPoint;
    if (!here || !ahead || here->driftStage != DriftStage::Leave || !step.state.isCarDrifting) return;
    if (driftStage != DriftStage::Enter || !step.aimWaypoint || !step.aimList) return;

    const Vector3 edge = step.road.roadWallForwad;
    if (Angle(edge, step.forward) > 5) {  // the nose still points off the road
        bool pointsRight = IsVectorRight(edge, step.forward);
        if (IsLeftCurve(here) && step.road.bLeft && !pointsRight) return;
        if (IsRightCurve(here) && !step.road.bLeft && pointsRight) return;
    }
    const Transform& aim = step.aimWaypoint->Place();
    float beside = Project(step.position - aim.Position(), aim.Right()).Length();
    bool hasRoom = !hasLeft && !hasRight && step.aimList->front().roadWidth - beside > 2;
    if (hasRoom || ahead->roadType != here->roadType) driftStage = DriftStage::Leave;
}

// --- walls and other cars -------------------------------------------------------------------------------------------

void AICarController::BackOffWhenStuck(const Step& step) {
    if (step.state.speed > freeSpeed) backOffs = 0;
    // High walls touch the car's top alone: only a contact at a side or the back tells that the nose is free.
    bool isNoseOn = step.Touches(eHitFront) || !step.Touches(eHitLeft | eHitRight | eHitBack);
    if (!isNoseOn || !step.state.isCarOnCollision) {
        hitNoneCount = 0;
        return;
    }
    if (++hitNoneCount < framesUntilStuck) return;
    hasThrottle = hasNitro = false;
    hasBrake = true;
    KeepAwayFromWall(step.velocity, step.direction, step.road.bLeft);
    if (brakeTime <= 0) brakeTime = backOffTime * float(std::min(++backOffs, longestBackOff));
}

void AICarController::ContinueBackOff(const Step& step) {
    if (step.oldBrake <= 0) return;
    brakeTime = std::max(brakeTime - TimeInterval(), 0.0f);
    if (!hasBrake) {
        hasThrottle = false;
        hasBrake = true;
        KeepAwayFromWall(step.velocity, step.road.roadWallForwad, step.road.bLeft);
    }
    if (Dot(step.velocity, step.forward) < 0) {  // backwards the nose turns to the other side
        if (IsVectorRight(step.forward, step.aim->Position() - step.position)) SteerLeft();
        else SteerRight();
    }
    hasHandBrake = false;
}

bool AICarController::SwingOutBeforeCurve(const Step& step) {
    const RoadAssetPoint *here = step.road.curAssetPoint, *ahead = step.road.nextAssetPoint;
    if (step.oldBrake > 0 || step.state.isCarDrifting || driftStage == DriftStage::Leave || !here) return false;
    if (hasLeft || hasRight) return false;

    auto comes = [&](RoadType curve) {
        return ahead->roadType == curve || (here->roadType == RoadType::Straight && here->nextRoadType == curve &&
                                            here->curveDist > 0 && here->curveDist < swingOutDistance);
    };
    bool edgeRunsRight = IsVectorRight(step.velocity, step.road.roadWallForwad);
    if (step.road.bLeft && edgeRunsRight && comes(RoadType::LeftCurved)) {
        hasRight = true;
    } else if (!step.road.bLeft && !edgeRunsRight && comes(RoadType::RightCurved)) {
        hasLeft = true;
    } else {
        if (here->roadType == RoadType::Straight && Distance(here->centerPos, step.position) < here->roadWidth / 4) {
            hasLeft = here->orgRoadType == RoadType::LeftCurved;
            hasRight = here->orgRoadType == RoadType::RightCurved;
        }
        return false;
    }
    if (carScript->IsNitroing()) carScript->StopDriftingAndNitro();
    hasTurbo = false;
    return true;
}

void AICarController::KeepOffWalls(const Step& step) {
    const RoadPlace& road = step.road;
    if (step.IsFarFromWalls()) {
        if (step.Touches(eHitLeft | eHitRight))
            KeepAwayFromWall(step.velocity, road.roadWallForwad, step.Touches(eHitLeft));
    } else if (!step.state.isCarDrifting && !step.IsInAir()) {
        KeepAwayFromWall(step.velocity, road.roadWallForwad, road.bLeft);
    }
}

/// Jump boards are taken in their middle or passed beside them. Who can't get any more to where he wants does the other.
void AICarController::KeepOffFlanks(const Step& step) {
    if (step.cur.runtimeJumpboardLst.empty() || step.onBoard || step.state.isCarDrifting || step.IsInAir()) return;
    auto chosen = waypointSelectJumpboard.find(step.cur.id);
    for (const WaypointJumpboard& board : step.cur.runtimeJumpboardLst) {
        const SceneObject* object = board.roadJumpBoard.jumbObj.Get();
        Ref<BoxCollider> range = object ? object->GetComponentInTree<BoxCollider>() : nullptr;
        if (!range) continue;
        const Transform& place = object->Place();
        const Vector3 car = place.PointToLocal(step.position), way = place.DirectionToLocal(step.velocity);
        if (way.z < 1 || car.z > range->size.z) continue;
        const float ahead = std::max(-car.z, 0.0f), side = std::fabs(car.x), half = range->size.x / 2;
        const float toMiddle = side - (half - insideBoard), toBeside = half + besideBoard - side;
        bool jumps =
            chosen != waypointSelectJumpboard.end() && chosen->second.roadJumpBoard.id == board.roadJumpBoard.id;
        if ((jumps ? toMiddle : toBeside) > ahead * steepestWay) jumps = toMiddle < toBeside;

        const float there = car.x + way.x / way.z * ahead;  // where he gets to it as he drives now
        if (jumps) {
            if (std::fabs(there) > half - insideBoard) there > 0 ? SteerLeft() : SteerRight();
        } else if ((car.x < 0 ? -there : there) < half + besideBoard) {
            car.x < 0 ? SteerLeft() : SteerRight();
        }
    }
}

/// Traffic and cars in trouble are passed on the side on which they leave more room.
void AICarController::PassSlowerCar(const Step& step) {
    if (step.state.isCarDrifting || step.IsInAir() || step.oldBrake > 0 || step.state.speed < 5 ||
        !step.road.curAssetPoint)
        return;
    const Transform& car = carScript->Place();
    const Vector3 way = step.velocity.Normalized(), halfSize{1.2f, 0.3f, 0.5f};
    const uint32_t cars = LayerBit(GameConfig::LayerCar) | LayerBit(GameConfig::LayerCarLocal);
    RayHit hit;
    if (!Physics::BoxCast(step.position + car.Up() * 0.8f, halfSize, car.Rotation(), way, step.state.speed * sightTime,
                          cars, hit, carScript->GetCarRigidbody()))
        return;
    const BaseCar* other = CarCollisionProcessor::GetCarScriptByCollider(hit.collider);
    if (!other || Dot(other->GetCarVelocity(), way) > step.state.speed - 3) return;

    const float width = step.road.curAssetPoint->roadWidth,
                toLeftEdge = step.road.bLeft ? step.road.wallDist : width - step.road.wallDist;
    const float side = Dot(other->Place().Position() - step.position, car.Right());
    if (toLeftEdge + side > width / 2) SteerLeft();
    else SteerRight();
}

void AICarController::CorrectTurnIn(const Step& step) {
    const RoadAssetPoint* here = step.road.curAssetPoint;
    if (!here || !step.state.isCarDrifting || !step.aimWaypoint || driftStage != DriftStage::Enter) return;
    if (Angle(step.forward, step.velocity) <= 5) return;
    bool noseIsRight = IsVectorRight(step.velocity, step.forward);
    bool pointsRight = IsVectorRight(step.road.roadWallForwad, step.forward);
    if (IsLeftCurve(here) && hasRight && !hasLeft && noseIsRight && pointsRight)
        Log::Warning("进入左弯道，车头与速度夹角太大，修正方向");
    else if (IsRightCurve(here) && hasLeft && !hasRight && !noseIsRight && !pointsRight)
        Log::Warning("进入右弯道，车头与速度夹角太大，修正方向");
    else return;
    AITriggerNitroNoRand(step.state);
    hasTurbo = true;
}

// --- nitro and turbo ------------------------------------------------------------------------------------------------

void AICarController::UseNitroAndTurbo(const Step& step, bool isSwingingOut) {
    const RoadAssetPoint* here = step.road.curAssetPoint;
    const bool isDrifting = step.state.isCarDrifting, isLeft = step.road.bLeft,
               isClose = step.road.wallDist <= nearWall;
    const bool isOnStraight = !here || (step.fwdAngle <= 5 && here->roadType == RoadType::Straight);
    if (step.oldBrake <= 0 && !isSwingingOut && isOnStraight && !hasBrake && !hasHandBrake) {
        AITriggerNitro(step.state);
    } else if (step.oldBrake <= 0 && isDrifting) {
        bool noseIsRight = IsVectorRight(step.road.roadWallForwad, step.forward);
        bool goesRight = IsVectorRight(step.road.roadWallForwad, step.velocity);
        bool isAligned = step.fwdAngle <= 5 && !step.IsFarFromWalls() && isLeft == noseIsRight;
        bool slidesIntoEdge = isClose && !hasNitro && here &&
                              ((!isLeft && !noseIsRight && IsLeftCurve(here) && goesRight) ||
                               (isLeft && noseIsRight && IsRightCurve(here) && !goesRight));
        if (isAligned || driftStage == DriftStage::Leave || slidesIntoEdge) {
            AITriggerNitroNoRand(step.state);
            hasTurbo = true;
        }
    }
    if (isDrifting) {
        hasBrake = false;
        hasHandBrake = hasLeft || hasRight;
    }
}

// --- the road around a place ----------------------------------------------------------------------------------------

AICarController::RoadPlace AICarController::CalculateCar2WallDist(Vector3 carPosition, const WaypointGizmos& cur,
                                                                  const WaypointGizmos& next, RoadAssetPoint* lerp) {
    RoadPlace place;
    const RoadAssetList* list = next.roadAssetPointsSet.empty() ? nullptr : cur.GetRoadAssetList(next.id);
    if (!list || list->assetPointLst.empty()) {  // between the two waypoints alone
        const Transform &from = cur.Place(), &to = next.Place();
        Vector3 segment = to.Position() - from.Position(), along = segment.Normalized();
        Vector3 right = Cross(to.Up(), along), beside = Project(carPosition - to.Position(), right);
        float ahead = Project(to.Position() - carPosition, along).Length() / std::max(segment.Length(), nearZeroLength);
        place.bLeft = Dot(beside, right) <= 0;
        place.roadWallForwad = Lerp(from.Forward(), to.Forward(), 1 - Clamp01(ahead));
        place.wallDist = Lerp(cur.roadWidth, next.roadWidth, 1 - Clamp01(ahead)) / 2 - beside.Length();
        return place;
    }

    const Points& points = list->assetPointLst;
    auto isBefore = [&](const RoadAssetPoint& point) {
        return IsVectorRight(point.right, carPosition - point.centerPos);
    };
    size_t ahead = 1;
    while (ahead < points.size() && !isBefore(points[ahead])) ++ahead;
    const Points* onward = ahead < points.size() ? &points : PointsOnward(&next);
    if (!onward) return place;
    const RoadAssetPoint& from = points[ahead - 1];
    const RoadAssetPoint& to = ahead < points.size() ? points[ahead] : onward->front();

    // A plane along the road through the place cuts both cross-sections; the place lies between the cuts.
    Vector3 planeNormal = Cross(to.up, to.centerPos - from.centerPos).Normalized();
    Vector3 cutFrom = MeetCrossSection(from, planeNormal, carPosition),
            cutTo = MeetCrossSection(to, planeNormal, carPosition);
    float span = Distance(cutFrom, cutTo);
    float t = isBefore(from) || span < nearZeroLength ? 0 : Clamp01(Distance(cutFrom, carPosition) / span);

    Vector3 center = Lerp(from.centerPos, to.centerPos, t);
    Vector3 leftEdge = Lerp(from.leftForard, to.leftForard, t), rightEdge = Lerp(from.rightForward, to.rightForward, t);
    place.curAssetPoint = &from;
    place.nextAssetPoint = &to;
    place.bLeft = Dot(carPosition - center, from.right) < 0;
    place.roadWallForwad = place.bLeft ? leftEdge : rightEdge;
    place.wallDist = Lerp(from.roadWidth, to.roadWidth, t) / 2 - Distance(center, Lerp(cutFrom, cutTo, t));
    if (lerp) lerp->leftForard = leftEdge, lerp->rightForward = rightEdge;
    return place;
}
