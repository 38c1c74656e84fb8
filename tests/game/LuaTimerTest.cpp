/*
 * Checks LuaTimerHelper on a bare ScriptState, without LuaManager. CallsAfter runs an engine frame
 * and then ticks the timers, as often as asked, and returns what the script functions wrote
 * meanwhile as pairs of id and count. Tests that call Engine::RunFrame themselves let time pass
 * without a tick.
 */
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/Time.h"
#include "engine/script/ScriptState.h"
#include "game/ui/LuaTimerHelper.h"

namespace {

/// Frames of 1/60 s; a script writes down what its timers are called with.
class LuaTimerTest : public testing::Test {
protected:
    LuaTimerTest() {
        EngineSettings settings;
        settings.isConstantStep = true;
        Engine::Start(settings);
        scripts = std::make_unique<ScriptState>();
        scripts->Run(
            "calls = '' function Note(id, now, count) calls = calls .. id .. ':' .. count .. ' ' last = now end",
            "test");
    }
    ~LuaTimerTest() override { Engine::Stop(); }

    // The text is evaluated as an expression, so it can be a name such as Note or a whole
    // function.
    std::shared_ptr<ScriptValue> Function(const std::string& text) {
        return *scripts->Run("return " + text, "test").front().As<std::shared_ptr<ScriptValue>>();
    }
    uint32_t Start(float time, int count, const std::string& function = "Note") {
        return timers.StartTimer(time, count, Function(function));
    }
    std::string CallsAfter(int frames) {
        for (int i = 0; i < frames; ++i) {
            Engine::RunFrame();
            timers.Update();
        }
        return *scripts->Run("local said = calls calls = '' return said", "test").front().As<std::string>();
    }
    /// Something that scripts can call.
    static Value AsEvent(Delegate<>& event) {
        return Convert<Delegate<>>::To(event, Record{std::make_shared<int>(), &ClassInfo::Of<int>()});
    }
    // Declared before the timers and so destroyed after them, since the timers are given functions
    // of this state.
    std::unique_ptr<ScriptState> scripts;
    LuaTimerHelper timers;
};

TEST_F(LuaTimerTest, FiresAsOftenAsAskedAndEnds) {
    // Half a second is 30 frames: nothing after 28, one call by 32, the last by 63. The count
    // includes the current call, so it reads 2 and then 1.
    uint32_t id = Start(0.5f, 2);
    EXPECT_EQ(CallsAfter(28), "");
    EXPECT_EQ(CallsAfter(4), "1:2 ");
    EXPECT_FALSE(timers.IsDead(id));
    EXPECT_EQ(CallsAfter(31), "1:1 ");
    EXPECT_TRUE(timers.IsDead(id));
    EXPECT_EQ(CallsAfter(120), "");

    uint32_t next = Start(0.1f, -5);  // without end, in the entry of the first
    EXPECT_EQ(next, id + 1);
    // The old id must not stop the new timer, although both used the same entry.
    timers.StopTimer(id);
    EXPECT_EQ(CallsAfter(8), "2:2147483647 ");
}

TEST_F(LuaTimerTest, ALateFrameFiresOnce) {
    Start(0.1f, 0);
    for (int i = 0; i < 25; ++i) Engine::RunFrame();  // four intervals without a tick
    // Endless timers start at the largest int and count down as well, which the last check here
    // shows.
    EXPECT_EQ(CallsAfter(1), "1:2147483647 ");
    EXPECT_EQ(CallsAfter(5), "");  // the next one counts from the late frame
    EXPECT_EQ(CallsAfter(2), "1:2147483646 ");
}

TEST_F(LuaTimerTest, CallbacksChangeTheListTheyAreCalledFrom) {
    Delegate<> stopAll = [this] { timers.StopAllTimer(); }, startAnother = [this] { Start(0, 1); };
    scripts->SetGlobal("stopAll", AsEvent(stopAll));
    scripts->SetGlobal("startAnother", AsEvent(startAnother));
    Start(0, 1, "function(id) calls = calls .. 'first ' startAnother() end");
    // A timer started inside a callback already fires in the same tick.
    EXPECT_EQ(CallsAfter(1), "first 2:1 ");

    Start(0, 0, "function() stopAll() end");
    // It is due in the tick in which the first timer stops all, and must not be called any more.
    Start(0, 0);
    EXPECT_EQ(CallsAfter(2), "");
    EXPECT_TRUE(timers.GetRunningID().empty());
}

TEST_F(LuaTimerTest, AnErrorEndsOnlyItsTimer) {
    uint32_t broken = Start(0, 0, "function() error('broken') end");
    Start(0, 1);
    // The timer after the broken one is still called in the same tick.
    EXPECT_EQ(CallsAfter(1), "2:1 ");
    EXPECT_TRUE(timers.IsDead(broken));
}

TEST_F(LuaTimerTest, APausedTimerKeepsItsDueTime) {
    uint32_t id = Start(0.1f, 1);
    timers.PauseTimer(id, true);
    EXPECT_EQ(CallsAfter(30), "");
    timers.PauseTimer(id, false);
    // The due time of 0.1 s passed during the pause of half a second, so the call comes with the
    // first tick after it.
    EXPECT_EQ(CallsAfter(1), "1:1 ");
}

}  // namespace
