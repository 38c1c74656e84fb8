/*
 * Builds the field of the automatic test: a script names the recorded drives, the ones found
 * become ghost cars that load side by side, and self-driving cars make up for the rest.
 */
#include "game/race/AutoTestRace.h"

#include "game/cars/RecordData.h"
#include "game/race/AllCarLoadOperation.h"
#include "game/race/GhostSpawnInfoManager.h"
#include "game/ui/LuaManager.h"

Routine AutoTestRace::CreateCars() {
    NeedCreateCarCount = 0;
    ghosts.Clear();
    // Must be emptied before the script call below, which fills it for the loop that follows.
    GhostSpawnInfoManager::Instance()->Clear();
    LuaManager::CallMethod("TaskAnalyse", "AddSpawnInfo");
    int missing = 0;
    for (const GhostSpawnInfo& ghost : GhostSpawnInfoManager::Instance()->SpawnInfoLst())
        missing += !ghosts.Load(ghost.recFile);
    co_await NextFrame();
    ghosts.MoveToRecord();
    auto operation = std::make_shared<AllCarLoadOperation>(ghosts.Count());
    for (int number = 0; number < ghosts.Count(); ++number)
        Run(CreateGhostCar(operation, ghosts[number].carId, ghosts[number].carIndex, number));
    co_await operation;
    // For each record that is missing, a car that drives itself; somebody must be the player.
    for (int more = std::max(missing, int(ghosts.Count() == 0)); more > 0; --more) {
        Log::Error("配表中填写的录像文件名在本地找不到，加载一辆本地车");
        co_await CreateLocalCar(std::make_shared<AllCarLoadOperation>(1));
    }
}
