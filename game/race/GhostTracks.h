// Recorded drives of the bundle "pvptrain" that take part in a race as ghosts.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"

class BaseCar;
struct RecordFrames;

class GhostTracks {
public:
    void Clear();
    /// False for a record that is missing or holds no drive. An empty name keeps the recorded one.
    bool Load(const std::string& recFileName, const std::string& ghostName = "");
    void MoveToRecord();  ///< to the record in memory, from which ghosts drive: each under its number

    int Count() const { return int(tracks.size()); }
    const RecordFrames& operator[](int number) const { return *tracks[size_t(number)]; }
    const RecordFrames* Of(const BaseCar& ghost) const;  ///< null for a car that replays none
    float BestTime() const { return bestTime; }          ///< s; -1 without a ghost

private:
    std::vector<std::shared_ptr<RecordFrames>> tracks;
    float bestTime = -1;
};
