/*
 * Builds the pier's shelves, boxes and prizes from the game tables, keeps the values that the
 * server sends for each box, and answers lookups and sums about them. Init fills the shelf map and
 * then registers two message handlers, which search that map, so an entry for an unknown shelf or
 * box is logged and dropped. Shelves share ownership of their boxes and boxes of their prizes,
 * while table rows are held by plain pointer and must outlive them. After an update the handlers
 * call the Lua panel, and scripts reach the same objects through the descriptions at the end.
 */
#include "game/shop/PierModule.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "game/net/NetMsgService.h"
#include "game/player/PlayerInfo.h"
#include "game/shop/SellConditionModule.h"
#include "game/shop/ShopModule.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/ui/LuaManager.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "messages/mall.pb.h"

using namespace ClientMessage;

// The shelves come first because the handlers look them up by id. A second call builds fresh
// shelves, without the server values that the old boxes held, but doesn't register again.
void PierModule::Init() {
    SetPierShelf();
    RegisterNetmsgFunc();
}

void PierModule::RegisterNetmsgFunc() {
    // std::exchange sets the flag and returns its old value, so the first call goes on and later
    // ones stop here.
    if (std::exchange(isRegistered, true)) return;
    NetMsgService& service = *NetMsgService::instance();
    // Both handlers are bound to this object, so it must live as long as the service may call
    // them.
    service.RegisterHandler(MSG_MALL_SYNC_PIER_SHELF_RES, {this, &PierModule::UpdatePierShelfData});
    service.RegisterHandler(MSG_MALL_SYNC_PIER_CONTAINER_RES, {this, &PierModule::UpdatePierContainerData});
}

void PierModule::ClearModule() {
    // Shelves and boxes stay, as they come from the tables and not from the account; what goes is
    // the list of values that the server sent for each box.
    for (auto& [id, shelf] : _allPierShelfDataDic)
        for (auto& [key, container] : shelf->_containerDic) container->updatePierContainerList.Clear();
}

// --- building -------------------------------------------------------------------------------------------------------

void PierModule::SetPierShelf() {
    // Emptying first lets a repeated Init start anew instead of meeting the keys of the last
    // build. A shelf that somebody still holds lives on through its shared pointer, but later
    // messages no longer reach it.
    _allPierShelfDataDic.Clear();
    for (auto& [key, row] : ExcelData::Instance()->pierShelfDataDic) {
        auto shelf = std::make_shared<PierShelfData>();
        shelf->_id = row.m_id;
        shelf->_name = row.m_name;
        // Keeps the ids as the row gives them, also those of boxes left out below, so this list
        // can be longer than _containerDic.
        shelf->_containerIDList = ShopModule::StringSplitBySymbol(row.m_containerIDList, ';');
        for (int id : shelf->_containerIDList) {
            const pierContainerData* container = ExcelData::Instance()->pierContainerDataDic.Find(id);
            // The test sees boxes already added: with "5;7;5" and box 5 on sale, the second 5 is
            // logged and the first stays. A box that has no row, or whose m_isPutaway isn't 1, is
            // left out without a log line.
            if (shelf->_containerDic.Contains(id)) Log::Error("货柜ID:" + ToText(id) + "重复");
            else if (container && container->m_isPutaway == 1)
                shelf->_containerDic.Add(id, SetPierContainer(*container));
        }
        // Filed under the table's key, by which the handlers and lookups find it. A shelf goes in
        // even when none of its boxes is on sale.
        _allPierShelfDataDic.Add(key, shelf);
    }
}

