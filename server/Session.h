// One client: who plays there, how to reach it, and where it is. Answers get it and send through it.
#pragma once

#include <google/protobuf/message_lite.h>
#include <netinet/in.h>

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "server/Player.h"
#include "server/Room.h"

class PracticeServer;
struct Battle;

class Session : public std::enable_shared_from_this<Session> {
public:
    explicit Session(PracticeServer& server) : server(server) {}

    /// Each message leaves by the door that its kind uses; nothing happens while the client isn't connected there.
    void Send(uint32_t id, const google::protobuf::MessageLite& message);
    void Send(uint32_t id);

    /// Ends a call of the client's scripts: what the player gained, as "item#count;...", is shown to him.
    void Answered(const std::string& call, const std::string& gains = "");
    /// A line for the client's scripts; it must end soon.
    void Run(const std::string& script);
    /// Ends any request that can't be granted; the player reads why.
    void Refuse(const std::string& reason);

    /// Skipped when the session has ended by then.
    void Later(int milliseconds, std::function<void(Session& who)> action);

    PracticeServer& server;
    std::shared_ptr<Player> player;  ///< null until the client has logged in
    uint64_t key = 0;                ///< must come back at the gate, with the token
    std::string token;
    std::string ucode;        ///< the client has been at the gate, and gives it when it comes back
    bool hasEntered = false;  ///< the client has all that the game begins with
    uint32_t number = 0;      ///< of the sender in datagrams; no two sessions share one

    std::shared_ptr<Room> room;      ///< null: in none
    std::shared_ptr<Match> match;    ///< which it waits for
    std::shared_ptr<Battle> battle;  ///< the online race that he takes part in

private:
    friend class PracticeServer;
    std::optional<sockaddr_in> address;  ///< of its datagrams
    double lostSince = -1;               ///< when the gate was lost; below 0 while it stands
};
