#include "game/shop/ChapterManager.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

namespace {

int Number(const std::string& text) { return int(ParseInt(text).value_or(0)); }

LootPool ReadPool(const std::string& text) {
    LootPool pool;
    for (const std::string& entry : Split(text, ';')) {
        if (Trim(entry).empty()) continue;
        auto pieces = Split(entry, '#');
        auto& numbers = pool.emplace_back();
        for (size_t i = 0; i < std::min(pieces.size(), numbers.size()); ++i) numbers[i] = Number(pieces[i]);
    }
    return pool;
}

std::vector<int> ReadIds(const std::string& text) {
    std::vector<int> ids;
    for (const std::string& piece : Split(text, ';'))
        if (!Trim(piece).empty()) ids.push_back(Number(piece));
    return ids;
}

std::vector<Vector2> ReadPoints(const std::string& text) {
    std::vector<Vector2> points;
    for (const std::string& piece : Split(text, ';')) {
        auto numbers = Split(piece, '#');
        if (numbers.size() >= 2) points.push_back({float(Number(numbers[0])), float(Number(numbers[1]))});
    }
    return points;
}

std::shared_ptr<ChapterInfo> MakeChapter(int id, const chapterData& row) {
    ExcelData& tables = *ExcelData::Instance();
    auto chapter = std::make_shared<ChapterInfo>();
    chapter->chapterData = &row;
    chapter->chapterPVEData = tables.chapterPVEDataDic.Find(id);
    chapter->levelId = ReadIds(row.m_levelId);
    chapter->coordinate = ReadPoints(row.m_coordinate);
    if (const chapterPVEData* more = chapter->chapterPVEData) {
        const int loot[] = {more->m_chapterLootIdLV1, more->m_chapterLootIdLV2, more->m_chapterLootIdLV3};
        for (int i = 0; i < 3; ++i) {
            chapter->lootData[i] = tables.lootDataDic.Find(loot[i]);
            if (chapter->lootData[i]) chapter->lootGlobalPoolList[i] = ReadPool(chapter->lootData[i]->m_LootGlobalPool);
        }
    }
    return chapter;
}

std::shared_ptr<StageInfo> MakeStage(int id, const stageData& row) {
    ExcelData& tables = *ExcelData::Instance();
    auto stage = std::make_shared<StageInfo>();
    stage->stageData = &row;
    stage->stagePVEData = tables.stagePVEDataDic.Find(id);
    stage->stageTaskData = tables.stageTaskDataDic.Find(id);
    if (const stageTaskData* tasks = stage->stageTaskData)
        for (int task : {tasks->m_LevelTaskId01, tasks->m_LevelTaskId02, tasks->m_LevelTaskId03}) {
            if (auto found = tables.taskDataDic.Find(task)) stage->taskData.push_back(found);
            if (auto found = tables.taskRewardDataDic.Find(task)) stage->taskRewardData.push_back(found);
        }
    int loot = stage->stagePVEData ? stage->stagePVEData->m_LevelLootId : -1;
    if (loot != -1 && loot != 0) stage->lootData = tables.lootDataDic.Find(loot);
    if (stage->lootData) stage->lootGlobalPoolList = ReadPool(stage->lootData->m_LootGlobalPool);
    stage->autodromeMapData = tables.AutodromeMapDataDic.Find(row.m_MapId);
    return stage;
}

template <class Map>
std::vector<int> Keys(const Map& map) {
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

void ChapterInfo::Describe(ClassDescription<ChapterInfo>& about) {
    about.ForScripts();
    about.State("levelId", &ChapterInfo::levelId);
    about.State("coordinate", &ChapterInfo::coordinate);
    about.State("unlock", &ChapterInfo::unlock);
    about.State("finish", &ChapterInfo::finish);
    about.State("prize", &ChapterInfo::prize);
}

int StageInfo::StageId() const { return stageData->m_id; }

void StageInfo::Describe(ClassDescription<StageInfo>& about) {
    about.ForScripts();
    about.Property("StageId", &StageInfo::StageId);
    about.State("star", &StageInfo::star);
    about.State("unlock", &StageInfo::unlock);
    about.State("refresh_Time", &StageInfo::refresh_Time);
    about.State("challenge_num", &StageInfo::challenge_num);
    about.State("task1Star", &StageInfo::task1Star);
    about.State("task2Star", &StageInfo::task2Star);
    about.State("task3Star", &StageInfo::task3Star);
}

void ChapterManager::Describe(ClassDescription<ChapterManager>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.Operation("LoadData", &ChapterManager::LoadData);
    about.StaticOperation("GetChapterInfo", &ChapterManager::GetChapterInfo);
    about.StaticOperation("GetStageInfo", &ChapterManager::GetStageInfo);
    about.Operation("ChapterIds", &ChapterManager::ChapterIds);
    about.Operation("StageIds", &ChapterManager::StageIds);
    about.Operation("GetChapterIdByStageId", &ChapterManager::GetChapterIdByStageId);
    about.Operation("LastStageId", &ChapterManager::LastStageId);
    about.Operation("GetChapterOrder", &ChapterManager::GetChapterOrder);
    about.Operation("GetStageOrder", &ChapterManager::GetStageOrder);
    about.Operation("IsCanotGetPrize", &ChapterManager::IsCanotGetPrize);
    about.State("PVECompleteState", &ChapterManager::PVECompleteState);
    about.State("CurRaceMode", &ChapterManager::CurRaceMode);
    about.State("ChapterId", &ChapterManager::ChapterId);
}

void ChapterManager::LoadData() {
    for (auto& [id, row] : ExcelData::Instance()->chapterDataDic) chapterInfoDic.Set(id, MakeChapter(id, row));
    for (auto& [id, row] : ExcelData::Instance()->stageDataDic) {
        if (CurrentStage == 0) CurrentStage = id;
        stageInfoDic.Set(id, MakeStage(id, row));
    }
}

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

int ChapterManager::GetChapterIdByStageId(int _stageId) const {
    for (auto& [id, chapter] : chapterInfoDic)
        if (PlaceIn(chapter->levelId, _stageId) > 0) return id;
    return -1;
}

int ChapterManager::LastStageId() const {
    int last = -1;
    for (auto& [id, stage] : stageInfoDic)
        if (!stage->stageData->m_isStandalone) last = id;
    return last;
}

int ChapterManager::GetChapterOrder(int _cId) const { return PlaceIn(ChapterIds(), _cId); }

int ChapterManager::GetStageOrder(int _cId, int _sId) const {
    auto chapter = GetChapterInfo(_cId);
    return chapter ? PlaceIn(chapter->levelId, _sId) : -1;
}

bool ChapterManager::IsCanotGetPrize(uint32_t index) const {
    auto chapter = GetChapterInfo(CurrentChapter);
    return index >= 1 && index <= 32 && chapter && !(uint32_t(chapter->prize) >> (index - 1) & 1);
}
