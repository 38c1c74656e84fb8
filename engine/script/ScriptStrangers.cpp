// Text that somebody else wrote runs in a space of its own, and under limits: steps, memory, time and log lines. What it
// calls of the program or of our scripts is our turn again and always comes to its end; then its own lines may be over.
#include <algorithm>

#include "engine/platform/DeviceReadings.h"
#include "engine/script/ScriptCore.h"
#include "engine/script/ScriptSupport.h"

namespace engine {

namespace {

constexpr int64_t mostSteps = 1'000'000, mostBytes = 256 << 20, mostPatternWork = 10'000'000;
constexpr auto mostTime = std::chrono::seconds(3);
constexpr int stepsAtOnce = 100, stepsOfCall = 20;  ///< the count of steps begins anew after each call of ours

ScriptCore* current = nullptr;  ///< whose strangers run; a hook is told nothing of its own

void CountSteps(lua_State* L, lua_Debug*) {
    StrangersLimits& left = current->strangers;
    left.steps -= stepsAtOnce;
    if (left.steps > 0 && std::chrono::steady_clock::now() < left.end) return;
    left.steps = 0;
    lua_sethook(L, CountSteps, LUA_MASKCOUNT, 1);  // whoever catches this error meets the next one at once
    luaL_error(L, "a text from outside took too much time or memory");
}

void* Allocate(void* core, void* block, size_t oldSize, size_t newSize) {
    auto& self = *static_cast<ScriptCore*>(core);
    int64_t more = int64_t(newSize) - int64_t(oldSize);
    if (more > 0 && more > self.strangers.bytes) return nullptr;
    self.strangers.bytes -= more;
    return self.allocate(self.allocator, block, oldSize, newSize);
}

/// Calls a function of ours with our rights. Upvalue: core.
int CallOurs(lua_State* L) {
    auto& core = *static_cast<ScriptCore*>(lua_touserdata(L, lua_upvalueindex(1)));
    int status;
    {
        ScriptTurn turn(core, L, false);
        status = lua_pcall(L, lua_gettop(L) - 1, LUA_MULTRET, 0);
    }
    return status == 0 ? lua_gettop(L) : lua_error(L);
}

/// A pattern may be compared whole at every place, with every length of every repetition. Upvalue: the library's function.
int MatchWithinLimits(lua_State* L) {
    size_t length = 0, patternLength = 0;
    luaL_checklstring(L, 1, &length);
    const char* pattern = luaL_checklstring(L, 2, &patternLength);
    double work = double(length) * double(std::max<size_t>(patternLength, 1));
    for (char c : std::string_view(pattern, patternLength)) {
        if (c == '*' || c == '+' || c == '-') work *= double(length);
        if (c == '?') work *= 2;
    }
    if (work > mostPatternWork) return luaL_error(L, "this pattern is too much work for so long a text");
    lua_pushvalue(L, lua_upvalueindex(1));
    lua_insert(L, 1);
    lua_call(L, lua_gettop(L) - 1, LUA_MULTRET);
    return lua_gettop(L);
}

/// Whether a table is a class or a small value, whatever it says of itself. Upvalue: core.
int IsOfProgram(lua_State* L) {
    auto& core = *static_cast<ScriptCore*>(lua_touserdata(L, lua_upvalueindex(1)));
    const void* metatable = lua_getmetatable(L, 1) ? lua_topointer(L, -1) : nullptr;
    lua_pushboolean(L, core.classTables.contains(metatable) ||
                           std::find(std::begin(core.valueTables), std::end(core.valueTables), metatable) !=
                               std::end(core.valueTables));
    return 1;
}

int MakeMatcher(lua_State* L) {
    lua_pushcclosure(L, MatchWithinLimits, 1);
    return 1;
}

}  // namespace

void ScriptCore::OpenStrangersSpace() {
    lua_State* L = main;
    allocate = lua_getallocf(L, &allocator);
    Load(L, strangersSupport, "strangers");
    lua_pushlightuserdata(L, this);
    lua_pushcclosure(L, CallOurs, 1);
    lua_pushcfunction(L, MakeMatcher);
    lua_pushlightuserdata(L, this);
    lua_pushcclosure(L, IsOfProgram, 1);
    lua_call(L, 3, 3);
    strangersStrings = luaL_ref(L, LUA_REGISTRYINDEX);
    hiddenFromStrangers = luaL_ref(L, LUA_REGISTRYINDEX);
    strangersAddress = lua_topointer(L, -1);
    strangersSpace = luaL_ref(L, LUA_REGISTRYINDEX);
}

bool ScriptCore::IsStrangers(lua_State* L, int function) const {
    if (!hasStrangers) return false;
    lua_getfenv(L, function);
    bool isTheirs = lua_topointer(L, -1) == strangersAddress;
    lua_pop(L, 1);
    return isTheirs;
}

void ScriptCore::ChargeStrangers(size_t bytes) {
    strangers.bytes -= int64_t(bytes);
    if (strangers.bytes < 0) throw Error("a text from outside wants too much memory");
}

void ScriptCore::ChangeTurn(lua_State* L, bool toStrangers) {
    if (!lua_checkstack(L, 3)) throw Error("the script stack is full");
    isStrangersTurn = toStrangers;
    luaJIT_setmode(main, 0, LUAJIT_MODE_ENGINE | (toStrangers ? LUAJIT_MODE_OFF : LUAJIT_MODE_ON));
    if (toStrangers) {
        current = this;
        strangers.steps -= stepsOfCall;
        // What our side makes for them counts as well, such as copies of objects.
        bool isFull = DeviceReadings::Current().UsedMemory() > strangers.mostMemory;
        if (isFull || std::chrono::steady_clock::now() >= strangers.end) strangers.steps = 0;
        lua_sethook(main, CountSteps, LUA_MASKCOUNT, strangers.steps > 0 ? stepsAtOnce : 1);
        lua_setallocf(main, Allocate, this);
    } else {
        lua_sethook(main, nullptr, 0, 0);
        lua_setallocf(main, allocate, allocator);
    }
    lua_rawgeti(L, LUA_REGISTRYINDEX, textMetatable);
    lua_rawgeti(L, LUA_REGISTRYINDEX, toStrangers ? strangersStrings : ourStrings);
    lua_setfield(L, -2, "__index");
    lua_pop(L, 1);
}

ScriptTurn::ScriptTurn(ScriptCore& core, lua_State* L, bool isStrangers)
    : core(core), L(L), before(core.isStrangersTurn) {
    if (isStrangers == before) return;
    if (isStrangers && core.strangersCalls++ == 0) {
        core.strangers = {mostSteps, mostBytes, DeviceReadings::Current().UsedMemory() + mostBytes,
                          std::chrono::steady_clock::now() + mostTime};
        Log::SetAllowance(&core.strangersLog);
    }
    core.ChangeTurn(L, isStrangers);
}

ScriptTurn::~ScriptTurn() {
    if (core.isStrangersTurn == before) return;
    if (!before && --core.strangersCalls == 0) Log::SetAllowance(nullptr);
    core.ChangeTurn(L, before);
}

}  // namespace engine
