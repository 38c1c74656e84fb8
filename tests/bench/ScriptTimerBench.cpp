// A frame with 1,000 live script timers: most wait, some fire.
#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/script/ScriptState.h"
#include "game/ui/LuaTimerHelper.h"

namespace {

void ThousandTimers(benchmark::State& bench, float seconds) {
    EngineSettings settings;
    settings.isConstantStep = true;
    settings.hasGraphics = false;
    Engine::Start(settings);
    {
        // The script state and the timers end with this scope, before the engine stops.
        ScriptState scripts;
        Value function =
            scripts.Run("return function(id, now, count) total = (total or 0) + count end", "bench").front();
        LuaTimerHelper timers;
        // Spreads the intervals from one to almost two times seconds: with 1.0, timer 500 gets
        // 1.5. With 0 they stay 0.
        for (int i = 0; i < 1000; ++i)
            timers.StartTimer(seconds * (1 + i / 1000.0f), 0, *function.As<std::shared_ptr<ScriptValue>>());
        for (auto _ : bench) {
            // The frame moves the clock on but is not timed, so the figure covers Update alone.
            bench.PauseTiming();
            Engine::RunFrame();
            bench.ResumeTiming();
            timers.Update();
        }
    }
    Engine::Stop();
}
BENCHMARK_CAPTURE(ThousandTimers, OncePerSecond, 1.0f);
BENCHMARK_CAPTURE(ThousandTimers, EveryFrame, 0.0f);

}  // namespace
