#include "game/render/PVPCameraShake.h"

#include "engine/classes/Describe.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"

void PVPCameraShake::Describe(ClassDescription<PVPCameraShake>& about) {
    about.Base<ScreenPass>();
    about.ForScripts();
    about.StaticVariable("ChangeValue", &PVPCameraShake::ChangeValue);
    about.StaticVariable("ChangeValue2", &PVPCameraShake::ChangeValue2);
    about.StaticVariable("ChangeValue3", &PVPCameraShake::ChangeValue3);
    about.Field("DownSampleNum", &PVPCameraShake::DownSampleNum);
    about.Field("BlurSpreadSize", &PVPCameraShake::BlurSpreadSize);
    about.Field("BlurIterations", &PVPCameraShake::BlurIterations);
    about.State("CurShader", &PVPCameraShake::CurShader);
}

void PVPCameraShake::OnStart() {
    ChangeValue = DownSampleNum, ChangeValue2 = BlurSpreadSize, ChangeValue3 = BlurIterations;
    CurShader = Shader::Find(ShaderName);
    if (CurShader && !CurShader->IsSupported()) SetEnabled(false);
}

void PVPCameraShake::OnFrame() {
    DownSampleNum = ChangeValue, BlurSpreadSize = ChangeValue2, BlurIterations = ChangeValue3;
}

void PVPCameraShake::OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                                  const std::shared_ptr<RenderTexture>& destination) {
    CurMaterial = CurShader ? CheckMaterial(CurShader, CurMaterial) : nullptr;
    if (!CurMaterial) return Graphics::Copy(source, destination);
    constexpr int mostHalvings = 8, mostRounds = 16;  // scripts may write anything
    int halvings = std::clamp(DownSampleNum, 0, mostHalvings);
    float spread = BlurSpreadSize / float(1 << halvings);
    int width = std::max(1, source->Width() >> halvings), height = std::max(1, source->Height() >> halvings);
    auto through = [&](const std::shared_ptr<RenderTexture>& from, int pass) {
        auto to = RenderTexture::GetTemporary(width, height, 0, source->Format());
        Graphics::Copy(from, to, CurMaterial, pass);
        return to;
    };
    CurMaterial->SetFloat("_DownSampleValue", spread);
    auto blurred = through(source, 0);
    for (int round = 0; round < std::clamp(BlurIterations, 0, mostRounds); ++round) {
        CurMaterial->SetFloat("_DownSampleValue", float(round) + spread);
        for (int pass : {1, 2}) RenderTexture::ReleaseTemporary(std::exchange(blurred, through(blurred, pass)));
    }
    Graphics::Copy(blurred, destination);
    RenderTexture::ReleaseTemporary(blurred);
}
