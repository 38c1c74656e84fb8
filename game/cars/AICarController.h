#pragma once

#include "game/cars/CarDriveBase.h"

/// Drives a car along the waypoints.
class AICarController final : public CarDriveBase {
public:
    void UpdateInput() override { ResetInputState(); }
};
