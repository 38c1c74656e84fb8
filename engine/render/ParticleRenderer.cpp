/*
 * Turns the live particles of a ParticleSystem into one mesh of flat rectangles, written anew for
 * each camera that collects. Collect finds the system, lets Fill write the corners in world space
 * and queues the mesh with the first material. Asking the system for its particles also moves them
 * up to the present, so bounds and drawing both work on the current game time.
 */
#include "engine/render/ParticleRenderer.h"

#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawQueue.h"
#include "engine/render/Mesh.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"

namespace engine {

void ParticleRenderer::Describe(ClassDescription<ParticleRenderer>& about) {
    about.Base<Renderer>();
    about.ForScripts();
    about.Field("facing", &ParticleRenderer::facing);
    about.Field("lengthScale", &ParticleRenderer::lengthScale);
    about.Field("speedScale", &ParticleRenderer::speedScale);
}

ParticleRenderer::ParticleRenderer() { castsShadows = receivesShadows = false; }

ParticleSystem* ParticleRenderer::System() const {
    // A miss is not remembered, so a system that is added later is still found.
    if (!system) system = GetComponent<ParticleSystem>();
    return system.Get();
}

Bounds ParticleRenderer::WorldBounds() const {
    ParticleSystem* shown = System();
    Vector3 at = Place().Position();
    // Starts as a point at the object, and stays one without a system or particles.
    Bounds bounds{at, at};
    if (!shown) return bounds;
    float largest = 0;
    for (const Particle& particle : shown->Particles()) {
        bounds.Include(shown->isInWorld ? particle.position : Place().PointToWorld(particle.position));
        largest = std::max(largest, particle.size + particle.velocity.Length() * speedScale);
    }
    // A lengthScale below 1 must not shrink the margin, because it shortens only the length and
    // not the width. Size 0.5 at speed 4 with speedScale 0.1 gives 0.9.
    Vector3 margin = Vector3::One() * (largest * std::max(lengthScale, 1.0f));
    return {bounds.min - margin, bounds.max + margin};
}

void ParticleRenderer::Collect(DrawQueue& queue, const Camera& camera) {
    ParticleSystem* shown = System();
    if (!shown || sharedMaterials.empty() || shown->Particles().empty()) return;
    if (!mesh) mesh = std::make_shared<Mesh>();
    Fill(*shown, camera);
    // The corners are in world space already, so the object's own matrix must not be applied
    // again.
    queue.Add(this, mesh, 0, sharedMaterials[0], Matrix4());
}

void ParticleRenderer::Fill(const ParticleSystem& from, const Camera& camera) {
    mesh->Clear();
    mesh->name = "Particles";
    mesh->triangles.resize(1);
    Matrix4 view = camera.WorldToCamera();
    // The rows of the view rotation are the camera's axes in world space; the third is used as the
    // direction back to the viewer.
    Vector3 cameraRight{view.At(0, 0), view.At(0, 1), view.At(0, 2)},
        cameraUp{view.At(1, 0), view.At(1, 1), view.At(1, 2)};
    Vector3 toCamera{view.At(2, 0), view.At(2, 1), view.At(2, 2)};
    float scale = Place().WorldScale().x;
    int columns = std::max(int(from.tiles.x), 1), rows = std::max(int(from.tiles.y), 1);
    for (const Particle& particle : from.Particles()) {
        float life = particle.age / particle.lifetime;
        Vector3 position = from.isInWorld ? particle.position : Place().PointToWorld(particle.position);
        float size = particle.size * scale * (from.sizeOverLife.IsEmpty() ? 1 : from.sizeOverLife.Evaluate(life)) / 2;
        Vector3 right = cameraRight, up = cameraUp;
        if (facing == ParticleFacing::Horizontal) right = Vector3::Right(), up = Vector3::Forward();
        // Stays upright and turns only about the y axis towards the camera.
        if (facing == ParticleFacing::Vertical) up = Vector3::Up(), right = Cross(up, -toCamera).Normalized();
        Vector3 halfWidth = right * size, halfHeight = up * size;
        if (facing == ParticleFacing::Stretched) {
            Vector3 velocity = from.isInWorld ? particle.velocity : Place().DirectionToWorld(particle.velocity);
            Vector3 along = velocity.Normalized();
            halfWidth = Cross(along, toCamera).Normalized() * size;
            // Size is halved already, so the way flown is halved too. Size 1, lengthScale 2, speed
            // 10 and speedScale 0.1 give 0.5 * 2 + 0.5 = 1.5, a length of 3.
            halfHeight = along * (size * lengthScale + velocity.Length() * speedScale / 2);
        } else if (particle.rotation != 0) {
            // Negated so that a positive angle turns clockwise on the screen: 90 degrees bring the
            // top edge to the right.
            float turn = -particle.rotation * degreesToRadians, c = std::cos(turn), s = std::sin(turn);
            halfWidth = (right * c + up * s) * size, halfHeight = (up * c - right * s) * size;
        }
        Color color = particle.color;
        if (!from.colorOverLife.empty()) {
            // With 3 colours and life 0.75, at is 1.5: halfway between the second and the third. A
            // single colour gives 0 for both indices.
            float at = life * float(from.colorOverLife.size() - 1);
            size_t low = std::min(size_t(at), from.colorOverLife.size() - 1),
                   high = std::min(low + 1, from.colorOverLife.size() - 1);
            color = color * engine::Lerp(from.colorOverLife[low], from.colorOverLife[high], at - float(low));
        }
        // Pictures count from the top left, while v counts from below. With 4 by 2 tiles, life 0.5
        // gives picture 4, the first of the lower row: u 0, v 0. The limit holds the last picture
        // should the product round up.
        int picture = std::min(int(life * float(columns * rows)), columns * rows - 1);
        float u = float(picture % columns) / float(columns), v = 1 - float(picture / columns + 1) / float(rows);
        float width = 1 / float(columns), height = 1 / float(rows);

        auto first = uint32_t(mesh->positions.size());
        mesh->positions.insert(mesh->positions.end(),
                               {position - halfWidth - halfHeight, position - halfWidth + halfHeight,
                                position + halfWidth + halfHeight, position + halfWidth - halfHeight});
        mesh->uvs.insert(mesh->uvs.end(), {{u, v}, {u, v + height}, {u + width, v + height}, {u + width, v}});
        mesh->colors.insert(mesh->colors.end(), 4, Color32(color));
        mesh->triangles[0].insert(mesh->triangles[0].end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    mesh->Changed();
}

}  // namespace engine
