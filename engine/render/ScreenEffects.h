// The usual screen passes.
#pragma once

#include "engine/render/ScreenPass.h"

namespace engine {

/// Brings more light than a screen can show into its range. The camera wants isHdr.
class Tonemapping final : public ScreenPass {
public:
    static void Describe(ClassDescription<Tonemapping>& about);
    float middleGrey = 0.2f;  ///< 0.1 is dark, 0.4 glaring
    float whiteScale = 5;     ///< light this strong turns white

    void OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                      const std::shared_ptr<RenderTexture>& destination) override;

private:
    std::shared_ptr<Material> material;
};

/// Blurs what lies behind or before the focus. Wants the camera's depthTexture, which it switches on.
class DepthOfField final : public ScreenPass {
public:
    static void Describe(ClassDescription<DepthOfField>& about);
    float focalDistance = 12;  ///< m
    float focalRange = 10;     ///< m around it that stay sharp
    float blurSize = 2;        ///< pixels

    void OnEnabled() override;
    void OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                      const std::shared_ptr<RenderTexture>& destination) override;

private:
    std::shared_ptr<Material> material;
};

/// Softens the steps of slanting edges.
class AntiAliasing final : public ScreenPass {
public:
    static void Describe(ClassDescription<AntiAliasing>& about);
    void OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                      const std::shared_ptr<RenderTexture>& destination) override;

private:
    std::shared_ptr<Material> material;
};

}  // namespace engine
