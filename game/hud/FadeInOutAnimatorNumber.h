#pragma once

#include <memory>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class Image;
class Sprite;
}  // namespace engine

/// Counts down on an image: each second shows the next number and lets it fade. It runs on real time, and whoever has
/// one calls Update each frame.
class FadeInOutAnimatorNumber {
public:
    using TimeOut = Delegate<>;
    /// `numbers`: element k shows k + 1.
    FadeInOutAnimatorNumber(Image& imageCountdown, std::vector<std::shared_ptr<Sprite>> numbers);

    float FadeTime() const { return fadeTime; }
    void SetFadeTime(float seconds) { fadeTime = seconds; }
    void SetTimeOutCallBack(TimeOut callback) { timeout = std::move(callback); }  ///< called once, at the end
    void Play();
    void Stop();
    void Update();
    bool IsPlaying() const { return isPlaying; }

private:
    Ref<Image> txtCountDown;
    std::vector<std::shared_ptr<Sprite>> m_imagesCountdown;
    float fadeTime = 0;    ///< s
    double startTime = 0;  ///< real time, s
    bool isPlaying = false;
    TimeOut timeout;
};
