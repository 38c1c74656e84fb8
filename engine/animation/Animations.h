#pragma once

namespace engine {

class AnimationPlayer;
class Animator;

/// Moves everything that plays a clip, oldest first.
class Animations {
public:
    // for the frame loop
    static void Advance();
    static void Stop();

    // for the components themselves; both leave by being switched off, a player also at the end of its clip
    static void Add(AnimationPlayer& player);
    static void Add(Animator& animator);
};

}  // namespace engine
