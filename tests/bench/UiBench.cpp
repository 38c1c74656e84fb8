// 500 buttons in 25 columns: what a frame of the interface costs when nothing, or one thing, changes.
#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

// Builds the canvas with its 25 columns of 20 buttons and keeps the engine running for as long as
// the object lives.
struct Columns {
    Columns() {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false});
        Ref<SceneObject> root = SceneObject::CreateRect("Canvas");
        root->AddComponent<Canvas>();
        for (int column = 0; column < 25; ++column) {
            Ref<SceneObject> group = SceneObject::CreateRect("Column", &root->Place());
            group->AddComponent<VerticalLayoutGroup>().spacing = 4;
            for (int row = 0; row < 20; ++row) {
                Button& button =
                    Controls::MakeButton(group->Place(), "Button", "按钮 " + std::to_string(column * 20 + row));
                // Picks a button from the middle of the middle column, the one labelled 12 * 20 +
                // 10 = 250, so a change of its size has neighbours on both sides to move.
                if (column == 12 && row == 10) one = &button.Owner();
            }
        }
        // Frames and one drawing happen before timing starts, so the first layout and the first
        // picture are not counted.
        for (int i = 0; i < 60; ++i) Engine::RunFrame();
        Canvas::DrawAll();
    }
    ~Columns() { Engine::Stop(); }
    Ref<SceneObject> one;
};

// Applies one change to the chosen button and then draws, both timed. The turn passed on starts at
// 1 and grows by one, which lets a change differ from the one before.
template <class Change>
void Run(benchmark::State& state, Change change) {
    Columns columns;
    int turn = 0;
    for (auto _ : state) {
        change(*columns.one, ++turn);
        Canvas::DrawAll();
    }
}

// The empty change leaves just DrawAll, the base to compare the other figures with.
void UiUnchanged(benchmark::State& state) {
    Run(state, [](SceneObject&, int) {});
}
/// What it costs when no picture is made, as in tests and recordings.
void UiNotDrawn(benchmark::State& state) {
    Columns columns;
    for (auto _ : state) Canvas::LayOutAll();
}
void UiOneText(benchmark::State& state) {
    // The remainder keeps the text between 0 and 899, at most three digits, yet different from
    // that of the turn before.
    Run(state, [](SceneObject& one, int turn) { one.GetComponentInTree<Text>()->SetText(std::to_string(turn % 900)); });
}
void UiOneSize(benchmark::State& state) {
    // Odd turns set 50 and even turns 60, so no turn repeats the height already set.
    Run(state, [](SceneObject& one, int turn) { one.Rect().SetSizeDelta({200, turn % 2 ? 50.0f : 60.0f}); });
}
void UiOneShownAndHidden(benchmark::State& state) {
    // Turn 1 shows the button, turn 2 hides it, and so on.
    Run(state, [](SceneObject& one, int turn) { one.SetActive(turn % 2); });
}
BENCHMARK(UiUnchanged)->Unit(benchmark::kMicrosecond);
BENCHMARK(UiNotDrawn)->Unit(benchmark::kMicrosecond);
BENCHMARK(UiOneText)->Unit(benchmark::kMicrosecond);
BENCHMARK(UiOneSize)->Unit(benchmark::kMicrosecond);
BENCHMARK(UiOneShownAndHidden)->Unit(benchmark::kMicrosecond);

}  // namespace
