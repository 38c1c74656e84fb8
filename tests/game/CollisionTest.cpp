// What hits do to cars in a real race: its cars are taken to a field above the track, with whatever they are to hit.
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "game/cars/CarDriveController.h"
#include "game/cars/CarStatisticInfo.h"
#include "tests/DrivingYard.h"
#include "tests/game/RaceGame.h"

namespace {

class CollisionField : public KeyboardRace {
protected:
    void SetUp() override {
        ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
        GameConfig::Instance()->enableCollisionCamera = false;
        player = Race()->localCarScript;
        for (auto& car : Race()->carList)
            if (car->IsAI()) driven = car;
        DrivingYard::Solid("field", GameConfig::LayerTrack, middle + Vector3{0, -1, 0}, {2000, 2, 2000});
    }
    void TearDown() override { GameConfig::Instance()->enableCollisionCamera = true; }

    static void Put(BaseCar& car, Vector3 at, float yaw, float speed) {
        car.GetCarDynamicSystem()->SetCarTransform(middle + at, Yaw(yaw), true, true);
        car.SetCarVelocity(Yaw(yaw) * Vector3::Forward() * speed);
        car.GetCarStageData().velocityLastFrame = car.GetCarVelocity();
    }
    static void Run(int frames) {
        RunUntil(float(frames) / 60, [] { return false; });
    }
    static Vector3 PlaceOf(BaseCar& car) { return car.Place().Position() - middle; }
    static float HeadingOf(BaseCar& car) {
        return SignedAngle(Vector3::Forward(), car.Place().Forward(), Vector3::Up());
    }
    static CarCollisionCalcData& HitOf(BaseCar& car) { return car.GetCarDynamicSystem()->CollisionCalcData(); }
    /// One car right behind the other, neither touching anything yet.
    static void Line(BaseCar& ahead, float itsSpeed, BaseCar& behind, float speed) {
        Put(ahead, {0, 0.01f, 100}, 0, 0);
        Put(behind, {0, 0.01f, -100}, 0, 0);
        Run(3);
        Put(ahead, {0, 0.01f, 6}, 0, itsSpeed);
        Put(behind, {0, 0.01f, 0}, 0, speed);
    }
    bool RunUntilPlayerHits() {
        return RunUntil(1, [this] { return player->IsCarOnCollision(); });
    }

