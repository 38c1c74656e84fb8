#include "engine/EngineClasses.h"

namespace engine {

void RegisterEngineClasses() {
    RegisterSceneClasses();
    RegisterUiClasses();
    RegisterTweenClasses();
    RegisterAnimationClasses();
    RegisterAudioClasses();
    RegisterScriptClasses();
}

}  // namespace engine
