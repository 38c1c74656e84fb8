// What hits and the start of a race lay over the race camera's view.
#include "engine/base/Random.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/ScreenEffects.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/core/GameConfig.h"
#include "game/core/TimeManager.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/DrivingMath.h"
#include "game/render/SmoothFollowCamera.h"

namespace {

float SignOf(float value) { return value < 0 ? -1.0f : 1.0f; }

/// s of this step as the player feels them, whatever the slow motion does.
float RealStep(float deltaTime) { return Time::Scale() > 0 ? deltaTime / Time::Scale() : 0; }

Quaternion LookFromTo(Vector3 from, Vector3 to) { return Quaternion::LookRotation((to - from).Normalized()); }

}  // namespace

// --- shakes ---------------------------------------------------------------------------------------------------------

float SmoothFollowCamera::LevelAmount(float speedChange) const {
    const auto& levels = publicParam.cameraShakeParam.shakeAmount.collisionShakeLevels;
    for (const ShakeLevel& level : levels)
        if (level.deltaSpeedKMH >= speedChange) return level.shakeAmount;
    return levels.empty() ? 0 : levels.back().shakeAmount;
}

// Grows in a straight line between the two speeds and is held at the end amounts outside them. By
// default 50 km/h gives 0.25. The two early returns also cover equal limits, which would otherwise
// divide by zero.
float SmoothFollowCamera::GetShakeAmount(float speedChange) const {
    const CameraShakeAmountParam& amount = publicParam.cameraShakeParam.shakeAmount;
    if (speedChange <= amount.linearShakeMinKMH) return amount.linearShakeMinAmount;
    if (speedChange >= amount.linearShakeMaxKMH) return amount.linearShakeMaxAmount;
    float share = (speedChange - amount.linearShakeMinKMH) / (amount.linearShakeMaxKMH - amount.linearShakeMinKMH);
    return Lerp(amount.linearShakeMinAmount, amount.linearShakeMaxAmount, share);
}

// Draws a new direction at each call, no longer than `shakeAmount`. `eHorz` removes the part along
// the view's up axis, `eVert` keeps nothing but that part, and other types keep the whole offset.
Vector3 SmoothFollowCamera::RandomShake() const {
    Vector3 offset = Random::Shared().InsideUnitBall(), up = Place().Up();
    if (innerParam.camShakeType == ShakeType::eHorz) offset = ProjectOnPlane(offset, up);
    if (innerParam.camShakeType == ShakeType::eVert) offset = Project(offset, up);
    return offset * innerParam.shakeAmount;
}

// A position shake that is still running is not replaced by a later hit, however hard; the turning
// shake is offered every hit and decides for itself.
void SmoothFollowCamera::TriggerCamShake(float speedChange, ShakeType shakeType, Vector3 veloLost) {
    const CameraPositionShakeParam& shake = publicParam.cameraShakeParam.posShake;
    if (!shake.enableCameraPositionShake) {
        innerParam.shakeTimeCountDown = 0;
    } else if (innerParam.shakeTimeCountDown <= 0) {
        innerParam.camShakeType = shakeType;
        innerParam.shakeAmount =
            (shakeType == ShakeType::eFull ? LevelAmount(speedChange) : GetShakeAmount(speedChange)) * shake.shakeScale;
        // RandomShake reads the type and the amount, so both must be set before this. The result
        // is the starting point for the averaging under `usePosBlend`.
        innerParam.camShakeOffsetLast = RandomShake();
        if (innerParam.shakeAmount > 0)
            innerParam.shakeTimeCountDown = shake.shakeTimeLength;  // a mere touch keeps none away
    }
    TriggerRotationShake(veloLost);
}

