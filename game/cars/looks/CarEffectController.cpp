// A car's events, and what it does with its effects in each frame.
#include "game/cars/looks/CarEffectController.h"

#include "engine/audio/SoundEmitter.h"
#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarEffects.h"
#include "game/cars/looks/GroundMaterialManager.h"
#include "game/core/GameConfig.h"
#include "game/core/ProfileTool.h"
#include "game/core/RaceState.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarPhysicSystem.h"
#include "game/physics/WheelCollision.h"
#include "game/render/EffectSettingModule.h"

using enum EffectController::Effect_Type;

namespace {

// Turns what happens to one car into visible effects and sounds, and refreshes the lasting ones
// once a frame. Init has to come first: it stores the car and its dynamics, finds the mounts and
// builds the effects that later calls switch by type through effectMgr. Most events act at once,
// but nitro events just write the wanted level into `flames`, and ProcessNitroFrameUpdate later
// brings the shown level in line with it. Hits and landings pick pieces of the collision effect
// and a sound by surface. The frame update runs wind, nitro, audio and wheels in that order, and
// does nothing without a car and its dynamics.
constexpr float slowestHit = 5;     ///< km/h below which touching something shows nothing
constexpr float steadyTime = 0.1f;  ///< s for which flames at least burn, or are out

RaceState* Race() { return RaceState::Current(); }
// False without a race. The comparison relies on the order of RaceStatus: any status from
// eRacingContinue upwards counts.
bool IsPastStart() { return Race() && Race()->CurrentRaceStatus() >= RaceStatus::eRacingContinue; }

}  // namespace

CarEffectController::CarEffectController() = default;
CarEffectController::~CarEffectController() = default;

void CarEffectController::CarSpeedWind::Describe(ClassDescription<CarSpeedWind>& about) {
    about.Field("minShowSpeed", &CarSpeedWind::minShowSpeed);
    about.Field("secShowSpeed", &CarSpeedWind::secShowSpeed);
    about.Field("maxShowSpeed", &CarSpeedWind::maxShowSpeed);
}
void CarEffectController::CarCollision::Describe(ClassDescription<CarCollision>& about) {
    about.Field("collisionSpeed", &CarCollision::collisionSpeed);
}
void CarEffectController::Describe(ClassDescription<CarEffectController>& about) {
    about.Field("carSpeedWind", &CarEffectController::carSpeedWind);
    about.Field("carCollision", &CarEffectController::carCollision);
    about.Field("carAudio", &CarEffectController::carAudio);
    about.ForScripts();
    about.Operation("SetAudioPause", &CarEffectController::SetAudioPause);
    about.Operation("SwitchCarExhaustEffect", &CarEffectController::SwitchCarExhaustEffect);
    // The lambda supplies the default for the excluded set, since a pointer to a member function
    // carries no default arguments and scripts pass just the flag.
    about.Operation("SetAllEffectActive",
                    [](CarEffectController& self, bool active) { self.SetAllEffectActive(active); });
}

// The order matters. BuildTableEffects reads carScript for the table row and hands fxDummyTrans to
// each effect, so both are set before it runs.
void CarEffectController::Init(BaseCar& car) {
    carScript = &car;
    Ref<SceneObject> mounts = car.Place().Find("FXModules/FX_Dummy");
    fxDummyTrans = mounts ? &mounts->Place() : nullptr;
    BuildTableEffects();
    carDync = car.GetCarDynamicSystem();
    if (Ref<SceneObject> sounds = car.Place().Find("Sounds")) carAudio.TakeEmitters(sounds->Place());
    // Remembered now because PlayImpactSound overwrites the emitter's path with the sound of the
    // ground hit; this copy is what it returns to for walls and cars.
    if (carAudio.impactAudio.sfxEventEmitter) ownImpactSound = carAudio.impactAudio.sfxEventEmitter->EventPath();
    ResetAllAudio();
    // Matches the initial `flames`, where level 0 is shown, so the frame update has nothing to
    // correct until a level is wanted.
    Switch({}, {FX_Nitrogen_Start, FX_Nitrogen_Stay, FX_Nitrogen_Trail, FX_Nitrogen_End, FX_Nitrogen2_Start,
                FX_Nitrogen2_Stay, FX_Nitrogen2_Trail, FX_Nitrogen2_End});
    // The point becomes a child of the car, placed at the wheel's centre. Without dynamics or that
    // wheel it stays where Create put it.
    auto hang = [&](const char* name, WheelIndex index) {
        Ref<SceneObject> point = SceneObject::Create(name, &car.Place());
        WheelCollision* wheel = carDync ? carDync->GetWheelCollision(index) : nullptr;
        if (wheel) point->Place().SetPosition(wheel->GetWheelCenterPosW());
        return point;
    };
    blWheelHangingPoint = hang("BackLHangingPoint", WheelIndex::backLeft);
    brWheelHangingPoint = hang("BackRHangingPoint", WheelIndex::backRight);
}

