#include "game/net/NetMsgService.h"

#include "engine/classes/Describe.h"
#include "engine/scene/Time.h"
#include "game/core/DateTime.h"
#include "game/net/NetManager.h"
#include "game/net/ScriptMessages.h"
#include "game/net/UDPNetMsg.h"
#include "messages/ids.pb.h"
#include "messages/login.pb.h"

using namespace ClientMessage;

void NetMsgService::Describe(ClassDescription<NetMsgService>& about) {
    about.ForScripts();
    about.StaticProperty("instance", &NetMsgService::instance);
    about.StaticOperation("Destory", &NetMsgService::DestoryByScript);
    about.StaticOperation("CreateMsgBytes", &ScriptMessages::Encode);
    about.Operation("InitGate", &NetMsgService::InitGate);
    about.Operation("RegisterHandler", &NetMsgService::RegisterHandler);
    about.Operation("UnRegisterHandler", &NetMsgService::UnRegisterHandler);
    about.Operation("RegisterUdpHandler", &NetMsgService::RegisterUdpHandler);
    about.Operation("UnRegisterUDPHandler", &NetMsgService::UnRegisterUDPHandler);
    about.Operation("OnReceiveMsg", &NetMsgService::OnReceiveMsg);
    about.Operation("OnReceiveUDPMsg", &NetMsgService::OnReceiveUDPMsg);
    about.Operation("SendQuitReqest", &NetMsgService::SendQuitReqest);
    about.StaticOperation("RequestPING", &NetMsgService::RequestPING);
    about.StaticOperation("RequestServerTime", &NetMsgService::RequestServerTime);
    about.StaticOperation("GetServerTime", &NetMsgService::GetServerTime);
    about.StaticOperation("SetServerTime", &NetMsgService::SetServerTime);
    about.StaticOperation("SendLogToServer", &NetMsgService::SendLogToServer);
    about.Property("PingDelay", &NetMsgService::PingDelay);
}

NetMsgService::NetMsgService() { NetManager::ReceiveMsg.Add(this, &NetMsgService::OnReceiveMsg); }
NetMsgService::~NetMsgService() { NetManager::ReceiveMsg.Remove(this, &NetMsgService::OnReceiveMsg); }

// --- handlers -------------------------------------------------------------------------------------------------------

void NetMsgService::UnRegisterHandler(uint32_t id, const Handler& handler) {
    auto found = _msgHandleMap.find(id);
    if (found != _msgHandleMap.end()) found->second.Remove(handler);
}

void NetMsgService::UnRegisterUDPHandler(uint32_t id, const UdpHandler& handler) {
    auto found = _msgUdpHandleMap.find(id);
    if (found != _msgUdpHandleMap.end()) found->second.Remove(handler);
}

void NetMsgService::OnReceiveMsg(const NetMsgPtr& msg) {
    if (!msg) throw Error("OnReceiveMsg wants a message");
    auto found = _msgHandleMap.find(msg->Type);
    if (found == _msgHandleMap.end()) return;
    Handler handlers = found->second;  // one of them may register more and move the map
    handlers(msg);
}

void NetMsgService::OnReceiveUDPMsg(const std::shared_ptr<UDPNetMsg>& msg) {
    if (!msg) throw Error("OnReceiveUDPMsg wants a message");
    auto found = _msgUdpHandleMap.find(msg->Type);
    if (found == _msgUdpHandleMap.end()) return;
    UdpHandler handlers = found->second;
    handlers(msg);
}

// --- pings ----------------------------------------------------------------------------------------------------------

void NetMsgService::InitGate() {
    Handler onPing(this, &NetMsgService::OnGatewayClientPingRes);
    UnRegisterHandler(MSG_C2G_PING_RES, onPing);
    RegisterHandler(MSG_C2G_PING_RES, onPing);
    Log::Info("--------register OnGatewayClientPingRes");
}

void NetMsgService::RequestPING() {
    if (!NetManager::isPingUnderWay) SendPing();
}

void NetMsgService::SendPing() {
    MsgGateWay_Client_ping_Req request;
    request.set_nclienttick(LocalSeconds());
    NetManager::lastSendPingPacketTime = Time::RealTime();
    NetManager::isPingUnderWay = NetManager::netState[TCPType::GATE] == NetState::CONNECTED;
    NetManager::SendMessageToServer(MSG_C2G_PING_REQ, CreateMsgBytes(request));
}

void NetMsgService::OnGatewayClientPingRes(const NetMsgPtr& msg) {
    NetManager::lastReceivePingPacketTime = Time::RealTime();
    auto reply = msg->ToProtocalObject<MsgGateWay_Client_ping_Res>();
    SetServerTime(reply.nservertick(), uint32_t(LocalSeconds()));
    _pingDelay = reply.nlatency();
    // What comes in the frame of the last ping answers an older one: one ping is under way at a time, whatever is sent.
    if (NetManager::lastSendPingPacketTime != Time::RealTime()) SendPing();
    Ask(NetManager::hooks.tellScripts, msg->Type);
}

// --- the server's clock and log -------------------------------------------------------------------------------------

void NetMsgService::RequestServerTime() { Ask(NetManager::hooks.requestServerTime); }

void NetMsgService::SetServerTime(uint64_t serverTime, uint64_t localTime) {
    instance()->_serverTime = serverTime;
    instance()->_localTime = localTime;
}

uint32_t NetMsgService::GetServerTime() {
    return uint32_t(instance()->_serverTime) + uint32_t(LocalSeconds()) - uint32_t(instance()->_localTime);
}

uint64_t NetMsgService::LocalSeconds() { return uint64_t(Time::LocalTicks() / DateTime::ticksPerSecond); }

void NetMsgService::SendLogToServer(uint32_t key, const std::string& msg) {
    Ask(NetManager::hooks.writeClientLog, key, msg);
}
