/*
 * Joins the campaign's table rows into chapter and stage records and answers questions about their
 * order from them. LoadData fills two static maps, turning the tables' texts into lists of numbers
 * on the way, and the lookups below read those maps, so they find nothing until it has run.
 * Records are handed out as shared pointers, so a change made through one is seen by all who hold
 * the same record. They point into ExcelData's rows, which must therefore stay where they are. The
 * Describe methods open the records and the manager to scripts.
 */
#include "game/shop/ChapterManager.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/RectTransform.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

namespace {

/// Groups of numbers, "1#2;3#4"; one that can't be read is named and left out.
std::vector<std::vector<int>> ReadGroups(const std::string& text, size_t mostNumbers, const std::string& where) {
    std::vector<std::vector<int>> groups;
    for (const std::string& group : Split(text, ';')) {
        // Blank groups, such as the one after a closing ";", are dropped without a message. Each
        // group that is kept therefore holds at least one number, which ReadStages relies on when
        // it takes the front.
        if (Trim(group).empty()) continue;
        std::vector<int> numbers;
        // A piece that isn't a number stretches the list past the limit, so one size test below
        // catches both bad text and too many numbers. With a limit of 2, "1#x" grows to 3 entries
        // and "1#2#3" has 3 as well; both are logged and left out.
        for (const std::string& piece : Split(group, '#'))
            if (auto number = ParseInt(Trim(piece))) numbers.push_back(int(*number));
            else numbers.resize(mostNumbers + 1);
        if (numbers.size() <= mostNumbers) groups.push_back(std::move(numbers));
        else Log::Error(where + ": \"" + group + "\" can't be read");
    }
    return groups;
}

LootPool ReadPool(const lootData& row) {
    LootPool pool = ReadGroups(row.m_LootGlobalPool, 3, "lootData " + ToText(row.m_id));
    // Short entries are filled up with zeros, so readers can index all three: "7#1" becomes 7, 1,
    // 0.
    for (auto& entry : pool) entry.resize(3);
    return pool;
}

// A limit of one number per group means that stages are parted by ";" alone. "11;12#13;14" gives
// 11 and 14, and the middle group is logged.
std::vector<int> ReadStages(const chapterData& row) {
    std::vector<int> ids;
    for (auto& group : ReadGroups(row.m_levelId, 1, "chapterData " + ToText(row.m_id))) ids.push_back(group.front());
    return ids;
}

std::vector<Vector2> ReadPoints(const chapterData& row) {
    std::vector<Vector2> points;
    for (auto& group : ReadGroups(row.m_coordinate, 2, "chapterData " + ToText(row.m_id))) {
        // A group with one number gets 0 as its second: "120#-40;300" gives the points (120, -40)
        // and (300, 0).
        group.resize(2);
        points.push_back({float(group[0]), float(group[1])});
    }
    return points;
}

// Without a PVE row the chapter is still made; its three loot rows stay null and its three pools
// empty. The player's part keeps the defaults until something writes it.
std::shared_ptr<ChapterInfo> MakeChapter(int id, const chapterData& row) {
    ExcelData& tables = *ExcelData::Instance();
    auto chapter = std::make_shared<ChapterInfo>();
    chapter->chapterData = &row;
    chapter->chapterPVEData = tables.chapterPVEDataDic.Find(id);
    chapter->levelId = ReadStages(row);
    chapter->coordinate = ReadPoints(row);
    if (const chapterPVEData* more = chapter->chapterPVEData) {
        const int loot[] = {more->m_chapterLootIdLV1, more->m_chapterLootIdLV2, more->m_chapterLootIdLV3};
        for (int i = 0; i < 3; ++i) {
            // The index stays that of the box even if an earlier loot row is missing, so a gap is
            // a null and never shifts the later boxes.
            chapter->lootData[i] = tables.lootDataDic.Find(loot[i]);
            if (chapter->lootData[i]) chapter->lootGlobalPoolList[i] = ReadPool(*chapter->lootData[i]);
        }
    }
    return chapter;
}

// Needs only the stage row itself. Each of the other rows may be missing, which leaves its pointer
// null or its list empty, so readers must test them.
std::shared_ptr<StageInfo> MakeStage(int id, const stageData& row) {
    ExcelData& tables = *ExcelData::Instance();
    auto stage = std::make_shared<StageInfo>();
    stage->stageData = &row;
    stage->stagePVEData = tables.stagePVEDataDic.Find(id);
    stage->stageTaskData = tables.stageTaskDataDic.Find(id);
    if (const stageTaskData* tasks = stage->stageTaskData)
        for (int task : {tasks->m_LevelTaskId01, tasks->m_LevelTaskId02, tasks->m_LevelTaskId03}) {
            // Only rows that exist are added, so both lists can be shorter than three and a
            // position in them doesn't tell which task it was. If the second task has no reward
            // row, the third task's reward lies at index 1 while its task row may lie at index 2.
            if (auto found = tables.taskDataDic.Find(task)) stage->taskData.push_back(found);
            if (auto found = tables.taskRewardDataDic.Find(task)) stage->taskRewardData.push_back(found);
        }
    // A missing PVE row is treated like a loot id of -1; neither -1 nor 0 is looked up.
    int loot = stage->stagePVEData ? stage->stagePVEData->m_LevelLootId : -1;
    if (loot != -1 && loot != 0) stage->lootData = tables.lootDataDic.Find(loot);
    if (stage->lootData) stage->lootGlobalPoolList = ReadPool(*stage->lootData);
    stage->autodromeMapData = tables.AutodromeMapDataDic.Find(row.m_MapId);
    return stage;
}

template <class Map>
std::vector<int> Keys(const Map& map) {
    // The keys are copied in the map's order, so the list doesn't follow later changes to the map.
    std::vector<int> keys;
    for (auto& [key, value] : map) keys.push_back(key);
    return keys;
}

/// From 1; -1 when it is not there.
int PlaceIn(const std::vector<int>& ids, int id) {
    auto found = std::find(ids.begin(), ids.end(), id);
    return found == ids.end() ? -1 : int(found - ids.begin()) + 1;
}

}  // namespace

