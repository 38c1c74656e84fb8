#pragma once

#include "game/core/Singleton.h"

enum class GameInterfaceEffect {
    eMotionBlur = 1, eRearviewMirror = 2, eLowNone = 4, eWeather = 8, eSecondNitrogen = 16, eColorGrading = 32,
    eDepthOfFieldDeprecated = 64, eSoftParticles = 128, eSkidMark = 256, eGaragePostFX = 257,
};

class EffectSettingModule final : public Singleton<EffectSettingModule> {
public:
    bool GetEffectState(GameInterfaceEffect) const { return false; }
};
