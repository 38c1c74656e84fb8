#include "messages/garage.pb.h"
#include "messages/ids.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

void AnswerSignIn(PracticeServer& server) {
    server.OnCall("RequestSignInInfo", [](Session& who, const ScriptCall&) {
        MsgAction_SignIn_Data_Res answer;
        answer.set_day(who.player->signIn.day);
        answer.set_flag(who.player->signIn.taken);
        who.Send(MSG_ACTION_SIGN_IN_DATA_RES, answer);
    });
}
