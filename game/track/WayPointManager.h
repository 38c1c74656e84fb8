// A track's waypoint graph: a main road, closed into a ring, and branches that leave and rejoin it. Set up once per
// race; after that everybody only reads it.
#pragma once

#include <array>

#include "game/track/WaypointGizmos.h"

namespace engine {
class Template;
class Texture;
class Transform;
}  // namespace engine
class LevelManager;

class WayPointManager final : public Component {
public:
    static void Describe(ClassDescription<WayPointManager>& about);
    static constexpr const char* wayPointManagerName = "WayPointManager";
    static constexpr const char* wayPointManagerNameReversed = "WayPointManager_Reversed";

    // set-up
    void SetLevelInfo(LevelManager* levelMgr);
    void InitWayTotalPoint();
    void CombineAILevelMgrJumpboard(LevelManager* levelMgr);
    void InitRoadSectionPerformInfos();
    void InitFinishPerform();
    bool CheckPerformInfoCorrect() const;
    bool CheckRoadSectionInfoCorrect(bool needRest);

    // finish-line objects
    void ActiveFinishPerform() { ShowFinishPerform(true); }
    void ResetFinishPerform() { ShowFinishPerform(false); }

    // queries
    bool IsWayPoint(int id) const { return id >= 0 && id < int(wayPoints.size()); }
    WaypointGizmos* GetWayPoint(int id) const { return IsWayPoint(id) ? wayPoints[id].Get() : nullptr; }
    int GetPointRoadId(int pointId) const;  ///< -1 for no waypoint
    bool IsBranchFirstPoint(int id, int& roadId) const;
    bool IsBranchStartPoint(int id) const;  ///< a fork
    bool IsBranchStartPoint(int id, std::vector<int>& roadIds) const;
    bool IsCombinePoint(int id) const;  ///< a branch joins the main road here
    bool IsCombinePoint(int id, std::vector<int>& roadIds) const;
    /// The whole way that a few picked waypoints describe: each picks the road at the fork before it.
    void GetPathByIds(const std::vector<int>& pickWayPointIDs, std::vector<Ref<WaypointGizmos>>& wps) const;

    void OnDestroyed() override;

    std::vector<Ref<WaypointGizmos>> wayPoints;  ///< index = id
    std::vector<RoadSectionInfo> roadSectionInfos;
    std::vector<RoadSectionPerformInfo> roadSectionPerformInfos;
    std::vector<std::string> cubeMapNames;
    std::vector<std::shared_ptr<Texture>> cubeMaps;
    std::vector<RoadCurve> roadCurveSet;
    float trackLength = 0;  ///< m of one lap
    bool loop = true;
    int skyCubeId = 0;
    std::shared_ptr<Template> finishPrefab;
    std::array<Ref<SceneObject>, 2> finishiObj;
    Ref<Transform> endLine;
    int startPointIndex = 0, endPointIndex = 0;
    int raceLaps = 1;
    int wayRealTotalPoint = 0;  ///< waypoints from the start point to the end point

private:
    void ShowFinishPerform(bool shown);
    bool FindRoads(int id, int RoadSectionInfo::*end, std::vector<int>& roadIds) const;
};
