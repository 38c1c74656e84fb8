/*
 * Carries rows of effect data over to the chase camera. OnActive picks the row with a dynamic_cast
 * to the kind its effect needs; a row of another kind gives null, and the effect then does
 * nothing. Swing, distance and field of view write their values in OnUpdate, the last two fading
 * from what they found through CameraBlend and following a range if there is one. The two shakes
 * leave OnUpdate empty and hang on the camera's shakeEvent instead, so OnActive has to subscribe
 * and Inactive to unsubscribe.
 */
#include "game/render/CameraTransformEffects.h"

#include <utility>

#include "engine/base/Noise.h"
#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "game/render/CameraEffectMgr.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/tables/TableRows.h"

namespace {

/// 0 without a range, so that the plain values hold.
float RangeShare(const cameraTriggerRangeData* range, const CameraEffectMgr& effectMgr,
                 const CarDynamicSystem& carDync) {
    return range ? effectMgr.GetRangeModePercent(*range, carDync) : 0;
}

}  // namespace

// The first call after Start gives 1 without taking time off, so the fade begins exactly at the
// found values. With 0.5 s and frames of 0.1 s it gives 1, 0.8, 0.6 and so on down to 0. The check
// of what is left also keeps a length of 0 out of the division.
float CameraBlend::Advance() {
    if (left <= 0) return 0;
    if (!std::exchange(isFresh, false)) left = std::max(0.0f, left - Time::FrameTime());
    return left / whole;
}

// --- swing and roll -------------------------------------------------------------------------------------------------

CameraDeflectEffect::CameraDeflectEffect(SmoothFollowCamera* camera) : smoothCameraCmp(camera) {}

void CameraDeflectEffect::OnActive(const CameraEffectDataBase& effectData) {
    // Only a pointer to the row is kept, so the row has to live for as long as updates come.
    cameraData = dynamic_cast<const cameraDeflectData*>(effectData.cameraData);
    if (smoothCameraCmp && cameraData) smoothCameraCmp->SetCameraHorzAndDeflParam(*cameraData);
}

/// Again each frame: the speeds go with the car's steering.
void CameraDeflectEffect::OnUpdate(bool bActive, const CameraEffectMgr&, const CarDynamicSystem&) {
    if (smoothCameraCmp && cameraData && !bActive) smoothCameraCmp->SetCameraHorzAndDeflParam(*cameraData);
}

// --- distance -------------------------------------------------------------------------------------------------------

CameraDistEffect::CameraDistEffect(SmoothFollowCamera* camera) : smoothCameraCmp(camera) {}

CameraDistEffect::View CameraDistEffect::Blend(const View& a, const View& b, float share) {
    return {Lerp(a.offset, b.offset, share), Lerp(a.distance, b.distance, share),
            Lerp(a.vertMaxAngle, b.vertMaxAngle, share), Lerp(a.vertScale, b.vertScale, share)};
}

void CameraDistEffect::OnActive(const CameraEffectDataBase& effectData) {
    cameraData = dynamic_cast<const cameraDistData*>(effectData.cameraData);
    rangeData = effectData.rangeData;
    if (!smoothCameraCmp || !cameraData) return;
    blend.Start(cameraData->m_distStepTime);
    // The view is taken as it stands, even halfway through an earlier blend, so that the move
    // starts without a jump.
    const auto& view = smoothCameraCmp->publicParam.curCamParam;
    start = {view.viewOffset, view.viewDistance, view.vertCtrlParam.vertMaxAngle, view.vertCtrlParam.vertScale};
}

