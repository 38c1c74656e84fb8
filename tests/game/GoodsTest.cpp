// What the player owns, as the client keeps it: items, parts on cars, riders. The server's messages come in as they would.
#include <gmock/gmock.h>

#include "game/core/TimeManager.h"
#include "game/garage/CarRefitModule.h"
#include "game/garage/GarageSystem.h"
#include "game/garage/RoleManager.h"
#include "game/net/NetMsgService.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/player/PlayerInfo.h"
#include "game/player/PropStorageModule.h"
#include "game/tables/TableRows.h"
#include "messages/garage.pb.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "messages/rider.pb.h"
#include "messages/shared.pb.h"
#include "tests/game/GameViews.h"
#include "tests/game/RaceGame.h"

using namespace ClientMessage;
using testing::ElementsAre;

namespace {

constexpr int alloy = 4001, carbon = 4002, drink = 2001, exhaust = 5001, betterExhaust = 5011;
constexpr int swift = 10001, exhaustSlot = 7, turboSlot = 10;

class Goods : public GameViews {
protected:
    Goods() {
        storage->RegisterNetmsgFunc(true);
        storage->InitPropStorageModule();
        GarageSystem::carCanUsePropList.clear();
        GarageSystem::instance()->InitCarList();
        GarageSystem::CurShowCarIndex = 0;
        Receive(MSG_PACKAGE_CREATEPACKAGEDATA_RES, Package());
    }
    ~Goods() override {
        storage->Destroy();
        GarageSystem::carCanUsePropList.clear();
        GarageSystem::carAllPropList.clear();
        PlayerInfo::ClearPlayerInfoData();
        RoleManager::Destory();
    }

    template <class Message>
    static void Receive(uint32_t id, const Message& message) {
        std::string payload(reinterpret_cast<const char*>(&id), sizeof id);
        NetMsgService::instance()->OnReceiveMsg(NetMsg::Received(payload + message.SerializeAsString()));
    }
    static MsgPackage_CreatePackageData_Res Package() {
        MsgPackage_CreatePackageData_Res package;
        package.set_packageid(EN_PACKAGE_ID_PERSON_WAREROOM);
        return package;
    }
    template <class List>
    static void Write(List& properties, const std::map<uint32_t, uint32_t>& values) {
        for (auto [id, value] : values) {
            auto* property = properties.Add();
            property->set_id(id);
            property->set_value(value);
        }
    }
    static void Place(uint32_t place, uint32_t eid) {
        MsgPackage_UpdatePackageGoods_Res message;
        message.set_packageid(EN_PACKAGE_ID_PERSON_WAREROOM);
        message.set_place(place);
        message.set_eidgoods(eid);
        Receive(MSG_PACKAGE_UPDATEPACKAGEGOODS_RES, message);
    }
    static void AddGoods(uint32_t eid, int item, uint32_t count, std::map<uint32_t, uint32_t> more = {}) {
        MsgProp_CreateGoods_Res message;
        message.set_eid(eid);
        more[GOODS_PROP_GOODSID] = uint32_t(item), more[GOODS_PROP_PILE_NUM] = count;
        Write(*message.mutable_info()->mutable_proplist(), more);
        Receive(MSG_PROP_CREATEGOODS_RES, message);
    }
    static void AddPart(uint32_t eid, int item, uint32_t count, uint32_t level = 1) {
        MsgProp_CreateComponent_Res message;
        message.set_eid(eid);
        Write(*message.mutable_info()->mutable_proplist(),
              {{COMPONENTPROPERTY_TYPE, item}, {COMPONENTPROPERTY_NUM, count}, {COMPONENTPROPERTY_GRADE, level}});
        Receive(MSG_PROP_CREATECOMPONENT_RES, message);
        Place(eid, eid);
    }
    std::vector<uint32_t> Listed(int type, Prop_Sort_Type order = Prop_Sort_Type::QUALITY_DES) {
        std::vector<uint32_t> numbers;
        if (auto list = storage->GetPropListByType(type, order))
            for (auto& item : *list) numbers.push_back(item->pdbid);
        return numbers;
    }
    static void SetLevel(uint32_t level) {
        auto player = std::make_shared<PlayerSelfData>();
        player->personProp.Set(EN_PERSON_PROP_LEVEL, level);
        PlayerInfo::playerDataList = {player};
    }
    static std::vector<uint32_t> Numbers(const CarRefitModule::Entries& entries) {
        std::vector<uint32_t> numbers;
        for (auto& entry : entries) numbers.push_back(entry->propItemInfo->pdbid);
        return numbers;
    }

