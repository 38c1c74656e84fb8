// Chapters and stages as the tables tell them, the ways to a car that lead there, and what is said around a stage.
#include <algorithm>

#include "engine/scene/Time.h"
#include "engine/ui/Text.h"
#include "game/player/RacePlayerManager.h"
#include "game/race/PVEDialogModule.h"
#include "game/race/PVEDialogView.h"
#include "game/race/TaskModule.h"
#include "game/shop/AccessItemsModule.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "tests/game/RaceGame.h"

namespace {

// Builds a small campaign in the shared tables and checks what the chapter, task and dialogue
// modules make of it, then does the same with stages in running races. For the Chapters tests,
// Kept empties a table and later gives it back, Row() adds rows under their ids, and LoadData()
// turns them into the static chapter and stage info. The RaceGame tests wait for a running race
// first, then change the dialogue or the stage and run frames until the race status they expect
// comes. Singletons, static maps and tables are shared by all of them, so a test has to put back
// what it changes there.
template <class Map>
auto& Row(Map& map, int id) {
    map.Add(id, {});
    auto& row = *map.Find(id);
    row.m_id = id;
    return row;
}

/// The tables outlive every test: this gives one back as it was.
template <class Map>
struct Kept {
    // The copy is made in the initializer list, before the body clears the table. The other way
    // round an empty table would be given back.
    explicit Kept(Map& table) : table(table), before(table) { table.Clear(); }
    ~Kept() { table = std::move(before); }
    // The ampersand belongs to the first name alone: table refers to the shared one, before is a
    // copy of its own.
    Map &table, before;
};

/// Two chapters of two stages; the car 77 waits in the second one of each, and in a box.
struct Chapters : testing::Test {
    // The members below are initialized before this body, so the tables are already empty and the
    // listener already hears what LoadData() reports.
    Chapters() {
        Clear();
        for (int chapter : {1, 2}) {
            auto& row = Row(tables.chapterDataDic, chapter);
            // Chapter 1 has an empty cell and one that is no number beside its two stages; chapter
            // 2 names a stage 99 that gets no row.
            row.m_levelId = chapter == 1 ? "11;12;;x" : "21;22;99";
            // Both chapters share this text, so its last place, with three numbers, is reported
            // twice.
            row.m_coordinate = "10#20;30;1#2#3";
            // The loot row has the chapter's number and sits in the second box, which is index 1
            // in the loaded list.
            Row(tables.chapterPVEDataDic, chapter).m_chapterLootIdLV2 = chapter;
            for (int stage : {chapter * 10 + 1, chapter * 10 + 2}) {
                Row(tables.stageDataDic, stage).m_LevelName = "a b";
                // Stage, stage task, task and reward share one id, so the reward of task 12 is
                // that of stage 12.
                Row(tables.stageTaskDataDic, stage).m_LevelTaskId02 = stage;
                Row(tables.taskDataDic, stage).m_TaskDesc = "{n}（{n1}{n}）!";
                Row(tables.taskRewardDataDic, stage);
            }
        }
        auto& car = Row(tables.propItemDataDic, 700);
        // Rewards and loot name the item 700, while the searches ask for the car 77. This row
        // leads from one to the other.
        car.m_tableType = 2, car.m_tableId = 77;
        Row(tables.lootDataDic, 1).m_LootGlobalPool = "-1#0#0;5001;1#2#3#4;b#1";
        Row(tables.lootDataDic, 2).m_LootGlobalPool = "700#1#1";
        // Has to come after all rows, because the chapter and stage info is built from them.
        ChapterManager::instance()->LoadData();
    }
    ~Chapters() override {
        // The listener holds this object and writes into its errors, so it must be gone before the
        // members are.
        Log::RemoveListener(listener);
        Clear();
        // The Kept members give their tables back after this body, so the tables must outlast the
        // singletons destroyed here.
        DestroyAllSingletons();
    }
    static void Clear() {
        ChapterManager::chapterInfoDic.Clear(), ChapterManager::stageInfoDic.Clear();
        ChapterManager::CurrentStage = 0;
    }
    static ChapterManager& Campaign() { return *ChapterManager::instance(); }

