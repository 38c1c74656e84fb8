/*
 * Makes the physics classes known by name, with Collider registered ahead of the three shapes that
 * name it as base in their descriptions.
 */
#include "engine/EngineClasses.h"
#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

namespace engine {

void RegisterPhysicsClasses() {
    RegisterClass<SurfaceMaterial>("SurfaceMaterial");
    RegisterClass<Collider>("Collider");
    RegisterClass<BoxCollider>("BoxCollider");
    RegisterClass<SphereCollider>("SphereCollider");
    RegisterClass<MeshCollider>("MeshCollider");
    RegisterClass<RigidBody>("RigidBody");
}

}  // namespace engine
