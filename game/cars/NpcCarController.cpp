#include "game/cars/NpcCarController.h"

#include "game/cars/BaseCar.h"
#include "game/physics/CarDynamicSystem.h"

void NpcCarController::UpdateInput() {
    if (CarDynamicSystem* physics = CarScript().GetCarDynamicSystem()) hasThrottle = physics->AcceptInput();
}
