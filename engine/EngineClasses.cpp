#include "engine/EngineClasses.h"

namespace engine {

void RegisterEngineClasses() {
    RegisterSceneClasses();
    RegisterRenderClasses();
    RegisterUiClasses();
    RegisterPhysicsClasses();
    RegisterTweenClasses();
    RegisterAnimationClasses();
    RegisterAudioClasses();
    RegisterScriptClasses();
}

}  // namespace engine
