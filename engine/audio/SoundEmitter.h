#pragma once

#include <string>

#include "engine/audio/SoundInstance.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Component.h"

namespace engine {

/// Plays one event from where its object is.
class SoundEmitter final : public Component {
public:
    static void Describe(ClassDescription<SoundEmitter>& about);

    std::string eventPath;  ///< a new path takes effect at the next start
    bool isPlayedOnStart = false;
    OrderedMap<std::string, float> parameters;  ///< set at each start: one event, many characters

    void Play();  ///< a playing one starts again
    void Stop();  ///< fades out as the event says
    bool IsPlaying() const { return instance.IsPlaying(); }
    void SetParameter(const std::string& name, float value);
    void SetVolume(float newVolume);  ///< also for later starts
    const std::string& EventPath() const { return eventPath; }
    void SetEventPath(std::string path) { eventPath = std::move(path); }
    /// Invalid before the first start and after a stop.
    SoundInstance& Instance() { return instance; }

    void OnStart() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    SoundInstance instance;
    float volume = 1;
};

/// On whatever the player hears through, when that is not the main camera; the one enabled last counts.
class SoundListener final : public Component {
public:
    static void Describe(ClassDescription<SoundListener>& about);
    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace engine
