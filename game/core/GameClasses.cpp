#include "game/core/GameClasses.h"

void RegisterGameClasses() {
    RegisterUiClasses();
    RegisterDrivingClasses();
}
