/*
 * Keeps what the player owns, built from the server's messages. Data passes through three stages:
 * raw properties by entity id in goodsList and componentList, items joined to their table rows in
 * entityItemDic, and the items that lie in a package in propItemDic and, by type, in propItemList.
 * Until InitPropStorageModule has run, create messages only fill the raw stores and packageList;
 * it then builds the later stages in one go, and from there on the handlers keep them up to date.
 * Listeners and scripts hear of updated entities and changed package places after the lists are
 * settled.
 */
#include "game/player/PropStorageModule.h"

#include <algorithm>
#include <tuple>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "game/core/TimeManager.h"
#include "game/net/NetManager.h"
#include "game/net/NetMsgService.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/ui/LuaManager.h"
#include "messages/garage.pb.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "messages/shared.pb.h"

using namespace ClientMessage;

void PropHrefInfo::Describe(ClassDescription<PropHrefInfo>& about) {
    about.ForScripts();
    about.Constructor<>();
    about.Field("fncName", &PropHrefInfo::fncName);
}

void PropItemInfo::Describe(ClassDescription<PropItemInfo>& about) {
    about.ForScripts();
    about.Constructor<>();
    about.State("pdbid", &PropItemInfo::pdbid);
    about.State("id", &PropItemInfo::id);
    about.State("count", &PropItemInfo::count);
    about.State("createTime", &PropItemInfo::createTime);
    about.State("lv", &PropItemInfo::lv);
    about.State("exp", &PropItemInfo::exp);
    about.State("refitData", &PropItemInfo::refitData);
    about.State("expiryType", &PropItemInfo::expiryType);
    about.State("expiryTime", &PropItemInfo::expiryTime);
    about.State("expiryFreshTime", &PropItemInfo::expiryFreshTime);
    about.State("endTime", &PropItemInfo::endTime);
    about.Property("itemData", [](PropItemInfo& item) { return item.itemData; });
    // As a copy: the item may get others while a script goes through them.
    using Links = decltype(PropItemInfo::hrefInfo);
    about.Property(
        "hrefInfo", [](PropItemInfo& self) { return self.hrefInfo; },
        [](PropItemInfo& self, Links links) { self.hrefInfo = std::move(links); });
}

void PropStorageModule::Describe(ClassDescription<PropStorageModule>& about) {
    about.ForScripts();
    about.Operation("RegisterNetmsgFunc", &PropStorageModule::RegisterNetmsgFunc);
    about.Operation("InitPropStorageModule", &PropStorageModule::InitPropStorageModule);
    about.Operation("Destroy", &PropStorageModule::Destroy);
    about.Operation("GetItemInfo", &PropStorageModule::GetItemInfo);
    about.Operation("GetEntityCountByCfgId", &PropStorageModule::GetEntityCountByCfgId);
    about.Operation("GetPropListByType", [](PropStorageModule& storage, int propType, Prop_Sort_Type sortType) {
        auto list = storage.GetPropListByType(propType, sortType);
        return list ? std::optional(*list) : std::nullopt;
    });
    about.Operation("GetPropFlagsList", &PropStorageModule::GetPropFlagsList);
    about.Operation("GetCountingDownPropItemSet", &PropStorageModule::GetCountingDownPropItemSet);
    about.Operation("ResetPropList", &PropStorageModule::ResetPropList);
    about.Operation("AddPropItem", [](PropStorageModule& storage, PropStorageModule::Item item, bool checkExist) {
        storage.AddPropItem(item, checkExist);
    });
    // Unlike the operation above, which files the item under its type, this one touches only the
    // list it is handed. A null is dropped because Find reads the pdbid of the entries.
    about.Operation("AddPropItem", [](PropStorageModule&, PropStorageModule::Item item, PropStorageModule::Items& list,
                                      bool checkExist) {
        if (item) PropStorageModule::AddPropItem(item, list, checkExist);
    });
    about.Operation("DeletePropItem",
                    [](PropStorageModule& storage, PropStorageModule::Item item) { storage.DeletePropItem(item); });
    about.Operation("DeletePropItem", [](PropStorageModule&, uint32_t pdbid, PropStorageModule::Items& list) {
        PropStorageModule::DeletePropItem(pdbid, list);
    });
    about.Operation("RegistEntityUpdateEvent", &PropStorageModule::RegistEntityUpdateEvent);
    about.Operation("UnRegistEntityUpdateEvent", &PropStorageModule::UnRegistEntityUpdateEvent);
    about.Operation("RequestUseGoods", [](PropStorageModule&, uint32_t eidGoods) { RequestUseGoods(eidGoods); });
    about.State("countingPropItemSet", &PropStorageModule::countingPropItemSet);
    about.State("propItemDic", &PropStorageModule::propItemDic);
    about.State("entityItemDic", &PropStorageModule::entityItemDic);
    about.State("propSortFlag", &PropStorageModule::propSortFlag);
    about.State("MAX_PROP_TYPE", &PropStorageModule::MAX_PROP_TYPE);
    about.Property("flagsList", [](PropStorageModule& storage) { return storage.flagsList; });
    about.Property("flagDic", [](PropStorageModule& storage) { return storage.flagDic; });
    about.State("bInitialized", &PropStorageModule::bInitialized);
}

