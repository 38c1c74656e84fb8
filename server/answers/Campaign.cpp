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

void DescribeStage(MsgChapter_StageInfo& to, const Stage& stage) {
    to.set_stageid(stage.id);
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

void TakeResult(PracticeServer& server, const MsgChapter_OnStageFinish_Req& request) {
    auto& stages = server.player.stages;
    auto stage =
        std::find_if(stages.begin(), stages.end(), [&](const Stage& each) { return each.id == request.stageid(); });
    if (stage == stages.end()) return;
    stage->stars = std::max(stage->stars, StarsFor(request.result()));
    MsgChapter_StageInfo_Res answer;
    DescribeStage(*answer.mutable_stageinfo(), *stage);
    server.Send(Door::Gate, MSG_CHAPTER_SYNC_STAGE_INFO_RES, answer);
    auto next = std::next(stage);
    if (stage->stars == 0 || next == stages.end() || next->isOpen) return;
    next->isOpen = true;
    TellCampaign(server);
}

}  // namespace

void TellCampaign(PracticeServer& server) {
    for (uint32_t chapter = 1; const Stage& first : server.player.stages) {
        if (first.chapter < chapter) continue;
        MsgChapter_ChapterInfo_Res answer;
        answer.set_chapterid(first.chapter);
        AddProperty(*answer.mutable_proplist(), CHAPTER_PROP_ID_UNLOCK, first.isOpen);
        for (const Stage& stage : server.player.stages)
            if (stage.chapter == first.chapter) DescribeStage(*answer.add_stagelist(), stage);
        server.Send(Door::Gate, MSG_CHAPTER_SYNC_CHAPTER_INFO_RES, answer);
        chapter = first.chapter + 1;
    }
}

void EnterStage(PracticeServer& server, uint32_t id) {
    for (Stage& stage : server.player.stages) {
        if (stage.id != id || !stage.isOpen) continue;
        ++stage.tries;
        MsgChapter_EnterStage_Res answer;
        answer.set_stageid(id);
        const OwnedCar* car = server.player.FindCar(server.player.carInUse);
        DescribeCar(*answer.mutable_carinfo(), car ? *car : server.player.cars.front(), 1);
        server.Send(Door::Gate, MSG_CHAPTER_ENTERSTAGE_RES, answer);
    }
}

void AnswerCampaign(PracticeServer& server) {
    server.On<MsgChapter_OnStageFinish_Req>(MSG_CHAPTER_ONSTAGEFINISH_REQ,
                                            [&server](const auto& request) { TakeResult(server, request); });
}
