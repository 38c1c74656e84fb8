/*
 * Puts the component's environment in force when it is enabled and resets it when it is disabled,
 * unless another one has taken over since. `current` remembers which was enabled last.
 */
#include "engine/render/SceneEnvironment.h"

#include "engine/classes/Describe.h"
#include "engine/render/Material.h"

namespace engine {

namespace {
Ref<SceneEnvironment> current;
}

void SceneEnvironment::Describe(ClassDescription<SceneEnvironment>& about) {
    about.Field("environment", &SceneEnvironment::environment);
    about.Field("skyTop", &SceneEnvironment::skyTop);
    about.Field("skyMiddle", &SceneEnvironment::skyMiddle);
    about.Field("hasSky", &SceneEnvironment::hasSky);
    about.Field("sunSize", &SceneEnvironment::sunSize);
}

void SceneEnvironment::OnEnabled() {
    current = this;
    Environment& now = Environment::Current();
    // A copy: later changes to `environment` show only after the next enabling. The sky made below
    // goes into the copy too, so the next enabling builds a new one from the colours of that time.
    now = environment;
    if (!hasSky) now.skyBox = nullptr;
    // A sky box of its own wins; the colours and the sun size are then unused.
    if (!hasSky || now.skyBox) return;
    now.skyBox = Material::Make("Sky/Gradient");
    now.skyBox->SetColor("_TopColor", skyTop);
    now.skyBox->SetColor("_MiddleColor", skyMiddle);
    now.skyBox->SetColor("_FogColor", environment.fogColor);  // far things vanish into the horizon
    now.skyBox->SetFloat("_SunSize", sunSize);
}

void SceneEnvironment::OnDisabled() {
    // The next scene's may already be in force.
    if (current == Ref<SceneEnvironment>(this)) Environment::Current().Reset();
}

}  // namespace engine
