// What a wet road mirrors: a second camera, below the road and upside down, draws the scene before the race camera
// does, and the road's materials get its picture. The road counts as wet while the component is enabled.
#pragma once

#include <memory>
#include <vector>

#include "engine/render/Renderer.h"
#include "game/core/Game.h"

namespace engine {
class RenderTexture;
}
class IWeatherComponent;

class RoadMirror final : public Component, public DrawHook {
public:
    static void Describe(ClassDescription<RoadMirror>& about);

    bool m_DisablePixelLights = true;
    int m_TextureSize = 256;                      ///< pixels of the shorter side
    float m_ClipPlaneOffset = 0.07f;              ///< m above the road from which on things are mirrored
    float nearClipPlane = -1, farClipPlane = -1;  ///< m; 0 or less: the camera's own
    uint32_t m_ReflectLayers = ~0u;

    /// Under this key weathers share it; with the last of them it goes.
    const std::shared_ptr<IWeatherComponent>& Shared();

    void OnWillDraw(Camera& camera) override;
    void OnEnabled() override;
    void OnDisabled() override;

    // the mathematics of a mirrored view; a plane is a normal and its distance
    static Matrix4 CalculateReflectionMatrix(Vector4 plane);
    static Vector4 CameraSpacePlane(const Matrix4& worldToCamera, Vector3 pos, Vector3 normal, float offset);
    static Matrix4 CalculateObliqueMatrix(Matrix4 projection, Vector4 clipPlane);  ///< its near plane is `clipPlane`

private:
    Camera* SourceCamera() const;
    void Draw(Camera& source, const Transform& surface);
    Camera& ReflectionCamera(Camera& source);
    void MakeTexture();

    static inline bool s_InsideRendering = false;

    struct Pair {
        Ref<Camera> source, reflection;
    };
    std::vector<Pair> m_ReflectionCameras;
    std::shared_ptr<RenderTexture> m_ReflectionTexture;
    int m_OldReflectionTextureSize = 0;
    Ref<Transform> reflectiveSurface;
    std::shared_ptr<IWeatherComponent> shared;
};
