// The garage's lists: which car stands where, and how long it is the player's.
#include <gmock/gmock.h>

#include "engine/Engine.h"
#include "game/core/TimeManager.h"
#include "game/garage/GarageSystem.h"
#include "game/tables/TableRows.h"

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
