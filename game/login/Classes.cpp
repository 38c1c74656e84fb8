/*
 * Connects the login code with the rest of the game at start. It puts functions into the hooks of
 * SceneChange and ModuleCommon, so callers of these need not know the loading classes, and then
 * registers enums and classes under their text names. It has to run before a hook is called or a
 * class is looked up by name.
 */
#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/core/HotUpdateConfig.h"
#include "game/core/SceneChange.h"
#include "game/login/DebugPanel.h"
#include "game/login/LoadingMode.h"
#include "game/login/LoadingSceneMode.h"
#include "game/services/ModuleCommon.h"

void RegisterLoginClasses() {
    SceneChange::LoadScene = &LoadingSceneMode::LoadScene;
    // The lambda asks for the instance when the hook is called, not when it is set here.
    SceneChange::ShowLoadingView = [] { LoadingSceneMode::instance()->ShowLoadingView(); };
    SceneChange::SetLoadingText = &LoadingSceneMode::SetLoadingText;
    SceneChange::BackToLogin = [] { LoadingMode::instance()->BackToLoginScene(); };
    SceneChange::LogInAgain = &LoadingMode::OnNetLost;
    ModuleCommon::evtExit = [] { LoadingMode::instance()->SetCurConnectedWordId(0); };

    RegisterEnum<AppChannelType>("AppChannelType",
                                 {{"eBrenmor", AppChannelType::eBrenmor}, {"eVexholm", AppChannelType::eVexholm}});
    RegisterEnum<AppVersionType>("AppVersionType",
                                 {{"eRelease", AppVersionType::eRelease}, {"eAlphaTest", AppVersionType::eAlphaTest}});
    RegisterClass<AppChannelConfig>("AppChannelConfig");
    RegisterClass<HotUpdateConfig>("HotUpdateConfig");
    RegisterClass<DebugPanel>("DebugPanel");
    RegisterClass<InformationExhibition>("InformationExhibition");
    RegisterClass<LoadingMode>("LoadingMode");
    RegisterClass<LoadingSceneMode>("LoadingSceneMode");
    RegisterClass<LoadingUpdate>("LoadingUpdate");
    RegisterClass<PVELoadingUpdate>("PVELoadingUpdate");
}
