/*
 * Runs a campaign stage: an optional ghost and the other cars are loaded, the opening dialogue
 * plays, the cars race, and the result goes to the server. Control passes through status changes,
 * with routines bridging the waits for the loading view, the dialogue, the prize and the
 * announcement. Once a rival leads the ranking and has arrived, a countdown limits the local
 * player's time. With network play, OnRaceOver starts two strands, the wait for the server's
 * answer and the announcement, which meet in hasAnnounced before the closing script function is
 * called.
 */
#include "game/race/PVERace.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/platform/Files.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/cars/NetSyncInfo.h"
#include "game/cars/RecordModel.h"
#include "game/core/GameConfig.h"
#include "game/net/NetReconnectHandler.h"
#include "game/race/AllCarLoadOperation.h"
#include "game/race/CompleteRaceAnim.h"
#include "game/race/ModuleSingleRace.h"
#include "game/race/PVEDialogModule.h"
#include "game/race/RaceMode.h"
#include "game/race/ShadowRaceModle.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/TableRows.h"
#include "game/track/LapCollector.h"
#include "game/track/LevelManager.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

namespace {

constexpr const char* bundle = "ui/singlerace";
constexpr float finishCountDown = 10;  ///< s
constexpr double patience = 30;        ///< s for which the server may think about the result
constexpr int ghostTrack = 0;          ///< the ghost comes first into the car list, so no other car records under it

}  // namespace

// --- cars -----------------------------------------------------------------------------------------------------------

Routine PVERace::CreateCars() {
    NeedCreateCarCount = 0;
    ShadowRaceModle& ghost = *ShadowRaceModle::instance();
    // The flag is narrowed step by step: data loaded, a usable track found, a car really created.
    // Failing at one of them means a race without ghost rather than a failed start.
    ghost.IsUseGhostCar = ghost.LoadingData();
    co_await NextFrame();
    ghost.IsUseGhostCar = ghost.IsUseGhostCar && LoadGhost();
    co_await NextFrame();
    if (ghost.IsUseGhostCar) {
        const RecordFrames& track = *RecordModel::instance()->GetCarRecord(ghostTrack);
        auto operation = std::make_shared<AllCarLoadOperation>(1);
        Run(CreateGhostCar(operation, track.carId, GhostSlot(track), ghostTrack));
        // Awaited before the other loaders start, so that the ghost stands at the front of
        // carList, where it is picked up below.
        co_await operation;
        ghost.IsUseGhostCar = !carList.empty();
        if (ghost.IsUseGhostCar) SetUpGhost(*carList.front(), track);
    }
    auto operation = std::make_shared<AllCarLoadOperation>(3);
    Run(CreateNetCars(operation));
    Run(CreateAICars(operation));
    Run(CreateNPCCars(operation));
    co_await operation;
}

bool PVERace::LoadGhost() {
    RecordModel& record = *RecordModel::instance();
    std::vector<int> cars, kinds;
    int own = 0;
    if (!record.LoadRecord(Files::DataFolder() + "/" + RaceMode::instance()->CurStageInfo->StageData().m_RecordName))
        return false;
    record.GetCarList(cars, kinds, own);
    auto track = record.carsRecordFrames.Find(own);
    // GhostSlot reads the first frame without asking, so a track without frames must be refused
    // here.
    if (cars.empty() || kinds.empty() || !track || (*track)->framsRecordData.empty()) return false;
    // Copied before Clear, since track points into the map that is emptied. Afterwards the map
    // holds this drive alone, under ghostTrack.
    auto kept = *track;
    record.carsRecordFrames.Clear();
    record.carsRecordFrames.Set(ghostTrack, kept);
    return true;
}

void PVERace::SetUpGhost(BaseCar& car, const RecordFrames& track) const {
    track.ApplyRecordDataToCar(car);
    // It drives for the last one of the stage's drivers, who finds no place any more.
    if (levelMgr && !levelMgr->lstAICars.empty()) car.PlayerName = levelMgr->lstAICars.back().carName;
}

/// The start slot where the recorded drive began.
int PVERace::GhostSlot(const RecordFrames& track) const {
    auto onMap = [](Vector3 place) { return Vector3{place.x, 0, place.z}; };
    Vector3 begin = onMap(track.framsRecordData.front()->carPostion);
    // Height is left out of the comparison. A drive begun at x 5, z 8 takes the slot whose point
    // lies at 5.05, 8, being 0.05 away; without a point nearer than 0.1 the recorded carIndex is
    // used.
    for (size_t slot = 0; levelMgr && slot < levelMgr->bornPoints.size(); ++slot)
        if (const Ref<Transform>& point = levelMgr->bornPoints[slot])
            if ((onMap(point->Position()) - begin).Length() < 0.1f) return int(slot);
    return track.carIndex;
}

