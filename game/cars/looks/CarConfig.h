// What one car model can be dressed in, read from its look file, and how the files of each choice are named.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/cars/looks/LookTypes.h"
#include "game/core/Game.h"

namespace engine {
class Material;
}

/// One colour of a paint or of the glass. Paint shaders ignore the alpha.
struct CarPaintColorConfig {
    int lockId = 0;  ///< condition that unlocks it; 0 none
    std::string colorName, imageName;
    Color color{0, 0, 0, 0}, flakeColor{0, 0, 0, 0};
    bool isDefault = false;
};

struct CarMaterialConfig {
    int id = 0, lockId = 0;
    std::string materialName;
    bool isDefault = false;
    std::vector<CarPaintColorConfig> carColors;
};

/// A decal with the two paint colours that replace the car's own below it.
struct CarPaintTextureConfig {
    std::string name;
    int lockId = 0;
    Color color{1, 1, 1, 1}, paintColor2{1, 1, 1, 1};
};

class CarConfig {
public:
    std::vector<CarMaterialConfig> carMaterials;  ///< at most one per CarMaterialType, and in that order
    std::vector<CarPaintColorConfig> glassColors;
    std::vector<CarPaintTextureConfig> carPaintTextures;  ///< the first stands for no decal
    int coverCount = 0, spoilerCount = 0, wheelCount = 0;

    // opaque white for a colour that does not exist
    Color GetColor(int nMaterialId, int nColorId) const;
    Color GetFlakeColor(int nMaterialId, int nColorId) const;
    Color GetGlassColor(int nGlassId) const;
    int GetColorLength(int nMaterialId) const;

    // names of assets; `nCarType` is the row of the car table, `bHigh` means the garage model
    static std::string GetMaterialFilename(int nCarType, CarMaterialType materialType, CarParts outlookPart,
                                           int nPartIndex, bool bHigh);
    static std::string GetBodySkinTextureFilename(int nCarType, int nTextureId);
    static std::string GetCoverFilename(int nCarType, int nCoverId, bool bHigh);
    static std::string GetSpoilerFilename(int nCarType, int nSpoilerId, bool bHigh);
    static std::string GetWheelFilename(int nCarType, int nWheelId, bool bHigh, int nLod);

    // each gives a copy or an object of its own, null when the model has none
    using MaterialLoaded = std::function<void(std::shared_ptr<Material>)>;
    static std::shared_ptr<Material> LoadMaterial(int nCarType, CarMaterialType nMaterialId, CarParts carPart,
                                                  int nPartIndex, bool bHigh);
    static Routine LoadMaterialAsync(int nCarType, CarMaterialType nMaterialId, CarParts carPart, int nPartIndex,
                                     bool bHigh, MaterialLoaded callBack);
    static Ref<SceneObject> LoadCoverObject(int nCarType, int coverId, bool bHigh);
    static Ref<SceneObject> LoadSpoilerObject(int nCarType, int spoilerId, bool bHigh);
    static Ref<SceneObject> LoadWheelObject(int nCarType, int wheelId, bool bHigh, int nLod);
};
