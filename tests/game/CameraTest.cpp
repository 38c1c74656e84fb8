// The race camera on a real drive: a car in the yard, a race controller that lets the camera run, and camera effects
// from rows made here.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "engine/render/Camera.h"
#include "game/cars/BaseCar.h"
#include "game/core/TimeManager.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/render/CameraEffectMgr.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "tests/DrivingYard.h"

// Drives a car on a test yard and checks where the follow camera stands, how far it turns and what
// the effects do to its view. The constructor builds a race controller and one scene object that
// carries the camera, its follower and the effect manager, all tied to the yard's car. Frames()
// hands the car's state to the effects and then runs an engine frame, so a test moves both on
// together. Table rows have to be in ExcelData before InitData(). The tables are reached through a
// singleton, so the destructor empties them, or their rows would still be there for the next test.
class CameraTest : public testing::Test {
protected:
    CameraTest() {
        SceneObject::Create("GameConfig")->AddComponent<GameConfig>();
        driver = &DrivingYard::Car({0, 0, 0}, 0, allRounder);
        race = RaceMode::instance()->CreateRaceController(RaceType::eSingleRace);  // the one of earlier races
        // One test ends with the race paused at half speed, and both are undone here before the
        // camera relies on them.
        race->SetRacePlaySpeedScale(1);
        race->ResumeRace();
        race->traceCameraObj = SceneObject::Create("TraceCamera");
        race->traceCameraObj->AddComponent<Camera>();
        camera = &race->traceCameraObj->AddComponent<SmoothFollowCamera>();
        effects = &race->traceCameraObj->AddComponent<CameraEffectMgr>();
        car = &driver->Owner().AddComponent<BaseCar>();
        car->SetEnabled(false);  // the yard's driver steps the car
        camera->target = &driver->Place();
    }
    ~CameraTest() override {
        RaceMode::instance()->DestroyRaceController();
        ExcelData& tables = *ExcelData::Instance();
        tables.cameraEffectDataDic.Clear(), tables.cameraFOVDataDic.Clear(), tables.cameraDistDataDic.Clear();
        tables.cameraTriggerRangeDataDic.Clear(), tables.cameraTriggerStatuDataDic.Clear();
    }
    // The effects come first, so that what they give the camera is already there when the frame
    // runs.
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            effects->UpdateCameraEffect(*car, *driver->car, *camera);
            Engine::RunFrame();
        }
    }
    /// Degrees by which the view is turned against the car.
    float Swing() const {
        // Both directions are laid flat on the ground first, so neither the tilt of the camera nor
        // a slope counts. The angle runs from car to view, so a view that lags in a right-hand
        // curve gives a negative one.
        Vector3 up = Vector3::Up();
        return SignedAngle(ProjectOnPlane(driver->Place().Forward(), up), ProjectOnPlane(camera->Place().Forward(), up),
                           up);
    }
    CarDynamicSystem& Physics() { return *driver->car; }

    // Declared first, so it stands before the constructor's body puts a car on it, and goes last.
    DrivingYard yard;
    YardDriver* driver;
    std::shared_ptr<RaceBase> race;
    SmoothFollowCamera* camera;
    CameraEffectMgr* effects;
    BaseCar* car;
};

TEST_F(CameraTest, FollowsSwingsAndFreezes) {
    camera->Init();
    driver->script = [](YardDriver& d) { return KeyState{.rightPressed = d.time > 3, .throttled = true}; };
    // At 60 frames a second these are the three seconds before the script steers.
    for (int i = 0; i < 180; ++i) {
        Frames(1);
        // The offset is in world axes. That fits as long as the car still drives straight along z.
        Vector3 lookAt = driver->Place().Position() + Vector3{0, 1, 1};
        ASSERT_NEAR(Distance(camera->Place().Position(), lookAt), 6, 0.01f) << "frame " << i;
    }
    EXPECT_NEAR(Swing(), 0, 0.1f);
    Frames(30);  // half a second at 15 degrees a second: the view lags behind the curve
    EXPECT_NEAR(Swing(), -7.5f, 0.6f);
    // Twenty frames at half speed add 15 * 1/3 * 0.5 = 2.5 degrees to the 7.5 there were.
    race->SetRacePlaySpeedScale(0.5f);
    Frames(20);
    EXPECT_NEAR(Swing(), -10, 0.6f);
    race->PauseRace();
    Vector3 frozen = camera->Place().Position();
    Frames(10);
    // Exactly zero: even a remainder of smoothing would show that the camera still runs.
    EXPECT_EQ(Distance(camera->Place().Position(), frozen), 0);
}

