#pragma once

#include "game/core/GameMode.h"
#include "game/core/Singleton.h"

/// The mode of the garage's scene.
class GarageMode final : public Singleton<GarageMode>, public GameMode {
public:
    void Enter() override {}
    void Update() override {}
    void Exist() override {}
};
