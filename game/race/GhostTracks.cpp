/*
 * Loads recorded drives one after another through the shared RecordModel, keeps them here, and
 * later hands them all back to it. A ghost's position in the list is its number, and a car finds
 * its drive again by that number.
 */
#include "game/race/GhostTracks.h"

#include "game/cars/BaseCar.h"
#include "game/cars/RecordModel.h"

void GhostTracks::Clear() {
    tracks.clear();
    bestTime = -1;
}

bool GhostTracks::Load(const std::string& recFileName, const std::string& ghostName) {
    RecordModel& record = *RecordModel::instance();
    if (!record.LoadRecordFromAssetBundle("pvptrain", recFileName)) return false;
    const RecordFrames* driven = record.GetLocalCarRecFrames();
    if (!driven || driven->framsRecordData.empty()) return false;
    std::shared_ptr<RecordFrames> track;
    // The getter gives only a plain pointer, so the owner is looked up and moved out; the frames
    // then survive the Clear below.
    for (auto& [index, candidate] : record.carsRecordFrames)
        if (candidate.get() == driven) track = std::move(candidate);
    record.carsRecordFrames.Clear();  // the next record reuses whatever frames lie there
    if (!ghostName.empty()) track->carName = ghostName;
    // The last frame's time is the length of the drive: 83500 ms becomes 83.5 s.
    float time = float(track->framsRecordData.back()->recordTime) * 0.001f;
    if (bestTime < 0 || time < bestTime) bestTime = time;
    tracks.push_back(std::move(track));
    return true;
}

void GhostTracks::MoveToRecord() {
    RecordModel::instance()->Clear();
    for (int number = 0; number < Count(); ++number)
        RecordModel::instance()->carsRecordFrames.Add(number, tracks[size_t(number)]);
}

const RecordFrames* GhostTracks::Of(const BaseCar& ghost) const {
    int number = ghost.IsGhostCar ? ghost.MultiRecFramesID : -1;
    return number >= 0 && number < Count() ? tracks[size_t(number)].get() : nullptr;
}
