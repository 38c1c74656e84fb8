#include "game/services/ModuleCommon.h"

#include "game/core/GameConfig.h"
#include "game/core/MessageIds.h"
#include "game/core/SceneChange.h"
#include "game/net/NetReconnectHandler.h"
#include "game/net/Requests.h"
#include "game/shop/ShopModule.h"
#include "game/ui/LuaManager.h"
#include "game/ui/MessageBox.h"
#include "game/ui/ServerTimeoutHandler.h"
#include "messages/common.pb.h"
#include "messages/ids.pb.h"
#include "messages/login.pb.h"

using namespace ClientMessage;

void ModuleCommon::RegisterNetmsgFunc(bool bRegist) {
    SetHandlers(bRegist, {{MSG_COMMON_NOTIFYMESSAGE_RES, MsgCommon_NotifyMessage_Res},
                          {MSG_C2G_SENDKICKOUT_RES, MsgGateWay_SendKickOutReason_Res},
                          {MSG_COMMON_CLIENT_RUNLUASCRIPT_RES, MsgCommon_Client_RunLuaScript_Res},
                          {MSG_COMMON_SYNC_SERVERINFO_RES, MsgCommon_SyncServerInfo_Res},
                          {MSG_COMMON_SYNC_SERVER_TIME_RES, MsgCommon_SyncServerTime_Res},
                          {MSG_C2G_NOT_CON_RES, MsgGateWay_NotConn_Res}});
}

// --- requests -------------------------------------------------------------------------------------------------------

void ModuleCommon::MsgCommon_Zone_RunLuaScript_Req(const std::string& script) {
    ClientMessage::MsgCommon_Zone_RunLuaScript_Req request;
    request.set_script(script);
    SendRequest(MSG_COMMON_ZONE_RUNLUASCRIPT_REQ, request);
}

void ModuleCommon::MsgCommon_SyncServerTime_Req() {
    SendRequest(MSG_COMMON_SYNC_SERVER_TIME_REQ, ClientMessage::MsgCommon_SyncServerTime_Req());
}

void ModuleCommon::MsgCommon_WriteClientLog_Req(uint32_t key, const std::string& msg) {
    if (!GameConfig::Instance()->UseNetWork) return;
    ClientMessage::MsgCommon_WriteClientLog_Req request;
    request.set_logkey(key);
    request.set_logmsg(msg);
    SendRequest(MSG_COMMON_WRITECLIENTLOG_REQ, request);
}

void ModuleCommon::MsgCommon_ExitGame_Req(ExitGameType quitType) {
    if (NetManager::netState[TCPType::GATE] != NetState::CONNECTED) return;
    MsgGateWay_ExitGame_Req request;
    request.set_exittime(uint32_t(NetMsgService::LocalSeconds()));
    request.set_exitcontrol(uint32_t(quitType));
    SendRequest(MSG_C2G_EXIT_GAME_REQ, request);
    evtExit();
}

// --- from the server ------------------------------------------------------------------------------------------------

void ModuleCommon::MsgCommon_NotifyMessage_Res(const NetMsgPtr& msg) {
    ServerTimeoutHandler::HandleResponse();
    auto notice = msg->ToProtocalObject<ClientMessage::MsgCommon_NotifyMessage_Res>();
    roomExist = notice.wndtype();
    if (notice.messageid() == 0) {  // it brings its own text
        auto tip = std::make_shared<MessageBox::msgInfo>();
        tip->msg = tip->msgTmp = notice.szmessage();
        return MessageBox::Show(tip);
    }
    auto entry = MessageBox::GetMsgInfoDic(int(notice.messageid()));
    if (!entry) return Log::Info("服务器提示:" + notice.szmessage());
    entry->messageId = int(notice.messageid());
    if (notice.wndtype() != 0) entry->WndType = int(notice.wndtype());
    entry->messageType = int(notice.messagetype());
    if (entry->messageType == 0)
        entry->msgTmp = notice.szmessage().empty() ? entry->msg : std::optional(notice.szmessage());
    if (entry->messageType == 1) {
        entry->messageParamList.clear();
        for (auto& parameter : notice.messageparamlist())
            entry->messageParamList.push_back(parameter.propvalue().str_value());
        entry->msgTmp = MessageBox::ParaReplace(entry->msg, std::nullopt, entry->messageParamList);
    }
    Log::Info("收到提示：" + entry->msg.value_or(""));
    MessageBox::ShowMsgBox(entry->messageId);
    LuaManager::instance()->OnReceiveMsg(msg->Type);
}

void ModuleCommon::MsgGateWay_SendKickOutReason_Res(const NetMsgPtr& msg) {
    uint32_t reason = msg->ToProtocalObject<ClientMessage::MsgGateWay_SendKickOutReason_Res>().nreason();
    ServerTimeoutHandler::HandleResponse();
    Log::Info("【玩家被踢出】 receive kickout notify, reason is:" + std::to_string(reason));
    NetReconnectHandler::instance()->StopReconnect(false);
    SceneChange::LogInAgain();  // takes all views with it
    MessageBox::ShowMsgBox(int(reason));
}

void ModuleCommon::MsgCommon_Client_RunLuaScript_Res(const NetMsgPtr& msg) {
    LuaManager::instance()->DoServerString(
        msg->ToProtocalObject<ClientMessage::MsgCommon_Client_RunLuaScript_Res>().script());
}

void ModuleCommon::MsgCommon_SyncServerTime_Res(const NetMsgPtr& msg) {
    auto answer = msg->ToProtocalObject<ClientMessage::MsgCommon_SyncServerTime_Res>();
    NetMsgService::SetServerTime(answer.servertime(), NetMsgService::LocalSeconds());
}

void ModuleCommon::MsgCommon_SyncServerInfo_Res(const NetMsgPtr& msg) {
    auto answer = msg->ToProtocalObject<ClientMessage::MsgCommon_SyncServerInfo_Res>();
    ShopModule::instance()->UpdateServerData(answer.launchtime(), answer.worldid());
}

void ModuleCommon::MsgGateWay_NotConn_Res(const NetMsgPtr&) {
    NetReconnectHandler::instance()->StopReconnect(true);
    Delegate<> back([] { SceneChange::LogInAgain(); });
    MessageBox::ShowMsgBox(idNetLost, back, back);
}
