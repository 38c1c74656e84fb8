#pragma once

class BaseCar;

/// The messages of races that a server runs.
class ModuleSingleRace {
public:
    static void RegisterNetmsgFunc(bool /*bRegist*/) {}
    static void MsgBattleGate_Client_HandShake_Req() {}
    static void DisconnectToBattleGateServer() {}
    static void MsgBattlePerson_UpdateLoadingProgress_Req() {}
    static void MsgBattlePerson_UpdatePersonRunData_Req(int /*teamRank*/, bool /*isLocalFinished*/, BaseCar* /*car*/) {}
    static void MsgBattlePerson_SendActionInfo_Req(BaseCar& /*car*/) {}
};
