// A yard to drive in, for tests, tuning and measuring: a wide flat road to which a test adds ramps, boards, fences and dead
// zones, cars with the tuning of a table row, and a driver who follows a script. He does once per frame what the car entity
// does in a race.
//
// With DRIVING_TRACES set to a folder, Save writes a car's trace there: one line per frame.
#pragma once

#include <cstdlib>
#include <fstream>
#include <functional>
#include <string>
#include <vector>

#include "engine/Engine.h"
#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Mesh.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/core/GameClasses.h"
#include "game/core/GameConfig.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/DeadZone.h"
#include "game/physics/DrivingMath.h"
#include "game/physics/WheelCollision.h"

/// A table row of a car: its 78 figures in order, thousandths but for the counts.
using CarRow = std::vector<int>;

inline const CarRow allRounder = {
    4, 200, 1600, 0, 60000, 2000, 60000, 110000, 2800, 110000, 160000, 4000, 160000, 200000, 4000, 200000, 220000, 4000, 220000, 240000,
    1000, 1, 240000, 8000, 200, 200, 260000, 7000, 300, 50, 300, 165000, 3, 14000, 50000, 40000, 90000, 6000, 120000, 20000, 60000,
    3500, 200000, 12000, 40000, 1000, 15000, 50000, 80000, 200000, 150000, 300000, 20000, 35000, 80000, 40000, 120000, 30000, 20000,
    20000, 60000, 150000, 110000, 50, 100, 30000, 100, 150, 50, 10000, 15000, 25000, 2500, 10000, 1000, 500, 200, 25000};

inline void ApplyRow(CarDynamicSystem& car, const CarRow& row) {
    auto at = [&](int property) { return float(row.at(size_t(property) - 1)) / 1000; };
    auto count = [&](int property) { return row.at(size_t(property) - 1); };
    CarSpeedCurve& curve = car.SpeedCurveData();
    curve.gearShiftTime = at(2);
    curve.dragForceScaleOnSteering = at(46);
    curve.speedLevels.clear();
    for (int i = 0; i < count(1); ++i)
        curve.speedLevels.push_back({.startSpeedKMH = at(4 + 3 * i), .topSpeedKMH = at(5 + 3 * i), .accerTimeLength = at(3 + 3 * i)});
    car.InitCarSpeedCurve();

    CarNitro& nitro = car.NitroData();
    nitro.nitroBottle.nitroVolumeSize = at(21);
    nitro.nitroBottle.nitroCollectPerSecondOnJumping = at(67);
    nitro.nitrlCollectionOnDrifting = {.maxSpeedKMHDiff = at(70), .maxNitroCollectPerSecond = at(68), .minNitroCollectPerSecond = at(69)};
    nitro.nitroEjectLevels = {{.nitroConsumePerSecond = at(25), .minVulumeSizeOnTriggerEjection = at(26), .topSpeedKMH = at(23), .timeToTopSpeed = at(24)}};
    if (count(22) > 0)
        nitro.nitroEjectLevels.push_back({.nitroConsumePerSecond = at(29), .minVulumeSizeOnTriggerEjection = at(31),
                                          .takeOffVulumeSizeOnTriggerEjection = at(30), .topSpeedKMH = at(27), .timeToTopSpeed = at(28)});
    car.InitNitro();

    CarSteering& steering = car.SteeringData();
    steering.maxSpeedKMHOnSteeringMax = at(32);
    steering.steeringAngleLevels.clear();
    for (int i = 0; i < count(33); ++i)
        steering.steeringAngleLevels.push_back({.steeringSpeed = at(36 + 4 * i), .steeringReleaseSpeed = at(37 + 4 * i),
                                                .maxSteeringAngle = at(34 + 4 * i), .speedKMH = at(35 + 4 * i)});
    car.StructureData().speedDampingOnSteering = at(47);

    CarFakeDriftExt& drift = car.FakeDriftExtData();
    float* const driftFields[] = {
        &drift.carForwardRotSpeedKeyCtrlCommon, &drift.carForwardRotSpeedKeyCtrlFast, &drift.carForwardRotSpeedDampingOnRelease,
        &drift.carForwardRotSpeedDampingPullOutOnPress, &drift.carForwardRotSpeedDampingPullInOnPress,
        &drift.maxSteeringAngleOnReleaseHandbrake, &drift.maxSteeringAngleOnPressHandbrake, &drift.steeringReleaseSpeed,
        &drift.steeringPullOutSpeed, &drift.steeringPullInSpeed, &drift.fastSpeedDownDamping, &drift.speedDownDampingDuringDrifting,
        &drift.speedUpDampingDuringDrifting, &drift.minEnterDriftingSpeedKMH, &drift.finalDriftingSpeedKMHOnSteeringMin,
        &drift.finalDriftingSpeedKMHOnSteeringMax, &drift.steerResetTimeOnRelease, &drift.completeDriftingDetectTime,
        &car.ModelPoseAdjustmentData().horzRotateSpeed};
    for (int i = 0; i < int(std::size(driftFields)); ++i) *driftFields[i] = at(48 + i);
    drift.enableFastSpeedDown = drift.useDifferentSteeringSpeed = true;

    car.TurboData() = {.topSpeedKMHIncrement = at(71), .accerKMH = at(72), .maxDurationTime = at(73), .maxStandbyTime = at(74),
                       .maxVolume = at(75), .maxCollectSpeed = at(76), .minCollectSpeed = at(77), .driftingThresholdAngle = at(78)};
}

