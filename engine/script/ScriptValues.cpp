/*
 * Carries values between C++ and Lua. Push turns one Value into one Lua value, Read does the
 * reverse, and ScriptReference keeps a Lua value in the registry so that the program can call,
 * read or change it later. Small math values cross as tables known by their metatable, while
 * objects, records and containers cross as userdata that hold a whole Value. A call needs the
 * function and then its arguments on the stack; CallFunction leaves the results there, and
 * TakeResults must then read and remove them.
 */
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/script/ScriptCore.h"

namespace engine {

// Only the address counts, not the 0: HolderAt compares it with the mark in a userdata to tell a
// ScriptHolder from a block of some other module.
const char ScriptHolder::ourMark = 0;

namespace {
constexpr int cdataType = 10;                      ///< LuaJIT's type number of 64-bit integers
constexpr double exactLimit = 9007199254740992.0;  ///< whole numbers beyond it are not exact as Lua numbers

/// The fields of the small values, in the order of ScriptCore::ValueTable.
constexpr const char* valueFields[][5] = {{"x", "y"},           {"x", "y", "z"},      {"x", "y", "z", "w"},
                                          {"x", "y", "z", "w"}, {"r", "g", "b", "a"}, {"x", "y", "width", "height"}};

// Position alone joins a number to its name, so `numbers` must follow the row of this kind in
// valueFields: {1, 2} for vector2 gives x = 1, y = 2.
void PushFields(ScriptCore& core, lua_State* L, ScriptCore::ValueTable kind, std::initializer_list<float> numbers) {
    lua_createtable(L, 0, int(numbers.size()));
    int at = 0;
    for (float number : numbers) {
        lua_pushnumber(L, number);
        lua_setfield(L, -2, valueFields[kind][at++]);
    }
    // Read knows the kind by the metatable, not by the field names; a plain table with x and y
    // comes back as a ScriptReference.
    lua_rawgeti(L, LUA_REGISTRYINDEX, core.valueTableReferences[kind]);
    lua_setmetatable(L, -2);
}

// A missing field, or one that is no number, gives 0, because lua_tonumber does. A string such as
// "2" counts as 2.
float FieldAt(lua_State* L, int index, const char* name) {
    lua_getfield(L, index, name);
    float number = float(lua_tonumber(L, -1));
    lua_pop(L, 1);
    return number;
}

Value ReadFields(lua_State* L, int index, ScriptCore::ValueTable kind) {
    auto field = [&](int at) { return FieldAt(L, index, valueFields[kind][at]); };
    switch (kind) {
        case ScriptCore::vector2: return Vector2{field(0), field(1)};
        case ScriptCore::vector3: return Vector3{field(0), field(1), field(2)};
        case ScriptCore::vector4: return Vector4{field(0), field(1), field(2), field(3)};
        case ScriptCore::quaternion: return Quaternion{field(0), field(1), field(2), field(3)};
        case ScriptCore::color: return Color{field(0), field(1), field(2), field(3)};
        default: return Rect{field(0), field(1), field(2), field(3)};
    }
}

void PushInteger(ScriptCore& core, lua_State* L, int64_t number) {
    if (double(number) <= exactLimit && double(number) >= -exactLimit) return lua_pushnumber(L, double(number));
    lua_rawgeti(L, LUA_REGISTRYINDEX, core.makeLongInteger);
    // Each half fits a Lua number exactly, and the shift leaves the sign in the high one. 2^60 + 5
    // is handed over as 268435456 and 5.
    lua_pushnumber(L, double(number >> 32));
    lua_pushnumber(L, double(uint32_t(number)));
    lua_call(L, 2, 1);
}

void PushHolder(ScriptCore& core, lua_State* L, const Value& value, const ClassInfo* type) {
    auto* holder = static_cast<ScriptHolder*>(lua_newuserdata(L, sizeof(ScriptHolder)));
    // Lua gives raw memory and runs no C++ destructor, so the holder is built in place here and
    // its Value has to be destroyed by ScriptHolder::End.
    new (holder) ScriptHolder{&ScriptHolder::ourMark, value};
    // Without a type the value is a container, and those share one metatable.
    if (type) core.PushMetatable(L, *type);
    else lua_rawgeti(L, LUA_REGISTRYINDEX, core.containerTable);
    lua_setmetatable(L, -2);
}

/// One object is one value in Lua, so that scripts can use it as a key.
void PushObject(ScriptCore& core, lua_State* L, const Value& value, Object& object) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, core.known);
    lua_rawgeti(L, -1, object.InstanceId());
    if (lua_isnil(L, -1)) {
        lua_pop(L, 1);
        PushHolder(core, L, value, &object.Class());
        // The copy goes into the `known` table under the instance id, where the next push of this
        // object finds the same userdata.
        lua_pushvalue(L, -1);
        lua_rawseti(L, -3, object.InstanceId());
    }
    lua_remove(L, -2);
}

