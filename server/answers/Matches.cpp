#include "messages/ids.pb.h"
#include "messages/room.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

constexpr int timeToFind = 2000;  ///< ms
constexpr uint32_t timeToConfirm = 10;

void Offer(PracticeServer& server) {
    if (!server.isInQueue) return;
    MsgMatch_NotifyConfirm_Res offer;
    auto* member = offer.add_membrearry();
    member->set_actorid(server.player.pdbid);
    member->set_name(server.player.name);
    member = offer.add_membrearry();
    member->set_actorid("1002");
    member->set_name("邻居");
    member->set_isconfirm(true);
    offer.set_validtime(timeToConfirm);
    offer.set_matchtype(EN_MATCH_TYPE_RACING);
    server.Send(Door::Gate, MSG_MATCH_NOTIFY_CONFIRM_RES, offer);
}

void Decide(PracticeServer& server, bool isConfirmed) {
    if (!server.isInQueue) return;
    server.isInQueue = false;
    if (!isConfirmed) return server.Send(Door::Gate, MSG_MATCH_CONFIRM_FAIL_RES);
    MsgMatch_NotifyConfirmStatus_Res status;
    status.set_actorid(server.player.pdbid);
    server.Send(Door::Gate, MSG_MATCH_NOTIFY_CONFIRM_STATUS_RES, status);
    StartBattle(server, 1);
}

}  // namespace

void AnswerMatches(PracticeServer& server) {
    server.On<MsgMatch_Join_Req>(MSG_MATCH_JOIN_REQ, [&server](const auto& request) {
        server.isInQueue = true;
        MsgMatch_Join_Res answer;
        answer.set_matchtype(request.matchtype());
        answer.set_estimatetime(timeToFind / 1000);
        server.Send(Door::Gate, MSG_MATCH_JOIN_RES, answer);
        server.Later(timeToFind, [&server] { Offer(server); });
    });
    server.On<MsgMatch_CancelMatch_Req>(MSG_MATCH_CANCEL_MATCH_REQ, [&server](auto&) {
        server.isInQueue = false;
        server.Send(Door::Gate, MSG_MATCH_CANCEL_MATCH_RES);
    });
    server.On<MsgMatch_ReplyConfirm_Req>(MSG_MATCH_REPLY_CONFIRM_REQ,
                                         [&server](const auto& request) { Decide(server, request.isconfirm()); });
}
