#include "engine/EngineClasses.h"

namespace engine {

void RegisterEngineClasses() {
    RegisterSceneClasses();
    RegisterPhysicsClasses();
    RegisterTweenClasses();
    RegisterAnimationClasses();
    RegisterAudioClasses();
    RegisterScriptClasses();
}

}  // namespace engine
