// The player who is logged in, as the server told. Everybody reads it; ModulePlayer fills it.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"

namespace ClientMessage {
enum Enum_Person_Prop : int;
}
struct StaminaData;
struct UpgradeData;

/// How far the player has come in the guides, as the server keeps it.
struct PersonClientPart {
    static void Describe(ClassDescription<PersonClientPart>& about);
    uint32_t mode = 0, step = 0;
    uint32_t finishflag = 0;   ///< above 0: the newbie race is done
    uint32_t mainprocess = 0;  ///< the last step done of the guide through the menus
};

/// One driver of a past match.
struct MatchRecordPlayerData {
    static void Describe(ClassDescription<MatchRecordPlayerData>& about);
    std::string pdbid, name;
    uint32_t ranking = 0, useTickCount = 0;  ///< the second in ms
    bool isNewRecord = false;
    uint32_t useCarType = 0;
};

struct MatchRecordData {
    static void Describe(ClassDescription<MatchRecordData>& about);
    uint32_t mapID = 0, createTime = 0, methodType = 0;
    std::shared_ptr<MatchRecordPlayerData> matchRecordPlayerData;
};

struct PlayerSelfData {
    static void Describe(ClassDescription<PlayerSelfData>& about);
    OrderedMap<int, uint32_t> personProp;  ///< by Enum_Person_Prop
    std::shared_ptr<PersonClientPart> m_clientPart;
    std::shared_ptr<UpgradeData> upGradeData;  ///< of the player's level; a row of the table, or a script's own
    std::shared_ptr<StaminaData> staminaData;  ///< for scripts
    std::shared_ptr<MatchRecordData> matchRecordData;
};

class PlayerInfo {
public:
    static void Describe(ClassDescription<PlayerInfo>& about);

    static const std::string& PDBID() { return pdbid; }  ///< of the player in the server's database
    static const std::string& PlayerName() { return playerName; }
    static uint32_t GetPersonPropValue(ClientMessage::Enum_Person_Prop prop);  ///< 0 for what the server never told
    static const PersonClientPart* GetPart_Client();                           ///< null without a server
    static std::shared_ptr<PlayerSelfData> GetPlayerInfoFromDic();             ///< null before the login
    static void ClearPlayerInfoData();  ///< at logout; id and name stay until the next login

    static inline std::vector<std::shared_ptr<PlayerSelfData>> playerDataList;  ///< the first one counts
    static inline std::string playerName, pdbid;
};
