/*
 * Runs the guides through the menus as a chain of table rows. StartGuide takes the first waiting
 * guide, ParseGuideData shows a step as a dialogue or a control to click, and OnFinishGuide leads
 * to the steps named in the row, to the next guide or to the end. A step whose view or control
 * isn't there is parked in m_readyGuides until OnPanelEnable tries it again. A single routine,
 * uiGuideClickCo, watches the control of the current click step, so it has to be stopped before
 * another step takes over.
 */
#include "game/tutorial/UIGuideModule.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/scene/SceneObject.h"
#include "game/core/SceneHost.h"
#include "game/hud/HudObjects.h"
#include "game/player/PlayerInfo.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/tutorial/NoobGuideModule.h"
#include "game/tutorial/UIGuideClicks.h"
#include "game/tutorial/UIGuideView.h"
#include "game/ui/UIDepth.h"
#include "game/ui/UIManager.h"
#include "messages/shared.pb.h"

namespace {

constexpr const char* panelName = "UIGuidePanel";
constexpr int m_subPanelSortingOrder = 105, m_effSortingOrder = 107;  // above all layers, and above the shade at 104

// Pieces that aren't numbers are left out, so "3;x;5" gives 3 and 5.
std::vector<double> Numbers(const std::string& text) {
    std::vector<double> numbers;
    for (const std::string& piece : Split(text, ';'))
        if (auto number = ParseNumber(piece)) numbers.push_back(*number);
    return numbers;
}

// With fewer than two numbers both parts fall back: "10" with otherwise 1 gives (1, 1), not (10,
// 1).
Vector2 Pair(const std::string& text, float otherwise) {
    std::vector<double> numbers = Numbers(text);
    return numbers.size() < 2 ? Vector2{otherwise, otherwise} : Vector2{float(numbers[0]), float(numbers[1])};
}

/// Lifts it above the shade; a click on it ends the step.
OnUIGuideClick& MakeClickable(SceneObject& target, const uiGuideData& row) {
    UIDepth& depth = target.GetOrAddComponent<UIDepth>();
    depth.sortingOrder = m_subPanelSortingOrder;
    depth.isUI = depth.Interactable = true;
    depth.ResetSortingOrder();
    // A control that was hidden and comes back passes here again and keeps the component it has.
    OnUIGuideClick& click = target.GetOrAddComponent<OnUIGuideClick>();
    click.m_state = row.m_state;
    click.m_step = row.m_step;
    return click;
}

// Only reports. The local copy that NetState reads is changed at the end of OnFinishGuide, when
// the whole guide is done.
void StoreProgress(int state) {
    NoobGuideModule::ReportProgress(ClientMessage::CLIENT_PROP_MAIN_STEP, uint64_t(state));
}

/// The stage's details cover the way back.
bool IsBackHidden(const uiGuideData& row) {
    if (row.m_state != 2 || row.m_step != 9 || row.m_component != "Img_HeadLine/Btn_Back1") return false;
    Ref<SceneObject> chapters = UIManager::instance()->GetUI("ChapterPanel");
    Ref<SceneObject> details = chapters ? hud::Find(*chapters, "StageDetailPanel") : nullptr;
    return row.m_panel == "MainTopPanel" && details && details->IsActive();
}

}  // namespace

void UIGuideModule::Init() {
    m_guideStateDic.Clear();
    // Keeps pointers to the table's rows, so the table has to stay as it is for as long as the
    // module uses them.
    for (auto& [id, row] : ExcelData::Instance()->uiGuideDataDic) m_guideStateDic[row.m_state].Set(row.m_step, &row);
}

void UIGuideModule::Destroy() {
    uiGuideClickCo.Stop();
    m_curState = 0;
    m_curStep = 0;
    // Lower than any step counted from 1, so the next player's first step isn't taken for a
    // repeat.
    finished = {0, 0};
    m_isGuiding = false;
    m_guides.clear();
    m_readyGuides.clear();
}

Ref<SceneObject> UIGuideModule::GuidePanel() {
    if (m_guidePanel) return m_guidePanel;
    // The panel has to exist when this returns, as the next line asks for it.
    UIManager::instance()->ShowUINoAsync(panelName, "ui/noobguide", GameLayer::GUIDE, true);
    return m_guidePanel = UIManager::instance()->GetUI(panelName);
}

Ref<UIGuideView> UIGuideModule::GuideView() {
    if (!m_guideView)
        if (Ref<SceneObject> panel = GuidePanel()) m_guideView = &panel->GetOrAddComponent<UIGuideView>();
    return m_guideView;
}

uint32_t UIGuideModule::NetState() const {
    const PersonClientPart* stored = PlayerInfo::GetPart_Client();
    // Without a stored part the player counts as new, and StartGuide accepts guide 1.
    return stored ? stored->mainprocess : 0;
}

