/*
 * Builds the bank's shelves from the tables, lays the server's values over their goods and tells
 * which shelves lead to a wanted car. Init joins each shelf row with the goods it lists, then
 * registers the handler that writes synced values into those goods and calls the script panel.
 * Lookups, the handler and the search for a car all read the one map of shelves, so they find
 * nothing before Init has run. Shelves and goods point at table rows instead of copying them, so
 * the rows must outlive them.
 */
#include "game/shop/BankModule.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/LayoutGroup.h"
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

int BankCommodity::GetUpdateBankCommodityByID(uint32_t id) const {
    return int(updateBankCommodityDataArray.Get(id, "想获取服务器更新数据的枚举下标超出索引值"));
}

// Each call rebuilds the shelves, which drops the server's values and leaves earlier shared
// pointers with the old objects. Only the registration happens once: the exchange returns the old
// flag and sets it in one step, so a second Init can't add the handler again.
void BankModule::Init() {
    InitBanckShelf();
    if (std::exchange(isRegistered, true)) return;
    NetMsgService::instance()->RegisterHandler(MSG_MALL_SYNC_BANK_SHELF_RES, {this, &BankModule::UpdateBankShelf});
}

void BankModule::InitBanckShelf() {
    _BankShelfDataDic.Clear();
    for (auto& [id, row] : ExcelData::Instance()->bankShelfDataDic) {
        auto shelf = std::make_shared<BankShelf>();
        // The loop binds the row by reference, so this is the address of the table's own row and
        // stays valid after the loop.
        shelf->m_shelfData = &row;
        shelf->ReadLevels(row.m_levelLimit);
        for (int commodityId : ShopModule::StringSplitBySymbol(row.m_commodityList, ';')) {
            // Only goods already on the shelf count as repeated. With "5;5" the second 5 is logged
            // and skipped, but if 5 isn't put away or has no row, neither one is added or
            // reported.
            if (shelf->m_bankCommodityDic.Contains(commodityId)) {
                Log::Error(row.m_name + "商品集合的商品ID" + ToText(commodityId) + "重复了");
                continue;
            }
            auto commodity = SetBackCommodityData(commodityId);
            // The commodity is null when its row is missing, so that is tested before the row is
            // read.
            if (commodity && commodity->m_commodityData->m_isPutaway == 1)
                shelf->m_bankCommodityDic.Add(commodityId, commodity);
        }
        _BankShelfDataDic.Add(id, shelf);
    }
}

// A missing commodity row gives null, while a missing item row is only logged. Such goods still
// reach the shelf with a null m_propData, so whoever reads the item must test it.
std::shared_ptr<BankCommodity> BankModule::SetBackCommodityData(int commodityID) {
    const bankCommodityData* row = ExcelData::Instance()->bankCommodityDataDic.Find(commodityID);
    if (!row) return nullptr;
    auto commodity = std::make_shared<BankCommodity>();
    commodity->m_commodityData = row;
    commodity->ReadPeriod(row->m_startTime, row->m_stopTime);
    commodity->m_propData = ExcelData::Instance()->propItemDataDic.Find(row->m_rootID);
    if (!commodity->m_propData)
        Log::Error("银行的商品ID" + ToText(commodityID) + "物品ID" + ToText(row->m_rootID) + "不存在");
    return commodity;
}

std::shared_ptr<BankShelf> BankModule::GetBankShelfDataByID(int id) const {
    auto* shelf = _BankShelfDataDic.Find(id);
    return shelf ? *shelf : nullptr;
}

void BankModule::ClearModule() {
    // Shelves and goods stay in place; only the values that the server sent for the player are
    // emptied.
    for (auto& [id, shelf] : _BankShelfDataDic)
        for (auto& [key, commodity] : shelf->m_bankCommodityDic) commodity->updateBankCommodityDataArray.Clear();
}

// Values are written first and the panel is called afterwards, so the script sees the new ones. An
// empty list still calls the panel, but a shelf id that isn't in the map ends the handler without
// calling it.
void BankModule::UpdateBankShelf(const NetMsgPtr& msg) {
    auto sync = msg->ToProtocalObject<MsgMall_SyncBankShelf>();
    if (sync.commoditylist().empty()) {
        LuaManager::instance()->CallFunction("BankPanel.CreatItem");
        return Log::Info("当前货架的商品没有被买过");
    }
    auto shelf = GetBankShelfDataByID(int(sync.shelfid()));
    if (!shelf) return;
    for (auto& entry : sync.commoditylist()) {
        // An entry without an id is passed over silently; one whose id isn't on this shelf is
        // logged.
        auto id = IdOf(entry.proplist());
        auto* commodity = id ? shelf->m_bankCommodityDic.Find(*id) : nullptr;
        if (commodity) (*commodity)->updateBankCommodityDataArray.Read(entry.proplist());
        else if (id) Log::Error("服务器传来的银行商品ID" + ToText(*id) + "不存在于" + shelf->m_shelfData->m_name);
    }
    LuaManager::instance()->CallFunction("BankPanel.CreatItem");
}

// --- ways to a car --------------------------------------------------------------------------------------------------

