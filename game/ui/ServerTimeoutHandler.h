#pragma once

#include "game/core/Singleton.h"

/// Covers everything while the player waits for a server's answer.
class ServerTimeoutHandler final : public Singleton<ServerTimeoutHandler> {
public:
    static void WaitingServer(int /*seconds*/) {}
    static bool HandleResponse() { return true; }
};
