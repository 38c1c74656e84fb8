#pragma once

#include <memory>

#include "engine/scene/Routine.h"

namespace engine {

class Component;
class ScriptValue;

/// A Lua function as a routine. It may `coroutine.yield()` a number of seconds of game time, a started routine or a load,
/// or nothing for the next frame.
Routine RoutineOf(std::shared_ptr<ScriptValue> function);

/// Lives on an object that is kept across scenes and does nothing else.
Component& ScriptRoutineHost();

}  // namespace engine
