// What a script pays for a call into the program and back. The yardstick is the same work through the bare Lua library.
#include <benchmark/benchmark.h>

#include <lua.hpp>

#include "engine/Engine.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/ScriptState.h"

using namespace engine;

namespace {

struct Counter {
    int total = 0;
    int Add(int amount) { return total += amount; }
    // The script's text must arrive as a std::string, while the answer is just a number, so this
    // shows the cost of passing text in.
    size_t Measure(const std::string& text) { return text.size(); }
    static void Describe(ClassDescription<Counter>& about) {
        about.ForScripts();
        about.Constructor<>();
        about.Field("total", &Counter::total);
        about.Operation("Add", &Counter::Add);
        about.Operation("Measure", &Counter::Measure);
    }
};

// Must equal the 1000 written in the loops of RunLoop and BareLua, because the rate of items per
// second is computed from it.
constexpr int callsPerRound = 1000;

// Pastes the given Lua statement into a loop body, where it can use counter, place and the loop
// variable i.
void RunLoop(benchmark::State& bench, const std::string& line) {
    EngineSettings settings;
    settings.isConstantStep = true;
    Engine::Start(settings);
    RegisterClass<Counter>("Counter");
    {
        // The inner scope destroys loop and the script state before Engine::Stop, while the engine
        // they belong to still runs.
        ScriptState scripts;
        scripts.SetGlobal("object", Ref<Object>(SceneObject::Create("Moved").Get()));
        // The chunk runs once and returns the function to be timed. Its two locals become
        // upvalues, so neither constructing Counter nor looking up object.transform is part of a
        // round.
        Value loop = scripts
                         .Run(
                             "local counter, place = Counter(), object.transform "
                             "return function() for i = 1, 1000 do " +
                                 line + " end end",
                             "bench")
                         .front();
        for (auto _ : bench) scripts.Call(loop, {});
    }
    bench.SetItemsProcessed(bench.iterations() * callsPerRound);
    Engine::Stop();
}

void BareLua(benchmark::State& bench) {
    lua_State* L = luaL_newstate();
    luaL_openlibs(L);
    // Static because a lambda that becomes a lua_CFunction cannot capture anything.
    static int total = 0;
    lua_pushcfunction(L, [](lua_State* L) {
        total += int(luaL_checkinteger(L, 1));
        lua_pushinteger(L, total);
        return 1;
    });
    lua_setglobal(L, "Add");
    (void)luaL_loadstring(L, "local Add = Add for i = 1, 1000 do Add(i) end");
    for (auto _ : bench) {
        // lua_call takes the function off the stack, so a copy is called and the compiled chunk
        // stays on top for the next round.
        lua_pushvalue(L, -1);
        lua_call(L, 0, 0);
    }
    bench.SetItemsProcessed(bench.iterations() * callsPerRound);
    lua_close(L);
}
BENCHMARK(BareLua);
BENCHMARK_CAPTURE(RunLoop, OperationWithNumber, "counter:Add(i)");
BENCHMARK_CAPTURE(RunLoop, OperationWithText, "counter:Measure('some text')");
BENCHMARK_CAPTURE(RunLoop, FieldRead, "local total = counter.total");
BENCHMARK_CAPTURE(RunLoop, VectorRead, "local position = place.localPosition");
BENCHMARK_CAPTURE(RunLoop, VectorWrite, "place.localPosition = Vector3(i, 0, 0)");

}  // namespace