    // Has to stay above the Kept members, which are initialized in this order and take their
    // tables from it.
    ExcelData& tables = *ExcelData::Instance();
    Kept<decltype(tables.chapterDataDic)> chapters{tables.chapterDataDic};
    Kept<decltype(tables.chapterPVEDataDic)> boxes{tables.chapterPVEDataDic};
    Kept<decltype(tables.stageDataDic)> stages{tables.stageDataDic};
    Kept<decltype(tables.stagePVEDataDic)> prizes{tables.stagePVEDataDic};
    Kept<decltype(tables.stageTaskDataDic)> stageTasks{tables.stageTaskDataDic};
    Kept<decltype(tables.taskDataDic)> tasks{tables.taskDataDic};
    Kept<decltype(tables.taskRewardDataDic)> rewards{tables.taskRewardDataDic};
    Kept<decltype(tables.propItemDataDic)> items{tables.propItemDataDic};
    Kept<decltype(tables.lootDataDic)> loot{tables.lootDataDic};
    std::vector<std::string> errors;
    // Declared after errors, so that the list exists before the first message can arrive.
    int listener = Log::AddListener([this](const std::string& text, const std::string&, LogKind kind) {
        if (kind == LogKind::Error) errors.push_back(text);
    });
};

}  // namespace

TEST_F(Chapters, CellsThatCantBeReadAreNamedAndLeftOut) {
    auto chapter = ChapterManager::GetChapterInfo(1);
    EXPECT_EQ(chapter->levelId, (std::vector{11, 12}));
    ASSERT_EQ(chapter->coordinate.size(), 2u);
    EXPECT_EQ(chapter->coordinate[1].x, 30);
    // Numbers that are left out count as 0, so 5001 alone is a whole entry, and -1 is a number
    // like others. The cell with four numbers and the one with a letter are dropped.
    EXPECT_EQ(chapter->lootGlobalPoolList[1], (LootPool{{-1, 0, 0}, {5001, 0, 0}}));
    EXPECT_EQ(errors.size(), 5u);  // a stage, two places, two items
    EXPECT_EQ(ChapterManager::CurrentStage, 11);
    // The order counts from 1 within the chapter; a stage of another chapter gives -1.
    EXPECT_EQ(Campaign().GetStageOrder(2, 22), 2);
    EXPECT_EQ(Campaign().GetStageOrder(1, 22), -1);
}

TEST_F(Chapters, ACarIsFoundWhereItCanBeWon) {
    tables.taskRewardDataDic.Find(12)->m_TaskRewardItemId02 = 700;
    struct Case {
        int chapter, stage;  // unlock
        const char* error;
    };
    auto first = ChapterManager::GetChapterInfo(1);
    // A chapter at 0 is reported as locked whatever the stage says. At 1 the stage's own state
    // decides, and the message names the stage before it. At 5 the stage's 0 no longer matters.
    for (const Case& c :
         {Case{5, 0, ""}, Case{1, 0, "需完成前置关卡1-1"}, Case{1, 1, ""}, Case{0, 0, "该章节尚未解锁"}}) {
        first->unlock = c.chapter;
        ChapterManager::GetStageInfo(12)->unlock = c.stage;
        AccessChannels ways;
        Campaign().FirstSuccessAccess(ways, 77);
        ASSERT_EQ(ways.size(), 1u);
        // A locked way is still listed with the same description; the lock shows in the error text
        // alone.
        EXPECT_EQ(ways[0]->accessDes, "第1-2关卡首次通关奖励");
        EXPECT_EQ(ways[0]->error, c.error);
    }
    first->unlock = 1;
    AccessChannels ways;
    Campaign().ChapterGiftBoxAccess(ways, 77);
    ASSERT_EQ(ways.size(), 1u);
    EXPECT_EQ(ways[0]->accessDes, "第2章节第2个礼包奖励");
    // Following the way leads the campaign to the chapter of the box.
    ways[0]->accessItemDelegate(77, ways[0]);
    EXPECT_EQ(Campaign().ChapterId, 2);

    // Both searches add to the list they are given, so it is emptied before they look for a car
    // that no item stands for.
    ways.clear();
    Campaign().FirstSuccessAccess(ways, 78);
    Campaign().ChapterGiftBoxAccess(ways, 78);
    EXPECT_TRUE(ways.empty());
}

