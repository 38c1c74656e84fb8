#include <algorithm>

#include "messages/chapter.pb.h"
#include "messages/ids.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

void AddProperty(google::protobuf::RepeatedPtrField<Propdata>& to, uint32_t id, int value) {
    Propdata& property = *to.Add();
    property.set_propid(id);
    property.mutable_propvalue()->set_int_value(value);
}

/// In the order in which they open.
std::vector<uint32_t> Stages(Tables& tables) {
    std::vector<uint32_t> stages;
    for (const TableRow& chapter : tables.Rows("chapterData"))
        for (int64_t stage : chapter.Numbers("levelId")) stages.push_back(uint32_t(stage));
    return stages;
}

void DescribeStage(MsgChapter_StageInfo& to, uint32_t id, const StageRecord& stage) {
    to.set_stageid(id);
    to.set_bisfinish(stage.stars > 0);
    AddProperty(*to.mutable_proplist(), STAGE_PROP_ID_STAR, int(stage.stars));
    AddProperty(*to.mutable_proplist(), STAGE_PROP_ID_UNLOCK, stage.isOpen);
    AddProperty(*to.mutable_proplist(), STAGE_PROP_ID_CHALLENGE_NUM, int(stage.tries));
}

/// One star for arriving, one for the first three, one for the winner.
uint32_t StarsFor(const MsgChapter_OnStageFinish_Req::StageResult& result) {
    if (result.tickcount() == 0) return 0;
    return 1 + (result.ranking() <= 3) + (result.ranking() == 1);
}

void TakeResult(Session& who, const MsgChapter_OnStageFinish_Req& request) {
    auto& stages = who.player->campaign.stages;
    auto stage = stages.find(request.stageid());
    if (stage == stages.end() || !stage->second.isOpen) return;
    stage->second.stars = std::max(stage->second.stars, StarsFor(request.result()));
    MsgChapter_StageInfo_Res answer;
    DescribeStage(*answer.mutable_stageinfo(), stage->first, stage->second);
    who.Send(MSG_CHAPTER_SYNC_STAGE_INFO_RES, answer);
    auto order = Stages(who.server.tables);
    auto next = std::find(order.begin(), order.end(), stage->first);
    if (stage->second.stars == 0 || next == order.end() || ++next == order.end() || stages[*next].isOpen) return;
    stages[*next].isOpen = true;
    TellCampaign(who);
}

void EnterStage(Session& who, const ScriptCall& call) {
    StageRecord& stage = who.player->campaign.stages[call.Number(1)];
    if (!stage.isOpen) return who.Refuse("关卡尚未开放");
    ++stage.tries;
    MsgChapter_EnterStage_Res answer;
    answer.set_stageid(call.Number(1));
    DescribeCar(who.server, *answer.mutable_carinfo(), *who.player, 1);
    who.Send(MSG_CHAPTER_ENTERSTAGE_RES, answer);
}

}  // namespace

void TellCampaign(Session& who) {
    auto& stages = who.player->campaign.stages;
    bool isFirst = true;
    for (const TableRow& chapter : who.server.tables.Rows("chapterData")) {
        MsgChapter_ChapterInfo_Res answer;
        answer.set_chapterid(uint32_t(chapter.Number("id")));
        bool isOpen = false;
        for (int64_t id : chapter.Numbers("levelId")) {
            StageRecord& stage = stages[uint32_t(id)];
            stage.isOpen |= std::exchange(isFirst, false);
            isOpen |= stage.isOpen;
            DescribeStage(*answer.add_stagelist(), uint32_t(id), stage);
        }
        AddProperty(*answer.mutable_proplist(), CHAPTER_PROP_ID_UNLOCK, isOpen);
        who.Send(MSG_CHAPTER_SYNC_CHAPTER_INFO_RES, answer);
    }
}

void AnswerCampaign(PracticeServer& server) {
    server.On<MsgChapter_OnStageFinish_Req>(MSG_CHAPTER_ONSTAGEFINISH_REQ, TakeResult);
    server.OnCall("RequestEnterStage", EnterStage);
}
