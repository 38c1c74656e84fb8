/*
 * Builds the newbie race from a recorded drive and hands its course to NoobGuideModule. CreateCars
 * makes the one car from the stage's record; the race view and the guide view are created, shown
 * and waited for as a pair. From then on the module is in charge: the start gives it the race view
 * through InitUI, and the end calls PostGuide.
 */
#include "game/tutorial/NoobGuideRace.h"

#include "engine/platform/Files.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/RecordModel.h"
#include "game/race/RaceMode.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/TableRows.h"
#include "game/tutorial/NoobGuideModule.h"
#include "game/ui/UIManager.h"

/// Without a record there is no car, and the set-up leads to the garage.
Routine NoobGuideRace::CreateCars() {
    auto stage = RaceMode::instance()->CurStageInfo;
    std::string name = stage ? stage->StageData().m_RecordName : "";
    RecordModel& record = *RecordModel::instance();
    // The order matters: LoadingRecord first copies the record to the data folder, from which
    // LoadRecord then reads it. If either step fails, track stays null and no car is made.
    bool isRead = NoobGuideModule::LoadingRecord(name) && record.LoadRecord(Files::DataFolder() + "/" + name);
    const RecordFrames* track = isRead ? record.GetLocalCarRecFrames() : nullptr;
    if (!track) {
        Log::Error("the newbie race has no record \"" + name + "\" that can be driven");
        co_return;
    }
    // Copied out before the wait, so that the callback needs only the number and not the track
    // pointer.
    int index = track->carIndex;
    co_await BaseCar::CreateRaceCar(track->carId, CAR_TYPE::LocalRecordCar, [this, index](Ref<SceneObject> object) {
        BaseCar& car = *object->GetComponent<BaseCar>();
        AddCarToList(car);
        AddCarToRankList(car);
        car.RaceIndex = index;  // which track of the record it replays
        car.IsLocalCar = true;
        carObject = object;
        localCarScript = &car;
        // Looked up again by its number; if there is none, the car is still entered in the race,
        // but without recorded data.
        if (const RecordFrames* recorded = RecordModel::instance()->GetCarRecord(index))
            recorded->ApplyRecordDataToCar(car);
    });
}

Routine NoobGuideRace::CreateRaceUI() {
    UIManager::instance()->ShowUI("SingleRace", "ui/singlerace", GameLayer::PANEL, false);
    UIManager::instance()->ShowUI("NoobGuideView", "ui/noobguide", GameLayer::MASK, false);
    co_await NextFrame();
}

void NoobGuideRace::ShowRaceUI() {
    UIManager::instance()->ShowUINoAsync("SingleRace", "ui/singlerace", GameLayer::PANEL, true);
    UIManager::instance()->ShowUINoAsync("NoobGuideView", "ui/noobguide", GameLayer::MASK, true);
}

bool NoobGuideRace::IsUILoaded() const {
    return UIManager::instance()->GetUI("SingleRace") && UIManager::instance()->GetUI("NoobGuideView");
}

/// There is none: the race begins at once, and stands until the player has chosen his buttons.
void NoobGuideRace::OnRaceStartCountDown() {
    Ref<SceneObject> view = UIManager::instance()->GetUI("SingleRace");
    if (view) NoobGuideModule::instance()->InitUI(view);
    else Log::Error("【找不到SingleRace！】");
}

void NoobGuideRace::OnRaceOver() { NoobGuideModule::instance()->PostGuide(); }
