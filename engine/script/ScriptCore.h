// What the files of the script runtime share. Only they include this.
#pragma once

#include <chrono>
#include <functional>
#include <lua.hpp>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/classes/ClassInfo.h"

namespace engine {

struct ScriptCore;

/// How engine objects, records and containers lie in Lua.
struct ScriptHolder {
    const void* mark;  ///< tells our userdata from those of other modules
    Value value;
    static const char ourMark;
    static int End(lua_State* L);  ///< when Lua drops it
};

/// All operations of one name that a class and its bases offer.
struct ScriptOperations {
    ScriptCore* core;
    const ClassInfo* type;
    std::string name;
    std::vector<const OperationInfo*> candidates;  ///< own ones before those of bases, then the fewest parameters
    bool onObjects;                                ///< called with a colon; else on the class itself

    int Call(lua_State* L) const;  ///< pushes the result; throws
    const OperationInfo* Choose(std::span<const Value> arguments) const;
    std::string FullName() const { return type->name + "." + name; }
    [[noreturn]] void ExplainWrongKind(const OperationInfo* chosen, std::span<const Value> arguments,
                                       const char* reason) const;
};

/// What the lines of a text from outside may still use up.
struct StrangersLimits {
    int64_t steps = 0, bytes = 0;
    int64_t mostMemory = 0;  ///< bytes, of the whole program
    std::chrono::steady_clock::time_point end;
};

struct ScriptCore : std::enable_shared_from_this<ScriptCore> {
    lua_State* main = nullptr;     ///< null once closed
    lua_State* running = nullptr;  ///< the coroutine that called into the program, or `main`
    int callDepth = 0;             ///< scripts on the call stack
    static constexpr int mostCalls = 100;
    std::function<std::optional<std::string>(const std::string& name)> loader;

    // between Lua and the program (ScriptValues.cpp)
    void Push(lua_State* L, const Value& value);
    Value Read(lua_State* L, int index);
    /// Pops the function and calls it; results stay on the stack. Script errors are thrown, with the stack restored.
    int CallFunction(lua_State* L, int argumentCount);
    std::vector<Value> TakeResults(lua_State* L, int count);
    static ScriptHolder* HolderAt(lua_State* L, int index);  ///< null for anything else

    // classes (ScriptClasses.cpp)
    void PushMetatable(lua_State* L, const ClassInfo& type);
    void PushClass(lua_State* L, const ClassInfo& type);
    void PrepareClasses();     ///< globals that are missing are looked up among the classes
    void PrepareContainers();  ///< lists, maps and events

    // libraries (ScriptLibraries.cpp)
    void OpenLibraries();
    static bool HasStackRoom();               ///< for scripts that call themselves through the program's own stack
    void Require(const std::string& module);  ///< leaves the module's result on the running stack
    void Load(lua_State* L, const std::string& source, const std::string& chunkName);  ///< leaves the chunk; text only
    std::string Describe(lua_State* L, int index);

    enum ValueTable { vector2, vector3, vector4, quaternion, color, rect, valueTableCount };
    const void* valueTables[valueTableCount] = {};  ///< metatables of small values
    int valueTableReferences[valueTableCount] = {};
    int known = LUA_NOREF;  ///< what is already in Lua, by instance id or address; weak
    int containerTable = LUA_NOREF;
    int makeLongInteger = LUA_NOREF;
    std::unordered_map<const ClassInfo*, int> metatables;
    std::unordered_map<const void*, const ClassInfo*> classTables;  ///< by the address of their metatable
    std::vector<std::unique_ptr<ScriptOperations>> operations;

    // text from outside (ScriptStrangers.cpp)
    void OpenStrangersSpace();
    bool IsStrangers(lua_State* L, int function) const;  ///< it came with such a text
    void ChargeStrangers(size_t bytes);                  ///< throws when they have used up their memory
    void ChangeTurn(lua_State* L, bool toStrangers);

    bool hasStrangers = false;     ///< there was such a text
    bool isStrangersTurn = false;  ///< its lines run, not ours
    int strangersCalls = 0;        ///< of it on the call stack
    StrangersLimits strangers;
    int64_t strangersLog = 256 << 10;  ///< bytes that they may still write into logs, ever
    int strangersSpace = LUA_NOREF, hiddenFromStrangers = LUA_NOREF;
    const void* strangersAddress = nullptr;
    int textMetatable = LUA_NOREF, ourStrings = LUA_NOREF, strangersStrings = LUA_NOREF;
    lua_Alloc allocate = nullptr;
    void* allocator = nullptr;
};

/// Whose lines run from here to the end of the block.
class ScriptTurn {
public:
    ScriptTurn(ScriptCore& core, lua_State* L, bool isStrangers);
    ~ScriptTurn();

private:
    ScriptCore& core;
    lua_State* L;
    bool before;
};

/// Remembers which coroutine called into the program for the time of the call.
class ScriptEntry {
public:
    ScriptEntry(ScriptCore& core, lua_State* L) : core(core), before(core.running), turn(core, L, false) {
        core.running = L;
    }
    ~ScriptEntry() { core.running = before; }

private:
    ScriptCore& core;
    lua_State* before;
    ScriptTurn turn;
};

/// Runs `call`, which gives the number of results, as a function called by Lua: errors of the program become Lua errors.
template <class Call>
int GuardedForLua(lua_State* L, ScriptCore& core, Call&& call) {
    try {
        ScriptEntry entry(core, L);
        return call();
    } catch (const std::exception& error) {
        luaL_where(L, 1);
        lua_pushstring(L, error.what());
        lua_concat(L, 2);
    }
    return lua_error(L);
}

/// A function, table or coroutine in Lua that the program holds on to.
class ScriptReference final : public ScriptValue {
public:
    ScriptReference(ScriptCore& core, lua_State* L, int index);
    ~ScriptReference() override { Release(); }

    bool IsFunction() const override { return isFunction; }
    std::vector<Value> CallForAll(std::span<const Value> arguments) override;
    bool Equals(const ScriptValue& other) const override { return Identity() && Identity() == other.Identity(); }
    const void* Identity() const override { return IsGone() ? nullptr : identity; }
    bool IsGone() const override { return reference == LUA_NOREF || !core->main; }
    void Release() override;

    size_t Length() const override;
    Value Get(const Value& key) const override;
    void Set(const Value& key, const Value& value) override;

    void PushOn(lua_State* L) const { lua_rawgeti(L, LUA_REGISTRYINDEX, reference); }
    ScriptCore& Core() const { return *core; }

private:
    std::shared_ptr<ScriptCore> core;
    int reference;
    const void* identity;
    bool isFunction, isTable;  ///< neither: a coroutine
};

}  // namespace engine