TEST_F(Chapters, TaskTextsNameTheirGoal) {
    // Stage 11 is the current one after loading, and this is its task; 90 becomes the goal for the
    // checks below as well.
    tables.taskDataDic.Find(11)->m_TaskObjectiveValue01 = 90;
    // The part in full-width brackets is taken out, with the places in it.
    EXPECT_EQ(TaskModule::StrReplace("{n}（{n1}{n}）!", 0, 11), "90!");
    tables.taskDataDic.Find(11)->m_TaskObjectiveCategory03 = 2;
    // With this category the goal is written as a time: 90 seconds are 1 minute 30.
    EXPECT_EQ(TaskModule::StrReplace("{n}（{n1}{n}）!", 0, 11), "01:30:00!");
    TaskModule& tasks = *TaskModule::instance();
    // The limit itself still counts as reached in time.
    EXPECT_TRUE(tasks.TaskFinishTime(90, 0));
    EXPECT_FALSE(tasks.TaskFinishTime(90.1f, 0));
    EXPECT_FALSE(tasks.TaskFinishTime(1, 1)) << "there is no second task";
    EXPECT_TRUE(tasks.TaskCurrentNitroLV1Time(91, 0));
    // The goal reached with 91 is remembered until ResetBool(), so a later 0 doesn't take it back.
    EXPECT_TRUE(tasks.TaskCurrentNitroLV1Time(0, 0)) << "once is enough";
    tasks.ResetBool();
    EXPECT_FALSE(tasks.TaskCurrentNitroLV1Time(0, 0));
}

TEST_F(RaceGame, AStagesDialogueIsTypedReadAndOver) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    ExcelData& tables = *ExcelData::Instance();
    // The table is empty from here on, so the rows made by say() are the only dialogue, until the
    // test ends and the old ones return.
    Kept dialogs(tables.pveDialogDataDic);
    Kept texts(tables.stringGuideDataDic);
    auto say = [&](int id, int where, int when, const std::string& words) {
        Row(tables.stringGuideDataDic, 9000 + id).m_CN = words;
        auto& row = Row(tables.pveDialogDataDic, id);
        // The row doesn't hold its words but the id under which the text table has them.
        row.m_index = id, row.m_stageId = 101, row.m_where = where, row.m_when = when, row.m_content = 9000 + id;
        row.m_charTexture = "role_101", row.m_charPos = 1, row.m_canIgnore = 1, row.m_waitTime = 3;
    };
    say(1, 1, 0, std::string(25, 'a'));
    say(2, 1, 0, "<color=#ffffff>bb</color>");
    say(3, 2, 2, "won");
    say(4, 2, 0, "");
    // The running race may have used the module already, so the test begins with a new one.
    PVEDialogModule::Destory();
    PVEDialogModule& dialog = *PVEDialogModule::instance();
    dialog.Init(101);
    ASSERT_TRUE(dialog.HasStartDialog());
    int ends = 0;
    auto isOpen = [] { return PVEDialogModule::pveDialogPanel()->IsActive(); };
    auto words = [] {
        return PVEDialogModule::pveDialogPanel()->Place().Find("Left/Words/Text")->GetComponent<Text>()->GetText();
    };
    // Measured in real time, and a wait of more than 10 seconds fails by itself.
    auto secondsUntil = [](auto test) {
        double start = Time::RealTime();
        EXPECT_TRUE(RunUntil(10, test));
        return Time::RealTime() - start;
    };

    dialog.StartBegin([&] { ++ends; });
    PVEDialogModule::pveDialogView()->ContinueClick();  // too early
    // 25 letters in 2.5 seconds are ten a second.
    EXPECT_NEAR(secondsUntil([&] { return words().size() == 25; }), 2.5, 0.1);
    // The finished text then stays for the row's m_waitTime of 3 seconds before the next one
    // replaces it.
    EXPECT_NEAR(secondsUntil([&] { return words().size() != 25; }), 3, 0.1);
    EXPECT_TRUE(RunUntil(1, [&] { return words() == "<color=#ffffff>bb</color>"; }));
    Engine::RunFrame();
    // The last line has been typed but not yet read, so the dialogue isn't over before the click.
    EXPECT_EQ(ends, 0);
    PVEDialogModule::pveDialogView()->ContinueClick();
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(isOpen());

    dialog.StartEnd([&] { ++ends; }, true);
    EXPECT_TRUE(RunUntil(1, [&] { return words() == "won"; }));
    PVEDialogModule::pveDialogView()->Ignore();
    EXPECT_EQ(ends, 2);
    // Without a callback of its own it keeps the one given before, which is why ends still goes
    // up.
    dialog.StartEnd(nullptr, false);
    EXPECT_TRUE(RunUntil(5, [&] { return ends == 3; })) << "nothing to type, three seconds to read it";
    dialog.Init(102);
    dialog.StartEnd(nullptr, true);
    // The callback comes within the call itself; no frame is run in between.
    EXPECT_EQ(ends, 4) << "a stage without a word";
    // The callback refers to a local variable of this test, so the module must not outlive it.
    PVEDialogModule::Destory();
}

