/*
 * Enters the enums and classes of the render folder in the registry, each under a name written out
 * as a string. RegisterRenderClasses is the only function seen from outside; it calls the four
 * helpers, enums first, and then registers the remaining classes itself. Only names and types are
 * tied together here, while classes such as ColorGrading list their members in their own Describe.
 * Several types, such as AlphaBlend and LensFlareEx, have no header of their own name above and
 * come in through one of the others, so an include that looks idle may still be needed.
 */
#include "engine/classes/Describe.h"
#include "engine/render/ScreenEffects.h"
#include "game/core/GameClasses.h"
#include "game/render/BloomEffect.h"
#include "game/render/CameraEffectMgr.h"
#include "game/render/CameraRadialBlur.h"
#include "game/render/CameraRotate.h"
#include "game/render/CameraScreenshot.h"
#include "game/render/ColorGrading.h"
#include "game/render/DriftingCloseUpCamera.h"
#include "game/render/EffectSettingModule.h"
#include "game/render/FrameManager.h"
#include "game/render/MiniMapCamera.h"
#include "game/render/Minimap.h"
#include "game/render/PVPCameraShake.h"
#include "game/render/RoadMirror.h"
#include "game/render/SceneLooks.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/render/SoftLight.h"
#include "game/render/WeatherKinds.h"
#include "game/render/WeatherModule.h"
#include "game/render/WeatherPostScreen.h"
#include "game/render/WeatherSetting.h"
#include "game/render/WeatherTonemapper.h"
#include "game/render/y_shake.h"

