#pragma once

#include "game/cars/CarDriveBase.h"

/// The input of a car of the traffic: full throttle while it may drive. Its way is NpcLogic's.
class NpcCarController final : public CarDriveBase {
public:
    void UpdateInput() override;
};