    std::shared_ptr<PropStorageModule> storage = PropStorageModule::instance();
    std::shared_ptr<CarRefitModule> refit = CarRefitModule::instance();
};

}  // namespace

TEST_F(Goods, AreListedWhileTheyHaveAPlace) {
    std::vector<std::pair<uint32_t, Prop_Operate_Package>> events;
    storage->RegistEntityUpdateEvent([&](std::shared_ptr<PropItemInfo> item, Prop_Operate_Package operation) {
        events.push_back({item ? item->pdbid : 0, operation});
    });
    AddGoods(1, alloy, 3);
    AddGoods(2, alloy, 2);
    EXPECT_EQ(storage->GetEntityCountByCfgId(alloy), 5);
    EXPECT_EQ(storage->GetEntityCountByCfgId(-1), 0);
    Place(1, 1);
    Place(2, 2);
    Place(3, 99);  // nobody knows it
    EXPECT_THAT(Listed(int(PropType::Materials)), ElementsAre(1, 2));
    EXPECT_THAT(Listed(storage->MAX_PROP_TYPE), ElementsAre(1, 2));

    auto held = storage->GetItemInfo(1);
    storage->InitPropStorageModule();  // as before each login
    EXPECT_EQ(storage->GetItemInfo(1), held);
    EXPECT_THAT(Listed(storage->MAX_PROP_TYPE), ElementsAre(1, 2));

    Place(1, 0);
    EXPECT_THAT(Listed(int(PropType::Materials)), ElementsAre(2));
    EXPECT_THAT(Listed(storage->MAX_PROP_TYPE), ElementsAre(2));
    EXPECT_FALSE(storage->propItemDic.Contains(1));
    using enum Prop_Operate_Package;
    EXPECT_THAT(events,
                ElementsAre(std::pair(1u, ADD), std::pair(2u, ADD), std::pair(0u, UNKNOWN), std::pair(1u, DELETE)));
}

TEST_F(Goods, AreOrderedAnewOnlyAfterAChange) {
    AddGoods(1, alloy, 1, {{GOODS_PROP_CREATETIME, 30}});
    AddGoods(2, carbon, 1, {{GOODS_PROP_CREATETIME, 10}});
    AddGoods(3, drink, 1, {{GOODS_PROP_CREATETIME, 20}});
    for (uint32_t eid : {1, 2, 3}) Place(eid, eid);
    int all = storage->MAX_PROP_TYPE;  // qualities 3, 2 and 4
    EXPECT_THAT(Listed(all, Prop_Sort_Type::QUALITY_DES), ElementsAre(2, 1, 3));
    EXPECT_THAT(Listed(all, Prop_Sort_Type::QUALITY_INC), ElementsAre(3, 1, 2));
    EXPECT_THAT(Listed(all, Prop_Sort_Type::GAIN_TIME), ElementsAre(1, 3, 2));
    auto list = storage->GetPropListByType(all, Prop_Sort_Type::GAIN_TIME);
    EXPECT_EQ(storage->GetPropListByType(all, Prop_Sort_Type::GAIN_TIME), list);
    Place(3, 0);
    EXPECT_NE(storage->GetPropListByType(all, Prop_Sort_Type::GAIN_TIME), list);
}