void SmoothFollowCamera::TriggerRotationShake(Vector3 veloLost) {
    InnerParam& now = innerParam;
    const CameraRotationShakeParam& shake = publicParam.cameraShakeParam.rotShake;
    if (!shake.enableCameraRotationShake) {
        // Dropping the offsets and releasing the locks together keeps an old middle angle from
        // being held once the shake is switched off.
        now.curVertShakeOffAngle = now.curHorzShakeOffAngle = now.curDeflShakeOffAngle = 0;
        now.canLockVertAngle = now.canLockHorzAngle = now.canLockDeflAngle = true;
        return;
    }
    if (!target) return;
    // In the car's own axes x is sideways, y is height and z is along the car, which lets each
    // part of the hit drive its own axis.
    Vector3 lost = target->DirectionToLocal(veloLost);
    // GetShakeAmount expects km/h and no sign, so the sign is put back further down when the
    // swing's direction is chosen.
    float side = GetShakeAmount(std::fabs(lost.x * kmhPerMs));
    float height = GetShakeAmount(std::fabs(lost.y * kmhPerMs));
    float along = GetShakeAmount(std::fabs(lost.z * kmhPerMs));
    // Height and length both nod the view; the stronger one wins with its own sign instead of the
    // two adding up or cancelling out.
    float nod = height > along ? height * SignOf(lost.y) : along * SignOf(lost.z);

    // A new swing takes over if it is larger than what is left of the old one. Swings of up to 1
    // degree are dropped and free the axis. With the default limits a sideways loss of 50 km/h
    // gives 0.25 * 10 = 2.5 degrees and shakes, while 15 km/h gives 0.75 and does not.
    auto shakeAxis = [](float wanted, float& offset, float angle, float& lockedAngle, bool& canLock) {
        if (std::fabs(wanted) > std::fabs(offset)) offset = wanted;
        if (std::fabs(offset) <= 1) {
            offset = 0;
            canLock = true;
        } else if (canLock) {  // a shake during another goes on about the first one's middle
            lockedAngle = angle;
            canLock = false;
        }
    };
    shakeAxis(nod * shake.vertShakeMaxOffAngle, now.curVertShakeOffAngle, now.curVertAngle, now.lockVertAngle,
              now.canLockVertAngle);
    // The sideways loss drives both the turn and the roll, each scaled by its own largest angle
    // and locked separately.
    shakeAxis(side * SignOf(lost.x) * shake.horzShakeMaxOffAngle, now.curHorzShakeOffAngle, now.curHorzAngle,
              now.lockHorzAngle, now.canLockHorzAngle);
    shakeAxis(side * SignOf(lost.x) * shake.deflShakeMaxOffAngle, now.curDeflShakeOffAngle, now.curDeflAngle,
              now.lockDeflAngle, now.canLockDeflAngle);
}

void SmoothFollowCamera::UpdatePositionShake() {
    const CameraPositionShakeParam& shake = publicParam.cameraShakeParam.posShake;
    if (!shake.enableCameraPositionShake || innerParam.shakeTimeCountDown <= 0) return;
    Vector3 offset = RandomShake();
    // The average is stored as well, so each frame starts from the smoothed offset and older jolts
    // fade by half per frame.
    if (shake.usePosBlend) offset = innerParam.camShakeOffsetLast = (innerParam.camShakeOffsetLast + offset) * 0.5f;
    // The camera's place moves but `cameraRotation` stays, so the picture shifts without turning.
    innerParam.cameraPos += offset;
    // Strength and time run down separately, both in race time, so slow motion stretches the
    // shake. With the defaults an amount of 0.5 m loses 0.5 m per s and is used up just as the 1 s
    // ends.
    innerParam.shakeAmount = std::max(0.0f, innerParam.shakeAmount - deltaTime * shake.decreaseFactor);
    innerParam.shakeTimeCountDown -= deltaTime;
}

// Works on the pose the camera already has, not on `innerParam`, so it has to come after the view
// has been placed. Multiplying the nod on the right turns it about the camera's own x axis; its
// size comes from the offset's z.
void SmoothFollowCamera::SetCameraShakeOffset(Vector3 noiseOffset, float cameraShakeScale) {
    Quaternion rotation = Place().Rotation();
    Place().SetPose(Place().Position() + rotation * noiseOffset,
                    rotation * Quaternion::Euler(noiseOffset.z * cameraShakeScale, 0, 0));
}

// --- close-up -------------------------------------------------------------------------------------------------------

void SmoothFollowCamera::StartCollision(Transform* collisionTarget, float slowMotionTimeLength,
                                        float collisionBlendTime) {
    innerParam.currentBlendType = BlendType::eNoBlendAtCollisionCloseUp;
    innerParam.collisionTarget = collisionTarget;
    innerParam.collisionBlendTime = collisionBlendTime;
    // The slide back is part of the total time: 3 s with a blend of 2 s leaves 1 s of close-up. If
    // the blend takes up the whole time, the close-up ends at the first step that is not zero.
    innerParam.slowMotionTimeLength = slowMotionTimeLength - collisionBlendTime;
    innerParam.slowMotionResetTime = collisionBlendTime;
}

