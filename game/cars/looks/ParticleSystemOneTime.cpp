#include "game/cars/looks/ParticleSystemOneTime.h"

#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"

void ParticleSystemOneTime::OnCreate() { particleSystem = Owner().GetComponentsInTree<ParticleSystem>(); }

void ParticleSystemOneTime::OnFrame() {
    for (const Ref<ParticleSystem>& system : particleSystem)
        if (system && !system->IsStopped()) return;
    Owner().SetActive(false);
}
