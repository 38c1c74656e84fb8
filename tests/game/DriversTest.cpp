// AI drivers: what they know of the road, how they decide, and whether they get home.
#include <gtest/gtest.h>

#include <deque>
#include <set>

#include "engine/physics/Physics.h"
#include "engine/scene/Time.h"
#include "game/cars/AICarController.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarAIStrategy.h"
#include "game/cars/CarDriveController.h"
#include "game/cars/NetSyncInfo.h"
#include "game/cars/RemotePlayerCarController.h"
#include "game/core/GlobalStrings.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/start/DirectRace.h"
#include "messages/battle.pb.h"
#include "tests/game/RaceGame.h"
#include "tests/game/TrackGame.h"

namespace {

const char* const forked = R"({ "scene": "Test", "road": { "width": 14 },
    "main": [ ["s", 500], ["r", 80, 180], ["s", 500], ["close"] ], "start": { "at": 40, "line": 30 },
    "branches": [ { "from": 120, "to": 420, "width": 10, "weight": 30, "road": [ ["l", 60, 40], ["r", 60, 40], ["s", 60] ] } ] })";

TEST(Drivers, SteerTowardsADirectionAndAwayFromWalls) {
    const Vector3 ahead{0, 0, 1}, right{1, 0, 0}, left{-1, 0, 0};
    EXPECT_TRUE(AICarController::IsVectorRight(ahead, right));
    EXPECT_FALSE(AICarController::IsVectorRight(ahead, left));
    EXPECT_FALSE(AICarController::IsVectorRight(ahead, {0, 5, 1}));

    AICarController driver;
    driver.hasLeft = true;
    driver.TurnWheelByVector(false, ahead, ahead, ahead);
    EXPECT_FALSE(driver.hasLeft || driver.hasRight);
    driver.TurnWheelByVector(true, left, ahead, ahead);  // a drift goes by the nose and never lets go
    EXPECT_TRUE(driver.hasRight);

    struct Case {
        Vector3 velocity;
        bool isWallLeft, keepsLeft, keepsRight;  ///< of both keys held
    };
    for (const Case& now : {Case{{0.1f, 0, 1}, true, false, true}, Case{{0.1f, 0, 1}, false, true, false},
                            Case{{-0.1f, 0, 1}, true, false, true}, Case{{-0.1f, 0, 1}, false, true, false}}) {
        driver.hasLeft = driver.hasRight = true;
        driver.KeepAwayFromWall(now.velocity, ahead, now.isWallLeft);
        EXPECT_EQ(driver.hasLeft, now.keepsLeft) << now.velocity.x << now.isWallLeft;
        EXPECT_EQ(driver.hasRight, now.keepsRight) << now.velocity.x << now.isWallLeft;
    }
}

TEST_F(TrackGame, DriversKnowHowFarTheWallsAre) {
    Load(forked);
    const WaypointGizmos &from = *graph->wayPoints[1], &to = *graph->wayPoints[2];
    const Transform& road = from.Place();
    auto at = [&](float side, float along) {
        return AICarController::CalculateCar2WallDist(road.Position() + road.Right() * side + road.Forward() * along,
                                                      from, to);
    };
    EXPECT_NEAR(at(0, 5).wallDist, 7, 0.01f);
    EXPECT_NEAR(at(-5, 5).wallDist, 2, 0.01f);
    EXPECT_TRUE(at(-5, 5).bLeft);
    EXPECT_NEAR(at(8, 5).wallDist, -1, 0.01f);
    EXPECT_FALSE(at(8, 5).bLeft);
    EXPECT_NEAR(Angle(at(8, 5).roadWallForwad, road.Forward()), 0, 0.1f);
    auto behind = at(1, -3);  // not yet at the first designed point
    EXPECT_EQ(behind.curAssetPoint, &from.roadAssetPointsSet[0].assetPointLst[0]);
    EXPECT_NEAR(behind.wallDist, 6, 0.01f);
    auto beyond = at(1, 19);  // past the last one: between it and the next waypoint's first
    EXPECT_EQ(beyond.nextAssetPoint, &to.roadAssetPointsSet[0].assetPointLst[0]);

    WaypointGizmos& bare = *graph->wayPoints[2];
    bare.roadAssetPointsSet.clear();
    EXPECT_EQ(at(-5, 5).curAssetPoint, nullptr);
    EXPECT_NEAR(at(-5, 5).wallDist, 2, 0.01f);
    EXPECT_TRUE(at(-5, 5).bLeft);
}

