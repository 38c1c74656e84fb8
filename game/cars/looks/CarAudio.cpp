#include "game/cars/looks/CarAudio.h"

#include "engine/audio/SoundEmitter.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/core/AudioCommon.h"

using AudioSounds::AudioCommon;

void CarAudioBase::Describe(ClassDescription<CarAudioBase>& about) {
    about.Field("sfxEventEmitter", &CarAudioBase::sfxEventEmitter);
    about.Field("stopCountDown", &CarAudioBase::stopCountDown);
}
void CarEngineAudio::Describe(ClassDescription<CarEngineAudio>& about) {
    about.Base<CarAudioBase>();
    about.Field("idlePitch", &CarEngineAudio::idlePitch);
    about.Field("maxPitch", &CarEngineAudio::maxPitch);
    about.Field("maxTimeLinePos", &CarEngineAudio::maxTimeLinePos);
}
void CarAudio::Describe(ClassDescription<CarAudio>& about) {
    about.Field("engineAudio", &CarAudio::engineAudio);
    about.Field("nitroAudio", &CarAudio::nitroAudio);
    about.Field("turboAudio", &CarAudio::turboAudio);
    about.Field("exhaustAudio", &CarAudio::exhaustAudio);
    about.Field("driftingAudio", &CarAudio::driftingAudio);
    about.Field("impactAudio", &CarAudio::impactAudio);
    about.Field("groundAudio", &CarAudio::groundAudio);
}

void CarAudio::TakeEmitters(const Transform& sounds) {
    auto take = [&](CarAudioBase& slot, const char* name) {
        Ref<SceneObject> found = slot.sfxEventEmitter ? nullptr : sounds.Find(name);
        if (found) slot.sfxEventEmitter = found->GetComponent<SoundEmitter>();
    };
    if (nitroAudio.empty()) nitroAudio.resize(2);
    take(engineAudio, "Engine");
    take(nitroAudio[0], "Nitro1");
    if (nitroAudio.size() > 1) take(nitroAudio[1], "Nitro2");
    take(turboAudio, "Turbo");
    take(exhaustAudio, "Exhaust");
    take(driftingAudio, "Drift");
    take(impactAudio, "Impact");
    take(groundAudio, "Ground");
}

void CarAudioBase::Play(float volume) {
    if (!sfxEventEmitter || pause) return;
    StartSilentOne();
    if (volume >= 0 && sfxEventEmitter->Instance().IsValid()) sfxEventEmitter->Instance().SetVolume(volume);
}

bool CarAudioBase::StartSilentOne() {
    float volume = AudioCommon::SoundVolume();
    if (sfxEventEmitter->IsPlaying() || volume <= 0) return false;
    sfxEventEmitter->Play();
    sfxEventEmitter->Instance().SetVolume(volume);
    return true;
}

void CarAudioBase::Stop() {
    if (sfxEventEmitter) sfxEventEmitter->Stop();
}

void CarAudioBase::SetPause(bool bPause) {
    pause = bPause;
    if (!sfxEventEmitter || !sfxEventEmitter->Instance().IsValid()) return;
    sfxEventEmitter->Instance().SetPaused(bPause);
    if (!bPause) StartSilentOne();
}

void CarAudioBase::Reset() {
    if (sfxEventEmitter) sfxEventEmitter->Stop();
}
