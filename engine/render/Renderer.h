// Shows something where its object stands. Shared materials belong to all who use them; a renderer's own material is
// made at its first read and stays the same object afterwards.
#pragma once

#include <memory>
#include <vector>

#include "engine/render/Material.h"
#include "engine/scene/Component.h"

namespace engine {

class Camera;
class Mesh;
class DrawQueue;

class Renderer : public Component {
public:
    static void Describe(ClassDescription<Renderer>& about);
    Renderer();

    /// One per part of the mesh. Assign freely; changes to the materials themselves show on everything that uses them.
    std::vector<std::shared_ptr<Material>> sharedMaterials;
    std::shared_ptr<Material> SharedMaterial() const { return sharedMaterials.empty() ? nullptr : sharedMaterials[0]; }
    void SetSharedMaterial(std::shared_ptr<Material> material);

    const std::shared_ptr<Material>& OwnMaterial(int index = 0);  ///< null when it has none
    std::vector<std::shared_ptr<Material>> OwnMaterials();
    void SetOwnMaterial(std::shared_ptr<Material> material, int index = 0);  ///< exactly this object from now on

    bool castsShadows = true, receivesShadows = true;
    float shownFrom = 0, shownUntil = 0;  ///< m from the camera: near and far models take turns; 0 has no limit
    int sortingOrder = 0;                 ///< of transparent ones, and interface lists; higher ones lie on top
    int lightMapIndex = -1;
    Vector4 lightMapScaleOffset{1, 1, 0, 0};
    bool usesProbes = true;

    virtual Bounds WorldBounds() const;
    bool WasVisible() const;  ///< some camera drew it in the last drawn frame

    // for the renderer
    virtual void Collect(DrawQueue& queue, const Camera& camera);
    void OnEnabled() override;
    void OnDisabled() override;
    static const std::vector<Renderer*>& All();
    int seenInFrame = -1;

private:
    std::vector<std::shared_ptr<Material>> own;
    int listIndex = -1;
};

/// Holds the triangles that a MeshRenderer on the same object draws.
class MeshHolder final : public Component {
public:
    static void Describe(ClassDescription<MeshHolder>& about);

    std::shared_ptr<Mesh> mesh;              ///< shared; never change it through here
    const std::shared_ptr<Mesh>& OwnMesh();  ///< a copy (or a new, empty one), made at the first read
    void SetOwnMesh(std::shared_ptr<Mesh> newMesh) { own = mesh = std::move(newMesh); }

private:
    std::shared_ptr<Mesh> own;
};

class MeshRenderer : public Renderer {
public:
    static void Describe(ClassDescription<MeshRenderer>& about);

    std::shared_ptr<Mesh> ShownMesh() const;  ///< null when the object has no holder or that has none
    Bounds WorldBounds() const override;
    void Collect(DrawQueue& queue, const Camera& camera) override;

private:
    mutable Ref<MeshHolder> holder;
    mutable Bounds bounds;
    mutable uint32_t placeVersion = 0, meshVersion = 0;
    mutable const Mesh* boundsOf = nullptr;
};

/// Told before a camera whose mask holds the object's layer draws, whether or not the object shows anything. It may let
/// other cameras draw. Cameras that draw by hand tell nobody.
class DrawHook {
public:
    virtual ~DrawHook() = default;
    virtual void OnWillDraw(Camera& camera) = 0;

    /// From a component's OnEnabled and OnDisabled.
    static void Add(Component& component, DrawHook& hook);
    static void Remove(DrawHook& hook);
};

}  // namespace engine
