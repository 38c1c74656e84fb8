#include "game/login/ModuleLogin.h"

#include <algorithm>
#include <ctime>

#include "engine/scene/Time.h"
#include "game/core/GameConfig.h"
#include "game/core/Logger.h"
#include "game/core/MessageIds.h"
#include "game/core/SceneHost.h"
#include "game/core/Setting.h"
#include "game/login/LoadingMode.h"
#include "game/login/ModulePlayer.h"
#include "game/net/NetReconnect.h"
#include "game/net/NetReconnectHandler.h"
#include "game/net/Requests.h"
#include "game/net/UDPNetManager.h"
#include "game/services/HardwareInfo.h"
#include "game/services/ModuleCommon.h"
#include "game/services/ProfileCollector.h"
#include "game/services/Vexholm_SDK_Entry.h"
#include "game/ui/MessageBox.h"
#include "game/ui/ServerTimeoutHandler.h"
#include "game/ui/UIManager.h"
#include "messages/ids.pb.h"
#include "messages/login.pb.h"

using namespace ClientMessage;

namespace {

constexpr const char* saltSetting = "loginSalt";  ///< must equal the login server's
RoutineHandle gateConnection;                     ///< makes it

LoadingMode& Login() { return *LoadingMode::instance(); }
std::string Device() { return HardwareInfo::instance()->GetIdentify(); }
void WaitForServer() { ServerTimeoutHandler::WaitingServer(10, true, 5); }

/// Who has given up a login isn't led into the game by what it still brings.
bool IsLoggedOut() {
    int state = ModuleLogin::loginState;
    return NetReconnectHandler::instance()->IsAtLogin() &&
           (state == ECLIENT_LOGINSTATE_LOGIN || state == ECLIENT_LOGINSTATE_LOGOUT);
}

bool IsOfLogin(const NetMsgPtr& msg) {
    return msg->Type >= MSG_C2L_CREATE_ACCOUNT_REQ && msg->Type <= MSG_C2L_THIRD_ACCOUNT_LOGIN_REQ;
}

}  // namespace

void ModuleLogin::RegisterNetmsgFunc() {
    SetHandlers(true, {{MSG_C2LD_ENDPOINT_RES, OnResponseLoginCatalog},
                       {MSG_C2LD_LOGINENDPOINT_RES, OnResponseLoginCatalogServerIpAndPort},
                       {MSG_C2L_ENCRYPT_RES, OnResponseLoginServerEncrypt},
                       {MSG_C2L_HANDSHAKE_RES, OnResponseLoginServerHandShake},
                       {MSG_C2L_CREATE_ACCOUNT_RES, OnResponseRegistSuccess},
                       {MSG_C2L_ACCOUNT_LOGIN_RES, OnResponseLoginSuccess},
                       {MSG_C2L_VISITOR_LOGIN_RES, OnResponseGuestCreateSuccess},
                       {MSG_C2L_ACTOR_STATE_RES, OnResponseStateChange},
                       {MSG_C2L_ORDER_UPDATE_RES, OnResponseOrder},
                       {MSG_C2L_ENTERGAME_OK_RES, OnResponseEnterGameOk},
                       {MSG_C2G_HANDSHAKE_RES, OnResponseGateServerHandShake},
                       {MSG_C2G_SEND_CONNECTSUCESS_RES, MsgGateWay_SendConnectSucess_Res},
                       {MSG_HALL_ENTER_SENDACTOR_LIST_RES, OnResponseActorList},
                       {MSG_PROP_CREATEPERSON_RES, OnResponsePlayerInfo}});
}

// --- connecting -----------------------------------------------------------------------------------------------------

Routine ModuleLogin::ConnectToLoginCatalogueServer() {
    WaitForServer();
    Login().StartCountDown("", 10);
    co_await NextFrame();         // a race that is left for the login closes the channel first
    UDPNetManager::DisConnect();  // one that was still loading has left it open
    const GameConfig& config = *GameConfig::Instance();
    ProfileCollector& log = *ProfileCollector::instance();
    if (!UDPNetManager::Connect(config.host, config.port)) {
        log.WriteLogOnStepLoading(" - 设置登录UDP连接失败!");
        co_return;
    }
    log.WriteLogOnStepLoading(" - 设置登录UDP连接成功!");
    static auto question = std::make_shared<NotifyLoginCatelogOperate>(EncodeMessage(MsgDirLogin_GetEndpoint_Req()));
    co_await question;
    ServerTimeoutHandler::HandleResponse();
}

