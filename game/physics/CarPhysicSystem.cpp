/*
 * Moves the car by its own model in steps of fixed length and uses the engine's body just to hold
 * the resulting pose. Each step gathers gravity, friction and motor as timed forces and sums them,
 * then finds out whether the wheels touch, updates the run states and the top speed that follows
 * from them, and last turns and moves the car. The order matters: forces still see the ground
 * contact of the step before, and the move needs the new top speed and rotation. Velocity, gear
 * and run states live in `data`, shared with the behaviour component. Run states are bits that can
 * end one another, and some of their changes are announced as events.
 */
#include "game/physics/CarPhysicSystem.h"

#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/core/ProfileTool.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarSurroundings.h"
#include "game/physics/DrivingMath.h"

namespace {
constexpr float modelMass = 1300;  ///< kg; the model reckons with it whatever the body weighs
constexpr float weakestForce = 1;  ///< N
}  // namespace

CarPhysicSystem::CarPhysicSystem(CarPhysicBehaviour& component)
    : behaviour(component), data(component.CarDataState()) {}

void CarPhysicSystem::Init() {
    // At least 1, so that an unset frame rate cannot divide by zero. Update uses this length for
    // each call and does not measure time.
    stepLength = 1.0f / float(std::max(CarSurroundings::TargetFrameRate(), 1));
    InitCarPosition();
    carChassis.Init(behaviour);
    data.CarRotation = Car().Rotation();
}

void CarPhysicSystem::Reset() {
    ClearAllForceTorque();
    carPoseRot = {};
    MotorStopTime = 0;
    // Everything below reaches the body through Car(), which does not check for one. Forces and
    // motor pause are cleared even without a body.
    if (!behaviour.CarRigid()) return;
    InitCarPosition();
    carChassis.Init(behaviour);
}

Transform& CarPhysicSystem::Car() const { return behaviour.CarRigid()->Place(); }

void CarPhysicSystem::InitCarPosition() {
    Vector3 position = Car().Position(), up = Car().Up();
    float rideHeight = behaviour.SuspendCfg().RideHeight();
    const CarRayCastCfg& probe = behaviour.RayCastCfg();
    // Only the track and jump boards count as ground.
    uint32_t road = LayerBit(GameConfig::LayerTrack) | LayerBit(GameConfig::LayerJumpBoard);
    RayHit below;
    Vector3 from = position + Vector3::Up() * rideHeight + up * probe.centerOffsetInY;
    if (Physics::RayCast(from, -up, probe.centerDistance, road, below)) {
        Vector3 above = below.point + up * rideHeight;
        behaviour.CarRigid()->JumpTo(above - up * (above.y - (position.y + rideHeight)), Car().Rotation());
    }
    // Done even when the ray finds no road and the body stays where it was.
    behaviour.SetCarVelocity({}, false);
}

void CarPhysicSystem::Update() {
    if (IsStop() || !behaviour.CarRigid()) return;
    float dt = stepLength;
    // The touch state is renewed only after the chassis has probed the ground. The run state comes
    // before both movements because it sets the speed limit, and the turn comes before the line
    // movement, which hands position and rotation to the body together.
    UpdateCarSteering(dt);
    SimulateForceAndTorque(dt);
    carChassis.Update(IsInAir());
    UpdateTouchEarthState();
    UpdateDrift(dt);
    UpdateRunState(dt);
    UpdateTurnMovement(dt);
    UpdateLineMovement(dt);
}

void CarPhysicSystem::AddAForceGlobal(Vector3 force, float seconds) {
    // One infinite or NaN force would spoil the sum and then the velocity, so it is dropped. One
    // below 1 N is kept as zero.
    if (force.IsFinite()) forces.push_back({force.Length() < weakestForce ? Vector3() : force, seconds});
}
void CarPhysicSystem::AddForceLocal(Vector3 force, float seconds) {
    // Turned to world space once, when added: a lasting force keeps its world direction while the
    // car turns. Torques are kept the other way, in the car's space.
    AddAForceGlobal(Car().DirectionToWorld(force), seconds);
}
void CarPhysicSystem::AddTorqueLocal(Vector3 torque, float seconds) {
    if (torque.IsFinite()) torques.push_back({torque.Length() < weakestForce ? Vector3() : torque, seconds});
}
void CarPhysicSystem::AddTorqueGlobal(Vector3 torque, float seconds) {
    AddTorqueLocal(Car().DirectionToLocal(torque), seconds);
}

