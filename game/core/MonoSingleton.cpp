#include "game/core/MonoSingleton.h"

#include "engine/Engine.h"

Component* CreatePersistent(const ClassInfo& type) {
    if (Engine::IsQuitting()) Log::Error("create instance " + type.name);
    Ref<SceneObject> object = SceneObject::Create("_" + type.name);
    Component& made = object->AddComponent(type);
    object->KeepAcrossScenes();
    return &made;
}
