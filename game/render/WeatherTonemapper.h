// The brightness of the race's picture, stretch by stretch: switches the chase camera's tonemapping and blends it over,
// and brightens chosen materials while it is on.
#pragma once

#include <memory>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class Camera;
class Material;
class Tonemapping;
}  // namespace engine
struct ToneMappingSetting;

/// A material of the scene that is brightened while tone mapping is on.
struct ToneMappingMaterial {
    static void Describe(ClassDescription<ToneMappingMaterial>& about);
    float lightScale = 0;  ///< factor of its colour
    Ref<SceneObject> obj;
    std::shared_ptr<Material> material;  ///< without one, the object's own
    Color orgColor{0, 0, 0, 1};          ///< black: not known yet
};

class WeatherTonemapper {
public:
    void SetEnabled(bool bEnabled, const ToneMappingSetting* toneMappingSetting);
    void Update();     ///< once per frame while there is weather
    void OnDestroy();  ///< gives the camera its own values back and forgets it

private:
    bool FindEffect(const ToneMappingSetting* setting);
    void Brighten(const std::shared_ptr<ToneMappingMaterial>& entry);
    void StartBlend(const ToneMappingSetting& setting);

    Ref<Tonemapping> tonemapping;
    Ref<Camera> camera;
    float defMiddleGrey = 0.2f, desMiddleGrey = 0.4f, startMiddleGrey = 0.2f;
    double startMiddleTime = 0;  ///< real time
    float spaceGreyTime = 0.3f;  ///< s of a blend
    float defAutoWhiteScale = 5, desAutoWhiteScale = 5, startAutoWhiteScale = 5;
    std::vector<std::shared_ptr<ToneMappingMaterial>> enabledToneMaterials;  ///< one per object
};
