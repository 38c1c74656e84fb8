// The frame itself: many objects, many routines.
#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/classes/Describe.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

namespace {

using namespace engine;

// OnFrame is empty, so frames with these objects show what the engine spends on reaching a
// component, not the work done in one.
class Idle final : public Component {
public:
    static void Describe(ClassDescription<Idle>&) {}
    void OnFrame() override {}
};

// Suspends at each co_await and never returns, so the number of live routines stays constant while
// the loop is timed.
Routine Forever() {
    while (true) co_await NextFrame();
}

// Ties the engine to one benchmark call, so objects of one run cannot slow the next.
struct RunningEngine {
    RunningEngine() {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        RegisterClass<Idle>("Idle");
    }
    ~RunningEngine() { Engine::Stop(); }
};

void EmptyFrame(benchmark::State& state) {
    RunningEngine running;
    for (auto _ : state) Engine::RunFrame();
}
BENCHMARK(EmptyFrame);

void FrameOf10000Objects(benchmark::State& state) {
    RunningEngine running;
    for (int i = 0; i < 10000; ++i) SceneObject::Create("object")->AddComponent<Idle>();
    for (auto _ : state) Engine::RunFrame();
}
BENCHMARK(FrameOf10000Objects)->Unit(benchmark::kMicrosecond);

void FrameOf100000Routines(benchmark::State& state) {
    RunningEngine running;
    // One object carries all the routines, so the cost of many objects stays out of this figure.
    auto& host = SceneObject::Create("host")->AddComponent<Idle>();
    for (int i = 0; i < 100000; ++i) host.StartRoutine(Forever());
    for (auto _ : state) Engine::RunFrame();
}
BENCHMARK(FrameOf100000Routines)->Unit(benchmark::kMillisecond);

}  // namespace