const uiGuideData* UIGuideModule::GetUIGuideData(int state, int step) const {
    const Steps* steps = m_guideStateDic.Find(state);
    if (!steps) {
        Log::Error("【找不到状态为" + ToText(state) + "的UI引导数据】");
        return nullptr;
    }
    auto row = steps->Find(step);
    if (row) return *row;
    Log::Error("【找不到状态" + ToText(state) + "的步骤" + ToText(step) + "】");
    return nullptr;
}

// --- guides ---------------------------------------------------------------------------------------------------------

void UIGuideModule::AddGuide(int b, int e) {
    for (int state = b; state <= e; ++state) {
        bool isKnown = std::find(m_guides.begin(), m_guides.end(), state) != m_guides.end();
        // With 3 to 5 waiting, AddGuide(2, 6) adds only 6: 2 lies before the first one waiting,
        // and the others are known.
        if (!isKnown && (m_guides.empty() || state > m_guides.front())) m_guides.push_back(state);
    }
}

void UIGuideModule::StartGuide() {
    // With 2 stored only guide 3 may start; otherwise the list stays untouched for a later call.
    if (m_guides.empty() || m_guides.front() != int(NetState()) + 1) return;
    m_isGuiding = true;
    int state = m_guides.front();
    m_guides.pop_front();
    Guide(state);
}

void UIGuideModule::Guide(int state) {
    const Steps* steps = m_guideStateDic.Find(state);
    if (!steps) return Log::Error("【找不到引导状态" + ToText(state) + "！】");
    if (auto first = steps->Find(1)) ParseGuideData(**first);
    else Log::Error("【找不到该引导状态的开始步骤！】");
}

void UIGuideModule::OnFinishGuide(int state, int step) {
    // Pairs compare by state, then by step: after (2, 5) a second (2, 5) or a late (2, 3) is
    // ignored, while (3, 1) counts. Steps that follow one another in a guide therefore need rising
    // numbers.
    if (finished && std::pair(state, step) <= *finished) return;
    finished = {state, step};
    const Steps* steps = m_guideStateDic.Find(state);
    if (!steps) return Log::Error("【找不到引导状态" + ToText(state) + "！】");
    auto found = steps->Find(step);
    if (!found) return Log::Error("【找不到引导步骤" + ToText(step) + "】");
    const uiGuideData& row = **found;

    // If the finished step was itself parked, everything parked is dropped, so that a view opening
    // later doesn't bring it back.
    if (std::find(m_readyGuides.begin(), m_readyGuides.end(), &row) != m_readyGuides.end()) m_readyGuides.clear();
    if (Ref<UIGuideView> view = GuideView()) view->HidePanels();
    if (row.m_sync == 1) StoreProgress(state);
    // Before the next step is shown: the old routine would see its control vanish and hide the
    // panels of the new step.
    uiGuideClickCo.Stop();

    std::vector<double> next = Numbers(row.m_nextStep);
    // An empty list or a leading 0 ends the guide.
    if (!next.empty() && int(next[0]) != 0) {
        // "4;5" starts both steps, and m_curStep ends at 5. If both are clicks whose controls can
        // be watched, the second stops the routine of the first.
        for (double number : next) {
            auto following = steps->Find(int(number));
            if (!following)
                return Log::Error("【找不到引导状态" + ToText(state) + "的引导步骤" + ToText(int(number)) + "】");
            ParseGuideData(**following);
        }
        return;
    }
    if (m_guides.empty()) {
        EndGuides();
    } else {
        // Goes straight on, without the check against the stored progress that StartGuide makes.
        int following = m_guides.front();
        m_guides.pop_front();
        Guide(following);
    }
    StoreProgress(state);
    auto player = PlayerInfo::GetPlayerInfoFromDic();
    // Keeps NetState in line with what was just reported: after guide 3 StartGuide accepts guide 4
    // without new data from the server.
    if (player && player->m_clientPart) player->m_clientPart->mainprocess = uint32_t(state);
}

void UIGuideModule::EndGuides() {
    m_curState = 0;
    m_curStep = 0;
    m_isGuiding = false;
    UIManager::instance()->DestroyUI(panelName);
}

// --- steps ----------------------------------------------------------------------------------------------------------

void UIGuideModule::ParseGuideData(const uiGuideData& row) {
    enum StepType { centerDialog = 1, smallDialog, bottomDialog, click };
    m_curState = row.m_state;
    m_curStep = row.m_step;
    Ref<UIGuideView> view = GuideView();
    switch (row.m_type) {
        case centerDialog: return GuideDialog(row, "Guide_CenterDialog");
        case smallDialog:
            if (view) view->SetGuideType(smallDialog);
            return;
        case bottomDialog: return GuideDialog(row, "Guide_BottomDialog");
        case click: return GuideClick(row);
        // A type without a display counts as done at once, so the chain goes on to its next step.
        default: OnFinishGuide(row.m_state, row.m_step);
    }
}

