// Speed: the race camera's picture streams away from a point and the player's car stays sharp. One of the camera
// effects.
#pragma once

#include <memory>

#include "engine/render/ScreenPass.h"
#include "game/render/CameraEffect.h"

namespace engine {
class Shader;
class Texture;
}  // namespace engine
struct cameraMotionBlurData;

class CameraRadialBlur final : public ScreenPass, public IUserOnRenderImage {
public:
    static void Describe(ClassDescription<CameraRadialBlur>& about);

    // authored
    std::shared_ptr<Shader> shader;
    std::shared_ptr<Texture> blurMaskTexture;  ///< white where it may blur
    std::shared_ptr<Shader> replacementClear;  ///< draws what stays sharp
    uint32_t excludeLayers = 0;                ///< bits; of what stays sharp
    bool bCheckTags = true;                    ///< only materials that are tagged for it stay sharp

    // as a camera effect
    void OnActive(const CameraEffectDataBase& effectData) override;
    void Inactive() override;
    void OnUpdate(bool bActive, const CameraEffectMgr& effectMgr, const CarDynamicSystem& carDync) override;

    // as a screen pass
    bool CheckResources();
    bool WantsToRun() const override { return cameraData != nullptr; }
    void OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                      const std::shared_ptr<RenderTexture>& destination) override;

private:
    struct Blur {
        int level = 0;  ///< 1 is hardly seen, 8 is a tunnel
        Vector2 center{0.5f, 0.5f};
    };
    static Blur Blend(const Blur& a, const Blur& b, float share);
    std::shared_ptr<RenderTexture> DrawExclusionMask(const std::shared_ptr<RenderTexture>& source);
    Camera& GetTmpCam();

    std::shared_ptr<Material> radialblurMaterial;
    Ref<Camera> tmpCam;
    const cameraMotionBlurData* cameraData = nullptr;
    const cameraTriggerRangeData* rangeData = nullptr;
    float curTime = 0;  ///< s of blending left
    Blur start;
    Blur shown;  ///< stays after the effect: the next one begins with it
};
