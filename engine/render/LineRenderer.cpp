/*
 * Builds the geometry of strips and single pictures anew at each Collect and hands it to the draw
 * queue. A line gets two vertices per point, moved apart across the view and already in world
 * space, so its matrix is the identity. A sprite is one quad in its own space, and its matrix
 * carries the object's pose or the camera's rotation. The mesh objects are kept between calls, and
 * the bounds do not depend on the camera.
 */
#include "engine/render/LineRenderer.h"

#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawQueue.h"
#include "engine/render/Mesh.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Sprite.h"

namespace engine {

void LineRenderer::Describe(ClassDescription<LineRenderer>& about) {
    about.Base<Renderer>();
    about.ForScripts();
    about.Field("points", &LineRenderer::points);
    about.Field("startWidth", &LineRenderer::startWidth);
    about.Field("endWidth", &LineRenderer::endWidth);
    about.Field("startColor", &LineRenderer::startColor);
    about.Field("endColor", &LineRenderer::endColor);
    about.Field("isInWorld", &LineRenderer::isInWorld);
}

Bounds LineRenderer::WorldBounds() const {
    if (points.empty()) return Renderer::WorldBounds();
    auto inWorld = [&](Vector3 point) { return isInWorld ? point : Place().PointToWorld(point); };
    Bounds bounds{inWorld(points[0]), inWorld(points[0])};
    for (Vector3 point : points) bounds.Include(inWorld(point));
    // The strip reaches half its width to either side, in a direction that changes with the
    // camera, so the box grows by the full greater width on all axes.
    Vector3 margin = Vector3::One() * std::max(startWidth, endWidth);
    return {bounds.min - margin, bounds.max + margin};
}

void LineRenderer::Collect(DrawQueue& queue, const Camera& camera) {
    if (points.size() < 2 || sharedMaterials.empty()) return;
    if (!mesh) mesh = std::make_shared<Mesh>();
    mesh->Clear();
    mesh->name = "Line";
    mesh->triangles.resize(1);
    Vector3 eye = camera.Place().Position();
    for (size_t i = 0; i < points.size(); ++i) {
        // The direction at an inner point runs from its predecessor to its successor, which
        // smooths corners; the two ends use their one neighbour.
        Vector3 at = points[i], along = points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0];
        if (!isInWorld) at = Place().PointToWorld(at), along = Place().DirectionToWorld(along);
        // Goes by index, not by length: the second of five points gets 0.25 however far away it
        // is.
        float share = float(i) / float(points.size() - 1);
        // At right angles to both the line and the view, so the strip turns its flat side to the
        // camera.
        Vector3 side = Cross(along, eye - at).Normalized() * (engine::Lerp(startWidth, endWidth, share) / 2);
        mesh->positions.insert(mesh->positions.end(), {at + side, at - side});
        mesh->uvs.insert(mesh->uvs.end(), {{share, 1}, {share, 0}});
        mesh->colors.insert(mesh->colors.end(), 2, Color32(engine::Lerp(startColor, endColor, share)));
        if (i == 0) continue;
        // Point i owns vertices 2i and 2i + 1. For i = 1 this joins 0, 2, 1 and 1, 2, 3.
        auto last = uint32_t(i * 2);
        mesh->triangles[0].insert(mesh->triangles[0].end(), {last - 2, last, last - 1, last - 1, last, last + 1});
    }
    mesh->Changed();
    queue.Add(this, mesh, 0, sharedMaterials[0], Matrix4());
}

// --- pictures -------------------------------------------------------------------------------------------------------

void SpriteRenderer::Describe(ClassDescription<SpriteRenderer>& about) {
    about.Base<Renderer>();
    about.ForScripts();
    about.Field("sprite", &SpriteRenderer::sprite);
    about.Field("texture", &SpriteRenderer::texture);
    about.Field("color", &SpriteRenderer::color);
    about.Field("facesCamera", &SpriteRenderer::facesCamera);
    about.Field("pixelsPerMetre", &SpriteRenderer::pixelsPerMetre);
}

// The sprite's texture goes first; a sprite without one falls back to `texture`. The pointer is
// borrowed from these members.
const Texture* SpriteRenderer::Shown() const {
    return sprite && sprite->texture ? sprite->texture.get() : texture.get();
}

// A sprite over the left half of a 200 by 100 texture at 100 pixels per metre is 1 by 1. The lower
// limit keeps a zero density from dividing by zero.
Vector2 SpriteRenderer::Size() const {
    const Texture* shown = Shown();
    if (!shown) return {};
    Vector2 pixels{float(shown->Width()), float(shown->Height())};
    if (sprite) pixels = pixels * Vector2{sprite->Uv().width, sprite->Uv().height};
    return pixels / std::max(pixelsPerMetre, 0.001f);
}

Bounds SpriteRenderer::WorldBounds() const {
    Vector2 size = Size();
    // The whole diagonal times the length of the scale leaves room for any rotation, the camera's
    // included.
    float reach = size.Length() * Place().WorldScale().Length();
    return Bounds::Around(Place().Position(), Vector3::One() * reach);
}

void SpriteRenderer::Collect(DrawQueue& queue, const Camera& camera) {
    const Texture* shown = Shown();
    if (!shown) return;
    if (!mesh) mesh = std::make_shared<Mesh>();
    Vector2 half = Size() / 2;
    Rect uv = sprite ? sprite->Uv() : Rect{0, 0, 1, 1};
    mesh->Clear();
    mesh->name = "Sprite";
    mesh->positions = {{-half.x, -half.y, 0}, {-half.x, half.y, 0}, {half.x, half.y, 0}, {half.x, -half.y, 0}};
    mesh->uvs = {{uv.x, uv.y}, {uv.x, uv.Top()}, {uv.Right(), uv.Top()}, {uv.Right(), uv.y}};
    mesh->colors.assign(4, Color32(color));
    mesh->triangles = {{0, 1, 2, 0, 2, 3}};
    mesh->Changed();
    if (!plain && sharedMaterials.empty()) plain = Material::Make("Unlit/Transparent");
    // Takes over the camera's rotation instead of aiming at its position, so the picture stays
    // parallel to the screen.
    Matrix4 place = facesCamera ? Matrix4::Pose(Place().Position(), camera.Place().Rotation(), Place().WorldScale())
                                : Place().LocalToWorld();
    // The texture travels with the draw and is not written into the material, which others may
    // share.
    queue.Add(this, mesh, 0, sharedMaterials.empty() ? plain : sharedMaterials[0], place, shown);
}

}  // namespace engine