void CarPhysicSystem::ClearAllForceTorque() {
    forces.clear();
    torques.clear();
    totalForce = totalTorque = {};
}

/// What still pushes, each for one step less from now on.
Vector3 CarPhysicSystem::SumOfLive(std::vector<CarForce>& forces, float dt) {
    // Spent forces go before the sum, so one given for exactly one step counts once: it is added,
    // falls to 0 and is erased in the next step.
    std::erase_if(forces, [](const CarForce& force) { return force.remainTime <= 0; });
    Vector3 sum;
    for (CarForce& force : forces) {
        sum += force.force;
        force.remainTime -= dt;
    }
    return sum;
}

void CarPhysicSystem::SimulateForceAndTorque(float dt) {
    ProfileSample sample("CarPhysicSystem::SimulateForceAndTorque");
    UpdateGravity(dt);
    UpdateFrictionGround(dt);
    UpdateFirctionAir(dt);
    UpdateMotor(dt);
    // Summed after the four updates, so what they add for `dt` acts in this very step, together
    // with lasting forces from elsewhere.
    totalForce = SumOfLive(forces, dt);
    totalTorque = SumOfLive(torques, dt);
}

void CarPhysicSystem::UpdateGravity(float dt) {
    RigidBody& body = *behaviour.CarRigid();
    // The model adds gravity itself; the engine's would pull a second time.
    if (body.UseGravity()) body.SetUseGravity(false);
    const CarGravityCfg& gravity = behaviour.GravityCfg();
    float weight = gravity.gravityCoeff * body.Mass() * gravity.downCoeff;
    if (IsInAir()) {
        AddForceLocal({0, weight, 0}, dt);
        return;
    }
    // Measured against straight down, so a level car gives 180 and counts as flat. Tilted by 10
    // degrees it gives 170, whose sine is the same 0.17.
    float slope = Angle(Car().Up(), -Vector3::Up());
    if (slope < 1 || slope > 179) slope = 0;
    float pull = weight * std::sin(slope * degreesToRadians) * gravity.gravityCoeffOnSlope;
    AddForceLocal({0, 0, Car().Forward().y < 0 ? -pull : pull}, dt);
}

void CarPhysicSystem::UpdateFrictionGround(float dt) {
    if (IsInAir() || IsOnDrifting()) return;
    float slope = Angle(Car().Up(), Vector3::Up());
    if (slope < 1) slope = 0;
    float weight = behaviour.GravityCfg().gravityCoeff * behaviour.CarRigid()->Mass();
    float drag =
        weight * std::cos(slope * degreesToRadians) * data.resistance * behaviour.FrictionGroundCfg().frictionCoef;
    // Full lock takes off the whole `dragOfSteeringMax`, and 15 of 30 degrees take half. Below,
    // `drag` gets the sign of the travel, so it brakes when negative, and this makes it more so.
    if ((behaviour.InputLeft() || behaviour.InputRight()) && data.steeringAngleMax > 0)
        drag -= std::fabs(data.carSteeringAngle) / data.steeringAngleMax * behaviour.SteeringCfg().dragOfSteeringMax;
    Vector3 velocity = VelocityLocal();
    // A car that almost stands gets no drag, which could otherwise push it to and fro around zero.
    if (velocity.Length() < 1) drag = 0;
    AddForceLocal({0, 0, velocity.z < 0 ? -drag : drag}, dt);
}

