// The race camera's views and how it follows the car.
#include "game/render/SmoothFollowCamera.h"

#include "engine/render/Camera.h"
#include "engine/render/ScreenEffects.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/core/RaceState.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarPhysicSystem.h"
#include "game/physics/CarSurroundings.h"
#include "game/race/RecordBrowseCamera.h"
#include "game/render/WeatherModule.h"
#include "game/tables/TableRows.h"

namespace {

/// A turn that is slower than this many degrees away counts as done.
constexpr float shakeEnd = 1;

}  // namespace

// --- set-up ---------------------------------------------------------------------------------------------------------

void SmoothFollowCamera::OnCreate() {
    innerParam.camera = GetComponent<Camera>();
    dofSetting.depthOfField = GetComponent<DepthOfField>();
    deltaTime = Time::FrameTime();
    auto& levels = publicParam.cameraShakeParam.shakeAmount.collisionShakeLevels;
    if (levels.empty()) levels = {{10, 0}, {80, 0.15f}, {150, 0.3f}, {100000000, 0.5f}};
    oriParameter = publicParam.curCamParam;  // not at the start: a race may reset the camera before its first frame
}

void SmoothFollowCamera::Init() {
    RecordBrowseCameraManager::Instance().Init(*this);
    innerParam.carDync = target ? target->Owner().GetComponent<CarDynamicSystem>() : nullptr;
    innerParam.carPhxBehv =
        target && CarSurroundings::UsesForceModel() ? target->Owner().GetComponent<CarPhysicBehaviour>() : nullptr;
    innerParam.curDeflAngle = innerParam.curHorzAngle = innerParam.curHorzOffset = 0;
    innerParam.curVertAngle = VertMaxAngle();
    SetFiledOfView(publicParam.curCamParam.fov);
    if (!innerParam.carDync) return;
    ComputeFollowView();
    auto& onHit = innerParam.carDync->CollisionCalcData().camShakeAction;
    onHit.Remove(this, &SmoothFollowCamera::TriggerCamShake);  // a race may be set up again with the same car
    onHit.Add(this, &SmoothFollowCamera::TriggerCamShake);
}

void SmoothFollowCamera::EnableCamera(bool bEnable) {
    innerParam.needUpdateTransform = bEnable;
    if (Owner().IsActiveSelf() != bEnable) Owner().SetActive(bEnable);
    WeatherModule::instance()->EnabledCamera(bEnable);
    if (bEnable) UpdateView();  // it is in place in the first frame that shows it
}

/// What camera effects wrote into the swing, pitch and roll stays.
void SmoothFollowCamera::ResetCamera() {
    CameraParam& current = publicParam.curCamParam;
    current.viewOffset = oriParameter.viewOffset;
    current.viewDistance = oriParameter.viewDistance;
    current.fov = oriParameter.fov;
    current.refCarSteeringSpeed = oriParameter.refCarSteeringSpeed;
}

// --- views and what effects set -------------------------------------------------------------------------------------

void SmoothFollowCamera::NeedSwitchCamera() { SetCurrentCameraIdx(publicParam.currentCameraIndex + 1); }

void SmoothFollowCamera::SetCurrentCameraIdx(int index) {
    publicParam.currentCameraIndex = index < 1 || index > innerParam.cameraGroupCount ? 1 : index;
}

float SmoothFollowCamera::FiledOfView() const { return innerParam.camera ? innerParam.camera->fieldOfView : 0; }

void SmoothFollowCamera::SetFiledOfView(float degrees) {
    if (innerParam.camera) innerParam.camera->fieldOfView = degrees;
}

float SmoothFollowCamera::ViewDistance() const {
    return publicParam.useFixViewDist ? publicParam.fixViewDist : publicParam.curCamParam.viewDistance;
}