void CameraDistEffect::OnUpdate(bool bActive, const CameraEffectMgr& effectMgr, const CarDynamicSystem& carDync) {
    // With a range the work goes on after the blend, as the share still changes with the car.
    // Without one nothing is left to do: a blend that has run down wrote the goal itself in its
    // last step, with a share of 0.
    if (!smoothCameraCmp || !cameraData || bActive || (!rangeData && blend.IsOver())) return;
    const cameraDistData& row = *cameraData;
    View plain{{row.m_vpointOffsetX, row.m_vpointOffsetY, row.m_vpointOffsetZ},
               row.m_cameraDist,
               row.m_cameraVertDeflect,
               row.m_cameraVertScale};
    View full{{row.m_vpointOffsetXMod, row.m_vpointOffsetYMod, row.m_vpointOffsetZMod},
              row.m_cameraDistMod,
              row.m_cameraVertDeflectMod,
              row.m_cameraVertScaleMod};
    // Two blends follow each other: the range picks the goal between the plain and the Mod values,
    // then time leads from the start to it. Distances of 5 and 7 at a share of 0.5 make a goal of
    // 6; from a start of 4 with a quarter of the time left the view stands at 5.5.
    View goal = Blend(plain, full, RangeShare(rangeData, effectMgr, carDync));
    View now = Blend(goal, start, blend.Advance());
    smoothCameraCmp->SetViewOffset(now.offset);
    smoothCameraCmp->SetViewDistance(now.distance);
    smoothCameraCmp->SetVertMaxAngle(now.vertMaxAngle);
    smoothCameraCmp->SetVertScale(now.vertScale);
}

// Without a row OnUpdate turns back at its first check, so a late call can't move the view any
// more.
void CameraDistEffect::Inactive() { cameraData = nullptr, rangeData = nullptr; }

// --- field of view --------------------------------------------------------------------------------------------------

CameraFOVEffect::CameraFOVEffect(SmoothFollowCamera* camera) : smoothCameraCmp(camera) {}

void CameraFOVEffect::OnActive(const CameraEffectDataBase& effectData) {
    cameraData = dynamic_cast<const cameraFOVData*>(effectData.cameraData);
    rangeData = effectData.rangeData;
    if (!smoothCameraCmp || !cameraData) return;
    blend.Start(cameraData->m_fovStepTime);
    orgFOV = smoothCameraCmp->FiledOfView();
}

void CameraFOVEffect::OnUpdate(bool bActive, const CameraEffectMgr& effectMgr, const CarDynamicSystem& carDync) {
    if (!smoothCameraCmp || !cameraData || bActive || (!rangeData && blend.IsOver())) return;
    float goal = Lerp(cameraData->m_cameraFOV, cameraData->m_cameraFOVMod, RangeShare(rangeData, effectMgr, carDync));
    // The share counts what is left of the old angle, so the goal comes first: a goal of 70, a
    // found 60 and half the time left give 65.
    smoothCameraCmp->SetFiledOfView(Lerp(goal, orgFOV, blend.Advance()));
}

void CameraFOVEffect::Inactive() { cameraData = nullptr, rangeData = nullptr; }

// --- tremble --------------------------------------------------------------------------------------------------------

CameraShakeEffect::CameraShakeEffect(SmoothFollowCamera* camera) : smoothCameraCmp(camera) {}

void CameraShakeEffect::OnActive(const CameraEffectDataBase& effectData) {
    EndCameraShake();  // the next stage of the same effect must not shake twice
    cameraData = dynamic_cast<const cameraShakeData*>(effectData.cameraData);
    if (cameraData) shakeTime = cameraData->m_shakeTime;
    if (smoothCameraCmp) smoothCameraCmp->shakeEvent.Add(this, &CameraShakeEffect::UpdateCameraShake);
}

void CameraShakeEffect::EndCameraShake() {
    if (smoothCameraCmp) smoothCameraCmp->shakeEvent.Remove(this, &CameraShakeEffect::UpdateCameraShake);
}

// Runs when the camera raises shakeEvent. A row with -1 shakes until Inactive; 0 and other
// negative lengths don't shake at all. Time is taken off after the offset is set, so 0.05 s at
// frames of 0.02 s shakes three times.
void CameraShakeEffect::UpdateCameraShake() {
    if (!smoothCameraCmp || !cameraData) return;
    bool isEndless = cameraData->m_shakeTime == -1;
    if (!isEndless && (cameraData->m_shakeTime <= 0 || shakeTime <= 0)) return;
    smoothCameraCmp->SetCameraShakeOffset(PerlinShake(), cameraData->m_shakeScale);
    if (shakeTime > 0) shakeTime -= Time::FrameTime();
}

