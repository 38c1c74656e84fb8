// Triangles that somebody else has put in order: the interface, debug lines. A list lives as long as its owner wants
// and is drawn by one camera, its draws strictly one after the other. Fill the three vectors, then call Changed.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/render/DeviceCopy.h"
#include "engine/render/Stencil.h"

namespace engine {

class Camera;
class Material;
class Texture;

struct DrawVertex {
    Vector3 position;  ///< in the world; of a list on the screen: pixels from the lower left corner
    Color32 color;
    Vector2 uv, uv2;
};

class DrawList {
public:
    struct Draw {
        std::shared_ptr<Material> material;  ///< null: the plain one of the interface
        std::shared_ptr<Texture> texture;    ///< becomes "_MainTex"; null: the material's own, else white
        StencilUse stencil;
        uint32_t firstIndex = 0, indexCount = 0;
        Rect clip;  ///< pixels of the target; without a size nothing is cut
    };

    DrawList();
    ~DrawList();
    DrawList(const DrawList&) = delete;
    DrawList& operator=(const DrawList&) = delete;

    std::vector<DrawVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Draw> draws;
    void Changed() { ++version; }

    Ref<Camera> camera;       ///< who draws it
    bool isOnScreen = false;  ///< straight onto the screen instead, after all cameras
    int layer = 5;            ///< the camera's mask must hold it
    int sortingOrder = 0;     ///< among other lists and transparent renderers; higher ones lie on top
    bool isShown = true;
    void MoveToLast();  ///< onto those of the same order

    // for the renderer
    static const std::vector<DrawList*>& All();
    uint32_t Version() const { return version; }
    DeviceCopy copy;

private:
    uint32_t version = 1;
};

}  // namespace engine
