#include "game/race/RaceMode.h"

#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/render/Graphics.h"
#include "engine/scene/Time.h"
#include "game/cars/RecordModel.h"
#include "game/core/AudioCommon.h"
#include "game/core/GameConfig.h"
#include "game/core/GameMode.h"
#include "game/core/SceneChange.h"
#include "game/core/SceneHost.h"
#include "game/core/TimeManager.h"
#include "game/net/NetReconnectHandler.h"
#include "game/net/UDPNetManager.h"
#include "game/race/AutoTestRace.h"
#include "game/race/GhostTrainRace.h"
#include "game/race/ModuleSingleRace.h"
#include "game/race/MultiPlayerRace.h"
#include "game/race/PVERace.h"
#include "game/race/RaceBase.h"
#include "game/race/RecordRace.h"
#include "game/race/ShadowRaceModle.h"
#include "game/race/SingleRace.h"
#include "game/race/TestRace.h"
#include "game/race/TestStart.h"
#include "game/render/EffectSettingModule.h"
#include "game/render/WeatherModule.h"
#include "game/services/ProfileCollector.h"
#include "game/services/Vexholm_SDK_Entry.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/TableRows.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

using namespace AudioSounds;

RaceMode::RaceMode() { Log::Info("CREATE RACEMODE"); }
RaceMode::~RaceMode() = default;

void SceneStatus::Describe(ClassDescription<SceneStatus>& about) {
    about.ForScripts();
    about.Field("scenesID", &SceneStatus::scenesID);
}

void RaceMode::Describe(ClassDescription<RaceMode>& about) {
    about.Base<GameMode>();
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.Operation("IsReadyPlaying", &RaceMode::IsReadyPlaying);
    DescribeSteps<RaceMode>(about);
    about.Operation("RegisterNetmsgFunc", &RaceMode::RegisterNetmsgFunc);
    about.Operation("CreateRaceController", &RaceMode::CreateRaceController);
    about.Operation("DestroyRaceController", &RaceMode::DestroyRaceController);
    about.Operation("RequestQuitRace", &RaceMode::RequestQuitRace);
    about.Operation("DestroyLoading",
                    [](RaceMode& mode) { SceneHost::Instance()->StartRoutine(mode.DestroyLoading()); });
    about.State("AbnormalLeaveGame", &RaceMode::AbnormalLeaveGame);
    about.State("CurStageInfo", &RaceMode::CurStageInfo);
    about.State("CurRaceType", &RaceMode::CurRaceType);
    about.Property("CurrentSceneStatus", [](RaceMode& mode) { return &mode.CurrentSceneStatus; });
    about.Property("RaceController", &RaceMode::RaceController);
}

static QualitySettings qualityOutside;  ///< as the garage is drawn

void RaceMode::Enter() {
    Log::Info("RaceMode enter!");
    if (CurRaceType == RaceType::eNone) {
        Log::Error("没有设置比赛模式！无法进入比赛");
        return;
    }
    bool isOnline = CurRaceType == RaceType::eSpeedMulti || CurRaceType == RaceType::eItemMulti;
    NetReconnectHandler::instance()->netSituation = isOnline ? NetSituation::PVPRace : NetSituation::PVERace;
    Guarded("the items' scripts", [] { LuaManager::Require("game/SceneItem"); });  // a race goes without them
    auto loadBank = [](EnumAudioBank bank, const char* step) {
        AudioCommon::LoadBankAssetBundle(bank, true);
        ProfileCollector::instance()->WriteLogOnStepLoading(step);
    };
    loadBank(EnumAudioBank::Bank_UI_Race, " - 加载单局UI音效!");
    loadBank(EnumAudioBank::Bank_BGM_Scene, " - 加载单局背景音效!");
    loadBank(EnumAudioBank::Bank_Car_Common, " - 加载单局车辆音效!");

    if (CurRaceType <= RaceType::eNoobGuideRace) {
        if (!CurStageInfo && GameConfig::Instance()->UseNetWork)
            StartStageRace(ChapterManager::instance()->CurrentStage);
        if (CurStageInfo && EffectSettingModule::instance()->GetEffectState(GameInterfaceEffect::eWeather))
            WeatherModule::instance()->SetWeatherInfo(
                WeatherModule::instance()->GetWeatherInfoByLevelId(CurStageInfo->StageId()));
    }
    if (!std::exchange(hasEnter, true)) qualityOutside = Graphics::Quality();
    OnLoadedBankAssetBundle();
}

void RaceMode::StartStageRace(int stageId) {
    CurStageInfo = ChapterManager::GetStageInfo(stageId);
    if (GameConfig::Instance()->UseNetWork || !CurStageInfo) return;
    if (!CurStageInfo->autodromeMapData)
        return Log::Error("the track of stage " + ToText(stageId) + " is not in the tables");
    SceneChange::LoadScene(CurStageInfo->autodromeMapData->m_scenename);
}

void RaceMode::AddSingleRaceView() {
    UIManager::instance()->ShowUINoAsync("SingleRace", "ui/singlerace", GameLayer::PANEL, true);
    UIManager::instance()->ShowUINoAsync("GameResult", "ui/singlerace", GameLayer::DIALOG, false);
}

void RaceMode::Update() {
    if (GameConfig::Instance()->UseNetWork) UDPNetManager::Update();
    if (auto controller = raceController) controller->Update();  // may leave the race and forget the controller
}

