#pragma once

#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/net/NetMsg.h"

/// Makes one lost connection again: finds the login server if nobody has yet, connects, shakes hands and sends the
/// message that found the connection lost. NetReconnectHandler says when and how often.
class NetReconnect final : public Singleton<NetReconnect> {
public:
    static constexpr int WAIT_TIME = 12;  ///< s for connecting, and again for the answer to the handshake
    static constexpr int RECONNECT_COUNT = 3;

    static bool InterceptNetMsg(const NetMsg& msg);  ///< held back while a reconnection or a wait runs
    static bool IgnoreNetMsg(const NetMsg& msg);     ///< never parked: of no use later

    bool DoReconnect(const NetMsgPtr& msg, bool isRedoReconnect);
    void FinishHandShake(TCPType type);  ///< the server at that line has answered it
    void StopReconnect();
    void Update();  ///< once per frame

    Delegate<> OnReconnectSuccess, OnReconnectFailed;
    NetMsgPtr waitMsg;                   ///< what started it
    TCPType tcpType = TCPType::Unknown;  ///< the connection being made
    float waitTime = WAIT_TIME;          ///< s left
    bool isReconnecting = false;

private:
    Routine Reconnect();
    void ReconnectFailed();
    RoutineHandle routine;
};
