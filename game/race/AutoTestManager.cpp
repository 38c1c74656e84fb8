/*
 * Lets test scripts find a node below a layer by its path, get the view that the path starts in,
 * and press the node. The lookups answer null for what is missing or inactive, and pressing null
 * does nothing, so a script can pass on a result unchecked.
 */
#include "game/race/AutoTestManager.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/UiEvents.h"

void AutoTestManager::Describe(ClassDescription<AutoTestManager>& about) {
    about.ForScripts();
    about.StaticVariable("ProcessInfo", &ProcessInfo);
    about.StaticVariable("IsAutoTestRunning", &IsAutoTestRunning);
    about.StaticOperation("FindNode", &AutoTestManager::FindNode);
    about.StaticOperation("ParentPanel", &AutoTestManager::ParentPanel);
    about.StaticOperation("TriggerNode", &AutoTestManager::TriggerNode);
}

Ref<SceneObject> AutoTestManager::FindNode(Transform* layer, const std::string& path) {
    Ref<SceneObject> node = layer ? layer->Find(path) : nullptr;
    // Climbs from the node up to the layer, which is not checked itself: for "Shop/List/Buy" it
    // looks at Buy, List and Shop.
    for (Transform* above = node ? &node->Place() : nullptr; above && above != layer; above = above->Parent())
        if (!above->Owner().IsActiveSelf()) return nullptr;
    return node;
}

Ref<Transform> AutoTestManager::ParentPanel(Transform* layer, const std::string& path) {
    if (!layer || path.empty()) {
        Log::Error("传入的组件和路径存在空值");
        return nullptr;
    }
    // "Shop/List/Buy" gives "Shop"; without a slash, find returns npos and the whole path is the
    // name.
    Ref<SceneObject> panel = layer->Find(path.substr(0, path.find('/')));
    if (!panel) Log::Error("所查找的Panel不存在");
    return panel && panel->IsActive() ? Ref<Transform>(&panel->Place()) : nullptr;
}

void AutoTestManager::TriggerNode(SceneObject* go) {
    if (go) UiEvents::Submit(*go);
}
