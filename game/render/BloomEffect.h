// Bright things shine over their edges.
#pragma once

#include <memory>

#include "engine/render/ScreenPass.h"
#include "game/core/Game.h"

class BloomEffect final : public ScreenPass {
public:
    static void Describe(ClassDescription<BloomEffect>& about);

    int downSample = 2;                         ///< how often the glow's picture is halved
    int samplerScale = 1;                       ///< pixels between its samples: 1 is narrow, 4 falls apart
    Color colorThreshold{0.5f, 0.5f, 0.5f, 1};  ///< what is darker does not shine
    Color bloomColor;
    float bloomFactor = 0.5f;

    void OnStart() override;
    void OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                      const std::shared_ptr<RenderTexture>& destination) override;

private:
    std::shared_ptr<Material> _Material;
};
