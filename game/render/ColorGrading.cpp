/*
 * Draws the picture through a material that holds the look-up texture, or copies it unchanged when
 * the texture or the material is lacking.
 */
#include "game/render/ColorGrading.h"

#include "engine/classes/Describe.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"

void ColorGrading::Describe(ClassDescription<ColorGrading>& about) {
    about.Base<ScreenPass>();
    about.Field("lutTex", &ColorGrading::lutTex);
    about.Field("shader", &ColorGrading::shader);
}

void ColorGrading::OnCreate() {
    if (!shader) shader = Shader::Find("Hidden/ColorGrading");
    CheckResources();
}

bool ColorGrading::CheckResources() {
    if (!shader) return false;
    postMaterial = CheckMaterial(shader, postMaterial);
    return postMaterial != nullptr;
}

void ColorGrading::OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                                const std::shared_ptr<RenderTexture>& destination) {
    // Checked again in each pass, because the shader is an open field and may be set after
    // OnCreate.
    if (!lutTex || !CheckResources()) return Graphics::Copy(source, destination);
    postMaterial->SetTexture("_LutTex", lutTex);
    // One pixel of a 512 x 16 texture, then half of one: 0.5 / 512 = 1 / 1024 and 0.5 / 16 = 1 /
    // 32.
    postMaterial->SetVector("_vPixelSize", {1 / 512.0f, 1 / 16.0f, 1 / 1024.0f, 1 / 32.0f});
    Graphics::Copy(source, destination, postMaterial);
}
