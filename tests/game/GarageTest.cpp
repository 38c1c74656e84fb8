// The garage: which car stands where, how long it is the player's, what it can do, and which one is on show.
#include <gmock/gmock.h>

#include "engine/Engine.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Button.h"
#include "engine/ui/UiEvents.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/core/TimeManager.h"
#include "game/garage/GarageSystem.h"
#include "game/garage/ModuleGarage.h"
#include "game/net/NetMsgService.h"
#include "game/tables/TableRows.h"
#include "messages/garage.pb.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "tests/game/GameViews.h"

namespace {

class Garage : public testing::Test {
protected:
    Garage() {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        Forget();
    }
    ~Garage() override {
        Forget();
        Engine::Stop();
    }
    static void Forget() {
        GarageSystem::carAllPropList.clear();
        GarageSystem::carCanUsePropList.clear();
        GarageSystem::CarID.clear();
        GarageSystem::CarType = GarageSystem::CurShowCarIndex = 0;
    }
    void Add(int type, int level, float score, const std::string& id) {
        rows.push_back(std::make_unique<carData>());
        rows.back()->m_carLevel = level;
        auto car = std::make_shared<CarProp>();
        car->carType = type, car->idCar = id, car->carData = rows.back().get();
        car->carDataOrigin[4] = score;
        GarageSystem::carCanUsePropList.push_back(car);
    }
    std::vector<std::unique_ptr<carData>> rows;
};

}  // namespace

TEST_F(Garage, ShowsTheDrivenCarFirstThenOwnedOnesByLevelAndScore) {
    Add(1, 1, 10, "");
    Add(2, 2, 50, "b");
    Add(3, 2, 90, "c");
    Add(4, 1, 10, "d");
    Add(5, 1, 10, "e");  // as good as 4: keeps its place behind it
    Add(6, 9, 99, "f");  // no such level
    GarageSystem::CarID = "b", GarageSystem::CarType = 2, GarageSystem::CurShowCarIndex = 3;
    GarageSystem::CarPropListCopyTocarCanUsePropList();
    std::vector<int> order;
    for (auto& car : GarageSystem::carCanUsePropList) order.push_back(car->carType);
    EXPECT_THAT(order, testing::ElementsAre(2, 4, 5, 3, 1));
    EXPECT_EQ(GarageSystem::CurShowCarIndex, 0);
    EXPECT_EQ(GarageSystem::GetCarTypeByShowIndex(5), 0);
}

TEST_F(Garage, KnowsHowLongACarIsThePlayers) {
    using enum PropItemExpiryType;
    uint32_t now = uint32_t(TimeManager::ConvertUtcDateTimeSecond(DateTime::UtcNow()));
    struct {
        PropItemExpiryType type;
        uint32_t time, end;
        bool isOver;
    } cases[] = {
        {NormalGain, 0, 0, false},      {NormalGain, now + 60, now + 60, false},
        {FixedTime, now - 60, 0, true}, {OnlineGain, 3600, now + 3600, false},
        {Forever, 5, 0, false},
    };
    for (auto& [type, time, end, isOver] : cases) {
        CarProp car;
        car.expiryType = type, car.expiryTime = time;
        GarageSystem::UpdateCarPropTime(car);
        EXPECT_EQ(car.endTime, end) << int(type) << " " << time;
        EXPECT_EQ(car.IsOutTime(), isOver) << int(type) << " " << time;
    }
}

// --- figures --------------------------------------------------------------------------------------------------------

TEST(GarageFigures, LevelsWithoutATimeCountInTheMeanButNotInTheCurve) {
    std::vector<float> top{60, 100, 130, 150, 160, 170}, start{0, 60, 100, 130, 150, 160}, time{2, 2, 0, 4, 5, 5};
    EXPECT_FLOAT_EQ(GarageSystem::CalculateParamA(top, start, time, 3), (30 + 20) / 3.0f);
    EXPECT_EQ(GarageSystem::CalculateParamA(top, start, time, 0), 0);
    auto points = [&](int levels) {
        std::vector<Vector2> curve{{1, 1}};
        GarageSystem::GetSpeedToAccList(levels, top, start, time, curve);
        return curve;
    };
    EXPECT_THAT(points(1), testing::ElementsAre(Vector2(0, 30), Vector2(60, 30)));
    EXPECT_EQ(points(6).size(), 2 + 10 * 4u);
    time[2] = 3;
    EXPECT_EQ(points(6).size(), 2 + 10 * 5u);
    EXPECT_EQ(points(6).back(), Vector2(170, 2));
}

