// The effects of one car, one per place.
#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>

#include "game/cars/looks/EffectObject.h"

class EffectManager {
public:
    using EffectBase = EffectController::EffectBase;
    using Effect_Type = EffectController::Effect_Type;

    static inline std::string Car_Effect_Asset_Bundle_Name = "effects/car";

    /// `effectList` and `parent` are groups separated by ";": assets, separated by "#", and the mount they hang on.
    /// False when nothing will be loaded.
    bool CreateEffectOnMountpoint(EffectBase& effect, Effect_Type effectType, const std::string& effectList,
                                  const std::string& parent, Transform* root, int layer);
    void AddEffect(std::shared_ptr<EffectBase> effect);  ///< replaces the one in its place
    EffectBase* FindEffect(Effect_Type type) const;
    void SetActive(Effect_Type type, bool bActived);
    void SetAllActive(bool bActived, const std::set<Effect_Type>& excludeEffect = {});
    void Play(Effect_Type type);
    void Stop(Effect_Type type);
    void OnDestroy();

private:
    std::map<Effect_Type, std::shared_ptr<EffectBase>> effectMap;
};
