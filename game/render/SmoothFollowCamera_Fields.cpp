// What the template of the race camera can set.
#include "engine/classes/Describe.h"
#include "engine/render/ScreenEffects.h"
#include "engine/scene/Transform.h"
#include "game/render/SmoothFollowCamera.h"

using Chase = SmoothFollowCamera;

void Chase::HorzControlParam::Describe(ClassDescription<HorzControlParam>& about) {
    about.Field("horzForwardMaxOffset", &HorzControlParam::horzForwardMaxOffset);
    about.Field("horzMaxOffset", &HorzControlParam::horzMaxOffset);
    about.Field("horzMaxAngle", &HorzControlParam::horzMaxAngle);
    about.Field("horzSteerSpeed", &HorzControlParam::horzSteerSpeed);
    about.Field("horzReverseSteerSpeed", &HorzControlParam::horzReverseSteerSpeed);
    about.Field("horzSteerReleaseSpeed", &HorzControlParam::horzSteerReleaseSpeed);
}

void Chase::VertControlParam::Describe(ClassDescription<VertControlParam>& about) {
    about.Field("vertMaxAngle", &VertControlParam::vertMaxAngle);
    about.Field("vertBlendSpeed", &VertControlParam::vertBlendSpeed);
    about.Field("vertScale", &VertControlParam::vertScale);
}

void Chase::DeflControlParam::Describe(ClassDescription<DeflControlParam>& about) {
    about.Field("deflMaxAngle", &DeflControlParam::deflMaxAngle);
    about.Field("deflSteerSpeed", &DeflControlParam::deflSteerSpeed);
    about.Field("deflReverseSteerSpeed", &DeflControlParam::deflReverseSteerSpeed);
    about.Field("deflSteerReleaseSpeed", &DeflControlParam::deflSteerReleaseSpeed);
}

void Chase::CameraParam::Describe(ClassDescription<CameraParam>& about) {
    about.Field("viewOffset", &CameraParam::viewOffset);
    about.Field("viewDistance", &CameraParam::viewDistance);
    about.Field("fov", &CameraParam::fov);
    about.Field("refCarSteeringSpeed", &CameraParam::refCarSteeringSpeed);
    about.Field("horzCtrlParam", &CameraParam::horzCtrlParam);
    about.Field("vertCtrlParam", &CameraParam::vertCtrlParam);
    about.Field("deflCtrlParam", &CameraParam::deflCtrlParam);
}

void Chase::ShakeLevel::Describe(ClassDescription<ShakeLevel>& about) {
    about.Field("deltaSpeedKMH", &ShakeLevel::deltaSpeedKMH);
    about.Field("shakeAmount", &ShakeLevel::shakeAmount);
}

void Chase::CameraPositionShakeParam::Describe(ClassDescription<CameraPositionShakeParam>& about) {
    about.Field("enableCameraPositionShake", &CameraPositionShakeParam::enableCameraPositionShake);
    about.Field("shakeTimeLength", &CameraPositionShakeParam::shakeTimeLength);
    about.Field("decreaseFactor", &CameraPositionShakeParam::decreaseFactor);
    about.Field("shakeScale", &CameraPositionShakeParam::shakeScale);
    about.Field("usePosBlend", &CameraPositionShakeParam::usePosBlend);
}

void Chase::CameraRotationShakeParam::Describe(ClassDescription<CameraRotationShakeParam>& about) {
    about.Field("enableCameraRotationShake", &CameraRotationShakeParam::enableCameraRotationShake);
    about.Field("horzShakeMaxOffAngle", &CameraRotationShakeParam::horzShakeMaxOffAngle);
    about.Field("horzShakeAttenuation", &CameraRotationShakeParam::horzShakeAttenuation);
    about.Field("horzShakeBlendSpeedMax", &CameraRotationShakeParam::horzShakeBlendSpeedMax);
    about.Field("vertShakeMaxOffAngle", &CameraRotationShakeParam::vertShakeMaxOffAngle);
    about.Field("vertShakeAttenuation", &CameraRotationShakeParam::vertShakeAttenuation);
    about.Field("vertShakeBlendSpeedMax", &CameraRotationShakeParam::vertShakeBlendSpeedMax);
    about.Field("deflShakeMaxOffAngle", &CameraRotationShakeParam::deflShakeMaxOffAngle);
    about.Field("deflShakeAttenuation", &CameraRotationShakeParam::deflShakeAttenuation);
    about.Field("deflShakeBlendSpeedMax", &CameraRotationShakeParam::deflShakeBlendSpeedMax);
}

