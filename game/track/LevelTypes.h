// What a level places for a race, as it was authored with the track.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/core/Game.h"

enum class TeamMode { Null, _2v2, _3v3, _2v2v2 };

/// One car of the stage's line-up.
struct LevelAICar {
    static void Describe(ClassDescription<LevelAICar>& about);

    int bornId = 0;  ///< start slot, 1 to 5
    int carId = 0;
    int teamId = 0;  ///< 0 without teams
    std::string carName, headIcon;
    std::array<int, 7> outLookIds{};  ///< material, colour, paint skin, glass, cover, spoiler, wheel
    bool needRandomOutlook = true;    ///< drawn anew for each race
};

/// A car of the traffic.
struct LevelNPCCar {
    static void Describe(ClassDescription<LevelNPCCar>& about);

    int npcId = 0;  ///< number of its point, from 1
    int carId = 0;
};

/// A scene item or a doodad.
struct LevelObj {
    static void Describe(ClassDescription<LevelObj>& about);

    int objId = 0;        ///< number of its point, from 1
    std::string objName;  ///< template in the bundle "levels"
};
