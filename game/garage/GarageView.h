// A view of the garage for developers: the camera goes between two fixed places, a swipe changes the car, and the paint test
// opens from here.
#pragma once

#include <string>

#include "game/core/Game.h"

namespace engine {
class Button;
}

enum class GarageViewState { MainPanel = 0, GaragePanel = 1, ViewCar = 2 };

class GarageView final : public Component {
public:
    static void Describe(ClassDescription<GarageView>& about);

    // the way through its three states; what doesn't fit the present one does nothing
    void OnMainToGarage();
    void OnGarageToMain();
    void GarageToMain();
    void GarageToViewCar();
    void ViewCarToGarage();
    void OnViewCarToGarage();  ///< the state is left to the caller
    void OnGarageToViewCar();
    void OnBackBtnClick();

    // buttons
    void OnMenuBtnClick() {}
    void OnCarBtnClick() {}
    void OnUpgradeBtnClick() {}
    void OnPaintBtnClick() { ShowPaintView(); }
    void OnCarLightBtnClick();

    // swipes, in pixels
    void OnTouchScreenBegin(Vector3 position);
    void OnTouchScreenEnd(Vector3 position);
    static bool CheckGuiRaycastObjects();  ///< the pointer is over a view

    void ShowPaintView();

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisabled() override;

    Ref<Button> menuBtn, carsBtn, upgradeBtn, paintBtn, carLightBtn;
    Ref<SceneObject> upPanel;
    Vector2 touchPos;  ///< where the last touch began
    bool touchDown = false;
    GarageViewState curUIState = GarageViewState::MainPanel;

private:
    void ShowLightButton(bool isShown);
};
