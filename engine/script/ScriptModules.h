#pragma once

namespace engine {

class ScriptState;

/// "bit", "cjson", "cjson.safe", "lpeg" and "socket.core" for the program's own scripts.
void AddScriptModules(ScriptState& state);

}  // namespace engine
