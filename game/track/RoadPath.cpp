#include "game/track/RoadPath.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/track/LevelManager.h"

void PathPoint::Describe(ClassDescription<PathPoint>& about) {
    about.Field("inHandleRatio", &PathPoint::inHandleRatio);
    about.Field("outHandleRatio", &PathPoint::outHandleRatio);
}

void RoadPath::Describe(ClassDescription<RoadPath>& about) {
    about.Field("levelMgr", &RoadPath::levelMgr);
    about.Field("pathPoints", &RoadPath::pathPoints);
    about.Field("loop", &RoadPath::loop);
}

PathPoint* RoadPath::GetWayPoint(int index) const {
    return index >= 0 && index < int(pathPoints.size()) ? pathPoints[index].Get() : nullptr;
}

PathPoint* RoadPath::GetNextWayPoint(int index) const {
    if (index < 0 || pathPoints.empty()) return nullptr;
    return index == int(pathPoints.size()) - 1 && loop ? GetWayPoint(0) : GetWayPoint(index + 1);
}

PathPoint* RoadPath::GetPrevWayPoint(int index) const {
    if (index < 0 || pathPoints.empty()) return nullptr;
    return index == 0 && loop ? GetWayPoint(int(pathPoints.size()) - 1) : GetWayPoint(index - 1);
}

Vector3 RoadPath::InterpCurve(Vector3 startPos, Vector3 ctrl1Pos, Vector3 ctrl2Pos, Vector3 endPos, float t) {
    if (t == 0) return startPos;
    if (t == 1) return endPos;
    float u = 1 - t;
    return startPos * (u * u * u) + ctrl1Pos * (3 * u * u * t) + ctrl2Pos * (3 * u * t * t) + endPos * (t * t * t);
}

bool RoadPath::GetCurvePoint(const PathPoint* startWp, const PathPoint* nextWp, float curInterpRatio,
                             Vector3& curvePt) {
    curvePt = {};
    if (!startWp || !nextWp) return false;
    Vector3 start = startWp->Place().Position(), end = nextWp->Place().Position();
    float length = Distance(start, end);
    curvePt = InterpCurve(start, start + startWp->Place().Forward() * (startWp->outHandleRatio * length),
                          end - nextWp->Place().Forward() * (nextWp->inHandleRatio * length), end, curInterpRatio);
    return true;
}

/// The curve of the forward stretch, run from its end to its start.
bool RoadPath::GetCurvePointReverse(const PathPoint* startWp, const PathPoint* prevWp, float curInterpRatio,
                                    Vector3& curvePt) {
    return GetCurvePoint(prevWp, startWp, 1 - curInterpRatio, curvePt);
}

bool RoadPath::GetCurvePoint(int startWpIndex, float curInterpRatio, Vector3& curvePt) const {
    return GetCurvePoint(GetWayPoint(startWpIndex), GetNextWayPoint(startWpIndex), curInterpRatio, curvePt);
}

void RoadPath::ReGenerateCurvePoints() {
    curvePoints.clear();
    float segment = levelMgr ? levelMgr->RoadPathSegLength : 1;
    int most = levelMgr ? std::max(levelMgr->MaxSubCurvePoints, 1) : 50;
    for (int i = 0; i < int(pathPoints.size()); ++i) {
        PathPoint *from = GetWayPoint(i), *to = GetNextWayPoint(i);
        if (!from || !to) continue;
        Vector3 start = from->Place().Position(), end = to->Place().Position();
        float length = Distance(start, end);
        from->outHandlePos = start + from->Place().Forward() * (length * from->outHandleRatio);
        to->inHandlePos = end - to->Place().Forward() * (length * to->inHandleRatio);
        int pieces = segment > 0 ? int(std::min(length / segment + 1, float(most))) : most;
        for (int j = 0; j <= pieces; ++j)
            curvePoints.push_back(
                InterpCurve(start, from->outHandlePos, to->inHandlePos, end, float(j) / float(pieces)));
    }
}
