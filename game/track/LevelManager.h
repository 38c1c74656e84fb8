#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/track/WayPointTypes.h"

class ItemManager;
class OperateManager;

struct AICarInfo {
    int carId = 0, bornId = -1;
    bool needRandomOutlook = false;
    std::array<int, 7> outlook{};
};
struct NPCCarInfo {
    int carId = 0, npcId = 0;
};

class LevelManager final : public Component {
public:
    static void Describe(ClassDescription<LevelManager>&) {}
    void InitListAiCar(int) {}
    void Init(OperateManager*) {}
    void InitAfterCarCreated() {}
    void OnRaceStart() {}
    void Clear() {}
    void CreateLineMesh(int) {}
    int GetCarTeam(int, bool) const { return 0; }
    std::string GetCarName(int) const { return ""; }

    int raceLaps = 1, startPointIndex = 0, endPointIndex = 0;
    bool reversed = false, createFromPrefab = false;
    std::string minimapName;
    std::vector<Ref<Transform>> bornPoints;
    std::vector<Ref<SceneObject>> npcPoints;
    std::vector<AICarInfo> lstAICars;
    std::vector<NPCCarInfo> lstNPCCars;
    std::vector<WaypointJumpboard> jumpboardLst;
    Ref<Transform> endLine;
    Ref<SceneObject> finishPrefab;
    Ref<ItemManager> itemManager;
};
