// Which libraries scripts get, and what a stranger's text sees of them.
#include <array>

#include "engine/base/Text.h"
#include "engine/script/ScriptCore.h"
#include "engine/script/ScriptSupport.h"

namespace engine {

namespace {

ScriptCore& CoreOf(lua_State* L) { return *static_cast<ScriptCore*>(lua_touserdata(L, lua_upvalueindex(1))); }

void Open(lua_State* L, lua_CFunction open, const char* name) {
    lua_pushcfunction(L, open);
    lua_pushstring(L, name);
    lua_call(L, 1, 0);
}

/// Takes a library away again: from the globals and from what `require` finds.
void Forget(lua_State* L, const char* name) {
    lua_pushnil(L);
    lua_setglobal(L, name);
    lua_getfield(L, LUA_REGISTRYINDEX, "_LOADED");
    lua_pushnil(L);
    lua_setfield(L, -2, name);
    lua_pop(L, 1);
}

void RemoveMembers(lua_State* L, const char* library, std::initializer_list<const char*> names) {
    lua_getglobal(L, library);
    for (const char* name : names) {
        lua_pushnil(L);
        lua_setfield(L, -2, name);
    }
    lua_pop(L, 1);
}

int Print(lua_State* L) {
    return GuardedForLua(L, CoreOf(L), [&] {
        std::string line;
        for (int i = 1; i <= lua_gettop(L); ++i) line += (i > 1 ? "\t" : "") + CoreOf(L).Describe(L, i);
        Log::Info(line);
        return 0;
    });
}

/// load(text or function that gives pieces, name, mode (always text), environment)
int LoadText(lua_State* L) {
    std::string source;
    if (lua_isstring(L, 1)) {
        size_t length;
        const char* text = lua_tolstring(L, 1, &length);
        source.assign(text, length);
    } else {
        luaL_checktype(L, 1, LUA_TFUNCTION);
        for (;;) {
            lua_pushvalue(L, 1);
            lua_call(L, 0, 1);
            size_t length = 0;
            const char* piece = lua_tolstring(L, -1, &length);
            if (!piece || length == 0) break;
            source.append(piece, length);
            lua_pop(L, 1);
        }
    }
    const char* name = lua_isstring(L, 2) ? lua_tostring(L, 2) : source.c_str();
    if (luaL_loadbufferx(L, source.data(), source.size(), name, "t") != 0) {
        lua_pushnil(L);
        lua_insert(L, -2);
        return 2;
    }
    if (lua_istable(L, 4)) {
        lua_pushvalue(L, 4);
        lua_setfenv(L, -2);
    }
    return 1;
}

int RequireModule(lua_State* L) {
    return GuardedForLua(L, CoreOf(L), [&] {
        if (!lua_isstring(L, 1)) throw Error("require wants the name of a module");
        CoreOf(L).Require(lua_tostring(L, 1));
        return 1;
    });
}

/// Globals as a stranger's text sees them. Upvalues: core, hidden names.
int FindForStrangers(lua_State* L) {
    lua_pushvalue(L, 2);
    lua_rawget(L, lua_upvalueindex(2));
    if (!lua_isnil(L, -1)) return 0;
    lua_pushvalue(L, 2);
    lua_gettable(L, LUA_GLOBALSINDEX);
    return 1;
}
}  // namespace

std::string ScriptCore::Describe(lua_State* L, int index) {
    lua_getglobal(L, "tostring");
    lua_pushvalue(L, index);
    lua_call(L, 1, 1);
    std::string text = lua_tostring(L, -1) ? lua_tostring(L, -1) : "";
    lua_pop(L, 1);
    return text;
}

void ScriptCore::Load(lua_State* L, const std::string& source, const std::string& chunkName) {
    if (luaL_loadbufferx(L, source.data(), source.size(), ("=" + chunkName).c_str(), "t") == 0) return;
    std::string message = lua_tostring(L, -1);
    lua_pop(L, 1);
    throw Error(std::move(message));
}

void ScriptCore::OpenLibraries() {
    lua_State* L = main;
    Open(L, luaopen_base, "");
    Open(L, luaopen_table, "table");
    Open(L, luaopen_string, "string");
    Open(L, luaopen_math, "math");
    Open(L, luaopen_bit, "bit");
    Open(L, luaopen_os, "os");
    Open(L, luaopen_jit, "jit");  // switches the compiler on
    Forget(L, "jit");
    for (const char* name : {"jit.util", "jit.opt", "jit.profile"}) Forget(L, name);

    // Opened here once: a literal such as 1LL would else open it in reach of `require`.
    lua_pushcfunction(L, luaopen_ffi);
    lua_call(L, 0, 1);
    Forget(L, "ffi");
    lua_pushvalue(L, -1);
    luaL_ref(L, LUA_REGISTRYINDEX);  // long integers need what only this table keeps
    Load(L,
         "local long = (...).typeof('int64_t') return function(high, low) return long(high) * 4294967296LL + low end",
         "long");
    lua_insert(L, -2);
    lua_call(L, 1, 1);
    makeLongInteger = luaL_ref(L, LUA_REGISTRYINDEX);

    for (const char* name : {"dofile", "loadfile", "gcinfo", "newproxy", "module"}) {
        lua_pushnil(L);
        lua_setglobal(L, name);
    }
    RemoveMembers(L, "string", {"dump"});
    RemoveMembers(L, "os", {"execute", "remove", "rename", "exit", "getenv", "tmpname", "setlocale"});

    lua_pushcfunction(L, LoadText);
    lua_setglobal(L, "load");
    lua_pushcfunction(L, LoadText);
    lua_setglobal(L, "loadstring");
    for (auto [name, function] : {std::pair("print", &Print), std::pair("require", &RequireModule)}) {
        lua_pushlightuserdata(L, this);
        lua_pushcclosure(L, function, 1);
        lua_setglobal(L, name);
    }

    lua_newtable(L);  // package
    lua_getfield(L, LUA_REGISTRYINDEX, "_LOADED");
    lua_setfield(L, -2, "loaded");
    lua_newtable(L);
    lua_setfield(L, -2, "preload");
    lua_setglobal(L, "package");

    lua_pushliteral(L, "");  // all texts share one metatable, whose table is the string library
    lua_getmetatable(L, -1);
    lua_pushboolean(L, false);
    lua_setfield(L, -2, "__metatable");
    lua_pop(L, 2);

    lua_newtable(L);
    lua_newtable(L);
    lua_pushliteral(L, "v");
    lua_setfield(L, -2, "__mode");
    lua_setmetatable(L, -2);
    known = luaL_ref(L, LUA_REGISTRYINDEX);

    PrepareContainers();
    Load(L, scriptSupport, "support");
    lua_getglobal(L, "TakeEntries");
    lua_call(L, 1, valueTableCount);
    for (int kind = valueTableCount - 1; kind >= 0; --kind) {
        valueTables[kind] = lua_topointer(L, -1);
        valueTableReferences[kind] = luaL_ref(L, LUA_REGISTRYINDEX);
    }
    lua_pushnil(L);
    lua_setglobal(L, "TakeEntries");
    PrepareClasses();
    OpenStrangersSpace();
}

void ScriptCore::OpenStrangersSpace() {
    lua_State* L = main;
    lua_newtable(L);
    int hidden = lua_gettop(L);
    for (const char* name :
         {"_G", "require", "package", "load", "loadstring", "getfenv", "setfenv", "collectgarbage", "jit", "ffi"}) {
        lua_pushboolean(L, true);
        lua_setfield(L, hidden, name);
    }
    lua_newtable(L);
    int space = lua_gettop(L);
    for (const char* library : {"table", "string", "math", "bit", "coroutine", "os"}) {  // copies: ours must not change
        lua_newtable(L);
        lua_getglobal(L, library);
        for (lua_pushnil(L); lua_next(L, -2);) {
            lua_pushvalue(L, -2);
            lua_insert(L, -2);
            lua_rawset(L, -5);
        }
        lua_pop(L, 1);
        lua_setfield(L, space, library);
    }
    lua_newtable(L);
    lua_pushlightuserdata(L, this);
    lua_pushvalue(L, hidden);
    lua_pushcclosure(L, FindForStrangers, 2);
    lua_setfield(L, -2, "__index");
    lua_pushboolean(L, false);
    lua_setfield(L, -2, "__metatable");
    lua_setmetatable(L, space);
    strangersSpace = luaL_ref(L, LUA_REGISTRYINDEX);
    hiddenFromStrangers = luaL_ref(L, LUA_REGISTRYINDEX);
}

void ScriptCore::Require(const std::string& module) {
    lua_State* L = running;
    if (!lua_checkstack(L, 12)) throw Error("the script stack is full");
    lua_getfield(L, LUA_REGISTRYINDEX, "_LOADED");
    int loaded = lua_gettop(L);
    lua_getfield(L, loaded, module.c_str());
    if (!lua_isnil(L, -1)) return lua_remove(L, loaded);
    lua_pop(L, 1);

    lua_getglobal(L, "package");
    lua_getfield(L, -1, "preload");
    lua_getfield(L, -1, module.c_str());
    lua_replace(L, loaded + 1);
    lua_settop(L, loaded + 1);
    if (!lua_isfunction(L, -1)) {
        lua_settop(L, loaded - 1);
        auto source = loader ? loader(module) : std::nullopt;
        if (!source) throw Error("module '" + module + "' not found");
        Load(L, *source, module);
        lua_getfield(L, LUA_REGISTRYINDEX, "_LOADED");
        lua_insert(L, loaded);
    }
    lua_pushstring(L, module.c_str());
    int results = 0;
    try {
        results = CallFunction(L, 1);
    } catch (...) {
        lua_settop(L, loaded - 1);
        throw;
    }
    lua_settop(L, loaded + (results > 0));
    if (results == 0 || lua_isnil(L, -1)) {
        lua_settop(L, loaded);
        lua_getfield(L, loaded, module.c_str());  // the module may have stored itself
        if (lua_isnil(L, -1)) {
            lua_pop(L, 1);
            lua_pushboolean(L, true);
        }
    }
    lua_pushvalue(L, -1);
    lua_setfield(L, loaded, module.c_str());
    lua_remove(L, loaded);
}

}  // namespace engine
