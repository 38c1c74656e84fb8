// A texture that cameras and screen passes draw into.
#pragma once

#include "engine/render/Texture.h"

namespace engine {

enum class TargetFormat { Color8, HalfFloat };

class RenderTexture final : public Texture {
public:
    static void Describe(ClassDescription<RenderTexture>& about);

    /// `depthBits` 0 has no depth buffer, 16 and 24 have one.
    RenderTexture(int width = 1, int height = 1, int depthBits = 24, TargetFormat format = TargetFormat::Color8);

    /// From a pool, for some passes or as long as the caller likes; what it shows is undefined.
    static std::shared_ptr<RenderTexture> GetTemporary(int width, int height, int depthBits = 0,
                                                       TargetFormat format = TargetFormat::Color8);
    static void ReleaseTemporary(const std::shared_ptr<RenderTexture>& texture);  ///< null does nothing

    int DepthBits() const { return depthBits; }
    TargetFormat Format() const { return format; }

    void Clear(Color color);  ///< and depth
    void Discard();           ///< what it shows is no longer needed
    void Destroy();           ///< frees its memory; it comes back when something draws into it
    /// Everything it shows, as a picture without mip maps.
    std::shared_ptr<Texture> ReadBack() const;

    bool IsTarget() const override { return true; }

    // for the frame loop
    static void DropUnused();  ///< temporaries that nobody wanted for a while
    static void DropPool();

private:
    int depthBits;
    TargetFormat format;
};

}  // namespace engine