namespace {

constexpr uint32_t largestPile = 65535;

uint32_t Now() { return uint32_t(TimeManager::ConvertUtcDateTimeSecond(DateTime::UtcNow())); }

uint32_t Property(const OrderedMap<uint32_t, uint32_t>& properties, uint32_t id) {
    const uint32_t* value = properties.Find(id);
    return value ? *value : 0;
}

// A missing row is logged but doesn't stop the reading: the item is built with a null itemData and
// stays in entityItemDic, while AddPropItem keeps it out of the lists.
const propItemData* ItemRow(uint32_t id) {
    const propItemData* row = ExcelData::Instance()->propItemDataDic.Find(int(id));
    if (!row) Log::Error("PropItemMsg2PropItemInfo can't find prop item id,id=" + std::to_string(id));
    return row;
}

auto Find(PropStorageModule::Items& list, uint32_t pdbid) {
    return std::find_if(list.begin(), list.end(), [pdbid](auto& item) { return item->pdbid == pdbid; });
}

// Sorts upwards by a key, so an order that runs downwards needs a key that shrinks as the value
// grows. Equal keys keep their places. The keys by quality and type read itemData, so it mustn't
// be null in the list.
void SortPropListByType(PropStorageModule::Items& list, Prop_Sort_Type order) {
    auto by = [&list](auto key) {
        std::stable_sort(list.begin(), list.end(), [key](auto& a, auto& b) { return key(*a) < key(*b); });
    };
    switch (order) {
        // Quality 3 gets the key -3 and comes before quality 1 with -1, so the best go last.
        case Prop_Sort_Type::QUALITY_INC: return by([](auto& item) { return -item.itemData->m_quality; });
        case Prop_Sort_Type::QUALITY_DES:
            return by([](auto& item) { return std::tuple(item.itemData->m_quality, item.itemData->m_type); });
        case Prop_Sort_Type::PROP_TYPE: return by([](auto& item) { return item.itemData->m_type; });
        // Newest first: time 100 gives the key 4294967195 and the later 200 gives 4294967095,
        // which is smaller. A time of 0 gets the largest key and goes last, where a plain minus
        // would leave it 0 and put it first.
        case Prop_Sort_Type::GAIN_TIME: return by([](auto& item) { return ~item.createTime; });
        case Prop_Sort_Type::UNKNOWN: return;
    }
}

}  // namespace

PropStorageModule::PropStorageModule() = default;
PropStorageModule::~PropStorageModule() = default;

// --- life -----------------------------------------------------------------------------------------------------------

