/*
 * Tests what moves objects over time: curves, tweens, animation clips and the animator. The curve
 * tests need no engine. The others use a fixture that starts a headless engine with a constant
 * step, makes one object and advances it by whole frames, so a value can be checked at a known
 * moment. Clip events arrive through Listener, whose operations write into the shared list heard,
 * and tween callbacks are counted in calls.
 */
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/animation/AnimationPlayer.h"
#include "engine/animation/Animator.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "engine/tween/Tween.h"

using namespace engine;

namespace {

// Outside the component, so that entries from different objects land in one list. SetUp empties it
// for each test.
std::vector<std::string> heard;

// Offers the operations that clip events call by name.
class Listener : public Component {
public:
    static void Describe(ClassDescription<Listener>& about) {
        about.Operation("Tell", [](Listener&, const std::string& what) { heard.push_back(what); });
        about.Operation("Again", [](Listener& self) {
            heard.push_back("again");
            // The limit on the list ends the chain of performances that start one another.
            if (heard.size() < 4) self.GetComponent<AnimationPlayer>()->Play("turn");
        });
    }
};

struct MovementTest : testing::Test {
    void SetUp() override {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        RegisterClass<Listener>("MovementListener");
        heard.clear();
        object = SceneObject::Create("thing");
    }
    void TearDown() override { Engine::Stop(); }
    void Run(float seconds) {
        // Counts 60 frames to the second, rounded to the nearest: 0.75 gives 45. Callers pass
        // times since the last call, not since the start.
        for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) Engine::RunFrame();
    }
    Transform& Place() { return object->Place(); }
    static std::shared_ptr<AnimationClip> Clip(const std::string& name, const std::string& text) {
        return AnimationClip::Read(name, text);
    }
    Ref<SceneObject> object;
    int calls = 0;
    // Captures the fixture, which outlives the engine because TearDown stops it first, so a
    // callback cannot reach a dead test.
    Delegate<> count = [this] { ++calls; };
};

TEST(CurveTest, StaysAtItsEndsAndFollowsItsSlopes) {
    // A curve without keys gives 0.
    EXPECT_EQ(Curve().Evaluate(1), 0);
    Curve line = Curve::Linear(1, 10, 3, 20);
    EXPECT_EQ(line.Evaluate(-5), 10);
    EXPECT_NEAR(line.Evaluate(2), 15, 1e-4f);
    EXPECT_EQ(line.Evaluate(9), 20);
    // A key is time, value, slope arriving and slope leaving. At 0.25 the first key's slope adds
    // 0.5625 and the second's takes away 0.1875, which leaves 0.375.
    Curve steep{{0, 0, 0, 4}, {1, 0, 4, 0}};  // t (2t - 1) (t - 1) * 4
    EXPECT_NEAR(steep.Evaluate(0.25f), 0.375f, 1e-5f);
    // Steps holds a key's value until the next key is reached, with nothing in between.
    EXPECT_EQ(Curve::Steps({{0, 1}, {1, 5}}).Evaluate(0.99f), 1);
    // The keys are given out of order on purpose of the check: the peak lies at time 1, and the
    // smooth slopes must not carry the curve above it.
    Curve peak = Curve::Smooth({{2, 0}, {0, 0}, {1, 1}});
    for (float t = 0; t <= 2; t += 0.05f) EXPECT_LE(peak.Evaluate(t), 1.00001f);
}

TEST(CurveTest, FilesWriteKeysOrANumber) {
    auto list = [](std::vector<Value> items) {
        auto data = std::make_shared<ListData>();
        data->items = std::move(items);
        return Value(std::shared_ptr<Container>(data));
    };
    auto read = [](const Value& value) { return Convert<Curve>::From(value, nullptr); };
    // A bare number is a curve with that value at any time.
    EXPECT_EQ(read(3).Evaluate(7), 3);
    // Keys of two numbers have no slopes of their own. Between (0, 1) and (2, 5), time 0.5 is a
    // quarter of the way: 1 + 4 / 4 = 2.
    EXPECT_NEAR(read(list({list({0, 1}), list({2, 5})})).Evaluate(0.5f), 2, 1e-5f);
    EXPECT_EQ(read(list({list({0, 0, 0, 4}), list({1, 0, 4, 0})})), (Curve{{0, 0, 0, 4}, {1, 0, 4, 0}}));
    // A key with a time but no value is an error, not a zero.
    EXPECT_THROW(read(list({list({1})})), Error);
}

