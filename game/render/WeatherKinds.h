// Rain, snow, fog and thunder.
#pragma once

#include "game/render/Weather.h"

/// Drops on the glass, and wet roads that mirror the scene.
class WeatherRain final : public Weather {
public:
    static void Describe(ClassDescription<WeatherRain>& about);

    // for the road's mirror
    bool m_DisablePixelLights = false;
    int m_TextureSize = 256;
    float m_ClipPlaneOffset = 0.07f;
    uint32_t m_ReflectLayers = ~0u;
    float nearClipPlane = 0.3f, farClipPlane = 500;

    void SetActive(bool bEnabled) override;
    void EnabledCamera(bool bEnable) override;
    bool SupportPostScreen() const override { return true; }
    void OnUserRenderImage(const std::shared_ptr<RenderTexture>& source,
                           const std::shared_ptr<RenderTexture>& destination,
                           const std::shared_ptr<Material>& atmoshphereMat) override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    void CreateRoadMirror();

    std::shared_ptr<RenderTexture> screenText;  ///< what the drops bend
    std::shared_ptr<Material> waterDrop;
    Ref<SceneObject> screenDrop, roadMirrorObj;
    std::shared_ptr<IWeatherComponent> roadMirror;
};

class WeatherSnow final : public Weather {
public:
    static void Describe(ClassDescription<WeatherSnow>& about);
};

/// Flashes that light up the whole picture, with their sound.
class WeatherThunder final : public Weather {
public:
    static void Describe(ClassDescription<WeatherThunder>& about);

    float maxBrightness = 2, minBrightness = 1;  ///< of the picture: in the middle of a flash and between flashes
    float flashTime = 1;                         ///< s
    float minDelayTime = 5, maxDelayTime = 10;   ///< s between flashes

    bool SupportPostScreen() const override { return true; }
    bool SupportWeatherAtmosphere() const override { return true; }
    void OnUserRenderImage(const std::shared_ptr<RenderTexture>& source,
                           const std::shared_ptr<RenderTexture>& destination,
                           const std::shared_ptr<Material>& atmoshphereMat) override;

protected:
    void PlaySfxEvent() override {}  ///< it sounds with the flashes

private:
    void AdvanceFlash();
    void PlayThunderSfxEvent();
    float curFlashTime = 0, curDelayTime = 0;
};

class WeatherFog final : public Weather {
public:
    /// The scene's fog while a weather brings its own.
    class FogComponent final : public IWeatherComponent {
    public:
        void Active() override;
        void Inactive() override;

    private:
        bool orgEnableFog = false;
        float orgStartDistance = 0, orgEndDistance = 0;
        Color orgColor;
        std::shared_ptr<Material> sky;  ///< that has taken on the fog's colour; null for the engine's own
        Color orgSkyColor;
    };

    static void Describe(ClassDescription<WeatherFog>& about);

    float sceneStartDistance = 0, sceneEndDistance = 500;  ///< m
    Color fogColor{0.64f, 0.64f, 0.64f, 1};

    void OnStart() override;
    void OnDestroyed() override;

private:
    std::shared_ptr<FogComponent> fogComponent;
};
