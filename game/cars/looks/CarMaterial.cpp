/*
 * Holds one material per car part and applies switches such as ghost, transparency and spotlight
 * to all of them. Init fills the slots, from loaded paint for body, cover and spoiler and from the
 * model itself for the rest. Each switch is stored in a field as well as written to the materials,
 * so that a part which comes later can be brought into line by UpdateCarMaterialKeyword.
 */
#include "game/cars/looks/CarMaterial.h"

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarConfig.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/core/SceneHost.h"

namespace {

bool IsPainted(CarParts part) { return part == CarParts::Body || part == CarParts::Cover || part == CarParts::Spoiler; }

Ref<Renderer> RendererOf(const BaseCar& car, CarParts part, int lod) {
    Ref<SceneObject> object = car.Place().Find(CarShowSystem::GetCarPartHasMtlObjName(part, lod));
    return object ? object->GetComponent<Renderer>() : nullptr;
}

// Sets the two keywords as opposites, so that exactly one of the pair is on.
void SetPair(Material& material, bool isOn, const char* on, const char* off) {
    material.SetKeyword(on, isOn);
    material.SetKeyword(off, !isOn);
}

}  // namespace

Routine CarMaterial::Init(Ref<BaseCar> car, bool bHighModel) {
    if (isCollected || !car) co_return;
    // Set before the first wait, so a second call during loading returns at once instead of
    // loading everything twice.
    isCollected = true;
    // Held by the routine and by each callback, so this object outlives a load that is still
    // running.
    std::shared_ptr<CarMaterial> self = shared_from_this();
    // The garage goes on while the last part is still on its way; it arrives by itself.
    const int wanted = bHighModel ? 9 : 10;
    // Shared, because a callback can arrive after the routine has stopped waiting and its locals
    // are gone.
    auto done = std::make_shared<int>(0);
    for (int i = 0; i < int(CarParts::Max); ++i) {
        CarParts part = CarParts(i);
        if (!car->GetCarShowSystem()->IsCarComponentExist(part, 0) || !IsPainted(part)) {
            // Parts that are missing or not painted need no load: they keep the model's material
            // and count as done straight away.
            Take(*car, part, nullptr);
            ++*done;
            continue;
        }
        SceneHost::Instance()->StartRoutine(CarConfig::LoadMaterialAsync(
            car->CarId, mType, part, 0, bHighModel, [self, car, part, done](std::shared_ptr<Material> loaded) {
                if (car) self->Take(*car, part, std::move(loaded));
                // Counted even if the car is gone or the load gave nothing; otherwise the wait
                // below might not end.
                ++*done;
            }));
    }
    while (*done < wanted) co_await NextFrame();
}

// A failed load falls back to what the near model already wears. Without a near renderer the slot
// is left as it was.
void CarMaterial::Take(const BaseCar& car, CarParts part, std::shared_ptr<Material> loaded) {
    Ref<Renderer> near = RendererOf(car, part, 0);
    if (near) SetMaterial(car, part, loaded ? loaded : near->OwnMaterial());
}

/// Both wear the same, so that a car keeps its colour when it drives away.
void CarMaterial::SetMaterial(const BaseCar& car, CarParts part, const std::shared_ptr<Material>& material) {
    for (int lod : {0, 1}) {
        Ref<Renderer> renderer = RendererOf(car, part, lod);
        if (renderer && material && renderer->OwnMaterial() != material) renderer->SetOwnMaterial(material);
    }
    // Recorded even if neither model has a renderer for this part, so GetMaterial and the switches
    // still reach it.
    materials[int(part)] = material;
}

void CarMaterial::Clear() { materials = {}; }

std::shared_ptr<Material> CarMaterial::GetMaterial(CarParts carPart) const {
    // Values outside the range of parts give null instead of reading past the array.
    return carPart >= CarParts::Body && carPart < CarParts::Max ? materials[int(carPart)] : nullptr;
}

void CarMaterial::UpdatePartMaterial(CarParts part, SceneObject& shown, int carType, int choice, bool bHighModel) {
    Ref<Renderer> renderer = shown.GetComponent<Renderer>();
    if (!renderer) return;
    // If nothing is loaded for this choice, the new part keeps the material it came with, and that
    // one is recorded below.
    if (auto loaded = CarConfig::LoadMaterial(carType, mType, part, choice, bHighModel))
        renderer->SetOwnMaterial(loaded);
    materials[int(part)] = renderer->OwnMaterial();
    // The material has not seen the switches set so far, so they are written to it now.
    if (materials[int(part)]) UpdateCarMaterialKeyword(*materials[int(part)]);
}

