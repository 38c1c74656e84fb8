#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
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

Ref<SceneObject> ColliderRaycaster::Nearest(Vector2 screenPoint) {
    Ref<Camera> camera = GetComponent<Camera>();
    if (!camera || !camera->IsRunning()) return nullptr;
    Ray ray = camera->ScreenPointToRay(screenPoint);
    RayHit hit;
    if (!Physics::RayCast(ray.origin, ray.direction, maxDistance, camera->cullingMask, hit)) return nullptr;
    return &hit.collider->Owner();
}

}  // namespace engine
