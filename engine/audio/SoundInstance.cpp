/*
 * A handle through which game code steers a voice. Each call first asks whether the voice is still
 * held, and otherwise does nothing or returns a neutral value, so callers needn't check. Changes
 * go into the voice's own fields, and starting also hands the voice to Audio, which then shares
 * it.
 */
#include "engine/audio/SoundInstance.h"

#include "engine/audio/Audio.h"
#include "engine/audio/SoundVoice.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// The mark is on the voice, so other handles to the same voice turn invalid with it.
bool SoundInstance::IsValid() const { return voice && !voice->isReleased; }
std::string SoundInstance::Path() const { return IsValid() ? voice->Event().path : ""; }
int SoundInstance::Length() const { return IsValid() ? int(voice->Event().length * 1000) : 0; }

void SoundInstance::Start() {
    if (!IsValid()) return;
    // Started first, because Audio::Add wants a voice that was started.
    voice->Start();
    Audio::Add(voice);
}
void SoundInstance::StopAtOnce() {
    if (IsValid()) voice->Stop();
}
void SoundInstance::FadeOut() {
    if (IsValid()) voice->FadeOut();
}
// Gives the voice up without stopping it: to end the sound, call FadeOut or StopAtOnce before.
void SoundInstance::Release() {
    if (!IsValid()) return;
    voice->isReleased = true;
    voice.reset();
}
bool SoundInstance::IsPlaying() const { return IsValid() && voice->IsPlaying(); }
void SoundInstance::SetPaused(bool paused) {
    if (!IsValid()) return;
    voice->isPaused = paused;
    if (paused) voice->Silence();
}

float SoundInstance::Volume() const { return IsValid() ? voice->volume : 0; }
void SoundInstance::SetVolume(float volume) {
    if (IsValid()) voice->volume = std::max(volume, 0.0f);
}
float SoundInstance::Pitch() const { return IsValid() ? voice->pitch : 1; }
void SoundInstance::SetPitch(float pitch) {
    // Stays above 0, at most 8 times the speed.
    if (IsValid()) voice->pitch = std::clamp(pitch, 0.01f, 8.0f);
}
float SoundInstance::Parameter(const std::string& name) const { return IsValid() ? voice->Parameter(name) : 0; }
void SoundInstance::SetParameter(const std::string& name, float value) {
    if (IsValid()) voice->SetParameter(name, value);
}
int SoundInstance::TimelinePosition() const { return IsValid() ? int(voice->Position() * 1000) : 0; }
void SoundInstance::SetTimelinePosition(int milliseconds) {
    // Milliseconds outside, seconds in the voice: 1500 becomes 1.5.
    if (IsValid()) voice->SetPosition(milliseconds / 1000.0f);
}

void SoundInstance::AttachTo(SceneObject& object) {
    if (!IsValid()) return;
    voice->follows = &object;
    // Taken at once, so that the voice has a place before anything follows the object.
    voice->place = object.Place().Position();
}
void SoundInstance::Detach() {
    // The voice keeps the place it had last.
    if (IsValid()) voice->follows = nullptr;
}
void SoundInstance::SetPosition(Vector3 position) {
    if (!IsValid()) return;
    // A fixed place ends the following, which could otherwise overwrite it.
    voice->follows = nullptr;
    voice->place = position;
}

}  // namespace engine
