#include "game/render/GameEffects.h"

#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "engine/scene/SceneObject.h"
#include "game/render/BloomEffect.h"

GameEffectBase::GameEffectBase(GameInterfaceEffect effect, std::string key, int value)
    : effect(effect), key(std::move(key)) {
    Preferences::SetInt(this->key, value);
}

int GameEffectBase::CurrentStateValue() const { return Preferences::GetInt(key); }

void GameEffectBase::ChangeState(int value) {
    bool isNews = value != CurrentStateValue();
    Preferences::SetInt(key, value);  // first: what is switched on looks whether it is wanted
    if (isNews && value == 1) EnAble();
    if (isNews && value == 0) DisEnable();
}

void SoftParticlesEffect::EnAble() {
    Graphics::Quality().softParticles = true;
    GameEffectBase::EnAble();
}
void SoftParticlesEffect::DisEnable() {
    Graphics::Quality().softParticles = false;
    GameEffectBase::DisEnable();
}

void GaragePostFXEffect::ChangeState(int value) { SetGaragePostFXEnable(value > 0); }

void GaragePostFXEffect::SetGaragePostFXEnable(bool b) {
    Preferences::SetInt("DEFAULT_GARAGE_POST_FX", b);
    if (Ref<BloomEffect> glow = SceneObject::FindAny<BloomEffect>()) glow->SetEnabled(b);
}
