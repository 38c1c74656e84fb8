// Which libraries scripts get.
#include <pthread.h>

#include "engine/base/Text.h"
#include "engine/script/ScriptCore.h"
#include "engine/script/ScriptSupport.h"

namespace engine {

namespace {

// Only for closures whose first upvalue is the core as light userdata, as OpenLibraries makes for
// Print and RequireModule. With another closure the cast would read something else.
ScriptCore& CoreOf(lua_State* L) { return *static_cast<ScriptCore*>(lua_touserdata(L, lua_upvalueindex(1))); }

// An open function gets the library's name as its argument, as Lua's own loader would call it, and
// what it returns is dropped. An error goes on to the protected call around OpenLibraries.
void Open(lua_State* L, lua_CFunction open, const char* name) {
    lua_pushcfunction(L, open);
    lua_pushstring(L, name);
    lua_call(L, 1, 0);
}

/// Takes a library away again: from the globals and from what `require` finds.
void Forget(lua_State* L, const char* name) {
    lua_pushnil(L);
    lua_setglobal(L, name);
    // Require looks in this same registry table first, so a library left here would still be found
    // after its global is gone.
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
        // Describe leaves the stack as it found it, so lua_gettop stays the number of arguments.
        // print(1, nil, "a") logs the three texts with a tab between them.
        for (int i = 1; i <= lua_gettop(L); ++i) line += (i > 1 ? "\t" : "") + CoreOf(L).Describe(L, i);
        Log::Info(line);
        return 0;
    });
}

/// load(text or function that gives pieces, name, mode (always text), environment)
int LoadText(lua_State* L) {
    std::string source;
    // True for a number as well, which lua_tolstring then turns into text.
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
            // Nil or an empty text ends the pieces: "ab", "cd", nil makes "abcd". The last piece
            // stays on the stack, which does no harm, as only the top values are returned.
            if (!piece || length == 0) break;
            source.append(piece, length);
            lua_pop(L, 1);
        }
    }
    const char* name = lua_isstring(L, 2) ? lua_tostring(L, 2) : source.c_str();
    // Mode "t" refuses bytecode whatever mode the caller asked for, since argument 3 is not read.
    if (luaL_loadbufferx(L, source.data(), source.size(), name, "t") != 0) {
        // A text that doesn't compile is no Lua error here: the caller gets nil and the message,
        // so nil has to go beneath it.
        lua_pushnil(L);
        lua_insert(L, -2);
        return 2;
    }
    // Without a table the new function keeps the usual globals. lua_setfenv pops the table and
    // leaves the function on top to be returned.
    if (lua_istable(L, 4)) {
        lua_pushvalue(L, 4);
        lua_setfenv(L, -2);
    }
    return 1;
}

int RequireModule(lua_State* L) {
    return GuardedForLua(L, CoreOf(L), [&] {
        if (!lua_isstring(L, 1)) throw Error("require wants the name of a module");
        // Require leaves exactly one value on the stack of the core's running thread, and that is
        // the result.
        CoreOf(L).Require(lua_tostring(L, 1));
        return 1;
    });
}

/// Calls the library's function that is the upvalue: one that calls scripts in turn, and so itself without end.
int CallWithRoom(lua_State* L) {
    if (!ScriptCore::HasStackRoom()) return luaL_error(L, "calls nest too deep");
    lua_pushvalue(L, lua_upvalueindex(1));
    lua_insert(L, 1);
    // The library's function now lies under its arguments: with three arguments the top is 4, so 3
    // are passed. The call consumes them all, and what remains is results only.
    lua_call(L, lua_gettop(L) - 1, LUA_MULTRET);
    return lua_gettop(L);
}

// The function that coroutine.wrap returns is what resumes the coroutine, so the check goes around
// that one and not around wrap itself. It becomes the upvalue CallWithRoom calls.
int WrapCoroutine(lua_State* L) {
    lua_pushvalue(L, lua_upvalueindex(1));
    lua_pushvalue(L, 1);
    lua_call(L, 1, 1);
    lua_pushcclosure(L, CallWithRoom, 1);
    return 1;
}

/// Puts `function` in the place of a library's function, which becomes its upvalue.
void Replace(lua_State* L, const char* library, const char* name, lua_CFunction function) {
    lua_getglobal(L, library);
    lua_getfield(L, -1, name);
    lua_pushcclosure(L, function, 1);
    lua_setfield(L, -2, name);
    lua_pop(L, 1);
}
}  // namespace

// Goes through the global `tostring`, so a `__tostring` of the value is heard and may run script
// code. The index must count from the bottom, since `tostring` is pushed before it is used.
std::string ScriptCore::Describe(lua_State* L, int index) {
    lua_getglobal(L, "tostring");
    lua_pushvalue(L, index);
    lua_call(L, 1, 1);
    std::string text = lua_tostring(L, -1) ? lua_tostring(L, -1) : "";
    lua_pop(L, 1);
    return text;
}

// Tells whether the C stack has room for another nested call. The bound is worked out once, on the
// thread that asks first, and holds for that thread only. A stack of 1 MB leaves scripts 512 KB,
// one of 16 MB leaves them 4 MB.
bool ScriptCore::HasStackRoom() {
    static const char* const end = [] {  // half of what there is, and 4 MB at most: the program wants the rest
        pthread_attr_t attributes;
        void* lowest = nullptr;
        size_t size = 0;
        pthread_getattr_np(pthread_self(), &attributes);
        pthread_attr_getstack(&attributes, &lowest, &size);
        pthread_attr_destroy(&attributes);
        return static_cast<char*>(lowest) + size - std::min(size / 2, size_t(4) << 20);
    }();
    // The stack grows towards lower addresses, so there is room while this frame lies above the
    // bound.
    return static_cast<char*>(__builtin_frame_address(0)) > end;
}

