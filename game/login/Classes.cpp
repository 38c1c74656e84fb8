#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/core/HotUpdateConfig.h"
#include "game/login/HardwareInfo.h"
#include "game/login/LoadingMode.h"
#include "game/login/LoadingSceneMode.h"

void RegisterLoginClasses() {
    RegisterEnum<AppChannelType>("AppChannelType",
                                 {{"eBrenmor", AppChannelType::eBrenmor}, {"eVexholm", AppChannelType::eVexholm}});
    RegisterEnum<AppVersionType>("AppVersionType",
                                 {{"eRelease", AppVersionType::eRelease}, {"eAlphaTest", AppVersionType::eAlphaTest}});
    RegisterClass<AppChannelConfig>("AppChannelConfig");
    RegisterClass<HotUpdateConfig>("HotUpdateConfig");
    RegisterClass<HardwareInfo>("HardwareInfo");
    RegisterClass<LoadingMode>("LoadingMode");
    RegisterClass<LoadingSceneMode>("LoadingSceneMode");
    RegisterClass<LoadingUpdate>("LoadingUpdate");
}