// Looks the record up by its memory address. The address alone proves little, since a struct and
// its first member share one and freed memory is used again, so type, host and IsGone are compared
// before the old userdata is taken.
void PushRecord(ScriptCore& core, lua_State* L, const Value& value, const Record& record) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, core.known);
    lua_pushlightuserdata(L, record.object.get());
    lua_rawget(L, -2);
    if (auto* holder = ScriptCore::HolderAt(L, -1)) {
        auto* same = holder->value.As<Record>();
        if (same && same->type == record.type && !same->IsGone() && same->host == record.host) {
            // A shared_ptr with a use count of 0 points at memory without keeping it alive. The
            // userdata stays the same and only its Value is replaced, so scripts that already have
            // it gain the owner too.
            if (same->object.use_count() == 0 && record.object.use_count())
                holder->value = value;  // now it has an owner
            lua_remove(L, -2);
            return;
        }
    }
    // This is nil or a holder that no longer fits; in the second case lua_rawset below replaces
    // the entry.
    lua_pop(L, 1);
    PushHolder(core, L, value, record.type);
    lua_pushlightuserdata(L, record.object.get());
    lua_pushvalue(L, -2);
    lua_rawset(L, -4);
    lua_remove(L, -2);
}

// Runs as the message handler of lua_pcall, while the failed calls are still on the stack; after
// lua_pcall returns there would be nothing left to trace. An error value that is no string is
// first made one, by its __tostring or from its type name.
int AddTraceback(lua_State* L) {
    if (!lua_isstring(L, 1)) {
        if (!luaL_callmeta(L, 1, "__tostring")) lua_pushfstring(L, "(error value: %s)", luaL_typename(L, 1));
        lua_replace(L, 1);
        lua_settop(L, 1);
    }
    luaL_traceback(L, L, lua_tostring(L, 1), 1);
    return 1;
}
}  // namespace

// Clearing the mark makes HolderAt refuse this userdata from now on, so a second End does nothing
// and the destroyed Value is not reached through it.
int ScriptHolder::End(lua_State* L) {
    if (auto* holder = ScriptCore::HolderAt(L, 1)) {
        holder->mark = nullptr;
        holder->value.~Value();
    }
    return 0;
}

ScriptHolder* ScriptCore::HolderAt(lua_State* L, int index) {
    // The size is compared before the mark is read, since a smaller block of another module would
    // be read past its end.
    if (lua_type(L, index) != LUA_TUSERDATA || lua_objlen(L, index) != sizeof(ScriptHolder)) return nullptr;
    auto* holder = static_cast<ScriptHolder*>(lua_touserdata(L, index));
    return holder->mark == &ScriptHolder::ourMark ? holder : nullptr;
}

