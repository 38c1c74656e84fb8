/*
 * Renders the shadow casters as the sun sees them into one square map, kept with its matrix in
 * file-level state. Update has to come before Apply in a frame: it stamps the frame in which it
 * drew, and Apply hands out the matrix only while that stamp is current. Reaches tests against the
 * same volume that chose the casters.
 */
#include "engine/render/SunShadow.h"

#include "engine/render/CameraDrawing.h"
#include "engine/render/Device.h"
#include "engine/render/Graphics.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"

namespace engine {

namespace {
std::shared_ptr<RenderTexture> map;
std::shared_ptr<Material> caster;
Matrix4 worldToMap;
std::optional<Frustum> lit;  ///< what the map covers
int drawnInFrame = -1;

bool CastsNow(const Renderer& renderer) {
    auto material = renderer.SharedMaterial();
    return renderer.castsShadows && material && material->Shader() && material->RenderQueue() < 2450;
}
}  // namespace

void SunShadow::Update(Device& device, const FrameValues& camera) {
    if (drawnInFrame == Time::FrameCount()) return;
    const QualitySettings& quality = Graphics::Quality();
    Ref<Light> sun = Light::Sun();
    // Returning here leaves the frame unstamped, so Apply answers false and the next camera's
    // Update tries again.
    if (!sun || quality.shadows == ShadowQuality::Off || sun->shadowStrength <= 0) return;

    int size = std::clamp(quality.shadowResolution, 128, 4096);
    if (!map || map->Width() != size) map = std::make_shared<RenderTexture>(size, size, 24);
    if (!caster) caster = Material::Make("Shadow/Caster");

    // A square around a point ahead of the camera. It moves in steps of whole pixels, or the shadows' edges would
    // crawl.
    float half = quality.shadowDistance / 2;
    Vector3 eye{camera.cameraPosition.x, camera.cameraPosition.y, camera.cameraPosition.z};
    // The third row of a view matrix points backwards in the world, hence the minus signs.
    Vector3 ahead{-camera.worldToCamera.At(2, 0), -camera.worldToCamera.At(2, 1), -camera.worldToCamera.At(2, 2)};
    Quaternion facing = sun->Place().Rotation();
    // Into the sun's axes, where x and y run along the map's sides and can be rounded separately.
    // With a shadowDistance of 100, half is 50 and the center lies 40 ahead of the eye.
    Vector3 center = facing.Inverse() * (eye + ahead * (half * 0.8f));
    // The width of one map pixel in the world: 100 over 1024 pixels is about 0.098.
    float step = 2 * half / float(size);
    center = facing * Vector3{std::round(center.x / step) * step, std::round(center.y / step) * step, center.z};
    constexpr float depth = 200;
    // Flips z, so that this view matrix points backwards in its third row just as the camera's
    // does.
    Matrix4 view = Matrix4::Pose({}, {}, {1, 1, -1}) * Matrix4::Pose(center, facing).Inverse();
    FrameValues values = camera;
    values.worldToCamera = view;
    values.worldToClip = Matrix4::Orthographic(-half, half, -half, half, -depth, depth) * view;
    // Halving and adding 0.5 turns -1 .. 1 into 0 .. 1: -1 becomes 0, and 0 becomes 0.5.
    worldToMap = Matrix4::Pose({0.5f, 0.5f, 0.5f}, {}, {0.5f, 0.5f, 0.5f}) * values.worldToClip;

    device.SetTarget({map.get(), nullptr, {0, 0, float(size), float(size)}});
    device.Clear(std::nullopt, true);
    device.SetFrame(values);
    lit.emplace(values.worldToClip);
    DrawCall call{.shader = caster->Shader().get(), .state = caster->State(), .material = caster.get()};
    for (Renderer* renderer : Renderer::All()) {
        if (!CastsNow(*renderer) || !lit->Sees(renderer->WorldBounds())) continue;
        auto* shown = renderer->Class().DerivesFrom(ClassInfo::Of<MeshRenderer>())
                          ? static_cast<MeshRenderer*>(renderer)
                          : nullptr;
        auto mesh = shown ? shown->ShownMesh() : nullptr;
        if (!mesh) continue;
        call.mesh = mesh.get();
        call.toWorld = renderer->Place().LocalToWorld();
        for (call.part = 0; call.part < int(mesh->triangles.size()); ++call.part) device.Draw(call);
    }
    static const int name = PropertyId("_ShadowMap");
    device.SetShared(name, map.get(), true);
    drawnInFrame = Time::FrameCount();
}

bool SunShadow::Apply(FrameValues& values) {
    if (drawnInFrame != Time::FrameCount()) return false;
    values.worldToShadow = worldToMap;
    return true;
}

bool SunShadow::Reaches(const Bounds& bounds) { return lit && lit->Sees(bounds); }

void SunShadow::Stop() {
    map = nullptr, caster = nullptr;
    // Without this, Apply could still hand out a matrix whose map is gone.
    drawnInFrame = -1;
}

}  // namespace engine
