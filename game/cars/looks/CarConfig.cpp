#include "game/cars/looks/CarConfig.h"

#include <cstdio>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "game/core/AssetManager.h"
#include "game/player/PlayerCars.h"

namespace {

constexpr Color white{1, 1, 1, 1};

/// Cars that the garage does not know are named by their type.
std::string ModelOf(int nCarType) {
    std::string model = PlayerCars::GetCarPrefab(nCarType);
    return model.empty() ? ToText(nCarType) : model;
}
std::string BundleOf(int nCarType) { return "car/" + ModelOf(nCarType); }

std::string Numbered(uint32_t number) {
    char text[16];
    std::snprintf(text, sizeof text, "_%03u", number);
    return text;
}
const char* Mark(bool bHigh) { return bHigh ? "_High" : ""; }

const CarPaintColorConfig* ColorOf(const CarConfig& config, int material, int color) {
    if (material < 0 || material >= int(config.carMaterials.size())) return nullptr;
    const std::vector<CarPaintColorConfig>& colors = config.carMaterials[material].carColors;
    return color >= 0 && color < int(colors.size()) ? &colors[color] : nullptr;
}

Ref<SceneObject> Make(const std::string& bundle, const std::string& asset) {
    auto made = AssetManager::LoadAsset<Template>(bundle, asset);
    return made ? made->Instantiate() : nullptr;
}

}  // namespace

// --- colours --------------------------------------------------------------------------------------------------------

Color CarConfig::GetColor(int nMaterialId, int nColorId) const {
    const CarPaintColorConfig* found = ColorOf(*this, nMaterialId, nColorId);
    return found ? found->color : white;
}
Color CarConfig::GetFlakeColor(int nMaterialId, int nColorId) const {
    const CarPaintColorConfig* found = ColorOf(*this, nMaterialId, nColorId);
    return found ? found->flakeColor : white;
}
Color CarConfig::GetGlassColor(int nGlassId) const {
    if (nGlassId >= 0 && nGlassId < int(glassColors.size())) return glassColors[nGlassId].color;
    Log::Error("invalid nGlassId : " + ToText(nGlassId));
    return white;
}
int CarConfig::GetColorLength(int nMaterialId) const {
    return nMaterialId >= 0 && nMaterialId < int(carMaterials.size()) ? int(carMaterials[nMaterialId].carColors.size())
                                                                      : 0;
}

// --- names of assets ------------------------------------------------------------------------------------------------

std::string CarConfig::GetMaterialFilename(int nCarType, CarMaterialType materialType, CarParts outlookPart,
                                           int nPartIndex, bool bHigh) {
    std::string name = ModelOf(nCarType);
    switch (outlookPart) {
        case CarParts::Body: name += "_Body"; break;
        case CarParts::Cover: name += "_Cover"; break;
        case CarParts::Glass: name += "_Glass"; break;
        case CarParts::Spoiler: name += "_Spoiler"; break;
        default: return "";
    }
    static constexpr const char* finishes[] = {"_Q", "_J", "_Y", "_D"};
    if (materialType >= CarMaterialType::Paint && materialType < CarMaterialType::Max)
        name += finishes[int(materialType)];
    if (outlookPart == CarParts::Cover || outlookPart == CarParts::Spoiler) name += Numbered(nPartIndex + 1u);
    return name + Mark(bHigh);
}
std::string CarConfig::GetBodySkinTextureFilename(int nCarType, int nTextureId) {
    return ModelOf(nCarType) + "_Decal" + Numbered(nTextureId);
}
std::string CarConfig::GetCoverFilename(int nCarType, int nCoverId, bool bHigh) {
    return ModelOf(nCarType) + "_Cover" + Numbered(nCoverId + 1u) + Mark(bHigh);
}
std::string CarConfig::GetSpoilerFilename(int nCarType, int nSpoilerId, bool bHigh) {
    return ModelOf(nCarType) + "_Spoiler" + Numbered(nSpoilerId + 1u) + Mark(bHigh);
}
std::string CarConfig::GetWheelFilename(int nCarType, int nWheelId, bool bHigh, int /*nLod*/) {
    return ModelOf(nCarType) + "_Wheel" + Numbered(nWheelId + 1u) + Mark(bHigh);
}

// --- loading --------------------------------------------------------------------------------------------------------

std::shared_ptr<Material> CarConfig::LoadMaterial(int nCarType, CarMaterialType nMaterialId, CarParts carPart,
                                                  int nPartIndex, bool bHigh) {
    std::string name = GetMaterialFilename(nCarType, nMaterialId, carPart, nPartIndex, bHigh);
    auto loaded = name.empty() ? nullptr : AssetManager::LoadAsset<Material>(BundleOf(nCarType), name);
    return loaded ? loaded->Copy() : nullptr;
}

Routine CarConfig::LoadMaterialAsync(int nCarType, CarMaterialType nMaterialId, CarParts carPart, int nPartIndex,
                                     bool bHigh, MaterialLoaded callBack) {
    std::string name = GetMaterialFilename(nCarType, nMaterialId, carPart, nPartIndex, bHigh);
    if (name.empty()) co_return;
    auto load = Assets::LoadLater<Material>(BundleOf(nCarType), name);
    co_await load;
    auto loaded = load ? std::static_pointer_cast<Material>(load->Result()) : nullptr;
    callBack(loaded ? loaded->Copy() : nullptr);
}

Ref<SceneObject> CarConfig::LoadCoverObject(int nCarType, int coverId, bool bHigh) {
    return Make(BundleOf(nCarType), GetCoverFilename(nCarType, coverId, bHigh));
}
Ref<SceneObject> CarConfig::LoadSpoilerObject(int nCarType, int spoilerId, bool bHigh) {
    return Make(BundleOf(nCarType), GetSpoilerFilename(nCarType, spoilerId, bHigh));
}
Ref<SceneObject> CarConfig::LoadWheelObject(int nCarType, int wheelId, bool bHigh, int nLod) {
    return Make(BundleOf(nCarType), GetWheelFilename(nCarType, wheelId, bHigh, nLod));
}
