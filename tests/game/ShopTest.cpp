// The three shops as the client knows them: what their tables say, and what the server adds to it.
#include <gmock/gmock.h>

#include <cstdlib>

#include "engine/Engine.h"
#include "game/core/GameClasses.h"
#include "game/net/NetMsgService.h"
#include "game/player/PlayerInfo.h"
#include "game/player/PropItemInfo.h"
#include "game/shop/BankModule.h"
#include "game/shop/DealerModule.h"
#include "game/shop/PierModule.h"
#include "game/shop/PierRecordMgr.h"
#include "game/shop/SellConditionModule.h"
#include "game/shop/ShopModule.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "messages/mall.pb.h"

using namespace ClientMessage;
using testing::ElementsAre;

namespace {

class Shops : public testing::Test {
protected:
    Shops() {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        listener =
            Log::AddListener([this](const std::string& text, const std::string&, LogKind) { log += text + "\n"; });
        NetMsgService::SetServerTime(now, NetMsgService::LocalSeconds());
        auto player = std::make_shared<PlayerSelfData>();
        player->personProp[EN_PERSON_PROP_LEVEL] = 9;
        player->personProp[EN_PERSON_PROP_MONEY] = 250;
        PlayerInfo::playerDataList = {player};
        AddItem(1001, PropType::Car, 0, 10003, "car");
        AddItem(2001, PropType::Consumables, 1, -1, "drink");
        AddItem(5001, PropType::CarRefit, 2, -1, "part");
    }
    ~Shops() override {
        PlayerInfo::playerDataList.clear();
        tables.propItemDataDic = {}, tables.propTypesDataDic = {}, tables.propSubTypeDataDic = {};
        tables.dealerShelfDataDic = {}, tables.dealerCommodityDataDic = {};
        tables.pierShelfDataDic = {}, tables.pierContainerDataDic = {}, tables.pierCommodityDataDic = {};
        tables.bankShelfDataDic = {}, tables.bankCommodityDataDic = {};
        tables.comboConditionDataDic = {}, tables.GoodsClassProbabilityDic = {};
        DestroyAllSingletons();
        Log::RemoveListener(listener);
        Engine::Stop();
    }

    void AddItem(int id, PropType type, int subType, int car, const std::string& name) {
        propItemData row;
        row.m_id = id, row.m_type = int(type), row.m_subType = subType, row.m_tableId = car, row.m_name = name;
        tables.propItemDataDic.Set(id, row);
    }
    void AddCommodity(int id, int item, int weight = 0) {
        dealerCommodityData row;
        row.m_id = id, row.m_rootID = item, row.m_isPutaway = 1, row.m_maxBuyNum = 5, row.m_sortWeight = weight;
        row.m_startTime = row.m_stopTime = "-1";
        tables.dealerCommodityDataDic.Set(id, row);
    }
    dealerShelfData& AddShelf(int id, const std::string& pool, bool isByServer) {
        dealerShelfData row;
        row.m_id = id, row.m_isPutaway = 1, row.m_priority = id, row.m_commodityPool = pool,
        row.m_canRefresh = isByServer;
        row.m_levelLimit = row.m_retainTime = "-1", row.m_resetTime = "0;1;0;0", row.m_resetType = 1,
        row.m_resetNum = 3;
        tables.dealerShelfDataDic.Set(id, row);
        return *tables.dealerShelfDataDic.Find(id);
    }
    void AddBox(int id, const std::string& prizes, int condition) {
        pierContainerData row;
        row.m_id = id, row.m_isPutaway = 1, row.m_commodityList = prizes, row.m_openConditionID = condition;
        row.m_levelLimit = row.m_startTime = row.m_stopTime = "-1", row.m_probailityID = 1, row.m_name = "box";
        tables.pierContainerDataDic.Set(id, row);
    }
    void AddPrize(int id, int item, int weight) {
        pierCommodityData row;
        row.m_id = id, row.m_rootID = item, row.m_weight = weight, row.m_canPutaway = 1, row.m_num = id;
        tables.pierCommodityDataDic.Set(id, row);
    }

    template <class List>
    static void Add(List& to, std::initializer_list<int> values) {
        for (uint32_t id = 0; int value : values) {
            Propdata& property = *to.Add();
            property.set_propid(id++);
            property.mutable_propvalue()->set_int_value(value);
        }
    }
    static void Hear(uint32_t id, const google::protobuf::Message& message) {
        std::string payload(reinterpret_cast<const char*>(&id), sizeof id);
        NetMsgService::instance()->OnReceiveMsg(NetMsg::Received(payload + message.SerializeAsString()));
    }
    static std::shared_ptr<DealerShelfData> Shelf(int id) {
        return *DealerModule::instance()->GetAllDealerShelfData().Find(id);
    }
    template <class Map>
    static std::vector<int> Keys(const Map& map) {
        std::vector<int> keys;
        for (auto& [key, value] : map) keys.push_back(key);
        return keys;
    }

