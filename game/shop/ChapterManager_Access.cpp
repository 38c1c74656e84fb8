// What the campaign gives and where, and what its views call.
#include "engine/base/Text.h"
#include "engine/render/Graphics.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GlobalStrings.h"
#include "game/core/SceneChange.h"
#include "game/race/RaceMode.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/ExcelData.h"
#include "game/tables/Phrasebook.h"
#include "game/tables/TableRows.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

namespace {

constexpr int carItem = 2;  ///< m_tableType of items that stand for a car

// The sign is tested before the cast, because -1 would otherwise turn into the largest unsigned
// number and could equal a car's id.
bool IsCar(const propItemData& item, uint32_t car) { return item.m_tableId >= 0 && uint32_t(item.m_tableId) == car; }

void AddChannel(AccessChannels& to, uint32_t item, std::string text, std::string error, std::function<void()> go) {
    auto channel = std::make_shared<AccessChannel>();
    channel->itemId = item;
    channel->accessDes = std::move(text);
    channel->error = std::move(error);
    // A way with an error gets no action, so the delegate is set only on ways that can be taken.
    if (channel->error.empty()) channel->accessItemDelegate = [go](uint32_t, std::shared_ptr<AccessChannel>) { go(); };
    to.push_back(std::move(channel));
}

/// Numbers as they stand in texts: "1-3".
std::string PlaceText(int chapter, int stage) { return ToText(chapter) + "-" + ToText(stage); }

}  // namespace

// Goes from the car to its item row, from there to a reward that holds the item in either of two
// columns, and then checks that the reward's id is one of the stage's three tasks. If several item
// rows or several rewards match, the last one counts.
int ChapterManager::StageFirstPrize(const StageInfo& _sInfos, uint32_t _itemId) const {
    const propItemData* item = nullptr;
    for (auto& [id, row] : ExcelData::Instance()->propItemDataDic)
        if (IsCar(row, _itemId)) item = &row;
    if (!item || !_sInfos.stageTaskData) return -1;
    int task = -1;
    for (const taskRewardData* reward : _sInfos.taskRewardData)
        if (reward->m_TaskRewardItemId01 == item->m_id || reward->m_TaskRewardItemId02 == item->m_id)
            task = reward->m_id;
    const stageTaskData& tasks = *_sInfos.stageTaskData;
    // -1 means that no reward matched; it is ruled out first so that a task column holding -1
    // can't pass for a match.
    bool isHere =
        task != -1 && (task == tasks.m_LevelTaskId01 || task == tasks.m_LevelTaskId02 || task == tasks.m_LevelTaskId03);
    return isHere ? _sInfos.StageId() : -1;
}

// Adds one way at most: the first stage in chapter order whose rewards hold the car ends the
// search.
void ChapterManager::FirstSuccessAccess(AccessChannels& _accessChannels, uint32_t _itemId) {
    std::string error;
    for (auto& [chapterId, chapter] : chapterInfoDic) {
        if (chapter->unlock == 0) error = "该章节尚未解锁";
        for (size_t place = 0; place < chapter->levelId.size(); ++place) {
            auto stage = GetStageInfo(chapter->levelId[place]);
            if (!stage || StageFirstPrize(*stage, _itemId) == -1) continue;
            int chapterNumber = GetChapterOrder(chapterId), stageId = chapter->levelId[place];
            // Names the stage just before this one: if the third stage of chapter 1 is closed, the
            // text says "1-2". The test of place keeps the index from going below the list's
            // start. A chapter whose unlock is still 5 adds neither this reason nor the one above.
            if (chapter->unlock == 1 && place > 0 && stage->unlock != 1 && error.empty())
                error =
                    "需完成前置关卡" + PlaceText(chapterNumber, GetStageOrder(chapterId, chapter->levelId[place - 1]));
            std::string text =
                Phrasebook::Say("第%1关卡首次通关奖励", {PlaceText(chapterNumber, GetStageOrder(chapterId, stageId))});
            // The ids are copied into the action, which runs after the loop's variables are gone.
            // It sets the chapter, stage and state before it calls the panel, so they already hold
            // when the script's method runs.
            return AddChannel(_accessChannels, _itemId, text, error, [id = chapterId, stageId] {
                instance()->ChapterId = id;
                CurrentStage = stageId;
                instance()->PVECompleteState = PVECompleteState::ePVEFail;
                LuaManager::CallMethod("GaragePanel", "OnAccessBtnClick");
            });
        }
    }
}