/// Frames between half and one and a half times as long as they should be.
template <int rate>
float Uneven(int frame) {
    return (0.5f + float(frame * 7919 % 101) / 100) / rate;
}

/// A race of the game as it ships, whose player does nothing but hold the throttle.
class Race : public testing::TestWithParam<std::tuple<std::string, int>> {
protected:
    void Begin(float (*frameLength)(int) = nullptr) {
        Engine::Start({.isHeadless = true,
                       .isConstantStep = true,
                       .frameLength = frameLength,
                       .hasGraphics = false,
                       .seed = uint64_t(std::get<1>(GetParam()))});
        RegisterGameClasses();
        ASSERT_TRUE(Scenes::Load(DravikSceneConfig::LOADER));
        DirectRace::Begin({.track = std::get<0>(GetParam()), .laps = 2});
    }
    ~Race() override {
        RaceMode::instance()->DestroyRaceController();
        EndGame();
    }
};

TEST_P(Race, EveryDriverGetsHome) {
    Begin(std::array{Uneven<20>, Uneven<45>, Uneven<144>}.at(size_t(std::get<1>(GetParam()) - 1)));
    struct Way {
        float still = 0, longestStill = 0, drifted = 0, nitro = 0, wrongWay = 0;
    };
    std::map<int, Way> ways;
    std::set<int> roadsUsed;
    size_t finished = 0, drivers = 0;
    while (Time::GameTime() < 300 && (!drivers || finished < drivers) && Engine::RunFrame()) {
        auto race = RaceMode::instance()->RaceController();
        if (!race || !race->isPlaying) continue;
        finished = drivers = 0;
        for (const Ref<BaseCar>& car : race->carList) {
            if (!car->IsAI()) continue;
            ++drivers;
            if (car->IsCarMatchOver()) {
                ++finished;
                continue;
            }
            Way& way = ways[car->RaceIndex];
            const CarStateData& state = car->GetCarStageData();
            way.still = state.speed < 3 ? way.still + Time::FrameTime() : 0;
            way.longestStill = std::max(way.longestStill, way.still);
            way.drifted += state.isCarDrifting ? Time::FrameTime() : 0;
            way.nitro += state.isCarEjectingNitro ? Time::FrameTime() : 0;
            way.wrongWay += car->GetLapCollector()->IsReverse() ? Time::FrameTime() : 0;
            if (const WaypointGizmos* point = car->GetCarCurWayPoint()) roadsUsed.insert(point->roadId);
        }
    }
    EXPECT_EQ(drivers, 5u);
    EXPECT_EQ(finished, drivers);
    for (auto& [id, way] : ways) {
        EXPECT_LT(way.longestStill, 2) << id;
        EXPECT_GT(way.drifted, 5) << id;
        EXPECT_GT(way.nitro, 5) << id;
        EXPECT_LT(way.wrongWay, 7) << id << ": turned round by traffic, a car is put right after 5 s";
    }
    EXPECT_EQ(roadsUsed.size(), LapCollector::wayPtMgr->roadSectionInfos.size()) << "every branch is somebody's way";
}

INSTANTIATE_TEST_SUITE_P(Tracks, Race,
                         testing::Combine(testing::Values<std::string>("Race_Ring01", "Race_Cape02"),
                                          testing::Range(1, 4)));

// --- other players' cars --------------------------------------------------------------------------------------------

using Action = ClientMessage::SProto_BattlePersonAction;

