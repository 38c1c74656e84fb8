#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "messages/shared.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

void AnswerGuides(PracticeServer& server) {
    server.OnCall("RequestSetClientProp", [](Session& who, const ScriptCall& call) {
        if (call.Number(1) == CLIENT_PROP_STEP) who.player->guides.step = call.Number(2);
        if (call.Number(1) == CLIENT_PROP_MAIN_STEP) who.player->guides.menuStep = call.Number(2);
    });
    server.OnCall("RequestFinishNoodGuide", [](Session& who, const ScriptCall&) {
        who.player->guides.isFinished = 1;
        MsgGameResource_DropPrize_Res prize;
        prize.set_moudleid(EN_DROP_NOTIFY_TYPE_NOODGUIDE);
        who.Send(MSG_GAMER_DROP_PRIZE_RES, prize);
    });
}
