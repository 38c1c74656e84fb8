/*
 * Gathers what a camera will draw and sorts indices rather than the items themselves. Start comes
 * first, then Add for each mesh part or list, then Sort; until Sort has run, Count and At still
 * follow the order of the round before.
 */
#include "engine/render/DrawQueue.h"

#include <algorithm>
#include <numeric>

#include "engine/render/DrawList.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

void DrawQueue::Start(const Matrix4& worldToCamera) {
    items.clear();
    toCamera = worldToCamera;
}

void DrawQueue::Add(const Renderer* renderer, const std::shared_ptr<Mesh>& mesh, int part,
                    const std::shared_ptr<Material>& material, const Matrix4& toWorld, const Texture* mainTexture) {
    if (!mesh || !material || !material->Shader() || part >= int(mesh->triangles.size()) ||
        mesh->triangles[size_t(part)].empty())
        return;
    // The camera looks along negative z, so the sign is turned: a centre at z = -10 gets a depth
    // of 10.
    float depth = -toCamera.Point(toWorld.Point(mesh->LocalBounds().Center())).z;
    items.push_back({material.get(), mesh.get(), part, nullptr, renderer, mainTexture, toWorld,
                     renderer ? renderer->sortingOrder : 0, material->RenderQueue(), depth});
}

void DrawQueue::Add(DrawList& list) {
    if (list.draws.empty()) return;
    // Queue 5000 counts as transparent, so sortingOrder decides first among these.
    items.push_back({nullptr, nullptr, 0, &list, nullptr, nullptr, Matrix4(), list.sortingOrder, 5000, 0});
}

void DrawQueue::Sort() {
    order.resize(items.size());
    std::iota(order.begin(), order.end(), 0u);
    // Stable, because lists of one sortingOrder tie in everything else and must stay as they were
    // added.
    std::stable_sort(order.begin(), order.end(), [this](uint32_t left, uint32_t right) {
        const Item &a = items[left], &b = items[right];
        if (a.IsOpaque() != b.IsOpaque()) return a.IsOpaque();
        if (!a.IsOpaque() && a.sortingOrder != b.sortingOrder) return a.sortingOrder < b.sortingOrder;
        if (a.queue != b.queue) return a.queue < b.queue;
        return a.IsOpaque() ? a.depth < b.depth : a.depth > b.depth;
    });
    opaqueCount = size_t(std::count_if(items.begin(), items.end(), [](const Item& item) { return item.IsOpaque(); }));
}

}  // namespace engine