// --- views ----------------------------------------------------------------------------------------------------------

Routine PVERace::CreateRaceUI() {
    UIManager& views = *UIManager::instance();
    views.ShowUI("SingleRace", bundle, GameLayer::PANEL, false);
    views.ShowUI("StageResultPanel", bundle, GameLayer::PANEL, false);
    views.ShowUI("PVEDialogPanel", bundle, GameLayer::MASK, false);
    views.ShowUI("CompleteRacePanel", bundle, GameLayer::TIP, false);
    co_await NextFrame();
}

void PVERace::ShowRaceUI() {
    UIManager::instance()->ShowUINoAsync("SingleRace", bundle, GameLayer::PANEL, true);
    UIManager::instance()->ShowUINoAsync("StageResultPanel", bundle, GameLayer::PANEL, false);
}

bool PVERace::IsUILoaded() const {
    return UIManager::instance()->GetUI("SingleRace") && UIManager::instance()->GetUI("StageResultPanel");
}

// --- start ----------------------------------------------------------------------------------------------------------

void PVERace::OnInitCompleted() {
    // Init comes before the status change, because the preparation leads to StartBegin, which
    // looks up the stage set here.
    if (auto stage = RaceMode::instance()->CurStageInfo) PVEDialogModule::instance()->Init(stage->StageId());
    SetCurrentRaceStatus(RaceStatus::ePrepareForStart);
}

void PVERace::OnRacePrepareForStart() {
    RaceBase::OnRacePrepareForStart();
    Run(WaitDestroyLoading());
}

// Holds the opening dialogue back until the PVELoading view is gone, polling once a frame. From
// here the countdown is reached through the dialogue's callback.
Routine PVERace::WaitDestroyLoading() {
    while (UIManager::instance()->GetUI("PVELoading")) co_await NextFrame();
    PVEDialogModule::instance()->StartBegin({this, &PVERace::__StartCountdown});
}

Routine PVERace::WaitReady2Countdown() {
    PVEDialogModule& dialog = *PVEDialogModule::instance();
    while (!dialog.m_isReady2Countdown) co_await NextFrame();
    SetCurrentRaceStatus(RaceStatus::eStartCountDown);
    dialog.m_isReady2Countdown = false;
}

/// Its length and the cars' part in it were set before the dialogue.
void PVERace::OnRaceStartCountDown() { ResetNoneLocalPlayerFinishRacingInfo(); }

void PVERace::ResetNoneLocalPlayerFinishRacingInfo() {
    hasNonePlayerFinishRacing = false;
    nonePlayerFinishRacingCountDown = 0;
    IsLocalPlayerFinishRacing = true;
}

// --- the finish -----------------------------------------------------------------------------------------------------

void PVERace::RacingContinueUpdate() {
    RaceBase::RacingContinueUpdate();
    UpdateNoneLocalPlayerFinishRacingCountDown();
}

void PVERace::UpdateNoneLocalPlayerFinishRacingCountDown() {
    if (!hasNonePlayerFinishRacing) {
        // The countdown is armed once, when the leader has arrived and is not the local car; while
        // the local car leads, nothing starts it.
        if (rankCarList.empty() || rankCarList.front() == localCarScript || !rankCarList.front()->IsCarMatchOver())
            return;
        hasNonePlayerFinishRacing = true;
        nonePlayerFinishRacingCountDown = finishCountDown;
        evtFinishCountDown(finishCountDown);
    }
    nonePlayerFinishRacingCountDown -= Time::FrameTime();
    // Armed at 10 s, it runs out about 10 s later, on the first frame that takes it below zero;
    // exactly zero still counts as time left.
    if (nonePlayerFinishRacingCountDown >= 0) return;
    if (localCarScript && localCarScript->GetLapCollector()) localCarScript->GetLapCollector()->isMatchOver = true;
    // Must precede the status change, since OnRaceOver reads it to choose End.
    IsLocalPlayerFinishRacing = false;
    SetCurrentRaceStatus(RaceStatus::eRaceOver);
}

