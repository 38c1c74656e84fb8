#include <gtest/gtest.h>

#include "engine/physics/Physics.h"
#include "tests/DrivingYard.h"

namespace {

/// A car without a tuning of its own, with three levels of 2 s and one nitro level.
void TextBook(CarDynamicSystem& car) {
    car.StructureData() = {}, car.FakeDriftExtData() = {}, car.NitroData() = {}, car.TurboData() = {};
    car.SpeedCurveData().speedLevels = {{.startSpeedKMH = 0, .topSpeedKMH = 60, .accerTimeLength = 2},
                                        {.startSpeedKMH = 60, .topSpeedKMH = 120, .accerTimeLength = 2},
                                        {.startSpeedKMH = 120, .topSpeedKMH = 180, .accerTimeLength = 2}};
    car.NitroData().nitroEjectLevels = {{.topSpeedKMH = 220, .timeToTopSpeed = 4}};
}

YardDriver& TextBookCar() { return DrivingYard::Car({}, 0, {"10003", false}, TextBook); }
YardDriver& AllRounder() { return DrivingYard::Car({}, 0, allRounder); }
struct Model {
    const char* name;
    YardDriver& (*make)();
};
const Model models[] = {{"text-book", TextBookCar}, {"all-rounder", AllRounder}};

/// Keys by time: each entry holds from its time on.
YardDriver::Script Keys(std::vector<std::pair<float, KeyState>> plan) {
    return [plan = std::move(plan)](YardDriver& driver) {
        KeyState held;
        for (auto& [from, keys] : plan)
            if (driver.time >= from - 1e-4f) held = keys;
        return held;
    };
}

/// Puts a car on the road at some speed, as if it had driven there.
void Launch(YardDriver& driver, float kmh) {
    driver.script = Keys({{0, {.throttled = true}}});
    while (driver.car->CarSpeedKMH() < kmh && driver.time < 60) Engine::RunFrame();
    driver.trace.clear();
    driver.time = 0;
}

float Heading(const YardMoment& moment) { return SignedAngle(Vector3::Forward(), moment.forward, Vector3::Up()); }
float Travel(const YardMoment& moment) { return SignedAngle(Vector3::Forward(), moment.velocity, Vector3::Up()); }

/// Within 2 %, or the smallest step that a frame can make.
void ExpectNear(float value, float wanted, const char* model, const char* what, float frame = 0.02f) {
    EXPECT_NEAR(value, wanted, std::max(std::fabs(wanted) * 0.02f, frame)) << model << ": " << what;
}

TEST(Driving, GainsSpeedAsTuned) {
    const std::vector<float> kmh[] = {{11.9f, 38.4f, 60.3f, 60.8f, 87.3f, 113.7f, 118.2f, 136.2f, 162.6f, 180.0f},
                                      {15.7f, 49.6f, 69.9f, 91.3f, 110.3f, 122.5f, 136.9f, 151.2f, 160.5f, 166.9f}};
    const std::vector<float> metres[] = {{1, 8, 22, 39, 59, 87, 120, 155, 196, 245},
                                         {1, 11, 27, 50, 78, 110, 146, 186, 230, 276}};
    const std::vector<float> shifts[] = {{2.85f, 6.27f}, {2.33f, 4.90f, 8.63f}};
    const float topSpeed[] = {180, 200}, topTime[] = {9.67f, 15.1f};
    for (int m = 0; m < 2; ++m) {
        DrivingYard yard;
        YardDriver& driver = models[m].make();
        driver.script = Keys({{0, {.throttled = true}}});
        yard.Run(16);
        for (size_t i = 0; i < 10; ++i) {
            ExpectNear(driver.At(float(i + 1)).speedKMH, kmh[m][i], models[m].name, "km/h after some seconds");
            ExpectNear(driver.At(float(i + 1)).position.z, metres[m][i], models[m].name, "metres after some seconds",
                       0.5f);
        }
        float last = 0;
        for (float when : shifts[m]) {
            last = driver.TimeOf(CarRunningEventType::eCarShiftSpeedLevel, last);
            ExpectNear(last, when, models[m].name, "level change");
        }
        float top = driver.FirstTime([&](auto& now) { return now.speedKMH >= topSpeed[m] - 0.01f; });
        ExpectNear(top, topTime[m], models[m].name, "top speed", 0.05f);
        ExpectNear(driver.trace.back().speedKMH, topSpeed[m], models[m].name, "km/h at the top");
        EXPECT_NEAR(driver.trace.back().position.x, 0, 0.01f);
    }
}

TEST(Driving, BrakesRollsOutAndReverses) {
    const float brakeTime[] = {2.80f, 2.73f}, brakeWay[] = {45.5f, 46.8f}, reverseTime[] = {1.50f, 1.17f};
    const float rollTime[] = {30.4f, 30.1f}, rollWay[] = {452, 444};
    for (int m = 0; m < 2; ++m) {
        DrivingYard yard;
        YardDriver& driver = models[m].make();
        Launch(driver, 100);
        float start = driver.car->CarTransDummy()->Position().z;
        driver.script = Keys({{0, {.braked = true}}});
        yard.Run(10);
        float stop = driver.FirstTime([](auto& now) { return now.velocity.z <= 0.01f; });
        ExpectNear(stop, brakeTime[m], models[m].name, "s to brake from 100", 0.035f);
        ExpectNear(driver.At(stop).position.z - start, brakeWay[m], models[m].name, "m to brake from 100");
        float back = driver.FirstTime([](auto& now) { return now.velocity.z < 0 && now.speedKMH > 39.9f; });
        ExpectNear(back - stop, reverseTime[m], models[m].name, "s to reverse at 40", 0.035f);
        ExpectNear(driver.trace.back().speedKMH, 40, models[m].name, "km/h backwards");
        driver.car->SetCarVelocity({0, 0, 25});  // rammed from behind
        yard.Run(0.3f);
        EXPECT_GT(driver.trace.back().velocity.z, 15) << models[m].name;
    }
    for (int m = 0; m < 2; ++m) {
        DrivingYard yard;
        YardDriver& driver = models[m].make();
        Launch(driver, 100);
        float start = driver.car->CarTransDummy()->Position().z;
        driver.script = Keys({});
        yard.Run(40);
        float stop = driver.FirstTime([](auto& now) { return now.speedKMH <= 0.01f; });
        ExpectNear(stop, rollTime[m], models[m].name, "s to roll out from 100");
        ExpectNear(driver.trace.back().position.z - start, rollWay[m], models[m].name, "m to roll out from 100");
    }
}

/// Its highest level has just come in, and pulls less than the slope.
TEST(Driving, GetsAwayUphillAfterSomethingStoppedIt) {
    DrivingYard yard;
    DrivingYard::Solid("hill", GameConfig::LayerTrack, {0, 200, 0}, {100, 2, 1000}, {-14, 0, 0});
    YardDriver& driver = AllRounder();
    Launch(driver, 160);
    yard.Run(0.1f);
    RayHit hill;
    ASSERT_TRUE(Physics::RayCast({0, 300, 0}, -Vector3::Up(), 200, LayerBit(GameConfig::LayerTrack), hill));
    driver.car->SetCarTransform(hill.point, Quaternion::Euler(-14, 0, 0), true, true);
    driver.car->SetCarVelocity({});
    yard.Run(5);
    EXPECT_GT(driver.trace.back().speedKMH, 60);
}

TEST(Driving, NitroPushesPastTheTopSpeedAndFadesAway) {
    const float topSpeed[] = {180, 200}, nitroSpeed[] = {220, 240}, reached[] = {0.50f, 1.02f}, lasts[] = {10, 5};
    for (int m = 0; m < 2; ++m) {
        DrivingYard yard;
        YardDriver& driver = models[m].make();
        Launch(driver, topSpeed[m] - 0.01f);
        driver.script = Keys({{0, {.throttled = true, .nitroed = true}}, {1.0f / 60, {.throttled = true}}});
        yard.Run(14);
        float begin = driver.TimeOf(CarRunningEventType::eEnterNitroEjecting),
              end = driver.TimeOf(CarRunningEventType::eLeaveNitroEjecting);
        ExpectNear(driver.FirstTime([&](auto& now) { return now.speedKMH >= nitroSpeed[m] - 0.1f; }) - begin,
                   reached[m], models[m].name, "s to nitro speed", 0.035f);
        ExpectNear(end - begin, lasts[m], models[m].name, "s of nitro");
        ExpectNear(driver.FirstTime([&](auto& now) { return now.speedKMH <= topSpeed[m] + 0.1f; }, end) - end, 2,
                   models[m].name, "s back to the top speed", 0.05f);
    }
    DrivingYard yard;  // held, the second level follows
    YardDriver& driver = AllRounder();
    Launch(driver, 199.99f);
    driver.script = Keys({{0, {.throttled = true, .nitroed = true}}});
    yard.Run(6);
    float begin = driver.TimeOf(CarRunningEventType::eEnterNitroEjecting);
    ExpectNear(driver.TimeOf(CarRunningEventType::eEnterNitroEjectingLv2) - begin, 0.83f, "all-rounder", "s to level 2",
               0.035f);
    ExpectNear(driver.TimeOf(CarRunningEventType::eLeaveNitroEjecting) - begin, 3.45f, "all-rounder",
               "s until the bottle is empty", 0.035f);
    ExpectNear(driver.FirstTime([](auto& now) { return now.speedKMH > 259.9f; }) > 0, 1, "all-rounder", "260 km/h");
}

TEST(Driving, TurnsAsTuned) {
    const float half[] = {17, 30}, whole[] = {71, 72};
    const float topSpeed[] = {180, 200}, lockSpeed[] = {150, 165}, lockAngle[] = {10, 4.6f};
    for (int m = 0; m < 2; ++m) {
        DrivingYard yard;
        YardDriver& driver = models[m].make();
        Launch(driver, 100);
        driver.script = Keys({{0, {.rightPressed = true, .throttled = true}}});
        yard.Run(1.1f);
        ExpectNear(Heading(driver.At(0.5f)), half[m], models[m].name, "heading after 0.5 s", 1);
        ExpectNear(Heading(driver.At(1)), whole[m], models[m].name, "heading after 1 s", 1.5f);
    }
    for (int m = 0; m < 2; ++m) {
        DrivingYard yard;
        YardDriver& driver = models[m].make();
        Launch(driver, topSpeed[m] - 0.01f);
        driver.script = Keys({{0, {.rightPressed = true, .throttled = true}}});
        yard.Run(30);
        ExpectNear(driver.trace.back().speedKMH, lockSpeed[m], models[m].name, "km/h at full lock");
        ExpectNear(driver.trace.back().steering, lockAngle[m], models[m].name, "degrees at full lock", 0.1f);
    }
}

TEST(Driving, DriftsAsTuned) {
    struct Phase {
        float kmh, heading, travel, angle;
    };
    const Phase swung[] = {{130, 60, 25, 35}, {130, 94, 59, 35}}, held[] = {{120, 70, 50, 20}, {120, 107, 87, 20}};
    const float ends[] = {0.37f, 0.40f}, endHeading[] = {65, 96}, endSpeed[] = {121, 124};
    for (int m = 0; m < 2; ++m) {
        DrivingYard yard;
        YardDriver& driver = models[m].make();
        Launch(driver, 150);
        driver.script = Keys({{0, {.rightPressed = true, .handBraked = true, .throttled = true}},
                              {1, {.rightPressed = true, .throttled = true}},
                              {1.5f, {.throttled = true}}});
        yard.Run(4);
        driver.Save(std::string("drift-") + models[m].name);
        auto expect = [&](float when, const Phase& wanted) {
            const YardMoment& now = driver.At(when);
            ExpectNear(now.speedKMH, wanted.kmh, models[m].name, "km/h in the drift");
            ExpectNear(Heading(now), wanted.heading, models[m].name, "heading in the drift", 3);
            ExpectNear(Travel(now), wanted.travel, models[m].name, "travel in the drift", 3);
            ExpectNear(now.steering, wanted.angle, models[m].name, "drift angle", 0.5f);
        };
        expect(1, swung[m]);
        expect(1.5f, held[m]);
        float end = driver.TimeOf(CarRunningEventType::eLeaveDrifting);
        ExpectNear(end - 1.5f, ends[m], models[m].name, "s until the drift ends", 0.035f);
        ExpectNear(Heading(driver.At(end + 0.02f)), endHeading[m], models[m].name, "heading after the drift", 3);
        ExpectNear(driver.At(end).speedKMH, endSpeed[m], models[m].name, "km/h after the drift");
    }
}

TEST(Driving, NitroPullsADriftStraight) {
    DrivingYard yard;
    YardDriver& driver = AllRounder();
    Launch(driver, 150);
    KeyState drift{.rightPressed = true, .handBraked = true, .throttled = true};
    driver.script = Keys(
        {{0, drift}, {0.8f, {.handBraked = false, .throttled = true, .nitroed = true}}, {0.9f, {.throttled = true}}});
    yard.Run(3);
    driver.Save("nitro-out-of-drift");
    float end = driver.TimeOf(CarRunningEventType::eLeaveDrifting);
    EXPECT_NEAR(end, 0.82f, 0.04f);
    EXPECT_GT(Angle(driver.At(end).forward, driver.At(end).velocity), 25);
    EXPECT_LT(Angle(driver.At(end + 0.35f).forward, driver.At(end + 0.35f).velocity), 0.5f)
        << "travel has come round to the nose";
    EXPECT_GT(driver.At(end + 1).speedKMH, driver.At(end).speedKMH + 15);
    for (size_t i = 1; i < driver.trace.size(); ++i)
        EXPECT_LT(Angle(driver.trace[i].velocity, driver.trace[i - 1].velocity), 4) << "at " << driver.trace[i].time;
}

TEST(Driving, TurboComesFromDrifting) {
    const float usable[] = {10, 2.07f}, lasts[] = {5, 2.5f};
    for (int m = 0; m < 2; ++m) {
        DrivingYard yard;
        YardDriver& driver = models[m].make();
        Launch(driver, 150);
        driver.script = [&](YardDriver& self) -> KeyState {
            if (self.TimeOf(CarRunningEventType::eCarTurboEnableUse) > 0)
                return {.throttled = true, .turboPressed = true};
            return {.rightPressed = true, .handBraked = self.time < 1, .throttled = true};
        };
        yard.Run(20);
        float ready = driver.TimeOf(CarRunningEventType::eCarTurboEnableUse);
        ExpectNear(ready, usable[m], models[m].name, "s until turbo can be used", 0.05f);
        float begin = driver.TimeOf(CarRunningEventType::eEnterTurbo),
              end = driver.TimeOf(CarRunningEventType::eLeaveTurbo);
        ExpectNear(end - begin, lasts[m], models[m].name, "s of turbo", 0.035f);
    }
}

TEST(Driving, TellsWhatItDoesInOrder) {
    DrivingYard yard;
    YardDriver& driver = AllRounder();
    Launch(driver, 150);
    driver.script = Keys({{0, {.rightPressed = true, .handBraked = true, .throttled = true}},
                          {1, {.throttled = true, .nitroed = true}},
                          {2.5f, {.braked = true}}});
    yard.Run(3);
    std::vector<int> told;
    for (const YardMoment& now : driver.trace)
        for (CarRunningEventType event : now.events)
            if (event < CarRunningEventType::eEnterJumping) told.push_back(int(event));
    EXPECT_EQ(told, (std::vector{0, 1, 2, 3, 4}));
    float first = driver.TimeOf(CarRunningEventType::eEnterNitroEjecting);
    EXPECT_GE(driver.TimeOf(CarRunningEventType::eEnterNitroEjectingLv2), first + 0.8f);
}

TEST(Driving, KnowsWhereItWasHit) {
    DrivingYard yard;
    CarDynamicSystem& car = *DrivingYard::Car({10, 0, 0}, 90, allRounder).car;
    struct HitCase {
        Vector3 point;
        int single, all;
    };  // shares of the half sizes, from the middle of the body
    const HitCase cases[] = {
        {{0, 0, 0.6f}, eHitFront, eHitFront},
        {{0.6f, 0, 0.6f}, eHitRight, eHitRight},
        {{-0.5f, 0, 0}, eHitLeft, eHitLeft},
        {{0.1f, 0.7f, -0.9f}, eHitTop, eHitTop | eHitBack},
        {{0.1f, 0.1f, 0.1f}, eHitPartNone, eHitPartNone},
    };
    const Bounds& body = car.CarCollider()->LocalBounds();
    for (const HitCase& hit : cases) {
        Vector3 point = car.CarCollider()->Place().PointToWorld(body.Center() + Scale(hit.point, body.HalfSize()));
        EXPECT_EQ(CarDynamicSystem::GetHitPartType(car, point, true), hit.single);
        EXPECT_EQ(CarDynamicSystem::GetHitPartType(car, point, false), hit.all);
    }
    const std::pair<float, int> levels[] = {{5, 0}, {30, 0}, {31, 1}, {90.1f, 2}, {1e9f, 2}};
    for (auto [difference, level] : levels) EXPECT_EQ(car.CalcCarHitLevel(difference), level) << difference;
    car.CollisionData().hitLevels.clear();
    EXPECT_EQ(car.CalcCarHitLevel(50), -1);
}

/// What a player feels: the nimble one leaves first and holds the tight oval, the heavy one wins the long straight.
TEST(Driving, EachCarHasItsCharacter) {
    struct Figures {
        float to100, topSpeed, kilometre, tightLap, wideLap, worst;
    };
    auto measure = [](const YardModel& model) {
        Figures figures{};
        {
            DrivingYard yard;
            YardDriver& driver = DrivingYard::Car({}, 0, model);
            driver.script = Keys({{0, {.throttled = true}}});
            yard.Run(45);
            figures.to100 = driver.FirstTime([](auto& now) { return now.speedKMH >= 100; });
            figures.kilometre = driver.FirstTime([](auto& now) { return now.position.z >= 1500; });
            figures.topSpeed = driver.trace.back().speedKMH;
        }
        for (float radius : {40.0f, 100.0f}) {
            DrivingYard yard;
            YardDriver& driver = DrivingYard::Car({}, 0, model);
            Oval oval{radius};
            driver.script = oval.Driver();
            yard.Run(90);
            float way = 0, start = 0;
            for (size_t i = 1; i < driver.trace.size(); ++i) {
                way += Distance(driver.trace[i].position, driver.trace[i - 1].position);
                if (driver.trace[i].time < 30) start = way;
                figures.worst = std::max(figures.worst, oval.Deviation(driver.trace[i].position));
            }
            (radius < 50 ? figures.tightLap : figures.wideLap) = oval.Length() / (way - start) * 60;
        }
        std::printf("%s: 100 km/h in %.2f s, 1.5 km in %.2f s, %.0f km/h, laps of %.2f and %.2f s, %.2f m off\n",
                    model.name, figures.to100, figures.kilometre, figures.topSpeed, figures.tightLap, figures.wideLap,
                    figures.worst);
        return figures;
    };
    Figures light = measure({"10001"}), middle = measure({"10003"}), strong = measure({"10009"});
    EXPECT_LT(light.to100, middle.to100);
    EXPECT_LT(middle.to100, strong.to100);
    EXPECT_GT(strong.topSpeed, middle.topSpeed);
    EXPECT_GT(middle.topSpeed, light.topSpeed);
    EXPECT_LT(strong.kilometre, light.kilometre);
    EXPECT_LT(light.tightLap, middle.tightLap);
    EXPECT_LT(middle.tightLap, strong.tightLap);
    for (const Figures& car : {light, middle, strong}) EXPECT_LT(car.worst, 4) << "a road of 12 m must do";
}

TEST(Driving, KeepsToItsLaneForTenLapsAtAnyFrameRate) {
    for (int framesPerStep : {1, 2, 3}) {
        for (float radius : {40.0f, 60.0f, 100.0f}) {
            DrivingYard yard;
            YardDriver& driver = AllRounder();
            Oval oval{radius};
            driver.script = oval.Driver();
            driver.framesPerStep = framesPerStep;
            yard.Run(10 * oval.Length() / 40);
            float worst = 0, highest = 0, way = 0, roughest = 0;
            for (size_t i = 2; i < driver.trace.size(); ++i) {
                const YardMoment &now = driver.trace[i], &before = driver.trace[i - 1];
                worst = std::max(worst, oval.Deviation(now.position));
                highest = std::max(highest, std::fabs(now.position.y - 0.01f));
                way += Distance(now.position, before.position);
                if (now.time > 1)
                    roughest = std::max(roughest, Angle(now.position - before.position,
                                                        before.position - driver.trace[i - 2].position));
            }
            driver.Save("oval-" + std::to_string(int(radius)) + "-" + std::to_string(60 / framesPerStep));
            std::printf("R %3.0f, %d fps: %.1f laps, %.2f m off, %.2f degrees per step\n", radius, 60 / framesPerStep,
                        way / oval.Length(), worst, roughest);
            EXPECT_GT(way / oval.Length(), 10) << "laps, radius " << radius;
            EXPECT_LT(worst, framesPerStep == 1 ? 1.5f : 4)
                << "m off the middle, radius " << radius << ", frames per step " << framesPerStep;
            EXPECT_LT(highest, 0.001f);
        }
    }
}

/// Everything that tables, servers and other players can get wrong. The car must drive on, and no pose may break.
TEST(Driving, SurvivesBrokenFiguresAndStates) {
    const float nan = std::nanf("");
    const std::pair<const char*, std::function<void(YardDriver&)>> cases[] = {
        {"no times",
         [](YardDriver& d) {
             d.car->ThrottleData().throttleTime = d.car->BrakeData().brakeTime = d.car->BrakeData().handbrakeTime =
                 d.car->ThrottleData().throttleReleaseTime = 0;
             d.car->NitroData().nitroEjectLevels[0].timeToTopSpeed = 0;
             d.car->SpeedCurveData().speedLevels[1].accerTimeLength = 0;
             d.car->InitNitro(), d.car->InitCarSpeedCurve();
         }},
        {"times below zero",
         [](YardDriver& d) {
             d.car->NitroData().nitroEjectLevels[0].timeToTopSpeed = -0.001f;
             for (auto& level : d.car->SpeedCurveData().speedLevels)
                 level.accerTimeLength -= level.startSpeedKMH > 0 ? 100 : 0;
             d.car->SpeedCurveData().gearShiftTime = -0.001f;
             d.car->InitNitro(), d.car->InitCarSpeedCurve();
         }},
        {"levels without figures",
         [](YardDriver& d) {
             d.car->SpeedCurveData().speedLevels.resize(64);
             d.car->InitCarSpeedCurve();
         }},
        {"fewer levels than before",
         [](YardDriver& d) {
             d.car->SpeedCurveData().speedLevels.resize(1);
             d.car->SteeringData().steeringAngleLevels.clear();
             d.car->NitroData().nitroEjectLevels.clear();
             d.car->InitCarSpeedCurve();
         }},
        {"a place and speed that are none",
         [=](YardDriver& d) {
             d.car->SetCarTransform({nan, 0, 0}, {0, 0, 0, 0}, true, true);
             d.car->SetCarVelocity({0, nan, 0});
             d.car->CarDataCurrentFrame().velocity = {nan, nan, nan};
             d.car->CarDataCurrentFrame().speed = INFINITY;
         }},
        {"a roll without time",
         [](YardDriver& d) {
             CarJumpCalcData& jump = d.car->DebugData().JumpCalcData;
             jump.isJumping = true, jump.isRollOver = false, jump.rollType = RollType::eRollByZAxis;
             jump.rollAngle = 720, jump.rollTime = 0;
         }},
        {"a roll that is no number",
         [=](YardDriver& d) {
             CarJumpCalcData& jump = d.car->DebugData().JumpCalcData;
             jump.isJumping = true, jump.isRollOver = false, jump.rollType = RollType::eRollByZAxis;
             jump.rollAngle = nan, jump.rollTime = 1;
         }},
        {"frames without length",
         [=](YardDriver& d) {
             for (float dt : {0.0f, -1.0f, nan, 1e9f}) d.car->UpdateCarPhysic(dt), d.car->ProcessRenderFrameUpdate(dt);
         }},
    };
    for (auto& [name, breakIt] : cases) {
        DrivingYard yard;
        YardDriver& driver = AllRounder();
        Launch(driver, 80);
        breakIt(driver);
        driver.script = [](YardDriver& self) {
            int phase = int(self.time * 2);
            return KeyState{.leftPressed = phase % 5 == 1,
                            .rightPressed = phase % 5 == 3,
                            .braked = phase % 7 == 6,
                            .handBraked = phase % 11 == 3,
                            .throttled = true,
                            .nitroed = phase % 3 == 0,
                            .turboPressed = true};
        };
        yard.Run(20);
        driver.script = Keys({{0, {.throttled = true}}});
        yard.Run(10);
        for (const YardMoment& now : driver.trace) {
            ASSERT_TRUE(now.position.IsFinite() && now.forward.IsFinite() && now.velocity.IsFinite())
                << name << " at " << now.time;
            ASSERT_LT(now.speedKMH, 400) << name << " at " << now.time;
            ASSERT_LT(std::fabs(now.position.y), 2) << name << " at " << now.time;
        }
        EXPECT_GT(driver.car->CarSpeedKMH(), 40) << name;
    }
}

}  // namespace
