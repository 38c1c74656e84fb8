#pragma once

#include <cstdint>
#include <string>

/// Notices, kick-outs and script text from the server, and script text for it.
class ModuleCommon {
public:
    static void RegisterNetmsgFunc(bool /*bRegist*/) {}
    static void MsgCommon_Zone_RunLuaScript_Req(const std::string& script);
    static void MsgCommon_SyncServerTime_Req();
    static void MsgCommon_WriteClientLog_Req(uint32_t key, const std::string& msg);
};
