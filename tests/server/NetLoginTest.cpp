// From an empty client to the garage's data and through an online race, over the real transport: a short version of
// what the client's handlers do, with every value checked that one step gives to the next.
#include "engine/platform/Digest.h"
#include "messages/battle.pb.h"
#include "messages/common.pb.h"
#include "messages/garage.pb.h"
#include "messages/goods.pb.h"
#include "messages/rider.pb.h"
#include "messages/room.pb.h"
#include "tests/server/NetClient.h"

using namespace ClientMessage;

namespace {

// Each answer's handler sends the next request, so a test calls LogIn and waits for the fields at
// the end to fill: directory, login server, gate, then the garage's data. Tests add handlers of
// their own for later steps.
struct NetLogin : NetClient {
    template <class Message>
    void Send(uint32_t id, const Message& message) {
        NetManager::SendMessageToServer(id, EncodeMessage(message));
    }
    // Message has to be named by the caller, as it cannot be deduced from a lambda. Handlers for
    // one id add up: a second one does not replace the first.
    template <class Message>
    void Hear(uint32_t id, std::function<void(const Message&)> handler) {
        On(id, [handler](const NetMsgPtr& msg) { handler(msg->ToProtocalObject<Message>()); });
    }

    void SetUp() override {
        NetClient::SetUp();
        // In this situation a login request without a connection sets off the search for the login
        // server, which goes through the two hooks below. They have to be in place before a test
        // sends anything.
        NetReconnectHandler::instance()->netSituation = NetSituation::Login;
        NetManager::hooks.findLoginServer = [this] { return AskDirectory(); };
        NetManager::hooks.shakeHands = [this](TCPType type) { ShakeHands(type); };
        ListenToLogin();
        ListenToGate();
    }

    // Only asks. The answer comes to the handler for MSG_C2LD_LOGINENDPOINT_RES, which stores the
    // address that the connection to the login server then uses.
    Routine AskDirectory() {
        UDPNetManager::Connect("127.0.0.1", server.Port(Door::Directory));
        co_await std::make_shared<NotifyLoginCatelogOperate>(EncodeMessage(MsgDirLogin_GetEndpoint_Req()));
    }
    void ShakeHands(TCPType type) {
        if (type == TCPType::LOGIN) {
            MsgLogin_HandShake_Req request;
            // Touching the two parts makes them present though empty, so they travel as two empty
            // fields instead of being left out.
            request.mutable_engineversion();
            request.mutable_resourceversion();
            return Send(MSG_C2L_HANDSHAKE_REQ, request);
        }
        // Key and token come from the login server's answer. The ucode is empty on the first
        // visit; the gate's answer fills it, so a later handshake after a lost line carries it and
        // is recognised.
        MsgGateWay_HandShake_Req request;
        request.mutable_hashkey()->set_int64_value(int64_t(key));
        request.mutable_token()->set_str_value(token);
        request.set_ucode(ucode);
        Send(MSG_C2G_HANDSHAKE_REQ, request);
    }
    /// An account with a character in the game, as from an earlier day.
    std::shared_ptr<Player> MakePlayer(const std::string& account, const std::string& password) {
        std::shared_ptr<Player> player;
        // The player is returned right behind this call, so Do must have run the lambda before it
        // comes back. The account keeps the digest of the password, the same text that LogIn
        // sends.
        server.Do([&] {
            player = server.accounts.Create(account, AsciiMd5(password));
            player->name = "车手";
            player->cars = {{{"c1", 10001}, {"c2", 10003}}, "c1"};
        });
        return player;
    }
    // The signature is the digest of account, time and salt joined by underscores, for "driver"
    // that of "driver_1700000000_" and the salt. The time in it has to be the one sent as
    // logintime, so both change together.
    void LogIn(const std::string& account, const std::string& password) {
        MsgLogin_AccountLogin_Req request;
        request.set_account(account);
        request.set_password(AsciiMd5(password));
        request.set_logintime(1700000000);
        request.set_authority(AsciiMd5(account + "_1700000000_" + server.Settings().salt));
        Send(MSG_C2L_ACCOUNT_LOGIN_REQ, request);
    }