    static constexpr uint32_t now = 1'700'000'000;
    ExcelData& tables = *ExcelData::Instance();
    std::string log;
    int listener;
};

}  // namespace

TEST_F(Shops, ReadTheTextsOfTheirTables) {
    EXPECT_THAT(ShopModule::StringSplitBySymbol("3;x; 5 ;;99999999999", ';'), ElementsAre(3, 5));
    EXPECT_THAT(ShopModule::GetLevelLimit("20;10"), ElementsAre(10, 20));
    EXPECT_THAT(ShopModule::GetLevelLimit("a;7"), ElementsAre(0, 7));
    EXPECT_THAT(ShopModule::GetLevelLimit("7"), ElementsAre(0, 0));
    EXPECT_EQ(ShopModule::GetTimeQuantum("1;2;3;4"), 93784);
    EXPECT_EQ(ShopModule::GetTimeQuantum("-1"), 0);
    EXPECT_EQ(log.find("刷新格式不对"), std::string::npos);
    EXPECT_EQ(ShopModule::GetTimeQuantum("1;2;x;4"), 0);
    EXPECT_NE(log.find("刷新格式不对"), std::string::npos);

    const char* zone = std::getenv("TZ");
    std::string before = zone ? zone : "";
    setenv("TZ", "Asia/Shanghai", 1), tzset();
    EXPECT_EQ(ShopModule::GetTiming("2018;1;1;0;0;0"), 1514736000);
    EXPECT_EQ(ShopModule::GetTiming("2018;13;1;0;0;0"), 0);
    EXPECT_EQ(ShopModule::GetTiming("2018;1;1"), 0);
    if (zone) setenv("TZ", before.c_str(), 1);
    else unsetenv("TZ");
    tzset();
}

TEST_F(Shops, AskForLevelMoneyOrTickets) {
    auto data = SellConditionModule::GetBigCondition("1&10;20+2&100#3&50#2#1&5#9&9", 2);
    EXPECT_EQ(data->_PriorityID, 2);
    ASSERT_THAT(Keys(data->_ConditionDic), ElementsAre(1, 2, 3, 4, 5));
    auto& first = *data->_ConditionDic.Find(1);
    EXPECT_EQ((*first.Find(1))->IsSatisfy(7), -1);
    EXPECT_EQ((*first.Find(2))->IsSatisfy(2), 50);
    EXPECT_EQ((*first.Find(2))->IsSatisfy(3), -50);
    EXPECT_EQ((*data->_ConditionDic.Find(2)->Find(3))->IsSatisfy(1), -50);
    for (int unreadable : {3, 4, 5}) EXPECT_TRUE(data->_ConditionDic.Find(unreadable)->IsEmpty()) << unreadable;
    EXPECT_FALSE(SellConditionModule::GetBigCondition("2&1", 2)->_IsPriority);
}

TEST_F(Shops, SellWhatTheServerPutsOnAShelf) {
    for (int id : {1, 2, 3}) AddCommodity(id, 2001, -id);
    AddShelf(1, "1;2;3;4", true);
    AddShelf(2, "1;2;3", false);
    ShopModule::instance()->Init();
    EXPECT_TRUE(Shelf(1)->_dealerCommodityDic.IsEmpty());
    EXPECT_THAT(Keys(Shelf(2)->_dealerCommodityDic), ElementsAre(3, 2, 1));

    MsgMall_SyncDealerShelf_Res goods;
    goods.set_shelfid(1);
    Add(*goods.mutable_proplist(), {1, int(now) - 1000, 1});
    for (int id : {3, 3, 77, 2}) Add(*goods.add_commoditylist()->mutable_proplist(), {id, 1});
    goods.add_commoditylist();  // says nothing
    Hear(MSG_MALL_SYNC_DEALER_SHELF_RES, goods);
    EXPECT_THAT(Keys(Shelf(1)->_dealerCommodityDic), ElementsAre(0, 1, 3));
    EXPECT_EQ(Shelf(1)->_remainRefreshNum, 2);
    EXPECT_EQ(DealerModule::instance()->GetRefreshTime(Shelf(1)), 2600);

    MsgMall_SyncDealerCommodity_Res bought;
    bought.set_shelfid(1), bought.set_commodityid(1);
    Add(*bought.mutable_commodity()->mutable_proplist(), {3, 4});
    Hear(MSG_MALL_SYNC_DEALER_COMMODITY_RES, bought);
    EXPECT_EQ((*Shelf(1)->_dealerCommodityDic.Find(1))->_remainNum, 1);
    EXPECT_EQ((*Shelf(1)->_dealerCommodityDic.Find(0))->_remainNum, 4);
    for (uint32_t unknown : {2u, 99u}) {
        bought.set_commodityid(unknown);
        Hear(MSG_MALL_SYNC_DEALER_COMMODITY_RES, bought);
    }
    EXPECT_NE(log.find("刷新货架传递的商品下标:2不存在"), std::string::npos);
    EXPECT_NE(log.find("刚刚购买的刷新货架的商品下标:99"), std::string::npos);

    ShopModule::instance()->ClearModule();  // the next player has bought nothing
    EXPECT_EQ((*Shelf(1)->_dealerCommodityDic.Find(1))->_remainNum, 5);
    EXPECT_EQ(Shelf(1)->_remainRefreshNum, 3);
}