void SmoothFollowCamera::SetCameraHorzAndDeflParam(const cameraDeflectData& cameraData) {
    float steeringSpeed = 1;
    if (innerParam.carDync && publicParam.curCamParam.refCarSteeringSpeed) {
        float ofWheels = innerParam.carDync->DebugData().CommonCalcData.carWheelSteeringSpeed;
        if (!std::isnan(ofWheels)) steeringSpeed = ofWheels;
    }
    if (CarPhysicBehaviour* forces = innerParam.carPhxBehv.Get()) {
        float ofForces = forces->CarDataState().steeringSpeed;
        if (forces->CarPhysicSys().IsOnDrifting()) ofForces = forces->DriftCfg().steeringSpeed;
        steeringSpeed = std::isnan(forces->CarDataState().steeringSpeed) ? 1 : std::fabs(ofForces);
    }
    HorzControlParam& swing = publicParam.curCamParam.horzCtrlParam;
    swing.horzMaxOffset = cameraData.m_cameraHorzOffset;
    swing.horzMaxAngle = cameraData.m_cameraHorzDeflect;
    swing.horzSteerSpeed = steeringSpeed * cameraData.m_cameraHorzDampPos;
    swing.horzReverseSteerSpeed = steeringSpeed * cameraData.m_cameraHorzDampNeg;
    swing.horzSteerReleaseSpeed = steeringSpeed * cameraData.m_cameraHorzDampRelease;
    DeflControlParam& roll = publicParam.curCamParam.deflCtrlParam;
    roll.deflMaxAngle = cameraData.m_cameraTwistDeflect;
    roll.deflSteerSpeed = steeringSpeed * cameraData.m_cameraTwistDampPos;
    roll.deflReverseSteerSpeed = steeringSpeed * cameraData.m_cameraTwistDampNeg;
    roll.deflSteerReleaseSpeed = steeringSpeed * cameraData.m_cameraTwistDampRelease;
}

// --- the frame ------------------------------------------------------------------------------------------------------

void SmoothFollowCamera::OnFrame() {
    RaceState* race = RaceState::Current();
    deltaTime = Time::FrameTime() * (race ? race->RacePlaySpeedScale() : 1);
    UpdateView();
    UpdateFocus();
    RecordBrowseCameraManager::Instance().Update();
}

void SmoothFollowCamera::UpdateView() {
    RaceState* race = RaceState::Current();
    if (!target || !innerParam.carDync || !race || race->IsPause()) return;
    UpdateControlParams();
    if (innerParam.currentBlendType == BlendType::eNoBlendAtTrace) ComputeFollowView();
    else ComputeCollisionView();
    UpdatePositionShake();
    Place().SetPose(innerParam.cameraPos, innerParam.cameraRotation);
    shakeEvent();
}

void SmoothFollowCamera::UpdateControlParams() {
    InnerParam& now = innerParam;
    const CameraParam& view = publicParam.curCamParam;
    const CameraRotationShakeParam& shake = publicParam.cameraShakeParam.rotShake;
    const HorzControlParam& swing = view.horzCtrlParam;
    const DeflControlParam& roll = view.deflCtrlParam;
    Steering steering = ReadSteering();
    UpdateSwing({now.curHorzAngle, now.curHorzShakeOffAngle, now.lockHorzAngle, now.canLockHorzAngle,
                 swing.horzMaxAngle, swing.horzSteerSpeed, swing.horzReverseSteerSpeed, swing.horzSteerReleaseSpeed,
                 shake.horzShakeAttenuation, shake.horzShakeBlendSpeedMax},
                steering);
    UpdateSwing({now.curDeflAngle, now.curDeflShakeOffAngle, now.lockDeflAngle, now.canLockDeflAngle, roll.deflMaxAngle,
                 roll.deflSteerSpeed, roll.deflReverseSteerSpeed, roll.deflSteerReleaseSpeed,
                 shake.deflShakeAttenuation, shake.deflShakeBlendSpeedMax},
                steering);
    UpdatePitch();
    UpdateLookAtShifts();
}

