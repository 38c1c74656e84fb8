/*
 * Checks how a view with a LuaBehaviour works with the script table of the same name, and how
 * scripts attach functions to its controls. The fixture builds a canvas, a view named TestPanel
 * and one button, and Bind then adds the behaviour. A test that wants to hear Awake has to define
 * the table before Bind. Handlers append words to the global `heard`, which Heard returns and
 * empties, so each check sees only what came since the last one. Events come as touches over
 * frames, straight from UiEvents, or from setting a control's value.
 */
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "engine/script/ScriptState.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Raycaster.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiEvents.h"
#include "game/ui/LuaBehaviour.h"
#include "game/ui/UIEventTriggerListener.h"
#include "tests/game/LuaGame.h"

namespace {

/// A view with a script module, opened as the view manager does it: named, on a layer, then bound.
class LuaBehaviourTest : public LuaGame {
protected:
    LuaBehaviourTest() {
        canvas = SceneObject::CreateRect("Canvas");
        canvas->AddComponent<Canvas>();
        canvas->AddComponent<Raycaster>();
        view = SceneObject::CreateRect("TestPanel", &canvas->Place());
        button = Add<Button>("Btn_Go");
        Run("heard = '' function Note(what) return function(...) heard = heard .. what .. ' ' end end");
    }
    template <class T>
    Ref<SceneObject> Add(const char* name) {
        Ref<SceneObject> object = SceneObject::CreateRect(name, &view->Place());
        object->AddComponent<Image>();
        object->AddComponent<T>();
        return object;
    }
    // Awake and OnEnable run inside AddComponent, before the global `behaviour` is set, so a
    // module cannot use that global in them.
    void Bind() {
        auto& behaviour = view->AddComponent<LuaBehaviour>();
        auto* state = Manager().GetLuaState();
        state->SetGlobal("behaviour", Ref<Object>(&behaviour));
        state->SetGlobal("button", Ref<Object>(button.Get()));
    }
    static void Tap(Vector2 at) {
        Input::InjectTouch(0, TouchPhase::Began, at);
        Engine::RunFrame();
        // The finger lifts in a frame of its own, so that the press has been handled before the
        // release arrives.
        Input::InjectTouch(0, TouchPhase::Ended, at);
        Engine::RunFrame();
    }
    Ref<SceneObject> canvas, view, button;
};

TEST_F(LuaBehaviourTest, AViewLivesInItsModule) {
    Run("TestPanel = {} for _, name in ipairs{'OnEnable', 'Start', 'OnDisable', 'OnDestroy'} do TestPanel[name] = "
        "Note(name) end "
        "function TestPanel.Awake(view) heard = heard .. 'Awake:' .. view.name .. ' ' end");
    Bind();
    EXPECT_EQ(Heard(), "Awake:TestPanel OnEnable ");
    Engine::RunFrame();
    EXPECT_EQ(Heard(), "Start ");
    // Hiding and showing the view repeats OnDisable and OnEnable but not Start.
    view->SetActive(false);
    view->SetActive(true);
    Engine::RunFrame();
    EXPECT_EQ(Heard(), "OnDisable OnEnable ");
    view->Destroy();
    Engine::RunFrame();
    EXPECT_EQ(Heard(), "OnDisable OnDestroy ");
    EXPECT_NE(log.find("~TestPanel was destroy!"), std::string::npos);
    EXPECT_EQ(log.find("not exists"), std::string::npos);
}

TEST_F(LuaBehaviourTest, ATouchReachesTheScriptOnce) {
    Bind();  // a module without functions is fine
    Run("behaviour:AddClick(button, function(go) heard = heard .. go.name .. ' ' end)");
    Engine::RunFrame();
    Vector3 at = button->Place().Position();
    Tap({at.x, at.y});
    EXPECT_EQ(Heard(), "Btn_Go ");

    // A second click function on the same button is an error, and the first has to be removed
    // before another is added.
    EXPECT_THROW(Run("behaviour:AddClick(button, Note('second'))"), Error);
    Run("behaviour:RemoveClick(button) behaviour:AddClick(button, Note('second'))");
    UiEvents::Click(*button);
    EXPECT_EQ(Heard(), "second ");
    Run("behaviour:ClearClick()");  // the handler stays and calls nothing
    UiEvents::Click(*button);
    EXPECT_EQ(Heard(), "");
}

TEST_F(LuaBehaviourTest, ControlsTellTheirValues) {
    Bind();
    auto* state = Manager().GetLuaState();
    auto toggle = Add<Toggle>("Toggle"), slider = Add<Slider>("Slider");
    state->SetGlobal("toggle", Ref<Object>(toggle.Get()));
    state->SetGlobal("slider", Ref<Object>(slider.Get()));
    Run("function Told(go, value) heard = heard .. go.name .. '=' .. tostring(value) .. ' ' end "
        "behaviour:AddValueChanged(toggle, Told) behaviour:AddSliderValueChanged(slider, Told) "
        "behaviour:AddSliderValueChanged(button, Told)");  // which is no slider
    toggle->GetComponent<Toggle>()->SetIsOn(true);
    slider->GetComponent<Slider>()->SetValue(0.5f);
    EXPECT_EQ(Heard(), "Toggle=true Slider=0.5 ");
    // ClearToggleListener takes a list of controls, RemoveSliderValueChanged a single one.
    // Afterwards only the new toggle function is heard, and the slider moves in silence.
    Run("behaviour:ClearToggleListener({toggle}) behaviour:RemoveSliderValueChanged(slider) "
        "behaviour:AddValueChanged(toggle, Note('new'))");
    toggle->GetComponent<Toggle>()->SetIsOn(false);
    slider->GetComponent<Slider>()->SetValue(0.25f);
    EXPECT_EQ(Heard(), "new ");
}

TEST_F(LuaBehaviourTest, TheFirstPointerFunctionStays) {
    Bind();
    // Unlike AddClick, a second AddDrag on the same object raises no error; its function is
    // dropped and the first one stays.
    Run("behaviour:AddDrag(button, function(go, at) heard = heard .. at.x .. ' ' end) behaviour:AddDrag(button, "
        "Note('late'))");
    PointerData data;
    data.position = {12, 3};
    UiEvents::Send(*button, PointerEventKind::Drag, data);
    EXPECT_EQ(Heard(), "12 ");

    // a listener answers clicks and presses itself and runs only the other entries
    auto other = SceneObject::CreateRect("Other", &view->Place());
    Manager().GetLuaState()->SetGlobal("other", Ref<Object>(other.Get()));
    // LuaGet sets the click function and Get reaches the listener on the same object. The press
    // runs onDown and passes over 'entry', the click writes the name Other, and the drag, which
    // the listener does not answer itself, runs its entry.
    Run("UIEventTriggerListener.LuaGet(other, function(go) heard = heard .. go.name .. ' ' end) "
        "UIEventTriggerListener.Get(other).onDown = Note('down') "
        "behaviour:AddPointDown(other, Note('entry')) behaviour:AddDrag(other, Note('drag'))");
    for (auto kind : {PointerEventKind::PointerDown, PointerEventKind::PointerClick, PointerEventKind::Drag})
        UiEvents::Send(*other, kind, data);
    EXPECT_EQ(Heard(), "down Other drag ");
}

TEST_F(LuaBehaviourTest, OneDelayedCallWaitsAtATime) {
    Bind();
    Run("behaviour:LuaInvoke(Note('first'), 0.1) behaviour:LuaInvoke(Note('second'), 0.2)");
    // Eight frames of 1/60 s make 0.13 s, which is past the first delay of 0.1 s but short of the
    // second of 0.2 s. The second function is heard all the same, so it takes over the call that
    // was already waiting and its due time. The 20 frames after that pass 0.2 s and bring nothing
    // more.
    for (int i = 0; i < 8; ++i) Engine::RunFrame();
    EXPECT_EQ(Heard(), "second ");
    for (int i = 0; i < 20; ++i) Engine::RunFrame();
    EXPECT_EQ(Heard(), "");
}

}  // namespace
