#include "game/render/GameEffects.h"

#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "game/hud/SingleRaceView.h"
#include "game/hud/SingleRaceView.h"

GameEffectBase::GameEffectBase(std::string key, int value) : key(std::move(key)) { Preferences::SetInt(this->key, value); }

int GameEffectBase::CurrentStateValue() const { return Preferences::GetInt(key); }

void GameEffectBase::ChangeState(int value) {
    if (value != CurrentStateValue()) {
        if (value == 1) EnAble();
        if (value == 0) DisEnable();
    }
    Preferences::SetInt(key, value);
}

static void TellRaceView(void (SingleRaceView::*control)(bool), bool isOn) {
    if (Ref<SingleRaceView> view = SingleRaceView::Instance()) ((*view).*control)(isOn);
}

// Without a race view there is nothing to switch: it reads the states when it appears.

static void Tell(void (SingleRaceView::*control)(bool), bool isOn) {
    if (Ref<SingleRaceView> view = SingleRaceView::Instance()) (view.Get()->*control)(isOn);
}

void MotionBlurEffect::EnAble() { Tell(&SingleRaceView::ControlMotionBlur, true); }
void MotionBlurEffect::DisEnable() { Tell(&SingleRaceView::ControlMotionBlur, false); }
void RrearviewMirrorEffect::EnAble() { Tell(&SingleRaceView::ControlRearviewMirror, true); }
void RrearviewMirrorEffect::DisEnable() { Tell(&SingleRaceView::ControlRearviewMirror, false); }
void LowNoneEffect::EnAble() { Tell(&SingleRaceView::ControlLowNone, true); }
void LowNoneEffect::DisEnable() { Tell(&SingleRaceView::ControlLowNone, false); }
void WeatherEffect::EnAble() { Tell(&SingleRaceView::ControlWeather, true); }
void WeatherEffect::DisEnable() { Tell(&SingleRaceView::ControlWeather, false); }
void SecondNitrogenEffect::EnAble() { Tell(&SingleRaceView::ControlSecondNitrogen, false); }
void ColorGradingEffect::EnAble() { Tell(&SingleRaceView::ControlColorGrading, true); }
void ColorGradingEffect::DisEnable() { Tell(&SingleRaceView::ControlColorGrading, false); }

void SoftParticlesEffect::EnAble() {
    Graphics::Quality().softParticles = true;
    Tell(&SingleRaceView::ControlSoftParticles, true);
}
void SoftParticlesEffect::DisEnable() {
    Graphics::Quality().softParticles = false;
    Tell(&SingleRaceView::ControlSoftParticles, false);
}

void GaragePostFXEffect::ChangeState(int value) { SetGaragePostFXEnable(value > 0); }

void GaragePostFXEffect::SetGaragePostFXEnable(bool b) { Preferences::SetInt("DEFAULT_GARAGE_POST_FX", b); }
