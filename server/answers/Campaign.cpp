/*
 * Runs the campaign: stages open one after another, are driven, judged and paid for, and the stars
 * won in a chapter earn its boxes. EnterStage notes the stage as running, and TakeResult hands a
 * result to Judge only while that note stands, so one entry pays at most once. Judge and OpenBox
 * both collect gains by item, pass them through GiveAll and then tell the client the new state.
 * What lasts lives in the player's campaign record, where stars and opened boxes are kept as bits.
 */
#include <algorithm>
#include <bit>

#include "messages/battle.pb.h"
#include "messages/chapter.pb.h"
#include "messages/ids.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

using Result = MsgChapter_OnStageFinish_Req::StageResult;
using Items = std::map<int64_t, int64_t>;  ///< counts by row of the item table

constexpr uint32_t boxesOfChapter = 3;

void AddProperty(google::protobuf::RepeatedPtrField<Propdata>& to, uint32_t id, int value) {
    Propdata& property = *to.Add();
    property.set_propid(id);
    property.mutable_propvalue()->set_int_value(value);
}

// The reverse of Add. Entries whose item or count isn't above zero are left out, so callers may
// add up rewards without checking them first: {0: 5, 3: 100, 7: 0} becomes "3#100".
std::string TextOf(const Items& items) {
    std::string text;
    for (auto& [item, count] : items)
        if (item > 0 && count > 0)
            text += (text.empty() ? "" : ";") + std::to_string(item) + "#" + std::to_string(count);
    return text;
}

/// "item#count;item#count"; what follows a count is for others.
void Add(Items& to, const std::string& text) {
    // Without a further semicolon find gives npos, min turns that into the text's size, and the
    // step past it ends the loop. Adding 1 to npos itself would wrap to 0 and start over.
    for (size_t at = 0; at < text.size(); at = std::min(text.find(';', at), text.size()) + 1) {
        int item = 0, count = 0;
        // Parts that don't begin with two numbers are skipped, and an item named twice is summed:
        // "3#10;3#5" adds 15.
        if (std::sscanf(text.c_str() + at, "%d#%d", &item, &count) == 2) to[item] += count;
    }
}

// Takes the whole list of the pool's row, with no draw among its entries; an unknown pool adds
// nothing.
void AddPool(Items& to, Tables& tables, int64_t pool) {
    if (const TableRow* row = tables.Find("lootData", pool)) Add(to, row->Text("LootGlobalPool"));
}

/// What the player has already, and can't use twice, becomes what the item table gives in its place.
std::string GiveAll(Session& who, Items gains) {
    // Walks a copy, because the body erases from gains and adds to it.
    for (auto& [item, count] : Items(gains)) {
        if (!HasAlready(who, item)) continue;
        gains.erase(item);
        Add(gains, who.server.tables.Find("propItemData", item)->Text("replace"));
    }
    std::string text = TextOf(gains);
    Give(who, text);
    return text;
}

// --- what the client is told ----------------------------------------------------------------------------------------

void DescribeStage(MsgChapter_StageInfo& to, uint32_t id, const StageRecord& stage) {
    to.set_stageid(id);
    to.set_bisfinish(stage.isWon);
    // Stars are kept as one bit for each task, so their number is the count of set bits: 0b101
    // gives 2.
    AddProperty(*to.mutable_proplist(), STAGE_PROP_ID_STAR, std::popcount(stage.stars));
    AddProperty(*to.mutable_proplist(), STAGE_PROP_ID_UNLOCK, stage.isOpen);
    AddProperty(*to.mutable_proplist(), STAGE_PROP_ID_CHALLENGE_NUM, int(stage.tries));
}

/// The boxes that the chapter's stars pay for, as bits.
uint32_t EarnedBoxes(Session& who, const TableRow& chapter) {
    const TableRow* prices = who.server.tables.Find("chapterPVEData", chapter.Number("id"));
    int stars = 0;
    for (int64_t id : chapter.Numbers("levelId"))
        stars += std::popcount(who.player->campaign.stages[uint32_t(id)].stars);
    uint32_t earned = 0;
    // Each box has its own threshold against the same total, and stars are not spent: with prices
    // 3, 6 and 9, seven stars give 0b011. A price of zero or a missing price row earns nothing.
    for (uint32_t box = 0; prices && box < boxesOfChapter; ++box) {
        int64_t price = prices->Number("chapterLootNumLV" + std::to_string(box + 1));
        if (price > 0 && stars >= price) earned |= 1u << box;
    }
    return earned;
}

