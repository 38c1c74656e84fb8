/*
 * Tests the client's transport against a server in the same test: first how frames are cut,
 * refused and told apart, then how lost or silent servers are reached again or given up. Frames
 * with running numbers show what arrived, how often and in which order. The reconnection tests
 * steer the server by shutting doors, holding back answers or resetting lines, and judge by its
 * arrivals, its visits and the message boxes. Handlers and situation have to be set before the
 * event that a test provokes.
 */
#include <algorithm>

#include "game/login/LoadingMode.h"
#include "game/login/ModuleLogin.h"
#include "messages/common.pb.h"
#include "tests/server/NetClient.h"

using namespace ClientMessage;

namespace {

// Notes the number of each time message that could be parsed, in order of arrival; a body that
// fails to parse adds nothing.
struct NetTransport : NetClient {
    void SetUp() override {
        NetClient::SetUp();
        On(MSG_COMMON_SYNC_SERVER_TIME_RES, [this](const NetMsgPtr& msg) {
            heard.push_back(msg->ToProtocalObject<MsgCommon_SyncServerTime_Res>().servertime());
        });
    }
    std::string Numbered(uint32_t number) {
        MsgCommon_SyncServerTime_Res message;
        message.set_servertime(number);
        return MakeFrame(MSG_COMMON_SYNC_SERVER_TIME_RES, message.SerializeAsString());
    }
    std::vector<uint32_t> heard;  ///< numbers of those messages
};

// The numbers 1 to last, as heard holds them when nothing was lost, doubled or swapped.
std::vector<uint32_t> UpTo(uint32_t last) {
    std::vector<uint32_t> numbers(last);
    for (uint32_t i = 0; i < last; ++i) numbers[i] = i + 1;
    return numbers;
}

TEST_F(NetTransport, EachFrameArrivesOnceHoweverTheStreamIsCut) {
    ASSERT_TRUE(Connect(TCPType::GATE, Door::Gate));
    // The first two frames leave byte by byte, so the client has to put them together. The hundred
    // frames from 3 to 102 then go out in one piece, and it has to take them apart.
    server.SplitWrites(1);
    server.SendBytes(Door::Gate, Numbered(1) + Numbered(2));
    server.SplitWrites(SIZE_MAX);
    std::string many;
    for (uint32_t i = 3; i <= 102; ++i) many += Numbered(i);
    server.SendBytes(Door::Gate, many);
    EXPECT_TRUE(RunUntil([this] { return heard.size() >= 102; }));
    // The wait accepts more than 102, so that this comparison can find a frame that came twice.
    EXPECT_EQ(heard, UpTo(102));
}

TEST_F(NetTransport, BadFramesCostNothingButThemselves) {
    // Registered ahead of the counter below: an exception in one handler must not keep the frame
    // from the next.
    On(MSG_COMMON_SYNC_SERVER_TIME_RES, [](const NetMsgPtr&) { throw Error("a handler that fails"); });
    int last = 0;
    On(MSG_COMMON_SYNC_SERVER_TIME_RES, [&last](const NetMsgPtr&) { ++last; });
    ASSERT_TRUE(Connect(TCPType::GATE, Door::Gate));
    using namespace std::string_literals;
    // In turn: a length of 0, a length too short for an id, an unknown id, a body that does not
    // parse, and a good frame. The counter does not look at bodies and so reaches 2, while heard
    // gets only the last. The suffix s keeps the zero bytes.
    server.SendBytes(Door::Gate, "\0\0"s + "\3\0abc"s + MakeFrame(77, "nobody knows it") +
                                     MakeFrame(MSG_COMMON_SYNC_SERVER_TIME_RES, "\xFF\xFF") + Numbered(1));
    EXPECT_TRUE(RunUntil([&last] { return last == 2; }));
    EXPECT_EQ(heard, UpTo(1));
}

TEST_F(NetTransport, ConnectionsOpenAndCloseInAnyOrder) {
    const std::pair<TCPType, Door> all[] = {
        {TCPType::LOGIN, Door::Login}, {TCPType::GATE, Door::Gate}, {TCPType::BATTLE, Door::BattleGate}};
    // Starts sorted, as next_permutation ends its round only after the last order in sequence.
    // With six orders of closing for each of six of opening, 36 cases are tried.
    std::array<int, 3> opening{0, 1, 2};
    do {
        std::array<int, 3> closing{0, 1, 2};
        do {
            heard.clear();
            for (int i : opening) ASSERT_TRUE(Connect(all[i].first, all[i].second));
            for (int i : opening) server.SendBytes(all[i].second, Numbered(1));
            NetManager::SendMessageToServer(MSG_COMMON_SYNC_SERVER_TIME_REQ, "");
            // Three frames were sent directly, one on each line; the fourth is the server's answer
            // to the request for the time.
            ASSERT_TRUE(RunUntil([this] { return heard.size() >= 4; }));
            for (int i : closing) NetManager::DisConnect(all[i].first);
            EXPECT_TRUE(NetManager::IsAllNetStateDisconnect());
        } while (std::next_permutation(closing.begin(), closing.end()));
    } while (std::next_permutation(opening.begin(), opening.end()));
}

TEST_F(NetTransport, ANewConnectionKnowsNothingOfAFrameThatTheOldOneLost) {
    ASSERT_TRUE(Connect(TCPType::GATE, Door::Gate));
    ASSERT_TRUE(Connect(TCPType::LOGIN, Door::Login));  // keeps the threads alive
    // Five bytes hold the length and three of the four bytes of the id, so the client is left
    // waiting for the rest.
    server.SendBytes(Door::Gate, Numbered(1).substr(0, 5));
    RunOnTheWall(100);
    NetManager::DisConnect(TCPType::GATE);
    ASSERT_TRUE(Connect(TCPType::GATE, Door::Gate));
    ASSERT_TRUE(RunUntil([this] {
        server.SendBytes(Door::Gate, Numbered(1));
        return !heard.empty();
    }));
    // Had the old bytes been kept, the new frame would have been taken as their continuation and
    // read wrongly.
    EXPECT_EQ(heard.front(), 1u);
}

TEST_F(NetTransport, RefusesWhatCannotBeSent) {
    // An empty address, ports outside 0 to 65535 and a type that is already connected all give no
    // operation to wait for.
    EXPECT_EQ(NetManager::Connect(TCPType::GATE, "", 80), nullptr);
    EXPECT_EQ(NetManager::Connect(TCPType::GATE, "127.0.0.1", 65536), nullptr);
    EXPECT_EQ(NetManager::Connect(TCPType::GATE, "127.0.0.1", -1), nullptr);
    ASSERT_TRUE(Connect(TCPType::GATE, Door::Gate));
    EXPECT_EQ(NetManager::Connect(TCPType::GATE, "127.0.0.1", server.Port(Door::Gate)), nullptr);
    // One byte too long, and below it an answer's id, which has no route. The good request goes
    // last: once it has arrived, a count of 1 shows that the other two were not sent before it.
    NetManager::SendMessageToServer(MSG_COMMON_ZONE_RUNLUASCRIPT_REQ, std::string(NetMsg::longestBody + 1, 'x'));
    NetManager::SendMessageToServer(MSG_COMMON_SYNC_SERVER_TIME_RES, "");
    NetManager::SendMessageToServer(MSG_COMMON_SYNC_SERVER_TIME_REQ, "");
    ASSERT_TRUE(server.WaitFor(MSG_COMMON_SYNC_SERVER_TIME_REQ));
    EXPECT_EQ(server.Arrivals().size(), 1u);
}

// --- reconnection ---------------------------------------------------------------------------------------------------

struct NetReconnection : NetTransport {
    void SetUp() override {
        NetTransport::SetUp();
        // Greets the login server only. Tests that win back a gate end the handshake by hand and
        // so can look at the state before it.
        NetManager::hooks.shakeHands = [](TCPType type) {
            if (type == TCPType::LOGIN) NetManager::SendMessageToServer(MSG_C2L_HANDSHAKE_REQ, "");
        };
        On(MSG_C2L_HANDSHAKE_RES, [](const NetMsgPtr&) { NetReconnect::instance()->FinishHandShake(TCPType::LOGIN); });
        NetReconnectHandler::instance()->netSituation = NetSituation::Login;
        // The address is known from the start, so these tests do without the directory.
        NetManager::SetIpAndPort(TCPType::LOGIN, "127.0.0.1", server.Port(Door::Login));
    }
    // Counts what has arrived up to this moment; to show that nothing more comes, a test has to
    // wait first.
    size_t Count(uint32_t id) {
        auto all = server.Arrivals();
        return size_t(
            std::count_if(all.begin(), all.end(), [id](const Arrival& arrival) { return arrival.frame.id == id; }));
    }
};

TEST_F(NetReconnection, ALoginPortThatOpensLateIsReachedByTheThirdAttempt) {
    server.Shut(Door::Login);
    double start = Time::RealTime();
    NetManager::SendMessageToServer(MSG_C2L_ENTERGAME_OK_REQ, "");
    // Attempts are twelve seconds apart: those at 0 and 12 find the port shut, it opens at 15, and
    // the one at 24 gets through.
    RunSeconds(15);
    server.Open(Door::Login);
    ASSERT_TRUE(RunUntil([this] { return Count(MSG_C2L_ENTERGAME_OK_REQ) == 1; }));
    EXPECT_GE(Time::RealTime() - start, 24);
    // Gives a second copy of the request time to arrive before the counts are checked.
    RunOnTheWall(100);
    EXPECT_EQ(Count(MSG_C2L_ENTERGAME_OK_REQ), 1u);
    EXPECT_EQ(Count(MSG_C2L_HANDSHAKE_REQ), 1u);
    EXPECT_TRUE(boxes.empty());
}

TEST_F(NetReconnection, ASilentLoginServerIsGivenUpAfterThreeTimesTwelveSeconds) {
    Delegate<> confirm;
    // Takes the place of the usual hook and therefore fills boxes itself; it also keeps what the
    // player's OK would call.
    NetManager::hooks.showMessage = [&](int id, Delegate<> ok, Delegate<>) { boxes.push_back(id), confirm = ok; };
    server.HoldBack(MSG_C2L_HANDSHAKE_RES);
    NetManager::SendMessageToServer(MSG_C2L_ENTERGAME_OK_REQ, "");
    double start = Time::RealTime();
    ASSERT_TRUE(RunUntil([this] { return !boxes.empty(); }));
    EXPECT_EQ(boxes, std::vector<int>{170});
    // Three attempts of twelve seconds each, with one handshake sent in each of them.
    EXPECT_GE(Time::RealTime() - start, 36);
    EXPECT_EQ(Count(MSG_C2L_HANDSHAKE_REQ), 3u);
    EXPECT_FALSE(NetReconnectHandler::instance()->IsReconnecting());

    // A view asks for something before the player has answered.
    NetManager::SendMessageToServer(MSG_C2L_ENTERGAME_OK_REQ, "");
    EXPECT_TRUE(NetReconnectHandler::instance()->IsReconnecting());
    // The late answer to the old box also ends the attempt that the new request has just begun.
    confirm();
    EXPECT_FALSE(NetReconnectHandler::instance()->IsReconnecting());
}

// Each case pairs what is sent without a connection with what the server should receive. The
// handshake opens each line, then come the parked requests; some are dropped or change their
// place.
TEST_F(NetReconnection, TheFirstRequestLeavesFirstAndWhatWasParkedFollows) {
    using Ids = std::vector<uint32_t>;
    const std::pair<Ids, Ids> cases[] = {
        {{MSG_C2L_ENTERGAME_OK_REQ, MSG_C2L_SEND_BACKLOGIN_REQ, MSG_C2L_EXIT_GAME_REQ},  // an exit is of no use later
         {MSG_C2L_HANDSHAKE_REQ, MSG_C2L_ENTERGAME_OK_REQ, MSG_C2L_SEND_BACKLOGIN_REQ}},
        {{MSG_C2L_ACCOUNT_LOGIN_REQ, MSG_C2L_CANCEL_ACCOUNT_REQ},  // a login fails, and goes out again behind its end
         {MSG_C2L_HANDSHAKE_REQ, MSG_C2L_CANCEL_ACCOUNT_REQ, MSG_C2L_ACCOUNT_LOGIN_REQ}},
        {{MSG_C2L_VISITOR_LOGIN_REQ, MSG_C2L_CREATE_ACCOUNT_REQ, MSG_C2L_ACCOUNT_LOGIN_REQ},  // one login at a time
         {MSG_C2L_HANDSHAKE_REQ, MSG_C2L_ACCOUNT_LOGIN_REQ}}};
    // Brings in the login's own handlers, on which the sending again of a failed login depends.
    ModuleLogin::RegisterNetmsgFunc();
    for (auto& [sent, expected] : cases) {
        size_t before = server.Arrivals().size();
        for (uint32_t id : sent) NetManager::SendMessageToServer(id, "");
        ASSERT_TRUE(RunUntil([&] { return server.Arrivals().size() >= before + expected.size(); }));
        Ids order;
        for (const Arrival& arrival : server.Arrivals()) order.push_back(arrival.frame.id);
        // The server keeps the arrivals of earlier cases, so only those behind before belong to
        // this one.
        EXPECT_EQ(Ids(order.begin() + long(before), order.end()), expected);
        // The next case has to start without a connection again, or its requests would go out at
        // once without a handshake.
        NetManager::DisConnect(TCPType::LOGIN);
    }
}

TEST_F(NetReconnection, AGateThatWasSilentIsReachedAgain) {
    GameConfig::Instance()->enable_reconnect = true;
    ASSERT_TRUE(Connect(TCPType::GATE, Door::Gate));
    NetReconnectHandler::instance()->netSituation = NetSituation::Lobby;
    NetMsgService::instance()->InitGate();
    server.HoldBack(MSG_C2G_PING_RES);
    // Counted after the first connection, so the next visit can only be the client coming back by
    // itself.
    int visits = server.Visits(Door::Gate);
    ASSERT_TRUE(RunUntil([&] { return server.Visits(Door::Gate) > visits; }));
    server.Behave();
    ASSERT_TRUE(RunUntil([] { return NetManager::netState[TCPType::GATE] == NetState::CONNECTED; }));
    // The end of another line's handshake must not pass for the gate's; only the call for GATE
    // below ends the reconnection.
    NetReconnect::instance()->FinishHandShake(TCPType::BATTLE);  // a race that begins meanwhile
    EXPECT_TRUE(NetReconnectHandler::instance()->IsReconnecting());
    NetReconnect::instance()->FinishHandShake(TCPType::GATE);
    size_t pings = Count(MSG_C2G_PING_REQ);
    // Five further pings show that the new line lasts. A check left over from the silent one would
    // close it and raise the number of visits.
    ASSERT_TRUE(RunUntil([&] { return Count(MSG_C2G_PING_REQ) >= pings + 5; }));
    EXPECT_EQ(server.Visits(Door::Gate), visits + 1);
    EXPECT_EQ(NetManager::netState[TCPType::GATE], NetState::CONNECTED);
}

TEST_F(NetReconnection, AGateThatGoesDuringTheLoginIsClosed) {
    ASSERT_TRUE(Connect(TCPType::GATE, Door::Gate));
    server.Reset(Door::Gate);
    // The reset alone would let a new attempt through; with the door shut as well, the gate stays
    // lost.
    server.Shut(Door::Gate);
    ASSERT_TRUE(RunUntil([] {
        // The client learns of the loss by using the line, so it keeps sending until the state
        // changes.
        if (NetManager::netState[TCPType::GATE] == NetState::CONNECTED)
            NetManager::SendMessageToServer(MSG_C2G_HANDSHAKE_REQ, "");
        return NetManager::netState[TCPType::GATE] != NetState::CONNECTED;
    }));
}

TEST_F(NetReconnection, AGateThatWasRefusedFirstIsGreetedOnce) {
    LoadingMode::Destory();
    LoadingMode::instance();  // hears the login server from now on
    ModuleLogin::loginState = ECLIENT_LOGINSTATE_SELECTWORLD;
    // Plays the login server's answer by hand with the gate's real port. The first call meets a
    // shut door, the second an open one.
    auto enterGame = [this] {
        MsgLogin_EnterGame_OK_Res answer;
        answer.set_endpoint("-h 127.0.0.1 -p " + std::to_string(server.Port(Door::Gate)) + " -w 1");
        server.SendBytes(Door::Login, MakeFrame(MSG_C2L_ENTERGAME_OK_RES, answer.SerializeAsString()));
        RunOnTheWall(100);
    };
    ASSERT_TRUE(Connect(TCPType::LOGIN, Door::Login));
    server.Shut(Door::Gate);
    enterGame();
    server.Open(Door::Gate);
    enterGame();
    ASSERT_TRUE(RunUntil([this] { return Count(MSG_C2G_HANDSHAKE_REQ) > 0; }));
    RunOnTheWall(100);
    // Whatever was left of the refused attempt must not greet the gate a second time.
    EXPECT_EQ(Count(MSG_C2G_HANDSHAKE_REQ), 1u);

    // Its answer leads into the hall, but nobody out of a race whose line was made again.
    for (NetSituation situation : {NetSituation::Login, NetSituation::PVERace}) {
        NetReconnectHandler::instance()->netSituation = situation;
        server.SendBytes(Door::Gate, MakeFrame(MSG_C2G_HANDSHAKE_RES, ""));
        RunOnTheWall(100);
        // Relies on the order of the situations: Login rises to Lobby, while PVERace is above it
        // and stays.
        EXPECT_EQ(NetReconnectHandler::instance()->netSituation, std::max(situation, NetSituation::Lobby));
    }
}

TEST_F(NetReconnection, WhoIsBackAtTheLoginIsDoneWithTheGame) {
    ASSERT_TRUE(Connect(TCPType::GATE, Door::Gate));
    int rooms = 0, greetings = 0;
    On(MSG_ROOM_NOTIFY_ENTER_RES, [&](const NetMsgPtr&) { ++rooms; });
    On(MSG_C2G_HANDSHAKE_RES, [&](const NetMsgPtr&) { ++greetings; });
    // The room's frame goes first, so when the greeting has been counted the room's turn is over
    // and 0 is final. At the login the handshake's answer is let through and the room's message is
    // not.
    server.SendBytes(Door::Gate, MakeFrame(MSG_ROOM_NOTIFY_ENTER_RES, "") + MakeFrame(MSG_C2G_HANDSHAKE_RES, ""));
    ASSERT_TRUE(RunUntil([&] { return greetings == 1; }));
    EXPECT_EQ(rooms, 0);
    NetManager::DisConnect(TCPType::GATE);
    // The gate's line is closed, and a request for it must not open it again from the login.
    NetManager::SendMessageToServer(MSG_ROOM_EXIT_ROOM_REQ, "");
    EXPECT_FALSE(NetReconnectHandler::instance()->IsReconnecting()) << "with a ticket that holds no longer";
}

TEST_F(NetReconnection, AFloodOfPingRepliesStartsNoFlood) {
    ASSERT_TRUE(Connect(TCPType::GATE, Door::Gate));
    NetMsgService::instance()->InitGate();
    uint32_t heardReplies = 0, frames = 0;
    On(MSG_C2G_PING_RES, [&](const NetMsgPtr&) { ++heardReplies; });
    std::string flood;
    for (int i = 0; i < 100'000; ++i) flood += MakeFrame(MSG_C2G_PING_RES, "");
    server.SendBytes(Door::Gate, flood);
    // The condition is tried once per frame and counts the frames as it goes. The hundred thousand
    // replies may cause at most one ping in each of them.
    ASSERT_TRUE(RunUntil([&] { return ++frames, heardReplies >= 100'000; }));
    EXPECT_LE(Count(MSG_C2G_PING_REQ), frames);
}

TEST_F(NetReconnection, AGateThatFallsSilentIsClosedAfterAMinute) {
    ASSERT_TRUE(Connect(TCPType::GATE, Door::Gate));
    NetReconnectHandler::instance()->netSituation = NetSituation::Lobby;
    NetMsgService::instance()->InitGate();
    NetManager::lastReceivePingPacketTime = Time::RealTime();
    // Nobody asked for a ping yet; the gate hears from the client all the same, and the chain goes on by itself.
    ASSERT_TRUE(RunUntil([this] { return Count(MSG_C2G_PING_REQ) >= 3; }));
    // Reconnection is not switched on here, so the silence ends with a closed gate and a box
    // instead of a new visit.
    server.HoldBack(MSG_C2G_PING_RES);
    double start = Time::RealTime();
    ASSERT_TRUE(RunUntil([this] { return !boxes.empty(); }));
    EXPECT_GT(Time::RealTime() - start, 45);  // counted from the last answer, which came a little earlier
    EXPECT_LT(Time::RealTime() - start, 61);
    EXPECT_EQ(boxes, std::vector<int>{181});
    EXPECT_EQ(NetManager::netState[TCPType::GATE], NetState::DISCONNECT);
}

TEST_F(NetReconnection, WhoWasAsleepBlamesNobody) {
    ASSERT_TRUE(Connect(TCPType::GATE, Door::Gate));
    NetReconnectHandler::instance()->netSituation = NetSituation::PVERace;
    NetMsgService::instance()->InitGate();
    ASSERT_TRUE(RunUntil([this] { return Count(MSG_C2G_PING_REQ) >= 1; }));
    auto request = std::make_shared<NetMsg>(MSG_C2G_PING_REQ, "");
    // Puts a request under watch by hand, so the long frame meets both the wait for an answer and
    // the check for silence.
    NetReconnectHandler::instance()->DoPreWait(TCPType::GATE, request, false);
    // One frame of 100 seconds is longer than the gate may be silent. The client itself stood
    // still in that time, so it must not count against the server.
    frameLength = 100;
    RunFrame();
    frameLength = 1.0f / 60;
    RunSeconds(1);
    EXPECT_EQ(NetManager::netState[TCPType::GATE], NetState::CONNECTED);
    EXPECT_EQ(NetManager::anyMsgNeedWait, request) << "its answer may still come";
    // Ends the wait that was begun by hand above.
    NetReconnectHandler::instance()->StopPreWait(true);
}

TEST_F(NetReconnection, AServerThatTakesHalfAFrameIsLost) {
    // The system completes the connection for a listening socket, but nobody reads from it. The
    // 200 requests make 12 million bytes, which fill the buffers until a frame can be written only
    // in part.
    Descriptor deaf = Listen(0);
    NetManager::Connect(TCPType::GATE, "127.0.0.1", PortOf(deaf));
    ASSERT_TRUE(RunUntil([] { return NetManager::netState[TCPType::GATE] == NetState::CONNECTED; }));
    NetReconnectHandler::instance()->netSituation = NetSituation::Lobby;
    for (int i = 0; i < 200; ++i)
        NetManager::SendMessageToServer(MSG_COMMON_ZONE_RUNLUASCRIPT_REQ, std::string(60'000, 'x'));
    ASSERT_TRUE(RunUntil([this] { return !boxes.empty(); }));
    EXPECT_EQ(boxes.front(), 181);
    EXPECT_EQ(NetManager::netState[TCPType::GATE], NetState::DISCONNECT);
}

TEST_F(NetReconnection, APingIsUnderWayOneAtATime) {
    ASSERT_TRUE(Connect(TCPType::GATE, Door::Gate));
    NetMsgService::instance()->InitGate();
    // A second start and five requests must not lead to chains of pings side by side; they would
    // show as arrivals closer together than the 0.004 seconds checked below.
    NetMsgService::instance()->InitGate();
    for (int i = 0; i < 5; ++i) NetMsgService::RequestPING();
    ASSERT_TRUE(RunUntil([this] { return Count(MSG_C2G_PING_REQ) >= 4; }));
    auto all = server.Arrivals();
    for (size_t i = 1; i < all.size(); ++i) EXPECT_GE(all[i].time - all[i - 1].time, 0.004);
}

TEST_F(NetReconnection, TheServersClockGoesOnByItself) {
    NetMsgService::SetServerTime(5000, NetMsgService::LocalSeconds());
    RunSeconds(90);
    // 90 seconds after it was set to 5000 the clock should show 5090; the tolerance of 1 allows
    // for whole seconds and the last frame.
    EXPECT_NEAR(NetMsgService::GetServerTime(), 5090, 1);
}

TEST_F(NetReconnection, AnOnlineRaceIsGivenUp) {
    GameConfig::Instance()->enable_reconnect = true;
    int leaving = 0;
    NetManager::hooks.leaveOnlineRace = [&leaving] { ++leaving; };
    NetReconnectHandler::instance()->netSituation = NetSituation::PVPRace;
    // There is no battle connection, so this request finds the line lost. The race is left within
    // the call itself, as the checks follow without a frame between them.
    NetManager::SendMessageToServer(MSG_BATTLEPERSON_UPDATEPERSONRUNDATA_REQ, "");
    EXPECT_EQ(leaving, 1);
    EXPECT_EQ(NetReconnectHandler::instance()->netSituation, NetSituation::Lobby);
    // Outside a race nothing brings the battle server back.
    NetManager::SendMessageToServer(MSG_BATTLEPERSON_UPDATEPERSONRUNDATA_REQ, "");
    EXPECT_FALSE(NetReconnectHandler::instance()->IsReconnecting());
    // The request was dropped too, or it would go out on the next battle connection.
    EXPECT_TRUE(NetManager::waitSendMsg.empty());

    // The gate was lost before the race began: it is given up as well, and the gate found again.
    server.Shut(Door::Gate);
    NetManager::SetIpAndPort(TCPType::GATE, "127.0.0.1", server.Port(Door::Gate));
    NetManager::SendMessageToServer(MSG_ROOM_EXIT_ROOM_REQ, "");
    // Set after the request has started the search for the gate, so the race begins while that is
    // still going on.
    NetReconnectHandler::instance()->netSituation = NetSituation::PVPRace;
    ASSERT_TRUE(RunUntil([&] { return leaving == 2; }));
    // Opened only after the race was left, which shows that the search for the gate outlives it.
    server.Open(Door::Gate);
    EXPECT_TRUE(RunUntil([] { return NetManager::netState[TCPType::GATE] == NetState::CONNECTED; }));
}

}  // namespace
