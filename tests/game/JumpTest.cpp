// Slopes, jumps, fences and dead zones of the driving yard.
#include <gtest/gtest.h>

#include "game/physics/JumpingBoard.h"
#include "tests/DrivingYard.h"

namespace {

// Full throttle and nothing else. LaunchAt leaves this script in place, so cars keep accelerating
// through a test unless it sets another.
KeyState Throttle(YardDriver&) { return {.throttled = true}; }

/// Lets a car reach a speed and puts it down where the test begins, still rolling.
void LaunchAt(YardDriver& driver, float kmh, Vector3 position) {
    // The car gets its speed by driving, with a limit of 60 s so that a car too slow for it can't
    // hang the test.
    driver.script = Throttle;
    while (driver.car->CarSpeedKMH() < kmh && driver.time < 60) Engine::RunFrame();
    driver.car->SetCarTransform(position, {}, true, true);
    // Clearing trace and clock makes the times and positions that a test reads count from the
    // launch, not from the run-up.
    driver.trace.clear();
    driver.time = 0;
}

/// A ramp along the road, `length` long, from the ground up.
SceneObject& Ramp(int layer, float z, float length, float degrees) {
    // The negative angle about x lifts the far end. The centre lies half the length along the
    // slope and 1, half the thickness, below its surface, so the upper near edge starts on the
    // ground at z.
    Quaternion tilt = Quaternion::Euler(-degrees, 0, 0);
    Vector3 middle = Vector3{0, 0, z} + tilt * Vector3{0, -1, length / 2};
    return DrivingYard::Solid("ramp", layer, middle, {12, 2, length}, {-degrees, 0, 0});
}

JumpingBoard& Board(Vector3 center, Vector3 size) {
    // The board is a trigger volume that the car passes through; a slope to drive on has to be
    // added separately.
    SceneObject& volume = DrivingYard::Solid("board", 2, center, size, {}, true);
    return volume.AddComponent<JumpingBoard>();
}

// Ignores the heading: 0 is upright, 180 is on the roof.
float TiltOf(const YardDriver& driver) { return Angle(driver.car->CarTransDummy()->Up(), Vector3::Up()); }

TEST(Jump, RampTakesTheCarUpAndTheRoadTakesItBack) {
    DrivingYard yard;
    // The slope rises about 6.8 m and ends near z = 38.8, so the car measured at z = 30 is still
    // on it.
    Ramp(GameConfig::LayerTrack, 20, 20, 20);
    YardDriver& driver = DrivingYard::Car({}, 0, allRounder);
    LaunchAt(driver, 90, {0, 0.01f, 0});
    while (driver.car->CarTransDummy()->Position().z < 30) Engine::RunFrame();
    EXPECT_NEAR(TiltOf(driver), 20, 0.5f);
    // The car's up direction is the slope's normal here, so the projection from the foot of the
    // ramp gives the height over its surface, not over the ground.
    float above = Dot(driver.car->CarTransDummy()->Position() - Vector3{0, 0, 20}, driver.car->CarTransDummy()->Up());
    EXPECT_NEAR(above, 0.01f, 0.03f) << "stands on the ramp";
    yard.Run(4);
    driver.Save("ramp");
    float flight = driver.FirstTime([](auto& now) { return now.state == CarRunningState::eInAir; });
    float landing = driver.TimeOf(CarRunningEventType::eCarLanding);
    EXPECT_GT(flight, 0);
    // Half a second between take-off and landing rules out a mere hop over the edge.
    EXPECT_GT(landing, flight + 0.5f);
    EXPECT_NEAR(driver.car->CarTransDummy()->Position().y, 0.01f, 0.002f);
    EXPECT_NEAR(TiltOf(driver), 0, 0.1f);
    EXPECT_GT(driver.car->CarSpeedKMH(), 80) << "drives on";
}

TEST(Jump, BoardPaysOutItsSpeedAndStartsTheJump) {
    DrivingYard yard;
    Ramp(GameConfig::LayerJumpBoard, 22, 12, 15);
    // The volume reaches from z = 20 to 34 and so encloses the slope, which runs from 22 to about
    // 33.6.
    JumpingBoard& board = Board({0, 3, 27}, {12, 8, 14});
    board.speedAccumTotal = 20;
    YardDriver& driver = DrivingYard::Car({}, 0, allRounder);
    LaunchAt(driver, 100, {0, 0.01f, 5});
    float entrySpeed = 0;
    // The speed is taken after each frame, so it ends up as that of the first frame inside the
    // volume.
    while (!driver.car->CarDataCurrentFrame().isInJumpingBoardRange)
        Engine::RunFrame(), entrySpeed = driver.car->CarSpeedKMH();
    while (driver.car->CarDataCurrentFrame().isInJumpingBoardRange) Engine::RunFrame();
    // The whole 20 km/h has been paid out by the time the car leaves the volume, where it is
    // already jumping.
    EXPECT_NEAR(driver.car->CarSpeedKMH(), entrySpeed + 20, 1.5f);
    EXPECT_TRUE(driver.car->DebugData().JumpCalcData.isJumping);
    yard.Run(5);
    driver.Save("board");
    EXPECT_GT(driver.TimeOf(CarRunningEventType::eEnterJumping), 0);
    EXPECT_GT(driver.TimeOf(CarRunningEventType::eLeaveJumping),
              driver.TimeOf(CarRunningEventType::eEnterJumping) + 0.5f);
    EXPECT_NEAR(driver.car->CarTransDummy()->Position().y, 0.01f, 0.002f);
    EXPECT_NEAR(TiltOf(driver), 0, 0.1f);
}

TEST(Jump, BankedCarRollsOverAndLandsOnItsWheels) {
    DrivingYard yard;
    // Placed far below the road where the car can't touch it; the test calls the jump itself.
    JumpingBoard& board = Board({0, -50, 0}, {1, 1, 1});
    // Equal limits leave a single rolling speed, so the roll doesn't vary between runs.
    board.rollingSpeedMin = 500, board.rollingSpeedMax = 500;
    YardDriver& driver = DrivingYard::Car({}, 0, allRounder);
    LaunchAt(driver, 100, {0, 0.5f, 0});
    // Banked by 45 degrees only after the run-up, then sent off at 9 m/s upward and 28 m/s, about
    // 100 km/h, forward.
    driver.car->SetCarTransform({0, 0.5f, 0}, Quaternion::Euler(0, 0, 45), true, true);
    driver.car->SetCarVelocity({0, 9, 28});
    board.ProcCommonJump(*driver.car);
    // Held by reference, because the loop below waits for isJumping to change in the car's own
    // data.
    const CarJumpCalcData& jump = driver.car->DebugData().JumpCalcData;
    ASSERT_EQ(jump.rollType, RollType::eRollByZAxis);
    // From 45 degrees the long way to upright is 360 - 45 = 315; one more turn makes 675.
    EXPECT_NEAR(jump.rollAngle, -675, 0.5f);  // upright the long way round, and once more
    float mostTilted = 0;
    // The time limit ends the loop even if the jump never does.
    while (jump.isJumping && driver.time < 5) {
        Engine::RunFrame();
        mostTilted = std::max(mostTilted, TiltOf(driver));
    }
    // Proves that the car really went over its roof; the checks at the end would also pass for one
    // that merely righted itself.
    EXPECT_GT(mostTilted, 170);
    yard.Run(1);
    driver.Save("roll");
    EXPECT_NEAR(TiltOf(driver), 0, 0.1f);
    EXPECT_NEAR(driver.car->CarTransDummy()->Position().y, 0.01f, 0.002f);
}

TEST(Jump, DriftingCarSpinsUntilItsNoseMeetsItsTravel) {
    DrivingYard yard;
    JumpingBoard& board = Board({0, -50, 0}, {1, 1, 1});
    board.rollingSpeedMin = 100, board.rollingSpeedMax = 150;
    YardDriver& driver = DrivingYard::Car({}, 0, allRounder);
    LaunchAt(driver, 110, {0, 0.01f, 0});
    // Steering with handbrake and throttle brings on the drift, which the assertion below needs
    // before a drifting jump makes sense.
    driver.script = [](YardDriver&) { return KeyState{.rightPressed = true, .handBraked = true, .throttled = true}; };
    yard.Run(0.6f);
    ASSERT_TRUE(driver.car->IsCarDrifting());
    // Adds to the velocity instead of replacing it, so the direction of the slide survives the
    // take-off.
    driver.car->SetCarVelocity(driver.car->CarVelocity() + Vector3::Up() * 5);
    driver.car->SetCarTransform(driver.car->CarTransDummy()->Position() + Vector3::Up(), {}, true, false);
    board.ProcDriftingJump(*driver.car);
    driver.script = Throttle;
    // Adds up the turn of each frame, since the angle between first and last heading can't exceed
    // 180 and the spin must pass 200.
    float turned = 0;
    Vector3 nose = driver.car->CarTransDummy()->Forward();
    while (driver.car->DebugData().JumpCalcData.isJumping && driver.time < 8) {
        Engine::RunFrame();
        turned += Angle(nose, driver.car->CarTransDummy()->Forward());
        nose = driver.car->CarTransDummy()->Forward();
    }
    driver.Save("spin");
    EXPECT_GT(turned, 200);
    // The spin ends where the nose points along the velocity, not after a fixed number of turns.
    EXPECT_LT(Angle(nose, driver.car->CarVelocity()), 1);
    EXPECT_FALSE(driver.car->DebugData().JumpCalcData.isJumping);
    EXPECT_GT(driver.car->CarSpeedKMH(), 90) << "also on the ground, where its nose still points back";
}

TEST(Jump, FenceStopsAFastCarBeforeItsOrigin) {
    DrivingYard yard;
    // The fence is 1 m thick around z = 60, so its near face stands at 59.5.
    DrivingYard::Solid("fence", GameConfig::LayerTrackFence, {0, 1, 60}, {40, 4, 1});
    YardDriver& driver = DrivingYard::Car({}, 0, allRounder);
    LaunchAt(driver, 180, {0, 0.01f, 0});
    yard.Run(3);
    driver.Save("fence");
    // At 180 km/h, 50 m/s, a car crosses 1 m in 0.02 s. Every recorded moment is checked, as the
    // last one alone would miss a car that went through and came back.
    for (const YardMoment& now : driver.trace) EXPECT_LT(now.position.z, 59.5f) << "at " << now.time << " s";
}

TEST(Jump, NoFenceHoldsACarInTheAir) {
    // Eight slanted fences, each in a yard of its own, as the contact depends on the angle.
    for (float yaw = 5; yaw <= 40; yaw += 5) {
        DrivingYard yard;
        DrivingYard::Solid("fence", GameConfig::LayerTrackFence, {0, 3, 60}, {60, 6, 1}, {0, yaw, 0});
        YardDriver& driver = DrivingYard::Car({}, 0, allRounder);
        // Starts 5 m up against a fence 6 m high, so the car hits it in the air, pushes on with
        // full throttle, and must still slide down to the ground.
        LaunchAt(driver, 100, {0, 5, 45});
        yard.Run(3);
        EXPECT_LT(driver.trace.back().position.y, 0.5f) << "a fence at " << yaw << " degrees";
    }
}

TEST(Jump, DeadZoneEndsAFall) {
    DrivingYard yard;
    // The zone lies between y = 19 and 21 and is 400 m long, so a car falling from 40 at 100 km/h
    // can't pass over its end.
    SceneObject& zone = DrivingYard::Solid("dead", GameConfig::LayerDeadZone, {0, 20, 100}, {40, 2, 400}, {}, true);
    zone.AddComponent<DeadZone>().rebornWaitTime = 3;
    YardDriver& driver = DrivingYard::Car({}, 0, allRounder);
    LaunchAt(driver, 100, {0, 40, 40});
    yard.Run(4);
    float death = driver.TimeOf(CarRunningEventType::eCarDead);
    EXPECT_GT(death, 1);
    EXPECT_EQ(driver.car->CollisionCalcData().hitDeadZone->rebornWaitTime, 3);
    // 21 is the upper face of the zone: the car stops where it first touches and doesn't sink
    // through.
    EXPECT_NEAR(driver.trace.back().position.y, 21, 0.1f) << "frozen where it died";
    // The car is put back below the zone before it is revived, so it doesn't die again at once.
    // The throttle script then drives it off.
    driver.car->ResetPhysicState({0, 1, 0}, {});
    driver.car->SetCarReborn();
    yard.Run(3);
    EXPECT_GT(driver.car->CarSpeedKMH(), 50);
    EXPECT_NEAR(driver.trace.back().position.y, 0.01f, 0.002f);
}

}  // namespace
