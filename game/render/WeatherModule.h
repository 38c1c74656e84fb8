#pragma once

#include <memory>

#include "game/core/Singleton.h"

namespace engine { class Texture; class Transform; }
struct WeatherInfo {};

class WeatherModule final : public Singleton<WeatherModule> {
public:
    void EnabledWeather(bool) {}
    void SetWeatherInfo(const WeatherInfo*) {}
    const WeatherInfo* GetWeatherInfoByLevelId(int) const { return nullptr; }
    void CreateWeatherEffect(engine::Transform*) {}
    void EnableTonemapping(int) {}
    void DestroyWeather() {}
    void Update() {}
    std::shared_ptr<engine::Texture> GetSkyBox() const { return nullptr; }
};
