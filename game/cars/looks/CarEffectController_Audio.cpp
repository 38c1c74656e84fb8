// The sounds of a car.
#include "engine/audio/SoundEmitter.h"
#include "engine/base/Text.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarEffectController.h"
#include "game/cars/looks/GroundMaterialManager.h"
#include "game/core/AudioCommon.h"
#include "game/core/ProfileTool.h"
#include "game/physics/CarDataDefine.h"

using AudioSounds::AudioCommon;

namespace {

// Plays and steers the sounds of one car through the slots of carAudio. Nitro, turbo and impacts
// are started by events, while ProcessAudioFrameUpdate looks after engine, ground and drift in
// each frame. It stores the ground below the car in mGroundMat and takes the rolling and skidding
// sounds from it. Impacts swap the event of their one slot by surface, and fall back on
// ownImpactSound, which Init must have read before the first hit.
constexpr float nitroOn = 0.8f, nitroOff = 1.7f;  ///< what the nitro events' parameter selects
constexpr float groundSoundLasts = 0.5f;          ///< s after the ground that makes it
constexpr float pitchRangeTime = 0.8f;            ///< s from idle to top pitch at the fastest
constexpr float loopShare = 0.9f;                 ///< of the engine's event; then it jumps back

/// A playing emitter keeps its event; a new path counts from the next start.
void SetEvent(CarAudioBase& slot, const std::string& path) {
    if (slot.sfxEventEmitter->EventPath() != path) slot.sfxEventEmitter->SetEventPath(path);
}

}  // namespace

void CarEffectController::ResetAllAudio() {
    for (CarAudioBase* slot :
         std::initializer_list<CarAudioBase*>{&carAudio.engineAudio, &carAudio.driftingAudio, &carAudio.exhaustAudio,
                                              &carAudio.groundAudio, &carAudio.impactAudio, &carAudio.turboAudio})
        slot->Reset();
    for (CarAudioBase& slot : carAudio.nitroAudio) slot.Reset();
}

void CarEffectController::StopAllNitroAudio() {
    for (CarAudioBase& slot : carAudio.nitroAudio) slot.Stop();
}

void CarEffectController::SetAudioPause(bool bPause) {
    for (CarAudioBase* slot : std::initializer_list<CarAudioBase*>{&carAudio.engineAudio, &carAudio.driftingAudio,
                                                                   &carAudio.impactAudio, &carAudio.turboAudio})
        slot->SetPause(bPause);
    for (CarAudioBase& slot : carAudio.nitroAudio) slot.SetPause(bPause);
}

void CarEffectController::OnSwitchNitorAudio(bool bPlay, int nitrogenLevel) {
    int level = std::max(0, nitrogenLevel);
    // A level without a slot or emitter leaves before StopAllNitroAudio, so whatever sounds now
    // goes on.
    if (level >= int(carAudio.nitroAudio.size()) || !carAudio.nitroAudio[level].sfxEventEmitter) return;
    // Silences all levels, so that a change from level 1 to 2 doesn't leave both sounding.
    StopAllNitroAudio();
    CarAudioBase& slot = carAudio.nitroAudio[level];
    slot.Play();
    // Lighting and going out share one event, and the parameter selects between them. Level 0 sets
    // Common_Nitro01_Select to 0.8 when lit and to 1.7 when it ends.
    slot.sfxEventEmitter->SetParameter("Common_Nitro0" + ToText(level + 1) + "_Select", bPlay ? nitroOn : nitroOff);
}

void CarEffectController::OnSwitchTurboAudio(bool) { carAudio.turboAudio.Play(); }

