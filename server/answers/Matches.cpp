#include "messages/ids.pb.h"
#include "messages/room.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

constexpr int timeToFind = 2000;  ///< ms
constexpr uint32_t timeToConfirm = 10;

void Offer(Session& who) {
    if (!who.isInQueue) return;
    MsgMatch_NotifyConfirm_Res offer;
    auto* member = offer.add_membrearry();
    member->set_actorid(who.player->Id());
    member->set_name(who.player->name);
    member = offer.add_membrearry();
    member->set_actorid("2");
    member->set_name("邻居");
    member->set_isconfirm(true);
    offer.set_validtime(timeToConfirm);
    offer.set_matchtype(EN_MATCH_TYPE_RACING);
    who.Send(MSG_MATCH_NOTIFY_CONFIRM_RES, offer);
}

void Decide(Session& who, bool isConfirmed) {
    if (!who.isInQueue) return;
    who.isInQueue = false;
    if (!isConfirmed) return who.Send(MSG_MATCH_CONFIRM_FAIL_RES);
    MsgMatch_NotifyConfirmStatus_Res status;
    status.set_actorid(who.player->Id());
    who.Send(MSG_MATCH_NOTIFY_CONFIRM_STATUS_RES, status);
    StartBattle({who.shared_from_this()}, 1);
}

}  // namespace

void AnswerMatches(PracticeServer& server) {
    server.On<MsgMatch_Join_Req>(MSG_MATCH_JOIN_REQ, [](Session& who, const auto& request) {
        who.isInQueue = true;
        MsgMatch_Join_Res answer;
        answer.set_matchtype(request.matchtype());
        answer.set_estimatetime(timeToFind / 1000);
        who.Send(MSG_MATCH_JOIN_RES, answer);
        who.Later(timeToFind, Offer);
    });
    server.On<MsgMatch_CancelMatch_Req>(MSG_MATCH_CANCEL_MATCH_REQ, [](Session& who, auto&) {
        who.isInQueue = false;
        who.Send(MSG_MATCH_CANCEL_MATCH_RES);
    });
    server.On<MsgMatch_ReplyConfirm_Req>(MSG_MATCH_REPLY_CONFIRM_REQ,
                                         [](Session& who, const auto& request) { Decide(who, request.isconfirm()); });
}
