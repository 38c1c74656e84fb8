/*
 * Sets up one car, turns its tuning into the figures that driving works with, and passes each
 * frame on to the calculator it owns. Init runs once and in a fixed order: rigid body, wheels,
 * probes, speed curve, nitro, then the calculator that uses them. In a frame, UpdateCarPhysic
 * moves the car; ProcessRenderFrameUpdate follows and ends by storing keys and speed for the next
 * frame to compare with. Without a calculator, the queries that depend on it answer null, -1,
 * false or the car's own transform.
 */
#include "game/physics/CarDynamicSystem.h"

#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/DrivingMath.h"
#include "game/physics/JumpingBoard.h"
#include "game/physics/WheelCollision.h"

namespace {
// A frame of 0.2 s therefore counts as 0.05 s, and the car falls behind the clock instead of
// jumping ahead. At 180 km/h, or 50 m/s, one step covers at most 2.5 m.
constexpr float longestStep = 1.0f / 20;  ///< s; beyond it a car would leave its lane between two looks at the road

float FrameTimeOf(float dt) { return dt > 0 ? std::min(dt, longestStep) : 0; }  // not-a-number as well
}  // namespace

// Constructor and destructor are defined here because the header only declares
// CarPhysicCalculator, and the unique_ptr needs the complete type to delete it.
CarDynamicSystem::CarDynamicSystem() = default;
CarDynamicSystem::~CarDynamicSystem() = default;

void CarDynamicSystem::OnCreate() {
    // A car that already carries the triggers keeps them; if the template can't be loaded, the car
    // simply goes without.
    if (!Place().Find("DriftCloseUpTriggers")) {
        auto triggers = Assets::LoadBuiltIn<Template>("DriftCloseUpTriggers");
        if (Ref<SceneObject> made = triggers ? triggers->Instantiate(&Place()) : nullptr) {
            made->Place().SetLocalPosition({});
            made->Place().SetLocalRotation({});
        }
    }
    rigid = GetComponent<RigidBody>();
    if (rigid) rigid->SetUseGravity(false);  // the driving model has a gravity of its own
}

// Listeners and calculator go now, not when the object itself is freed; afterwards the queries
// answer as they did before Init.
void CarDynamicSystem::OnDestroyed() {
    evtCarRunning.Clear();
    carPhysicCalculator.reset();
}

void CarDynamicSystem::Init() {
    if (hasInit) return;
    hasInit = true;
    carFakeDriftExt.rotateCarHeadAsPriority = false;
    CheckSteeringLevels();
    // Both levels start at "none" together, so a comparison of this frame with the last sees no
    // change.
    carDataCurrentFrame.carEjectingNitroLevelLastFrame = carDataCurrentFrame.carEjectingNitroLevel = -1;
    // The body has to be known before the speed curve and nitro are worked out, because their
    // forces are multiplied by CarMass, which falls back to 1 without a body.
    rigid = GetComponent<RigidBody>();
    if (rigid) rigid->SetCenterOfMass(carStructure.carCenterOfMass);
    PrepareData();
    InitRayProbe();
    InitCarSpeedCurve();
    InitNitro();
    // The pointer is stored before its Init is called, so anything that asks this car for its
    // calculator during that call already finds it.
    carPhysicCalculator = std::make_unique<CarPhysicCalculator>(*this);
    carPhysicCalculator->Init();
    carDebug.JumpCalcData.Reset();
    carCollider = FindBodyCollider(Owner());
    if (carCollider) oriCarColliderPos = carCollider->Place().LocalPosition();
    AutoSetCarCollisionBoundVolume();
}

Ref<engine::Collider> CarDynamicSystem::FindBodyCollider(const SceneObject& car) {
    if (Ref<MeshCollider> mesh = car.GetComponentInTree<MeshCollider>()) return mesh;
    // Triggers are passed over here, since they have no solid surface; the first solid collider in
    // the tree wins.
    for (const Ref<engine::Collider>& other : car.GetComponentsInTree<engine::Collider>())
        if (!other->isTrigger) return other;
    return nullptr;
}