void CarEffectController::Clear() {
    // The map shares ownership of the wind materials, so its references go along with the effects
    // that use them.
    matAlphaMap.clear();
    ResetAllAudio();
    effectMgr.OnDestroy();
}

// Dereferences carScript unchecked, so callers need Init to have run. Those that test carDync
// first are covered, because Init sets carScript before it.
CarStateData& CarEffectController::State() const { return carScript->GetCarStageData(); }

// Showing comes before hiding, so a type given in both lists ends up hidden.
void CarEffectController::Switch(std::initializer_list<Effect_Type> shown, std::initializer_list<Effect_Type> hidden) {
    for (Effect_Type type : shown) effectMgr.SetActive(type, true);
    for (Effect_Type type : hidden) effectMgr.SetActive(type, false);
}

// --- nitro and turbo ------------------------------------------------------------------------------------------------

void CarEffectController::OnStartNitroEject(bool changeNitroBar) {
    CarStateData& state = State();
    // A speed buff passes false, which leaves a running nitro's flag as it is instead of clearing
    // it.
    if (!state.isCarEjectingNitro) state.isCarEjectingNitro = changeNitroBar;
    // Just a request; the flames and their sound change in the next ProcessNitroFrameUpdate.
    flames.wanted = 1;
    flames.coversTurbo = true;
}

/// Nitro and a speed buff share the flames: the one that ends leaves them to the other.
void CarEffectController::OnStopNitroEject(bool fromNitro) {
    if (!carDync) return;
    // After nitro the flames stay while NeedLockCarTopSpeed() is false; after a buff they stay
    // while the car still ejects nitro. The nitro flag is read here but not cleared, so it must be
    // up to date before the call.
    if (fromNitro ? !carDync->NeedLockCarTopSpeed() : State().isCarEjectingNitro) return;
    flames.wanted = 0;
}

void CarEffectController::OnStartL2NitroEject() {
    flames.wanted = 2;
    flames.coversTurbo = true;
}

// Goes straight to 0, not back to level 1, and asks about neither a buff nor the nitro flag.
void CarEffectController::OnStopL2NitroEject() { flames.wanted = 0; }

/// Drivers lose nitro for a few frames and light it again: flames and sound begin at once, but don't flicker.
void CarEffectController::ProcessNitroFrameUpdate(float dt) {
    const bool isBurning = flames.wanted > 0 && flames.shown > 0;
    // While flames are both wanted and shown the time is refilled, so the countdown starts when
    // nitro is lost. With frames of 0.03 s it runs 0.07, 0.04, 0.01, -0.02, and the flames go out
    // in the fourth frame. If nitro returns before that, nothing has changed on screen and nothing
    // restarts.
    flames.steadyFor = isBurning ? steadyTime : flames.steadyFor - dt;
    // A change between levels 1 and 2 passes at once, because isBurning holds for it. Just going
    // out and relighting have to wait for the countdown.
    if (flames.wanted == flames.shown || (!isBurning && flames.steadyFor > 0)) return;
    // Starts the countdown anew, which after going out holds back the next lighting for 0.1 s.
    flames.steadyFor = steadyTime;
    const int before = std::exchange(flames.shown, flames.wanted);
    // The sounds count levels from 0. Lighting level 1 calls (true, 0); going out from level 2
    // calls (false, 1), so the old level's sound gets to play its ending.
    OnSwitchNitorAudio(flames.shown > 0, (flames.shown > 0 ? flames.shown : before) - 1);
    if (before == 1) Switch({}, {FX_Nitrogen_Start, FX_Nitrogen_Stay, FX_Nitrogen_Trail});
    if (before == 2) Switch({}, {FX_Nitrogen2_Start, FX_Nitrogen2_Stay, FX_Nitrogen2_Trail});
    if (flames.shown == 0) {
        // The ending belongs to the level that was burning, and is shown when flames go out, not
        // on a change of level. It stays switched on until the next lighting hides it below.
        effectMgr.SetActive(before == 1 ? FX_Nitrogen_End : FX_Nitrogen2_End, true);
        return;
    }
    Switch({}, {FX_Nitrogen_End, FX_Nitrogen2_End});
    // Turbo that began after the nitro request has cleared the flag, and keeps its own effects
    // beside the flames.
    if (flames.coversTurbo) Switch({}, {FX_Turbo_Start, FX_Turbo_Stay, FX_Turbo_End});
    if (flames.shown == 2) {
        Switch({FX_Nitrogen2_Start, FX_Nitrogen2_Stay, FX_Nitrogen2_Trail}, {});
    } else {
        Switch({FX_Nitrogen_Start, FX_Nitrogen_Stay, FX_Nitrogen_Trail}, {});
        SwitchNitrogenSmoke(true);
    }
}

