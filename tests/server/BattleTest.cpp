// Several players in one battle, each nothing but the messages that his program would send.
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/socket.h>

#include <chrono>
#include <deque>

#include "messages/battle.pb.h"
#include "messages/ids.pb.h"
#include "messages/login.pb.h"
#include "messages/shared.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

class Line {
public:
    Line(int port, int kind) : socket(::socket(AF_INET, kind, 0)) {
        sockaddr_in there{AF_INET, htons(uint16_t(port)), {htonl(INADDR_LOOPBACK)}, {}};
        EXPECT_EQ(connect(socket.Number(), reinterpret_cast<sockaddr*>(&there), sizeof there), 0);
    }
    void Write(const std::string& bytes) { send(socket.Number(), bytes.data(), bytes.size(), MSG_NOSIGNAL); }
    void Hear(std::deque<Frame>& heard) {
        pollfd asked{socket.Number(), POLLIN, 0};
        while (socket && poll(&asked, 1, 0) > 0) {
            char piece[65536];
            ssize_t count = recv(socket.Number(), piece, sizeof piece, 0);
            if (count <= 0) return socket.Close();
            stream.append(piece, size_t(count));
            for (Frame& frame : TakeFrames(stream)) heard.push_back(std::move(frame));
        }
    }

private:
    Descriptor socket;
    std::string stream;
};

class Driver {
public:
    Driver(PracticeServer& server, uint32_t number) : server(server), id(std::to_string(number)) {
        auto player = std::make_shared<Player>();
        player->account = player->name = "driver" + id;
        player->number = number;
        player->cars = {{{.id = "c1", .type = 10001}}, "c1"};
        who = std::make_shared<Session>(server);
        who->key = number;
        who->token = "gate" + id;
        server.Do([&] { server.LogIn(*who, player); });
        gate = std::make_unique<Line>(server.Port(Door::Gate), SOCK_STREAM);
        MsgGateWay_HandShake_Req greeting;
        greeting.mutable_hashkey()->set_int64_value(number);
        greeting.mutable_token()->set_str_value(who->token);
        Write(*gate, MSG_C2G_HANDSHAKE_REQ, greeting);
        WaitFor<MsgGateWay_HandShake_Res>(MSG_C2G_HANDSHAKE_RES);
    }

