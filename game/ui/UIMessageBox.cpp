/*
 * Shows one message box at a time and reports which button was pressed. Show stores the callback,
 * brings up the view and wires the buttons it needs; a press closes the box and then calls back.
 * The buttons and the callback are static, so a second Show replaces those of the first.
 * SetBtnText works only between Show and Close, as Close lets go of the buttons.
 */
#include "game/ui/UIMessageBox.h"

#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "game/ui/UILanguageText.h"
#include "game/ui/UIManager.h"

namespace {

// Which button of the view serves for what.
constexpr int cancelSlot = 1, okSlot = 2, onlyOkSlot = 3;

}  // namespace

void UIMessageBox::Show(const std::string& caption, const std::string& messageBoxText, MessageBoxButton boxButton, Result result) {
    resultCall = std::move(result);
    UIManager& views = *UIManager::instance();
    views.ShowUINoAsync(UIName, UIAssetBundle, GameLayer::MASK, true);
    Ref<SceneObject> box = views.GetUI(UIName);
    if (!box) return;
    UIManager::SetChildUIText(box.Get(), "txtCaption", caption);
    UIManager::SetChildUIText(box.Get(), "txtMessageBoxText", messageBoxText);
    for (int slot = 0; slot < BTN_COUNT; ++slot) {
        Ref<SceneObject> button = box->Place().Find("btn" + std::to_string(slot));
        btnSet[slot] = button ? button->GetComponent<Button>() : nullptr;
        // The view may still show the buttons of an earlier box, so all are hidden before the
        // needed ones are switched on.
        if (button) button->SetActive(false);
    }
    box->Place().MoveToLast();
    if (boxButton == MessageBoxButton::OKCancel) {
        SetButtonActive(cancelSlot, MessageBoxButton::Cancel);
        SetButtonActive(okSlot, MessageBoxButton::OK);
    } else if (boxButton == MessageBoxButton::OK) {
        SetButtonActive(onlyOkSlot, MessageBoxButton::OK);
    }
}

void UIMessageBox::SetButtonActive(int slot, MessageBoxButton boxButton) {
    Ref<Button> button = btnSet[slot];
    if (!button) return;
    button->Owner().SetActive(true);
    button->onClick = [boxButton] {
        if (!resultCall) return;
        // A copy, because Close empties resultCall.
        Result result = resultCall;
        Close();  // first, as the answer may be the next box
        result(boxButton);
    };
}

void UIMessageBox::SetBtnText(MessageBoxButton boxButton, const std::string& okText, const std::string& cancelText) {
    // A lone OK has its own button, slot 3; the OK beside Cancel is slot 2.
    if (boxButton == MessageBoxButton::OK) return SetLabel(onlyOkSlot, okText);
    if (boxButton != MessageBoxButton::OKCancel) return;
    SetLabel(okSlot, okText);
    SetLabel(cancelSlot, cancelText);
}

void UIMessageBox::SetLabel(int slot, const std::string& text) {
    Ref<UILanguageText> label = btnSet[slot] ? btnSet[slot]->Owner().GetComponentInTree<UILanguageText>() : nullptr;
    if (label) label->ChangeLanguageText(text);
}

void UIMessageBox::Close() {
    UIManager::instance()->HideUI(UIName);
    for (Ref<Button>& button : btnSet) button = nullptr;
    resultCall = {};
}
