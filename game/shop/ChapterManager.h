// The campaign: chapters, their stages, and where the player stands in it. The server's messages write the player's part
// of it.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/tables/TableNames.h"

enum class EnumRaceMode { eNone = 0, ePVP = 1, ePVE = 2 };
enum class PVECompleteState { eNone, ePVEStart, ePVESuccess, ePVEFail, ePVEFinish, ePVEEnd };

/// Item and two numbers that only scripts read; missing ones are 0.
using LootPool = std::vector<std::array<int, 3>>;

struct ChapterInfo {
    static void Describe(ClassDescription<ChapterInfo>& about);

    const ::chapterData* chapterData = nullptr;
    const ::chapterPVEData* chapterPVEData = nullptr;
    std::vector<int> levelId;  ///< its stages
    std::vector<Vector2> coordinate;
    int unlock = 5;  ///< 0 locked, 1 unlocked; 5 until the server told
    int finish = 0;
    int prize = 0;  ///< bits of the prizes taken
    std::array<const ::lootData*, 3> lootData{};
    std::array<LootPool, 3> lootGlobalPoolList;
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
    bool IsCanotGetPrize(uint32_t index) const;

    static inline OrderedMap<int, std::shared_ptr<ChapterInfo>> chapterInfoDic;
    static inline OrderedMap<int, std::shared_ptr<StageInfo>> stageInfoDic;
    static inline int CurrentChapter = 0, CurrentStage = 0, StageId = 0, NewChapterId = 0;
    static inline bool IsTeamMode = false;
    static inline float FinishTime = 0;  ///< ms
    static inline bool IsFinishTaskOne = true;

    ::PVECompleteState PVECompleteState = ::PVECompleteState::eNone;
    EnumRaceMode CurRaceMode = EnumRaceMode::eNone;
    std::array<int, 3> BoxState{};
    int ChapterId = 0;
};
