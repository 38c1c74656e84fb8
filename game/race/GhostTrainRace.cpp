/*
 * Runs a race of the player against recorded drives. CreateCars loads the records first, since
 * their count decides how many cars are created, and then gives each ghost car the number of its
 * record. While the race runs, RacingContinueUpdate waits for a ghost to lead and finish, starts
 * one countdown, and ends the race when that runs out.
 */
#include "game/race/GhostTrainRace.h"

#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/cars/RecordData.h"
#include "game/core/GameConfig.h"
#include "game/core/SceneChange.h"
#include "game/race/AllCarLoadOperation.h"
#include "game/race/GhostSpawnInfoManager.h"
#include "game/track/LapCollector.h"
#include "game/ui/UIManager.h"

namespace {
constexpr const char* views[] = {"SingleRace", "GhostTrainResultPanel"};
constexpr int anyCondition = 1;       ///< for the script that names the ghosts
constexpr float timeAfterGhost = 10;  ///< s
}  // namespace

// --- set-up ---------------------------------------------------------------------------------------------------------

void GhostTrainRace::LoadGhosts() {
    ghosts.Clear();
    if (GameConfig::Instance()->enableMultiGhostTrainCars) {
        GhostSpawnInfoManager::Instance()->AskScripts(anyCondition);
        // A record that can't be loaded is skipped and takes no number: of three entries with the
        // second missing, the others become ghosts 0 and 1.
        for (const GhostSpawnInfo& ghost : GhostSpawnInfoManager::Instance()->SpawnInfoLst())
            ghosts.Load(ghost.recFile, ghost.name);
    } else {
        // Only the scene's name is lowered, not the ending: "Track_A" gives
        // "track_a_standardGhostRecord".
        ghosts.Load(ToLower(SceneChange::curLoadScene) + "_standardGhostRecord");
    }
}

Routine GhostTrainRace::CreateCars() {
    NeedCreateCarCount = 0;
    LoadGhosts();
    co_await NextFrame();
    ghosts.MoveToRecord();
    // One for each ghost and one for each of the two calls below that share the operation: three
    // ghosts make 5.
    auto operation = std::make_shared<AllCarLoadOperation>(ghosts.Count() + 2);
    std::vector<RoutineHandle> loads;
    for (int number = 0; number < ghosts.Count(); ++number)
        loads.push_back(Run(CreateGhostCar(operation, ghosts[number].carId, ghosts[number].carIndex, number)));
    for (RoutineHandle& load : loads)  // the player's car comes after them in the list
        if (load.IsRunning()) co_await load;
    Run(CreateLocalCar(operation));
    Run(CreateNPCCars(operation));
    co_await operation;
}

Routine GhostTrainRace::CreateRaceUI() {
    for (const char* view : views) UIManager::instance()->ShowUI(view, "ui/singlerace", GameLayer::PANEL, false);
    co_await NextFrame();
}

void GhostTrainRace::ShowRaceUI() {
    UIManager::instance()->ShowUINoAsync(views[0], "ui/singlerace", GameLayer::PANEL, true);
    UIManager::instance()->ShowUINoAsync(views[1], "ui/singlerace", GameLayer::DIALOG, false);
}

bool GhostTrainRace::IsUILoaded() const {
    return UIManager::instance()->GetUI(views[0]) && UIManager::instance()->GetUI(views[1]);
}

// --- the race -------------------------------------------------------------------------------------------------------

void GhostTrainRace::OnRacePrepareForStart() {
    RaceBase::OnRacePrepareForStart();
    // Both fields go back to their start values, or a second start would still carry the old
    // countdown.
    hasTriggerFinishCountDown = false;
    nonePlayerFinishRacingCountDown = 0;
}

void GhostTrainRace::RacingContinueUpdate() {
    RaceBase::RacingContinueUpdate();
    if (!hasTriggerFinishCountDown) {
        // Nothing happens while nobody is ranked, while the player leads, or while the leading
        // ghost still drives.
        if (rankCarList.empty() || rankCarList.front() == localCarScript || !rankCarList.front()->IsCarMatchOver())
            return;
        hasTriggerFinishCountDown = true;
        nonePlayerFinishRacingCountDown = timeAfterGhost;
        evtFinishCountDown(timeAfterGhost);
    }
    // The frame that starts the countdown is already subtracted. Later frames skip the check
    // above, so a change of the leader doesn't stop it.
    nonePlayerFinishRacingCountDown -= Time::FrameTime();
    if (nonePlayerFinishRacingCountDown >= 0) return;
    if (localCarScript && localCarScript->GetLapCollector()) localCarScript->GetLapCollector()->isMatchOver = true;
    SetCurrentRaceStatus(RaceStatus::eRaceOver);
}
