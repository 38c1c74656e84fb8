/*
 * Keeps the race's participants under their database id and finds them, or their cars, by that id
 * or by the battle server's PersonSID. Lookups hand out the stored shared pointer, so a change
 * made through one is seen by everybody who holds that participant. The result records are also
 * described to scripts here.
 */
#include "game/player/RacePlayerManager.h"

#include "engine/classes/Describe.h"

int NetPlayerInfo::GetCarProperty(int property) const {
    const uint32_t* value = carPropertyList.Find(property);
    return value ? int(*value) : -1;
}

int NetPlayerInfo::GetCarSkinPart(int index) const {
    return index >= 0 && index < GetCarSkinLength() ? carSkinPart[index] : -1;
}

// With three slots filled, index 1 overwrites its slot, but index 5 lands in slot 3, so new slots
// have to come in ascending order.
void NetPlayerInfo::SetCarSkin(int index, uint32_t value) {
    if (index >= 0 && index < GetCarSkinLength()) carSkinPart[index] = int(value);
    else carSkinPart.push_back(int(value));
}

void ResultData::Describe(ClassDescription<ResultData>& about) {
    about.ForScripts();
    about.Constructor<>();
    about.StaticVariable("resultData", &ResultData::resultData);
    about.State("pdbid", &ResultData::pdbid);
    about.State("ranking", &ResultData::ranking);
    about.State("useTime", &ResultData::useTime);
    about.State("isNewRecord", &ResultData::isNewRecord);
    about.State("bestTime", &ResultData::bestTime);
    about.State("name", &ResultData::name);
    about.State("bTask1", &ResultData::bTask1);
    about.State("bTask2", &ResultData::bTask2);
    about.State("bTask3", &ResultData::bTask3);
}

void BattleResult::Describe(ClassDescription<BattleResult>& about) {
    about.ForScripts();
#define FIELD(name) about.Field(#name, &BattleResult::name)
    FIELD(pdbid), FIELD(Ranking), FIELD(UseTickCount), FIELD(DriftNum), FIELD(JettionNum), FIELD(CollisionNum);
    FIELD(NitrogenNum), FIELD(TurboNum), FIELD(TwiceNitrogenNum), FIELD(AverageSpeed);
#undef FIELD
}

// The entry must not be null, since its id is read here and the search by PersonSID follows every
// pointer. A second entry with the same id replaces the first.
void RacePlayerManager::AddNetPlayerInfo(std::shared_ptr<NetPlayerInfo> npi) {
    std::string key = npi->pdbid;
    netPlayers[key] = std::move(npi);
}

std::shared_ptr<NetPlayerInfo> RacePlayerManager::GetPlayerByPDBID(const std::string& pdbid) const {
    auto player = netPlayers.Find(pdbid);
    return player ? *player : nullptr;
}

Ref<BaseCar> RacePlayerManager::GetPlayerCarByPDBID(const std::string& pdbid) const {
    auto player = GetPlayerByPDBID(pdbid);
    return player ? player->car : nullptr;
}

// Walks through all participants, as the map is keyed by the other id. Null can also mean that the
// participant is there but has no car yet.
Ref<BaseCar> RacePlayerManager::GetPlayerCarByPersonSID(uint32_t PersonSID) const {
    for (auto& [pdbid, player] : netPlayers)
        if (player->PersonSID == PersonSID) return player->car;
    return nullptr;
}
