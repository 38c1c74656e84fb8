#include "game/net/NetReconnect.h"

#include "engine/scene/Time.h"
#include "game/core/SceneHost.h"
#include "game/net/NetManager.h"
#include "game/net/NetMsgService.h"
#include "messages/ids.pb.h"

using namespace ClientMessage;

namespace {
bool IsHandShake(const NetMsg& msg) {
    return msg.Type == MSG_C2L_HANDSHAKE_REQ || msg.Type == MSG_C2G_HANDSHAKE_REQ ||
           msg.Type == MSG_BATTLEGATE_CLIENT_HANDSHAKE_REQ;
}
/// What a connection needs to stand.
bool IsOfConnecting(const NetMsg& msg) { return IsHandShake(msg) || msg.Type == MSG_C2G_PING_REQ; }
}  // namespace

bool NetReconnect::InterceptNetMsg(const NetMsg& msg) { return !NetManager::anyMsgNeedWait && !IsOfConnecting(msg); }

bool NetReconnect::IgnoreNetMsg(const NetMsg& msg) {
    return msg.Type == MSG_C2G_EXIT_GAME_REQ || msg.Type == MSG_C2L_EXIT_GAME_REQ;
}

bool NetReconnect::DoReconnect(const NetMsgPtr& msg, bool isRedoReconnect) {
    if (!isRedoReconnect) {
        waitMsg = msg;
        tcpType = msg ? msg->TcpType : TCPType::Unknown;
    }
    if (tcpType == TCPType::Unknown) {
        waitMsg.reset();
        Log::Error("断线重连 - 消息提供的tcp类型有误");
        return false;
    }
    routine.Stop();
    routine = SceneHost::Instance()->StartRoutine(Reconnect());
    return true;
}

Routine NetReconnect::Reconnect() {
    if (!NetManager::ContainsIpAndPort(TCPType::LOGIN) && NetManager::hooks.findLoginServer)
        co_await NetManager::hooks.findLoginServer();
    if (NetManager::netState[tcpType] == NetState::DISCONNECT) {
        isReconnecting = true;
        NetManager::netState[tcpType] = NetState::RECONNECTING;
        waitTime = WAIT_TIME;
        // One that broke off with the last line is parked, and would be answered besides the new line's own.
        std::erase_if(NetManager::waitSendMsg,
                      [this](auto& msg) { return msg->TcpType == tcpType && IsHandShake(*msg); });
        std::string host;
        int port = 0;
        NetManager::GetIpAndPort(tcpType, host, port);
        co_await NetManager::Connect(tcpType, host, port);
    }
    if (!isReconnecting || NetManager::netState[tcpType] != NetState::CONNECTED) co_return;
    Ask(NetManager::hooks.shakeHands, tcpType);
    waitTime = WAIT_TIME;
}

void NetReconnect::Update() {
    if (!isReconnecting) return;
    waitTime -= Time::FrameTime();
    if (waitTime <= 0) ReconnectFailed();
}

void NetReconnect::ReconnectFailed() {
    isReconnecting = false;
    NetManager::DisConnect(tcpType);
    OnReconnectFailed();
}

void NetReconnect::FinishHandShake(TCPType type) {
    if (!isReconnecting || type != tcpType) return;
    NetMsgPtr msg = std::exchange(waitMsg, nullptr);
    if (msg && msg->Type == MSG_C2G_PING_REQ) NetMsgService::RequestPING();
    else if (msg && !IsOfConnecting(*msg)) NetManager::SendFirst(msg);
    tcpType = TCPType::Unknown;
    isReconnecting = false;
    OnReconnectSuccess();
}

void NetReconnect::StopReconnect() {
    routine.Stop();
    NetManager::GiveUpConnect(tcpType);
    if (isReconnecting && tcpType == TCPType::GATE) NetManager::DisConnect(tcpType);  // nobody waits for its greeting
    isReconnecting = false;
    waitMsg.reset();
    tcpType = TCPType::Unknown;
}
