#include "game/race/RecordRace.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/cars/RecordModel.h"
#include "game/core/GameConfig.h"
#include "game/race/AllCarLoadOperation.h"
#include "game/track/LevelManager.h"
#include "game/ui/UIManager.h"

Routine RecordRace::CreateCars() {
    auto traffic = std::make_shared<AllCarLoadOperation>(1);
    Run(CreateNPCCars(traffic));  // it isn't recorded: it drives as it did in the race
    co_await CreateRecordCars();
    co_await traffic;
    for (auto& car : carList) {
        if (car->RaceIndex != localTrack) continue;
        localCarScript = car;
        car->IsLocalCar = true;
        carObject = &car->Owner();
    }
}

Routine RecordRace::CreateRecordCars() {
    std::vector<int> cars, kinds;
    int localCarIndex = 0;
    RecordModel::instance()->GetCarList(cars, kinds, localCarIndex);
    std::vector<int> tracks;
    for (auto& [index, track] : RecordModel::instance()->carsRecordFrames) tracks.push_back(index);
    std::sort(tracks.begin(), tracks.end());
    localTrack = tracks.empty() ? -1 : tracks[localCarIndex];
    for (size_t i = 0; i < cars.size(); ++i) {
        int track = tracks[i];
        RoutineHandle load =
            Run(BaseCar::CreateRaceCar(cars[i], CAR_TYPE(kinds[i]), [this, track](Ref<SceneObject> object) {
                BaseCar& car = *object->GetComponent<BaseCar>();
                AddCarToList(car);
                car.RaceIndex = track;  // which track of the record it replays
                AddCarToRankList(car);
                const RecordFrames* frames = RecordModel::instance()->GetCarRecord(track);
                if (!frames) return;  // a script has emptied the record
                car.BornID = StartSlotOf(*frames);
                frames->ApplyLookToCar(car);
            }));
        if (load.IsRunning()) co_await load;
    }
}

/// The one on which the recorded car stood; -1 where there is none.
int RecordRace::StartSlotOf(const RecordFrames& frames) const {
    if (!levelMgr || frames.framsRecordData.empty()) return -1;
    Vector3 start = frames.framsRecordData.front()->carPostion;
    int nearest = -1;
    float distance = INFINITY;
    for (size_t i = 0; i < levelMgr->bornPoints.size(); ++i) {
        float apart = (levelMgr->bornPoints[i]->Position() - start).SquaredLength();
        if (apart < distance) distance = apart, nearest = int(i);
    }
    return nearest;
}

/// The recorded cars wait in a pause, and so does their clock.
void RecordRace::RacingContinueUpdate() {
    if (!IsPause()) RaceBase::RacingContinueUpdate();
}

/// Beyond the end of the record nobody drives any more.
void RecordRace::RaceOverUpdate() {
    for (auto& car : carList)
        if (car) RollOut(*car);
}

void RecordRace::OnRaceOver() {
    evtMatchOver();
    SetCarOnRaceOver(true);
    Time::SetScale(1);
    if (GameConfig::Instance()->useForceForCalculate) RecordModel::instance()->SaveRecordText(false);
}

Routine RecordRace::CreateRaceUI() {
    UIManager::instance()->ShowUI("RecordRaceView", "ui/record", GameLayer::PANEL, false);
    co_await NextFrame();
}
void RecordRace::ShowRaceUI() {
    UIManager::instance()->ShowUINoAsync("RecordRaceView", "ui/record", GameLayer::PANEL, true);
}
bool RecordRace::IsUILoaded() const { return bool(UIManager::instance()->GetUI("RecordRaceView")); }
