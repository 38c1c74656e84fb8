// What the start scene may set on the configuration, and what scripts may use of it.
#include "engine/classes/Describe.h"
#include "game/core/GameConfig.h"
#include "game/core/HotUpdateConfig.h"

namespace {

std::vector<std::pair<const char*, int*>> LayerNumbers() {
    return {
        {"LayerEndline", &GameConfig::LayerEndline},
        {"LayerWaypoint", &GameConfig::LayerWaypoint},
        {"LayerCar", &GameConfig::LayerCar},
        {"LayerTrack", &GameConfig::LayerTrack},
        {"LayerTrackFence", &GameConfig::LayerTrackFence},
        {"LayerCarHeaderCollider", &GameConfig::LayerCarHeaderCollider},
        {"LayerCarHitTrigger", &GameConfig::LayerCarHitTrigger},
        {"LayerCarEffect", &GameConfig::LayerCarEffect},
        {"LayerSceneItem", &GameConfig::LayerSceneItem},
        {"LayerCarLocal", &GameConfig::LayerCarLocal},
        {"LayerUI", &GameConfig::LayerUI},
        {"LayerWheel", &GameConfig::LayerWheel},
        {"LayerWheelLocal", &GameConfig::LayerWheelLocal},
        {"LayerMinimap", &GameConfig::LayerMinimap},
        {"LayerJumpBoard", &GameConfig::LayerJumpBoard},
        {"LayerDeadZone", &GameConfig::LayerDeadZone},
        {"LayerDeadCollider", &GameConfig::LayerDeadCollider},
        {"LayerNetShadowCar", &GameConfig::LayerNetShadowCar},
        {"LayerCarBody", &GameConfig::LayerCarBody},
        {"LayerIgnoreObject", &GameConfig::LayerIgnoreObject},
        {"LayerRole", &GameConfig::LayerRole},
    };
}

}  // namespace

