/*
 * Keeps the list of enabled lights and the one set of surroundings, and derives from the sky what
 * depends on it. Lights enter the shared list when enabled and leave it when disabled; Sun
 * searches it. Environment::Sky picks the sky's material, from which Refresh takes ambient colours
 * and Reflection paints a small cube map. That map is kept until Refresh or Reset drops it, so a
 * change of the sky shows in it only after one of them.
 */
#include "engine/render/Light.h"

#include "engine/classes/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {
std::vector<Light*> lights;
}

void Light::Describe(ClassDescription<Light>& about) {
    about.ForScripts();
    about.Field("kind", &Light::kind);
    about.Field("color", &Light::color);
    about.Field("intensity", &Light::intensity);
    about.Field("range", &Light::range);
    about.Field("spotAngle", &Light::spotAngle);
    about.Field("shadowStrength", &Light::shadowStrength);
    about.Field("cullingMask", &Light::cullingMask);
}

// This is the live list: enabling or disabling a light while looping over it would break the loop.
const std::vector<Light*>& Light::All() { return lights; }
void Light::OnEnabled() { lights.push_back(this); }
void Light::OnDisabled() { std::erase(lights, this); }

// Among several directional lights the one enabled first wins; switching it off and on again moves
// it to the end.
Ref<Light> Light::Sun() {
    for (Light* light : lights)
        if (light->kind == LightKind::Directional) return light;
    return nullptr;
}

void ReflectionProbe::Describe(ClassDescription<ReflectionProbe>& about) {
    about.ForScripts();
    about.Field("texture", &ReflectionProbe::texture);
    about.Field("intensity", &ReflectionProbe::intensity);
}

void Environment::Describe(ClassDescription<Environment>& about) {
    about.ForScripts();
    about.Field("hasSky", &Environment::hasSky);
    about.Field("skyBox", &Environment::skyBox);
    about.Field("skyTop", &Environment::skyTop);
    about.Field("skyMiddle", &Environment::skyMiddle);
    about.Field("sunSize", &Environment::sunSize);
    about.Field("hasFog", &Environment::hasFog);
    about.Field("fogColor", &Environment::fogColor);
    about.Field("fogStart", &Environment::fogStart);
    about.Field("fogEnd", &Environment::fogEnd);
    about.Field("ambientSky", &Environment::ambientSky);
    about.Field("ambientGround", &Environment::ambientGround);
    about.Field("ambientIntensity", &Environment::ambientIntensity);
    about.Field("takesAmbientFromSky", &Environment::takesAmbientFromSky);
    about.Field("reflection", &Environment::reflection);
    about.Field("lightMaps", &Environment::lightMaps);
    about.Operation("Refresh", &Environment::Refresh);
}

Environment& Environment::Current() {
    static Environment current;
    return current;
}

// Assigns into the same object, so references from Current stay valid; the built-in sky and the
// made reflection go too.
void Environment::Reset() { *this = Environment(); }

std::shared_ptr<Material> Environment::Sky() {
    if (!hasSky || skyBox) return hasSky ? skyBox : nullptr;
    if (!builtInSky) builtInSky = Material::Make("Sky/Gradient");
    // Set on each call, so that changed colours reach the material, which is made once and shared
    // by all callers.
    builtInSky->SetColor("_TopColor", skyTop);
    builtInSky->SetColor("_MiddleColor", skyMiddle);
    builtInSky->SetColor("_FogColor", fogColor);  // far things vanish into the horizon
    builtInSky->SetFloat("_SunSize", sunSize);
    return builtInSky;
}

void Environment::Refresh() {
    // Dropped before the return below, so the reflection is made anew even where the ambient
    // colours stay as set.
    madeReflection = nullptr;
    auto sky = Sky();
    if (!takesAmbientFromSky || !sky) return;
    Color top = sky->GetColor("_TopColor"), horizon = sky->GetColor("_FogColor"),
          ground = sky->GetColor("_GroundColor");
    // Mostly the horizon, which surrounds everything, with a touch of the sky above; a little darker than either.
    ambientSky = Lerp(horizon, top, 0.35f) * Color{0.78f, 0.78f, 0.78f, 1};
    ambientGround = ground * Color{0.62f, 0.58f, 0.53f, 1};
}

const std::shared_ptr<Texture>& Environment::Reflection() {
    if (reflection) return reflection;
    if (madeReflection) return madeReflection;
    constexpr int size = 32;
    auto sky = Sky();
    // Without a sky the colours are the defaults of the gradient shader.
    if (!sky) sky = Material::Make("Sky/Gradient");
    Color top = sky->GetColor("_TopColor"), middle = sky->GetColor("_MiddleColor"),
          horizon = sky->GetColor("_FogColor");
    Color ground = sky->GetColor("_GroundColor") * Color{0.55f, 0.55f, 0.56f, 1};
    // Each turns the forward side to where it belongs; the order decides which square of the strip
    // a side fills.
    static const Quaternion sides[] = {Quaternion::Euler(0, 90, 0),  Quaternion::Euler(0, -90, 0),
                                       Quaternion::Euler(-90, 0, 0), Quaternion::Euler(90, 0, 0),
                                       Quaternion::Identity(),       Quaternion::Euler(0, 180, 0)};
    std::vector<Color32> pixels(size * size * 6);
    for (int side = 0; side < 6; ++side)
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) {
                // Goes through pixel centres: x 0 gives -0.969 and x 31 gives 0.969.
                Vector3 way =
                    (sides[side] * Vector3{(x + 0.5f) / size * 2 - 1, (y + 0.5f) / size * 2 - 1, 1}).Normalized();
                // Upwards the share of the middle colour reaches 1 at height 0.25, and that of the
                // top runs from 0 at 0.1 to 1 at about 0.87. Downwards a brighter ground turns
                // into the plain one at -0.5.
                Color color = way.y > 0 ? Lerp(Lerp(horizon, middle, way.y * 4), top, (way.y - 0.1f) * 1.3f)
                                        : Lerp(ground * Color{1.15f, 1.15f, 1.15f, 1}, ground, -way.y * 2);
                // The sides lie next to each other in one picture of 192 by 32: side 2, x 5, y 1
                // is pixel 192 + 64 + 5 = 261.
                pixels[size_t(y) * size * 6 + size_t(side) * size + size_t(x)] = color;
            }
    madeReflection = std::make_shared<Texture>();
    madeReflection->hasMipMaps = false;  // smooth as it is, and dear to look up otherwise
    madeReflection->SetPixels(size * 6, size, std::move(pixels));
    return madeReflection;
}

}  // namespace engine