// Reads the noise along two different lines, so that the two values don't move as one, and shifts
// them to -0.5..0.5. A noise of 0.8 with a drawn magnitude of 0.2 gives 0.06. The magnitudes are
// drawn anew in each call, while x and z share the same noise. The caller has to check cameraData
// first.
Vector3 CameraShakeEffect::PerlinShake() const {
    const cameraShakeData& row = *cameraData;
    float time = float(Time::GameTime()) * row.m_shakeFrequency;
    float first = Clamp01(Noise(time, 0)) - 0.5f, second = Clamp01(Noise(0, time)) - 0.5f;
    Random& random = Random::Shared();
    return {first * random.Range(row.m_shakeMagnitudeMinX, row.m_shakeMagnitudeMaxX),
            second * random.Range(row.m_shakeMagnitudeMinY, row.m_shakeMagnitudeMaxY),
            first * random.Range(row.m_shakeMagnitudeMinZ, row.m_shakeMagnitudeMaxZ)};
}

// --- bumps ----------------------------------------------------------------------------------------------------------

CameraRandTimeShakeEffect::CameraRandTimeShakeEffect(SmoothFollowCamera* camera) : smoothCameraCmp(camera) {}

void CameraRandTimeShakeEffect::OnActive(const CameraEffectDataBase& effectData) {
    EndCameraShake();
    // With both at -1 the first update draws a pause and a bump instead of shaking, and the rest
    // of an earlier bump is never measured against the length in a new row.
    shakeOnceTime = shakeSpaceTime = -1;
    cameraData = dynamic_cast<const cameraShakeData*>(effectData.cameraData);
    if (smoothCameraCmp) smoothCameraCmp->shakeEvent.Add(this, &CameraRandTimeShakeEffect::UpdateCameraShake);
}

void CameraRandTimeShakeEffect::EndCameraShake() {
    if (smoothCameraCmp) smoothCameraCmp->shakeEvent.Remove(this, &CameraRandTimeShakeEffect::UpdateCameraShake);
}

// Goes round between pause and bump. The pause counts down to below 0, then the bump runs in that
// same call, and once its time is used up the next pair is drawn.
void CameraRandTimeShakeEffect::UpdateCameraShake() {
    if (!smoothCameraCmp || !cameraData) return;
    if (shakeSpaceTime >= 0) shakeSpaceTime -= Time::FrameTime();
    if (shakeSpaceTime < 0 && shakeOnceTime > 0) {
        // For a bump of 0.4 s the strength is 0 with 0.4 s left, 0.5 with 0.3, 1 with 0.2 and 0.5
        // again with 0.1.
        float strength =
            1 - 2 * std::fabs(shakeOnceTime / cameraData->m_shakeOnceTime - 0.5f);  // up to the middle, and back
        smoothCameraCmp->SetCameraShakeOffset(randNoise * strength, cameraData->m_shakeScale);
        shakeOnceTime -= Time::FrameTime();
    }
    if (shakeSpaceTime < 0 && shakeOnceTime <= 0) {
        shakeSpaceTime = Random::Shared().Range(cameraData->m_shakeMinSpaceTime, cameraData->m_shakeMaxSpaceTime);
        shakeOnceTime = cameraData->m_shakeOnceTime;
        // Drawn once for the whole bump, so that it goes out and back along one line.
        randNoise = RandomNoise();
    }
}

// A bump goes either along y or along z, with even chances and never both. The minus turns a
// positive magnitude against its axis. The row's x magnitudes play no part here.
Vector3 CameraRandTimeShakeEffect::RandomNoise() const {
    Random& random = Random::Shared();
    bool isVertical = random.Value() > 0.5f;
    float height = random.Range(cameraData->m_shakeMagnitudeMinY, cameraData->m_shakeMagnitudeMaxY);
    float along = random.Range(cameraData->m_shakeMagnitudeMinZ, cameraData->m_shakeMagnitudeMaxZ);
    return isVertical ? Vector3{0, -height, 0} : Vector3{0, 0, -along};
}
