#pragma once

#include "game/core/Game.h"

namespace engine {
class Text;
}

/// A debug view: how the player's car is steered.
class ProfilePanelView final : public Component {
public:
    static void Describe(ClassDescription<ProfilePanelView>& about);

    Ref<Text> txtFps, txtMem, txtDebug;

    void OnFrame() override;
};