void PropStorageModule::RegisterNetmsgFunc(bool bRegist) {
    // One table serves both directions, so exactly what was registered is unregistered. The
    // registrations refer to this object, hence Destroy withdraws them.
    const std::pair<uint32_t, void (PropStorageModule::*)(const NetMsgPtr&)> handlers[] = {
        {MSG_PROP_CREATEGOODS_RES, &PropStorageModule::ResponseCreateGoods},
        {MSG_PROP_CREATECOMPONENT_RES, &PropStorageModule::ResponseCreateComponents},
        {MSG_PROP_BATCHCREATEENTITY_RES, &PropStorageModule::ResponseCreateEntityProp},
        {MSG_PROP_UPDATEENTITYPROP_RES, &PropStorageModule::ResponseUpdateEntityProp},
        {MSG_PROP_DESTROYENTITY_RES, &PropStorageModule::ResponseDestroyEntity},
        {MSG_PACKAGE_CREATEPACKAGEDATA_RES, &PropStorageModule::ResponseCreatePackage},
        {MSG_PACKAGE_UPDATEPACKAGEGOODS_RES, &PropStorageModule::ResponseUpdatePackageGood},
        {MSG_PACKAGE_UPDATEPACKAGESIZE_RES, &PropStorageModule::ResponseUpdatePackageSize},
    };
    for (auto& [id, handler] : handlers) {
        if (bRegist) NetMsgService::instance()->RegisterHandler(id, {this, handler});
        else NetMsgService::instance()->UnRegisterHandler(id, {this, handler});
    }
}

// The order counts. MAX_PROP_TYPE comes before ResetPropList, which uses it as the key of the list
// for all types; ResetPropList clears the flags that InitFlagList fills; and the entities must be
// in entityItemDic before InitDisplayList looks up what the packages name.
void PropStorageModule::InitPropStorageModule() {
    bInitialized = true;
    MAX_PROP_TYPE = int(ExcelData::Instance()->propTypesDataDic.Count());
    ResetPropList();
    InitFlagList();
    InitEntityList();
    InitDisplayList();
    ResetSortFlags();
}

void PropStorageModule::InitFlagList() {
    for (auto& [id, row] : ExcelData::Instance()->propTypesDataDic) {
        if (row.m_showType == 0) continue;
        flagDic.Set(id, &row);
        flagsList.push_back(&row);
    }
    std::sort(flagsList.begin(), flagsList.end(), [](auto* a, auto* b) { return a->m_id < b->m_id; });
}

void PropStorageModule::InitEntityList() {
    for (auto& [eid, properties] : goodsList) AddEnityPropItem(PropGoodsMsg2PropItemInfo(eid, properties));
    for (auto& [eid, properties] : componentList) AddEnityPropItem(PropComponentsMsg2PropItemInfo(eid, properties));
}

// ResetPropList has just emptied the lists, so the search for duplicates is skipped. Ids that
// entityItemDic doesn't know are passed over.
void PropStorageModule::InitDisplayList() {
    for (auto& [id, package] : packageList)
        for (auto& place : package->itemlist()) ListEntity(place.eidgoods(), false);
}

void PropStorageModule::ClearData() {
    goodsList.Clear();
    componentList.Clear();
    packageList.Clear();
    propItemList.Clear();
    propItemDic.Clear();
    entityItemDic.Clear();
    propHrefInfoDic.Clear();
}

// The handlers go first, so that no message can fill the stores again once they are cleared.
void PropStorageModule::Destroy() {
    RegisterNetmsgFunc(false);
    ClearData();
}

// --- looking things up ----------------------------------------------------------------------------------------------

PropStorageModule::Item PropStorageModule::GetItemInfo(uint32_t pdbId) const {
    const Item* item = entityItemDic.Find(pdbId);
    return item ? *item : nullptr;
}

