/*
 * Keeps the list of ghosts for the next training and lets scripts fill it. AskScripts empties the
 * list and calls one script function, which answers through the members registered in Describe;
 * the race then reads the list from the single shared instance.
 */
#include "game/race/GhostSpawnInfoManager.h"

#include "engine/classes/Describe.h"
#include "game/ui/LuaManager.h"

GhostSpawnInfoManager* GhostSpawnInfoManager::Instance() {
    static GhostSpawnInfoManager sInst;
    return &sInst;
}

void GhostSpawnInfoManager::AddSpawnInfo(std::string recordFileName, std::string carName) {
    spawnInfoLst.push_back({std::move(recordFileName), std::move(carName)});
}

void GhostSpawnInfoManager::AskScripts(int condition) {
    // Without this the answer would be appended to the ghosts of the previous training, which
    // would then drive again.
    Clear();
    LuaManager::instance()->CallFunction("GetGhostSpawnInfo", {condition, mapId});
}

void GhostSpawnInfo::Describe(ClassDescription<GhostSpawnInfo>& about) {
    about.ForScripts();
    about.State("recFile", &GhostSpawnInfo::recFile);
    about.State("name", &GhostSpawnInfo::name);
}

void GhostSpawnInfoManager::Describe(ClassDescription<GhostSpawnInfoManager>& about) {
    about.ForScripts();
    about.StaticProperty("Instance", &GhostSpawnInfoManager::Instance);
    about.Property("SpawnInfoLst", &GhostSpawnInfoManager::SpawnInfoLst);
    about.Operation("Clear", &GhostSpawnInfoManager::Clear);
    about.Operation("AddSpawnInfo", &GhostSpawnInfoManager::AddSpawnInfo);
}
