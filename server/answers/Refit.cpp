/*
 * Fits parts to the player's cars, keeps sets of them and raises their levels by feeding them
 * other things. A car knows its parts by item number per slot, and the item itself says whether it
 * is fitted; TakeOff and PutOn change both together, so nothing else here should touch only one.
 * They send only the store's side, and their callers tell of the car afterwards. PartFigures adds
 * up what the fitted parts give a car.
 */
#include <algorithm>
#include <cmath>

#include "engine/base/Text.h"
#include "messages/common.pb.h"
#include "messages/garage.pb.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

// Also stands for a car type without a row, so such a car has no slots at all.
constexpr int64_t noSlot = -1;

// Gives null both for a number the player doesn't own and for goods that aren't parts. The pointer
// leads into the player's items and is good only while that entry exists.
OwnedItem* FindPart(Session& who, uint32_t number) {
    auto& owned = who.player->items.owned;
    auto found = owned.find(number);
    bool isPart = found != owned.end() && who.server.tables.Find("carRefitPropData", found->second.item);
    return isPart ? &found->second : nullptr;
}

bool HasSlot(Session& who, const OwnedCar& car, uint32_t slot) {
    const TableRow* slots = who.server.tables.Find("carRefitPartStateData", car.type);
    // Slots count from 0 and the columns from 1, so slot 0 reads partIndex1. The value is the
    // player level from which the slot is open.
    int64_t level = slots ? slots->Number("partIndex" + std::to_string(slot + 1)) : noSlot;
    return level != noSlot && level <= int64_t(who.player->level);
}

bool Fits(Session& who, const OwnedCar& car, uint32_t slot, const OwnedItem& part) {
    const TableRow* row = who.server.tables.Find("carRefitPropData", part.item);
    const TableRow* kind = who.server.tables.Find("carData", car.type);
    // The part must be made for this kind of car and this place, counted from 1 again, and its
    // quality must be no lower than the level of the car.
    return row && kind && row->Number("type") == kind->Number("carType") && row->Number("place") == int64_t(slot) + 1 &&
           row->Number("quality") >= kind->Number("carLevel");
}

void TellSlot(Session& who, const OwnedCar& car, uint32_t slot) {
    auto fitted = car.equipment.find(slot);
    MsgCar_UpdateCarEquip_Res change;
    change.set_posid(slot);
    // Part 0 tells the client that the slot is empty.
    change.set_eid(fitted == car.equipment.end() ? 0 : fitted->second);
    MsgCarHead envelope;
    envelope.set_carid(car.id);
    // Messages about a car travel inside another one that names the car, so the change goes in as
    // bytes.
    envelope.set_msgbody(change.SerializeAsString());
    who.Send(MSG_CAR_UPDATECAREQUIP_RES, envelope);
}

void TakeOff(Session& who, OwnedCar& car, uint32_t slot) {
    auto fitted = car.equipment.find(slot);
    if (fitted == car.equipment.end()) return;
    // Copied before the erase, which ends the iterator; MoveItem needs the number afterwards.
    uint32_t part = fitted->second;
    car.equipment.erase(fitted);
    MoveItem(who, part, false);
}

/// From wherever it is: another car gives it up.
void PutOn(Session& who, OwnedCar& car, uint32_t slot, uint32_t part) {
    // Looks through all cars, this one included, so a part moved from one slot to another leaves
    // the first and is never in two places.
    for (OwnedCar& other : who.player->cars.owned)
        for (auto [at, fitted] : std::map(other.equipment))
            if (fitted == part) {
                TakeOff(who, other, at);
                // This car is told by the caller once everything is done, the other one only here.
                if (&other != &car) TellCar(who, other);
            }
    // What was in the slot goes back to the store first; overwriting it would leave that part
    // marked as fitted with no car that has it.
    TakeOff(who, car, slot);
    car.equipment[slot] = part;
    MoveItem(who, part, true);
}