// Speeds must rise strictly from level to level. With 0, 80, 50, 60 both 50 and 60 are reported,
// because the highest speed so far stays at 80. Errors are only logged; the levels remain as they
// are.
void CarDynamicSystem::CheckSteeringLevels() const {
    float last = -1;
    for (size_t i = 0; i < carSteering.steeringAngleLevels.size(); ++i) {
        float speed = carSteering.steeringAngleLevels[i].speedKMH;
        if (last < speed) last = speed;
        else
            Log::Error("Car [" + Owner().Name() + "] steeringAngleLevels[" + std::to_string(i) +
                       "] speedKMH is invalid!");
    }
}

void CarDynamicSystem::PrepareData() {
    // One empty list is enough to collect the wheels again; otherwise wheels that were set from
    // outside are kept.
    if (wheelCollisionArray.empty() || lodTransList.empty()) {
        lodTransList.clear();
        wheelCollisionArray = Owner().GetComponentsInTree<WheelCollision>();
        for (Ref<WheelCollision>& wheel : wheelCollisionArray) wheel->Init();
        // GetWheelCollision uses a WheelIndex directly as a position in this array, so the order
        // must match.
        std::stable_sort(wheelCollisionArray.begin(), wheelCollisionArray.end(),
                         [](const auto& a, const auto& b) { return a->wheelIndex < b->wheelIndex; });
    }
    // Emptied first, so that a repeated call doesn't list a driven wheel twice.
    drivenWheelCollisionList.clear();
    for (Ref<WheelCollision>& wheel : wheelCollisionArray) {
        if (!wheel) continue;
        wheel->Init();
        DrivenType axle = wheel->isFrontWheel ? DrivenType::eFrontWheel : DrivenType::eBackWheel;
        if (carStructure.drivenType == DrivenType::eFourWheel || carStructure.drivenType == axle)
            drivenWheelCollisionList.push_back(wheel);
    }
}

void CarDynamicSystem::InitRayProbe() {
    for (WheelHitInfo* wheel : {&carRayTester.frontLeftHDD, &carRayTester.frontRightHDD, &carRayTester.rearLeftHDD,
                                &carRayTester.rearRightHDD}) {
        wheel->SetRayLength(carDriveAid.forwardProbeLength, carDriveAid.middleProbeLength,
                            carDriveAid.sidewayProbeLength);
        bool isOn = wheel->forwardHitRay.isFront ? carDriveAid.enableFrontWheelProbe : carDriveAid.enableRearWheelProbe;
        wheel->SetRayEnable(isOn);
        // Set after SetRayEnable so that this value stands: the middle ray needs both its axle's
        // switch and its own.
        wheel->middleHitRay.enable = isOn && carDriveAid.enableMidProbe;
    }
    carRayTester.vertHit.rayLength = carRayTester.carDownHit.rayLength = carDriveAid.verticalProbeLength;
}

// Lays the levels end to end on one time axis. With 0 to 72 km/h in 4 s and 72 to 144 km/h in 5 s,
// each gains 20 m/s: the first accelerates at 5 m/s² from 0 to 4 s, the second at 4 m/s² from 4 to
// 9 s, and maxAccerTimeLength ends at 9. That total is reset first, so the method can be repeated
// after a change of tuning.
void CarDynamicSystem::InitCarSpeedCurve() {
    carSpeedCurve.maxAccerTimeLength = 0;
    for (CarSpeedCurve::SpeedLevel& level : carSpeedCurve.speedLevels) {
        level.startSpeed = level.startSpeedKMH / kmhPerMs;
        level.topSpeed = level.topSpeedKMH / kmhPerMs;
        // A top speed below the start speed counts as no gain, and a level without duration gets
        // no acceleration instead of a division by zero.
        float gain = std::max(level.topSpeed - level.startSpeed, 0.0f);
        level.acceleration = level.accerTimeLength > 0 ? gain / level.accerTimeLength : 0;
        level.dragForce = level.acceleration * CarMass();
        level.startTime = carSpeedCurve.maxAccerTimeLength;
        carSpeedCurve.maxAccerTimeLength += std::max(level.accerTimeLength, 0.0f);
        level.topTime = carSpeedCurve.maxAccerTimeLength;
    }
    // While nitro is being ejected the present top speed is left alone; otherwise the last level
    // sets it.
    if (!carSpeedCurve.speedLevels.empty() && !carDataCurrentFrame.isCarEjectingNitro)
        carDataCurrentFrame.carTopSpeedKMH = carSpeedCurve.speedLevels.back().topSpeedKMH;
}

