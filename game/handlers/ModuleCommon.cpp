#include "game/handlers/ModuleCommon.h"

#include "game/core/GameConfig.h"
#include "game/core/StringDecode.h"
#include "game/net/NetManager.h"
#include "messages/common.pb.h"
#include "messages/ids.pb.h"

namespace {

constexpr int longestLog = 1024;

void Send(uint32_t id, const google::protobuf::Message& request) {
    NetManager::SendMessageToServer(id, EncodeMessage(request));
}

}  // namespace

void ModuleCommon::MsgCommon_Zone_RunLuaScript_Req(const std::string& script) {
    ClientMessage::MsgCommon_Zone_RunLuaScript_Req request;
    request.set_script(script);
    Send(ClientMessage::MSG_COMMON_ZONE_RUNLUASCRIPT_REQ, request);
}

void ModuleCommon::MsgCommon_SyncServerTime_Req() {
    Send(ClientMessage::MSG_COMMON_SYNC_SERVER_TIME_REQ, ClientMessage::MsgCommon_SyncServerTime_Req());
}

void ModuleCommon::MsgCommon_WriteClientLog_Req(uint32_t key, const std::string& msg) {
    if (!GameConfig::Instance()->UseNetWork) return;
    ClientMessage::MsgCommon_WriteClientLog_Req request;
    request.set_logkey(key);
    request.set_logmsg(StringDecode::String2Byte(msg, longestLog));
    Send(ClientMessage::MSG_COMMON_WRITECLIENTLOG_REQ, request);
}
