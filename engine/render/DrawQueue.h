// What one camera is about to draw, in order: opaque things from front to back, then transparent ones by sorting order,
// queue, and from back to front.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

class DrawList;
class Material;
class Mesh;
class Renderer;
class Texture;

class DrawQueue {
public:
    struct Item {
        const Material* material;
        Mesh* mesh;
        int part;
        DrawList* list;  ///< instead of a mesh, drawn as a whole
        const Renderer* renderer;
        const Texture* mainTexture;
        Matrix4 toWorld;
        // order
        int sortingOrder, queue;
        float depth;
        bool IsOpaque() const { return queue < 3000; }
    };

    void Start(const Matrix4& worldToCamera);
    void Add(const Renderer* renderer, const std::shared_ptr<Mesh>& mesh, int part,
             const std::shared_ptr<Material>& material, const Matrix4& toWorld, const Texture* mainTexture = nullptr);
    void Add(DrawList& list);
    void Sort();

    size_t Count() const { return order.size(); }
    const Item& At(size_t position) const { return items[order[position]]; }
    size_t OpaqueCount() const { return opaqueCount; }

private:
    std::vector<Item> items;
    std::vector<uint32_t> order;
    size_t opaqueCount = 0;
    Matrix4 toCamera;
};

}  // namespace engine