void CarEffectController::ProcessAudioFrameUpdate() {
    ProfileSample sample("CarEffectController.ProcessAudioFrameUpdate");
    const CarStateData& state = State();
    // The ratio is 0 while the top speed is not positive, which avoids a division by zero; 90 of
    // 180 km/h gives 0.5.
    if (carAudio.engineAudio.sfxEventEmitter && !carAudio.engineAudio.Pause())
        ProcessContinuousAudioPitch(carAudio.engineAudio,
                                    state.carTopSpeedKMH > 0 ? Clamp01(state.speedKMH / state.carTopSpeedKMH) : 0);
    // May be null; the ground and drift parts below check it before use.
    mGroundMat = carScript->CurrentGroundMaterial();

    if (CarAudioBase& ground = carAudio.groundAudio; ground.sfxEventEmitter) {
        bool isRolling = state.speedKMH > 5;
        if (isRolling && mGroundMat && AudioCommon::IsValidEvent(mGroundMat->soundSetting.runningSound)) {
            SetEvent(ground, mGroundMat->soundSetting.runningSound);
            ground.Play();
            // Refilled in each frame that rolls on a sounding ground, so short gaps don't cut the
            // loop. Afterwards, with frames of 0.2 s, it runs 0.3, 0.1, -0.1 and stops in the
            // third.
            ground.stopCountDown = groundSoundLasts;
        } else if (ground.stopCountDown > 0 && ground.sfxEventEmitter->IsPlaying()) {
            ground.stopCountDown -= Time::FrameTime();
            if (ground.stopCountDown < 0) ground.Stop();
        }
    }
    if (CarAudioBase& drift = carAudio.driftingAudio; drift.sfxEventEmitter) {
        if (state.isCarDrifting && mGroundMat && AudioCommon::IsValidEvent(mGroundMat->skidSetting.skidMarkSound)) {
            SetEvent(drift, mGroundMat->skidSetting.skidMarkSound);
            drift.Play();
        } else if (drift.sfxEventEmitter->IsPlaying()) {
            // Skidding ends at once, without the delay that rolling has.
            drift.Stop();
        }
    }
}

void CarEffectController::ProcessContinuousAudioPitch(CarEngineAudio& engine, float ratio) {
    SoundInstance& sound = engine.sfxEventEmitter->Instance();
    if (sound.IsValid()) {
        // The top speed changes at once with drift, steering and turbo; an engine takes its time.
        float range = engine.maxPitch - engine.idlePitch, target = engine.idlePitch + range * ratio;
        // Limits the change so that the whole range takes 0.8 s. From idle 1 to top 1.8 that is 1
        // per second, or 0.02 in a frame of 0.02 s. The absolute value keeps the step positive if
        // the top pitch is below idle.
        sound.SetPitch(MoveTowards(sound.Pitch(), target, std::fabs(range) / pitchRangeTime * Time::FrameTime()));
        sound.SetVolume(AudioCommon::EngineVolume());
        sound.SetParameter("speed", State().speedKMH);
        // Jumps back before the event can end. With a length of 10000, position 9000 goes to 1000
        // and 9600 to 400, so it lands within the first tenth. A position past the length goes to
        // 0, and an unknown length of 0 turns the jump off.
        int position = sound.TimelinePosition();
        if (engine.maxTimeLinePos > 0 && float(position) >= loopShare * float(engine.maxTimeLinePos))
            sound.SetTimelinePosition(std::max(engine.maxTimeLinePos - position, 0));
    }
    // Outside the validity check, so an engine without a valid instance gets here too. The length
    // is read again on a start, because the jump above depends on it.
    if (engine.StartSilentOne()) engine.maxTimeLinePos = engine.sfxEventEmitter->Instance().Length();
}

/// Each kind of ground sounds its own way; walls and cars are no ground, and sound as the car's template says.
void CarEffectController::PlayImpactSound(const SurfaceMaterial* material) {
    CarAudioBase& slot = carAudio.impactAudio;
    if (!slot.sfxEventEmitter) return;
    GroundMaterialManager* registry = GroundMaterialManager::GetInstance();
    // Null without a registry, which leads to the template's sound.
    const GroundMaterial* kind = registry ? registry->GetGroundMaterial(material) : nullptr;
    const std::string& sound = kind ? kind->soundSetting.impactSound : ownImpactSound;
    // If the chosen sound is no valid event, the slot keeps its present path and plays that.
    if (AudioCommon::IsValidEvent(sound) && slot.sfxEventEmitter->EventPath() != sound) {
        // A playing emitter would hold on to its old event, so it has to stop before the new path
        // can be heard.
        if (slot.sfxEventEmitter->IsPlaying()) slot.Stop();
        slot.sfxEventEmitter->SetEventPath(sound);
    }
    slot.Play();
}
