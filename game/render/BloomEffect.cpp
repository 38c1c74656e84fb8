#include "game/render/BloomEffect.h"

#include "engine/classes/Describe.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "game/core/AssetManager.h"

void BloomEffect::Describe(ClassDescription<BloomEffect>& about) {
    about.Base<ScreenPass>();
    about.Field("downSample", &BloomEffect::downSample);
    about.Field("samplerScale", &BloomEffect::samplerScale);
    about.Field("colorThreshold", &BloomEffect::colorThreshold);
    about.Field("bloomColor", &BloomEffect::bloomColor);
    about.Field("bloomFactor", &BloomEffect::bloomFactor);
}

void BloomEffect::OnStart() {
    if (_Material) return;
    auto shader = AssetManager::LoadAsset<Shader>("shader", "Bloom");
    if (!shader) return Log::Error("Bloom shader Not Exist!");
    _Material = CheckMaterial(shader, nullptr);
    if (!_Material) Log::Error("Bloom shader Material create failed!");
}

void BloomEffect::OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                               const std::shared_ptr<RenderTexture>& destination) {
    if (!_Material) return Graphics::Copy(source, destination);
    int halvings = std::clamp(downSample, 0, 8);
    auto temporary = [&] {
        return RenderTexture::GetTemporary(std::max(1, source->Width() >> halvings),
                                           std::max(1, source->Height() >> halvings), 0, source->Format());
    };
    auto down = temporary(), glow = temporary();
    _Material->SetColor("_colorThreshold", colorThreshold);
    Graphics::Copy(source, glow, _Material, 0);
    _Material->SetVector("_offsets", {0, float(samplerScale), 0, 0});
    Graphics::Copy(glow, down, _Material, 1);
    _Material->SetVector("_offsets", {float(samplerScale), 0, 0, 0});
    Graphics::Copy(down, glow, _Material, 1);
    _Material->SetTexture("_BlurTex", glow);
    _Material->SetColor("_bloomColor", bloomColor);
    _Material->SetFloat("_bloomFactor", bloomFactor);
    Graphics::Copy(source, destination, _Material, 2);
    RenderTexture::ReleaseTemporary(down);
    RenderTexture::ReleaseTemporary(glow);
}
