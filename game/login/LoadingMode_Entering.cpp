// From a chosen world into the game, with a new character first where there is none; and every way back to the login.
#include <cmath>
#include <ctime>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/render/Light.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/InputField.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "game/core/AssetManager.h"
#include "game/core/GameConfig.h"
#include "game/core/GameMode.h"
#include "game/core/GlobalStrings.h"
#include "game/core/Logger.h"
#include "game/core/MessageIds.h"
#include "game/core/SceneHost.h"
#include "game/garage/GarageMode.h"
#include "game/garage/GarageSystem.h"
#include "game/login/LoadingMode.h"
#include "game/login/ModuleLogin.h"
#include "game/net/NetManager.h"
#include "game/net/NetMsgService.h"
#include "game/net/NetReconnectHandler.h"
#include "game/player/PlayerInfo.h"
#include "game/player/PropStorageModule.h"
#include "game/race/ModuleSingleRace.h"
#include "game/race/RecordManager.h"
#include "game/services/HardwareInfo.h"
#include "game/services/ModuleCommon.h"
#include "game/services/ProfileCollector.h"
#include "game/services/Vexholm_SDK_Entry.h"
#include "game/shop/ChapterManager.h"
#include "game/shop/ShopModule.h"
#include "game/tutorial/NoobGuideModule.h"
#include "game/tutorial/UIGuideClick.h"
#include "game/tutorial/UIGuideModule.h"
#include "game/ui/MessageBox.h"
#include "game/ui/ServerTimeoutHandler.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIMessageBox.h"

namespace {
constexpr int waitTimeForServer = 10;  ///< s
}  // namespace

// --- entering -------------------------------------------------------------------------------------------------------

void LoadingMode::OnClickEnterGame() {
    if (!GameConfig::Instance()->UseNetWork) return OnClickeSingleRace();
    if (!confirmAgreement) return MessageBox::ShowMsgBox(idNoAgreement);
    if (!selectedServerInfo) {
        Log::Error("选择的网关服务器数据不存在");
        return MessageBox::ShowMsgBox(idMaintenance);
    }
    if (NetManager::netState[TCPType::LOGIN] == NetState::CONNECTED && !NetManager::IsLineAlive(TCPType::LOGIN)) {
        OnNetLost();  // the server has closed it while the player was away
        return MessageBox::ShowMsgBox(idNetLost);
    }
    ServerTimeoutHandler::WaitingServer(waitTimeForServer);
    ModuleLogin::MsgLogin_EnterGame_OK_Req(selectedServerInfo->worldId);
}

void LoadingMode::ChangeToOrderPanel(uint32_t order, uint32_t time) {
    using Button = UIMessageBox::MessageBoxButton;
    if (time < 5) return;
    isQueueing = true;
    ServerTimeoutHandler::HandleResponse();
    ShowPart("PanelMask", true);
    UIMessageBox::Show("提示", "当前排队人数:" + std::to_string(order) + ", 预计需要时间:" + std::to_string(time),
                       Button::OK, [](Button) {
                           instance()->CloseOrderPanel();  // the answer may never come
                           ServerTimeoutHandler::WaitingServer(waitTimeForServer);
                           ModuleLogin::SendCancelEnterGame();
                       });
}

void LoadingMode::CloseOrderPanel() {
    isQueueing = false;
    UIMessageBox::Close();
    ShowPart("PanelMask", false);
}

void LoadingMode::ChangeToCreatePlayerPanel() {
    if (loginPanel) loginPanel->SetActive(false);
    UIManager::instance()->HideUI("Loading");
    UIManager::instance()->ShowUI("CreatePlayerPanel", "ui/login", GameLayer::MASK, true);
    if (SceneObject::Find("Directional light")) return;
    SceneObject::Create("Directional light")->AddComponent<Light>();
}

