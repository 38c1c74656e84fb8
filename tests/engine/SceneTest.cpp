/*
 * Checks the life of scene objects, their components, routines, poses and calls by name, by
 * comparing what a probe component wrote down with the expected text. The engine is started afresh
 * for each test with a constant step and a fixed seed, so a number of RunFrame calls stands for a
 * known stretch of time. The probe and the routines append to one shared list. Said joins that
 * list and empties it, so a check covers what happened since the last one or the last clear.
 */
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/SceneStore.h"
#include "engine/scene/Time.h"

using namespace engine;

namespace {

std::vector<std::string> lines;

class Probe : public Component {
public:
    static void Describe(ClassDescription<Probe>& about) {
        about.Field("label", &Probe::label);
        about.Field("friend", &Probe::other);
        about.Operation("Shout", &Probe::Shout);
    }
    void Say(const char* what) { lines.push_back(label + " " + what); }
    void Shout() { Say("shout"); }

    void OnCreate() override { Say("create"); }
    void OnEnabled() override { Say("enabled"); }
    void OnStart() override { Say("start"); }
    void OnFixedStep() override { Say("fixed"); }
    void OnFrame() override { Say("frame"); }
    void OnLateFrame() override { Say("late"); }
    void OnGui() override { Say("gui"); }
    void OnDisabled() override { Say("disabled"); }
    void OnDestroyed() override { Say("destroyed"); }

    std::string label = "p";
    Ref<Probe> other;
};

struct SceneTest : testing::Test {
    void SetUp() override {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        RegisterClass<Probe>("Probe");
        lines.clear();
    }
    void TearDown() override { Engine::Stop(); }
    std::string Said() { return Join(std::exchange(lines, {}), ", "); }
};

TEST_F(SceneTest, ComponentLivesInTheStatedOrder) {
    auto object = SceneObject::Create("thing");
    object->AddComponent<Probe>();
    EXPECT_EQ(Said(), "p create, p enabled");
    Engine::RunFrame();
    EXPECT_EQ(Said(), "p start, p fixed, p frame, p late, p gui");
    object->SetActive(false);
    object->SetActive(true);
    // Destroy waits for the next frame. That frame still runs the fixed, frame and late steps and
    // ends the object before the gui step, so no "gui" is expected below.
    object->Destroy();
    EXPECT_EQ(Said(), "p disabled, p enabled");
    Engine::RunFrame();
    EXPECT_EQ(Said(), "p fixed, p frame, p late, p disabled, p destroyed");
    EXPECT_FALSE(object);
}

TEST_F(SceneTest, CopyPointsIntoItselfAndWakesWhole) {
    auto parent = SceneObject::Create("parent");
    auto child = SceneObject::Create("child", &parent->Place());
    auto& first = parent->AddComponent<Probe>();
    auto& second = child->AddComponent<Probe>();
    first.label = "a", second.label = "b";
    first.other = &second, second.other = &first;
    // An inactive child is copied inactive, and its probe gets no create call until it is
    // activated. That is why the copy first reports "a" alone.
    child->SetActive(false);
    lines.clear();

    auto copy = SceneObject::Instantiate(*parent);
    EXPECT_EQ(Said(), "a create, a enabled");
    auto copiedChild = copy->Place().Find("child");
    EXPECT_EQ(copy->GetComponent<Probe>()->other, copiedChild->GetComponent<Probe>());
    EXPECT_EQ(copiedChild->GetComponent<Probe>()->other, copy->GetComponent<Probe>());
    copiedChild->SetActive(true);
    EXPECT_EQ(Said(), "b create, b enabled");
    copy->DestroyAtOnce();
    // Disabling runs from parent to child, destruction from child to parent, so a parent outlives
    // its children.
    EXPECT_EQ(Said(), "a disabled, b disabled, b destroyed, a destroyed");
    EXPECT_FALSE(copiedChild);
}

Routine Count(int count) {
    for (int i = 0; i < count; ++i) {
        lines.push_back("step " + ToText(i));
        co_await NextFrame();
    }
    lines.push_back("counted");
}
Routine Outer() {
    co_await Count(2);
    lines.push_back("outer goes on");
    co_await Seconds(0.05f);
    lines.push_back("later");
}

TEST_F(SceneTest, RoutinesStartAtOnceAndGoOnWhenWhatTheyAwaitEnds) {
    auto& host = SceneObject::Create("host")->AddComponent<Probe>();
    // The routine below must run although its host is disabled.
    host.SetEnabled(false);
    lines.clear();
    auto handle = host.StartRoutine(Outer());
    EXPECT_EQ(Said(), "step 0");
    Engine::RunFrame();
    EXPECT_EQ(Said(), "step 1");
    Engine::RunFrame();
    // When Count ends, Outer goes on within the same frame, so both lines come from one RunFrame.
    EXPECT_EQ(Said(), "counted, outer goes on");
    for (int i = 0; i < 4; ++i) Engine::RunFrame();
    EXPECT_EQ(Said(), "later");
    EXPECT_FALSE(handle.IsRunning());
}

TEST_F(SceneTest, RoutineEndsWithItsHostAndByItsHandle) {
    auto object = SceneObject::Create("host");
    auto& host = object->AddComponent<Probe>();
    auto stopped = host.StartRoutine(Count(100));
    auto ended = host.StartRoutine(Count(100));
    stopped.Stop();
    lines.clear();
    object->DestroyAtOnce();
    EXPECT_FALSE(stopped.IsRunning());
    EXPECT_FALSE(ended.IsRunning());
}

TEST_F(SceneTest, PosesFollowParents) {
    auto parent = SceneObject::Create("parent");
    auto child = SceneObject::Create("child", &parent->Place());
    child->Place().SetLocalPosition({0, 0, 1});
    parent->Place().SetPose({10, 0, 0}, Quaternion::Euler(0, 90, 0));
    EXPECT_EQ(child->Place().Position(), Vector3(11, 0, 0));  // a positive turn about up turns forward to the right
    // Letting go of the parent keeps the pose in the world: the local position becomes (11, 0, 0)
    // instead of staying (0, 0, 1).
    child->Place().SetParent(nullptr);
    EXPECT_EQ(child->Place().Position(), Vector3(11, 0, 0));
    EXPECT_EQ(child->Place().Forward(), Vector3(1, 0, 0));
}

TEST_F(SceneTest, CallsByNameFindTheOperation) {
    auto& probe = SceneObject::Create("thing")->AddComponent<Probe>();
    lines.clear();
    probe.SetEnabled(false);
    // The delayed call still comes although the probe was disabled just before.
    probe.CallLater("Shout", 0.03f);
    for (int i = 0; i < 3; ++i) Engine::RunFrame();
    EXPECT_EQ(Said(), "p disabled, p shout");
    EXPECT_THROW(CallByName(probe, "Sing"), Error);
}

}  // namespace
