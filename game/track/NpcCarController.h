#pragma once

#include "game/cars/CarDriveBase.h"

class NpcCarController final : public CarDriveBase {
public:
    void UpdateInput() override { ResetInputState(); }
};
