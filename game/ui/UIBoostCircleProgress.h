#pragma once

#include "game/core/Game.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

/// A share as a filled ring and as a text.
class UIBoostCircleProgress final : public Component {
public:
    static void Describe(ClassDescription<UIBoostCircleProgress>& about);

    Ref<Image> imgProgress;
    Ref<Text> txtProgress;

    void SetProgress(float percent);  ///< 0 .. 1
};
