// Which template shows which weather. One component on a template of its own.
#pragma once

#include <memory>
#include <vector>

#include "game/core/Game.h"
#include "game/render/RenderTypes.h"

namespace engine {
class Shader;
class Template;
}  // namespace engine

struct WeatherPrefab {
    static void Describe(ClassDescription<WeatherPrefab>& about);
    WeatherType weatherType = WeatherType::Sun;
    WeatherLevel weatherLevel = WeatherLevel::Light;
    std::shared_ptr<Template> obj;  ///< its root carries a Weather
};

class WeatherSetting final : public Component {
public:
    static void Describe(ClassDescription<WeatherSetting>& about);
    std::vector<WeatherPrefab> WeatherEffectsPrefabs;  ///< the first that fits is taken
    std::shared_ptr<Shader> colorSpaceShader;          ///< of the atmosphere's brightness
    bool enableWeather = true;
};
