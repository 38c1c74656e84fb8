// Lights and what surrounds the scene. The first running directional light is the sun.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class Material;
class Texture;

enum class LightKind { Spot = 0, Directional = 1, Point = 2 };

class Light final : public Component {
public:
    static void Describe(ClassDescription<Light>& about);

    LightKind kind = LightKind::Directional;
    Color color{1, 0.95f, 0.84f, 1};
    float intensity = 1;
    float range = 10;             ///< m
    float spotAngle = 30;         ///< degrees, the whole cone
    float shadowStrength = 0.5f;  ///< 0 casts none
    uint32_t cullingMask = ~0u;

    static Ref<Light> Sun();
    static const std::vector<Light*>& All();
    void OnEnabled() override;
    void OnDisabled() override;
};

/// A bright spot around a light that the camera looks into.
class LensFlare final : public Component {
public:
    static void Describe(ClassDescription<LensFlare>& about);
    Color color;
    float brightness = 1;
};

class ReflectionProbe final : public Component {
public:
    static void Describe(ClassDescription<ReflectionProbe>& about);
    std::shared_ptr<Texture> texture;
    float intensity = 1;
};

/// Sky, fog and the light that comes from everywhere. A scene load starts it anew.
class Environment {
public:
    static void Describe(ClassDescription<Environment>& about);

    std::shared_ptr<Material> skyBox;  ///< null: cameras clear to their colour
    bool hasFog = true;
    Color fogColor{0.77f, 0.86f, 0.93f, 1};
    float fogStart = 120, fogEnd = 900;  ///< m
    Color ambientSky{0.52f, 0.60f, 0.72f, 1}, ambientGround{0.40f, 0.36f, 0.33f, 1};
    float ambientIntensity = 1;
    std::shared_ptr<Texture> reflection;  ///< cube map for shiny things without their own; null: made from the sky
    std::vector<std::shared_ptr<Texture>> lightMaps;

    static Environment& Current();
    void Refresh();  ///< takes ambient colours from the sky box
};

}  // namespace engine
