#pragma once

#include <cstdint>
#include <map>
#include <string>

class PracticeServer;
class Session;
struct OwnedCar;
struct Player;
namespace ClientMessage {
class SProto_BattleVehicleInfo;
}

// What each kind of server answers, a file each.
void AnswerDirectory(PracticeServer& server);  ///< where the login server is
void AnswerLogin(PracticeServer& server);      ///< accounts and worlds
void AnswerGate(PracticeServer& server);       ///< the way in, pings, characters, the time
void AnswerCars(PracticeServer& server);       ///< the player's cars, and their paint
void AnswerRiders(PracticeServer& server);
void AnswerItems(PracticeServer& server);
void AnswerSignIn(PracticeServer& server);    ///< a reward for each day
void AnswerGuides(PracticeServer& server);    ///< how far the player has come in them
void AnswerCampaign(PracticeServer& server);  ///< results of stages
void AnswerRooms(PracticeServer& server);     ///< where players gather
void AnswerMatches(PracticeServer& server);   ///< races among strangers
void AnswerBattle(PracticeServer& server);    ///< online races

inline void AnswerEverything(PracticeServer& server) {
    AnswerDirectory(server);
    AnswerLogin(server);
    AnswerGate(server);
    AnswerCars(server);
    AnswerRiders(server);
    AnswerItems(server);
    AnswerSignIn(server);
    AnswerGuides(server);
    AnswerCampaign(server);
    AnswerRooms(server);
    AnswerMatches(server);
    AnswerBattle(server);
}

// --- what a player owns changes only here; each tells the client ---

constexpr uint32_t moneyItem = 1, ticketItem = 2;  ///< rows of the item table that stand for them

/// "item#count;item#count": money, tickets, cars and everything else that has a row in the item table.
void Give(Session& who, const std::string& items);
bool Pay(Session& who, uint32_t money, uint32_t tickets = 0);  ///< false, and nothing happens, when he hasn't got that
void AddCar(Session& who, uint32_t type);                      ///< nothing when he has one
void AddItem(Session& who, uint32_t item, uint32_t count);

// --- what one of them asks of another ---

void TellCars(Session& who);      ///< which cars he owns
void TellCampaign(Session& who);  ///< every chapter with its stages
void StartBattle(Session& who, uint32_t map);
/// A car as it races.
void DescribeCar(PracticeServer& server, ClientMessage::SProto_BattleVehicleInfo& to, const OwnedCar& car,
                 uint32_t number);
/// What the car can do, in thousandths, by Enum_CarProperty: 1 to 78, and its type.
std::map<uint32_t, uint32_t> CarProperties(PracticeServer& server, const OwnedCar& car);
