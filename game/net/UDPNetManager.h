// The datagram channel. It serves one server at a time: the login directory, or the battle server of an online race,
// which takes the cars' states. What arrives is handled like the messages of connections.
#pragma once

#include <cstdint>
#include <string>

#include "game/core/Game.h"
#include "game/net/NetTypes.h"

class UDPNetManager {
public:
    /// True when it stands; then it also keeps the server that it had. `host` is a number, no name.
    static bool Connect(const std::string& host, int port);
    static void DisConnect();
    static void SendMessageToServer(uint32_t keyAction, uint32_t id, std::string data);  ///< nothing while it is closed
    static void Update();  ///< hands over what arrived, once per frame

    static inline NetState netState = NetState::DISCONNECT;
    static inline int localPort = 9702;
};

/// Asks the login directory once per second until it has told where the login server is.
class NotifyLoginCatelogOperate final : public WaitObject {
public:
    explicit NotifyLoginCatelogOperate(std::string msg) : result(std::move(msg)) {}
    bool IsDone();
    bool KeepWaiting() override { return !IsDone(); }

private:
    std::string result;   ///< body of the request
    float countTime = 0;  ///< s until the next one
};
