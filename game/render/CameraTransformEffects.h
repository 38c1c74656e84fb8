// The camera effects that move the race camera. They set the parameters of its view and leave the last values behind
// when they end; the next effect starts from there.
#pragma once

#include "game/render/CameraEffect.h"

class SmoothFollowCamera;
struct cameraDeflectData;
struct cameraDistData;
struct cameraFOVData;
struct cameraShakeData;

/// The way from the values that an effect found to its own. It goes by the time of the frame that is about to be drawn,
/// so that uneven frames don't show.
class CameraBlend {
public:
    void Start(float seconds) { whole = left = seconds, isFresh = true; }
    bool IsOver() const { return left <= 0; }
    float Advance();  ///< how much of the found values is still there: 1 at first, then falling to 0

private:
    float whole = 1, left = 1;  ///< s
    bool isFresh = true;
};

/// How far the view swings and rolls in curves.
class CameraDeflectEffect final : public IUserOnRenderImage {
public:
    explicit CameraDeflectEffect(SmoothFollowCamera* camera);
    void OnActive(const CameraEffectDataBase& effectData) override;
    void Inactive() override {}
    void OnUpdate(bool bActive, const CameraEffectMgr& effectMgr, const CarDynamicSystem& carDync) override;

private:
    Ref<SmoothFollowCamera> smoothCameraCmp;
    const cameraDeflectData* cameraData = nullptr;
};

/// Where the view looks and from how far.
class CameraDistEffect final : public IUserOnRenderImage {
public:
    explicit CameraDistEffect(SmoothFollowCamera* camera);
    void OnActive(const CameraEffectDataBase& effectData) override;
    void Inactive() override;
    void OnUpdate(bool bActive, const CameraEffectMgr& effectMgr, const CarDynamicSystem& carDync) override;

private:
    struct View {
        Vector3 offset;
        float distance = 0, vertMaxAngle = 0, vertScale = 1;
    };
    static View Blend(const View& a, const View& b, float share);

    Ref<SmoothFollowCamera> smoothCameraCmp;
    const cameraDistData* cameraData = nullptr;
    const cameraTriggerRangeData* rangeData = nullptr;
    CameraBlend blend;
    View start;
};

class CameraFOVEffect final : public IUserOnRenderImage {
public:
    explicit CameraFOVEffect(SmoothFollowCamera* camera);
    void OnActive(const CameraEffectDataBase& effectData) override;
    void Inactive() override;
    void OnUpdate(bool bActive, const CameraEffectMgr& effectMgr, const CarDynamicSystem& carDync) override;

private:
    Ref<SmoothFollowCamera> smoothCameraCmp;
    const cameraFOVData* cameraData = nullptr;
    const cameraTriggerRangeData* rangeData = nullptr;
    CameraBlend blend;
    float orgFOV = 0;
};

/// A steady tremble, as under nitro.
class CameraShakeEffect final : public IUserOnRenderImage {
public:
    explicit CameraShakeEffect(SmoothFollowCamera* camera);
    void OnActive(const CameraEffectDataBase& effectData) override;
    void Inactive() override { EndCameraShake(); }
    void OnUpdate(bool, const CameraEffectMgr&, const CarDynamicSystem&) override {}

private:
    void UpdateCameraShake();
    void EndCameraShake();
    Vector3 PerlinShake() const;

    Ref<SmoothFollowCamera> smoothCameraCmp;
    const cameraShakeData* cameraData = nullptr;
    float shakeTime = -1;  ///< s left
};

/// Single bumps with random pauses, as of a rough road.
class CameraRandTimeShakeEffect final : public IUserOnRenderImage {
public:
    explicit CameraRandTimeShakeEffect(SmoothFollowCamera* camera);
    void OnActive(const CameraEffectDataBase& effectData) override;
    void Inactive() override { EndCameraShake(); }
    void OnUpdate(bool, const CameraEffectMgr&, const CarDynamicSystem&) override {}

private:
    void UpdateCameraShake();
    void EndCameraShake();
    Vector3 RandomNoise() const;

    Ref<SmoothFollowCamera> smoothCameraCmp;
    const cameraShakeData* cameraData = nullptr;
    float shakeOnceTime = -1, shakeSpaceTime = -1;  ///< s left of this bump, and of the pause before it
    Vector3 randNoise;
};
