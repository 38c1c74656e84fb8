// A soft glow: lays a blurred copy of the picture over it, with brightness, saturation and contrast.
#pragma once

#include <memory>

#include "engine/render/ScreenPass.h"
#include "game/core/Game.h"

class SoftLight final : public ScreenPass {
public:
    enum class BlurType : int { StandardGauss = 0, SgxGauss = 1 };
    enum class ColorAdjustType : int { Brightness = 0, Brightnes_Blend = 1, ALL = 2 };  ///< what the last step does

    static void Describe(ClassDescription<SoftLight>& about);

    int downsample = 1;  ///< how often the blurred copy is halved
    float blurSize = 3;
    int blurIterations = 2;
    std::shared_ptr<Shader> blurShader, colorSpaceShader;
    float brightness = 1, contrast = 1, saturation = 1;
    BlurType blurType = BlurType::StandardGauss;
    ColorAdjustType colorAdjustType = ColorAdjustType::Brightnes_Blend;

    void OnStart() override;
    void OnDisabled() override;
    void OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                      const std::shared_ptr<RenderTexture>& destination) override;

private:
    std::shared_ptr<RenderTexture> Blur(const std::shared_ptr<RenderTexture>& source);

    std::shared_ptr<Material> blurMaterial, colorMaterial;
};
