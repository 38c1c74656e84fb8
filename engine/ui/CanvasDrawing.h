// What one canvas hands to the renderer: triangles in world space, in drawing order, cut into as few draws as textures
// and materials allow. Work is done only for what changed since the last frame.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Math.h"
#include "engine/render/DrawList.h"

namespace engine {

class Canvas;
class Graphic;
class SceneObject;
class Transform;

class CanvasDrawing {
public:
    void Update(Canvas& canvas);

    /// One thing that may take a click, lowest first.
    struct Target {
        Graphic* graphic;
        Canvas* canvas;  ///< the nearest one above
    };
    std::vector<Target> Targets(Canvas& canvas);

    DrawList list;

private:
    enum class Role : uint8_t { Plain, MaskBegin, MaskEnd };
    struct Item {
        Graphic* graphic = nullptr;
        int id = 0;  ///< of the graphic: an address may be used again
        Transform* place = nullptr;
        Canvas* canvas = nullptr;
        float alpha = 1;
        int clip = -1;  ///< in `clips`
        int stencilDepth = 0;
        Role role = Role::Plain;
        bool showsMask = true;
        // of the last update
        uint32_t meshVersion = 0, placeVersion = 0;
        uint32_t firstVertex = 0, firstIndex = 0;
        std::vector<DrawVertex> vertices;
        std::vector<uint32_t> indices;
    };
    struct Clip {
        Transform* place;
        int outer;  ///< in `clips`, -1 for none
        uint32_t placeVersion = 0;
        Rect rect;
    };
    struct Surroundings {
        Canvas* canvas;
        float alpha = 1;
        int clip = -1, stencilDepth = 0;
    };

    bool IsOutdated() const;
    void Collect(Canvas& canvas);
    void Visit(SceneObject& object, Surroundings around);
    bool ClipsMoved();
    bool Refresh(Item& item, bool isClipMoved);  ///< true when it changed
    void CutBy(const Clip& clip, Item& item);
    void Join();
    DrawList::Draw DrawOf(const Item& item) const;

    std::vector<Item> items, former;
    std::vector<Clip> clips;
    uint32_t structureVersion = 0, familyVersion = 0;
    bool isJoined = false;  ///< vertices, indices and draws show the items
};

}  // namespace engine
