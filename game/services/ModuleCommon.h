#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "game/net/NetMsg.h"

/// Notices, kick-outs and script text from the server, and script text for it.
class ModuleCommon {
public:
    enum class ExitGameType { QUIT = 0, BACKTOLOGIN = 1 };

    static void RegisterNetmsgFunc(bool bRegist);
    static inline std::function<void()> evtExit;  ///< the login hears that the player leaves his world
    static inline uint32_t roomExist = 100;       ///< window type of the last notice

    static void MsgCommon_Zone_RunLuaScript_Req(const std::string& script);
    static void MsgCommon_SyncServerTime_Req();
    static void MsgCommon_WriteClientLog_Req(uint32_t key, const std::string& msg);
    static void MsgCommon_ExitGame_Req(ExitGameType quitType);  ///< leaves the gate; nothing while it is down

private:
    static void MsgCommon_NotifyMessage_Res(const NetMsgPtr& msg);
    static void MsgGateWay_SendKickOutReason_Res(const NetMsgPtr& msg);
    static void MsgCommon_Client_RunLuaScript_Res(const NetMsgPtr& msg);
    static void MsgCommon_SyncServerTime_Res(const NetMsgPtr& msg);
    static void MsgCommon_SyncServerInfo_Res(const NetMsgPtr& msg);
    static void MsgGateWay_NotConn_Res(const NetMsgPtr& msg);
};
