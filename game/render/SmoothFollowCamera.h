// The camera behind the player's car. Once per frame it computes where it stands and where it looks from the car's
// motion, then lays its shakes over that. After a hard hit between cars it shows both in slow motion and slides back
// behind the car.
//
// The camera effects of the tables (CameraEffectMgr) set its distance, angles and field of view while it runs.
//
// Its bodies lie in three sources: SmoothFollowCamera.cpp (views and follow), SmoothFollowCamera_Effects.cpp (shakes,
// close-up, focus) and SmoothFollowCamera_Fields.cpp (what templates can set).
#pragma once

#include <vector>

#include "game/core/Game.h"

namespace engine {
class Camera;
class DepthOfField;
}  // namespace engine
class CarDynamicSystem;
class CarPhysicBehaviour;
enum class ShakeType : int;
struct cameraDeflectData;

class SmoothFollowCamera final : public Component {
public:
    enum class CameraAllignType : int { eAllignToCarForward = 0, eAllignToCarVelo = 1, eAllignAuto = 2 };
    enum class BlendType : int { eNoBlendAtTrace = 0, eNoBlendAtCollisionCloseUp = 1, eBlendAtCollisionTrace = 2 };
    using CameraShake = Delegate<>;

    /// How the view swings into curves. Angles in degrees, speeds in degrees per s.
    struct HorzControlParam {
        static void Describe(ClassDescription<HorzControlParam>& about);
        float horzForwardMaxOffset = 1;  ///< m by which the looked-at point moves ahead when the car is pushed
        float horzMaxOffset = 0;         ///< m to the side
        float horzMaxAngle = 15;         ///< 5 is calm, 30 looks far into the curve
        float horzSteerSpeed = 15, horzReverseSteerSpeed = 15, horzSteerReleaseSpeed = 15;
    };
    struct VertControlParam {
        static void Describe(ClassDescription<VertControlParam>& about);
        float vertMaxAngle = 10;    ///< degrees that it looks down
        float vertBlendSpeed = 50;  ///< degrees per s
        float vertScale = 1;        ///< 1 keeps the view level on slopes, 0 follows the car's nose
    };
    /// How the view rolls in curves.
    struct DeflControlParam {
        static void Describe(ClassDescription<DeflControlParam>& about);
        float deflMaxAngle = 5;
        float deflSteerSpeed = 5, deflReverseSteerSpeed = 5, deflSteerReleaseSpeed = 5;
    };
    struct CameraParam {
        static void Describe(ClassDescription<CameraParam>& about);
        Vector3 viewOffset{0, 1, 1};      ///< the looked-at point, seen from the car
        float viewDistance = 6;           ///< m from there back to the camera
        float fov = 50;                   ///< degrees from bottom to top, taken on by Init
        bool refCarSteeringSpeed = true;  ///< deflect effects are as quick as the car steers
        HorzControlParam horzCtrlParam;
        VertControlParam vertCtrlParam;
        DeflControlParam deflCtrlParam;
    };

    /// How strong a hit shakes.
    struct ShakeLevel {
        static void Describe(ClassDescription<ShakeLevel>& about);
        float deltaSpeedKMH = 0;  ///< hits that cost up to this speed
        float shakeAmount = 0;    ///< m
    };
    struct CameraPositionShakeParam {
        static void Describe(ClassDescription<CameraPositionShakeParam>& about);
        bool enableCameraPositionShake = false;
        float shakeTimeLength = 1;    ///< s
        float decreaseFactor = 0.5f;  ///< m lost per s
        float shakeScale = 1;
        bool usePosBlend = false;  ///< softer: half way between the last place and the next
    };
    /// Per axis: the largest swing in degrees, what is left of it after each bounce, and its top speed in degrees/s.
    struct CameraRotationShakeParam {
        static void Describe(ClassDescription<CameraRotationShakeParam>& about);
        bool enableCameraRotationShake = false;
        float horzShakeMaxOffAngle = 10, horzShakeAttenuation = 0.5f, horzShakeBlendSpeedMax = 100;
        float vertShakeMaxOffAngle = 10, vertShakeAttenuation = 0.5f, vertShakeBlendSpeedMax = 100;
        float deflShakeMaxOffAngle = 10, deflShakeAttenuation = 0.5f, deflShakeBlendSpeedMax = 100;
    };
    struct CameraShakeAmountParam {
        static void Describe(ClassDescription<CameraShakeAmountParam>& about);
        std::vector<ShakeLevel> collisionShakeLevels;          ///< by rising speed; for hits from all directions
        float linearShakeMinKMH = 0, linearShakeMaxKMH = 100;  ///< for landings and the turning shake
        float linearShakeMinAmount = 0, linearShakeMaxAmount = 0.5f;
    };
    struct CameraShakeParam {
        static void Describe(ClassDescription<CameraShakeParam>& about);
        CameraPositionShakeParam posShake;
        CameraRotationShakeParam rotShake;
        CameraShakeAmountParam shakeAmount;
    };
    /// Where the close-up after a hit stands, in m behind and above the player's car.
    struct CameraSlowMotion {
        static void Describe(ClassDescription<CameraSlowMotion>& about);
        float distFromCameraToCollisionViewPointAtHorz = 4, distFromCameraToCollisionViewPointAtVert = 3.5f;
    };

