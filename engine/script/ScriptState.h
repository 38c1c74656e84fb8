// The Lua of the program. Scripts see every class that opened itself in its description (engine/classes/Describe.h):
//
//     UIManager.instance:ShowUI("GaragePanel", function(view) view:SetActive(true) end)
//     local place = view.transform;  place.localPosition = Vector3(0, 1, 0)
//     for i, row in each(rows) do print(i, row.carLevel) end      -- lists count from 0, as the game does
//     if isnil(view) then return end                              -- destroyed; any other use is an error
//
// They get the base, table, string, math, bit and coroutine libraries and the time from `os`: no files, processes,
// native code or bytecode. Main thread only.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/classes/Value.h"
#include "engine/scene/Component.h"

struct lua_State;

namespace engine {

struct ScriptCore;

class ScriptState {
public:
    ScriptState();
    ~ScriptState();  ///< references that others still hold become empty
    ScriptState(const ScriptState&) = delete;
    ScriptState& operator=(const ScriptState&) = delete;

    /// Gives the source text of a module; nothing when there is none.
    std::function<std::optional<std::string>(const std::string& name)> loader;

    // running text; script errors are thrown with their traceback
    std::vector<Value> Run(const std::string& source, const std::string& chunkName);
    /// For text that somebody else wrote: it has no `require`, cannot load more text, and sees neither `_G` nor what
    /// `HideFromStrangers` names. What it defines stays in a space of its own.
    std::vector<Value> RunStrangersText(const std::string& source, const std::string& chunkName);
    void HideFromStrangers(const std::string& globalName);
    Value Require(const std::string& module);  ///< runs a module once; later calls give the stored result

    // looking up and calling
    Value Find(const std::string& path);  ///< "Panel.OnClick" is a field of a global table; none when missing
    std::vector<Value> Call(const Value& function, std::span<const Value> arguments);
    void SetGlobal(const std::string& name, const Value& value);

    /// Runs a module's open function and keeps its result for `require`.
    void AddNativeModule(const std::string& name, int (*open)(lua_State*));

    void CollectGarbage();
    bool IsInUse() const;  ///< a script is on the call stack: the state must not end now

private:
    std::shared_ptr<ScriptCore> core;  ///< shared with the references, which outlive the state
};

}  // namespace engine
