// The picture quality that the player chose and what it switches on. Writing the quality switches nothing yet:
// ApplyEffectsOnClose does, when the settings close.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/render/GameEffects.h"
#include "game/render/RenderTypes.h"

class EffectSettingModule final : public Singleton<EffectSettingModule> {
public:
    static void Describe(ClassDescription<EffectSettingModule>& about);

    static void InitModule();             ///< once per process; all switches take the quality's state
    static void PictureDefaultSetting();  ///< the very first start begins at low quality

    // the quality
    static HighMiddleLowPlace CurrentPictureConfiguration();
    static void SetCurrentPictureConfiguration(HighMiddleLowPlace value);
    void SetPictureConfiguration(int value);  ///< 0 low, 1 middle, 2 high, as the settings panel lists them
    static int GetPictureConfigurationToIdx(HighMiddleLowPlace _enumValue);
    void ApplyEffectsOnClose();

    // single effects
    bool GetEffectState(GameInterfaceEffect _effectEnum) const;
    static int GetEffectIntState(GameInterfaceEffect _effectEnum);  ///< 1 when the quality includes it
    void ControlEffectAndChangeStateValue(GameInterfaceEffect _effectEnum, bool value);
    void ControlEffect(GameInterfaceEffect _effectEnum, bool value);  ///< without storing it
    std::string GetCurrentPlaceEffectNameString() const;

private:
    static inline OrderedMap<GameInterfaceEffect, std::unique_ptr<GameEffectBase>> GameInterfaceStateDic;
    static inline HighMiddleLowPlace currentPictureConfiguration = HighMiddleLowPlace::eLowPlace;
};