TEST_F(Shops, KnowWhenAShelfChanges) {
    struct {
        int type;
        const char* period;
        int opened, refreshed, retained;  ///< s ago; 0 for never
        int left;
    } cases[] = {
        {1, "0;1;0;0", 0, 1000, 0, 2600},    {1, "0;1;0;0", 0, 4000, 0, 3600},  {0, "1;0;0;0", 259200, 0, 0, 0},
        {0, "1;0;0;0", 259300, 0, 0, 86300}, {0, "1;0;0;0", -50, 0, 0, 0},      {0, "-1", 100, 0, 0, 0},
        {7, "1;0;0;0", 100, 0, 0, 0},        {1, "0;1;0;0", 0, 1000, 100, 500},
    };
    for (auto& c : cases) {
        dealerShelfData& row = AddShelf(1, "", true);
        row.m_resetType = c.type, row.m_resetTime = c.period, row.m_isRetain = 1, row.m_retainTime = "0;0;10;0";
        ShopModule::instance()->Init();
        ShopModule::instance()->UpdateServerData(int(now) - c.opened, 1);
        if (c.refreshed) Shelf(1)->SetDealerUpdateDataArray(DEALER_SHELF_PROP_LAST_REFRESH_TIME, now - c.refreshed);
        if (c.retained) Shelf(1)->SetDealerUpdateDataArray(DEALER_SHELF_PROP_LAST_RETAIN_TIME, now - c.retained);
        EXPECT_EQ(DealerModule::instance()->GetRefreshTime(Shelf(1)), c.left)
            << c.type << " " << c.period << " " << c.opened;
    }
}

TEST_F(Shops, TellTheChancesOfABox) {
    for (int id = 1; id <= 5; ++id) {
        propTypesData type;
        type.m_id = id, type.m_name = "type" + std::to_string(id);
        tables.propTypesDataDic.Set(id, type);
    }
    for (int id : {1, 2}) {
        propSubTypeData subType;
        subType.m_id = id, subType.m_name = id == 1 ? "common" : "rare";
        tables.propSubTypeDataDic.Set(id, subType);
    }
    AddPrize(1, 2001, 30), AddPrize(2, 2001, 10);
    auto chances = [this](const char* part, const char* gift) {
        GoodsClassProbability row;
        row.m_id = 1, row.m_part = part, row.m_gift = gift;
        row.m_consumables = row.m_property = row.m_materials = "-1";
        tables.GoodsClassProbabilityDic.Set(1, row);
        std::string text;
        auto info = PierModule::GetTypProbability(1);
        for (auto* list : {&info->_typeProbabilityList, &info->_subProbabilityList}) {
            for (auto& entry : *list) text += entry->_name + " " + std::to_string(int(entry->_number * 1000)) + " ";
            text += "| ";
        }
        for (auto& [name, items] : info->_propProbabilityDic)
            for (auto& item : items) text += name + ":" + item->_name + " " + std::to_string(int(item->_number * 1000));
        return text;
    };
    EXPECT_EQ(chances("10;20", "-1"), "type1 1000 | rare 666 common 333 | common:drink 1000");
    EXPECT_EQ(chances("10;20", "30;0"), "type1 500 type3 500 | common 666 rare 333 | common:drink 1000");
    EXPECT_EQ(chances("0;0;5", "-1"), "type1 1000 | | ");
    EXPECT_EQ(chances("0;0", "x"), "type1 0 | | ");
    EXPECT_TRUE(PierModule::GetTypProbability(2)->_typeProbabilityList.empty());
}

