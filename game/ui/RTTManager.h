// Pictures of 3D objects for views: a car or a rider rendered into a texture whose alpha lets the view's background
// through.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class Camera;
class Material;
class RenderTexture;
class Renderer;
}  // namespace engine

class RTTManager {
public:
    RTTManager();
    ~RTTManager();

    static constexpr int noLayer = -1;

    /// Renders the meshes of the object and its children into the texture of that name, which stays the same as long as
    /// its size does. Without a camera of the caller's, the object must stand before GetTmpCam's.
    std::shared_ptr<RenderTexture> RenderGameObject(SceneObject& object, const std::string& rttName, int width, int height,
                                                    Camera* renderCamera = nullptr, int renderLayer = noLayer);
    void ReleaseRenderTexture(const std::string& rttName);
    void Destroy();  ///< all textures and the camera; the next render makes them anew

    Camera& GetTmpCam();

private:
    class LayerSwitch;
    void BlendAlpha(const std::shared_ptr<RenderTexture>& from, const std::shared_ptr<RenderTexture>& to,
                    const std::shared_ptr<RenderTexture>& alpha, int pass);

    OrderedMap<std::string, std::shared_ptr<RenderTexture>> cachedRTT;
    Ref<Camera> _camera;
    std::shared_ptr<Material> alphBlendMaterial;
};