// Adds up the piles of one kind, listed or not: 30 and 12 of the same id make 42. Without the test
// for a negative cfgId, -1 would turn into 4294967295 and be compared as an id.
uint32_t PropStorageModule::GetEntityCountByCfgId(int cfgId) const {
    uint32_t count = 0;
    for (auto& [eid, item] : entityItemDic)
        if (cfgId >= 0 && item->id == uint32_t(cfgId)) count += item->count;
    return count;
}

// propSortFlag remembers the order in which a list was last given out. Asked for QUALITY_DES
// twice, the first call sorts and the second returns the same list; after ResetSortFlags the flag
// is UNKNOWN and the next call sorts again. MAX_PROP_TYPE asks for the items of all types.
std::shared_ptr<PropStorageModule::Items> PropStorageModule::GetPropListByType(int propType, Prop_Sort_Type sortType) {
    auto* list = propItemList.Find(propType);
    if (!list) return nullptr;
    const Prop_Sort_Type* flag = propSortFlag.Find(propType);
    // Sorting works on a copy that takes the old list's place, so a caller still going through an
    // earlier result keeps its order. Later additions reach only the new list.
    if (sortType != (flag ? *flag : Prop_Sort_Type::UNKNOWN)) {
        *list = std::make_shared<Items>(**list);
        SortPropListByType(**list, sortType);
    }
    propSortFlag.Set(propType, sortType);
    return *list;
}

// Expired items leave only when somebody asks. They are gathered first, since removing them inside
// the loop over the set would disturb the loop. An endTime equal to the present second counts as
// expired.
const OrderedMap<uint32_t, PropStorageModule::Item>& PropStorageModule::GetCountingDownPropItemSet() {
    std::vector<uint32_t> expired;
    for (auto& [eid, item] : countingPropItemSet)
        if (item->endTime <= Now()) expired.push_back(eid);
    for (uint32_t eid : expired) countingPropItemSet.Remove(eid);
    return countingPropItemSet;
}

// --- the lists ------------------------------------------------------------------------------------------------------

void PropStorageModule::ResetPropList() {
    propItemList.Clear();
    flagDic.Clear();
    flagsList.clear();
    // The list for all types exists from the start, so asking for it while nothing is owned gives
    // an empty list and not null.
    propItemList.Add(MAX_PROP_TYPE, std::make_shared<Items>());
}

/// What no row describes can't be shown.
void PropStorageModule::AddPropItem(const Item& item, bool checkExist) {
    if (!item || !item->itemData) return;
    propItemDic.Add(item->pdbid, item);
    // An item is filed twice: one of type 4 goes into list 4 and into the one under MAX_PROP_TYPE.
    for (int key : {int(item->itemData->m_type), MAX_PROP_TYPE}) {
        auto& list = propItemList[key];
        if (!list) list = std::make_shared<Items>();
        AddPropItem(item, *list, checkExist);
    }
}

// Duplicates are told by pdbid, not by object.
void PropStorageModule::AddPropItem(const Item& item, Items& list, bool checkExist) {
    if (!checkExist || Find(list, item->pdbid) == list.end()) list.push_back(item);
}

// Undoes AddPropItem in both lists and also ends the countdown, but leaves entityItemDic alone.
// The type is taken from the item, so it must still have the row it was filed under.
void PropStorageModule::DeletePropItem(const Item& item) {
    if (!item || !item->itemData) return;
    for (int key : {int(item->itemData->m_type), MAX_PROP_TYPE})
        if (auto* list = propItemList.Find(key)) DeletePropItem(item->pdbid, **list);
    propItemDic.Remove(item->pdbid);
    countingPropItemSet.Remove(item->pdbid);
}

void PropStorageModule::DeletePropItem(uint32_t pdbid, Items& list) {
    if (auto found = Find(list, pdbid); found != list.end()) list.erase(found);
}

void PropStorageModule::ListEntity(uint32_t eid, bool checkExist) {
    if (Item item = GetItemInfo(eid)) AddPropItem(item, checkExist);
}

/// Whatever changes who is listed makes the next request order its list again.
void PropStorageModule::ResetSortFlags() {
    for (auto& [type, flag] : propSortFlag) flag = Prop_Sort_Type::UNKNOWN;
}

