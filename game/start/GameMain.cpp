#include "game/start/GameMain.h"

#include "engine/assets/Assets.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/core/GameConfig.h"
#include "game/core/GameMode.h"
#include "game/core/GlobalStrings.h"
#include "game/core/Logger.h"
#include "game/core/TimeManager.h"
#include "game/hud/SettingSystem.h"
#include "game/login/LoadingMode.h"
#include "game/login/SDKCallBack.h"
#include "game/services/CrashDump.h"
#include "game/services/HardwareInfo.h"
#include "game/services/ProfileCollector.h"
#include "game/start/GameManager.h"
#include "game/start/LocalPublisher.h"
#include "game/start/NetworkSetup.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

void GameMain::Describe(ClassDescription<GameMain>& about) {
    about.ForScripts();
    about.StaticOperation("GetGameMain", &GameMain::GetGameMain);
    about.Operation("RequestSignRewardInfor", &GameMain::RequestSignRewardInfor);
    about.Operation("Init", [](GameMain& start) {
        if (!GameMode::Current()) start.Init();
    });
}

Ref<GameMain> GameMain::GetGameMain() {
    if (Ref<SceneObject> object = SceneObject::Find(DravikSceneConfig::GAMEMAIN))
        return object->GetComponent<GameMain>();
    Log::Error("GameMain.GetGameMain()  >>  场景中找不到GameMain对象");
    return nullptr;
}

void GameMain::RequestSignRewardInfor() { LoadingMode::instance()->RequestSignRewardInfor(); }

#ifdef NDEBUG
constexpr bool isDebugBuild = false;
#else
constexpr bool isDebugBuild = true;
#endif

void GameMain::OnCreate() {
    Owner().KeepAcrossScenes();
    StartServices();
}

void GameMain::StartServices() {
    SettingSystem::RestoreSoundValue();
    HardwareInfo::instance()->InitInfoTxt();
    GameConfig& config = *GameConfig::Instance();
    if (LocalPublisher::Start()) config.isUseSDK = true;
    if (config.CollectCrashDump) StartRoutine(CrashDump::Instance()->CheckNeedSendDumpBeforeGameStart());
    if (auto publisher = Vexholm_SDK_Entry::InUse()) {
        publisher->Vexholm_init(std::make_shared<SDKCallBack>(), "1.0.1", "1.0.1");
        publisher->SetLogs(isDebugBuild);
    }
}

void GameMain::OnStart() { Init(); }

void GameMain::Init() {
    TimeManager::DefaultFixedDeltaTime = Time::FixedStep();
    ConnectNetworkToGame();
    Owner().GetOrAddComponent<LoggerPanel>();
    if (Ref<SceneObject> camera = SceneObject::Find("UICamera")) camera->SetActive(false);
    GameManager::Instance()->Initialize();
}

void GameMain::OnFixedStep() { TimeManager::instance()->Update(); }

void GameMain::OnDestroyed() {
    UIManager::instance()->DestroyAllUI();
    LuaManager::instance()->Destroy();
    ShutDownNetwork();
}
