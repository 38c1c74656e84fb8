#include "engine/EngineClasses.h"

namespace engine {

void RegisterEngineClasses() {
    RegisterSceneClasses();
    RegisterUiClasses();
    RegisterTweenClasses();
    RegisterAnimationClasses();
    RegisterAudioClasses();
}

}  // namespace engine
