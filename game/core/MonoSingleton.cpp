#include "game/core/MonoSingleton.h"

#include "game/core/GameManager.h"

Component* CreatePersistent(const ClassInfo& type) {
    if (GameManager::HasGameDestroy()) Log::Error("create instance " + type.name);
    Ref<SceneObject> object = SceneObject::Create("_" + type.name);
    Component& made = object->AddComponent(type);
    object->KeepAcrossScenes();
    return &made;
}
