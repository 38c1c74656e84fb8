#include "engine/classes/Describe.h"
#include "engine/ui/Raycaster.h"

namespace engine {

void Raycaster::Describe(ClassDescription<Raycaster>& about) { about.ForScripts(); }

void ColliderRaycaster::Describe(ClassDescription<ColliderRaycaster>& about) {
    about.ForScripts();
    about.Field("maxDistance", &ColliderRaycaster::maxDistance);
}

namespace {
std::vector<ColliderRaycaster*> all;
}

const std::vector<ColliderRaycaster*>& ColliderRaycaster::All() { return all; }
void ColliderRaycaster::OnEnabled() { all.push_back(this); }
void ColliderRaycaster::OnDisabled() { std::erase(all, this); }

void ColliderRaycaster::Raycast(Vector2, std::vector<PointerHit>&) {}

}  // namespace engine