// Leaves exactly one value on the stack. Null objects, gone records and empty containers pointers
// become nil.
void ScriptCore::Push(lua_State* L, const Value& value) {
    if (!lua_checkstack(L, 12)) throw Error("the script stack is full");
    struct Pusher {
        ScriptCore& core;
        lua_State* L;
        const Value& value;
        void operator()(std::monostate) { lua_pushnil(L); }
        void operator()(bool v) { lua_pushboolean(L, v); }
        void operator()(int64_t v) { PushInteger(core, L, v); }
        void operator()(double v) { lua_pushnumber(L, v); }
        void operator()(const std::string& v) { lua_pushlstring(L, v.data(), v.size()); }
        void operator()(const Vector2& v) { PushFields(core, L, vector2, {v.x, v.y}); }
        void operator()(const Vector3& v) { PushFields(core, L, vector3, {v.x, v.y, v.z}); }
        void operator()(const Vector4& v) { PushFields(core, L, vector4, {v.x, v.y, v.z, v.w}); }
        void operator()(const Quaternion& v) { PushFields(core, L, quaternion, {v.x, v.y, v.z, v.w}); }
        void operator()(const Color& v) { PushFields(core, L, color, {v.r, v.g, v.b, v.a}); }
        void operator()(const Rect& v) { PushFields(core, L, rect, {v.x, v.y, v.width, v.height}); }
        void operator()(const Ref<Object>& v) {
            if (Object* object = v.Get()) PushObject(core, L, value, *object);
            else lua_pushnil(L);
        }
        void operator()(const Record& v) {
            if (v.IsGone()) lua_pushnil(L);
            else PushRecord(core, L, value, v);
        }
        void operator()(const std::shared_ptr<Container>& v) {
            if (v) PushHolder(core, L, value, nullptr);
            else lua_pushnil(L);
        }
        void operator()(const std::shared_ptr<ScriptValue>& v) {
            auto* reference = dynamic_cast<ScriptReference*>(v.get());
            // The reference is a number in the registry of its own core and would name some other
            // value in another one, so it is pushed as nil there.
            if (reference && !reference->IsGone() && &reference->Core() == &core) reference->PushOn(L);
            else lua_pushnil(L);
        }
    };
    std::visit(Pusher{*this, L, value}, value.data);
}

// Lua numbers come back as double, even those pushed from an int64_t: 5 returns as 5.0. Functions,
// and tables that are neither a small value nor a class, become references to the Lua value, not
// copies.
Value ScriptCore::Read(lua_State* L, int index) {
    switch (lua_type(L, index)) {
        case LUA_TNONE:
        case LUA_TNIL: return {};
        case LUA_TBOOLEAN: return bool(lua_toboolean(L, index));
        case LUA_TNUMBER: return double(lua_tonumber(L, index));
        case LUA_TSTRING: {
            size_t length;
            const char* text = lua_tolstring(L, index, &length);
            if (strangersCalls > 0) ChargeStrangers(length);
            return std::string(text, length);
        }
        case cdataType: return *static_cast<const int64_t*>(lua_topointer(L, index));
        case LUA_TUSERDATA:
            if (auto* holder = HolderAt(L, index)) return holder->value;
            throw Error("a value of another module cannot be handed to the program");
        case LUA_TTABLE:
            if (lua_getmetatable(L, index)) {
                const void* metatable = lua_topointer(L, -1);
                lua_pop(L, 1);
                for (int kind = 0; kind < valueTableCount; ++kind)
                    if (metatable == valueTables[kind]) return ReadFields(L, index, ValueTable(kind));
                // The table of a class stands for the class and is handed over as its name.
                if (auto found = classTables.find(metatable); found != classTables.end()) return found->second->name;
            }
            [[fallthrough]];
        default: return std::shared_ptr<ScriptValue>(std::make_shared<ScriptReference>(*this, L, index));
    }
}