void CarPhysicSystem::UpdateFirctionAir(float dt) {
    float drag = behaviour.CalcAeroFrictionForce();
    // Here a positive drag brakes, the reverse of the ground friction.
    AddForceLocal({0, 0, VelocityLocal().z > 0 ? -drag : drag}, dt);
    if (carChassis.GetNumWheelOnGround() > 2 || !IsJumpingBoard()) return;
    const CarGravityCfg& gravity = behaviour.GravityCfg();
    // The absolute value makes the force point along the car's up for a positive scale factor,
    // whatever sign gravity is configured with.
    float lift = std::fabs(gravity.gravityCoeff * behaviour.CarRigid()->Mass() * gravity.downCoeff);
    AddForceLocal({0, lift * behaviour.FrictionAirCfg().downForceScaleFactorOnJumping, 0}, dt);
}

void CarPhysicSystem::UpdateMotor(float dt) {
    // Comes first because it may start a shift; the pause it sets then cuts the drive in this same
    // step.
    CalculateGear();
    if (MotorStopTime > 0) {
        MotorStopTime = std::max(MotorStopTime - dt, 0.0f);
        if (MotorStopTime == 0) SubOneStateRun(eGearShift);
        return;
    }
    if ((!behaviour.InputThrottle() && !behaviour.InputBraked()) || IsInAir()) return;
    float acceleration = GetAccelerateFromMotor();  // km/h per s
    // Throttle wins over the brake. The brake is the same acceleration backwards, and gives out
    // once the car reverses faster than its top speed.
    if (!behaviour.InputThrottle())
        acceleration = IsRunBack() && data.SpeedKMH > data.curSpeedMaxKMH ? 0 : -acceleration;
    // UpdateLineMovement divides by the same mass, so the configured acceleration comes out
    // whatever the body weighs: 36 km/h per s is 10 m/s², or 13000 N.
    AddForceLocal({0, 0, acceleration * modelMass / kmhPerMs}, dt);
}

void CarPhysicSystem::CalculateGear() {
    if (IsGearShift()) return;
    const auto& gears = behaviour.MotorCfg().forwardAddForce;
    int oldGear = data.curGear;
    bool isFound = false;
    for (size_t i = 0; i < gears.size(); ++i) {
        // Lower bound included, upper one not, so a speed on the border belongs to the higher
        // gear. Gears count from 1, and where ranges overlap the last match wins.
        if (data.SpeedKMH < gears[i].speedMinKMH || data.SpeedKMH >= gears[i].speedMaxKMH) continue;
        data.curGear = int(i) + 1;
        isFound = true;
    }
    if (!isFound) {
        data.curGear = int(gears.size()) - 1;
    } else if (data.curGear != oldGear) {
        AddOneStateRun(eGearShift);
        MotorStopTime = gears[size_t(data.curGear) - 1].timeShiftGear;
    }
}

float CarPhysicSystem::GetAccelerateFromMotor() const {
    const auto& gears = behaviour.MotorCfg().forwardAddForce;
    // Also catches an empty table, for which CalculateGear leaves -1. The car then still drives,
    // at 100 km/h per s.
    if (data.curGear < 1 || size_t(data.curGear) > gears.size()) {
        Log::Error(gears.empty() ? "引擎数据未配置" : "档位错误");
        return 100;
    }
    const CarMotorCfg::ForceAtSpeed& gear = gears[size_t(data.curGear) - 1];
    // The gear's speed range over the time it takes: 60 to 120 km/h in 3 s gives 20 km/h per s.
    return gear.accelerateTime > 0 ? std::fabs(gear.speedMaxKMH - gear.speedMinKMH) / gear.accelerateTime : 0;
}

void CarPhysicSystem::UpdateTouchEarthState() {
    ProfileSample sample("CarPhysicSystem::UpdateTouchEarthState");
    data.lastTouchEarthState = data.curTouchEarthState;
    // One wheel on the ground is enough to count as fully grounded.
    data.curTouchEarthState = carChassis.IsAllWheelOnAir() ? CarRunningState::eInAir : CarRunningState::eFullOnGround;
    if (data.curTouchEarthState == data.lastTouchEarthState) return;
    if (IsInAir()) {
        // Off an edge the travel is levelled at full speed; off a jump board it keeps its climb.
        if (!IsJumpingBoard()) AdjustVelocityTo(Vector3::Up());
        for (int state : {eDownHill, eUpHill, eDrifting, eNitrogen1, eNitrogen2}) SubOneStateRun(state);
        return;
    }
    Vector3 velocity = VelocityLocal();
    // Landing drops the speed across the car's floor instead of turning it forward, so the car
    // does not gain from the fall.
    SetVelocityLocal({velocity.x, 0, velocity.z});
    SubOneStateRun(eJumpBoard);
    Announce(CarRunningEventType::eCarLanding);
}

