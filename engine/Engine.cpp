#include "engine/Engine.h"

#include "engine/EngineClasses.h"
#include "engine/animation/Animations.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/base/Random.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/input/Input.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/scene/SceneStore.h"
#include "engine/scene/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Gui.h"
#include "engine/ui/UiEvents.h"
#include "engine/tween/Tween.h"

namespace engine {

namespace {
EngineSettings settings;
bool isQuitting = false;
float fixedTimeLeft = 0;  ///< game time that no fixed step has covered yet
}  // namespace

void Engine::Start(const EngineSettings& wanted) {
    settings = wanted;
    isQuitting = false;
    fixedTimeLeft = 0;
    RegisterEngineClasses();
    Time::Start(settings.isConstantStep);
    Random::Shared().Seed(settings.seed ? settings.seed : uint64_t(Time::UtcTicks()));
    Assets::Start(settings.contentFolder);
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
    Time::BeginFrame();
    Window::ReadEvents();
    Input::BeginFrame();
    Assets::AdvanceLoads();
    Scenes::AdvanceLoads();
    SceneStore::RunDelayedCalls();
    UiEvents::RunFrame();
    SceneStore::RunStarts();

    fixedTimeLeft += Time::FrameTime();
    // A little short of a whole step still counts: frames of exactly one step must not skip and double.
    while (fixedTimeLeft >= Time::FixedStep() * 0.999f) {
        fixedTimeLeft -= Time::FixedStep();
        Input::BeginFixedStep();
        SceneStore::RunFixedSteps();
        PhysicsWorld::Get().Step(Time::FixedStep());
        Input::EndFixedStep();
        SceneStore::RunStarts();
    }
    SceneStore::RunFrames();
    RoutineRun::ResumeDue();
    Tweens::Advance();
    Animations::Advance();
    SceneStore::RunLateFrames();
    Audio::Advance();
    SceneStore::DestroyMarked();
    Control::AnimateAll();
    Canvas::LayOutAll();
    Gui::Begin();
    SceneStore::RunGui();
    Gui::End();
    Graphics::DrawFrame();
    RoutineRun::ResumeEndOfFrame();
    SceneStore::FreeMemory();
    return !isQuitting;
}

void Engine::Quit() { isQuitting = true; }
void Engine::TakePicture(std::string file) { Graphics::AskForPicture(std::move(file)); }
bool Engine::IsQuitting() { return isQuitting; }

void Engine::Stop() {
    isQuitting = true;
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
}

}  // namespace engine
