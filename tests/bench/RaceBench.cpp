// How fast a race of six cars runs without a picture, on one core.
#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdio>

#include "engine/Engine.h"
#include "engine/scene/Scenes.h"
#include "game/core/GameClasses.h"
#include "game/core/GlobalStrings.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/start/DirectRace.h"

static void RaceFrames(benchmark::State& state) {
    Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
    RegisterGameClasses();
    Log::SetEnabled(false);
    Scenes::Load(DravikSceneConfig::LOADER);
    DirectRace::Begin({.track = "Race_Ring01", .isDrivenByItself = true, .laps = 99});
    auto race = [] { return RaceMode::instance()->RaceController(); };
    while (!race() || !race()->isPlaying) Engine::RunFrame();
    int frames = 0;
    auto begin = std::chrono::steady_clock::now();
    for (auto _ : state) {
        Engine::RunFrame();
        ++frames;
    }
    std::chrono::duration<double> time = std::chrono::steady_clock::now() - begin;
    std::fprintf(stderr, "race frames per second: %.0f\n", frames / time.count());
    Engine::Stop();
}
BENCHMARK(RaceFrames)->Iterations(20000)->Unit(benchmark::kMicrosecond);