// Ends the close-up at any stage and gives the race its normal speed back, with scale 1 if there
// is no GameConfig. Time scale and physics step are reset together.
void SmoothFollowCamera::StopCollision() {
    innerParam.currentBlendType = BlendType::eNoBlendAtTrace;
    Time::SetScale(GameConfig::Instance() ? GameConfig::Instance()->standardTimeScale : 1);
    Time::SetFixedStep(TimeManager::DefaultFixedDeltaTime);
    if (innerParam.carDync) innerParam.carDync->CollisionCalcData().slowMotionCountDown = -1;
    innerParam.collisionTarget = nullptr;
    innerParam.slowMotionTimeLength = 0;
    innerParam.slowMotionResetTime = -1;
}

void SmoothFollowCamera::ComputeCollisionView() {
    if (!innerParam.collisionTarget) {  // the other car is gone
        StopCollision();
        // The follow view is computed at once, so this frame too has a valid view.
        return ComputeFollowView();
    }
    if (innerParam.currentBlendType == BlendType::eNoBlendAtCollisionCloseUp) {
        ComputeCloseUpView();
        innerParam.slowMotionTimeLength -= RealStep(deltaTime);
        // The change takes effect in the next frame; this one still shows the close-up.
        if (innerParam.slowMotionTimeLength < 0) innerParam.currentBlendType = BlendType::eBlendAtCollisionTrace;
        return;
    }
    // Placing the view before counting down makes the first slide frame use a share of 1, which is
    // exactly the last close-up, so the picture does not jump.
    ComputeBlendView();
    innerParam.slowMotionResetTime -= RealStep(deltaTime);
    if (innerParam.slowMotionResetTime <= 0) StopCollision();
}

/// From behind the player's car towards the other one.
void SmoothFollowCamera::ComputeCloseUpView() {
    InnerParam& now = innerParam;
    const CameraSlowMotion& distance = publicParam.cameraSlowMotion;
    Transform& other = *now.collisionTarget;
    Vector3 own = target->Position(), theirs = other.Position(), up = target->Up();
    Vector3 lookAt = theirs + other.Forward() * ViewOffset().z;
    // The camera stands on the line from the looked-at point through the player's car, beyond that
    // car. With the car at 0 m and the point 11 m ahead, it stands at -4 m. Heights are added
    // afterwards so that they don't tilt this line.
    Vector3 camera = own + (own - lookAt).Normalized() * distance.distFromCameraToCollisionViewPointAtHorz;
    lookAt += up * ViewOffset().y;
    camera += up * distance.distFromCameraToCollisionViewPointAtVert;

    // Compares world heights. On a level road an upright car has the camera 3.5 m above it, so
    // this is false and no ray is cast; a car lying on its roof can make it true.
    bool isBelowBoth = camera.y < own.y && camera.y < theirs.y;
    if (isBelowBoth)
        camera.y = std::min(own.y + up.y * distance.distFromCameraToCollisionViewPointAtHorz,
                            theirs.y + other.Up().y * distance.distFromCameraToCollisionViewPointAtHorz);
    // Stored before the ray is cast, because LookOverOtherCar may return without choosing another
    // view and then this one stands.
    now.lookAtPos = lookAt;
    now.cameraPos = camera;
    RayHit hit;
    Vector3 way = lookAt - camera;
    if (isBelowBoth && Physics::RayCast(camera, way.Normalized(), way.Length(),
                                        now.carDync->CollisionData().collideReboundLayerFilter, hit))
        LookOverOtherCar();
    now.cameraRotation = LookFromTo(now.cameraPos, now.lookAtPos);
    // ComputeBlendView starts its slide from these two points, so they are taken after a possible
    // change of view.
    now.lastSlowMotionLookAtPos = now.lookAtPos;
    now.lastSlowMotionCameraPos = now.cameraPos;
}

