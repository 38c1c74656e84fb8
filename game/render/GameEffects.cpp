#include "game/render/GameEffects.h"

#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"

GameEffectBase::GameEffectBase(std::string key, int value) : key(std::move(key)) { Preferences::SetInt(this->key, value); }

int GameEffectBase::CurrentStateValue() const { return Preferences::GetInt(key); }

void GameEffectBase::ChangeState(int value) {
    if (value != CurrentStateValue()) {
        if (value == 1) EnAble();
        if (value == 0) DisEnable();
    }
    Preferences::SetInt(key, value);
}

void MotionBlurEffect::EnAble() {}
void MotionBlurEffect::DisEnable() {}
void RrearviewMirrorEffect::EnAble() {}
void RrearviewMirrorEffect::DisEnable() {}
void LowNoneEffect::EnAble() {}
void LowNoneEffect::DisEnable() {}
void WeatherEffect::EnAble() {}
void WeatherEffect::DisEnable() {}
void SecondNitrogenEffect::EnAble() {}
void ColorGradingEffect::EnAble() {}
void ColorGradingEffect::DisEnable() {}

void SoftParticlesEffect::EnAble() { Graphics::Quality().softParticles = true; }
void SoftParticlesEffect::DisEnable() { Graphics::Quality().softParticles = false; }

void GaragePostFXEffect::ChangeState(int value) { SetGaragePostFXEnable(value > 0); }

void GaragePostFXEffect::SetGaragePostFXEnable(bool b) { Preferences::SetInt("DEFAULT_GARAGE_POST_FX", b); }
