// After every test each single manager goes, so that the next one in this process starts like the program does.
#include <gtest/gtest.h>

#include "game/core/Singleton.h"
#include "game/garage/GarageSystem.h"

namespace {

struct Afresh : testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override {
        DestroyAllSingletons();
        GarageSystem::CarType = GarageSystem::CurShowCarIndex = 0;
    }
};

/// Before the first test.
const bool isHeard = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new Afresh);
    return true;
}();

}  // namespace
