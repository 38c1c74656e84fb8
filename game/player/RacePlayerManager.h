// Who takes part in the current race on a server, and how to reach the battle server. The battle messages fill it before the
// race's scene loads.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

class BaseCar;
class NetMsg;

enum class CarResStatus { UNKNOWN = -1, LOADING = 0, LOADED = 1 };

/// One participant.
class NetPlayerInfo {
public:
    using Properties = OrderedMap<int, uint32_t>;  ///< tuning by number, see BaseCar_Tuning.cpp

    int GetCarProperty(int property) const;  ///< -1 when the server sent none
    void SetCarProperty(int property, uint32_t value) { carPropertyList[property] = value; }
    void GetCarProperties(Properties& props) const { props = carPropertyList; }
    void SetCarProperties(const Properties& props) { carPropertyList = props; }
    const Properties& CarPropertyLst() const { return carPropertyList; }

    // the look, as seven paint slots
    int GetCarSkinPart(int index) const;  ///< -1 outside the slots that the server sent
    int GetCarSkinLength() const { return int(carSkinPart.size()); }
    void SetCarSkin(int index, uint32_t value);  ///< appends when there is no such slot yet
    const std::vector<int>& CarSkinPartLst() const { return carSkinPart; }

    uint32_t PersonSID = 0;         ///< the battle server's id; 0: not there
    bool SystemPersonFlag = false;  ///< a robot of the server
    uint32_t VehicleSID = 0;
    std::string playerName;
    uint32_t m_sex = 0, m_level = 0;
    bool isLocalCar = false;  ///< the player of this client
    int modelId = -1;         ///< row of the car table
    std::string pdbid;
    Ref<BaseCar> car;
    CarResStatus carResStatus = CarResStatus::UNKNOWN;

private:
    Properties carPropertyList;
    std::vector<int> carSkinPart;
};

struct BattleServerInfo {
    void Reset() { *this = {}; }

    uint32_t battleserverid = 0;
    uint64_t battlefieldid = 0;
    std::string token;  ///< proves at the battle gate who we are
    std::string battlegateip;
    uint32_t battlegateport = 0;
    std::string clientid;
    uint32_t BattleFieldSID = 0;  ///< messages for other battlefields are ignored
    uint32_t BattlePlayID = 0;
    uint32_t MapID = 0;
};

/// One line of a result, for view scripts.
struct ResultData {
    static void Describe(ClassDescription<ResultData>& about);
    uint32_t pdbid = 0, ranking = 0;
    std::string useTime;
    bool isNewRecord = false;
    uint32_t bestTime = 0;
    std::string name;
    bool bTask1 = false, bTask2 = false, bTask3 = false;
    static inline std::vector<std::shared_ptr<ResultData>> resultData;
};

/// How one player of an online race did, as the battle server tells it.
struct BattleResult {
    static void Describe(ClassDescription<BattleResult>& about);
    std::string pdbid;
    uint32_t Ranking = 0;       ///< 1 = first; 0: did not finish
    uint32_t UseTickCount = 0;  ///< ms; 0: did not finish
    uint32_t DriftNum = 0, JettionNum = 0, CollisionNum = 0, NitrogenNum = 0, TurboNum = 0, TwiceNitrogenNum = 0;
    uint32_t AverageSpeed = 0;  ///< km/h
};

class RacePlayerManager final : public Singleton<RacePlayerManager> {
public:
    using Players = OrderedMap<std::string, std::shared_ptr<NetPlayerInfo>>;

    Players& GetNetPlayerInfos() { return netPlayers; }  ///< by database id, in the order in which they came
    void AddNetPlayerInfo(std::shared_ptr<NetPlayerInfo> npi);
    void ClearRaceCars() { netPlayers.Clear(); }
    int GetRaceCarsNum() const { return int(netPlayers.Count()); }
    std::shared_ptr<NetPlayerInfo> GetPlayerByPDBID(const std::string& pdbid) const;
    Ref<BaseCar> GetPlayerCarByPDBID(const std::string& pdbid) const;
    Ref<BaseCar> GetPlayerCarByPersonSID(uint32_t PersonSID) const;
    BattleServerInfo& GetBattleServerInfo() { return battleServerInfo; }

    std::shared_ptr<NetMsg> RaceResultMsg;  ///< the battle server's last word on the race
    bool AllCarsLoaded = false;
    Delegate<const std::vector<BattleResult>&> evtBattleResult;  ///< the server has told who came in when

private:
    BattleServerInfo battleServerInfo;
    Players netPlayers;
};
