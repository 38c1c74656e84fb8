// What one car is painted with in one type of paint: a material for each part of its model. Near and far model share
// them. A car keeps a set for each type that it has worn.
//
// Car shaders understand the keywords and values that are set here: SPOTLIGHT_ON, SHLIGHTING_ON, GHOST_ON, CAR_ALPHA_ON
// and their opposites, "carAlpha", "_Cube", "_ReflectCubeRotate", "_DecalPaintTex", "_CarPaintColor", "_paintColor2".
#pragma once

#include <array>
#include <functional>
#include <memory>

#include "game/cars/looks/LookTypes.h"
#include "game/core/Game.h"

namespace engine {
class Material;
class Texture;
}  // namespace engine
class BaseCar;

class CarMaterial : public std::enable_shared_from_this<CarMaterial> {
public:
    explicit CarMaterial(CarMaterialType type) : mType(type) {}

    /// Takes the materials of the model, and loads those that depend on the type of paint.
    Routine Init(Ref<BaseCar> car, bool bHighModel);
    void Clear();
    std::shared_ptr<Material> GetMaterial(CarParts carPart) const;
    void SetMaterial(const BaseCar& car, CarParts part,
                     const std::shared_ptr<Material>& material);  ///< on near and far model

    // switches, on all parts
    void SetAcceptSpotLight(bool bAccept);
    void SetEnableSHLighting(bool bEnable);
    void SetIsGhostCar(bool ghost);
    void SetCarAlphaEnable(bool bEnable);
    void SetAlphaValue(float alpha);  ///< only while transparent
    void SetGlassReflectionMap(const std::shared_ptr<Texture>& cubeMap);
    void SetReflectionCubeRotate(float rotate);
    void SetCarPaintTexture(const std::shared_ptr<Texture>& decal);  ///< null takes it off
    void TakeSwitchesFrom(const CarMaterial& other);
    void TakeNew(const BaseCar& car, CarParts part,
                 const std::shared_ptr<Material>& material);  ///< of a part that came later
    void UpdateCarMaterialKeyword(Material& material) const;

    /// A new bonnet or spoiler, below `shown`, gets the paint of that choice.
    void UpdatePartMaterial(CarParts part, SceneObject& shown, int carType, int choice, bool bHighModel);

    bool IsCarAlphaEnable() const { return alphaEnable; }

private:
    void ForEach(const std::function<void(CarParts part, Material& material)>& call) const;
    void Take(const BaseCar& car, CarParts part, std::shared_ptr<Material> loaded);
    static void SetAlpha(Material& material, bool isOn);

    CarMaterialType mType;
    bool shLightingEnable = false, acceptSpotLight = false, isGhost = false, alphaEnable = false;
    bool isCollected = false;
    std::array<std::shared_ptr<Material>, int(CarParts::Max)> materials;
};
