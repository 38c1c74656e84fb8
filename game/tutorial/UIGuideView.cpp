/*
 * Displays the current step inside the guide's panel. SetGuideType picks the one child to show and
 * has to come first, since SetDialogText and FinishType find their parts by the type it keeps.
 * OnFrame then writes the dialogue letter by letter, and FinishType unlocks the click that
 * UIGuideModule had locked. For click steps the effects are placed at the control, the one for a
 * wrong click staying hidden until it is needed.
 */
#include "game/tutorial/UIGuideView.h"

#include <cmath>

#include "engine/scene/Time.h"
#include "engine/ui/Text.h"
#include "game/hud/HudObjects.h"
#include "game/tables/ExcelData.h"
#include "game/tables/Phrasebook.h"
#include "game/tables/TableRows.h"

using hud::Find;
using hud::Show;

namespace {

// A text of 50 letters takes two seconds.
constexpr float m_typeTextSpeed = 25;  ///< letters a second
constexpr int m_countdownSeconds = 10;
enum GuideType { centerDialog = 1, smallDialog, bottomDialog, click };
// Indexed by GuideType, so the order has to match the enum; 0 has no panel.
const char* const panels[] = {nullptr, "Guide_CenterDialog", "Guide_SmallDialog", "Guide_BottomDialog", "Guide_Click"};

}  // namespace

void UIGuideView::HidePanels() {
    for (Transform* child : Place().Children()) child->Owner().SetActive(false);
}

void UIGuideView::SetGuideType(int guideType) {
    m_curGuideType = guideType;
    // An unknown type is remembered, but the panels stay as they are.
    if (guideType < centerDialog || guideType > click) return;
    HidePanels();
    Ref<SceneObject> panel = Find(Owner(), panels[guideType]);
    if (!panel) return Log::Error("【引导面板" + std::string(panels[guideType]) + "不存在！】");
    panel->SetActive(true);
    // HidePanels has just hidden the mask along with the rest.
    if (guideType == click) Show(Find(Owner(), "ClickMask"), true);
}

// --- dialogues ------------------------------------------------------------------------------------------------------

void UIGuideView::SetDialogText(int text) {
    if (m_curGuideType != centerDialog && m_curGuideType != bottomDialog) return;
    std::string path = std::string(panels[m_curGuideType]) + "/Dialog/Content";
    m_textCom = Find<Text>(Owner(), path);
    if (!m_textCom) return Log::Error("【找不到组件" + path + "！】");
    const stringGuideData* row = ExcelData::Instance()->stringGuideDataDic.Find(text);
    // Without a row the text is empty; the step can still be finished, as typing ends on the next
    // frame.
    m_richEffHandler = RichEffectHandler(row ? Phrasebook::Say(row->m_CN) : "");
    m_canType = true;
}

void UIGuideView::OnFrame() {
    if (!m_canType) return;
    m_supTypeIndex += m_typeTextSpeed * Time::FrameTime();
    int index = int(std::round(m_supTypeIndex));
    // If the count rounds to 5 and FixIndex answers 12, it goes on from 12, so no time is spent on
    // the letters of a tag.
    if (int next = m_richEffHandler.FixIndex(index); next > index) m_supTypeIndex = float(index = next);  // over a tag
    std::string shown;
    bool isMore = m_richEffHandler.GetContentLength() > 0 && m_richEffHandler.SubRichEffect(index, shown) &&
                  index < m_richEffHandler.GetContentLength();
    if (m_textCom) m_textCom->SetText(shown);
    if (!isMore) FinishType();
}

/// From now on a click goes on; the dialogue at the bottom does so by itself after a while.
void UIGuideView::FinishType() {
    m_canType = false;
    // The next dialogue starts from its first letter.
    m_supTypeIndex = 0;
    Ref<OnUIGuideClick> dialog = Find<OnUIGuideClick>(Owner(), panels[m_curGuideType]);
    if (!dialog) return Log::Error("【面板无点击组件！】");
    // Until now OnUIGuideClick::FinishGuide has turned clicks on the dialogue away.
    dialog->m_canClick = true;
    if (m_curGuideType != bottomDialog) return;
    Ref<Text> countdown = Find<Text>(Owner(), "Guide_BottomDialog/Dialog/BtnContinue/Text");
    if (!countdown) return Log::Error("【无倒计时按钮/Text组件！】");
    Show(countdown, true);
    dialog->StartCountdown(countdown, m_countdownSeconds);
}

// --- effects --------------------------------------------------------------------------------------------------------

void UIGuideView::SetEff_Correct(const Ref<SceneObject>& control, const UIGuideEff& eff, int sortingOrder) {
    if (control) Show(eff.PlaceAt(*control, Owner(), sortingOrder), true);
}

void UIGuideView::SetEff_Error(const Ref<SceneObject>& control, const UIGuideEff& eff, int sortingOrder) {
    Ref<OnUIGuideErrorClick> errors = GetComponent<OnUIGuideErrorClick>();
    if (!errors) return Log::Error("【UI引导面板缺少错误点击检测！】");
    // Without a control, as in dialogues, a click beside it shows nothing.
    errors->m_isUseHintEff = bool(control);
    if (control) errors->SetHintEff(*control, eff, sortingOrder);
}
