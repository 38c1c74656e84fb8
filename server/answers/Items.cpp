/*
 * Keeps the goods and car parts of a player, adds, uses and takes them, and tells the client of
 * each change. All of them live in one map under a running number, which the messages use as
 * entity id and as place in the store. Goods and parts share the record but need other messages
 * and property numbers, so nearly every step first asks IsPart. Using goods checks everything
 * before the item is taken, and what it brings comes after that.
 */
#include <ctime>

#include "messages/garage.pb.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "messages/shared.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

constexpr const char* welcomeGift = "3001#1";
constexpr uint32_t storeSize = 200;
constexpr uint32_t partExperience = 40;  ///< of a new part; who feeds it to another one gets this

/// What using an item does: its column `fncId`; how much, or what of, says `bindId`.
enum Use { opensGift = 1, pleasesRider = 2, trainsRider = 3, givesClothes = 4, bringsRider = 5 };

// A part is whatever has a row in this table; everything else counts as goods.
bool IsPart(PracticeServer& server, uint32_t item) { return server.tables.Find("carRefitPropData", item); }

/// Goods and parts have the same properties under other numbers.
std::map<uint32_t, uint32_t> Properties(const OwnedItem& thing, bool isPart) {
    constexpr uint32_t untilThen = 3;  // kinds of ends; 0: none
    if (!isPart)
        return {{GOODS_PROP_GOODSID, thing.item},
                {GOODS_PROP_PILE_NUM, thing.count},
                {GOODS_PROP_EXPIRYTYPE, thing.ends ? untilThen : 0},
                {GOODS_PROP_EXPIRYTIME, thing.ends},
                {GOODS_PROP_CREATETIME, thing.created}};
    // Parts send level and experience where goods send their end, so the end of a part would never
    // reach the client.
    return {{COMPONENTPROPERTY_TYPE, thing.item},
            {COMPONENTPROPERTY_NUM, thing.count},
            {COMPONENTPROPERTY_GRADE, thing.level},
            {COMPONENTPROPERTY_EXPERIENCE, thing.experience},
            {COMPONENTPROPERTY_CREATETIME, thing.created}};
}

// A template because the messages have property lists of different types; all it needs is Add and
// an entry with id and value.
template <class List>
void Write(List& proplist, const OwnedItem& thing, bool isPart) {
    for (auto& [id, value] : Properties(thing, isPart)) {
        auto* property = proplist.Add();
        property->set_id(id);
        property->set_value(value);
    }
}

/// Each thing has the place of its own number.
void TellPlace(Session& who, uint32_t place, uint32_t number) {
    MsgPackage_UpdatePackageGoods_Res message;
    message.set_packageid(EN_PACKAGE_ID_PERSON_WAREROOM);
    message.set_place(place);
    message.set_eidgoods(number);
    who.Send(MSG_PACKAGE_UPDATEPACKAGEGOODS_RES, message);
}

// The entity is created first and gets its place afterwards, because the place refers to it by
// number.
void TellNew(Session& who, uint32_t number, const OwnedItem& thing) {
    if (IsPart(who.server, thing.item)) {
        MsgProp_CreateComponent_Res part;
        part.set_eid(number);
        Write(*part.mutable_info()->mutable_proplist(), thing, true);
        who.Send(MSG_PROP_CREATECOMPONENT_RES, part);
    } else {
        MsgProp_CreateGoods_Res goods;
        goods.set_eid(number);
        Write(*goods.mutable_info()->mutable_proplist(), thing, false);
        who.Send(MSG_PROP_CREATEGOODS_RES, goods);
    }
    TellPlace(who, number, number);
}

void AddNew(Session& who, OwnedItem thing) {
    ItemsRecord& items = who.player->items;
    thing.created = uint32_t(std::time(nullptr));
    // Counts up before use and never goes down here, so a number isn't given again after its item
    // is gone.
    items.owned[++items.lastNumber] = thing;
    TellNew(who, items.lastNumber, thing);
}

// An end of 0 means that the thing lasts forever; otherwise it is over from that very second on.
bool IsOver(const OwnedItem& thing) { return thing.ends != 0 && thing.ends <= uint32_t(std::time(nullptr)); }

/// The item table gives days, hours, minutes and seconds.
uint32_t EndOf(const TableRow* item) {
    auto span = item && item->Number("expiryType") ? item->Numbers("expiryTime") : std::vector<int64_t>();
    // No row, no expiry type or a list that isn't four long all mean no end.
    if (span.size() != 4) return 0;
    // 1, 2, 30 and 0 make ((1 * 24 + 2) * 60 + 30) * 60 + 0 = 95400 seconds from now.
    return uint32_t(std::time(nullptr) + ((span[0] * 24 + span[1]) * 60 + span[2]) * 60 + span[3]);
}

std::string GiftOf(PracticeServer& server, int64_t pool) {
    const TableRow* row = server.tables.Find("lootData", pool);
    return row ? row->Text("LootGlobalPool") : "";
}

