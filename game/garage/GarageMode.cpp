#include "game/garage/GarageMode.h"

#include "engine/assets/Assets.h"
#include "engine/classes/Describe.h"
#include "game/core/ProfileCollector.h"
#include "game/core/SceneHost.h"
#include "game/garage/GarageSystem.h"
#include "game/race/RaceMode.h"
#include "game/shop/ChapterManager.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

namespace {

constexpr const char* garageBundle = "ui/garage";
void Open(const char* view, const char* bundle = garageBundle, GameLayer layer = GameLayer::PANEL) {
    UIManager::instance()->ShowUINoAsync(view, bundle, layer, true);
}

}  // namespace

void GarageMode::Describe(ClassDescription<GarageMode>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.Operation("ShowGarageUI", &GarageMode::ShowGarageUI);
}

void GarageMode::Enter() {
    Log::Info("GarageMode enter!");
    setUp = SceneHost::Instance()->StartRoutine(InitializeGarage());
}

Routine GarageMode::InitializeGarage() {
    co_await GarageSystem::instance()->Initialize();
    ShowGarageUI();
    ProfileCollector::instance()->WriteLogOnStopLoading(" - 完成车库所有的加载和初始化，进入主界面");
}

void GarageMode::ShowGarageUI() {
    UIManager& views = *UIManager::instance();
    Open("MainTopPanel", garageBundle, GameLayer::MASK);
    ChapterManager& campaign = *ChapterManager::instance();
    if (campaign.CurRaceMode == EnumRaceMode::ePVE) {
        Open("MainHallPanel");
        views.HideUI("MainHallPanel");
        if (campaign.PVECompleteState != PVECompleteState::ePVESuccess)
            campaign.PVECompleteState = PVECompleteState::ePVEFail;
        Open("ChapterPanel", "ui/chapter");
    } else if (campaign.CurRaceMode == EnumRaceMode::ePVP) {
        RaceMode& races = *RaceMode::instance();
        bool returnsToRoom = !races.AbnormalLeaveGame && races.CurRaceType != RaceType::eGhostTrainRace;
        races.AbnormalLeaveGame = false;
        Open("RaceSelectionPanel");
        Open("RaceRoomPanel");
        if (returnsToRoom) Open("RoomPlayerPanel", "ui/room");
        views.HideUI("RaceSelectionPanel");
        if (returnsToRoom) views.HideUI("RaceRoomPanel");
    } else {
        Open("MainHallPanel");
    }
    views.HideUI("TaparPanel");
    views.DestroyUI("Loading");
    views.DestroyUI("PVELoading");
}

void GarageMode::Update() {
    if (m_isMainTopPanelShowed) LuaManager::instance()->CallFunction("MainTopPanel.C_UpdateDelay");
    else m_isMainTopPanelShowed = bool(UIManager::instance()->GetUI("MainTopPanel"));
}

void GarageMode::Exist() {
    setUp.Stop();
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
