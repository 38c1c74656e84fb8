#pragma once

#include <string>

#include "game/core/Singleton.h"

/// Hands server messages to those who registered for them.
class NetMsgService final : public Singleton<NetMsgService> {
public:
    void SendLogToServer(const std::string& /*text*/, int /*key*/) {}
};
