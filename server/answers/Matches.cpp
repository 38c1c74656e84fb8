/*
 * Brings players together for a race. Join puts a player into the one match that is still open or
 * makes a new one; when it is full or its time is up, Offer asks all members to confirm. Who
 * declines or is too late is dismissed, and as soon as all who are left have confirmed, the battle
 * starts. Sessions and timers share the match, while its members point back to their sessions, so
 * a session must go through LeaveMatch before it ends.
 */
#include <algorithm>
#include <random>

#include "messages/ids.pb.h"
#include "messages/room.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

constexpr int timeToFill = 5000;      ///< ms after the first one has come; robots take the places that are left
constexpr int timeToConfirm = 15000;  ///< ms
constexpr size_t mostMembers = 6;
constexpr uint32_t declined = 1, tooLate = 2;  ///< why a match is over for somebody

int RestOf(const Match& match) {  ///< ms
    auto rest = match.deadline - std::chrono::steady_clock::now();
    // A deadline that has passed gives 0, not a negative rest that would turn into a huge unsigned
    // number.
    return std::max(0, int(std::chrono::duration_cast<std::chrono::milliseconds>(rest).count()));
}

// Sent again on every change, so that all members see who has confirmed and how long they still
// have.
void TellOffer(const Match& match) {
    MsgMatch_NotifyConfirm_Res offer;
    for (auto& member : match.members) {
        auto* entry = offer.add_membrearry();
        entry->set_actorid(member.who->player->Id());
        entry->set_name(member.who->player->name);
        entry->set_isconfirm(member.isComing);
    }
    // Rounded up to whole seconds: 14001 ms are told as 15, 1 ms as 1, and only 0 as 0.
    offer.set_validtime(uint32_t(RestOf(match) + 999) / 1000);
    offer.set_matchtype(EN_MATCH_TYPE_RACING);
    for (auto& member : match.members) member.who->Send(MSG_MATCH_NOTIFY_CONFIRM_RES, offer);
}

/// One of those that are made for races against others.
uint32_t DrawMap(PracticeServer& server) {
    std::vector<uint32_t> maps;
    for (const TableRow& row : server.tables.Rows("AutodromeMapData"))
        if (row.Number("isPVP")) maps.push_back(uint32_t(row.Number("id")));
    // Map 1 stands in when the table has no such row, as a remainder by 0 must not happen.
    return maps.empty() ? 1 : maps[std::random_device{}() % maps.size()];
}

/// As soon as all who are left are coming.
void StartWhenComplete(Match& match) {
    bool isComplete =
        std::all_of(match.members.begin(), match.members.end(), [](auto& member) { return member.isComing; });
    // all_of is true for no members at all, so an empty match has to be ruled out separately.
    if (match.members.empty() || !isComplete) return;
    std::vector<std::shared_ptr<Session>> racers;
    // Empties the match before the battle begins, so the confirmation timer, which still runs,
    // finds nobody to dismiss.
    for (auto& member : std::exchange(match.members, {})) {
        member.who->match = nullptr;
        member.who->Send(MSG_MATCH_NOTIFY_CONFIRM_STATUS_RES);
        // Members are held by plain pointers; from here on the list of racers keeps the sessions
        // alive.
        racers.push_back(member.who->shared_from_this());
    }
    StartBattle(racers, DrawMap(racers.front()->server));
}

void Dismiss(Session& who, uint32_t why) {
    // Does nothing for somebody without a match, so Confirm can use this for answers that come too
    // late.
    LeaveMatch(who);
    MsgMatch_ConfirmFail_Res message;
    message.set_result(why);
    who.Send(MSG_MATCH_CONFIRM_FAIL_RES, message);
}

void Close(Match& match) {
    // Goes through a copy because Dismiss erases from the list. When the last undecided one is
    // out, LeaveMatch starts the race for the others.
    for (auto& member : std::vector(match.members))
        if (!member.isComing) Dismiss(*member.who, tooLate);
}

void Offer(PracticeServer& server, const std::shared_ptr<Match>& match) {
    // Both the timer and the sixth member lead here. Whichever comes second finds the offer made,
    // and a match that everybody has left is dropped.
    if (match->isOffered || match->members.empty()) return;
    match->isOffered = true;
    match->deadline = std::chrono::steady_clock::now() + std::chrono::milliseconds(timeToConfirm);
    // The timer holds the match itself, so it is still there even if all sessions have let go of
    // it.
    server.Later(timeToConfirm, [match] { Close(*match); });
    TellOffer(*match);
}

void Join(Session& who, const MsgMatch_Join_Req& request) {
    if (!who.match) {
        LeaveRoom(who);
        for (auto& session : who.server.Players())
            if (session->match && !session->match->isOffered) who.match = session->match;
        if (!who.match) {
            who.match = std::make_shared<Match>();
            who.server.Later(timeToFill, [&server = who.server, match = who.match] { Offer(server, match); });
        }
        who.match->members.push_back({&who});
    }
    // Asking twice doesn't add a member twice; it only repeats the answer and, if there is one,
    // the offer.
    MsgMatch_Join_Res answer;
    answer.set_matchtype(request.matchtype());
    answer.set_estimatetime(timeToFill / 1000);
    who.Send(MSG_MATCH_JOIN_RES, answer);
    if (who.match->isOffered) return TellOffer(*who.match);
    if (who.match->members.size() == mostMembers) Offer(who.server, who.match);
}

void Confirm(Session& who, bool isComing) {
    if (!who.match || !who.match->isOffered) return Dismiss(who, tooLate);
    if (!isComing) return Dismiss(who, declined);
    // A copy of its own, because starting the race clears the pointer in the session.
    auto match = who.match;
    // Only ever sets the flag of this one member; the others keep theirs.
    for (auto& member : match->members) member.isComing |= member.who == &who;
    TellOffer(*match);
    StartWhenComplete(*match);
}

}  // namespace

void LeaveMatch(Session& who) {
    // Cleared first, so a second call, say for a lost connection and then for the end, returns at
    // once.
    auto match = std::exchange(who.match, nullptr);
    if (!match) return;
    std::erase_if(match->members, [&](auto& member) { return member.who == &who; });
    // Before the offer nobody has seen a list, so there is nothing to tell and nothing to start.
    if (!match->isOffered) return;
    TellOffer(*match);
    // The one who left may have been the last one the others were waiting for.
    StartWhenComplete(*match);
}

void AnswerMatches(PracticeServer& server) {
    server.On<MsgMatch_Join_Req>(MSG_MATCH_JOIN_REQ, Join);
    server.On<MsgMatch_CancelMatch_Req>(MSG_MATCH_CANCEL_MATCH_REQ, [](Session& who, auto&) {
        LeaveMatch(who);
        who.Send(MSG_MATCH_CANCEL_MATCH_RES);
    });
    server.On<MsgMatch_ReplyConfirm_Req>(MSG_MATCH_REPLY_CONFIRM_REQ,
                                         [](Session& who, const auto& request) { Confirm(who, request.isconfirm()); });
    server.OnLost(Door::Gate, LeaveMatch);
    server.OnEnd(LeaveMatch);
}
