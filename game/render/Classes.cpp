#include "game/core/GameClasses.h"

#include "engine/classes/Describe.h"
#include "engine/render/ScreenEffects.h"
#include "game/render/CameraEffectMgr.h"
#include "game/render/ColorGrading.h"
#include "game/render/EffectSettingModule.h"
#include "game/render/FrameManager.h"
#include "game/render/Minimap.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/render/WeatherModule.h"

namespace {

void RegisterRenderEnums() {
    RegisterEnum<GameInterfaceEffect>("GameInterfaceEffect", {
        {"eMotionBlur", GameInterfaceEffect::eMotionBlur},
        {"eRearviewMirror", GameInterfaceEffect::eRearviewMirror},
        {"eLowNone", GameInterfaceEffect::eLowNone},
        {"eWeather", GameInterfaceEffect::eWeather},
        {"eSecondNitrogen", GameInterfaceEffect::eSecondNitrogen},
        {"eColorGrading", GameInterfaceEffect::eColorGrading},
        {"eDepthOfFieldDeprecated", GameInterfaceEffect::eDepthOfFieldDeprecated},
        {"eSoftParticles", GameInterfaceEffect::eSoftParticles},
        {"eSkidMark", GameInterfaceEffect::eSkidMark},
        {"eGaragePostFX", GameInterfaceEffect::eGaragePostFX},
    });
    RegisterEnum<HighMiddleLowPlace>("HighMiddleLowPlace", {
        {"eLowPlace", HighMiddleLowPlace::eLowPlace},
        {"eMiddlePlace", HighMiddleLowPlace::eMiddlePlace},
        {"eHighPlace", HighMiddleLowPlace::eHighPlace},
        {"ePlaceTypeNum", HighMiddleLowPlace::ePlaceTypeNum},
    });
    using Align = SmoothFollowCamera::CameraAllignType;
    RegisterEnum<Align>("SmoothFollowCamera.CameraAllignType", {
        {"eAllignToCarForward", Align::eAllignToCarForward},
        {"eAllignToCarVelo", Align::eAllignToCarVelo},
        {"eAllignAuto", Align::eAllignAuto},
    });
}

void RegisterChaseCamera() {
    RegisterClass<SmoothFollowCamera::HorzControlParam>("SmoothFollowCamera.HorzControlParam");
    RegisterClass<SmoothFollowCamera::VertControlParam>("SmoothFollowCamera.VertControlParam");
    RegisterClass<SmoothFollowCamera::DeflControlParam>("SmoothFollowCamera.DeflControlParam");
    RegisterClass<SmoothFollowCamera::CameraParam>("SmoothFollowCamera.CameraParam");
    RegisterClass<SmoothFollowCamera::ShakeLevel>("SmoothFollowCamera.ShakeLevel");
    RegisterClass<SmoothFollowCamera::CameraPositionShakeParam>("SmoothFollowCamera.CameraPositionShakeParam");
    RegisterClass<SmoothFollowCamera::CameraRotationShakeParam>("SmoothFollowCamera.CameraRotationShakeParam");
    RegisterClass<SmoothFollowCamera::CameraShakeAmountParam>("SmoothFollowCamera.CameraShakeAmountParam");
    RegisterClass<SmoothFollowCamera::CameraShakeParam>("SmoothFollowCamera.CameraShakeParam");
    RegisterClass<SmoothFollowCamera::CameraSlowMotion>("SmoothFollowCamera.CameraSlowMotion");
    RegisterClass<SmoothFollowCamera::PublicParam>("SmoothFollowCamera.PublicParam");
    RegisterClass<SmoothFollowCamera::DepthOfFieldSetting>("SmoothFollowCamera.DepthOfFieldSetting");
    RegisterClass<SmoothFollowCamera>("SmoothFollowCamera");
}

}  // namespace

void RegisterRenderClasses() {
    RegisterRenderEnums();
    RegisterChaseCamera();
    RegisterClass<CameraEffectMgr>("CameraEffectMgr");
    RegisterClass<ColorGrading>("ColorGrading");
    RegisterClass<EffectSettingModule>("EffectSettingModule");
    RegisterClass<FrameManager>("FrameManager");
    RegisterClass<Minimap>("Minimap");
    RegisterClass<WeatherModule>("WeatherModule");
}
