/*
 * Three passes that work alike: OnScreenPass makes its material at the first run, keeps it, and
 * has Graphics::Copy draw the source into the destination with it. Tonemapping and DepthOfField
 * write their fields into the material at each run, so changed values show in the next picture.
 * DepthOfField also depends on the camera on its object.
 */
#include "engine/render/ScreenEffects.h"

#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/SceneObject.h"

namespace engine {

void Tonemapping::Describe(ClassDescription<Tonemapping>& about) {
    about.Base<ScreenPass>();
    about.ForScripts();
    about.Field("middleGrey", &Tonemapping::middleGrey);
    about.Field("whiteScale", &Tonemapping::whiteScale);
}

void Tonemapping::OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                               const std::shared_ptr<RenderTexture>& destination) {
    if (!material) material = Material::Make("Screen/Tonemapping");
    material->SetFloat("_MiddleGrey", middleGrey);
    material->SetFloat("_WhiteScale", whiteScale);
    Graphics::Copy(source, destination, material);
}

void DepthOfField::Describe(ClassDescription<DepthOfField>& about) {
    about.Base<ScreenPass>();
    about.ForScripts();
    about.Field("focalDistance", &DepthOfField::focalDistance);
    about.Field("focalRange", &DepthOfField::focalRange);
    about.Field("blurSize", &DepthOfField::blurSize);
}

void DepthOfField::OnEnabled() {
    // Done at enabling only: a camera that joins the object later isn't switched by this pass.
    if (Ref<Camera> camera = GetComponent<Camera>()) camera->depthTexture = true;
}

void DepthOfField::OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                                const std::shared_ptr<RenderTexture>& destination) {
    Ref<Camera> camera = GetComponent<Camera>();
    // The destination must be written even when there is nothing to focus, or the rest of the
    // chain would go on with an undefined picture.
    if (!camera) return Graphics::Copy(source, destination);
    if (!material) material = Material::Make("Screen/DepthOfField");
    // A range of 0 or less reaches the shader as 0.1. The defaults arrive as 12, 10, 2, 0.
    material->SetVector("_Focus", {focalDistance, std::max(focalRange, 0.1f), blurSize, 0});
    // Read afresh at each run, as the camera's planes may have changed since the last one.
    material->SetVector("_CameraRange", {camera->nearPlane, camera->farPlane, 0, 0});
    Graphics::Copy(source, destination, material);
}

void AntiAliasing::Describe(ClassDescription<AntiAliasing>& about) {
    about.Base<ScreenPass>();
    about.ForScripts();
}

void AntiAliasing::OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                                const std::shared_ptr<RenderTexture>& destination) {
    // There are no settings to hand over, so the material stays as it was made.
    if (!material) material = Material::Make("Screen/AntiAliasing");
    Graphics::Copy(source, destination, material);
}

}  // namespace engine
