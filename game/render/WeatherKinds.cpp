#include "game/render/WeatherKinds.h"

#include "engine/base/Random.h"
#include "engine/classes/Describe.h"
#include "engine/render/Graphics.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/core/AudioCommon.h"
#include "game/render/EffectSettingModule.h"
#include "game/render/RoadMirror.h"

// --- rain -----------------------------------------------------------------------------------------------------------

void WeatherRain::Describe(ClassDescription<WeatherRain>& about) {
    about.Base<Weather>();
    about.Order(40);
    about.Field("m_DisablePixelLights", &WeatherRain::m_DisablePixelLights);
    about.Field("m_TextureSize", &WeatherRain::m_TextureSize);
    about.Field("m_ClipPlaneOffset", &WeatherRain::m_ClipPlaneOffset);
    about.Field("m_ReflectLayers", &WeatherRain::m_ReflectLayers);
    about.Field("nearClipPlane", &WeatherRain::nearClipPlane);
    about.Field("farClipPlane", &WeatherRain::farClipPlane);
}

void WeatherRain::OnStart() {
    Weather::OnStart();
    screenDrop = cameraWeatherObj;
    if (!screenDrop) return;
    if (!cameraParticleSystems.empty()) waterDrop = cameraParticleSystems[0].particleSystem->Renderer().OwnMaterial();
    screenDrop->SetActive(false);
}

/// A hidden rain still follows the camera: its mirror stays with it.
void WeatherRain::SetActive(bool bEnabled) {
    Weather::SetActive(bEnabled);
    Owner().SetActive(true);
    SetSceneParticlesActive();
}

void WeatherRain::OnFrame() {
    Weather::OnFrame();
    if (roadMirrorObj) roadMirrorObj->Place().SetPosition(Place().Position());
}

void WeatherRain::OnUserRenderImage(const std::shared_ptr<RenderTexture>& source,
                                    const std::shared_ptr<RenderTexture>& destination,
                                    const std::shared_ptr<Material>&) {
    if (!screenText) screenText = RenderTexture::GetTemporary(source->Width(), source->Height(), 0, source->Format());
    Graphics::Copy(source, screenText);
    if (screenDrop && !screenDrop->IsActiveSelf()) screenDrop->SetActive(true);
    if (waterDrop) waterDrop->SetTexture("_ScreenTex", screenText);
    Graphics::Copy(source, destination);
    if (!roadMirror) CreateRoadMirror();
}

void WeatherRain::CreateRoadMirror() {
    Transform* parent = Place().Parent();
    if (!parent) return;
    roadMirrorObj = parent->Find("RoadMirror");
    if (!roadMirrorObj) roadMirrorObj = SceneObject::Create("RoadMirror", parent);
    Ref<RoadMirror> mirror = roadMirrorObj->GetComponent<RoadMirror>();
    if (!mirror) {
        mirror = &roadMirrorObj->AddComponent<RoadMirror>();
        mirror->m_DisablePixelLights = m_DisablePixelLights;
        mirror->m_TextureSize = m_TextureSize;
        mirror->m_ClipPlaneOffset = m_ClipPlaneOffset;
        mirror->m_ReflectLayers = m_ReflectLayers;
        mirror->nearClipPlane = nearClipPlane;
        mirror->farClipPlane = farClipPlane;
    }
    roadMirror = mirror->Shared();
    WeatherModule::instance()->RetainComponent(roadMirror);
}

void WeatherRain::EnabledCamera(bool bEnable) {
    if (!bEnable && screenDrop) screenDrop->SetActive(false);
}

void WeatherRain::OnDestroyed() {
    Weather::OnDestroyed();
    RenderTexture::ReleaseTemporary(std::exchange(screenText, nullptr));
    if (roadMirror) WeatherModule::instance()->ReleaseComponent(std::exchange(roadMirror, nullptr));
}

// --- snow -----------------------------------------------------------------------------------------------------------

void WeatherSnow::Describe(ClassDescription<WeatherSnow>& about) {
    about.Base<Weather>();
    about.Order(40);
}

