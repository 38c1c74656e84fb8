#include "game/render/Weather.h"

#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/core/AudioCommon.h"
#include "game/core/RaceState.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

using AudioSounds::AudioCommon;
using AudioSounds::EnumAudioBank;

void Weather::Describe(ClassDescription<Weather>& about) {
    about.Order(40);  // after the cameras
    about.Field("effectParticleSystems", &Weather::effectParticleSystems);
    about.Field("cameraEffectParticleSystems", &Weather::cameraEffectParticleSystems);
    about.Field("speedMaxOffset", &Weather::speedMaxOffset);
    about.Field("cameraGravityModifler", &Weather::cameraGravityModifler);
    about.Field("limitVelocityDampen", &Weather::limitVelocityDampen);
    about.Field("cameraChangeScale", &Weather::cameraChangeScale);
    about.Field("atmosphereBrightness", &Weather::atmosphereBrightness);
    about.Field("particleAheadScale", &Weather::particleAheadScale);
    about.Field("bEnableClose", &Weather::bEnableClose);
    about.Field("skyLst", &Weather::skyLst);
    about.Field("WeatherSfxEvent", &Weather::WeatherSfxEvent);
}

// --- start and end --------------------------------------------------------------------------------------------------

void Weather::OnStart() {
    RaceState* race = RaceState::Current();
    if (race) traceCamera = race->traceCameraObj;
    MakeParticles();
    LoadSound();
}

void Weather::MakeParticles() {
    auto make = [](const std::vector<std::shared_ptr<Template>>& templates, Transform& parent, auto remember) {
        for (auto& one : templates) {
            if (!one) continue;
            Ref<SceneObject> made = one->Instantiate(&parent);
            for (auto& system : made->GetComponentsInWholeTree<ParticleSystem>()) remember(system);
        }
    };
    make(effectParticleSystems, Place(), [this](const Ref<ParticleSystem>& system) {
        particleSystems.push_back({system, {system->forceX, system->forceY, system->forceZ}, 0});
    });
    Ref<SceneObject> cameraRoot = WeatherModule::instance()->CameraRootNode();
    if (!cameraRoot) return;
    cameraWeatherObj = SceneObject::Create(Owner().Name(), &cameraRoot->Place());
    make(cameraEffectParticleSystems, cameraWeatherObj->Place(), [this](const Ref<ParticleSystem>& system) {
        cameraParticleSystems.push_back({system, {system->gravity, {}, {}}, system->dampen});
    });
}

void Weather::LoadSound() {
    if (!AudioCommon::IsValidEvent(WeatherSfxEvent)) return;
    AudioCommon::LoadBankAssetBundle(EnumAudioBank::Bank_Weather, false, [self = Ref<Weather>(this)] {
        if (!self) return;
        self->mWeatherSfxEventInst = Audio::Create(self->WeatherSfxEvent);
        self->mWeatherSfxEventInst.AttachTo(self->Owner());
        self->PlaySfxEvent();
    });
}

void Weather::PlaySfxEvent() {
    if (!mWeatherSfxEventInst.IsValid() || AudioCommon::SoundVolume() <= 0) return;
    mWeatherSfxEventInst.Start();
    mWeatherSfxEventInst.SetVolume(AudioCommon::SoundVolume());
}

void Weather::DestroyWeather() {
    Owner().Destroy();
    if (cameraWeatherObj) cameraWeatherObj->Destroy();
    cameraWeatherObj = nullptr;
    LetGoOfScene();
}

void Weather::OnDestroyed() {
    WeatherModule::instance()->ClearWeatherEffect(*this);
    LetGoOfScene();
    mWeatherSfxEventInst.StopAtOnce();
    mWeatherSfxEventInst.Release();
    AudioCommon::UnLoadBankAssetBundle(EnumAudioBank::Bank_Weather);
}

void Weather::LetGoOfScene() {
    if (skyComponent) WeatherModule::instance()->ReleaseComponent(std::exchange(skyComponent, nullptr));
    if (weatherLight) WeatherModule::instance()->ReleaseComponent(std::exchange(weatherLight, nullptr));
}

// --- the frame ------------------------------------------------------------------------------------------------------

void Weather::OnFrame() {
    FollowCamera();
    if (!traceCamera || effectParticleSystems.empty()) return;
    if (!carScript)
        if (RaceState* race = RaceState::Current()) carScript = race->localCarScript;
    if (!carScript) return;
    float share = carScript->GetWeatherParticlesOffsetPercentBySpeed();
    if (share != speedPercent) LeanParticles(speedPercent = share);
}

void Weather::FollowCamera() {
    Ref<SceneObject> camera =
        traceCamera && traceCamera->IsActive() ? traceCamera : WeatherModule::instance()->SceneCamera();
    if (!camera) return;
    Transform& view = camera->Place();
    Place().SetPose(view.Position() + view.Forward() * particleAheadScale,
                    Quaternion::Euler(0, view.EulerAngles().y, 0));
}

