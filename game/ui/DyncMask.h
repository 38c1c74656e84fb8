#pragma once

#include <memory>

#include "game/core/Game.h"

namespace engine {
class Texture;
}

/// A lit sector that grows clockwise from the bottom around the middle of a picture. All masks show the same share; one
/// thread beside the main one computes their pixels.
class DyncMask final : public Component {
public:
    static void Describe(ClassDescription<DyncMask>& about);
    static constexpr int size = 128;  ///< pixels on each side

    void ReCalcMask(float curpercent);                      ///< 0 .. 1; shown some frames later
    static bool IsLit(int row, int column, float percent);  ///< rows from the bottom

    void OnCreate() override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    std::shared_ptr<Texture> maskTex;
    int shownVersion = 0;
};
