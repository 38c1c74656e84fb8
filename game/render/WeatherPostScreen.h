// What the weather does to the picture of the camera that shows the race: the passes of its objects, one after the
// other.
#pragma once

#include <memory>

#include "engine/render/ScreenPass.h"
#include "game/core/Game.h"

class WeatherPostScreen final : public ScreenPass {
public:
    static void Describe(ClassDescription<WeatherPostScreen>& about);

    void ReCalculateWeatherEffect();                    ///< whenever weather comes, goes, appears or hides
    const std::shared_ptr<Material>& color_material();  ///< of the atmosphere's brightness; null without a shader

    bool WantsToRun() const override;
    void OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                      const std::shared_ptr<RenderTexture>& destination) override;

private:
    bool NeedsBrightness() const;

    std::shared_ptr<Material> colorMaterial;
    int firstEffect = -1, lastEffect = -1;  ///< active objects with a pass
    int weatherAtmosphereIdx = -1;          ///< the one that sets the atmosphere's brightness itself
};