void CarEffectController::OnStartTurbo() {
    // Keeps flames that are requested but not yet lit from hiding this turbo when they appear a
    // frame or more later.
    flames.coversTurbo = false;
    OnSwitchTurboAudio(true);
    Switch({FX_Turbo_Start, FX_Turbo_Stay}, {FX_Turbo_End});
    SwitchNitrogenSmoke(true);
}
void CarEffectController::OnStopTurbo() { Switch({FX_Turbo_End}, {FX_Turbo_Start, FX_Turbo_Stay}); }

// Plays the smoke that TakeSmokeSystems filed under the surface now below the car, for both rear
// tyres. A ground without smoke of its own shows nothing.
void CarEffectController::SwitchNitrogenSmoke(bool on) {
    const GroundMaterial* ground = carScript->CurrentGroundMaterial();
    if (!on || !carScript->IsLocalCar || !ground || !ground->phyMaterial) return;
    for (auto& [type, smokes] : fxWheelSmokeLst) {
        auto found = smokes.find(ground->phyMaterial->InstanceId());
        if (found == smokes.end() || !found->second) continue;
        // Rewinds first, so that a puff still running from the last time begins again.
        found->second->SetTime(0);
        found->second->Play();
    }
}

// --- other events ---------------------------------------------------------------------------------------------------

void CarEffectController::SwitchTaillight(bool on) { effectMgr.SetActive(FX_Taillight, on); }
void CarEffectController::SwitchHeadlight(bool on) { effectMgr.SetActive(FX_Headlight, on); }
void CarEffectController::SetCarFlyEffectActive(bool on) {
    // The null check allows a call before Init. Flying wind is built for the local car alone.
    if (carScript && carScript->IsLocalCar) effectMgr.SetActive(FX_Wind_Fly, on);
}

void CarEffectController::SwitchCarExhaustEffect(bool bOpen) {
    effectMgr.Stop(FX_Exhause);
    effectMgr.SetActive(FX_Exhause, bOpen);
    // Stopped even when opening, so that a repeated call starts the sound over.
    carAudio.exhaustAudio.Stop();
    if (bOpen) carAudio.exhaustAudio.Play();
}

void CarEffectController::TriggerCarBrokenFx() {
    effectMgr.SetActive(FX_Broken, true);
    effectMgr.Play(FX_Broken);
}

void CarEffectController::SetAllEffectActive(bool, const std::set<Effect_Type>& excludeEffect) {
    effectMgr.SetAllActive(false, excludeEffect);
    StopAllNitroAudio();
    // Forgets the level as well. If 1 stayed both wanted and shown, ProcessNitroFrameUpdate would
    // see no difference and never light the hidden flames again.
    flames = {};
}

// --- hits -----------------------------------------------------------------------------------------------------------

CarEffectController::CarCollisionEffect* CarEffectController::CollisionPieces() const {
    // The cast holds because BuildTableEffects registers a CarCollisionEffect under this type. It
    // does so for the local car alone, so callers check for null.
    return static_cast<CarCollisionEffect*>(effectMgr.FindEffect(FX_Collision));
}

void CarEffectController::ProcessCollisionEnter(const Contact& contact) { ProcessCollisionFx(contact, true); }
// No sound here, or a car scraping along a wall would start the impact sound again with every
// report.
void CarEffectController::ProcessCollisionStay(const Contact& contact) { ProcessCollisionFx(contact, false); }

void CarEffectController::ProcessCollisionFx(const Contact& contact, bool withSound) {
    // carDync is tested before State(), which needs a car. A speed of exactly 5 km/h still counts.
    if (!carDync || !IsPastStart() || State().speedKMH < slowestHit) return;
    ProfileSample sample("CarEffectController.ProcessCollisionFx");
    for (const ContactPoint& point : contact.points)
        ShowHitPieces(CarDynamicSystem::GetHitPartType(*carDync, point, false), point.point);
    // One sound per contact, chosen by the collider at the first point, however many points there
    // are.
    if (withSound && !contact.points.empty() && contact.points[0].other)
        PlayImpactSound(contact.points[0].other->material.get());
}

