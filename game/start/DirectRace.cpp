#include "game/start/DirectRace.h"

#include <cstdio>

#include "engine/Engine.h"
#include "engine/base/Text.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/RecordModel.h"
#include "game/core/GameConfig.h"
#include "game/core/GameMode.h"
#include "game/core/SceneChange.h"
#include "game/garage/GarageMode.h"
#include "game/garage/GarageSystem.h"
#include "game/login/LoadingMode.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/shop/ChapterManager.h"
#include "game/start/GameManager.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/track/LapCollector.h"

namespace {

const AutodromeMapData* FindTrack(const std::string& scene) {
    for (auto& [id, map] : ExcelData::Instance()->AutodromeMapDataDic)
        if (scene.empty() || ToLower(map.m_scenename) == ToLower(scene)) return &map;
    return nullptr;
}

/// The first stage that is driven on that track; it names the opponents.
std::shared_ptr<StageInfo> FindStage(const AutodromeMapData& map) {
    for (auto& [id, stage] : ChapterManager::stageInfoDic)
        if (stage->autodromeMapData == &map) return stage;
    return nullptr;
}

std::string TimeText(float seconds) {
    if (seconds <= 0) return "-";
    int thousandths = int(seconds * 1000 + 0.5f);
    return Format("{0}:{1}.{2}", thousandths / 60000, PadLeft(ToText(thousandths / 1000 % 60), 2),
                  PadLeft(ToText(thousandths % 1000), 3));
}

/// The tracker leaves out the lap that ends the race.
float BestLap(const LapCollector::MatchStatus& status, bool isOver) {
    float last = status.raceStartTime + status.raceTime - status.currentLapStartTime;
    return isOver && (status.bestLapTime < 0 || last < status.bestLapTime) ? last : status.bestLapTime;
}

}  // namespace

void DirectRace::Begin(const Wish& wish) {
    DirectRace& race = GameManager::Instance()->Owner().AddComponent<DirectRace>();
    race.wish = wish;
    LoadingMode::instance()->leadsToLogin = false;
    LoadingMode::instance()->evtFrameworkReady.Add(Delegate<>(&race, &DirectRace::StartRace));
}

void DirectRace::StartRace() {
    LoadingMode::instance()->evtFrameworkReady.Remove(Delegate<>(this, &DirectRace::StartRace));
    if (wish.car) GarageSystem::SetDrivingCar(wish.car);
    else if (GarageSystem::CarType == 0 && !GarageSystem::carAllPropList.empty())
        GarageSystem::SetDrivingCar(GarageSystem::carAllPropList.front()->carType);

    const AutodromeMapData* map = FindTrack(wish.track);
    if (!map) {
        Log::TellPlayer("there is no track \"" + wish.track + "\"");
        Engine::Quit(1);
        return;
    }
    isUnderWay = true;
    BaseCar::CarLoadComplete.Add(BaseCar::BaseCarAction(this, &DirectRace::OnCarLoaded));
    RaceMode& mode = *RaceMode::instance();
    mode.CurRaceType = RaceType::eRacing;
    if (wish.recordFile.empty()) mode.CurStageInfo = FindStage(*map);
    mode.lapsAskedFor = wish.laps;
    SceneChange::LoadScene(map->m_scenename);
}

void DirectRace::OnCarLoaded(Ref<SceneObject> car) {
    BaseCar& entity = *car->GetComponent<BaseCar>();
    if (entity.IsLocalCar && wish.isDrivenByItself) entity.EnableAutoDrive = true;
}

void DirectRace::OnDestroyed() {
    BaseCar::CarLoadComplete.Remove(BaseCar::BaseCarAction(this, &DirectRace::OnCarLoaded));
}

void DirectRace::NoticeGarage() {
    if (!isUnderWay) return;
    bool isBack = GameMode::Current() == GarageMode::instance();
    isUnderWay = !isBack && !RaceMode::instance()->IsReadyPlaying();
    if (!isBack || !wish.printsResult) return;  // a player may have left it himself
    Log::TellPlayer("the race could not start");
    Engine::NoteFailure();
    if (wish.endsAfterResult) Engine::Quit(1);
}

void DirectRace::OnFrame() {
    NoticeGarage();
    auto race = RaceMode::instance()->RaceController();
    if (!race || !race->isMatchOver) return;
    if (std::exchange(wish.printsResult, false)) PrintResult();
    std::string file = std::exchange(wish.recordFile, "");
    if (!file.empty() && !RecordModel::instance()->SaveRecordImpl(file)) {
        Log::TellPlayer("the drive could not be kept in " + file);
        Engine::NoteFailure();
    }
    if (wish.endsAfterResult) Engine::Quit();
}

void DirectRace::OnQuit() {
    if (wish.printsResult) PrintResult();
}

void DirectRace::PrintResult() const {
    auto race = RaceMode::instance()->RaceController();
    if (!race) return;
    int rank = 0;
    for (auto& car : race->rankCarList) {
        if (!car || !car->GetLapCollector()) continue;
        const LapCollector::MatchStatus& status = car->GetLapCollector()->matchStatus;
        std::string name = car->PlayerName.empty() ? car->Owner().Name() : car->PlayerName;
        std::string time =
            car->IsCarMatchOver() ? TimeText(status.raceTime) : Fixed(car->GetCarDrivingDistance(), 0) + " m";
        std::printf("%d  %-20s %10s  best lap %s\n", ++rank, name.c_str(), time.c_str(),
                    TimeText(BestLap(status, car->IsCarMatchOver())).c_str());
    }
    std::fflush(stdout);
}
