#include "game/render/GameEffects.h"

#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "engine/scene/SceneObject.h"
#include "game/hud/SingleRaceView.h"
#include "game/render/BloomEffect.h"

GameEffectBase::GameEffectBase(std::string key, int value) : key(std::move(key)) {
    Preferences::SetInt(this->key, value);
}

int GameEffectBase::CurrentStateValue() const { return Preferences::GetInt(key); }

void GameEffectBase::ChangeState(int value) {
    if (value != CurrentStateValue()) {
        if (value == 1) EnAble();
        if (value == 0) DisEnable();
    }
    Preferences::SetInt(key, value);
}

/// Without a race view there is nothing to switch: it reads the states when it appears.
static void TellRaceView(void (SingleRaceView::*control)(bool), bool isOn) {
    if (Ref<SingleRaceView> view = SingleRaceView::Instance()) ((*view).*control)(isOn);
}

void MotionBlurEffect::EnAble() { TellRaceView(&SingleRaceView::ControlMotionBlur, true); }
void MotionBlurEffect::DisEnable() { TellRaceView(&SingleRaceView::ControlMotionBlur, false); }
void RrearviewMirrorEffect::EnAble() { TellRaceView(&SingleRaceView::ControlRearviewMirror, true); }
void RrearviewMirrorEffect::DisEnable() { TellRaceView(&SingleRaceView::ControlRearviewMirror, false); }
void LowNoneEffect::EnAble() { TellRaceView(&SingleRaceView::ControlLowNone, true); }
void LowNoneEffect::DisEnable() { TellRaceView(&SingleRaceView::ControlLowNone, false); }
void WeatherEffect::EnAble() { TellRaceView(&SingleRaceView::ControlWeather, true); }
void WeatherEffect::DisEnable() { TellRaceView(&SingleRaceView::ControlWeather, false); }
void SecondNitrogenEffect::EnAble() { TellRaceView(&SingleRaceView::ControlSecondNitrogen, false); }
void ColorGradingEffect::EnAble() { TellRaceView(&SingleRaceView::ControlColorGrading, true); }
void ColorGradingEffect::DisEnable() { TellRaceView(&SingleRaceView::ControlColorGrading, false); }

void SoftParticlesEffect::EnAble() {
    Graphics::Quality().softParticles = true;
    TellRaceView(&SingleRaceView::ControlSoftParticles, true);
}
void SoftParticlesEffect::DisEnable() {
    Graphics::Quality().softParticles = false;
    TellRaceView(&SingleRaceView::ControlSoftParticles, false);
}

void GaragePostFXEffect::ChangeState(int value) { SetGaragePostFXEnable(value > 0); }

void GaragePostFXEffect::SetGaragePostFXEnable(bool b) {
    Preferences::SetInt("DEFAULT_GARAGE_POST_FX", b);
    if (Ref<BloomEffect> glow = SceneObject::FindAny<BloomEffect>()) glow->SetEnabled(b);
}
