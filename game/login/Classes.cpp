#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/core/HotUpdateConfig.h"
#include "game/core/SceneChange.h"
#include "game/login/AppVersion.h"
#include "game/login/DebugPanel.h"
#include "game/login/HardwareInfo.h"
#include "game/login/LoadingMode.h"
#include "game/login/LoadingSceneMode.h"
#include "game/login/Vexholm_SDK_Entry.h"

void RegisterLoginClasses() {
    SceneChange::LoadScene = &LoadingSceneMode::LoadScene;
    SceneChange::ShowLoadingView = [] { LoadingSceneMode::instance()->ShowLoadingView(); };
    SceneChange::SetLoadingText = &LoadingSceneMode::SetLoadingText;

    RegisterEnum<AppChannelType>("AppChannelType",
                                 {{"eBrenmor", AppChannelType::eBrenmor}, {"eVexholm", AppChannelType::eVexholm}});
    RegisterEnum<AppVersionType>("AppVersionType",
                                 {{"eRelease", AppVersionType::eRelease}, {"eAlphaTest", AppVersionType::eAlphaTest}});
    RegisterClass<AppChannelConfig>("AppChannelConfig");
    RegisterClass<HotUpdateConfig>("HotUpdateConfig");
    RegisterClass<AppVersion>("AppVersion");
    RegisterClass<HardwareInfo>("HardwareInfo");
    RegisterClass<DebugPanel>("DebugPanel");
    RegisterClass<InformationExhibition>("InformationExhibition");
    RegisterClass<Vexholm_SDK_Entry>("Vexholm_SDK_Entry");
    RegisterClass<VexholmSDK>("VexholmSDK");
    RegisterClass<LoadingMode>("LoadingMode");
    RegisterClass<LoadingSceneMode>("LoadingSceneMode");
    RegisterClass<LoadingUpdate>("LoadingUpdate");
    RegisterClass<PVELoadingUpdate>("PVELoadingUpdate");
}