    /// The next one of that kind; empty when it doesn't come.
    template <class Message>
    Message WaitFor(uint32_t id) {
        for (auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
             std::chrono::steady_clock::now() < end;) {
            for (Line* line : {gate.get(), battle.get(), road.get()})
                if (line) line->Hear(heard);
            for (auto frame = heard.begin(); frame != heard.end(); ++frame) {
                if (frame->id != id) continue;
                Message message;
                EXPECT_TRUE(message.ParseFromString(frame->body));
                heard.erase(frame);
                return message;
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ADD_FAILURE() << "message " << id << " didn't come to " << this->id;
        return {};
    }
    void Tell(uint32_t id, const google::protobuf::MessageLite& message) { Write(*battle, id, message); }

    void GoToBattle() {
        auto way = WaitFor<MsgBattleField_EnterBattleField_Res>(MSG_BATTLEFIELD_ENTERBATTLEFIELD_RES);
        battle = std::make_unique<Line>(int(way.battlegateport()), SOCK_STREAM);
        MsgBattleGate_Client_HandShake_Req greeting;
        greeting.set_battleserverid(way.battleserverid());
        greeting.set_battlefieldid(way.battlefieldid());
        greeting.set_token(way.token());
        greeting.set_pdbid(id);
        Tell(MSG_BATTLEGATE_CLIENT_HANDSHAKE_REQ, greeting);
        auto place = WaitFor<MsgBattlePerson_SendUDPAddress_Res>(MSG_BATTLEPERSON_SENDUDPADDRESS_RES);
        road = std::make_unique<Line>(int(place.udpport()), SOCK_DGRAM);
        auto field = WaitFor<MsgBattleField_SendBattleFieldInfo_Res>(MSG_BATTLEFIELD_SENDBATTLEFIELDINFO_RES);
        for (auto& person : field.personlist()) {
            grid.push_back(person.pdbid());
            if (person.pdbid() == id) number = person.personsid();
        }
    }
    void Load() {
        MsgBattlePerson_UpdateLoadingProgress_Req progress;
        progress.set_progress(100);
        Tell(MSG_BATTLEPERSON_UPDATELOADINGPROGRESS_REQ, progress);
        Tell(MSG_BATTLEPERSON_ANIMATIONPLAYOVER_REQ, MsgBattlePerson_AnimationPlayOver_Req());
    }
    /// In the name of any player, from any number.
    void Drive(const std::string& name, uint32_t from, float x) {
        MsgBattlePerson_SendActionInfo_Req state;
        state.mutable_action()->set_pdbid(name);
        state.mutable_action()->mutable_carpostion()->set_x(x);
        std::string body = state.SerializeAsString(), head(10, '\0');
        uint16_t length = uint16_t(8 + body.size());
        uint32_t message = MSG_BATTLEPERSON_SENDACTIONINFO_REQ;
        std::memcpy(head.data(), &length, 2), std::memcpy(head.data() + 2, &message, 4);
        std::memcpy(head.data() + 6, &from, 4);
        road->Write(head + body);
    }
    void Report(const std::string& name, uint32_t time) {
        MsgBattlePerson_UpdatePersonRunData_Req report;
        report.set_pdbid(name);
        report.mutable_retdata()->set_usetickcount(time);
        Tell(MSG_BATTLEPERSON_UPDATEPERSONRUNDATA_REQ, report);
    }
    void Crash() { battle.reset(), gate.reset(); }

    PracticeServer& server;
    std::string id;
    uint32_t number = 0;
    std::vector<std::string> grid;
    std::shared_ptr<Session> who;

private:
    static void Write(Line& line, uint32_t id, const google::protobuf::MessageLite& message) {
        line.Write(MakeFrame(id, message.SerializeAsString()));
    }
    std::unique_ptr<Line> gate, battle, road;
    std::deque<Frame> heard;
};

struct Battles : testing::Test {
    PracticeServer server{{.contentFolder = "content"}};
    Driver ada{server, 1001}, bob{server, 1002}, cid{server, 1003};
    void Start(std::vector<Driver*> drivers) {
        std::vector<std::shared_ptr<Session>> sessions;
        for (Driver* driver : drivers) sessions.push_back(driver->who);
        server.Do([&] { StartBattle(sessions, 1); });
    }
};

TEST_F(Battles, ShowPlayersToEachOtherAndTellAllTheSame) {
    Start({&ada, &bob});
    for (Driver* driver : {&ada, &bob}) driver->GoToBattle(), driver->Load();
    Start({&ada, &cid});  // ada is busy: cid races alone
    EXPECT_EQ(ada.grid, (std::vector<std::string>{"1001", "1002", "3", "4", "5", "6"}));
    EXPECT_EQ(bob.grid, ada.grid);
    for (Driver* driver : {&ada, &bob})
        driver->WaitFor<MsgBattleField_PlayingStart_Res>(MSG_BATTLEFIELD_PLAYINGSTART_RES);

    // Addresses are known from now on; bob can't send in ada's name, neither with her number nor with his own, and robots
    // that she drives aren't his.
    ada.Drive("3", ada.number, 1);
    EXPECT_EQ(server.WaitFor(MSG_BATTLEPERSON_SENDACTIONINFO_REQ, 1).has_value(), true);
    bob.Drive("1001", ada.number, 666);
    bob.Drive("1001", bob.number, 666);
    bob.Drive("3", bob.number, 666);
    bob.Drive("1002", bob.number, 2);
    auto seen = ada.WaitFor<MsgBattlePerson_SendActionInfo_Res>(MSG_BATTLEPERSON_SENDACTIONINFO_RES);
    EXPECT_EQ(seen.pdbid(), "1002") << "and not her own";
    EXPECT_EQ(seen.curaction().carpostion().x(), 2);

    // Robots count as whose client drives them reports it, and nobody reports another player.
    bob.Report("1001", 1);
    bob.Report("1002", 60000);
    for (const char* robot : {"3", "4", "5", "6"}) bob.Report(robot, 2), ada.Report(robot, 70000);
    ada.Report("1001", 59000);
    auto first = ada.WaitFor<MsgBattleField_SendBattleResult_Res>(MSG_BATTLEFIELD_SENDBATTLERESULT_RES);
    auto second = bob.WaitFor<MsgBattleField_SendBattleResult_Res>(MSG_BATTLEFIELD_SENDBATTLERESULT_RES);
    EXPECT_EQ(first.SerializeAsString(), second.SerializeAsString());
    ASSERT_EQ(first.resultlist_size(), 6);
    EXPECT_EQ(first.resultlist(0).pdbid(), "1001");
    EXPECT_EQ(first.resultlist(0).usetickcount(), 59000u);
    EXPECT_EQ(first.resultlist(1).pdbid(), "1002");
    EXPECT_EQ(first.resultlist(2).usetickcount(), 70000u);
}

TEST_F(Battles, WaitForNobodyWhoHasLeft) {
    Start({&ada, &bob, &cid});
    for (Driver* driver : {&ada, &bob, &cid}) driver->GoToBattle();
    ada.Load(), bob.Load();
    cid.Crash();  // while he loads
    for (Driver* driver : {&ada, &bob})
        driver->WaitFor<MsgBattleField_PlayingStart_Res>(MSG_BATTLEFIELD_PLAYINGSTART_RES);
    EXPECT_EQ(bob.WaitFor<MsgBattleField_PersonLeave_Res>(MSG_BATTLEFIELD_PERSONLEAVE_RES).personsid(), cid.number);

    // The robots that bob has long reported count as soon as he drives them in her place.
    for (const char* robot : {"4", "5", "6"}) bob.Report(robot, 70000);
    ada.Report("4", 65000);
    EXPECT_EQ(bob.WaitFor<MsgBattlePerson_BattleRunOver_Res>(MSG_BATTLEPERSON_BATTLERUNOVER_RES).pdbid(), "4");
    ada.Crash();
    EXPECT_EQ(bob.WaitFor<MsgBattleField_PersonLeave_Res>(MSG_BATTLEFIELD_PERSONLEAVE_RES).personsid(), ada.number);
    bob.Drive("5", bob.number, 1);
    EXPECT_EQ(bob.WaitFor<MsgBattlePerson_BattleRunOver_Res>(MSG_BATTLEPERSON_BATTLERUNOVER_RES).pdbid(), "5");
    bob.Report("1002", 71000);
    auto result = bob.WaitFor<MsgBattleField_SendBattleResult_Res>(MSG_BATTLEFIELD_SENDBATTLERESULT_RES);
    ASSERT_EQ(result.resultlist_size(), 6);
    std::vector<std::pair<std::string, uint32_t>> order;
    for (auto& line : result.resultlist()) order.emplace_back(line.pdbid(), line.usetickcount());
    EXPECT_EQ(order, (std::vector<std::pair<std::string, uint32_t>>{
                         {"4", 65000}, {"5", 70000}, {"6", 70000}, {"1002", 71000}, {"1001", 0}, {"1003", 0}}));
}

}  // namespace
