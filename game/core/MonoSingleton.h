#pragma once

#include "engine/scene/SceneObject.h"
#include "game/core/Game.h"

/// The one that lives in a loaded scene, else a new one on an object of its own that outlives the scenes.
Component* FindOrCreatePersistent(const ClassInfo& type);

/// Base of manager components of which there is one. It is found or made at the first use of `Instance()`.
template <class T>
class MonoSingleton : public Component {
public:
    static Ref<T> Instance() {
        if (!instance) instance = static_cast<T*>(FindOrCreatePersistent(ClassInfo::Of<T>()));
        return instance;
    }
    static Ref<T> CreateInstance() { return Instance(); }  ///< for scripts

    void OnQuit() override { instance = nullptr; }

private:
    static inline Ref<T> instance;
};
