/*
 * Gives out a seven-day sign-in reward, one per local calendar date. Both calls pass the player's
 * record through Turn first, so the info call and the claim see the same day. A claim then marks
 * the day's bit, stores the date and hands over the reward.
 */
#include <algorithm>
#include <ctime>

#include "messages/garage.pb.h"
#include "messages/ids.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

enum Result { signedIn = 0, signedInBefore = 1, failed = 4 };

uint32_t Today() {
    constexpr long day = 24 * 60 * 60;
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    // Adding the zone's offset before dividing makes the number change at local midnight: at
    // UTC+2, 22:00 UTC already counts as the next day.
    return uint32_t((now + local.tm_gmtoff) / day);
}

/// A day whose reward was taken is followed by the next one, on another date; nobody loses one by staying away.
void Turn(SignInRecord& record) {
    // Keeps the shifts by day - 1 within bits 0 to 6.
    record.day = std::clamp(record.day, 1u, 7u);
    bool isTaken = record.taken & (1u << (record.day - 1));
    if (!isTaken || record.date == Today()) return;
    // Day 7 wraps to 1, and the cleared bits start a new round.
    record.day = record.day % 7 + 1;
    if (record.day == 1) record.taken = 0;
}

void SignIn(Session& who, const ScriptCall& call) {
    SignInRecord& record = who.player->signIn;
    Turn(record);
    uint32_t bit = 1u << (record.day - 1);
    const TableRow* reward = who.server.tables.Find("dailyLoginData", record.day);
    MsgAction_Sign_In_Res answer;
    answer.set_value(record.taken & bit ? signedInBefore : reward ? signedIn : failed);
    std::string instead;  // the client shows the day's own reward by itself
    if (answer.value() == signedIn) {
        record.taken |= bit;
        record.date = Today();
        std::string worth = Worth(who, reward->Number("itemid"), uint64_t(reward->Number("itemnum")));
        // Asked before Give, which could itself change the answer.
        if (HasAlready(who, reward->Number("itemid"))) instead = worth;
        Give(who, worth);
    }
    who.Send(MSG_ACTION_SIGN_IN_RES, answer);
    who.Answered(call.name, instead);
}

}  // namespace

void AnswerSignIn(PracticeServer& server) {
    server.OnCall("RequestSignInInfo", [](Session& who, const ScriptCall&) {
        Turn(who.player->signIn);
        MsgAction_SignIn_Data_Res answer;
        answer.set_day(who.player->signIn.day);
        answer.set_flag(who.player->signIn.taken);
        who.Send(MSG_ACTION_SIGN_IN_DATA_RES, answer);
    });
    server.OnCall("RequestSignIn", SignIn);
}
