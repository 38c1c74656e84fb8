/*
 * Keeps the look of a visible element and rebuilds its mesh lazily. Changes of content go through
 * MarkDirty and take effect when CurrentMesh is next asked for; changes of material or enabled
 * state are reported to Canvas instead. Each refill or new tint raises meshVersion, by which a
 * reader notices that its copy is stale.
 */
#include "engine/ui/Graphic.h"

#include "engine/classes/Describe.h"
#include "engine/render/Material.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/UiAtlas.h"

namespace engine {

void Graphic::Describe(ClassDescription<Graphic>& about) {
    about.ForScripts();
    about.Property("color", &Graphic::Color, &Graphic::SetColor);
    about.Property("material", &Graphic::Material, &Graphic::SetMaterial);
    about.Field("raycastTarget", &Graphic::isRaycastTarget);
    about.Field("maskable", &Graphic::isMaskable);
    about.Operation("MarkDirty", &Graphic::MarkDirty);
}

void Graphic::SetColor(engine::Color value) {
    if (value == color) return;
    color = value;
    MarkDirty();
}

void Graphic::SetMaterial(std::shared_ptr<engine::Material> value) {
    if (value == material) return;
    material = std::move(value);
    Canvas::MarkStructure();
}

void Graphic::SetTint(engine::Color value) {
    if (value == tint) return;
    tint = value;
    // The mesh itself stays as it is, so isDirty is left alone.
    ++meshVersion;
}

RectTransform& Graphic::Rect() const { return Owner().Rect(); }
Ref<Canvas> Graphic::GetCanvas() const { return Owner().GetComponentInParents<Canvas>(); }

std::shared_ptr<Texture> Graphic::MainTexture() const { return material ? nullptr : UiAtlas::Texture(); }

void Graphic::MarkDirty() {
    isDirty = true;
    // Nobody has asked for the size since the last change, so no layout can depend on it and the
    // groups need no notice.
    if (!isMeasured) return;
    isMeasured = false;
    LayoutGroup::MarkContent();  // a group may have given it room by its content
}

Vector2 Graphic::MeasuredSize() {
    if (!isMeasured) measured = PreferredSize();
    isMeasured = true;
    return measured;
}

const UiMesh& Graphic::CurrentMesh() {
    engine::Rect rect = Rect().LocalRect();
    // Comparing rectangles catches a resize that came without MarkDirty.
    if (!isDirty && rect == filledRect) return mesh;
    // Cleared before filling, so a MarkDirty from within FillMesh still counts for the next call.
    // A failed filling leaves an empty mesh until something changes again.
    isDirty = false;
    filledRect = rect;
    ++meshVersion;
    mesh.Clear();
    if (!Guarded("drawing of an interface element", [&] { FillMesh(mesh); })) mesh.Clear();
    return mesh;
}

void Graphic::FillMesh(UiMesh& filled) {
    Vector2 white = UiAtlas::WhiteUv();
    engine::Rect uv = material ? engine::Rect{0, 0, 1, 1} : engine::Rect{white.x, white.y, 0, 0};
    filled.AddQuad(Rect().LocalRect(), uv, color);
}

void Graphic::OnEnabled() {
    isDirty = true;
    Canvas::MarkStructure();
}
void Graphic::OnDisabled() { Canvas::MarkStructure(); }

}  // namespace engine
