/*
 * Builds the dealer's shelves from the tables, lays the server's values over them and answers
 * scripts about refresh times and ways to get a car. Init makes two sets of shelves: one with
 * everything a shelf may ever sell, and a live one whose goods are copies or come from the server.
 * Three message handlers write to the live set alone, recount what is left and then call the
 * panel's script. The search for a car reads the full set, so it also finds goods that the server
 * has not put out at present.
 */
#include "game/shop/DealerModule.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "game/net/NetMsgService.h"
#include "game/player/PlayerInfo.h"
#include "game/shop/ShopModule.h"
#include "game/tables/ExcelData.h"
#include "game/tables/Phrasebook.h"
#include "game/tables/TableRows.h"
#include "game/ui/LuaManager.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "messages/mall.pb.h"

using namespace ClientMessage;

namespace {

// Both enums are unscoped so that their values compare directly with the int fields filled from
// the table. The numbers are therefore fixed by the table's data and must not be reordered.
enum Refreshable { fixed = 0, byServer = 1 };
enum ResetType { sinceOpening = 0, sinceLastTime = 1 };

// Puts the panel's name in front: CallPanel("CreateContent") runs DealerPanel.CreateContent.
void CallPanel(const char* function) { LuaManager::instance()->CallFunction(std::string("DealerPanel.") + function); }

// Returns a new map with the entries in ascending weight; the values are shared pointers, so the
// objects themselves are not copied. The weight is read through the pointer, which must not be
// null.
template <class Map, class Weight>
Map Sorted(const Map& map, Weight weight) {
    std::vector<std::pair<int, typename Map::value_type::second_type>> entries(map.begin(), map.end());
    // A stable sort keeps entries of equal weight in their former order: weights 2, 1, 2 for A, B,
    // C give B, A, C, and the same on each run.
    std::stable_sort(entries.begin(), entries.end(),
                     [&](auto& a, auto& b) { return weight(*a.second) < weight(*b.second); });
    // The order lives in the sequence of the Add calls, so the map is filled anew rather than
    // changed in place.
    Map sorted;
    for (auto& [key, value] : entries) sorted.Add(key, value);
    return sorted;
}

// Turns a table row into a shelf without goods; InitDealerShelfDataDicByExcel adds those. Times
// come as text and pass through GetTimeQuantum.
std::shared_ptr<DealerShelfData> MakeShelf(const dealerShelfData& row) {
    auto shelf = std::make_shared<DealerShelfData>();
    shelf->_id = row.m_id;
    shelf->_name = row.m_dealerName;
    shelf->_isPutaway = row.m_isPutaway;
    shelf->_priority = row.m_priority;
    shelf->ReadLevels(row.m_levelLimit);
    shelf->_canRefresh = row.m_canRefresh;
    shelf->_resetMaxNum = row.m_resetNum;
    shelf->_resetType = row.m_resetType;
    shelf->_resetTime = ShopModule::GetTimeQuantum(row.m_resetTime);
    shelf->_canRefreshCommodityNum = row.m_canRefreshCommodityNum;
    shelf->_isFreeze = row.m_isFreeze;
    shelf->_isRetain = row.m_isRetain;
    shelf->_resetConditionDic = DealerModule::SetResetCondition(row.m_resetCondition);
    shelf->_retainTime = ShopModule::GetTimeQuantum(row.m_retainTime);
    // Has to follow the setting of _resetMaxNum, from which the remaining refreshes are counted.
    shelf->CountRefreshes();
    return shelf;
}

}  // namespace

// Must be called again after each change to the server's values, as the two counts are stored and
// not worked out on reading. _commodityData must be set by then.
void DealerCommodity::CountBought() {
    _haveBuyNum = GetUpdataDealerCommodityData(DEALER_COMMODITY_PROP_ALREADY_BUY_NUM);
    // The difference is taken in 64 bits and is not cut off at zero: 5 allowed and 7 bought give
    // -2.
    _remainNum = int(int64_t(_commodityData->m_maxBuyNum) - _haveBuyNum);
}

