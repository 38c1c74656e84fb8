// Reaching into a view that may lack any of its objects.
#pragma once

#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Game.h"

namespace hud {

inline void Show(const Ref<SceneObject>& object, bool shown) {
    if (object && object->IsActiveSelf() != shown) object->SetActive(shown);
}
template <class T>
void Show(const Ref<T>& component, bool shown) {
    if (component) Show(Ref<SceneObject>(&component->Owner()), shown);
}
/// Begins its animation anew.
inline void ShowAgain(const Ref<SceneObject>& object) {
    Show(object, false);
    Show(object, true);
}
inline bool IsShown(const Ref<SceneObject>& object) { return object && object->IsActiveSelf(); }

/// A component of the object at `path` below another one; inactive objects count.
template <class T>
Ref<T> Find(const SceneObject& parent, std::string_view path) {
    Ref<SceneObject> found = parent.Place().Find(path);
    return found ? found->GetComponent<T>() : nullptr;
}
inline Ref<SceneObject> Find(const SceneObject& parent, std::string_view path) { return parent.Place().Find(path); }

}  // namespace hud
