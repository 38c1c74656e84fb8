// A yard to drive in, for tests, tuning and measuring: a wide flat road to which a test adds ramps, boards, fences and
// dead zones, cars with the tuning of a table row, and a driver who follows a script. He does once per frame what the
// car entity does in a race.
//
// With DRIVING_TRACES set to a folder, Save writes a car's trace there: one line per frame.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <sstream>
#include <string>
#include <vector>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Json.h"
#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Mesh.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/core/GameClasses.h"
#include "game/core/GameConfig.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/DeadZone.h"
#include "game/physics/DrivingMath.h"
#include "game/physics/WheelCollision.h"

/// A table row of a car: its 78 figures in order, thousandths but for the counts.
using CarRow = std::vector<int>;

inline std::string ReadText(const std::filesystem::path& path) {
    std::ifstream file(path);
    if (!file) throw Error("can't read " + path.string() + ": tests start from the repository's folder");
    std::ostringstream text;
    text << file.rdbuf();
    return text.str();
}

constexpr const char* gameRows = "content/bundles/data/carDynamicData.table.json";

/// The row of a car, among the game's own or those of another file; it names all columns, in their order.
inline CarRow RowOf(const std::string& car, const std::string& file) {
    // A missing file or an unknown car ends in an exception, so a test can't go on with an empty
    // row. The car's name has to be a number, because it is compared with the id column as one.
    Value table = ParseJson(ReadText(file));
    const Container& rows = **table.As<std::shared_ptr<Container>>();
    for (size_t i = 0; i < rows.Count(); ++i) {
        const Container& row = WantMap(rows.At(i));
        if (NumberOf(row.Find("id")) != std::stoi(car)) continue;
        CarRow figures;
        // Starts behind column 0, so the figure of property n lies at index n - 1. ApplyRow counts
        // on that shift.
        for (size_t column = 1; column < row.Count(); ++column) figures.push_back(int(NumberOf(row.At(column))));
        return figures;
    }
    throw Error("no row for the car " + car);
}

/// A car of the game, by the name of its template.
struct YardModel {
    // Serves twice: as the template's name under "car/" and, if hasRow is set, as the id looked up
    // in the table.
    const char* name;
    bool hasRow = true;  ///< drives by its row in the table
    const char* rows = gameRows;
};
/// Its row is the tests' own: the game's cars can be tuned without them.
constexpr YardModel allRounder{"10003", true, "tests/all_rounder.json"};