/// Servers keep 16 bytes of a name.
void LoadingMode::AddCreatePlayerNameLengthLimit() {
    constexpr size_t longestName = 16;
    Ref<SceneObject> view = UIManager::instance()->GetUI("CreatePlayerPanel");
    Ref<InputField> name = view ? UIManager::FindChild<InputField>(view.Get(), "InputFieldPlayerName") : nullptr;
    if (!name) return;
    name->onValidateInput = [](const std::string& text, int, char32_t character) {
        size_t bytes = character < 0x80 ? 1 : character < 0x800 ? 2 : character < 0x10000 ? 3 : 4;
        return text.size() + bytes <= longestName ? character : 0;
    };
}

void LoadingMode::SendCreateActor(const std::string& actorName, int roleId, int skinId) {
    ModuleLogin::MsgEnterMgr_CreateActorReq(actorName, uint32_t(roleId), uint32_t(skinId));
    ServerTimeoutHandler::WaitingServer(waitTimeForServer);
}

void LoadingMode::CancelAccountReq() { ModuleLogin::MsgLogin_CancelAccount_Req(); }

void LoadingMode::BackToLoginPanelFromCreatePlayerPanel() {
    if (auto publisher = Vexholm_SDK_Entry::InUse()) return publisher->Vexholm_SwitchAccount();
    std::string account = GameConfig::Instance()->Account, password = GameConfig::Instance()->Password;
    OnNetLost();
    if (isGuestLogin) SendGuestLoginToServer(account, password);
    else SendAccountLoginToServer(account, password);
    isAutoLogin = true;  // to the enter button, not straight back here
}

void LoadingMode::DoEnterGame(bool /*forceEnter*/) {
    RecordManager::instance()->InitRecordFiles();  // each player has a list of his own
    RequestSignRewardInfor();
    std::string line = "SVN版本：0 " + HardwareInfo::instance()->GetDeviceInfo();
    Logger::Logs(line, LogType::Default);
    NetMsgService::SendLogToServer(0, line);
    if (!loginPanel) return;
    CoverLogin();
    SaveLoginServer();
    DropLoginPanel();
    LoadScene();
    NetReconnectHandler::instance()->netSituation = NetSituation::Lobby;  // first: the end of the login is no loss
    NetManager::DisConnect(TCPType::LOGIN);
}

void LoadingMode::CoverLogin() {
    UIManager::instance()->CancelHideUI("Loading");
    if (txtLoading) txtLoading->SetText("加载中...");
}

void LoadingMode::DropLoginPanel() {
    UIManager::instance()->DestroyUI("CreatePlayerPanel");
    UIManager::instance()->DestroyUI("PanelLogin");
    loginPanel = nullptr;
}

/// Again at each midnight, for as long as the client runs.
void LoadingMode::RequestSignRewardInfor() {
    if (NetManager::netState[TCPType::GATE] == NetState::CONNECTED)
        ModuleCommon::MsgCommon_Zone_RunLuaScript_Req("RequestSignInInfo");
    if (!SceneObject::Find(DravikSceneConfig::GAMEMAIN)) return;
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    int untilMidnight = 86400 - (local.tm_hour * 3600 + local.tm_min * 60 + local.tm_sec);
    signInRequest.Stop();  // one is planned at a time
    signInRequest = SceneHost::Instance()->StartRoutine([](float seconds) -> Routine {
        co_await Seconds(seconds);
        instance()->RequestSignRewardInfor();
    }(float(std::max(untilMidnight, 60))));
}

void LoadingMode::LoadScene() {
    ProfileCollector::instance()->WriteLogOnStartLoading(" - 准备进入车库", DravikSceneConfig::GARAGE_02);
    if (auto publisher = Vexholm_SDK_Entry::InUse()) publisher->Vexholm_CloseFrame();
    NoobGuideModule& guide = *NoobGuideModule::instance();
    const GameConfig& config = *GameConfig::Instance();
    if (config.UseNetWork && config.enableUseNoobGuide && !guide.IsFinishNoobGuide()) {
        guide.EnterNoobGuide();
        guide.m_beenEnterNoobGuide = true;
        return;
    }
    Logger::Logs("载入车库场景", LogType::Default);
    LoadScene(DravikSceneConfig::GARAGE_02);
}

