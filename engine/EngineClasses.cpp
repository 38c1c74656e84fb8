#include "engine/EngineClasses.h"

namespace engine {

void RegisterEngineClasses() {
    RegisterSceneClasses();
    RegisterTweenClasses();
    RegisterAnimationClasses();
    RegisterAudioClasses();
}

}  // namespace engine