// The row must be the table's own and not a temporary copy, since the box keeps its address.
std::shared_ptr<PierContainer> PierModule::SetPierContainer(const pierContainerData& row) {
    auto container = std::make_shared<PierContainer>();
    container->_containerData = &row;
    container->ReadLevels(row.m_levelLimit);
    container->ReadPeriod(row.m_startTime, row.m_stopTime);
    container->_commodityDataIDList = ShopModule::StringSplitBySymbol(row.m_commodityList, ';');
    for (int id : container->_commodityDataIDList) {
        // A repeated id is logged and skipped, so a prize counts once however often the row names
        // it.
        if (container->_commodityDataDic.Contains(id)) {
            Log::Error("码头商品ID" + ToText(id) + "重复");
            continue;
        }
        // The result is null when the prize or its item has no row, so that test must come before
        // m_canPutaway is read. A prize that is switched off stays in the id list but not in the
        // map.
        auto commodity = SetPierCommodity(id);
        if (commodity && commodity->_commodityData->m_canPutaway == 1) container->_commodityDataDic.Add(id, commodity);
    }
    // A box with nothing to draw keeps the blank ProbabilityInfo that its field starts with, so
    // readers find an object there in either case.
    if (!container->_commodityDataDic.IsEmpty()) container->_probabilityInfo = GetTypProbability(row.m_probailityID);
    return container;
}

// A prize is made only when both its row and its item's row exist, which is why the code that
// walks a box's prizes follows both pointers unchecked. The comma in each early return logs first
// and then yields null.
std::shared_ptr<PierCommodity> PierModule::SetPierCommodity(int pierCommodityID) {
    const pierCommodityData* row = ExcelData::Instance()->pierCommodityDataDic.Find(pierCommodityID);
    if (!row) return Log::Error("码头商品ID:" + ToText(pierCommodityID) + "不存在"), nullptr;
    const propItemData* item = ExcelData::Instance()->propItemDataDic.Find(row->m_rootID);
    if (!item) return Log::Error("码头商品的物品ID:" + ToText(row->m_rootID) + "不存在"), nullptr;
    return std::make_shared<PierCommodity>(PierCommodity{row, item});
}

// --- finding things -------------------------------------------------------------------------------------------------

std::shared_ptr<PierShelfData> PierModule::GetPierShelfDataByID(int shelfID) const {
    // Find gives the address of the map's entry or null, so it is tested before it is followed.
    // The caller gets a shared pointer, which stays valid even if the map is rebuilt.
    auto* shelf = _allPierShelfDataDic.Find(shelfID);
    if (!shelf) Log::Info(ToText(shelfID) + "不存在");
    return shelf ? *shelf : nullptr;
}

std::shared_ptr<PierContainer> PierModule::GetPierContainerDataByID(int shelfID, int pierContainerID) const {
    auto* shelf = _allPierShelfDataDic.Find(shelfID);
    // An unknown shelf is passed on as a null box, so both failures end in the one log line that
    // names both ids.
    auto* container = shelf ? (*shelf)->_containerDic.Find(pierContainerID) : nullptr;
    if (!container) Log::Info(ToText(shelfID) + " " + ToText(pierContainerID) + "不存在");
    return container ? *container : nullptr;
}

// Searches the box that is passed in and not the shelves; a null box counts as an unknown id.
std::shared_ptr<PierCommodity> PierModule::GetPierGoodsDataByID(const std::shared_ptr<PierContainer>& currentContainer,
                                                                int id) {
    auto* commodity = currentContainer ? currentContainer->_commodityDataDic.Find(id) : nullptr;
    if (!commodity) Log::Info("当前的码头商品ID:" + ToText(id) + "不存在");
    return commodity ? *commodity : nullptr;
}

// --- figures for the panel ------------------------------------------------------------------------------------------

OrderedMap<const propItemData*, int> PierModule::CalculatePierRecord(const Commodities& CommodityList) {
    OrderedMap<const propItemData*, int> sums;
    // Amounts add up by item and not by prize: two prizes of one item with m_num 5 and 10 give 15.
    // A null entry, or one whose item isn't in the table, adds nothing.
    for (auto& commodity : CommodityList) {
        const pierCommodityData* row = commodity ? commodity->_commodityData : nullptr;
        const propItemData* item = row ? ExcelData::Instance()->propItemDataDic.Find(row->m_rootID) : nullptr;
        if (item) sums[item] += row->m_num;
    }
    return sums;
}