void CarDynamicSystem::InitNitro() {
    for (CarNitro::EjectLevel& level : carNitro.nitroEjectLevels) {
        level.topSpeed = level.topSpeedKMH / kmhPerMs;
        // Force is mass times speed over time, counted from standstill and not from the level
        // before: 1000 kg to 252 km/h, or 70 m/s, in 3.5 s gives 20000 N.
        level.nitroForce = level.timeToTopSpeed > 0 ? CarMass() * level.topSpeed / level.timeToTopSpeed : 0;
    }
}

void CarDynamicSystem::AutoSetCarCollisionBoundVolume() {
    CarBoundingBoxData& box = carCollision.carBoundingBox;
    // A box with any extent counts as tuned and is kept, so only an all-zero extent is filled in
    // from the collider.
    if (box.colBoxExtend.SquaredLength() != 0) return;
    Ref<engine::Collider> body = FindBodyCollider(Owner());
    if (!body) return;
    Bounds bounds = body->WorldBounds();
    // Kept relative to the car, so that each rendered frame can carry it to the car's present
    // pose.
    box.colBoxCenterOff = Place().PointToLocal(bounds.Center());
    box.colBoxExtend = bounds.HalfSize() + box.colMargin;
}

void CarDynamicSystem::UpdateCarPhysic(float dt) {
    // Stored before the calculator runs, so that whatever reads timeDeltaPerFrame during the step
    // sees the same capped time.
    timeDeltaPerFrame = FrameTimeOf(dt);
    if (carPhysicCalculator) carPhysicCalculator->UpdateCarPhysic(timeDeltaPerFrame);
}

void CarDynamicSystem::UpdateNoneRaceCarPhysic(float dt) {
    // The capped time is only passed on here; timeDeltaPerFrame keeps its value.
    if (carPhysicCalculator) carPhysicCalculator->UpdateNoneRaceCarPhysic(FrameTimeOf(dt));
}

void CarDynamicSystem::ProcessRenderFrameUpdate(float dt) {
    timeDeltaPerFrame = FrameTimeOf(dt);
    ++currentRenderFrame;
    CarBoundingBoxData& box = carCollision.carBoundingBox;
    box.colBoxCenterW = Place().Position() + Place().Rotation() * box.colBoxCenterOff;
    carDebug.AccerInputCollector.RecordNewAccer();
    if (carPhysicCalculator) {
        carPhysicCalculator->UpdateRenderFrame(timeDeltaPerFrame);
        // Probes start from the hidden pose, and only after the calculator has had its turn in
        // this frame.
        if (Transform* dummy = CarTransDummy()) ProcessHorzRayHits(*dummy);
    }
    // Copied last: until here lastKeyState still holds the previous frame's keys, which is what
    // lets a fresh press be told from a held one.
    run.lastKeyState = carDebug.KeyStateData;
    carDebug.CommonCalcData.carSpeedKMHLastRenderFrame = carDataCurrentFrame.speedKMH;
}

RigidBody* CarDynamicSystem::CarRigid() const { return rigid.Get(); }
void CarDynamicSystem::SetCarRigid(RigidBody* body) { rigid = body; }
Collider* CarDynamicSystem::CarCollider() const { return carCollider.Get(); }
Transform* CarDynamicSystem::CarColliderTransform() const { return carCollider ? &carCollider->Place() : nullptr; }

WheelCollision* CarDynamicSystem::GetWheelCollision(WheelIndex index) const {
    // A negative index turns into a huge unsigned number and so fails the same test as one past
    // the end.
    return size_t(index) < wheelCollisionArray.size() ? wheelCollisionArray[size_t(index)].Get() : nullptr;
}

Transform* CarDynamicSystem::CarTransDummy() const {
    return carPhysicCalculator ? carPhysicCalculator->CarTransDummy() : nullptr;
}

Transform* CarDynamicSystem::CarDummyTransform() const {
    Transform* dummy = CarTransDummy();
    return dummy ? dummy : &Place();
}

