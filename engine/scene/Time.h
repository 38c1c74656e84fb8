// The clocks. All but MomentNow stand still within a frame; the fixed step and the time scale can be written at any moment
// and read back at once.
#pragma once

#include <algorithm>
#include <cstdint>

namespace engine {

template <class>
class ClassDescription;

class Time {
public:
    static void Describe(ClassDescription<Time>& about);

    static float FrameTime() { return now.frameTime * Scale(); }  ///< s of this frame, scaled
    static float UnscaledFrameTime() { return now.frameTime; }
    static double GameTime() { return now.gameTime; }  ///< scaled s since start
    static double RealTime() { return now.realTime; }  ///< unscaled s since start
    static double MomentNow();  ///< unscaled s since start at this very moment: for how long a piece of work takes
    static int FrameCount() { return now.frameCount; }
    static float FixedStep() { return now.fixedStep; }  ///< s of game time per physics step
    static void SetFixedStep(float seconds) { now.fixedStep = seconds > 0.001f ? seconds : 0.001f; }
    static float Scale() { return now.isPaused ? 0 : now.scale; }
    static void SetScale(float scale) { now.scale = scale > 0 ? std::min(scale, 100.0f) : 0; }  ///< from 0 to 100
    static void SetPaused(bool isPaused) { now.isPaused = isPaused; }  ///< a scale of 0; the one before comes back

    /// Local date and time in 100 ns ticks since 0001-01-01; follows the frames in a constant-step run.
    static int64_t LocalTicks();
    static int64_t UtcTicks();

    // for the frame loop
    static constexpr float longestFrame = 1.0f / 3;
    static void Start(bool isConstantStep);
    static void BeginFrame();

private:
    struct State {
        float frameTime = 0, fixedStep = 1.0f / 60, scale = 1;
        double gameTime = 0, realTime = 0;
        int frameCount = 0;
        bool isPaused = false;
    };
    static State now;
};

}  // namespace engine
