/*
 * Turns a mask inside out: ReversalMask negates the click test of Mask, and ReversalImage draws
 * with a stencil test against the bits of the masks above it.
 */
#include "game/ui/ReversalMask.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"

void ReversalMask::Describe(ClassDescription<ReversalMask>& about) { about.Base<Mask>(); }

bool ReversalMask::AcceptsPoint(Vector2 screenPoint, const Camera* camera) { return !Mask::AcceptsPoint(screenPoint, camera); }

void ReversalImage::Describe(ClassDescription<ReversalImage>& about) { about.Base<Image>(); }

std::shared_ptr<engine::Material> ReversalImage::MaterialToDraw(const std::shared_ptr<engine::Material>& base) {
    Ref<Mask> ownMask = GetComponent<Mask>();
    int depth = isMaskable ? Mask::StencilDepth(Place()) : 0;
    if (depth < 1 || (ownMask && ownMask->IsRunning())) return base;
    // One bit for each mask above: depth 1 gives 1, depth 3 gives 7.
    int masks = (1 << depth) - 1;  // what the masks above have written where they are
    auto former = stencilMaterial;
    stencilMaterial = StencilMaterials::Add(
        base, {.id = masks, .operation = StencilOperation::Keep, .compare = StencilCompare::NotEqual, .readMask = masks, .writeMask = 0});
    // Given back after the new one is stored, so the field never names a released material.
    StencilMaterials::Remove(former);
    return stencilMaterial;
}

// The exchange empties the field, so the same material is not given back twice.
void ReversalImage::OnDestroyed() { StencilMaterials::Remove(std::exchange(stencilMaterial, nullptr)); }
