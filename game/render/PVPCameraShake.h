// Blurs and dims what its camera sees, as a background for what lies before it. All of them share three values.
#pragma once

#include <memory>
#include <string>

#include "engine/render/ScreenPass.h"
#include "game/core/Game.h"

class PVPCameraShake final : public ScreenPass {
public:
    static void Describe(ClassDescription<PVPCameraShake>& about);

    // the shared values, for scripts
    static inline int ChangeValue = 2;     ///< halvings of the picture before it is blurred
    static inline float ChangeValue2 = 3;  ///< pixels that a round spreads
    static inline int ChangeValue3 = 3;    ///< rounds; 0 only dims

    // the authored ones; from the start on they follow the shared ones
    std::string ShaderName = "Dravik/Env/BGdim";
    int DownSampleNum = 2;
    float BlurSpreadSize = 3;
    int BlurIterations = 3;

    std::shared_ptr<Shader> CurShader;
    std::shared_ptr<Material> CurMaterial;

    void OnStart() override;
    void OnFrame() override;
    void OnDisabled() override { CurMaterial = nullptr; }
    void OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                      const std::shared_ptr<RenderTexture>& destination) override;
};
