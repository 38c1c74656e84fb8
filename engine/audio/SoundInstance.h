// One playing, or playable, sound event.
#pragma once

#include <memory>
#include <string>

#include "engine/base/Math.h"

namespace engine {

class SceneObject;
class SoundVoice;
template <class>
class ClassDescription;

/// A handle to an event made by Audio::Create. Copies name the same sound. An invalid one (never made, unknown event,
/// released, its bank unloaded) answers every call and does nothing.
class SoundInstance {
public:
    static void Describe(ClassDescription<SoundInstance>& about);

    SoundInstance() = default;
    explicit SoundInstance(std::shared_ptr<SoundVoice> voice) : voice(std::move(voice)) {}

    bool IsValid() const;
    std::string Path() const;  ///< of its event, "" when invalid
    int Length() const;        ///< ms of the whole event, one round for a loop

    void Start();  ///< a playing one starts again from the beginning
    void StopAtOnce();
    void FadeOut();
    void Release();          ///< plays on to its end unless it was stopped, but nobody can reach it any more
    bool IsPlaying() const;  ///< true while paused or fading out
    void SetPaused(bool paused);

    float Volume() const;
    void SetVolume(float volume);
    float Pitch() const;
    void SetPitch(float pitch);  ///< 2 is an octave higher and twice as fast
    float Parameter(const std::string& name) const;
    void SetParameter(const std::string& name, float value);  ///< one that the event doesn't know changes nothing
    int TimelinePosition() const;                             ///< ms since the start, at pitch 1
    void SetTimelinePosition(int milliseconds);

    void AttachTo(SceneObject& object);  ///< moves with it; stays at the last place when it is gone
    void Detach();
    void SetPosition(Vector3 position);

private:
    std::shared_ptr<SoundVoice> voice;
};

}  // namespace engine