Vector3 CarDynamicSystem::CarPosition() const { return Place().Position(); }
Quaternion CarDynamicSystem::CarRotation() const { return Place().Rotation(); }

float CarDynamicSystem::CarMass() const { return rigid ? rigid->Mass() : 1; }

int CarDynamicSystem::CurrentSpeedLevel() const {
    return carPhysicCalculator ? carPhysicCalculator->CurrentSpeedLevel() : -1;
}
bool CarDynamicSystem::IsCarSteeringLeft() const {
    return carPhysicCalculator && carPhysicCalculator->IsCarSteeringLeft();
}
bool CarDynamicSystem::IsCarSteeringRight() const {
    return carPhysicCalculator && carPhysicCalculator->IsCarSteeringRight();
}

bool CarDynamicSystem::IsCarOriginPointOnGround() const {
    return carPhysicCalculator && carPhysicCalculator->IsCarOriginPointOnGround();
}

// Stops tweens on both poses, since one left running on either would go on moving it. Before Init
// it does nothing, even for the car's own transform.
void CarDynamicSystem::StopCarTween() {
    if (!carPhysicCalculator) return;
    Tweens::Kill(Place());
    if (Transform* dummy = CarTransDummy()) Tweens::Kill(*dummy);
}

std::vector<float> CarDynamicSystem::stringArrayToFloatArray(const std::string& text, char separator) {
    std::vector<float> numbers;
    for (const std::string& piece : Split(text, separator)) {
        std::optional<double> number = ParseNumber(piece);
        // One bad piece abandons the whole list, so a caller never receives a partly read one.
        if (!number) throw Error("\"" + piece + "\" is no number");
        numbers.push_back(float(*number));
    }
    return numbers;
}

std::vector<CarNitro::EjectLevel> CarDynamicSystem::stringArrayToEjectLevelArray(const std::string& text,
                                                                                 char separator,
                                                                                 char /*itemSeparator*/) {
    return std::vector<CarNitro::EjectLevel>(Split(text, separator).size());
}

void CarDynamicSystem::Describe(ClassDescription<CarDynamicSystem>& about) {
    about.Field("id", &CarDynamicSystem::id);
    about.Field("carSpinHandler", &CarDynamicSystem::carSpinHandler);
    about.Field("carStructure", &CarDynamicSystem::carStructure);
    about.Field("carThrottle", &CarDynamicSystem::carThrottle);
    about.Field("carSteering", &CarDynamicSystem::carSteering);
    about.Field("carBrake", &CarDynamicSystem::carBrake);
    about.Field("carCollision", &CarDynamicSystem::carCollision);
    about.Field("carFakeDriftExt", &CarDynamicSystem::carFakeDriftExt);
    about.Field("carNitro", &CarDynamicSystem::carNitro);
    about.Field("carTurbo", &CarDynamicSystem::carTurbo);
    about.Field("carAero", &CarDynamicSystem::carAero);
    about.Field("carSuspension", &CarDynamicSystem::carSuspension);
    about.Field("carDriveAid", &CarDynamicSystem::carDriveAid);
    about.Field("carModelPoseAdjustment", &CarDynamicSystem::carModelPoseAdjustment);
    about.Field("carSpeedCurve", &CarDynamicSystem::carSpeedCurve);
    about.Field("carComboOperaSetting", &CarDynamicSystem::carComboOperaSetting);
    about.Field("wheelCollisionArray", &CarDynamicSystem::wheelCollisionArray);
    about.Field("lodTransList", &CarDynamicSystem::lodTransList);

    about.ForScripts();
    // These properties are registered with a getter alone; the nitro volume is changed through the
    // operation below.
    about.Property("CarSpeedKMH", &CarDynamicSystem::CarSpeedKMH);
    about.Property("CarTopSpeedKMH", &CarDynamicSystem::CarTopSpeedKMH);
    about.Property("IsCarDrifting", &CarDynamicSystem::IsCarDrifting);
    about.Property("IsCarEjectingNitro", &CarDynamicSystem::IsCarEjectingNitro);
    about.Property("IsTurboActive", &CarDynamicSystem::IsTurboActive);
    about.Operation("ChangeCurrentNitroVolumeLeft", &CarDynamicSystem::ChangeCurrentNitroVolumeLeft);
}
