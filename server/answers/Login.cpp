/*
 * Lets a client in by account and password, as a guest or with a publisher's user, and creates
 * accounts. All successful ways end in Accept, which binds the player to the session, draws a new
 * key and token and sends the one world there is. The password that reaches the accounts is a
 * digest for guests and publisher users, so creating and checking must treat it alike. Once in the
 * world, the client is told where the gate is.
 */
#include <random>

#include "engine/platform/Digest.h"
#include "messages/ids.pb.h"
#include "messages/login.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

constexpr uint32_t world = 1;

void TellState(Session& who, eClient_LoginState state) {
    MsgLogin_ActorState_Res message;
    message.set_state(state);
    who.Send(MSG_C2L_ACTOR_STATE_RES, message);
}

/// The state comes first: the client may enter the world while it handles the answer.
void Accept(Session& who, std::shared_ptr<Player> player) {
    // Everybody needs a car to race with. This has to happen before the next line, which gives the
    // player away.
    if (player->cars.owned.empty()) OwnCar(*player, 10001);
    who.server.LogIn(who, std::move(player));
    // The lowest bit is always set, so the key is never 0.
    who.key = std::random_device()() | 1;
    who.token = Accounts::RandomText();
    // What an earlier login on this session left here must not outlive the new key and token.
    who.ucode.clear();
    TellState(who, ECLIENT_LOGINSTATE_SELECTWORLD);
    MsgLogin_AccountLogin_Res answer;
    answer.set_key(who.key);
    answer.set_token(who.token);
    answer.set_lastworldid(world);
    answer.set_nworldcount(1);
    answer.add_worldlist()->set_worldid(world);
    who.Send(MSG_C2L_ACCOUNT_LOGIN_RES, answer);
}

void Enter(Session& who, const std::string& account, const std::string& password) {
    auto player = who.server.accounts.Find(account);
    // An unknown account and a wrong password lead to the same answer below.
    if (player && Accounts::IsPassword(*player, password)) return Accept(who, std::move(player));
    // Sends the client back to its login state, besides the text that says why.
    TellState(who, ECLIENT_LOGINSTATE_LOGIN);
    who.Refuse("账号或密码错误");
}

bool IsSigned(const PracticeServer& server, const MsgLogin_AccountLogin_Req& request) {
    const std::string& salt = server.Settings().salt;
    // An empty salt in the settings turns the check off. Otherwise the client must send the digest
    // of account, login time and salt joined by underscores, as in MD5 of "name_1000_salt", in the
    // form AsciiMd5 writes.
    return salt.empty() || request.authority() == engine::AsciiMd5(request.account() + "_" +
                                                                   std::to_string(request.logintime()) + "_" + salt);
}

void Register(Session& who, const MsgLogin_CreateAccount_Req& request) {
    // Create returns false for a name that is taken. Success only confirms the account; the client
    // still has to log in with it.
    if (!who.server.accounts.Create(request.account(), request.password())) return who.Refuse("这个账号已经有人用了");
    who.Send(MSG_C2L_CREATE_ACCOUNT_RES);
}

// Doesn't log anybody in: the client gets a name and a password and comes back with them.
void MakeGuest(Session& who) {
    MsgLogin_VisitorLogin_Res answer;
    answer.set_password(Accounts::RandomText().substr(0, 8));
    // Tries guest1, guest2 and so on until Create takes one; the account in the answer stays empty
    // until then and so keeps the loop going.
    for (int number = 1; answer.account().empty(); ++number) {
        std::string account = "guest" + std::to_string(number);
        // The account gets the digest while the answer carries the plain text, which is why a
        // returning guest's password is digested before the check.
        if (who.server.accounts.Create(account, engine::AsciiMd5(answer.password()))) answer.set_account(account);
    }
    who.Send(MSG_C2L_VISITOR_LOGIN_RES, answer);
}

/// Nobody can be asked whether the token is good, so the first one that comes for a user is his.
void EnterFromPublisher(Session& who, const MsgLogin_ThirdAccountLogin_Req& request) {
    MsgLogin_ThirdActcountInfo_VH_Android user;
    // A message that can't be parsed is refused, and so is one without a user or token, before any
    // account is made.
    if (!user.ParseFromString(request.extenddata()) || user.userid().empty() || user.token().empty())
        return who.Refuse("登录验证失败");
    std::string account = "publisher" + user.userid();
    // Made only on the first visit. Later ones find the account, and Enter compares their token
    // with that first one.
    if (!who.server.accounts.Find(account)) who.server.accounts.Create(account, engine::AsciiMd5(user.token()));
    Enter(who, account, engine::AsciiMd5(user.token()));
}

}  // namespace

void AnswerLogin(PracticeServer& server) {
    server.OnStranger<MsgLogin_HandShake_Req>(MSG_C2L_HANDSHAKE_REQ,
                                              [](Session& who, auto&) { who.Send(MSG_C2L_HANDSHAKE_RES); });
    server.OnStranger<MsgLogin_CreateAccount_Req>(MSG_C2L_CREATE_ACCOUNT_REQ, Register);
    server.OnStranger<MsgLogin_AccountLogin_Req>(MSG_C2L_ACCOUNT_LOGIN_REQ,
                                                 [](Session& who, const MsgLogin_AccountLogin_Req& request) {
                                                     if (IsSigned(who.server, request))
                                                         return Enter(who, request.account(), request.password());
                                                     TellState(who, ECLIENT_LOGINSTATE_LOGIN);
                                                     who.Refuse("登录验证失败");
                                                 });
    server.OnStranger<MsgLogin_VisitorLogin_Req>(
        MSG_C2L_VISITOR_LOGIN_REQ, [](Session& who, const MsgLogin_VisitorLogin_Req& request) {
            // A guest who has an account here would only ask again with what came back. Whose account was deleted may
            // find its name with another guest.
            auto player = who.server.accounts.Find(request.account());
            bool isHis = player && Accounts::IsPassword(*player, engine::AsciiMd5(request.password()));
            if (isHis) Accept(who, std::move(player));
            else MakeGuest(who);
        });
    server.OnStranger<MsgLogin_ThirdAccountLogin_Req>(MSG_C2L_THIRD_ACCOUNT_LOGIN_REQ, EnterFromPublisher);
    server.On<MsgLogin_EnterGame_OK_Req>(MSG_C2L_ENTERGAME_OK_REQ, [](Session& who, auto&) {
        MsgLogin_EnterGame_OK_Res answer;
        // The client takes its next address from this text, so the port has to be the one the gate
        // really listens on.
        answer.set_endpoint("-h 127.0.0.1 -p " + std::to_string(who.server.Port(Door::Gate)) + " -w 1");
        who.Send(MSG_C2L_ENTERGAME_OK_RES, answer);
    });
    server.On<MsgLogin_CancelAccount_Req>(MSG_C2L_CANCEL_ACCOUNT_REQ,
                                          [](Session& who, auto&) { TellState(who, ECLIENT_LOGINSTATE_LOGIN); });
}
