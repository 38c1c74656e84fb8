#include "game/hud/FadeInOutAnimatorNumber.h"

#include <algorithm>
#include <cmath>

#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "engine/ui/Image.h"

FadeInOutAnimatorNumber::FadeInOutAnimatorNumber(Image& imageCountdown, std::vector<std::shared_ptr<Sprite>> numbers)
    : txtCountDown(&imageCountdown), m_imagesCountdown(std::move(numbers)) {}

void FadeInOutAnimatorNumber::Play() {
    startTime = Time::RealTime();
    if (txtCountDown) txtCountDown->Owner().SetActive(true);
    isPlaying = true;
    Update();
}

void FadeInOutAnimatorNumber::Stop() {
    isPlaying = false;
    if (txtCountDown) txtCountDown->Owner().SetActive(false);
    TimeOut callback = std::exchange(timeout, {});
    callback();
}

void FadeInOutAnimatorNumber::Update() {
    if (!isPlaying) return;
    float elapsed = float(Time::RealTime() - startTime);
    if (txtCountDown) {
        txtCountDown->SetAlpha(1 - elapsed + std::floor(elapsed));
        int number = int(std::ceil(fadeTime - elapsed)), count = int(m_imagesCountdown.size());
        if (count > 0) txtCountDown->SetSprite(m_imagesCountdown[std::clamp(number, 1, count) - 1]);
    }
    if (elapsed > fadeTime) Stop();
}
