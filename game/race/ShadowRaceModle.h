// The ghost of a campaign stage: its record comes with the track's scene and is copied to where records are read from.
#pragma once

#include "game/cars/RecordData.h"
#include "game/core/Singleton.h"

class ShadowRaceModle final : public Singleton<ShadowRaceModle> {
public:
    static void Describe(ClassDescription<ShadowRaceModle>& about);

    bool LoadingData();  ///< false when the stage has no ghost, or its record is missing
    /// From the current scene's bundle to the player's folder; false when it can't be done.
    static bool CopyRecord(const std::string& name);
    bool LoadRecord(const std::string& fileName);  ///< of the earliest layout, without looks and names
    int EndRaceTime() const { return endRaceTime; }

    bool IsUseGhostCar = false;                                       ///< one takes part in the current stage race
    bool isLocalPlayerFirst = false;                                  ///< ahead of the ghost in the last one
    OrderedMap<int, std::shared_ptr<RecordFrames>> carsRecordFrames;  ///< scripts' own, like the next
    std::vector<std::shared_ptr<RecordData>> RecordDataPool;
    int endRaceTime = 0;
    std::string sceneName;
    int stageId = -1;
    bool recordTestData = false;
};