void UIGuideModule::GuideDialog(const uiGuideData& row, const char* panel) {
    Ref<UIGuideView> view = GuideView();
    Ref<SceneObject> dialog = view ? hud::Find(view->Owner(), panel) : nullptr;
    if (!dialog) return;
    // Has to come before SetDialogText, which picks the text's place by the type set here.
    view->SetGuideType(row.m_type);
    MakeClickable(*dialog, row).m_canClick = false;  // until its text is out
    view->SetEff_Correct(nullptr, {}, -1);
    view->SetEff_Error(nullptr, {}, -1);
    view->SetDialogText(row.m_text);
}

void UIGuideModule::GuideClick(const uiGuideData& row) {
    if (row.m_isForce == 0) return;
    Ref<SceneObject> panel = UIManager::instance()->GetUI(row.m_panel);
    if (!panel) {
        Log::Warning("【引导界面不存在！" + row.m_panel + "】");
        // Tried again by OnPanelEnable, once a view of this name reports itself.
        m_readyGuides.push_back(&row);
        return;
    }
    if (!hud::Find(*panel, row.m_component))
        return Log::Error("【找不到界面" + row.m_panel + "的UI控件" + row.m_component + "】");
    // The first of these ends from elsewhere.
    if ((row.m_panel == "PVPResultPanel" && row.m_component == "StatDetailPanel/Return") || IsBackHidden(row)) return;
    uiGuideClickCo.Stop();
    uiGuideClickCo = SceneHost::Instance()->StartRoutine(Wait2GoOn(&row));
}

Routine UIGuideModule::Wait2GoOn(const uiGuideData* row) {
    Ref<SceneObject> panel = UIManager::instance()->GetUI(row->m_panel);
    Ref<SceneObject> control = panel ? hud::Find(*panel, row->m_component) : nullptr;
    // Each round waits for the control to show, points at it, and waits for it to hide. The
    // routine ends when the control or the guide's view is gone, or when it is stopped from
    // outside.
    for (;;) {
        // A destroyed control ends the wait too; the check below then parks the step.
        co_await Until([control] { return !control || control->IsActive(); });
        Ref<UIGuideView> view = control ? GuideView() : nullptr;
        if (!view) {  // it comes again with its view
            Log::Warning("【控件未激活" + row->m_component + "】");
            m_readyGuides.push_back(row);
            co_return;
        }
        PointAt(*row, *control, *view);
        // Another view may have been on its way and hide it: nothing would lead back from below the shade.
        co_await Until([control] { return !control || !control->IsActive(); });
        if (view) view->HidePanels();
    }
}

void UIGuideModule::PointAt(const uiGuideData& row, SceneObject& control, UIGuideView& view) {
    // First, because it hides all children of the guide's panel, which could include the effects
    // placed below.
    view.SetGuideType(row.m_type);
    MakeClickable(control, row);
    // The mask recognises the step's control by this rectangle alone.
    if (auto mask = hud::Find<OnUIGuideClickMask>(view.Owner(), "ClickMask")) mask->m_ui = &control.Rect();
    auto effect = [](const std::string& name, const std::string& offset, const std::string& scale) {
        return UIGuideEff{name, Pair(offset, 0), Pair(scale, 1)};
    };
    view.SetEff_Correct(&control, effect(row.m_effClick, row.m_effClick_Offset, row.m_effClick_Scale),
                        m_effSortingOrder);
    view.SetEff_Error(&control, effect(row.m_effHintClick, row.m_effHintClick_Offset, row.m_effHintClick_Scale),
                      m_effSortingOrder);
}

void UIGuideModule::OnPanelEnable(const std::string& name) {
    GuideView();
    auto isThere = [&](const uiGuideData* row) { return row->m_panel == name; };
    if (std::none_of(m_readyGuides.begin(), m_readyGuides.end(), isThere)) return;
    // Taken before the loop, as ParseGuideData moves both on.
    int state = m_curState, step = m_curStep.value_or(0);
    // The list is emptied first because ParseGuideData may park a row again while the loop runs.
    // Every row that is due gets its try, not just those of this view.
    for (const uiGuideData* row : std::exchange(m_readyGuides, {})) {
        // At state 2, step 4 a parked step 3 of that state is tried, while step 5 stays parked.
        if (row->m_state <= state && row->m_step <= step) ParseGuideData(*row);
        else m_readyGuides.push_back(row);
    }
}