uint32_t DealerShelfData::GetDealerUpdateDataByIdx(uint32_t id) const {
    return _dealerUpdateDataArray.Get(id, "下标超出索引值");
}

void DealerShelfData::CountRefreshes() {
    // Widening first keeps the difference signed. An int minus a uint32_t would be worked out
    // unsigned, and 3 - 5 would pass through a huge number instead of -2.
    _remainRefreshNum = int(int64_t(_resetMaxNum) - _dealerUpdateDataArray.Get(DEALER_SHELF_PROP_ALREADY_REFRESH_NUM));
}

// --- the shelves ----------------------------------------------------------------------------------------------------

void DealerModule::Init() {
    // The order matters: InitDealerShelf copies what the first call has built, and the handlers
    // need the live shelves to look up. Calling Init again rebuilds both sets, which drops the
    // server's values, but does not register the handlers twice.
    InitDealerShelfDataDicByExcel();
    InitDealerShelf();
    RegisterNetmsgFunc();
}

void DealerModule::InitDealerShelfDataDicByExcel() {
    _DealerShelfDataDicByExcel.Clear();
    for (auto& [id, row] : ExcelData::Instance()->dealerShelfDataDic) {
        // A shelf that is not put away gets into neither set, so a message about it finds nothing.
        if (row.m_isPutaway == 0) continue;
        auto shelf = MakeShelf(row);
        // The pool is a list of commodity ids parted by semicolons. Ids without a row, or with a
        // row whose m_isPutaway is not 1, are left out, and the rest of the shelf stays usable.
        for (int commodity : ShopModule::StringSplitBySymbol(row.m_commodityPool, ';'))
            if (auto made = GetCommodityDataByID(commodity); made && made->_commodityData->m_isPutaway == 1)
                shelf->_dealerCommodityDic.Add(commodity, made);
        _DealerShelfDataDicByExcel.Add(id, shelf);
    }
    // Sorting here is enough for both sets, because InitDealerShelf walks this map in order.
    _DealerShelfDataDicByExcel =
        Sorted(_DealerShelfDataDicByExcel, [](const DealerShelfData& shelf) { return shelf._priority; });
}

void DealerModule::InitDealerShelf() {
    _DealerShelfDataDic.Clear();
    for (auto& [id, whole] : _DealerShelfDataDicByExcel) {
        // Copying the shelf copies only pointers to its goods. They are dropped at once and, on a
        // fixed shelf, replaced by copies of their own, so that counts from the server never reach
        // the full set.
        auto shelf = std::make_shared<DealerShelfData>(*whole);
        shelf->_dealerCommodityDic.Clear();
        // A shelf filled by the server stays empty here until UpdateDealerShelf brings its goods.
        if (shelf->_canRefresh == fixed)
            for (auto& [key, commodity] : Sorted(whole->_dealerCommodityDic, [](const DealerCommodity& commodity) {
                     return commodity._commodityData->m_sortWeight;
                 }))
                shelf->_dealerCommodityDic.Add(key, std::make_shared<DealerCommodity>(*commodity));
        _DealerShelfDataDic.Add(id, shelf);
    }
}

// Each call makes a separate object, so counts set on one are not seen in another. The row
// pointers lead into the tables of ExcelData and are not owned.
std::shared_ptr<DealerCommodity> DealerModule::GetCommodityDataByID(int id) const {
    const dealerCommodityData* row = ExcelData::Instance()->dealerCommodityDataDic.Find(id);
    if (!row) return Log::Error("经销商商品ID:" + ToText(id) + "不存在"), nullptr;
    auto commodity = std::make_shared<DealerCommodity>();
    commodity->_commodityData = row;
    commodity->_propItemData = ExcelData::Instance()->propItemDataDic.Find(row->m_rootID);
    // A missing item is only logged: the commodity is still returned, with _propItemData null, and
    // users must check for that.
    if (!commodity->_propItemData) Log::Error("物品ID:" + ToText(row->m_rootID) + "不存在");
    commodity->ReadPeriod(row->m_startTime, row->m_stopTime);
    // Needs the row set above, which holds the most that may be bought.
    commodity->CountBought();
    return commodity;
}

