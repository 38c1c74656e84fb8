#include "engine/ui/Canvas.h"

#include <algorithm>

#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Texture.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/CanvasDrawing.h"
#include "engine/ui/Control.h"
#include "engine/ui/Font.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Gui.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/LookPictures.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiAtlas.h"

namespace engine {

uint32_t Canvas::structureVersion = 1;

namespace {
std::vector<Canvas*> canvases;

/// Place of a canvas in the whole interface: what lies straight on the screen is above all cameras.
struct Rank {
    float cameraDepth;
    int order;
    std::vector<int> path;  ///< sibling numbers from the root of the scene
    auto operator<=>(const Rank&) const = default;
};

Rank RankOf(Canvas& canvas) {
    Ref<Camera> camera = canvas.EventCamera();
    Rank rank{camera ? camera->depth : 1e30f, 0, {}};
    bool hasOrder = false;
    for (const Transform* at = &canvas.Place(); at; at = at->Parent()) {
        rank.path.push_back(at->SiblingIndex());
        Ref<Canvas> above = hasOrder ? nullptr : at->Owner().GetComponent<Canvas>();
        if (!above || !(above->OverridesSorting() || above->IsRoot())) continue;
        rank.order = above->SortingOrder();
        hasOrder = true;
    }
    std::reverse(rank.path.begin(), rank.path.end());
    return rank;
}

void Sort() {
    static uint32_t sortedStructure = 0, sortedFamily = 0;
    if (sortedStructure == Canvas::StructureVersion() && sortedFamily == RectTransform::FamilyVersion()) return;
    sortedStructure = Canvas::StructureVersion(), sortedFamily = RectTransform::FamilyVersion();
    std::vector<std::pair<Rank, Canvas*>> ranked;
    for (Canvas* canvas : canvases) ranked.emplace_back(RankOf(*canvas), canvas);
    std::stable_sort(ranked.begin(), ranked.end(), [](auto& a, auto& b) { return a.first < b.first; });
    for (size_t i = 0; i < ranked.size(); ++i) {
        canvases[i] = ranked[i].second;
        canvases[i]->Drawing().list.MoveToLast();
    }
}
}  // namespace

Canvas::Canvas() : drawing(std::make_unique<CanvasDrawing>()) { drawing->list.isShown = false; }
Canvas::~Canvas() = default;

void Canvas::Describe(ClassDescription<Canvas>& about) {
    about.ForScripts();
    about.Field("worldCamera", &Canvas::worldCamera);
    about.Field("planeDistance", &Canvas::planeDistance);
    about.Field("referenceSize", &Canvas::referenceSize);
    about.Property("overrideSorting", &Canvas::OverridesSorting, &Canvas::SetOverrideSorting);
    about.Property("sortingOrder", &Canvas::SortingOrder, &Canvas::SetSortingOrder);
    about.Property("scaleFactor", &Canvas::ScaleFactor);
}

void Canvas::SetOverrideSorting(bool value) {
    overrideSorting = value;
    MarkStructure();
}
void Canvas::SetSortingOrder(int order) {
    sortingOrder = order;
    MarkStructure();
}

bool Canvas::IsRoot() const {
    Transform* above = Place().Parent();
    return !above || !above->Owner().GetComponentInParents<Canvas>();
}

Canvas& Canvas::Root() {
    Canvas* root = this;
    for (Transform* above = Place().Parent(); above; above = above->Parent())
        if (Ref<Canvas> canvas = above->Owner().GetComponent<Canvas>()) root = canvas.Get();
    return *root;
}

RectTransform& Canvas::Rect() const { return Owner().Rect(); }
Ref<Camera> Canvas::EventCamera() { return Root().worldCamera; }
float Canvas::ScaleFactor() { return Root().scaleFactor; }
const std::vector<Canvas*>& Canvas::All() {
    Sort();
    return canvases;
}

void Canvas::OnEnabled() {
    Rect();  // throws where there is none: such a canvas takes part in nothing
    canvases.push_back(this);
    MarkStructure();
    if (IsRoot()) FitToView();
}
void Canvas::OnDisabled() {
    drawing->list.isShown = false;
    std::erase(canvases, this);
    MarkStructure();
}

void Canvas::FitToView() {
    Vector2 pixels = worldCamera ? worldCamera->PixelSize() : Graphics::ScreenSize();
    if (pixels.x < 1 || pixels.y < 1 || referenceSize.x < 1 || referenceSize.y < 1) return;
    float scale = std::min(pixels.x / referenceSize.x, pixels.y / referenceSize.y);
    if (scale != scaleFactor) {
        scaleFactor = scale;
        for (auto& graphic : Owner().GetComponentsInTree<Graphic>())
            graphic->MarkDirty();  // glyphs are drawn for one scale
    }
    RectTransform& rect = Rect();
    rect.SetPivot({0.5f, 0.5f});
    rect.SetSizeDelta(pixels / scale);

    Vector3 position{pixels.x / 2, pixels.y / 2, 0};
    Quaternion rotation;
    float unit = scale;  // in the world; straight on the screen the world counts pixels
    if (worldCamera) {
        Transform& eye = worldCamera->Place();
        position = eye.Position() + eye.Forward() * planeDistance;
        rotation = eye.Rotation();
        float height = worldCamera->isOrthographic
                           ? worldCamera->orthographicSize * 2
                           : 2 * planeDistance * std::tan(worldCamera->fieldOfView * degreesToRadians / 2);
        unit = height / pixels.y * scale;
    }
    Vector3 above = rect.Parent() ? rect.Parent()->WorldScale() : Vector3::One();
    Vector3 localScale{above.x ? unit / above.x : 0, above.y ? unit / above.y : 0, above.z ? unit / above.z : 0};
    bool hasMoved = !(rect.Position() == position) || !(rect.Rotation() == rotation);
    if (hasMoved) rect.SetPose(position, rotation);
    if ((rect.LocalScale() - localScale).Length() > 1e-7f * unit) rect.SetLocalScale(localScale);
}

Vector2 Canvas::ScreenPoint(Vector3 world) {
    Ref<Camera> camera = EventCamera();
    Vector3 seen = camera ? camera->WorldToScreen(world) : world;
    return {seen.x, seen.y};
}

bool Canvas::PointOn(const Transform& place, Vector2 screenPoint, Vector2& local) {
    Vector3 from{screenPoint.x, screenPoint.y, -1000}, way = Vector3::Forward();
    if (Ref<Camera> camera = EventCamera()) {
        Ray ray = camera->ScreenPointToRay(screenPoint);
        from = ray.origin, way = ray.direction;
    }
    Vector3 start = place.PointToLocal(from), end = place.PointToLocal(from + way * 100);
    float depth = end.z - start.z;
    if (std::fabs(depth) < 1e-9f || !std::isfinite(depth)) return false;
    float t = -start.z / depth;
    local = {start.x + (end.x - start.x) * t, start.y + (end.y - start.y) * t};
    return std::isfinite(local.x) && std::isfinite(local.y);
}

void Canvas::Draw() {
    Canvas& root = Root();
    DrawList& list = drawing->list;
    drawing->Update(*this);
    list.camera = root.worldCamera;
    list.isOnScreen = !root.worldCamera;
    list.layer = root.Owner().Layer();
    list.sortingOrder = sortingOrder;
    list.isShown = true;
}

void Canvas::Start() {
    for (const char* extension : {".ttf", ".otf", ".ttc"})
        Assets::AddReader(extension, ClassInfo::Of<Font>(),
                          [](const std::string&, const std::string&, std::string bytes) {
                              return std::shared_ptr<Asset>(Font::Read(std::move(bytes)));
                          });
    for (const char* extension : {".png", ".jpg", ".tga"})  // a whole picture serves as a sprite
        Assets::AddReader(extension, ClassInfo::Of<Sprite>(),
                          [](const std::string& bundle, const std::string& file, std::string) {
                              return std::shared_ptr<Asset>(Sprite::Make(Assets::Load<Texture>(bundle, file)));
                          });
}

void Canvas::Stop() {
    Font::ReleaseBuiltIn();
    look::ReleasePictures();
    StencilMaterials::Clear();
    Gui::Stop();
    UiAtlas::Stop();
}

void Canvas::LayOutAll() {
    for (Canvas* canvas : All())
        if (canvas->IsRoot()) canvas->FitToView();
    LayoutGroup::LayOutAll();
}

void Canvas::DrawAll() {
    LayOutAll();  // a picture may have another size than the window
    UiAtlas::RenewIfFull();
    static uint32_t seenAtlas = 0;
    bool isNewAtlas = std::exchange(seenAtlas, UiAtlas::Generation()) != UiAtlas::Generation();
    for (Canvas* canvas : All()) {
        bool isRoot = canvas->IsRoot();
        if (isNewAtlas && isRoot)
            for (auto& graphic : canvas->Owner().GetComponentsInTree<Graphic>()) graphic->MarkDirty();
        if (isRoot || canvas->OverridesSorting()) canvas->Draw();
        else canvas->drawing->list.isShown = false;
    }
}

}  // namespace engine
