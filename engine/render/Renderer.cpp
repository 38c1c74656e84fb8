/*
 * Keeps the list of enabled renderers, manages their shared and own materials, and turns meshes
 * into entries of the draw queue. An own material or mesh is copied on request and written back
 * into the shared slot, so drawing reads one place only. MeshRenderer takes its mesh from the
 * MeshHolder beside it and caches its bounds. Draw hooks have a list of their own, which
 * TellDrawHooks goes through for a camera.
 */
#include "engine/render/Renderer.h"

#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawHooks.h"
#include "engine/render/DrawQueue.h"
#include "engine/render/Graphics.h"
#include "engine/render/Mesh.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {
// Plain pointers that own nothing: a renderer has to leave through OnDisabled before it is
// destroyed. Its `listIndex` is its position here.
std::vector<Renderer*> renderers;
// OwnMaterial returns a reference, so its null needs an object that outlives the call.
const std::shared_ptr<Material> noMaterial;
}  // namespace

void Renderer::Describe(ClassDescription<Renderer>& about) {
    about.ForScripts();
    about.Field("sharedMaterials", &Renderer::sharedMaterials);
    about.Field("castsShadows", &Renderer::castsShadows);
    about.Field("receivesShadows", &Renderer::receivesShadows);
    about.Field("shownFrom", &Renderer::shownFrom);
    about.Field("shownUntil", &Renderer::shownUntil);
    about.Field("sortingOrder", &Renderer::sortingOrder);
    about.Field("lightMapIndex", &Renderer::lightMapIndex);
    about.Field("lightMapScaleOffset", &Renderer::lightMapScaleOffset);
    about.Field("usesProbes", &Renderer::usesProbes);
    about.Property("material", [](Renderer& self) { return self.OwnMaterial(); });
    about.Property("sharedMaterial", [](Renderer& self) { return self.SharedMaterial(); });
    about.Operation("SetMaterial",
                    [](Renderer& self, std::shared_ptr<Material> material) { self.SetOwnMaterial(material); });
}

Renderer::Renderer() = default;

void Renderer::SetSharedMaterial(std::shared_ptr<Material> material) {
    if (sharedMaterials.empty()) sharedMaterials.resize(1);
    sharedMaterials[0] = std::move(material);
}

const std::shared_ptr<Material>& Renderer::OwnMaterial(int index) {
    if (index < 0 || index >= int(sharedMaterials.size()) || !sharedMaterials[size_t(index)]) return noMaterial;
    own.resize(std::max(own.size(), size_t(index) + 1));
    auto& shown = sharedMaterials[size_t(index)];
    // They differ at the first read, and again after someone assigns another material to the slot;
    // then the new one is copied. Otherwise the earlier copy is returned.
    if (own[size_t(index)] != shown) {
        auto copy = shown->Copy();
        copy->name = shown->name + " (Instance)";
        // `shown` refers to the slot in `sharedMaterials`, so this renderer now draws the copy
        // while other users keep the original.
        own[size_t(index)] = shown = copy;
    }
    return own[size_t(index)];
}

std::vector<std::shared_ptr<Material>> Renderer::OwnMaterials() {
    // Each call puts the copy into `sharedMaterials`, so the list returned below holds own
    // materials, with null for empty slots.
    for (int i = 0; i < int(sharedMaterials.size()); ++i) OwnMaterial(i);
    return sharedMaterials;
}

void Renderer::SetOwnMaterial(std::shared_ptr<Material> material, int index) {
    if (index < 0) return;
    auto at = size_t(index);
    own.resize(std::max(own.size(), at + 1));
    sharedMaterials.resize(std::max(sharedMaterials.size(), at + 1));
    // With the same object in both lists, OwnMaterial finds them equal and makes no copy. Index 2
    // on empty lists leaves slots 0 and 1 null.
    own[at] = sharedMaterials[at] = std::move(material);
}

Bounds Renderer::WorldBounds() const { return {Place().Position(), Place().Position()}; }
// The first test keeps a renderer that was never drawn, still at -1, from counting as visible.
bool Renderer::WasVisible() const { return seenInFrame >= 0 && seenInFrame == Graphics::LastDrawnFrame(); }
void Renderer::Collect(DrawQueue&, const Camera&) {}

