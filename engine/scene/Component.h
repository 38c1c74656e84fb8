// Base of everything that is attached to a scene object.
//
// Life: constructor, stored template values, OnCreate, OnEnabled, OnStart, frames, OnDisabled, OnDestroyed. OnCreate runs
// inside the call that makes an active object, else at its first activation; OnStart runs once, before the first step
// of any kind, never inside the activating call. A component that was never created gets no OnDestroyed.
#pragma once

#include "engine/base/Ref.h"
#include "engine/scene/Routine.h"

namespace engine {

class Collider;
class Contact;
class SceneObject;
class Transform;
template <class>
class ClassDescription;

class Component : public Object {
public:
    static void Describe(ClassDescription<Component>& about);

    SceneObject& Owner() const { return *owner; }
    Transform& Place() const { return *place; }  ///< the owner's transform
    template <class T>
    Ref<T> GetComponent() const;

    bool IsEnabled() const { return isEnabled; }
    void SetEnabled(bool enabled);
    /// Enabled, on an active object, and created.
    bool IsRunning() const { return isRunning; }

    /// Runs the first step at once, the rest once per frame; ends with this component or when its object is switched off.
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines();
    /// Calls an operation by name after some seconds of game time, even if the object is inactive by then.
    void CallLater(std::string operation, float seconds);

    // Callbacks; only those that a class overrides are ever called. They must be public.
    virtual void OnCreate() {}
    virtual void OnEnabled() {}
    virtual void OnStart() {}
    virtual void OnFixedStep() {}
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    virtual void OnGui() {}
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}
    virtual void OnQuit() {}

    // physics, after the simulation of a fixed step; told to the component's own object and to its body's
    virtual void OnTriggerEnter(Collider& /*other*/) {}
    virtual void OnTriggerStay(Collider& /*other*/) {}
    virtual void OnTriggerExit(Collider& /*other*/) {}
    virtual void OnContactEnter(const Contact& /*contact*/) {}
    virtual void OnContactStay(const Contact& /*contact*/) {}
    virtual void OnContactExit(const Contact& /*contact*/) {}

private:
    friend class SceneObject;
    friend class SceneStore;

    SceneObject* owner = nullptr;
    Transform* place = nullptr;
    bool isEnabled = true, isCreated = false, isRunning = false, hasStarted = false;
};

}  // namespace engine