OrderedMap<int, int> DealerModule::SetResetCondition(const std::string& resetCondition) {
    OrderedMap<int, int> conditions;
    // "1;5+7+4;30" gives 1 with 5 and 4 with 30. The piece "7" has no amount and is skipped;
    // numbers after the second in a piece are ignored.
    for (const std::string& piece : Split(resetCondition, '+'))
        if (auto numbers = ShopModule::StringSplitBySymbol(piece, ';'); numbers.size() >= 2)
            conditions.Add(numbers[0], numbers[1]);
    return conditions;
}

/// Differences are unsigned: a time later than now was very long ago.
int DealerModule::GetRefreshTime(const std::shared_ptr<DealerShelfData>& currentShelf) const {
    if (!currentShelf) return 0;
    const DealerShelfData& shelf = *currentShelf;
    uint32_t now = NetMsgService::GetServerTime(), period = uint32_t(shelf._resetTime);
    uint32_t retained = shelf.GetDealerUpdateDataByIdx(DEALER_SHELF_PROP_LAST_RETAIN_TIME);
    // A running retention comes before any refresh rule. With 300 s to retain and a start 100 s
    // ago the answer is 200; at exactly 300 s it is 0, and after that the rules below apply. A
    // start time of 0 means that none is recorded.
    if (retained != 0 && shelf._isRetain == 1 && shelf._retainTime != 0 &&
        uint32_t(shelf._retainTime) >= now - retained)
        return int(uint32_t(shelf._retainTime) - (now - retained));
    // With a period of 3600 s and a refresh 1000 s ago, 2600 s are left. Once more than the period
    // has gone by, the whole period is returned and not 0.
    if (shelf._resetType == sinceLastTime) {
        uint32_t elapsed = now - shelf.GetDealerUpdateDataByIdx(DEALER_SHELF_PROP_LAST_REFRESH_TIME);
        return int(period >= elapsed ? period - elapsed : period);
    }
    uint32_t opening = uint32_t(ShopModule::instance()->GetOpenSeverTime());
    // Also catches a period of 0, which would otherwise be the divisor in the next line.
    if (shelf._resetType != sinceOpening || opening > now || period == 0) return 0;
    // Periods are counted from the opening: 7500 s after it, with a period of 3600 s, 300 s of the
    // third one have passed and 3300 are left. Exactly on a boundary the answer is 0.
    uint32_t elapsed = (now - opening) % period;
    return int(elapsed == 0 ? 0 : period - elapsed);
}

// Forgets the server's values but keeps the shelves and the goods on them, including those the
// server put there; the next sync replaces the latter. The counts are redone after each clearing
// because they are stored apart from the values.
void DealerModule::ClearModule() {
    for (auto& [id, shelf] : _DealerShelfDataDic) {
        shelf->_dealerUpdateDataArray.Clear();
        shelf->CountRefreshes();
        for (auto& [key, commodity] : shelf->_dealerCommodityDic) {
            commodity->_updataDealerCommodityDataArray.Clear();
            commodity->CountBought();
        }
    }
}

// --- from the server ------------------------------------------------------------------------------------------------

void DealerModule::RegisterNetmsgFunc() {
    // Sets the flag and tests its old value in one step, so Init and a script may both call this
    // and the handlers are still added once.
    if (std::exchange(_finishRegisterNetmsgFunc, true)) return;
    NetMsgService& service = *NetMsgService::instance();
    service.RegisterHandler(MSG_MALL_SYNC_DEALER_SHELF_RES, {this, &DealerModule::UpdateDealerShelf});
    service.RegisterHandler(MSG_MALL_SYNC_DEALER_COMMODITY_RES, {this, &DealerModule::UpdateCommodityData});
    service.RegisterHandler(MSG_MALL_UPDATE_DEALER_SHELF_PROP_RES, {this, &DealerModule::OnDealerShelfPropData});
}