// --- from properties to items ---------------------------------------------------------------------------------------

PropStorageModule::Item PropStorageModule::ReadEntity(uint32_t eid) {
    // Builds a new item at each call. AddEnityPropItem doesn't test for null, so its callers make
    // sure that the properties are stored before they read them.
    if (auto* goods = goodsList.Find(eid)) return PropGoodsMsg2PropItemInfo(eid, *goods);
    if (auto* component = componentList.Find(eid)) return PropComponentsMsg2PropItemInfo(eid, *component);
    return nullptr;
}

PropStorageModule::Item PropStorageModule::PropGoodsMsg2PropItemInfo(uint32_t eid, const Properties& properties) {
    auto item = std::make_shared<PropItemInfo>();
    item->pdbid = eid;
    item->id = Property(properties, GOODS_PROP_GOODSID);
    item->count = std::min(Property(properties, GOODS_PROP_PILE_NUM), largestPile);
    item->createTime = Property(properties, GOODS_PROP_CREATETIME);
    item->expiryType = PropItemExpiryType(Property(properties, GOODS_PROP_EXPIRYTYPE));
    item->expiryTime = Property(properties, GOODS_PROP_EXPIRYTIME);
    item->expiryFreshTime = Property(properties, GOODS_PROP_EXPIRYFLUSHTIME);
    item->itemData = ItemRow(item->id);
    // What a material gives depends on its quality alone: the row is found by m_quality, not by
    // the item's id. Without such a row exp stays 0.
    if (item->itemData && item->itemData->m_type == int(PropType::Materials))
        if (auto* row = ExcelData::Instance()->refitPropUpgradeMatDataDic.Find(item->itemData->m_quality))
            item->exp = uint32_t(row->m_exp);
    item->endTime = EndOfExpiry(item->expiryType, item->expiryTime);
    UpdateHrefInfo(*item);
    return item;
}

// Unlike goods, components take level and experience from the server and get refitData. No expiry
// is read, so endTime stays 0 and the item doesn't join the countdown.
PropStorageModule::Item PropStorageModule::PropComponentsMsg2PropItemInfo(uint32_t eid, const Properties& properties) {
    auto item = std::make_shared<PropItemInfo>();
    item->pdbid = eid;
    item->id = Property(properties, COMPONENTPROPERTY_TYPE);
    item->count = std::min(Property(properties, COMPONENTPROPERTY_NUM), largestPile);
    item->createTime = Property(properties, COMPONENTPROPERTY_CREATETIME);
    item->lv = Property(properties, COMPONENTPROPERTY_GRADE);
    item->exp = Property(properties, COMPONENTPROPERTY_EXPERIENCE);
    item->itemData = ItemRow(item->id);
    // Copied, so that changes to this part's values don't reach the table or other parts of the
    // same id. Without a row refitData stays null and the item is still returned.
    if (auto* row = ExcelData::Instance()->carRefitPropDataDic.Find(int(item->id)))
        item->refitData = std::make_shared<carRefitPropData>(*row);
    else Log::Error("PropItemMsg2PropItemInfo can't find refit item id,id=" + std::to_string(item->id));
    UpdateHrefInfo(*item);
    return item;
}

// The names are split once per item id and kept in propHrefInfoDic; a text of "a;b" gives two
// links. The item then gets its own copy. An empty text or "-1" leaves hrefInfo without a value.
void PropStorageModule::UpdateHrefInfo(PropItemInfo& item) {
    if (!item.itemData || item.itemData->m_hrefType.empty() || item.itemData->m_hrefType == "-1") return;
    auto* known = propHrefInfoDic.Find(item.id);
    if (!known) {
        std::vector<PropHrefInfo> links;
        for (std::string& name : Split(item.itemData->m_hrefType, ';')) links.push_back({std::move(name)});
        propHrefInfoDic.Add(item.id, std::move(links));
        known = propHrefInfoDic.Find(item.id);
    }
    item.hrefInfo = *known;
}

