/*
 * Runs the open functions of the native Lua libraries at once, through AddNativeModule, so that a
 * later `require` in a script finds their results already stored.
 */
#include "engine/script/ScriptModules.h"

#include <lua.hpp>

#include "engine/script/ScriptState.h"

extern "C" {
int luaopen_cjson(lua_State*);
int luaopen_cjson_safe(lua_State*);
int luaopen_lpeg(lua_State*);
int luaopen_socket_core(lua_State*);
}

namespace engine {

void AddScriptModules(ScriptState& state) {
    state.AddNativeModule("lpeg", luaopen_lpeg);
    state.AddNativeModule("socket.core", luaopen_socket_core);
    state.AddNativeModule("cjson", luaopen_cjson);
    state.AddNativeModule("cjson.safe", luaopen_cjson_safe);
}

}  // namespace engine
