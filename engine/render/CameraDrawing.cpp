/*
 * Turns what a camera sees into draw calls for the current Device, and does nothing without one.
 * DrawCamera works out the target and the frame values, Collect fills and sorts a queue with
 * whatever passes mask, frustum and range, and DrawScene draws it: opaque items, sky, then the
 * rest. Where a temporary texture was needed, screen passes or a plain copy finally bring the
 * picture to the real target. DrawOnceUnseen sends renderers through the same item drawing with
 * nothing to be seen, and DrawScreenLists lays the screen's lists over what is already there.
 */
#include "engine/render/CameraDrawing.h"

#include "engine/render/Camera.h"
#include "engine/render/Device.h"
#include "engine/render/DrawHooks.h"
#include "engine/render/DrawList.h"
#include "engine/render/DrawQueue.h"
#include "engine/render/Graphics.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Renderer.h"
#include "engine/render/ScreenPass.h"
#include "engine/render/SunShadow.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"

namespace engine {

// While set, it takes the window's place for cameras without a target of their own and for the
// screen lists; null means the window.
std::shared_ptr<RenderTexture> screenStandIn;

Frustum::Frustum(const Matrix4& m) {
    // A point is inside while -w <= x <= w in clip space, and likewise for y and z, so each plane
    // is the matrix's last row plus or minus one of the others: i = 0 gives w + x >= 0, i = 1
    // gives w - x >= 0. The planes aren't normalised, so only the sign of a result counts.
    for (int i = 0; i < 6; ++i) {
        int row = i / 2;
        float sign = i % 2 ? -1.0f : 1.0f;
        Vector4 plane{m.At(3, 0) + sign * m.At(row, 0), m.At(3, 1) + sign * m.At(row, 1),
                      m.At(3, 2) + sign * m.At(row, 2), m.At(3, 3) + sign * m.At(row, 3)};
        planes[i] = plane;
    }
}

bool Frustum::Sees(const Bounds& bounds) const {
    Vector3 center = bounds.Center(), half = bounds.HalfSize();
    for (const Vector4& plane : planes) {
        // How far the box stretches towards the plane's inner side. For the plane x + 5 >= 0, a
        // box at x = -6 with half size 2 gives -6 + 5 + 2 = 1 and stays; with half size 0.5 it
        // gives -0.5 and is out. Near the frustum's edges a box may pass though it is outside, but
        // one that reaches inside is never refused.
        float reach = std::fabs(plane.x) * half.x + std::fabs(plane.y) * half.y + std::fabs(plane.z) * half.z;
        if (plane.x * center.x + plane.y * center.y + plane.z * center.z + plane.w + reach < 0) return false;
    }
    return true;
}

namespace {
/// Everything about one drawing of one camera.
struct Drawing {
    Camera& camera;
    const CameraDrawOptions& options;
    Device& device;
    std::shared_ptr<RenderTexture> target;  ///< null: the window
    FrameValues values;
    DrawQueue queue;
    uint32_t flags = 0;
};

FrameValues ValuesOf(const Camera& camera, const RenderTexture* target) {
    const Environment& around = Environment::Current();
    FrameValues values{};
    Matrix4 view = camera.WorldToCamera();
    values.worldToCamera = view;
    Matrix4 shape = camera.Projection();
    values.worldToClip = shape * view;
    values.clipToWorld = values.worldToClip.Inverse();
    // Taken from the view matrix instead of the object's pose, so that a view set by hand has its
    // eye in the right place.
    Vector3 eye = view.Inverse().Point({});
    values.cameraPosition = {eye.x, eye.y, eye.z, camera.isOrthographic ? 1.0f : 0.0f};
    Vector3 toSun{0.4f, 0.8f, -0.4f};
    if (Ref<Light> sun = Light::Sun()) {
        toSun = -sun->Place().Forward();
        values.sunColor = {sun->color.r * sun->intensity, sun->color.g * sun->intensity, sun->color.b * sun->intensity,
                           sun->shadowStrength};
    }
    toSun = toSun.Normalized();
    values.sunDirection = {toSun.x, toSun.y, toSun.z, 0};
    auto scaled = [](Color color, float by) { return Vector4{color.r * by, color.g * by, color.b * by, 1}; };
    values.ambientSky = scaled(around.ambientSky, around.ambientIntensity);
    values.ambientGround = scaled(around.ambientGround, around.ambientIntensity);
    values.fogColor = scaled(around.fogColor, 1);
    // A camera without perspective stands nowhere in particular: maps have no fog.
    bool hasFog = around.hasFog && !camera.isOrthographic;
    // Fog from 50 to 250 gives 1 / 200 = 0.005 to multiply by; the lower limit of 0.01 keeps equal
    // or swapped ends from dividing by zero or turning the fog round.
    values.fogRange = {around.fogStart, 1 / std::max(around.fogEnd - around.fogStart, 0.01f), hasFog ? 1.0f : 0.0f, 0};
    // Wrapped every hour, since a float gets coarser as it grows: just below 3600 its steps are
    // about 0.00024 s.
    auto now = float(std::fmod(Time::GameTime(), 3600));
    values.time = {now, now / 20, Time::FrameTime(), 0};
    Vector2 size = target ? Vector2{float(target->Width()), float(target->Height())} : Graphics::ScreenSize();
    values.targetSize = {size.x, size.y, 1 / size.x, 1 / size.y};
    values.cameraRange = {camera.nearPlane, camera.farPlane, 1 / shape.At(0, 0), 1 / shape.At(1, 1)};
    return values;
}

bool IsOutOfRange(const Camera& camera, const Renderer& renderer, const Bounds& bounds, const FrameValues& values) {
    if (renderer.shownFrom > 0 || renderer.shownUntil > 0) {
        float away = Distance(renderer.Place().Position(),
                              {values.cameraPosition.x, values.cameraPosition.y, values.cameraPosition.z});
        // The near end is included and the far end is not: of two versions in one place, one shown
        // until 50 and the other from 50, exactly one is drawn at 50.
        if (away < renderer.shownFrom || (renderer.shownUntil > 0 && away >= renderer.shownUntil)) return true;
    }
    auto layer = size_t(renderer.Owner().Layer());
    if (layer >= camera.layerCullDistances.size() || camera.layerCullDistances[layer] <= 0) return false;
    Vector3 center = bounds.Center(), eye{values.cameraPosition.x, values.cameraPosition.y, values.cameraPosition.z};
    float distance = camera.cullsBySphere ? Distance(center, eye) : -values.worldToCamera.Point(center).z;
    // Half the box's diagonal is taken off, so a thing goes only when all of it is past the limit:
    // at distance 104 with a half size of (3, 4, 0), 104 - 5 = 99 is still within 100.
    return distance - bounds.HalfSize().Length() > camera.layerCullDistances[layer];
}

void Collect(Drawing& drawing) {
    drawing.queue.Start(drawing.values.worldToCamera);
    Frustum frustum(drawing.values.worldToClip);
    for (Renderer* renderer : Renderer::All()) {
        if (!(drawing.camera.cullingMask & LayerBit(renderer->Owner().Layer()))) continue;
        Bounds bounds = renderer->WorldBounds();
        if (!frustum.Sees(bounds) || IsOutOfRange(drawing.camera, *renderer, bounds, drawing.values)) continue;
        renderer->seenInFrame = Time::FrameCount();
        renderer->Collect(drawing.queue, drawing.camera);
    }
    if (!drawing.options.shader)
        for (DrawList* list : DrawList::All())
            if (list->isShown && !list->isOnScreen && list->camera == &drawing.camera &&
                drawing.camera.cullingMask & LayerBit(list->layer))
                drawing.queue.Add(*list);
    drawing.queue.Sort();
}

void DrawListItems(Device& device, DrawList& list, const Matrix4& place) {
    static const std::shared_ptr<Material> plain = Material::MakePlainUi();
    for (const DrawList::Draw& draw : list.draws) {
        const Material& material = draw.material && draw.material->Shader() ? *draw.material : *plain;
        DrawCall call{.shader = material.Shader().get(),
                      .keywords = material.KeywordBits(),
                      .state = material.State(),
                      .material = &material,
                      .list = &list,
                      .firstIndex = draw.firstIndex,
                      .indexCount = draw.indexCount,
                      .toWorld = place,
                      .mainTexture = draw.texture.get(),
                      .stencil = &draw.stencil,
                      .clip = draw.clip};
        device.Draw(call);
    }
}

void AddLightMap(DrawCall& call, const Renderer& renderer) {
    const auto& maps = Environment::Current().lightMaps;
    auto index = size_t(renderer.lightMapIndex);
    if (renderer.lightMapIndex < 0 || index >= maps.size() || !maps[index]) return;
    call.lightMap = maps[index].get();
    call.lightMapPlace = renderer.lightMapScaleOffset;
    // Needs call.shader to be set, and adds to the keywords, so DrawItem has to assign the
    // material's own bits beforehand.
    call.keywords |= call.shader->KeywordBit("LIGHT_MAP");
}

/// A picture of nothing but white would be read for every pixel.
bool HasPicture(const DrawQueue::Item& item) {
    static const int mainTexture = PropertyId("_MainTex");
    const Material::Entry* entry = item.material->Find(mainTexture);
    return item.mainTexture || (entry && entry->texture);
}

void DrawItem(Drawing& drawing, const DrawQueue::Item& item) {
    if (item.list) return DrawListItems(drawing.device, *item.list, item.toWorld);
    const Shader *own = item.material->Shader().get(), *shader = drawing.options.shader ? drawing.options.shader : own;
    const std::string& tag = drawing.options.tag;
    // With a tag, a replacement shader draws an item only through passes whose value for that tag
    // equals the material's; passes without the tag are skipped.
    std::string wanted = tag.empty() || shader == own ? std::string() : item.material->Tag(tag);
    DrawCall call{.shader = shader,
                  .flags = drawing.flags,
                  .material = item.material,
                  .mesh = item.mesh,
                  .part = item.part,
                  .toWorld = item.toWorld,
                  .mainTexture = item.mainTexture};
    if (shader == own) call.keywords = item.material->KeywordBits();
    if (!HasPicture(item)) call.keywords |= shader->KeywordBit("PLAIN");
    if (item.renderer) {
        constexpr uint32_t shadows = drawsWithShadows | drawsWithSoftShadows;
        // Changes this call's copy of the flags only. Things that take no shadows, or lie beyond
        // their reach, are spared reading them.
        if (call.flags & shadows &&
            !(item.renderer->receivesShadows && SunShadow::Reaches(item.renderer->WorldBounds())))
            call.flags &= ~shadows;
        AddLightMap(call, *item.renderer);
    }
    for (int pass = 0; pass < shader->PassCount(); ++pass) {
        const Shader::Pass& description = shader->passes[size_t(pass)];
        if (!tag.empty() && shader != own) {
            auto found = description.tags.find(tag);
            if (found == description.tags.end() || found->second != wanted) continue;
        }
        call.pass = pass;
        call.state = shader == own ? item.material->State(pass) : description.state;
        drawing.device.Draw(call);
    }
}

void DrawSky(Drawing& drawing) {
    auto sky = Environment::Current().Sky();
    if (drawing.camera.clearMode != ClearMode::SkyBox || drawing.options.shader || !sky || !sky->Shader()) return;
    drawing.device.Draw({.shader = sky->Shader().get(),
                         .keywords = sky->KeywordBits(),
                         .flags = drawsFullScreen,
                         .state = sky->State(),
                         .material = sky.get()});
}

void Clear(Drawing& drawing) {
    ClearMode mode = drawing.camera.clearMode;
    if (mode == ClearMode::Nothing) return;
    bool hasSky = mode == ClearMode::SkyBox && Environment::Current().Sky() && !drawing.options.shader;
    bool clearsColor = mode != ClearMode::Depth && !hasSky;  // the sky covers everything by itself
    // Depth borrowed from another texture must survive, as it hides surfaces here.
    drawing.device.Clear(clearsColor ? std::optional<Color>(drawing.camera.backgroundColor) : std::nullopt,
                         !drawing.options.depthFrom);
}

/// A copy of what the opaque things left in the depth buffer, for those that fade where they touch something.
std::shared_ptr<RenderTexture> ShareDepth(Drawing& drawing) {
    static const int name = PropertyId("_CameraDepthTexture");
    // The caller gives the copy back; DrawScene does so after the last item has been drawn.
    auto copy = RenderTexture::GetTemporary(int(drawing.values.targetSize.x), int(drawing.values.targetSize.y), 24);
    drawing.device.CopyDepth(drawing.target.get(), *copy);
    drawing.device.SetShared(name, copy.get(), true);
    return copy;
}

void DrawScene(Drawing& drawing) {
    Vector2 size{drawing.values.targetSize.x, drawing.values.targetSize.y};
    Rect part = drawing.camera.viewport;
    DrawTarget target{drawing.target.get(),
                      drawing.options.depthFrom.get(),
                      {std::round(part.x * size.x), std::round(part.y * size.y), std::round(part.width * size.x),
                       std::round(part.height * size.y)}};
    drawing.device.SetTarget(target);
    Clear(drawing);
    drawing.device.SetFrame(drawing.values);
    // Items from OpaqueCount on come last because they mix with what lies behind them, the sky
    // included.
    for (size_t i = 0; i < drawing.queue.OpaqueCount(); ++i) DrawItem(drawing, drawing.queue.At(i));
    DrawSky(drawing);
    std::shared_ptr<RenderTexture> depth;
    bool hasDepth = !drawing.target || drawing.target->DepthBits() > 0;
    if (drawing.camera.depthTexture && hasDepth && !drawing.options.depthFrom) {
        depth = ShareDepth(drawing);
        // ShareDepth had the device write to another texture, so the target is set again before
        // drawing goes on.
        drawing.device.SetTarget(target);
    }
    for (size_t i = drawing.queue.OpaqueCount(); i < drawing.queue.Count(); ++i) DrawItem(drawing, drawing.queue.At(i));
    RenderTexture::ReleaseTemporary(depth);
}

std::vector<Ref<ScreenPass>> PassesOf(const Camera& camera) {
    std::vector<Ref<ScreenPass>> passes;
    for (Component* component : camera.Owner().Components())
        if (component->IsRunning() && component->Class().DerivesFrom(ClassInfo::Of<ScreenPass>()))
            if (auto* pass = static_cast<ScreenPass*>(component); pass->WantsToRun()) passes.push_back(pass);
    return passes;
}

void RunPasses(const std::vector<Ref<ScreenPass>>& passes, std::shared_ptr<RenderTexture> source,
               const std::shared_ptr<RenderTexture>& last) {
    // Each pass reads the previous one's picture; three passes use two temporaries and the third
    // writes to last. The loop also gives back the source it was handed, which therefore must be a
    // temporary. The list must not be empty, or the source would be neither copied nor given back.
    for (size_t i = 0; i < passes.size(); ++i) {
        bool isLast = i + 1 == passes.size();
        auto next = isLast ? last : RenderTexture::GetTemporary(source->Width(), source->Height(), 0, source->Format());
        // A pass may have been destroyed by one before it, which leaves its Ref null.
        bool isDone = passes[i] && Guarded("screen pass", [&] { passes[i]->OnScreenPass(source, next); });
        if (!isDone) Graphics::Copy(source, next);  // one that fails must not cost the picture
        RenderTexture::ReleaseTemporary(source);
        source = next;
    }
}
}  // namespace

void DrawCamera(Camera& camera, const CameraDrawOptions& options) {
    Device* device = CurrentDevice();
    if (!device) return;
    // Handlers of preRender and the draw hooks may destroy the camera; the Ref then turns null,
    // and the reference must not be touched any more.
    Ref<Camera> self = &camera;
    if (!options.isByHand) {
        Camera::preRender(camera);
        if (self) TellDrawHooks(camera);
        if (!self) return;
    }

    // The first of these that exists wins; if none does, target is null and the picture goes to
    // the window.
    auto target = options.color ? options.color : camera.targetTexture ? camera.targetTexture : screenStandIn;
    std::vector<Ref<ScreenPass>> passes;
    if (!options.shader) passes = PassesOf(camera);
    Drawing drawing{camera, options, *device, target, ValuesOf(camera, target.get()), {}};
    // The window is taken to hold no half-float colours, and not every device can copy its depth,
    // so such cameras draw into a texture first.
    bool isTooPlain = !target && (camera.isHdr || (camera.depthTexture && !device->CopiesScreenDepth()));
    bool needsOwnTarget = !passes.empty() || (isTooPlain && !options.shader);
    // As large as the real target, so the frame values worked out above still hold.
    if (needsOwnTarget)
        drawing.target = RenderTexture::GetTemporary(int(drawing.values.targetSize.x), int(drawing.values.targetSize.y),
                                                     24, camera.isHdr ? TargetFormat::HalfFloat : TargetFormat::Color8);
    Collect(drawing);
    if (!options.shader && !camera.isOrthographic) {
        bool isMain = !options.isByHand && camera.drawsEvery <= 1;  // the others make do with its shadows
        if (isMain) SunShadow::Update(*device, drawing.values);
        // Apply is given the frame values, so it has to run before DrawScene passes them to the
        // device.
        if (SunShadow::Apply(drawing.values))
            drawing.flags |= Graphics::Quality().shadows == ShadowQuality::All ? drawsWithShadows | drawsWithSoftShadows
                                                                               : drawsWithShadows;
    }
    if (camera.invertsCulling) drawing.flags |= drawsMirrored;
    DrawScene(drawing);
    if (!needsOwnTarget) return;
    if (!passes.empty()) return RunPasses(passes, drawing.target, target);
    Graphics::Copy(drawing.target, target);
    RenderTexture::ReleaseTemporary(drawing.target);
}

namespace {
/// For what has no triangles yet: marks on the road, particles.
const std::shared_ptr<Mesh>& StandIn(bool hasNormals) {
    // Three corners in one spot make a real draw call that covers no pixel.
    static const auto make = [](bool withNormals) {
        auto mesh = std::make_shared<Mesh>();
        mesh->positions.resize(3), mesh->uvs.resize(3), mesh->colors.resize(3);
        if (withNormals) mesh->normals.assign(3, Vector3::Up());
        mesh->triangles = {{0, 1, 2}};
        return mesh;
    };
    static const auto plain = make(false), lit = make(true);
    return hasNormals ? lit : plain;
}

// Asks the renderer directly, with none of Collect's tests, since everything is to be drawn once
// wherever it is.
void DrawWhole(Drawing& drawing, Renderer& renderer) {
    DrawQueue own;
    own.Start(drawing.values.worldToCamera);
    renderer.Collect(own, drawing.camera);
    own.Sort();
    if (own.Count() == 0) {
        bool hasNormals = renderer.Class().DerivesFrom(ClassInfo::Of<MeshRenderer>());
        for (auto& material : renderer.sharedMaterials) own.Add(nullptr, StandIn(hasNormals), 0, material, Matrix4());
        own.Sort();
    }
    for (size_t i = 0; i < own.Count(); ++i) DrawItem(drawing, own.At(i));
}
}  // namespace

void DrawOnceUnseen(Camera& camera, const std::vector<Ref<Renderer>>& all) {
    Device* device = CurrentDevice();
    if (!device) return;
    CameraDrawOptions options;
    std::vector<std::shared_ptr<RenderTexture>> targets{screenStandIn};
    // Screen passes will want the picture in a texture, for which the driver makes everything once more.
    if (camera.GetComponent<ScreenPass>()) targets.push_back(RenderTexture::GetTemporary(16, 16, 24));
    for (auto& target : targets) {
        Drawing drawing{camera, options, *device, target, ValuesOf(camera, target.get()), {}};
        // A scale of zero sends every vertex to x = 5 in clip space, outside the visible -1 to 1,
        // so the driver does its work and no pixel changes.
        drawing.values.worldToClip = Matrix4::Pose({5, 0, 0}, {}, {0, 0, 0});  // beside the picture
        device->SetTarget({target.get(), nullptr, {0, 0, 16, 16}});
        device->SetFrame(drawing.values);
        for (const Ref<Renderer>& renderer : all)
            if (renderer && camera.cullingMask & LayerBit(renderer->Owner().Layer()))
                Guarded("preparing", [&] { DrawWhole(drawing, *renderer); });
    }
    if (targets.size() > 1) RenderTexture::ReleaseTemporary(targets.back());
}

void DrawScreenLists() {
    std::vector<DrawList*> lists;
    for (DrawList* list : DrawList::All())
        if (list->isShown && list->isOnScreen && !list->draws.empty()) lists.push_back(list);
    Device* device = lists.empty() ? nullptr : CurrentDevice();
    if (!device) return;
    // Higher orders are drawn later and so on top; equal ones keep the order of DrawList::All.
    std::stable_sort(lists.begin(), lists.end(),
                     [](DrawList* a, DrawList* b) { return a->sortingOrder < b->sortingOrder; });
    Vector2 size = Graphics::ScreenSize();
    FrameValues values{};
    // One unit is one pixel, counted from the lower left: on 800 x 600, (400, 300) lands in the
    // middle.
    values.worldToClip = Matrix4::Orthographic(0, size.x, 0, size.y, -1000, 1000);
    values.clipToWorld = values.worldToClip.Inverse();
    values.targetSize = {size.x, size.y, 1 / size.x, 1 / size.y};
    device->SetTarget({screenStandIn.get(), nullptr, {0, 0, size.x, size.y}});
    // Colour stays, since the lists go over the picture already there; depth is cleared so that
    // the scene can't hide them.
    device->Clear(std::nullopt, true);
    device->SetFrame(values);
    for (DrawList* list : lists) DrawListItems(*device, *list, Matrix4());
}

}  // namespace engine