// Rows and lists of rows; scripts can't change whose they are.
#define ROW(type, name) about.Property(#name, [](type& info) { return info.name; })

void ChapterInfo::Describe(ClassDescription<ChapterInfo>& about) {
    about.ForScripts();
    ROW(ChapterInfo, chapterData);
    ROW(ChapterInfo, chapterPVEData);
    about.State("levelId", &ChapterInfo::levelId);
    about.State("coordinate", &ChapterInfo::coordinate);
    about.State("unlock", &ChapterInfo::unlock);
    about.State("finish", &ChapterInfo::finish);
    about.State("prize", &ChapterInfo::prize);
    ROW(ChapterInfo, lootData);
    about.State("lootGlobalPoolList", &ChapterInfo::lootGlobalPoolList);
    about.State("lootSinglePoolList", &ChapterInfo::lootSinglePoolList);
}

int StageInfo::StageId() const { return stageData->m_id; }

void StageInfo::Describe(ClassDescription<StageInfo>& about) {
    about.ForScripts();
    about.Property("StageId", &StageInfo::StageId);
    ROW(StageInfo, stageData);
    ROW(StageInfo, stagePVEData);
    ROW(StageInfo, stageTaskData);
    about.State("star", &StageInfo::star);
    about.State("unlock", &StageInfo::unlock);
    about.State("refresh_Time", &StageInfo::refresh_Time);
    about.State("challenge_num", &StageInfo::challenge_num);
    about.State("task1Star", &StageInfo::task1Star);
    about.State("task2Star", &StageInfo::task2Star);
    about.State("task3Star", &StageInfo::task3Star);
    ROW(StageInfo, taskData);
    ROW(StageInfo, taskRewardData);
    ROW(StageInfo, lootData);
    about.State("lootGlobalPoolList", &StageInfo::lootGlobalPoolList);
    about.State("lootSinglePoolList", &StageInfo::lootSinglePoolList);
    ROW(StageInfo, autodromeMapData);
}

#undef ROW

void ChapterManager::Describe(ClassDescription<ChapterManager>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.Operation("LoadData", &ChapterManager::LoadData);
    about.StaticOperation("ClearPVEData", &ChapterManager::ClearPVEData);
    about.StaticOperation("GetChapterInfo", &ChapterManager::GetChapterInfo);
    // Called without an id, the same name returns a copy of the whole map. The records in that
    // copy are still the shared ones.
    about.StaticOperation("GetChapterInfo", [] { return chapterInfoDic; });
    about.StaticVariable("chapterInfoDic", &ChapterManager::chapterInfoDic);
    about.StaticVariable("stageInfoDic", &ChapterManager::stageInfoDic);
    about.StaticOperation("GetStageInfo", &ChapterManager::GetStageInfo);
    about.Operation("ChapterIds", &ChapterManager::ChapterIds);
    about.Operation("StageIds", &ChapterManager::StageIds);
    about.Operation("GetChapterIdByStageId", &ChapterManager::GetChapterIdByStageId);
    about.Operation("LastStageId", &ChapterManager::LastStageId);
    about.Operation("GetChapterOrder", &ChapterManager::GetChapterOrder);
    about.Operation("GetStageOrder", &ChapterManager::GetStageOrder);
    about.Operation("IsCanotGetPrize", &ChapterManager::IsCanotGetPrize);
    about.Operation("FirstSuccessAccess", &ChapterManager::FirstSuccessAccess);
    about.Operation("ChapterGiftBoxAccess", &ChapterManager::ChapterGiftBoxAccess);
    about.Operation("StageFirstPrize", &ChapterManager::StageFirstPrize);
    about.Operation("BoxPrize", &ChapterManager::BoxPrize);
    about.Operation("StringUIData", &ChapterManager::StringUIData);
    about.StaticOperation("SplitString", &ChapterManager::SplitString);
    about.StaticOperation("DestroyChildObject", &ChapterManager::DestroyChildObject);
    about.Operation("ScreenWidth", &ChapterManager::ScreenWidth);
    about.Operation("ScreenHeight", &ChapterManager::ScreenHeight);
    about.StaticOperation("SetRectTransSize", &ChapterManager::SetRectTransSize);
    // Scripts may pass the transform instead of its object; this form hands its owner to the other
    // one.
    about.StaticOperation("SetRectTransSize", [](RectTransform& rt, float width, float height) {
        SetRectTransSize(&rt.Owner(), width, height);
    });
    about.Operation("StartAgainPVE", &ChapterManager::StartAgainPVE);
    about.StaticOperation("ReturnChapter", &ChapterManager::ReturnChapter);
    about.StaticVariable("CurrentChapter", &ChapterManager::CurrentChapter);
    about.StaticVariable("CurrentStage", &ChapterManager::CurrentStage);
    about.StaticVariable("StageId", &ChapterManager::StageId);
    about.StaticVariable("NewChapterId", &ChapterManager::NewChapterId);
    about.StaticVariable("IsTeamMode", &ChapterManager::IsTeamMode);
    about.StaticVariable("FinishTime", &ChapterManager::FinishTime);
    about.StaticVariable("IsFinishTaskOne", &ChapterManager::IsFinishTaskOne);
    about.State("BoxState", &ChapterManager::BoxState);
    about.State("PVECompleteState", &ChapterManager::PVECompleteState);
    about.State("CurRaceMode", &ChapterManager::CurRaceMode);
    about.State("ChapterId", &ChapterManager::ChapterId);
}