// Brings a whole shelf: first its own values, then its goods. A shelf that is not in the live set
// is passed over without a log entry, unlike in the two handlers below.
void DealerModule::UpdateDealerShelf(const NetMsgPtr& msg) {
    Log::Info("更新货架");
    auto sync = msg->ToProtocalObject<MsgMall_SyncDealerShelf_Res>();
    auto* found = _DealerShelfDataDic.Find(int(sync.shelfid()));
    if (!found) return;
    DealerShelfData& shelf = **found;
    for (const Propdata& value : sync.proplist())
        if (value.propid() != DEALER_SHELF_PROP_ID)
            shelf.SetDealerUpdateDataArray(value.propid(), uint32_t(value.propvalue().int_value()));
    shelf.CountRefreshes();

    // The message holds the full choice of such a shelf, so the old goods go first. A fixed shelf
    // keeps its goods, and those that the message leaves out keep their values.
    if (shelf._canRefresh == byServer) shelf._dealerCommodityDic.Clear();
    for (int place = 0; const MallDealer_Commodity& entry : sync.commoditylist()) {
        // The place is taken before anything can skip the entry, so that keys stay equal to the
        // server's places. If the second of three entries has no table row, the others are still
        // stored under 0 and 2, where UpdateCommodityData will look for them.
        int at = place++;
        auto id = IdOf(entry.proplist());
        if (!id) continue;
        std::shared_ptr<DealerCommodity> commodity;
        if (shelf._canRefresh == byServer) {
            commodity = GetCommodityDataByID(*id);
            if (commodity) shelf._dealerCommodityDic.Set(at, commodity);
        } else if (shelf._canRefresh == fixed) {
            // Here the key is the commodity's id, and nothing new is added: an id that the table
            // does not list for this shelf is logged and skipped.
            auto* known = shelf._dealerCommodityDic.Find(*id);
            if (known) commodity = *known;
            else Log::Error("不可刷新货架传递的商品ID:" + ToText(*id) + "不存在");
        }
        if (!commodity) continue;
        commodity->_updataDealerCommodityDataArray.Read(entry.proplist());
        commodity->CountBought();
    }
    // Called after all goods are in place, since the script reads the shelves when it redraws.
    CallPanel("AgainInitPanel");
    CallPanel("CreateContent");
}

void DealerModule::UpdateCommodityData(const NetMsgPtr& msg) {
    auto sync = msg->ToProtocalObject<MsgMall_SyncDealerCommodity_Res>();
    auto* found = _DealerShelfDataDic.Find(int(sync.shelfid()));
    if (!found) return Log::Error("经销商货架ID:" + ToText(sync.shelfid()) + "不存在");
    const DealerShelfData& shelf = **found;
    // The same field has two meanings: the commodity's id on a fixed shelf, its place from 0 on
    // one filled by the server. Both match the keys set by UpdateDealerShelf.
    int key = int(sync.commodityid());
    if (shelf._canRefresh == fixed || shelf._canRefresh == byServer) {
        size_t count = shelf._dealerCommodityDic.Count();
        if (shelf._canRefresh == byServer && sync.commodityid() > count)
            return Log::Error("刚刚购买的刷新货架的商品下标:" + ToText(key) + "当前货架的商品品种数量" + ToText(count));
        auto* commodity = shelf._dealerCommodityDic.Find(key);
        if (commodity) {
            (*commodity)->_updataDealerCommodityDataArray.Read(sync.commodity().proplist());
            (*commodity)->CountBought();
        } else if (shelf._canRefresh == fixed) {
            // On a fixed shelf a missing commodity ends the handler before the panel is called; on
            // a shelf filled by the server it is logged and the panel is still told.
            return Log::Error("经销商商品ID:" + ToText(key) + "不存在");
        } else {
            Log::Error("刷新货架传递的商品下标:" + ToText(key) + "不存在");
        }
    }
    CallPanel("UpdateCurrentProp");
}

