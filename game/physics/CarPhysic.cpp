/*
 * Drives a car from the keyboard by integrating its velocity here and moving the body to the
 * result. During a frame, weight, motor and side forces are queued in lstOtherForces, then summed
 * into totalForce, turned into velocity, and finally into a turn and a move. The order matters: a
 * force queued after the summing counts only from the next frame. Heading is kept as an angle in
 * m_clockTurnAngle, while the tilt is taken anew from the ground, and mCarRotateWorld joins the
 * two.
 */
#include "game/physics/CarPhysic.h"

#include <iterator>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/core/GameConfig.h"
#include "game/physics/DrivingMath.h"

namespace {

// Each point gives the force below its speed, and the lookup stops at the first point faster than
// the car, so speeds must rise along the table.
constexpr CarPhysic::AccelCurve forwardAccel[] = {{1, 11000}, {10, 8000}, {30, 5000}, {40, 2000}, {50, 1000}};
constexpr CarPhysic::AccelCurve forwardDecel[] = {{50, -2000}, {30, -6000}, {5, -10000}};
// Speeds are negative here, so rising order runs from the fastest roll backwards to the slowest.
constexpr CarPhysic::AccelCurve backwardDecel[] = {{-50, 1000}, {-30, 2000}, {-5, 3500}};

bool IsPressLeft() { return Input::IsHeld(Key::A) || Input::IsHeld(Key::Left); }
bool IsPressRight() { return Input::IsHeld(Key::D) || Input::IsHeld(Key::Right); }
bool IsPressForward() { return Input::IsHeld(Key::W) || Input::IsHeld(Key::Up); }

/// The force of the first point faster than the car; past all of them the last force, scaled by the speed.
template <size_t count>
float RollOutForce(const CarPhysic::AccelCurve (&curve)[count], float speed) {
    for (size_t i = 0; i + 1 < count; ++i)
        if (speed < curve[i].fSpeed) return curve[i].fForce;
    // Scaling lets the push fade out towards standstill. Rolling back at 2 m/s gives 3500 * -2 /
    // -5 = 1400 N, and at 0 nothing is left.
    return curve[count - 1].fForce * speed / curve[count - 1].fSpeed;
}

}  // namespace

void CarPhysic::OnStart() {
    carRigidbody = GetComponent<RigidBody>();
    mCarRotateWorld = Place().Rotation();
    // The length sets the turning radius in BornWec, where it must be above zero; without a usable
    // box, 5 m is taken.
    if (Ref<BoxCollider> box = Owner().GetComponentInTree<BoxCollider>()) carLength = box->size.z;
    if (carLength <= 0) carLength = 5;
    m_clockTurnAngle = SignedAngle(Vector3::Forward(), Place().Forward(), Vector3::Up());
    carChassis.Init(*this);
    RayHit below;
    Vector3 center = GetCarCenterWorld();
    // This puts the car's center one wheel radius above the track. With the track at 2, a radius
    // of 0.33 and the center at 5.33, the car moves by 2 + 0.33 - 5.33 = -3. If the ray finds no
    // track, the car stays where it was placed.
    if (Physics::RayCast(center, -Vector3::Up(), 1000, LayerBit(GameConfig::LayerTrack), below))
        Place().SetPosition(Place().Position() + Vector3::Up() * (below.point.y + wheelRadius - center.y));
}

void CarPhysic::OnFrame() {
    if (!carRigidbody) return;
    // Time is cut to whole milliseconds, and dt is taken from the cut value so that movement and
    // the lifetimes of forces run on the same clock: 16.7 ms counts as 16.
    frameTime = unsigned(Time::FrameTime() * 1000);
    float dt = float(frameTime) / 1000;
    carChassis.Update(false);
    // the ground gives the tilt, the car its heading: the chassis follows the car, and would add the heading twice
    mCarRotateWorld = StandOn(mCarRotateWorld, Yaw(m_clockTurnAngle) * Vector3::Forward(), carChassis.GroundNormal());

    Vector3 weight = -Vector3::Up() * (9.8f * carQuality);
    // Only the part of the weight along the car's floor is added, since UpdateLineMovement handles
    // the height. Level ground gives 0; a slope of 30 degrees gives 9800 * 0.5 = 4900 N for 1000
    // kg.
    AddWorldForce(ProjectOnPlane(weight, Place().Up()), 0);
    UpdateArm(dt);
    UpdateFriction();
    carVelocityLast = carVelocity;
    UpdateForceList();
    UpdateCarVelocity(dt);
    UpdateTurnMovement();
    UpdateLineMovement(dt);
    UpdateWheelTransform(dt);
}

