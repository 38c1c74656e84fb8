#include "game/render/WeatherSetting.h"

#include "engine/assets/Assets.h"
#include "engine/classes/Describe.h"
#include "engine/render/Shader.h"

void WeatherPrefab::Describe(ClassDescription<WeatherPrefab>& about) {
    about.Field("weatherType", &WeatherPrefab::weatherType);
    about.Field("weatherLevel", &WeatherPrefab::weatherLevel);
    about.Field("obj", &WeatherPrefab::obj);
}

void WeatherSetting::Describe(ClassDescription<WeatherSetting>& about) {
    about.Field("WeatherEffectsPrefabs", &WeatherSetting::WeatherEffectsPrefabs);
    about.Field("colorSpaceShader", &WeatherSetting::colorSpaceShader);
    about.Field("enableWeather", &WeatherSetting::enableWeather);
}
