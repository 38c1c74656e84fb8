#include "game/login/LoadingMode.h"

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/script/ScriptState.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/core/AssetManager.h"
#include "game/core/AudioCommon.h"
#include "game/core/GameConfig.h"
#include "game/core/GameMode.h"
#include "game/core/Logger.h"
#include "game/core/ResourcesUtil.h"
#include "game/core/SceneHost.h"
#include "game/core/Setting.h"
#include "game/garage/GarageSystem.h"
#include "game/garage/ModuleGarage.h"
#include "game/login/HotUpdate.h"
#include "game/login/ModuleLogin.h"
#include "game/net/NetManager.h"
#include "game/net/NetReconnectHandler.h"
#include "game/net/UDPNetManager.h"
#include "game/player/PropStorageModule.h"
#include "game/race/RaceMode.h"
#include "game/race/RecordManager.h"
#include "game/render/EffectSettingModule.h"
#include "game/shop/ChapterManager.h"
#include "game/shop/ModulePVE.h"
#include "game/shop/PVPCreatMapManager.h"
#include "game/shop/PVPHallRoomMate.h"
#include "game/shop/PVPMatch.h"
#include "game/shop/ShopModule.h"
#include "game/start/GameManager.h"
#include "game/tables/ExcelData.h"
#include "game/tutorial/NoobGuideModule.h"
#include "game/tutorial/UIGuideModule.h"
#include "game/ui/DirtyTextFilter.h"
#include "game/ui/LuaManager.h"
#include "game/ui/MessageBox.h"
#include "game/ui/UIManager.h"

using namespace AudioSounds;

void LoadingMode::Describe(ClassDescription<LoadingMode>& about) {
    about.Base<GameMode>();
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    DescribeSteps<LoadingMode>(about);
    about.Operation("InitFrameWorkAfterHotUpdate", [](LoadingMode&) {});  // as well
    about.Operation("OnDestroy", &LoadingMode::OnDestroy);
    about.Operation("Destroy", &LoadingMode::Destroy);
    about.Operation("SetSliderValue", &LoadingMode::SetSliderValue);
    about.Operation("SetProgressActive", &LoadingMode::SetProgressActive);
    about.Operation("SetTips", &LoadingMode::SetTips);
    about.Operation("SetDetail", &LoadingMode::SetDetail);
    about.Operation("QuitGame", &LoadingMode::QuitGame);
    about.StaticVariable("S_fromFirstIn", &LoadingMode::S_fromFirstIn);
    about.StaticVariable("m_enterCount", &LoadingMode::m_enterCount);
    about.StaticVariable("loadingTipsList", &LoadingMode::loadingTipsList);
    about.StaticVariable("tipsChangeIntervalTime", &LoadingMode::tipsChangeIntervalTime);
    about.StaticOperation("Md5Sum", &LoadingMode::Md5Sum);
    about.StaticOperation("GetActivatedAdaptorMacAddress", &LoadingMode::GetActivatedAdaptorMacAddress);
    about.State("curClickLoginCount", &LoadingMode::curClickLoginCount);
    about.Operation("AddCreatePlayerNameLengthLimit", &LoadingMode::AddCreatePlayerNameLengthLimit);
    about.Operation("SendCreateActor", &LoadingMode::SendCreateActor);
    about.Operation("BackToLoginPanelFromCreatePlayerPanel", &LoadingMode::BackToLoginPanelFromCreatePlayerPanel);
    about.Operation("CancelAccountReq", &LoadingMode::CancelAccountReq);
    about.State("IsFirstTimeCreateRole", &LoadingMode::IsFirstTimeCreateRole);
}

LoadingMode::LoadingMode() { ModuleLogin::RegisterNetmsgFunc(); }
LoadingMode::~LoadingMode() = default;
void LoadingMode::OnDestroy() { hotUpdate.reset(); }

// --- the mode -------------------------------------------------------------------------------------------------------

void LoadingMode::Enter() {
    Logger::Logs("LoadingMode enter!", LogType::Default);
    if (!leadsToLogin) GameConfig::Instance()->UseNetWork = false;
    initFrameWorkCoroutine = SceneHost::Instance()->StartRoutine(InitializeFrameWork());
    Scenes::Loaded().Add(Delegate<Scene&>(this, &LoadingMode::OnSceneLoaded));
    NetReconnectHandler::instance()->netSituation = NetSituation::Login;
}

