#include "engine/EngineClasses.h"

namespace engine {

void RegisterEngineClasses() {
    RegisterSceneClasses();
    RegisterUiClasses();
}

}  // namespace engine