void CarPhysic::UpdateArm(float dt) {
    constexpr float steerSpeed = 20, maxSteerAngle = 35;  // degrees per s, degrees
    steering = IsPressLeft() || IsPressRight();
    if (IsPressLeft()) m_steerAngle -= steerSpeed * dt;
    if (IsPressRight()) m_steerAngle += steerSpeed * dt;
    // The wheels go back to the middle only when no steering key is held. With left and right held
    // together, the two changes cancel and the angle stays.
    if (!steering) m_steerAngle = MoveTowards(m_steerAngle, 0, steerSpeed * dt);
    m_steerAngle = std::clamp(m_steerAngle, -maxSteerAngle, maxSteerAngle);

    float speed = GetVelocityLocal().z;
    float drive = IsPressForward() ? GetCurrentForce(speed)
                  : speed >= 0     ? GetForwardDecclCurrentForce(speed)
                                   : GetBackwardDecclCurrentForce(speed);
    AddLocalForce({0, 0, drive}, 0);
}

void CarPhysic::UpdateFriction() {
    Vector3 velocity = GetVelocityLocal();
    // The side force reaches its limit of 1.2 N at 1.5 m/s of sideways speed.
    AddLocalForce({std::clamp(-velocity.x * 0.8f, -1.2f, 1.2f), 0, 0}, 0);
    if (steering) return;
    // Without steering, a tenth of the sideways speed goes in each update, so 2 m/s becomes 1.8.
    // While steering it is kept, which lets the car slide.
    velocity.x *= 0.9f;
    carVelocity = Place().DirectionToWorld(velocity);
}

void CarPhysic::UpdateForceList() {
    // Summing comes before removal so that a force with time 0 still acts once.
    totalForce = {};
    for (const Force& force : lstOtherForces) totalForce += force.force;
    // Forces shorter than the frame go first, or the unsigned subtraction below would wrap to a
    // huge time. The minimum of 1 also removes forces of time 0 when the frame itself is 0 ms. At
    // 16 ms a frame, a push of 1000 ms has 8 ms left after 62 updates, acts once more and is
    // removed.
    std::erase_if(lstOtherForces, [this](const Force& force) { return force.time < std::max(frameTime, 1u); });
    for (Force& force : lstOtherForces) force.time -= frameTime;
}

void CarPhysic::UpdateCarVelocity(float dt) {
    // The full motor force of 11000 N on 1000 kg adds 11 m/s2, or 0.176 m/s in 16 ms. carQuality
    // must not be zero.
    carVelocity += totalForce * (dt / carQuality);
    curSpeed = carVelocity.Length();
    bool isForward = Dot(Place().Forward(), carVelocity) >= 0;
    curStatus = curSpeed <= 0.08f ? CarMoveStatus::Stop : isForward ? CarMoveStatus::Forward : CarMoveStatus::Backward;
}

void CarPhysic::UpdateTurnMovement() {
    m_turnAngleThisFrame = BornWec(GetVelocityLocal());
    // OnFrame rebuilds the rotation from this angle, so a turn left out here would be lost in the
    // next frame.
    m_clockTurnAngle = std::fmod(m_clockTurnAngle + m_turnAngleThisFrame, 360.0f);
    mCarRotateWorld = mCarRotateWorld * Yaw(m_turnAngleThisFrame);
}

void CarPhysic::UpdateLineMovement(float dt) {
    if (m_turnAngleThisFrame != 0) SetVelocityLocal(Yaw(m_turnAngleThisFrame) * GetVelocityLocal());
    float above = carChassis.GetChassisDistanceToGround(GetCarCenterWorld()) - wheelRadius;
    // The car is set back onto the ground in one step along its own up axis. A center 0.40 above
    // the ground with a radius of 0.33 moves down by 0.07; a center that is too low gives a
    // negative value and moves up.
    Vector3 way = carVelocity * dt - mCarRotateWorld * Vector3::Up() * above;
    carRigidbody->MoveTo(carRigidbody->Position() + way, mCarRotateWorld);
}

