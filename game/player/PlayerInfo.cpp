/*
 * Describes the player's data to scripts and answers lookups from playerDataList, a static list
 * that the lookups share. While the list is empty, numbers come back as 0 and records as null. The
 * client part is also held back while UseNetWork is off, though the record itself is still given
 * out.
 */
#include "game/player/PlayerInfo.h"

#include "engine/classes/Describe.h"
#include "game/core/GameConfig.h"
#include "game/tables/TableRows.h"

void PersonClientPart::Describe(ClassDescription<PersonClientPart>& about) {
    about.ForScripts();
    about.Field("mode", &PersonClientPart::mode);
    about.Field("step", &PersonClientPart::step);
    about.Field("finishflag", &PersonClientPart::finishflag);
    about.Field("mainprocess", &PersonClientPart::mainprocess);
}

void MatchRecordPlayerData::Describe(ClassDescription<MatchRecordPlayerData>& about) {
    about.ForScripts();
    about.Constructor<>();
    about.Field("pdbid", &MatchRecordPlayerData::pdbid);
    about.Field("name", &MatchRecordPlayerData::name);
    about.Field("ranking", &MatchRecordPlayerData::ranking);
    about.Field("useTickCount", &MatchRecordPlayerData::useTickCount);
    about.Field("isNewRecord", &MatchRecordPlayerData::isNewRecord);
    about.Field("useCarType", &MatchRecordPlayerData::useCarType);
}

void MatchRecordData::Describe(ClassDescription<MatchRecordData>& about) {
    about.ForScripts();
    about.Constructor<>();
    about.Field("mapID", &MatchRecordData::mapID);
    about.Field("createTime", &MatchRecordData::createTime);
    about.Field("methodType", &MatchRecordData::methodType);
    about.Field("matchRecordPlayerData", &MatchRecordData::matchRecordPlayerData);
}

void PlayerSelfData::Describe(ClassDescription<PlayerSelfData>& about) {
    about.ForScripts();
    about.Constructor<>();
    about.Field("personProp", &PlayerSelfData::personProp);
    about.Field("m_clientPart", &PlayerSelfData::m_clientPart);
    about.State("upGradeData", &PlayerSelfData::upGradeData);
    about.State("staminaData", &PlayerSelfData::staminaData);
    about.Field("matchRecordData", &PlayerSelfData::matchRecordData);
}

void PlayerInfo::Describe(ClassDescription<PlayerInfo>& about) {
    about.ForScripts();
    about.StaticOperation("PDBID", &PlayerInfo::PDBID);
    about.StaticOperation("PlayerName", &PlayerInfo::PlayerName);
    about.StaticOperation("GetPersonPropValue",
                          [](int prop) { return GetPersonPropValue(ClientMessage::Enum_Person_Prop(prop)); });
    // GetPart_Client serves only as the test here, since it gives a bare const pointer. The script
    // gets the shared pointer of the same first record instead, which keeps the part alive after
    // ClearPlayerInfoData.
    about.StaticOperation("GetPart_Client", [] {
        auto record = GetPlayerInfoFromDic();
        return record && GetPart_Client() ? record->m_clientPart : nullptr;
    });
    about.StaticOperation("GetPlayerInfoFromDic", &PlayerInfo::GetPlayerInfoFromDic);
    about.StaticVariable("playerDataList", &PlayerInfo::playerDataList);
    about.StaticVariable("playerName", &PlayerInfo::playerName);
    about.StaticVariable("pdbid", &PlayerInfo::pdbid);
}

// The first record that has the key answers, even with a stored 0; a later record is asked only if
// those before it lack the key.
uint32_t PlayerInfo::GetPersonPropValue(ClientMessage::Enum_Person_Prop prop) {
    for (auto& record : playerDataList)
        if (const uint32_t* value = record->personProp.Find(int(prop))) return *value;
    return 0;
}

// The pointer is borrowed from the first record, so it mustn't be kept past ClearPlayerInfoData.
// It is also null when that record has no client part.
const PersonClientPart* PlayerInfo::GetPart_Client() {
    bool isKnown = GameConfig::Instance()->UseNetWork && !playerDataList.empty();
    return isKnown ? playerDataList.front()->m_clientPart.get() : nullptr;
}

std::shared_ptr<PlayerSelfData> PlayerInfo::GetPlayerInfoFromDic() {
    return playerDataList.empty() ? nullptr : playerDataList.front();
}

// Only the list lets go of the records; whoever got one from GetPlayerInfoFromDic still holds it.
void PlayerInfo::ClearPlayerInfoData() { playerDataList.clear(); }