// --- thunder --------------------------------------------------------------------------------------------------------

void WeatherThunder::Describe(ClassDescription<WeatherThunder>& about) {
    about.Base<Weather>();
    about.Order(40);
    about.Field("maxBrightness", &WeatherThunder::maxBrightness);
    about.Field("minBrightness", &WeatherThunder::minBrightness);
    about.Field("flashTime", &WeatherThunder::flashTime);
    about.Field("minDelayTime", &WeatherThunder::minDelayTime);
    about.Field("maxDelayTime", &WeatherThunder::maxDelayTime);
}

void WeatherThunder::OnUserRenderImage(const std::shared_ptr<RenderTexture>& source,
                                       const std::shared_ptr<RenderTexture>& destination,
                                       const std::shared_ptr<Material>& atmoshphereMat) {
    AdvanceFlash();
    float fromMiddle = std::min(1.0f, std::fabs(curFlashTime / flashTime - 0.5f) * 2);
    if (atmoshphereMat) atmoshphereMat->SetFloat("_Brightness", Lerp(maxBrightness, minBrightness, fromMiddle));
    Graphics::Copy(source, destination, atmoshphereMat);
}

void WeatherThunder::AdvanceFlash() {
    curDelayTime -= Time::FrameTime();
    if (curDelayTime >= 0) return;
    if (curFlashTime < 0) {
        curDelayTime = Random::Shared().Range(minDelayTime, maxDelayTime);
        curFlashTime = flashTime;
    } else {
        curFlashTime -= Time::FrameTime();
        PlayThunderSfxEvent();
    }
}

void WeatherThunder::PlayThunderSfxEvent() {
    if (!mWeatherSfxEventInst.IsPlaying()) Weather::PlaySfxEvent();
}

// --- fog ------------------------------------------------------------------------------------------------------------

void WeatherFog::Describe(ClassDescription<WeatherFog>& about) {
    about.Base<Weather>();
    about.Order(40);
    about.Field("sceneStartDistance", &WeatherFog::sceneStartDistance);
    about.Field("sceneEndDistance", &WeatherFog::sceneEndDistance);
    about.Field("fogColor", &WeatherFog::fogColor);
}

void WeatherFog::OnStart() {
    Weather::OnStart();
    bEnableClose = false;
    if (!EffectSettingModule::instance()->GetEffectState(GameInterfaceEffect::eWeather)) return;
    fogComponent = WeatherModule::instance()->GetComponentByType<FogComponent>();
    if (!fogComponent) fogComponent = std::make_shared<FogComponent>();
    WeatherModule::instance()->RetainComponent(fogComponent);
    Environment& scene = Environment::Current();
    scene.fogStart = sceneStartDistance;
    scene.fogEnd = sceneEndDistance;
    scene.fogColor = fogColor;
    if (scene.skyBox) scene.skyBox->SetColor("_FogColor", fogColor);
}

/// What was taken is given back, whatever the graphics options say by now.
void WeatherFog::OnDestroyed() {
    Weather::OnDestroyed();
    if (fogComponent) WeatherModule::instance()->ReleaseComponent(std::exchange(fogComponent, nullptr));
}

void WeatherFog::FogComponent::Active() {
    Environment& scene = Environment::Current();
    orgEnableFog = scene.hasFog;
    orgStartDistance = scene.fogStart;
    orgEndDistance = scene.fogEnd;
    orgColor = scene.fogColor;
    sky = scene.skyBox;
    if (sky) orgSkyColor = sky->GetColor("_FogColor");
    scene.hasFog = true;
}

void WeatherFog::FogComponent::Inactive() {
    Environment& scene = Environment::Current();
    scene.hasFog = orgEnableFog;
    scene.fogStart = orgStartDistance;
    scene.fogEnd = orgEndDistance;
    scene.fogColor = orgColor;
    if (sky) sky->SetColor("_FogColor", orgSkyColor);  // other races have the same one
    sky = nullptr;
}
