// Base of everything visible in a view. A graphic fills its own mesh, and only when something about it changed.
#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "engine/ui/UiMesh.h"

namespace engine {

class Canvas;
class Material;
class RectTransform;
class Texture;

class Graphic : public Component {
public:
    static void Describe(ClassDescription<Graphic>& about);

    engine::Color Color() const { return color; }
    void SetColor(engine::Color value);
    float Alpha() const { return color.a; }
    void SetAlpha(float value) { SetColor({color.r, color.g, color.b, value}); }

    /// The material of its own, or null for the canvas's plain one.
    const std::shared_ptr<engine::Material>& Material() const { return material; }
    void SetMaterial(std::shared_ptr<engine::Material> value);

    bool isRaycastTarget = true;  ///< takes clicks, also where it shows nothing
    bool isMaskable = true;       ///< cut by the masks above it

    RectTransform& Rect() const;
    Ref<Canvas> GetCanvas() const;  ///< the nearest canvas above, or empty

    /// The next frame fills the mesh anew. Subclasses may do work of their own here, but must call this one.
    virtual void MarkDirty();
    /// What the mesh's texture coordinates refer to.
    virtual std::shared_ptr<Texture> MainTexture() const;
    /// Gives the material to draw with; `base` is its own one, or null for the canvas's. What masks do not do by
    /// themselves is done here.
    virtual std::shared_ptr<engine::Material> MaterialToDraw(const std::shared_ptr<engine::Material>& base) {
        return base;
    }

    /// Fills `mesh`, which comes empty, in the space of the rectangle.
    virtual void FillMesh(UiMesh& mesh);

    /// The size that suits the content, for layout groups; 0 when it has none.
    virtual Vector2 PreferredSize() const { return {}; }

    /// Multiplies all colours without a rebuild: how a control shows its state.
    engine::Color Tint() const { return tint; }
    void SetTint(engine::Color value);

    // for canvas and layout groups
    const UiMesh& CurrentMesh();  ///< filled anew when something changed since the last time
    uint32_t MeshVersion() const { return meshVersion; }
    Vector2 MeasuredSize();  ///< PreferredSize, kept until something changes

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    engine::Color color;
    std::shared_ptr<engine::Material> material;

private:
    friend class CanvasDrawing;
    UiMesh mesh;
    engine::Rect filledRect;
    engine::Color tint;
    Vector2 measured;
    uint32_t meshVersion = 1;
    size_t drawIndex = 0;  ///< where its canvas has it
    bool isDirty = true, isMeasured = false;
};

}  // namespace engine
