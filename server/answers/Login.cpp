#include <algorithm>
#include <random>

#include "engine/platform/Digest.h"
#include "messages/ids.pb.h"
#include "messages/login.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

constexpr uint32_t world = 1;

std::string Digest(const std::string& text) {
    std::string digest = engine::ToHex(engine::Md5(text));
    std::transform(digest.begin(), digest.end(), digest.begin(),
                   [](char letter) { return char(std::toupper(letter)); });
    return digest;
}

std::string RandomToken() {
    std::random_device random;
    std::string bytes;
    for (int i = 0; i < 16; ++i) bytes += char(random());
    return engine::ToHex(bytes);
}

void TellState(PracticeServer& server, eClient_LoginState state) {
    MsgLogin_ActorState_Res message;
    message.set_state(state);
    server.Send(Door::Login, MSG_C2L_ACTOR_STATE_RES, message);
}

/// The state comes first: the client may enter the world while it handles the answer.
void Accept(PracticeServer& server, const std::string& account) {
    server.player.account = account;
    server.player.key = std::random_device()() | 1;
    server.player.token = RandomToken();
    TellState(server, ECLIENT_LOGINSTATE_SELECTWORLD);
    MsgLogin_AccountLogin_Res answer;
    answer.set_key(server.player.key);
    answer.set_token(server.player.token);
    answer.set_lastworldid(world);
    answer.set_nworldcount(1);
    answer.add_worldlist()->set_worldid(world);
    server.Send(Door::Login, MSG_C2L_ACCOUNT_LOGIN_RES, answer);
}

bool IsSigned(const PracticeServer& server, const MsgLogin_AccountLogin_Req& request) {
    const std::string& salt = server.Settings().salt;
    return salt.empty() ||
           request.authority() == Digest(request.account() + "_" + std::to_string(request.logintime()) + "_" + salt);
}

}  // namespace

void AnswerLogin(PracticeServer& server) {
    server.On<MsgLogin_HandShake_Req>(MSG_C2L_HANDSHAKE_REQ,
                                      [&server](auto&) { server.Send(Door::Login, MSG_C2L_HANDSHAKE_RES); });
    server.On<MsgLogin_CreateAccount_Req>(MSG_C2L_CREATE_ACCOUNT_REQ, [&server](const auto& request) {
        MsgLogin_CreateAccount_Res answer;
        answer.set_result(server.player.accounts.emplace(request.account(), request.password()).second ? 0 : 1);
        server.Send(Door::Login, MSG_C2L_CREATE_ACCOUNT_RES, answer);
    });
    server.On<MsgLogin_AccountLogin_Req>(MSG_C2L_ACCOUNT_LOGIN_REQ, [&server](const auto& request) {
        const std::string& known = server.player.accounts.emplace(request.account(), request.password()).first->second;
        bool isRight = !request.account().empty() && known == request.password() && IsSigned(server, request);
        if (isRight) Accept(server, request.account());
        else TellState(server, ECLIENT_LOGINSTATE_LOGIN);
    });
    server.On<MsgLogin_VisitorLogin_Req>(MSG_C2L_VISITOR_LOGIN_REQ, [&server](const auto& request) {
        // A guest who has an account already would only ask again with what came back.
        if (!request.account().empty()) return Accept(server, request.account());
        MsgLogin_VisitorLogin_Res answer;
        answer.set_account("guest" + std::to_string(server.player.accounts.size() + 1));
        answer.set_password(RandomToken().substr(0, 8));
        server.player.accounts[answer.account()] = Digest(answer.password());
        server.Send(Door::Login, MSG_C2L_VISITOR_LOGIN_RES, answer);
    });
    server.On<MsgLogin_EnterGame_OK_Req>(MSG_C2L_ENTERGAME_OK_REQ, [&server](auto&) {
        MsgLogin_EnterGame_OK_Res answer;
        answer.set_endpoint("-h 127.0.0.1 -p " + std::to_string(server.Port(Door::Gate)) + " -w 1");
        server.Send(Door::Login, MSG_C2L_ENTERGAME_OK_RES, answer);
    });
}
