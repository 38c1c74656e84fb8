#pragma once

#include <cstdint>
#include <string>
#include <vector>

/// One of those who meet in a room, a match or a race.
struct Racer {
    std::string pdbid, name;
    uint32_t number = 0;   ///< in the race; 0 for somebody who is offline
    bool isRobot = false;  ///< driven by the player's client
    bool isReady = false;
    uint32_t finishTime = 0;  ///< ms; 0 while on the road, and for those who never arrive
    bool hasReported = false;
};

/// The race that the battle server runs.
struct Race {
    uint32_t number = 0;  ///< grows with each one, so that what was planned for an old one can tell
    uint32_t map = 1;
    std::string token;
    std::vector<Racer> racers;
    std::vector<std::string> arrived;  ///< in order
    bool isRunning = false;
};
