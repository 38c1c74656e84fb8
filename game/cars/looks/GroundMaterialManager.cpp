/*
 * Finds out which kind of ground a surface is and draws what tyres leave on it: skid marks, smoke
 * and landing dust. OnCreate prepares the listed kinds and indexes them by surface id and name;
 * GetGroundMaterial turns a SurfaceMaterial into a kind, which is what the Process methods take.
 * What must last from one step to the next sits partly in the wheel's m_fxData and partly in two
 * maps keyed by mesh or emitter together with the wheel. OnStart empties those maps and rebuilds
 * the indexes.
 */
#include "game/cars/looks/GroundMaterialManager.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/classes/Describe.h"
#include "engine/physics/SurfaceMaterial.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/Skidmarks.h"
#include "game/cars/looks/TireParticleEmitter.h"
#include "game/core/ProfileTool.h"
#include "game/core/RaceState.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/WheelCollision.h"

namespace {

constexpr float farthestSmoke = 50;  ///< m from the player's car
constexpr float smokeHeight = 0.3f;  ///< m; puffs that lie on the road would be cut in half by it

/// Copies made at run time carry this after their name.
std::string WithoutCopyMark(std::string name) {
    static const std::string mark = " (Instance)";
    // Searches from the start after each cut, so "Ice (Instance) (Instance)" becomes "Ice" and a
    // name without the mark comes back unchanged.
    for (size_t at; (at = name.find(mark)) != std::string::npos;) name.erase(at, mark.size());
    return name;
}

/// Also before they are active: the registry wakes before what lies below it.
std::vector<Ref<TireParticleEmitter>> EmittersOf(const Ref<SceneObject>& object) {
    return object ? object->GetComponentsInWholeTree<TireParticleEmitter>() : std::vector<Ref<TireParticleEmitter>>();
}

/// The mesh's number stands above the wheel's; the mesh knows its own trails by it.
int64_t TrailKey(const Skidmarks& mesh, const WheelCollision& wheel) {
    // Mesh 3 and wheel 5 give 3 * 16777216 + 5 = 50331653. Keys stay distinct as long as wheel
    // numbers lie between 0 and 16777215.
    return (int64_t(mesh.INST_ID()) << 24) + wheel.INST_ID();
}
int64_t EmitterKey(const TireParticleEmitter& emitter, const WheelCollision& wheel) {
    return TireParticleEmitter::GetInstIDCombine(emitter) + wheel.INST_ID();
}

}  // namespace

// The skidmarks reference is not described, because Init finds it on skidMarkObject.
void GroundMaterial::SkidSetting::Describe(ClassDescription<SkidSetting>& about) {
    about.Field("minSkidSlip", &SkidSetting::minSkidSlip);
    about.Field("skidMarkSound", &SkidSetting::skidMarkSound);
    about.Field("skidMarkObject", &SkidSetting::skidMarkObject);
}
void GroundMaterial::SoundSetting::Describe(ClassDescription<SoundSetting>& about) {
    about.Field("runningSound", &SoundSetting::runningSound);
    about.Field("impactSound", &SoundSetting::impactSound);
}
void GroundMaterial::WeatherEmmiterObj::Describe(ClassDescription<WeatherEmmiterObj>& about) {
    about.Field("weatherType", &WeatherEmmiterObj::weatherType);
    about.Field("effEmmitObject", &WeatherEmmiterObj::effEmmitObject);
}
// The two emitter lists are missing here on purpose of design: they are derived from
// smokeEmmitObject and landingFxObject by Init.
void GroundMaterial::EnvSetting::Describe(ClassDescription<EnvSetting>& about) {
    about.Field("showSmokeWhenSkidding", &EnvSetting::showSmokeWhenSkidding);
    about.Field("smokeEmmitObject", &EnvSetting::smokeEmmitObject);
    about.Field("landingFxObject", &EnvSetting::landingFxObject);
    about.Field("strNitrogenEmitter", &EnvSetting::strNitrogenEmitter);
    about.Field("weatherEmmitObject", &EnvSetting::weatherEmmitObject);
    about.Field("minIntensityTime", &EnvSetting::minIntensityTime);
    about.Field("maxIntensityTime", &EnvSetting::maxIntensityTime);
    about.Field("limitIntensityTime", &EnvSetting::limitIntensityTime);
}
void GroundMaterial::PhySetting::Describe(ClassDescription<PhySetting>& about) {
    about.Field("grip", &PhySetting::grip);
    about.Field("resistance", &PhySetting::resistance);
    about.Field("driftRotSpeedScale", &PhySetting::driftRotSpeedScale);
}
void GroundMaterial::Describe(ClassDescription<GroundMaterial>& about) {
    about.Field("phyMaterial", &GroundMaterial::phyMaterial);
    about.Field("skidSetting", &GroundMaterial::skidSetting);
    about.Field("soundSetting", &GroundMaterial::soundSetting);
    about.Field("envSetting", &GroundMaterial::envSetting);
    about.Field("phySetting", &GroundMaterial::phySetting);
}
void GroundMaterialManager::Describe(ClassDescription<GroundMaterialManager>& about) {
    about.Field("groundMaterialList", &GroundMaterialManager::groundMaterialList);
}

