/*
 * Holds the state behind the scenes and drives components through their life. Begin creates and
 * enables a component and enrols it in the callback lists, RunStarts gives it its start, the frame
 * methods call it from then on, and End takes it out again. Destruction has two stages: Kill runs
 * the last callbacks and empties the handles, and Bury keeps the memory until FreeMemory, which
 * therefore belongs where no callback is running. It all shares one State, which exists from Start
 * to Stop; Store throws outside that time.
 */
#include "engine/scene/SceneStore.h"

#include <algorithm>
#include <unordered_map>

#include "engine/classes/Convert.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Time.h"

namespace engine {

// New entries wait in added until MergeAdded, so enrolling during a walk does not move the
// entries. Remove has to build its key from the same order and id to find them again.
void CallbackList::Add(Component& component) {
    added.push_back({&component, component.Class().order, component.InstanceId()});
}

void CallbackList::Remove(Component& component) {
    std::erase_if(added, [&](const Entry& e) { return e.component == &component; });
    Entry key{&component, component.Class().order, component.InstanceId()};
    auto found = std::lower_bound(entries.begin(), entries.end(), key);
    if (found == entries.end() || found->component != &component) return;
    if (depth == 0) {
        entries.erase(found);
        return;
    }
    // Erasing would shift the entries under the walk. The gap keeps its order and id, so binary
    // searches still work until DropGaps.
    found->component = nullptr;  // somebody is walking the list
    hasGaps = true;
}

void CallbackList::MergeAdded() {
    if (added.empty() || depth > 0) return;
    std::sort(added.begin(), added.end());
    // An index rather than an iterator, because insert may reallocate. With 2 old entries and 1
    // new one, middle is 2 and the merge moves the new one to its sorted place.
    size_t middle = entries.size();
    entries.insert(entries.end(), added.begin(), added.end());
    std::inplace_merge(entries.begin(), entries.begin() + middle, entries.end());
    added.clear();
}

void CallbackList::DropGaps() {
    std::erase_if(entries, [](const Entry& e) { return !e.component; });
    hasGaps = false;
}

namespace {
struct DelayedCall {
    Ref<Component> component;
    std::string operation;
    double time;
};
struct State {
    CallbackList frames, lateFrames, fixedSteps, guis, quits;
    std::vector<Ref<Component>> startsDue;
    std::vector<Ref<Object>> marked;
    std::vector<std::unique_ptr<Object>> dead;  ///< callbacks done, handles empty, memory still in place
    std::vector<DelayedCall> delayedCalls;
    Scene kept;
};
State* state = nullptr;

State& Store() {
    if (!state) throw Error("the engine is not running");
    return *state;
}

struct ListOf {
    ComponentCallback bit;
    CallbackList State::*list;
};
/// Memory is freed at the end of the frame, when no callback can be running in it.
void Bury(Object& object) {
    if (state) state->dead.emplace_back(&object);
    else delete &object;
}

// Begin and End both go through this table, so a new kind of repeated callback needs a row here.
// Start has none, because it happens once and goes through startsDue.
constexpr ListOf lists[] = {{hasFrame, &State::frames},
                            {hasLateFrame, &State::lateFrames},
                            {hasFixedStep, &State::fixedSteps},
                            {hasGui, &State::guis},
                            {hasQuit, &State::quits}};
}  // namespace

void SceneStore::Start() {
    state = new State;
    Scenes::Start();
}

void SceneStore::Stop() {
    // Objects go first, while the state and the scenes still exist for their last callbacks to
    // use.
    for (Scene* scene : AllScenes()) KillAll(*scene);
    FreeMemory();
    Scenes::Stop();
    // The pointer is already null while the members are destroyed, so a Bury from there deletes
    // directly instead of adding to a list that is going away.
    delete std::exchange(state, nullptr);
}

void SceneStore::RunStarts() {
    State& store = Store();
    for (size_t i = 0; i < store.startsDue.size(); ++i) {  // starts may activate others, which then start as well
        Component* component = store.startsDue[i].Get();
        // Passes over dead components, those queued twice by being enabled again before their
        // start, and those now disabled. Begin queues the disabled ones again when they are next
        // enabled.
        if (!component || component->hasStarted || !component->isRunning) continue;
        component->hasStarted = true;
        Guarded("start", [&] { component->OnStart(); });
    }
    store.startsDue.clear();
}

void SceneStore::RunFixedSteps() {
    // A component enabled since the last RunStarts is enrolled but not started. The test here and
    // in the frame methods below keeps OnStart ahead of these callbacks.
    Store().fixedSteps.ForEach("fixed step", [](Component& c) {
        if (c.hasStarted) c.OnFixedStep();
    });
}
void SceneStore::RunFrames() {
    Store().frames.ForEach("frame", [](Component& c) {
        if (c.hasStarted) c.OnFrame();
    });
}
void SceneStore::RunLateFrames() {
    Store().lateFrames.ForEach("late frame", [](Component& c) {
        if (c.hasStarted) c.OnLateFrame();
    });
}
void SceneStore::RunGui() {
    Store().guis.ForEach("gui", [](Component& c) {
        if (c.hasStarted) c.OnGui();
    });
}
void SceneStore::RunQuit() {
    Store().quits.ForEach("quit", [](Component& c) { c.OnQuit(); });
}

void SceneStore::RunDelayedCalls() {
    auto& calls = Store().delayedCalls;
    if (calls.empty()) return;
    std::vector<DelayedCall> due;
    // Due calls are moved out first, because running one may add to the same vector through
    // CallLater. What is added then waits for the next round, even with a delay of 0. Calls due
    // together run in the order they were made, not by their times.
    std::erase_if(calls, [&](DelayedCall& call) {
        if (!call.component) return true;
        if (call.time > Time::GameTime()) return false;
        due.push_back(std::move(call));
        return true;
    });
    for (auto& call : due)
        if (call.component) Guarded("delayed call", [&] { CallByName(*call.component, call.operation); });
}

void SceneStore::CallLater(Component& component, std::string operation, float seconds) {
    Store().delayedCalls.push_back({&component, std::move(operation), Time::GameTime() + seconds});
}

void SceneStore::Begin(Component& component) {
    if (component.isRunning || !component.IsAlive()) return;
    if (!component.isCreated) {
        // Set before OnCreate, so that a Begin from inside it, for example through SetEnabled,
        // does not create the component twice.
        component.isCreated = true;
        Guarded("creation", [&] { component.OnCreate(); });
        if (!component.IsAlive() || !component.owner->isActive) return;
    }
    // A disabled component has been created but goes no further. One that OnCreate switched off
    // and on again is already running through a nested Begin.
    if (!component.isEnabled || component.isRunning) return;
    component.isRunning = true;
    const ClassInfo& type = component.Class();
    for (auto& [bit, list] : lists)
        if (type.callbacks & bit) (Store().*list).Add(component);
    if (!component.hasStarted) {
        if (type.callbacks & hasStart) Store().startsDue.push_back(&component);
        else component.hasStarted = true;
    }
    // Comes last, so that if the component disables itself here, End finds it in the lists and can
    // take it out.
    Guarded("enabled", [&] { component.OnEnabled(); });
}

void SceneStore::End(Component& component) {
    if (!component.isRunning) return;
    component.isRunning = false;
    for (auto& [bit, list] : lists)
        if (component.Class().callbacks & bit) (Store().*list).Remove(component);
    RoutineRun::StopAllOf(component);
    Guarded("disabled", [&] { component.OnDisabled(); });
}

void SceneStore::Activate(SceneObject& object) {
    // Components added by a creation callback are not in this copy; AddComponent begins them
    // itself, as isActive is already set.
    auto components = object.components;  // a creation callback may add and remove some
    // All creations of one object come before its first "enabled": components find each other set up.
    for (Component* component : components) {
        if (component->isCreated || !component->IsAlive()) continue;
        component->isCreated = true;
        Guarded("creation", [&] { component->OnCreate(); });
    }
    for (Component* component : components)
        if (component->IsAlive() && object.isActive) Begin(*component);
}

void SceneStore::Deactivate(SceneObject& object) {
    auto components = object.components;
    for (Component* component : components)
        if (component->IsAlive()) End(*component);
}

void SceneStore::Mark(Object& object) { Store().marked.push_back(&object); }

void SceneStore::DestroyMarked() {
    // The list is taken out whole, so what callbacks mark meanwhile waits for the next call.
    // Something marked twice, or killed along with its parent, has an empty reference by its turn.
    auto marked = std::exchange(Store().marked, {});
    for (auto& object : marked) {
        if (!object) continue;
        if (auto sceneObject = object.As<SceneObject>()) Kill(*sceneObject);
        else if (auto component = object.As<Component>()) Kill(*component);
    }
}

void SceneStore::FreeMemory() { auto dead = std::exchange(Store().dead, {}); }

void SceneStore::Kill(Component& component) {
    if (!component.IsAlive()) return;
    // OnDisabled, run by End, may itself kill the component, so life is tested again before
    // OnDestroyed. A component that was not created gets no OnDestroyed.
    End(component);
    if (component.isCreated && component.IsAlive()) Guarded("destroyed", [&] { component.OnDestroyed(); });
    if (!component.IsAlive()) return;  // its own callback destroyed it once more
    component.EndLife();
    std::erase(component.owner->components, &component);
    Bury(component);
}

void SceneStore::Kill(SceneObject& object) {
    if (!object.IsAlive()) return;
    if (object.isActive) {  // disabled runs for the whole tree before anything in it is gone
        object.ApplyActive(false);
        // The own flag goes too, so that a parent switched on by a later callback does not wake
        // this object again.
        object.isActiveSelf = false;
    }
    while (!object.place->children.empty()) Kill(*object.place->children.back()->owner);
    while (!object.components.empty()) Kill(*object.components.back());
    // A callback of a child or component may have killed this object already; going on would bury
    // it twice and free it twice.
    if (!object.IsAlive()) return;
    Detach(object);
    object.EndLife();
    object.place->EndLife();
    Bury(object);
}

void SceneStore::KillAll(Scene& scene) {
    // Objects may make others while they go, and those again. Somebody has to end it.
    for (int round = 0; round < 10 && !scene.roots.empty(); ++round)
        for (auto& root : scene.Roots())
            if (root) Kill(*root);
    if (scene.roots.empty()) return;
    Log::Error("objects of a scene that ends make new ones without end, such as " + scene.roots.back()->name);
    // The roots are taken out first, so Detach, called from Kill, does not erase from the list
    // being walked.
    for (SceneObject* left : std::exchange(scene.roots, {})) Silence(*left);
}

void SceneStore::Silence(SceneObject& object) {
    for (Component* component : object.components) component->isCreated = false;  // then it is not told of its end
    // Children have a parent, so this call only marks them. The Kill at the root then ends the
    // whole tree, once all of it is marked.
    for (Transform* child : object.place->children) Silence(*child->owner);
    if (!object.place->parent) Kill(object);
}

void SceneStore::Detach(SceneObject& object) {
    Transform& place = *object.place;
    if (place.parent) {
        std::erase(place.parent->children, &place);
        place.parent->OnFamilyChanged();
        place.parent = nullptr;
    } else if (object.scene) {
        std::erase(object.scene->roots, &object);
    }
}

void SceneStore::Adopt(SceneObject& object, Scene* scene) {
    object.scene = scene;
    for (Transform* child : object.place->children) Adopt(*child->owner, scene);
}

SceneObject& SceneStore::CreatePrototype(std::string name, Transform* parent, bool isRect) {
    auto* object = new SceneObject;
    ClassInfo::SetDynamicClass(*object, ClassInfo::Of<SceneObject>());
    object->name = std::move(name);
    if (isRect) object->place = std::make_unique<RectTransform>();
    else object->place = std::make_unique<Transform>();
    ClassInfo::SetDynamicClass(*object->place, isRect ? ClassInfo::Of<RectTransform>() : ClassInfo::Of<Transform>());
    object->place->owner = object;
    if (parent) {
        object->place->parent = parent;
        parent->children.push_back(object->place.get());
        object->place->OnFamilyChanged();
    }
    return *object;
}

namespace {
class TreeCopies final : public CopyMap {
public:
    Object* CopyOf(Object* original) const override {
        // What lies outside the copied tree is returned as it is, so the copy shares it with the
        // original.
        auto found = copies.find(original);
        return found == copies.end() ? original : found->second;
    }
    std::unordered_map<Object*, Object*> copies;
};
}  // namespace

SceneObject& SceneStore::CopyTree(SceneObject& original) {
    TreeCopies map;
    std::vector<std::pair<Component*, Component*>> components;
    auto copyObject = [&](auto& self, SceneObject& from, Transform* parent) -> SceneObject& {
        SceneObject& to = CreatePrototype(from.name, parent, from.place->IsRect());
        map.copies[&from] = &to;
        map.copies[from.place.get()] = to.place.get();
        to.tag = from.tag, to.layer = from.layer, to.isActiveSelf = from.isActiveSelf;
        to.place->localPosition = from.place->localPosition;
        to.place->localRotation = from.place->localRotation;
        to.place->localScale = from.place->localScale;
        if (from.place->IsRect())
            static_cast<RectTransform&>(*to.place).CopyLayout(static_cast<RectTransform&>(*from.place));
        for (Component* component : from.components) {
            if (!component->Class().makeObject) continue;
            auto* copy = static_cast<Component*>(component->Class().makeObject());
            copy->owner = &to, copy->place = to.place.get(), copy->isEnabled = component->isEnabled;
            to.components.push_back(copy);
            map.copies[component] = copy;
            components.emplace_back(component, copy);
        }
        for (Transform* child : from.place->children) self(self, *child->owner, to.place.get());
        return to;
    };
    SceneObject& copy = copyObject(copyObject, original, nullptr);
    // Fields are copied in a second pass, when map knows the whole tree. A component on the first
    // child may refer to the second child, whose copy did not exist yet when the first was made.
    for (auto& [from, to] : components) CopyFields(from->Class(), to, from, map);
    return copy;
}

void SceneStore::Enter(SceneObject& root, Transform* parent) {
    if (parent) {
        root.place->parent = parent;
        parent->children.push_back(root.place.get());
        parent->OnFamilyChanged();
    }
    root.place->OnFamilyChanged();
    Scene* scene = parent ? parent->owner->scene : &Scenes::Active();
    if (!parent) scene->roots.push_back(&root);
    Adopt(root, scene);
    root.place->MarkMoved();
    // Comes last, because it runs creation callbacks, which should find parent, scene and pose in
    // place. Under an inactive parent nothing starts yet, and under a template the scene is null.
    if (scene) root.ApplyActive(!parent || parent->owner->isActive);
}

void SceneStore::AttachPrototype(SceneObject& object, Transform& parent) {
    object.place->parent = &parent;
    parent.children.push_back(object.place.get());
    object.place->MarkMoved();
    object.place->OnFamilyChanged();
}

void SceneStore::EnterScene(SceneObject& copy) {
    Scene& scene = Scenes::Active();
    std::vector<Ref<SceneObject>> roots;
    // The children become roots of the scene. Taking them out of the container's list keeps the
    // Kill below from ending them as well.
    for (Transform* child : std::exchange(copy.place->children, {})) {
        child->parent = nullptr;
        scene.roots.push_back(child->owner);
        Adopt(*child->owner, &scene);
        roots.push_back(child->owner);
    }
    Kill(copy);
    // Activation waits until all roots stand in the scene. They are held as references, because a
    // callback of one may destroy another before its turn.
    for (auto& root : roots)
        if (root) root->ApplyActive(true);
}

Scene& SceneStore::KeptObjects() { return Store().kept; }
std::vector<Scene*> SceneStore::AllScenes() { return {&Store().kept, &Scenes::Active()}; }

}  // namespace engine
