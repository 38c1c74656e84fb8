/*
 * Gives scene objects and components their public operations and registers them for scripts.
 * Making, copying and ending go to SceneStore: a new tree is built outside the scenes and then
 * entered, which is when component callbacks begin. Activity is kept as two flags, the object's
 * own and the effective one, and a change runs down the tree from parent to child. Lookups by
 * name, tag or class go through the kept objects first, then the active scene, and cut off
 * inactive branches. Callbacks may destroy or rearrange what is being walked, so the loops that
 * run them use copies and test for life.
 */
#include "engine/scene/SceneObject.h"

#include <array>

#include "engine/classes/Describe.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneStore.h"

namespace engine {

void SceneObject::Describe(ClassDescription<SceneObject>& about) {
    about.ForScripts();
    about.Property("name", &SceneObject::Name, &SceneObject::SetName);
    about.Property("tag", &SceneObject::Tag, &SceneObject::SetTag);
    about.Property("layer", &SceneObject::Layer, &SceneObject::SetLayer);
    about.Property("transform", &SceneObject::Place);
    about.Property("activeSelf", &SceneObject::IsActiveSelf);
    about.Property("activeInHierarchy", &SceneObject::IsActive);
    about.Operation("SetActive", &SceneObject::SetActive);
    about.Operation("GetInstanceID", [](SceneObject& object) { return object.InstanceId(); });
    about.Operation("GetComponent", [](SceneObject& object, std::string type) -> Component* {
        const ClassInfo* found = ClassInfo::Find(type);
        return found ? object.GetComponent(*found) : nullptr;
    });
    about.Operation("AddComponent", [](SceneObject& object, std::string type) -> Component* {
        const ClassInfo* found = ClassInfo::Find(type);
        return found ? &object.AddComponent(*found) : nullptr;
    });
    about.StaticOperation("Find", [](std::string name) { return Find(name); });
    about.StaticOperation("Instantiate", [](Ref<SceneObject> original, Ref<Transform> parent) {
        return Instantiate(*original, parent.Get());
    });
    about.StaticOperation("Destroy", [](Ref<SceneObject> object) {
        if (object) object->Destroy();
    });
}

void Component::Describe(ClassDescription<Component>& about) {
    about.ForScripts();
    about.Property("enabled", &Component::IsEnabled, &Component::SetEnabled);
    about.Property("object", &Component::Owner);
    about.Property("transform", &Component::Place);
    about.Operation("GetComponent", [](Component& self, std::string type) -> Component* {
        const ClassInfo* found = ClassInfo::Find(type);
        return found ? self.Owner().GetComponent(*found) : nullptr;
    });
    // A script's function runs on a host of its own: what stops the routines of this component leaves it alone.
    about.Operation("StartCoroutine", [](Component& self, const Value& routine) {
        bool isScript = routine.As<std::shared_ptr<ScriptValue>>();
        return (isScript ? ScriptRoutineHost() : self).StartRoutine(Convert<Routine>::From(routine, nullptr));
    });
    about.Operation("StopCoroutine", [](Component&, RoutineHandle routine) { routine.Stop(); });
}

SceneObject::~SceneObject() = default;

Ref<SceneObject> SceneObject::Create(std::string name, Transform* parent) {
    SceneObject& object = SceneStore::CreatePrototype(std::move(name), nullptr, false);
    SceneStore::Enter(object, parent);
    return &object;
}

Ref<SceneObject> SceneObject::CreateRect(std::string name, Transform* parent) {
    SceneObject& object = SceneStore::CreatePrototype(std::move(name), nullptr, true);
    SceneStore::Enter(object, parent);
    return &object;
}

Ref<SceneObject> SceneObject::Instantiate(SceneObject& original, Transform* parent) {
    SceneObject& copy = SceneStore::CopyTree(original);
    // Taken before Enter, because the copy's own creation callbacks may destroy it. The handle
    // then reads as empty, and the caller gets that instead of a dead object.
    Ref<SceneObject> handle = &copy;
    SceneStore::Enter(copy, parent);
    return handle;
}

Ref<SceneObject> SceneObject::Instantiate(SceneObject& original, Vector3 position, Quaternion rotation) {
    SceneObject& copy = SceneStore::CopyTree(original);
    Ref<SceneObject> handle = &copy;
    // The pose is set before Enter so that creation callbacks already see it. Without a parent,
    // the local pose is also the pose in the world.
    copy.Place().SetLocalPosition(position);
    copy.Place().SetLocalRotation(rotation);
    SceneStore::Enter(copy, nullptr);
    return handle;
}

// Only queues the object: it stays alive and can still be found until DestroyMarked runs. Marking
// it twice ends it once.
void SceneObject::Destroy() { SceneStore::Mark(*this); }
void SceneObject::DestroyAtOnce() { SceneStore::Kill(*this); }
void SceneObject::Destroy(Component& component) { SceneStore::Mark(component); }
void SceneObject::DestroyAtOnce(Component& component) { SceneStore::Kill(component); }

void SceneObject::KeepAcrossScenes() {
    if (scene == &SceneStore::KeptObjects() && !place->Parent()) return;
    if (place->Parent()) place->SetParent(nullptr);
    // Detach reads the old scene to take the object out of its roots, so it has to run before
    // Adopt overwrites that scene throughout the tree.
    SceneStore::Detach(*this);
    Scene& kept = SceneStore::KeptObjects();
    SceneStore::Adopt(*this, &kept);
    kept.roots.push_back(this);
}

namespace {
/// Depth first over active objects of all scenes; stops when `visit` says true.
template <class Visit>
bool WalkActive(Transform& place, Visit& visit) {
    // An object is active only if its parent is, so nothing below an inactive one can match and
    // the branch is left out.
    if (!place.Owner().IsActive()) return false;
    if (visit(place.Owner())) return true;
    for (Transform* child : place.Children())
        if (WalkActive(*child, visit)) return true;
    return false;
}
template <class Visit>
void WalkScenes(Visit visit) {
    // Kept objects come first, so they win over objects of the same name in the active scene.
    for (Scene* scene : SceneStore::AllScenes())
        for (auto& root : scene->Roots())
            if (root && WalkActive(root->Place(), visit)) return;
}
}  // namespace

Ref<SceneObject> SceneObject::Find(std::string_view name) {
    Ref<SceneObject> found;
    // Searching from position 1 passes over a leading slash. In "/Door/Handle" the slash is found
    // at 5, so first is the 4 characters "Door", and "Handle" is looked up from 6 on. A plain
    // "Door" gives npos, which as a length takes the whole name.
    size_t slash = name.find('/', 1);
    std::string_view first =
        name.substr(name.starts_with('/'), slash == std::string_view::npos ? slash : slash - name.starts_with('/'));
    WalkScenes([&](SceneObject& object) {
        // With a path, its first part has to be a root object; a plain name matches at any depth.
        if (object.name != first || (slash != std::string_view::npos && object.place->Parent())) return false;
        found =
            slash == std::string_view::npos ? Ref<SceneObject>(&object) : object.place->Find(name.substr(slash + 1));
        // A path may lead to an inactive object below an active root. It is dropped and the walk
        // goes on, since another root of the same name may still hold an active one.
        if (found && !found->IsActive()) found = nullptr;
        return bool(found);
    });
    return found;
}

Ref<SceneObject> SceneObject::FindByTag(std::string_view tag) {
    auto all = FindAllByTag(tag);
    return all.empty() ? nullptr : all[0];
}

std::vector<Ref<SceneObject>> SceneObject::FindAllByTag(std::string_view tag) {
    std::vector<Ref<SceneObject>> found;
    WalkScenes([&](SceneObject& object) {
        if (object.tag == tag) found.push_back(&object);
        return false;
    });
    return found;
}

Component* SceneObject::FindAny(const ClassInfo& type) {
    Component* found = nullptr;
    WalkScenes([&](SceneObject& object) { return (found = object.GetComponent(type)) != nullptr; });
    return found;
}

std::vector<Component*> SceneObject::FindAll(const ClassInfo& type) {
    std::vector<Component*> found;
    WalkScenes([&](SceneObject& object) {
        for (Component* component : object.components)
            if (component->Class().DerivesFrom(type)) found.push_back(component);
        return false;
    });
    return found;
}

void SceneObject::SetActive(bool active) {
    if (isActiveSelf == active) return;
    isActiveSelf = active;
    // A template has no scene: only its flag changes and no callbacks run. CopyTree hands the flag
    // on to its copies.
    if (!scene) return;
    Transform* parent = place->Parent();
    ApplyActive(!parent || parent->Owner().isActive);
}

void SceneObject::ApplyActive(bool parentIsActive) {
    bool next = parentIsActive && isActiveSelf;
    if (isActive == next) return;
    // Set before the callbacks, so that they see the new state: AddComponent called from one of
    // them then begins the new component at once.
    isActive = next;
    // A callback may destroy this object. Its memory stays until FreeMemory, so place can still be
    // read, but the empty handle keeps the loop from passing anything on.
    Ref<SceneObject> self = this;
    if (next) SceneStore::Activate(*this);
    else SceneStore::Deactivate(*this);
    auto children = place->Children();  // callbacks may change the family
    // Children that died or moved to another parent meanwhile are skipped. isActive is passed
    // rather than next, because a callback may have switched this object again.
    for (Transform* child : children)
        if (self && child->IsAlive() && child->Parent() == place.get()) child->Owner().ApplyActive(isActive);
}

void SceneObject::SetLayer(int newLayer) {
    if (newLayer < 0 || newLayer == layer) return;
    // Keeps the layer within 0 to 31, so 33 becomes 1.
    layer = newLayer & 31;
    if (!place->isWatched) return;
    place->hasLayerChanged = true;
    place->NoteWatchedMove();
}

void SceneObject::SetLayerOfTree(int newLayer) {
    SetLayer(newLayer);
    for (Transform* child : place->Children()) child->Owner().SetLayerOfTree(newLayer);
}

RectTransform& SceneObject::Rect() const {
    if (!place->IsRect()) throw Error(name + " is no interface object: it has no rectangle");
    return static_cast<RectTransform&>(*place);
}

Component& SceneObject::AddComponent(const ClassInfo& type) {
    // Both tests protect the lines below: makeObject is called without another look, and its
    // result is cast to Component.
    if (!type.makeObject || !type.DerivesFrom(ClassInfo::Of<Component>()))
        throw Error("no component can be made of class " + (type.name.empty() ? "(not registered)" : type.name));
    auto* component = static_cast<Component*>(type.makeObject());
    // Owner and place are set before Begin, since OnCreate and OnEnabled run inside it and may use
    // them. On an inactive object or a template, creation waits for Activate.
    component->owner = this;
    component->place = place.get();
    components.push_back(component);
    if (isActive) SceneStore::Begin(*component);
    return *component;
}

Component* SceneObject::GetComponent(const ClassInfo& type) const {
    for (Component* component : components)
        if (component->Class().DerivesFrom(type)) return component;
    return nullptr;
}

Component* SceneObject::GetComponentInTree(const ClassInfo& type, bool withInactive) const {
    if (!withInactive && !isActive) return nullptr;
    if (Component* own = GetComponent(type)) return own;
    for (Transform* child : place->Children())
        if (Component* found = child->Owner().GetComponentInTree(type, withInactive)) return found;
    return nullptr;
}

std::vector<Component*> SceneObject::GetComponentsInTree(const ClassInfo& type, bool withInactive) const {
    std::vector<Component*> found;
    // A lambda has no name to call itself by, so it receives itself as the first argument. An
    // object's own components come before those of its children.
    auto collect = [&](auto& self, const SceneObject& object) -> void {
        if (!withInactive && !object.isActive) return;
        for (Component* component : object.components)
            if (component->Class().DerivesFrom(type)) found.push_back(component);
        for (Transform* child : object.place->Children()) self(self, child->Owner());
    };
    collect(collect, *this);
    return found;
}

Component* SceneObject::GetComponentInParents(const ClassInfo& type) const {
    for (Transform* at = place.get(); at; at = at->Parent())
        if (Component* found = at->Owner().GetComponent(type)) return found;
    return nullptr;
}

void SceneObject::SendMessage(std::string_view operation, std::span<const Value> arguments) {
    // The operations called may add or remove components, so the loop runs over a copy. Destroyed
    // ones fail IsAlive, which can still be asked because Bury keeps their memory.
    auto current = components;
    for (Component* component : current)
        if (component->IsAlive() && component->Class().HasOperation(operation))
            Guarded("message", [&] { CallByName(*component, operation, arguments); });
}

namespace {
std::array<std::string, 32> layerNames;
}
void SceneObject::NameLayer(int layer, std::string name) { layerNames.at(layer) = std::move(name); }
int SceneObject::LayerByName(std::string_view name) {
    // Unnamed layers hold an empty string, so an empty name would match the first of them; it
    // counts as unknown instead. If two layers share a name, the lower number is returned.
    auto found = name.empty() ? layerNames.end() : std::find(layerNames.begin(), layerNames.end(), name);
    return found == layerNames.end() ? -1 : int(found - layerNames.begin());
}
const std::string& SceneObject::LayerName(int layer) { return layerNames.at(layer); }

void Component::SetEnabled(bool enabled) {
    if (isEnabled == enabled) return;
    // Begin reads this flag, so it has to be set first. On an inactive object only the flag
    // changes, and Activate acts on it later.
    isEnabled = enabled;
    if (enabled && owner->IsActive()) SceneStore::Begin(*this);
    if (!enabled) SceneStore::End(*this);
}

RoutineHandle Component::StartRoutine(Routine routine) { return RoutineRun::Start(*this, std::move(routine)); }
void Component::StopAllRoutines() { RoutineRun::StopAllOf(*this); }
void Component::CallLater(std::string operation, float seconds) {
    SceneStore::CallLater(*this, std::move(operation), seconds);
}

}  // namespace engine
