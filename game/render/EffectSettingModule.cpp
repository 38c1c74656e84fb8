#include "game/render/EffectSettingModule.h"

#include "engine/classes/Describe.h"
#include "engine/platform/Preferences.h"
#include "game/render/FrameManager.h"
#include "game/render/GameEffects.h"

namespace {

constexpr const char* PICTURE_CONFIGURATION = "DEFAULT_PICTURECONFIGURATION";
constexpr const char* LANDING_GAME_NUM = "DEFAULT_LANDINGGAMENUM";

struct EffectEntry {
    GameInterfaceEffect effect;
    const char* name;
    std::unique_ptr<GameEffectBase> (*make)(int state);
};
template <class Effect>
std::unique_ptr<GameEffectBase> Make(int state) {
    return std::make_unique<Effect>(state);
}

const EffectEntry effects[] = {
    {GameInterfaceEffect::eMotionBlur, "eMotionBlur", Make<MotionBlurEffect>},
    {GameInterfaceEffect::eRearviewMirror, "eRearviewMirror", Make<RrearviewMirrorEffect>},
    {GameInterfaceEffect::eLowNone, "eLowNone", Make<LowNoneEffect>},
    {GameInterfaceEffect::eWeather, "eWeather", Make<WeatherEffect>},
    {GameInterfaceEffect::eSecondNitrogen, "eSecondNitrogen", Make<SecondNitrogenEffect>},
    {GameInterfaceEffect::eColorGrading, "eColorGrading", Make<ColorGradingEffect>},
    {GameInterfaceEffect::eDepthOfFieldDeprecated, "eDepthOfFieldDeprecated", Make<DepthOfFieldDeprecatedEffect>},
    {GameInterfaceEffect::eSoftParticles, "eSoftParticles", Make<SoftParticlesEffect>},
    {GameInterfaceEffect::eSkidMark, "eSkidMark", Make<SkidMarkEffect>},
    {GameInterfaceEffect::eGaragePostFX, "eGaragePostFX", Make<GaragePostFXEffect>},
};

std::string NameOf(GameInterfaceEffect effect) {
    for (auto& entry : effects)
        if (entry.effect == effect) return entry.name;
    return std::to_string(int(effect));
}

}  // namespace

void EffectSettingModule::Describe(ClassDescription<EffectSettingModule>& about) {
    about.ForScripts();
    about.StaticProperty("instance", &EffectSettingModule::instance);
    about.StaticProperty("CurrentPictureConfiguration", &EffectSettingModule::CurrentPictureConfiguration,
                         &EffectSettingModule::SetCurrentPictureConfiguration);
    about.Operation("SetPictureConfiguration", &EffectSettingModule::SetPictureConfiguration);
    about.StaticOperation("GetPictureConfigurationToIdx", &EffectSettingModule::GetPictureConfigurationToIdx);
    about.Operation("ApplyEffectsOnClose", &EffectSettingModule::ApplyEffectsOnClose);
    about.Operation("GetEffectState", &EffectSettingModule::GetEffectState);
    about.Operation("GetCurrentPlaceEffectNameString", &EffectSettingModule::GetCurrentPlaceEffectNameString);
}

void EffectSettingModule::InitModule() {
    GameInterfaceStateDic.Clear();
    for (auto& entry : effects) GameInterfaceStateDic.Add(entry.effect, entry.make(GetEffectIntState(entry.effect)));
    FrameManager::instance()->Init();
    PictureDefaultSetting();
}

void EffectSettingModule::PictureDefaultSetting() {
    int landings = Preferences::GetInt(LANDING_GAME_NUM);
    if (landings > 2) return;
    if (landings == 0) {
        SetCurrentPictureConfiguration(HighMiddleLowPlace::eLowPlace);
        Log::Info("第一次登陆游戏.默认低配置");
    } else if (landings == 1) {
        Log::Info("第二次登陆游戏,读取帧率来设置配置");
    }
    Preferences::SetInt(LANDING_GAME_NUM, landings + 1);
}

// --- the quality ----------------------------------------------------------------------------------------------------

HighMiddleLowPlace EffectSettingModule::CurrentPictureConfiguration() {
    switch (Preferences::GetInt(PICTURE_CONFIGURATION)) {
        case 0: currentPictureConfiguration = HighMiddleLowPlace::eLowPlace; break;
        case 1: currentPictureConfiguration = HighMiddleLowPlace::eMiddlePlace; break;
        case 2: currentPictureConfiguration = HighMiddleLowPlace::eHighPlace; break;
    }
    return currentPictureConfiguration;
}

void EffectSettingModule::SetCurrentPictureConfiguration(HighMiddleLowPlace value) {
    currentPictureConfiguration = value;
    bool isKnown = value == HighMiddleLowPlace::eLowPlace || value == HighMiddleLowPlace::eMiddlePlace ||
                   value == HighMiddleLowPlace::eHighPlace;
    if (!isKnown) Log::Error("你传递的画质枚举数值是:" + std::to_string(int(value)) + "不在范围内");
    Preferences::SetInt(PICTURE_CONFIGURATION, GetPictureConfigurationToIdx(value));
}

void EffectSettingModule::SetPictureConfiguration(int value) {
    if (value < 0 || value > 2)
        Log::Error("当前传递的画质数值:" + std::to_string(value) + "超出现在的范围0-2,为了正常,超出后默认设置低配置");
    SetCurrentPictureConfiguration(value == 2   ? HighMiddleLowPlace::eHighPlace
                                   : value == 1 ? HighMiddleLowPlace::eMiddlePlace
                                                : HighMiddleLowPlace::eLowPlace);
}

int EffectSettingModule::GetPictureConfigurationToIdx(HighMiddleLowPlace _enumValue) {
    return _enumValue == HighMiddleLowPlace::eHighPlace ? 2 : _enumValue == HighMiddleLowPlace::eMiddlePlace ? 1 : 0;
}

void EffectSettingModule::ApplyEffectsOnClose() {
    for (auto& [effect, control] : GameInterfaceStateDic) control->ChangeState(GetEffectIntState(effect));
}

// --- single effects -------------------------------------------------------------------------------------------------

bool EffectSettingModule::GetEffectState(GameInterfaceEffect _effectEnum) const {
    auto* control = GameInterfaceStateDic.Find(_effectEnum);
    return control && (*control)->IsUseEffect();
}

int EffectSettingModule::GetEffectIntState(GameInterfaceEffect _effectEnum) {
    return (int(CurrentPictureConfiguration()) & int(_effectEnum)) != 0;
}

void EffectSettingModule::ControlEffectAndChangeStateValue(GameInterfaceEffect _effectEnum, bool value) {
    if (auto* control = GameInterfaceStateDic.Find(_effectEnum)) return (*control)->ChangeState(value);
    Log::Error("特效枚举：" + NameOf(_effectEnum) + "不存在当前存储的可用列表里");
}

void EffectSettingModule::ControlEffect(GameInterfaceEffect _effectEnum, bool value) {
    auto* control = GameInterfaceStateDic.Find(_effectEnum);
    if (!control) return Log::Error("特效枚举：" + NameOf(_effectEnum));
    if (value) (*control)->EnAble();
    else (*control)->DisEnable();
}

std::string EffectSettingModule::GetCurrentPlaceEffectNameString() const {
    std::string names;
    for (auto& [effect, control] : GameInterfaceStateDic)
        if (GetEffectIntState(effect)) names += "   " + NameOf(effect);
    return names;
}