    void ListenToLogin() {
        Hear<MsgDirLogin_LoginEndpoint_Res>(MSG_C2LD_LOGINENDPOINT_RES, [](auto& place) {
            NetManager::SetIpAndPort(TCPType::LOGIN, place.ip(), int(place.nport()));
        });
        Hear<MsgLogin_HandShake_Res>(MSG_C2L_HANDSHAKE_RES, [](auto&) {
            // The directory is done with once the login server has answered. FinishHandShake then
            // lets go the requests that were waiting for the line, such as the login that started
            // it all.
            UDPNetManager::DisConnect();
            NetReconnect::instance()->FinishHandShake(TCPType::LOGIN);
        });
        Hear<MsgLogin_ActorState_Res>(MSG_C2L_ACTOR_STATE_RES, [this](auto& state) { loginState = state.state(); });
        Hear<MsgLogin_AccountLogin_Res>(MSG_C2L_ACCOUNT_LOGIN_RES, [this](auto& answer) {
            // The state is sent ahead of the answer over the same connection, so it must have been
            // heard by now.
            EXPECT_EQ(loginState, ECLIENT_LOGINSTATE_SELECTWORLD);
            // Kept before the world is entered, because the handshake with the gate needs both.
            key = answer.key();
            token = answer.token();
            MsgLogin_EnterGame_OK_Req request;
            request.set_enterworld(answer.worldlist(0).worldid());
            Send(MSG_C2L_ENTERGAME_OK_REQ, request);
        });
        Hear<MsgLogin_EnterGame_OK_Res>(MSG_C2L_ENTERGAME_OK_RES, [this](auto& answer) {
            int port = 0;
            // The result 1 says that the text up to the port fitted and the port was read; without
            // it there is nowhere to connect to.
            ASSERT_EQ(std::sscanf(answer.endpoint().c_str(), "-h 127.0.0.1 -p %d -w 1", &port), 1);
            GameManager::Instance()->StartRoutine(ConnectToGate(port));
        });
    }
    // A routine because the connection takes several frames. The port is taken by value and so
    // lives on in the routine after the handler has returned.
    Routine ConnectToGate(int port) {
        co_await NetManager::Connect(TCPType::GATE, "127.0.0.1", port);
        NetMsgService::instance()->InitGate();
        // Silence is measured from this time. Without a fresh value the new gate would be judged
        // by an older answer, or by none.
        NetManager::lastReceivePingPacketTime = Time::RealTime();
        ShakeHands(TCPType::GATE);
    }

