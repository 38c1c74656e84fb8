#if __has_include("game/race/RaceBase.h")
#include "game/track/NpcCarController.h"

#include "game/cars/BaseCar.h"
#include "game/physics/CarDynamicSystem.h"

void NpcCarController::UpdateInput() {
    if (CarDynamicSystem* physics = CarScript().GetCarDynamicSystem()) hasThrottle = physics->AcceptInput();
}
#endif