void CarPhysicSystem::UpdateRunState(float dt) {
    ProfileSample sample("CarPhysicSystem::UpdateRunState");
    if (!IsInAir()) UpdateHill();
    float along = VelocityLocal().z;
    // Between -0.1 and 0.1 neither state changes, so a car that nearly stands does not flicker
    // between them.
    if (along > 0.1f && !IsRunForward()) AddOneStateRun(eRunForward), SubOneStateRun(eRunBack);
    else if (along < -0.1f && !IsRunBack()) SubOneStateRun(eRunForward), AddOneStateRun(eRunBack);

    const CarNitrogenCfg& nitro = behaviour.NitrogenCfg();
    if (behaviour.InputNitroed() && !IsOnCollision()) {
        // A single step raises the nitro by one level at most: the second needs the first to be
        // running already.
        if (!IsNitrogen1() && !IsNitrogen2() && data.nitroVolumeRemain > nitro.firstLvTriggerSize) {
            AddOneStateRun(eNitrogen1);
        } else if (IsNitrogen1() && data.nitroVolumeRemain > nitro.secondLvTriggerSize) {
            // Adding the second level ends the first by itself, and does so while the second is
            // already set, which keeps the leave event from being sent in between.
            AddOneStateRun(eNitrogen2);
            SubOneStateRun(eNitrogen1);
        }
    }
    if (IsNitrogen1() || IsNitrogen2()) UpdateNitrogen(dt);
    // Last, so that the limit reflects the states as this step leaves them.
    CalculateMaxSpeed();
}

void CarPhysicSystem::UpdateHill() {
    Vector3 forward = Car().Forward();
    float slope = Angle(forward, {forward.x, 0, forward.z});
    // Negative is uphill, positive downhill; up to 1 degree counts as flat and clears both states.
    data.angleOnHill = slope > 1 ? (forward.y > 0 ? -slope : slope) : 0;
    data.angleOnHill < 0 ? AddOneStateRun(eUpHill) : SubOneStateRun(eUpHill);
    data.angleOnHill > 0 ? AddOneStateRun(eDownHill) : SubOneStateRun(eDownHill);
}

void CarPhysicSystem::UpdateNitrogen(float dt) {
    const CarNitrogenCfg& nitro = behaviour.NitrogenCfg();
    bool isFirst = IsNitrogen1();
    // This step's forces are already summed, so the push acts in the next one.
    if (data.SpeedKMH < data.curSpeedMaxKMH)
        AddForceLocal({0, 0, isFirst ? nitro.firstLvDrag : nitro.secondLvDrag}, dt);
    data.nitroVolumeRemain -= (isFirst ? nitro.firstLvConsume : nitro.secondLvConsume) * dt;
    if (data.nitroVolumeRemain <= 0) SubOneStateRun(isFirst ? eNitrogen1 : eNitrogen2);
}

