#include "game/track/WayPointManager.h"

#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/core/SceneHost.h"
#include "game/track/LapCollector.h"
#include "game/track/LevelManager.h"

namespace {
/// No way along the track is longer; whoever walks on is caught in a circle.
constexpr int mostSteps = 500;
}  // namespace

void WayPointManager::Describe(ClassDescription<WayPointManager>& about) {
    about.Field("wayPoints", &WayPointManager::wayPoints);
    about.Field("roadSectionInfos", &WayPointManager::roadSectionInfos);
    about.Field("roadSectionPerformInfos", &WayPointManager::roadSectionPerformInfos);
    about.Field("cubeMapNames", &WayPointManager::cubeMapNames);
    about.Field("roadCurveSet", &WayPointManager::roadCurveSet);
    about.Field("trackLength", &WayPointManager::trackLength);
    about.Field("loop", &WayPointManager::loop);
    about.Field("skyCubeId", &WayPointManager::skyCubeId);
    about.Field("endLine", &WayPointManager::endLine);
    about.Field("finishPrefab", &WayPointManager::finishPrefab);
    about.Field("startPointIndex", &WayPointManager::startPointIndex);
    about.Field("endPointIndex", &WayPointManager::endPointIndex);
    about.Field("raceLaps", &WayPointManager::raceLaps);
}

void WayPointManager::SetLevelInfo(LevelManager* levelMgr) {
    if (levelMgr) {
        raceLaps = levelMgr->raceLaps;
        startPointIndex = levelMgr->startPointIndex, endPointIndex = levelMgr->endPointIndex;
        endLine = levelMgr->endLine;
        finishPrefab = levelMgr->finishPrefab;
        if (endPointIndex > int(wayPoints.size()) - 1) Log::Error("endPointIndex指向的路点不存在");
    } else {
        Log::Error("wayPointManager start -- no levelMgr");
    }
    if (!roadSectionInfos.empty())
        if (WaypointGizmos* last = GetWayPoint(roadSectionInfos[0].endIndex)) last->nextId = 0;
    InitWayTotalPoint();
    CombineAILevelMgrJumpboard(levelMgr);
}

void WayPointManager::InitWayTotalPoint() {
    int road = GetPointRoadId(startPointIndex), endRoad = GetPointRoadId(endPointIndex);
    if (road == -1 || endRoad == -1) {
        Log::Error("起点或终点信息有误，自动修改为主路径起点和终点，请重新配置");
        startPointIndex = 0;
        endPointIndex = roadSectionInfos.empty() ? 0 : roadSectionInfos[0].endIndex;
        return;
    }
    wayRealTotalPoint = 0;
    int steps = 0;
    for (int at = startPointIndex; at != endPointIndex;) {
        ++wayRealTotalPoint;
        const WaypointGizmos& point = *wayPoints[at];
        if (point.hasBranch() && road != endRoad) {
            for (int first : point.nextBranchIds)
                if (GetPointRoadId(first) == endRoad) {
                    at = first, road = endRoad;
                    break;
                }
        } else {
            at = point.nextId;
        }
        if (++steps > mostSteps || !IsWayPoint(at)) {
            Log::Error("计算路点总数量：循环次数大于500，强制终止循环");
            wayRealTotalPoint = int(wayPoints.size()) / 3;
            return;
        }
    }
}

void WayPointManager::CombineAILevelMgrJumpboard(LevelManager* levelMgr) {
    for (auto& point : wayPoints) {
        if (!point) continue;
        point->runtimeJumpboardLst.clear();
        for (WaypointJumpboard& board : point->jumpboardLst) {
            board.roadJumpBoard.bUsable = bool(board.roadJumpBoard.jumbObj);
            if (board.roadJumpBoard.bUsable) point->runtimeJumpboardLst.push_back(board);
        }
    }
    if (!levelMgr) return;
    for (const WaypointJumpboard& board : levelMgr->jumpboardLst)
        if (WaypointGizmos* point = GetWayPoint(board.waypointId); point && board.roadJumpBoard.jumbObj)
            point->runtimeJumpboardLst.push_back(board);
}

void WayPointManager::InitRoadSectionPerformInfos() {
    if (cubeMapNames.empty()) return;
    std::string bundle = SceneHost::Bundle();
    cubeMaps.clear();
    for (const std::string& name : cubeMapNames) cubeMaps.push_back(Assets::Load<Texture>(bundle, name));
    if (!CheckPerformInfoCorrect()) return;
    for (const RoadSectionPerformInfo& stretch : roadSectionPerformInfos)
        for (int at = stretch.startIndex; at != stretch.endIndex; at = wayPoints[at]->nextId) {
            wayPoints[at]->matId = stretch.matId;
            wayPoints[at]->useWeather = stretch.useWeather;
        }
    Assets::Unload(bundle);
}

bool WayPointManager::CheckPerformInfoCorrect() const {
    bool isCorrect = true;
    auto report = [&](size_t number, const char* fault) {
        Log::Error("roadSectionPerformInfos中第" + ToText(uint64_t(number)) + fault);
        isCorrect = false;
    };
    for (size_t i = 0; i < roadSectionPerformInfos.size(); ++i) {
        auto [start, end, matId, useWeather] = roadSectionPerformInfos[i];
        if (!IsWayPoint(start)) report(i, "条信息的起始点数据有误");
        if (!IsWayPoint(end)) report(i, "条信息的终止点数据有误");
        if (!IsWayPoint(start) || !IsWayPoint(end)) continue;
        int steps = 0;
        while (start != end && steps < mostSteps && IsWayPoint(start)) start = wayPoints[start]->nextId, ++steps;
        if (start != end) report(i, "条信息无法从起始点向后找到终止点");
    }
    return isCorrect;
}

