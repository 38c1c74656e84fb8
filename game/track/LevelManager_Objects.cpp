// What a level places: doodads, the start and end lines, and the paths of the traffic.
#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "game/core/SceneHost.h"
#include "game/track/LevelManager.h"
#include "game/track/RoadPath.h"
#include "game/track/WayPointManager.h"

// --- templates ------------------------------------------------------------------------------------------------------

Routine LevelManager::LoadLevelObj(std::string name, LoadLevelObjDoneCallback callback) {
    auto load = Assets::LoadLater<Template>("levels", name);
    if (load) co_await load;
    auto loaded = load ? std::static_pointer_cast<Template>(load->Result()) : nullptr;
    if (loaded) callback(loaded);
    else Log::Error("load lvObj " + name + " error!");
}

Ref<SceneObject> LevelManager::CreateLevelObj(const Template& original, Transform& parent, const std::string& name,
                                              Vector3 scale) {
    Ref<SceneObject> made = original.Instantiate(&parent);  // the template's own pose becomes an offset from the point
    made->Place().SetLocalScale(scale);
    made->SetName(name);
    return made;
}

Routine LevelManager::PlaceDoodads(Ref<LevelManager> level) {
    auto templates = std::make_shared<OrderedMap<std::string, std::shared_ptr<Template>>>();
    std::vector<RoutineHandle> loads;
    for (const LevelObj& doodad : level->lstDoodads) {
        if (doodad.objName.empty() || !templates->Add(doodad.objName, nullptr)) continue;
        auto keep = [templates, name = doodad.objName](std::shared_ptr<Template> loaded) {
            (*templates)[name] = std::move(loaded);
        };
        loads.push_back(SceneHost::Instance()->StartRoutine(LoadLevelObj(doodad.objName, keep)));
    }
    for (RoutineHandle& load : loads)
        if (load.IsRunning()) co_await load;  // a failed one ends as well: the others are placed without it
    if (!level) co_return;                    // the race was left meanwhile
    for (const LevelObj& doodad : level->lstDoodads) {
        if (doodad.objId <= 0 || doodad.objId > int(level->doodadPoints.size()) || doodad.objName.empty()) continue;
        Ref<Transform> point = level->doodadPoints[doodad.objId - 1];
        const auto& original = (*templates)[doodad.objName];
        if (point && point->ChildCount() == 0 && original)
            CreateLevelObj(*original, *point, doodad.objName, original->Root().Place().LocalScale());
    }
}

// --- lines ----------------------------------------------------------------------------------------------------------

void LevelManager::CreateLineMesh(Transform* parent, const std::string& childName, const MeshInfo& info) {
    if (!parent || childName.empty()) return;
    Ref<SceneObject> line = parent->Find(childName);
    MeshHolder* holder = line ? &line->GetOrAddComponent<MeshHolder>() : nullptr;
    bool isMesh = !info.triangles.empty() && info.triangles.size() % 3 == 0 && info.uvs.size() == info.verts.size();
    for (int corner : info.triangles) isMesh &= corner >= 0 && corner < int(info.verts.size());
    if (!holder || !isMesh) {
        Log::Error("没有配置为" + parent->Owner().Name() + "配置数据");
        return;
    }
    const std::shared_ptr<Mesh>& mesh = holder->OwnMesh();
    mesh->Clear();
    mesh->name = childName;
    mesh->positions = info.verts;
    mesh->triangles = {std::vector<uint32_t>(info.triangles.begin(), info.triangles.end())};
    mesh->uvs = info.uvs;
    mesh->ComputeNormals();
    mesh->Changed();
}

void LevelManager::CreateLineMesh(int id) {
    if (id < 0 || id >= int(bornPoints.size()) || id >= int(startLineMeshInfos.size()) || !startLineMeshInfos[id])
        return;
    CreateLineMesh(bornPoints[id].Get(), startLineObjName, *startLineMeshInfos[id]);
}

void LevelManager::CreateEndLineMesh() { CreateLineMesh(endLine.Get(), endLineObjName, endLineMeshInfo); }

void LevelManager::DestroyLineMeshes() {
    auto destroy = [](const Ref<Transform>& parent, const std::string& childName) {
        Ref<SceneObject> line = parent ? parent->Find(childName) : nullptr;
        if (Ref<MeshHolder> holder = line ? line->GetComponent<MeshHolder>() : nullptr) holder->SetOwnMesh(nullptr);
    };
    destroy(endLine, endLineObjName);
    for (auto& point : bornPoints) destroy(point, startLineObjName);
}

// --- paths ----------------------------------------------------------------------------------------------------------

void LevelManager::AddPath(const std::vector<int>& pickWayPointIDs, const WayPointManager& mgr) {
    std::vector<Ref<WaypointGizmos>> wayPoints;
    mgr.GetPathByIds(pickWayPointIDs, wayPoints);
    Ref<SceneObject> object = SceneObject::Create("Path" + ToText(int(paths.size()) + 1), &Place());
    RoadPath& path = paths.emplace_back();
    path.levelMgr = this;
    for (size_t i = 0; i < wayPoints.size(); ++i) {
        Ref<SceneObject> point = SceneObject::Create("PathPoint_" + ToText(int(i)), &object->Place());
        point->Place().SetPose(wayPoints[i]->Place().Position(), wayPoints[i]->Place().Rotation());
        path.pathPoints.push_back(&point->AddComponent<PathPoint>());
    }
}

RoadPath* LevelManager::GetPath(int pathIndex) {
    return pathIndex >= 1 && pathIndex <= int(paths.size()) ? &paths[pathIndex - 1] : nullptr;
}

void LevelManager::DelPath(int pathIndex) {
    if (pathIndex < 0 || pathIndex >= int(paths.size())) return;
    for (auto& point : paths[pathIndex].pathPoints)
        if (point) point->Owner().DestroyAtOnce();
    paths.erase(paths.begin() + pathIndex);
}
