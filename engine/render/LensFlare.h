// Spots of light around and across from a light that the camera looks into. On the object of a directional light it
// stands as far away as the sky, else where its object is.
#pragma once

#include "engine/render/Renderer.h"

namespace engine {

class LensFlare final : public Renderer {
public:
    static void Describe(ClassDescription<LensFlare>& about);
    LensFlare();

    Color color;
    float brightness = 1;

    Bounds WorldBounds() const override;
    void Collect(DrawQueue& queue, const Camera& camera) override;

private:
    float shown = 1;  ///< 0 while something hides the light; changes softly
    std::shared_ptr<Mesh> mesh;
    std::shared_ptr<Material> plain;  ///< while it has none
};

}  // namespace engine
