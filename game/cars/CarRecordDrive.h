// Replays a recorded car. At each recorded frame the car is put where the record says; in between, its own physics
// drives on with the recorded input.
#pragma once

#include "game/cars/CarDriveBase.h"

struct RecordData;

class CarRecordDrive final : public CarDriveBase {
public:
    void UpdateInput() override;
    void StartRace() override;
    void Reset() override;

private:
    const RecordData* FindRecordData() const;
    void ApplyNewFrame(const RecordData& data);

    double recordTime = 0;                      ///< ms since the start
    int recordFrame = 0;                        ///< steps replayed
    const RecordData* curRecordData = nullptr;  ///< owned by the record in memory
};
