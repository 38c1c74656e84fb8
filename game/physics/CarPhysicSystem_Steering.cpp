// Steering and drifting of the force-based model.
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "game/core/ProfileTool.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarPhysicSystem.h"
#include "game/physics/DrivingMath.h"
#include "game/physics/WheelCollision.h"

namespace {
constexpr float wheelbase = 2.6f;        ///< m, the same for every car
constexpr float slowestTurning = 0.05f;  ///< m/s
}  // namespace

void CarPhysicSystem::UpdateCarSteering(float dt) {
    ProfileSample sample("CarPhysicSystem::UpdateCarSteering");
    if (IsOnDrifting()) return;
    CalculateSteeringArgument();
    float& angle = data.carSteeringAngle;
    if (behaviour.InputLeft()) angle -= data.steeringSpeed * dt;
    if (behaviour.InputRight()) angle += data.steeringSpeed * dt;
    if (behaviour.InputLeft() || behaviour.InputRight()) {
        AddOneStateRun(eSteering);
    } else {
        angle = MoveTowards(angle, 0, data.steeringAligningSpeed * dt);
        SubOneStateRun(eSteering);
    }
    angle = std::clamp(angle, -data.steeringAngleMax, data.steeringAngleMax);
    SetWheelRotation(dt);
}

void CarPhysicSystem::CalculateSteeringArgument() {
    const CarSteeringCfg& tuning = behaviour.SteeringCfg();
    const auto& levels = tuning.steeringAngleLevels;
    if (levels.empty()) {
        data.SetSteeringArgument(10, 40, 30, 0.1f);
        return;
    }
    if (tuning.speedMaxModify > 0) {
        Log::Error("转弯极速配置错误，请修改！");
        return;
    }
    size_t above = 0;
    while (above + 1 < levels.size() && levels[above].speedKMH < data.SpeedKMH) ++above;
    bool isPastAll = levels[above].speedKMH < data.SpeedKMH;
    const auto &upper = levels[above], &lower = levels[above == 0 || isPastAll ? above : above - 1];
    float share = ShareOfWay(lower.speedKMH, upper.speedKMH, data.SpeedKMH);
    data.SetSteeringArgument(Lerp(lower.steeringSpeed, upper.steeringSpeed, share),
                             Lerp(lower.steeringAligningSpeed, upper.steeringAligningSpeed, share),
                             std::max(Lerp(lower.maxSteeringAngle, upper.maxSteeringAngle, share), 0.0f),
                             Lerp(lower.steeringCoef, upper.steeringCoef, share));
}

/// Rolls all wheels; the steering shows on the last two, which stand ahead in this model's probes.
void CarPhysicSystem::SetWheelRotation(float dt) {
    float yaw =
        IsOnDrifting() ? -data.carSteeringAngle : data.carSteeringAngle * behaviour.SteeringCfg().wheelSteerCeof;
    for (int i = 0; i < 4; ++i) {
        WheelCollision* wheel = behaviour.GetWheelCollision(i);
        if (!wheel) continue;
        wheel->wheelRotAngle = Repeat(wheel->wheelRotAngle + data.SpeedKMH * dt * 3.030303f, 360);
        wheel->SetWheelRotate(Car().Rotation() * Quaternion::Euler(wheel->wheelRotAngle, i < 2 ? 0 : yaw, 0));
        wheel->UpdateWheelTransform();
    }
}

float CarPhysicSystem::GetTurnAngleByVelocity(float dt) const {
    float speed = PlanarSpeed();
    if (speed < slowestTurning) return 0;
    return speed * std::sin(data.carSteeringAngle * degreesToRadians) / wheelbase * radiansToDegrees *
           data.steeringCeof * dt;
}

float CarPhysicSystem::DriftLimit() const {
    const CarDriftCfg& drift = behaviour.DriftCfg();
    return behaviour.InputHandBraked() ? drift.maxSteeringAngleKey : drift.maxSteeringAngle;
}

