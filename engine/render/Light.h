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
    Color color{0.98f, 0.89f, 0.74f, 1};
    float intensity = 1;
    float range = 10;             ///< m
    float spotAngle = 30;         ///< degrees, the whole cone
    float shadowStrength = 0.85f;  ///< 0 casts none
    uint32_t cullingMask = ~0u;

    static Ref<Light> Sun();
    static const std::vector<Light*>& All();
    void OnEnabled() override;
    void OnDisabled() override;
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
    Color fogColor{0.80f, 0.88f, 0.94f, 1};
    float fogStart = 60, fogEnd = 700;  ///< m
    Color ambientSky{0.50f, 0.56f, 0.66f, 1}, ambientGround{0.40f, 0.37f, 0.35f, 1};
    float ambientIntensity = 1;
    std::shared_ptr<Texture> reflection;  ///< cube map for shiny things without their own; null: made from the sky
    std::vector<std::shared_ptr<Texture>> lightMaps;

    static Environment& Current();
    void Refresh();  ///< takes ambient colours and the mirrored surroundings from the sky box
    void Reset();    ///< as in a new scene
    const std::shared_ptr<Texture>& Reflection();  ///< never null

private:
    std::shared_ptr<Texture> madeReflection;
};

}  // namespace engine