void CarPhysicSystem::CalculateMaxSpeed() {
    const CarMotorCfg& motor = behaviour.MotorCfg();
    const CarDriftCfg& drift = behaviour.DriftCfg();
    const CarOnHillCfg& hill = behaviour.CarHillCfg();
    float steering = std::fabs(data.carSteeringAngle);
    float top = IsRunForward() ? motor.speedMaxKMHForward : IsRunBack() ? motor.speedMaxKMHBack : 0;
    if (IsSteering()) top += ShareOfWay(0, data.steeringAngleMax, steering) * behaviour.SteeringCfg().speedMaxModify;
    if (IsOnDrifting()) {
        top += drift.speedModify;
        // Steering draws the limit towards `speedOnSteerMax`: from 200 with 150 there, half the
        // steering angle gives 175 and the full angle 150.
        top -= std::fabs(drift.speedOnSteerMax - top) * ShareOfWay(0, drift.maxSteeringAngle, steering);
    }
    if (IsNitrogen1()) top += behaviour.NitrogenCfg().firstLvSpeedModify;
    if (IsNitrogen2()) top += behaviour.NitrogenCfg().secondLvSpeedModify;
    // The sign of the angle makes a positive modifier add speed downhill and take it uphill. With
    // a maximum of 20 degrees, a climb of 10 takes half of it.
    if ((Is(eUpHill) || Is(eDownHill)) && hill.speedModifyAngleMax > 0)
        top += std::clamp(data.angleOnHill / hill.speedModifyAngleMax, -1.0f, 1.0f) * hill.speedModifyOnHill;
    data.curSpeedMaxKMH = top;
}

void CarPhysicSystem::UpdateTurnMovement(float dt) {
    ProfileSample sample("CarPhysicSystem::UpdateTurnMovement");
    float turn = IsOnDrifting() ? GetTurnAngleOnDrift(dt) : GetTurnAngleByVelocity(dt);
    if (totalTorque.Length() >= weakestForce) turn += totalTorque.y * dt * dt;
    turn = std::fmod(turn, 360.0f);

    Vector3 up = IsInAir() ? Vector3::Up() : GroundNormal();
    // In the air the car is set upright and keeps its heading; on the ground it takes the tilt the
    // chassis found.
    Quaternion base = IsInAir() ? StandOn(Car().Rotation(), Car().Forward(), up) : carChassis.GetChassisRotation();
    // a turn about the ground's normal: the base stands on it, so its own up axis is the same one
    data.CarRotation = (Quaternion::AngleAxis(turn, up) * base).Normalized();
    // The lean stays within 5 degrees and moves 0.5 per step, so it needs ten steps from upright.
    // It goes into `carPoseRot` and leaves the driving rotation alone.
    bodyRoll = MoveTowards(bodyRoll, std::clamp(data.carSteeringAngle, -5.0f, 5.0f), 0.5f);
    carPoseRot = Quaternion::Euler(0, 0, bodyRoll);
    // A default value means that nothing has come in. A received rotation replaces the computed
    // one once; an unusable one is dropped, and both are cleared.
    if (!(RemoteRot == Quaternion())) {
        if (IsUsable(RemoteRot)) data.CarRotation = RemoteRot.Normalized();
        RemoteRot = {};
    }
}

void CarPhysicSystem::UpdateLineMovement(float dt) {
    ProfileSample sample("CarPhysicSystem::UpdateLineMovement");
    Vector3 velocity = data.Velocity + totalForce * (dt / modelMass);
    float top = std::max(data.curSpeedMaxKMH, 0.0f) / kmhPerMs;
    // Caps the whole velocity, so a fall counts towards the limit too.
    if (velocity.Length() > top) velocity = velocity.Normalized() * top;
    behaviour.SetCarVelocity(velocity, false);
    if (!IsInAir()) {
        AdjustVelocityTo(GroundNormal());
        // Removes the sideways part and keeps the speed, so the car runs where its nose points. A
        // drift or a collision needs that part and keeps it.
        if (!IsOnCollision() && !IsOnDrifting()) AdjustVelocityTo(Car().Right());
    }

    Vector3 position = Car().Position() + data.Velocity * dt;
    if (IsInAir()) {
        float aside = float(behaviour.InputRight()) - float(behaviour.InputLeft());
        if (behaviour.InputLeft() && behaviour.InputRight()) aside = -1;
        position += Car().Right() * aside;
    } else {
        float rideHeight = behaviour.SuspendCfg().RideHeight();
        float above = carChassis.GetChassisDistanceToGround(Car().PointToWorld({0, rideHeight, 0}));
        // Corrects along the car's up to the ride height: 0.7 above the ground with a ride height
        // of 0.5 moves it down by 0.2, and a car too low is lifted.
        position += -Car().Up() * (above - rideHeight);
    }
    if (RemotePos.SquaredLength() > 0) {
        // Each received position is used once and draws the car 5 percent of the way: 0.1 for a
        // gap of 2. That avoids a visible jump.
        if (RemotePos.IsFinite()) position = Lerp(position, RemotePos, 0.05f);
        RemotePos = {};
    }
    if (position.IsFinite()) behaviour.CarRigid()->MoveTo(position, data.CarRotation);
}

