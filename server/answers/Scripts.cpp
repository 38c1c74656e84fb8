/*
 * Answers the script calls that the client sends as text, and its question for the time. Each
 * script is cut into a name and parameters, and the name picks the function that changes or reads
 * server.player and replies through the gate. A name that is not listed gets no reply.
 */
#include <cstdlib>
#include <ctime>

#include "messages/common.pb.h"
#include "messages/garage.pb.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

/// "Name&1=7&2='text'"
struct Call {
    explicit Call(const std::string& text) {
        size_t at = text.find('&');
        // Without a '&' the whole text is the name and there are no parameters.
        name = text.substr(0, at);
        while (at != std::string::npos) {
            size_t next = text.find('&', at + 1);
            std::string parameter = text.substr(at + 1, next == std::string::npos ? next : next - at - 1);
            // "1=7" becomes "7". Without a '=' the search yields npos, which wraps to 0 when 1 is
            // added, so the whole parameter is kept. The number in front is dropped: the order in
            // the text decides, not the number.
            std::string value = parameter.substr(std::min(parameter.size(), parameter.find('=') + 1));
            // A single quote mark alone is not a pair, hence the test of the size.
            if (value.size() > 1 && value.front() == '\'' && value.back() == '\'')
                value = value.substr(1, value.size() - 2);
            parameters.push_back(value);
            at = next;
        }
    }
    // Counts from 1, as the script does. A parameter that was not sent is empty.
    std::string Text(size_t number) const { return number <= parameters.size() ? parameters[number - 1] : ""; }
    // Missing text or text without leading digits gives 0.
    uint32_t Number(size_t number) const { return uint32_t(std::strtoul(Text(number).c_str(), nullptr, 10)); }

    std::string name;
    std::vector<std::string> parameters;
};

void TellSignIn(PracticeServer& server) {
    MsgAction_SignIn_Data_Res answer;
    answer.set_day(server.player.signInDay);
    answer.set_flag(server.player.signInFlag);
    server.Send(Door::Gate, MSG_ACTION_SIGN_IN_DATA_RES, answer);
}

void ChangeCar(PracticeServer& server, const std::string& id) {
    // A car that the player does not own changes nothing and gets no answer.
    if (!server.player.FindCar(id)) return;
    server.player.carInUse = id;
    MsgAction_ChangeUseCar_Res answer;
    answer.set_idcar(id);
    server.Send(Door::Gate, MSG_ACTION_CHANGEUSECAR_RES, answer);
}

// Two properties are kept; others are ignored.
void SetGuide(Player& player, uint32_t property, uint32_t value) {
    if (property == CLIENT_PROP_STEP) player.guideStep = value;
    if (property == CLIENT_PROP_MAIN_STEP) player.guideMain = value;
}

void FinishGuide(PracticeServer& server) {
    server.player.guideFinished = 1;
    MsgGameResource_DropPrize_Res prize;
    prize.set_moudleid(EN_DROP_NOTIFY_TYPE_NOODGUIDE);
    server.Send(Door::Gate, MSG_GAMER_DROP_PRIZE_RES, prize);
}

}  // namespace

void AnswerScripts(PracticeServer& server) {
    // The handler holds the server by reference, so the server must outlive it.
    server.On<MsgCommon_Zone_RunLuaScript_Req>(MSG_COMMON_ZONE_RUNLUASCRIPT_REQ, [&server](const auto& request) {
        Call call(request.script());
        // The names differ, so at most one of these lines acts.
        if (call.name == "RequestSignInInfo") TellSignIn(server);
        if (call.name == "Request_Car_ChangeUseCar") ChangeCar(server, call.Text(1));
        if (call.name == "RequestSetClientProp") SetGuide(server.player, call.Number(1), call.Number(2));
        if (call.name == "RequestFinishNoodGuide") FinishGuide(server);
        if (call.name == "RequestEnterStage") EnterStage(server, call.Number(1));
    });
    server.On<MsgCommon_SyncServerTime_Req>(MSG_COMMON_SYNC_SERVER_TIME_REQ, [&server](auto&) {
        MsgCommon_SyncServerTime_Res answer;
        answer.set_servertime(uint32_t(std::time(nullptr)));
        server.Send(Door::Gate, MSG_COMMON_SYNC_SERVER_TIME_RES, answer);
    });
}