// The second half destroys the object in the middle of a tween. The tween must vanish without
// calling back, without a line in the log and without staying in the count.
TEST_F(MovementTest, TweenReachesItsEndOnceAndEndsWithItsTarget) {
    Tweens::LocalMove(Place(), {6, 0, 0}, 1)->SetEase(Ease::Linear)->OnComplete(count);
    Run(0.5f);
    EXPECT_NEAR(Place().LocalPosition().x, 3, 1e-3f);
    EXPECT_TRUE(Tweens::IsTweening(Place()));
    // Goes half a second past the end, so both an overshoot and a second callback would show.
    Run(1);
    EXPECT_EQ(Place().LocalPosition(), (Vector3{6, 0, 0}));
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(Tweens::IsTweening(Place()));

    int problems = 0;
    int number = Log::AddListener([&](auto&, auto&, LogKind) { ++problems; });
    Tweens::Scale(Place(), 2, 1)->OnComplete(count);
    Run(0.2f);
    object->Destroy();
    Run(2);
    Log::RemoveListener(number);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(problems, 0);
    EXPECT_EQ(Tweens::Count(), 0u);
}

TEST_F(MovementTest, PausedTweensWaitForPlayAll) {
    // From 350 to 10 is 20 degrees over 0, or 340 the other way. The paused half second does not
    // count, so half a second after PlayAll the angle is 0.
    Place().SetLocalEulerAngles({0, 350, 0});
    auto turn = Tweens::LocalRotate(Place(), {0, 10, 0}, 1)->SetEase(Ease::Linear)->Pause();
    Run(0.5f);
    // A paused tween still belongs to its target, although it is not playing.
    EXPECT_TRUE(Tweens::IsTweening(Place()));
    EXPECT_FALSE(turn->IsPlaying());
    Tweens::PlayAll();
    Run(0.5f);
    EXPECT_NEAR(std::fabs(DeltaAngle(0, Place().LocalEulerAngles().y)), 0, 0.01f);  // the short way, over 0
    // Kill leaves the target where it is instead of moving it to the end.
    Tweens::Kill(Place());
    Run(1);
    EXPECT_NEAR(std::fabs(DeltaAngle(0, Place().LocalEulerAngles().y)), 0, 0.01f);
}

// Both ways jump to the end value at once, without a frame. They differ only in whether OnComplete
// is called.
TEST_F(MovementTest, CompletingCallsOnlyWhenAsked) {
    Tweens::Scale(Place(), 3, 5)->OnComplete(count);
    Tweens::CompleteSilently(Place());
    EXPECT_EQ(Place().LocalScale(), (Vector3{3, 3, 3}));
    EXPECT_EQ(calls, 0);
    Tweens::Scale(Place(), 4, 5)->OnComplete(count);
    Tweens::Complete(Place());
    EXPECT_EQ(calls, 1);
}

// The parts are a move from 0 to 0.5, a pause until 1, the callback, and a second move until 1.5.
// The scale is inserted at 0 and runs beside them until 1, so it does not lengthen the whole.
TEST_F(MovementTest, SequencePlaysItsPartsInTimeAndAgain) {
    auto sequence = Tweens::Sequence();
    sequence->Append(Tweens::LocalMoveX(Place(), 1, 0.5f)->SetEase(Ease::Linear));
    sequence->AppendInterval(0.5f);
    sequence->AppendCallback(count);
    sequence->Append(Tweens::LocalMoveX(Place(), 5, 0.5f)->SetEase(Ease::Linear));
    sequence->Insert(0, Tweens::Scale(Place(), 2, 1)->SetEase(Ease::Linear));
    // Keeps the finished sequence, since each round ends by restarting it.
    sequence->SetAutoKill(false);
    EXPECT_FLOAT_EQ(sequence->Duration(), 1.5f);
    EXPECT_TRUE(Tweens::IsTweening(Place()));
    for (int round = 1; round <= 2; ++round) {
        Run(0.75f);
        EXPECT_NEAR(Place().LocalPosition().x, 1, 1e-3f);
        // Three quarters through the scale from 1 to 2 gives 1.75, while the position waits in the
        // pause at 1.
        EXPECT_NEAR(Place().LocalScale().x, 1.75f, 0.01f);
        EXPECT_EQ(calls, round - 1);
        Run(1);
        EXPECT_NEAR(Place().LocalPosition().x, 5, 1e-3f);
        EXPECT_EQ(calls, round);
        // Restart puts the starting values back at once, before the next frame, and the callback
        // is due again in the next round.
        sequence->Restart();
        EXPECT_NEAR(Place().LocalPosition().x, 0, 1e-3f);
        EXPECT_NEAR(Place().LocalScale().x, 1, 1e-3f);
    }
}

// With the time scale at 0 the first tween must not move at all, while the unscaled one finishes.
TEST_F(MovementTest, ScaledTimeStopsOnlyScaledTweens) {
    Time::SetScale(0);
    Tweens::LocalMoveX(Place(), 1, 0.1f);
    float value = 0;
    Tweens::Number(0, 1, 0.1f, [&](float v) { value = v; })->SetUnscaled(true);
    Run(0.5f);
    EXPECT_EQ(Place().LocalPosition().x, 0);
    EXPECT_EQ(value, 1);
}

