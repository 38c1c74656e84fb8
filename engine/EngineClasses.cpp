#include "engine/EngineClasses.h"

namespace engine {

void RegisterEngineClasses() {
    RegisterSceneClasses();
}

}  // namespace engine
