#pragma once

#include "game/cars/CarDriveBase.h"

/// Drives another player's car by what the network tells.
class RemotePlayerCarController final : public CarDriveBase {
public:
    void UpdateInput() override { ResetInputState(); }
};
