// Runs a car's drift through the one handler that there is.
#pragma once

#include <memory>

#include "game/physics/FakeDriftingExtHandler.h"

class CarDriftingController {
public:
    void Init(CarDynamicSystem& carDynamic);
    void ProcMaxSteeringAngle(float dt);
    void ProcSteering(float dt);
    void ProcDrifting(float dt);
    void ClearHandler() { currentDriftingHandler.reset(); }

private:
    std::unique_ptr<DriftingBaseHandler> currentDriftingHandler;
};
