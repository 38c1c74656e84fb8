#include "game/ui/LuaManager.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/script/ScriptModules.h"
#include "engine/script/ScriptState.h"
#include "game/core/Logger.h"
#include "game/core/ProfileTool.h"

namespace {
constexpr const char* gameScripts = "lua/lua_game";
constexpr const char* chunkName = "LuaState";

/// Ends a state, or keeps it until none of its scripts is running: a script may close the state it runs in.
void EndState(std::unique_ptr<ScriptState> state) {
    static auto& closing = *new std::vector<std::unique_ptr<ScriptState>>;
    if (state) closing.push_back(std::move(state));
    std::erase_if(closing, [](const auto& ended) { return !ended->IsInUse(); });
}

/// For scripts, who see nil where a function isn't there or gives nothing.
std::optional<LuaManager::Results> OrNil(LuaManager::Results results) {
    return results.empty() ? std::nullopt : std::optional(std::move(results));
}
}  // namespace

LuaManager::LuaManager() = default;
LuaManager::~LuaManager() { EndState(std::move(lua)); }

Delegate<ScriptState&>& LuaManager::ModulesWanted() {
    static Delegate<ScriptState&> wanted;
    return wanted;
}

void LuaManager::Init() {
    EndState(std::move(lua));
    loader = std::make_unique<LuaLoader>();
    lua = std::make_unique<ScriptState>();
    lua->loader = [this](const std::string& name) { return loader->ReadFile(name); };
    lua->HideFromStrangers("LuaManager");  // runs text and opens modules
    lua->HideFromStrangers("Walk");        // writes pictures wherever it is told
    AddScriptModules(*lua);
    ModulesWanted()(*lua);
    InitStart();
}

void LuaManager::InitStart() {
    Log("LuaManager InitLuaPath()");
    if (!loader) Log("LuaManager InitLuaBundle loader is null!!");
    else if (loader->beZip) Log("LuaManager InitLuaBundle()");
    else LogWarning("LuaManager InitLuaBundle() loader.beZip = false!");
    if (!lua) return;

    auto main = LuaLoader::ReadAsset(gameScripts, "Main.lua");
    if (!main) LogError("Load lua file main.txt failed!");
    else Log("Load lua file main.lua.txt succeed!");
    bool isRunning = main && Guarded("Main.lua", [&] {
                         DoString(*main);
                         CallFunction("Main");
                     });
    if (!isRunning)
        engine::Log::TellPlayer(
            "the scripts of the menus can't be run, the log says why: many buttons will do nothing");
}

LuaManager::Results LuaManager::CallMethod(const std::string& module, const std::string& func, Results args) {
    return instance()->CallFunction(module + "." + func, std::move(args));
}

LuaManager::Results LuaManager::CallFunction(const std::string& funcName, Results args) {
    if (!lua) return {};
    Value found = lua->Find(funcName);
    auto* function = found.As<std::shared_ptr<ScriptValue>>();
    if (function && (*function)->IsFunction()) return lua->Call(found, args);
    LogWarning(Format("Lua function {0} not exists", funcName));
    return {};
}

LuaManager::Results LuaManager::CallFunction(const std::shared_ptr<ScriptValue>& function, Results args) {
    return lua && function ? lua->Call(function, args) : Results();
}

LuaManager::Results LuaManager::DoString(const std::string& buffer) {
    return lua ? lua->Run(buffer, chunkName) : Results();
}

LuaManager::Results LuaManager::DoServerString(const std::string& buffer) {
    return lua ? lua->RunStrangersText(buffer, "server") : Results();
}

LuaManager::Results LuaManager::DoFile(const std::string& filename) {
    if (!lua) return {};
    auto text = loader->ReadFile(filename);
    if (!text) throw Error("script " + filename + " not found");
    return lua->Run(*text, filename);
}

LuaManager::Results LuaManager::DoFile(const std::string& assetBundle, const std::string& filename) {
    if (!lua) return {};
    auto text = LuaLoader::ReadAsset(assetBundle, filename);
    if (text) return lua->Run(*text, filename);
    LogWarning("lua file:" + filename + " is not in " + assetBundle);
    return {};
}

Value LuaManager::Require(const std::string& luaFile) {
    auto& lua = instance()->lua;
    return lua ? lua->Require(luaFile) : Value();
}

LuaFncInfo* LuaManager::FindLuaFunc(uint32_t nId, const ScriptValue& func) {
    if (auto* registered = _msgLuaFuncMap.Find(nId))
        for (auto& info : *registered)
            if (info->fnc->Equals(func)) return info.get();
    return nullptr;
}

void LuaManager::RegisterLuaFunc(uint32_t nId, std::shared_ptr<ScriptValue> func) {
    if (!func || func->IsGone()) return;
    LuaManager& manager = *instance();
    if (LuaFncInfo* known = manager.FindLuaFunc(nId, *func)) return manager.SetLuaFncState(*known, LuaFncState::Enable);
    manager._msgLuaFuncMap[nId].push_back(std::make_shared<LuaFncInfo>(nId, std::move(func)));
}

void LuaManager::UnRegisterLuaFunc(uint32_t nId, std::shared_ptr<ScriptValue> func) {
    if (!func || func->IsGone()) return;
    LuaManager& manager = *instance();
    if (LuaFncInfo* known = manager.FindLuaFunc(nId, *func)) manager.SetLuaFncState(*known, LuaFncState::Delete);
}