SmoothFollowCamera::Steering SmoothFollowCamera::ReadSteering() const {
    if (CarPhysicBehaviour* forces = innerParam.carPhxBehv.Get())
        return {forces->InputLeft(), forces->InputRight(), forces->CarDataState().carSteeringAngle};
    const CarDynamicSystem& car = *innerParam.carDync;
    return {car.IsCarSteeringLeft(), car.IsCarSteeringRight(), car.CurrentCarSteering()};
}

void SmoothFollowCamera::UpdateSwing(Swing swing, const Steering& steering) const {
    if (std::fabs(swing.shakeOffset) > shakeEnd) {  // a hit turned the view: it bounces about where it was
        float goal = swing.lockedAngle + swing.shakeOffset;
        float speed = Clamp01(std::fabs((swing.angle - goal) / swing.shakeOffset)) * swing.shakeSpeedMax;
        swing.angle = MoveTowards(swing.angle, goal, std::max(0.05f, speed * deltaTime));
        if (std::fabs(goal - swing.angle) <= shakeEnd) swing.shakeOffset *= -swing.shakeAttenuation;
        return;
    }
    swing.canLock = true;
    if (steering.isLeft == steering.isRight) {
        swing.angle = MoveTowards(swing.angle, 0, deltaTime * swing.releaseSpeed);
    } else if (std::fabs(swing.angle) <= swing.maxAngle) {
        bool isCounter = steering.isLeft ? steering.value > 0 : steering.value < 0;
        float step = deltaTime * (isCounter ? swing.reverseSteerSpeed : swing.steerSpeed);
        swing.angle = std::clamp(swing.angle + (steering.isLeft ? -step : step), -swing.maxAngle, swing.maxAngle);
    } else {  // the limit was lowered
        float limit = swing.angle < 0 ? -swing.maxAngle : swing.maxAngle;
        swing.angle = MoveTowards(swing.angle, limit, deltaTime * swing.releaseSpeed);
    }
}

void SmoothFollowCamera::UpdatePitch() {
    InnerParam& now = innerParam;
    const VertControlParam& pitch = publicParam.curCamParam.vertCtrlParam;
    const CameraRotationShakeParam& shake = publicParam.cameraShakeParam.rotShake;
    CarDebug& car = now.carDync->DebugData();
    Vector3 down = car.GravitySetting.gravityDir;
    Vector3 forward = target->Forward();
    if (car.JumpCalcData.isJumping && car.JumpCalcData.rollingSpeed != 0)
        forward = ProjectOnPlane(now.carDync->CarVelocity(), down).Normalized();
    float carPitch = Angle(-forward, down) - 90;
    if (std::fabs(now.curVertShakeOffAngle) <= shakeEnd) {
        now.canLockVertAngle = true;
        float goal = carPitch + pitch.vertMaxAngle - carPitch * pitch.vertScale;
        float limit = Angle(target->Up(), down) - 90;
        if (goal < carPitch) goal = carPitch;
        else if (goal > limit) goal = limit;
        now.curVertAngle = MoveTowards(now.curVertAngle, std::min(goal, 90.0f), deltaTime * pitch.vertBlendSpeed);
        return;
    }
    float cameraPitch = Angle(-Place().Forward(), down) - 90;
    float goal = std::min(carPitch + now.lockVertAngle, 90.0f);
    if (std::fabs(cameraPitch - goal - now.curVertShakeOffAngle) < shakeEnd)
        now.curVertShakeOffAngle *= -shake.vertShakeAttenuation;
    goal += now.curVertShakeOffAngle;
    float speed = Clamp01(std::fabs(cameraPitch - goal) / shake.vertShakeMaxOffAngle) * shake.vertShakeBlendSpeedMax;
    now.curVertAngle = MoveTowards(now.curVertAngle, goal, std::max(0.05f, speed * deltaTime));
}

