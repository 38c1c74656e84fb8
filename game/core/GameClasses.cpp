#include "game/core/GameClasses.h"

void RegisterGameClasses() { RegisterDrivingClasses(); }
