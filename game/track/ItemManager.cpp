#include "game/track/ItemManager.h"

#include <set>

#include "engine/animation/AnimationClip.h"
#include "engine/assets/Assets.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/core/SceneHost.h"
#include "game/track/ItemBase.h"
#include "game/track/LevelManager.h"
#include "game/ui/LuaManager.h"

void ItemManager::Describe(ClassDescription<ItemManager>&) {}

Routine ItemManager::setItemList(Ref<LevelManager> mgr, std::vector<LevelObj> listObjs) {
    std::shared_ptr<ItemManager> self = shared_from_this();
    items.clear();
    if (!mgr) co_return;
    auto templates = std::make_shared<OrderedMap<std::string, std::shared_ptr<Template>>>();
    std::vector<RoutineHandle> loads;
    for (const LevelObj& entry : listObjs) {
        if (entry.objName.empty() || !templates->Add(entry.objName, nullptr)) continue;
        auto keep = [templates, name = entry.objName](std::shared_ptr<Template> loaded) {
            (*templates)[name] = std::move(loaded);
        };
        loads.push_back(SceneHost::Instance()->StartRoutine(LevelManager::LoadLevelObj(entry.objName, keep)));
    }
    for (RoutineHandle& load : loads)
        if (load.IsRunning()) co_await load;
    if (!mgr) co_return;
    for (const LevelObj& entry : listObjs) {
        if (entry.objId <= 0 || entry.objId > int(mgr->objPoints.size()) || entry.objName.empty()) continue;
        Ref<Transform> point = mgr->objPoints[entry.objId - 1];
        if (!point) continue;
        // In a second race on the same track the items of the first still stand there.
        Ref<SceneObject> object = point->Find(entry.objName);
        if (!object && point->ChildCount() == 0)
            if (const auto& original = (*templates)[entry.objName])
                object = LevelManager::CreateLevelObj(*original, *point, entry.objName,
                                                      original->Root().Place().LocalScale());
        if (!object) continue;
        ItemBase& item = object->GetOrAddComponent<ItemBase>();
        item.SetItemMgr(self);
        items.push_back(&item);
    }
    aniClips.Clear();
}

void ItemManager::InitItems() {
    std::set<std::string> loaded;
    for (auto& item : std::vector(items)) {
        if (!item) continue;
        item->Init();
        item->EnterDone();
        // A faulty script spoils its own items only.
        Guarded("ItemManager.InitItems", [&] {
            if (loaded.insert(item->ItemName()).second) LuaManager::Require("game/" + item->ItemName());
            LuaManager::CallMethod("SceneItem", "OnInit", {item->InstanceId(), Value(Ref<Object>(item))});
            LuaManager::CallMethod(item->ItemName(), "OnInit", {item->InstanceId()});
        });
    }
}

void ItemManager::ActiveItem(SceneObject& item, SceneObject& car) {
    Ref<ItemBase> touched = item.GetComponentInParents<ItemBase>();
    Ref<BaseCar> carScript = car.GetComponent<BaseCar>();
    if (!touched || !carScript || !touched->isReady()) return;
    int kind = int(1u << (unsigned(carScript->carType) & 31));
    if ((touched->CarTypeFlag() & kind) > 0) touched->EnterActive(carScript.Get());
}

void ItemManager::UpdateItems() {
    for (size_t i = 0; i < items.size(); ++i)  // scripts may end the race from here, which empties the list
        if (items[i]) items[i]->DoUpdate();
}

void ItemManager::ResetItems() {
    for (auto& item : items)
        if (item) item->EnterDone();
}

void ItemManager::ClearItems() {
    if (items.empty()) return;
    items.clear();
    aniClips.Clear();
    Guarded("ItemManager.ClearItems", [] { LuaManager::CallMethod("SceneItem", "ClearList"); });
}
