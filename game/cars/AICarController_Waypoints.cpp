// Driving where the track has no designed points: the road's direction and shape at the waypoints have to do.
#include "engine/scene/Transform.h"
#include "game/cars/AICarController.h"
#include "game/cars/BaseCar.h"
#include "game/physics/CarDataDefine.h"
#include "game/track/WaypointGizmos.h"

namespace {
float Sign(float v) { return v >= 0 ? 1.0f : -1.0f; }
}  // namespace

AICarController::CarInRoad AICarController::GetCarInRoadType(const WaypointGizmos& cur, Vector3 carToCurPointVec,
                                                             Vector3 carWorldPos) {
    Vector3 right = cur.Place().Right();
    float half = cur.roadWidth / 2, fromMiddle;
    bool onLeft;
    if (cur.pointRoadType == RoadType::Straight) {
        fromMiddle = Project(carToCurPointVec, right).Length();
        onLeft = Dot(carToCurPointVec, right) < 0;
    } else {
        bool turnsLeft = cur.pointRoadType == RoadType::LeftCurved;
        Vector3 center = cur.Place().Position() + (turnsLeft ? -right : right) * cur.curveRadius;
        float outwards = Distance(carWorldPos, center) - cur.curveRadius;
        fromMiddle = std::fabs(outwards);
        onLeft = turnsLeft ? outwards < 0 : outwards > 0;
    }
    if (fromMiddle < half / 5) return CarInRoad::RoadMiddle;
    if (fromMiddle < half / 1.5f) return onLeft ? CarInRoad::RoadLeft : CarInRoad::RoadRight;
    return onLeft ? CarInRoad::RoadLeftEdge : CarInRoad::RoadRightEdge;
}

void AICarController::SteerInto(const WaypointGizmos& curve) {
    hasLeft = curve.pointRoadType == RoadType::LeftCurved;
    hasRight = !hasLeft;
}

void AICarController::UpdateAIRunNormal() {
    hasThrottle = true;
    const CarStateData& state = carScript->GetCarStageData();
    const WaypointGizmos *cur = carScript->GetCarCurWayPoint(), *next = carScript->GetCarNextWayPoint();
    if (!cur) AITriggerNitro(state);
    if (!cur || !next) return;

    const Transform& car = carScript->Place();
    const Vector3 forward = car.Forward(), right = car.Right();
    const Vector3 roadForward = cur->Place().Forward(), nextForward = next->Place().Forward();
    const Vector3 segment = next->Place().Position() - cur->Place().Position();
    const Vector3 fromCur = car.Position() - cur->Place().Position();
    const float speed = carScript->GetCarSpeed();
    const float toNext = Distance(next->Place().Position(), car.Position());
    const bool isStraight = cur->pointRoadType == RoadType::Straight;
    const bool leadsToStraight = next->pointRoadType == RoadType::Straight;
    const CarInRoad zone = GetCarInRoadType(*cur, fromCur, car.Position());

    // Degrees; positive: the next waypoint faces to the car's right, the car points to the right of the road.
    const float headingToNext = Sign(Dot(nextForward - forward, right)) * Angle(forward, nextForward);
    const float roadOffset = Sign(Dot(forward - segment.Normalized(), right)) * Angle(forward, roadForward);

    auto alignWithRoad = [&] {
        if (roadOffset < -10) SteerRight();
        else if (roadOffset > 10) SteerLeft();
    };
    auto returnFromEdge = [&](float offset) {
        if (zone == CarInRoad::RoadLeftEdge && offset < 0) SteerRight();
        else if (zone == CarInRoad::RoadRightEdge && offset > 0) SteerLeft();
    };

    if (isStraight) {
        if (!state.isCarDrifting) alignWithRoad();
        bool isNear = toNext < speed || segment.Length() < 1.5f * speed;
        if (isNear && !leadsToStraight) {
            float widestDrift = 45;  ///< m of curve radius
            if (toNext < speed / 2.5f) {
                SteerInto(*next);
                widestDrift = 75;
            }
            if (next->curveRadius < widestDrift) AITriggerDrift();
            if (hasHandBrake) SteerInto(*next);
        } else {
            AITriggerNitro(state);
        }
    } else {
        SteerInto(*next);
        if (cur->curveRadius < 60) AITriggerDrift();
    }

    if (state.isCarDrifting) {
        float offset = roadOffset;
        if (leadsToStraight) {
            if (headingToNext > 10) SteerRight();
            else if (headingToNext < -10) SteerLeft();
        } else {
            Vector3 roadHere = Lerp(nextForward, roadForward, toNext / (toNext + fromCur.Length())).Normalized();
            offset = Sign(Dot(forward - roadHere, right)) * Angle(forward, roadHere);
            if (offset < -35) {
                hasLeft = false;
                if (offset < -45) hasRight = true;
            } else if (headingToNext < -35) {
                hasRight = false;
                if (offset > 45) hasLeft = true;
            }
        }
        returnFromEdge(offset);
        return;
    }
    if (toNext > fromCur.Length()) alignWithRoad();
    else if (headingToNext > 10 && zone <= CarInRoad::RoadMiddle) SteerRight();
    else if (headingToNext < -10 && zone >= CarInRoad::RoadMiddle) SteerLeft();
    returnFromEdge(roadOffset);
}