/// RequestFitPart(car type, slot, part); part 0 only takes off what is there.
void FitPart(Session& who, const ScriptCall& call) {
    OwnedCar* car = who.player->CarOfType(call.Number(1));
    uint32_t slot = call.Number(2), number = call.Number(3);
    // Taking a part off needs an open slot too, since this comes before both cases.
    if (!car || !HasSlot(who, *car, slot)) return who.Refuse("这个部位还不能改装");
    if (number == 0) {
        TakeOff(who, *car, slot);
    } else {
        const OwnedItem* part = FindPart(who, number);
        // Checked before anything moves, so a refusal leaves the car as it was.
        if (!part || !Fits(who, *car, slot, *part)) return who.Refuse("这个改装件装不上这辆车");
        PutOn(who, *car, slot, number);
    }
    TellCar(who, *car);
    TellSlot(who, *car, slot);
    who.Answered(call.name);
}

// --- sets -----------------------------------------------------------------------------------------------------------

/// The protocol has no message for them, so a script takes them in.
void TellSets(Session& who, const ScriptCall& call) {
    const OwnedCar* car = who.player->CarOfType(call.Number(1));
    if (!car) return;
    std::string sets;
    for (size_t set = 0; set < car->partSets.size(); ++set)
        for (auto& [slot, part] : car->partSets[set])
            if (who.player->items.owned.contains(part))
                sets += std::to_string(set) + "#" + std::to_string(slot) + "#" + std::to_string(part) + ";";
    MsgCommon_Client_RunLuaScript_Res script;
    // The text has only digits, # and ; in it, so it needs no escaping between the quotes.
    script.set_script("RefitPanel.OnSets(" + std::to_string(car->type) + ", \"" + sets + "\")");
    who.Send(MSG_COMMON_CLIENT_RUNLUASCRIPT_RES, script);
}

void KeepSet(Session& who, const ScriptCall& call) {
    OwnedCar* car = who.player->CarOfType(call.Number(1));
    if (!car || call.Number(2) >= car->partSets.size()) return who.Refuse("没有这个方案");
    // A copy of the numbers only: the parts stay where they are, several sets may name the same
    // one, and later changes to the car don't reach the set.
    car->partSets[call.Number(2)] = car->equipment;
    TellSets(who, call);
    who.Answered(call.name);
}

/// Parts that are gone by now leave their slot empty.
void FitSet(Session& who, const ScriptCall& call) {
    OwnedCar* car = who.player->CarOfType(call.Number(1));
    if (!car || call.Number(2) >= car->partSets.size()) return who.Refuse("没有这个方案");
    // Everything comes off first, so slots the set doesn't name end up empty. The copy is needed
    // because TakeOff erases from the equipment.
    for (auto [slot, part] : std::map(car->equipment)) TakeOff(who, *car, slot);
    for (auto& [slot, number] : car->partSets[call.Number(2)])
        if (const OwnedItem* part = FindPart(who, number); part && Fits(who, *car, slot, *part))
            PutOn(who, *car, slot, number);
    TellCar(who, *car);
    // All slots are told, as those that were only emptied have changed too.
    for (uint32_t slot = 0; slot < ECarEquip_Max; ++slot) TellSlot(who, *car, slot);
    who.Answered(call.name);
}

// --- levels ---------------------------------------------------------------------------------------------------------

uint32_t LevelAt(PracticeServer& server, uint32_t experience) {
    // Level 1 needs no experience, so its row is passed over. The last row that is reached wins,
    // which needs rows in rising order: with 100 for level 2 and 300 for level 3, 250 gives level
    // 2.
    uint32_t level = 1;
    for (const TableRow& row : server.tables.Rows("refitPropUpgradeData"))
        if (row.Number("id") > 1 && int64_t(experience) >= row.Number("exp")) level = uint32_t(row.Number("id"));
    return level;
}