void LoadingMode::LoadScene(const std::string& scene) {
    constexpr const char* picturesBundle = "ui/texture/loading";
    UIManager& views = *UIManager::instance();
    auto picture = AssetManager::LoadAsset<Texture>(picturesBundle, "Loading_1");
    Ref<SceneObject> mask = views.maskLayer();
    if (!mask || !mask->Place().Find("Loading")) {
        Ref<SceneObject> image = UIManager::CreateImage("Loading");
        Ref<RawImage> control = image->GetComponent<RawImage>();
        control->SetTexture(picture);
        control->SetNativeSize();
        views.ShowUI(image.Get(), picturesBundle, GameLayer::MASK, true);
    }
    AssetManager::UnLoadAssetBundle(picturesBundle);
    // Nothing would ever take the picture away again.
    if (!Scenes::Load(scene)) views.DestroyUI("Loading");
}

void LoadingMode::OnSceneLoaded(Scene& scene) {
    if (scene.Name() != DravikSceneConfig::GARAGE_02) return;
    GarageMode::instance()->IsEnterFromLoginState = true;
    GameMode::SetCurrent(GarageMode::instance());
}

void LoadingMode::OnClickeSingleRace() { SceneHost::Instance()->StartRoutine(DoSingleRace()); }

Routine LoadingMode::DoSingleRace() {
    if (!loginPanel) co_await NextFrame();
    CoverLogin();
    DropLoginPanel();
    LoadScene();
}

// --- back -----------------------------------------------------------------------------------------------------------

void LoadingMode::OnNetLost() {
    Log::Warning("OnNetLost");
    // The server may have moved: the directory is asked anew, unless the line to it stands.
    if (NetManager::netState[TCPType::LOGIN] != NetState::CONNECTED) NetManager::SetIpAndPort(TCPType::LOGIN, "", 0);
    if (auto publisher = Vexholm_SDK_Entry::InUse()) return publisher->Vexholm_Logout();  // its answer leads back
    ModuleLogin::LeaveServers();
    instance()->BackToLoginScene();
}

void LoadingMode::OnUnregistAccount() {
    PropStorageModule::instance()->ClearData();
    PlayerInfo::ClearPlayerInfoData();
    GarageSystem::instance()->ClearGarageData();
    ChapterManager::ClearPVEData();
    NoobGuideModule::instance()->Destroy();
    UIGuideModule::instance()->Destroy();
    UIGuideClick::instance()->Destroy();
    Destroy();
    ShopModule::instance()->ClearModule();
    GarageSystem::instance()->NeedShowSignUI = true;
}

void LoadingMode::BackToLoginScene() {
    if (Engine::IsQuitting()) return;
    Log::Info("LoadingMode.BackToLoginScene");
    ModuleSingleRace::DisconnectToBattleGateServer();
    NetReconnectHandler::instance()->netSituation = NetSituation::Login;
    ModuleLogin::SetClientUCode("");
    if (loginPanel) {  // it was never left
        OnUnregistAccount();
        return ChangeToUnLoggedInState();
    }
    S_fromFirstIn = false;
    Log::Info("退回登陆场景");
    UIManager::instance()->DestroyAllUI();
    ChapterManager::instance()->CurRaceMode = EnumRaceMode::eNone;
    Assets::Unload(SceneHost::Bundle());
    OnUnregistAccount();
    SceneHost::Instance()->StartRoutine(LoadLoginScene());
}

Routine LoadingMode::LoadLoginScene() {
    GameMode::SetCurrent(nullptr);  // the login may be current still, and begins anew all the same
    GameMode::SetCurrent(instance());
    for (auto& root : Scenes::Active().Roots())
        if (root) root->DestroyAtOnce();
    co_await Scenes::Unload();
}
