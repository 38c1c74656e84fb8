// The switches of the graphics quality. Each keeps its state in the preferences, as 0 or 1 under its own key, and acts
// on the race view while there is one.
#pragma once

#include <string>

#include "game/core/Game.h"

class GameEffectBase {
public:
    virtual ~GameEffectBase() = default;

    int CurrentStateValue() const;  ///< as stored; 0 when nothing is
    bool IsUseEffect() const { return CurrentStateValue() != 0; }
    virtual void ChangeState(int value);  ///< switches when 0 or 1 is news, and stores the value in any case
    virtual void DisEnable() {}
    virtual void EnAble() {}

protected:
    GameEffectBase(std::string key, int value);

private:
    std::string key;
};

class MotionBlurEffect final : public GameEffectBase {
public:
    explicit MotionBlurEffect(int value) : GameEffectBase("DEFAULT_MOTIONBLUR", value) {}
    void EnAble() override;
    void DisEnable() override;
};

class RrearviewMirrorEffect final : public GameEffectBase {
public:
    explicit RrearviewMirrorEffect(int value) : GameEffectBase("DEFAULT_REARVIEWMIRROR", value) {}
    void EnAble() override;
    void DisEnable() override;
};

class LowNoneEffect final : public GameEffectBase {
public:
    explicit LowNoneEffect(int value) : GameEffectBase("DEFAULT_LOWNONE", value) {}
    void EnAble() override;
    void DisEnable() override;
};

class WeatherEffect final : public GameEffectBase {
public:
    explicit WeatherEffect(int value) : GameEffectBase("DEFAULT_WEATHER", value) {}
    void EnAble() override;
    void DisEnable() override;
};

class SecondNitrogenEffect final : public GameEffectBase {
public:
    explicit SecondNitrogenEffect(int value) : GameEffectBase("DEFAULT_SECONDNITROGEN", value) {}
    void EnAble() override;
};

class ColorGradingEffect final : public GameEffectBase {
public:
    explicit ColorGradingEffect(int value) : GameEffectBase("DEFAULT_COLORGRADING", value) {}
    void EnAble() override;
    void DisEnable() override;
};

/// Read by the race when it places its camera.
class DepthOfFieldDeprecatedEffect final : public GameEffectBase {
public:
    explicit DepthOfFieldDeprecatedEffect(int value) : GameEffectBase("DEPTHOFFIELDDEPRECATED", value) {}
};

class SoftParticlesEffect final : public GameEffectBase {
public:
    explicit SoftParticlesEffect(int value) : GameEffectBase("DEFAULT_SOFTPARTICLES", value) {}
    void EnAble() override;
    void DisEnable() override;
};

/// Read by the car effects.
class SkidMarkEffect final : public GameEffectBase {
public:
    explicit SkidMarkEffect(int value) : GameEffectBase("DEFAULT_SKIDMARK", value) {}
};

class GaragePostFXEffect final : public GameEffectBase {
public:
    explicit GaragePostFXEffect(int value) : GameEffectBase("DEFAULT_GARAGE_POST_FX", value) {}
    void ChangeState(int value) override;
    static void SetGaragePostFXEnable(bool b);  ///< stores it and switches the scene's post-processing
};