    static constexpr Vector3 middle{0, 500, 0};
    Ref<BaseCar> player, driven;
};

TEST_F(CollisionField, WallsKeepWhatRunsAlongThem) {
    DrivingYard::Solid("fence", GameConfig::LayerTrackFence, middle + Vector3{10, 1, 0}, {1, 4, 1000});
    float shake = 0;
    HitOf(*player).camShakeAction = [&](float strength, ShakeType, Vector3) { shake = std::max(shake, strength); };
    struct {
        float angle, speedLeft, shake, heading;
    } cases[] = {{20, 19.73f, 36.96f, 0}, {90, 0, 108, 90}};
    for (auto& hit : cases) {
        int hitsBefore = player->CarRacingStatisticInfo()->HitCount;
        shake = 0;
        Put(*player, {7, 0.01f, 0}, hit.angle, 30);
        ASSERT_TRUE(RunUntilPlayerHits());
        EXPECT_NEAR(player->GetCarSpeed(), hit.speedLeft, 0.3f) << hit.angle;
        EXPECT_NEAR(shake, hit.shake, 0.5f) << hit.angle;
        float farthest = 0;
        for (int frame = 0; frame < 40; ++frame) {
            Run(1);
            farthest = std::max(farthest, PlaceOf(*player).x);
        }
        EXPECT_EQ(player->CarRacingStatisticInfo()->HitCount, hitsBefore + 1) << hit.angle;
        EXPECT_NEAR(HeadingOf(*player), hit.heading, 7) << hit.angle;
        EXPECT_LT(farthest, 8.7f) << hit.angle << ": half a car before the fence";
    }
    // Its nose still touches the fence: holding a direction leads it out.
    Input::InjectKey(Key::Left, true);
    EXPECT_TRUE(RunUntil(5, [this] { return player->GetCarSpeed() > 5; }));
}

/// The throttle is held by itself. Whatever else the driver holds, he is soon on his way along the fence, as the road leads.
TEST_F(CollisionField, NobodyPushesAgainstAWallForLong) {
    DrivingYard::Solid("fence", GameConfig::LayerTrackFence, middle + Vector3{10, 1, 0}, {1, 4, 1000});
    const std::pair<const char*, std::vector<Key>> drivers[] = {
        {"hands off", {}}, {"left", {Key::Left}}, {"right", {Key::Right}}, {"hand brake", {Key::Space}}};
    for (auto& [name, keys] : drivers) {
        for (float angle : {65.0f, 90.0f, 115.0f}) {
            Put(*player, {6, 0.01f, 0}, angle, 20);
            for (Key key : keys) Input::InjectKey(key, true);
            ASSERT_TRUE(RunUntilPlayerHits()) << name;
            float sharpest = 0;
            Vector3 last = player->Place().Forward();
            EXPECT_TRUE(RunUntil(2,
                                 [&] {
                                     sharpest = std::max(sharpest, Angle(last, player->Place().Forward()));
                                     last = player->Place().Forward();
                                     return player->GetCarVelocity().z > 5;
                                 }))
                << name << ", nose at " << angle;
            EXPECT_LT(sharpest, 5) << name << ": degrees in one frame";
            for (Key key : keys) Input::InjectKey(key, false);
            Run(1);
        }
    }
}

TEST_F(CollisionField, RammedCarsTumbleWhenHitHardEnough) {
    struct {
        const char* name;
        float speed;
        bool hasNitro, isFromBehind, tumbles;
        int counts;
    } cases[] = {
        {"gentle", 8, false, true, false, 0},
        {"gentle with nitro", 8, true, true, true, 0},
        {"hard", 30, false, true, true, 1},
        {"hard, but the player was hit", 30, false, false, false, 0},
    };
    for (auto& ram : cases) {
        int before = player->CarRacingStatisticInfo()->HitOtherCarRollOverCount;
        BaseCar &behind = ram.isFromBehind ? *player : *driven, &ahead = ram.isFromBehind ? *driven : *player;
        Line(ahead, 0, behind, ram.speed);
        player->GetCarStageData().isCarEjectingNitro = ram.hasNitro;
        ASSERT_TRUE(RunUntilPlayerHits()) << ram.name;
        EXPECT_EQ(HitOf(*driven).hitRolloverCountDown > 0, ram.tumbles) << ram.name;
        EXPECT_EQ(player->CarRacingStatisticInfo()->HitOtherCarRollOverCount, before + ram.counts) << ram.name;
        if (ram.isFromBehind) EXPECT_GT(player->GetCarVelocity().z, ram.speed / 2) << ram.name;
        player->GetCarStageData().isCarEjectingNitro = false;

        int frames = 0;
        float highest = 0, lowest = 0, farthest = 0;
        for (; HitOf(*driven).hitRolloverCountDown >= 0 && frames < 600; ++frames) {
            Run(1);
            EXPECT_EQ(driven->GetCarDriveController()->active, HitOf(*driven).hitRolloverCountDown < 0) << ram.name;
            if (HitOf(*driven).hitRolloverCountDown < 0) break;  // back on the track
            highest = std::max(highest, PlaceOf(*driven).y);
            lowest = std::min(lowest, PlaceOf(*driven).y);
            farthest = std::max(farthest, PlaceOf(*driven).z);
        }
        EXPECT_NEAR(frames, ram.tumbles ? 180 : 0, 3) << ram.name;  // 3 s of fixed steps
        if (ram.counts) EXPECT_GT(farthest, 15) << ram.name << ": it doesn't stop dead";
        EXPECT_LT(highest, 6) << ram.name;
        EXPECT_GT(lowest, -0.1f) << ram.name << ": it lies on the ground, not in it";
        EXPECT_GT(driven->Place().Up().y, 0.99f) << ram.name;
    }
}

TEST_F(CollisionField, RammedPlayerGivesWay) {
    struct {
        const char* name;
        float nose, speed;
    } cases[] = {{"standing the wrong way round", 180, 0}, {"against the traffic", 180, 8}, {"backing out", 0, -4}};
    for (auto& was : cases) {
        Line(*player, 0, *driven, 60);
        Put(*player, {0, 0.01f, 6}, was.nose, was.speed);
        Run(2);
        ASSERT_TRUE(RunUntilPlayerHits()) << was.name;
        for (int frame = 0; frame < 60; ++frame) {
            Run(1);
            EXPECT_GT(player->GetCarVelocity().z, -1) << was.name << ", frame " << frame;
        }
        EXPECT_GT(PlaceOf(*player).z, 10) << was.name;
    }
}

TEST_F(CollisionField, HeavyHitIsShownInSlowMotion) {
    GameConfig::Instance()->enableCollisionCamera = true;
    float step = Time::FixedStep();
    Line(*driven, 0, *player, 30);
    ASSERT_TRUE(RunUntilPlayerHits());
    EXPECT_FLOAT_EQ(Time::Scale(), 0.2f);
    EXPECT_FLOAT_EQ(Time::FixedStep(), 0.01f);
    Run(2 * 60 + 5);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(Time::FixedStep(), step);
}

TEST_F(CollisionField, LooseBodiesFlyAway) {
    SceneObject& barrel = DrivingYard::Solid("barrel", 0, middle + Vector3{0, 0.6f, 4}, {1, 1, 1});
    barrel.AddComponent<RigidBody>().SetMass(300);
    Put(*player, {0, 0.01f, 0}, 0, 30);
    ASSERT_TRUE(RunUntilPlayerHits());
    EXPECT_GT(barrel.GetComponent<RigidBody>()->Velocity().z, 25);
    EXPECT_LT(player->GetCarSpeed(), 25);
    EXPECT_NEAR(HeadingOf(*player), 0, 0.1f);
}

TEST_F(CollisionField, DeadCollidersKillAndNothingElse) {
    SceneObject& cliff =
        DrivingYard::Solid("cliff", GameConfig::LayerDeadCollider, middle + Vector3{0, 1, 5}, {20, 4, 1});
    cliff.AddComponent<DeadZone>();
    Put(*player, {0, 0.01f, 0}, 0, 30);
    ASSERT_TRUE(RunUntil(1, [this] { return player->IsCarDeadAndFreeze(); }));
    EXPECT_EQ(player->CarRacingStatisticInfo()->HitCount, 0);
    Run(50);
    EXPECT_TRUE(player->IsCarDeadAndFreeze());
    Run(15);  // the zone wants a second
    EXPECT_FALSE(player->IsCarDeadAndFreeze());
    EXPECT_LT(PlaceOf(*player).y, -400) << "back on the track";
}

/// The game's own test instead of the engine's contacts.
TEST_F(CollisionField, SweptTestLetsCarsExchangeTheirSpeed) {
    GameConfig::Instance()->carCarCollisionFeature = CarCarCollisionFeature::eUseCustomCollisionDetect;
    Physics::IgnoreLayers(GameConfig::LayerCar, GameConfig::LayerCar, true);
    for (CAR_TYPE type : {CAR_TYPE::AIRacer, CAR_TYPE::Remote}) {
        driven->carType = type;
        Line(*driven, 10, *player, 20);
        Run(1);  // the boxes follow
        ASSERT_TRUE(RunUntilPlayerHits());
        EXPECT_LT(player->GetCarSpeed(), 18.5f);
        EXPECT_GT(driven->GetCarSpeed(), 15);
        EXPECT_NEAR(HeadingOf(*player), 0, 0.1f);
    }
    driven->SetIsCarOffLine(true);
    Line(*driven, 10, *player, 20);
    Run(1);
    EXPECT_FALSE(RunUntilPlayerHits()) << "one drives through the car of who is away";
    driven->SetIsCarOffLine(false);
    GameConfig::Instance()->carCarCollisionFeature = CarCarCollisionFeature::eUsePhyXCollisionDetect;
    Physics::IgnoreLayers(GameConfig::LayerCar, GameConfig::LayerCar, false);
}

}  // namespace
