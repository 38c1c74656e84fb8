// How a car turns away from walls once car collision has said where to.
#include <gtest/gtest.h>

#include "tests/DrivingYard.h"

namespace {

/// A fence on the right; the car meets it at 20 degrees and is sent away at 6. Once it is past the fence's direction,
/// the driver has it back.
TEST(Wall, CarTurnsAwayFromAFence) {
    const std::pair<const char*, KeyState> cases[] = {
        {"hands off", {.throttled = true}},
        {"steering away", {.leftPressed = true, .throttled = true}},
    };
    for (auto& [name, keys] : cases) {
        DrivingYard yard;
        DrivingYard::Solid("fence", GameConfig::LayerTrackFence, {4, 1, 0}, {1, 4, 4000});
        YardDriver& driver = DrivingYard::Car({0, 0, 0}, 0, allRounder);
        driver.script = [](YardDriver&) { return KeyState{.throttled = true}; };
        while (driver.car->CarSpeedKMH() < 90) Engine::RunFrame();
        driver.car->SetCarTransform({1.7f, 0.01f, 0}, Yaw(20), true, true);
        Engine::RunFrame();  // the wheels look from where they were
        driver.car->SetCarVelocity(Yaw(-6) * Vector3::Forward() * 22);

        CarCollisionCalcData& hit = driver.car->CollisionCalcData();
        hit.needDamping = true;
        hit.hitPointNormal = {-1, 0, 0};
        hit.currentToDstAngle = -26;
        hit.dstToNormalAngle = 84;
        driver.trace.clear();
        driver.time = 0;
        driver.script = [&](YardDriver&) { return hit.needDamping ? keys : KeyState{.throttled = true}; };
        yard.Run(1);
        driver.Save(std::string("wall-") + name);
        float heading = SignedAngle(Vector3::Forward(), driver.trace.back().forward, Vector3::Up());
        EXPECT_GT(heading, -7) << name;
        EXPECT_LT(heading, 0.1f) << name << ": along the fence or away from it";
        for (const YardMoment& now : driver.trace) EXPECT_LT(now.position.x, 3.5f) << name << " at " << now.time;
        EXPECT_GT(driver.car->CarSpeedKMH(), 70) << name;
    }
}

TEST(Wall, SteeringFreesACarFromACorner) {
    DrivingYard yard;
    DrivingYard::Solid("ahead", GameConfig::LayerTrackFence, {0, 1, 3}, {20, 4, 1});
    DrivingYard::Solid("left", GameConfig::LayerTrackFence, {-2, 1, 0}, {1, 4, 20});
    YardDriver& driver = DrivingYard::Car({0, 0, 0}, 0, allRounder,
                                          [](CarDynamicSystem& car) { car.DriveAidData().forceHorzRayTest = true; });
    yard.Run(0.1f);
    driver.script = [](YardDriver& self) {
        self.car->CarDataCurrentFrame().collisionTimeLength = self.time < 2 ? 1 : 0;  // as car collision counts it
        return KeyState{.rightPressed = true};
    };
    yard.Run(0.7f);
    driver.Save("corner");
    EXPECT_NEAR(SignedAngle(Vector3::Forward(), driver.trace.back().forward, Vector3::Up()), 90, 5)
        << "along the wall ahead";
    EXPECT_LT(driver.trace.back().position.z, 0) << "pushed out";
}

}  // namespace
