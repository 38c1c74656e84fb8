// The messages of races that a server runs: the way to the battle server, who takes part, the race's beginning and end,
// where everybody's car is, and the results. The race's controller and its cars do the rest. Stages of the campaign begin
// and end here, too.
#pragma once

#include <vector>

#include "game/core/Game.h"
#include "game/net/NetMsg.h"

class BaseCar;
class CarStatisticInfo;
namespace ClientMessage {
class MsgBattlePerson_SendActionInfo_Req;
class Propdata;
}  // namespace ClientMessage
namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}

class ModuleSingleRace {
public:
    using PropdataList = google::protobuf::RepeatedPtrField<ClientMessage::Propdata>;

    static void RegisterNetmsgFunc(bool bRegist);

    // the way there and back
    static Routine ConnectToBattleGateServer();
    static void MsgBattleGate_Client_HandShake_Req();
    static void DisconnectToBattleGateServer();
    static void DisconnectToBattleServerUDP();

    // what the race tells
    static void MsgBattlePerson_UpdateLoadingProgress_Req();
    static void MsgBattlePerson_AnimationPlayOver_Req();
    /// For the others: the player's car as it is now, or a robot that this client drives.
    static void MsgBattlePerson_SendActionInfo_Req(BaseCar& carScript);
    /// How a robot drove, or with null the player.
    static void MsgBattlePerson_UpdatePersonRunData_Req(int teamRank, bool isLocalPlayerFinishRacing, BaseCar* aiCar);
    static void MsgChapter_OnStageFinish_Req(int teamRank);

    /// One object for all states that are ever sent.
    static ClientMessage::MsgBattlePerson_SendActionInfo_Req& GetSyncReq();
    static void FillPlayerInfo(PropdataList& propLst, const CarStatisticInfo& carStatisticInfo, int rank);

private:
    // With GameConfig::debug_network, each message of a race leaves a line with what it says.
    static void Trace(const char* what, uint32_t id, const google::protobuf::Message& message);
    template <class Message>
    static Message Read(const NetMsgPtr& msg) {
        auto message = msg->ToProtocalObject<Message>();
        Trace("收到", msg->Type, message);
        return message;
    }
    static void Send(uint32_t id, const google::protobuf::Message& request);

    // the way to the race
    static void OnEnterBattleField(const NetMsgPtr& msg);
    static void OnHandShake(const NetMsgPtr& msg);
    static void OnUDPAddress(const NetMsgPtr& msg);
    static void OnBattleFieldInfo(const NetMsgPtr& msg);
    static void OnPersonJoin(const NetMsgPtr& msg);
    static void OnPersonLeave(const NetMsgPtr& msg);
    static void OnLoadingBattleField(const NetMsgPtr& msg);
    // the race
    static void OnPlayAnimation(const NetMsgPtr& msg);
    static void OnPreStartCountDown(const NetMsgPtr& msg);
    static void OnPlayingStart(const NetMsgPtr& msg);
    static void OnActionInfo(const NetMsgPtr& msg);
    static void OnBattleRunOver(const NetMsgPtr& msg);
    static void OnPlayingOverCountDown(const NetMsgPtr& msg);
    static void OnPlayingOver(const NetMsgPtr& msg);
    static void OnBattleResult(const NetMsgPtr& msg);
    static void OnKickOutReason(const NetMsgPtr& msg);
    static void OnEnterStage(const NetMsgPtr& msg);
};