// A chapter has no flag of its own: it counts as open once one of its stages is.
bool IsOpen(Session& who, const TableRow& chapter) {
    auto stages = chapter.Numbers("levelId");
    return std::any_of(stages.begin(), stages.end(),
                       [&](int64_t id) { return who.player->campaign.stages[uint32_t(id)].isOpen; });
}

void TellChapter(Session& who, const TableRow& chapter) {
    CampaignRecord& campaign = who.player->campaign;
    MsgChapter_ChapterInfo_Res answer;
    answer.set_chapterid(uint32_t(chapter.Number("id")));
    bool isFinished = true;
    for (int64_t id : chapter.Numbers("levelId")) {
        // Indexing creates an empty record for a stage not seen before, so after the first telling
        // TakeResult finds each stage of the chapter.
        const StageRecord& stage = campaign.stages[uint32_t(id)];
        isFinished &= stage.isWon;
        DescribeStage(*answer.add_stagelist(), uint32_t(id), stage);
    }
    uint32_t opened = campaign.boxes[answer.chapterid()], earned = EarnedBoxes(who, chapter);
    AddProperty(*answer.mutable_proplist(), CHAPTER_PROP_ID_UNLOCK, IsOpen(who, chapter));
    AddProperty(*answer.mutable_proplist(), CHAPTER_PROP_ID_FINISH, isFinished);
    // Low bits are boxes ready to be taken, the next three are boxes already opened. With the
    // first two earned (0b011) and the first opened (0b001), this is 0b001010, or 10.
    AddProperty(*answer.mutable_proplist(), CHAPTER_PROP_ID_PRIZE, int((earned & ~opened) | opened << boxesOfChapter));
    who.Send(MSG_CHAPTER_SYNC_CHAPTER_INFO_RES, answer);
}

void TellStage(Session& who, uint32_t id) {
    MsgChapter_StageInfo_Res answer;
    DescribeStage(*answer.mutable_stageinfo(), id, who.player->campaign.stages[id]);
    who.Send(MSG_CHAPTER_SYNC_STAGE_INFO_RES, answer);
}

/// Which tasks the stars are for; the messages only count them.
void TellTasks(Session& who) {
    std::string tasks;
    // The bits go out as a decimal number: stage 11 with its first and third star becomes "11#5;".
    for (auto& [id, stage] : who.player->campaign.stages)
        if (stage.stars) tasks += std::to_string(id) + "#" + std::to_string(stage.stars) + ";";
    who.Run("Campaign.SetTasks('" + tasks + "')");
}

// --- results --------------------------------------------------------------------------------------------------------

/// The figure of the result that a kind of task looks at, and how many of its units the goal's unit has.
struct Figure {
    EN_BATTLE_RESULT id;
    int64_t units = 1;
    bool isLimit = false;  ///< must stay below the goal
};
// Kinds 1 and 2 are absent because IsDone handles them itself; a kind found nowhere is never done.
const std::map<int64_t, Figure> figures{
    {3, {EN_BATTLE_RESULT_DRIFT_NUM}},
    {4, {EN_BATTLE_RESULT_NITROGEN_NUM}},
    {5, {EN_BATTLE_RESULT_TWICENITROGEN_NUM}},
    {6, {EN_BATTLE_RESULT_LEAP_NUM}},
    {7, {EN_BATTLE_RESULT_DRIFT_ONCE_LENGTH}},
    {8, {EN_BATTLE_RESULT_NITROGEN_ONCE_TIME, 1000}},
    {9, {EN_BATTLE_RESULT_TWICENITROGEN_ONCE_TIME, 1000}},
    {10, {EN_BATTLE_RESULT_LEAP_ONCE_LENGTH}},
    {11, {EN_BATTLE_RESULT_DRIFT_TOTAL_LENGTH}},
    {12, {EN_BATTLE_RESULT_NITROGEN_TOTAL_TIME, 1000}},
    {13, {EN_BATTLE_RESULT_TWICENITROGEN_TOTAL_TIME, 1000}},
    {14, {EN_BATTLE_RESULT_LEAP_TOTAL_LENGTH, 1000}},
    {15, {EN_BATTLE_RESULT_CASH_OUT_OTHER}},
    {16, {EN_BATTLE_RESULT_CAR_DESTORY, 1, true}},
    {17, {EN_BATTLE_RESULT_CASH_NUM, 1, true}},
    {18, {EN_BATTLE_RESULT_COUNTDOWN, 1000, true}},
    {19, {EN_BATTLE_RESULT_TURBOEJECTIONG}},
    {20, {EN_BATTLE_RESULT_TRIGGERBOOST}},
};
constexpr int64_t byPlace = 1, byTime = 2;

