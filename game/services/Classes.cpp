#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/services/AppVersion.h"
#include "game/services/HardwareInfo.h"
#include "game/services/ProfileCollector.h"
#include "game/services/Vexholm_SDK_Entry.h"

void RegisterServiceClasses() {
    RegisterClass<AppVersion>("AppVersion");
    RegisterClass<HardwareInfo>("HardwareInfo");
    RegisterClass<Vexholm_SDK_Entry>("Vexholm_SDK_Entry");
    RegisterClass<VexholmSDK>("VexholmSDK");
    RegisterClass<LoggerPanel>("LoggerPanel");
    RegisterClass<ProfileCollector>("ProfileCollector");
}
