/*
 * Reads the clocks once per frame into `now`, which the getters then serve. Start has to come
 * first, as it resets that state and picks the mode. Times follow either the steady clock or, with
 * a constant step, the frames alone.
 */
#include "engine/scene/Time.h"

#include <chrono>
#include <ctime>

#include "engine/Engine.h"

namespace engine {

Time::State Time::now;

namespace {
using Clock = std::chrono::steady_clock;
bool isConstantStep = false;
Clock::time_point startOfRun, lastFrame;
int64_t utcTicksAtStart = 0;
constexpr int64_t ticksPerSecond = 10'000'000;
constexpr int64_t ticksUntil1970 = 62'135'596'800 * ticksPerSecond;

int64_t SystemUtcTicks() {
    using namespace std::chrono;
    return duration_cast<nanoseconds>(system_clock::now().time_since_epoch()).count() / 100 + ticksUntil1970;
}
}  // namespace

void Time::Start(bool constantStep) {
    now = {};
    isConstantStep = constantStep;
    startOfRun = lastFrame = Clock::now();
    // A repeatable run also needs a repeatable date.
    utcTicksAtStart = constantStep ? ticksUntil1970 + 1'700'000'000 * ticksPerSecond : SystemUtcTicks();
}

void Time::BeginFrame() {
    if (isConstantStep) {
        auto frameLength = Engine::Settings().frameLength;
        now.frameTime = frameLength ? frameLength(now.frameCount) : 1.0f / 60;
        // Without a callback the time comes from the count, so rounding doesn't add up: a
        // frameCount of 59 gives 60 / 60 = 1 s.
        now.realTime = frameLength ? now.realTime + double(now.frameTime) : (now.frameCount + 1) / 60.0;
    } else {
        auto current = Clock::now();
        float passed = std::chrono::duration<float>(current - lastFrame).count();
        // After a stall of 2 s the frame counts as 1/3 s, while realTime takes the full 2 s.
        now.frameTime = passed < longestFrame ? passed : longestFrame;
        now.realTime = std::chrono::duration<double>(current - startOfRun).count();
        lastFrame = current;
    }
    // Takes the scale as it is now; a change later in the frame reaches gameTime with the next
    // one, though FrameTime() shows it at once.
    now.gameTime += double(now.frameTime) * Scale();
    ++now.frameCount;
}

double Time::MomentNow() {
    return isConstantStep ? now.realTime : std::chrono::duration<double>(Clock::now() - startOfRun).count();
}

int64_t Time::UtcTicks() {
    return isConstantStep ? utcTicksAtStart + int64_t(now.realTime * ticksPerSecond) : SystemUtcTicks();
}

int64_t Time::LocalTicks() {
    int64_t utc = UtcTicks();
    std::time_t seconds = std::time_t((utc - ticksUntil1970) / ticksPerSecond);
    std::tm local{};
    localtime_r(&seconds, &local);
    return utc + int64_t(local.tm_gmtoff) * ticksPerSecond;
}

}  // namespace engine
