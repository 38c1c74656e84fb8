#include "game/start/GameManager.h"

#include "engine/Engine.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "engine/ui/Gui.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiEvents.h"
#include "game/cars/looks/CarEmissionManager.h"
#include "game/core/GameConfig.h"
#include "game/core/GameMode.h"
#include "game/core/ProfileTool.h"
#include "game/core/SceneHost.h"
#include "game/garage/CarRefitModule.h"
#include "game/garage/GarageMode.h"
#include "game/garage/GarageSystem.h"
#include "game/login/HotUpdate.h"
#include "game/login/LoadingMode.h"
#include "game/login/ModuleLogin.h"
#include "game/login/ModulePlayer.h"
#include "game/net/NetManager.h"
#include "game/net/NetReconnect.h"
#include "game/player/PlayerInfo.h"
#include "game/player/PropStorageModule.h"
#include "game/race/AutoTestManager.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/services/ModuleCommon.h"
#include "game/tables/Multilanguage.h"
#include "game/ui/LuaManager.h"

void GameManager::Describe(ClassDescription<GameManager>& about) {
    about.Order(-100);  // network and mode come before cars, level and views
    about.ForScripts();
    about.StaticProperty("Instance", &GameManager::Instance);
    about.StaticOperation("CreateInstance", &GameManager::CreateInstance);
    about.StaticProperty("HasGameDestroy", &Engine::IsQuitting);
    about.StaticVariable("QuitAppTag", &HotUpdate::QuitAppTag);
    about.Property(
        "CurrentMode", [](GameManager&) { return GameMode::Current(); },
        [](GameManager&, std::shared_ptr<GameMode> mode) { GameMode::SetCurrent(std::move(mode)); });
    about.Property(
        "ClientUCode", [](GameManager&) { return ModuleLogin::ClientUCode(); },
        [](GameManager&, std::string code) { ModuleLogin::SetClientUCode(std::move(code)); });
    about.Property(
        "RoomExist", [](GameManager&) { return ModuleCommon::roomExist; },
        [](GameManager&, uint32_t windowType) { ModuleCommon::roomExist = windowType; });
    about.Operation("GetLocalPlayerCar", &GameManager::GetLocalPlayerCar);
    about.Operation("GetPlayerPDBID", [](GameManager&) { return PlayerInfo::PDBID(); });
    about.Operation("GetMyPlayerInfo", [own = std::make_shared<PlayerInfo>()](GameManager&) { return own; });
    about.Operation("GetPropStorageModule", [](GameManager&) { return PropStorageModule::instance(); });
    about.Operation("GetCarRefitModule", [](GameManager&) { return CarRefitModule::instance(); });
    about.Operation("InitPropStorageInfo",
                    [](GameManager&) { PropStorageModule::instance()->InitPropStorageModule(); });
    about.Operation("OnUnregistAccount", [](GameManager&) { LoadingMode::instance()->OnUnregistAccount(); });
    about.Operation("LoadScene", [](GameManager&, const std::string& scene) { LoadingMode::LoadScene(scene); });
    about.Operation("StartStageRace", [](GameManager&, int stageId) { RaceMode::instance()->StartStageRace(stageId); });
    about.Operation("AddSingleRaceView", [](GameManager&) { RaceMode::AddSingleRaceView(); });
    about.StaticOperation("GetActiveSceneAssetBundleName", &SceneHost::Bundle);
    about.Operation("RequestCommonZoneRunLuaScript", [](GameManager&, const std::string& script) {
        ModuleCommon::MsgCommon_Zone_RunLuaScript_Req(script);
    });
    about.Operation("RequestCommonSocialRunLuaScript", [](GameManager&, const std::string&) {});
}

namespace {

bool IsTyping() {
    Ref<SceneObject> selected = UiEvents::Selected();
    return selected && selected->GetComponent<InputField>();
}

}  // namespace

void GameManager::Initialize() {
    GameMode::SetCurrent(LoadingMode::instance());
    ModuleCommon::RegisterNetmsgFunc(true);
    ModulePlayer::RegisterFuncs(true);
    PropStorageModule::instance()->RegisterNetmsgFunc(true);
}

// --- the frame ------------------------------------------------------------------------------------------------------

void GameManager::OnFrame() {
    ProfileSample sample("GameManager.Update");
    EndedSingletons().clear();
    if (Input::WentDown(Key::Z) && GameConfig::Instance()->debug_network && !IsTyping()) NetManager::DisConnectAll();
    NetManager::Update();
    NetReconnect::instance()->Update();
    if (auto mode = GameMode::Current()) {
        ProfileSample modeSample("GameManagerUpdateGameMode");
        mode->Update();
    }
    if (Ref<SceneObject> car = GetLocalPlayerCar()) CarEmissionManager::instance()->Update(&car->Place());
    LuaManager::instance()->Update();
}

// --- the local player -----------------------------------------------------------------------------------------------

Ref<SceneObject> GameManager::GetLocalPlayerCar() const {
    if (GameMode::Current() == GarageMode::instance()) return GarageSystem::CurShowCar();
    if (GameMode::Current() != RaceMode::instance()) return nullptr;
    auto& race = RaceMode::instance()->RaceController();
    return race ? race->carObject : nullptr;
}

// --- the end --------------------------------------------------------------------------------------------------------

/// How far the automatic test has come.
void GameManager::OnGui() {
    if (!AutoTestManager::IsAutoTestRunning) return;
    const Rect autoTestRC{5, 105, 400, 60};
    const GuiStyle autoTestStyle{.fontSize = 20, .color = {0, 1, 0}};
    const std::string& process = AutoTestManager::ProcessInfo;
    Gui::Box(autoTestRC);
    Gui::TextField(autoTestRC, process.empty() ? "自动测试中" : Fixed(Time::GameTime(), 2) + process, autoTestStyle);
}

void GameManager::OnDestroyed() {
    GameMode::Forget();
    ModuleCommon::RegisterNetmsgFunc(false);
    LoadingMode::instance()->OnDestroy();
    LoadingMode::Destory();
    PropStorageModule::instance()->Destroy();
    PropStorageModule::Destory();
    CarRefitModule::Destory();
    Multilanguage::ClearData();
}
