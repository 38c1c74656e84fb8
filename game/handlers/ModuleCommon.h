#pragma once

#include <string>

/// Notices, kick-outs and script text from the server, and script text for it.
class ModuleCommon {
public:
    static void RegisterNetmsgFunc(bool /*bRegist*/) {}
    static void MsgCommon_Zone_RunLuaScript_Req(const std::string& /*script*/) {}
};
