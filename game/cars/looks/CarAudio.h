// The sounds of one car, as its template sets them up.
#pragma once

#include <memory>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class SoundEmitter;
}

class CarAudioBase {
public:
    static void Describe(ClassDescription<CarAudioBase>& about);

    void Play(float volume = -1);  ///< does nothing while paused; a negative volume keeps the present one
    void Stop();
    void Reset();           ///< it fades out
    bool StartSilentOne();  ///< at the player's volume; false when it plays already or sounds are off
    bool Pause() const { return pause; }
    void SetPause(bool bPause);

    Ref<SoundEmitter> sfxEventEmitter;
    float stopCountDown = 0;  ///< s that the ground's sound outlasts the ground

private:
    bool pause = false;
};

struct CarEngineAudio : CarAudioBase {
    static void Describe(ClassDescription<CarEngineAudio>& about);
    float idlePitch = 0.25f, maxPitch = 1.5f;  ///< standing, and at top speed
    int maxTimeLinePos = -1;                   ///< ms of the event, once it has started
};

struct CarAudio {
    static void Describe(ClassDescription<CarAudio>& about);
    /// Slots that are not set up take the emitter of their name: "Engine", "Nitro1", "Nitro2", "Turbo", "Exhaust",
    /// "Drift", "Impact" and "Ground".
    void TakeEmitters(const Transform& sounds);

    CarEngineAudio engineAudio;
    std::vector<CarAudioBase> nitroAudio;  ///< one per nitro level
    CarAudioBase turboAudio, exhaustAudio;
    CarAudioBase driftingAudio, impactAudio, groundAudio;  ///< their events come from the ground
};
