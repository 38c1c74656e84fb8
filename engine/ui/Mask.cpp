/*
 * Decides which points masks let through, counts the masks above a place and keeps the table of
 * shared stencil materials. Both mask kinds test points through IsInside and mark the canvas
 * structure when they are switched on or off. The material table is separate from the masks: Add
 * and Remove count users of an entry, and UseOf finds the stencil use by the material's address.
 */
#include "engine/ui/Mask.h"

#include <algorithm>
#include <vector>

#include "engine/classes/Describe.h"
#include "engine/render/Material.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"

namespace engine {

void Mask::Describe(ClassDescription<Mask>& about) {
    about.ForScripts();
    about.Field("showMaskGraphic", &Mask::showMaskGraphic);
}
void RectMask::Describe(ClassDescription<RectMask>& about) { about.ForScripts(); }

namespace {
bool IsInside(const Component& mask, Vector2 screenPoint) {
    Ref<Canvas> canvas = mask.Owner().GetComponentInParents<Canvas>();
    Vector2 local;
    // Without a canvas above, or when PointOn fails, the point is refused.
    return canvas && canvas->PointOn(mask.Place(), screenPoint, local) &&
           mask.Owner().Rect().LocalRect().Contains(local);
}
}  // namespace

bool Mask::AcceptsPoint(Vector2 screenPoint, const Camera*) { return IsInside(*this, screenPoint); }
bool RectMask::AcceptsPoint(Vector2 screenPoint, const Camera*) { return IsInside(*this, screenPoint); }
void Mask::OnEnabled() { Canvas::MarkStructure(); }
void Mask::OnDisabled() { Canvas::MarkStructure(); }
void RectMask::OnEnabled() { Canvas::MarkStructure(); }
void RectMask::OnDisabled() { Canvas::MarkStructure(); }

int Mask::StencilDepth(const Transform& place) {
    int depth = 0;
    for (const Transform* at = &place; at; at = at->Parent()) {
        // A mask on `place` itself doesn't count, only those above it.
        Ref<Mask> mask = at == &place ? nullptr : at->Owner().GetComponent<Mask>();
        if (mask && mask->IsRunning()) ++depth;
        Ref<Canvas> canvas = at->Owner().GetComponent<Canvas>();
        // Breaks after the mask check, so a mask on the same object as the sorting canvas still
        // counts, unless that object is `place`.
        if (canvas && canvas->OverridesSorting()) break;
    }
    return depth;
}

namespace {
struct Shared {
    std::shared_ptr<Material> base, material;
    StencilUse use;
    int count = 0;
};
std::vector<Shared> shared;
}  // namespace

std::shared_ptr<Material> StencilMaterials::Add(const std::shared_ptr<Material>& base, const StencilUse& use) {
    for (Shared& known : shared)
        if (known.base == base && known.use == use) return ++known.count, known.material;
    // The base is copied so that each use has a material of its own to be recognised by. Each Add
    // needs one Remove.
    shared.push_back({base, base ? base->Copy() : Material::MakePlainUi(), use, 1});
    return shared.back().material;
}

void StencilMaterials::Remove(const std::shared_ptr<Material>& material) {
    auto known = std::find_if(shared.begin(), shared.end(), [&](const Shared& s) { return s.material == material; });
    if (known != shared.end() && --known->count <= 0) shared.erase(known);
}

const StencilUse* StencilMaterials::UseOf(const std::shared_ptr<Material>& material) {
    if (!material) return nullptr;
    // The result points into the vector, so it holds only until the next Add, Remove or Clear.
    for (const Shared& known : shared)
        if (known.material == material) return &known.use;
    return nullptr;
}

void StencilMaterials::Clear() { shared.clear(); }

}  // namespace engine
