/*
 * Builds effects from text lists and keeps one per Effect_Type, to be switched, played and stopped
 * by type. CreateEffectOnMountpoint fills an effect and starts its loading but does not store it;
 * AddEffect does, under the effectType that the effect carries by then. Switching, playing or
 * stopping a type that has no effect does nothing.
 */
#include "game/cars/looks/EffectManager.h"

#include "engine/base/Text.h"

bool EffectManager::CreateEffectOnMountpoint(EffectBase& effect, Effect_Type effectType, const std::string& effectList,
                                             const std::string& parent, Transform* root, int layer) {
    effect.effectType = effectType;
    std::vector<std::string> groups = Split(effectList, ';'), mounts = Split(parent, ';');
    if (groups.size() != mounts.size()) return false;
    std::vector<EffectController::AssetInfo>& assets = effect.effectObject->assetInfoSet;
    // The index pairs groups with mounts, hence the equal counts: "a#b;c" with parents "m;n" gives
    // three entries, a and b on m, c on n.
    for (size_t i = 0; i < groups.size(); ++i) {
        for (const std::string& name : Split(groups[i], '#')) {
            if (name.empty()) continue;  // an empty cell is an effect without assets
            EffectController::AssetInfo info;
            info.assetBundleName = Car_Effect_Asset_Bundle_Name;
            info.assetName = name;
            info.parent = mounts[i];
            assets.push_back(std::move(info));
        }
    }
    if (!root || assets.empty() || effectType <= Effect_Type::FX_Unknown) return false;
    effect.effectObject->LoadAssetAsync(*root, layer);
    return true;
}

void EffectManager::AddEffect(std::shared_ptr<EffectBase> effect) {
    Effect_Type type = effect->effectType;
    effectMap[type] = std::move(effect);
}
EffectManager::EffectBase* EffectManager::FindEffect(Effect_Type type) const {
    // Looking up with find adds no entry for a missing type, so no null effect gets into the map,
    // whose loops below call each one unchecked.
    auto found = effectMap.find(type);
    return found != effectMap.end() ? found->second.get() : nullptr;
}
void EffectManager::SetActive(Effect_Type type, bool bActived) {
    if (EffectBase* effect = FindEffect(type)) effect->SetActive(bActived);
}
void EffectManager::SetAllActive(bool bActived, const std::set<Effect_Type>& excludeEffect) {
    for (auto& [type, effect] : effectMap)
        if (!excludeEffect.contains(type)) effect->SetActive(bActived);
}
void EffectManager::Play(Effect_Type type) {
    if (EffectBase* effect = FindEffect(type)) effect->Play(true);
}
void EffectManager::Stop(Effect_Type type) {
    if (EffectBase* effect = FindEffect(type)) effect->Stop();
}
void EffectManager::OnDestroy() {
    // Each effect gives back its bundles before the map drops its share, since another owner may
    // keep the effect alive.
    for (auto& [type, effect] : effectMap) effect->OnDestroy();
    effectMap.clear();
}
