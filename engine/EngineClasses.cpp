/*
 * Calls the registration list of each engine folder; Engine::Start runs it before it starts any
 * subsystem.
 */
#include "engine/EngineClasses.h"

namespace engine {

void RegisterEngineClasses() {
    RegisterSceneClasses();
    RegisterAssetClasses();
    RegisterPhysicsClasses();
    RegisterRenderClasses();
    RegisterUiClasses();
    RegisterTweenClasses();
    RegisterAnimationClasses();
    RegisterAudioClasses();
    RegisterScriptClasses();
}

}  // namespace engine
