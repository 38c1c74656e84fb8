// Looks at the scene. Cameras draw by rising depth; a disabled one draws when asked to.
//
// Camera space is right-handed and looks along -z: worldToCamera = scale(1, 1, -1) * inverse(pose). Pixels and viewport
// coordinates count from the lower left corner.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Delegate.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class RenderTexture;
class Shader;

enum class ClearMode { SkyBox = 1, Color = 2, Depth = 3, Nothing = 4 };

struct Ray {
    Vector3 origin, direction;
    Vector3 Point(float distance) const { return origin + direction * distance; }
};

class Camera final : public Component {
public:
    static void Describe(ClassDescription<Camera>& about);

    float fieldOfView = 60;  ///< degrees from bottom to top
    float nearPlane = 0.3f, farPlane = 1000;
    Vector2 lensShift;  ///< what it looks at appears so much beside the picture's middle, in shares of its size
    bool isOrthographic = false;
    float orthographicSize = 5;  ///< half the height
    float depth = 0;
    ClearMode clearMode = ClearMode::SkyBox;
    Color backgroundColor{0.19f, 0.3f, 0.47f, 0};
    uint32_t cullingMask = ~0u;                    ///< one bit per layer
    std::shared_ptr<RenderTexture> targetTexture;  ///< null: the screen
    Rect viewport{0, 0, 1, 1};                     ///< part of the target that it fills
    bool isHdr = false;
    bool depthTexture = false;              ///< soft particles and screen passes may read "_CameraDepthTexture"
    bool cullsBySphere = false;             ///< far limits of layers count as distance instead of depth
    std::vector<float> layerCullDistances;  ///< one per layer; 0 is the far plane
    bool usesOcclusionCulling = true;
    bool invertsCulling = false;  ///< for mirrored views
    int drawsEvery = 1;           ///< frames; a small picture on the side need not follow each one

    // shape; both can be set and then hold until they are reset
    float Aspect() const;
    void SetAspect(float widthByHeight) { aspect = widthByHeight; }
    Vector2 PixelSize() const;
    Matrix4 WorldToCamera() const;
    void SetWorldToCamera(const Matrix4& matrix) { worldToCamera = matrix, hasWorldToCamera = true; }
    Matrix4 Projection() const;
    void SetProjection(const Matrix4& matrix) { projection = matrix, hasProjection = true; }

    // between the world and the picture; z is the distance in front of the camera, in metres
    Vector3 WorldToScreen(Vector3 point) const;
    Vector3 WorldToViewport(Vector3 point) const;
    Vector3 ScreenToWorld(Vector3 pixelsAndDepth) const;
    Vector3 ViewportToWorld(Vector3 shareAndDepth) const;
    Ray ScreenPointToRay(Vector2 pixels) const;

    /// Draws now, enabled or not, into its target.
    void Render();
    /// With another shader for everything; with a tag, only for materials that have the same value of it as one of the
    /// shader's passes. Colour goes to `color`, hidden surfaces are found by the depth of `depthFrom` when given.
    void RenderWithShader(const std::shared_ptr<Shader>& shader, const std::string& tag = {},
                          std::shared_ptr<RenderTexture> color = nullptr,
                          std::shared_ptr<RenderTexture> depthFrom = nullptr);
    void CopyFrom(const Camera& other);  ///< settings and pose

    static Ref<Camera> Main();           ///< the first enabled one whose object is tagged "MainCamera"
    static std::vector<Camera*> All();   ///< running ones, by depth, then by age
    static Delegate<Camera&> preRender;  ///< before any enabled camera draws

    void OnEnabled() override;
    void OnDisabled() override;

private:
    float aspect = 0;  ///< 0: the target's
    Matrix4 worldToCamera, projection;
    bool hasWorldToCamera = false, hasProjection = false;
};

}  // namespace engine