// The material must not be null here, as it is dereferenced after being set.
void CarMaterial::TakeNew(const BaseCar& car, CarParts part, const std::shared_ptr<Material>& material) {
    SetMaterial(car, part, material);
    UpdateCarMaterialKeyword(*material);
}

// --- switches -------------------------------------------------------------------------------------------------------

void CarMaterial::ForEach(const std::function<void(CarParts part, Material& material)>& call) const {
    // Empty slots are skipped, so a switch set before a part has arrived reaches only the stored
    // field.
    for (int i = 0; i < int(CarParts::Max); ++i)
        if (materials[i]) call(CarParts(i), *materials[i]);
}

void CarMaterial::SetAcceptSpotLight(bool bAccept) {
    acceptSpotLight = bAccept;
    ForEach([&](CarParts, Material& material) { material.SetKeyword("SPOTLIGHT_ON", bAccept); });
}

void CarMaterial::SetEnableSHLighting(bool bEnable) {
    shLightingEnable = bEnable;
    ForEach([&](CarParts, Material& material) {
        material.SetKeyword("SHLIGHTING_ON", bEnable);
        if (material.HasProperty("Shlighting")) material.SetFloat("Shlighting", bEnable);
    });
}

void CarMaterial::SetIsGhostCar(bool ghost) {
    isGhost = ghost;
    ForEach([&](CarParts, Material& material) { SetPair(material, ghost, "GHOST_ON", "GHOST_OFF"); });
}

void CarMaterial::SetCarAlphaEnable(bool bEnable) {
    alphaEnable = bEnable;
    ForEach([&](CarParts part, Material& material) {
        if (bEnable || part != CarParts::Glass) SetAlpha(material, bEnable);  // windows stay see-through
    });
}

// Switches keywords, tags, blending and queue together, since they have to agree: transparent
// mixes by source alpha in queue 3000, after the opaque queue 2000. Depth writing is turned on
// again for opaque but left untouched for transparent.
void CarMaterial::SetAlpha(Material& material, bool isOn) {
    SetPair(material, isOn, "CAR_ALPHA_ON", "CAR_ALPHA_OFF");
    material.SetOverrideTag("Queue", isOn ? "Transparent" : "Geometry");
    material.SetOverrideTag("RenderType", isOn ? "Transparent" : "Opaque");
    material.SetInt("_SrcBlend", int(isOn ? BlendFactor::SourceAlpha : BlendFactor::One));
    material.SetInt("_DstBlend", int(isOn ? BlendFactor::OneMinusSourceAlpha : BlendFactor::Zero));
    if (!isOn) material.SetInt("_ZWrite", 1);
    material.SetRenderQueue(isOn ? 3000 : 2000);
}

void CarMaterial::SetAlphaValue(float alpha) {
    // Ignored while the car is opaque, and the value is not stored, so it has to be given again
    // after transparency is switched on.
    if (alphaEnable) ForEach([&](CarParts, Material& material) { material.SetFloat("carAlpha", alpha); });
}

void CarMaterial::SetGlassReflectionMap(const std::shared_ptr<Texture>& cubeMap) {
    if (cubeMap) ForEach([&](CarParts, Material& material) { material.SetTexture("_Cube", cubeMap); });
}

void CarMaterial::SetReflectionCubeRotate(float rotate) {
    Matrix4 turn = Matrix4::Pose({}, Quaternion::Euler(0, rotate, 0), Vector3::One());
    ForEach([&](CarParts, Material& material) { material.SetMatrix("_ReflectCubeRotate", turn); });
}

void CarMaterial::SetCarPaintTexture(const std::shared_ptr<Texture>& decal) {
    ForEach([&](CarParts part, Material& material) {
        if (IsPainted(part)) material.SetTexture("_DecalPaintTex", decal);
    });
}

// Goes through the setters, so the materials already held change along with the fields. The alpha
// value, textures and cube rotation are not carried over.
void CarMaterial::TakeSwitchesFrom(const CarMaterial& other) {
    SetAcceptSpotLight(other.acceptSpotLight);
    SetEnableSHLighting(other.shLightingEnable);
    SetIsGhostCar(other.isGhost);
    SetCarAlphaEnable(other.alphaEnable);
}

void CarMaterial::UpdateCarMaterialKeyword(Material& material) const {
    material.SetKeyword("SPOTLIGHT_ON", acceptSpotLight);
    material.SetKeyword("SHLIGHTING_ON", shLightingEnable);
    if (material.HasProperty("Shlighting")) material.SetFloat("Shlighting", shLightingEnable);
    material.SetKeyword("GHOST_ON", isGhost);
    // Only ever switches transparency on; while it is off the material keeps its own blending,
    // which see-through glass needs.
    if (alphaEnable) SetAlpha(material, true);
}
