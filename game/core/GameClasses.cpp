#include "game/core/GameClasses.h"

void RegisterGameClasses() {
    RegisterCoreClasses();
    RegisterLoginClasses();
    RegisterTableClasses();
    RegisterUiClasses();
}
