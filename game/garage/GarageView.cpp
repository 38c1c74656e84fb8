#include "game/garage/GarageView.h"

#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/UiEvents.h"
#include "game/cars/BaseCar.h"
#include "game/core/AssetManager.h"
#include "game/garage/GaragePaintView.h"
#include "game/garage/GarageSystem.h"
#include "game/render/CameraRotate.h"
#include "game/ui/UIManager.h"

namespace {

/// Local to the camera's stand.
struct CameraPose {
    Vector3 position, rotation;
};
constexpr CameraPose garagePose{{-4.22f, 0.34f, 7.63f}, {6.71f, 161.42f, -1.1f}},
    mainPose{{0.13f, 0.58f, 6.3f}, {23.4f, 235.1f, 1}};

void EnableOrbit(bool isOn) {
    Ref<SceneObject> object = SceneObject::Find("Main Camera");
    if (Ref<CameraRotate> orbit = object ? object->GetComponent<CameraRotate>() : nullptr) orbit->SetEnabled(isOn);
}

void MoveCamera(const CameraPose& pose) {
    EnableOrbit(false);
    Ref<SceneObject> object = SceneObject::Find("Main Camera");
    if (object && object->GetComponent<Camera>()) {
        Tweens::LocalMove(object->Place(), pose.position, 0.5f)->SetEase(Ease::InSine)->Pause();
        Tweens::LocalRotate(object->Place(), pose.rotation, 0.5f)->SetEase(Ease::InSine)->Pause();
    }
    Tweens::PlayAll();
}

}  // namespace

void GarageView::Describe(ClassDescription<GarageView>& about) {
    for (auto& [name, button] : {std::pair{"menuBtn", &GarageView::menuBtn},
                                 {"carsBtn", &GarageView::carsBtn},
                                 {"upgradeBtn", &GarageView::upgradeBtn},
                                 {"paintBtn", &GarageView::paintBtn},
                                 {"carLightBtn", &GarageView::carLightBtn}})
        about.Field(name, button);
    about.Field("upPanel", &GarageView::upPanel);
    about.ForScripts();
    about.Operation("OnMainToGarage", &GarageView::OnMainToGarage);
    about.Operation("OnGarageToMain", &GarageView::OnGarageToMain);
    about.Operation("GarageToMain", &GarageView::GarageToMain);
    about.Operation("GarageToViewCar", &GarageView::GarageToViewCar);
    about.Operation("ViewCarToGarage", &GarageView::ViewCarToGarage);
    about.Operation("OnViewCarToGarage", &GarageView::OnViewCarToGarage);
    about.Operation("OnGarageToViewCar", &GarageView::OnGarageToViewCar);
    about.Operation("OnBackBtnClick", &GarageView::OnBackBtnClick);
    about.Operation("OnCarLightBtnClick", &GarageView::OnCarLightBtnClick);
    about.Operation("OnTouchScreenBegin", &GarageView::OnTouchScreenBegin);
    about.Operation("OnTouchScreenEnd", &GarageView::OnTouchScreenEnd);
    about.StaticOperation("CheckGuiRaycastObjects", &GarageView::CheckGuiRaycastObjects);
    about.Operation("ShowPaintView", &GarageView::ShowPaintView);
}

void GarageView::OnCreate() {
    auto bind = [this](const Ref<Button>& button, void (GarageView::*action)()) {
        if (button) button->onClick.Add(this, action);
    };
    bind(menuBtn, &GarageView::OnMenuBtnClick);
    bind(carsBtn, &GarageView::OnCarBtnClick);
    bind(upgradeBtn, &GarageView::OnUpgradeBtnClick);
    bind(paintBtn, &GarageView::OnPaintBtnClick);
    bind(carLightBtn, &GarageView::OnCarLightBtnClick);
}