void LoadingMode::Update() {
    if (GameConfig::Instance()->UseNetWork && NetManager::netState[TCPType::LOGIN] != NetState::CONNECTED)
        UDPNetManager::Update();
    if (hotUpdate) hotUpdate->Update();
    UpdateCountDown();
}

void LoadingMode::Exist() {
    initFrameWorkCoroutine.Stop();
    Scenes::Loaded().Remove(Delegate<Scene&>(this, &LoadingMode::OnSceneLoaded));
    Assets::Unload("ui/texture/loading");
    SetDetail("");
}

// --- start-up -------------------------------------------------------------------------------------------------------

Routine LoadingMode::InitializeFrameWork() {
    if (m_initedFramework) {  // back from the game
        SceneHost::Instance()->StartRoutine(InitFrameWorkAfterHotUpdate());
        co_return;
    }
    UIManager::instance()->Init(&GameManager::Instance()->Owner());
    AssetManager::instance()->Init();
    if (GameConfig::IsEnableHotUpdate() && leadsToLogin) {
        hotUpdate = std::make_unique<HotUpdate>();
        co_await hotUpdate->InitLocalResourcesList();
    }
    Setting::Load();
    co_await AudioCommon::Init();
    for (int bank = int(EnumAudioBank::Bank_Weather); bank < int(EnumAudioBank::Bank_Size_Max); ++bank)
        AudioCommon::LoadBankAssetBundle(EnumAudioBank(bank), false);
    co_await UIManager::instance()->InitUiBgmMusic();
    ModuleGarage::RegisterNetmsgFunc(true);
    RecordManager::instance()->InitRecordFiles();
    if (leadsToLogin) InitLoadingUI();
    SceneHost::Instance()->StartRoutine(InitFrameWorkAfterHotUpdate());
}

Routine LoadingMode::InitFrameWorkAfterHotUpdate() {
    if (m_initedFramework) {
        InitLoadingUI();
        InitializeGame();
        co_return;
    }
    co_await ExcelData::Instance()->LoadData();
    UIGuideModule::instance()->Init();
    if (hotUpdate) {
        SetTips("");
        SetDetail("正在获取版本信息......");
        co_await hotUpdate->InitHotUpdate();
    }
    if (Engine::IsQuitting() || HotUpdate::QuitAppTag) co_return;
    LuaManager::instance()->Init();
    MessageBox::LoadData();
    if (GameConfig::Instance()->UseNetWork && leadsToLogin) {
        if (GameConfig::Instance()->useLocalServerConfig) ReadBuiltInWorlds();
        else co_await RefreshServerConfig();
        while (!isRemoteServerCfgLoaded) co_await NextFrame();
        InitRecentServerList();
    }
    InitializeGame();
    Logger::Logs("InitializeFrameWork finish!", LogType::Default);
    m_initedFramework = true;
    evtFrameworkReady();
}

void LoadingMode::ReadBuiltInWorlds() {
    auto text = [](const char* name) {
        auto asset = ResourcesUtil::LoadTextAsset(name);
        return asset ? asset->bytes : std::string();
    };
    std::string link;
    InitServerDirFile(text("LoginDir"), link);
    GameConfig& config = *GameConfig::Instance();
    if (directoryPort) config.port = directoryPort;
    Log::Info("【解析目录服文件】 ip:" + config.host + ",port:" + ToText(config.port));
    InitServerListFromConfigXml(text("serverlist"));
    isRemoteServerCfgLoaded = true;
}

void LoadingMode::InitializeGame() {
    UIManager::instance()->ShowUINoAsync("TaparPanel", "ui/loading", GameLayer::PANEL, false);
    if (!m_initedFramework) {
        if (GameConfig::Instance()->clearLoginInfo) ResetLoginInfo();
        Guarded("the loading tips", [this] { InitLoadingTipsList(); });  // neither is worth a start that never ends
        Guarded("the word list", [] { DirtyTextFilter::Init(); });
        LoadGameModules();
        EffectSettingModule::InitModule();
    }
    PropStorageModule::instance()->InitPropStorageModule();
    if (leadsToLogin) InitPanelLogin();
}