// Caches the emitters and the mesh so that the steps per wheel need no tree search. If one of the
// three objects is exchanged later, this has to run again. A missing object leaves an empty list
// or a null mesh, which the Process methods accept.
void GroundMaterial::Init() {
    envSetting.smokeEmmiters = EmittersOf(envSetting.smokeEmmitObject);
    envSetting.landingEmitters = EmittersOf(envSetting.landingFxObject);
    skidSetting.skidmarks =
        skidSetting.skidMarkObject ? skidSetting.skidMarkObject->GetComponent<Skidmarks>() : nullptr;
}

// --- registration ---------------------------------------------------------------------------------------------------

void GroundMaterialManager::OnCreate() {
    sInst = this;
    Place().SetPosition({});
    for (size_t i = 0; i < groundMaterialList.size(); ++i) {
        GroundMaterial* kind = groundMaterialList[i].get();
        // A skipped entry leaves a gap but shifts nothing: the indexes stored below are positions
        // in groundMaterialList itself.
        if (!kind || !kind->phyMaterial) {
            Log::Error("not set PhysicMaterial at index [" + std::to_string(i) + "] has exist!!!!!");
            continue;
        }
        kind->Init();
        const SurfaceMaterial& surface = *kind->phyMaterial;
        // emplace keeps what is there, so of two entries with the same surface the first one wins
        // and the second does not touch the nitro smoke name.
        if (!groundMaterialMaps.emplace(surface.InstanceId(), int(i)).second)
            Log::Error("the same ground material [" + surface.name + "] has exist!!!!!");
        else SetNitroSmokeName(surface.name, kind->envSetting.strNitrogenEmitter);
        // Two different surfaces may share a name. Each then keeps its own id entry, while the
        // name leads to the first of them.
        groundMaterialNameMaps.emplace(surface.name, int(i));
    }
}

void GroundMaterialManager::OnStart() { InitGrounddMaterial(); }

// Forgets all trails, emission times and learned lookups, misses included, and indexes the list
// afresh. It does not call Init on the kinds, so it relies on OnCreate having done that; the nitro
// smoke names are kept as well.
void GroundMaterialManager::InitGrounddMaterial() {
    lastEmitTimeInfo.clear();
    lastSkidIndexInfo.clear();
    groundMaterialMaps.clear();
    groundMaterialNameMaps.clear();
    for (size_t i = 0; i < groundMaterialList.size(); ++i) {
        if (!groundMaterialList[i] || !groundMaterialList[i]->phyMaterial) continue;
        groundMaterialMaps.emplace(groundMaterialList[i]->phyMaterial->InstanceId(), int(i));
        groundMaterialNameMaps.emplace(groundMaterialList[i]->phyMaterial->name, int(i));
    }
}

void GroundMaterialManager::OnDestroyed() {
    materialNameMap.Clear();
    // Cleared only if it still points here, so that a manager created later does not lose its
    // place when an older one goes.
    if (sInst.Get() == this) sInst = nullptr;
}

// --- looking up -----------------------------------------------------------------------------------------------------

int GroundMaterialManager::FindByPhyMatInstID(int id) const {
    // Gives -1 both for an id not seen yet and for one that GetGroundMaterial has noted as a miss;
    // unlike that method it learns nothing.
    auto found = groundMaterialMaps.find(id);
    return found != groundMaterialMaps.end() ? found->second : -1;
}