OrderedMap<const propItemData*, std::vector<int>> PierModule::GetCurrentContainerAllPierCommodityDataDic(
    const std::shared_ptr<PierContainer>& currentContainer) {
    OrderedMap<const propItemData*, std::vector<int>> counts;
    if (!currentContainer) return counts;
    for (auto& [id, commodity] : currentContainer->_commodityDataDic) {
        // Several prizes may give the same item. The first one sets {1, 1}, and each raises the
        // upper end if its m_num is larger: 5 and then 20 give {1, 20}, and a 3 after that changes
        // nothing.
        std::vector<int>& range = counts[commodity->_propItemData];
        if (range.empty()) range = {1, 1};
        range[1] = std::max(range[1], commodity->_commodityData->m_num);
    }
    return counts;
}

// --- from the server ------------------------------------------------------------------------------------------------

namespace {

/// False, with a log line, for a box that the shelf lacks.
bool TakeIn(PierShelfData& shelf, const MallPier_Container& entry) {
    // The box's id is read from its own property list; without one the entry is refused before the
    // shelf is searched.
    auto id = IdOf(entry.proplist());
    if (!id) return false;
    auto* container = shelf._containerDic.Find(*id);
    if (!container) return Log::Error("货柜ID不存在" + ToText(*id)), false;
    (*container)->updatePierContainerList.Read(entry.proplist());
    return true;
}

}  // namespace

void PierModule::UpdatePierShelfData(const NetMsgPtr& msg) {
    auto sync = msg->ToProtocalObject<MsgMall_SyncPierShelf_Res>();
    // The shelf is named by an id within the property list, and a message without it changes
    // nothing.
    auto id = IdOf(sync.proplist());
    if (!id) return;
    auto* shelf = _allPierShelfDataDic.Find(*id);
    if (!shelf) return Log::Error("货架ID不存在" + ToText(*id));
    // A refused box doesn't stop the rest. The panel is called once, after the loop, so that it
    // finds all accepted values in place.
    for (const MallPier_Container& entry : sync.containerlist()) TakeIn(**shelf, entry);
    LuaManager::instance()->CallFunction("PierPanel.CreatContainerItem");
}

void PierModule::UpdatePierContainerData(const NetMsgPtr& msg) {
    auto sync = msg->ToProtocalObject<MsgMall_SyncPierContainer_Res>();
    // Here the shelf's id is a field of its own, and the message brings a single box.
    auto* shelf = _allPierShelfDataDic.Find(int(sync.shelfid()));
    if (!shelf) return Log::Error("货架ID不存在" + ToText(sync.shelfid()));
    // The panel is refreshed only if the box took the values, as otherwise nothing has changed.
    if (TakeIn(**shelf, sync.containerdata())) LuaManager::instance()->CallFunction("PierPanel.RefreshContainer");
}

// --- ways to a car --------------------------------------------------------------------------------------------------

namespace {

/// Why the player's level keeps a box closed, as its sale condition says; empty when it doesn't.
std::string LevelError(int conditionId, int level) {
    auto condition = SellConditionModule::instance()->GetSellConditionData(conditionId);
    // Each lookup passes null on to the next, so a missing condition, group or level rule all mean
    // that the level is no obstacle. A level rule outside group 1 isn't seen here.
    auto* group = condition ? condition->_ConditionDic.Find(1) : nullptr;
    auto* levels = group ? group->Find(int(ConditionType::Level)) : nullptr;
    if (!levels) return "";
    // The rule's list must hold at least two numbers, the lowest and the highest level. Both are
    // included: with 10 and 30, level 9 is too low, 10 and 30 pass, and 31 is too high.
    const std::vector<int>& range = (*levels)->_consumeDataList;
    if (level < range[0]) return "低于当前货柜的最低等级";
    return level > range[1] ? "超出当前货柜的最高等级" : "";
}

}  // namespace

