// Colliders that stand still: rays and bodies meet them as triangles.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"

struct RTCDeviceTy;
struct RTCSceneTy;
struct RTCGeometryTy;

namespace engine {

struct StillTriangle {
    Collider* collider;
    Vector3 a, b, c, normal;
};

class StillWorld {
public:
    StillWorld();
    ~StillWorld();

    void Add(Collider& collider);
    bool Remove(const Collider& collider);  ///< false when it is none of these
    bool Contains(const Collider& collider) const;

    bool HasLayers(uint32_t mask) const { return mask & usedLayers; }  ///< something stands, or stood, on one of them
    bool RayCast(Vector3 origin, Vector3 direction, float length, uint32_t mask, RayHit& hit);
    void RayCast4(const std::array<Vector3, 4>& origins, Vector3 direction, float length, uint32_t mask,
                  std::array<RayHit, 4>& hits);
    /// Solid triangles that a box may touch, closer than `margin`, on its straight `way` to where it is now.
    void FindNear(const OrientedBox& box, Vector3 way, float margin, std::vector<StillTriangle>& found);

    struct Piece {
        Collider* collider;
        uint32_t serial;  ///< never used twice
        int layer;
        bool isTrigger;
        std::vector<Vector3> vertices;  ///< in the world, three per triangle
        std::vector<Vector3> normals;   ///< one per triangle
        Bounds bounds;
        RTCGeometryTy* geometry;
        unsigned idInLayer, idInSolids;
    };
    const std::vector<std::unique_ptr<Piece>>& Pieces() const { return pieces; }
    uint32_t Version() const { return version; }  ///< grows with every change of what is solid

private:
    /// A tree over some of the pieces, built anew before the next question after a change.
    struct Tree {
        RTCSceneTy* scene = nullptr;
        std::vector<Piece*> byId;
        Bounds bounds;  ///< around all of them, and a little more
        bool isStale = false;
    };
    void Attach(Tree& tree, Piece& piece, unsigned& id);
    void Detach(Tree& tree, unsigned id);
    void Commit(Tree& tree);

    RTCDeviceTy* device;
    std::array<Tree, 32> layers;  ///< a ray walks only through the layers that it asks for
    Tree solids;
    uint32_t usedLayers = 0;
    std::vector<std::unique_ptr<Piece>> pieces;
    uint32_t version = 0, lastSerial = 0;
};

}  // namespace engine