void LuaManager::SetLuaFncState(LuaFncInfo& fncInfo, LuaFncState fncState) {
    fncInfo.fncState = fncState;
    bLuaFuncDirty |= fncState == LuaFncState::Delete;
}

void LuaManager::OnReceiveMsg(uint32_t nId) { OnReceiveMsg(nId, {}); }

void LuaManager::OnReceiveMsg(uint32_t nId, const Results& args) {
    auto* registered = _msgLuaFuncMap.Find(nId);
    if (!registered) return;
    auto current = *registered;
    for (auto& info : current)
        if (info->fncState == LuaFncState::Enable) info->fnc->Call(args);
}

uint32_t LuaManager::StartTimer(float time, int count, std::shared_ptr<ScriptValue> callback) {
    return luaTimer.StartTimer(time, count, std::move(callback));
}

void LuaManager::Update() {
    ProfileSample sample("LuaManager.Update");
    EndState(nullptr);
    if (std::exchange(bLuaFuncDirty, false)) {
        std::vector<uint32_t> empty;
        for (auto& [id, registered] : _msgLuaFuncMap) {
            std::erase_if(registered, [](const auto& info) { return info->fncState == LuaFncState::Delete; });
            if (registered.empty()) empty.push_back(id);
        }
        for (uint32_t id : empty) _msgLuaFuncMap.Remove(id);
    }
    luaTimer.Update();
}

void LuaManager::LuaGC() {
    if (lua) lua->CollectGarbage();
}

void LuaManager::ClearMemory() { instance()->LuaGC(); }  // assets free themselves with their last user

void LuaManager::Close() { EndState(std::move(lua)); }

void LuaManager::Destroy() {
    ClearMemory();
    if (loader) loader->UnloadBundles();
}

void LuaManager::Log(const std::string& str) { Logger::Logs(str, LogType::Default); }
void LuaManager::LogWarning(const std::string& str) { Logger::Logs(str, LogType::Warning); }
void LuaManager::LogError(const std::string& str) { Logger::Logs(str, LogType::Error); }

void LuaFncInfo::Describe(ClassDescription<LuaFncInfo>& about) {
    about.ForScripts();
    about.State("msgId", &LuaFncInfo::msgId);
    about.State("fncState", &LuaFncInfo::fncState);
}

void LuaManager::Describe(ClassDescription<LuaManager>& about) {
    about.ForScripts();
    about.StaticProperty("instance", []() -> LuaManager* { return instance().get(); });
    about.StaticOperation("Destory", [] { instance()->Close(); });  // scripts may know the manager itself: it stays
    about.Operation("Init", [](LuaManager& self) {
        if (!self.GetLuaState()) self.Init();
    });
    about.Operation("InitStart", &LuaManager::InitStart);
    about.Operation("GetLuaState", &LuaManager::GetLuaState);

    about.StaticOperation("CallMethod", [](std::string module, std::string func, Results args) {
        return OrNil(CallMethod(module, func, args));
    });
    about.Operation("CallFunction", [](LuaManager& self, std::string name, Results args) {
        return OrNil(self.CallFunction(name, args));
    });
    about.Operation("CallFunction", [](LuaManager& self, std::shared_ptr<ScriptValue> function, Results args) {
        return OrNil(self.CallFunction(function, args));
    });
    about.Operation("DoString", &LuaManager::DoString);
    about.Operation("DoFile", [](LuaManager& self, std::string file) { return self.DoFile(file); });
    about.Operation("DoFile",
                    [](LuaManager& self, std::string bundle, std::string file) { return self.DoFile(bundle, file); });
    about.Operation("Require", [](LuaManager&, std::string file) { return Require(file); });

    about.StaticOperation("RegisterLuaFunc", &LuaManager::RegisterLuaFunc);
    about.StaticOperation("UnRegisterLuaFunc", &LuaManager::UnRegisterLuaFunc);
    about.Operation("SetLuaFncState", [](LuaManager& self, std::shared_ptr<LuaFncInfo> info, LuaFncState state) {
        if (info) self.SetLuaFncState(*info, state);
    });
    about.Operation("OnReceiveMsg", [](LuaManager& self, uint32_t id) { self.OnReceiveMsg(id); });
    about.Operation("OnReceiveMsg", [](LuaManager& self, uint32_t id, Results args) { self.OnReceiveMsg(id, args); });

    about.Operation("StartTimer", &LuaManager::StartTimer);
    about.Operation("StopTimer", &LuaManager::StopTimer);
    about.Operation("StopAllTimer", &LuaManager::StopAllTimer);
    about.Operation("Update", &LuaManager::Update);

    about.Operation("LuaGC", &LuaManager::LuaGC);
    about.StaticOperation("ClearMemory", &LuaManager::ClearMemory);
    about.Operation("Close", &LuaManager::Close);
    about.Operation("Destroy", &LuaManager::Destroy);
    about.StaticOperation("Log", &LuaManager::Log);
    about.StaticOperation("LogWarning", &LuaManager::LogWarning);
    about.StaticOperation("LogError", &LuaManager::LogError);
}
