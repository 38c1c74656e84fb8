// A client that only talks: it sends what it is told to and hears the answers one by one. Several can be at one server.
#pragma once

#include <gtest/gtest.h>
#include <poll.h>
#include <sys/socket.h>

#include <deque>

#include "messages/ids.pb.h"
#include "messages/login.pb.h"
#include "server/PracticeServer.h"

// Bytes from the line gather in stream, whole frames move on to heard, and Hear takes them from
// there in the order of arrival.
class Visitor {
public:
    // Creates and logs in the player on the server first, then connects. The name also serves as
    // the token: the session stores it and the handshake shows it, so Visitors at one server need
    // different names.
    Visitor(PracticeServer& server, const std::string& name) : line(socket(AF_INET, SOCK_STREAM, 0)) {
        server.Do([&] {
            auto player = server.accounts.Create(name, "");
            player->name = name;
            player->cars = {{{"c1", 10001}, {"c2", 10003}}, "c1"};
            auto session = std::make_shared<Session>(server);
            server.LogIn(*session, player);
            session->token = name;
            id = player->Id();
        });
        sockaddr_in gate{.sin_family = AF_INET,
                         .sin_port = htons(uint16_t(server.Port(Door::Gate))),
                         .sin_addr = {htonl(INADDR_LOOPBACK)}};
        EXPECT_EQ(connect(line.Number(), reinterpret_cast<sockaddr*>(&gate), sizeof gate), 0);
        ClientMessage::MsgGateWay_HandShake_Req request;
        // Touching the field marks it as present, though it stays empty.
        request.mutable_hashkey();
        request.mutable_token()->set_str_value(name);
        Send(ClientMessage::MSG_C2G_HANDSHAKE_REQ, request);
        Hear(ClientMessage::MSG_C2G_HANDSHAKE_RES);
    }

    void Send(uint32_t message, const google::protobuf::MessageLite& body) {
        std::string frame = MakeFrame(message, body.SerializeAsString());
        // Without MSG_NOSIGNAL, writing to a closed line could end the whole test program by a
        // signal instead of failing this check.
        EXPECT_EQ(send(line.Number(), frame.data(), frame.size(), MSG_NOSIGNAL), ssize_t(frame.size()));
    }
    /// The next one of that kind; what came before it is forgotten.
    std::string Hear(uint32_t message) {
        // Cleared at each call, so passed holds only what this call skipped. Frames behind the
        // wanted one stay in heard for the next call.
        passed.clear();
        for (;;) {
            while (!heard.empty()) {
                Frame frame = heard.front();
                heard.pop_front();
                if (frame.id == message) return frame.body;
                passed.push_back(frame.id);
            }
            pollfd waiting{line.Number(), POLLIN, 0};
            char piece[65536];
            // Waits up to 20 seconds for each piece, not for the whole call. Silence, an error and
            // a closed line all end as a count of 0 or less.
            ssize_t count = poll(&waiting, 1, 20'000) > 0 ? recv(line.Number(), piece, sizeof piece, 0) : 0;
            if (count <= 0) {
                ADD_FAILURE() << name() << " never heard " << ClientMessage::ClientMsgID_Name(int(message));
                return "";
            }
            // A piece may end in the middle of a frame, so the rest has to stay in stream until
            // more arrives, even in a later call.
            stream.append(piece, size_t(count));
            for (const Frame& frame : TakeFrames(stream)) heard.push_back(frame);
        }
    }
    template <class Message>
    Message Hear(uint32_t message) {
        Message body;
        EXPECT_TRUE(body.ParseFromString(Hear(message)));
        return body;
    }
    // Closes the line without any farewell, as when a client breaks down.
    void Vanish() { line.Close(); }

    std::string id;                ///< of the player
    std::vector<uint32_t> passed;  ///< what came before the last one that was listened for

private:
    std::string name() const { return "player " + id; }
    Descriptor line;
    std::string stream;
    std::deque<Frame> heard;
};
