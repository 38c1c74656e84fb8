// Bodies that wait for the race flow.
#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/ScreenEffects.h"
#include "engine/scene/SceneObject.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/render/CameraEffectMgr.h"
#include "game/render/Minimap.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/render/Weather.h"
#include "game/render/WeatherSetting.h"
#include "game/render/WeatherTonemapper.h"

void SmoothFollowCamera::Init() {}
void SmoothFollowCamera::EnableCamera(bool) {}
void SmoothFollowCamera::ResetCamera() {}
void SmoothFollowCamera::NeedSwitchCamera() {}
void SmoothFollowCamera::SetCurrentCameraIdx(int) {}
float SmoothFollowCamera::FiledOfView() const { return 0; }
void SmoothFollowCamera::SetFiledOfView(float) {}
float SmoothFollowCamera::ViewDistance() const { return 0; }
void SmoothFollowCamera::SetCameraHorzAndDeflParam(const cameraDeflectData&) {}
void SmoothFollowCamera::TriggerCamShake(float, ShakeType, Vector3) {}
float SmoothFollowCamera::GetShakeAmount(float) const { return 0; }
void SmoothFollowCamera::SetCameraShakeOffset(Vector3, float) {}
void SmoothFollowCamera::StartCollision(Transform*, float, float) {}
void SmoothFollowCamera::StopCollision() {}
void SmoothFollowCamera::ResetDOF(SceneObject&) {}
void SmoothFollowCamera::PlayDOFAnimation() {}
void SmoothFollowCamera::OnCreate() {}
void SmoothFollowCamera::OnStart() {}
void SmoothFollowCamera::OnFrame() {}

CameraEffectMgr::CameraEffectMgr() = default;
CameraEffectMgr::~CameraEffectMgr() = default;
void CameraEffectMgr::Describe(ClassDescription<CameraEffectMgr>&) {}
void CameraEffectMgr::InitData() {}
void CameraEffectMgr::UpdateCameraEffect(BaseCar&, CarDynamicSystem&, SmoothFollowCamera&) {}
void CameraEffectMgr::SetRunningTypeStartTime(CarRunningEventType, float) {}
float CameraEffectMgr::GetRunningTime(CarRunningEventType) const { return 0; }
void CameraEffectMgr::ResetCameraEffects() {}
void CameraEffectMgr::ResetActivedCameraEffects() {}
void CameraEffectMgr::DeleteCameraEffectByType(CAMERA_TYPE) {}
void CameraEffectMgr::EnableCameraType(CAMERA_TYPE, bool) {}
void CameraEffectMgr::OnDestroyed() {}

void Minimap::Describe(ClassDescription<Minimap>&) {}
Routine Minimap::Init(std::string) { co_return; }
void Minimap::AddMiniMapPlayer(Transform&, bool) {}
void Minimap::AddEndLine(Transform&, float) {}
void Minimap::Update() {}
void Minimap::OnDestroy() {}
Vector2 Minimap::WorldToAI2D(Vector2) const { return {}; }
Color Minimap::GetAIMinimapColor(int, int) const { return {0, 0, 0, 1}; }

WeatherModule::WeatherModule() = default;
WeatherModule::~WeatherModule() = default;
void WeatherModule::Describe(ClassDescription<WeatherModule>&) {}
std::vector<WeatherInfo> WeatherModule::GetWeatherInfoByLevelId(int) { return {}; }
void WeatherModule::SetWeatherInfo(std::vector<WeatherInfo>) {}
void WeatherModule::CreateWeatherEffect(std::shared_ptr<WeatherEffectObject>) {}
void WeatherModule::Update() {}
void WeatherModule::DestroyWeatherEffect() {}
void WeatherModule::DestroyWeather() {}
void WeatherModule::EnabledWeather(bool) {}
void WeatherModule::EnabledCamera(bool) {}
void WeatherModule::EnableTonemapping(const ToneMappingSetting&) {}
std::shared_ptr<Texture> WeatherModule::GetSkyBox() const { return nullptr; }
Ref<SceneObject> WeatherModule::GetCurrentAnimationCamera() const { return nullptr; }
std::shared_ptr<Shader> WeatherModule::GetAdjustAtmosphereShader() const { return nullptr; }
