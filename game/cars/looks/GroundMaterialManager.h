// What happens when a car runs on each kind of ground of a scene: grip for the driving model, skid marks, smoke, dust
// and sounds. A kind belongs to one surface material of the colliders.
#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class SurfaceMaterial;
}
class CarDynamicSystem;
class Skidmarks;
class TireParticleEmitter;
class WheelCollision;
enum class WeatherType : int;

/// One kind of ground.
struct GroundMaterial {
    struct SkidSetting {
        static void Describe(ClassDescription<SkidSetting>& about);
        float minSkidSlip = 0.05f;  ///< wheel slip from which on a wheel leaves marks
        std::string skidMarkSound;  ///< event of drifting on this ground
        Ref<SceneObject> skidMarkObject;
        Ref<Skidmarks> skidmarks;  ///< found on that object
    };
    struct SoundSetting {
        static void Describe(ClassDescription<SoundSetting>& about);
        std::string runningSound, impactSound;  ///< events
    };
    struct WeatherEmmiterObj {
        static void Describe(ClassDescription<WeatherEmmiterObj>& about);
        WeatherType weatherType{-1};
        Ref<SceneObject> effEmmitObject;
    };
    struct EnvSetting {
        static void Describe(ClassDescription<EnvSetting>& about);
        bool showSmokeWhenSkidding = true;  ///< else whenever a wheel turns on it
        Ref<SceneObject> smokeEmmitObject, landingFxObject;
        std::string strNitrogenEmitter;  ///< name of the nitro smoke for this ground
        std::vector<WeatherEmmiterObj> weatherEmmitObject;
        float minIntensityTime = 0.5f, maxIntensityTime = 6;  ///< s of slipping from no smoke to full smoke
        float limitIntensityTime = 10;
        std::vector<Ref<TireParticleEmitter>> smokeEmmiters, landingEmitters;  ///< found on those objects
    };
    struct PhySetting {
        static void Describe(ClassDescription<PhySetting>& about);
        float grip = 1, resistance = 0.1f, driftRotSpeedScale = 1;
    };
    static void Describe(ClassDescription<GroundMaterial>& about);

    void Init();  ///< finds the components on its objects

    std::shared_ptr<SurfaceMaterial> phyMaterial;
    SkidSetting skidSetting;
    SoundSetting soundSetting;
    EnvSetting envSetting;
    PhySetting phySetting;
};

class GroundMaterialManager final : public Component {
public:
    static void Describe(ClassDescription<GroundMaterialManager>& about);
    static GroundMaterialManager* GetInstance() { return sInst.Get(); }  ///< null when the scene has none

    const GroundMaterial* GetGroundMaterial(const SurfaceMaterial* phyMat);  ///< null for an unregistered one
    int FindByPhyMatInstID(int id) const;                                    ///< place in the list, -1 for none
    void SetNitroSmokeName(const std::string& phyMaterialName, const std::string& nitrogenName);
    std::string GetNitroSmokeName(const std::string& phyMaterialName) const;

    /// Continues the wheel's trail on this ground. Gives the section's place, -1 when nothing was drawn.
    int ProcessSkidMark(const GroundMaterial* mat, Vector3 pos, Vector3 normal, float intensity,
                        WheelCollision& wheelCol);
    void ProcessSmoke(const GroundMaterial* mat, Vector3 pos, Vector3 normal, float intensity, WheelCollision& wheelCol,
                      Vector3 carVelocity, float dt);
    void ProcessCarLandingFX(const GroundMaterial* mat, const CarDynamicSystem& carDync);
    void ResetEmmiterTimes(const std::vector<Ref<TireParticleEmitter>>& emitters, const WheelCollision& wheelCol);
    void ResetLastSmokeTimeOnGroundMaterialChanged(const WheelCollision& wheelCol, const GroundMaterial* mat);

    /// Last section of each open trail by mesh and wheel, -1 for a closed one. The skid meshes rewrite it when they
    /// move on.
    std::unordered_map<int64_t, int>& LastSkidIndexInfo() { return lastSkidIndexInfo; }

    void OnCreate() override;
    void OnStart() override;
    void OnDestroyed() override;

    std::vector<std::shared_ptr<GroundMaterial>> groundMaterialList;

private:
    void InitGrounddMaterial();
    void EmiteParticles(const std::vector<Ref<TireParticleEmitter>>& emitters, WheelCollision& wheelCol,
                        const GroundMaterial& mat, Vector3 pos, float intensity, Vector3 baseVelocity,
                        Vector3 tireVelocity, float emitCountScale, float dt);

    static inline Ref<GroundMaterialManager> sInst;
    OrderedMap<std::string, std::string> materialNameMap;         ///< nitro smoke by surface material
    std::unordered_map<std::string, int> groundMaterialNameMaps;  ///< place in the list; -1: looked for and not there
    std::unordered_map<int, int> groundMaterialMaps;              ///< the same by the material's id
    std::unordered_map<int64_t, int> lastSkidIndexInfo;
    std::unordered_map<int64_t, float> lastEmitTimeInfo;
};
