#include "game/hud/GameResultView.h"

#include <algorithm>

#include "engine/animation/AnimationPlayer.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/cars/BaseCar.h"
#include "game/cars/RecordModel.h"
#include "game/core/AudioCommon.h"
#include "game/core/GameConfig.h"
#include "game/core/GlobalStrings.h"
#include "game/core/Logger.h"
#include "game/core/MessageIds.h"
#include "game/core/SceneChange.h"
#include "game/core/SceneHost.h"
#include "game/hud/HudObjects.h"
#include "game/hud/SingleRaceView.h"
#include "game/player/RacePlayerManager.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/race/RecordManager.h"
#include "game/services/ProfileCollector.h"
#include "game/shop/PVPHallRoomMate.h"
#include "game/track/LevelManager.h"
#include "game/ui/LuaManager.h"
#include "game/ui/MessageBox.h"
#include "game/ui/UIManager.h"

using hud::Find;
using hud::Show;

void GameResultView::Describe(ClassDescription<GameResultView>& about) {
    about.ForScripts();
    about.StaticProperty("Instance", &GameResultView::Instance);
    about.Operation("OnSaveRecordBtnClicked", &GameResultView::OnSaveRecordBtnClicked);
    about.Operation("ReturnGarage", &GameResultView::ReturnGarage);
    about.Operation("TryAgain", &GameResultView::TryAgain);
    about.Operation("ShadowType", &GameResultView::ShadowType);
    // from the message MsgBattleField_SendBattleResult_Res
    about.Operation("RefreshPVPResults", [](GameResultView& view, std::shared_ptr<Container> message) {
        if (message)
            view.RefreshPVPResults(Convert<std::vector<BattleResult>>::From(message->Find("ResultList"), nullptr));
    });
    about.Operation("Init", &GameResultView::Init);
    about.Operation("RefreshSingleRaceResults", &GameResultView::RefreshSingleRaceResults);
    about.StaticOperation("Millisecond2String", &GameResultView::Millisecond2String);
    about.State("evtReturnGarage", &GameResultView::evtReturnGarage);
    about.State("evtTryAgain", &GameResultView::evtTryAgain);
    about.State("evtShadowType", &GameResultView::evtShadowType);
    about.State("isReturnGarage", &GameResultView::isReturnGarage);
    about.State("isTryAgain", &GameResultView::isTryAgain);
    // kept for scripts that call them
    about.Operation("RegisterNetmsgFunc", [](GameResultView&, bool) {});
    about.Operation("RefreshResults", [](GameResultView&) {});
    about.Operation("RoomIDIsNullRes", [](GameResultView&, Value) {});
}

namespace {
bool IsOnlineRace() { return RaceMode::instance()->CurRaceType >= RaceType::eMultiRace; }
}  // namespace

void GameResultView::OnCreate() {
    sInst = this;
    hasRefreshResult = false;
    Init();
}

void GameResultView::Init() {
    if (std::exchange(hasInit, true)) return;
    bool isGhostTraining = RaceMode::instance()->CurRaceType == RaceType::eGhostTrainRace;
    Show(Find(Owner(), "SaveRecord_Btn"), !isGhostTraining);
    if (auto save = Find<Button>(Owner(), "SaveRecord_Btn"))
        save->onClick = {this, &GameResultView::OnSaveRecordBtnClicked};
    Show(Find(Owner(), "Shadow_Btn"), false);
    bool isOffline = !GameConfig::Instance()->UseNetWork;
    if (isOffline || IsOnlineRace()) {
        Show(Find(Owner(), "Ranking_Title"), isOffline);
        for (int i = 0; i < RANK_MAX; ++i) {
            rankItems[i] = Find(Owner(), "RankPanel/ResultRankItem" + ToText(i));
            Show(rankItems[i], false);
        }
    }
}

void GameResultView::OnEnabled() {
    if (auto fadeIn = GetComponent<AnimationPlayer>()) fadeIn->Play();
    if (!IsOnlineRace()) AudioSounds::AudioCommon::PlaySoundOnObj(Find(Owner(), "Panel").Get());
    if (!IsOnlineRace() || RaceMode::instance()->CurRaceType == RaceType::eAutoTestGhostRace) return;
    for (const char* button : {"TryAgain_Btn", "Return_Btn", "NextLeven_Btn", "Shadow_Btn"})
        Show(Find(Owner(), button), false);
}

void GameResultView::OnFrame() {
    if (RaceMode::instance()->CurRaceType == RaceType::eSingleRace) RefreshSingleRaceResults();
}

void GameResultView::OnDestroyed() {
    if (sInst == Ref<GameResultView>(this)) sInst = nullptr;
}

// --- rows -----------------------------------------------------------------------------------------------------------

void GameResultView::RefreshSingleRaceResults() {
    auto race = RaceMode::instance()->RaceController();
    if (hasRefreshResult || !race || !race->isMatchOver || !rankItems[0]) return;
    hasRefreshResult = true;
    FillRow(0, "1", "你", uint32_t(race->RaceTime() * 1000));
}

