/*
 * Fills a view with up to three gained items and connects its button. ShowTips lets a batch
 * through only if none is showing; Show stores the callbacks, clears the slots and fills them; End
 * runs the chosen callback and then hides the view. All state is static, so there is one pair of
 * callbacks at a time.
 */
#include "game/ui/TipsOnGetItems.h"

#include "engine/base/Text.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "game/tables/Phrasebook.h"
#include "game/ui/UIManager.h"

namespace {

constexpr size_t slotCount = 3;
constexpr float narrowing = 120;  ///< units on each side of a single item

/// One item stands in the middle, two at the sides.
std::vector<const char*> SlotsFor(size_t itemCount) {
    if (itemCount == 1) return {"Item2"};
    if (itemCount == 2) return {"Item1", "Item3"};
    // Also the answer for none and for more than three, so callers must limit their loop by both
    // counts.
    return {"Item1", "Item2", "Item3"};
}

}  // namespace

void TipsOnGetItems::ShowTips(const std::vector<ItemInfor>& items, Delegate<> okCallback, Delegate<> closeCallback) {
    if (IsShowing()) return;
    // Should the view fail to appear, this flag alone does not block later tips, because IsShowing
    // also wants an active view.
    isShowing = true;
    Show(items, std::move(okCallback), std::move(closeCallback));
}

/// A scene change closes the view without anybody pressing its button.
bool TipsOnGetItems::IsShowing() {
    Ref<SceneObject> view = UIManager::instance()->GetUI(viewName);
    return isShowing && view && view->IsActiveSelf();
}

void TipsOnGetItems::Show(const std::vector<ItemInfor>& items, Delegate<> okCallback, Delegate<> closeCallback) {
    OKCallBack = std::move(okCallback);
    CancelCallBack = std::move(closeCallback);
    UIManager::instance()->ShowUINoAsync(viewName, "ui/common", GameLayer::MASK, true);
    Ref<SceneObject> view = UIManager::instance()->GetUI(viewName);
    if (!view) return;

    // The view may still show a former batch: two items after a single one would otherwise leave
    // Item2 on.
    for (const char* slot : SlotsFor(slotCount))
        if (Ref<SceneObject> item = view->Place().Find(slot)) item->SetActive(false);
    std::vector<const char*> slots = SlotsFor(items.size());
    if (Ref<SceneObject> background = view->Place().Find("ImgBG")) {
        // Set to 0 for other counts, which widens the background again after a single item.
        float inset = items.size() == 1 ? narrowing : 0;
        background->Rect().SetOffsetMin({inset, 0});
        background->Rect().SetOffsetMax({-inset, 0});
    }
    for (size_t i = 0; i < std::min(items.size(), slots.size()); ++i) {
        Ref<SceneObject> item = view->Place().Find(slots[i]);
        if (!item) continue;
        item->SetActive(true);
        SetItemInfo(*item, items[i].sName, items[i].sIcon, items[i].nNum);
    }
    if (Ref<Button> button = UIManager::FindChild<Button>(view.Get(), "ButtonOK")) button->onClick = OnOkCallBack;
}

void TipsOnGetItems::SetItemInfo(SceneObject& item, const std::string& name, const std::string& icon, int num) {
    if (Ref<SceneObject> count = item.Place().Find("TextNum")) {
        UIManager::SetUIText(count.Get(), TransformNum(num));
        // A single item shows no count here, though the name below still carries the number.
        count->SetActive(num > 1);
    }
    UIManager::SetChildUIText(&item, "TextName", Phrasebook::Say("%1X%2", {name, ToText(num)}));
    if (Ref<SceneObject> picture = item.Place().Find("Icon")) UIManager::SetUIImage(picture.Get(), "ui/items", icon);
}

std::string TipsOnGetItems::TransformNum(int num) { return num % 10000 < 1 ? ToText(num / 10000) + "万" : ToText(num); }

void TipsOnGetItems::OnOkCallBack() { End(OKCallBack); }
void TipsOnGetItems::OnCloseCallBack() { End(CancelCallBack); }

void TipsOnGetItems::End(const Delegate<>& callback) {
    // The parameter refers to a static member that the called code could replace, so a copy is
    // what runs.
    Delegate<> called = callback;
    // The flag is still set here, so while the view is active a ShowTips from within the callback
    // is ignored.
    called();
    UIManager::instance()->HideUI(viewName);
    isShowing = false;
}
