#pragma once

#include "game/core/Singleton.h"
#include "game/net/NetTypes.h"

/// Makes lost connections again.
class NetReconnectHandler final : public Singleton<NetReconnectHandler> {
public:
    bool IsReconnecting() const { return false; }
    NetSituation netSituation = NetSituation::Null;
};