/// What a player's program tells the others about his car.
std::shared_ptr<Action> StateOf(const BaseCar& car, float raceTime) {
    const CarStateData& state = car.GetCarStageData();
    const KeyState& keys = car.GetLastKeyState();
    auto action = std::make_shared<Action>();
    action->set_inputstate(keys.throttled | keys.braked << 1 | keys.handBraked << 2 | keys.leftPressed << 3 |
                           keys.rightPressed << 4 | keys.nitroed << 5 | keys.turboPressed << 6);
    action->set_carstate(state.isCarOnCollision | state.isCarDrifting << 1 | car.GetJumpData().isJumping << 2);
    auto fill = [](Action::Vector3& to, Vector3 from) { to.set_x(from.x), to.set_y(from.y), to.set_z(from.z); };
    fill(*action->mutable_carpostion(), car.Place().Position());
    fill(*action->mutable_currentcarvelocity(), state.velocity);
    fill(*action->mutable_carsteering(), {state.carSteering, state.carMaxSteeringAngle, state.curRotSpeed});
    Quaternion rotation = car.Place().Rotation();
    Action::Quaternion& sent = *action->mutable_carquaternion();
    sent.set_x(rotation.x), sent.set_y(rotation.y), sent.set_z(rotation.z), sent.set_w(rotation.w);
    action->mutable_jumpdata();
    action->set_totaltickcount(uint32_t(raceTime * 1000));
    return action;
}

class RemoteRace : public Race {
protected:
    /// One of the race's drivers is another player, the next one's car shows him as the network tells it.
    void Meet() {
        Begin();
        while (!race || !race->isPlaying) {
            ASSERT_TRUE(Engine::RunFrame() && Time::GameTime() < 30);
            race = RaceMode::instance()->RaceController();
        }
        std::vector<BaseCar*> drivers;
        for (const Ref<BaseCar>& car : race->carList)
            if (car->IsAI()) drivers.push_back(car.Get());
        player = drivers.at(0), shown = drivers.at(1);
        Physics::IgnoreLayers(GameConfig::LayerCar, GameConfig::LayerCar, true);
        shown->carType = CAR_TYPE::Remote;
        CarDriveController& keys = *shown->GetCarDriveController();
        keys.currentDriveObj = std::make_unique<RemotePlayerCarController>();
        keys.currentDriveObj->Init(*shown, keys);
        NetSyncInfo::ResetCollectionInfo();
    }
    std::shared_ptr<RaceBase> race;
    BaseCar *player = nullptr, *shown = nullptr;
};

TEST_P(RemoteRace, ACarKeepsUpWithAPlayerWhoBeganEarlier) {
    ASSERT_NO_FATAL_FAILURE(Meet());
    std::deque<Vector3> driven;  // the last 200 ms, by which his race is ahead
    for (int frame = 0; frame < 900 && Engine::RunFrame(); ++frame) {
        for (float time : {0.2f, 0.208f})  // he tells more than is drawn here
            shown->OnRecvPlayerSync(StateOf(*player, race->RaceTime() + time), false);
        driven.push_back(player->Place().Position());
        if (driven.size() > 13) driven.pop_front();
    }
    EXPECT_LT(Distance(shown->Place().Position(), driven.front()), 5);
}

