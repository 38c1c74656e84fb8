// Draws the glow of the cars that have it switched on, once for each camera that shows the player's surroundings, and
// hands the picture to their glass. Its object follows the player's car and shows nothing itself.
#pragma once

#include <memory>
#include <vector>

#include "engine/render/Renderer.h"
#include "game/core/Game.h"

namespace engine {
class Camera;
class Material;
class RenderTexture;
}  // namespace engine
class BaseCar;

class CarEmissionEffect final : public Component, public DrawHook {
public:
    static void Describe(ClassDescription<CarEmissionEffect>&) {}
    std::shared_ptr<RenderTexture> GetRenderTexture() const { return emissionBodyTexture; }

    void OnStart() override { Create(); }
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void OnWillDraw(Camera& camera) override;

private:
    /// A body that glows, with what it is drawn with otherwise.
    struct Body {
        Ref<BaseCar> car;
        Ref<Renderer> renderer;
        int layer;
        std::shared_ptr<Material> material;
    };

    void Create();
    void OnMaterialArrived(std::shared_ptr<Material> material);
    void CreateCamera(const Camera& view);
    void LookLike(const Camera& view);
    std::vector<Body> ChooseBodies() const;

    std::shared_ptr<Material> emissionMaterial;
    std::vector<std::pair<Ref<Renderer>, std::shared_ptr<Material>>> emissionMaterials;  ///< each body's own copy
    Ref<Camera> cam, camCurrent;  ///< draws the glow; shows the scene
    std::shared_ptr<RenderTexture> emissionBodyTexture;
    bool hasDrawn = false;  ///< once for all cars, still behind the loading view: the first time takes long
};
