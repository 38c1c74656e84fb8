// Cuts what lies below it. `Mask` cuts to the shape of its own graphic, `RectMask` to its rectangle and costs less.
#pragma once

#include <memory>

#include "engine/render/Stencil.h"
#include "engine/scene/Component.h"
#include "engine/ui/PointerData.h"

namespace engine {

class Material;

class Mask : public Component, public RaycastFilter {
public:
    static void Describe(ClassDescription<Mask>& about);

    bool showMaskGraphic = true;

    bool AcceptsPoint(Vector2 screenPoint, const Camera* camera) override;  ///< inside the rectangle
    void OnEnabled() override;
    void OnDisabled() override;

    /// Running masks above `place`, up to the canvas that has an order of its own or the root canvas.
    static int StencilDepth(const Transform& place);
};

class RectMask final : public Component, public RaycastFilter {
public:
    static void Describe(ClassDescription<RectMask>& about);

    bool AcceptsPoint(Vector2 screenPoint, const Camera* camera) override;  ///< inside the rectangle
    void OnEnabled() override;
    void OnDisabled() override;
};

/// One shared material for each base and use of the stencil, counted. For graphics that want another use than the masks
/// above them give.
class StencilMaterials {
public:
    /// A null base means the canvas's plain material.
    static std::shared_ptr<Material> Add(const std::shared_ptr<Material>& base, const StencilUse& use);
    static void Remove(const std::shared_ptr<Material>& material);
    static const StencilUse* UseOf(const std::shared_ptr<Material>& material);  ///< null for a material of another kind
    static void Clear();
};

}  // namespace engine
