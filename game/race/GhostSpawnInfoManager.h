#pragma once

#include <string>
#include <vector>

#include "game/core/Game.h"

/// A ghost of the next ghost training.
struct GhostSpawnInfo {
    static void Describe(ClassDescription<GhostSpawnInfo>& about);
    std::string recFile;  ///< a record of the bundle "pvptrain"
    std::string name;     ///< above the car; empty keeps the recorded one
};

/// Which ghosts the next ghost training has. Scripts fill it when the race asks them to.
class GhostSpawnInfoManager {
public:
    static void Describe(ClassDescription<GhostSpawnInfoManager>& about);

    static GhostSpawnInfoManager* Instance();
    const std::vector<GhostSpawnInfo>& SpawnInfoLst() const { return spawnInfoLst; }
    void Clear() { spawnInfoLst.clear(); }
    void AskScripts(int condition);  ///< they answer through AddSpawnInfo before it returns
    void AddSpawnInfo(std::string recordFileName, std::string carName);

    static inline int mapId = 0;  ///< the map that is trained on

private:
    std::vector<GhostSpawnInfo> spawnInfoLst;
};
