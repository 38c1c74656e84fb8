/*
 * Enters two script classes, each under its own name, in the engine's class registry.
 */
#include "engine/EngineClasses.h"
#include "engine/classes/Describe.h"
#include "engine/script/ScriptComponent.h"

namespace engine {

void RegisterScriptClasses() {
    RegisterClass<RoutineHandle>("RoutineHandle");
    RegisterClass<ScriptComponent>("ScriptComponent");
}

}  // namespace engine