TEST_F(CameraTest, ViewsGoRound) {
    ExcelData::Instance()->cameraEffectDataDic.Add(1, {});
    ExcelData::Instance()->cameraEffectDataDic.Find(1)->m_cameraGroup = 3;
    effects->InitData();
    Frames(1);
    std::vector<int> seen;
    // Views count from 1 to the group number 3, and 0, -1 and 7 all end on view 1.
    for (int index : {0, -1, 7, 1}) camera->SetCurrentCameraIdx(index), seen.push_back(camera->CurrentCameraIdx());
    for (int i = 0; i < 3; ++i) camera->NeedSwitchCamera(), seen.push_back(camera->CurrentCameraIdx());
    EXPECT_THAT(seen, testing::ElementsAre(1, 1, 1, 1, 2, 3, 1));
}

TEST_F(CameraTest, HitsShakeAndDieAway) {
    auto& shake = camera->publicParam.cameraShakeParam;
    shake.posShake.enableCameraPositionShake = shake.rotShake.enableCameraRotationShake = true;
    camera->Init();
    Frames(2);
    // As the collision code does it; a sideways loss of 28 m/s is more than the strongest shake.
    Physics().CollisionCalcData().camShakeAction(200, ShakeType::eFull, {28, 0, 0});
    float low = 0, high = 0, away = 0;
    for (int i = 0; i < 150; ++i) {
        Frames(1);
        low = std::min(low, Swing()), high = std::max(high, Swing());
        // This is how far the camera strays from the 6 m at which it rests behind the look-at
        // point, in either direction.
        away = std::max(
            away, std::fabs(Distance(camera->Place().Position(), driver->Place().Position() + Vector3{0, 1, 1}) - 6));
    }
    EXPECT_NEAR(low, -4, 1.1f);  // half of 10 degrees, within the degree at which it turns round
    EXPECT_GT(high, 1);
    EXPECT_GT(away, 0.05f);
    EXPECT_LE(away, 0.5f);
    // After 150 frames, two and a half seconds, the shake has to be gone.
    EXPECT_NEAR(Swing(), 0, 0.1f);
}

TEST_F(CameraTest, CloseUpLastsRealTime) {
    TimeManager::DefaultFixedDeltaTime = 1.0f / 60;
    camera->Init();
    Frames(2);
    YardDriver& other = DrivingYard::Car({1, 0, 6}, 0, allRounder);
    // In slow motion one second of game time would take 300 frames. The close-up must be over
    // after about 60, as it counts real time.
    Time::SetScale(0.2f);
    Time::SetFixedStep(0.01f);
    camera->StartCollision(&other.Place(), 1, 0.5f);
    Frames(20);
    EXPECT_GT(camera->Place().Position().y, driver->Place().Position().y + 3);
    Frames(36);
    // 56 frames have passed, a little less than the one second asked for; with the next 8 it is
    // exceeded.
    EXPECT_FLOAT_EQ(Time::Scale(), 0.2f);
    Frames(8);
    EXPECT_FLOAT_EQ(Time::Scale(), 1);
    EXPECT_FLOAT_EQ(Time::FixedStep(), 1.0f / 60);

    camera->StartCollision(&other.Place(), 5, 1);  // it also ends with the other car
    other.Owner().DestroyAtOnce();
    // Slowed again, so that a scale of 1 shows that the close-up ended, long before its 5 seconds.
    Time::SetScale(0.2f);
    Frames(2);
    EXPECT_FLOAT_EQ(Time::Scale(), 1);
}

