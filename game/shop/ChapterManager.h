// The campaign: chapters, their stages, and where the player stands in it. The server's messages write the player's part
// of it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/shop/AccessChannel.h"
#include "game/tables/TableNames.h"

enum class EnumRaceMode { eNone = 0, ePVP = 1, ePVE = 2 };
enum class PVECompleteState { eNone, ePVEStart, ePVESuccess, ePVEFail, ePVEFinish, ePVEEnd };

/// Always three numbers each: a row of the item table, or -1, and two that only scripts read.
using LootPool = std::vector<std::vector<int>>;

struct ChapterInfo {
    static void Describe(ClassDescription<ChapterInfo>& about);

    const ::chapterData* chapterData = nullptr;
    const ::chapterPVEData* chapterPVEData = nullptr;
    std::vector<int> levelId;  ///< its stages
    std::vector<Vector2> coordinate;
    int unlock = 5;  ///< 0 locked, 1 unlocked; 5 until the server told
    int finish = 0;
    int prize = 0;  ///< bits 0 to 2: a box that can be opened; 3 to 5: one that was
    std::vector<const ::lootData*> lootData{3};
    std::vector<LootPool> lootGlobalPoolList{3};  ///< of the three boxes
    LootPool lootSinglePoolList;                  ///< scripts' own
};

class StageInfo {
public:
    static void Describe(ClassDescription<StageInfo>& about);
    int StageId() const;
    const ::stageData& StageData() const { return *stageData; }

    const ::stageData* stageData = nullptr;
    const ::stagePVEData* stagePVEData = nullptr;
    const ::stageTaskData* stageTaskData = nullptr;
    int star = 0, unlock = 0, refresh_Time = 0, challenge_num = 0;
    bool task1Star = false, task2Star = false, task3Star = false;
    std::vector<const ::taskData*> taskData;
    std::vector<const ::taskRewardData*> taskRewardData;
    const ::lootData* lootData = nullptr;
    LootPool lootGlobalPoolList;
    LootPool lootSinglePoolList;  ///< scripts' own
    const ::AutodromeMapData* autodromeMapData = nullptr;
};

class ChapterManager final : public Singleton<ChapterManager> {
public:
    static void Describe(ClassDescription<ChapterManager>& about);

    void LoadData();  ///< once, when the tables are there
    static void ClearPVEData();
    static std::shared_ptr<ChapterInfo> GetChapterInfo(int nChapterId);
    static std::shared_ptr<StageInfo> GetStageInfo(int nStageId);
    std::vector<int> ChapterIds() const;
    std::vector<int> StageIds() const;
    int GetChapterIdByStageId(int _stageId) const;  ///< -1 for none
    int LastStageId() const;                        ///< of those that belong to the campaign
    int GetChapterOrder(int _cId) const;            ///< from 1; -1 for none
    int GetStageOrder(int _cId, int _sId) const;    ///< from 1; -1 for none
    bool IsCanotGetPrize(uint32_t index) const;     ///< whether that bit of the current chapter's prizes is off, from 1

    // how to get a car
    void FirstSuccessAccess(AccessChannels& _accessChannels, uint32_t _itemId);    ///< the stage that gives it
    void ChapterGiftBoxAccess(AccessChannels& _accessChannels, uint32_t _itemId);  ///< the box
    int StageFirstPrize(const StageInfo& _sInfos, uint32_t _itemId) const;         ///< its id; -1 when it isn't there
    bool BoxPrize(const ChapterInfo& _cInfos, int _index, uint32_t _itemId) const;

    // for the campaign's views
    std::vector<const stringUIData*> StringUIData() const;
    static std::string SplitString(const std::string& _str);  ///< two words in two colours
    static void DestroyChildObject(SceneObject* go);
    int ScreenWidth() const;
    int ScreenHeight() const;
    static void SetRectTransSize(SceneObject* rt, float width, float height);
    void StartAgainPVE();
    static void ReturnChapter();

    static inline OrderedMap<int, std::shared_ptr<ChapterInfo>> chapterInfoDic;
    static inline OrderedMap<int, std::shared_ptr<StageInfo>> stageInfoDic;
    static inline int CurrentChapter = 0, CurrentStage = 0, StageId = 0, NewChapterId = 0;
    static inline bool IsTeamMode = false;
    static inline float FinishTime = 0;  ///< ms
    static inline bool IsFinishTaskOne = true;

    ::PVECompleteState PVECompleteState = ::PVECompleteState::eNone;
    EnumRaceMode CurRaceMode = EnumRaceMode::eNone;
    std::vector<int> BoxState = std::vector<int>(3);  ///< scripts' own
    int ChapterId = 0;                                ///< which one the view of chapters is to open
};
