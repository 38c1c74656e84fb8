/*
 * Puts the driving buttons of a layout on the screen step by step and points at the one to press.
 * Init must come first: it finds the layout's controls in the race view and hides their buttons,
 * which ShowUI then brings back by operation. SetOperationHint_Text stores the words that
 * SetOperationHint_Eff looks up, so it has to run before it. The Double and Single classes supply
 * the names of the buttons and, in HintFor, the choice of effect, box and finger.
 */
#include "game/tutorial/OperationPanel.h"

#include "engine/platform/Preferences.h"
#include "engine/ui/Text.h"
#include "game/hud/HudObjects.h"
#include "game/hud/SingleRaceView.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/tutorial/NoobGuideView.h"
#include "game/tutorial/UIGuideClicks.h"

using hud::Find;
using hud::Show;

namespace {

enum Operation { steerLeft = 1, steerRight, drift, nitro };
// Pivots count in sizes of the box itself, and those outside 0 to 1 keep it off the button: x =
// -0.8 leaves its left edge 0.8 widths to the right, 2.4 its right edge 1.4 widths to the left.
constexpr Vector2 besideLeft{-0.8f, -0.8f}, besideRight{2.4f, -0.8f}, besideNitro{1.8f, -0.6f};

void HideChildren(SceneObject& object) {
    for (Transform* child : object.Place().Children()) child->Owner().SetActive(false);
}

}  // namespace

void IOperationPanel::Init(const Ref<SceneObject>& singleRacePanel, const Ref<NoobGuideView>& noobGuideView) {
    if (!singleRacePanel) return Log::Error("【找不到SingleRace面板！】");
    if (!noobGuideView) return Log::Error("【找不到NoobGuideView面板！】");
    guide = &noobGuideView->Owner();
    // Hiding comes before the controls are shown; the other way round they could vanish again with
    // the rest of the view.
    HideChildren(*singleRacePanel);
    singleRacePanel->SetActive(true);
    controls = Find(*singleRacePanel, panelName);
    Show(controls, true);
    if (controls) HideChildren(*controls);
    if (Ref<SingleRaceView> view = singleRacePanel->GetComponent<SingleRaceView>()) view->inputPanelType = panelType;
    Preferences::SetInt("DEFAULT_OPERATE", int(panelType));
}

void IOperationPanel::ShowUI(int operationType) {
    for (const char* button : ButtonsOf(operationType))
        if (controls) Show(Find(*controls, button), true);
}

void IOperationPanel::SetOperationHint_Text(const std::vector<int>& operations, const std::vector<int>& strings) {
    m_hintTextDic.clear();
    // Pairs go by place: operations 1, 3 with strings 10, 11 give operation 3 the text of row 11.
    // What is left over in the longer list gets no entry.
    for (size_t i = 0; i < std::min(operations.size(), strings.size()); ++i) {
        const stringGuideData* text = ExcelData::Instance()->stringGuideDataDic.Find(strings[i]);
        if (!text) return Log::Error("【找不到指定文本！】");
        m_hintTextDic[operations[i]] = text->m_CN;
    }
}

void IOperationPanel::HideOperationHint() {
    // Forgetting the hint lets the same one be shown again; m_lastOperationHint is kept, as the
    // next drift hint needs it.
    shownHint = 0;
    if (!guide) return;
    for (const char* part : {"OperationHint_Left", "OperationHint_Right", "OperationHint_OSmall", "OperationHint_OBig"})
        Show(Find(*guide, part), false);
    if (Ref<SceneObject> fingers = Find(*guide, "OperationHint_Finger")) HideChildren(*fingers);
}

void IOperationPanel::SetOperationHint_Eff(int operationType) {
    if (!guide || !controls || shownHint == operationType) return;
    HideOperationHint();
    // Set after HideOperationHint, which resets it, and before the look-up, so that a missing text
    // is logged once and not on each repeated call.
    shownHint = operationType;
    Ref<SceneObject> fingers = Find(*guide, "OperationHint_Finger");
    Show(fingers, true);
    auto text = m_hintTextDic.find(operationType);
    if (text == m_hintTextDic.end()) return Log::Error("【找不到操作类型对应的文本提示！】");

    // The exchange hands over the hint before this one and stores the new: after steering left, a
    // drift gets lastHint 1 and, in the double layout, points at the right brake button.
    Hint hint = HintFor(operationType, std::exchange(m_lastOperationHint, operationType));
    Ref<SceneObject> button = Find(*controls, hint.button),
                     effect = Find(*guide, hint.isBig ? "OperationHint_OBig" : "OperationHint_OSmall"),
                     box = Find(*guide, hint.isLeftBox ? "OperationHint_Left" : "OperationHint_Right");
    if (!button || !effect || !box) return;
    effect->GetOrAddComponent<StaysAtControl>().SetControl(*button);
    Show(effect, true);
    box->Rect().SetPivot(hint.pivot);
    box->GetOrAddComponent<StaysAtControl>().SetControl(*button);
    if (auto label = Find<Text>(*box, "BrokenLine/StraightLine/Content/Text")) label->SetText(text->second);
    Show(box, true);
    if (fingers) Show(Find(*fingers, hint.finger), true);
}

// Only the sign for this turn changes, so it has to be hidden with the same number that showed it.
void IOperationPanel::SetTurnHint(int turn, bool isShow) {
    if (guide)
        Show(Find(*guide, turn == 1 ? "TurnHint_Left" : turn == 2 ? "TurnHint_Right" : "TurnHint_Ready"), isShow);
}

std::vector<const char*> OperationPanel_Double::ButtonsOf(int operationType) const {
    switch (operationType) {
        case steerLeft:
        case steerRight: return {"LeftSteer", "RightSteer"};
        case drift: return {"RightBrakeBtn", "LeftBrakeBtn"};
        case nitro: return {"RightNitrogenBtn1", "LeftNitrogenBtn1"};
        default: return {};
    }
}

/// A drift is for the hand that doesn't steer.
IOperationPanel::Hint OperationPanel_Double::HintFor(int operationType, int lastHint) const {
    switch (operationType) {
        case steerLeft: return {"LeftSteer", true, true, besideLeft, "fx_double_left"};
        case steerRight: return {"RightSteer", false, true, besideRight, "fx_double_right"};
        case drift:
            if (lastHint == steerLeft) return {"RightBrakeBtn", false, true, besideRight, "fx_double_driftRight"};
            return {"LeftBrakeBtn", true, true, besideLeft, "fx_double_driftLeft"};
        default: return {"RightNitrogenBtn1", false, false, besideNitro, "fx_double_nitroRight"};
    }
}

std::vector<const char*> OperationPanel_Single::ButtonsOf(int operationType) const {
    switch (operationType) {
        case steerLeft:
        case steerRight: return {"LeftSteer", "RightSteer"};
        case drift: return {"RightBrakeBtnCP3"};
        case nitro: return {"RightNitrogenBtn1"};
        default: return {};
    }
}

// This layout has one brake button, so the last hint doesn't matter; both steering hints use the
// left box, unlike the double layout.
IOperationPanel::Hint OperationPanel_Single::HintFor(int operationType, int) const {
    switch (operationType) {
        case steerLeft: return {"LeftSteer", true, true, besideLeft, "fx_single_left"};
        case steerRight: return {"RightSteer", true, true, besideLeft, "fx_single_right"};
        case drift: return {"RightBrakeBtnCP3", false, true, besideRight, "fx_single_drift"};
        default: return {"RightNitrogenBtn1", false, false, besideNitro, "fx_single_nitro"};
    }
}