namespace {

// Collects goods that are put away and hold one of the items, in the order of propList. The search
// through ids keeps a commodity from being listed twice when propList names the same item twice.
// The pointers in propList must not be null.
void GetBankCommodityIDListByPropList(const std::vector<const propItemData*>& propList, std::vector<int>& ids) {
    for (const propItemData* item : propList)
        for (auto& [id, row] : ExcelData::Instance()->bankCommodityDataDic)
            if (row.m_rootID == item->m_id && row.m_isPutaway == 1 &&
                std::find(ids.begin(), ids.end(), id) == ids.end())
                ids.push_back(id);
}

}  // namespace

// Works from the item list that ShopModule holds, so that list must be filled for the wanted car
// beforehand. Each matching commodity adds its own way, so a shelf with two of them appears twice.
void BankModule::CanGetCheckedCarByBackShelfID(int /*carID*/, AccessChannels& currentAccessChannel) {
    std::vector<int> ids;
    GetBankCommodityIDListByPropList(ShopModule::instance()->needFromShopModuleGetPropList, ids);
    int level = int(PlayerInfo::GetPersonPropValue(EN_PERSON_PROP_LEVEL)), now = ShopModule::GetCurrentTime();
    // The place counts every shelf in map order from 1, including those without a match. If only
    // the third shelf sells the item, moduleData is 3, whatever its id.
    for (int64_t place = 1; auto& [shelfId, shelf] : _BankShelfDataDic) {
        for (int id : ids) {
            auto* commodity = shelf->m_bankCommodityDic.Find(id);
            if (!commodity) continue;
            auto channel = std::make_shared<AccessChannel>();
            channel->accessDes = Phrasebook::Say("银行的%1", {shelf->m_shelfData->m_name});
            channel->moduleData = place;
            // The first reason that applies is kept, and level goes before time: a player below
            // the range sees that text even if the sale is over too.
            if (shelf->IsTooLow(level)) channel->error = "低于最小的等级";
            else if (shelf->IsTooHigh(level)) channel->error = "高于最大的等级";
            else if ((*commodity)->IsOver(now)) channel->error = "不在活动时间范围内";
            // The way comes in as an argument. Capturing the shared pointer here would make the
            // channel own itself and never be freed.
            channel->accessItemDelegate = [](uint32_t, std::shared_ptr<AccessChannel> way) {
                LuaManager::instance()->CallFunction("BackPanel.EnterAssignShelf", {way->moduleData});
            };
            currentAccessChannel.push_back(channel);
        }
        ++place;
    }
}

// --- for scripts ----------------------------------------------------------------------------------------------------

namespace {

/// How a row of goods lies on its shelf.
template <int left, int top, int halfSpacing>
void SetSort(Ref<SceneObject> go) {
    Ref<HorizontalLayoutGroup> row = go ? go->GetComponent<HorizontalLayoutGroup>() : nullptr;
    if (!row) return;
    row->padding.left = left, row->padding.top = top;
    // Template arguments here are whole numbers, so the spacing is given doubled: 45 becomes 22.5
    // and 12 becomes 6.
    row->spacing = halfSpacing / 2.f;
}

}  // namespace

void BankCommodity::Describe(ClassDescription<BankCommodity>& about) {
    about.ForScripts();
    about.Property("m_commodityData", [](BankCommodity& self) { return self.m_commodityData; });
    about.Property("m_propData", [](BankCommodity& self) { return self.m_propData; });
    about.State("m_timeLimit", &BankCommodity::_timeLimit);
    about.State("m_startTime", &BankCommodity::_startTime);
    about.State("m_stopTime", &BankCommodity::_stopTime);
    // Writes into the same array that UpdateBankShelf fills from the server's message.
    about.Operation("SetUpdateBankCommodityDataArray", [](BankCommodity& self, uint32_t id, uint32_t value) {
        self.updateBankCommodityDataArray.Set(id, value);
    });
    about.Operation("GetUpdateBankCommodityByID", &BankCommodity::GetUpdateBankCommodityByID);
}

void BankShelf::Describe(ClassDescription<BankShelf>& about) {
    about.ForScripts();
    about.Property("m_shelfData", [](BankShelf& self) { return self.m_shelfData; });
    about.State("m_levelLimit", &BankShelf::_levelLimit);
    about.State("m_minLevel", &BankShelf::_minLevel);
    about.State("m_maxLevel", &BankShelf::_maxLevel);
    about.State("m_bankCommodityDic", &BankShelf::m_bankCommodityDic);
}

void BankModule::Describe(ClassDescription<BankModule>& about) {
    about.ForScripts();
    about.StaticProperty("instance", [] { return instance(); });
    about.Operation("Init", &BankModule::Init);
    about.Operation("GetBankShelfDataByID", &BankModule::GetBankShelfDataByID);
    about.Operation("GetAllBankShelfData", &BankModule::GetAllBankShelfData);
    about.Operation("CanGetCheckedCarByBackShelfID", &BankModule::CanGetCheckedCarByBackShelfID);
    about.StaticOperation("SetRachargeItemSort", &SetSort<38, 25, 45>);
    about.StaticOperation("SetGiftItemSort", &SetSort<33, 2, 12>);
    about.StaticOperation("SetWelfareItemSort", &SetSort<31, -18, 12>);
}
