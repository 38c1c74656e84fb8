/*
 * Draws an object with its children into a texture kept under a name. The opaque meshes are drawn
 * first and the others over them, by moving each group to a visible layer in turn; BlendAlpha then
 * puts the picture together with the alpha of the opaque pass as an extra input. The camera,
 * borrowed or its own, gets its settings back. Textures stay in the cache until their size
 * changes, their name is released or Destroy is called.
 */
#include "game/ui/RTTManager.h"

#include <algorithm>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Renderer.h"
#include "engine/render/ScreenEffects.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"

namespace {

constexpr const char* cameraName = "_RTTManagerTmpCam";
constexpr int firstTransparentQueue = 3000;

/// Puts either the opaque or the other meshes before the camera; all return to their layers at the end.
class ShownMeshes {
public:
    explicit ShownMeshes(SceneObject& root) {
        for (const Ref<MeshRenderer>& mesh : root.GetComponentsInTree<MeshRenderer>()) {
            // One material below 3000 is enough: a mesh with queues 2000 and 3000 is drawn in the
            // opaque pass only. A mesh without materials belongs to the others.
            bool isOpaque = std::ranges::any_of(mesh->sharedMaterials, [](const std::shared_ptr<Material>& material) {
                return material && material->RenderQueue() < firstTransparentQueue;
            });
            meshes.push_back({&mesh->Owner(), mesh->Owner().Layer(), isOpaque});
        }
    }
    ~ShownMeshes() {
        for (const Mesh& mesh : meshes)
            if (mesh.object) mesh.object->SetLayer(mesh.layer);
    }
    void Show(bool opaqueOnes, int layer) {
        for (const Mesh& mesh : meshes) mesh.object->SetLayer(mesh.isOpaque == opaqueOnes ? layer : GameConfig::LayerDeadZone);
    }

private:
    struct Mesh {
        Ref<SceneObject> object;
        int layer;
        bool isOpaque;
    };
    std::vector<Mesh> meshes;
};

}  // namespace

std::shared_ptr<RenderTexture> RTTManager::TextureNamed(const std::string& rttName, int width, int height) {
    // A reference into the cache, so the lines below replace the stored texture itself when the
    // size differs.
    std::shared_ptr<RenderTexture>& cached = cachedRTT[rttName];
    if (cached && (cached->Width() != width || cached->Height() != height)) RenderTexture::ReleaseTemporary(std::exchange(cached, nullptr));
    if (!cached) cached = RenderTexture::GetTemporary(width, height, 24);
    return cached;
}

std::shared_ptr<RenderTexture> RTTManager::RenderGameObject(SceneObject& gameObj, const std::string& rttName, int width, int height,
                                                            Camera* renderCamera, int renderLayer) {
    // Remains the property of the cache. The next call with the same name and size draws over it.
    auto result = TextureNamed(rttName, width, height);
    // Called even when a camera is given, because it also loads the material that BlendAlpha
    // needs.
    Camera& ownCamera = GetTmpCam();
    Camera& camera = renderCamera ? *renderCamera : ownCamera;
    auto formerTarget = camera.targetTexture;
    uint32_t formerMask = camera.cullingMask;
    ClearMode formerClear = camera.clearMode;
    Ref<AntiAliasing> smoothing = camera.GetComponent<AntiAliasing>();
    bool isSmoothed = smoothing && smoothing->IsEnabled();
    if (isSmoothed) smoothing->SetEnabled(false);  // at the end, over the whole picture

    bool hasLayer = renderLayer != noLayer;
    // Added to the mask, so whatever the camera saw before is drawn too. Without a layer the
    // meshes go to LayerDeadCollider, which a given camera must already have in its mask.
    if (hasLayer) camera.cullingMask |= LayerBit(renderLayer);
    int layer = hasLayer ? renderLayer : GameConfig::LayerDeadCollider;
    auto opaque = RenderTexture::GetTemporary(width, height);
    auto scene = RenderTexture::GetTemporary(width, height, 24);
    {
        ShownMeshes meshes(gameObj);
        meshes.Show(true, layer);
        camera.targetTexture = scene;
        camera.Render();
        // Two copies: `result` is the ground that the blend draws onto, `opaque` keeps the alpha
        // of this pass while `scene` is drawn on.
        Graphics::Copy(scene, result);
        Graphics::Copy(scene, opaque);
        meshes.Show(false, layer);
        camera.clearMode = ClearMode::Nothing;  // against the depth of the opaque ones
        camera.Render();
    }
    BlendAlpha(scene, result, opaque, 1);
    if (isSmoothed) {
        // From here `opaque` is reused to hold the alpha of the finished picture, which is handed
        // to the blend again after smoothing.
        Graphics::Copy(result, opaque);
        smoothing->OnScreenPass(result, scene);
        BlendAlpha(scene, result, opaque, 0);
        smoothing->SetEnabled(true);
    }

    // Before the release, as the camera still draws into `scene`.
    camera.clearMode = formerClear;
    camera.targetTexture = formerTarget;
    camera.cullingMask = formerMask;
    RenderTexture::ReleaseTemporary(opaque);
    RenderTexture::ReleaseTemporary(scene);
    return result;
}

void RTTManager::BlendAlpha(const std::shared_ptr<RenderTexture>& source, const std::shared_ptr<RenderTexture>& target,
                            const std::shared_ptr<RenderTexture>& alpha, int pass) {
    // Without the shader `result` keeps the opaque meshes alone.
    if (!alphBlendMaterial) return;
    alphBlendMaterial->SetTexture("_Alpha", alpha);
    Graphics::Copy(source, target, alphBlendMaterial, pass);
    alphBlendMaterial->SetTexture("_Alpha", nullptr);  // it returns to the pool
}

Camera& RTTManager::GetTmpCam() {
    if (_camera) return *_camera;
    Ref<SceneObject> object = SceneObject::Find(cameraName);
    if (!object) {
        object = SceneObject::Create(cameraName);
        object->KeepAcrossScenes();
        object->AddComponent<Camera>().fieldOfView = 48;
    }
    Camera& camera = object->GetOrAddComponent<Camera>();
    camera.SetEnabled(false);  // draws when asked to
    camera.clearMode = ClearMode::Color;
    // Zero alpha leaves the places that no mesh covers transparent.
    camera.backgroundColor = {0, 0, 0, 0};
    camera.cullingMask = LayerBit(GameConfig::LayerDeadCollider);
    if (!alphBlendMaterial)
        if (auto shader = Shader::Find("Hidden/Image/AlphaBlend")) alphBlendMaterial = std::make_shared<Material>(shader);
    _camera = &camera;
    return camera;
}

void RTTManager::ReleaseRenderTexture(const std::string& rttName) {
    if (const auto* cached = cachedRTT.Find(rttName)) RenderTexture::ReleaseTemporary(*cached);
    cachedRTT.Remove(rttName);
}

void RTTManager::Destroy() {
    // Goes together with the camera: GetTmpCam returns early while it has one and would not load
    // the material again.
    alphBlendMaterial = nullptr;
    if (_camera) _camera->Owner().Destroy();
    _camera = nullptr;
    for (auto& [name, texture] : cachedRTT) RenderTexture::ReleaseTemporary(texture);
    cachedRTT.Clear();
}
