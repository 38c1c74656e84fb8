#pragma once

#include <memory>

#include "engine/render/ScreenPass.h"
#include "game/core/Game.h"

namespace engine {
class Shader;
}

/// Gives the race's picture the colours of a look-up texture: 32 slices of 16 x 16 pixels, side by side.
class ColorGrading final : public ScreenPass {
public:
    static void Describe(ClassDescription<ColorGrading>& about);

    std::shared_ptr<Texture> lutTex;  ///< without one the picture stays as it is
    std::shared_ptr<Shader> shader;

    void OnCreate() override;
    bool CheckResources();
    bool WantsToRun() const override { return lutTex != nullptr; }
    void OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                      const std::shared_ptr<RenderTexture>& destination) override;

private:
    std::shared_ptr<Material> postMaterial;
};
