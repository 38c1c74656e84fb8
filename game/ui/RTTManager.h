// Pictures of 3D objects for views: a car or a rider rendered into a texture whose alpha lets the view's background
// through.
#pragma once

#include <memory>
#include <string>

#include "game/core/Game.h"

namespace engine {
class Camera;
class Material;
class RenderTexture;
}  // namespace engine

class RTTManager {
public:
    static constexpr int noLayer = -1;

    /// Renders the meshes of the object and its children into the texture of that name, which stays the same as long as
    /// its size does. Without a camera of the caller's, the object must stand before GetTmpCam's.
    std::shared_ptr<RenderTexture> RenderGameObject(SceneObject& gameObj, const std::string& rttName, int width, int height,
                                                    Camera* renderCamera = nullptr, int renderLayer = noLayer);
    void ReleaseRenderTexture(const std::string& rttName);
    void Destroy();  ///< all textures and the camera; the next render makes them anew

    Camera& GetTmpCam();

private:
    std::shared_ptr<RenderTexture> TextureNamed(const std::string& rttName, int width, int height);
    void BlendAlpha(const std::shared_ptr<RenderTexture>& source, const std::shared_ptr<RenderTexture>& target,
                    const std::shared_ptr<RenderTexture>& alpha, int pass);

    OrderedMap<std::string, std::shared_ptr<RenderTexture>> cachedRTT;
    Ref<Camera> _camera;
    std::shared_ptr<Material> alphBlendMaterial;  ///< null without its shader: then only the opaque parts show
};