uint32_t ExperienceOf(PracticeServer& server, const OwnedItem& food) {
    const TableRow* item = server.tables.Find("propItemData", food.item);
    const TableRow* material = item ? server.tables.Find("refitPropUpgradeMatData", item->Number("quality")) : nullptr;
    constexpr int64_t materials = 4;
    // Upgrade materials are worth what the table says for their quality. Anything else gives the
    // experience it holds itself, so a part passes on all it has been fed, and 0 means it is no
    // food.
    return item && material && item->Number("type") == materials ? uint32_t(material->Number("exp")) : food.experience;
}

/// RequestUpgradePart(part, "food;food"): each piece that is fed is named once.
void UpgradePart(Session& who, const ScriptCall& call) {
    uint32_t number = call.Number(1), gain = 0;
    OwnedItem* part = FindPart(who, number);
    if (!part) return who.Refuse("你没有这个改装件");
    // The table has one row per level, so its size is the highest level.
    if (part->level >= who.server.tables.Rows("refitPropUpgradeData").size()) return who.Refuse("已经是最高等级");
    for (const std::string& piece : engine::Split(call.Text(2), ';')) {
        uint32_t food = uint32_t(engine::ParseInt(piece).value_or(0));
        auto thing = who.player->items.owned.find(food);
        // The part can't eat itself, which would also erase the entry that part points to. Fitted
        // parts are spared, as their car would keep a number that is gone.
        if (food == number || thing == who.player->items.owned.end() || thing->second.isFitted) continue;
        uint32_t worth = ExperienceOf(who.server, thing->second);
        // Counts only what was really taken; things worth nothing stay with the player.
        if (worth > 0 && TakeItem(who, food)) gain += worth;
    }
    // With no gain nothing has been taken either, so refusing costs the player nothing.
    if (gain == 0) return who.Refuse("请选择升级材料");
    part->experience += gain;
    // Worked out anew from the total, so one meal can raise the part by several levels.
    part->level = LevelAt(who.server, part->experience);
    TellItem(who, number);
    // A fitted part changes the figures of its car, so the client needs the car again as well.
    for (OwnedCar& car : who.player->cars.owned)
        for (auto& [slot, fitted] : car.equipment)
            if (fitted == number) TellCar(who, car);
    who.Answered(call.name);
}

}  // namespace

// Sums the number columns of all fitted parts by column name, each scaled by the ratio of the
// part's level. A column that no part has is absent from the result, not 0.
std::map<std::string, int64_t> PartFigures(PracticeServer& server, const Player& owner, const OwnedCar& car) {
    // Columns that say what the part is and not what it gives; adding them up would make no sense.
    const std::vector<std::string> ownColumns = {
        "id", "type", "quality", "place", "modleRefitPart", "modleRefitIndex", "description", "name"};
    std::map<std::string, int64_t> figures;
    for (auto& [slot, number] : car.equipment) {
        auto part = owner.items.owned.find(number);
        const TableRow* row =
            part == owner.items.owned.end() ? nullptr : server.tables.Find("carRefitPropData", part->second.item);
        // A number without an item, or an item without a row, adds nothing.
        if (!row) continue;
        const TableRow* level = server.tables.Find("refitPropUpgradeData", part->second.level);
        // Without a row for its level a part counts with its plain values.
        double ratio = level ? level->Real("ratio") : 1;
        for (auto& [column, value] : row->AllNumbers())
            if (std::find(ownColumns.begin(), ownColumns.end(), column) == ownColumns.end())
                figures[column] += int64_t(float(value) * float(ratio));
    }
    return figures;
}

void AnswerRefit(PracticeServer& server) {
    server.OnCall("RequestFitPart", FitPart);
    server.OnCall("RequestUpgradePart", UpgradePart);
    server.OnCall("RequestPartSets", TellSets);
    server.OnCall("RequestKeepPartSet", KeepSet);
    server.OnCall("RequestFitPartSet", FitSet);
}
