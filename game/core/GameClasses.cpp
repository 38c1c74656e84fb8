#include "game/core/GameClasses.h"

void RegisterGameClasses() {
    RegisterAppearanceClasses();
    RegisterCoreClasses();
    RegisterDrivingClasses();
    RegisterLoginClasses();
    RegisterTableClasses();
    RegisterUiClasses();
}