void UseGoods(Session& who, const MsgAction_UseGoods_Req& request) {
    auto thing = who.player->items.owned.find(request.eidgoods());
    if (thing == who.player->items.owned.end()) return who.Refuse("你没有这件物品");
    // Things that are over leave the map only in TellItems, so one can still be found here during
    // a session.
    if (IsOver(thing->second)) return who.Refuse("这件物品已经过期了");
    const TableRow* row = who.server.tables.Find("propItemData", thing->second.item);
    uint32_t what = row ? uint32_t(row->Number("bindId")) : 0;
    std::string gift;
    bool isOfUse = true;
    // Without a row this becomes 0, which no use has, so the default refuses it. Behind the switch
    // row is therefore never null.
    switch (row ? row->Number("fncId") : 0) {
        case opensGift: gift = GiftOf(who.server, what); break;
        case pleasesRider:
            // A false from TrainRider returns before TakeItem, so the item isn't spent on a rider
            // who can't gain from it.
            if (!TrainRider(who, 0, what)) return who.Refuse("上场车手的好感已经满了");
            break;
        case trainsRider:
            if (!TrainRider(who, what, 0)) return who.Refuse("上场车手已经是最高等级");
            break;
        // False when it brought nothing new; the item isn't lost then, its replacement is looked
        // up below.
        case givesClothes: isOfUse = AddRiderSkin(who, what); break;
        case bringsRider: isOfUse = AddRider(who, what); break;
        default: return who.Refuse("这件物品不能直接使用");
    }
    if (!isOfUse) gift = row->Text("replace");  // presents bring the same more than once
    if (!isOfUse && gift.empty()) return who.Refuse("你已经拥有它了");
    // Comes after the last refusal, since from here on the item is spent.
    TakeItem(who, request.eidgoods());
    if (!gift.empty()) Give(who, gift);
    who.Answered("RequestUseGoods", gift);
}

}  // namespace

void AddItem(Session& who, uint32_t item, uint32_t count) {
    if (IsPart(who.server, item)) {
        // Parts never pile up, as each one has its own level and experience: a count of 3 makes
        // three entries with three numbers.
        for (uint32_t i = 0; i < count; ++i)
            AddNew(who, {.item = item, .count = 1, .level = 1, .experience = partExperience});
        return;
    }
    // The end counts from now, so limited goods join a pile only if both end in the same second,
    // while goods without an end all share 0.
    uint32_t end = EndOf(who.server.tables.Find("propItemData", item));
    for (auto& [number, thing] : who.player->items.owned)
        if (thing.item == item && thing.ends == end) {
            thing.count += count;
            return TellItem(who, number);
        }
    AddNew(who, {.item = item, .count = count, .ends = end});
}

bool TakeItem(Session& who, uint32_t number, uint32_t count) {
    auto& owned = who.player->items.owned;
    auto thing = owned.find(number);
    // Takes all or nothing: 3 out of a pile of 2 changes nothing and returns false.
    if (thing == owned.end() || thing->second.count < count) return false;
    thing->second.count -= count;
    // Sent while the entry still exists, even with a count of 0, because TellItem looks it up
    // again.
    TellItem(who, number);
    if (thing->second.count > 0) return true;
    TellPlace(who, number, 0);
    MsgProp_DestroyEntity_Res end;
    end.set_eid(number);
    // Still reads the item, so the entry may be erased only after this message.
    end.set_entitytype(IsPart(who.server, thing->second.item) ? EN_ENTITY_TYPE_COMPONENT : EN_ENTITY_TYPE_GOODS);
    who.Send(MSG_PROP_DESTROYENTITY_RES, end);
    owned.erase(thing);
    return true;
}

void MoveItem(Session& who, uint32_t number, bool toCar) {
    auto thing = who.player->items.owned.find(number);
    // Nothing to do for a number that is gone or a thing that is already where it should be.
    if (thing == who.player->items.owned.end() || thing->second.isFitted == toCar) return;
    thing->second.isFitted = toCar;
    // Good 0 empties the place when a part goes to a car; on its way back it gets its own number
    // again.
    TellPlace(who, number, toCar ? 0 : number);
    TellItem(who, number);  // the client counts none of what has left the store
}

void TellItem(Session& who, uint32_t number) {
    // Throws for a number that isn't owned, so callers make sure of the entry first.
    const OwnedItem& thing = who.player->items.owned.at(number);
    bool isPart = IsPart(who.server, thing.item);
    MsgProp_UpdateEntityProp_Res message;
    message.set_eid(number);
    message.set_entitytype(isPart ? EN_ENTITY_TYPE_COMPONENT : EN_ENTITY_TYPE_GOODS);
    Write(*message.mutable_proplist(), thing, isPart);
    who.Send(MSG_PROP_UPDATEENTITYPROP_RES, message);
}

void TellItems(Session& who) {
    MsgProp_BatchCreateEntity_Res things;
    MsgPackage_CreatePackageData_Res store;
    store.set_pdbid(who.player->Id());
    store.set_packageid(EN_PACKAGE_ID_PERSON_WAREROOM);
    store.set_size(storeSize);
    // Dropped before the lists are built, so the client never hears of them and no destroy message
    // is needed.
    std::erase_if(who.player->items.owned, [](auto& entry) { return IsOver(entry.second); });
    for (auto& [number, thing] : who.player->items.owned) {
        auto* entity = things.add_entitylist();
        entity->set_eid(number);
        bool isPart = IsPart(who.server, thing.item);
        entity->set_etype(isPart ? EN_ENTITY_TYPE_COMPONENT : EN_ENTITY_TYPE_GOODS);
        MsgStruct_Prop_Component data;  // written like goods
        Write(*data.mutable_proplist(), thing, isPart);
        entity->set_entitydata(data.SerializeAsString());
        // Fitted parts exist for the client as entities but take no place in the store.
        if (thing.isFitted) continue;
        auto* place = store.add_itemlist();
        place->set_place(number);
        place->set_eidgoods(number);
    }
    who.Send(MSG_PROP_BATCHCREATEENTITY_RES, things);
    who.Send(MSG_PACKAGE_CREATEPACKAGEDATA_RES, store);
    // The flag is set as it is read, so the gift comes once, and only after the client has been
    // told of its store.
    if (!std::exchange(who.player->items.isWelcomed, true)) Give(who, welcomeGift);
}

void AnswerItems(PracticeServer& server) { server.On<MsgAction_UseGoods_Req>(MSG_ACTION_USEGOODS_REQ, UseGoods); }