void GarageView::OnStart() {
    ShowLightButton(false);
    if (Ref<CanvasGroup> group = upPanel ? upPanel->GetComponent<CanvasGroup>() : nullptr)
        Log::Info(upPanel->Name() + " (CanvasGroup)");
}

void GarageView::OnDisabled() { EnableOrbit(true); }

/// Nothing of the view covers the middle of the screen, so nobody else hears of touches there.
void GarageView::OnFrame() {
    for (const Touch& touch : Input::Touches()) {
        Vector3 at{touch.position.x, touch.position.y, 0};
        if (touch.phase == TouchPhase::Began && !CheckGuiRaycastObjects()) OnTouchScreenBegin(at);
        if (touch.phase == TouchPhase::Ended) OnTouchScreenEnd(at);
    }
}

// --- states ---------------------------------------------------------------------------------------------------------

void GarageView::OnMainToGarage() {
    curUIState = GarageViewState::GaragePanel;
    MoveCamera(garagePose);
}

void GarageView::OnGarageToMain() {
    curUIState = GarageViewState::MainPanel;
    MoveCamera(mainPose);
}

void GarageView::GarageToMain() {
    if (curUIState == GarageViewState::GaragePanel) OnGarageToMain();
}

void GarageView::GarageToViewCar() {
    if (curUIState != GarageViewState::GaragePanel) return;
    OnGarageToViewCar();
    curUIState = GarageViewState::ViewCar;
    touchDown = false;
}

void GarageView::ViewCarToGarage() {
    if (curUIState != GarageViewState::ViewCar) return;
    OnViewCarToGarage();
    curUIState = GarageViewState::GaragePanel;
}

void GarageView::OnViewCarToGarage() {
    MoveCamera(garagePose);
    ShowLightButton(false);
}

void GarageView::OnGarageToViewCar() { ShowLightButton(true); }

void GarageView::OnBackBtnClick() { curUIState == GarageViewState::ViewCar ? ViewCarToGarage() : GarageToMain(); }

void GarageView::ShowLightButton(bool isShown) {
    if (carLightBtn) carLightBtn->Owner().SetActive(isShown);
}

void GarageView::OnCarLightBtnClick() {
    Ref<SceneObject> car = GarageSystem::CurCar();
    if (Ref<BaseCar> entity = car ? car->GetComponent<BaseCar>() : nullptr) entity->SwitchCarLight();
}

// --- swipes ---------------------------------------------------------------------------------------------------------

void GarageView::OnTouchScreenBegin(Vector3 position) {
    touchDown = true;
    touchPos = {position.x, position.y};
}

void GarageView::OnTouchScreenEnd(Vector3 position) {
    constexpr float swipe = 20;  ///< pixels, and more
    if (!std::exchange(touchDown, false) || curUIState != GarageViewState::MainPanel) return;
    float way = position.x - touchPos.x;
    GarageSystem& garage = *GarageSystem::instance();
    if (std::abs(way) <= swipe || garage.IsCurCarLoading()) return;
    way > 0 ? garage.ShowNextCar() : garage.ShowLastCar();
}

bool GarageView::CheckGuiRaycastObjects() {
    Ref<SceneObject> under = UiEvents::ObjectAt(Input::PointerPosition());
    return under && under->GetComponentInParents<Canvas>();
}

// --- the paint test -------------------------------------------------------------------------------------------------

void GarageView::ShowPaintView() {
    AssetManager::LoadAssetAsync<Template>(
        "ui/garagepaint", "GaragePaint",
        [own = Owner().Name()](const std::string& name, std::shared_ptr<Template> asset) {
            if (!asset) return;
            UIManager& views = *UIManager::instance();
            views.DestroyUI(own);
            Ref<SceneObject> panel = asset->Instantiate(&views.panelLayer()->Place());
            panel->SetName(name);
            panel->GetOrAddComponent<GaragePaintView>();
            views.ShowUI(panel.Get(), "ui/garagepaint", GameLayer::PANEL, true);
        });
}