// Appends to the list without emptying it, and ids already in it aren't added again. The result
// follows the order of propList and, for each item, that of the table. propList must not hold
// null.
void PierModule::GetPierCommodityIDByPropID(const std::vector<const propItemData*>& propList,
                                            std::vector<int>& pierCommodityIDList) {
    auto isNew = [&](int id) {
        return std::find(pierCommodityIDList.begin(), pierCommodityIDList.end(), id) == pierCommodityIDList.end();
    };
    for (const propItemData* item : propList)
        for (auto& [id, row] : ExcelData::Instance()->pierCommodityDataDic)
            if (row.m_canPutaway == 1 && row.m_rootID == item->m_id && isNew(id)) pierCommodityIDList.push_back(id);
}

void PierModule::CanGetCheckedCarByPierShelfID(int /*carID*/, AccessChannels& currentAccessChannel) {
    std::vector<int> ids;
    // The wanted items come from ShopModule's list and not from a parameter, so that list must be
    // set before this call.
    GetPierCommodityIDByPropID(ShopModule::instance()->needFromShopModuleGetPropList, ids);
    int level = int(PlayerInfo::GetPersonPropValue(EN_PERSON_PROP_LEVEL)), now = ShopModule::GetCurrentTime();
    // place numbers the shelves from 1 in map order and moves on even past a shelf that offers
    // nothing, so a match on the third shelf gives 3 whatever the first two hold.
    for (int64_t place = 1; auto& [shelfId, shelf] : _allPierShelfDataDic) {
        for (auto& [containerId, container] : shelf->_containerDic)
            for (int id : ids) {
                // Each wanted prize in a box makes its own entry, so a box with two of them is
                // listed twice.
                if (!container->_commodityDataDic.Contains(id)) continue;
                const pierContainerData& row = *container->_containerData;
                auto channel = std::make_shared<AccessChannel>();
                channel->accessDes = "码头（抽奖）：" + shelf->_name + "货柜名字(" + row.m_name + ")";
                channel->moduleData = place;
                // A closed box is still listed, with the reason in error. The period is checked
                // first, so a box that is out of its time and also wrong for the level shows just
                // the time.
                channel->error = container->IsOver(now) ? "当前时间不再当前货柜的活动时间范围内"
                                                        : LevelError(row.m_openConditionID, level);
                // The delegate captures nothing and reads the place from the channel handed to it,
                // so it doesn't depend on this loop's variables when it runs later.
                channel->accessItemDelegate = [](uint32_t, std::shared_ptr<AccessChannel> way) {
                    LuaManager::instance()->CallFunction("PierPanel.EnterAssignShelf", {way->moduleData});
                };
                currentAccessChannel.push_back(channel);
            }
        ++place;
    }
}

// --- for scripts ----------------------------------------------------------------------------------------------------

void ProbabilityData::Describe(ClassDescription<ProbabilityData>& about) {
    about.ForScripts();
    about.State("_number", &ProbabilityData::_number);
    about.State("_name", &ProbabilityData::_name);
}

void ProbabilityInfo::Describe(ClassDescription<ProbabilityInfo>& about) {
    about.ForScripts();
    about.State("_typeProbabilityList", &ProbabilityInfo::_typeProbabilityList);
    about.State("_subProbabilityList", &ProbabilityInfo::_subProbabilityList);
    about.State("_propProbabilityDic", &ProbabilityInfo::_propProbabilityDic);
}

void PierCommodity::Describe(ClassDescription<PierCommodity>& about) {
    about.ForScripts();
    // Given a getter alone, unlike the State entries, because the member points to a row that
    // belongs to the table store.
    about.Property("_commodityData", [](PierCommodity& self) { return self._commodityData; });
    about.Property("_propItemData", [](PierCommodity& self) { return self._propItemData; });
}