void RaceMode::Exist() {
    if (auto publisher = Vexholm_SDK_Entry::InUse()) publisher->Vexholm_CloseFrame();
    auto& connection = *NetReconnectHandler::instance();  // whatever it loses now, no race is given up for it
    if (connection.netSituation > NetSituation::Lobby) connection.netSituation = NetSituation::Lobby;
    connection.StopPreWait(true);
    Time::SetScale(1);
    Time::SetFixedStep(TimeManager::DefaultFixedDeltaTime);  // a close-up may have been cut short
    CurStageInfo.reset();
    ShadowRaceModle::instance()->IsUseGhostCar = false;  // else the next race online would be lost to it as well
    if (raceController) {
        raceController->DestroyWayPointAndLevelMgr();
        raceController->Reset();
        raceController->StepDown();
        raceController.reset();
    }
    for (const char* view : {"SingleRace", "GameResult", "StageResultPanel"}) UIManager::instance()->DestroyUI(view);
    for (const char* bundle : {"ui/singlerace", "ui/record", "race", "effects/car", "effects/ground"})
        Assets::Unload(bundle);
    if (std::exchange(hasEnter, false)) {  // the race view has chosen its own shadows
        Graphics::Quality().shadows = qualityOutside.shadows;
        Graphics::Quality().shadowResolution = qualityOutside.shadowResolution;
    }
    RecordModel::instance()->Clear();
    WeatherModule::instance()->DestroyWeather();
    Assets::Unload("weather");
    UDPNetManager::DisConnect();
    LuaManager::ClearMemory();
    for (EnumAudioBank bank :
         {EnumAudioBank::Bank_Car_Common, EnumAudioBank::Bank_BGM_Scene, EnumAudioBank::Bank_UI_Race})
        AudioCommon::UnLoadBankAssetBundle(bank);
}

void RaceMode::OnLoadedBankAssetBundle() {
    if (!raceController) CreateRaceController(CurRaceType);
    if (!raceController) return;
    if (TestStart::WHITEBOX_TEST_ENABLE && TestStart::Instance())
        TestStart::Instance()->StartRoutine(raceController->Init());
    else raceController->Run(raceController->Init());
}

namespace {
std::shared_ptr<RaceBase> MakeController(RaceType rt) {
    switch (rt) {
        case RaceType::eTestRace: return std::make_shared<TestRace>();
        case RaceType::eRecordRace: return std::make_shared<RecordRace>();
        case RaceType::eSingleRace: return std::make_shared<SingleRace>();
        case RaceType::eRacing:
        case RaceType::eTimeTrial:
        case RaceType::eDrift:
        case RaceType::eNitrogen: return std::make_shared<RaceBase>();
        case RaceType::eProps:
        case RaceType::ePVERace: return std::make_shared<PVERace>();
        case RaceType::eNoobGuideRace: return RaceMode::makeLesson();
        case RaceType::eSpeedMulti: return std::make_shared<MultiPlayerRace>();
        case RaceType::eItemMulti: return std::make_shared<CircuitRace>();
        case RaceType::eGhostTrainRace: return std::make_shared<GhostTrainRace>();
        case RaceType::eAutoTestGhostRace: return std::make_shared<AutoTestRace>();
        default: return nullptr;
    }
}
const char* NameOf(RaceType rt) {
    return rt == RaceType::eNone ? "eNone" : rt == RaceType::eMultiRace ? "eMultiRace" : "eFake";
}
}  // namespace

std::shared_ptr<RaceBase> RaceMode::CreateRaceController(RaceType rt) {
    if (raceController) raceController->StepDown();
    raceController.reset();
    auto& kept = raceInsts[rt];
    if (!kept) kept = MakeController(rt);
    if (!kept) {
        raceInsts.erase(rt);
        Log::Error(std::string("not find race controller : ") + NameOf(rt));
        return nullptr;
    }
    raceController = kept;
    raceController->BecomeCurrent();
    raceController->raceType = rt;
    raceController->Reset();
    return raceController;
}

void RaceMode::DestroyRaceController() {
    if (!raceController) return;
    raceController->Reset();
    raceController->StepDown();
    raceController.reset();
}

Routine RaceMode::StartRecordRace() {
    SceneChange::ShowLoadingView();
    CurRaceType = RaceType::eRecordRace;
    if (raceController) raceController->Reset();
    auto controller = CreateRaceController(RaceType::eRecordRace);
    RoutineHandle setUp = controller->Run(controller->Init());
    if (setUp.IsRunning()) co_await setUp;
}

Routine RaceMode::DestroyLoading() {
    UIManager::instance()->DestroyUI("Loading");
    UIManager::instance()->DestroyUI("PVELoading");
    co_await NextFrame();
}

void RaceMode::RequestQuitRace() {
    if (!GameConfig::Instance()->UseNetWork) return;
    ModuleSingleRace::DisconnectToBattleGateServer();
    ModuleSingleRace::DisconnectToBattleServerUDP();
}

void RaceMode::RequestRaceModeFinished(int teamRank, bool isLocalPlayerFinishRacing) {
    ModuleSingleRace::MsgBattlePerson_UpdatePersonRunData_Req(teamRank, isLocalPlayerFinishRacing, nullptr);
}

bool RaceMode::IsReadyPlaying() const {
    return raceController && raceController->CurrentRaceStatus() > RaceStatus::eAwake;
}

void RaceMode::RegisterNetmsgFunc(bool bRegist) { ModuleSingleRace::RegisterNetmsgFunc(bRegist); }
