// What a car throws up, burns, leaves behind and sounds like. A car's template may bring one with its sounds and
// values.
//
// Its bodies lie in four sources: CarEffectController.cpp (events and frame), CarEffectController_Table.cpp (building
// the effects), CarEffectController_Audio.cpp, CarEffectController_Weather.cpp.
#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/cars/looks/CarAudio.h"
#include "game/cars/looks/EffectManager.h"
#include "game/core/Game.h"

namespace engine {
class Contact;
class Material;
class ParticleSystem;
class SurfaceMaterial;
}  // namespace engine
class BaseCar;
class CarDynamicSystem;
class WheelCollision;
struct CarStateData;
enum class WeatherType : int;
struct GroundMaterial;

struct CarEffectObjectStrings {
    static constexpr const char* CAR_FRONT_SPOTLIGHT = "FXModules/Front_Spotlight";
};

class CarEffectController {
public:
    using Effect_Type = EffectController::Effect_Type;
    using EffectBase = EffectController::EffectBase;

    /// km/h; the streaks show from `secShowSpeed` on and are at their strongest at `maxShowSpeed`.
    struct CarSpeedWind {
        static void Describe(ClassDescription<CarSpeedWind>& about);
        float minShowSpeed = 30, secShowSpeed = 80, maxShowSpeed = 150;
    };
    struct CarCollision {
        static void Describe(ClassDescription<CarCollision>& about);
        float collisionSpeed = 100;  ///< km/h above which a front hit is a hard one
    };
    /// The pieces of the collision effect, in the order of its assets.
    enum class CAR_COLLISION_TYPE : int {
        Collision_Soft = 0,
        Collision_Floor = 1,
        Collision_Front = 2,
        Collision_Left = 3,
        Collision_Right = 4
    };
    class CarCollisionEffect;

    CarEffectController();
    ~CarEffectController();
    static void Describe(ClassDescription<CarEffectController>& about);

    void Init(BaseCar& car);
    void ProcessRenderFrameUpdate(float dt);
    void Clear();

    // nitro and turbo; its flames and sound go out a moment after nitro does
    void OnStartNitroEject(bool changeNitroBar);  ///< false: a speed buff shows the flames without nitro
    void OnStopNitroEject(bool fromNitro);
    void OnStartL2NitroEject();
    void OnStopL2NitroEject();
    void OnStartTurbo();
    void OnStopTurbo();

    // other events
    void SwitchTaillight(bool on);
    void SwitchHeadlight(bool on);
    void SetCarFlyEffectActive(bool on);
    void SwitchCarExhaustEffect(bool bOpen);
    void TriggerCarBrokenFx();
    void TriggerLandingFx();
    void ProcessCollisionEnter(const Contact& contact);
    void ProcessCollisionStay(const Contact& contact);
    void ProcessCollisionExit(const Contact& /*contact*/) {}
    void ProcessCarCarCollisionFx(Vector3 point);
    void SetAllEffectActive(bool bActive,
                            const std::set<Effect_Type>& excludeEffect = {});  ///< hides them, whatever the flag

    // sounds
    void ResetAllAudio();
    void StopAllNitroAudio();
    void SetAudioPause(bool bPause);
    void OnSwitchNitorAudio(bool bPlay, int nitrogenLevel);
    void OnSwitchTurboAudio(bool bPlay);

    // spray and splashes at the rear wheels, by ground and weather
    void UpdateWeatherParticles(const GroundMaterial* preGroundMaterialMng, const GroundMaterial* curGroundMaterialMng);
    void UpdateWeatherParticlesActiveState(const GroundMaterial* curGroundMaterialMng, bool bActive);
    void UpdateWeatherParticlesBySpeed(const GroundMaterial* curGroundMaterialMng, float maxSpeed, float minSpeed,
                                       float curSpeed);

    CarSpeedWind carSpeedWind;
    CarCollision carCollision;
    CarAudio carAudio;

private:
    /// Of nitro, by level; 0 for none.
    struct Flames {
        int wanted = 0, shown = 0;
        float steadyFor = 0;       ///< s for which they stay as they are
        bool coversTurbo = false;  ///< nitro was lit after turbo
    };
    struct WeatherParticles {
        std::vector<Ref<ParticleSystem>> particles;
        std::vector<float> rates;  ///< of the template
    };

    // building
    void BuildTableEffects();
    void Build(Effect_Type type, const std::string& parent, const std::string& list,
               std::shared_ptr<EffectBase> effect = nullptr);
    void TakeSmokeSystems(EffectBase& effect);
    void TakeWindMaterials(EffectBase& effect);

    void MakeWeatherParticles(const GroundMaterial& ground, WeatherType type);
    template <class Call>
    void ForWeatherSets(const GroundMaterial* ground, Call&& call);

    // frame
    void ProcessCarSpeedWindFrameUpdate();
    void ProcessNitroFrameUpdate(float dt);
    void ProcessAudioFrameUpdate();
    void ProcessContinuousAudioPitch(CarEngineAudio& engine, float ratio);
    void ProcessWheelEffects(float dt);
    bool LeavesMark(const WheelCollision& wheel, float& intensity) const;
    void ProcessWheelSmoke(WheelCollision& wheel, float intensity, float dt);
    bool IsTireEffectCar() const;

    void SwitchNitrogenSmoke(bool on);
    void ProcessCollisionFx(const Contact& contact, bool withSound);
    void ShowHitPieces(int hitParts, Vector3 point);
    void PlayImpactSound(const SurfaceMaterial* material);
    void Switch(std::initializer_list<Effect_Type> shown, std::initializer_list<Effect_Type> hidden);
    CarStateData& State() const;
    CarCollisionEffect* CollisionPieces() const;

    Ref<BaseCar> carScript;
    Ref<CarDynamicSystem> carDync;
    Ref<Transform> fxDummyTrans;
    EffectManager effectMgr;
    Flames flames;
    std::vector<std::pair<std::shared_ptr<Material>, float>> matAlphaMap;  ///< speed wind, with its full strength
    std::map<Effect_Type, std::unordered_map<int, Ref<ParticleSystem>>> fxWheelSmokeLst;  ///< by surface material
    const GroundMaterial* mGroundMat = nullptr;
    std::string ownImpactSound;
    Ref<SceneObject> blWheelHangingPoint, brWheelHangingPoint;
    std::map<const GroundMaterial*, std::map<WeatherType, WeatherParticles>> groundWeatherDic;
};