// Spreads a row over the car's parts by property number, counted from 1. The numbers are the
// columns' order, so a column inserted in the table shifts all those behind it. A row that is too
// short throws from row.at instead of leaving figures unset.
inline void ApplyRow(CarDynamicSystem& car, const CarRow& row) {
    // A stored 1500 becomes 1.5; count below reads the same row without dividing, for the numbers
    // of levels and the switch in property 22.
    auto at = [&](int property) { return float(row.at(size_t(property) - 1)) / 1000; };
    auto count = [&](int property) { return row.at(size_t(property) - 1); };
    CarSpeedCurve& curve = car.SpeedCurveData();
    curve.gearShiftTime = at(2);
    curve.dragForceScaleOnSteering = at(46);
    // The template may bring levels of its own; without clearing, the row's would be appended to
    // them.
    curve.speedLevels.clear();
    // Three properties per level: the first level reads 3 to 5, the second 6 to 8. Six levels end
    // at property 20; a seventh would run into the nitro figures that start at 21.
    for (int i = 0; i < count(1); ++i)
        curve.speedLevels.push_back(
            {.startSpeedKMH = at(4 + 3 * i), .topSpeedKMH = at(5 + 3 * i), .accerTimeLength = at(3 + 3 * i)});
    car.InitCarSpeedCurve();

    CarNitro& nitro = car.NitroData();
    nitro.nitroBottle.nitroVolumeSize = at(21);
    nitro.nitroBottle.nitroCollectPerSecondOnJumping = at(67);
    nitro.nitrlCollectionOnDrifting = {
        .maxSpeedKMHDiff = at(70), .maxNitroCollectPerSecond = at(68), .minNitroCollectPerSecond = at(69)};
    // Assigning replaces earlier levels, so the first one is there for each row. The second is
    // added only if property 22 is above zero, and it alone sets an amount taken off at the start
    // of ejection.
    nitro.nitroEjectLevels = {{.nitroConsumePerSecond = at(25),
                               .minVulumeSizeOnTriggerEjection = at(26),
                               .topSpeedKMH = at(23),
                               .timeToTopSpeed = at(24)}};
    if (count(22) > 0)
        nitro.nitroEjectLevels.push_back({.nitroConsumePerSecond = at(29),
                                          .minVulumeSizeOnTriggerEjection = at(31),
                                          .takeOffVulumeSizeOnTriggerEjection = at(30),
                                          .topSpeedKMH = at(27),
                                          .timeToTopSpeed = at(28)});
    car.InitNitro();

    CarSteering& steering = car.SteeringData();
    steering.maxSpeedKMHOnSteeringMax = at(32);
    steering.steeringAngleLevels.clear();
    // Four properties per level, from 34 on: the second level reads 38 to 41 and a third ends at
    // 45, just before the drag figure in 46.
    for (int i = 0; i < count(33); ++i)
        steering.steeringAngleLevels.push_back({.steeringSpeed = at(36 + 4 * i),
                                                .steeringReleaseSpeed = at(37 + 4 * i),
                                                .maxSteeringAngle = at(34 + 4 * i),
                                                .speedKMH = at(35 + 4 * i)});
    car.StructureData().speedDampingOnSteering = at(47);

    CarFakeDriftExt& drift = car.FakeDriftExtData();
    // The order of this list is the mapping: its 19 entries take properties 48 to 66 one after
    // another. A field added or moved in the middle would give all later ones the wrong figure.
    float* const driftFields[] = {&drift.carForwardRotSpeedKeyCtrlCommon,
                                  &drift.carForwardRotSpeedKeyCtrlFast,
                                  &drift.carForwardRotSpeedDampingOnRelease,
                                  &drift.carForwardRotSpeedDampingPullOutOnPress,
                                  &drift.carForwardRotSpeedDampingPullInOnPress,
                                  &drift.maxSteeringAngleOnReleaseHandbrake,
                                  &drift.maxSteeringAngleOnPressHandbrake,
                                  &drift.steeringReleaseSpeed,
                                  &drift.steeringPullOutSpeed,
                                  &drift.steeringPullInSpeed,
                                  &drift.fastSpeedDownDamping,
                                  &drift.speedDownDampingDuringDrifting,
                                  &drift.speedUpDampingDuringDrifting,
                                  &drift.minEnterDriftingSpeedKMH,
                                  &drift.finalDriftingSpeedKMHOnSteeringMin,
                                  &drift.finalDriftingSpeedKMHOnSteeringMax,
                                  &drift.steerResetTimeOnRelease,
                                  &drift.completeDriftingDetectTime,
                                  &car.ModelPoseAdjustmentData().horzRotateSpeed};
    for (int i = 0; i < int(std::size(driftFields)); ++i) *driftFields[i] = at(48 + i);
    drift.enableFastSpeedDown = drift.useDifferentSteeringSpeed = true;

    // Replaces the whole structure, so a member not named here gets its default and not the
    // template's value.
    car.TurboData() = {.topSpeedKMHIncrement = at(71),
                       .accerKMH = at(72),
                       .maxDurationTime = at(73),
                       .maxStandbyTime = at(74),
                       .maxVolume = at(75),
                       .maxCollectSpeed = at(76),
                       .minCollectSpeed = at(77),
                       .driftingThresholdAngle = at(78)};
}

// One entry of the trace, taken at the end of a step. Remember fills it by position, so the order
// of these members has to match the list there.
struct YardMoment {
    float time, speedKMH, steering, nitro, turbo;
    Vector3 position, forward, velocity;
    CarRunningState state;
    bool isDrifting;
    std::vector<CarRunningEventType> events;
};