TEST_F(Shops, ForgetWhatTheLastPlayerHad) {
    bankCommodityData row;
    row.m_id = 7, row.m_isPutaway = 1, row.m_rootID = 2001, row.m_startTime = row.m_stopTime = "-1";
    tables.bankCommodityDataDic.Set(7, row);
    bankShelfData shelf;
    shelf.m_id = 1, shelf.m_commodityList = "7;7;8", shelf.m_levelLimit = "-1";
    tables.bankShelfDataDic.Set(1, shelf);
    AddPrize(1, 2001, 1), AddBox(4, "1", 0);
    pierShelfData pier;
    pier.m_id = 2, pier.m_containerIDList = "4;4;5";
    tables.pierShelfDataDic.Set(2, pier);
    ShopModule::instance()->Init();
    auto good = *BankModule::instance()->GetBankShelfDataByID(1)->m_bankCommodityDic.Find(7);
    auto box = PierModule::instance()->GetPierContainerDataByID(2, 4);

    MsgMall_SyncBankShelf bought;
    bought.set_shelfid(1);
    Add(*bought.add_commoditylist()->mutable_proplist(), {7, 3, 0, 1, 5});
    Hear(MSG_MALL_SYNC_BANK_SHELF_RES, bought);
    MsgMall_SyncPierContainer_Res opened;
    opened.set_shelfid(2);
    Add(*opened.mutable_containerdata()->mutable_proplist(), {4, 6, 8});
    Hear(MSG_MALL_SYNC_PIER_CONTAINER_RES, opened);
    EXPECT_EQ(good->GetUpdateBankCommodityByID(BANK_COMMODITY_PROP_ALREADY_BUY_NUM), 3);
    EXPECT_EQ(box->GetUpdatePierContainerList(PIER_CONTAINER_PROP_OPEN_NUM), 8);

    ShopModule::instance()->ClearModule();
    bought.clear_commoditylist();
    Hear(MSG_MALL_SYNC_BANK_SHELF_RES, bought);
    EXPECT_EQ(good->GetUpdateBankCommodityByID(BANK_COMMODITY_PROP_ALREADY_BUY_NUM), 0);
    EXPECT_EQ(box->GetUpdatePierContainerList(PIER_CONTAINER_PROP_OPEN_NUM), 0);
}

TEST_F(Shops, KnowTheWaysToACar) {
    AddCommodity(1, 1001), AddCommodity(2, 2001), AddCommodity(3, 1001);
    AddShelf(1, "2", false);
    AddShelf(2, "1;2", true).m_levelLimit = "10;20";
    AddShelf(3, "3", false).m_levelLimit = "1;9";
    comboConditionData condition;
    condition.m_id = 5, condition.m_conditionGroup = "2&10+1&1;8";
    tables.comboConditionDataDic.Set(5, condition);
    AddPrize(1, 1001, 1), AddBox(1, "1", 5), AddBox(2, "1", 6);
    pierShelfData pier;
    pier.m_id = 1, pier.m_containerIDList = "1;2", pier.m_name = "pier";
    tables.pierShelfDataDic.Set(1, pier);
    ShopModule::instance()->Init();

    AccessChannels ways;
    DealerModule::instance()->CanGetCheckedCarByDealerShelfID(10003, ways);
    PierModule::instance()->CanGetCheckedCarByPierShelfID(10003, ways);
    std::vector<std::string> texts;
    for (auto& way : ways)
        texts.push_back(way->accessDes + " " + std::to_string(*way->moduleData.As<int64_t>()) + " " + way->error);
    EXPECT_THAT(texts, ElementsAre("商城出售 2 低于当前货架()开启的最低等级10", "商城出售 3 ",
                                   "码头（抽奖）：pier货柜名字(box) 1 超出当前货柜的最高等级",
                                   "码头（抽奖）：pier货柜名字(box) 1 "));
    ways.clear();
    DealerModule::instance()->CanGetCheckedCarByDealerShelfID(99, ways);
    PierModule::instance()->CanGetCheckedCarByPierShelfID(99, ways);
    EXPECT_TRUE(ways.empty());
}

TEST_F(Shops, KeepTheLastTenDraws) {
    for (int i = 1; i <= 11; ++i) PierRecordMgr::SetData("box", std::to_string(i) + "h;7;x;" + std::to_string(i));
    std::string times;
    for (auto& record : PierRecordMgr::GetData("box")) {
        times += record.begin()->first;
        EXPECT_EQ(record.begin()->second.size(), 2u);
    }
    EXPECT_EQ(times, "2h3h4h5h6h7h8h9h10h11h");
    PierRecordMgr::SetData("empty", ";5");
    EXPECT_TRUE(PierRecordMgr::GetData("empty").empty());
}
