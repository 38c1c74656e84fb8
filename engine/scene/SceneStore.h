// Bookkeeping behind scene objects: who gets which callback in which order, and what has to be destroyed. Only the
// engine's own folders include this.
#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"

namespace engine {

/// Components that want one kind of callback, by order number, then by age. Adding and removing is safe at any time,
/// also from inside its own iteration: what is added then waits for the next pass.
class CallbackList {
public:
    void Add(Component& component);
    void Remove(Component& component);
    template <class Call>
    void ForEach(const char* what, Call&& call) {
        MergeAdded();
        ++depth;
        for (size_t i = 0; i < entries.size(); ++i) {
            Component* component = entries[i].component;
            if (component && component->IsRunning()) Guarded(what, [&] { call(*component); });
        }
        if (--depth == 0 && hasGaps) DropGaps();
    }
    void Clear() { entries.clear(), added.clear(); }

private:
    struct Entry {
        Component* component;
        int order, age;
        bool operator<(const Entry& b) const { return order != b.order ? order < b.order : age < b.age; }
    };
    void MergeAdded();
    void DropGaps();

    std::vector<Entry> entries, added;
    int depth = 0;
    bool hasGaps = false;
};

class SceneStore {
public:
    static void Start();
    static void Stop();  ///< destroys every object

    // phases of the frame
    static void RunStarts();
    static void RunFixedSteps();
    static void RunFrames();
    static void RunLateFrames();
    static void RunGui();
    static void RunQuit();
    static void RunDelayedCalls();
    static void DestroyMarked();
    static void FreeMemory();

    // life of objects and components
    static void Activate(SceneObject& object);  ///< its active flag in the hierarchy became true
    static void Deactivate(SceneObject& object);
    static void Begin(Component& component);  ///< creation if still due, then enabled
    static void End(Component& component);    ///< disabled
    static void Mark(Object& object);         ///< destroy at the end of the frame
    static void Kill(SceneObject& object);
    static void Kill(Component& component);
    static void KillAll(Scene& scene);  ///< every object in it
    static void CallLater(Component& component, std::string operation, float seconds);
    static void Detach(SceneObject& object);  ///< from parent or scene roots
    static void Adopt(SceneObject& object, Scene* scene);

    /// Makes an object outside every scene: templates.
    static SceneObject& CreatePrototype(std::string name, Transform* parent, bool isRect);
    static void AttachPrototype(SceneObject& object, Transform& parent);
    /// Moves the children of a copied tree to the roots of the active scene and wakes them, all in place before the first.
    static void EnterScene(SceneObject& copy);
    /// Copies a tree; the copy takes part in nothing until Enter.
    static SceneObject& CopyTree(SceneObject& original);
    /// Puts a tree into the active scene or below a parent and wakes it up.
    static void Enter(SceneObject& root, Transform* parent);

    static Scene& KeptObjects();
    static std::vector<Scene*> AllScenes();

private:
    static void Silence(SceneObject& root);  ///< ends a tree without its destroy callbacks
};

}  // namespace engine
