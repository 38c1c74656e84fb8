#include "game/core/GameClasses.h"

void RegisterGameClasses() {
    RegisterAppearanceClasses();
    RegisterCoreClasses();
    RegisterDrivingClasses();
    RegisterLoginClasses();
    RegisterRenderClasses();
    RegisterTableClasses();
    RegisterUiClasses();
}