struct YardMoment {
    float time, speedKMH, steering, nitro, turbo;
    Vector3 position, forward, velocity;
    CarRunningState state;
    bool isDrifting;
    std::vector<CarRunningEventType> events;
};

class YardDriver : public Component {
public:
    using Script = std::function<KeyState(YardDriver& driver)>;

    void Begin() {
        car = GetComponent<CarDynamicSystem>();
        car->Init();
        car->RegistCarRunningEvent(CarRunningEvent([this](CarRunningEventType event) { news.push_back(event); }));
    }
    void OnFrame() override { Step(Time::FrameTime()); }

    void Step(float dt) {
        CarStateData& state = car->CarDataCurrentFrame();
        CarCollisionCalcData& hit = car->CollisionCalcData();
        state.noneCollisionTimeLength += Time::FixedStep();
        if (hit.lockSteeringAndThrottleCountDown > 0) hit.lockSteeringAndThrottleCountDown -= Time::FixedStep();

        KeyState keys = script ? script(*this) : KeyState();
        car->SetKeyState(keys.leftPressed, keys.rightPressed, keys.braked, keys.handBraked, keys.throttled, keys.nitroed, keys.turboPressed);
        car->UpdateCarPhysic(dt);
        const CarSpeedCurve& curve = car->SpeedCurveData();
        state.grip = curve.grip, state.resistance = curve.resistance, state.driftRotSpeedScale = curve.driftRotSpeedScale;
        car->ProcessRenderFrameUpdate(dt);
        time += dt;
        if (isRecording) Remember();
        for (CarRunningEventType event : std::exchange(news, {})) {
            if (event == CarRunningEventType::eLeaveNitroEjecting) state.isCarEjectingNitro = false, state.carEjectingNitroLevel = -1;
            if (event == CarRunningEventType::eCarDead) car->SetIsCarDeadAndFreeze(true);
        }
    }
    void Remember() {
        const CarStateData& state = car->CarDataCurrentFrame();
        const Transform& pose = *car->CarTransDummy();
        trace.push_back({time, state.speedKMH, state.carSteeringAngle, state.carNitroVolumeRemain,
                         car->DebugData().CommonCalcData.curTurboVolume, pose.Position(), pose.Forward(), state.velocity,
                         state.carRunningState, state.isCarDrifting, news});
    }

    /// Time at which something was first true.
    template <class Test>
    float FirstTime(Test&& test, float after = 0) const {
        for (const YardMoment& moment : trace)
            if (moment.time > after && test(moment)) return moment.time;
        return -1;
    }
    float TimeOf(CarRunningEventType event, float after = 0) const {
        return FirstTime([&](const YardMoment& m) { return std::find(m.events.begin(), m.events.end(), event) != m.events.end(); }, after);
    }
    const YardMoment& At(float when) const {
        for (const YardMoment& moment : trace)
            if (moment.time >= when - 1e-4f) return moment;
        return trace.back();
    }
    void Save(const std::string& name) const {
        const char* folder = std::getenv("DRIVING_TRACES");
        if (!folder) return;
        std::ofstream file(std::string(folder) + "/" + name + ".csv");
        file << "time,x,y,z,forwardX,forwardY,forwardZ,velocityX,velocityY,velocityZ,kmh,steering,state,drifting\n";
        for (const YardMoment& m : trace)
            file << m.time << ',' << m.position.x << ',' << m.position.y << ',' << m.position.z << ',' << m.forward.x << ','
                 << m.forward.y << ',' << m.forward.z << ',' << m.velocity.x << ',' << m.velocity.y << ',' << m.velocity.z << ','
                 << m.speedKMH << ',' << m.steering << ',' << int(m.state) << ',' << m.isDrifting << '\n';
    }

    Ref<CarDynamicSystem> car;
    Script script;
    float time = 0;
    bool isRecording = true;
    std::vector<YardMoment> trace;

private:
    std::vector<CarRunningEventType> news;
};

