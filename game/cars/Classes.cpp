#include "engine/classes/Describe.h"
#include "game/cars/BaseCar.h"
#include "game/cars/BuffStateSystem.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/cars/collision/CarCarCollision.h"
#include "game/core/GameClasses.h"

void SimInput::Describe(ClassDescription<SimInput>& about) {
    about.ForScripts();
    about.Field("simPressLeft", &SimInput::simPressLeft);
    about.Field("simPressRight", &SimInput::simPressRight);
    about.Field("simPressHandBrake", &SimInput::simPressHandBrake);
    about.Field("simPressBrake", &SimInput::simPressBrake);
    about.Field("simPressNitro", &SimInput::simPressNitro);
    about.Field("simPressTurbo", &SimInput::simPressTurbo);
    about.Field("simForceStopOnRoad", &SimInput::simForceStopOnRoad);
}

void DeadAndReborn::Describe(ClassDescription<DeadAndReborn>& about) {
    about.ForScripts();
    about.Field("rebornWaitTime", &DeadAndReborn::rebornWaitTime);
    about.Field("rebornWayPointID", &DeadAndReborn::rebornWayPointID);
    about.Field("rebornCarSpeedKMH", &DeadAndReborn::rebornCarSpeedKMH);
    about.State("rebornCountDown", &DeadAndReborn::rebornCountDown);
    about.State("showModel", &DeadAndReborn::showModel);
    about.State("isInDeadZone", &DeadAndReborn::isInDeadZone);
    about.State("isReverseAlignment", &DeadAndReborn::isReverseAlignment);
}

void RegisterCarClasses() {
    RegisterEnum<CAR_TYPE>("CAR_TYPE", {
                                           {"UNKOWN", CAR_TYPE::UNKOWN},
                                           {"Local", CAR_TYPE::Local},
                                           {"AIRacer", CAR_TYPE::AIRacer},
                                           {"Remote", CAR_TYPE::Remote},
                                           {"NpcCar", CAR_TYPE::NpcCar},
                                           {"RecordCar", CAR_TYPE::RecordCar},
                                           {"LocalRecordCar", CAR_TYPE::LocalRecordCar},
                                           {"AIRecordCar", CAR_TYPE::AIRecordCar},
                                           {"RemoteRecordCar", CAR_TYPE::RemoteRecordCar},
                                           {"NpcRecordCar", CAR_TYPE::NpcRecordCar},
                                           {"GhostCar", CAR_TYPE::GhostCar},
                                       });
    RegisterClass<SimInput>("SimInput");
    RegisterClass<DeadAndReborn>("DeadAndReborn");
    RegisterClass<BaseCar>("BaseCar");
    RegisterClass<BuffStateSystem>("BuffStateSystem");
    RegisterClass<CarCarCollision>("CarCarCollision");
    RegisterClass<CarStatisticInfo>("CarStatisticInfo");
}