Vector3 CarPhysicSystem::VelocityLocal() const { return Car().DirectionToLocal(data.Velocity); }
void CarPhysicSystem::SetVelocityLocal(Vector3 velocity) {
    behaviour.SetCarVelocity(Car().DirectionToWorld(velocity), false);
}

float CarPhysicSystem::PlanarSpeed() const {
    Vector3 velocity = VelocityLocal();
    return std::hypot(velocity.x, velocity.z);
}

/// Turned into the plane, as fast as before.
void CarPhysicSystem::AdjustVelocityTo(Vector3 planeNormal) {
    Vector3 direction = DirectionOn(data.Velocity, planeNormal);
    // Velocity straight along the normal, or none, has no direction in the plane and stays as it
    // is.
    if (direction.SquaredLength() > 0) behaviour.SetCarVelocity(direction * data.Velocity.Length(), false);
}

void CarPhysicSystem::AddOneStateRun(int state) {
    // A state already set does nothing, so listeners do not hear of it twice.
    if ((data.curRunState & state) == state) return;
    data.lastRunState = data.curRunState;
    // The bit changes before the handler runs, so states ended from there already see the new one.
    // Such nested changes also overwrite `lastRunState`.
    data.curRunState |= state;
    OnRunStateModify(state, true);
}

void CarPhysicSystem::SubOneStateRun(int state) {
    if ((data.curRunState & state) != state) return;
    data.lastRunState = data.curRunState;
    data.curRunState &= ~state;
    OnRunStateModify(state, false);
}

void CarPhysicSystem::AddMuchStateRun(int states) {
    // Other states not in `states` stay set unless an added one ends them.
    if (!(states & eDrifting)) SubOneStateRun(eDrifting);
    for (int state = eStop; state <= eGearShift; state <<= 1)
        if (states & state) AddOneStateRun(state);
}

void CarPhysicSystem::ClearAllStateRun() {
    // Drift, nitro, collision and the rest are left running.
    for (int state : {eStop, eRunForward, eRunBack, eSteering}) SubOneStateRun(state);
}

/// Which states end each other, and what listeners hear of it.
void CarPhysicSystem::OnRunStateModify(int state, bool isAdded) {
    auto end = [this](std::initializer_list<int> states) {
        for (int other : states) SubOneStateRun(other);
    };
    switch (state) {
        case eStop:
            if (isAdded) end({eRunForward, eRunBack});
            break;
        case eRunForward:
        case eRunBack:
            if (isAdded) end({eStop});
            break;
        case eCollision:
            if (isAdded) end({eDrifting, eNitrogen1, eNitrogen2});
            break;
        case eDrifting:
            // Nitro ends first, so its leave event is heard before the drift's enter event.
            if (isAdded) end({eNitrogen1, eNitrogen2, eSteering});
            Announce(isAdded ? CarRunningEventType::eEnterDrifting : CarRunningEventType::eLeaveDrifting);
            break;
        case eNitrogen1:
            if (isAdded) data.driftAligninTime = 0;
            if (isAdded) Announce(CarRunningEventType::eEnterNitroEjecting);
            else if (!IsNitrogen2()) Announce(CarRunningEventType::eLeaveNitroEjecting);
            break;
        case eNitrogen2:
            if (isAdded) end({eNitrogen1});
            if (isAdded) data.driftAligninTime = 0;
            Announce(isAdded ? CarRunningEventType::eEnterNitroEjectingLv2 : CarRunningEventType::eLeaveNitroEjecting);
            break;
        default: break;
    }
}

void CarPhysicSystem::Announce(CarRunningEventType event) { behaviour.GetEventDispacher()(event); }