bool WayPointManager::CheckRoadSectionInfoCorrect(bool needRest) {
    if (needRest) wayPoints = Owner().GetComponentsInWholeTree<WaypointGizmos>();
    bool isCorrect = true;
    auto report = [&](std::string text) {
        Log::Error(text);
        isCorrect = false;
    };
    if (wayPoints.empty()) report("路点不存在，请添加路点");
    if (roadSectionInfos.empty()) report("主路路段的路段信息不存在，请重新编辑路段信息");
    for (size_t k = 1; k < roadSectionInfos.size(); ++k) {
        std::string place = "路段信息中第" + ToText(uint64_t(k));
        if (!IsWayPoint(roadSectionInfos[k].startIndex)) report(place + "条的 起始点 数据有误");
        if (!IsWayPoint(roadSectionInfos[k].endIndex)) report(place + "条的 终点 数据有误");
        if (!IsWayPoint(roadSectionInfos[k].branchStartIndex)) report(place + "条的 分岔路起始点 数据有误");
    }
    return isCorrect;
}

void WayPointManager::InitFinishPerform() {
    Ref<BoxCollider> line = endLine ? endLine->Owner().GetComponent<BoxCollider>() : nullptr;
    if (!line || !finishPrefab) return;
    float side = line->size.x * 0.5f - 4;  // 4 m in from either end of the line
    for (Ref<SceneObject>& object : finishiObj) {
        if (object) object->Destroy();  // every car's lap record asks for the pair; one is enough
        object = finishPrefab->Instantiate(endLine.Get());
        object->Place().SetLocalPosition({side, 0, 0});
        side = -side;
        object->SetActive(false);
        RayHit hit;
        Vector3 above = object->Place().Position() + Vector3::Up() * 10;
        if (Physics::RayCast(above, -Vector3::Up(), 1000, LayerBit(GameConfig::LayerTrack), hit))
            object->Place().SetPosition(hit.point);
    }
}

void WayPointManager::ShowFinishPerform(bool shown) {
    if (!finishiObj[0] || !finishiObj[1]) return;
    for (auto& object : finishiObj) object->SetActive(shown);
}

int WayPointManager::GetPointRoadId(int pointId) const {
    const WaypointGizmos* point = GetWayPoint(pointId);
    return point ? point->roadId : -1;
}

bool WayPointManager::IsBranchFirstPoint(int id, int& roadId) const {
    for (size_t k = 1; k < roadSectionInfos.size(); ++k)
        if (roadSectionInfos[k].branchStartIndex == id) {
            roadId = int(k);
            return true;
        }
    return false;
}

bool WayPointManager::FindRoads(int id, int RoadSectionInfo::*end, std::vector<int>& roadIds) const {
    roadIds.clear();
    for (size_t k = 1; k < roadSectionInfos.size(); ++k)
        if (roadSectionInfos[k].*end == id) roadIds.push_back(int(k));
    if (roadIds.empty()) return false;
    roadIds.push_back(0);
    return true;
}

bool WayPointManager::IsBranchStartPoint(int id, std::vector<int>& roadIds) const {
    return FindRoads(id, &RoadSectionInfo::startIndex, roadIds);
}
bool WayPointManager::IsCombinePoint(int id, std::vector<int>& roadIds) const {
    return FindRoads(id, &RoadSectionInfo::endIndex, roadIds);
}
bool WayPointManager::IsBranchStartPoint(int id) const {
    return std::any_of(roadSectionInfos.begin() + !roadSectionInfos.empty(), roadSectionInfos.end(),
                       [id](const RoadSectionInfo& road) { return road.startIndex == id; });
}
bool WayPointManager::IsCombinePoint(int id) const {
    return std::any_of(roadSectionInfos.begin() + !roadSectionInfos.empty(), roadSectionInfos.end(),
                       [id](const RoadSectionInfo& road) { return road.endIndex == id; });
}

void WayPointManager::GetPathByIds(const std::vector<int>& pickWayPointIDs,
                                   std::vector<Ref<WaypointGizmos>>& wps) const {
    wps.clear();
    std::vector<int> picked;
    for (int id : pickWayPointIDs) {
        if (IsWayPoint(id)) picked.push_back(id);
        else Log::Error(Format("用于生成路径的路点id有误，id为：{0},路点最大id为：{1}", id, int(wayPoints.size()) - 1));
    }
    if (picked.empty()) return;
    int last = picked.back();
    auto isOnPath = [&](int id) { return std::find(wps.begin(), wps.end(), wayPoints[id]) != wps.end(); };
    for (int id : picked) {
        if (isOnPath(id)) continue;
        int at = id;
        if (!wps.empty()) {
            const WaypointGizmos& end = *wps.back();
            at = end.roadId == wayPoints[id]->roadId ? end.nextId
                                                     : roadSectionInfos[wayPoints[id]->roadId].branchStartIndex;
        }
        // At most once round the track: picked points need not lie along the way.
        for (size_t steps = 0; steps < wayPoints.size() && IsWayPoint(at) && at != last;
             ++steps, at = wayPoints[at]->nextId) {
            wps.push_back(wayPoints[at]);
            if (wayPoints[at]->hasBranch()) break;
        }
    }
    wps.push_back(wayPoints[last]);
}

void WayPointManager::OnDestroyed() {
    cubeMaps.clear();
    LapCollector::ForgetTrack(*this);
}
