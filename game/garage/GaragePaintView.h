// For developers: tries paints, light and levels of detail on the car that stands in the garage. The player's data stays as
// it is.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class Button;
class Material;
class Renderer;
}  // namespace engine
class CarPaintSystem;

class GaragePaintView final : public Component {
public:
    static void Describe(ClassDescription<GaragePaintView>& about);
    static constexpr int MAX_LOD = 5;

    static void SetButtonText(const std::string& strBtnName, const std::string& btnText);

    // buttons
    void OnBtnIslandSceneClicked();
    void OnBtnLightClicked();  ///< without a light of its own, the car's lamps
    void OnBtnPaintClick1() { Paint(1); }
    void OnBtnPaintClick2() { Paint(2); }
    void OnBtnPaintClick3() { Paint(3); }
    void OnBtnPaintClick4() { Paint(4); }
    void PaintCarByColor(Color clrPaint);
    void PaintCarRed() { PaintCarByColor({0.85f, 0.08f, 0.1f, 1}); }
    void LoadPaintCarMaterial(const std::string& strMtlName);
    void OnBtnToggleReflectionClicked();
    void OnBtnToggleAAClicked();
    void ChangeCarLod();
    void ReduceOneObjInScene();
    void ShowOneHideObj();
    void BackToGarage();
    void StartGameHandler() {}
    void LastCarBtnClick() {}
    void NextCarBtnClick() {}

    void OnStart() override;

    Ref<SceneObject> light, reflectionObj, camObj, CarObj;
    std::shared_ptr<Material> MaterialMask, MaterialEmission;
    Ref<Component> aa;  ///< the camera's effect against jagged edges
    Ref<CarPaintSystem> CarPaintSys;
    int CurLod = 0;
    std::vector<Ref<SceneObject>> arrHideObjects;  ///< the newest last
    Ref<Button> startGameBtn, backBtn, lastCarBtn, nextCarBtn;

private:
    void Paint(int paint);
    void ShowAA();
    Ref<Renderer> Shell() const;
    Ref<CarPaintSystem> FindPaints() const;
};