void GameResultView::FillRow(int index, const std::string& rank, const std::string& name, uint32_t milsec) {
    if (!rankItems[index]) return;
    auto write = [&](const char* child, const std::string& shown) {
        if (auto text = Find<Text>(*rankItems[index], child)) text->SetText(shown);
    };
    Show(rankItems[index], true);
    write("RankID", rank);
    write("PlayerName", name);
    write("PlayTime", Millisecond2String(milsec));
}

void GameResultView::RefreshPVPResults(std::vector<BattleResult> results) {
    // Who has not finished has no place yet and comes last.
    std::stable_sort(results.begin(), results.end(), [](auto& a, auto& b) { return a.Ranking - 1 < b.Ranking - 1; });
    if (!IsOnlineRace()) return;
    uint32_t shown = 0;
    for (size_t i = 0; i < results.size() && i < RANK_MAX; ++i) {
        shown = results[i].Ranking != 0 ? results[i].Ranking : shown + 1;
        Ref<BaseCar> car = RacePlayerManager::instance()->GetPlayerCarByPDBID(results[i].pdbid);
        FillRow(int(i), ToText(shown), car ? car->PlayerName : "", results[i].UseTickCount);
    }
    Show(Find(Owner(), "Return_Btn"), true);
}

std::string GameResultView::Millisecond2String(uint32_t milsec) {
    if (milsec == 0) return "未完成比赛";
    auto two = [](uint32_t number) { return PadLeft(ToText(number), 2); };
    return two(milsec / 3600000) + ":" + two(milsec % 3600000 / 60000) + ":" + two(milsec % 60000 / 1000) + ":" +
           PadLeft(ToText(milsec % 1000), 3);
}

// --- ways on --------------------------------------------------------------------------------------------------------

void GameResultView::OnSaveRecordBtnClicked() {
    if (IsOnlineRace()) {
        MessageBox::ShowMsgBox(RecordModel::instance()->SavePvpRecord() ? idRecordSaved : idRecordNotSaved);
        return;
    }
    RecordManager& records = *RecordManager::instance();
    if (records.RecordFilesNum() >= RecordManager::MAX_RECORD_FILE)
        LuaManager::instance()->CallFunction("RecordFilePanel.OnSaveRecord");
    else if (!records.AppendRecordFile()) MessageBox::ShowMsgBox(idRecordNotSaved);
}

void GameResultView::GoToGarage() {
    SceneChange::LoadScene(DravikSceneConfig::GARAGE_02);
    PVPHallRoomMate& room = *PVPHallRoomMate::instance();
    if (room.RoomTypeIn != RoomType::typeIndividual) return;
    room.RequestUpdateRoom();
    room.RoomTypeIn = RoomType::typeUnknow;
}

void GameResultView::ReturnGarage() {
    UIManager::instance()->DestroyUI(Owner().Name());
    GoToGarage();
    isReturnGarage = true;
    evtReturnGarage();
    RaceMode::instance()->RequestQuitRace();
}

void GameResultView::TryAgain() {
    if (!GameConfig::Instance()->UseNetWork)
        ProfileCollector::instance()->WriteLogOnStartLoading("再来一次", Scenes::Active().Name());
    Owner().SetActive(false);
    isTryAgain = true;
    hasRefreshResult = false;
    evtTryAgain();
    RaceMode& mode = *RaceMode::instance();
    mode.RequestQuitRace();
    UIManager::instance()->ShowUINoAsync("SingleRace", "ui/singlerace", GameLayer::PANEL, true);
    auto race = mode.RaceController();
    if (race && race->raceType == RaceType::eRecordRace) {
        race->Reset();
        mode.CurRaceType = RaceType::eSingleRace;
        race = mode.CreateRaceController(RaceType::eSingleRace);
        Guarded("the items' scripts", [] { LuaManager::Require("game/SceneItem"); });
        race->Run(race->Init());
    } else if (race) {
        race->RestartRace();
    }
    if (Ref<SingleRaceView> view = SingleRaceView::Instance()) view->RestartRace();
    if (race && race->LevelMgr()) race->LevelMgr()->TryAgain();
}

void GameResultView::ShadowType() {
    if (RecordModel::instance()->carsRecordFrames.Count() == 0) {
        Logger::Instance()->Logs("There are no record datas in this race!", LogType::Warning);
        return;
    }
    Log::Info("this is Shadow type >>>>>>>>>>>>>>>>>>>>>");
    RaceMode& mode = *RaceMode::instance();
    UIManager::instance()->DestroyUI(Owner().Name());
    UIManager::instance()->DestroyUI("SingleRace");
    if (mode.RaceController()) mode.RaceController()->DestroyWayPointAndLevelMgr();
    SceneHost::Instance()->StartRoutine(mode.StartRecordRace());
    evtShadowType();
    mode.RequestQuitRace();
}
