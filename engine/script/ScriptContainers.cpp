// Lists, maps and events as scripts see them: `list.Count`, `list[0]`, `map[key]`, `list:Add(x)`, `event:Remove(f)`.
#include "engine/classes/Describe.h"
#include "engine/script/ScriptCore.h"

namespace engine {

namespace {

/// What a script makes with `Dictionary()`: keys stay the texts or numbers that they were.
class ScriptDictionary final : public Container {
public:
    ~ScriptDictionary() override {
        for (auto& [name, entry] : entries) EndInTurn(entry.second);
    }
    bool IsMap() const override { return true; }
    size_t Count() const override { return entries.Count(); }
    // `position` must be below `Count()`, as it is not checked here.
    Value At(size_t position) const override { return std::next(entries.begin(), position)->second.second; }
    Value KeyAt(size_t position) const override { return std::next(entries.begin(), position)->second.first; }
    Value Find(const Value& key) const override {
        auto* entry = entries.Find(NameOf(key));
        return entry ? entry->second : Value();
    }
    // The original key is kept beside the value, because `KeyAt` could not get it back from the
    // name.
    void Set(const Value& key, const Value& value) override { entries.Set(NameOf(key), {key, value}); }
    void Add(const Value&) override { throw Error("a map wants a key for each value"); }
    bool Remove(const Value& key) override { return entries.Remove(NameOf(key)); }
    void Clear() override { entries.Clear(); }

private:
    /// The number 5 and the text "5" are two keys.
    static std::string NameOf(const Value& key) {
        // The leading quote keeps texts apart from numbers: the text "5" becomes '5, while the
        // number becomes 5.
        if (auto* text = key.As<std::string>()) return "'" + *text;
        double number = NumberOf(key);
        // Whole numbers are written from the key itself, not from `number`, as a double is exact
        // for all of them only up to 2^53. Thus 5 and 5.0 share one entry, and 2.5 has its own.
        return number == std::floor(number) ? ToText(WholeNumberOf(key)) : ToText(number);
    }
    OrderedMap<std::string, std::pair<Value, Value>> entries;
};

ScriptCore& CoreOf(lua_State* L) { return *static_cast<ScriptCore*>(lua_touserdata(L, lua_upvalueindex(1))); }

// Throws for anything but a container, so callers must be inside `GuardedForLua`. The reference is
// borrowed from the holder, which the Lua stack keeps alive during the call.
Container& ContainerAt(lua_State* L, int index) {
    auto* holder = ScriptCore::HolderAt(L, index);
    auto* container = holder ? holder->value.As<std::shared_ptr<Container>>() : nullptr;
    if (!container) throw Error("a list or map is wanted here");
    return **container;
}

int Get(lua_State* L) {
    ScriptCore& core = CoreOf(L);
    return GuardedForLua(L, core, [&] {
        Container& container = ContainerAt(L, 1);
        // Text keys are tried as a method first, then as `Count`, and only then as a key of a map,
        // so those names win over entries. Numbers skip all this and go straight to `Find`.
        if (lua_type(L, 2) == LUA_TSTRING) {
            lua_pushvalue(L, 2);
            lua_rawget(L, lua_upvalueindex(2));
            if (lua_isfunction(L, -1)) return 1;
            if (std::string_view(lua_tostring(L, 2)) == "Count") {
                lua_pushnumber(L, double(container.Count()));
                return 1;
            }
            // Only maps have entries under a text; for a list it must be a mistaken member name.
            if (!container.IsMap()) throw Error(std::string("a list has no ") + lua_tostring(L, 2));
        }
        core.Push(L, container.Find(core.Read(L, 2)));
        return 1;
    });
}

int Set(lua_State* L) {
    ScriptCore& core = CoreOf(L);
    return GuardedForLua(L, core, [&] {
        Container& container = ContainerAt(L, 1);
        Value key = core.Read(L, 2), value = core.Read(L, 3);
        // Assigning nil to a key of a map removes it, as in a Lua table. For a list, nil is passed
        // on to `Set` like other values.
        if (container.IsMap() && value.IsNone()) container.Remove(key);
        else container.Set(key, value);
        return 0;
    });
}

int Length(lua_State* L) {
    return GuardedForLua(L, CoreOf(L), [&] {
        lua_pushnumber(L, double(ContainerAt(L, 1).Count()));
        return 1;
    });
}

int Raise(lua_State* L) {
    ScriptCore& core = CoreOf(L);
    return GuardedForLua(L, core, [&] {
        std::vector<Value> arguments;
        // Argument 1 is the container being called. Unlike with operations, nils at the end are
        // passed on.
        for (int i = 2; i <= lua_gettop(L); ++i) arguments.push_back(core.Read(L, i));
        ContainerAt(L, 1).Call(arguments);
        return 0;
    });
}

int Add(lua_State* L) {
    ScriptCore& core = CoreOf(L);
    return GuardedForLua(L, core, [&] {
        Container& container = ContainerAt(L, 1);
        // A map needs a key and a value here, since its own `Add` throws.
        if (container.IsMap()) container.Set(core.Read(L, 2), core.Read(L, 3));
        else container.Add(core.Read(L, 2));
        return 0;
    });
}

int Remove(lua_State* L) {
    ScriptCore& core = CoreOf(L);
    return GuardedForLua(L, core, [&] {
        lua_pushboolean(L, ContainerAt(L, 1).Remove(core.Read(L, 2)));
        return 1;
    });
}

int Clear(lua_State* L) {
    return GuardedForLua(L, CoreOf(L), [&] {
        ContainerAt(L, 1).Clear();
        return 0;
    });
}

/// Of a map a key, of a list an item.
int Contains(lua_State* L) {
    ScriptCore& core = CoreOf(L);
    return GuardedForLua(L, core, [&] {
        Container& container = ContainerAt(L, 1);
        Value sought = core.Read(L, 2);
        bool isThere = false;
        // A key counts as present when its value is not none. Lists are searched from the front,
        // and the count is read anew at each step.
        if (container.IsMap()) isThere = !container.Find(sought).IsNone();
        else
            for (size_t i = 0; i < container.Count() && !isThere; ++i) isThere = container.At(i) == sought;
        lua_pushboolean(L, isThere);
        return 1;
    });
}

/// The two Lua tables behind `each`: keys and values as they stand now.
int TakeEntries(lua_State* L) {
    ScriptCore& core = CoreOf(L);
    return GuardedForLua(L, core, [&] {
        // The entries are copied before anything is pushed, so a script may change the container
        // while it goes through them.
        auto entries = ContainerAt(L, 1).Entries();
        lua_createtable(L, int(entries.size()), 0);
        lua_createtable(L, int(entries.size()), 0);
        for (size_t i = 0; i < entries.size(); ++i) {
            // The pushed key lies above both tables, which puts the keys at -3. Storing it pops
            // it, so the value then finds its own table at -2. The entry at position 0 goes to
            // index 1, where Lua arrays start.
            core.Push(L, entries[i].first);
            lua_rawseti(L, -3, int(i + 1));
            core.Push(L, entries[i].second);
            lua_rawseti(L, -2, int(i + 1));
        }
        // The count is given separately, because the length of a Lua table is not dependable when
        // there are nils in it.
        lua_pushnumber(L, double(entries.size()));
        return 3;
    });
}

int IsNil(lua_State* L) {
    // True for nil and a missing argument, but also for an object or record that is gone, which is
    // still a userdata and so not equal to nil in Lua.
    bool isGone = lua_isnoneornil(L, 1);
    if (auto* holder = ScriptCore::HolderAt(L, 1)) {
        if (auto* object = holder->value.As<Ref<Object>>()) isGone = !*object;
        if (auto* record = holder->value.As<Record>()) isGone = record->IsGone();
    }
    lua_pushboolean(L, isGone);
    return 1;
}

int MakeList(lua_State* L) {
    ScriptCore& core = CoreOf(L);
    return GuardedForLua(L, core, [&] {
        auto list = std::make_shared<ListData>();
        for (int i = 1; i <= lua_gettop(L); ++i) list->Add(core.Read(L, i));
        // Converted to the base pointer first, as that is the kind `ContainerAt` asks the value
        // for.
        core.Push(L, std::shared_ptr<Container>(list));
        return 1;
    });
}

int MakeMap(lua_State* L) {
    return GuardedForLua(L, CoreOf(L), [&] {
        CoreOf(L).Push(L, std::shared_ptr<Container>(std::make_shared<ScriptDictionary>()));
        return 1;
    });
}

// Adds a closure to the table on top of the stack, with the core as upvalue 1. A nonzero `methods`
// is the index of a table to pass as upvalue 2, where `Get` expects it; 0 can mean none because it
// is no valid stack index.
void SetFunction(lua_State* L, ScriptCore& core, const char* name, lua_CFunction function, int methods = 0) {
    lua_pushlightuserdata(L, &core);
    if (methods) lua_pushvalue(L, methods);
    lua_pushcclosure(L, function, methods ? 2 : 1);
    lua_setfield(L, -2, name);
}

}  // namespace

void ScriptCore::PrepareContainers() {
    lua_State* L = main;
    lua_newtable(L);
    int methods = lua_gettop(L);
    SetFunction(L, *this, "Add", Add);
    SetFunction(L, *this, "Remove", Remove);
    SetFunction(L, *this, "Clear", Clear);
    SetFunction(L, *this, "Contains", Contains);

    lua_newtable(L);
    // Only reading by key needs the methods table, to find `Add` and the others.
    SetFunction(L, *this, "__index", Get, methods);
    SetFunction(L, *this, "__newindex", Set);
    SetFunction(L, *this, "__len", Length);
    SetFunction(L, *this, "__call", Raise);
    SetFunction(L, *this, "__gc", ScriptHolder::End);
    lua_pushboolean(L, false);
    lua_setfield(L, -2, "__metatable");
    // `luaL_ref` pops the metatable, which leaves the methods table for the pop below; it lives on
    // as an upvalue of `Get`.
    containerTable = luaL_ref(L, LUA_REGISTRYINDEX);
    lua_pop(L, 1);

    // The globals are pushed so that `SetFunction` finds them on top and writes into them.
    lua_pushvalue(L, LUA_GLOBALSINDEX);
    SetFunction(L, *this, "isnil", IsNil);
    SetFunction(L, *this, "List", MakeList);
    SetFunction(L, *this, "Dictionary", MakeMap);
    SetFunction(L, *this, "TakeEntries", TakeEntries);  // the library's text hides it behind `each`
    lua_pop(L, 1);
}

}  // namespace engine
