#include "game/race/RecordRace.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/core/GameConfig.h"
#include "game/race/RecordModel.h"
#include "game/ui/UIManager.h"

Routine RecordRace::CreateCars() {
    co_await CreateRecordCars();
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
                const RecordFrames& look = *RecordModel::instance()->GetCarRecord(track);
                car.PlayerName = look.carName;
                car.SetCarOutlook(look.material, look.color, look.skinBody, look.glass, look.cover, look.spoiler,
                                  look.wheel);
            }));
        if (load.IsRunning()) co_await load;
    }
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
