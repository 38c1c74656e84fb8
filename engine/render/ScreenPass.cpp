/*
 * Gives screen passes a default that copies the picture unchanged, and a helper that keeps a
 * pass's material in step with its shader.
 */
#include "engine/render/ScreenPass.h"

#include "engine/classes/Describe.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"

namespace engine {

void ScreenPass::Describe(ClassDescription<ScreenPass>&) {}

void ScreenPass::OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                              const std::shared_ptr<RenderTexture>& destination) {
    Graphics::Copy(source, destination);
}

std::shared_ptr<Material> ScreenPass::CheckMaterial(const std::shared_ptr<Shader>& shader,
                                                    std::shared_ptr<Material> material) {
    if (!shader) {
        Log::Warning("missing shader in " + Class().name);
        return nullptr;
    }
    // Keeping the same object keeps the values set on it; another shader means a new material
    // without them.
    if (material && material->Shader() == shader) return material;
    // A shader that doesn't compile here also gives null, but without the warning.
    return shader->IsSupported() ? std::make_shared<Material>(shader) : nullptr;
}

}  // namespace engine
