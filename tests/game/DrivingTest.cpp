#include <gtest/gtest.h>

#include "tests/DrivingYard.h"

namespace {

/// Constructor defaults, three levels of 2 s, one nitro level.
void TextBook(CarDynamicSystem& car) {
    car.SpeedCurveData().speedLevels = {{.startSpeedKMH = 0, .topSpeedKMH = 60, .accerTimeLength = 2},
                                        {.startSpeedKMH = 60, .topSpeedKMH = 120, .accerTimeLength = 2},
                                        {.startSpeedKMH = 120, .topSpeedKMH = 180, .accerTimeLength = 2}};
    car.NitroData().nitroEjectLevels = {{.topSpeedKMH = 220, .timeToTopSpeed = 4}};
}

KeyState Throttle(YardDriver&) { return {.throttled = true}; }

struct SpeedCase {
    const char* name;
    std::function<YardDriver&()> make;
    std::vector<float> kmh, metres;  ///< after 1, 2, 3 .. s
};

TEST(Driving, GainsSpeedAsTuned) {
    const SpeedCase cases[] = {
        {"text-book", []() -> YardDriver& { return DrivingYard::Car({}, 0, TextBook); },
         {11.9f, 38.4f, 60.3f, 60.8f, 87.3f, 113.7f, 118.2f, 136.2f, 162.6f, 180.0f}, {1, 8, 22, 39, 59, 87, 120, 155, 196, 245}},
        {"all-rounder", []() -> YardDriver& { return DrivingYard::Car({}, 0, allRounder); },
         {15.7f, 49.6f, 69.9f, 91.3f, 110.3f, 122.5f, 136.9f, 151.2f, 160.5f, 166.9f}, {1, 11, 27, 50, 78, 110, 146, 186, 230, 276}},
    };
    for (const SpeedCase& test : cases) {
        DrivingYard yard;
        YardDriver& driver = test.make();
        driver.script = Throttle;
        yard.Run(10.1f);
        for (size_t i = 0; i < test.kmh.size(); ++i) {
            const YardMoment& now = driver.At(float(i + 1));
            EXPECT_NEAR(now.speedKMH, test.kmh[i], test.kmh[i] * 0.02f) << test.name << " after " << i + 1 << " s";
            EXPECT_NEAR(now.position.z, test.metres[i], test.metres[i] * 0.02f + 0.5f) << test.name << " after " << i + 1 << " s";
        }
        EXPECT_NEAR(driver.trace.back().position.x, 0, 0.01f);
    }
}

}  // namespace
