/*
 * Streams the picture away from a point, with a strength and centre that blend over time. OnActive
 * takes the table rows and enables the component, OnUpdate works out the frame's blur in shown,
 * and OnScreenPass draws with it. Inactive disables the component and drops the row pointers,
 * which are only borrowed. Because shown is kept, the next effect blends on from the last blur.
 */
#include "game/render/CameraRadialBlur.h"

#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/LayerMask.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/core/GameConfig.h"
#include "game/render/CameraEffectMgr.h"
#include "game/tables/TableRows.h"

void CameraRadialBlur::Describe(ClassDescription<CameraRadialBlur>& about) {
    about.Base<ScreenPass>();
    about.Field("shader", &CameraRadialBlur::shader);
    about.Field("blurMaskTexture", &CameraRadialBlur::blurMaskTexture);
    about.Field("replacementClear", &CameraRadialBlur::replacementClear);
    about.Property(
        "excludeLayers", [](const CameraRadialBlur& self) { return LayersOfMask(self.excludeLayers); },
        [](CameraRadialBlur& self, const std::vector<std::string>& names) {
            self.excludeLayers = MaskOfLayers(names);
        });
    about.Field("bCheckTags", &CameraRadialBlur::bCheckTags);
}

// --- as a camera effect ---------------------------------------------------------------------------------------------

CameraRadialBlur::Blur CameraRadialBlur::Blend(const Blur& a, const Blur& b, float share) {
    // The level is cut to a whole number, so halfway from 3 to 6 gives 4, while the centre moves
    // smoothly.
    return {int(Lerp(float(a.level), float(b.level), share)), Lerp(a.center, b.center, share)};
}

void CameraRadialBlur::OnActive(const CameraEffectDataBase& effectData) {
    // A row of another type casts to null; OnUpdate then leaves shown alone and OnScreenPass
    // passes the picture on unchanged.
    cameraData = dynamic_cast<const cameraMotionBlurData*>(effectData.cameraData);
    rangeData = effectData.rangeData;
    curTime = cameraData ? cameraData->m_BlurStepTime : 0;
    start = shown;
    SetEnabled(true);
}

void CameraRadialBlur::OnUpdate(bool, const CameraEffectMgr& effectMgr, const CarDynamicSystem& carDync) {
    if (!IsEnabled() || !cameraData) return;
    const cameraMotionBlurData& row = *cameraData;
    // Without a range row the share is 0, which leaves the plain level and centre; a share of 1
    // gives the Mod values.
    float share = rangeData ? effectMgr.GetRangeModePercent(*rangeData, carDync) : 0;
    Blur goal = Blend({row.m_Level, {row.m_CenterX, row.m_CenterY}},
                      {row.m_LevelMod, {row.m_CenterXMod, row.m_CenterYMod}}, share);
    // The share is that of the time left, so it falls from 1 to 0. With a step time of 0.5 s and
    // 0.2 s left, the result is 40% start and 60% goal. A step time of 0 goes straight to the goal
    // and avoids the division.
    shown = curTime > 0 ? Blend(goal, start, curTime / row.m_BlurStepTime) : goal;
    curTime = std::max(0.0f, curTime - Time::FrameTime());
}

void CameraRadialBlur::Inactive() {
    SetEnabled(false);
    cameraData = nullptr;
    rangeData = nullptr;
}

// --- as a screen pass -----------------------------------------------------------------------------------------------

bool CameraRadialBlur::CheckResources() {
    if (!shader) shader = Shader::Find("Screen/RadialBlur");
    radialblurMaterial = CheckMaterial(shader, radialblurMaterial);
    return radialblurMaterial != nullptr;
}

void CameraRadialBlur::OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                                    const std::shared_ptr<RenderTexture>& destination) {
    // The destination has to be filled even when there is nothing to blur.
    if (!cameraData || !CheckResources()) return Graphics::Copy(source, destination);
    // Two halvings turn 1920 x 1080 into 480 x 270. The clamp keeps the shift valid for any table
    // value, and the lower bound of 1 keeps tiny pictures from shrinking to nothing.
    int halvings = std::clamp(cameraData->m_DownSample, 0, 8);
    auto small = RenderTexture::GetTemporary(std::max(1, source->Width() >> halvings),
                                             std::max(1, source->Height() >> halvings), 0, source->Format());
    Graphics::Copy(source, small);
    auto mask = DrawExclusionMask(source);
    if (mask) {
        radialblurMaterial->SetTexture("_ExcludeBlurMask", mask);
        radialblurMaterial->EnableKeyword("ENABLE_MOTION_CULL");
    }
    // A blend that begins at the initial level 0 would pass values below 1 to the shader.
    radialblurMaterial->SetFloat("_Level", float(std::max(1, shown.level)));
    radialblurMaterial->SetFloat("_CenterX", shown.center.x);
    radialblurMaterial->SetFloat("_CenterY", shown.center.y);
    radialblurMaterial->SetTexture("_OrgTex", source);
    if (blurMaskTexture) radialblurMaterial->SetTexture("_MaskTex", blurMaskTexture);
    radialblurMaterial->SetKeyword("BLUR_MASK", blurMaskTexture != nullptr);
    auto streaming = RenderTexture::GetTemporary(small->Width(), small->Height(), 0, source->Format());
    // Pass 1 works from the small picture into a second small one, since a texture should not be
    // read while it is drawn to. The next copy draws that result to the destination, with the
    // full-size source available as _OrgTex.
    Graphics::Copy(small, streaming, radialblurMaterial, 1);
    Graphics::Copy(streaming, destination, radialblurMaterial);
    RenderTexture::ReleaseTemporary(streaming);
    RenderTexture::ReleaseTemporary(small);
    RenderTexture::ReleaseTemporary(mask);
}

/// White where the player's car is seen; null when nothing stays sharp.
std::shared_ptr<RenderTexture> CameraRadialBlur::DrawExclusionMask(const std::shared_ptr<RenderTexture>& source) {
    if (!(excludeLayers & LayerBit(GameConfig::LayerCarLocal)) || !replacementClear || !replacementClear->IsSupported())
        return nullptr;
    Camera& camera = GetTmpCam();
    camera.cullingMask = excludeLayers;
    auto mask = RenderTexture::GetTemporary(source->Width(), source->Height(), 0, source->Format());
    // The camera clears nothing itself and a temporary texture may still hold an older picture.
    // The caller releases the mask.
    mask->Clear({0, 0, 0, 0});
    camera.RenderWithShader(replacementClear, bCheckTags ? "ExcludeBlurMask" : "", mask, source);
    return mask;
}

/// A twin of the race camera that draws only when asked, over what is there.
Camera& CameraRadialBlur::GetTmpCam() {
    Ref<Camera> own = GetComponent<Camera>();
    if (!tmpCam) {
        std::string name = "_" + Owner().Name() + "_RadialBlurTmpCam";
        // Looking by name first reuses a twin that already exists instead of adding a second.
        Ref<SceneObject> object = SceneObject::Find(name);
        tmpCam = &(object ? object : SceneObject::Create(name))->GetOrAddComponent<Camera>();
    }
    // Copied on every call so that the twin follows the race camera. The settings below must come
    // after the copy, which could overwrite them; the caller sets its culling mask afterwards for
    // the same reason.
    tmpCam->CopyFrom(*own);
    tmpCam->SetEnabled(false);
    tmpCam->depthTexture = false;
    tmpCam->targetTexture = nullptr;
    tmpCam->clearMode = ClearMode::Nothing;
    return *tmpCam;
}