// Drives one car from a script and keeps a trace of it. Engine frames arrive in OnFrame, which
// gathers them into steps; each step asks the script for keys, moves the car, records the moment
// and then reacts to the events that came up. Tests read the result through FirstTime, TimeOf and
// At.
class YardDriver : public Component {
public:
    using Script = std::function<KeyState(YardDriver& driver)>;

    // Has to follow the car's Init and ApplyRow, since the tank is filled to the size that is set
    // by then. Until it has run, car is empty and Step can't work.
    void Begin() {
        car = GetComponent<CarDynamicSystem>();
        car->ResetPhysicState(Place().Position(), Place().Rotation());
        car->CarDataCurrentFrame().carNitroVolumeRemain = car->NitroData().nitroBottle.nitroVolumeSize;
        // The callback only collects. Step reacts later, when the car's own update is over.
        car->RegistCarRunningEvent(CarRunningEvent([this](CarRunningEventType event) { news.push_back(event); }));
    }
    void OnFrame() override {
        // With framesPerStep at 3, two frames pass without driving and the third makes one step of
        // three frame times; the exchange sets the counter back to 0 for the next round.
        if (++framesWaited < framesPerStep) return;
        Step(Time::FrameTime() * float(std::exchange(framesWaited, 0)));
    }

    // Can also be called directly with a chosen dt. The keys must be set before the physics update
    // that uses them, and the moment is recorded only after both updates.
    void Step(float dt) {
        CarStateData& state = car->CarDataCurrentFrame();
        CarCollisionCalcData& hit = car->CollisionCalcData();
        state.noneCollisionTimeLength += Time::FixedStep();
        if (hit.lockSteeringAndThrottleCountDown > 0) hit.lockSteeringAndThrottleCountDown -= Time::FixedStep();

        KeyState keys = script ? script(*this) : KeyState();
        car->SetKeyState(keys.leftPressed, keys.rightPressed, keys.braked, keys.handBraked, keys.throttled,
                         keys.nitroed, keys.turboPressed);
        car->UpdateCarPhysic(dt);
        const CarSpeedCurve& curve = car->SpeedCurveData();
        // Copied between the two updates, so the render update finds the figures that the speed
        // curve holds after this step's physics.
        state.grip = curve.grip, state.resistance = curve.resistance,
        state.driftRotSpeedScale = curve.driftRotSpeedScale;
        car->ProcessRenderFrameUpdate(dt);
        time += dt;
        // Must come before the loop below, which empties news: the moment stores the events of its
        // step.
        if (isRecording) Remember();
        // The exchange leaves an empty list behind, so an event raised while these are handled
        // doesn't disturb the loop and goes into the next step's moment.
        for (CarRunningEventType event : std::exchange(news, {})) {
            if (event == CarRunningEventType::eLeaveNitroEjecting)
                state.isCarEjectingNitro = false, state.carEjectingNitroLevel = -1;
            if (event == CarRunningEventType::eCarDead) car->SetIsCarDeadAndFreeze(true);
        }
    }
    void Remember() {
        const CarStateData& state = car->CarDataCurrentFrame();
        const Transform& pose = *car->CarTransDummy();
        trace.push_back({time, state.speedKMH, state.carSteeringAngle, state.carNitroVolumeRemain,
                         car->DebugData().CommonCalcData.curTurboVolume, pose.Position(), pose.Forward(),
                         state.velocity, state.carRunningState, state.isCarDrifting, news});
    }

