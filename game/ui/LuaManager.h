// Owns the scripts of the client: starts Main.lua, lets the game call script functions by name, runs their timers, and
// tells those who registered for a server message that it arrived. Main thread only.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/classes/Value.h"
#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/ui/LuaLoader.h"
#include "game/ui/LuaTimerHelper.h"

namespace engine {
class ScriptState;
}

enum class LuaFncState { Enable = 0, Delete = 1 };

/// One script function that wants to know of a server message.
struct LuaFncInfo {
    uint32_t msgId = 0;
    std::shared_ptr<ScriptValue> fnc;
    LuaFncState fncState = LuaFncState::Enable;
    static void Describe(ClassDescription<LuaFncInfo>& about);
};

class LuaManager final : public Singleton<LuaManager> {
public:
    using Results = std::vector<Value>;

    LuaManager();
    ~LuaManager();
    static void Describe(ClassDescription<LuaManager>& about);

    // start-up, once after the hot update
    void Init();
    void InitStart();
    ScriptState* GetLuaState() const { return lua.get(); }  ///< null before Init and after Close

    // calls into scripts: nothing happens while there is no state; script errors are thrown
    static Results CallMethod(const std::string& module, const std::string& func, Results args = {});
    Results CallFunction(const std::string& funcName, Results args = {});  ///< a missing one is logged
    Results CallFunction(const std::shared_ptr<ScriptValue>& function, Results args = {});
    Results DoString(const std::string& buffer);
    /// For text that a server sends: it reaches the game and our scripts, but no libraries beyond the language's own.
    Results DoServerString(const std::string& buffer);
    Results DoFile(const std::string& filename);
    Results DoFile(const std::string& assetBundle,
                   const std::string& filename);       ///< nothing, with a warning, when missing
    static Value Require(const std::string& luaFile);  ///< runs a module once

    // server messages
    static void RegisterLuaFunc(uint32_t nId, std::shared_ptr<ScriptValue> func);  ///< a second time changes nothing
    static void UnRegisterLuaFunc(uint32_t nId, std::shared_ptr<ScriptValue> func);
    void SetLuaFncState(LuaFncInfo& fncInfo, LuaFncState fncState);
    void OnReceiveMsg(uint32_t nId);
    void OnReceiveMsg(uint32_t nId, const Results& args);

    // timers, see LuaTimerHelper
    uint32_t StartTimer(float time, int count, std::shared_ptr<ScriptValue> callback);
    void StopTimer(uint32_t key) { luaTimer.StopTimer(key); }
    void StopAllTimer() { luaTimer.StopAllTimer(); }

    void Update();  ///< last step of the game's frame

    // memory and end
    void LuaGC();
    static void ClearMemory();
    void Close();
    void Destroy();  ///< frees memory and bundles; the state stays

    // logging for scripts
    static void Log(const std::string& str);
    static void LogWarning(const std::string& str);
    static void LogError(const std::string& str);

    /// Others add modules for `require` here before Init, such as the messages' "pb".
    static Delegate<ScriptState&>& ModulesWanted();

private:
    LuaFncInfo* FindLuaFunc(uint32_t nId, const ScriptValue& func);

    std::unique_ptr<ScriptState> lua;
    std::unique_ptr<LuaLoader> loader;
    LuaTimerHelper luaTimer;
    OrderedMap<uint32_t, std::vector<std::shared_ptr<LuaFncInfo>>> _msgLuaFuncMap;  ///< in order of registration
    bool bLuaFuncDirty = false;  ///< somebody left; removed in the next Update, when nobody walks the lists
};
