// Shows paints on a car of the garage before one is chosen.
#pragma once

#include <memory>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class Material;
}

class CarPaintSystem final : public Component {
public:
    static void Describe(ClassDescription<CarPaintSystem>& about);
    void SetColorToMaterial(int nIndex);  ///< the first paint is 1
    void OnDestroyed() override;

    std::shared_ptr<Material> CarPaintMaterial;  ///< comes back at the end
    std::vector<std::shared_ptr<Material>> CarMaterialArray = std::vector<std::shared_ptr<Material>>(4);
    std::vector<Ref<SceneObject>> CarObjects;

private:
    void Paint(const std::shared_ptr<Material>& material);
};