/// An item that is known stays the same object, so that whoever holds it sees what is new; but one that no row describes
/// any more leaves the lists.
void PropStorageModule::AddEnityPropItem(const Item& reading) {
    Item& stored = entityItemDic[reading->pdbid];
    // Copying into the stored object updates entityItemDic, the lists and the countdown at once,
    // as they share it. Otherwise the old item goes to DeletePropItem, which finds its lists by
    // its old row; for a new entity that old item is null and nothing is deleted.
    if (stored && reading->itemData) *stored = *reading;
    else DeletePropItem(std::exchange(stored, reading));
    // An item without an end has 0 and doesn't pass this test. One that has run out is removed in
    // GetCountingDownPropItemSet, not here.
    if (stored->endTime > Now()) countingPropItemSet.Set(stored->pdbid, stored);
}

// Merges the sent properties into the stored ones, so a property that the message leaves out keeps
// its value. Before initialization this is all that happens, as InitEntityList builds the items
// later. The store passed in must be goodsList or componentList, because ReadEntity looks only
// there.
template <class List>
void PropStorageModule::AddEntityItem(OrderedMap<uint32_t, Properties>& entities, uint32_t eid, const List& proplist) {
    Properties& properties = entities[eid];
    for (auto& entry : proplist) properties.Set(entry.id(), entry.value());
    if (bInitialized) AddEnityPropItem(ReadEntity(eid));
}

// --- what the server says -------------------------------------------------------------------------------------------

void PropStorageModule::ResponseCreateGoods(const NetMsgPtr& msg) {
    auto goods = msg->ToProtocalObject<MsgProp_CreateGoods_Res>();
    AddEntityItem(goodsList, goods.eid(), goods.info().proplist());
}

void PropStorageModule::ResponseCreateComponents(const NetMsgPtr& msg) {
    auto component = msg->ToProtocalObject<MsgProp_CreateComponent_Res>();
    AddEntityItem(componentList, component.eid(), component.info().proplist());
}

void PropStorageModule::ResponseCreateEntityProp(const NetMsgPtr& msg) {
    auto batch = msg->ToProtocalObject<MsgProp_BatchCreateEntity_Res>();
    for (auto& entity : batch.entitylist()) {
        if (entity.etype() == EN_ENTITY_TYPE_GOODS)
            AddEntityItem(goodsList, entity.eid(),
                          ToProtocalObject<MsgStruct_Prop_Goods>(entity.entitydata()).proplist());
        if (entity.etype() == EN_ENTITY_TYPE_COMPONENT)
            AddEntityItem(componentList, entity.eid(),
                          ToProtocalObject<MsgStruct_Prop_Component>(entity.entitydata()).proplist());
    }
}

void PropStorageModule::ResponseUpdateEntityProp(const NetMsgPtr& msg) {
    auto update = msg->ToProtocalObject<MsgProp_UpdateEntityProp_Res>();
    Properties* properties = update.entitytype() == EN_ENTITY_TYPE_GOODS       ? goodsList.Find(update.eid())
                             : update.entitytype() == EN_ENTITY_TYPE_COMPONENT ? componentList.Find(update.eid())
                                                                               : nullptr;
    // An entity that isn't stored is ignored whole: no item, no event and no word to scripts.
    if (!properties) return;
    for (auto& entry : update.proplist()) properties->Set(entry.id(), entry.value());
    Item reading = ReadEntity(update.eid());
    AddEnityPropItem(reading);
    if (propItemDic.Contains(update.eid())) ResetSortFlags();
    // Listeners get the new reading. Where a stored item was overwritten, that is a second object
    // with the same values, so later updates don't show in it.
    delegateUpdateEntityEvent(reading, Prop_Operate_Package::UPDATE);
    LuaManager::instance()->OnReceiveMsg(msg->Type, {int64_t(update.eid())});
}