bool IsDone(const TableRow& task, const Result& result) {
    int64_t goal = task.Number("TaskObjectiveValue01"), kind = task.Number("TaskObjectiveCategory03");
    // A result without a ranking reads as 0 and must not pass as better than first.
    if (kind == byPlace) return result.ranking() >= 1 && result.ranking() <= goal;
    // The goal is scaled to meet the tick count: 90 allows up to 90000, that value included.
    if (kind == byTime) return result.tickcount() <= goal * 1000;
    auto figure = figures.find(kind);
    if (figure == figures.end()) return false;
    for (auto& entry : result.resultlist()) {
        if (entry.propid() != uint32_t(figure->second.id)) continue;
        int64_t value = entry.propvalue().int_value();
        // The first entry with the wanted id decides. A limit of 3 allows 2 but not 3, while a
        // plain goal of 3 is met by 3; for kind 8, a goal of 2 needs 2000.
        return figure->second.isLimit ? value < goal * figure->second.units : value >= goal * figure->second.units;
    }
    return false;
}

// Lines up the stages of all chapters in table order, so the last stage of one chapter opens the
// first of the next: with chapters (11, 12) and (21), winning 12 opens 21. After the very last
// stage nothing opens.
void OpenNext(Session& who, uint32_t stage) {
    std::vector<int64_t> order;
    for (const TableRow& chapter : who.server.tables.Rows("chapterData"))
        for (int64_t id : chapter.Numbers("levelId")) order.push_back(id);
    auto next = std::find(order.begin(), order.end(), stage);
    if (next != order.end() && ++next != order.end()) who.player->campaign.stages[uint32_t(*next)].isOpen = true;
}

/// Arriving in time wins a stage. Money comes each time, everything else once.
void Judge(Session& who, uint32_t id, const Result& result) {
    Tables& tables = who.server.tables;
    StageRecord& stage = who.player->campaign.stages[id];
    // A tick count of zero means not having arrived: no rewards and no stars, but the client still
    // gets its result.
    bool isWon = result.tickcount() > 0;
    Items gains;
    int64_t experience = 0;
    uint32_t done = 0;
    // The kind picks the columns: "Level" reads LevelRewardEXP, "Task" reads TaskRewardEXP.
    // Rewards in the same currency merge into one entry.
    auto reward = [&](const TableRow& row, const std::string& kind) {
        experience += row.Number(kind + "RewardEXP");
        gains[row.Number(kind + "RewardCurrType")] += row.Number(kind + "RewardCurrValue");
    };
    const TableRow *row = tables.Find("stagePVEData", id), *tasks = tables.Find("stageTaskData", id);
    if (isWon && row) reward(*row, "Level");
    if (isWon && row && !stage.isWon) AddPool(gains, tables, row->Number("LevelLootId"));
    for (uint32_t i = 0; isWon && tasks && i < 3; ++i) {
        int64_t number = tasks->Number("LevelTaskId0" + std::to_string(i + 1));
        const TableRow *task = tables.Find("taskData", number), *prize = tables.Find("taskRewardData", number);
        if (!task || !IsDone(*task, result)) continue;
        done |= 1u << i;
        // The task is marked as done before this check, so the client hears of tasks met again,
        // while the prize is paid only for a new star.
        if (!prize || stage.stars & 1u << i) continue;
        reward(*prize, "Task");
        for (const char* item : {"01", "02"})
            gains[prize->Number(std::string("TaskRewardItemId") + item)] +=
                prize->Number(std::string("TaskRewardItemNum") + item);
    }
    // Merged only after the steps above have compared against the old stars and the old win; any
    // earlier, first-time rewards would not be paid.
    stage.stars |= done;
    stage.isWon |= isWon;
    if (isWon) OpenNext(who, id);
    std::string given = GiveAll(who, gains);
    GainExperience(who, uint32_t(experience));
    TellCampaign(who);
    who.Run("Campaign.SetResult(" + std::to_string(id) + ", " + (isWon ? "true" : "false") + ", " +
            std::to_string(done) + ", '" + given + "', " + std::to_string(experience) + ")");
}

