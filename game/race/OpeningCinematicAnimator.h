#pragma once

#include "game/core/Game.h"

/// On the race's opening animation, whose last event ends it.
class OpeningCinematicAnimator final : public Component {
public:
    static void Describe(ClassDescription<OpeningCinematicAnimator>& about);
    void OnAnimationEnd();
};