void ModuleLogin::OnResponseLoginCatalog(const NetMsgPtr&) {
    LoadingMode::StopCountDown();
    Log::Info("接收到登录目录服务器的回应，停止发送UDP消息");
    Login().HasNotifiedLoginCatelogServer = true;
}

void ModuleLogin::OnResponseLoginCatalogServerIpAndPort(const NetMsgPtr& msg) {
    auto place = msg->ToProtocalObject<MsgDirLogin_LoginEndpoint_Res>();
    Log::Info("login server: " + place.ip() + ":" + std::to_string(place.nport()));
    NetManager::SetIpAndPort(TCPType::LOGIN, place.ip(), int(place.nport()));
}

void ModuleLogin::MsgLogin_HandShake_Req() {
    ClientMessage::MsgLogin_HandShake_Req request;
    request.mutable_engineversion();
    request.mutable_resourceversion();
    SendRequest(MSG_C2L_HANDSHAKE_REQ, request);
}

void ModuleLogin::OnResponseLoginServerHandShake(const NetMsgPtr&) {
    ServerTimeoutHandler::HandleResponse();
    LoadingMode::StopCountDown();
    Log::Info("收到登录服务器握手消息，连接登录服务器成功");
    UDPNetManager::DisConnect();
    NetReconnect::instance()->FinishHandShake(TCPType::LOGIN);
    // One login at a time: the one that was asked for last, after everything that cancels another.
    auto& parked = NetManager::waitSendMsg;
    auto last = std::find_if(parked.rbegin(), parked.rend(), IsOfLogin);
    if (last != parked.rend()) {
        NetMsgPtr login = *last;
        std::erase_if(parked, IsOfLogin);
        parked.push_back(login);
        WaitForServer();  // who waited for the line now waits for the answer
    }
    NetManager::ResendAllParked();
}

Routine ModuleLogin::ConnectToGateServer(std::string ip, int port) {
    if (NetManager::netState[TCPType::GATE] != NetState::DISCONNECT) co_return;
    NetManager::lastReceivePingPacketTime = Time::RealTime();
    WaitForServer();
    if (auto connected = NetManager::Connect(TCPType::GATE, ip, port)) co_await connected;
    NetManager::lastReceivePingPacketTime = Time::RealTime();
    NetMsgService::instance()->InitGate();
    MsgGateWay_HandShake_Req();
    WaitForServer();
}

void ModuleLogin::MsgGateWay_HandShake_Req() {
    ClientMessage::MsgGateWay_HandShake_Req request;
    request.mutable_hashkey()->set_int64_value(int64_t(gateConnectKey));
    request.mutable_token()->set_str_value(gateConnectToken);
    request.set_ucode(clientUCode);
    request.set_macaddress(Device());
    if (auto publisher = Vexholm_SDK_Entry::InUse()) {
        request.set_servercode(publisher->GetServiceCode());
        request.set_sdkaccountid(Vexholm_SDK_Entry::SdkUserID);
    }
    Log::Info("已连接到网关服，向网关服发送握手消息");
    SendRequest(MSG_C2G_HANDSHAKE_REQ, request);
}

void ModuleLogin::SetClientUCode(std::string code) {
    clientUCode = std::move(code);
    if (GameConfig::Instance()->debug_network) Logger::Instance()->Log("修改 ClientUcode:" + clientUCode);
}

void ModuleLogin::OnResponseGateServerHandShake(const NetMsgPtr& msg) {
    if (IsLoggedOut()) return;
    SetClientUCode(msg->ToProtocalObject<MsgGateWay_HandShake_Res>().ucode());
    Login().SetCurConnectServer();
    if (Login().HasChangedServer()) {
        Login().SetLastServer();
        MsgLogin_ChangeServer_Ok_Res(Login().CurConnectedWordId());
    }
    NetSituation& situation = NetReconnectHandler::instance()->netSituation;
    if (situation < NetSituation::Lobby) situation = NetSituation::Lobby;  // a race goes on when its line is back
}

void ModuleLogin::MsgGateWay_SendConnectSucess_Res(const NetMsgPtr&) {
    NetReconnect::instance()->FinishHandShake(TCPType::GATE);
}

// --- accounts -------------------------------------------------------------------------------------------------------

void ModuleLogin::MsgLogin_AccountLogin_Req(const std::string& account, const std::string& password) {
    ClientMessage::MsgLogin_AccountLogin_Req request;
    std::string now = std::to_string(std::time(nullptr));
    request.set_account(account);
    request.set_password(LoadingMode::Md5Sum(password));
    request.set_logintime(std::stoull(now));
    request.set_authority(LoadingMode::Md5Sum(account + "_" + now + "_" + Setting::GetString(saltSetting, "")));
    SendRequest(MSG_C2L_ACCOUNT_LOGIN_REQ, request);
}