    struct PublicParam {
        static void Describe(ClassDescription<PublicParam>& about);
        int currentCameraIndex = -1;  ///< the selected view, from 1
        CameraParam curCamParam;
        CameraShakeParam cameraShakeParam;
        CameraSlowMotion cameraSlowMotion;
        bool viewPointFixRelToCar = true;  ///< the swing turns about the car instead of about the looked-at point
        CameraAllignType camAllignType = CameraAllignType::eAllignToCarForward;
        float blendSpeedMin = 90, blendSpeedMax = 90;  ///< degrees per s, when aligned with the car's velocity
        float maxBlendAngle = 90;                      ///< degrees at which blendSpeedMax is reached
        bool useFixViewDist = false;
        float fixViewDist = 10;  ///< m
    };

    /// The view moves its focus from the car into the distance when a race starts.
    struct DepthOfFieldSetting {
        static void Describe(ClassDescription<DepthOfFieldSetting>& about);
        float defFocalDistance = 12, desFocalDistance = 1000;  ///< m
        float focalInterval = 4;                               ///< s
        Ref<DepthOfField> depthOfField;
        float focalTime = 0;  ///< s left
        float startFocalDistance = 0, curFocalDistacnce = 0;
    };

    static void Describe(ClassDescription<SmoothFollowCamera>& about);

    // set-up of a race
    Ref<Transform> target;  ///< the followed car; set it, then call Init
    void Init();
    void EnableCamera(bool bEnable);
    void ResetCamera();  ///< view offset, distance and field of view as they were authored

    // views, as the player switches them
    void NeedSwitchCamera();              ///< the next one
    void SetCurrentCameraIdx(int index);  ///< one that does not exist selects the first
    int CurrentCameraIdx() const { return publicParam.currentCameraIndex; }
    int CameraGroupCount() const { return innerParam.cameraGroupCount; }
    void SetCameraGroupCount(int count) { innerParam.cameraGroupCount = count; }

    // what the camera effects read and write
    float FiledOfView() const;  ///< 0 without a camera
    void SetFiledOfView(float degrees);
    float ViewDistance() const;
    void SetViewDistance(float distance) { publicParam.curCamParam.viewDistance = distance; }
    Vector3 ViewOffset() const { return publicParam.curCamParam.viewOffset; }
    void SetViewOffset(Vector3 offset) { publicParam.curCamParam.viewOffset = offset; }
    float VertMaxAngle() const { return publicParam.curCamParam.vertCtrlParam.vertMaxAngle; }
    void SetVertMaxAngle(float degrees) { publicParam.curCamParam.vertCtrlParam.vertMaxAngle = degrees; }
    float VertScale() const { return publicParam.curCamParam.vertCtrlParam.vertScale; }
    void SetVertScale(float scale) { publicParam.curCamParam.vertCtrlParam.vertScale = scale; }
    float HorzMaxOffset() const { return publicParam.curCamParam.horzCtrlParam.horzMaxOffset; }
    void SetHorzMaxOffset(float offset) { publicParam.curCamParam.horzCtrlParam.horzMaxOffset = offset; }
    float HorzMaxAngle() const { return publicParam.curCamParam.horzCtrlParam.horzMaxAngle; }
    void SetHorzMaxAngle(float degrees) { publicParam.curCamParam.horzCtrlParam.horzMaxAngle = degrees; }
    float DeflMaxAngle() const { return publicParam.curCamParam.deflCtrlParam.deflMaxAngle; }
    void SetDeflMaxAngle(float degrees) { publicParam.curCamParam.deflCtrlParam.deflMaxAngle = degrees; }
    void SetCameraHorzAndDeflParam(const cameraDeflectData& cameraData);
    float TimeInterval() const { return deltaTime; }  ///< s of this frame, at the race's speed
    bool NeedUpdateTransform() const { return innerParam.needUpdateTransform; }
    void SetNeedUpdateTransform(bool needed) { innerParam.needUpdateTransform = needed; }