/// From behind and above the other car instead, when something stands in the way.
void SmoothFollowCamera::LookOverOtherCar() {
    Transform& other = *innerParam.collisionTarget;
    Ref<CarDynamicSystem> physics = other.Owner().GetComponent<CarDynamicSystem>();
    Ref<BaseCar> car = other.Owner().GetComponent<BaseCar>();
    if (!physics || !car) return;
    std::array<Vector3, 4> wheels;
    for (size_t i = 0; i < wheels.size(); ++i) {
        Transform* wheel = car->GetCarWheelTransform(WheelIndex(i));
        if (!wheel) return;
        wheels[i] = wheel->Position();
    }
    Vector3 front = (wheels[0] + wheels[1]) * 0.5f, back = (wheels[2] + wheels[3]) * 0.5f;
    // Half the front track times the steering shifts the starting point sideways, so the view
    // swings with the other car's wheels. A track of 1.6 m at a steering of 0.5 shifts it by 0.4
    // m.
    Vector3 from = back + other.Right() * Distance(wheels[1], front) * physics->CurrentCarSteering();
    Vector3 ahead = other.Position() + other.Forward() * ViewOffset().z;
    innerParam.cameraPos = ahead - (ahead - from).Normalized() * ViewDistance() + other.Up() * ViewDistance();
    innerParam.lookAtPos = ahead + other.Up() * ViewOffset().y;
}

/// Slides from the last close-up back behind the car.
void SmoothFollowCamera::ComputeBlendView() {
    InnerParam& now = innerParam;
    // Past this check the blend time is above 0, so the division below is defined and the share
    // stays between 0 and 1.
    if (now.slowMotionResetTime <= 0 || now.slowMotionResetTime > now.collisionBlendTime) return;
    // Computed anew each frame, because the goal of the slide moves along with the car.
    ComputeFollowView();
    // Falls from 1 to 0: with 0.5 s left of 2 s the view is still a quarter close-up.
    float share = now.slowMotionResetTime / now.collisionBlendTime;
    now.lookAtPos = Lerp(now.lookAtPos, now.lastSlowMotionLookAtPos, share);
    now.cameraPos = Lerp(now.cameraPos, now.lastSlowMotionCameraPos, share);
    // The rotation is rebuilt from the blended points, which keeps the looked-at point in the
    // middle throughout the slide.
    now.cameraRotation = LookFromTo(now.cameraPos, now.lookAtPos);
}

// --- focus ----------------------------------------------------------------------------------------------------------

namespace {

/// What lies between `nearest` metres and twice the focal distance stays sharp: the car, and ever more of the road.
void Focus(DepthOfField& lens, float distance) {
    constexpr float nearest = 2;
    lens.focalDistance = distance;
    // The floor of 1 m applies to distances under 3 m; the default of 12 m gives a range of 10.
    lens.focalRange = std::max(distance - nearest, 1.0f);
}

}  // namespace

// Puts the focus on the near distance and holds it there, since UpdateFocus does nothing while
// `focalTime` is 0.
void SmoothFollowCamera::ResetDOF(SceneObject& /*carObj*/) {
    if (!dofSetting.depthOfField) return;
    dofSetting.startFocalDistance = dofSetting.curFocalDistacnce = dofSetting.defFocalDistance;
    Focus(*dofSetting.depthOfField, dofSetting.defFocalDistance);
    dofSetting.depthOfField->SetEnabled(true);
    dofSetting.focalTime = 0;
}

// Needs ResetDOF before each run, because UpdateFocus switches the effect off at the end and a
// disabled effect is not started here.
void SmoothFollowCamera::PlayDOFAnimation() {
    if (dofSetting.depthOfField && dofSetting.depthOfField->IsEnabled())
        dofSetting.focalTime = dofSetting.focalInterval;
}

void SmoothFollowCamera::UpdateFocus() {
    DepthOfFieldSetting& dof = dofSetting;
    if (dof.focalTime <= 0 || !dof.depthOfField || !dof.depthOfField->IsEnabled()) return;
    dof.focalTime = std::max(0.0f, dof.focalTime - Time::FrameTime());
    // The share grows from 0 to 1 as the time runs out. With the defaults, 2 s left of 4 s puts
    // the focus at 506 m.
    dof.curFocalDistacnce = Lerp(dof.startFocalDistance, dof.desFocalDistance, 1 - dof.focalTime / dof.focalInterval);
    Focus(*dof.depthOfField, dof.curFocalDistacnce);
    // Ends when the time is up or the goal is practically reached, whichever comes first.
    if (dof.focalTime > 0 && std::fabs(dof.curFocalDistacnce - dof.desFocalDistance) >= 0.0001f) return;
    dof.focalTime = dof.curFocalDistacnce = 0;
    dof.depthOfField->SetEnabled(false);
}
