/*
 * Owns the Lua state and is the program's way into it. Running, finding and calling put values on
 * the stack of the core's `running` thread and take the results off again as Values. The
 * constructor opens the libraries inside a protected call before a script can run. References
 * share the core and may outlive this object, so the destructor marks the core as empty before it
 * closes Lua.
 */
#include "engine/script/ScriptState.h"

#include "engine/base/Text.h"
#include "engine/script/ScriptComponent.h"
#include "engine/script/ScriptCore.h"

namespace engine {

namespace {
/// Errors of Lua itself, as in a full memory, reach the program as exceptions too.
int RunProtected(lua_State* L) {
    static_cast<ScriptCore*>(lua_touserdata(L, 1))->OpenLibraries();
    return 0;
}
}  // namespace

ScriptState::ScriptState() : core(std::make_shared<ScriptCore>()) {
    core->main = core->running = luaL_newstate();
    if (!core->main) throw Error("no memory for scripts");
    // Looks at the member on each request, so a loader can be set after construction. It holds
    // `this`, which is why the destructor clears it.
    core->loader = [this](const std::string& name) { return loader ? loader(name) : std::nullopt; };
    lua_pushcfunction(core->main, RunProtected);
    lua_pushlightuserdata(core->main, core.get());
    core->CallFunction(core->main, 1);
    // The first state serves the script components; later ones leave it in place.
    if (!ScriptComponent::state) ScriptComponent::state = this;
}

ScriptState::~ScriptState() {
    if (ScriptComponent::state == this) ScriptComponent::state = nullptr;
    lua_State* closing = core->main;
    core->loader = nullptr;
    core->main = core->running = nullptr;  // from here on references let go of nothing
    lua_close(closing);
}

std::vector<Value> ScriptState::Run(const std::string& source, const std::string& chunkName) {
    lua_State* L = core->running;
    core->Load(L, source, chunkName);
    return core->TakeResults(L, core->CallFunction(L, 0));
}

std::vector<Value> ScriptState::RunStrangersText(const std::string& source, const std::string& chunkName) {
    lua_State* L = core->running;
    core->Load(L, source, chunkName);
    lua_rawgeti(L, LUA_REGISTRYINDEX, core->strangersSpace);
    lua_setfenv(L, -2);
    // Must be set before the call, as IsStrangers answers false until then and the text would run
    // without limits.
    core->hasStrangers = true;
    return core->TakeResults(L, core->CallFunction(L, 0));
}

void ScriptState::HideFromStrangers(const std::string& globalName) {
    lua_rawgeti(core->running, LUA_REGISTRYINDEX, core->hiddenFromStrangers);
    lua_pushboolean(core->running, true);
    lua_setfield(core->running, -2, globalName.c_str());
    lua_pop(core->running, 1);
}

Value ScriptState::Require(const std::string& module) {
    core->Require(module);
    // Require always leaves one value, so there is a first.
    return core->TakeResults(core->running, 1).front();
}

Value ScriptState::Find(const std::string& path) {
    lua_State* L = core->running;
    lua_pushvalue(L, LUA_GLOBALSINDEX);
    // One value stays on the stack at each step: for "Panel.OnClick" the globals, then Panel, then
    // OnClick. Raw reads run no metamethods, and after something that is no table the rest is nil.
    for (const std::string& name : Split(path, '.')) {
        bool isTable = lua_istable(L, -1);
        if (isTable) {
            lua_pushlstring(L, name.data(), name.size());
            lua_rawget(L, -2);
        } else {
            lua_pushnil(L);
        }
        lua_remove(L, -2);
    }
    return core->TakeResults(L, 1).front();
}

std::vector<Value> ScriptState::Call(const Value& function, std::span<const Value> arguments) {
    auto* script = function.As<std::shared_ptr<ScriptValue>>();
    // A value that is no function gives an empty list, not an error.
    return script && *script && (*script)->IsFunction() ? (*script)->CallForAll(arguments) : std::vector<Value>();
}

void ScriptState::SetGlobal(const std::string& name, const Value& value) {
    core->Push(core->running, value);
    lua_setglobal(core->running, name.c_str());
}

void ScriptState::AddNativeModule(const std::string& name, int (*open)(lua_State*)) {
    lua_State* L = core->running;
    lua_pushcfunction(L, open);
    lua_pushstring(L, name.c_str());
    int count = core->CallFunction(L, 1);
    lua_getfield(L, LUA_REGISTRYINDEX, "_LOADED");
    if (count > 0) {
        // The table lies above the results, so the first result is at -2 when there is one and at
        // -3 when there are two.
        lua_pushvalue(L, -1 - count);
        lua_setfield(L, -2, name.c_str());
    }
    lua_pop(L, count + 1);
    // For "socket.core" this hides `socket`.
    HideFromStrangers(Split(name, '.').front());  // some modules make themselves global
}

bool ScriptState::IsInUse() const { return core->callDepth > 0; }

void ScriptState::CollectGarbage() { lua_gc(core->running, LUA_GCCOLLECT, 0); }

}  // namespace engine
