#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/ui/UiEvents.h"

namespace engine {

/// Lets the canvas on the same object take clicks. A nested canvas needs one of its own.
class Raycaster final : public Component {
public:
    static void Describe(ClassDescription<Raycaster>& about);
};

/// On the object of a camera: things with colliders take clicks as well, behind every canvas.
class ColliderRaycaster final : public Component {
public:
    static void Describe(ClassDescription<ColliderRaycaster>& about);
    float maxDistance = 1000;

    static const std::vector<ColliderRaycaster*>& All();  ///< the running ones
    Ref<SceneObject> Nearest(Vector2 screenPoint);

    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace engine
