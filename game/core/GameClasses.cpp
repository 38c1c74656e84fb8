#include "game/core/GameClasses.h"

void RegisterGameClasses() {
    RegisterCoreClasses();
    RegisterDrivingClasses();
    RegisterLoginClasses();
    RegisterRaceClasses();
    RegisterRenderClasses();
    RegisterTableClasses();
    RegisterUiClasses();
}
