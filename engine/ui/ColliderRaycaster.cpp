#include "engine/classes/Describe.h"
#include "engine/ui/Raycaster.h"

namespace engine {

void Raycaster::Describe(ClassDescription<Raycaster>& about) { about.ForScripts(); }

void ColliderRaycaster::Describe(ClassDescription<ColliderRaycaster>& about) {
    about.ForScripts();
    about.Field("maxDistance", &ColliderRaycaster::maxDistance);
}

void ColliderRaycaster::Raycast(Vector2, std::vector<PointerHit>&) {}

}  // namespace engine