void CarEffectController::ProcessCarCarCollisionFx(Vector3 point) {
    if (!carDync || !IsPastStart() || State().speedKMH < slowestHit) return;
    ShowHitPieces(CarDynamicSystem::GetCarCarHitPartType(*carDync, point), point);
    // Passes the car's own surface, which leads to the template's impact sound unless that surface
    // is registered as a ground.
    Collider* own = carDync->CarCollider();
    PlayImpactSound(own ? own->material.get() : nullptr);
}

/// Of several pieces the last one moves to the point.
void CarEffectController::ShowHitPieces(int hitParts, Vector3 point) {
    CarCollisionEffect* pieces = CollisionPieces();
    if (!pieces) return;
    using enum CAR_COLLISION_TYPE;
    // hitParts is a set of bits, so one hit can show several pieces. SetActive gives null for a
    // piece that is already showing, so a lasting contact doesn't drag it along. With the default
    // limit a front hit at 100 km/h is soft and one at 101 is hard.
    SceneObject* shown = nullptr;
    if (hitParts & eHitFront)
        shown =
            pieces->SetActive(State().speedKMH > carCollision.collisionSpeed ? Collision_Front : Collision_Soft, true);
    if (hitParts & eHitRight) shown = pieces->SetActive(Collision_Right, true);
    if (hitParts & eHitLeft) shown = pieces->SetActive(Collision_Left, true);
    if (hitParts & eHitFloor) shown = pieces->SetActive(Collision_Floor, true);
    if (shown) shown->Place().SetPosition(point);
}

void CarEffectController::TriggerLandingFx() {
    if (!carDync) return;
    CarCollisionEffect* pieces = CollisionPieces();
    // Unlike hits, a landing is not held back by race status or speed. A car without collision
    // pieces skips the dust but still gets the sound and the ground's own landing effect.
    SceneObject* dust = pieces ? pieces->SetActive(CAR_COLLISION_TYPE::Collision_Floor, true) : nullptr;
    if (dust) dust->Place().SetPosition(carDync->CarPosition());

    GroundMaterialManager* registry = GroundMaterialManager::GetInstance();
    const VertHitRay& below = carDync->RayTesterData().vertHit;
    // Stays null when the downward ray met nothing or its collider is gone; PlayImpactSound takes
    // that too.
    const SurfaceMaterial* surface =
        below.hit && below.hitInfo.collider ? below.hitInfo.collider->material.get() : nullptr;
    PlayImpactSound(surface);
    if (const GroundMaterial* ground = registry ? registry->GetGroundMaterial(surface) : nullptr)
        registry->ProcessCarLandingFX(ground, *carDync);
}

// --- every frame ----------------------------------------------------------------------------------------------------

void CarEffectController::ProcessRenderFrameUpdate(float dt) {
    if (!carScript || !carDync) return;
    ProfileSample sample("CarEffectController.ProcessRenderFrameUpdate");
    ProcessCarSpeedWindFrameUpdate();
    ProcessNitroFrameUpdate(dt);
    ProcessAudioFrameUpdate();
    ProcessWheelEffects(dt);
}

void CarEffectController::ProcessCarSpeedWindFrameUpdate() {
    if (carScript->carType != CAR_TYPE::Local) return;
    ProfileSample sample("CarEffectController.ProcessCarSpeedWindFrameUpdate");
    const CarStateData& state = State();
    bool isShown = state.speedKMH >= carSpeedWind.secShowSpeed && state.carRunningState != CarRunningState::eInAir;
    effectMgr.SetActive(FX_Wind_Speed, isShown);
    if (!isShown) return;
    // At least 1, so that equal or swapped speeds in a template can't cause a division by zero or
    // a negative range.
    float range = std::max(carSpeedWind.maxShowSpeed - carSpeedWind.minShowSpeed, 1.0f);
    // The ramp starts at minShowSpeed, not where the streaks appear. With the defaults they show
    // up at 80 km/h with (80 - 30) / 120, about 0.42 of full strength, and reach 1 at 150.
    float strength = std::min((state.speedKMH - carSpeedWind.minShowSpeed) / range, 1.0f);
    for (auto& [material, fullAlpha] : matAlphaMap) {
        Color tint = material->GetColor("_TintColor");
        // Scales the alpha stored at loading, not the current one, which would shrink further with
        // each frame.
        tint.a = strength * fullAlpha;
        material->SetColor("_TintColor", tint);
    }
}

