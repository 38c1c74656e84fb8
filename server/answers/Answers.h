#pragma once

#include <cstdint>

class PracticeServer;
struct OwnedCar;
namespace ClientMessage {
class SProto_BattleVehicleInfo;
}

// What each kind of server answers, a file each.
void AnswerDirectory(PracticeServer& server);  ///< where the login server is
void AnswerLogin(PracticeServer& server);      ///< accounts and worlds
void AnswerGate(PracticeServer& server);       ///< the way in, pings, characters
void AnswerGarage(PracticeServer& server);     ///< cars, paint, riders
void AnswerScripts(PracticeServer& server);    ///< calls that the client's scripts make, the time
void AnswerRooms(PracticeServer& server);      ///< where players gather
void AnswerMatches(PracticeServer& server);    ///< races among strangers
void AnswerBattle(PracticeServer& server);     ///< online races
void AnswerCampaign(PracticeServer& server);   ///< results of stages

inline void AnswerEverything(PracticeServer& server) {
    AnswerDirectory(server);
    AnswerLogin(server);
    AnswerGate(server);
    AnswerGarage(server);
    AnswerScripts(server);
    AnswerRooms(server);
    AnswerMatches(server);
    AnswerBattle(server);
    AnswerCampaign(server);
}

// what one of them asks of another
void StartBattle(PracticeServer& server, uint32_t map);
void TellCampaign(PracticeServer& server);  ///< every chapter with its stages
void EnterStage(PracticeServer& server, uint32_t id);
/// A car as it races.
void DescribeCar(ClientMessage::SProto_BattleVehicleInfo& to, const OwnedCar& car, uint32_t number);