// Maps a surface to its kind and remembers the answer. Say "Ice" is entry 2 and a copy "Ice
// (Instance)" with id 77 comes in: id and full name are unknown, the stripped name gives 2, and
// both the full name and 77 are stored with 2. The next call ends at the id.
const GroundMaterial* GroundMaterialManager::GetGroundMaterial(const SurfaceMaterial* phyMat) {
    if (!phyMat) return nullptr;
    auto known = groundMaterialMaps.find(phyMat->InstanceId());
    if (known == groundMaterialMaps.end()) {
        // by name once, by id ever after
        auto named = groundMaterialNameMaps.find(phyMat->name);
        if (named == groundMaterialNameMaps.end()) {
            // Either finds the index of the stripped name or stores -1 for it. A miss is thus
            // remembered like a hit, and an unknown surface costs the name search only once per
            // id.
            int index = groundMaterialNameMaps.emplace(WithoutCopyMark(phyMat->name), -1).first->second;
            named = groundMaterialNameMaps.emplace(phyMat->name, index).first;
        }
        known = groundMaterialMaps.emplace(phyMat->InstanceId(), named->second).first;
    }
    return known->second >= 0 ? groundMaterialList[known->second].get() : nullptr;
}

// The first name set for a surface stays; later calls for it change nothing.
void GroundMaterialManager::SetNitroSmokeName(const std::string& phyMaterialName, const std::string& nitrogenName) {
    if (!materialNameMap.Find(phyMaterialName)) materialNameMap.Set(phyMaterialName, nitrogenName);
}
// Takes the name as given, without stripping copy marks as GetGroundMaterial does. An unknown one
// yields an empty string.
std::string GroundMaterialManager::GetNitroSmokeName(const std::string& phyMaterialName) const {
    const std::string* name = materialNameMap.Find(phyMaterialName);
    return name ? *name : "";
}

// --- skid marks, smoke and dust -------------------------------------------------------------------------------------

int GroundMaterialManager::ProcessSkidMark(const GroundMaterial* mat, Vector3 pos, Vector3 normal, float intensity,
                                           WheelCollision& wheelCol) {
    WheelCollision::TireFxData& trail = wheelCol.m_fxData;
    Skidmarks* mesh = mat ? mat->skidSetting.skidmarks.Get() : nullptr;
    if (!mesh) {
        trail.lastRenderer = nullptr;
        trail.lastMarksIndex = -1;
        return -1;
    }
    // Going from mesh A to mesh B sets A's entry for this wheel to -1, so that coming back to A
    // starts a new trail instead of drawing a line across B.
    if (trail.lastRenderer && trail.lastRenderer.Get() != mesh) {  // a trail ends with its ground
        auto old = lastSkidIndexInfo.find(TrailKey(*trail.lastRenderer, wheelCol));
        if (old != lastSkidIndexInfo.end()) old->second = -1;
    }
    int64_t key = TrailKey(*mesh, wheelCol);
    auto previous = lastSkidIndexInfo.find(key);
    trail.lastRenderer = mesh;
    // The index returned for the last mark is handed in as the one to continue from; -1 stands for
    // no previous mark.
    trail.lastMarksIndex =
        mesh->AddSkidMark(pos, normal, intensity, previous != lastSkidIndexInfo.end() ? previous->second : -1);
    lastSkidIndexInfo[key] = trail.lastMarksIndex;
    return trail.lastMarksIndex;
}

void GroundMaterialManager::ProcessSmoke(const GroundMaterial* mat, Vector3 pos, Vector3 normal, float intensity,
                                         WheelCollision& wheelCol, Vector3 carVelocity, float dt) {
    if (!mat || !mat->envSetting.smokeEmmitObject) return;
    float emitCountScale = 1;  ///< less smoke further away from the player
    if (const RaceState* race = RaceState::Current()) {
        // During a race, smoke needs this status and a wheel within reach of the player's car.
        // With no RaceState both tests fall away and the scale stays 1.
        if (race->CurrentRaceStatus() != RaceStatus::eRacingContinue) return;
        if (race->localCarScript) {
            float away = Distance(wheelCol.Place().Position(), race->localCarScript->Place().Position());
            if (away > farthestSmoke) return;
            // At 20 m the scale is 1 - 20 / 50 = 0.6; it falls to 0 at the limit of 50 m.
            emitCountScale = 1 - away / farthestSmoke;
        }
    }
    ProfileSample sample("ProcessSmoke");
    const GroundMaterial::EnvSetting& env = mat->envSetting;
    if (!env.smokeEmmitObject->IsActiveSelf()) env.smokeEmmitObject->SetActive(true);
    if (!env.smokeEmmiters.empty() && env.smokeEmmiters[0]) {
        // The first emitter's mode decides for the whole kind; in the other mode slipTime only
        // runs down.
        bool isSlipping = intensity > 0 && env.smokeEmmiters[0]->mode == TireParticleEmitter::Mode::PressureAndSkid;
        float& slipTime = wheelCol.m_fxData.slipTime;
        // With intensity 0.8 and dt 0.02 a slipping wheel gains 0.8 * 0.02 * 0.5 = 0.008 s, while
        // one that grips loses the full 0.02 s. The upper limit bounds how long smoke can linger,
        // and clamp needs it to be no less than 0.
        slipTime = std::clamp(slipTime + (isSlipping ? intensity * dt * 0.5f : -dt), 0.0f, env.limitIntensityTime);
    }
    EmiteParticles(env.smokeEmmiters, wheelCol, *mat, pos + normal * smokeHeight, intensity, carVelocity * 0.5f,
                   wheelCol.Place().Forward() * intensity, emitCountScale, dt);
}