// Leaves the compiled function on the stack, or throws and leaves the stack as it was. The "="
// makes Lua show the chunk name as it stands in messages.
void ScriptCore::Load(lua_State* L, const std::string& source, const std::string& chunkName) {
    if (luaL_loadbufferx(L, source.data(), source.size(), ("=" + chunkName).c_str(), "t") == 0) return;
    // Copied before the pop, after which Lua may collect the text.
    std::string message = lua_tostring(L, -1);
    lua_pop(L, 1);
    throw Error(std::move(message));
}

void ScriptCore::OpenLibraries() {
    lua_State* L = main;
    // Brings the coroutine library too, which the replacements further down need.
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
    // luaL_ref pops this copy; the table itself stays on the stack as the argument for the chunk
    // below.
    lua_pushvalue(L, -1);
    luaL_ref(L, LUA_REGISTRYINDEX);  // long integers need what only this table keeps
    // A Lua number holds whole numbers exactly only up to 2^53, so a 64-bit one comes in two
    // halves: high 1 and low 5 give 4294967301, high -1 and low 4294967295 give -1.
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
    // What stays is clock, date, difftime and time.
    RemoveMembers(L, "os", {"execute", "remove", "rename", "exit", "getenv", "tmpname", "setlocale"});

    lua_pushcfunction(L, LoadText);
    lua_setglobal(L, "load");
    lua_pushcfunction(L, LoadText);
    lua_setglobal(L, "loadstring");
    for (auto [name, function] : {std::pair("print", &Print), std::pair("require", &RequireModule)}) {
        // The upvalue that CoreOf reads.
        lua_pushlightuserdata(L, this);
        lua_pushcclosure(L, function, 1);
        lua_setglobal(L, name);
    }

    // Stands in for Lua's package library, which is not opened. `loaded` is the very table Require
    // uses, so a script that writes to it changes what `require` finds.
    lua_newtable(L);  // package
    lua_getfield(L, LUA_REGISTRYINDEX, "_LOADED");
    lua_setfield(L, -2, "loaded");
    lua_newtable(L);
    lua_setfield(L, -2, "preload");
    lua_setglobal(L, "package");

    // These three call scripts from C. They are replaced before OpenStrangersSpace copies the
    // library tables, so the copies have the check as well.
    Replace(L, "string", "gsub", CallWithRoom);
    Replace(L, "coroutine", "resume", CallWithRoom);
    Replace(L, "coroutine", "wrap", WrapCoroutine);

    lua_pushliteral(L, "");  // all texts share one metatable, whose table is the string library
    lua_getmetatable(L, -1);
    lua_pushboolean(L, false);
    // getmetatable("") now gives scripts false, so they can't reach the table whose `__index`
    // ChangeTurn swaps.
    lua_setfield(L, -2, "__metatable");
    textMetatable = luaL_ref(L, LUA_REGISTRYINDEX);
    lua_getglobal(L, "string");
    ourStrings = luaL_ref(L, LUA_REGISTRYINDEX);
    lua_pop(L, 1);

    lua_newtable(L);
    lua_newtable(L);
    // Weak values: being listed here keeps nothing from being collected.
    lua_pushliteral(L, "v");
    lua_setfield(L, -2, "__mode");
    lua_setmetatable(L, -2);
    known = luaL_ref(L, LUA_REGISTRYINDEX);

    PrepareContainers();
    Load(L, scriptSupport, "support");
    // The chunk takes the function as its argument and `each` holds on to it, so the global can go
    // afterwards.
    lua_getglobal(L, "TakeEntries");
    lua_call(L, 1, valueTableCount);
    // The last metatable lies on top, so the kinds are filled downwards and 0 gets the first, that
    // of Vector2. The reference keeps each table alive, so its address stays good for comparing.
    for (int kind = valueTableCount - 1; kind >= 0; --kind) {
        valueTables[kind] = lua_topointer(L, -1);
        valueTableReferences[kind] = luaL_ref(L, LUA_REGISTRYINDEX);
    }
    lua_pushnil(L);
    lua_setglobal(L, "TakeEntries");
    PrepareClasses();
    // Comes last because it copies libraries and globals as they are at this moment.
    OpenStrangersSpace();
}

// Leaves one value on the running stack, or throws with the stack as it was. A stored result comes
// first, then a function in package.preload, then the loader's text.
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
    // The entry takes the place of `package`, right above the table of loaded modules, and the
    // next line drops `preload`.
    lua_replace(L, loaded + 1);
    lua_settop(L, loaded + 1);
    if (!lua_isfunction(L, -1)) {
        lua_settop(L, loaded - 1);
        auto source = loader ? loader(module) : std::nullopt;
        if (!source) throw Error("module '" + module + "' not found");
        Load(L, *source, module);
        lua_getfield(L, LUA_REGISTRYINDEX, "_LOADED");
        // Puts the table back under the chunk, so both ways go on with the same stack: table, then
        // function.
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
    // Keeps the first result only: of three, two are cut off.
    lua_settop(L, loaded + (results > 0));
    if (results == 0 || lua_isnil(L, -1)) {
        lua_settop(L, loaded);
        lua_getfield(L, loaded, module.c_str());  // the module may have stored itself
        if (lua_isnil(L, -1)) {
            lua_pop(L, 1);
            // Something other than nil must be stored, or the next `require` would run the module
            // again. A module that returns false keeps its false.
            lua_pushboolean(L, true);
        }
    }
    lua_pushvalue(L, -1);
    lua_setfield(L, loaded, module.c_str());
    lua_remove(L, loaded);
}

}  // namespace engine
