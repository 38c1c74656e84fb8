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
    float range = 10;              ///< m
    float spotAngle = 30;          ///< degrees, the whole cone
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

/// Sky, fog and the light that comes from everywhere. Scenes bring their own; these are a clear day's.
class Environment {
public:
    static void Describe(ClassDescription<Environment>& about);
    static Environment& Current();

    bool hasSky = true;                ///< off: cameras clear to their colour
    std::shared_ptr<Material> skyBox;  ///< null: the built-in sky, in the next colours and the fog's at the horizon
    Color skyTop{0.16f, 0.42f, 0.78f, 1}, skyMiddle{0.46f, 0.70f, 0.92f, 1};
    float sunSize = 1;  ///< brightness of the disc; 0 hides it behind clouds

    bool hasFog = true;
    Color fogColor{0.80f, 0.88f, 0.94f, 1};
    float fogStart = 60, fogEnd = 700;  ///< m

    Color ambientSky{0.50f, 0.56f, 0.66f, 1}, ambientGround{0.40f, 0.37f, 0.35f, 1};  ///< on what faces up, and down
    float ambientIntensity = 1;
    bool takesAmbientFromSky = false;  ///< instead of the two colours, whenever it is refreshed

    std::shared_ptr<Texture> reflection;  ///< cube map for shiny things without their own; null: made from the sky
    std::vector<std::shared_ptr<Texture>> lightMaps;

    void Refresh();  ///< after changes of the sky: brings ambient light and mirrored surroundings in line with it
    void Reset();    ///< as in a new scene

    // for the renderer
    std::shared_ptr<Material> Sky();               ///< null without one
    const std::shared_ptr<Texture>& Reflection();  ///< never null

private:
    std::shared_ptr<Material> builtInSky;
    std::shared_ptr<Texture> madeReflection;
};

}  // namespace engine
