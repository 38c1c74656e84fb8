#include "game/garage/GarageMode.h"

#include <utility>

#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "game/core/GameConfig.h"
#include "game/core/SceneHost.h"
#include "game/garage/GarageSystem.h"
#include "game/login/LoadingMode.h"
#include "game/net/GameLog.h"
#include "game/net/NetMsgService.h"
#include "game/player/PlayerInfo.h"
#include "game/race/RaceMode.h"
#include "game/render/EffectSettingModule.h"
#include "game/services/ProfileCollector.h"
#include "game/services/Vexholm_SDK_Entry.h"
#include "game/shop/ChapterManager.h"
#include "game/tutorial/NoobGuideModule.h"
#include "game/tutorial/UIGuideModule.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

namespace {

constexpr const char* garageBundle = "ui/garage";
void Open(const char* view, const char* bundle = garageBundle, GameLayer layer = GameLayer::PANEL) {
    UIManager::instance()->ShowUINoAsync(view, bundle, layer, true);
}

}  // namespace

void GarageMode::Describe(ClassDescription<GarageMode>& about) {
    about.Base<GameMode>();
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.Operation("ShowGarageUI", &GarageMode::ShowGarageUI);
}

void GarageMode::Run(Routine step) { visit.push_back(SceneHost::Instance()->StartRoutine(std::move(step))); }

void GarageMode::Enter() {
    Log::Info("GarageMode enter!");
    Run(InitializeGarage());
    if (GameConfig::Instance()->UseNetWork) NetMsgService::RequestPING();
    GaragePostFXEffect::SetGaragePostFXEnable(EffectSettingModule::CurrentPictureConfiguration() ==
                                              HighMiddleLowPlace::eHighPlace);
}

Routine GarageMode::InitializeGarage() {
    co_await GarageSystem::instance()->Initialize();
    if (GameConfig::Instance()->UseNetWork) {
        Log::Info("【等待服务器下发新手引导标识】");
        while (!NoobGuideModule::instance()->WaitForSeverChangeSign) co_await NextFrame();
        Log::Info("【服务器已经下发\"下发新手引导标识\"】");
        bool isGuided = GameConfig::Instance()->enableUseNoobGuide;
        if (++LoadingMode::m_enterCount == 1 && (!isGuided || NoobGuideModule::IsFinishNoobGuide())) {
            UIManager::instance()->ShowUI("PushWindowPanel", "ui/pushwindow", GameLayer::MASK, true);
            if (isGuided) UIGuideModule::instance()->m_need2WaitPushWnd = true;
        }
    }
    ShowGarageUI();
    if (auto publisher = Vexholm_SDK_Entry::InUse()) publisher->Vexholm_OpenFrame();
}

void GarageMode::ShowGarageUI() {
    UIManager& views = *UIManager::instance();
    Open("MainTopPanel", garageBundle, GameLayer::MASK);
    ChapterManager& campaign = *ChapterManager::instance();
    RaceMode& races = *RaceMode::instance();
    bool hasLeftRace = std::exchange(races.AbnormalLeaveGame, false);  // whatever race it was
    if (campaign.CurRaceMode == EnumRaceMode::ePVE) {
        Open("MainHallPanel");
        views.HideUI("MainHallPanel");
        if (campaign.PVECompleteState != PVECompleteState::ePVESuccess)
            campaign.PVECompleteState = PVECompleteState::ePVEFail;
        Open("ChapterPanel", "ui/chapter");
    } else if (campaign.CurRaceMode == EnumRaceMode::ePVP) {
        bool returnsToRoom = !hasLeftRace && races.CurRaceType != RaceType::eGhostTrainRace;
        Open("RaceSelectionPanel");
        Open("RaceRoomPanel");
        if (returnsToRoom) Open("RoomPlayerPanel", "ui/room");
        views.HideUI("RaceSelectionPanel");
        if (returnsToRoom) views.HideUI("RaceRoomPanel");
    } else {
        Open("MainHallPanel");
        GameLog::Instance()->SendLogToServer(GameLog::SerialNumber(), EnumUserLog::LoadToMainPanel, GameLog::Time());
    }
    views.HideUI("TaparPanel");
    views.DestroyUI("Loading");
    views.DestroyUI("PVELoading");
    Run(WaitForNewCarAnim());
    newCarAnim = visit.back();
}

Routine GarageMode::WaitForNewCarAnim() {
    UIManager& views = *UIManager::instance();
    const GameConfig& config = *GameConfig::Instance();
    bool isFinished = NoobGuideModule::IsFinishNoobGuide();
    if (config.UseNetWork && config.enableUseNoobGuide && isFinished) {
        const PersonClientPart* stored = PlayerInfo::GetPart_Client();
        int netState = stored ? int(stored->mainprocess) : 0, finalState = config.m_uiGuideFinalStep;
        Log::Info("【当前主界面引导状态为】" + ToText(netState));
        if (netState < finalState && !UIGuideModule::instance()->isNotFirstGuide())
            Run(Wait2PushNSignWndClose(netState, finalState));
    }
    if (isFinished && !GarageSystem::carNewGainPropList.empty()) {
        Log::Info("【完成新手引导，获得新车！】");
        views.HideUI(views.GetCurPanelName());
        views.ShowUI("GainCarPanel", "ui/gaincar", GameLayer::PANEL, true);
        while (!views.GetUI("GainCarPanel")) co_await NextFrame();
    }
    ProfileCollector::instance()->WriteLogOnStopLoading(" - 完成车库所有的加载和初始化，进入主界面");
    if (std::exchange(IsEnterFromLoginState, false)) NetMsgService::SendLogToServer(20, "登录成功,进入车库主界面");
}

Routine GarageMode::Wait2PushNSignWndClose(int netState, int finalState) {
    UIGuideModule& guide = *UIGuideModule::instance();
    while (guide.m_need2WaitPushWnd || guide.need2WaitSignWnd) co_await NextFrame();
    guide.AddGuide(netState + 1, finalState);
    guide.StartGuide();
}

void GarageMode::Update() {
    if (m_isMainTopPanelShowed && Input::WentDown(Key::F2)) Open("Garage");  // for developers
    if (m_isMainTopPanelShowed) LuaManager::instance()->CallFunction("MainTopPanel.C_UpdateDelay");
    else m_isMainTopPanelShowed = bool(UIManager::instance()->GetUI("MainTopPanel"));
}

void GarageMode::Exist() {
    if (newCarAnim.IsRunning()) Log::Info("【停止等待新车动画协程！】");
    for (RoutineHandle& step : visit) step.Stop();
    visit.clear();
    for (const char* view :
         {"MainTopPanel", "MainHallPanel", "ChapterPanel", "GaragePanel", "SelectCarPanel", "ViewCarPanel",
          "InformationMainPanel", "RaceSelectionPanel", "RaceRoomPanel", "SelectMapPanel", "RoomPlayerPanel",
          "StandAloneChapterPanel", "StageResultPanel", "SignRewardPanel", "TipsOnGetItemsPanel", "PushWindowPanel"})
        UIManager::instance()->DestroyUI(view);
    GarageSystem::instance()->Clear();
    for (const char* bundle :
         {"ui/garage", "ui/chapter", "ui/images/level", "ui/room", "ui/lobby", "ui/selectmapcreat"})
        Assets::Unload(bundle);
    LuaManager::ClearMemory();
    Log::Info("execute GarageMode.Exit completed!");
    m_isMainTopPanelShowed = false;
}
