// The practice server as judge of the campaign: who may drive which stage, what a result is worth, and what it gives.
#include "messages/chapter.pb.h"
#include "messages/common.pb.h"
#include "messages/goods.pb.h"
#include "tests/server/Visitor.h"

using namespace ClientMessage;

namespace {

struct Campaign : testing::Test {
    PracticeServer server{{.contentFolder = "content"}};
    Visitor ada{server, "Ada"};

    void Call(const std::string& text) {
        MsgCommon_Zone_RunLuaScript_Req request;
        request.set_script(text);
        ada.Send(MSG_COMMON_ZONE_RUNLUASCRIPT_REQ, request);
    }
    void Enter(uint32_t stage) {
        Call("RequestEnterStage&1=" + std::to_string(stage));
        EXPECT_EQ(ada.Hear<MsgChapter_EnterStage_Res>(MSG_CHAPTER_ENTERSTAGE_RES).stageid(), stage);
    }
    /// The stage's stars as the server then tells them; 0 ms for a race that was not finished.
    int Finish(uint32_t stage, uint32_t time, uint32_t place, std::map<uint32_t, int> figures) {
        MsgChapter_OnStageFinish_Req request;
        request.set_stageid(stage);
        request.mutable_result()->set_tickcount(time);
        request.mutable_result()->set_ranking(place);
        for (auto& [id, value] : figures) {
            auto& entry = *request.mutable_result()->add_resultlist();
            entry.set_propid(id);
            entry.mutable_propvalue()->set_int_value(value);
        }
        ada.Send(MSG_CHAPTER_ONSTAGEFINISH_REQ, request);
        auto answer = ada.Hear<MsgChapter_StageInfo_Res>(MSG_CHAPTER_SYNC_STAGE_INFO_RES);
        EXPECT_EQ(answer.stageinfo().stageid(), stage);
        return answer.stageinfo().proplist(STAGE_PROP_ID_STAR).propvalue().int_value();
    }
    Player Record() {
        Player record;
        server.Do([&] { record = *server.accounts.Find("Ada"); });
        return record;
    }
};

constexpr uint32_t drifts = 0, nitros = 1;  // what the first stage asks for, beside a place on the podium

}  // namespace

TEST_F(Campaign, AVictoryOpensTheNextStageAndAClosedOneStaysClosed) {
    Call("RequestEnterStage&1=102");
    ada.Hear(MSG_COMMON_NOTIFYMESSAGE_RES);
    EXPECT_EQ(Finish(102, 80'000, 1, {}), 0) << "a race that never was";
    EXPECT_FALSE(Record().campaign.stages[102].isWon);

    Enter(101);
    EXPECT_EQ(Finish(101, 0, 4, {}), 0);
    EXPECT_FALSE(Record().campaign.stages[102].isOpen) << "the first stage was lost";

    Enter(101);
    EXPECT_EQ(Finish(101, 80'000, 6, {}), 0);
    EXPECT_TRUE(Record().campaign.stages[102].isOpen) << "to arrive is enough";
    Enter(102);
}

TEST_F(Campaign, StarsAreForTasksDoneAndPrizesComeOnce) {
    uint32_t before = Record().money;
    Enter(101);
    EXPECT_EQ(Finish(101, 80'000, 3, {{drifts, 8}, {nitros, 8}}), 2) << "one drift short";
    uint32_t first = Record().money - before;
    EXPECT_GT(first, 0u);
    size_t things = Record().items.owned.size();

    EXPECT_EQ(Finish(101, 80'000, 1, {{drifts, 9}, {nitros, 8}}), 2) << "the same race reported again";
    EXPECT_EQ(Record().money, before + first);

    Enter(101);
    EXPECT_EQ(Finish(101, 80'000, 5, {{drifts, 9}, {nitros, 0}}), 3) << "stars of several races add up";
    Enter(101);
    uint32_t money = Record().money;
    EXPECT_EQ(Finish(101, 80'000, 1, {{drifts, 9}, {nitros, 9}}), 3);
    EXPECT_GT(Record().money, money);
    EXPECT_LT(Record().money - money, first) << "only the victory itself pays again";
    EXPECT_GE(Record().items.owned.size(), things);
}

TEST_F(Campaign, ABoxOpensOnceAndOnlyForEnoughStars) {
    Call("RequestChapterBox&1=1&2=1");
    ada.Hear(MSG_COMMON_NOTIFYMESSAGE_RES);
    server.Do([&] {
        for (uint32_t stage : {101, 102}) server.accounts.Find("Ada")->campaign.stages[stage].stars = 7;
    });
    uint32_t tickets = Record().tickets;
    Call("RequestChapterBox&1=1&2=1");
    ada.Hear(MSG_COMMON_CLIENT_RUNLUASCRIPT_RES);
    EXPECT_GT(Record().tickets, tickets);
    for (const char* again : {"RequestChapterBox&1=1&2=1", "RequestChapterBox&1=1&2=3", "RequestChapterBox&1=1&2=0",
                              "RequestChapterBox&1=77&2=1", "RequestChapterBox"}) {
        Call(again);
        ada.Hear(MSG_COMMON_NOTIFYMESSAGE_RES);
    }
}