/// The faster the car, the more the rain comes from ahead, and the less it runs down the glass.
void Weather::LeanParticles(float speedShare) {
    Vector3 push = speedMaxOffset * speedShare;
    auto pushed = [](ParticleCurve curve, float by) {
        curve.constantMin += by;
        curve.constantMax += by;
        return curve;
    };
    for (auto& [system, force, dampen] : particleSystems) {
        if (!system) continue;
        system->forceX = pushed(force[0], push.x);
        system->forceY = pushed(force[1], push.y);
        system->forceZ = pushed(force[2], push.z);
    }
    float share = speedShare * cameraChangeScale;
    for (auto& [system, gravity, dampen] : cameraParticleSystems) {
        if (!system) continue;
        system->gravity = gravity[0];
        system->gravity.constantMin = Lerp(cameraGravityModifler.x, gravity[0].constantMin, share);
        system->gravity.constantMax = Lerp(cameraGravityModifler.y, gravity[0].constantMax, share);
        system->dampen = Lerp(limitVelocityDampen, dampen, share);
    }
}

void Weather::SetActive(bool bEnabled) {
    if (bEnabled == bActive) return;
    if (Owner().IsActiveSelf() != bEnabled) Owner().SetActive(bEnabled);
    if (weatherLight) weatherLight->EnableLight(bEnabled);
    bActive = bEnabled;
}

void Weather::SetSceneParticlesActive() {
    for (auto& known : particleSystems)
        if (known.particleSystem) known.particleSystem->Owner().SetActive(bActive);
}

void Weather::AdjustAtmosphere(const std::shared_ptr<RenderTexture>& source,
                               const std::shared_ptr<RenderTexture>& destination,
                               const std::shared_ptr<Material>& atmoshphereMat) const {
    if (atmoshphereMat) atmoshphereMat->SetFloat("_Brightness", atmosphereBrightness);
    Graphics::Copy(source, destination, atmoshphereMat);
}

// --- sky and light --------------------------------------------------------------------------------------------------

void Weather::ResetSky(int skyIdx) {
    if (skyIdx < 0 || size_t(skyIdx) >= skyLst.size() || skyLst[size_t(skyIdx)].empty()) return;
    auto sky = Assets::LoadBuiltIn<Material>("Skybox/Materials/" + skyLst[size_t(skyIdx)]);
    if (!sky) return;
    if (!skyComponent) {
        skyComponent = WeatherModule::instance()->GetComponentByType<SkyComponent>();
        if (!skyComponent) skyComponent = std::make_shared<SkyComponent>();
        WeatherModule::instance()->RetainComponent(skyComponent);
    }
    Environment::Current().skyBox = sky;
    Environment::Current().Refresh();
}

void Weather::SkyComponent::Active() { orgSky = Environment::Current().skyBox; }

void Weather::SkyComponent::Inactive() {
    Environment::Current().skyBox = std::exchange(orgSky, nullptr);
    Environment::Current().Refresh();
}

void Weather::ResetWeatherLight(int weatherLightIdx) {
    const weatherLightData* row = ExcelData::Instance()->weatherLightDataDic.Find(weatherLightIdx);
    if (!row) return;
    if (!weatherLight) {
        weatherLight = WeatherModule::instance()->GetComponentByType<WeatherLight>();
        if (!weatherLight) weatherLight = std::make_shared<WeatherLight>();
        WeatherModule::instance()->RetainComponent(weatherLight);
    }
    if (!weatherLight->lightCom) return;
    Light& light = *weatherLight->lightCom;
    light.Place().SetRotation(light.Place().Rotation() * Quaternion::Euler(row->m_LightRot_X, row->m_LightRot_Y, 0));
    light.intensity = row->m_LightIntensity;
    light.shadowStrength = row->m_ShadowStrength;
}

void Weather::WeatherLight::Active() {
    Ref<SceneObject> root = WeatherModule::instance()->RootNode();
    if (!root) return;
    Ref<SceneObject> object = root->Place().Find("WeatherLight");
    if (!object)
        if (auto made = Assets::Load<Template>("weather", "WeatherLight")) object = made->Instantiate(&root->Place());
    lightCom = object ? object->GetComponentInTree<Light>() : nullptr;
    sceneSun = Light::Sun();
    if (sceneSun.Get() == lightCom.Get()) sceneSun = nullptr;
    EnableLight(true);
}

void Weather::WeatherLight::Inactive() {
    EnableLight(false);
    if (lightCom) lightCom->Owner().DestroyAtOnce();
    lightCom = nullptr;
}

void Weather::WeatherLight::EnableLight(bool bEnable) {
    if (!lightCom) return;
    lightCom->SetEnabled(bEnable);
    if (sceneSun) sceneSun->SetEnabled(!bEnable);
}
