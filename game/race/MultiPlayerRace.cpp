/*
 * Runs this client's side of a networked race. CreateCars waits for the networked cars, the
 * release of the cars fixes startTime, and both update methods derive raceTime from it through
 * ReadClock. Arrivals are reported for the robots listed in m_aiCar and for the local car. After
 * OnRaceOver has chosen the closing announcement, RaceOverUpdate keeps time and roll-out going for
 * cars still on the road.
 */
#include "game/race/MultiPlayerRace.h"

#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/NetSyncInfo.h"
#include "game/cars/RecordModel.h"
#include "game/cars/collision/CarCarCollision.h"
#include "game/race/AllCarLoadOperation.h"
#include "game/race/CompleteRaceAnim.h"
#include "game/race/ModuleSingleRace.h"
#include "game/ui/ServerTimeoutHandler.h"
#include "game/ui/UIManager.h"

Routine MultiPlayerRace::CreateCars() {
    NeedCreateCarCount = 0;
    auto operation = std::make_shared<AllCarLoadOperation>(1);
    Run(CreateNetCars(operation));
    co_await operation;
}

void MultiPlayerRace::OnRaceStartCountDown() { ServerTimeoutHandler::HandleResponse(); }

void MultiPlayerRace::OnRaceRacingContinue() {
    startTime = Clock();
    RaceBase::OnRaceRacingContinue();
}

void MultiPlayerRace::OnCarRaceOver(BaseCar& carScript) {
    // Erasing tells a robot from the rest and keeps it from being reported twice: a second call
    // for the same id erases nothing. A remote player's car matches neither branch and goes
    // unreported.
    if (m_aiCar.erase(carScript.InstanceId()))
        ModuleSingleRace::MsgBattlePerson_UpdatePersonRunData_Req(0, false, &carScript);
    else if (&carScript.Owner() == carObject.Get())
        ModuleSingleRace::MsgBattlePerson_UpdatePersonRunData_Req(0, true, nullptr);
}

void MultiPlayerRace::RacingContinueUpdate() {
    RaceBase::RacingContinueUpdate();
    ReadClock();
    RollOutArrived();
}

void MultiPlayerRace::RaceOverUpdate() {
    ReadClock();  // what arrives from them bears its time
    ++raceFrame;
    RollOutArrived();
}

void MultiPlayerRace::ReadClock() { raceTime = float(Clock() - startTime); }

/// Who has arrived is in nobody's way.
void MultiPlayerRace::RollOutArrived() {
    for (auto& car : carList) {
        if (!car || !car->IsCarMatchOver()) continue;
        // The exchange yields the old flag, so collision is switched off once per car, while
        // RollOut runs on it in each update.
        if (!std::exchange(car->IsGhostCar, true)) CarCarCollision::SetCarCarCollisionEnable(*car, false);
        RollOut(*car);
    }
}

void MultiPlayerRace::OnRaceOver() {
    isMatchOver = true;
    evtMatchOver();
    SetCarOnRaceOver(false);
    if (!localCarScript || !localCarScript->IsRecord()) RecordModel::instance()->StopRecord(true);
    NetSyncInfo::Report();
    if (m_pvpEndAnim) m_pvpEndAnim->SetActive(true);

    UIManager::instance()->ShowUI("CompleteRacePanel", "ui/singlerace", GameLayer::TIP, true);
    Ref<CompleteRaceAnim> announcement = CompleteRaceAnim::Instance();
    if (!announcement) return;
    // The others are seen a moment late: the server may know of one that was quicker.
    bool isFirst = !rankCarList.empty() && rankCarList.front() == localCarScript && !isStartCountDown;
    bool hasArrived = localCarScript && localCarScript->IsCarMatchOver();
    // First place is tested before arrival: a local car that came in second gets Finish, one still
    // driving behind gets End.
    announcement->Play(isFirst ? CompleteRaceType::No1 : hasArrived ? CompleteRaceType::Finish : CompleteRaceType::End);
}
