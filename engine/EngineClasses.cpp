#include "engine/EngineClasses.h"

namespace engine {

void RegisterEngineClasses() {
    RegisterSceneClasses();
    RegisterTweenClasses();
    RegisterAnimationClasses();
    RegisterAudioClasses();
    RegisterScriptClasses();
}

}  // namespace engine