TEST_P(RemoteRace, ACarFollowsItsPlayer) {
    ASSERT_NO_FATAL_FAILURE(Meet());
    BaseCar &player = *this->player, &shown = *this->shown;

    // A state every 2 frames, 60 to 100 ms on the way, every fiftieth lost.
    std::multimap<float, std::shared_ptr<Action>> onTheWay;
    std::deque<Vector3> driven;  // the last 100 ms
    Vector3 last = shown.Place().Position(), speed;
    Quaternion heading = shown.Place().Rotation();
    float farthest = 0, sum = 0, longestJump = 0, sharpestTurn = 0;
    int sent = 0, compared = 0, quietSince = 0, touched = 0, burning = 0, seenBurning = 0;
    for (int frame = 0; frame < 1800 && Engine::RunFrame(); ++frame) {
        float now = race->RaceTime();
        if (frame % 2 == 0 && ++sent % 50)
            onTheWay.emplace(now + 0.06f + float(sent * 7 % 41) / 1000, StateOf(player, now));
        for (; !onTheWay.empty() && onTheWay.begin()->first <= now; onTheWay.erase(onTheWay.begin()))
            shown.OnRecvPlayerSync(onTheWay.begin()->second, false);
        burning += player.IsNitroing(), seenBurning += shown.IsNitroing();
        driven.push_back(player.Place().Position());
        Vector3 place = shown.Place().Position(), before = driven.front();
        if (driven.size() > 6) driven.pop_front();
        for (BaseCar* car : {&player, &shown})
            if (car->IsCarOnCollision() || car->GetJumpData().isJumping || car->IsCarDeadAndFreeze())
                quietSince = frame + 60;
        // In a drift somebody hits it, on this screen only.
        if (player.IsDrifting() && shown.IsDrifting() && frame > touched + 120) {
            CarDynamicSystem& physics = *shown.GetCarDynamicSystem();
            physics.ForceStopDriftingAndNitro(false, true, false, true);
            physics.CollisionCalcData().lockSteeringAndThrottleCountDown =
                physics.CollisionData().lockSteeringAndThrottleTime;
            touched = frame;
        }
        if (now > 5 && frame > quietSince) {
            sharpestTurn = std::max(sharpestTurn, Angle(heading, shown.Place().Rotation()));
            float apart = Distance(before, place);
            farthest = std::max(farthest, apart), sum += apart, ++compared;
            longestJump = std::max(longestJump, Distance(place, last + speed * Time::FrameTime()));
        }
        last = place, speed = shown.GetCarVelocity(), heading = shown.Place().Rotation();
    }
    ASSERT_GT(touched, 0);
    EXPECT_LT(sharpestTurn, 25) << "degrees in a frame";
    ASSERT_GT(compared, 600);
    EXPECT_LT(sum / float(compared), 1.5f) << "m from where the player was 100 ms ago";
    EXPECT_LT(farthest, 5);
    EXPECT_LT(longestJump, 1);
    EXPECT_GT(seenBurning, burning / 2) << "frames in which others see the player's nitro";
    NetSyncInfo::NetSyncObsoleteCount = 0;  // some overtook others

    // Nothing that no car can send changes anything, or stays.
    Vector3 before = shown.Place().Position();
    auto bad = [&](auto&& change) {
        auto action = StateOf(player, race->RaceTime());
        change(*action);
        shown.OnRecvPlayerSync(action, false);
    };
    bad([](Action& a) { a.mutable_carpostion()->set_x(NAN); });
    bad([](Action& a) { a.mutable_currentcarvelocity()->set_y(1e9f); });
    bad([](Action& a) { *a.mutable_carquaternion() = {}; });
    bad([](Action& a) { a.clear_carpostion(); });
    bad([](Action& a) { a.set_totaltickcount(1000); });
    bad([](Action& a) { a.set_totaltickcount(4000000000u); });
    EXPECT_EQ(NetSyncInfo::NetSyncObsoleteCount, 6);
    EXPECT_EQ(shown.Place().Position(), before);
}

INSTANTIATE_TEST_SUITE_P(Online, RemoteRace, testing::Values(std::tuple{std::string("Race_Ring01"), 1}));

TEST(NetSyncInfo, SortsIntervals) {
    NetSyncInfo info;
    info.Reset();
    for (float interval : {0.049f, 0.12f, 3.0f}) info.CollectDelayInfo(interval);
    EXPECT_EQ(info.OutPutNetDelayInfo(),
              "最小延时 = 49ms, 最大延时 = 3000ms, 平均延时 = 1056ms\n"
              "0\t~ 50\t毫秒内延迟次数 = 1\n100\t~ 150\t毫秒内延迟次数 = 1\n > 1050毫秒内延迟次数 = 1\n");
}

}  // namespace