class DrivingYard {
public:
    DrivingYard() {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        RegisterGameClasses();
        RegisterClass<YardDriver>("YardDriver");
        int layer = 8;
        for (int* known : {&GameConfig::LayerTrack, &GameConfig::LayerTrackFence, &GameConfig::LayerJumpBoard, &GameConfig::LayerDeadZone,
                           &GameConfig::LayerDeadCollider, &GameConfig::LayerCar, &GameConfig::LayerCarLocal, &GameConfig::LayerNetShadowCar})
            *known = layer++;
        Solid("road", GameConfig::LayerTrack, {0, -1, 0}, {8000, 2, 8000});
    }
    ~DrivingYard() { Engine::Stop(); }

    /// A box, turned by Euler angles.
    static SceneObject& Solid(const char* name, int layer, Vector3 center, Vector3 size, Vector3 angles = {}, bool isTrigger = false) {
        Ref<SceneObject> object = SceneObject::Create(name);
        object->SetActive(false);
        object->SetLayer(layer);
        object->Place().SetPose(center, Quaternion::Euler(angles));
        BoxCollider& box = object->AddComponent<BoxCollider>();
        box.size = size;
        box.isTrigger = isTrigger;
        object->SetActive(true);
        return *object;
    }

    /// A car as the model's template describes it; `tune` changes its figures before it wakes.
    static YardDriver& Car(Vector3 position, float yaw, const std::function<void(CarDynamicSystem&)>& tune = {}) {
        Ref<SceneObject> root = SceneObject::Create("car");
        root->SetActive(false);
        root->SetLayer(GameConfig::LayerCar);
        root->Place().SetPose(position, Yaw(yaw));
        root->AddComponent<RigidBody>().SetMass(1300);
        CarDynamicSystem& car = root->AddComponent<CarDynamicSystem>();
        YardDriver& driver = root->AddComponent<YardDriver>();

        Ref<SceneObject> body = SceneObject::Create("Collider", &root->Place());
        body->SetLayer(GameConfig::LayerCar);
        body->Place().SetLocalPosition({0, 0.2f, 0});
        MeshCollider& collider = body->AddComponent<MeshCollider>();
        collider.mesh = BodyMesh();
        collider.isConvex = true;
        Ref<SceneObject> lod = SceneObject::Create("LOD0", &root->Place());
        const std::pair<const char*, Vector3> wheels[] = {{"Wheel_FL", {-0.85f, 0.33f, 1.3f}}, {"Wheel_FR", {0.85f, 0.33f, 1.3f}},
                                                          {"Wheel_BL", {-0.85f, 0.33f, -1.3f}}, {"Wheel_BR", {0.85f, 0.33f, -1.3f}}};
        std::vector<Ref<WheelCollision>> list;
        for (auto& [name, place] : wheels) {
            Ref<SceneObject> wheel = SceneObject::Create(name, &lod->Place());
            wheel->Place().SetLocalPosition(place);
            list.push_back(&wheel->AddComponent<WheelCollision>());
        }
        car.SetWheelCollisionArray(list);
        car.SetLodTransList({lod});

        car.SteeringData().extKeyCtrlSteering.enable = true;
        car.CollisionData().collideReboundLayerFilter =
            LayerBit(GameConfig::LayerTrack) | LayerBit(GameConfig::LayerTrackFence) | LayerBit(GameConfig::LayerJumpBoard);
        if (tune) tune(car);
        root->SetActive(true);
        driver.Begin();
        car.CarDataCurrentFrame().carNitroVolumeRemain = car.NitroData().nitroBottle.nitroVolumeSize;
        return driver;
    }

    static YardDriver& Car(Vector3 position, float yaw, const CarRow& row) {
        return Car(position, yaw, [&](CarDynamicSystem& car) {
            car.StructureData().wheelAxisDist = 2.6f;
            car.StructureData().distFromFrontWheelToCenter = car.StructureData().distFromRearWheelToCenter = 1.3f;
            car.StructureData().distFromSideWayToCenter = 0.85f;
            car.FakeDriftExtData().useDifferentRotSpeedDampingOnPress = true;
            ApplyRow(car, row);
        });
    }

    static void Run(float seconds) {
        for (int i = 0, frames = int(seconds * 60 + 0.5f); i < frames; ++i) Engine::RunFrame();
    }

private:
    /// 1.8 m wide, 1.1 m high, 4.2 m long, standing on its origin.
    static std::shared_ptr<Mesh> BodyMesh() {
        auto mesh = std::make_shared<Mesh>();
        for (int i = 0; i < 8; ++i) mesh->positions.push_back({i & 1 ? 0.9f : -0.9f, i & 2 ? 1.1f : 0, i & 4 ? 2.1f : -2.1f});
        mesh->triangles = {{0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5, 0, 1, 4, 1, 5, 4, 2, 6, 3, 3, 6, 7}};
        return mesh;
    }
};
