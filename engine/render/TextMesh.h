// A text that stands in the scene, like the name above a car.
#pragma once

#include <string>

#include "engine/render/Renderer.h"

namespace engine {

class TextMesh final : public Renderer {
public:
    static void Describe(ClassDescription<TextMesh>& about);

    const std::string& Text() const { return text; }
    void SetText(std::string newText);
    Color color;
    float characterSize = 0.5f;  ///< m, the height of a line
    bool facesCamera = true;     ///< off: keeps the object's own rotation

    Bounds WorldBounds() const override;
    void Collect(DrawQueue& queue, const Camera& camera) override;

private:
    void Build();

    std::string text;
    std::shared_ptr<Mesh> mesh;
    std::shared_ptr<Material> plain;  ///< while it has none
    Color builtColor;
    uint32_t atlasGeneration = 0;
    bool isOutdated = true;
};

}  // namespace engine
