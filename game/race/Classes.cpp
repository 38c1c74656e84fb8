#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/race/GhostSpawnInfoManager.h"

void RegisterRaceClasses() {
    RegisterClass<GhostSpawnInfo>("GhostSpawnInfo");
    RegisterClass<GhostSpawnInfoManager>("GhostSpawnInfoManager");
}
