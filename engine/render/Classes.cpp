/*
 * Makes the renderer's enums and classes known by name: each enum value is paired with the text
 * that stands for it, and each class is listed under a string. One function does it in a single
 * run, enums first, and keeps no state of its own.
 */
#include "engine/EngineClasses.h"
#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/LensFlare.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/ScreenEffects.h"
#include "engine/render/TextMesh.h"

namespace engine {

// The strings are independent of the C++ names. Renaming a type or value in code leaves its text
// as it was, and a new enum value or class stays unknown here until a line is added by hand; the
// compiler doesn't notice one that is left out.
void RegisterRenderClasses() {
    RegisterEnum<LightKind>(
        "LightKind", {{"Spot", LightKind::Spot}, {"Directional", LightKind::Directional}, {"Point", LightKind::Point}});
    RegisterEnum<ClearMode>("ClearMode", {{"SkyBox", ClearMode::SkyBox},
                                          {"Color", ClearMode::Color},
                                          {"Depth", ClearMode::Depth},
                                          {"Nothing", ClearMode::Nothing}});
    RegisterEnum<EmitterShape>("EmitterShape", {{"Point", EmitterShape::Point},
                                                {"Sphere", EmitterShape::Sphere},
                                                {"Cone", EmitterShape::Cone},
                                                {"Box", EmitterShape::Box},
                                                {"Circle", EmitterShape::Circle}});
    RegisterEnum<ParticleFacing>("ParticleFacing", {{"Camera", ParticleFacing::Camera},
                                                    {"Stretched", ParticleFacing::Stretched},
                                                    {"Horizontal", ParticleFacing::Horizontal},
                                                    {"Vertical", ParticleFacing::Vertical}});
    using CurveMode = ParticleCurve::Mode;
    // The text keeps the dot of the nested type, "ParticleCurve.Mode", where the four enums above
    // have a name without an owner. The alias only spares the long qualification in the values.
    RegisterEnum<CurveMode>("ParticleCurve.Mode", {{"Constant", CurveMode::Constant},
                                                   {"Curve", CurveMode::Curve},
                                                   {"TwoCurves", CurveMode::TwoCurves},
                                                   {"TwoConstants", CurveMode::TwoConstants}});
    // From here on the template argument and the string agree letter by letter; a slip in the
    // string compiles just as well.
    RegisterClass<Texture>("Texture");
    RegisterClass<RenderTexture>("RenderTexture");
    RegisterClass<Shader>("Shader");
    RegisterClass<Material>("Material");
    RegisterClass<Mesh>("Mesh");
    RegisterClass<Renderer>("Renderer");
    RegisterClass<MeshHolder>("MeshHolder");
    RegisterClass<MeshRenderer>("MeshRenderer");
    RegisterClass<TextMesh>("TextMesh");
    RegisterClass<ParticleCurve>("ParticleCurve");
    RegisterClass<ParticleBurst>("ParticleBurst");
    RegisterClass<EmitParams>("EmitParams");
    RegisterClass<ParticleRenderer>("ParticleRenderer");
    RegisterClass<ParticleSystem>("ParticleSystem");
    RegisterClass<Camera>("Camera");
    RegisterClass<ScreenPass>("ScreenPass");
    RegisterClass<Tonemapping>("Tonemapping");
    RegisterClass<DepthOfField>("DepthOfField");
    RegisterClass<AntiAliasing>("AntiAliasing");
    RegisterClass<Light>("Light");
    RegisterClass<LensFlare>("LensFlare");
    RegisterClass<ReflectionProbe>("ReflectionProbe");
    RegisterClass<Environment>("Environment");
    RegisterClass<QualitySettings>("QualitySettings");
    RegisterClass<Graphics>("Graphics");
}

}  // namespace engine
