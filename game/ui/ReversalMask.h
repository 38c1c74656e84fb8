// A hole in something that covers the screen: the mask is its shape, the image below it is drawn everywhere else.
#pragma once

#include <memory>

#include "engine/ui/Image.h"
#include "engine/ui/Mask.h"
#include "game/core/Game.h"

/// Lets clicks through inside its rectangle and catches them outside.
class ReversalMask final : public Mask {
public:
    static void Describe(ClassDescription<ReversalMask>& about);
    bool AcceptsPoint(Vector2 screenPoint, const Camera* camera) override;
};

/// Is drawn only outside the masks above it.
class ReversalImage final : public Image {
public:
    static void Describe(ClassDescription<ReversalImage>& about);
    std::shared_ptr<engine::Material> MaterialToDraw(const std::shared_ptr<engine::Material>& base) override;
    void OnDestroyed() override;

private:
    std::shared_ptr<engine::Material> stencilMaterial;
};
