// What hits do to cars in a real race: its cars are taken to a field above the track, with whatever they are to hit.
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/collision/CarCollisionProcessor.h"
#include "tests/DrivingYard.h"
#include "tests/game/RaceGame.h"

namespace {

class CollisionField : public KeyboardRace {
protected:
    void SetUp() override {
        ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
        player = Race()->localCarScript;
        for (auto& car : Race()->carList)
            if (car->IsAI()) driven.push_back(car);
        DrivingYard::Solid("field", GameConfig::LayerTrack, middle + Vector3{0, -1, 0}, {2000, 2, 2000});
    }

    static void Put(BaseCar& car, Vector3 at, float yaw, float speed) {
        car.GetCarDynamicSystem()->SetCarTransform(middle + at, Yaw(yaw), true, true);
        car.SetCarVelocity(Yaw(yaw) * Vector3::Forward() * speed);
    }
    static void Show(const char* name, BaseCar& car) {
        Vector3 p = car.Place().Position() - middle, v = car.GetCarVelocity(), f = car.Place().Forward(), u = car.Place().Up();
        auto& c = car.GetCarDynamicSystem()->CollisionCalcData();
        std::printf("%s pos %.2f %.2f %.2f v %.2f %.2f %.2f fwd %.2f %.2f up %.2f roll %.2f lvl %d coll %d damp %d st %d dead %d\n", name, p.x, p.y, p.z, v.x, v.y, v.z, f.x, f.z, u.y,
                    c.hitRolloverCountDown, c.curHitLevel, car.IsCarOnCollision(), c.needDamping, int(car.GetRunningState()), car.IsCarDeadAndFreeze());
    }

    static constexpr Vector3 middle{0, 500, 0};
    Ref<BaseCar> player;
    std::vector<Ref<BaseCar>> driven;
};

}  // namespace

TEST_F(CollisionField, Walls) {
    DrivingYard::Solid("fence", GameConfig::LayerTrackFence, middle + Vector3{10, 1, 0}, {1, 4, 1000});
    for (float angle : {20.0f, 90.0f}) {
        Put(*player, {7, 0.01f, 0}, angle, 30);
        player->GetCarDynamicSystem()->CollisionCalcData().camShakeAction = [](float s, ShakeType, Vector3 v) { std::printf("shake %.2f %.2f\n", s, v.Length()); };
        for (int i = 0; i < 90; ++i) { Engine::RunFrame(); if (i < 20 || i % 10 == 0) Show("P", *player); }
        std::printf("hits %d\n", player->CarRacingStatisticInfo()->HitCount);
    }
}
TEST_F(CollisionField, Ram) {
    BaseCar& ai = *driven[0];
    Put(ai, {0, 0.01f, 8}, 0, 0);
    Put(*player, {0, 0.01f, 0}, 0, 30);
    for (int i = 0; i < 200; ++i) {
        Engine::RunFrame();
        if (i < 13 || i % 10) continue;
        Show("  AI", ai);
        Bounds b = ai.CarCollider()->WorldBounds();
        std::printf("     body y %.3f bottom %.3f top %.3f vel %.2f grav %d  com %.2f\n", ai.GetCarRigidbody()->Position().y - 500, b.min.y - 500, b.max.y - 500, ai.GetCarRigidbody()->Velocity().y, ai.GetCarRigidbody()->UseGravity(), ai.GetCarRigidbody()->CenterOfMass().y);
    }
}
TEST_F(CollisionField, Stuck) {
    DrivingYard::Solid("fence", GameConfig::LayerTrackFence, middle + Vector3{10, 1, 0}, {1, 4, 1000});
    Put(*player, {7, 0.01f, 0}, 90, 30);
    for (int i = 0; i < 60; ++i) Engine::RunFrame();
    Input::InjectKey(Key::Left, true);
    for (int i = 0; i < 300; ++i) { Engine::RunFrame(); if (i % 10 == 0) Show("P", *player); }
}
