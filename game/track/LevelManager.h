// The level of a race: start slots, opponents, traffic, scene items, doodads, trigger areas and guide marks. Built at
// race set-up, stepped once per frame for as long as its object lives.
#pragma once

#include <functional>
#include <memory>

#include "engine/assets/Assets.h"
#include "engine/base/Random.h"
#include "game/track/LevelTypes.h"
#include "game/track/OperateData.h"
#include "game/track/WayPointTypes.h"

class ItemManager;
class NpcLogic;
class OperateManager;
class RoadPath;
class WayPointManager;

class LevelManager final : public Component {
public:
    /// The mesh of a start or end line.
    struct MeshInfo {
        static void Describe(ClassDescription<MeshInfo>& about);
        std::vector<Vector3> verts;
        std::vector<Vector2> uvs;
        std::vector<int> triangles;
    };
    using LoadLevelObjDoneCallback = std::function<void(std::shared_ptr<Template>)>;

    LevelManager();
    ~LevelManager() override;
    static void Describe(ClassDescription<LevelManager>& about);

    // a race's way through the level, in this order
    void InitListAiCar(int stageId);  ///< the opponents of the stage
    void Init(OperateManager* op);    ///< places everything; the guidance may be missing
    void InitAfterCarCreated();
    void OnRaceStart();  ///< after a restart as well
    void TryAgain();
    void Clear();
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroyed() override;

    /// The road that an AI car takes at a fork: one of `branchIds`, the branches' first points, or `waypointId`, the
    /// next point of the road it is on.
    int RandBranch(int waypointId, const std::vector<int>& branchIds);
    BranchInfo* GetBrachByWaypointId(int wayPointId);

    // opponents; empty and 0 for a slot without one
    std::string GetCarName(int bornId) const;
    std::string GetCarHeadIcon(int bornId) const;
    int GetCarTeam(int bornId, bool isPlayer) const;  ///< the player's team is 1
    int GetAICarTeamId(int idx) const;                ///< by place in the line-up
    static void GetAIOutlook(LevelAICar& car, const std::string& strOutlook);

    // the race view's operation indicator
    bool ShowOperateIndicateBar() const;
    const std::vector<OperateData>* Operates() const;  ///< null without guidance

    // start and end lines
    void CreateLineMesh(int id);
    static void CreateLineMesh(Transform* parent, const std::string& childName, const MeshInfo& info);
    void CreateEndLineMesh();
    void DestroyLineMeshes();

    // templates of the bundle "levels"
    static Routine LoadLevelObj(std::string name,
                                LoadLevelObjDoneCallback callback);  ///< calls back only when there is one
    static Ref<SceneObject> CreateLevelObj(const Template& original, Transform& parent, const std::string& name,
                                           Vector3 scale);

    // paths of the traffic, numbered from 1
    void AddPath(const std::vector<int>& pickWayPointIDs, const WayPointManager& mgr);
    void DelPath(int pathIndex);  ///< counted from 0
    RoadPath* GetPath(int pathIndex);

    // made by the constructor or while the race is set up
    std::shared_ptr<ItemManager> itemMgr;
    Ref<OperateManager> opMgr;
    std::vector<LevelAICar> lstAICars;
    Random aiRandom;  ///< draws the AI cars' branches
    std::vector<Ref<NpcLogic>> npcCars;
    TeamMode teamMode = TeamMode::Null;
    bool createFromPrefab = false;  ///< made from the scene's bundle, and goes with the race

    // authored
    bool showCurveIndicator = true, showReverseImg = true;
    std::string minimapName;
    bool reversed = false;  ///< driven the other way round
    int raceLaps = 1;
    int startPointIndex = 0, endPointIndex = 0;  ///< waypoints
    Ref<Transform> endLine;
    std::shared_ptr<Template> finishPrefab;
    MeshInfo endLineMeshInfo;
    std::string endLineObjName = "EndLineObj";
    std::vector<std::shared_ptr<MeshInfo>> startLineMeshInfos;  ///< by start slot
    std::string startLineObjName = "StartLineObj";
    std::vector<Ref<Transform>> bornPoints;  ///< start slots; 0 is the player's when he has no other
    std::vector<Ref<Transform>> npcPoints, objPoints, doodadPoints, triggerAreas;
    std::vector<RoadPath> paths;
    std::vector<LevelNPCCar> lstNPCCars;
    std::vector<LevelObj> lstObjs, lstDoodads;
    std::vector<BranchInfo> lstBranches;
    std::vector<WaypointJumpboard> jumpboardLst;
    float RoadPathSegLength = 1;  ///< m between two samples of a path
    int MaxSubCurvePoints = 50;   ///< samples between two points of a path at most

private:
    static Routine PlaceDoodads(Ref<LevelManager> level);
};