void Renderer::OnEnabled() {
    listIndex = int(renderers.size());
    renderers.push_back(this);
}
void Renderer::OnDisabled() {
    if (listIndex < 0) return;
    // The last renderer fills the gap, which saves shifting the rest but changes their order: of
    // four, removing index 1 moves index 3 there. If this one is the last, it is written onto
    // itself, so its own index may be reset only at the end.
    renderers[size_t(listIndex)] = renderers.back();
    renderers[size_t(listIndex)]->listIndex = listIndex;
    renderers.pop_back();
    listIndex = -1;
}
const std::vector<Renderer*>& Renderer::All() { return renderers; }

// --- meshes ---------------------------------------------------------------------------------------------------------

void MeshHolder::Describe(ClassDescription<MeshHolder>& about) {
    about.ForScripts();
    about.Field("mesh", &MeshHolder::mesh);
}

const std::shared_ptr<Mesh>& MeshHolder::OwnMesh() {
    // Once `mesh` has been replaced by another, the old copy no longer counts and a new one is
    // made.
    if (own && own == mesh) return own;
    own = mesh ? std::make_shared<Mesh>(*mesh) : std::make_shared<Mesh>();
    if (mesh) own->name = mesh->name + " (Instance)";
    return mesh = own;
}

void MeshRenderer::Describe(ClassDescription<MeshRenderer>& about) {
    about.Base<Renderer>();
    about.ForScripts();
}

std::shared_ptr<Mesh> MeshRenderer::ShownMesh() const {
    // Looked up at the first need and then kept; while there is none, each call looks again.
    if (!holder) holder = GetComponent<MeshHolder>();
    return holder ? holder->mesh : nullptr;
}

Bounds MeshRenderer::WorldBounds() const {
    if (!holder) holder = GetComponent<MeshHolder>();
    const Mesh* mesh = holder ? holder->mesh.get() : nullptr;
    if (!mesh) return Renderer::WorldBounds();
    // The cached box holds as long as the mesh, its version and the version of the place are the
    // same. `boundsOf` starts as null and `mesh` isn't null here, so the first call computes.
    if (boundsOf == mesh && placeVersion == Place().Version() && meshVersion == mesh->Version()) return bounds;
    boundsOf = mesh, placeVersion = Place().Version(), meshVersion = mesh->Version();
    return bounds = mesh->LocalBounds().Transformed(Place().LocalToWorld());
}

void MeshRenderer::Collect(DrawQueue& queue, const Camera&) {
    auto mesh = ShownMesh();
    if (!mesh || sharedMaterials.empty()) return;
    // Parts without a material of their own take the last one: four parts with two materials use
    // 0, 1, 1, 1.
    for (size_t part = 0; part < mesh->triangles.size(); ++part)
        queue.Add(this, mesh, int(part), sharedMaterials[std::min(part, sharedMaterials.size() - 1)],
                  Place().LocalToWorld());
}

// --- hooks ----------------------------------------------------------------------------------------------------------

namespace {
// The hook is a plain pointer, called only after `component` has been checked, so it must live as
// long as that component.
struct Hook {
    Ref<Component> component;
    DrawHook* hook;
};
std::vector<Hook> hooks;
}  // namespace

void DrawHook::Add(Component& component, DrawHook& hook) {
    // A hook has one entry at most; adding it again moves it to the end with its new component.
    Remove(hook);
    hooks.push_back({&component, &hook});
}
void DrawHook::Remove(DrawHook& hook) {
    std::erase_if(hooks, [&](const Hook& entry) { return entry.hook == &hook; });
}

void TellDrawHooks(Camera& camera) {
    // A hook may add or remove hooks, or let another camera draw and so come back here. The copy
    // keeps this loop valid; hooks added meanwhile aren't told in this round.
    std::vector<Hook> snapshot = hooks;
    for (const Hook& entry : snapshot) {
        if (!entry.component || !entry.component->IsRunning()) continue;
        if (!(camera.cullingMask & LayerBit(entry.component->Owner().Layer()))) continue;
        Guarded("draw hook", [&] { entry.hook->OnWillDraw(camera); });
    }
}

}  // namespace engine
