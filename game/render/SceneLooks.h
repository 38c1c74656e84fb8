// Small components that scenes carry for their looks.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class LensFlare;
class Mesh;
class Shader;
}  // namespace engine

/// Gives meshes that were made at run time their baked light back.
class MeshLightmapData final : public Component {
public:
    struct LightMapParams {
        static void Describe(ClassDescription<LightMapParams>& about);
        std::string objName;
        std::shared_ptr<Mesh> sharedMesh;  ///< instead of the one that is there; may be null
        int lightmapIndex = 0;
        Vector4 scaleOffset{1, 1, 0, 0};
    };
    static void Describe(ClassDescription<MeshLightmapData>& about);
    std::vector<LightMapParams> lightmapSet;  ///< of several with one name the last counts

    void OnStart() override;
};

/// Keeps a shader loaded.
class AlphaBlend final : public Component {
public:
    static void Describe(ClassDescription<AlphaBlend>& about);
    std::shared_ptr<Shader> shader;
};

/// Fades the sun's lens flare where the sun leaves the screen.
class LensFlareEx final : public Component {
public:
    static void Describe(ClassDescription<LensFlareEx>& about);
    Ref<SceneObject> sun;
    float baseWeight = 0.5f;
    float boardWidth = 0.1f;  ///< of the band in which it fades, as a share of the screen

    void OnStart() override;
    void OnLateFrame() override;

private:
    float BorderWeight(float place) const;

    Ref<LensFlare> lensFlare;
    Color fadeColor;
};

/// How far the camera on this object sees the things of each layer.
class CameraLayerCullDistances final : public Component {
public:
    static void Describe(ClassDescription<CameraLayerCullDistances>& about);
    std::vector<float> layerCullDistances;  ///< m, one per layer; 0 is the far plane
    bool layerCullSpherical = true;

    void OnCreate() override;
};