    /// Time at which something was first true.
    template <class Test>
    float FirstTime(Test&& test, float after = 0) const {
        // Strictly later than `after`, so the time of one hit can be passed in to find the next:
        // with an event at 1.0 and 2.5, TimeOf(event, 1.0f) gives 2.5. The result is -1 if nothing
        // matches.
        for (const YardMoment& moment : trace)
            if (moment.time > after && test(moment)) return moment.time;
        return -1;
    }
    float TimeOf(CarRunningEventType event, float after = 0) const {
        return FirstTime(
            [&](const YardMoment& m) { return std::find(m.events.begin(), m.events.end(), event) != m.events.end(); },
            after);
    }
    const YardMoment& At(float when) const {
        // Times are sums of float steps, so a moment meant to be at 2 may lie slightly below it;
        // the small allowance still finds it. Past the end the last moment is returned, which
        // needs a trace that isn't empty.
        for (const YardMoment& moment : trace)
            if (moment.time >= when - 1e-4f) return moment;
        return trace.back();
    }
    void Save(const std::string& name) const {
        const char* folder = std::getenv("DRIVING_TRACES");
        if (!folder) return;
        // The folder has to exist, as opening the stream doesn't create it. A trace saved under
        // the same name is overwritten.
        std::ofstream file(std::string(folder) + "/" + name + ".csv");
        file << "time,x,y,z,forwardX,forwardY,forwardZ,velocityX,velocityY,velocityZ,kmh,steering,state,drifting,"
                "nitro,turbo\n";
        for (const YardMoment& m : trace)
            file << m.time << ',' << m.position.x << ',' << m.position.y << ',' << m.position.z << ',' << m.forward.x
                 << ',' << m.forward.y << ',' << m.forward.z << ',' << m.velocity.x << ',' << m.velocity.y << ','
                 << m.velocity.z << ',' << m.speedKMH << ',' << m.steering << ',' << int(m.state) << ',' << m.isDrifting
                 << ',' << m.nitro << ',' << m.turbo << '\n';
    }

    Ref<CarDynamicSystem> car;
    Script script;
    float time = 0;
    // Turned off, driving goes on but the trace stops growing, and the searches see only what was
    // recorded before.
    bool isRecording = true;
    int framesPerStep = 1;  ///< 2 drives at 30 frames a second, 3 at 20
    std::vector<YardMoment> trace;

private:
    std::vector<CarRunningEventType> news;
    int framesWaited = 0;
};

/// Two straights of 200 m joined by half circles: where the middle of its road is, and who keeps to it.
struct Oval {
    float radius;
    float Length() const { return 400 + 2 * pi * radius; }

    /// By the way driven since the start of the first straight, which lies on the z axis.
    Vector3 Middle(float way) const {
        // Wrapping lets callers pass a way beyond the lap. With a radius of 100, a half circle is
        // about 314 long and a lap about 1028. Way 357 is then a quarter turn into the first
        // curve, near (100, 0, 300); the second straight runs back along x = 200, from z = 200 to
        // 0.
        way = Repeat(way, Length());
        float curve = pi * radius;
        if (way < 200) return {0, 0, way};
        if (way < 200 + curve)
            return {radius - radius * std::cos((way - 200) / radius), 0, 200 + radius * std::sin((way - 200) / radius)};
        if (way < 400 + curve) return {2 * radius, 0, 400 + curve - way};
        float angle = (way - 400 - curve) / radius;
        return {radius + radius * std::cos(angle), 0, -radius * std::sin(angle)};
    }
    // The reverse of Middle, also for points beside the road. Beyond z = 200 or below 0 the angle
    // around that curve's centre decides; between them the nearer straight does, split at x =
    // radius. With a radius of 100, (3, 0, 50) gives way 50.
    float WayAt(Vector3 p) const {
        float curve = pi * radius;
        if (p.z > 200) return 200 + radius * Repeat(std::atan2(p.z - 200, radius - p.x), 2 * pi);
        if (p.z < 0) return 400 + curve + radius * Repeat(std::atan2(-p.z, p.x - radius), 2 * pi);
        return p.x < radius ? p.z : 400 + curve - p.z;
    }
    // Height is left out, so a jump doesn't count as leaving the road. The distance has no sign
    // and doesn't tell the side.
    float Deviation(Vector3 position) const { return Distance({position.x, 0, position.z}, Middle(WayAt(position))); }