    // shakes
    /// `speedChange` in km/h, `veloLost` in m/s in the world.
    void TriggerCamShake(float speedChange, ShakeType shakeType, Vector3 veloLost);
    float GetShakeAmount(float speedChange) const;
    /// Moves and nods the view for this frame; `noiseOffset` is seen from the camera.
    void SetCameraShakeOffset(Vector3 noiseOffset, float cameraShakeScale);
    CameraShake shakeEvent;  ///< raised each frame after the view stands

    // close-up after a hit between cars, in s of real time
    void StartCollision(Transform* collisionTarget, float slowMotionTimeLength, float collisionBlendTime);
    void StopCollision();

    // focus at the start
    void ResetDOF(SceneObject& carObj);
    void PlayDOFAnimation();

    PublicParam publicParam;
    DepthOfFieldSetting dofSetting;

    void OnCreate() override;
    void OnFrame() override;

private:
    struct InnerParam {
        Ref<Camera> camera;
        Ref<CarDynamicSystem> carDync;
        Ref<CarPhysicBehaviour> carPhxBehv;
        bool needUpdateTransform = false;
        float curHorzAngle = 0, curVertAngle = 0, curDeflAngle = 0;  ///< degrees
        float curHorzOffset = 0, curHorzForwardOffset = 0;           ///< m
        float shakeTimeCountDown = 0, shakeAmount = 0;
        ShakeType camShakeType{};
        Vector3 lookAtPos, cameraPos;
        Quaternion cameraRotation;
        int cameraGroupCount = 0;
        Ref<Transform> collisionTarget;
        float slowMotionTimeLength = 0, slowMotionResetTime = -1, collisionBlendTime = 2;
        Vector3 lastSlowMotionLookAtPos, lastSlowMotionCameraPos;
        BlendType currentBlendType = BlendType::eNoBlendAtTrace;
        float curVertShakeOffAngle = 0, curHorzShakeOffAngle = 0, curDeflShakeOffAngle = 0;
        float lockVertAngle = 0, lockHorzAngle = 0, lockDeflAngle = 0;
        bool canLockHorzAngle = true, canLockDeflAngle = true, canLockVertAngle = true;
        Vector3 camShakeOffsetLast;
    };
    struct Steering {
        bool isLeft = false, isRight = false;  ///< held
        float value = 0;                       ///< where the wheels point
    };
    /// One turning axis of the view that follows the steering and is shaken by hits.
    struct Swing {
        float &angle, &shakeOffset;
        float lockedAngle;
        bool& canLock;
        float maxAngle, steerSpeed, reverseSteerSpeed, releaseSpeed;
        float shakeAttenuation, shakeSpeedMax;
    };

    // the frame
    void UpdateView();
    void UpdateControlParams();
    void UpdateSwing(Swing swing, const Steering& steering) const;
    void UpdatePitch();
    void UpdateLookAtShifts();
    Steering ReadSteering() const;

    // follow
    void ComputeFollowView();
    void ComputeVelocityView(Vector3 gravityDir, Vector3 offset);
    Vector3 TravelDirection() const;
    void PlaceBehindLookAt();

    // shakes, close-up, focus
    float LevelAmount(float speedChange) const;
    Vector3 RandomShake() const;
    void TriggerRotationShake(Vector3 veloLost);
    void UpdatePositionShake();
    void ComputeCollisionView();
    void ComputeCloseUpView();
    void LookOverOtherCar();
    void ComputeBlendView();
    void UpdateFocus();

    float deltaTime = 0;
    InnerParam innerParam;
    CameraParam oriParameter;
    Vector3 lastUp{0, 1, 0};
};
