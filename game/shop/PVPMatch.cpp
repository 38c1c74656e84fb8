/*
 * Asks the server for a match against others and keeps the state of the search. A join that is
 * answered starts the matching; an offer then ends it, lists the members, and sets the race type
 * and the time to confirm. After that comes either the news that all have confirmed or a failure.
 * The scripts are told after each of these messages, by the wrapper in RegisterNetmsgFunc.
 */
#include "game/shop/PVPMatch.h"

#include "engine/classes/Describe.h"
#include "game/core/StringDecode.h"
#include "game/net/Requests.h"
#include "game/race/RaceMode.h"
#include "game/ui/LuaManager.h"
#include "messages/ids.pb.h"
#include "messages/room.pb.h"

using namespace ClientMessage;

void PVPMatchQueue::Describe(ClassDescription<PVPMatchQueue>& about) {
    about.ForScripts();
    about.State("matchQueueID", &PVPMatchQueue::matchQueueID);
    about.State("matchSucceed", &PVPMatchQueue::matchSucceed);
    about.State("estimateTime", &PVPMatchQueue::estimateTime);
}

void PVPMemberInfo::Describe(ClassDescription<PVPMemberInfo>& about) {
    about.ForScripts();
    about.State("pdbid", &PVPMemberInfo::pdbid);
    about.State("name", &PVPMemberInfo::name);
    about.State("bConfirm", &PVPMemberInfo::bConfirm);
    about.State("avatarID", &PVPMemberInfo::avatarID);
}

void MatchConfirmFail::Describe(ClassDescription<MatchConfirmFail>& about) {
    about.ForScripts();
    about.State("pdbid", &MatchConfirmFail::pdbid);
    about.State("name", &MatchConfirmFail::name);
    about.State("failedType", &MatchConfirmFail::failedType);
}

void PVPMatch::Describe(ClassDescription<PVPMatch>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.Operation("RequestMatchJoin", &PVPMatch::RequestMatchJoin);
    about.Operation("RequestCancelMatching", &PVPMatch::RequestCancelMatching);
    about.Operation("RequestMatchConfirm", &PVPMatch::RequestMatchConfirm);
    about.Operation("RequestStartPVPRace", &PVPMatch::RequestStartPVPRace);
    about.Operation("GetCurrentMatchQueue", &PVPMatch::GetCurrentMatchQueue);
    about.Operation("GetMatchMembersNum", &PVPMatch::GetMatchMembersNum);
    about.Operation("GetMemberInfo", &PVPMatch::GetMemberInfo);
    about.StaticOperation("GetRaceTypeByQueueId", &PVPMatch::GetRaceTypeByQueueId);
    // The handlers write through curMatchQueue and confirmFail without a null check, so scripts
    // must not leave either empty.
    about.State("curMatchQueue", &PVPMatch::curMatchQueue);
    about.Needed();
    about.State("matchMembers", &PVPMatch::matchMembers);
    about.State("confirmFail", &PVPMatch::confirmFail);
    about.Needed();
    about.State("IsMatching", &PVPMatch::IsMatching);
    about.State("EnterRoomRemainTime", &PVPMatch::EnterRoomRemainTime);
}

void PVPMatch::RegisterNetmsgFunc() {
    // Tells the scripts itself once the handler is done, so the handlers needn't do it and scripts
    // find the new state in place. It holds this object's address, so the object must outlive the
    // registration.
    auto hear = [this](uint32_t id, void (PVPMatch::*handler)(const NetMsgPtr&)) {
        NetMsgService::instance()->RegisterHandler(id, NetMsgService::Handler([this, handler](const NetMsgPtr& msg) {
                                                       (this->*handler)(msg);
                                                       LuaManager::instance()->OnReceiveMsg(msg->Type);
                                                   }));
    };
    hear(MSG_MATCH_JOIN_RES, &PVPMatch::ResponseMatchRes);
    hear(MSG_MATCH_CANCEL_MATCH_RES, &PVPMatch::ResponseMatchCancel);
    hear(MSG_MATCH_NOTIFY_CONFIRM_RES, &PVPMatch::ResponseMatchConfirm);
    hear(MSG_MATCH_NOTIFY_CONFIRM_STATUS_RES, &PVPMatch::ResponseNotifyConfirmStatus);
    hear(MSG_MATCH_CONFIRM_FAIL_RES, &PVPMatch::ResponseMatchConfirmFail);
}

// IsMatching isn't set here but in ResponseMatchRes, so it stays as it was until the server
// answers.
void PVPMatch::RequestMatchJoin() {
    MsgMatch_Join_Req request;
    request.set_matchtype(EN_MATCH_TYPE_RACING);
    SendRequest(MSG_MATCH_JOIN_REQ, request);
}

void PVPMatch::RequestCancelMatching() { SendRequest(MSG_MATCH_CANCEL_MATCH_REQ, MsgMatch_CancelMatch_Req()); }

// A refusal is sent too, as the same message with false.
void PVPMatch::RequestMatchConfirm(bool bConfirm) {
    MsgMatch_ReplyConfirm_Req request;
    request.set_isconfirm(bConfirm);
    SendRequest(MSG_MATCH_REPLY_CONFIRM_REQ, request);
}

std::shared_ptr<PVPMemberInfo> PVPMatch::GetMemberInfo(int nIndex) const {
    // A negative index is caught before the cast to size_t would turn it into a huge one.
    return nIndex >= 0 && nIndex < GetMatchMembersNum() ? matchMembers[size_t(nIndex)] : nullptr;
}

void PVPMatch::ResponseMatchRes(const NetMsgPtr& msg) {
    curMatchQueue->estimateTime = msg->ToProtocalObject<MsgMatch_Join_Res>().estimatetime();
    IsMatching = true;
}

// Only the flag changes; the estimated time and the members stay as they were.
void PVPMatch::ResponseMatchCancel(const NetMsgPtr&) { IsMatching = false; }

void PVPMatch::ResponseMatchConfirm(const NetMsgPtr& msg) {
    auto offer = msg->ToProtocalObject<MsgMatch_NotifyConfirm_Res>();
    // Members of an earlier offer must go first, or the new ones would be added behind them.
    matchMembers.clear();
    for (auto& entry : offer.membrearry()) {
        matchMembers.push_back(std::make_shared<PVPMemberInfo>());
        // Name and confirmation are all that is taken from an entry; pdbid and avatarID keep their
        // defaults.
        matchMembers.back()->name = StringDecode::PlayerName(entry.name());
        matchMembers.back()->bConfirm = entry.isconfirm();
    }
    // The search ends with the offer, before anyone has to confirm.
    IsMatching = false;
    RaceMode::instance()->CurRaceType = GetRaceTypeByQueueId(offer.matchtype());
    // Only the number's type changes here, not its unit.
    EnterRoomRemainTime = float(offer.validtime());
}

/// The server says so when all have.
void PVPMatch::ResponseNotifyConfirmStatus(const NetMsgPtr&) {
    // The message's content isn't read: its arrival alone marks each member as confirmed.
    for (auto& member : matchMembers) member->bConfirm = true;
}

void PVPMatch::ResponseMatchConfirmFail(const NetMsgPtr& msg) {
    // Only the kind of failure is stored. The members stay listed until the next offer.
    confirmFail->failedType = msg->ToProtocalObject<MsgMatch_ConfirmFail_Res>().result();
    IsMatching = false;
}
