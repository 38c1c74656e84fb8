/*
 * Drives the program through three calls: Start brings the subsystems up, RunFrame makes one frame
 * at a time until it returns false, and Stop takes everything down. A frame reads input and
 * advances loads, runs as many fixed steps as the elapsed time covers, then moves, lays out and
 * draws. The state of the run lies in file-level variables; Start resets the flags, the exit code
 * and the leftover time, so that a second run begins afresh. Quit and NoteFailure just set values
 * that RunFrame and ExitCode read.
 */
#include "engine/Engine.h"

#include <chrono>
#include <thread>

#include "engine/EngineClasses.h"
#include "engine/animation/Animations.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/platform/Download.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/scene/SceneStore.h"
#include "engine/scene/Time.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Gui.h"
#include "engine/ui/UiEvents.h"

namespace engine {

namespace {
EngineSettings settings;
bool isQuitting = false, hasFailure = false;
int exitCode = 0;
float fixedTimeLeft = 0;  ///< game time that no fixed step has covered yet
int targetFrameRate = 0;
std::chrono::steady_clock::time_point nextFrame;

/// A screen that sets the pace itself must not be missed by a hair: the last millisecond is its own.
void WaitForNextFrame() {
    using namespace std::chrono;
    if (targetFrameRate <= 0 || settings.isConstantStep) return;
    std::this_thread::sleep_until(nextFrame - 1ms);
    // At 60 frames a second this adds 16666 µs. Counting from the old deadline evens out small
    // delays, while after a long frame the deadline moves up to the present, so that lost frames
    // are not made up in a burst.
    nextFrame = std::max(nextFrame, steady_clock::now() - 1ms) + microseconds(1'000'000 / targetFrameRate);
}

/// An error ends the part of the frame that it comes from, and not the program.
template <class... Parts>
void RunParts(Parts... parts) {
    (Guarded("part of a frame", parts), ...);
}
}  // namespace

void Engine::Start(const EngineSettings& wanted) {
    settings = wanted;
    isQuitting = hasFailure = false;
    exitCode = 0;
    fixedTimeLeft = 0;
    targetFrameRate = 0;
    RegisterEngineClasses();
    Time::Start(settings.isConstantStep);
    Random::Shared().Seed(settings.seed ? settings.seed : uint64_t(Time::UtcTicks()));
    Files::Start(settings);
    // Files must have started by now, since the path of the log is built from the data folder. If
    // that folder can't be made, the log is not redirected.
    if (!settings.logFile.empty() && Files::MakeFolder(Files::DataFolder()))
        Log::ToFile(Files::DataFolder() + "/" + settings.logFile);
    Preferences::Start();
    Assets::Start(Files::ContentFolder());
    PhysicsWorld::Start();
    SceneStore::Start();
    Graphics::Start();
    Input::Start();
    Canvas::Start();
    UiEvents::Start();
    Audio::Start(settings.isConstantStep || settings.isHeadless);
}

const EngineSettings& Engine::Settings() { return settings; }

bool Engine::RunFrame() {
    WaitForNextFrame();
    Time::BeginFrame();
    RunParts(&Window::ReadEvents, &Input::BeginFrame, &DownloadStream::Advance, &Assets::AdvanceLoads,
             &Scenes::AdvanceLoads, &SceneStore::RunDelayedCalls, &UiEvents::RunFrame, &SceneStore::RunStarts);

    fixedTimeLeft += Time::FrameTime();
    // A little short of a whole step still counts: frames of exactly one step must not skip and double.
    while (fixedTimeLeft >= Time::FixedStep() * 0.999f) {
        // This may go slightly below zero: a frame of 0.9995 steps runs one step and leaves
        // -0.0005, which the next frame pays back.
        fixedTimeLeft -= Time::FixedStep();
        RunParts(
            &Input::BeginFixedStep, &SceneStore::RunFixedSteps, [] { PhysicsWorld::Get().Step(Time::FixedStep()); },
            &Input::EndFixedStep, &SceneStore::RunStarts);
    }
    // Animations advance between the frame and late-frame calls, so late code sees the poses of
    // this frame. A Quit from one of these parts doesn't cut the frame short, as the flag is read
    // only at the end.
    RunParts(&SceneStore::RunFrames, &RoutineRun::ResumeDue, &Tweens::Advance, &Animations::Advance,
             &SceneStore::RunLateFrames, &Audio::Advance, &SceneStore::DestroyMarked, &Control::AnimateAll,
             &Canvas::LayOutAll, &Gui::Begin, &SceneStore::RunGui, &Gui::End, &Graphics::DrawFrame,
             &RoutineRun::ResumeEndOfFrame, &SceneStore::FreeMemory, &Preferences::Advance);
    return !isQuitting;
}

void Engine::SetTargetFrameRate(int framesPerSecond) { targetFrameRate = framesPerSecond; }
void Engine::Quit(int code) {
    isQuitting = true;
    exitCode = code;
}
void Engine::NoteFailure() { hasFailure = true; }
// A code given to Quit wins: after NoteFailure, Quit(3) gives 3, but Quit(0) gives 1.
int Engine::ExitCode() { return exitCode ? exitCode : int(hasFailure); }
void Engine::TakePicture(std::string file) { Graphics::AskForPicture(std::move(file)); }
bool Engine::IsQuitting() { return isQuitting; }

void Engine::Stop() {
    isQuitting = true;
    // Quit callbacks come first, while scenes, assets and graphics are still up. Routines, tweens
    // and animations end before the scene store does.
    SceneStore::RunQuit();
    RoutineRun::StopEverything();
    Tweens::Stop();
    Animations::Stop();
    SceneStore::Stop();
    Assets::Stop();
    PhysicsWorld::Stop();
    Canvas::Stop();
    Graphics::Stop();
    Audio::Stop();
    DownloadStream::Stop();
    Preferences::Stop();
    Files::Stop();
    Log::ToFile("");
}

}  // namespace engine
