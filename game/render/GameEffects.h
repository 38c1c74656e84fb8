// The switches of the graphics quality. Each keeps its state in the preferences, as 0 or 1 under its own key.
#pragma once

#include <string>

#include "game/core/Game.h"
#include "game/render/RenderTypes.h"

class GameEffectBase {
public:
    virtual ~GameEffectBase() = default;

    /// The race view listens. Without one there is nothing to switch: it reads the states when it appears.
    static inline Delegate<GameInterfaceEffect, bool> evtSwitched;

    int CurrentStateValue() const;  ///< as stored; 0 when nothing is
    bool IsUseEffect() const { return CurrentStateValue() != 0; }
    virtual void ChangeState(int value);  ///< stores the value, and switches when 0 or 1 is news
    virtual void DisEnable() { evtSwitched(effect, false); }
    virtual void EnAble() { evtSwitched(effect, true); }

protected:
    GameEffectBase(GameInterfaceEffect effect, std::string key, int value);

private:
    GameInterfaceEffect effect;
    std::string key;
};

#define GAME_EFFECT(name, effect, key)                                                        \
    class name final : public GameEffectBase {                                                \
    public:                                                                                   \
        explicit name(int value) : GameEffectBase(GameInterfaceEffect::effect, key, value) {} \
    };
GAME_EFFECT(MotionBlurEffect, eMotionBlur, "DEFAULT_MOTIONBLUR")
GAME_EFFECT(RrearviewMirrorEffect, eRearviewMirror, "DEFAULT_REARVIEWMIRROR")
GAME_EFFECT(LowNoneEffect, eLowNone, "DEFAULT_LOWNONE")
GAME_EFFECT(WeatherEffect, eWeather, "DEFAULT_WEATHER")
GAME_EFFECT(SecondNitrogenEffect, eSecondNitrogen, "DEFAULT_SECONDNITROGEN")
GAME_EFFECT(ColorGradingEffect, eColorGrading, "DEFAULT_COLORGRADING")
GAME_EFFECT(DepthOfFieldDeprecatedEffect, eDepthOfFieldDeprecated, "DEPTHOFFIELDDEPRECATED")  // read by the race
GAME_EFFECT(SkidMarkEffect, eSkidMark, "DEFAULT_SKIDMARK")                                    // read by car effects
#undef GAME_EFFECT

class SoftParticlesEffect final : public GameEffectBase {
public:
    explicit SoftParticlesEffect(int value)
        : GameEffectBase(GameInterfaceEffect::eSoftParticles, "DEFAULT_SOFTPARTICLES", value) {}
    void EnAble() override;
    void DisEnable() override;
};

class GaragePostFXEffect final : public GameEffectBase {
public:
    explicit GaragePostFXEffect(int value)
        : GameEffectBase(GameInterfaceEffect::eGaragePostFX, "DEFAULT_GARAGE_POST_FX", value) {}
    void ChangeState(int value) override;
    static void SetGaragePostFXEnable(bool b);  ///< stores it and switches the scene's post-processing
};