// Carries a single property of the shelf, so the goods are not touched. For an unknown shelf the
// panel is not called.
void DealerModule::OnDealerShelfPropData(const NetMsgPtr& msg) {
    auto sync = msg->ToProtocalObject<MsgMall_UpdateDealerShelf_Res>();
    auto* shelf = _DealerShelfDataDic.Find(int(sync.shelfid()));
    if (!shelf) return Log::Error("OnDealerShelfPropData货架ID" + ToText(sync.shelfid()) + "不存在");
    (*shelf)->SetDealerUpdateDataArray(sync.prop().propid(), uint32_t(sync.prop().propvalue().int_value()));
    CallPanel("SetRefreshTime");
    CallPanel("SetRefreshData");
}

// --- ways to a car --------------------------------------------------------------------------------------------------

void DealerModule::GetDealerCommodityIDByPropID(const std::vector<const propItemData*>& propList,
                                                std::vector<int>& dealerCommodityIDList) {
    // Looks through the whole commodity table for each item and appends to the list without
    // clearing it. One item may be sold as several commodities, and an item given twice adds its
    // ids twice.
    for (const propItemData* item : propList)
        for (auto& [id, row] : ExcelData::Instance()->dealerCommodityDataDic)
            if (row.m_isPutaway == 1 && row.m_rootID == item->m_id) dealerCommodityIDList.push_back(id);
}

void DealerModule::CanGetCheckedCarByDealerShelfID(int carID, AccessChannels& currentAccessChannel) {
    ShopModule& shops = *ShopModule::instance();
    // The list is shared through ShopModule and may still hold the items of an earlier search, so
    // it is emptied before it is filled for this car.
    shops.needFromShopModuleGetPropList.clear();
    shops.GetContainPropListBySpecifiedCarID(carID);
    std::vector<int> ids;
    GetDealerCommodityIDByPropID(shops.needFromShopModuleGetPropList, ids);

    int level = int(PlayerInfo::GetPersonPropValue(EN_PERSON_PROP_LEVEL)), now = ShopModule::GetCurrentTime();
    // The place counts every shelf from 1, also those that do not sell the car. It fits the live
    // set as well, because InitDealerShelf adds the same shelves in the same order.
    for (int64_t place = 1; auto& [shelfId, shelf] : _DealerShelfDataDicByExcel) {
        for (int id : ids) {
            auto* commodity = shelf->_dealerCommodityDic.Find(id);
            if (!commodity) continue;
            auto channel = std::make_shared<AccessChannel>();
            channel->moduleData = place;
            channel->accessDes = "商城出售";
            // Only the first obstacle is told: level too low, level too high, then the sale
            // period. The channel is added even so, with the reason in its error.
            if (shelf->IsTooLow(level))
                channel->error =
                    Phrasebook::Say("低于当前货架(%1)开启的最低等级%2", {shelf->_name, ToText(shelf->_minLevel)});
            else if (shelf->IsTooHigh(level))
                channel->error =
                    Phrasebook::Say("超出当前货架(%1)开启的最高等级%2", {shelf->_name, ToText(shelf->_maxLevel)});
            else if ((*commodity)->IsOver(now))
                channel->error = Phrasebook::Say("当前时间：%1不在活动时间范围内", {ToText(now)});
            // Captures nothing and takes the place from the channel it is handed, so it does not
            // depend on the loop's variables, which are gone by the time it runs.
            channel->accessItemDelegate = [](uint32_t, std::shared_ptr<AccessChannel> way) {
                LuaManager::instance()->CallFunction("DealerPanel.EnterAssignShelf", {way->moduleData});
            };
            currentAccessChannel.push_back(channel);
        }
        ++place;
    }
}

// --- for scripts ----------------------------------------------------------------------------------------------------

