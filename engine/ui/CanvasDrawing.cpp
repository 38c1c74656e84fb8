#include "engine/ui/CanvasDrawing.h"

#include <unordered_map>

#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Mask.h"

namespace engine {

namespace {
enum class Kind : uint8_t { Other, Graphic, Canvas, Group, Mask, RectMask };

/// Asked for every component of a view whenever its structure changes, so it has to be quick.
Kind KindOf(const Component& component) {
    static std::unordered_map<const ClassInfo*, Kind> kinds;
    const ClassInfo& type = component.Class();
    auto [found, isNew] = kinds.try_emplace(&type, Kind::Other);
    if (!isNew) return found->second;
    auto is = [&](const ClassInfo& base) { return type.DerivesFrom(base); };
    Kind kind = is(ClassInfo::Of<Graphic>())       ? Kind::Graphic
                : is(ClassInfo::Of<Canvas>())      ? Kind::Canvas
                : is(ClassInfo::Of<CanvasGroup>()) ? Kind::Group
                : is(ClassInfo::Of<Mask>())        ? Kind::Mask
                : is(ClassInfo::Of<RectMask>())    ? Kind::RectMask
                                                   : Kind::Other;
    return found->second = kind;
}
}  // namespace

bool CanvasDrawing::IsOutdated() const {
    return structureVersion != Canvas::StructureVersion() || familyVersion != RectTransform::FamilyVersion();
}

void CanvasDrawing::Update(Canvas& canvas) {
    if (IsOutdated()) Collect(canvas);
    bool hasChanged = !isJoined, isClipMoved = ClipsMoved();
    for (Item& item : items) {
        size_t vertexCount = item.vertices.size(), indexCount = item.indices.size();
        if (!Refresh(item, isClipMoved)) continue;
        hasChanged = true;
        isJoined = isJoined && vertexCount == item.vertices.size() && indexCount == item.indices.size();
        if (!isJoined) continue;
        std::copy(item.vertices.begin(), item.vertices.end(), list.vertices.begin() + item.firstVertex);
        for (size_t i = 0; i < indexCount; ++i) list.indices[item.firstIndex + i] = item.firstVertex + item.indices[i];
    }
    if (!isJoined) Join();
    if (hasChanged) list.Changed();
}

void CanvasDrawing::Collect(Canvas& canvas) {
    structureVersion = Canvas::StructureVersion();
    familyVersion = RectTransform::FamilyVersion();
    isJoined = false;
    std::swap(items, former);
    items.clear();
    clips.clear();
    Surroundings around{.canvas = &canvas};
    for (Transform* above = canvas.Place().Parent(); above; above = above->Parent())
        if (Ref<CanvasGroup> group = above->Owner().GetComponent<CanvasGroup>(); group && group->IsRunning()) {
            around.alpha *= group->Alpha();
            if (group->ignoreParentGroups) break;
        }
    Visit(canvas.Owner(), around);

    // What was drawn before keeps its finished triangles.
    for (size_t i = 0; i < items.size(); ++i) {
        Item& item = items[i];
        if (item.role != Role::Plain) continue;
        size_t before = item.graphic->drawIndex;
        item.graphic->drawIndex = i;
        if (before >= former.size() || former[before].id != item.id) continue;
        Item& old = former[before];
        if (old.alpha != item.alpha || old.clip >= 0 || item.clip >= 0 || old.place != item.place ||
            old.role != Role::Plain)
            continue;
        item.vertices = std::move(old.vertices);
        item.indices = std::move(old.indices);
        item.meshVersion = old.meshVersion;
        item.placeVersion = old.placeVersion;
    }
    former.clear();
}

void CanvasDrawing::Visit(SceneObject& object, Surroundings around) {
    if (!object.IsActive()) return;
    Graphic* graphic = nullptr;
    Mask* mask = nullptr;
    bool hasRectMask = false;
    for (Component* component : object.Components()) {
        if (!component->IsRunning()) continue;
        switch (KindOf(*component)) {
            case Kind::Other: break;
            case Kind::Graphic:
                if (!graphic) graphic = static_cast<Graphic*>(component);
                break;
            case Kind::Canvas: {
                auto* canvas = static_cast<Canvas*>(component);
                if (canvas != around.canvas && canvas->OverridesSorting()) return;  // draws by itself
                around.canvas = canvas;
                break;
            }
            case Kind::Group: {
                auto* group = static_cast<CanvasGroup*>(component);
                around.alpha = group->ignoreParentGroups ? group->Alpha() : around.alpha * group->Alpha();
                break;
            }
            case Kind::Mask: mask = static_cast<Mask*>(component); break;
            case Kind::RectMask: hasRectMask = true; break;
        }
    }
    Item item{.graphic = graphic,
              .id = graphic ? graphic->InstanceId() : 0,
              .place = &object.Place(),
              .canvas = around.canvas,
              .alpha = around.alpha,
              .clip = around.clip,
              .stencilDepth = around.stencilDepth};
    if (graphic && !graphic->isMaskable) item.clip = -1, item.stencilDepth = 0;
    if (graphic && mask) {
        item.role = Role::MaskBegin;
        item.showsMask = mask->showMaskGraphic;
        ++around.stencilDepth;
    }
    if (graphic) items.push_back(item);
    if (hasRectMask) {
        clips.push_back({&object.Place(), around.clip});
        around.clip = int(clips.size()) - 1;
    }
    for (Transform* child : object.Place().Children()) Visit(child->Owner(), around);
    if (item.role == Role::MaskBegin) {
        item.role = Role::MaskEnd;
        items.push_back(item);
    }
}

std::vector<CanvasDrawing::Target> CanvasDrawing::Targets(Canvas& canvas) {
    if (IsOutdated()) Collect(canvas);
    std::vector<Target> targets;
    for (const Item& item : items)
        if (item.role != Role::MaskEnd && item.graphic->isRaycastTarget) targets.push_back({item.graphic, item.canvas});
    return targets;
}

bool CanvasDrawing::ClipsMoved() {
    bool hasMoved = false;
    for (Clip& clip : clips) {
        Rect rect = clip.place->Owner().Rect().LocalRect();
        if (clip.placeVersion == clip.place->Version() && clip.rect == rect) continue;
        clip.placeVersion = clip.place->Version();
        clip.rect = rect;
        hasMoved = true;
    }
    return hasMoved;
}

bool CanvasDrawing::Refresh(Item& item, bool isClipMoved) {
    const UiMesh& mesh = item.graphic->CurrentMesh();
    uint32_t placeVersion = item.place->Version(), meshVersion = item.graphic->MeshVersion();
    bool isSame = item.meshVersion == meshVersion && item.placeVersion == placeVersion;
    if (isSame && !(isClipMoved && item.clip >= 0)) return false;
    item.meshVersion = meshVersion;
    item.placeVersion = placeVersion;

    const Matrix4& toWorld = item.place->LocalToWorld();
    Color tint = item.graphic->Tint();
    tint.a *= item.alpha;
    bool isTinted = tint != Color{};
    item.vertices.resize(mesh.vertices.size());
    for (size_t i = 0; i < mesh.vertices.size(); ++i) {
        const UiVertex& from = mesh.vertices[i];
        item.vertices[i] = {toWorld.Point(from.position), isTinted ? Color32(Color(from.color) * tint) : from.color,
                            from.uv, from.uv2};
    }
    item.indices = mesh.indices;
    for (int clip = item.clip; clip >= 0; clip = clips[clip].outer) CutBy(clips[clip], item);
    return true;
}

namespace {
DrawVertex Between(const DrawVertex& a, const DrawVertex& b, float t) {
    return {Lerp(a.position, b.position, t), Lerp(Color(a.color), Color(b.color), t), Lerp(a.uv, b.uv, t),
            Lerp(a.uv2, b.uv2, t)};
}

struct CutVertex {
    DrawVertex vertex;
    Vector2 local;  ///< in the space of the clipping rectangle
};

/// Keeps the part of a polygon where `inside` is not negative.
template <class Inside>
void CutPolygon(std::vector<CutVertex>& polygon, Inside inside) {
    static std::vector<CutVertex> kept;
    kept.clear();
    for (size_t i = 0; i < polygon.size(); ++i) {
        const CutVertex &from = polygon[i], &to = polygon[(i + 1) % polygon.size()];
        float a = inside(from.local), b = inside(to.local);
        if (a >= 0) kept.push_back(from);
        if ((a >= 0) == (b >= 0)) continue;
        float t = a / (a - b);
        kept.push_back({Between(from.vertex, to.vertex, t), Lerp(from.local, to.local, t)});
    }
    polygon.swap(kept);
}
}  // namespace

void CanvasDrawing::CutBy(const Clip& clip, Item& item) {
    const Rect& rect = clip.rect;
    static std::vector<Vector2> local;
    local.clear();
    Vector2 low{1e30f, 1e30f}, high{-1e30f, -1e30f};
    for (const DrawVertex& vertex : item.vertices) {
        Vector3 at = clip.place->PointToLocal(vertex.position);
        local.push_back({at.x, at.y});
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
    if (low.x >= rect.x && low.y >= rect.y && high.x <= rect.Right() && high.y <= rect.Top()) return;
    std::vector<uint32_t> whole = std::move(item.indices);
    item.indices.clear();
    if (low.x >= rect.Right() || low.y >= rect.Top() || high.x <= rect.x || high.y <= rect.y) return;

    static std::vector<CutVertex> polygon;
    for (size_t i = 0; i + 3 <= whole.size(); i += 3) {
        polygon.clear();
        for (size_t k = i; k < i + 3; ++k) polygon.push_back({item.vertices[whole[k]], local[whole[k]]});
        CutPolygon(polygon, [&](Vector2 p) { return p.x - rect.x; });
        CutPolygon(polygon, [&](Vector2 p) { return rect.Right() - p.x; });
        CutPolygon(polygon, [&](Vector2 p) { return p.y - rect.y; });
        CutPolygon(polygon, [&](Vector2 p) { return rect.Top() - p.y; });
        if (polygon.size() < 3) continue;
        auto first = uint32_t(item.vertices.size());
        for (const CutVertex& corner : polygon) item.vertices.push_back(corner.vertex);
        for (uint32_t k = 2; k < polygon.size(); ++k)
            item.indices.insert(item.indices.end(), {first, first + k - 1, first + k});
    }
}

DrawList::Draw CanvasDrawing::DrawOf(const Item& item) const {
    DrawList::Draw draw;
    draw.material = item.graphic->MaterialToDraw(item.graphic->Material());
    draw.texture = item.graphic->MainTexture();
    int below = (1 << item.stencilDepth) - 1, own = 1 << item.stencilDepth;  // one bit for each mask above
    if (item.role == Role::MaskBegin)
        draw.stencil = {below | own,
                        StencilOperation::Replace,
                        below ? StencilCompare::Equal : StencilCompare::Always,
                        item.showsMask ? 15 : 0,
                        below,
                        own};
    else if (item.role == Role::MaskEnd)
        draw.stencil = {below, StencilOperation::Zero, below ? StencilCompare::Equal : StencilCompare::Always, 0, below,
                        own};
    else if (below) draw.stencil = {below, StencilOperation::Keep, StencilCompare::Equal, 15, below, 0};
    if (const StencilUse* chosen = StencilMaterials::UseOf(draw.material)) draw.stencil = *chosen;
    return draw;
}

void CanvasDrawing::Join() {
    isJoined = true;
    list.vertices.clear();
    list.indices.clear();
    list.draws.clear();
    for (Item& item : items) {
        item.firstVertex = uint32_t(list.vertices.size());
        item.firstIndex = uint32_t(list.indices.size());
        list.vertices.insert(list.vertices.end(), item.vertices.begin(), item.vertices.end());
        for (uint32_t index : item.indices) list.indices.push_back(item.firstVertex + index);
        if (item.indices.empty()) continue;
        DrawList::Draw draw = DrawOf(item);
        bool joins = !list.draws.empty() && list.draws.back().material == draw.material &&
                     list.draws.back().texture == draw.texture && list.draws.back().stencil == draw.stencil;
        if (!joins) {
            draw.firstIndex = item.firstIndex;
            list.draws.push_back(draw);
        }
        list.draws.back().indexCount += uint32_t(item.indices.size());
    }
}

}  // namespace engine