void CarPhysicSystem::UpdateDrift(float dt) {
    ProfileSample sample("CarPhysicSystem::UpdateDrift");
    const CarDriftCfg& drift = behaviour.DriftCfg();
    bool mayDrift = !IsOnDrifting() && !IsOnCollision() && !IsInAir() && IsRunForward();
    if (mayDrift && behaviour.InputHandBraked() && data.SpeedKMH > drift.speedOnStartKMH) AddOneStateRun(eDrifting);
    if (!IsOnDrifting()) return;
    float steered = SimulateDriftSteering(dt);
    SimulateDriftState(dt);
    if (GetAngleOfVelocityToCar() >= DriftLimit()) SimulateDriftVelocityAngle(std::fabs(steered));
    const CarNitrogenCfg& nitro = behaviour.NitrogenCfg();
    data.nitroVolumeRemain =
        std::clamp(data.nitroVolumeRemain + nitro.collectSpeedOnDrift * dt, 0.0f, nitro.volumeSize);
}

float CarPhysicSystem::SimulateDriftSteering(float dt) {
    const CarDriftCfg& drift = behaviour.DriftCfg();
    float& angle = data.carSteeringAngle;
    float before = angle;
    bool isKeyed = (behaviour.InputLeft() || behaviour.InputRight()) && !IsNitrogen1() && !IsNitrogen2();
    if (isKeyed) {
        if (behaviour.InputLeft()) angle -= (angle > 0 ? drift.aligningSpeedKey : drift.steeringSpeed) * dt;
        if (behaviour.InputRight()) angle += (angle < 0 ? drift.aligningSpeedKey : drift.steeringSpeed) * dt;
        data.driftAligninTime = drift.alignigTimeDown;
        data.driftOverTime = drift.overTimeDown;
    } else {
        data.driftAligninTime = std::max(data.driftAligninTime - dt, 0.0f);
        if (data.driftAligninTime <= 0) angle = MoveTowards(angle, 0, drift.aligningSpeedAuto * dt);
    }
    float change = angle - before;
    data.deltaSteeringAngle = isKeyed ? change : 0;
    float limit = std::max(DriftLimit(), 0.0f);
    angle = std::clamp(angle, -limit, limit);
    SetWheelRotation(dt);
    return change;
}

/// With the throttle held and the keys let go, travel and heading find together, and the drift ends.
void CarPhysicSystem::SimulateDriftState(float dt) {
    if (!behaviour.InputThrottle() || data.driftAligninTime > 0) return;
    float step = std::fabs(behaviour.DriftCfg().aligningSpeedAuto * dt);
    if (GetAngleOfVelocityToCar() >= step) SimulateDriftVelocityAngle(step);
    if (GetAngleOfVelocityToCar() >= 2) return;
    data.driftOverTime = std::max(data.driftOverTime - dt, 0.0f);
    if (data.driftOverTime == 0) SubOneStateRun(eDrifting);
}

float CarPhysicSystem::GetAngleOfVelocityToCar() const {
    return Angle(DirectionOn(data.Velocity, GroundNormal()), Car().Forward());
}

void CarPhysicSystem::SimulateDriftVelocityAngle(float degrees) {
    Vector3 direction = RotateTowards(data.Velocity.Normalized(), Car().Forward(), degrees, 200);
    behaviour.SetCarVelocity(direction * data.Velocity.Length(), false);
}

float CarPhysicSystem::GetTurnAngleOnDrift(float dt) {
    float speed = PlanarSpeed();
    if (speed < slowestTurning) return 0;
    const CarDriftCfg& drift = behaviour.DriftCfg();
    float turn = speed * std::sin(data.deltaSteeringAngle * degreesToRadians) / wheelbase * radiansToDegrees *
                 drift.steeringCoef;
    // the slide must not grow past its limit: then the travel turns along
    if (GetAngleOfVelocityToCar() > DriftLimit() - drift.steeringSpeed * dt)
        behaviour.SetCarVelocity(Quaternion::AngleAxis(turn, GroundNormal()) * data.Velocity, false);
    return turn;
}