void CarEffectController::ProcessWheelEffects(float dt) {
    GroundMaterialManager* registry = GroundMaterialManager::GetInstance();
    if (!Race() || !Race()->isPlaying || !registry) return;
    bool isTireEffectCar = IsTireEffectCar();
    if (!isTireEffectCar && !GameConfig::Instance()->useForceForCalculate) return;
    // Steering of -0.6 gives 0.6, and going straight still gives 0.1. LeavesMark may raise it to
    // 1, which then also holds for this wheel's smoke and the wheels after it.
    float intensity = std::clamp(std::fabs(State().carSteering), 0.1f, 1.0f);
    bool marksFront = EffectSettingModule::instance()->GetEffectState(GameInterfaceEffect::eSkidMark);
    for (WheelIndex index :
         {WheelIndex::backLeft, WheelIndex::backRight, WheelIndex::frontLeft, WheelIndex::frontRight}) {
        bool isRear = index == WheelIndex::backLeft || index == WheelIndex::backRight;
        // Rear wheels are handled in any case, front wheels if the skid mark setting is on.
        WheelCollision* wheel = isRear || marksFront ? carDync->GetWheelCollision(index) : nullptr;
        if (!wheel) continue;
        const WheelCollision::WheelState& touch = wheel->wheelState;
        // Cleared before the ground check, so a wheel that has lost its ground doesn't keep last
        // frame's slip.
        wheel->isSlipping = false;
        if (!touch.groundMat) continue;
        bool isOnWheels = !carDync->IsCarDeadAndFreeze() && !carDync->IsCarRealInAir();
        if (touch.groundMat->skidSetting.skidMarkObject && GameConfig::Instance() &&
            GameConfig::Instance()->enableShowCarSkid && isOnWheels) {
            // Set before LeavesMark and ProcessWheelSmoke, which both read it. Where marks are
            // switched off or the ground has none it stays false, and that also holds back smoke
            // tied to skidding.
            wheel->isSlipping = wheel->MaxSlipValue() > touch.groundMat->skidSetting.minSkidSlip;
            if (LeavesMark(*wheel, intensity) && touch.isOnGround)
                registry->ProcessSkidMark(touch.groundMat, touch.hitPoint, touch.hitPointNormal, intensity, *wheel);
        }
        if (isRear && isTireEffectCar) ProcessWheelSmoke(*wheel, intensity, dt);
    }
}

// Dereferences Race(), so it may be called just after the null check in ProcessWheelEffects.
bool CarEffectController::IsTireEffectCar() const {
    return Race()->raceType == RaceType::eAutoTestGhostRace || carScript->IsLocalCar || carScript->IsRecord();
}

// When forces are used for calculation, the physics system's drift state alone decides, at full
// intensity. Otherwise a ground with a minimum slip of 0 takes marks all the time, and others
// while drifting, or while jumping with a slipping wheel. The wheel must have a ground material.
bool CarEffectController::LeavesMark(const WheelCollision& wheel, float& intensity) const {
    if (GameConfig::Instance()->useForceForCalculate) {
        intensity = 1;
        return carScript->CarPhxBehaviour && carScript->CarPhxBehaviour->CarPhysicSys().IsOnDrifting();
    }
    return wheel.wheelState.groundMat->skidSetting.minSkidSlip == 0 || carDync->IsCarDrifting() ||
           (carDync->DebugData().JumpCalcData.isJumping && wheel.isSlipping);
}

void CarEffectController::ProcessWheelSmoke(WheelCollision& wheel, float intensity, float dt) {
    const WheelCollision::WheelState& touch = wheel.wheelState;
    const GroundMaterial::EnvSetting& env = touch.groundMat->envSetting;
    if (!GameConfig::Instance() || !GameConfig::Instance()->enableShowCarSmoke || !env.smokeEmmitObject) return;
    // Dereferenced unchecked: ProcessWheelEffects returns early when there is no registry.
    GroundMaterialManager& registry = *GroundMaterialManager::GetInstance();
    // Grounds without showSmokeWhenSkidding go straight to ProcessSmoke, whether the car drifts or
    // not.
    if (env.showSmokeWhenSkidding && (!carDync->IsCarDrifting() || !wheel.isSlipping))
        registry.ResetLastSmokeTimeOnGroundMaterialChanged(wheel, touch.groundMat);  // or it makes up for the pause
    else
        registry.ProcessSmoke(touch.groundMat, touch.hitPoint, touch.hitPointNormal, intensity, wheel,
                              carScript->GetCarVelocity(), dt);
}
