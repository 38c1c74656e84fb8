#pragma once

#include <cstdint>
#include <string>

#include "game/core/Singleton.h"

/// Hands server messages to those who registered for them.
class NetMsgService final : public Singleton<NetMsgService> {
public:
    void SendLogToServer(const std::string& /*text*/, int /*key*/) {}

    uint32_t PingDelay = 0;  ///< ms, as the gate server last told
};
