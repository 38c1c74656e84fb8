#include "messages/ids.pb.h"
#include "messages/rider.pb.h"
#include "messages/shared.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

void AnswerRiders(PracticeServer& server) {
    server.On<MsgRider_GetPersonRiderList_Req>(MSG_RIDER_GETPERSONRIDERLIST_REQ, [](Session& who, auto&) {
        MsgRider_GetPersonRiderList_Res answer;
        answer.set_pdbid(who.player->Id());
        answer.set_useriderid(who.player->riders.inUse);
        auto* rider = answer.add_riderlist();
        rider->set_riderid(who.player->riders.inUse);
        rider->set_skinid(who.player->riders.skin);
        rider->set_level(1);
        who.Send(MSG_RIDER_GETPERSONRIDERLIST_RES, answer);
    });
    server.On<MsgRider_GetPersonRiderSinkList_Req>(MSG_RIDER_GETPERSONRIDERSKINLIST_REQ, [](Session& who, auto&) {
        MsgRider_GetPersonRiderSkinList_Res answer;
        answer.set_pdbid(who.player->Id());
        answer.add_skinlist(who.player->riders.skin);
        who.Send(MSG_RIDER_GETPERSONRIDERSKINLIST_RES, answer);
    });
    server.On<MsgRider_GetPersonRiderInfo_Req>(MSG_RIDER_GETPERSONRIDERINFO_REQ,
                                               [](Session& who, const MsgRider_GetPersonRiderInfo_Req& request) {
                                                   MsgRider_GetPersonRiderInfo_Res answer;
                                                   answer.set_riderid(request.riderid());
                                                   answer.mutable_propinfo()->set_skinid(who.player->riders.skin);
                                                   answer.mutable_propinfo()->set_level(1);
                                                   who.Send(MSG_RIDER_GETPERSONRIDERINFO_RES, answer);
                                               });
}