void GameConfig::Describe(ClassDescription<GameConfig>& about) {
    about.Field("Password", &GameConfig::Password);  // scripts that a server sends must not read it
    about.ForScripts();
    about.Field("UseNetWork", &GameConfig::UseNetWork);
    about.Field("UseSingleLoginMode", &GameConfig::UseSingleLoginMode);
    about.Field("clearLoginInfo", &GameConfig::clearLoginInfo);
    about.Field("isShowAccount", &GameConfig::isShowAccount);
    about.Field("isShowLogout", &GameConfig::isShowLogout);
    about.Field("isShowGoCenter", &GameConfig::isShowGoCenter);
    about.Field("isGoBackLogin", &GameConfig::isGoBackLogin);
    about.Field("host", &GameConfig::host);
    about.Field("port", &GameConfig::port);
    about.Field("udpHost", &GameConfig::udpHost);
    about.Field("udpPort", &GameConfig::udpPort);
    about.Field("useInternalNetwork", &GameConfig::useInternalNetwork);
    about.Field("useLocalServerConfig", &GameConfig::useLocalServerConfig);
    about.Field("enable_reconnect", &GameConfig::enable_reconnect);
    about.Field("debug_network", &GameConfig::debug_network);
    about.Field("VersionName", &GameConfig::VersionName);
    about.Field("Account", &GameConfig::Account);
    about.Field("isUseSDK", &GameConfig::isUseSDK);
    about.Field("hotUpdateCfg", &GameConfig::hotUpdateCfg);
    about.Field("botCount", &GameConfig::botCount);
    about.Field("enable_log_output", &GameConfig::enable_log_output);
    about.Field("enableUseSendLogToServer", &GameConfig::enableUseSendLogToServer);
    about.Field("sendLogToServerInEditor", &GameConfig::sendLogToServerInEditor);
    about.Field("CollectCrashDump", &GameConfig::CollectCrashDump);
    about.Field("SaveLogToFile", &GameConfig::SaveLogToFile);
    about.Field("isAutoTest", &GameConfig::isAutoTest);
    about.Field("language", &GameConfig::language);
    about.Field("loadingImgRandomNum", &GameConfig::loadingImgRandomNum);
    about.Field("targetFrameRate", &GameConfig::targetFrameRate);
    about.Field("calculateRace", &GameConfig::calculateRace);
    about.Field("minimapCamForwardOffset", &GameConfig::minimapCamForwardOffset);
    about.Field("enableUseNoobGuide", &GameConfig::enableUseNoobGuide);
    about.Field("m_uiGuideFinalStep", &GameConfig::m_uiGuideFinalStep);
    about.Field("bgFadeTime", &GameConfig::bgFadeTime);
    about.Field("bgSlaceTime", &GameConfig::bgSlaceTime);
    about.Field("useForceForCalculate", &GameConfig::useForceForCalculate);
    about.Field("enableAutoSetVehicle", &GameConfig::enableAutoSetVehicle);
    about.Field("enableSyncCarInRenderFrame", &GameConfig::enableSyncCarInRenderFrame);
    about.Field("enableWheelVibration", &GameConfig::enableWheelVibration);
    about.Field("execHorzRayCastInRenderFrame", &GameConfig::execHorzRayCastInRenderFrame);
    about.Field("carCarCollisionFeature", &GameConfig::carCarCollisionFeature);
    about.Field("enableCollisionCamera", &GameConfig::enableCollisionCamera);
    about.Field("standardTimeScale", &GameConfig::standardTimeScale);
    about.Field("enableUseReverseAlignment", &GameConfig::enableUseReverseAlignment);
    about.Field("enableShowCarSkid", &GameConfig::enableShowCarSkid);
    about.Field("enableShowCarSmoke", &GameConfig::enableShowCarSmoke);
    about.Field("maxSkidCount", &GameConfig::maxSkidCount);
    about.Field("enableMultiGhostTrainCars", &GameConfig::enableMultiGhostTrainCars);
    about.Field("forceDisableRearViewMirror", &GameConfig::forceDisableRearViewMirror);
    about.Field("forceDisableBlurPostFX", &GameConfig::forceDisableBlurPostFX);
    about.Field("forceDisableWeather", &GameConfig::forceDisableWeather);
    about.Field("netSyncOption", &GameConfig::netSyncOption);
    about.Field("syncOption", &GameConfig::syncOption);
    about.Field("totalVolumeCoefficient", &GameConfig::totalVolumeCoefficient);
    about.Field("musicVolumeCoefficient", &GameConfig::musicVolumeCoefficient);
    about.Field("engineVolumeCoefficient", &GameConfig::engineVolumeCoefficient);
    about.Field("soundVolumeCoefficient", &GameConfig::soundVolumeCoefficient);
    about.StaticProperty("Instance", &GameConfig::Instance);
    about.StaticOperation("IsEnableHotUpdate", &GameConfig::IsEnableHotUpdate);
    about.StaticOperation("IsLayerCar", &GameConfig::IsLayerCar);
    about.StaticOperation("InitLayers", &GameConfig::InitLayers);
    about.StaticProperty("PROJECT_URL", [] { return PROJECT_URL; });
    about.StaticVariable("UI_PREFAB_URL", &UI_PREFAB_URL);
    about.StaticVariable("S_Language", &S_Language);
    about.StaticVariable("S_HotUpdateCfg", &S_HotUpdateCfg);
    about.Needed();
    about.StaticVariable("networkThreadSleepInterval", &networkThreadSleepInterval);
    about.StaticVariable("TRY_SEND_PING_TIME", &TRY_SEND_PING_TIME);
    about.StaticVariable("ANY_MSG_WAIT_TIME", &ANY_MSG_WAIT_TIME);
    about.StaticVariable("CHECK_CLOSE_LINK_TIME", &CHECK_CLOSE_LINK_TIME);
    for (auto& [name, number] : LayerNumbers()) about.StaticVariable(name, number);
}

void NetSyncOption::Describe(ClassDescription<NetSyncOption>& about) {
    about.ForScripts();
    about.Field("netSyncSpeedScale", &NetSyncOption::netSyncSpeedScale);
    about.Field("netSyncCarResetPosDistance", &NetSyncOption::netSyncCarResetPosDistance);
    about.Field("netSyncRenderFrameGap", &NetSyncOption::netSyncRenderFrameGap);
    about.Field("netSyncForceSyncOnCollision", &NetSyncOption::netSyncForceSyncOnCollision);
    about.Field("netSyncCanHitRollOverRemotePlayer", &NetSyncOption::netSyncCanHitRollOverRemotePlayer);
}

void RecordOption::Describe(ClassDescription<RecordOption>& about) {
    about.ForScripts();
    about.Field("syncFrameGap", &RecordOption::syncFrameGap);
    about.Field("enableSyncOnFrameGap", &RecordOption::enableSyncOnFrameGap);
    about.Field("enableSyncOnCollision", &RecordOption::enableSyncOnCollision);
    about.Field("totalFrame", &RecordOption::totalFrame);
    about.Field("recordFrame", &RecordOption::recordFrame);
    about.Field("recordMemSize", &RecordOption::recordMemSize);
}