/// The lists wait for the package's own message.
void PropStorageModule::ResponseDestroyEntity(const NetMsgPtr& msg) {
    auto end = msg->ToProtocalObject<MsgProp_DestroyEntity_Res>();
    if (end.entitytype() == EN_ENTITY_TYPE_GOODS) goodsList.Remove(end.eid());
    if (end.entitytype() == EN_ENTITY_TYPE_COMPONENT) componentList.Remove(end.eid());
    entityItemDic.Remove(end.eid());
}

void PropStorageModule::ResponseCreatePackage(const NetMsgPtr& msg) {
    auto package = std::make_shared<Package>(msg->ToProtocalObject<Package>());
    packageList.Set(package->packageid(), package);
    // InitDisplayList lists the contents later. After that, a package sent again may name items
    // already listed, hence the check for duplicates below.
    if (!bInitialized) return;
    for (auto& place : package->itemlist()) ListEntity(place.eidgoods(), true);
    ResetSortFlags();
}

// Three cases, told by the place number and the new id. If place 3 isn't stored yet, it is added
// and its item listed. If it holds 501 and the change names 777, 501 leaves the lists and 777
// joins. If the change names 0, 501 leaves, the place is erased and listeners get the item of 501
// with DELETE.
void PropStorageModule::ResponseUpdatePackageGood(const NetMsgPtr& msg) {
    auto change = msg->ToProtocalObject<MsgPackage_UpdatePackageGoods_Res>();
    auto* package = packageList.Find(change.packageid());
    if (!package) return;
    auto& places = *(*package)->mutable_itemlist();
    auto place = std::find_if(places.begin(), places.end(), [&](auto& it) { return it.place() == change.place(); });

    // Null when the place is being emptied or the entity isn't known. AddPropItem ignores a null,
    // and a place filled with an unknown entity is reported as UNKNOWN.
    Item item = GetItemInfo(change.eidgoods());
    auto operation = Prop_Operate_Package::UNKNOWN;
    if (place == places.end()) {
        auto* added = places.Add();
        added->set_place(change.place());
        added->set_eidgoods(change.eidgoods());
        if (item) operation = Prop_Operate_Package::ADD;
        AddPropItem(item, true);
        ResetSortFlags();
        delegateUpdateEntityEvent(item, operation);
        LuaManager::instance()->OnReceiveMsg(msg->Type);
        return;
    }

    // The entity itself may be gone by now; the lists still hold it.
    const Item* before = propItemDic.Find(place->eidgoods());
    // A shared pointer of its own, since DeletePropItem removes the entry in propItemDic that the
    // pointer above refers to. It also keeps the item alive for the DELETE event.
    Item previous = before ? *before : nullptr;
    DeletePropItem(previous);
    if (change.eidgoods() != 0) {
        place->set_eidgoods(change.eidgoods());
        if (item) operation = Prop_Operate_Package::UPDATE;
        AddPropItem(item, true);
    } else {
        places.erase(place);
        item = previous;
        if (item) operation = Prop_Operate_Package::DELETE;
    }
    ResetSortFlags();
    // Here scripts hear of the change before the listeners, for an added place after them; either
    // way the lists and sort flags are done by then.
    LuaManager::instance()->OnReceiveMsg(msg->Type);
    delegateUpdateEntityEvent(item, operation);
}

void PropStorageModule::ResponseUpdatePackageSize(const NetMsgPtr& msg) {
    auto change = msg->ToProtocalObject<MsgPackage_UpdatePackageSize_Res>();
    if (auto* package = packageList.Find(change.packageid())) (*package)->set_size(change.size());
}

// Only asks: no count is lowered here, and the stores change when the server's messages arrive.
void PropStorageModule::RequestUseGoods(uint32_t eidGoods) {
    MsgAction_UseGoods_Req request;
    request.set_eidgoods(eidGoods);
    NetManager::SendMessageToServer(MSG_ACTION_USEGOODS_REQ, EncodeMessage(request));
}
