// Whatever arrives, the client goes on. FUZZ_SECONDS says for how long each kind is tried.
#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <random>

#include "messages/battle.pb.h"
#include "tests/server/NetClient.h"

using namespace ClientMessage;

namespace {

// Each test gets its own fixture and with it a generator seeded with 1, so the sequence of random
// numbers repeats from run to run; how much of it is used depends on the clock.
struct NetFuzz : NetClient {
    // Left out of the random frames on the connection, so a marker that is heard there was sent on
    // purpose.
    static constexpr uint32_t marker = MSG_C2L_ENCRYPT_RES;

    // The clock is read before each round, so a round under way is finished. Unset, the variable
    // gives 3 seconds; 0 or a text without a number gives no round.
    template <class Action>
    void Repeat(Action action) {
        const char* wanted = std::getenv("FUZZ_SECONDS");
        double seconds = wanted ? std::atof(wanted) : 3;
        auto start = std::chrono::steady_clock::now();
        while (std::chrono::steady_clock::now() - start < std::chrono::duration<double>(seconds)) action();
    }
    // Yields 0 to limit - 1; limit must not be 0, since the remainder would be undefined.
    uint32_t Below(uint32_t limit) { return uint32_t(random() % limit); }
    std::string Garbage(uint32_t length) {
        std::string bytes(length, '\0');
        for (char& byte : bytes) byte = char(random());
        return bytes;
    }
    // About one id in eight is whatever the generator yields. The rest are declared ones, picked
    // by position because the numbers themselves may have gaps.
    uint32_t SomeId() {
        auto* ids = ClientMsgID_descriptor();
        return Below(8) == 0 ? uint32_t(random())
                             : uint32_t(ids->value(int(Below(uint32_t(ids->value_count()))))->number());
    }
    /// A message with something in it, damaged or not.
    std::string SomeBody() {
        SProto_BattlePersonInfo person;
        person.set_pdbid(Garbage(Below(9)));
        person.mutable_carinfo()->add_proplist()->set_propid(Below(100));
        std::string body = person.SerializePartialAsString();
        if (Below(2) && !body.empty()) body[Below(uint32_t(body.size()))] = char(random());
        // The + 1 lets a body survive whole: of 10 bytes, 0 to 10 are kept. One in four is
        // replaced by up to 299 random bytes.
        return Below(4) ? body.substr(0, Below(uint32_t(body.size()) + 1)) : Garbage(Below(300));
    }
    std::minstd_rand random{1};
};

TEST_F(NetFuzz, FramesOnAConnection) {
    int marks = 0;
    On(marker, [&marks](const NetMsgPtr&) { ++marks; });
    for (uint32_t id : {uint32_t(MSG_C2G_PING_RES), uint32_t(MSG_BATTLEFIELD_SENDBATTLEFIELDINFO_RES)})
        On(id, [](const NetMsgPtr& msg) { msg->ToProtocalObject<MsgBattleField_SendBattleFieldInfo_Res>(); });
    ASSERT_TRUE(Connect(TCPType::GATE, Door::Gate));
    int sent = 0;
    Repeat([&] {
        std::string stream;
        for (int i = 0; i < 50; ++i) {
            uint32_t kind = Below(10);
            // Two frames too short for an id: a length of 0, and a length of 2 with two bytes
            // behind it. The explicit 4 keeps the zero byte that would end a C string.
            if (kind == 0) stream += std::string(2, '\0');
            else if (kind == 1) stream += std::string("\2\0ab", 4);
            else if (uint32_t id = SomeId(); id != marker) stream += MakeFrame(id, SomeBody());
        }
        server.SplitWrites(1 + Below(3000));
        server.SendBytes(Door::Gate, stream + MakeFrame(marker, ""));
        ++sent;
        RunFrame();
        RunUntil([&] { return sent - marks < 1000; });  // the server parts with who doesn't keep up
    });
    // Nothing of it stopped a good message. There may be many left; each that arrives gives the others more time.
    for (int before = -1; marks != before && marks != sent;) {
        // A wait that brings no new marker leaves both numbers equal and ends the loop.
        before = marks;
        RunUntil([&] { return marks > before; });
    }
    EXPECT_EQ(marks, sent);

    // After a frame that was cut nothing can be told apart any more; a new connection hears again.
    Repeat([&] {
        server.SendBytes(Door::Gate, Garbage(Below(3000)));
        RunFrame();
    });
    NetManager::DisConnect(TCPType::GATE);
    ASSERT_TRUE(Connect(TCPType::GATE, Door::Gate));
    marks = 0;
    EXPECT_TRUE(RunUntil([&] {
        server.SendBytes(Door::Gate, MakeFrame(marker, ""));
        return marks > 0;
    }));
}

TEST_F(NetFuzz, Datagrams) {
    int marks = 0;
    On(marker, [&marks](const NetMsgPtr&) { ++marks; });
    ASSERT_TRUE(UDPNetManager::Connect("127.0.0.1", server.Port(Door::Battle)));
    // A UDP server learns a client's address from a datagram it received, so the client speaks
    // first.
    UDPNetManager::SendMessageToServer(MSG_BATTLEPERSON_SENDACTIONINFO_REQ, 7, "");
    ASSERT_TRUE(server.WaitFor(MSG_BATTLEPERSON_SENDACTIONINFO_REQ));
    Repeat([&] {
        std::string datagram = Below(3) ? MakeFrame(SomeId(), SomeBody()) : Garbage(Below(5000));
        server.SendBytes(Door::Battle, datagram.substr(0, Below(uint32_t(datagram.size()) + 1)));
        RunFrame();
    });
    // The random datagrams may carry the marker's id too, so only markers from here on count.
    marks = 0;
    EXPECT_TRUE(RunUntil([&] {
        server.SendBytes(Door::Battle, MakeFrame(marker, ""));
        return marks > 0;
    }));
}

TEST_F(NetFuzz, Bodies) {
    std::vector<const google::protobuf::Message*> kinds;
    for (auto* file : {MsgBattleGate_Client_HandShake_Req::descriptor()->file(),
                       MsgLogin_HandShake_Req::descriptor()->file(), VariantData::descriptor()->file()})
        for (int i = 0; i < file->message_type_count(); ++i)
            kinds.push_back(google::protobuf::MessageFactory::generated_factory()->GetPrototype(file->message_type(i)));
    Repeat([&] {
        std::unique_ptr<google::protobuf::Message> message(kinds[Below(uint32_t(kinds.size()))]->New());
        std::string body = SomeBody();
        if (!message->ParseFromString(body)) return;
        // The second writing is compared with the first, not with body, because an accepted body
        // may hold its fields in another order. ASSERT_TRUE leaves only the lambda, so the rounds
        // go on.
        std::string again = message->SerializeAsString();
        ASSERT_TRUE(message->ParseFromString(again));
        EXPECT_EQ(message->SerializeAsString(), again);
    });
}

}  // namespace
