#pragma once

#include "game/net/NetTypes.h"

/// The datagram channel to the battle server.
class UDPNetManager {
public:
    static void Update() {}
    static void DisConnect() { netState = NetState::DISCONNECT; }
    static inline NetState netState = NetState::DISCONNECT;
};
