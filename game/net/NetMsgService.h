// Hands server messages to those who registered for them, in the order in which they did:
//
//     NetMsgService::instance()->RegisterHandler(MSG_C2G_PING_RES, {this, &GateWatch::OnPing});
//     void GateWatch::OnPing(const NetMsgPtr& msg) {
//         auto reply = msg->ToProtocalObject<MsgGateWay_Client_ping_Res>();
//     }
//
// An error in a handler, a body that cannot be decoded included, ends that handler only. Also keeps the gate's chain of
// pings going and an estimate of the server's clock.
#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>

#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/net/NetMsg.h"

class UDPNetMsg;

class NetMsgService final : public Singleton<NetMsgService> {
public:
    using Handler = Delegate<const NetMsgPtr&>;
    using UdpHandler = Delegate<const std::shared_ptr<UDPNetMsg>&>;

    static void Describe(ClassDescription<NetMsgService>& about);
    NetMsgService();
    ~NetMsgService();

    // who hears what
    void RegisterHandler(uint32_t id, const Handler& handler) { _msgHandleMap[id].Add(handler); }
    void UnRegisterHandler(uint32_t id, const Handler& handler);  ///< the last one that equals it
    void RegisterUdpHandler(uint32_t id, const UdpHandler& handler) { _msgUdpHandleMap[id].Add(handler); }
    void UnRegisterUDPHandler(uint32_t id, const UdpHandler& handler);
    void OnReceiveMsg(const NetMsgPtr& msg);
    void OnReceiveUDPMsg(const std::shared_ptr<UDPNetMsg>& msg);  ///< for scripts; datagrams of servers come as NetMsg

    static std::string CreateMsgBytes(const google::protobuf::Message& message) { return EncodeMessage(message); }

    // pings: each reply sends the next one, and one is under way at a time
    void InitGate();                                   ///< when the gate connection stands
    static void RequestPING();                         ///< nothing while a reply is still to come
    static void SendPing();                            ///< in any case
    uint32_t PingDelay() const { return _pingDelay; }  ///< ms, as the gate last told

    // the server's clock, in s
    static void RequestServerTime();
    static void SetServerTime(uint64_t serverTime, uint64_t localTime);
    static uint32_t GetServerTime();
    static uint64_t LocalSeconds();  ///< since 0001-01-01

    static void SendLogToServer(uint32_t key, const std::string& msg);
    void SendQuitReqest() {}

private:
    void OnGatewayClientPingRes(const NetMsgPtr& msg);

    std::unordered_map<uint32_t, Handler> _msgHandleMap;
    std::unordered_map<uint32_t, UdpHandler> _msgUdpHandleMap;
    uint64_t _serverTime = 0, _localTime = 0;  ///< at the last sample
    uint32_t _pingDelay = 0;
};
