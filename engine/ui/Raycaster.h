// Lets a canvas take clicks. A nested canvas needs one of its own.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/ui/UiEvents.h"

namespace engine {

class Raycaster : public Component {
public:
    static void Describe(ClassDescription<Raycaster>& about);
    /// Adds what lies below the point, topmost first.
    virtual void Raycast(Vector2 screenPoint, std::vector<RaycastHit2D>& hits);
};

/// On the object of a camera: things with colliders take clicks as well, behind every canvas.
class ColliderRaycaster final : public Raycaster {
public:
    static void Describe(ClassDescription<ColliderRaycaster>& about);
    void Raycast(Vector2 screenPoint, std::vector<RaycastHit2D>& hits) override;
    float maxDistance = 1000;
};

}  // namespace engine
