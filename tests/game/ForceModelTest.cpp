// The force-based model and the small prototype beside it.
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/input/InputEvent.h"
#include "game/physics/CarPhysic.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarPhysicSystem.h"
#include "tests/DrivingYard.h"

namespace {

class ForceDriver : public Component {
public:
    void OnFrame() override {
        KeyState keys = script(time);
        model->SetInputState(keys.leftPressed, keys.rightPressed, keys.braked, keys.handBraked, keys.throttled,
                             keys.nitroed, false);
        model->UpdatePyx(16);
        time += Time::FrameTime();
    }
    Ref<CarPhysicBehaviour> model;
    std::function<KeyState(float)> script = [](float) { return KeyState(); };
    float time = 0;
};

struct ForceModelTest : testing::Test {
    ForceModelTest() {
        RegisterClass<ForceDriver>("ForceDriver");
        Ref<SceneObject> root = Assets::Load<Template>("car/10003", "10003")->Instantiate();
        model = root->GetComponent<CarPhysicBehaviour>();
        model->MotorCfg().forwardAddForce[0].accelerateTime = 5;
        model->RegistEventDispacher(CarRunningEvent([this](CarRunningEventType event) { events.push_back(event); }));
        model->Init();
        driver = &root->AddComponent<ForceDriver>();
        driver->model = model;
        yard.Run(0.1f);
    }
    void Drive(float seconds, KeyState keys) {
        driver->script = [keys](float) { return keys; };
        yard.Run(seconds);
    }
    Transform& Car() { return model->Place(); }

    DrivingYard yard;
    Ref<CarPhysicBehaviour> model;
    Ref<ForceDriver> driver;
    std::vector<CarRunningEventType> events;
};

TEST_F(ForceModelTest, PullsSteersDriftsAndStops) {
    Drive(2, {.throttled = true});
    float before = model->CarDataState().SpeedKMH;
    events.clear();  // it has come down to the road
    EXPECT_NEAR(Car().Position().y, 0, 0.02f);
    Drive(1, {.throttled = true});
    EXPECT_NEAR(model->CarDataState().SpeedKMH - before, 12, 0.7f);  // air takes the rest, whatever the car weighs

    Drive(9, {.throttled = true});
    EXPECT_GT(model->CarDataState().SpeedKMH, 115);
    EXPECT_NEAR(Car().Position().x, 0, 0.05f);
    Drive(1, {.rightPressed = true, .throttled = true});
    EXPECT_GT(SignedAngle(Vector3::Forward(), Car().Forward(), Vector3::Up()), 5);
    EXPECT_LT(Angle(Car().Forward(), model->Velocity()), 3);

    Drive(0.5f, {.rightPressed = true, .handBraked = true, .throttled = true});
    EXPECT_TRUE(model->CarPhysicSys().IsOnDrifting());
    EXPECT_GT(Angle(Car().Forward(), model->Velocity()), 3);
    Drive(2, {.throttled = true});
    EXPECT_FALSE(model->CarPhysicSys().IsOnDrifting());
    EXPECT_EQ(events, (std::vector{CarRunningEventType::eEnterDrifting, CarRunningEventType::eLeaveDrifting}));

    model->CarPhysicSys().AddOneStateRun(eStop);
    Vector3 place = Car().Position();
    Drive(1, {.throttled = true});
    EXPECT_EQ(Car().Position(), place);
}

TEST_F(ForceModelTest, LeavesRampsAndLands) {
    DrivingYard::Solid("ramp", GameConfig::LayerTrack,
                       Vector3{0, 0, 100} + Quaternion::Euler(-10, 0, 0) * Vector3{0, -1, 10}, {12, 2, 20},
                       {-10, 0, 0});
    float highest = 0;
    driver->script = [&](float) {
        return highest = std::max(highest, Car().Position().y), KeyState{.throttled = true};
    };
    yard.Run(14);
    EXPECT_GT(highest, 3);
    EXPECT_NEAR(Car().Position().y, 0, 0.05f);
    EXPECT_NE(std::find(events.begin(), events.end(), CarRunningEventType::eCarLanding), events.end());
    EXPECT_GT(model->CarDataState().SpeedKMH, 80);
}

TEST_F(ForceModelTest, RefusesWhatIsNoNumber) {
    Drive(3, {.throttled = true});
    float nan = std::nanf("");
    model->SetCarVelocity({nan, 0, 0}, false);
    model->SetCarTransform({nan, 0, 0}, {nan, 0, 0, 0}, true, true);
    model->CarPhysicSys().RemotePos = {nan, 0, 0};
    model->CarPhysicSys().RemoteRot = {nan, 0, 0, 0};
    model->CarPhysicSys().SetChassisRotation({0, 0, 0, 0});
    model->CarPhysicSys().AddAForceGlobal({nan, 0, 0}, 1);
    Drive(3, {.throttled = true});
    EXPECT_GT(model->CarDataState().SpeedKMH, 30);
    EXPECT_TRUE(Car().Position().IsFinite() && Car().Rotation().IsFinite());
}

TEST(Prototype, SettlesAtItsTopSpeedAndTurns) {
    DrivingYard yard;
    Ref<SceneObject> root = SceneObject::Create("prototype");
    root->SetActive(false);
    root->Place().SetPosition({0, 1, 0});
    root->AddComponent<RigidBody>().SetUseGravity(false);
    BoxCollider& box = root->AddComponent<BoxCollider>();
    box.center = {0, 0.8f, 0}, box.size = {1.8f, 1, 4};
    CarPhysic& car = root->AddComponent<CarPhysic>();
    Ref<SceneObject>* const wheels[] = {&car.wheelFL, &car.wheelFR, &car.wheelBL, &car.wheelBR};
    for (int i = 0; i < 4; ++i) {
        *wheels[i] = SceneObject::Create("wheel", &root->Place());
        (*wheels[i])->Place().SetLocalPosition({i % 2 ? 0.8f : -0.8f, 0.33f, i < 2 ? 1.3f : -1.3f});
    }
    root->SetActive(true);
    Input::InjectKey(Key::W, true);
    yard.Run(40);
    EXPECT_NEAR(car.CurSpeed(), 50, 1);
    EXPECT_NEAR(root->Place().Position().x, 0, 0.5f);
    EXPECT_NEAR(root->Place().Position().y, 0, 0.05f);
    Input::InjectKey(Key::D, true);
    yard.Run(1);
    EXPECT_NEAR(SignedAngle(Vector3::Forward(), root->Place().Forward(), Vector3::Up()), 30, 15);
    Input::InjectKey(Key::W, false);
    Input::InjectKey(Key::D, false);
    yard.Run(30);
    EXPECT_LT(car.CurSpeed(), 1);
}

}  // namespace
