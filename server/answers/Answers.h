#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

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
void AnswerCars(PracticeServer& server);       ///< the player's cars
void AnswerPaint(PracticeServer& server);      ///< what they wear, and what he may choose from
void AnswerRiders(PracticeServer& server);
void AnswerItems(PracticeServer& server);
void AnswerRefit(PracticeServer& server);     ///< parts on cars
void AnswerSignIn(PracticeServer& server);    ///< a reward for each day
void AnswerGuides(PracticeServer& server);    ///< how far the player has come in them
void AnswerCampaign(PracticeServer& server);  ///< results of stages
void AnswerShops(PracticeServer& server);     ///< what they sell, and who has bought how much
void AnswerRooms(PracticeServer& server);     ///< where players gather
void AnswerMatches(PracticeServer& server);   ///< races among strangers
void AnswerBattle(PracticeServer& server);    ///< online races

inline void AnswerEverything(PracticeServer& server) {
    AnswerDirectory(server);
    AnswerLogin(server);
    AnswerGate(server);
    AnswerCars(server);
    AnswerPaint(server);
    AnswerRiders(server);
    AnswerItems(server);
    AnswerRefit(server);
    AnswerSignIn(server);
    AnswerGuides(server);
    AnswerCampaign(server);
    AnswerShops(server);
    AnswerRooms(server);
    AnswerMatches(server);
    AnswerBattle(server);
}

// --- what a player owns changes only here; each tells the client ---

constexpr uint32_t moneyItem = 1, ticketItem = 2;  ///< rows of the item table that stand for them

/// "item#count;item#count": money, tickets, cars and everything else that has a row in the item table.
void Give(Session& who, const std::string& items);
bool Pay(Session& who, uint32_t money, uint32_t tickets = 0);  ///< false, and nothing happens, when he hasn't got that
/// What the row of comboConditionData asks for, `count` times. When the player hasn't got that he is told, and nothing happens.
bool PayFor(Session& who, int64_t condition, uint32_t count = 1);
void GainExperience(Session& who, uint32_t experience);  ///< enough of it brings the next level
void AddCar(Session& who, uint32_t type);                ///< nothing when he has one
bool OwnCar(Player& player, uint32_t type);              ///< the same without a word, for a newcomer
/// A car, a rider or clothes that the player has; nobody wants them twice.
bool HasAlready(Session& who, int64_t item);
/// As Give takes it; for what he has already, what the item table gives in its place.
std::string Worth(Session& who, int64_t item, uint64_t count);
void AddItem(Session& who, uint32_t item, uint32_t count);
bool TakeItem(Session& who, uint32_t number, uint32_t count = 1);  ///< false, and nothing happens, without so many
void MoveItem(Session& who, uint32_t number, bool toCar);          ///< a part, from the store to a car or back
void TellItem(Session& who, uint32_t number);                      ///< its count, level and experience
// False, and nothing happens, when he has that; 0 is one that he lacks.
bool AddRider(Session& who, uint32_t rider);
bool AddRiderSkin(Session& who, uint32_t skin);
/// The one in use; false, and nothing happens, when he can't get any further.
bool TrainRider(Session& who, uint32_t experience, uint32_t favorability);

// --- what one of them asks of another ---

void TellItems(Session& who);  ///< all that he has; a newcomer gets something to begin with
void TellCars(Session& who);   ///< which cars he owns
void TellCar(Session& who, const OwnedCar& car);
void TellLastMatch(Session& who);
/// At the end of an online race; time in ms, 0 for who hasn't arrived.
void KeepMatch(Session& who, uint32_t map, uint32_t place, uint32_t time);
void TellCampaign(Session& who);  ///< every chapter with its stages
void TellShops(Session& who);     ///< how every shelf stands for him
/// Robots take the free places. It ends by itself, then each client asks for its room again; who still races in another
/// one stays there.
void StartBattle(const std::vector<std::shared_ptr<Session>>& racers, uint32_t map);
bool IsInBattle(const Session& who);  ///< from its start until its result
void LeaveRoom(Session& who);         ///< if he is in one; the others hear of it
void LeaveMatch(Session& who);        ///< likewise
void TellRoomOfCar(Session& who);     ///< the others see the car that he uses now, and its paint
/// The car that he uses, as it races.
void DescribeCar(PracticeServer& server, ClientMessage::SProto_BattleVehicleInfo& to, const Player& who,
                 uint32_t number);
/// What the car can do with its parts, in thousandths, by Enum_CarProperty: 1 to 78, and its type.
std::map<uint32_t, uint32_t> CarProperties(PracticeServer& server, const Player& owner, const OwnedCar& car);
/// What its parts add, by column of the parts' table.
std::map<std::string, int64_t> PartFigures(PracticeServer& server, const Player& owner, const OwnedCar& car);