void DealerCommodity::Describe(ClassDescription<DealerCommodity>& about) {
    about.ForScripts();
    about.Property("_commodityData", [](DealerCommodity& self) { return self._commodityData; });
    about.Property("_propItemData", [](DealerCommodity& self) { return self._propItemData; });
    // The period's fields come from the base SalePeriod and are listed here under the commodity's
    // own description.
    about.State("_timeLimit", &DealerCommodity::_timeLimit);
    about.State("_startTime", &DealerCommodity::_startTime);
    about.State("_stopTime", &DealerCommodity::_stopTime);
    about.State("_haveBuyNum", &DealerCommodity::_haveBuyNum);
    about.State("_remainNum", &DealerCommodity::_remainNum);
    // The return type auto& hands out the stored array itself; with plain auto the lambda would
    // return a copy.
    about.Property("_updataDealerCommodityDataArray",
                   [](DealerCommodity& self) -> auto& { return self._updataDealerCommodityDataArray.values; });
    about.Operation("SetUpdataDealerCommodityData", &DealerCommodity::SetUpdataDealerCommodityData);
    about.Operation("GetUpdataDealerCommodityData", &DealerCommodity::GetUpdataDealerCommodityData);
}

void DealerShelfData::Describe(ClassDescription<DealerShelfData>& about) {
    about.ForScripts();
    about.State("_id", &DealerShelfData::_id);
    about.State("_name", &DealerShelfData::_name);
    about.State("_isPutaway", &DealerShelfData::_isPutaway);
    about.State("_priority", &DealerShelfData::_priority);
    about.State("_levelLimit", &DealerShelfData::_levelLimit);
    about.State("_minLevel", &DealerShelfData::_minLevel);
    about.State("_maxLevel", &DealerShelfData::_maxLevel);
    about.State("_canRefresh", &DealerShelfData::_canRefresh);
    about.State("_resetMaxNum", &DealerShelfData::_resetMaxNum);
    about.State("_remainRefreshNum", &DealerShelfData::_remainRefreshNum);
    about.State("_resetType", &DealerShelfData::_resetType);
    about.State("_resetTime", &DealerShelfData::_resetTime);
    about.State("_resetConditionDic", &DealerShelfData::_resetConditionDic);
    about.State("_canRefreshCommodityNum", &DealerShelfData::_canRefreshCommodityNum);
    about.State("_isFreeze", &DealerShelfData::_isFreeze);
    about.State("_isRetain", &DealerShelfData::_isRetain);
    about.State("_retainTime", &DealerShelfData::_retainTime);
    about.State("_dealerCommodityDic", &DealerShelfData::_dealerCommodityDic);
    about.Property("_dealerUpdateDataArray",
                   [](DealerShelfData& self) -> auto& { return self._dealerUpdateDataArray.values; });
    about.Operation("SetDealerUpdateDataArray", &DealerShelfData::SetDealerUpdateDataArray);
    about.Operation("GetDealerUpdateDataByIdx", &DealerShelfData::GetDealerUpdateDataByIdx);
}

void DealerModule::Describe(ClassDescription<DealerModule>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.Operation("Init", &DealerModule::Init);
    about.Operation("RegisterNetmsgFunc", &DealerModule::RegisterNetmsgFunc);
    about.Operation("GetAllDealerShelfData", &DealerModule::GetAllDealerShelfData);
    about.Operation("GetRefreshTime", &DealerModule::GetRefreshTime);
    about.StaticOperation("SetResetCondition", &DealerModule::SetResetCondition);
    // Belongs to ShopModule and is offered under the dealer's name too, so a script can reach it
    // from either object's module without a forwarding method here.
    about.StaticOperation("GetPropCurrentNum", &ShopModule::GetPropCurrentNum);
    about.Operation("CanGetCheckedCarByDealerShelfID", &DealerModule::CanGetCheckedCarByDealerShelfID);
    about.StaticOperation("GetDealerCommodityIDByPropID", &DealerModule::GetDealerCommodityIDByPropID);
}
