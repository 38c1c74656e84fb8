/*
 * Draws a chain of glowing squares across the picture when a perspective camera looks towards the
 * light. Collect projects the source into the viewport, eases `shown` towards 0 or 1 after testing
 * a ray from the eye against the boxes of shadow-casting renderers, then rebuilds one mesh of
 * quads just in front of the camera. The quads are already in world space, so they are queued with
 * an identity matrix.
 */
#include "engine/render/LensFlare.h"

#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawQueue.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"

namespace engine {

namespace {
/// `at` 0 is the light, 1 the middle of the picture; sizes are shares of the picture's height.
struct Spot {
    float at, size;
    Color color;
};
constexpr Spot spots[] = {
    {0, 0.55f, {1, 0.93f, 0.80f, 0.45f}},    {0.55f, 0.06f, {1, 0.75f, 0.45f, 0.16f}},
    {1.30f, 0.10f, {0.6f, 0.85f, 1, 0.12f}}, {1.65f, 0.05f, {0.7f, 1, 0.7f, 0.14f}},
    {2, 0.20f, {1, 0.85f, 0.7f, 0.10f}},
};

// Cuts the ray with the box's two planes on each axis and keeps the stretch common to all three.
// From the origin along z, a box from (-1, -1, 4) to (1, 1, 6) leaves 4 to 6, a hit. `enter`
// starts at 0, so boxes behind the start do not count.
bool IsHit(const Bounds& box, Vector3 from, Vector3 way) {
    float enter = 0, leave = 1e9f;
    const float *low = &box.min.x, *high = &box.max.x, *start = &from.x, *step = &way.x;
    for (int axis = 0; axis < 3; ++axis) {
        // A ray parallel to an axis would divide by zero, and 0 / 0 would spoil the comparisons
        // below.
        float speed = std::fabs(step[axis]) < 1e-6f ? 1e-6f : step[axis];
        float a = (low[axis] - start[axis]) / speed, b = (high[axis] - start[axis]) / speed;
        enter = std::max(enter, std::min(a, b)), leave = std::min(leave, std::max(a, b));
    }
    return enter <= leave;
}

/// By the boxes around things, which is close enough for a glow. The one that the camera stands in hides nothing.
bool IsHidden(Vector3 eye, Vector3 source) {
    Vector3 way = (source - eye).Normalized();
    for (Renderer* renderer : Renderer::All()) {
        if (!renderer->castsShadows || renderer->sharedMaterials.empty()) continue;
        Bounds bounds = renderer->WorldBounds();
        if (!bounds.Contains(eye) && IsHit(bounds, eye, way)) return true;
    }
    return false;
}
}  // namespace

void LensFlare::Describe(ClassDescription<LensFlare>& about) {
    about.Base<Renderer>();
    about.ForScripts();
    about.Field("color", &LensFlare::color);
    about.Field("brightness", &LensFlare::brightness);
}

// Without casting shadows, flares are skipped by the loop in IsHidden.
LensFlare::LensFlare() { castsShadows = false, sortingOrder = 1; }

// The spots are placed by the camera's view and not by the object, hence a box vast enough to
// cover them.
Bounds LensFlare::WorldBounds() const { return Bounds::Around(Place().Position(), Vector3::One() * 1e6f); }

void LensFlare::Collect(DrawQueue& queue, const Camera& camera) {
    if (camera.isOrthographic) return;
    Ref<Light> light = GetComponent<Light>();
    Vector3 eye = camera.Place().Position();
    Vector3 source =
        light && light->kind == LightKind::Directional ? eye - Place().Forward() * 1000 : Place().Position();
    Vector3 seen = camera.WorldToViewport(source);
    if (seen.z <= 0 || seen.x < -0.1f || seen.x > 1.1f || seen.y < -0.1f || seen.y > 1.1f) return;

    // At a frame time of 0.02 the step is 0.1, so a full fade takes ten frames. It has to run
    // before the return below, or a hidden flare could not come back.
    shown = MoveTowards(shown, IsHidden(eye, source) ? 0 : 1, Time::FrameTime() * 5);
    if (shown <= 0) return;

    if (!mesh) mesh = std::make_shared<Mesh>();
    if (!plain && sharedMaterials.empty()) plain = Material::Make("Screen/Flare");
    mesh->Clear();
    mesh->name = "Flare";
    mesh->triangles.resize(1);
    // Close to the camera, so that all spots lie in one plane.
    float depth = camera.nearPlane * 2, height = 2 * depth * std::tan(camera.fieldOfView * degreesToRadians / 2);
    Vector3 right = camera.Place().Right(), up = camera.Place().Up();
    for (const Spot& spot : spots) {
        // Runs from the light through the middle: a light at x 0.9 puts `at` 1 at 0.5 and `at` 2
        // at 0.1.
        Vector2 share = Vector2{seen.x, seen.y} + (Vector2{0.5f, 0.5f} - Vector2{seen.x, seen.y}) * spot.at;
        Vector3 center = camera.ViewportToWorld({share.x, share.y, depth}), x = right * (spot.size * height / 2),
                y = up * (spot.size * height / 2);
        auto first = uint32_t(mesh->positions.size());
        mesh->positions.insert(mesh->positions.end(), {center - x - y, center - x + y, center + x + y, center + x - y});
        mesh->uvs.insert(mesh->uvs.end(), {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
        Color glow = spot.color * color;
        // Replaces the alpha of the product above, so the alpha of `color` has no effect; a black
        // `color` gives no glow.
        glow.a = spot.color.a * Clamp01(std::max({color.r, color.g, color.b})) * brightness * shown;
        mesh->colors.insert(mesh->colors.end(), 4, Color32(glow));
        mesh->triangles[0].insert(mesh->triangles[0].end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    mesh->Changed();
    queue.Add(this, mesh, 0, sharedMaterials.empty() ? plain : sharedMaterials[0], Matrix4());
}

}  // namespace engine