TEST(GarageFigures, APartCountsByWhatItAdds) {
    carDynamicData car;
    carRefitPropData part;
    car.m_speedLevelCount = 4;
    part.m_topSpeedKmhLV4 = 3000;
    float shown = 0;
    EXPECT_EQ(GarageSystem::ResetDataSpeedMax(car, &part, false, shown), 565);
    EXPECT_EQ(shown, 9);  // 3 * 70 / 233 * 10
    EXPECT_EQ(GarageSystem::ResetDataSpeedMax(car, nullptr, true, shown), 0);
}

TEST(GarageFigures, ServersAreAskedByName) {
    using Garage = GarageSystem;
    EXPECT_EQ(Garage::AssembleLuaScriptParams<uint64_t>("RequestSetClientProp", {2, 1ull << 40}),
              "RequestSetClientProp&1=2&2=1099511627776");
    EXPECT_EQ(Garage::AssembleLuaScriptParams<std::string>("Request_Car_ChangeUseCar", {"c1"}),
              "Request_Car_ChangeUseCar&1='c1'");
    EXPECT_EQ(Garage::AssembleLuaScriptParams<int>("RequestFinishNoodGuide", {}), "RequestFinishNoodGuide");
}

// --- the car on show ------------------------------------------------------------------------------------------------

namespace {

/// The shipped cars in an empty scene, without a server.
class ShownCars : public GameViews {
protected:
    ShownCars() {
        SceneObject::Create("GameConfig")->AddComponent<GameConfig>().UseNetWork = false;
        GarageSystem::CarType = GarageSystem::CurShowCarIndex = 0;
        GarageSystem::carAllPropList.clear();
        GarageSystem::carCanUsePropList.clear();
        garage.InitCarList();
        GarageSystem::CarPropListCopyTocarCanUsePropList();
        ModuleGarage::RegisterNetmsgFunc(true);
        Lua("GaragePanel = { OpenFX_loading = function() ring = 'on' end, CloseFX_loading = function() ring = 'off' "
            "end }");
    }
    ~ShownCars() override {
        ModuleGarage::RegisterNetmsgFunc(false);
        garage.Clear();
        GarageSystem::carAllPropList.clear();
        GarageSystem::carCanUsePropList.clear();
        GarageSystem::CarType = 0;
    }
    void Settle() {
        for (int i = 0; i < 600 && garage.IsCurCarLoading(); ++i) Engine::RunFrame();
        ASSERT_FALSE(garage.IsCurCarLoading());
    }
    void Open() {
        GarageSystem::CarType = GarageSystem::GetCarTypeByShowIndex(0);
        garage.ShowGarageSelectCar();
        Settle();
    }
    template <class Message>
    static void Receive(uint32_t id, const Message& message) {
        std::string payload(reinterpret_cast<const char*>(&id), sizeof id);
        NetMsgService::instance()->OnReceiveMsg(NetMsg::Received(payload + message.SerializeAsString()));
    }
    static void Gain(int type) {
        ClientMessage::MsgAction_AddCar_Res gain;
        gain.set_idcar("c2");
        gain.set_cartype(uint32_t(type));
        Receive(ClientMessage::MSG_ACTION_ADDCAR_RES, gain);
    }
    static int Shown() {
        Ref<SceneObject> car = GarageSystem::CurShowCar();
        return car && car->IsActive() ? car->GetComponent<BaseCar>()->CarId : 0;
    }
    static int Listed(int index) { return GarageSystem::GetCarTypeByShowIndex(index); }
    static size_t Models() { return SceneObject::FindAll<BaseCar>().size(); }  // active ones

