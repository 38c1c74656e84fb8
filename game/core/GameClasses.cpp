#include "game/core/GameClasses.h"

void RegisterGameClasses() {
    RegisterCoreClasses();
    RegisterDrivingClasses();
    RegisterLoginClasses();
    RegisterRenderClasses();
    RegisterTableClasses();
    RegisterUiClasses();
}