    void ListenToGate() {
        Hear<MsgGateWay_HandShake_Res>(MSG_C2G_HANDSHAKE_RES, [this](auto& answer) {
            ucode = answer.ucode();
            // From here on a lost gate is a matter of the lobby and no longer of the login.
            NetReconnectHandler::instance()->netSituation = NetSituation::Lobby;
        });
        Hear<MsgProp_CreatePerson_Res>(MSG_PROP_CREATEPERSON_RES, [this](auto& person) {
            EXPECT_EQ(person.proplist_size(), 18);
            ASSERT_EQ(person.partlist_size(), 1);
            EXPECT_EQ(person.partlist(0).partid(), EN_PERSON_PART_CLIENT);
            pdbid = person.pdbid();
            // The character has arrived, so the login server is no longer needed. A new player
            // without a character does not get this far and keeps both lines open.
            NetManager::DisConnect(TCPType::LOGIN);
        });
        Hear<MsgProp_CreateCarPart_Res>(MSG_PROP_CREATECARPART_RES, [this](auto& cars) {
            // One request for each car; the answers come back one by one to the handler below. An
            // empty list sends nothing and leaves carCount at 0.
            for (auto& car : cars.carlist()) {
                MsgCarHead request;
                request.set_carid(car.idcar());
                Send(MSG_CAR_REQUESTCARDATA_REQ, request);
            }
            carCount = cars.carlist_size();
        });
        Hear<MsgCarHead>(MSG_CAR_SENDBUILDCARDATA_RES, [this](auto& envelope) {
            // The envelope names the car and carries the real message as bytes, so it takes a
            // second parsing. A body that does not parse throws here.
            auto data = ToProtocalObject<MsgCar_SendBuildCarData_Res>(envelope.msgbody());
            EXPECT_EQ(data.propinfo().proplist_size(), 79);
            // Property ids count from 1 and the list from 0, so the property with id n stands at n
            // - 1. This holds only while the list is complete and in order, hence the check of its
            // size before.
            EXPECT_GT(data.propinfo().proplist(CARPROPERTY_TOPSPEEDKMHLV4 - 1).value(), 100'000u);
            EXPECT_EQ(data.paintinfo().proplist_size(), 7);
            cars.push_back(envelope.carid());
            MsgAction_CarPaint_Data_Req request;
            request.add_listcartype(data.propinfo().proplist(CARPROPERTY_TYPE - 1).value());
            Send(MSG_ACTION_CARPAINT_DATA_REQ, request);
        });
        Hear<MsgAction_SyncCarPaint_Res>(MSG_ACTION_SYNC_CARPAINT_RES, [this](auto& answer) {
            EXPECT_EQ(answer.carpaintlist_size(), 1);
            // Each car leads to one paint request, so paints reaches carCount when the chain has
            // been walked to its end for all cars.
            ++paints;
        });
    }

    uint64_t key = 0;
    std::string token, ucode, pdbid;
    uint32_t loginState = 0;
    // -1 says that no list of cars has come yet, which differs from an empty one. Tests wait for
    // carCount > 0 as well, since 0 paints for 0 cars would look finished.
    int carCount = -1, paints = 0;
    std::vector<std::string> cars;
};

TEST_F(NetLogin, LeadsFromTheDirectoryToTheGaragesData) {
    MakePlayer("driver", "123456");
    LogIn("driver", "123456");  // finds no connection: everything before it happens by itself
    ASSERT_TRUE(RunUntil([this] { return carCount > 0 && paints == carCount; }));
    EXPECT_EQ(pdbid, "1001");
    EXPECT_EQ(carCount, 2);
    EXPECT_EQ(AsciiMd5("123456"), "E10ADC3949BA59ABBE56E057F20F883E");
    // The handler for the character closes this line, not the test.
    EXPECT_TRUE(RunUntil([] { return NetManager::netState[TCPType::LOGIN] == NetState::DISCONNECT; }));

    MsgCommon_Zone_RunLuaScript_Req call;
    // The name of a function, then its arguments numbered from 1, each behind an ampersand.
    call.set_script("Request_Car_ChangeUseCar&1='c2'");
    std::string inUse;
    Hear<MsgAction_ChangeUseCar_Res>(MSG_ACTION_CHANGEUSECAR_RES, [&inUse](auto& answer) { inUse = answer.idcar(); });
    Send(MSG_COMMON_ZONE_RUNLUASCRIPT_REQ, call);
    EXPECT_TRUE(RunUntil([&inUse] { return inUse == "c2"; }));

    MsgRider_GetPersonRiderInfo_Req rider;
    rider.set_riderid(1);
    bool hasRider = false;
    Hear<MsgRider_GetPersonRiderInfo_Res>(MSG_RIDER_GETPERSONRIDERINFO_RES,
                                          [&](auto& answer) { hasRider = answer.has_propinfo(); });
    Send(MSG_RIDER_GETPERSONRIDERINFO_REQ, rider);
    NetMsgService::RequestPING();
    EXPECT_TRUE(RunUntil([&] { return hasRider && NetMsgService::instance()->PingDelay() == 20; }));
    // Collects the ids of message boxes shown to the player; a smooth login shows none.
    EXPECT_TRUE(boxes.empty());
}

TEST_F(NetLogin, AHandshakeThatBrokeOffIsNoPartOfTheNextLine) {
    int greetings = 0;
    On(MSG_C2L_HANDSHAKE_RES, [&](const NetMsgPtr&) {
        ++greetings;
        NetReconnect::instance()->FinishHandShake(TCPType::LOGIN);
    });
    // Left behind by an attempt that broke off. The new line greets by itself through the hook;
    // were this one sent along, the server would answer twice and greetings would be 2.
    NetManager::waitSendMsg = {std::make_shared<NetMsg>(MSG_C2L_HANDSHAKE_REQ, "")};
    MakePlayer("driver", "123456");
    LogIn("driver", "123456");
    ASSERT_TRUE(RunUntil([this] { return carCount > 0; }));
    EXPECT_EQ(greetings, 1);
}

TEST_F(NetLogin, AWrongPasswordOrSignatureStaysOutside) {
    MakePlayer("driver", "123456");
    // Only the password's digest is wrong; the signature is made as in the other tests. The key
    // stays 0 because no answer to the login sets it.
    LogIn("driver", "guessed");
    ASSERT_TRUE(RunUntil([this] { return loginState == ECLIENT_LOGINSTATE_LOGIN; }));
    EXPECT_EQ(key, 0u);
}

TEST_F(NetLogin, AGuestWhoseNameIsAnothersByNowGetsANewOne) {
    MakePlayer("guest1", "123456");
    std::string account;
    Hear<MsgLogin_VisitorLogin_Res>(MSG_C2L_VISITOR_LOGIN_RES, [&](auto& guest) { account = guest.account(); });
    MsgLogin_VisitorLogin_Req request;
    request.set_account("guest1");
    // Does not fit the account that holds the name now. The guest is expected to get a free name,
    // neither a refusal nor the other's account.
    request.set_password("of a deleted account");
    Send(MSG_C2L_VISITOR_LOGIN_REQ, request);
    ASSERT_TRUE(RunUntil([&] { return !account.empty(); }));
    EXPECT_EQ(account, "guest2");
}

// Both lines are open while a new player chooses his rider. His way back leaves the game over one and logs in over the other:
// which of them the server reads first is chance.
TEST_F(NetLogin, LeavingTheGameLeavesTheLoginOpen) {
    // An account without name or cars, unlike those of MakePlayer, so no character arrives and the
    // login line stays open beside the gate's.
    server.Do([&] { server.accounts.Create("newcomer", AsciiMd5("123456")); });
    LogIn("newcomer", "123456");
    ASSERT_TRUE(RunUntil([this] { return !ucode.empty(); }));
    // Each successful login brings another key, so a changed key shows that this login was
    // answered and not an earlier one.
    uint64_t before = key;
    LogIn("newcomer", "123456");
    ASSERT_TRUE(RunUntil([&] { return key != before; }));
    Send(MSG_C2G_EXIT_GAME_REQ, MsgGateWay_ExitGame_Req());
    ASSERT_TRUE(RunUntil([] { return NetManager::netState[TCPType::GATE] != NetState::CONNECTED; }));
    On(MSG_C2G_PING_RES, [](const NetMsgPtr&) { ADD_FAILURE() << "the next ping would lead him back into the game"; });
    // A ping reply sent after the exit. It must not reach the client, where the handler above
    // would report it as a failure.
    server.Do([this] { server.Players().front()->Send(MSG_C2G_PING_RES); });
    before = key;
    LogIn("newcomer", "123456");
    ASSERT_TRUE(RunUntil([&] { return key != before; }));
    // All three logins went over the first connection; a second visit would mean that leaving the
    // game had cost the login line.
    EXPECT_EQ(server.Visits(Door::Login), 1);
}

TEST_F(NetLogin, ALostGateComesBackWithWhatWasAskedOfIt) {
    // With this on, a gate lost in the lobby is reached again; otherwise the client closes it and
    // tells the player.
    GameConfig::Instance()->enable_reconnect = true;
    // The gate sends this after a renewed handshake. The fixture's handler for the handshake's
    // answer does not end the reconnection, so it is done here.
    On(MSG_C2G_SEND_CONNECTSUCESS_RES,
       [](const NetMsgPtr&) { NetReconnect::instance()->FinishHandShake(TCPType::GATE); });
    MakePlayer("driver", "123456");
    LogIn("driver", "123456");
    ASSERT_TRUE(RunUntil([this] { return carCount > 0 && paints == carCount; }));
    std::string before = ucode;
    server.Reset(Door::Gate);
    ASSERT_TRUE(RunUntil([this] { return !boxes.empty(); }));  // the keep-alive finds out
    EXPECT_EQ(boxes, std::vector<int>{229});
    // The same ucode shows that the old visit was continued and no new one begun.
    EXPECT_EQ(ucode, before);
    EXPECT_EQ(NetManager::netState[TCPType::GATE], NetState::CONNECTED);
}

TEST_F(NetLogin, AGateLostWhileTheGameBeginsTellsTheRestLater) {
    GameConfig::Instance()->enable_reconnect = true;
    On(MSG_C2G_SEND_CONNECTSUCESS_RES,
       [](const NetMsgPtr&) { NetReconnect::instance()->FinishHandShake(TCPType::GATE); });
    // Keeps the list of cars from the client, so that the line breaks between the character and
    // the cars.
    server.HoldBack(MSG_PROP_CREATECARPART_RES);
    MakePlayer("driver", "123456");
    LogIn("driver", "123456");
    ASSERT_TRUE(RunUntil([this] { return !pdbid.empty(); }));
    // Has to come before the reset, or the list would be withheld on the new line too.
    server.Behave();
    server.Reset(Door::Gate);
    EXPECT_TRUE(RunUntil([this] { return carCount > 0 && paints == carCount; }));
}

TEST_F(NetLogin, TheNewbieRaceIsPaidForOnceAndOnlyItsEndFinishesIt) {
    auto player = MakePlayer("driver", "123456");
    LogIn("driver", "123456");
    ASSERT_TRUE(RunUntil([this] { return carCount > 0 && paints == carCount; }));
    int prizes = 0, gained = 0;
    On(MSG_GAMER_DROP_PRIZE_RES, [&](const NetMsgPtr&) { ++prizes; });
    // Counts only cars of this type: the comparison adds 1 or 0.
    Hear<MsgAction_AddCar_Res>(MSG_ACTION_ADDCAR_RES, [&](auto& car) { gained += car.cartype() == 10009; });
    auto ask = [&](const std::string& script) {
        MsgCommon_Zone_RunLuaScript_Req call;
        call.set_script(script);
        Send(MSG_COMMON_ZONE_RUNLUASCRIPT_REQ, call);
    };
    GuidesRecord guides;
    auto isStored = [&](uint32_t menuStep) {
        // Copied inside Do, so the checks read a copy of their own while the server goes on with
        // the player's record.
        server.Do([&] { guides = player->guides; });
        return guides.menuStep == menuStep;
    };
    // The request for menuStep goes last. Requests on one line keep their order, so once it is
    // stored the two before it have been dealt with: step has become 7, while isFinished is still
    // 0 although property 3 was asked to be 1.
    ask("RequestSetClientProp&1=3&2=1");
    ask("RequestSetClientProp&1=2&2=7");
    ask("RequestSetClientProp&1=4&2=1");
    ASSERT_TRUE(RunUntil([&] { return isStored(1); }));
    EXPECT_EQ(guides.step, 7u);
    EXPECT_EQ(guides.isFinished, 0u);

    ask("RequestFinishNoodGuide");
    // Asked twice on purpose: the prize and the car may come only once. The menuStep of 2 behind
    // it shows that the server has passed both requests.
    ask("RequestFinishNoodGuide");
    ask("RequestSetClientProp&1=4&2=2");
    ASSERT_TRUE(RunUntil([&] { return isStored(2) && prizes > 0; }));
    EXPECT_EQ(guides.isFinished, 1u);
    EXPECT_EQ(prizes, 1);
    EXPECT_EQ(gained, 1);
}

/// What the race's handlers and cars do, without a road.
struct NetRace : NetLogin {
    // Builds on the login's chain in the same way: the way to the battle server opens a
    // connection, its answers bring the UDP address and the racers, and each stage is reported as
    // done at once until the start sets isRacing.
    void SetUp() override {
        NetLogin::SetUp();
        Hear<MsgRoom_Notify_Enter_Res>(MSG_ROOM_NOTIFY_ENTER_RES, [this](auto& room) {
            auto context = ToProtocalObject<MsgStruct_IndividualRoom_Context>(room.roomcontexts());
            EXPECT_EQ(context.owneractorid(), pdbid);
            members = room.memberarry_size();
        });
        Hear<MsgBattleField_EnterBattleField_Res>(MSG_BATTLEFIELD_ENTERBATTLEFIELD_RES, [this](auto& way) {
            GameManager::Instance()->StartRoutine(ConnectToBattle(way));
        });
        Hear<MsgBattlePerson_SendUDPAddress_Res>(MSG_BATTLEPERSON_SENDUDPADDRESS_RES, [](auto& place) {
            EXPECT_TRUE(UDPNetManager::Connect(place.udpip(), int(place.udpport())));
        });
        Hear<MsgBattleField_SendBattleFieldInfo_Res>(MSG_BATTLEFIELD_SENDBATTLEFIELDINFO_RES, [this](auto& field) {
            for (auto& person : field.personlist()) {
                // Kept in the order of the list, which the test compares, the player first.
                racers.push_back(person.pdbid());
                EXPECT_EQ(person.carinfo().proplist_size(), 78);
            }
        });
        Hear<MsgBattlePerson_LoadingBattleField_Res>(MSG_BATTLEPERSON_LOADINGBATTLEFIELD_RES, [this](auto&) {
            MsgBattlePerson_UpdateLoadingProgress_Req progress;
            // There is nothing to load, so the whole progress is reported in one step.
            progress.set_progress(100);
            Send(MSG_BATTLEPERSON_UPDATELOADINGPROGRESS_REQ, progress);
        });
        Hear<MsgBattleField_PlayAnimation_Res>(MSG_BATTLEFIELD_PLAYANIMATION_RES, [this](auto&) {
            Send(MSG_BATTLEPERSON_ANIMATIONPLAYOVER_REQ, MsgBattlePerson_AnimationPlayOver_Req());
        });
        Hear<MsgBattleField_PlayingStart_Res>(MSG_BATTLEFIELD_PLAYINGSTART_RES, [this](auto&) { isRacing = true; });
        Hear<MsgBattleField_SendBattleResult_Res>(MSG_BATTLEFIELD_SENDBATTLERESULT_RES,
                                                  [this](auto& answer) { result = answer; });
    }
    // Takes the message by value: the routine goes on after the handler has returned, when a
    // reference to the handler's message would no longer be valid.
    Routine ConnectToBattle(MsgBattleField_EnterBattleField_Res way) {
        co_await NetManager::Connect(TCPType::BATTLE, way.battlegateip(), int(way.battlegateport()));
        MsgBattleGate_Client_HandShake_Req request;
        request.set_battleserverid(way.battleserverid());
        request.set_battlefieldid(way.battlefieldid());
        request.set_token(way.token());
        request.set_pdbid(pdbid);
        Send(MSG_BATTLEGATE_CLIENT_HANDSHAKE_REQ, request);
    }
    // The racer is a parameter because this one client reports for the others in the race as well
    // as for its own player.
    void Report(const std::string& racer, uint32_t time) {
        MsgBattlePerson_UpdatePersonRunData_Req request;
        request.set_pdbid(racer);
        request.mutable_retdata()->set_usetickcount(time);
        Send(MSG_BATTLEPERSON_UPDATEPERSONRUNDATA_REQ, request);
    }
    int members = 0;
    std::vector<std::string> racers;
    bool isRacing = false;
    MsgBattleField_SendBattleResult_Res result;
};

TEST_F(NetRace, LeadsFromTheRoomToTheResult) {
    MakePlayer("driver", "123456");
    LogIn("driver", "123456");
    ASSERT_TRUE(RunUntil([this] { return carCount > 0 && paints == carCount; }));
    MsgRoom_CreateRoom_Req room;
    room.set_mapid(1);
    Send(MSG_ROOM_CREATE_ROOM_REQ, room);
    ASSERT_TRUE(RunUntil([this] { return members == 1; }));
    Send(MSG_ROOM_START_REQ, MsgRoom_Start_Req());
    ASSERT_TRUE(RunUntil([this] { return isRacing; }));
    EXPECT_EQ(racers, (std::vector<std::string>{"1001", "2", "3", "4", "5", "6"}));
    // Gives 61000, 61100 and so on to 61500, so the first in the list is also the fastest and has
    // to lead the result.
    for (size_t i = 0; i < racers.size(); ++i) Report(racers[i], uint32_t(61000 + 100 * i));
    ASSERT_TRUE(RunUntil([this] { return result.resultlist_size() == 6; }));
    EXPECT_EQ(result.resultlist(0).pdbid(), "1001");
    EXPECT_EQ(result.resultlist(0).usetickcount(), 61000u);
}

}  // namespace