// Besides answering, a match stores the chapter's id in the static NewChapterId, so even a mere
// question changes shared state. The index counts boxes from 0, and one outside the list gives
// false.
bool ChapterManager::BoxPrize(const ChapterInfo& _cInfos, int _index, uint32_t _itemId) const {
    if (_index < 0 || _index >= int(_cInfos.lootGlobalPoolList.size())) return false;
    for (auto& entry : _cInfos.lootGlobalPoolList[_index]) {
        // ReadPool fills each entry up to three numbers, so the first one exists. An entry of -1
        // names no item and is skipped without a lookup, as is an id that the item table lacks.
        const propItemData* item = entry[0] == -1 ? nullptr : ExcelData::Instance()->propItemDataDic.Find(entry[0]);
        if (!item || item->m_tableType != carItem || !IsCar(*item, _itemId)) continue;
        NewChapterId = _cInfos.chapterData->m_id;
        return true;
    }
    return false;
}

// Looks through the boxes chapter by chapter and stops at the first that holds the car, so it adds
// one way at most.
void ChapterManager::ChapterGiftBoxAccess(AccessChannels& _accessChannels, uint32_t _itemId) {
    std::string error;
    for (auto& [chapterId, chapter] : chapterInfoDic) {
        if (chapter->unlock == 0) error = "此章节尚未解锁！";
        for (int box = 0; box < 3; ++box) {
            if (!BoxPrize(*chapter, box, _itemId)) continue;
            // Boxes count from 0 in the code but from 1 in the text, so box 1 is shown as 2.
            std::string text =
                Phrasebook::Say("第%1章节第%2个礼包奖励", {ToText(GetChapterOrder(chapterId)), ToText(box + 1)});
            return AddChannel(_accessChannels, _itemId, text, error, [id = chapterId] {
                instance()->ChapterId = id;
                LuaManager::CallMethod("GaragePanel", "OnAccessBtnClick");
            });
        }
    }
}

// --- for the campaign's views ---------------------------------------------------------------------------------------

std::vector<const stringUIData*> ChapterManager::StringUIData() const {
    std::vector<const stringUIData*> rows;
    // The pointers lead into the table itself, so they are good only as long as its rows stay in
    // place.
    for (auto& [id, row] : ExcelData::Instance()->stringUIDataDic)
        if (row.m_stringTag.starts_with("char_pve_")) rows.push_back(&row);
    return rows;
}

std::string ChapterManager::SplitString(const std::string& _str) {
    auto words = Split(_str, ' ');
    // Exactly two words are kept, which makes both indexes below valid: a single word leaves the
    // second part empty, and a third word is dropped.
    words.resize(2);
    return "<color=#77d2fd>" + words[0] + "</color> <color=#ffffff><b>" + words[1] + "</b></color>";
}

void ChapterManager::DestroyChildObject(SceneObject* go) {
    // The test of go stands in the loop's condition, so a null object ends it at once. The index
    // moves up by one each time, so every child is reached only as long as Destroy leaves the list
    // of children unchanged during the loop.
    for (int child = 0; go && child < go->Place().ChildCount(); ++child) go->Place().Child(child).Owner().Destroy();
}

int ChapterManager::ScreenWidth() const { return int(Graphics::ScreenSize().x); }
int ChapterManager::ScreenHeight() const { return int(Graphics::ScreenSize().y); }

void ChapterManager::SetRectTransSize(SceneObject* rt, float width, float height) {
    // Null objects and those without a rectangular transform are left alone, because Rect is asked
    // for only after IsRect has agreed.
    if (rt && rt->Place().IsRect()) rt->Rect().SetSize({width, height});
}

void ChapterManager::StartAgainPVE() { LuaManager::CallMethod("StageResultPanel", "GameAgain"); }

void ChapterManager::ReturnChapter() {
    UIManager::instance()->DestroyUI("StageResultPanel");
    SceneChange::LoadScene(DravikSceneConfig::GARAGE_02);
    RaceMode::instance()->RequestQuitRace();
}
