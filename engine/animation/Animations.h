#pragma once

namespace engine {

/// Moves all running animators and animation players, oldest first. For the frame loop.
class Animations {
public:
    static void Advance();
    static void Stop();
};

}  // namespace engine
