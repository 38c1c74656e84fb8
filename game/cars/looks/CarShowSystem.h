// How one car looks: the parts of its model, what it may be dressed in, what it wears now. Every car entity has one.
//
// Its bodies lie in three sources: CarShowSystem.cpp (set-up, parts, rendering switches), CarShowSystem_Catalogue.cpp
// (the look file and questions about it), CarShowSystem_Outlook.cpp (putting a look on).
#pragma once

#include <array>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/render/Renderer.h"
#include "game/cars/looks/LookTypes.h"
#include "game/core/Game.h"

namespace engine {
class Light;
class Material;
class ScriptValue;
class Texture;
}  // namespace engine
class BaseCar;
class CarConfig;
class CarMaterial;

class CarShowSystem : public std::enable_shared_from_this<CarShowSystem>, public DrawHook {
public:
    /// Condition `condition` unlocks choice `id`, and of a material type the colours `viewIds` as well.
    struct LockInfo {
        int id = 0, condition = 0;
        std::vector<int> viewIds;
    };

    CarShowSystem();
    ~CarShowSystem();
    static void Describe(ClassDescription<CarShowSystem>& about);

    // life; the look operations work from the end of Init on
    Routine Init(BaseCar& car, bool bHigh);   ///< `bHigh`: the garage model, with a single level of detail
    void UpdateFrame() { isPoseOld = true; }  ///< the car has moved: its model follows once a camera looks
    void OnWillDraw(Camera& camera) override;
    void OnDestroy();

    // putting on a look; only what differs from the present one changes
    Routine SetCarOutlookData(int material, int color, int skinBody, int glass, int cover, int spoiler, int wheel);
    const CarOutlookData& GetCarOutLookData() const { return curOutlookData; }
    const CarOutlookData& OutlookData() const { return curOutlookData; }
    int CurOutlookData(int nIdex) const;  ///< 2 cover, 5 spoiler, 7 wheels; else 0
    void SetOnCarPartChange(Delegate<CarParts> callback) { onCarPartChange = std::move(callback); }

    // the catalogue, as the garage shows it
    int GetCarDefault(int index) const;  ///< of a look slot
    int CarMaterLength() const;
    int CarColorLength(int material) const;
    int CarWindownLength() const;
    std::string MaterialName(int mIdx);
    std::string ColourName(int mIdx, int cIdx);
    std::string GlassName(int mIdx);
    std::string ImageName(int mIdx, int cIdx);
    int GetPaintLockId(int partType, int id, int id2) const;
    int GetSingleCondition(int partIdx, int idx, int idx2) const;
    void GetRandomCarPaint(std::span<int> randomCarPoints) const;  ///< seven slots, whatever is locked
    std::vector<LockInfo> ParseUnlockConfigData(const std::string& config, int type, int listCount) const;

    // parts of the model
    static std::string GetCarPartName(CarParts part, int lod);           ///< path of the part's object below the car
    static std::string GetCarPartHasMtlObjName(CarParts part, int lod);  ///< of the object that shows it
    bool IsCarComponentExist(CarParts part, int lod) const;
    Ref<SceneObject> GetCarPart(CarParts carPart, int nLod) const;
    Transform* GetCarPartTransform(CarParts carPart, int lod) const;  ///< null when the model lacks it
    std::shared_ptr<Material> GetCarPartMaterial(CarParts carPart) const;
    void SetCarPartMaterial(CarParts carPart, const std::shared_ptr<Material>& material);

    // rendering switches, on what the car wears now
    void SetGlassReflectionMap(const std::shared_ptr<Texture>& cube);
    std::shared_ptr<Texture> GetDefaultCubeMap() const;
    void SetReflectionCubeRotate(float rotate);  ///< degrees
    void SetAcceptSpotLight(bool accept);
    void SetIsGhostCar(bool ghost);
    void SetCarAlphaEnable(bool enable);
    void SetCarAlphaValue(float alpha);
    bool IsCarAlphaEnable() const;
    void SetMaterialFloatValue(const std::string& strProperty, float fValue, CarParts carPart);
    void SetGlassEmissionTexture(const std::shared_ptr<Texture>& texture);
    const std::shared_ptr<Texture>& GetEmissionTexture() const { return emissionTexture; }
    std::shared_ptr<Texture> GetDiffuseTexture(CarParts carPart) const;
    std::shared_ptr<Texture> GetBodyPaintTexture() const;
    Light* GetSpotLight() const;
    void SetSpotLightEnable(bool enable);

    std::shared_ptr<Texture> cubeMap;  ///< what new parts reflect

private:
    using PartList = std::array<Ref<Transform>, int(CarParts::Max)>;

    // set-up; the three loads run side by side
    struct Loaded {
        bool materials = false, emissionTexture = false, cubeMap = false;
    };
    Routine InitMaterials(std::shared_ptr<Loaded> loaded);
    Routine InitTexture(std::string bundle, std::string asset, std::shared_ptr<Texture> CarShowSystem::*to,
                        std::shared_ptr<Loaded> loaded, bool Loaded::*done);
    void CollectParts();

    // catalogue
    void SetDefaultConfig();
    void LoadFromConfig();
    bool ReadLookTable(const ScriptValue& table);  ///< false for the file of another car
    void SetUnlockConfig();

    // look
    Routine UpdateCarMaterial(int origMaterial);
    void RefreshPart(CarParts part);
    void UpdateCarPaintTexture();
    void SetCarColor(Color maskColor, Color paintColor2);
    void UpdateCarPart(CarParts carPart);
    void UpdateAttachment(CarParts carPart, int lod);
    void UpdateCarWheel(CarParts carPart, SceneObject& newCarWheel, int lod);
    void ReplaceCarPart(CarParts carPart, Transform& carPartTransform, int nLod);

    CarMaterial* CurrentSet() const { return carMaterials[curOutlookData.materialType].get(); }
    std::shared_ptr<CarMaterial>& SetOf(int materialType) { return carMaterials[materialType]; }

    Ref<BaseCar> carScript;
    std::unique_ptr<CarConfig> carConfig;  ///< none without a look file
    bool highModel = false, isPoseOld = false;
    int lodsNum = 1;
    std::vector<PartList> lstCarPartsTransform;  ///< per level of detail
    std::array<int, int(CarPartLength::Max)> carDefault{};
    std::string materialName, colourName, imageName;  ///< the names asked for last
    std::shared_ptr<Texture> emissionTexture;
    CarOutlookData curOutlookData;
    std::array<std::shared_ptr<CarMaterial>, int(CarMaterialType::Max)> carMaterials;
    Ref<Light> SpotLight;
    Delegate<CarParts> onCarPartChange;
    bool isDressing = false;  ///< looks are put on one after the other
};