void PierContainer::Describe(ClassDescription<PierContainer>& about) {
    about.ForScripts();
    about.Property("_containerData", [](PierContainer& self) { return self._containerData; });
    about.State("_levelLimit", &PierContainer::_levelLimit);
    about.State("_minLevel", &PierContainer::_minLevel);
    about.State("_maxLevel", &PierContainer::_maxLevel);
    about.State("_timeLimit", &PierContainer::_timeLimit);
    about.State("_startTime", &PierContainer::_startTime);
    about.State("_stopTime", &PierContainer::_stopTime);
    about.State("_commodityDataIDList", &PierContainer::_commodityDataIDList);
    about.State("_commodityDataDic", &PierContainer::_commodityDataDic);
    about.State("_probabilityInfo", &PierContainer::_probabilityInfo);
    // The explicit auto& makes the getter return the box's own list; without it the lambda would
    // return a copy.
    about.Property("updatePierContainerList",
                   [](PierContainer& self) -> auto& { return self.updatePierContainerList.values; });
    about.Operation("SetUpdatePierContainerList", [](PierContainer& self, uint32_t id, uint32_t value) {
        self.updatePierContainerList.Set(id, value);
    });
    about.Operation("GetUpdatePierContainerList", &PierContainer::GetUpdatePierContainerList);
}

void PierShelfData::Describe(ClassDescription<PierShelfData>& about) {
    about.ForScripts();
    about.State("_id", &PierShelfData::_id);
    about.State("_name", &PierShelfData::_name);
    about.State("_containerIDList", &PierShelfData::_containerIDList);
    about.State("_containerDic", &PierShelfData::_containerDic);
    about.Property("_updatePierShelfDataList",
                   [](PierShelfData& self) -> auto& { return self._updatePierShelfDataList.values; });
    about.Operation("SetUpdatePierShelfDataList", [](PierShelfData& self, uint32_t id, uint32_t value) {
        self._updatePierShelfDataList.Set(id, value);
    });
    about.Operation("GetUpdatePierShelfData", [](PierShelfData& self, uint32_t id) {
        return self._updatePierShelfDataList.Get(id, "下标超出索引值");
    });
}

void PierModule::Describe(ClassDescription<PierModule>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    // The rows are the table store's.
    auto rows = [] { return ClassInfo::Of<ExcelData>().FindField("pierCommodityDataDic"); };
    // The field is looked up by name at each access, so its name here must match the one that
    // ExcelData describes. A script that assigns this property writes to the table store itself,
    // not to a copy in this module.
    about.Property(
        "_pierCommodityDataDic", [rows](PierModule&) { return rows()->Get(ExcelData::Instance(), Value()); },
        [rows](PierModule&, const Value& value) { rows()->Set(ExcelData::Instance(), value, nullptr); });
    about.Operation("Init", &PierModule::Init);
    about.Operation("RegisterNetmsgFunc", &PierModule::RegisterNetmsgFunc);
    about.Operation("GetAllPierShelfData", &PierModule::GetAllPierShelfData);
    about.Operation("GetPierShelfDataByID", &PierModule::GetPierShelfDataByID);
    about.Operation("GetPierContainerDataByID", &PierModule::GetPierContainerDataByID);
    about.StaticOperation("GetPierGoodsDataByID", &PierModule::GetPierGoodsDataByID);
    about.StaticOperation("CalculatePierRecord", &PierModule::CalculatePierRecord);
    about.StaticOperation("GetCurrentContainerAllPierCommodityDataDic",
                          &PierModule::GetCurrentContainerAllPierCommodityDataDic);
    about.Operation("CanGetCheckedCarByPierShelfID", &PierModule::CanGetCheckedCarByPierShelfID);
    about.StaticOperation("GetPierCommodityIDByPropID", &PierModule::GetPierCommodityIDByPropID);
}
