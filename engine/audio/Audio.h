// Sound events by path ("event:/..."), from banks. Without a sound card everything behaves the same and stays silent.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/audio/SoundInstance.h"
#include "engine/base/Math.h"

namespace engine {

class Transform;

class Audio {
public:
    // banks: see engine/audio/README.md for their text
    /// With samples: all its sounds are made ready now, in the background; else each one when it is first heard.
    static bool LoadBank(const std::string& name, const std::string& bytes, bool withSamples);
    static void PrepareBank(const std::string& name);  ///< its samples, when it was loaded without them
    static void UnloadBank(const std::string& name);   ///< its events stop; an unknown one does nothing
    static bool HasBank(const std::string& name);
    static bool IsShuttingDown();

    // events; an unknown path gives one log line and silence
    static bool HasEvent(const std::string& path);
    static SoundInstance Create(const std::string& path);
    static void PlayOnce(const std::string& path, float volume = 1);
    static void PlayOnceAt(const std::string& path, Vector3 position, float volume = 1);

    /// Where the sound is heard from; null: from the main camera. Without either, everything sounds close by.
    static void SetListener(const Transform* listener);
    static bool HasListener();

    // hearing what is played: frames run inside are mixed into a buffer, also where sound is off
    static constexpr int sampleRate = 44100;
    static void BeginCapture();
    static std::vector<float> EndCapture();  ///< left and right in turn

    // for the frame loop
    static void Start(bool isSilent);
    static void Advance();
    static void Stop();
    static void Add(const std::shared_ptr<SoundVoice>& voice);  ///< one that was started
};

}  // namespace engine