// Expects the function below its arguments at the top of the stack: with 7 slots in use and 2
// arguments, it is in slot 5. Returns the number of results, which replace them from that slot on.
// On failure the stack is cut to below the function before Error is thrown.
int ScriptCore::CallFunction(lua_State* L, int argumentCount) {
    int function = lua_gettop(L) - argumentCount;
    if (callDepth >= mostCalls || !HasStackRoom()) {
        lua_settop(L, function - 1);
        throw Error("calls between scripts and the program nest too deep");
    }
    ScriptTurn turn(*this, L, IsStrangers(L, function));
    lua_pushcfunction(L, AddTraceback);
    // The handler takes the function's slot and moves the function and arguments up by one, so
    // `function` names the handler until lua_remove.
    lua_insert(L, function);
    lua_State* before = running;
    ++callDepth;
    int status = lua_pcall(L, argumentCount, LUA_MULTRET, function);
    // lua_pcall returns for a Lua error too, so the depth and the running thread are put back
    // before the status is looked at.
    --callDepth;
    running = before;
    lua_remove(L, function);
    if (status == 0) return lua_gettop(L) - function + 1;
    // Copied before the stack is cut, since Lua may collect the string once it is off the stack.
    std::string message = lua_tostring(L, -1) ? lua_tostring(L, -1) : "unknown error";
    lua_settop(L, function - 1);
    throw Error(std::move(message));
}

// Takes the top `count` slots, lowest first, so the results keep their order; a count of 0 leaves
// the stack as it is.
std::vector<Value> ScriptCore::TakeResults(lua_State* L, int count) {
    std::vector<Value> results;
    int first = lua_gettop(L) - count + 1;
    for (int i = 0; i < count; ++i) results.push_back(Read(L, first + i));
    lua_settop(L, first - 1);
    return results;
}

ScriptReference::ScriptReference(ScriptCore& core, lua_State* L, int index)
    : core(core.shared_from_this()),
      identity(lua_topointer(L, index)),
      isFunction(lua_isfunction(L, index)),
      isTable(lua_istable(L, index)) {
    // luaL_ref pops what it stores, so a copy is pushed and the caller's stack stays unchanged.
    // The registry entry keeps the value from being collected.
    lua_pushvalue(L, index);
    reference = luaL_ref(L, LUA_REGISTRYINDEX);
}

void ScriptReference::Release() {
    if (!IsGone()) luaL_unref(core->running, LUA_REGISTRYINDEX, reference);
    // luaL_unref ignores LUA_NOREF, so releasing again cannot free a slot that has since gone to
    // another value.
    reference = LUA_NOREF;
}

std::vector<Value> ScriptReference::CallForAll(std::span<const Value> arguments) {
    if (IsGone()) return {};
    lua_State* L = core->running;
    if (!lua_checkstack(L, int(arguments.size()) + 12)) throw Error("the script stack is full");
    // Function first, then the arguments in order: the layout that CallFunction counts back from.
    PushOn(L);
    for (const Value& argument : arguments) core->Push(L, argument);
    return core->TakeResults(L, core->CallFunction(L, int(arguments.size())));
}

// lua_objlen asks no __len metamethod, and for a table with holes it may stop at any of them.
size_t ScriptReference::Length() const {
    if (IsGone()) return 0;
    PushOn(core->running);
    size_t length = lua_objlen(core->running, -1);
    lua_pop(core->running, 1);
    return length;
}

// Reads raw, so no __index metamethod runs; a missing key gives an empty Value, as does a
// reference that is no table.
Value ScriptReference::Get(const Value& key) const {
    if (IsGone() || !isTable) return {};
    lua_State* L = core->running;
    PushOn(L);
    core->Push(L, key);
    lua_rawget(L, -2);
    Value found = core->Read(L, lua_gettop(L));
    lua_pop(L, 2);
    return found;
}

// Writes raw, without __newindex. An empty key is ignored because Lua raises an error for nil as a
// key, while an empty value removes the entry.
void ScriptReference::Set(const Value& key, const Value& value) {
    if (IsGone() || !isTable || key.IsNone()) return;
    lua_State* L = core->running;
    PushOn(L);
    core->Push(L, key);
    core->Push(L, value);
    lua_rawset(L, -3);
    lua_pop(L, 1);
}

}  // namespace engine