void LoadingMode::LoadGameModules() {
    Logger::Logs("初始化游戏数据", LogType::Default);
    ChapterManager::instance()->LoadData();
    ModulePVE::RegisterNetmsgFunc(true);
    RaceMode::instance()->RegisterNetmsgFunc(true);
    GarageSystem::instance()->InitCarList();
    ShopModule::instance()->Init();
    PVPCreatMapManager::instance()->LoadData();
    PVPHallRoomMate::instance()->RegisterNetmsgFunc();
    PVPMatch::instance()->RegisterNetmsgFunc();
    NoobGuideModule::instance()->RegisterNetMsg();
}

// --- loading view and tips ------------------------------------------------------------------------------------------

namespace {

/// A field that holds a table; null for anything else.
std::shared_ptr<ScriptValue> TableIn(const Value& value) {
    auto* table = value.As<std::shared_ptr<ScriptValue>>();
    return table && !(*table)->IsFunction() ? *table : nullptr;
}

std::vector<std::string> TextsIn(const std::shared_ptr<ScriptValue>& table) {
    std::vector<std::string> texts;
    for (size_t i = 1; table && i <= table->Length(); ++i)
        if (Value item = table->Get(int64_t(i)); auto* text = item.As<std::string>()) texts.push_back(*text);
    return texts;
}

}  // namespace

void LoadingMode::InitLoadingTipsList() {
    LuaManager::Require("game/LoadingConfig");
    loadingTipsList.Clear();
    auto scenes = TableIn(LuaManager::instance()->GetLuaState()->Find("LoadingInfoList"));
    if (!scenes) return;
    Value interval = scenes->Get("IntervalTime");
    if (auto* seconds = interval.As<std::string>())
        tipsChangeIntervalTime = float(ParseInt(*seconds).value_or(int64_t(tipsChangeIntervalTime)));
    for (size_t i = 1; i <= scenes->Length(); ++i) {
        auto entry = TableIn(scenes->Get(int64_t(i)));
        if (!entry || entry->Length() < 1) continue;
        Value scene = entry->Get("sceneName");
        if (auto* name = scene.As<std::string>()) loadingTipsList.Set(*name, TextsIn(TableIn(entry->Get("tips"))));
    }
}

void LoadingMode::InitLoadingUI() {
    UIManager::instance()->ShowUINoAsync("Loading", "ui/loading", GameLayer::MASK, true);
    Ref<SceneObject> view = UIManager::instance()->GetUI("Loading");
    if (!view) return;
    int picture = Random::Shared().Range(1, GameConfig::Instance()->loadingImgRandomNum);
    if (Ref<SceneObject> background = UIManager::FindChild(view.Get(), "BG"))
        UIManager::SetUIImage(background.Get(), "ui/texture/loading", "loading" + ToText(picture));
    txtTips = UIManager::FindChild<Text>(view.Get(), "TextTip");
    txtDetail = UIManager::FindChild<Text>(view.Get(), "TextDetail");
    txtLoading = UIManager::FindChild<Text>(view.Get(), "TextLoading");
    SetDetail("");
    if (txtLoading) txtLoading->SetText("");
    sliderProgress = UIManager::FindChild<Slider>(view.Get(), "LoadingProgress");
    SetSliderValue(0);
    SetProgressActive(false);
    if (Ref<Button> quit = UIManager::FindChild<Button>(view.Get(), "PanelQuit/Button"))
        quit->onClick.Add([] { instance()->QuitGame(); });
    if (Ref<SceneObject> quit = UIManager::FindChild(view.Get(), "PanelQuit")) quit->SetActive(false);
}

void LoadingMode::SetSliderValue(float value) {
    if (sliderProgress) sliderProgress->SetValue(value);
}
void LoadingMode::SetProgressActive(bool isShown) {
    if (sliderProgress) sliderProgress->Owner().SetActive(isShown);
}
void LoadingMode::SetTips(const std::string& text) {
    if (txtTips) txtTips->SetText(text);
}
void LoadingMode::SetDetail(const std::string& text) {
    if (txtDetail) txtDetail->SetText(text);
}
void LoadingMode::QuitGame() { Engine::Quit(); }