void PVERace::OnRaceOver() {
    isMatchOver = true;
    evtMatchOver();
    SetCarOnRaceOver(false);
    if (!localCarScript || !localCarScript->IsRecord()) RecordModel::instance()->StopRecord(true);
    NetSyncInfo::Report();
    bool isFirst = !rankCarList.empty() && rankCarList.front() == localCarScript;
    if (ShadowRaceModle::instance()->IsUseGhostCar) ShadowRaceModle::instance()->isLocalPlayerFirst = isFirst;
    ModuleSingleRace::MsgChapter_OnStageFinish_Req(GetTeamRank(1));
    UIManager::instance()->ClearnCurMusicName();
    if (!GameConfig::Instance()->UseNetWork) return;
    // Reset before the routine runs, which would otherwise pass on a true left from an earlier
    // finish.
    hasAnnounced = false;
    Run(WaitPVERecvPrize());

    UIManager::instance()->ShowUINoAsync("CompleteRacePanel", bundle, GameLayer::TIP, true);
    Ref<CompleteRaceAnim> announcement = CompleteRaceAnim::Instance();
    // With no animation to call back, AfterAnimation is called directly; otherwise
    // WaitPVERecvPrize would wait forever for hasAnnounced.
    if (!announcement) return AfterAnimation();
    announcement->RegAnimCallback({this, &PVERace::AfterAnimation}, CompleteRaceType::All);
    if (!IsLocalPlayerFinishRacing) return announcement->Play(CompleteRaceType::End);
    // First place alone isn't enough for No1: ChapterManager::IsFinishTaskOne must hold as well,
    // otherwise the plain Finish plays.
    if (!isFirst || !ChapterManager::IsFinishTaskOne) return announcement->Play(CompleteRaceType::Finish);
    Log::Info("第一个任务为true...");
    announcement->Play(CompleteRaceType::No1);
}

void PVERace::AfterAnimation() {
    UIManager::instance()->ShowUINoAsync("StageResultPanel", bundle, GameLayer::PANEL, false);
    hasAnnounced = true;
    SetCarOnRaceOver(true);
}

/// The ring goes as soon as the server has answered, the closing words wait for the end of the announcement.
Routine PVERace::WaitPVERecvPrize() {
    auto hasPrize = [] { return CompleteRaceAnim::Instance() && CompleteRaceAnim::Instance()->m_isPVERecvPrize; };
    // Started at 100 s, the wait gives up at 130 s, logs the failure and goes on to the closing
    // steps, so a silent server can't hold the player here.
    double end = Time::RealTime() + patience;
    while (!hasPrize() && Time::RealTime() < end) co_await NextFrame();
    if (!hasPrize()) Log::Error("the server said nothing about the stage's result");
    NetReconnectHandler::instance()->StopPreWait(true);
    while (!hasAnnounced) co_await NextFrame();
    LuaManager::instance()->CallFunction("StartPVEDialogEnd");
}

// --- teams ----------------------------------------------------------------------------------------------------------

int PVERace::GetTeamRank(int team) const {
    if (!levelMgr || levelMgr->teamMode == TeamMode::Null) return 0;
    struct TeamRank {
        int teamId, score, firstRank;
    };
    std::vector<TeamRank> teams;
    for (int id = 1; id <= 3; ++id) teams.push_back({id, GetTeamScore(id), GetTeamFirstRank(id)});
    // Higher score first, ties to the team whose car stands earlier in carList. Scores 12, 15, 12
    // with first cars at 0, 1, 2 order the teams 2, 1, 3, so GetTeamRank(1) returns 2.
    std::stable_sort(teams.begin(), teams.end(), [](const TeamRank& a, const TeamRank& b) {
        return a.score != b.score ? a.score > b.score : a.firstRank < b.firstRank;
    });
    auto found = std::find_if(teams.begin(), teams.end(), [team](const TeamRank& rank) { return rank.teamId == team; });
    return found == teams.end() ? 0 : int(found - teams.begin()) + 1;
}

int PVERace::GetTeamScore(int team) const {
    int score = 0;
    // Relies on GetTeamRank having tested levelMgr before the call, as GetTeamFirstRank does.
    for (auto& car : carList)
        if (car && levelMgr->GetCarTeam(car->BornID, car->IsLocalCar) == team) score += car->RankScore();
    return score;
}

int PVERace::GetTeamFirstRank(int team) const {
    auto first = std::find_if(carList.begin(), carList.end(), [this, team](const Ref<BaseCar>& car) {
        return car && levelMgr->GetCarTeam(car->BornID, car->IsLocalCar) == team;
    });
    // An index into carList, not a place in rankCarList. A team without a car gets carList.size()
    // and so loses a tie against one that has a car.
    return int(first - carList.begin());
}
