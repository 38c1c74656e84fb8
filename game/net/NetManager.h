// The TCP connections to login, gate and battle servers:
//
//     co_await NetManager::Connect(TCPType::GATE, host, port);
//     NetManager::SendMessageToServer(MSG_C2G_HANDSHAKE_REQ, EncodeMessage(request));
//
// A message on a connection that is down starts to connect it again, see NetReconnectHandler. What arrives goes to the
// handlers of NetMsgService, once per frame. Everything here is the main thread's.
#pragma once

#include <deque>
#include <string>

#include "game/core/Game.h"
#include "game/net/NetHooks.h"
#include "game/net/NetMsg.h"
#include "game/net/NetTypes.h"

/// Ends when its connection stands. A refused one never does: whoever waits sets a limit.
class NetworkConnectOperation final : public WaitObject {
public:
    explicit NetworkConnectOperation(TCPType type) : type(type) {}
    bool IsDone();
    bool KeepWaiting() override { return !IsDone(); }

    bool done = false;
    const TCPType type;
};

class NetManager {
public:
    static constexpr int CONNECT_TIMEOUT = 3000;  ///< ms that one send may take
    /// Bytes of one read. The socket itself keeps the system's buffer: with one this small servers stall on larger
    /// messages.
    static constexpr int RECEIVE_BUFFER_SIZE = 2048;

    static void Init();
    static inline NetHooks hooks;

    // connections
    /// Null when it is refused at once: connected already, no host, no such port. Throws when nobody knows the name.
    static std::shared_ptr<NetworkConnectOperation> Connect(TCPType tcpType, const std::string& host, int port);
    static void DisConnect(TCPType tcpType);
    static void DisConnectAll();
    static void GiveUpConnect(TCPType tcpType);  ///< one that does not stand yet
    static bool IsAllNetStateDisconnect();
    static bool IsLineAlive(TCPType type);  ///< a connection that the server has closed still counts as connected
    static inline PerConnection<NetState> netState{{NetState::DISCONNECT, NetState::DISCONNECT, NetState::DISCONNECT}};

    // where the next connect goes
    static void SetIpAndPort(TCPType type, const std::string& ip, int port);
    static bool ContainsIpAndPort(TCPType type);
    static void GetIpAndPort(TCPType type, std::string& ip, int& port);

    // sending
    static void SendMessageToServer(uint32_t keyAction, std::string data);
    static void SendMessageToServer(const NetMsgPtr& msg);
    static void GatherWaitMsg(const NetMsgPtr& msg);  ///< parks it until the connection is back, or drops it
    static void SendFirst(const NetMsgPtr& msg);      ///< before what is parked
    static inline std::deque<NetMsgPtr> waitSendMsg;  ///< parked; one leaves per frame
    static void ResendAllParked();                    ///< at once, so that nothing reaches the server before it

    // receiving
    static void Update();  ///< once per frame
    static void OnReceivePackage(const NetMsgPtr& msg);
    static inline Delegate<const NetMsgPtr&> ReceiveMsg;

    // the gate's pings and the request that a race waits for; times are s since start, 0: never
    static inline double lastSendPingPacketTime = 0, lastReceivePingPacketTime = 0;
    static inline bool isPingUnderWay = false;
    static inline NetMsgPtr anyMsgNeedWait;
    static inline double anyMsgSendTime = 0;

private:
    static void ConnectToNextAddress(TCPType type);
    static void FinishConnects();
    static void OnConnectSuccess(TCPType type);
    static void LeaveOutSleep();
    static void HandleFailures();
    static void ShowMsgOnConnectFailed(TCPType type);
    static void WatchGate();
    static void WatchAwaitedReply();
    static void ResendParked();
    static bool WouldBeParked(const NetMsg& msg);
    static void Dispatch();

    static inline double lastUpdate = 0;  ///< s since start
};
