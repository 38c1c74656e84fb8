// The weather of a race: draws it by the stage's weights, builds its objects in the scene, steps them, hides them on
// stretches of road without weather and takes everything down with the race. Lives for the whole process.
//
// Things of the whole scene that several weathers touch (sky, sun, fog, road mirror) are shared components: the scene
// gets its own back when the last user lets go.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Random.h"
#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/render/RenderTypes.h"

namespace engine {
class Shader;
class Template;
class Texture;
}  // namespace engine
class Weather;
class WeatherSetting;
class WeatherTonemapper;
struct ToneMappingSetting;

/// One drawn weather.
struct WeatherInfo {
    WeatherType weatherType = WeatherType::Unknown;
    WeatherLevel weatherLevel = WeatherLevel::Light;
};

/// The weather of the current race: the main weather first, then the one on top of it.
struct WeatherEffectObject {
    std::vector<WeatherInfo> weatherInfo;
    std::vector<Ref<Weather>> weather;  ///< one per info, empty where there is no such weather; none until built
};

class IWeatherComponent {
public:
    virtual ~IWeatherComponent() = default;
    virtual void Active() = 0;    ///< the first user came
    virtual void Inactive() = 0;  ///< the last one left
};

class WeatherModule final : public Singleton<WeatherModule> {
public:
    WeatherModule();
    ~WeatherModule();
    static void Describe(ClassDescription<WeatherModule>& about);

    // a race's weather, in the order of its life
    std::vector<WeatherInfo> GetWeatherInfoByLevelId(int levelId);  ///< drawn anew; empty for an unknown stage
    void SetWeatherInfo(std::vector<WeatherInfo> weatherInfo);
    void CreateWeatherEffect(std::shared_ptr<WeatherEffectObject> weatherEffect);  ///< null: the current one
    void Update();                                                                 ///< once per frame
    void DestroyWeatherEffect();                                                   ///< the objects alone
    void DestroyWeather();

    // what the road and the camera do to it
    void EnabledWeather(bool bEnable);
    void EnabledCamera(bool bEnable);
    void EnableTonemapping(const ToneMappingSetting& tonemappingSetting);

    // what others ask
    const std::shared_ptr<WeatherEffectObject>& CurWeatherEffect() const { return curWeatherEffect; }
    bool HasOwnSky() const;                              ///< the weather brought one
    std::shared_ptr<Texture> GetSkyBox() const;          ///< its picture; null for one that is only coloured
    Ref<SceneObject> GetCurrentAnimationCamera() const;  ///< of an opening or finish animation
    std::shared_ptr<Shader> GetAdjustAtmosphereShader() const;
    Ref<SceneObject> SceneCamera() const { return sceneCamera; }  ///< what the weather follows
    Ref<SceneObject> RootNode() const { return rootNode; }
    Ref<SceneObject> CameraRootNode() const { return cameraRootNode; }

    // shared components
    void RetainComponent(const std::shared_ptr<IWeatherComponent>& key);
    void ReleaseComponent(const std::shared_ptr<IWeatherComponent>& key);
    template <class T>
    std::shared_ptr<T> GetComponentByType() const {
        for (auto& [key, count] : sharedComponent)
            if (auto found = std::dynamic_pointer_cast<T>(key)) return found;
        return nullptr;
    }
    void ClearWeatherEffect(const Weather& weather);  ///< it is being destroyed

    using Weights = std::array<int, 5>;
    int RandomIdx(Weights weights);

private:
    bool FindRoots();
    void BuildWeatherObjects(int skyId);

    Random random;
    std::shared_ptr<WeatherEffectObject> curWeatherEffect;
    Ref<SceneObject> rootNode, cameraRootNode, sceneCamera;
    bool bEnableWeather = true;
    int weatherOwnSkyIdx = -1, weatherSkyIdx = -1;
    std::vector<std::pair<std::shared_ptr<IWeatherComponent>, int>> sharedComponent;
    std::unique_ptr<WeatherTonemapper> weatherTonemapper;
    std::shared_ptr<Template> settingTemplate;  ///< read once, kept for the process
    Ref<WeatherSetting> weatherSetting;
};
