/*
 * Ties the steps of the menu guide to the views: marks a control with effects, catches the click
 * that ends its step and passes state and step on to UIGuideModule. One click can be told more
 * than once, at once by OnUIGuideClick and later by UIGuideClick, which the mask feeds when a
 * finger leaves the control. OnFinishGuide drops the repeats, so the paths needn't know of each
 * other. In the other direction UIGuideNotify reports a view that has come, which wakes the steps
 * waiting for it.
 */
#include "game/tutorial/UIGuideClicks.h"

#include "engine/animation/AnimationPlayer.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Raycaster.h"
#include "engine/ui/Text.h"
#include "game/core/SceneHost.h"
#include "game/hud/HudObjects.h"
#include "game/tables/TableRows.h"
#include "game/tutorial/UIGuideClick.h"
#include "game/tutorial/UIGuideModule.h"
#include "game/ui/UIDepth.h"

namespace {

template <class T>
void Remove(SceneObject& object) {
    if (Ref<T> found = object.GetComponent<T>()) SceneObject::DestroyAtOnce(*found);
}

}  // namespace

void StaysAtControl::SetControl(SceneObject& newControl, Vector2 newOffset) {
    control = &newControl;
    offset = newOffset;
    // Places it now, so that it needn't wait at its old spot for the next late frame.
    OnLateFrame();
}

void StaysAtControl::OnLateFrame() {
    if (!control) return;
    // Worked out anew from the control each time, so the offset doesn't add up from frame to
    // frame.
    Vector2 middle = control->Rect().LocalRect().Center();
    Place().SetPosition(control->Place().PointToWorld({middle.x, middle.y, 0}));
    Place().SetLocalPosition(Place().LocalPosition() + Vector3{offset.x, offset.y, 0});
}

Ref<SceneObject> UIGuideEff::PlaceAt(SceneObject& control, SceneObject& panel, int sortingOrder) const {
    Ref<SceneObject> effect = hud::Find(panel, m_name);
    if (!effect) return nullptr;
    effect->GetOrAddComponent<StaysAtControl>().SetControl(control, m_pos);
    effect->Place().SetLocalScale({m_scale.x, m_scale.y, 1});
    UIDepth& depth = effect->GetOrAddComponent<UIDepth>();
    depth.isUI = true;
    depth.sortingOrder = sortingOrder;
    depth.ResetSortingOrder();
    return effect;
}

// --- the right click ------------------------------------------------------------------------------------------------

void OnUIGuideClick::Describe(ClassDescription<OnUIGuideClick>& about) {
    about.ForScripts();
    about.State("m_state", &OnUIGuideClick::m_state);
    about.State("m_step", &OnUIGuideClick::m_step);
    about.State("m_canClick", &OnUIGuideClick::m_canClick);
    about.Operation("OnPointerClick", &OnUIGuideClick::OnPointerClick);
    about.Operation("FinishGuide", &OnUIGuideClick::FinishGuide);
    about.Operation("StartCountdown", &OnUIGuideClick::StartCountdown);
}

bool OnUIGuideClick::FinishGuide() {
    // A click that comes before m_canClick is set leaves m_isDone false, so it doesn't use up the
    // one finish.
    if (!m_canClick || std::exchange(m_isDone, true)) return false;
    hud::Show(m_countdownText, false);
    // Copied first, as the members are gone once this component is destroyed. That has to happen
    // before OnFinishGuide: two dialogues at the bottom in a row share one object, and
    // MakeClickable would get this component back with m_isDone still set.
    int state = m_state, step = m_step;
    Remove<Raycaster>(Owner());  // back to its place among its neighbours
    Remove<Canvas>(Owner());
    Remove<UIDepth>(Owner());
    SceneObject::DestroyAtOnce(*this);
    UIGuideModule::instance()->OnFinishGuide(state, step);
    return true;
}

void OnUIGuideClick::StartCountdown(Ref<Text> text, int countdownSeconds) {
    m_countdownText = text;
    StartRoutine(Countdown(text, countdownSeconds));
}

Routine OnUIGuideClick::Countdown(Ref<Text> text, int seconds) {
    // From 10 it shows 10 down to 1 for a second each, then ends the step.
    for (; seconds >= 1; --seconds) {
        if (text) text->SetText("点击继续(" + ToText(seconds) + ")");
        co_await Seconds(1);
    }
    FinishGuide();
}

bool OnUIGuideClickMask::AcceptsPoint(Vector2 screenPoint, const Camera*) {
    Ref<Canvas> canvas = m_ui ? m_ui->Owner().GetComponentInParents<Canvas>() : nullptr;
    Vector2 local;
    bool isOnControl = canvas && canvas->PointOn(*m_ui, screenPoint, local) && m_ui->LocalRect().Contains(local);
    // Counts only a lone finger in the frame it is lifted; a second finger on the screen makes
    // this path miss the click.
    if (isOnControl && Input::TouchCount() == 1 && Input::Touches().front().phase == TouchPhase::Ended)
        if (Ref<OnUIGuideClick> click = m_ui->Owner().GetComponent<OnUIGuideClick>())
            UIGuideClick::instance()->SetFinishGuide(click->m_state, click->m_step);
    return false;
}

void UIGuideClick::SetFinishGuide(int state, int step) {
    toFinish = {state, step};
    const uiGuideData* row = UIGuideModule::instance()->GetUIGuideData(state, step);
    // No timer when the step needs a scene: toFinish then waits for the call that comes with the
    // scene.
    if (!row || row->m_needLoadScene == 1) return;
    SceneHost::Instance()->StartRoutine([]() -> Routine {
        co_await Seconds(1);
        instance()->FinishGuide();
    }());
}

void UIGuideClick::FinishGuide() {
    // toFinish stays set, so the same step may be told again; OnFinishGuide ignores it then.
    if (toFinish) UIGuideModule::instance()->OnFinishGuide(toFinish->first, toFinish->second);
}

// --- the wrong one --------------------------------------------------------------------------------------------------

void OnUIGuideErrorClick::SetHintEff(SceneObject& control, const UIGuideEff& eff, int sortingOrder) {
    m_hintEff = eff.PlaceAt(control, Owner(), sortingOrder);
}

void OnUIGuideErrorClick::OnPointerClick(PointerData&) {
    // Dialogues switch m_isUseHintEff off, while m_hintEff may still hold the effect of an earlier
    // click step.
    if (!m_hintEff || !m_isUseHintEff) return;
    m_hintEff->SetActive(true);
    if (Ref<AnimationPlayer> animation = m_hintEff->GetComponent<AnimationPlayer>()) animation->Play();
}

// --- views ----------------------------------------------------------------------------------------------------------

void UIGuideNotify::OnEnabled() {
    if (!UIGuideModule::instance()->m_isGuiding) return;
    // The name is a parameter and not a capture: the coroutine keeps its own copy, while the
    // lambda is gone after this statement.
    StartRoutine([](std::string name) -> Routine {
        co_await Seconds(0.2f);
        UIGuideModule::instance()->OnPanelEnable(name);
    }(Owner().Name()));
}