TEST_F(MovementTest, ClipEventFiresOncePerPerformanceAndForItsOwnObjectOnly) {
    // One clip is shared by two players. The second track drives the child named arm, found below
    // the object that plays.
    auto clip = Clip("turn", R"({ "length": 0.5, "tracks": [
        { "drives": "position", "shape": "linear", "keys": [[0, 0, 0, 0], [0.5, 2, 0, 0]] },
        { "object": "arm", "drives": "scale", "keys": [[0, 1], [0.5, 3]] } ] })");
    auto arm = SceneObject::Create("arm", &Place());
    auto other = SceneObject::Create("other");
    for (auto& each : {object, other}) {
        each->AddComponent<Listener>();
        auto& player = each->AddComponent<AnimationPlayer>();
        player.AddClip(clip);
    }
    auto player = object->GetComponent<AnimationPlayer>();
    for (int performance = 1; performance <= 3; ++performance) {
        player->AddEvent("turn", 0.5f, "Tell", "end");  // the same again replaces the old one
        player->Play("turn");
        // The other player has the same clip but no event of its own, so its performance must add
        // nothing to heard.
        other->GetComponent<AnimationPlayer>()->Play("turn");
        Run(0.25f);
        EXPECT_NEAR(Place().LocalPosition().x, 1, 0.01f);
        // Halfway through, just the events of earlier performances have arrived. The event at 0.5
        // sits exactly on the clip's end and must still fire, once.
        EXPECT_EQ(int(heard.size()), performance - 1);
        Run(1);
        EXPECT_EQ(int(heard.size()), performance);
        EXPECT_FALSE(player->IsPlaying());
        EXPECT_NEAR(arm->Place().LocalScale().x, 3, 1e-3f);
    }
    // Events were added to the player, so the shared clip stays without any.
    EXPECT_TRUE(clip->events.empty());

    heard.clear();
    // The earlier event is still there, so a performance adds "end" and then "again". After the
    // first the list has two entries and Again plays once more. After the second it has four and
    // the chain stops, with "again" heard twice.
    player->AddEvent("turn", 0.5f, "Again");  // an event may start the next performance
    player->Play("turn");
    Run(4);
    EXPECT_EQ(std::count(heard.begin(), heard.end(), "again"), 2);
}

TEST_F(MovementTest, AnimatorFollowsItsParameters) {
    auto& animator = object->AddComponent<Animator>();
    object->AddComponent<Listener>();
    AnimatorState idle{.name = "Idle"}, show{.name = "Show"};
    show.clip = Clip("show", R"({ "tracks": [ { "drives": "position", "keys": [[0, 0, 0, 0], [0.5, 0, 1, 0]] } ],
                                  "events": [ { "time": 0.5, "call": "Tell", "argument": "shown" } ] })");
    idle.transitions = {{.to = "Show", .when = "isPlay"}};
    // The way back also waits for the clip's end, so clearing isPlay early does not cut the
    // performance short.
    show.transitions = {{.to = "Idle", .when = "isPlay", .isWanted = false, .atEnd = true}};
    animator.states = {idle, show};
    // The states were filled in after the animator was added to an active object. Switching the
    // object off and on lets it begin with them, in the first one.
    object->SetActive(false);
    object->SetActive(true);
    EXPECT_EQ(animator.CurrentState(), "Idle");
    animator.SetBool("isPlay", true);
    Run(0.1f);
    EXPECT_EQ(animator.CurrentState(), "Show");
    animator.SetBool("isPlay", false);
    Run(1);
    EXPECT_EQ(animator.CurrentState(), "Idle");
    // The clip ran to its end although isPlay was cleared after 0.1 seconds, so its event at 0.5
    // arrived, once.
    EXPECT_EQ(heard, std::vector<std::string>{"shown"});
    // The layer's name before the state is accepted. The last number is a share of the clip, not
    // seconds: half of it is 0.25 seconds, where y is 0.5, and speed 0 holds it there.
    animator.Play("Base Layer.Show", 0, 0.5f);
    animator.SetSpeed(0);
    Run(0.1f);
    EXPECT_NEAR(Place().LocalPosition().y, 0.5f, 0.01f);
}

// The texts are an unclosed object, a track without keys, and a key with a time but no value.
TEST_F(MovementTest, BrokenClipSaysWhatIsWrong) {
    for (const char* text :
         {"{", R"({"tracks": [{"drives": "scale"}]})", R"({"tracks": [{"drives": "scale", "keys": [[0]]}]})"})
        EXPECT_THROW(Clip("bad", text), Error) << text;
}

}  // namespace