void Chase::CameraShakeAmountParam::Describe(ClassDescription<CameraShakeAmountParam>& about) {
    about.Field("collisionShakeLevels", &CameraShakeAmountParam::collisionShakeLevels);
    about.Field("linearShakeMinKMH", &CameraShakeAmountParam::linearShakeMinKMH);
    about.Field("linearShakeMaxKMH", &CameraShakeAmountParam::linearShakeMaxKMH);
    about.Field("linearShakeMinAmount", &CameraShakeAmountParam::linearShakeMinAmount);
    about.Field("linearShakeMaxAmount", &CameraShakeAmountParam::linearShakeMaxAmount);
}

void Chase::CameraShakeParam::Describe(ClassDescription<CameraShakeParam>& about) {
    about.Field("posShake", &CameraShakeParam::posShake);
    about.Field("rotShake", &CameraShakeParam::rotShake);
    about.Field("shakeAmount", &CameraShakeParam::shakeAmount);
}

void Chase::CameraSlowMotion::Describe(ClassDescription<CameraSlowMotion>& about) {
    about.Field("distFromCameraToCollisionViewPointAtHorz",
                &CameraSlowMotion::distFromCameraToCollisionViewPointAtHorz);
    about.Field("distFromCameraToCollisionViewPointAtVert",
                &CameraSlowMotion::distFromCameraToCollisionViewPointAtVert);
}

void Chase::PublicParam::Describe(ClassDescription<PublicParam>& about) {
    about.Field("currentCameraIndex", &PublicParam::currentCameraIndex);
    about.Field("curCamParam", &PublicParam::curCamParam);
    about.Field("cameraShakeParam", &PublicParam::cameraShakeParam);
    about.Field("cameraSlowMotion", &PublicParam::cameraSlowMotion);
    about.Field("viewPointFixRelToCar", &PublicParam::viewPointFixRelToCar);
    about.Field("camAllignType", &PublicParam::camAllignType);
    about.Field("blendSpeedMin", &PublicParam::blendSpeedMin);
    about.Field("blendSpeedMax", &PublicParam::blendSpeedMax);
    about.Field("maxBlendAngle", &PublicParam::maxBlendAngle);
    about.Field("useFixViewDist", &PublicParam::useFixViewDist);
    about.Field("fixViewDist", &PublicParam::fixViewDist);
}

void Chase::DepthOfFieldSetting::Describe(ClassDescription<DepthOfFieldSetting>& about) {
    about.Field("defFocalDistance", &DepthOfFieldSetting::defFocalDistance);
    about.Field("desFocalDistance", &DepthOfFieldSetting::desFocalDistance);
    about.Field("focalInterval", &DepthOfFieldSetting::focalInterval);
}

void Chase::Describe(ClassDescription<Chase>& about) {
    about.Order(30);  // after the cars
    about.ForScripts();
    about.Field("publicParam", &Chase::publicParam);
    about.Field("dofSetting", &Chase::dofSetting);
    about.Field("target", &Chase::target);
    about.Operation("NeedSwitchCamera", &Chase::NeedSwitchCamera);
    about.Operation("SetCurrentCameraIdx", &Chase::SetCurrentCameraIdx);
    about.Property("ViewDistance", &Chase::ViewDistance);
    about.Property("FiledOfView", &Chase::FiledOfView);
}
