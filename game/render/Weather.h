// One weather of a race: particles around the camera and on its glass, its sound, and the sky and light that it brings.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/audio/SoundInstance.h"
#include "engine/render/ParticleSystem.h"
#include "game/core/Game.h"
#include "game/render/WeatherModule.h"

namespace engine {
class Light;
class Material;
class RenderTexture;
class Shader;
class Template;
}  // namespace engine
class BaseCar;

class Weather : public Component {
public:
    /// The scene's sky while a weather brings its own.
    class SkyComponent final : public IWeatherComponent {
    public:
        void Active() override;
        void Inactive() override;
        std::shared_ptr<Material> orgSky;  ///< null is the engine's own
    };
    /// A sun that belongs to the weather; the scene's own is off meanwhile.
    class WeatherLight final : public IWeatherComponent {
    public:
        void Active() override;
        void Inactive() override;
        void EnableLight(bool bEnable);
        Ref<Light> lightCom, sceneSun;
    };

    static void Describe(ClassDescription<Weather>& about);

    // authored
    std::vector<std::shared_ptr<Template>> effectParticleSystems;        ///< around the camera
    std::vector<std::shared_ptr<Template>> cameraEffectParticleSystems;  ///< on its glass
    Vector3 speedMaxOffset;                                              ///< force on the particles at top speed
    Vector2 cameraGravityModifler;  ///< gravity of those on the glass at standstill, least and most
    float limitVelocityDampen = 0;  ///< of those on the glass at standstill
    float cameraChangeScale = 3;    ///< they reach their own values at 1 / this of the top speed
    float atmosphereBrightness = 1;
    float particleAheadScale = 10;    ///< m ahead of the camera
    bool bEnableClose = true;         ///< off on stretches of road without weather
    std::vector<std::string> skyLst;  ///< by the track's sky id; may be empty
    std::string WeatherSfxEvent;

    bool IsActive() const { return bActive; }
    bool EnableClose() const { return bEnableClose; }
    virtual void SetActive(bool bEnabled);
    virtual void EnabledCamera(bool /*bEnable*/) {}

    // what it does to the picture
    virtual bool SupportPostScreen() const { return false; }
    virtual bool SupportWeatherAtmosphere() const { return false; }  ///< its pass takes the atmosphere's material
    virtual void OnUserRenderImage(const std::shared_ptr<RenderTexture>& /*source*/,
                                   const std::shared_ptr<RenderTexture>& /*destination*/,
                                   const std::shared_ptr<Material>& /*atmoshphereMat*/) {}
    bool IsNeedAdustAtmosphere() const { return std::fabs(atmosphereBrightness - 1) > 0.001f; }
    void AdjustAtmosphere(const std::shared_ptr<RenderTexture>& source,
                          const std::shared_ptr<RenderTexture>& destination,
                          const std::shared_ptr<Material>& atmoshphereMat) const;

    void ResetSky(int skyIdx);  ///< brings the sky of that place in its list, if there is one
    void ResetWeatherLight(int weatherLightIdx);
    void DestroyWeather();

    void OnStart() override;
    void OnFrame() override;
    void OnDestroyed() override;

protected:
    // for weathers that bring screen passes of their own
    virtual bool CheckResources();
    bool CheckSupport(bool needDepth);  ///< false, and the component is off, where such passes don't run
    std::shared_ptr<Material> CreateMaterial(const std::shared_ptr<Shader>& s, std::shared_ptr<Material> m2Create);
    /// The same, and a shader that doesn't run here switches the component off.
    std::shared_ptr<Material> CheckShaderAndCreateMaterial(const std::shared_ptr<Shader>& s,
                                                           std::shared_ptr<Material> m2Create);
    void NotSupported();
    void ReportAutoDisable() const;
    bool isSupported = true, supportHDRTextures = true, supportDX11 = false;

    struct WeatherParticleSystem {
        Ref<ParticleSystem> particleSystem;
        std::array<ParticleCurve, 3> minMaxCurve;  ///< as authored: the forces, or the gravity alone
        float limitVelocityDampen = 0;
    };
    virtual void PlaySfxEvent();
    void SetSceneParticlesActive();

    std::vector<WeatherParticleSystem> particleSystems, cameraParticleSystems;
    Ref<SceneObject> cameraWeatherObj;
    SoundInstance mWeatherSfxEventInst;
    bool bActive = true;

private:
    void MakeParticles();
    void LoadSound();
    void FollowCamera();
    void LeanParticles(float speedShare);
    void LetGoOfScene();

    Ref<SceneObject> traceCamera;
    Ref<BaseCar> carScript;
    float speedPercent = -1;
    std::shared_ptr<SkyComponent> skyComponent;
    std::shared_ptr<WeatherLight> weatherLight;
};
