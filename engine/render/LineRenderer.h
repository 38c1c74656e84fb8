// Strips and single pictures that turn towards the camera.
#pragma once

#include "engine/render/Renderer.h"

namespace engine {

class Mesh;
class Sprite;

class LineRenderer final : public Renderer {
public:
    static void Describe(ClassDescription<LineRenderer>& about);

    std::vector<Vector3> points;
    float startWidth = 0.1f, endWidth = 0.1f;
    Color startColor, endColor;
    bool isInWorld = true;  ///< off: points are in the object's space

    Bounds WorldBounds() const override;
    void Collect(DrawQueue& queue, const Camera& camera) override;

private:
    std::shared_ptr<Mesh> mesh;
};

/// One picture, as large as its object's scale; it faces the camera unless told to keep the object's own rotation.
class SpriteRenderer final : public Renderer {
public:
    static void Describe(ClassDescription<SpriteRenderer>& about);

    std::shared_ptr<engine::Sprite> sprite;
    std::shared_ptr<Texture> texture;  ///< whole, instead of a sprite
    Color color;
    bool facesCamera = false;
    float pixelsPerMetre = 100;

    Bounds WorldBounds() const override;
    void Collect(DrawQueue& queue, const Camera& camera) override;

private:
    const Texture* Shown() const;
    Vector2 Size() const;
    std::shared_ptr<Mesh> mesh;
    std::shared_ptr<Material> plain;  ///< while it has none
};

}  // namespace engine