void ModuleLogin::MsgLogin_CreateAccount_Req(const std::string& account, const std::string& password) {
    ClientMessage::MsgLogin_CreateAccount_Req request;
    request.set_account(account);
    request.set_password(LoadingMode::Md5Sum(password));
    request.set_macaddress(Device());
    SendRequest(MSG_C2L_CREATE_ACCOUNT_REQ, request);
}

void ModuleLogin::MsgLogin_VisitorLogin_Req(const std::string& account, const std::string& password) {
    ClientMessage::MsgLogin_VisitorLogin_Req request;
    request.set_macaddress(Device());
    request.set_account(account);
    request.set_password(password);
    SendRequest(MSG_C2L_VISITOR_LOGIN_REQ, request);
}

void ModuleLogin::MsgLogin_ThirdAccountLogin_Req(const std::string& /*appid*/, const std::string& token,
                                                 const std::string& userid) {
    Log::Info("【发送第三方登陆请求！】");
    MsgLogin_ThirdActcountInfo_VH_Android proof;
    proof.set_userid(userid);
    proof.set_token(token);
    ClientMessage::MsgLogin_ThirdAccountLogin_Req request;
    request.set_partnerid(2);
    request.set_extenddata(proof.SerializeAsString());
    request.set_extenddatalen(uint32_t(request.extenddata().size()));
    ProfileCollector::instance()->WriteLog("the publisher's login was sent");
    SendRequest(MSG_C2L_THIRD_ACCOUNT_LOGIN_REQ, request);
}

void ModuleLogin::MsgLogin_CancelAccount_Req() {
    SendRequest(MSG_C2L_CANCEL_ACCOUNT_REQ, ClientMessage::MsgLogin_CancelAccount_Req());
}

void ModuleLogin::MsgLogin_ExitGame_Req() {
    if (NetManager::netState[TCPType::LOGIN] != NetState::CONNECTED) return;
    SendRequest(MSG_C2L_EXIT_GAME_REQ, ClientMessage::MsgLogin_ExitGame_Req());
    loginState = ECLIENT_LOGINSTATE_LOGOUT;
}

/// The gate first: the login server may have to be connected anew, and all that is sent meanwhile waits.
void ModuleLogin::LeaveServers() {
    gateConnection.Stop();
    // In an online race, a line that is missing isn't made: it ends the race.
    NetReconnectHandler::instance()->netSituation = NetSituation::Login;
    ModuleCommon::MsgCommon_ExitGame_Req(ModuleCommon::ExitGameType::BACKTOLOGIN);
    MsgLogin_CancelAccount_Req();
}

void ModuleLogin::OnResponseRegistSuccess(const NetMsgPtr& msg) {
    if (msg->ToProtocalObject<MsgLogin_CreateAccount_Res>().result() == 0) Login().OnResponseRegistSuccess();
}

void ModuleLogin::OnResponseGuestCreateSuccess(const NetMsgPtr& msg) {
    auto guest = msg->ToProtocalObject<MsgLogin_VisitorLogin_Res>();
    Login().SaveGuestAccountAndPassword(guest.account(), guest.password());
    Login().SetCurLoginAccount(guest.account(), guest.password());
    if (GameConfig::Instance()->UseSingleLoginMode)
        SceneHost::Instance()->StartRoutine(Login().DoAutoRegistLogin(guest.account(), guest.password()));
    else Login().SendGuestLoginToServer(guest.account(), guest.password());
}

/// The player's last world when it is open, else the open one with the highest number.
void ModuleLogin::OnResponseLoginSuccess(const NetMsgPtr& msg) {
    ServerTimeoutHandler::HandleResponse();
    auto answer = msg->ToProtocalObject<MsgLogin_AccountLogin_Res>();
    gateConnectKey = answer.key();
    gateConnectToken = answer.token();
    Login().CloseWorlds();
    uint32_t highest = 0;
    for (int i = 0; i < std::min(int(answer.nworldcount()), answer.worldlist_size()); ++i) {
        uint32_t id = answer.worldlist(i).worldid();
        Login().SetServerAvaliable(id);
        highest = std::max(highest, id);
    }
    auto world = Login().GetServerInfo(answer.lastworldid());
    if (!world || !world->available) world = Login().GetServerInfo(highest);
    if (!world) Log::Error("收到没有配置的服务器，worldId is:" + std::to_string(highest));
    Login().OnAccountLoginSuccess(world);
}