namespace {

// The lists are kept by hand: a new enumerator stays without a name until it gets a line here. The
// numbers come from the enumerators themselves, so reordering the lines changes no value. The
// compiler doesn't compare a string with the enumerator beside it, so a pair such as "Rain" with
// Snow would build without complaint.
void RegisterRenderEnums() {
    // eDepthOfFieldDeprecated keeps its entry like the rest; without it the name could no longer
    // be looked up in this enum.
    RegisterEnum<GameInterfaceEffect>("GameInterfaceEffect",
                                      {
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
    // ePlaceTypeNum goes in just like the three places, so this enum has four names.
    RegisterEnum<HighMiddleLowPlace>("HighMiddleLowPlace", {
                                                               {"eLowPlace", HighMiddleLowPlace::eLowPlace},
                                                               {"eMiddlePlace", HighMiddleLowPlace::eMiddlePlace},
                                                               {"eHighPlace", HighMiddleLowPlace::eHighPlace},
                                                               {"ePlaceTypeNum", HighMiddleLowPlace::ePlaceTypeNum},
                                                           });
    using Align = SmoothFollowCamera::CameraAllignType;
    // The alias only shortens the C++ side. The registered name spells out the outer class and a
    // dot, as for the other nested types. The double l in Allign is part of the enumerators and of
    // the strings; mending it in a string alone would make the two differ.
    RegisterEnum<Align>("SmoothFollowCamera.CameraAllignType", {
                                                                   {"eAllignToCarForward", Align::eAllignToCarForward},
                                                                   {"eAllignToCarVelo", Align::eAllignToCarVelo},
                                                                   {"eAllignAuto", Align::eAllignAuto},
                                                               });
    // Unknown is a registered name too, so code that looks up a weather by name can get it as a
    // result and has to cope with it.
    RegisterEnum<WeatherType>("WeatherType", {
                                                 {"Unknown", WeatherType::Unknown},
                                                 {"Sun", WeatherType::Sun},
                                                 {"Rain", WeatherType::Rain},
                                                 {"Snow", WeatherType::Snow},
                                                 {"Fog", WeatherType::Fog},
                                                 {"Thunder", WeatherType::Thunder},
                                             });
    RegisterEnum<WeatherLevel>("WeatherLevel", {{"Light", WeatherLevel::Light}, {"Heavy", WeatherLevel::Heavy}});
    RegisterEnum<SoftLight::BlurType>("SoftLight.BlurType", {
                                                                {"StandardGauss", SoftLight::BlurType::StandardGauss},
                                                                {"SgxGauss", SoftLight::BlurType::SgxGauss},
                                                            });
    // Brightnes_Blend is spelled as in the enum. Whoever uses the name has to write it the same
    // way, so a change here has to reach those places too.
    RegisterEnum<SoftLight::ColorAdjustType>("SoftLight.ColorAdjustType",
                                             {
                                                 {"Brightness", SoftLight::ColorAdjustType::Brightness},
                                                 {"Brightnes_Blend", SoftLight::ColorAdjustType::Brightnes_Blend},
                                                 {"ALL", SoftLight::ColorAdjustType::ALL},
                                             });
}

// The parameter types nested in the follow camera go in one by one, since registering the outer
// class here names only that class. They come before SmoothFollowCamera itself; a new nested type
// that needs a name belongs above that last line.
void RegisterChaseCamera() {
    // The type in the angle brackets and the string are independent for the compiler. After a
    // copied line both have to be changed, or one type ends up under the name of another.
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

// The weather kinds stand beside what they work with, such as the settings, the screen pass and
// the road mirror. Weather goes in before the kinds, and WeatherModule last.
void RegisterWeather() {
    RegisterClass<Weather>("Weather");
    RegisterClass<WeatherRain>("WeatherRain");
    RegisterClass<WeatherSnow>("WeatherSnow");
    RegisterClass<WeatherThunder>("WeatherThunder");
    RegisterClass<WeatherFog>("WeatherFog");
    RegisterClass<WeatherPrefab>("WeatherPrefab");
    RegisterClass<WeatherSetting>("WeatherSetting");
    RegisterClass<ToneMappingMaterial>("ToneMappingMaterial");
    RegisterClass<WeatherPostScreen>("WeatherPostScreen");
    RegisterClass<RoadMirror>("RoadMirror");
    RegisterClass<WeatherModule>("WeatherModule");
}

// Not only screen passes in spite of the name: ColorGrading is a ScreenPass, but CameraRotate is a
// plain Component and CameraScreenshot a Singleton. The same call serves them all.
void RegisterScreenPasses() {
    RegisterClass<CameraRotate>("CameraRotate");
    RegisterClass<CameraScreenshot>("CameraScreenshot");
    RegisterClass<DriftingCloseUpCamera>("DriftingCloseUpCamera");
    RegisterClass<PVPCameraShake>("PVPCameraShake");
    RegisterClass<CameraRadialBlur>("CameraRadialBlur");
    RegisterClass<ColorGrading>("ColorGrading");
    RegisterClass<SoftLight>("SoftLight");
    RegisterClass<BloomEffect>("BloomEffect");
}

}  // namespace

// Has to run before anything looks up one of these types by name. A new class of this folder gets
// its line in the fitting helper or below; a new helper has to be called from here, as nothing
// outside can reach it.
void RegisterRenderClasses() {
    RegisterRenderEnums();
    RegisterChaseCamera();
    RegisterWeather();
    RegisterScreenPasses();
    // The manager of the camera effects is registered, while the effects it works with, such as
    // CameraShakeEffect, get no name here.
    RegisterClass<CameraEffectMgr>("CameraEffectMgr");
    RegisterClass<EffectSettingModule>("EffectSettingModule");
    RegisterClass<FrameManager>("FrameManager");
    // Minimap and MiniMapCamera differ in their capital M. The strings follow the class names
    // exactly.
    RegisterClass<Minimap>("Minimap");
    RegisterClass<MiniMapCamera>("MiniMapCamera");
    // As with the follow camera, the nested type comes before the class around it and carries that
    // class's name in front.
    RegisterClass<MeshLightmapData::LightMapParams>("MeshLightmapData.LightMapParams");
    RegisterClass<MeshLightmapData>("MeshLightmapData");
    RegisterClass<AlphaBlend>("AlphaBlend");
    RegisterClass<LensFlareEx>("LensFlareEx");
    RegisterClass<CameraLayerCullDistances>("CameraLayerCullDistances");
    RegisterClass<y_shake>("y_shake");
}