// --- requests -------------------------------------------------------------------------------------------------------

void EnterStage(Session& who, const ScriptCall& call) {
    CampaignRecord& campaign = who.player->campaign;
    auto stage = campaign.stages.find(call.Number(1));
    // Uses find rather than indexing, so that an unknown id leaves no record behind.
    if (stage == campaign.stages.end() || !stage->second.isOpen) return who.Refuse("关卡尚未开放");
    ++stage->second.tries;
    // Replaces an earlier entry that never finished; a late result for that stage is then no
    // longer judged.
    campaign.running = stage->first;
    MsgChapter_EnterStage_Res answer;
    answer.set_stageid(stage->first);
    DescribeCar(who.server, *answer.mutable_carinfo(), *who.player, 1);
    who.Send(MSG_CHAPTER_ENTERSTAGE_RES, answer);
}

/// A result that comes again, or of a race that never began, changes nothing; its sender waits for the answer all the same.
void TakeResult(Session& who, const MsgChapter_OnStageFinish_Req& request) {
    CampaignRecord& campaign = who.player->campaign;
    uint32_t id = request.stageid();
    if (!campaign.stages.count(id)) return who.Refuse("没有这个关卡");
    if (campaign.running == id) {
        // Cleared before judging, so the same result sent twice is paid once.
        campaign.running = 0;
        Judge(who, id, request.result());
    }
    TellStage(who, id);  // last: it makes the driven stage the current one again
}

void OpenBox(Session& who, const ScriptCall& call) {
    const TableRow* chapter = who.server.tables.Find("chapterData", call.Number(1));
    // Boxes count from 1 in the call. A 0 wraps to the largest uint32_t and fails the range check
    // below before it can be used as a shift.
    uint32_t box = call.Number(2) - 1;
    if (!chapter || box >= boxesOfChapter || !(EarnedBoxes(who, *chapter) & 1u << box)) return who.Refuse("星星还不够");
    uint32_t& opened = who.player->campaign.boxes[call.Number(1)];
    if (opened & 1u << box) return who.Refuse("这个礼包已经领取过了");
    // Marked before TellChapter reads the record, so that the client sees the box as opened.
    opened |= 1u << box;
    Items gains;
    if (const TableRow* prices = who.server.tables.Find("chapterPVEData", call.Number(1)))
        AddPool(gains, who.server.tables, prices->Number("chapterLootIdLV" + call.Text(2)));
    std::string given = GiveAll(who, gains);
    TellChapter(who, *chapter);
    who.Answered(call.name, given);
}

}  // namespace

/// The newest open chapter comes last: the client goes on from there.
void TellCampaign(Session& who) {
    auto& chapters = who.server.tables.Rows("chapterData");
    // Opens the very first stage each time, so a new player has a place to start; for others this
    // changes nothing.
    if (!chapters.empty())
        if (auto first = chapters.front().Numbers("levelId"); !first.empty())
            who.player->campaign.stages[uint32_t(first.front())].isOpen = true;
    // Two passes over the table, closed chapters first: with 1 and 2 open and 3 closed, the order
    // is 3, 1, 2.
    for (bool isOpen : {false, true})
        for (const TableRow& chapter : chapters)
            if (IsOpen(who, chapter) == isOpen) TellChapter(who, chapter);
    TellTasks(who);
}

void AnswerCampaign(PracticeServer& server) {
    server.On<MsgChapter_OnStageFinish_Req>(MSG_CHAPTER_ONSTAGEFINISH_REQ, TakeResult);
    server.OnCall("RequestEnterStage", EnterStage);
    server.OnCall("RequestChapterBox", OpenBox);
}
