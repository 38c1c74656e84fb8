#pragma once

#include "engine/scene/SceneObject.h"
#include "game/core/Game.h"

/// On an object of its own that outlives the scenes.
Component* CreatePersistent(const ClassInfo& type);

/// Base of manager components of which there is one. The first use of `Instance()` finds it
/// in a loaded scene or makes it.
template <class T>
class MonoSingleton : public Component {
public:
    static Ref<T> Instance() {
        if (!instance) instance = SceneObject::FindAny<T>();
        if (!instance) instance = static_cast<T*>(CreatePersistent(ClassInfo::Of<T>()));
        return instance;
    }
    static Ref<T> CreateInstance() { return Instance(); }  ///< for scripts

    void OnQuit() override { instance = nullptr; }

private:
    static inline Ref<T> instance;
};