TEST_F(Goods, EndWhenTheirTimeIsOver) {
    using enum PropItemExpiryType;
    uint32_t now = uint32_t(TimeManager::ConvertUtcDateTimeSecond(DateTime::UtcNow()));
    struct {
        PropItemExpiryType kind, keptKind;
        uint32_t time, end;
    } cases[] = {
        {NormalGain, Forever, 0, 0},
        {FixedTime, FixedTime, now - 1, 0},
        {FixedTime, FixedTime, now + 600, now + 600},
        {OnlineGain, OnlineGain, 3600, now + 3600},
    };
    uint32_t eid = 0;
    for (auto& [kind, keptKind, time, end] : cases) {
        AddGoods(++eid, drink, 1, {{GOODS_PROP_EXPIRYTYPE, uint32_t(kind)}, {GOODS_PROP_EXPIRYTIME, time}});
        auto item = storage->GetItemInfo(eid);
        EXPECT_EQ(item->expiryType, keptKind) << eid;
        EXPECT_NEAR(item->endTime, end, end ? 5 : 0) << eid;
        EXPECT_EQ(storage->GetCountingDownPropItemSet().Contains(eid), end > 0) << eid;
    }
}

TEST_F(Goods, PartsGrowWithTheirLevel) {
    for (auto [experience, level] : {std::pair(0, 1), {99, 1}, {100, 2}, {249, 2}, {250, 3}, {100'000, 5}})
        EXPECT_EQ(CarRefitModule::GetPropLv(experience), level) << experience;
    EXPECT_EQ(CarRefitModule::GetLvRefitFieldChangeRatio(77), 1);

    carRefitPropData& row = ExcelData::Instance()->carRefitPropDataDic[exhaust];
    row.m_topSpeedKmhLV1 = 1999, row.m_topSpeedKmhLV2 = -7;
    carRefitPropData copy = row;
    for (int time = 0; time < 2; ++time) {
        refit->CalcRefitPropUpgradeFields(copy, 1.5f);
        EXPECT_EQ(copy.m_topSpeedKmhLV1, 2998);
        EXPECT_EQ(copy.m_topSpeedKmhLV2, -10);
        EXPECT_EQ(copy.m_place, row.m_place);
    }
}

TEST_F(Goods, PartsFitTheirPlaceAndCar) {
    SetLevel(1);
    auto car = GarageSystem::GetCarPropByType(swift);
    car->idCar = "c1";
    GarageSystem::CurShowCarIndex =
        int(std::find(GarageSystem::carCanUsePropList.begin(), GarageSystem::carCanUsePropList.end(), car) -
            GarageSystem::carCanUsePropList.begin());
    refit->InitCarRefitModule();
    AddPart(1, exhaust, 3);
    AddPart(2, betterExhaust, 1);
    AddPart(3, 5101, 1);  // for another kind of car
    EXPECT_EQ(refit->refitItemDatas[exhaustSlot].size(), 4);
    EXPECT_EQ(refit->GetPropInforByIndex(exhaustSlot, 4), nullptr);

    struct {
        uint32_t level, fitted;
        int slot, state;
    } cases[] = {{1, 0, exhaustSlot, 0}, {1, 2, exhaustSlot, -2}, {1, 0, turboSlot, 2},
                 {2, 0, turboSlot, 0},   {9, 0, 0, -1},           {9, 0, 40, -1}};
    for (auto& [level, fitted, slot, state] : cases) {
        SetLevel(level);
        car->carEquipDic.Set(uint32_t(slot), fitted);
        EXPECT_EQ(refit->GetPartState(slot), state) << slot;
    }

    car->carEquipDic.Set(exhaustSlot, 2);
    refit->Reset();
    ASSERT_TRUE(refit->GetPropInfoByPart(exhaustSlot));
    refit->SavePreInstallRifitInfo(3);  // there is no such set
    refit->SavePreInstallRifitInfo(0);
    refit->Reset();
    EXPECT_EQ(refit->GetPreInstallPropEidBy_GroupIdxAndPart(0, exhaustSlot), 2);
    EXPECT_EQ(refit->preInstallItemDatas[1], nullptr);

    AddGoods(4, alloy, 2);
    Place(4, 4);
    refit->ResetRefitUpgradeMatList(1, true, true);  // one of the three is the one that grows
    EXPECT_THAT(Numbers(refit->refitUpgradeMatList), testing::UnorderedElementsAre(1, 1, 2, 3, 4, 4));
    refit->refitUpgradeMatList.push_back(std::make_shared<CarRefitPropInfo>());  // a script's own, without a row
    refit->SortRefitUpgradeMatList();
    EXPECT_EQ(refit->refitUpgradeMatList.size(), 7);
    Place(1, 0);
    EXPECT_EQ(refit->refitItemDatas[exhaustSlot].size(), 1);
    refit->Destroy();
}

TEST_F(Goods, RidersBelongToOnePlayer) {
    RoleManager& riders = *RoleManager::instance();
    SceneObject::Create("GameMain")->AddComponent<GameConfig>();  // knows the garage's layers
    PlayerInfo::pdbid = "7";
    riders.OnReceiveCreatePlayerRole(1, 101);
    MsgRider_GetPersonRiderList_Res list;
    for (uint32_t id : {1, 2, 55}) {  // the last one has no row
        auto* rider = list.add_riderlist();
        rider->set_riderid(id);
        rider->set_skinid(id * 100 + 1);
        rider->set_level(5);
        rider->set_favorability(45);
    }
    Receive(MSG_RIDER_GETPERSONRIDERLIST_RES, list);
    EXPECT_EQ(riders.curUseRoleId, 1);
    EXPECT_EQ(riders.GetRoleIdx(55), 2);
    EXPECT_EQ(riders.GetRoleInfo(2), nullptr);
    auto rider = riders.GetRoleInfo(1);
    EXPECT_EQ(rider->LvString() + ToText(rider->LvNum()), "B2");
    EXPECT_THAT((std::vector{rider->HeartState(1), rider->HeartState(2), rider->HeartState(3)}), ElementsAre(2, 1, 0));
    EXPECT_EQ(rider->GetPrefabName(5), "role_201");

    MsgRider_AddSkin_Res skin;
    skin.set_skinid(202);
    EXPECT_TRUE(rider->skinInfos[1]->locked);
    Receive(MSG_RIDER_ADDSKIN_RES, skin);
    EXPECT_FALSE(rider->skinInfos[1]->locked);
    MsgRider_AddPhoto_Res photo;
    photo.set_photoid(5);
    Receive(MSG_RIDER_ADDPHOTO_RES, photo);
    EXPECT_EQ(riders.GetAlbumList(2).size(), 1);
    EXPECT_EQ(riders.GetAlbumList(1).size() + 1, riders.GetAlbumList(3).size());

    PlayerInfo::pdbid = "8";
    riders.OnReceiveCreatePlayerRole(3, 301);
    EXPECT_FALSE(riders.PossessRole(1));
    EXPECT_FALSE(riders.PossessPhoto(5));
    EXPECT_TRUE(riders.PossessRole(3));
}

using RefittedCar = RaceGame;

TEST_F(RefittedCar, RacesWithWhatItsPartsAdd) {
    ASSERT_TRUE(RunUntil(20, [] { return !!Race(); }));
    constexpr int topSpeedOfLevel4 = 14, gain = 6000;
    OrderedMap<int, int> properties;
    const carDynamicData& row = ExcelData::Instance()->carDynamicDataDic[GarageSystem::CarType];
    for (int id = 1; id <= 78; ++id) properties.Set(id, row.IntAt(id) + (id == topSpeedOfLevel4 ? gain : 0));
    auto car = GarageSystem::GetCarPropByType(GarageSystem::CarType);
    car->idCar = "c1";
    car->serverCarPropDic.Set("c1", properties);
    GameConfig::Instance()->UseNetWork = true;
    ASSERT_TRUE(RunUntil(20, [] { return !!Race()->localCarScript; }));
    auto& levels = Race()->localCarScript->GetCarDynamicSystem()->SpeedCurveData().speedLevels;
    ASSERT_EQ(levels.size(), 4);
    EXPECT_FLOAT_EQ(levels[3].topSpeedKMH, float(row.m_topSpeedKmhLV4 + gain) / 1000);
}