void GroundMaterialManager::EmiteParticles(const std::vector<Ref<TireParticleEmitter>>& emitters,
                                           WheelCollision& wheelCol, const GroundMaterial& mat, Vector3 pos,
                                           float intensity, Vector3 baseVelocity, Vector3 tireVelocity,
                                           float emitCountScale, float dt) {
    for (const Ref<TireParticleEmitter>& emitter : emitters) {
        if (!emitter || !emitter->IsRunning()) continue;
        ProfileSample sample("ProcessGroundSmokeEmitter");
        const GroundMaterial::EnvSetting& env = mat.envSetting;
        // Starts two steps ahead along the base velocity, then scatters by up to the tyre's width.
        // For a car at 40 m/s the base is 20 m/s, so with dt 0.02 the lead is 20 * 0.04 = 0.8 m.
        Vector3 from = pos + baseVelocity * (dt * 2) + Random::Shared().InsideUnitBall() * wheelCol.tireWidth;
        // Share of the way from the minimum to the maximum time: with 0.5 and 1.5, a slipTime of
        // 1.0 gives 0.5. Below the minimum it is negative and Clamp01 makes it 0. The floor of
        // 0.001 prevents division by zero when both times are equal.
        float slipped = (wheelCol.m_fxData.slipTime - env.minIntensityTime) /
                        std::max(env.maxIntensityTime - env.minIntensityTime, 0.001f);
        // emplace inserts -1 only for a new pair of emitter and wheel; otherwise it yields the
        // stored time. Being a reference, it also takes the emitter's answer, which is passed back
        // in at the next step.
        float& lastTime = lastEmitTimeInfo.emplace(EmitterKey(*emitter, wheelCol), -1.0f).first->second;
        lastTime = emitter->EmitParticle(wheelCol.angularVelocity, from, baseVelocity, tireVelocity, 0.5f,
                                         Clamp01(slipped) * intensity, lastTime, emitCountScale);
    }
}

// Puts the pair back to -1, the value a wheel has that the emitter has not met before, so the next
// emission does not go on from an old time.
void GroundMaterialManager::ResetEmmiterTimes(const std::vector<Ref<TireParticleEmitter>>& emitters,
                                              const WheelCollision& wheelCol) {
    for (const Ref<TireParticleEmitter>& emitter : emitters)
        if (emitter && emitter->IsRunning()) lastEmitTimeInfo[EmitterKey(*emitter, wheelCol)] = -1;
}
void GroundMaterialManager::ResetLastSmokeTimeOnGroundMaterialChanged(const WheelCollision& wheelCol,
                                                                      const GroundMaterial* mat) {
    if (mat && mat->envSetting.smokeEmmitObject) ResetEmmiterTimes(mat->envSetting.smokeEmmiters, wheelCol);
}

// Works per car rather than per wheel: it uses the emitters' other overload, stores no emission
// time and tests neither race status nor distance. The dust gets 0.8 of the car's velocity.
void GroundMaterialManager::ProcessCarLandingFX(const GroundMaterial* mat, const CarDynamicSystem& carDync) {
    if (!mat || !mat->envSetting.landingFxObject) return;
    if (!mat->envSetting.landingFxObject->IsActiveSelf()) mat->envSetting.landingFxObject->SetActive(true);
    for (const Ref<TireParticleEmitter>& emitter : mat->envSetting.landingEmitters)
        if (emitter && emitter->IsRunning())
            emitter->EmitParticle(carDync.CarPosition(), carDync.CarVelocity() * 0.8f, &carDync.Place());
}