void CarPhysic::UpdateWheelTransform(float dt) {
    if (wheelRadius > 0) wheelAngle = Repeat(wheelAngle + dt * curSpeed / wheelRadius * radiansToDegrees, 360);
    for (auto& wheel : {wheelFL, wheelFR})
        if (wheel) wheel->Place().SetLocalEulerAngles({wheelAngle, m_steerAngle, 0});
    for (auto& wheel : {wheelBL, wheelBR})
        if (wheel) wheel->Place().SetLocalEulerAngles({wheelAngle, 0, 0});
}

/// Degrees by which the car turns in this update.
float CarPhysic::BornWec(Vector3 localVelocity) const {
    float side = IsPressRight() ? 1 : IsPressLeft() ? -1 : 0, speed = std::hypot(localVelocity.x, localVelocity.z);
    // The small exponent makes the steering respond early: 1 degree already gives about 0.64, and
    // the full 35 degrees about 1.
    float bend = std::pow(std::fabs(m_steerAngle * degreesToRadians * 1.6f), 0.125f);
    // The angle shrinks as speed grows, so a fast car turns in a wider circle. At 10 m/s with full
    // steering it is about 0.05 rad; for a length of 5 m that is a radius of about 200 m and a
    // turn of 0.57 degrees.
    float angle = speed < 0.5f ? pi / 4 : bend * (1 - 2 * std::atan(speed) / pi) * pi / 4;
    // With centered steering the angle is 0 and the radius below would divide by zero.
    if (side == 0 || angle == 0) return 0;
    float radius = carLength / std::sin(angle / 2);
    return speed * side * (localVelocity.z < 0 ? -1 : 1) / radius * 0.2f * radiansToDegrees;
}

float CarPhysic::GetCurrentForce(float speed) const {
    float force = 0;
    for (size_t i = 0; i < std::size(forwardAccel); ++i) {
        if (speed >= forwardAccel[i].fSpeed) continue;
        force = forwardAccel[i].fForce;
        // Up to 30 m/s the force changes in steps; above that it slides between points, so 35 m/s
        // gives 3500 N, halfway from 5000 to 2000. From 50 m/s on, no point matches and
        // frictionForce is all that remains.
        if (i >= 3)
            force = Lerp(forwardAccel[i - 1].fForce, force,
                         ShareOfWay(forwardAccel[i - 1].fSpeed, forwardAccel[i].fSpeed, speed));
        break;
    }
    return std::max(force, frictionForce);
}

float CarPhysic::GetForwardDecclCurrentForce(float speed) const { return RollOutForce(forwardDecel, speed); }
float CarPhysic::GetBackwardDecclCurrentForce(float speed) const { return RollOutForce(backwardDecel, speed); }

// The direction is turned into world space once, when the force is added, so a lasting force does
// not follow the car as it turns.
void CarPhysic::AddLocalForce(Vector3 force, unsigned time) { AddForce({Place().DirectionToWorld(force), time}); }

float CarPhysic::GetCarHeadAngle() const {
    Vector3 velocity = GetVelocityLocal();
    return Angle(Vector3::Forward(), {velocity.x, 0, velocity.z});
}

void CarPhysic::OnContactEnter(const Contact& contact) {
    Vector3 normal;
    for (const ContactPoint& point : contact.points) normal += point.normal;
    normal = normal.Normalized();
    Log::Info(Format("hit at {0} points, normal {1} {2} {3}", contact.points.size(), normal.x, normal.y, normal.z));
    Vector3 away = Reflect(Vector3::Forward(), normal).Normalized();
    // The first term, held for a second, changes the speed by about as much as the car had at the
    // hit: 20 m/s on 1000 kg gives 20000 N. The second matches the motor, 5000 N at that speed, so
    // that holding the throttle does not use up the push.
    AddWorldForce(away * (curSpeed * carQuality + GetCurrentForce(curSpeed)), 1000);
}

void CarPhysic::Describe(ClassDescription<CarPhysic>& about) {
    about.Field("wheelFL", &CarPhysic::wheelFL);
    about.Field("wheelFR", &CarPhysic::wheelFR);
    about.Field("wheelBL", &CarPhysic::wheelBL);
    about.Field("wheelBR", &CarPhysic::wheelBR);
    about.Field("wheelRadius", &CarPhysic::wheelRadius);
    about.Field("carQuality", &CarPhysic::carQuality);
    about.Field("frictionForce", &CarPhysic::frictionForce);
}
