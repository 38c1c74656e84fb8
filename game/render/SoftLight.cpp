#include "game/render/SoftLight.h"

#include "engine/classes/Describe.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"

void SoftLight::Describe(ClassDescription<SoftLight>& about) {
    about.Base<ScreenPass>();
    about.Field("downsample", &SoftLight::downsample);
    about.Field("blurSize", &SoftLight::blurSize);
    about.Field("blurIterations", &SoftLight::blurIterations);
    about.Field("blurShader", &SoftLight::blurShader);
    about.Field("colorSpaceShader", &SoftLight::colorSpaceShader);
    about.Field("brightness", &SoftLight::brightness);
    about.Field("contrast", &SoftLight::contrast);
    about.Field("saturation", &SoftLight::saturation);
    about.Field("blurType", &SoftLight::blurType);
    about.Field("colorAdjustType", &SoftLight::colorAdjustType);
    about.ForScripts();  // to switch it on and off
}

void SoftLight::OnStart() {
    bool isSupported = blurShader && blurShader->IsSupported() && colorSpaceShader && colorSpaceShader->IsSupported();
    if (!isSupported) SetEnabled(false);
}

void SoftLight::OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                             const std::shared_ptr<RenderTexture>& destination) {
    blurMaterial = CheckMaterial(blurShader, blurMaterial);
    colorMaterial = CheckMaterial(colorSpaceShader, colorMaterial);
    if (!blurMaterial || !colorMaterial) return Graphics::Copy(source, destination);
    auto blurred = Blur(source);
    colorMaterial->SetFloat("_Brightness", brightness);
    colorMaterial->SetFloat("_Saturation", saturation);
    colorMaterial->SetFloat("_Contrast", contrast);
    colorMaterial->SetTexture("_BlendTex", blurred);
    Graphics::Copy(source, destination, colorMaterial, int(colorAdjustType));
    RenderTexture::ReleaseTemporary(blurred);
}

std::shared_ptr<RenderTexture> SoftLight::Blur(const std::shared_ptr<RenderTexture>& source) {
    int halvings = std::clamp(downsample, 0, 8);
    int width = std::max(1, source->Width() >> halvings), height = std::max(1, source->Height() >> halvings);
    auto blurred = RenderTexture::GetTemporary(width, height, 0, source->Format());
    Graphics::Copy(source, blurred, blurMaterial, 0);
    auto through = [&](int pass) {
        auto next = RenderTexture::GetTemporary(width, height, 0, source->Format());
        Graphics::Copy(blurred, next, blurMaterial, pass);
        RenderTexture::ReleaseTemporary(blurred);
        blurred = next;
    };
    float spread = blurSize / float(1 << halvings);
    int down = blurType == BlurType::StandardGauss ? 1 : 3;
    for (int i = 0; i < blurIterations; ++i) {
        blurMaterial->SetVector("_Parameter", {spread + float(i), -spread - float(i), 0, 0});
        through(down);
        through(down + 1);
    }
    return blurred;
}

void SoftLight::OnDisabled() { blurMaterial = colorMaterial = nullptr; }
