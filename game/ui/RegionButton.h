#pragma once

#include "game/core/Game.h"

namespace engine {
class Text;
}

/// Lets a control take clicks beyond its rectangle.
class RegionButton final : public Component {
public:
    static void Describe(ClassDescription<RegionButton>& about);

    Vector2 extraPixels;           ///< units added to width and height
    Vector2 pivot{0.5f, 0.5f};     ///< how they are shared out; the middle gives half to each side
    Ref<Text> expansion;           ///< the empty text that takes the clicks; made when missing

    void Expand();  ///< again after a change

    void OnCreate() override { Expand(); }
};
