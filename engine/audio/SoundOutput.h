// The device: plays samples with volume, pitch and place. Closed, it plays nothing and costs nothing.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

struct Sound;

class SoundOutput {
public:
    static void OpenDevice();  ///< stays closed, with one log line, when there is none
    static void OpenBuffer();  ///< what is played goes into a buffer instead
    static void Close();
    static bool IsOpen();

    /// 0 when it cannot be heard now: no samples yet, or no free voice.
    static unsigned Play(const std::shared_ptr<Sound>& sound, float fromSeconds);
    static void Set(unsigned source, float volume, float pitch);
    static void Place(unsigned source, Vector3 position, Vector3 velocity, float near, float far);
    static void Release(unsigned source);
    static void SetListener(Vector3 position, Quaternion rotation, Vector3 velocity);
    static void BeginFrame();  ///< takes back what was released in the last one

    static void MakeReady(const std::shared_ptr<Sound>& sound);  ///< in the background
    static std::vector<float> Mix(size_t frames);                ///< from the buffer: left and right in turn
};

}  // namespace engine
