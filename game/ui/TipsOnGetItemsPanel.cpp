/*
 * Shows the awards held by AwardMgr in one or two centred rows. OnStart finds the parts, prepares
 * empty rows and starts the background; ShowUI later fills the rows and makes the view clickable.
 * A row keeps only a range of indices and reads the items from AwardMgr while filling, so that
 * data must last until then; OnDestroyed clears it. AwardBgAnimationEvent adds the timed cue to
 * the background's animation clip.
 */
#include "game/ui/TipsOnGetItemsPanel.h"

#include "engine/animation/AnimationPlayer.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "game/core/AudioCommon.h"
#include "game/core/CommonFuntion.h"
#include "game/core/Logger.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/ui/AwardMgr.h"
#include "game/ui/TipsOnGetItems.h"
#include "game/ui/UIManager.h"

namespace {

constexpr const char* itemBundle = "ui/items";
// A lower number is the better quality: 2 shines, 3 does not.
constexpr int firstPlainQuality = 3;  ///< better ones shine
constexpr float cueSeconds = 0.7f;    ///< of the background's animation

void FillItem(SceneObject& item, const AwardMgr::ItemInfor& info) {
    if (Ref<SceneObject> count = item.Place().Find("TextNum")) {
        UIManager::SetUIText(count.Get(), TipsOnGetItems::TransformNum(info.nNum));
        count->SetActive(info.nNum > 1);
    }
    UIManager::SetChildUIText(&item, "TextName", info.sName);
    UIManager::SetUIImage(item.Place().Find("Icon").Get(), itemBundle, info.sIcon);
    // An item without a table row keeps the frame and effect as they are in the prefab.
    if (const propItemData* row = ExcelData::Instance()->propItemDataDic.Find(info.propID)) {
        std::string picture = CommonFuntion::GetQualityFrameIconName(row->m_quality);
        if (Ref<SceneObject> frame = item.Place().Find("QualityIcon"); frame && !picture.empty()) {
            UIManager::SetUIImage(frame.Get(), itemBundle, picture);
            frame->SetActive(true);
        }
        Ref<SceneObject> effect = item.Place().Find("ItemAnimation");
        if (effect && row->m_quality < firstPlainQuality) effect->SetActive(true);
    }
    // Switched on last, when its texts and pictures are set.
    item.SetActive(true);
}

}  // namespace

void TipsOnGetItemsPanel::Describe(ClassDescription<TipsOnGetItemsPanel>& about) {
    about.Field("_maxNumEachLayer", &TipsOnGetItemsPanel::_maxNumEachLayer);
}

void TipsOnGetItemsPanel::OnStart() {
    _layoutView = Place().Find("LayoutView");
    _layoutTemp = Place().Find("LayoutView/LayoutTemp");
    _itemPrefab = Place().Find("ItemPrefab");
    Ref<SceneObject> confirm = Place().Find("ButtonOK");
    // The panel itself and its button get the same handler, so a click on either counts. One that
    // is missing or has no Button is skipped.
    for (const Ref<SceneObject>& object : {Ref<SceneObject>(&Owner()), confirm})
        if (Ref<Button> button = object ? object->GetComponent<Button>() : nullptr)
            button->onClick = [] { AwardMgr::instance()->OnClick(); };
    // Must come after _itemPrefab is found, since the constructor of a row already centres with
    // it.
    MakeRows();
    StartBackground();
}

void TipsOnGetItemsPanel::MakeRows() {
    _UIViewList.clear();
    if (!_layoutView || !_layoutTemp) return;
    int count = AwardMgr::instance()->TotalItemNum();
    if (count <= _maxNumEachLayer) {
        _UIViewList.emplace_back(*_layoutTemp, count, 0);
    } else {
        // The first row takes the odd item: 7 items with a maximum of 5 give 4 and 3, the second
        // row starting at index 4. There are never more than two rows, so the maximum decides
        // whether to split, not how long a row can get: 12 items give 6 and 6.
        int second = count / 2, first = count - second;
        _UIViewList.emplace_back(*_layoutTemp, first, 0);
        // The template is copied while no items have been added to it; Fill adds them only in
        // ShowUI.
        Ref<SceneObject> below = SceneObject::Instantiate(*_layoutTemp, &_layoutView->Place());
        _UIViewList.emplace_back(*below, second, first);
    }
    // Needs the final number of rows, so it comes after both are made.
    UIManager::SetVerticalLayoutGroupCenter(_layoutView.Get(), _layoutTemp.Get(), int(_UIViewList.size()));
}

void TipsOnGetItemsPanel::StartBackground() {
    Logger::Logs("播放动画", LogType::Default);
    Ref<SceneObject> background = Place().Find("BgAnimation");
    if (!background) return;
    background->SetActive(true);
    AudioSounds::AudioCommon::PlaySoundOnObj(background.Get());
}

void TipsOnGetItemsPanel::ShowUI() {
    // Sets the flag and reads its old value in one step, so a second call does not fill the rows
    // twice.
    if (std::exchange(_canShow, true)) return;
    for (const UIView& row : _UIViewList) row.Fill();
    if (Ref<SceneObject> view = UIManager::instance()->GetUI(AwardMgr::viewName))
        view->GetOrAddComponent<CanvasGroup>().SetInteractable(true);  // a click before would close it unseen
}

void TipsOnGetItemsPanel::OnDestroyed() {
    _canShow = false;
    AwardMgr::instance()->ClearMoudleData();
    _UIViewList.clear();
}

TipsOnGetItemsPanel::UIView::UIView(SceneObject& view, int itemNum, int startIdx)
    : view(&view), itemNum(itemNum), startIdx(startIdx) {
    // Centres for the planned number of items, before any of them exists.
    UIManager::SetHorizontalLayoutGroupCenter(&view, _itemPrefab.Get(), itemNum);
}

void TipsOnGetItemsPanel::UIView::Fill() const {
    if (!view || !_itemPrefab) return;
    // Counts in AwardMgr's indices, not within the row: a row of 3 that starts at 4 reads 4, 5 and
    // 6.
    for (int i = startIdx; i < startIdx + itemNum; ++i) {
        Ref<SceneObject> item = SceneObject::Instantiate(*_itemPrefab, &view->Place());
        // Clears any offset, and below any scale, that the copy brought from the prefab.
        item->Place().SetLocalPosition({});
        item->Place().SetLocalScale({1, 1, 1});
        if (const AwardMgr::ItemInfor* info = AwardMgr::instance()->GetItemInfor(i)) FillItem(*item, *info);
    }
}

void AwardBgAnimationEvent::Describe(ClassDescription<AwardBgAnimationEvent>& about) {
    about.Operation("FinishEnevt", &AwardBgAnimationEvent::FinishEnevt);
}

void AwardBgAnimationEvent::OnStart() {
    Ref<AnimationPlayer> player = GetComponent<AnimationPlayer>();
    // The cue's name has to match the operation registered in Describe, spelling included. Without
    // a player or a clip no cue is added.
    if (player && player->clip) player->AddEvent(player->clip->name, cueSeconds, "FinishEnevt");
}