// Makes a new record for each row and sets it under the row's id. A second call thus replaces
// records and what the player had reached in them, though pointers taken earlier keep the old ones
// alive.
void ChapterManager::LoadData() {
    for (auto& [id, row] : ExcelData::Instance()->chapterDataDic) chapterInfoDic.Set(id, MakeChapter(id, row));
    for (auto& [id, row] : ExcelData::Instance()->stageDataDic) {
        // 0 stands for no stage chosen, so the first stage of the table becomes the current one. A
        // choice made before a reload is kept.
        if (CurrentStage == 0) CurrentStage = id;
        stageInfoDic.Set(id, MakeStage(id, row));
    }
}

// Clearing first removes ids that the tables no longer hold, since LoadData only sets entries.
// Afterwards progress is back at its defaults, such as 5 for a chapter's unlock and 0 for a
// stage's stars, while CurrentChapter, CurrentStage and the other static values stay as they were.
void ChapterManager::ClearPVEData() {
    chapterInfoDic.Clear();
    stageInfoDic.Clear();
    instance()->LoadData();
}

std::shared_ptr<ChapterInfo> ChapterManager::GetChapterInfo(int nChapterId) {
    auto chapter = chapterInfoDic.Find(nChapterId);
    return chapter ? *chapter : nullptr;
}

std::shared_ptr<StageInfo> ChapterManager::GetStageInfo(int nStageId) {
    auto stage = stageInfoDic.Find(nStageId);
    return stage ? *stage : nullptr;
}

std::vector<int> ChapterManager::ChapterIds() const { return Keys(chapterInfoDic); }
std::vector<int> ChapterManager::StageIds() const { return Keys(stageInfoDic); }

// Searches the stage lists of the chapters one by one, and the first chapter in map order that
// lists the stage wins.
int ChapterManager::GetChapterIdByStageId(int _stageId) const {
    for (auto& [id, chapter] : chapterInfoDic)
        if (PlaceIn(chapter->levelId, _stageId) > 0) return id;
    return -1;
}

int ChapterManager::LastStageId() const {
    int last = -1;
    // Takes the last match in map order, not the one that stands last in a chapter's list;
    // standalone stages are passed over, and -1 remains if there is no other.
    for (auto& [id, stage] : stageInfoDic)
        if (!stage->stageData->m_isStandalone) last = id;
    return last;
}

// Counts places, not ids: with the chapters 101, 102 and 105, the id 105 gives 3.
int ChapterManager::GetChapterOrder(int _cId) const { return PlaceIn(ChapterIds(), _cId); }

// The order is that of the chapter's own list, so for the stages 11, 12, 13 the id 12 gives 2. An
// unknown chapter gives -1, just like a stage it doesn't list.
int ChapterManager::GetStageOrder(int _cId, int _sId) const {
    auto chapter = GetChapterInfo(_cId);
    return chapter ? PlaceIn(chapter->levelId, _sId) : -1;
}

bool ChapterManager::IsCanotGetPrize(uint32_t index) const {
    auto chapter = GetChapterInfo(CurrentChapter);
    // The range keeps the shift between 0 and 31, as a shift by 32 or more is undefined. With
    // prize 9, bits 0 and 3 are on, so index 1 and 4 give false and index 2 gives true. An index
    // out of range or a missing current chapter also gives false, so false alone doesn't prove
    // that the bit is on.
    return index >= 1 && index <= 32 && chapter && !(uint32_t(chapter->prize) >> (index - 1) & 1);
}
