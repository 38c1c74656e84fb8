/*
 * Lets a scene object play one event, and lets another be the place that sound is heard from. The
 * emitter keeps its instance between starts and makes a new one only when the path has changed or
 * a stop has given the old one up. Volume and parameters are kept here, so they can be set again
 * on a new instance.
 */
#include "engine/audio/SoundEmitter.h"

#include "engine/audio/Audio.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"

namespace engine {

void SoundEmitter::Describe(ClassDescription<SoundEmitter>& about) {
    about.ForScripts();
    about.Field("eventPath", &SoundEmitter::eventPath);
    about.Field("isPlayedOnStart", &SoundEmitter::isPlayedOnStart);
    about.Field("parameters", &SoundEmitter::parameters);
    about.Operation("Play", &SoundEmitter::Play);
    about.Operation("Stop", &SoundEmitter::Stop);
    about.Operation("IsPlaying", &SoundEmitter::IsPlaying);
    about.Operation("SetParameter", &SoundEmitter::SetParameter);
    about.Operation("SetVolume", &SoundEmitter::SetVolume);
}

void SoundEmitter::Play() {
    if (eventPath.empty()) return;
    // After Stop the path is empty, so this also holds for the same event.
    if (instance.Path() != eventPath) {
        // In this order: a released instance ignores FadeOut.
        instance.FadeOut();
        instance.Release();
        instance = Audio::Create(eventPath);
        instance.AttachTo(Owner());
        instance.SetVolume(volume);
    }
    // At each start, so these values replace what SetParameter changed in between.
    for (auto& [name, value] : parameters) instance.SetParameter(name, value);
    instance.Start();
}

/// What fades out is nobody's any more: the next start doesn't wait for its end.
void SoundEmitter::Stop() {
    instance.FadeOut();
    instance.Release();
}

void SoundEmitter::SetParameter(const std::string& name, float value) { instance.SetParameter(name, value); }

void SoundEmitter::SetVolume(float newVolume) {
    volume = newVolume;
    instance.SetVolume(volume);
}

void SoundEmitter::OnStart() {
    if (isPlayedOnStart) Play();
}

void SoundEmitter::OnDisabled() { Stop(); }

void SoundEmitter::OnDestroyed() { instance.Release(); }

void SoundListener::Describe(ClassDescription<SoundListener>&) {}
void SoundListener::OnEnabled() { Audio::SetListener(&Place()); }
void SoundListener::OnDisabled() {
    // The last other one found that is running takes over; with none, null hands hearing back to
    // the main camera.
    Transform* next = nullptr;
    for (auto& other : SceneObject::FindAll<SoundListener>())
        if (other.Get() != this && other->IsRunning()) next = &other->Place();
    Audio::SetListener(next);
}

}  // namespace engine
