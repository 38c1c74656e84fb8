#include "game/start/NetworkSetup.h"

#include "game/hud/GameResultView.h"
#include "game/login/LoadingMode.h"
#include "game/login/ModuleLogin.h"
#include "game/net/NetManager.h"
#include "game/net/NetReconnectHandler.h"
#include "game/net/UDPNetManager.h"
#include "game/race/ModuleSingleRace.h"
#include "game/race/RaceMode.h"
#include "game/services/ModuleCommon.h"
#include "game/services/Vexholm_SDK_Entry.h"
#include "game/shop/PVPHallRoomMate.h"
#include "game/ui/LuaManager.h"
#include "game/ui/MessageBox.h"
#include "game/ui/ServerTimeoutHandler.h"
#include "game/ui/UIManager.h"

namespace {

std::string MessageText(int id) {
    auto message = MessageBox::GetMsgInfoDic(id);
    return message ? message->msg.value_or("") : "";
}

void ShakeHands(TCPType type) {
    if (type == TCPType::LOGIN) ModuleLogin::MsgLogin_HandShake_Req();
    if (type == TCPType::GATE) ModuleLogin::MsgGateWay_HandShake_Req();
    if (type == TCPType::BATTLE) ModuleSingleRace::MsgBattleGate_Client_HandShake_Req();
}

bool RedoPublisherLogin() {
    if (!Vexholm_SDK_Entry::NeedSendThirdLogin) return false;
    LoadingMode::instance()->BackToLoginScene();
    LoadingMode::instance()->AutoSendThirdLogin();  // nothing is left to do when the login view has sent it already
    return true;
}

void LeaveOnlineRace() {
    if (Ref<GameResultView> results = GameResultView::Instance()) {
        results->ReturnGarage();
    } else {  // it comes with the race's other views, which are still to be loaded
        GameResultView::GoToGarage();
        RaceMode::instance()->RequestQuitRace();
    }
    PVPHallRoomMate::instance()->RequestExitRoom();
}

}  // namespace

void ConnectNetworkToGame() {
    NetManager::hooks = {
        .messageText = MessageText,
        .showMessage = [](int id, Delegate<> ok, Delegate<> cancel) { MessageBox::ShowMsgBox(id, ok, cancel); },
        .showWaiting = [](int seconds) { ServerTimeoutHandler::WaitingServer(seconds); },
        .endWaiting = [] { ServerTimeoutHandler::HandleResponse(); },
        .closeWaiting = [] { UIManager::instance()->DestroyUI("ServerTimeoutPanel"); },
        .showHint = [](const std::string& text) { UIManager::instance()->InteractiveHint(text); },
        .hideHint = [] { UIManager::instance()->HideUI("InteractiveHintPanel"); },
        .netLost = LoadingMode::OnNetLost,
        .redoPublisherLogin = RedoPublisherLogin,
        .findLoginServer = ModuleLogin::ConnectToLoginCatalogueServer,
        .shakeHands = ShakeHands,
        .requestServerTime = ModuleCommon::MsgCommon_SyncServerTime_Req,
        .writeClientLog = ModuleCommon::MsgCommon_WriteClientLog_Req,
        .leaveOnlineRace = LeaveOnlineRace,
        .tellScripts = [](uint32_t id) { LuaManager::instance()->OnReceiveMsg(id); },
    };
    NetManager::Init();
    NetReconnectHandler::Init();
}

void ShutDownNetwork() {
    NetManager::hooks = {};
    NetReconnectHandler::ClearWaitMsgs();
    NetManager::DisConnectAll();
    UDPNetManager::DisConnect();
}