void SmoothFollowCamera::UpdateLookAtShifts() {
    const HorzControlParam& swing = publicParam.curCamParam.horzCtrlParam;
    const CarStateData& car = innerParam.carDync->CarDataCurrentFrame();
    float side = swing.horzMaxAngle == 0
                     ? 0
                     : std::clamp(innerParam.curHorzAngle / swing.horzMaxAngle, -1.0f, 1.0f) * swing.horzMaxOffset;
    innerParam.curHorzOffset = Lerp(innerParam.curHorzOffset, side, deltaTime);

    float ahead = 0;
    if (!innerParam.carDync->IsCarReversing() && car.collisionTimeLength >= 0.1f)
        ahead =
            std::clamp((car.speed - car.velocityLastFrame.Length()) * -0.5f, -1.0f, 1.0f) * swing.horzForwardMaxOffset;
    innerParam.curHorzForwardOffset = Lerp(innerParam.curHorzForwardOffset, ahead, deltaTime);
}

// --- follow ---------------------------------------------------------------------------------------------------------

Vector3 SmoothFollowCamera::TravelDirection() const {
    const CarJumpCalcData& jump = innerParam.carDync->DebugData().JumpCalcData;
    bool isSpinning = jump.isJumping && jump.rollType == RollType::eRollDrifting && jump.rollingSpeed != 0;
    return isSpinning ? innerParam.carDync->CarVelocity() : target->Forward();
}

void SmoothFollowCamera::ComputeFollowView() {
    InnerParam& now = innerParam;
    Vector3 down = now.carDync->DebugData().GravitySetting.gravityDir;
    Vector3 offset = ViewOffset() + Vector3{now.curHorzOffset, 0, now.curHorzForwardOffset};
    if (publicParam.camAllignType == CameraAllignType::eAllignToCarVelo) return ComputeVelocityView(down, offset);

    Vector3 up = -down;
    if (publicParam.camAllignType == CameraAllignType::eAllignAuto) {
        now.curVertAngle = VertMaxAngle();
        const CarStateData& car = now.carDync->CarDataCurrentFrame();
        Vector3 ground = car.isInJumpingBoardRange ? -down : car.groundNormal;
        lastUp = Slerp(lastUp, ground, 5 * Time::FrameTime()).Normalized();
        up = lastUp;
    }
    Vector3 forward = ProjectOnPlane(TravelDirection(), up).Normalized();
    if (forward == Vector3::Zero())
        forward = ProjectOnPlane(Place().Forward(), up).Normalized();  // it stands on its nose
    Quaternion base = Quaternion::LookRotation(forward, up);
    Quaternion swung = base * Quaternion::Euler(0, -now.curHorzAngle, 0);
    now.lookAtPos = target->Position() + (publicParam.viewPointFixRelToCar ? swung : base) * offset;
    now.cameraRotation = swung * Quaternion::Euler(now.curVertAngle, 0, now.curDeflAngle);
    PlaceBehindLookAt();
}

void SmoothFollowCamera::ComputeVelocityView(Vector3 gravityDir, Vector3 offset) {
    InnerParam& now = innerParam;
    Vector3 travel = now.carDync->CarSpeed() < 0.01f ? target->Forward() : now.carDync->CarVelocity();
    Quaternion base = Quaternion::LookRotation(ProjectOnPlane(travel, gravityDir).Normalized(), -gravityDir);
    now.lookAtPos = target->Position() + base * offset;
    Quaternion goal = base * Quaternion::Euler(now.curVertAngle, 0, now.curDeflAngle);
    float away = Angle(goal * Vector3::Forward(), Place().Forward());
    float speed = Lerp(publicParam.blendSpeedMin, publicParam.blendSpeedMax, away / publicParam.maxBlendAngle);
    now.cameraRotation = away == 0 ? goal : Slerp(Place().Rotation(), goal, speed * deltaTime / away);
    PlaceBehindLookAt();
}

void SmoothFollowCamera::PlaceBehindLookAt() {
    innerParam.cameraPos = innerParam.lookAtPos - innerParam.cameraRotation * Vector3::Forward() * ViewDistance();
}
