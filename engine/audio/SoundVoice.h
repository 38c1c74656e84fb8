#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/audio/SoundBank.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"

namespace engine {

class SceneObject;

/// The state behind a SoundInstance. Its clock runs whether or not anybody can hear it; only with an open device does
/// it drive layers and parameters.
class SoundVoice {
public:
    explicit SoundVoice(std::shared_ptr<const SoundEvent> event);
    ~SoundVoice() { Silence(); }

    const SoundEvent& Event() const { return *event; }
    bool IsPlaying() const { return isPlaying; }
    void Start();
    bool IsEndless() const;
    void Stop();
    void FadeOut();

    float Parameter(const std::string& name) const;
    void SetParameter(const std::string& name, float value);
    float Position() const { return position; }
    void SetPosition(float seconds);

    void Advance(float seconds);
    void Silence();  ///< gives its places in the device back; they are taken again at the next step

    float volume = 1, pitch = 1;
    bool isPaused = false, isReleased = false;
    Ref<SceneObject> follows;
    Vector3 place;

private:
    struct Layer {
        bool isOn = false;
        float start = 0;  ///< where on the time line it began
        float fade = 0;   ///< 0 .. 1, towards isOn
        unsigned source = 0;
    };
    struct ParameterState {
        float value = 0;  ///< as set, or as computed
        float last = 0;   ///< of the one that it follows
    };
    void ChooseLayers();
    void MoveParameters(float seconds);
    void Sound(float seconds);
    float Bend(const std::vector<SoundResponse>& responses) const;
    float Value(const std::string& parameter) const;

    std::shared_ptr<const SoundEvent> event;
    std::vector<Layer> layers;
    std::vector<ParameterState> parameters;  ///< in the order of the event's
    bool isPlaying = false, isChanged = false, isFresh = false;
    float position = 0, end = 0;  ///< s on the time line; a loop has no end
    float late = 0;               ///< s of the frame in which it began: they passed before anybody heard it
    float fadeLeft = -1;          ///< s until it stops; below 0: not fading
    Vector3 lastPlace;
    float variety;  ///< 0 .. 1: six cars with one engine sound must not sound as one
};

}  // namespace engine
