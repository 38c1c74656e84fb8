#include <arpa/inet.h>
#include <sys/socket.h>

#include "tests/server/NetClient.h"

using namespace ClientMessage;

namespace {

struct NetDatagrams : NetClient {
    void SetUp() override {
        NetClient::SetUp();
        On(MSG_C2LD_LOGINENDPOINT_RES, [this](const NetMsgPtr& msg) { heard += msg->Data; });
        On(MSG_COMMON_CLIENT_RUNLUASCRIPT_RES, [this](const NetMsgPtr&) { heard += "script"; });
        ASSERT_TRUE(UDPNetManager::Connect("127.0.0.1", server.Port(Door::Battle)));
        UDPNetManager::SendMessageToServer(MSG_BATTLEPERSON_SENDACTIONINFO_REQ, 7, "abc");
        auto arrival = server.WaitFor(MSG_BATTLEPERSON_SENDACTIONINFO_REQ);
        ASSERT_TRUE(arrival);
        EXPECT_EQ(arrival->frame.sender, 7u);
        EXPECT_EQ(arrival->frame.body, "abc");
    }
    static std::string Text(const std::string& body) { return MakeFrame(MSG_C2LD_LOGINENDPOINT_RES, body); }
    std::string heard;
};

TEST_F(NetDatagrams, CarryAnyNumberOfFrames) {
    using namespace std::string_literals;
    server.SendBytes(Door::Battle, Text("1") + Text("2"));
    server.SendBytes(Door::Battle, Text("3") + Text("45").substr(0, 7));
    server.SendBytes(Door::Battle, Text("45").substr(7));
    EXPECT_TRUE(RunUntil([this] { return heard == "12345"; })) << heard;
}

TEST_F(NetDatagrams, ACutOneDoesNotSwallowTheNext) {
    server.SendBytes(Door::Battle, "\xFF\xFF\x01");
    server.SendBytes(Door::Battle, Text("1"));
    server.SendBytes(Door::Battle, std::string(5000, 'x'));
    server.SendBytes(Door::Battle, Text("2"));
    EXPECT_TRUE(RunUntil([this] { return heard == "12"; })) << heard;
}

TEST_F(NetDatagrams, AStrangerIsNotHeardAndNobodySendsScripts) {
    // The client's port is known to the server alone; a stranger who found it out sends from another address.
    sockaddr_in stranger{.sin_family = AF_INET}, client{.sin_family = AF_INET};
    client.sin_port = htons(uint16_t(UDPNetManager::localPort));
    int socket = ::socket(AF_INET, SOCK_DGRAM, 0);
    inet_pton(AF_INET, "127.0.0.2", &stranger.sin_addr);
    inet_pton(AF_INET, "127.0.0.1", &client.sin_addr);
    ASSERT_EQ(bind(socket, reinterpret_cast<sockaddr*>(&stranger), sizeof stranger), 0);
    std::string forged = Text("forged");
    ASSERT_GT(sendto(socket, forged.data(), forged.size(), 0, reinterpret_cast<sockaddr*>(&client), sizeof client), 0);
    close(socket);
    server.SendBody(Door::Battle, MSG_COMMON_CLIENT_RUNLUASCRIPT_RES, "");
    server.SendBytes(Door::Battle, Text("1"));
    EXPECT_TRUE(RunUntil([this] { return !heard.empty(); }));
    EXPECT_EQ(heard, "1");
}

/// Two clients on one machine.
TEST_F(NetDatagrams, ATakenPortIsReplacedByAFreeOne) {
    UDPNetManager::DisConnect();
    UDPNetManager::localPort = server.Port(Door::Battle);
    EXPECT_TRUE(UDPNetManager::Connect("127.0.0.1", server.Port(Door::Directory)));
    EXPECT_NE(UDPNetManager::netState, NetState::DISCONNECT);
}

}  // namespace
