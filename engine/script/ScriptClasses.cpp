/*
 * Turns class descriptions into Lua tables, so that scripts can read fields, call operations and
 * construct objects by name. Operations become C closures, while fields lie in a members table as
 * light pointers to their `FieldInfo`; the accessors tell the two apart by Lua type. A call runs
 * from the closure into `ScriptOperations::Call`, which checks the object, gathers the arguments,
 * picks an overload and pushes the result. `PrepareClasses` has to run first for classes to be
 * found as globals; their tables are then built when a script first names them. Program errors
 * turn into Lua errors in `GuardedForLua`.
 */
#include "engine/classes/Describe.h"
#include "engine/script/ScriptCore.h"

namespace engine {

namespace {

/// The arguments of one call, without an allocation for the usual few.
class CallArguments {
public:
    CallArguments() {}
    // Delegating to the empty constructor makes the object count as built, so if `Read` throws
    // halfway, the values made so far are still destroyed.
    CallArguments(ScriptCore& core, lua_State* L, int first) : CallArguments() {  // so that the destructor always runs
        // With `first` 2 and a stack top of 4, three arguments were given; if the last one is nil,
        // two remain. A nil between others stays, because it holds a position.
        int given = lua_gettop(L) - first + 1;
        while (given > 0 && lua_isnil(L, first + given - 1)) --given;  // missing and nil are the same
        // `count` grows only after a value has been constructed, so the destructor never touches
        // raw memory in `room`.
        for (; count < std::min(given, few); ++count) new (&At(count)) Value(core.Read(L, first + count));
        if (given <= few) return;
        // With 12 arguments, the ten from `room` are copied and two more are read, so `many` holds
        // all 12 and `All` can give one continuous span.
        many.assign(&At(0), &At(0) + count);
        for (int i = count; i < given; ++i) many.push_back(core.Read(L, first + i));
    }
    ~CallArguments() {
        while (count > 0) At(--count).~Value();
    }
    // The span points into this object and must not outlive it.
    std::span<const Value> All() {
        if (!many.empty()) return many;
        return {&At(0), size_t(count)};
    }

private:
    static constexpr int few = 10;
    Value& At(int index) { return reinterpret_cast<Value*>(room)[index]; }
    alignas(Value) char room[sizeof(Value) * few];
    int count = 0;
    std::vector<Value> many;  ///< all of them, when they are more than a few
};

/// The object behind the first argument; throws when it is gone or of another class.
void* SelfOf(lua_State* L, const ClassInfo& wanted, const std::string& member, const Value*& owner) {
    auto* holder = ScriptCore::HolderAt(L, 1);
    if (!holder) throw Error(wanted.name + "." + member + " wants its object first: call it with a colon");
    const ClassInfo* type = nullptr;
    void* self = nullptr;
    // The class comes from the object itself, so an object of a derived class passes for a member
    // of its base.
    if (auto* object = holder->value.As<Ref<Object>>()) {
        self = object->Get();
        if (!self) throw MissingReference(wanted.name + "." + member + ": the object was destroyed");
        type = &object->Get()->Class();
    } else if (auto* record = holder->value.As<Record>()) {
        if (record->IsGone()) throw MissingReference(wanted.name + "." + member + ": the object was destroyed");
        // Only records set `owner`. It points into the holder on the Lua stack, so it is good only
        // while that argument stays there.
        self = record->object.get(), type = record->type, owner = &holder->value;
    }
    // `type` is still null when the holder has neither an object nor a record, such as a list.
    if (!type || (type != &wanted && !type->DerivesFrom(wanted)))
        throw WrongKind(wanted.name + "." + member + " was called on " + (type ? type->name : "something else"));
    return self;
}

ScriptCore& CoreOf(lua_State* L, int upvalue) {
    return *static_cast<ScriptCore*>(lua_touserdata(L, lua_upvalueindex(upvalue)));
}

int CallOperation(lua_State* L) {
    // The closure holds a bare pointer. `ScriptCore::operations` owns the target through a
    // `unique_ptr`, so its address stays the same when that vector grows.
    auto& operations = *static_cast<const ScriptOperations*>(lua_touserdata(L, lua_upvalueindex(1)));
    return GuardedForLua(L, *operations.core, [&] { return operations.Call(L); });
}

std::string KeyName(lua_State* L, int index) {
    // Testing the exact type matters, since `lua_tostring` would change a number on the stack into
    // a string. A key of 5 is therefore named "[number]".
    return lua_type(L, index) == LUA_TSTRING ? lua_tostring(L, index)
                                             : std::string("[") + luaL_typename(L, index) + "]";
}

// Members of an object. Upvalues: core, class, the table of members (operations as functions, fields as pointers).
int GetMember(lua_State* L) {
    lua_pushvalue(L, 2);
    lua_rawget(L, lua_upvalueindex(3));
    // An operation is handed out before the guard is set up and without looking at the object;
    // `SelfOf` checks that when the operation is called.
    if (lua_isfunction(L, -1)) return 1;
    ScriptCore& core = CoreOf(L, 1);
    return GuardedForLua(L, core, [&] {
        auto& type = *static_cast<const ClassInfo*>(lua_touserdata(L, lua_upvalueindex(2)));
        // For nil `lua_touserdata` gives null, so an unknown name ends up in the error below.
        auto* field = static_cast<const FieldInfo*>(lua_touserdata(L, -1));
        if (!field) throw Error(type.name + " has no member " + KeyName(L, 2));
        const Value* owner = nullptr;
        void* self = SelfOf(L, type, field->name, owner);
        // `SelfOf` has already thrown if there is no holder, so it can be used here without a
        // test. The field gets the whole value as well as the bare pointer.
        core.Push(L, field->Get(self, ScriptCore::HolderAt(L, 1)->value));
        return 1;
    });
}

void SetField(const ClassInfo& type, const FieldInfo* field, void* self, const Value& value, const std::string& name) {
    // `field` is null for unknown names and also for operations, because a Lua function is no
    // userdata. Scripts therefore can't replace an operation by assigning to it.
    if (!field) throw Error(type.name + " has no member " + name + " that can be set");
    if (field->isReadOnly) throw Error(type.name + "." + name + " cannot be set");
    if (field->isNeeded && value.IsNone()) throw Error(type.name + "." + name + " cannot be nil");
    try {
        // The setter knows only the kinds that clash, so the class and field names are put in
        // front of its message here.
        field->Set(self, value, nullptr);
    } catch (const WrongKind& error) {
        throw WrongKind(type.name + "." + name + ": " + error.what());
    }
}

int SetMember(lua_State* L) {
    ScriptCore& core = CoreOf(L, 1);
    return GuardedForLua(L, core, [&] {
        auto& type = *static_cast<const ClassInfo*>(lua_touserdata(L, lua_upvalueindex(2)));
        lua_pushvalue(L, 2);
        lua_rawget(L, lua_upvalueindex(3));
        auto* field = static_cast<const FieldInfo*>(lua_touserdata(L, -1));
        const Value* owner = nullptr;
        // The member's name is taken from the key, because `field` may be null until `SetField`
        // has checked it.
        void* self = SelfOf(L, type, KeyName(L, 2), owner);
        SetField(type, field, self, core.Read(L, 3), KeyName(L, 2));
        return 0;
    });
}

int AreEqual(lua_State* L) {
    // Compares the values, not the holders, so two userdata for the same object are equal. It
    // needs no upvalues.
    auto *a = ScriptCore::HolderAt(L, 1), *b = ScriptCore::HolderAt(L, 2);
    lua_pushboolean(L, a && b && a->value == b->value);
    return 1;
}

int DescribeObject(lua_State* L) {
    auto& type = *static_cast<const ClassInfo*>(lua_touserdata(L, lua_upvalueindex(2)));
    auto* holder = ScriptCore::HolderAt(L, 1);
    auto* object = holder ? holder->value.As<Ref<Object>>() : nullptr;
    // The address printed otherwise is that of the Lua userdata, not of the engine object.
    if (object && !*object) lua_pushfstring(L, "%s (destroyed)", type.name.c_str());
    else lua_pushfstring(L, "%s: %p", type.name.c_str(), lua_touserdata(L, 1));
    return 1;
}

bool IsOpen(const FieldInfo& field) { return field.isForScripts; }
bool IsOpen(const OperationInfo& operation) { return operation.isForScripts; }

// These two fill the table on top of the stack with what a class and its bases offer; a class's own table only with what is
// static, which its objects have as well.

void FillOperations(ScriptCore& core, lua_State* L, const ClassInfo& type, bool forObjects) {
    // Overloads are gathered from the class upwards and sorted within each class alone. If a class
    // has Move(a, b) and Move(a) and its base has Move(), the order is Move(a), Move(a, b),
    // Move(). `Choose` takes the first that fits, so a call with one argument gets Move(a), and a
    // class's own overloads go before inherited ones.
    OrderedMap<std::string, std::vector<const OperationInfo*>> byName;
    for (const ClassInfo* from = &type; from; from = from->base) {
        OrderedMap<std::string, std::vector<const OperationInfo*>> own;
        for (auto& operation : from->operations)
            if (IsOpen(*operation) && (forObjects || operation->isStatic))
                own[operation->name].push_back(operation.get());
        for (auto& [name, overloads] : own) {
            // The sort is stable, so overloads with equally many parameters keep the order in
            // which they were described.
            std::stable_sort(overloads.begin(), overloads.end(),
                             [](auto* a, auto* b) { return a->ArgumentCount() < b->ArgumentCount(); });
            auto& all = byName[name];
            all.insert(all.end(), overloads.begin(), overloads.end());
        }
    }
    for (auto& [name, overloads] : byName) {
        core.operations.push_back(std::make_unique<ScriptOperations>(&core, &type, name, overloads, forObjects));
        lua_pushlightuserdata(L, core.operations.back().get());
        lua_pushcclosure(L, CallOperation, 1);
        lua_setfield(L, -2, name.c_str());
    }
}

/// Bases first, so that own fields hide theirs.
void FillFields(lua_State* L, const ClassInfo& type, bool forObjects) {
    // Later entries overwrite earlier ones of the same name in the one table, which is why the
    // base has to be filled in before the class itself.
    if (type.base) FillFields(L, *type.base, forObjects);
    for (auto& field : type.fields) {
        if (!IsOpen(*field) || !(forObjects || field->isStatic)) continue;
        lua_pushlightuserdata(L, field.get());
        lua_setfield(L, -2, field->name.c_str());
    }
}

// Puts a closure into the table on top of the stack. Its upvalues are 1 the core, 2 the class and
// 3 the members table, and the accessors read them by these numbers. `members` must be an absolute
// index, as the pushes before it move the top.
void SetFunction(lua_State* L, const char* name, lua_CFunction function, ScriptCore& core, const ClassInfo* type,
                 int members) {
    lua_pushlightuserdata(L, &core);
    lua_pushlightuserdata(L, const_cast<ClassInfo*>(type));
    lua_pushvalue(L, members);
    lua_pushcclosure(L, function, 3);
    lua_setfield(L, -2, name);
}

// Static fields of a class, and classes that lie within it.
int GetStatic(lua_State* L) {
    ScriptCore& core = CoreOf(L, 1);
    return GuardedForLua(L, core, [&] {
        auto& type = *static_cast<const ClassInfo*>(lua_touserdata(L, lua_upvalueindex(2)));
        lua_pushvalue(L, 2);
        lua_rawget(L, lua_upvalueindex(3));
        // Static fields have no object, so the getter receives null and an empty owner.
        if (auto* field = static_cast<const FieldInfo*>(lua_touserdata(L, -1))) {
            core.Push(L, field->Get(nullptr, Value()));
            return 1;
        }
        // Nested classes are registered under a dotted name: `Inner` asked of `Outer` is looked up
        // as "Outer.Inner".
        const ClassInfo* nested = ClassInfo::Find(type.name + "." + KeyName(L, 2));
        if (!nested || !nested->isForScripts) throw Error(type.name + " has no member " + KeyName(L, 2));
        core.PushClass(L, *nested);
        // Argument 1 is the inner table of operations and constants, whose metatable leads here,
        // not the class table that the script holds. Storing the nested class there means that the
        // next access finds it without a call, and the class table stays empty.
        lua_pushvalue(L, 2);
        lua_pushvalue(L, -2);
        lua_rawset(L, 1);
        return 1;
    });
}

int SetStatic(lua_State* L) {
    ScriptCore& core = CoreOf(L, 1);
    return GuardedForLua(L, core, [&] {
        auto& type = *static_cast<const ClassInfo*>(lua_touserdata(L, lua_upvalueindex(2)));
        lua_pushvalue(L, 2);
        lua_rawget(L, lua_upvalueindex(3));
        // `members` has static fields only, so assigning to a constant or an operation arrives as
        // a null field and is refused.
        SetField(type, static_cast<const FieldInfo*>(lua_touserdata(L, -1)), nullptr, core.Read(L, 3), KeyName(L, 2));
        return 0;
    });
}

int Construct(lua_State* L) {
    ScriptCore& core = CoreOf(L, 1);
    return GuardedForLua(L, core, [&] {
        auto& type = *static_cast<const ClassInfo*>(lua_touserdata(L, lua_upvalueindex(2)));
        if (type.constructors.empty()) throw Error(type.name + " cannot be made by scripts");
        // Argument 1 is the class table being called, so the constructor's arguments start at 2.
        CallArguments arguments(core, L, 2);
        // A temporary set of candidates lets constructors share the overload choice of operations;
        // the name "new" shows up in its error messages.
        ScriptOperations constructors{&core, &type, "new", {}, false};
        for (auto& constructor : type.constructors) constructors.candidates.push_back(constructor.get());
        core.Push(L, constructors.Choose(arguments.All())->Call(nullptr, arguments.All()));
        return 1;
    });
}

int DescribeClass(lua_State* L) {
    lua_pushstring(L, static_cast<const ClassInfo*>(lua_touserdata(L, lua_upvalueindex(2)))->name.c_str());
    return 1;
}

int FindGlobalClass(lua_State* L) {
    const ClassInfo* type = lua_type(L, 2) == LUA_TSTRING ? ClassInfo::Find(lua_tostring(L, 2)) : nullptr;
    // Returning no result makes an unknown global read as nil rather than raise an error.
    if (!type || !type->isForScripts) return 0;
    return GuardedForLua(L, CoreOf(L, 1), [&] {
        CoreOf(L, 1).PushClass(L, *type);
        // Stores the class as a real global, so later uses no longer come through this function.
        // `lua_rawset` takes the key and the copy, which leaves the class on top as the result.
        lua_pushvalue(L, 2);
        lua_pushvalue(L, -2);
        lua_rawset(L, 1);
        return 1;
    });
}

}  // namespace

int ScriptOperations::Call(lua_State* L) const {
    const Value* owner = nullptr;
    // With a colon call, argument 1 is the object and the rest start at 2; on the class itself
    // they start at 1.
    void* self = onObjects ? SelfOf(L, *type, name, owner) : nullptr;
    CallArguments held(*core, L, onObjects ? 2 : 1);
    std::span<const Value> arguments = held.All();
    const OperationInfo* chosen = Choose(arguments);
    try {
        // Operations on a record also get the value that owns it, while static ones and those of
        // objects get an empty one.
        core->Push(L, chosen->Call(self, arguments, owner && !chosen->isStatic ? *owner : Value()));
    } catch (const WrongKind& error) {
        ExplainWrongKind(chosen, arguments, error.what());
    }
    return 1;
}

const OperationInfo* ScriptOperations::Choose(std::span<const Value> arguments) const {
    // A lone candidate is taken without testing the kinds. A wrong argument then fails in the call
    // itself, where `ExplainWrongKind` can name its position.
    if (candidates.size() == 1 && arguments.size() <= candidates[0]->ArgumentCount()) return candidates[0];
    for (const OperationInfo* candidate : candidates) {
        // Fewer arguments than parameters are accepted here; more than a candidate has rule it
        // out.
        if (candidate->ArgumentCount() < arguments.size()) continue;
        bool fits = true;
        for (size_t i = 0; i < arguments.size() && fits; ++i) fits = candidate->Accepts(i, arguments[i]);
        if (fits) return candidate;
    }
    std::string kinds;
    for (const Value& argument : arguments) kinds += (kinds.empty() ? "" : ", ") + std::string(argument.KindName());
    throw WrongKind(FullName() + " takes no (" + kinds + ")");
}

void ScriptOperations::ExplainWrongKind(const OperationInfo* chosen, std::span<const Value> arguments,
                                        const char* reason) const {
    // Blames the first argument that the operation does not accept, counting from 1, so index 1 is
    // reported as argument 2. If all are acceptable, the error came from further inside and no
    // position is given. `Choose` has made sure that no index goes beyond the parameters.
    for (size_t i = 0; i < arguments.size(); ++i)
        if (!chosen->Accepts(i, arguments[i]))
            throw WrongKind(FullName() + ", argument " + ToText(uint64_t(i + 1)) + ": " + reason);
    throw WrongKind(FullName() + ": " + reason);
}

void ScriptCore::PushMetatable(lua_State* L, const ClassInfo& type) {
    // There is one metatable for each class, kept in the registry. Both paths leave exactly one
    // value on the stack.
    if (auto found = metatables.find(&type); found != metatables.end()) {
        lua_rawgeti(L, LUA_REGISTRYINDEX, found->second);
        return;
    }
    lua_newtable(L);  // members
    int members = lua_gettop(L);
    // Fields go in before operations, so an operation replaces a field of the same name.
    FillFields(L, type, true);
    FillOperations(*this, L, type, true);
    lua_newtable(L);
    SetFunction(L, "__index", GetMember, *this, &type, members);
    SetFunction(L, "__newindex", SetMember, *this, &type, members);
    SetFunction(L, "__tostring", DescribeObject, *this, &type, members);
    lua_pushcfunction(L, AreEqual);
    lua_setfield(L, -2, "__eq");
    lua_pushcfunction(L, ScriptHolder::End);
    lua_setfield(L, -2, "__gc");
    // With this entry set, `getmetatable` gives scripts false and `setmetatable` refuses.
    lua_pushboolean(L, false);
    lua_setfield(L, -2, "__metatable");
    // The members table can leave the stack now, because the closures hold it as an upvalue.
    lua_remove(L, members);
    // `luaL_ref` pops what it stores, so a copy is made and the original stays for the caller.
    lua_pushvalue(L, -1);
    metatables[&type] = luaL_ref(L, LUA_REGISTRYINDEX);
}

/// The class's own table stays empty, so that nobody replaces what stands behind it.
void ScriptCore::PushClass(lua_State* L, const ClassInfo& type) {
    // Builds a new table on each call; `GetStatic` and `FindGlobalClass` store the result so that
    // scripts keep meeting the same one. Reads go from the empty table to the operations and
    // constants, and from there to `GetStatic`. Writes go straight to `SetStatic`, since an empty
    // table has no key to overwrite.
    lua_newtable(L);
    lua_newtable(L);  // its metatable
    lua_newtable(L);  // static fields
    // On an empty stack these are 1 the class table, 2 its metatable and 3 the static fields.
    int metatable = lua_gettop(L) - 1, members = lua_gettop(L);
    FillFields(L, type, false);

    lua_newtable(L);  // operations and constants, behind them the static fields
    FillOperations(*this, L, type, false);
    for (auto& [name, value] : type.constants) {
        lua_pushnumber(L, value);
        lua_setfield(L, -2, name.c_str());
    }
    lua_newtable(L);
    SetFunction(L, "__index", GetStatic, *this, &type, members);
    lua_setmetatable(L, -2);
    lua_setfield(L, metatable, "__index");

    // `SetFunction` writes into the top table, so the metatable is brought up there again.
    lua_pushvalue(L, metatable);
    SetFunction(L, "__newindex", SetStatic, *this, &type, members);
    SetFunction(L, "__call", Construct, *this, &type, members);
    SetFunction(L, "__tostring", DescribeClass, *this, &type, members);
    lua_pushboolean(L, false);
    lua_setfield(L, -2, "__metatable");
    // Drops the copy and the static fields, leaving the class table with its metatable on top.
    lua_settop(L, metatable);
    classTables[lua_topointer(L, -1)] = &type;
    lua_setmetatable(L, -2);
    lua_pushvalue(L, -1);
    luaL_ref(L, LUA_REGISTRYINDEX);  // the address of its metatable must stay taken
}

void ScriptCore::PrepareClasses() {
    lua_newtable(main);
    lua_pushlightuserdata(main, this);
    lua_pushcclosure(main, FindGlobalClass, 1);
    lua_setfield(main, -2, "__index");
    lua_pushboolean(main, false);
    lua_setfield(main, -2, "__metatable");
    lua_pushvalue(main, LUA_GLOBALSINDEX);
    // `lua_setmetatable` pops the top value and applies it to the one below, so the globals table
    // has to go underneath.
    lua_insert(main, -2);
    lua_setmetatable(main, -2);
    lua_pop(main, 1);
}

}  // namespace engine
