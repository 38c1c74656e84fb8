/*
 * Answers a request for an endpoint with two messages in a row: an empty confirmation, then the
 * loopback address with the port of the login door.
 */
#include "messages/ids.pb.h"
#include "messages/login.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

void AnswerDirectory(PracticeServer& server) {
    server.OnStranger<MsgDirLogin_GetEndpoint_Req>(MSG_C2LD_ENDPOINT_REQ, [](Session& who, auto&) {
        who.Send(MSG_C2LD_ENDPOINT_RES);
        MsgDirLogin_LoginEndpoint_Res place;
        place.set_ip("127.0.0.1");
        place.set_nport(uint32_t(who.server.Port(Door::Login)));
        who.Send(MSG_C2LD_LOGINENDPOINT_RES, place);
    });
}
