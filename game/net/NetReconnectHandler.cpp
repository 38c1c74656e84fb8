#include "game/net/NetReconnectHandler.h"

#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "game/core/GameConfig.h"
#include "game/core/MessageIds.h"
#include "game/net/NetManager.h"
#include "game/net/NetReconnect.h"

namespace {

constexpr int withoutEnd = 10000;  ///< s

void Debug(const std::string& text) {
    if (GameConfig::Instance()->debug_network) Log::Info(text);
}
void NetLost() {
    NetReconnectHandler::instance()->StopReconnect(false);  // a later message may have begun another one
    Ask(NetManager::hooks.netLost);
}

}  // namespace

void NetReconnectHandler::Init() {
    NetReconnect::instance()->OnReconnectSuccess = {instance().get(), &NetReconnectHandler::ReconnectSuccess};
    NetReconnect::instance()->OnReconnectFailed = {instance().get(), &NetReconnectHandler::ReconnectFaild};
}

bool NetReconnectHandler::UseReconect() const {
    return netSituation == NetSituation::Login || GameConfig::Instance()->enable_reconnect;
}

// --- connecting again -----------------------------------------------------------------------------------------------

bool NetReconnectHandler::DoReconnect(const NetMsgPtr& msg, bool isRedo) {
    if (!GameConfig::Instance()->UseNetWork) return false;
    if (!UseReconect()) {
        StopReconnect(false);
        Log::Info("did not enable reconnect and need show Msg Box Here!");
        TellThatNetIsLost();
        return true;
    }
    if (!isRedo && isReconnecting) return false;
    if (netSituation == NetSituation::PVPRace) {
        netSituation = NetSituation::Lobby;
        Ask(NetManager::hooks.leaveOnlineRace);
        NetManager::DisConnect(TCPType::BATTLE);
        if (!isRedo) return true;  // else the line was lost before the race began, and is still wanted
    }
    // The battle server has long gone on without us: what was meant for it is dropped.
    if (msg && msg->TcpType == TCPType::BATTLE) return true;
    if (!isRedo) {
        isReconnecting = true;
        reconnectCount = 1;
    }
    if (!NetReconnect::instance()->DoReconnect(msg, isRedo)) {
        isReconnecting = false;
        return false;
    }
    if (netSituation == NetSituation::Lobby) {
        Ask(NetManager::hooks.closeWaiting);
        Ask(NetManager::hooks.showHint, "自动重连中... 请稍等");
        Ask(NetManager::hooks.showWaiting, withoutEnd);
    }
    Debug("断线重连：Do one Reconnect: " + ToText(reconnectCount));
    return true;
}

void NetReconnectHandler::TellThatNetIsLost() {
    if (GameConfig::Instance()->isUseSDK && Ask(NetManager::hooks.redoPublisherLogin)) return;
    Ask(NetManager::hooks.showMessage, idNetLost, &NetLost, &NetLost);
}

void NetReconnectHandler::ReconnectSuccess() {
    Debug("断线重连： Reconnect Success");
    if (netSituation == NetSituation::Lobby) Ask(NetManager::hooks.showMessage, idReconnected, nullptr, nullptr);
    isReconnecting = false;
    ReconnectOver();
}

void NetReconnectHandler::ReconnectFaild() {
    Debug("断线重连：one Reconnect Failed: " + ToText(reconnectCount));
    if (reconnectCount < NetReconnect::RECONNECT_COUNT) {
        ++reconnectCount;
        DoReconnect(nullptr, true);
        return;
    }
    EndReconnect();
    ShowFailedBox(&NetLost);
    Debug("断线重连： Reconnect Failed");
}

void NetReconnectHandler::StopReconnect(bool showFailedBox) {
    NetReconnect::instance()->StopReconnect();
    EndReconnect();
    if (showFailedBox) ShowFailedBox(nullptr);
    Debug("断线重连： Reconnect Stop");
}

void NetReconnectHandler::EndReconnect() {
    isReconnecting = false;
    ReconnectOver();
    ClearWaitMsgs();
    reconnectCount = 0;
}

void NetReconnectHandler::ReconnectOver() {
    Ask(NetManager::hooks.hideHint);
    Ask(NetManager::hooks.endWaiting);
}

void NetReconnectHandler::ShowFailedBox(Delegate<> onConfirm) {
    int id = netSituation == NetSituation::Login ? idFailedAtLogin : idReconnectFailed;
    Ask(NetManager::hooks.showMessage, id, onConfirm, nullptr);
}

void NetReconnectHandler::ClearWaitMsgs() { NetManager::waitSendMsg.clear(); }

// --- holding messages back ------------------------------------------------------------------------------------------

void NetReconnectHandler::DoPreWait(TCPType type, const NetMsgPtr& msg, bool showWaitUI) {
    if (isPreWaiting || netSituation < NetSituation::Lobby || NetManager::netState[type] != NetState::CONNECTED) return;
    Log::Info("【reconnect PreWait】：DoPreWait");
    isPreWaiting = true;
    if (showWaitUI) Ask(NetManager::hooks.showWaiting, withoutEnd);
    if (!msg) return;
    NetManager::anyMsgNeedWait = msg;
    NetManager::anyMsgSendTime = Time::RealTime();
}

void NetReconnectHandler::StopPreWait(bool clearMsg) {
    if (!isPreWaiting) return;
    Log::Info("【reconnect PreWait】：StopPreWait");
    isPreWaiting = false;
    Ask(NetManager::hooks.endWaiting);
    if (!clearMsg) return;
    NetManager::anyMsgSendTime = 0;
    NetManager::anyMsgNeedWait.reset();
}