TEST_F(RaceGame, FindsItsWayWhereTheLastOneWentTheOtherWay) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    for (int stage : {103, 104}) {  // the same track, backwards and forwards
        LoadingSceneMode::LoadScene("Race_Ring01");
        RaceMode::instance()->CurStageInfo = ChapterManager::GetStageInfo(stage);
        // The old race is still running at first. Without this wait the next one would be met at
        // once by the wrong race.
        ASSERT_TRUE(RunUntil(5, [] { return !IsIn(RaceStatus::eRacingContinue); }));
        ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
        auto arePast = [](float metres) {
            auto& cars = Race()->rankCarList;
            // The count is checked too, because all_of is true for an empty list.
            return cars.size() == 6 && std::all_of(cars.begin(), cars.end(),
                                                   [&](auto& car) { return car->GetCarDrivingDistance() > metres; });
        };
        EXPECT_TRUE(RunUntil(40, [&] { return arePast(600); })) << "stage " << stage;
    }
}

// The player and the race type are set before the scene is loaded, the stage right after. The
// callers then run frames until the new race plays its start animation.
static void EnterFirstStage() {
    auto player = std::make_shared<NetPlayerInfo>();
    player->isLocalCar = true, player->modelId = 10001;
    RacePlayerManager::instance()->AddNetPlayerInfo(player);
    RaceMode::instance()->CurRaceType = RaceType::ePVERace;
    LoadingSceneMode::LoadScene("Race_Ring01");
    RaceMode::instance()->CurStageInfo = ChapterManager::GetStageInfo(101);
}

TEST_F(RaceGame, CountsDownForWhoSkipsAStagesDialogueAtOnce) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    PVEDialogModule::instance()->m_isReady2Countdown = true;  // as a stage without a dialogue leaves it
    EnterFirstStage();
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRaceStartAnimation); }));
    PVEDialogModule::pveDialogView()->Ignore();
    // The countdown has to take between 3 and 5 seconds. Had the flag left from before cut it
    // short, the race would be running within the first 3.
    EXPECT_FALSE(RunUntil(3, [] { return IsIn(RaceStatus::eRacingContinue); }));
    EXPECT_TRUE(RunUntil(2, [] { return IsIn(RaceStatus::eRacingContinue); }));
}

TEST_F(RaceGame, HasASlotForAStagesGhostAndOneForThePlayer) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    // A reference into the shared table: the row itself is changed, and gets its old name back at
    // the end.
    std::string& record = ExcelData::Instance()->stageDataDic.Find(101)->m_RecordName;
    std::string before = std::exchange(record, "NewbieDrive");
    EnterFirstStage();
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRaceStartAnimation); }));
    // A set, so two cars on one slot would leave fewer than six entries.
    std::set<int> slots;
    for (auto& car : Race()->carList) slots.insert(car->BornID);
    EXPECT_EQ(slots.size(), 6u);
    EXPECT_TRUE(Race()->carList.back()->IsGhostCar) << "where its drive began: on the first slot";
    record = before;
}