    GarageSystem& garage = *GarageSystem::instance();
};

}  // namespace

TEST_F(ShownCars, HaveTheFiguresOfTheirRows) {
    garage.ResetAllCarsDataPerformance();
    EXPECT_THAT(GarageSystem::GetCarPropByType(10001)->carDataOrigin, testing::ElementsAre(953, 388, 1513, 697, 20243));
    EXPECT_EQ(GarageSystem::GetCarPropByType(10001)->secondLvPerformData.vToAList.size(), 32u);
    EXPECT_EQ(Lua("local car, row, figure = GarageSystem.GetCarPropByType(10001), "
                  "ExcelData.Instance.carDynamicDataDic[10001], {} "
                  "return GarageSystem.ResetDataSteer(car, row, nil, true, figure) + figure[1]"),
              "8739");  // 7226 and 1513
}

TEST_F(ShownCars, AreThereInTheSameFrameWhenTheyAreNeighbours) {
    Open();
    int count = int(GarageSystem::carCanUsePropList.size());
    ASSERT_EQ(count, 4) << "those of rivals stand in no garage";
    EXPECT_EQ(Shown(), Listed(0));
    garage.ShowNextCar();
    EXPECT_EQ(Shown(), Listed(1));
    garage.ShowNextCar();  // its neighbour is still on its way
    EXPECT_EQ(Shown(), Listed(1));
    EXPECT_EQ(Lua("return ring"), "on");
    Settle();
    garage.ShowLastCar();
    Settle();
    garage.ShowLastCar();
    EXPECT_EQ(Shown(), Listed(count - 1));
    EXPECT_EQ(Lua("return ring"), "off");
}

TEST_F(ShownCars, LeaveNothingBehind) {
    Open();
    auto objects = [] { return SceneObject::FindAll<Component>().size(); };
    auto change = [&](int times) {
        for (int i = 0; i < times; ++i) {
            i % 3 ? garage.ShowNextCar() : garage.ShowCar(Listed(i % 4));
            if (i % 2) Engine::RunFrame();  // some are asked for before the last one has come
            else Settle();
        }
        Settle();
        garage.ShowCar(Listed(0));
        Settle();
        Run(0.1f);
    };
    change(4);
    size_t before = objects(), roots = Scenes::Active().Roots().size();
    change(100);
    EXPECT_EQ(Models(), 1u);
    EXPECT_EQ(objects(), before);
    EXPECT_EQ(Scenes::Active().Roots().size(), roots);
}

TEST_F(ShownCars, TheLastChoiceCounts) {
    Open();
    int first = Listed(0);
    garage.ShowCar(Listed(2));
    Gain(Listed(1));
    garage.ShowCar(first);  // before the other one has come
    Settle();
    Run(0.5f);
    EXPECT_EQ(Shown(), first);
    garage.ShowNextCar();
    EXPECT_EQ(Shown(), GarageSystem::CarGarageType()) << "the gained one has changed its place in the list";
}

/// Owned cars stand before the others, so that a new one changes its place.
TEST_F(ShownCars, KeepTheirNamesWhenOneIsBought) {
    GarageSystem::carCanUsePropList[0]->idCar = GarageSystem::CarID = "c1";
    Open();
    garage.ShowLastCar();
    Settle();
    Gain(Shown());
    for (int i = 0; i < 4; ++i) {
        Settle();
        EXPECT_EQ(Shown(), GarageSystem::CarGarageType());
        i < 2 ? garage.ShowNextCar() : garage.ShowLastCar();
    }
    GarageSystem::CarID.clear();
}

TEST_F(ShownCars, WearTheirOwnPaintAlone) {
    auto colour = [] {
        return GarageSystem::CurShowCar()->GetComponent<BaseCar>()->GetCarShowSystem()->OutlookData().maskColor;
    };
    Open();
    int before = colour();
    garage.ShowCar(Listed(2));
    ClientMessage::MsgAction_SyncCarPaint_Res answer;
    auto& entry = *answer.add_carpaintlist();
    entry.set_cartype(uint32_t(Listed(2)));
    for (int value : {0, 2, 0, 0, 0, 0, 0}) entry.mutable_paintinfo()->add_proplist(uint32_t(value));
    Receive(ClientMessage::MSG_ACTION_SYNC_CARPAINT_RES, answer);
    EXPECT_EQ(colour(), before) << "the other car is still on its way";
    Settle();
    EXPECT_EQ(colour(), 2);
}