void ModuleLogin::OnResponseStateChange(const NetMsgPtr& msg) {
    static constexpr const char* names[] = {"验证", "登录", "选服", "排队", "游戏中", "登出"};
    uint32_t state = msg->ToProtocalObject<MsgLogin_ActorState_Res>().state();
    if (state < std::size(names)) Log::Info(std::string("登录服状态：") + names[state]);
    if (state == ECLIENT_LOGINSTATE_LOGIN) Login().ChangeToUnLoggedInState();
    if (state == ECLIENT_LOGINSTATE_SELECTWORLD) {
        if (Login().IsLoggedIn()) ServerTimeoutHandler::HandleResponse();  // else the login's own answer is yet to come
        Login().curClickLoginCount = 0;
        Login().CloseOrderPanel();
    }
    loginState = int(state);
}

// --- worlds and characters ------------------------------------------------------------------------------------------

void ModuleLogin::MsgLogin_EnterGame_OK_Req(uint32_t worldId) {
    if (loginState != ECLIENT_LOGINSTATE_SELECTWORLD) {
        Log::Error("服务器不处于选服状态、中断发送进入游戏通知, 回到最初态");
        return LoadingMode::OnNetLost();
    }
    Log::Info("MSG_C2L_ENTERGAME_OK_REQ 发送进入游戏成功的消息，worldId is:" + std::to_string(worldId));
    ClientMessage::MsgLogin_EnterGame_OK_Req request;
    request.set_enterworld(worldId);
    SendRequest(MSG_C2L_ENTERGAME_OK_REQ, request);
}

void ModuleLogin::SendCancelEnterGame() { SendRequest(MSG_C2L_SEND_BACKLOGIN_REQ, MsgLogin_SendBackLogin_Req()); }

void ModuleLogin::OnResponseOrder(const NetMsgPtr& msg) {
    if (IsLoggedOut()) return;
    auto queue = msg->ToProtocalObject<MsgLogin_OrderUpDate_Res>();
    Login().ChangeToOrderPanel(queue.order(), queue.remaintime());
}

void ModuleLogin::OnResponseEnterGameOk(const NetMsgPtr& msg) {
    if (IsLoggedOut()) return;
    std::string endpoint = msg->ToProtocalObject<MsgLogin_EnterGame_OK_Res>().endpoint();
    auto gate = LoadingMode::GetServerInfoByEndpoint(endpoint);
    Login().CloseOrderPanel();
    if (!gate) {
        Log::Error("服务器维护");
        return MessageBox::ShowMsgBox(idMaintenance);
    }
    Log::Info("MSG_C2L_ENTERGAME_OK_RES 收到进入游戏成功的消息，endpoint is:" + endpoint);
    if (NetManager::netState[TCPType::GATE] == NetState::CONNECTED) NetManager::DisConnect(TCPType::GATE);
    gateConnection.Stop();  // one that was refused still waits, and would shake hands as well
    gateConnection = SceneHost::Instance()->StartRoutine(ConnectToGateServer(gate->ip, gate->port));
}

void ModuleLogin::MsgLogin_ChangeServer_Ok_Res(uint32_t worldId) {
    Log::Info("MSG_C2L_CHANGE_SERVER_OK_REQ 通知服务器切换区服成功,worldId is:" + std::to_string(worldId));
    ClientMessage::MsgLogin_ChangeServer_Ok_Res request;
    request.set_selectworld(worldId);
    SendRequest(MSG_C2L_CHANGE_SERVER_OK_REQ, request);
}

void ModuleLogin::OnResponseActorList(const NetMsgPtr& msg) {
    ServerTimeoutHandler::HandleResponse();
    Login().IsFirstTimeCreateRole = msg->ToProtocalObject<MsgEnterMgr_SendActorList_Res>().actornum() == 0;
    if (Login().IsFirstTimeCreateRole) Login().ChangeToCreatePlayerPanel();
}

void ModuleLogin::MsgEnterMgr_CreateActorReq(const std::string& actorName, uint32_t riderId, uint32_t skinId) {
    ClientMessage::MsgEnterMgr_CreateActorReq request;
    request.set_actorname(actorName);
    request.set_ndriverid(riderId);
    request.set_ndriverskinid(skinId);
    SendRequest(MSG_HALL_ENTER_MANAGER_CREATEACTOR_REQ, request);
}

void ModuleLogin::OnResponsePlayerInfo(const NetMsgPtr& msg) {
    ServerTimeoutHandler::HandleResponse();
    ModulePlayer::CreatePlayerInfo(msg);
    UIManager::instance()->HideUI("CreatePlayerPanel");
    Login().DoEnterGame(false);
}