/// A view that widens from 100 to 200 km/h, and a stronger row under nitro.
TEST_F(CameraTest, EffectsFollowSpeedAndPriority) {
    ExcelData& tables = *ExcelData::Instance();
    // Returns a reference into the table, so a row is filled in before another is added to the
    // same table.
    auto row = [](auto& table, int id) -> auto& {
        table.Add(id, {});
        return *table.Find(id);
    };
    auto& range = row(tables.cameraTriggerRangeDataDic, 1);
    range.m_rangeCondType = 201, range.m_rangeValueMin = 100, range.m_rangeValueMax = 200;
    auto& nitro = row(tables.cameraTriggerStatuDataDic, 1);
    nitro.m_statusType = 4, nitro.m_statusEnter = true;
    auto& noNitro = row(tables.cameraTriggerStatuDataDic, 2);
    noNitro.m_statusType = 4, noNitro.m_statusEnter = false;
    auto& wide = row(tables.cameraFOVDataDic, 1);
    // The view goes with the place in the range: at 150 km/h, halfway from 100 to 200, it is 50 +
    // 20 * 0.5 = 60.
    wide.m_cameraFOV = 50, wide.m_cameraFOVMod = 70;
    auto& wider = row(tables.cameraFOVDataDic, 2);
    wider.m_cameraFOV = 90, wider.m_fovStepTime = 0.5f;
    auto& always = row(tables.cameraEffectDataDic, 1);
    // The smaller priority number wins: the nitro row with 1 takes over from this one with 9.
    always.m_cameraGroup = 1, always.m_triggerStartRange = "1", always.m_effectType = 5, always.m_effectpriority = 9;
    always.m_effectId = "1", always.m_effectTime = "0";
    auto& underNitro = row(tables.cameraEffectDataDic, 2);
    underNitro.m_cameraGroup = 1, underNitro.m_triggerStartStatu = "1", underNitro.m_triggerEndStatu = "2";
    underNitro.m_effectType = 5, underNitro.m_effectpriority = 1, underNitro.m_effectId = "2",
    underNitro.m_effectTime = "0";
    camera->Init();
    camera->publicParam.currentCameraIndex = 1;
    effects->InitData();
    driver->SetEnabled(false);  // the car's figures are set by hand

    auto fovAt = [&](float speed) {
        Physics().SetCarSpeedKMH(speed);
        Frames(1);
        return camera->FiledOfView();
    };
    EXPECT_FLOAT_EQ(fovAt(90), 50) << "outside the range nothing starts";
    fovAt(100);
    EXPECT_FLOAT_EQ(fovAt(150), 60);
    EXPECT_FLOAT_EQ(fovAt(200), 70);
    Physics().CarDataCurrentFrame().isCarEjectingNitro = true;
    // The step time of 0.5 s is 30 frames, so after 16 the view is at about 70 + 20 * 16 / 30 =
    // 80.7.
    Frames(16);
    EXPECT_NEAR(camera->FiledOfView(), 80, 2);
    Frames(20);
    EXPECT_FLOAT_EQ(camera->FiledOfView(), 90);
    Physics().CarDataCurrentFrame().isCarEjectingNitro = false;
    Frames(2);
    // The speed is still 200, so the range effect gives its upper end again.
    EXPECT_FLOAT_EQ(camera->FiledOfView(), 70);
    CameraEffectMgr::EnableCameraType(CAMERA_TYPE::CAMERA_FOV, false);
    EXPECT_FLOAT_EQ(fovAt(150), 70) << "switched off, it leaves the last value";
    // The switch is static and would stay off for later tests.
    CameraEffectMgr::EnableCameraType(CAMERA_TYPE::CAMERA_FOV, true);
    EXPECT_FLOAT_EQ(fovAt(150), 60);
}