/// Who logs in after somebody else may have to wait for the message with his cars.
TEST_F(ShownCars, BelongToWhoHasLoggedIn) {
    GameConfig::Instance()->UseNetWork = true;
    const int before = Listed(2), own = Listed(0);
    GarageSystem::CarType = before;
    garage.ClearGarageData();
    RoutineHandle visit = GameManager::Instance()->StartRoutine(garage.Initialize());
    Run(0.5f);
    ClientMessage::MsgProp_CreateCarPart_Res cars;
    cars.set_usecarid("c1");
    auto& car = *cars.add_carlist();
    car.set_idcar("c1");
    car.set_cartype(uint32_t(own));
    Receive(ClientMessage::MSG_PROP_CREATECARPART_RES, cars);
    Run(1);
    EXPECT_FALSE(visit.IsRunning());
    EXPECT_EQ(Shown(), own);
}

TEST_F(ShownCars, OneWithoutAModelIsPassedBy) {
    Open();
    carData broken = *GarageSystem::carCanUsePropList[1]->carData;
    broken.m_carPrefab = "99999";
    GarageSystem::carCanUsePropList[1]->carData = &broken;
    garage.ShowGarageSelectCar();
    Settle();
    garage.ShowNextCar();
    Settle();
    EXPECT_EQ(Shown(), 0);
    EXPECT_EQ(GarageSystem::CarGarageType(), Listed(1));
    garage.ShowLastCar();
    Settle();
    EXPECT_EQ(Shown(), Listed(0));
    garage.ShowCar(Listed(1));
    Settle();
    EXPECT_EQ(Shown(), 0);
    garage.ShowNextCar();
    Settle();
    EXPECT_EQ(Shown(), Listed(2));
    garage.Clear();
}

TEST_F(ShownCars, AGarageWithOneOrNoneOpensToo) {
    GarageSystem::carCanUsePropList.resize(1);
    Open();
    EXPECT_EQ(Shown(), Listed(0));
    garage.ShowNextCar();
    garage.ShowLastCar();
    EXPECT_EQ(Shown(), Listed(0));
    GarageSystem::carCanUsePropList.clear();
    RoutineHandle set = GameManager::Instance()->StartRoutine(GarageSystem::LoadGarageCar(0, {}));
    Run(0.1f);
    EXPECT_FALSE(set.IsRunning());
    garage.ShowNextCar();
    garage.ShowCar(4711);
    EXPECT_EQ(GarageSystem::CarGarageType(), 0);
}

TEST_F(ShownCars, ViewsWorkWithoutAnyToo) {
    std::string broken;
    int listener = Log::AddListener([&](const std::string& text, const std::string&, LogKind kind) {
        if (kind == LogKind::Exception) broken += text + "\n";
    });
    LuaManager::instance()->Init();
    GarageSystem::carCanUsePropList.clear();
    for (const char* name : {"MainHallPanel", "GaragePanel", "SelectCarPanel", "ViewCarPanel", "GainCarPanel"}) {
        views().ShowUINoAsync(name, name == std::string("GainCarPanel") ? "ui/gaincar" : "ui/garage", GameLayer::PANEL,
                              true);
        Run(0.3f);
        for (auto& button : views().GetUI(name)->GetComponentsInTree<Button>()) {
            bool isRace = button && button->Owner().Name() == "Btn_Race";  // wants the tracks, which aren't loaded here
            if (button && button->IsUsable() && !isRace) UiEvents::Click(button->Owner());
            if (!IsShown(name)) views().CancelHideUI(name);
        }
        if (name == std::string("GaragePanel")) EXPECT_EQ(TextOf(name, "Missing"), "车库里还没有车");
        views().DestroyUI(name);
    }
    Log::RemoveListener(listener);
    EXPECT_EQ(broken, "");
}
