#include "game/physics/CarDriftingController.h"

void CarDriftingController::Init(CarDynamicSystem& carDynamic) {
    if (currentDriftingHandler) return;
    currentDriftingHandler = std::make_unique<FakeDriftingExtHandler>();
    currentDriftingHandler->Init(carDynamic);
}

void CarDriftingController::ProcMaxSteeringAngle(float dt) {
    if (currentDriftingHandler) currentDriftingHandler->ProcMaxSteeringAngle(dt);
}

void CarDriftingController::ProcSteering(float dt) {
    if (currentDriftingHandler) currentDriftingHandler->ProcSteering(dt);
}

void CarDriftingController::ProcDrifting(float dt) {
    if (currentDriftingHandler) currentDriftingHandler->ProcDrifting(dt);
}
