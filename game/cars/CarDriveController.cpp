/*
 * Picks a car's input source by its kind when the controller is created, then clears and refills
 * that source's flags on each UpdateFrame. Race start, network sync and destruction are passed on
 * to the source; without one these calls do nothing.
 */
#include "game/cars/CarDriveController.h"

#include "game/cars/AICarController.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarRecordDrive.h"
#include "game/cars/LocalCarDrive.h"
#include "game/cars/NpcCarController.h"
#include "game/cars/RemotePlayerCarController.h"

namespace {
std::unique_ptr<CarDriveBase> MakeSource(CAR_TYPE type) {
    switch (type) {
        case CAR_TYPE::Local: return std::make_unique<LocalCarDrive>();
        case CAR_TYPE::AIRacer: return std::make_unique<AICarController>();
        case CAR_TYPE::Remote: return std::make_unique<RemotePlayerCarController>();
        case CAR_TYPE::NpcCar: return std::make_unique<NpcCarController>();
        case CAR_TYPE::RecordCar:
        case CAR_TYPE::LocalRecordCar:
        case CAR_TYPE::AIRecordCar:
        case CAR_TYPE::RemoteRecordCar:
        case CAR_TYPE::GhostCar: return std::make_unique<CarRecordDrive>();
        default: return nullptr;
    }
}
}  // namespace

// The source is chosen once, so a later change of carType does not replace it. The controller
// lives on the heap, so its address stays valid for the source when the owning pointer is
// returned.
std::unique_ptr<CarDriveController> CarDriveController::CreateCarController(BaseCar& car) {
    auto controller = std::make_unique<CarDriveController>();
    controller->carScript = &car;
    controller->currentDriveObj = MakeSource(car.carType);
    if (controller->currentDriveObj) controller->currentDriveObj->Init(car, *controller);
    return controller;
}

void CarDriveController::UpdateFrame() {
    // Copied anew each frame, so a value set directly on the controller lasts only until here.
    if (carScript) ForceStopOnRoad = carScript->simInput->simForceStopOnRoad;
    if (!currentDriveObj) return;
    // Clearing first keeps old flags from sticking and leaves all seven off during a forced stop.
    currentDriveObj->ResetInputState();
    if (!ForceStopOnRoad) currentDriveObj->UpdateInput();
}

void CarDriveController::StartCarRun() {
    if (currentDriveObj) currentDriveObj->StartRace();
}

void CarDriveController::OnRecvPlayerSync(const std::shared_ptr<ClientMessage::SProto_BattlePersonAction>& syncData) {
    if (currentDriveObj) currentDriveObj->OnRecvPlayerSync(syncData);
}

void CarDriveController::OnDestroy() {
    if (currentDriveObj) currentDriveObj->OnDestroy();
}