    /// Looks a little ahead on the road's middle and presses the key that brings the wheels there.
    YardDriver::Script Driver() const {
        // Holds a copy of the oval, so the script may outlive the one it was made from.
        return [oval = *this](YardDriver& driver) -> KeyState {
            const Transform& pose = *driver.car->CarTransDummy();
            // The aim moves further ahead with speed: 4 at a standstill, 10 at a speed of 20.
            // Middle wraps the sum, so looking across the start of the lap works.
            Vector3 aim =
                oval.Middle(oval.WayAt(pose.Position()) + 4 + 0.3f * driver.car->CarSpeed()) - pose.Position();
            aim.y = 0;
            float bearing = SignedAngle(pose.Forward(), aim, Vector3::Up()) * degreesToRadians;
            // Twice the sine of the bearing over the distance is the curvature of the circle that
            // leaves along the car's heading and passes through the aim. A bearing of 0.2 rad and
            // an aim 10 away give asin(0.103), about 5.9 degrees. The clamp keeps the argument
            // within asin's range when the aim is very near.
            float wheels =
                std::asin(std::clamp(2 * 2.6f * std::sin(bearing) / aim.Length(), -1.0f, 1.0f)) * radiansToDegrees;
            float missing = wheels - driver.car->CarDataCurrentFrame().carSteeringAngle;
            // Within 0.4 degrees of the wanted angle neither key is pressed, which keeps the
            // wheels from being switched left and right around it. With 5.9 wanted and 5.0
            // reached, 0.9 is missing and the right key is held.
            return {.leftPressed = missing<-0.4f, .rightPressed = missing> 0.4f, .throttled = true};
        };
    }
};

// Owns the engine's run for a test: it starts in the constructor and stops in the destructor, so
// references from Solid and Car mustn't be used after the yard is gone. The usual order is a yard,
// its solids and cars, a script on each driver, then Run.
class DrivingYard {
public:
    DrivingYard() {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        RegisterGameClasses();
        RegisterClass<YardDriver>("YardDriver");
        GameConfig::InitLayers();
        // The box is 2 high around y = -1, so the road's surface lies at y = 0, and it reaches
        // 4000 from the origin on each side. The layers are set up first because this call already
        // uses one.
        Solid("road", GameConfig::LayerTrack, {0, -1, 0}, {8000, 2, 8000});
    }
    ~DrivingYard() { Engine::Stop(); }

    /// A box, turned by Euler angles.
    static SceneObject& Solid(const char* name, int layer, Vector3 center, Vector3 size, Vector3 angles = {},
                              bool isTrigger = false) {
        Ref<SceneObject> object = SceneObject::Create(name);
        // Kept inactive while layer, pose, size and trigger flag are set, so the box becomes
        // active only when it is complete.
        object->SetActive(false);
        object->SetLayer(layer);
        object->Place().SetPose(center, Quaternion::Euler(angles));
        BoxCollider& box = object->AddComponent<BoxCollider>();
        box.size = size;
        box.isTrigger = isTrigger;
        object->SetActive(true);
        return *object;
    }

    /// A car of the game on the start of a race; `tune` changes its figures before it wakes.
    static YardDriver& Car(Vector3 position, float yaw, const YardModel& model,
                           const std::function<void(CarDynamicSystem&)>& tune = {}) {
        Ref<SceneObject> root =
            Assets::Load<Template>(std::string("car/") + model.name, model.name)->Instantiate(position, Yaw(yaw));
        // Removed before any frame runs; otherwise the car entity and the driver would both steer
        // the same car.
        SceneObject::DestroyAtOnce(*root->GetComponent<BaseCar>());  // the driver stands in for it
        CarDynamicSystem& car = *root->GetComponent<CarDynamicSystem>();
        if (tune) tune(car);
        car.Init();
        // Comes after tune and Init, so a figure that the row covers replaces what tune set. With
        // hasRow false, tune's figures stay as Init leaves them.
        if (model.hasRow) ApplyRow(car, RowOf(model.name, model.rows));
        YardDriver& driver = root->AddComponent<YardDriver>();
        driver.Begin();
        return driver;
    }

    static void Run(float seconds) {
        // Counts 60 frames to the second and rounds to the nearest: 0.26 s is 15.6 frames, so 16
        // are run.
        for (int i = 0, frames = int(seconds * 60 + 0.5f); i < frames; ++i) Engine::RunFrame();
    }
};
