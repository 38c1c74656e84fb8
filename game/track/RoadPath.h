// A smooth curve through points of a level, along which traffic drives. The points' directions and two handle lengths
// each shape it.
#pragma once

#include <vector>

#include "game/core/Game.h"

class LevelManager;

/// One point of a path; its object's pose is the point's.
class PathPoint final : public Component {
public:
    static void Describe(ClassDescription<PathPoint>& about);

    float inHandleRatio = 0.1f, outHandleRatio = 0.1f;  ///< of the stretch's length; 0 on both ends is a straight line
    Vector3 inHandlePos, outHandlePos;                  ///< where the handles end, after ReGenerateCurvePoints
};

class RoadPath {
public:
    static void Describe(ClassDescription<RoadPath>& about);

    PathPoint* GetWayPoint(int index) const;  ///< null outside the path
    PathPoint* GetNextWayPoint(int index) const;
    PathPoint* GetPrevWayPoint(int index) const;

    // False, with the zero vector, when a point is missing. Equal steps of the ratio are not equal distances.
    static bool GetCurvePoint(const PathPoint* startWp, const PathPoint* nextWp, float curInterpRatio,
                              Vector3& curvePt);
    static bool GetCurvePointReverse(const PathPoint* startWp, const PathPoint* prevWp, float curInterpRatio,
                                     Vector3& curvePt);
    bool GetCurvePoint(int startWpIndex, float curInterpRatio, Vector3& curvePt) const;
    static Vector3 InterpCurve(Vector3 startPos, Vector3 ctrl1Pos, Vector3 ctrl2Pos, Vector3 endPos, float t);
    void ReGenerateCurvePoints();  ///< for level tools

    Ref<LevelManager> levelMgr;  ///< whose sampling values are used
    std::vector<Ref<PathPoint>> pathPoints;
    bool loop = false;
    std::vector<Vector3> curvePoints;
};
