#include "game/garage/GaragePaintView.h"

#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/render/ScreenEffects.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarPaintSystem.h"
#include "game/garage/GarageSystem.h"
#include "game/render/RoadMirror.h"
#include "game/ui/UIManager.h"

namespace {

constexpr const char* maskMaterial = "CarMaskMaterial";

void Say(const std::string& text) {
    if (Ref<SceneObject> label = SceneObject::Find("TextHideObj")) UIManager::SetUIText(label.Get(), text);
}

std::string ModelName(const SceneObject& car) { return car.GetComponent<BaseCar>()->CarPrefab; }

/// What the car shows at that level, whatever the distance.
void ShowLevel(SceneObject& car, int level) {
    for (int i = 0; i < GaragePaintView::MAX_LOD; ++i) {
        Ref<SceneObject> model = car.Place().Find("LOD" + ToText(i));
        if (!model) continue;
        model->SetActive(i == level);
        for (auto& part : model->GetComponentsInWholeTree<Renderer>()) part->shownFrom = part->shownUntil = 0;
    }
}

}  // namespace

void GaragePaintView::Describe(ClassDescription<GaragePaintView>& about) {
    about.Field("light", &GaragePaintView::light);
    about.Field("reflectionObj", &GaragePaintView::reflectionObj);
    about.Field("MaterialEmission", &GaragePaintView::MaterialEmission);
    about.ForScripts();
    about.StaticOperation("SetButtonText", &GaragePaintView::SetButtonText);
    about.Operation("OnBtnIslandSceneClicked", &GaragePaintView::OnBtnIslandSceneClicked);
    about.Operation("OnBtnLightClicked", &GaragePaintView::OnBtnLightClicked);
    about.Operation("OnBtnPaintClick1", &GaragePaintView::OnBtnPaintClick1);
    about.Operation("OnBtnPaintClick2", &GaragePaintView::OnBtnPaintClick2);
    about.Operation("OnBtnPaintClick3", &GaragePaintView::OnBtnPaintClick3);
    about.Operation("OnBtnPaintClick4", &GaragePaintView::OnBtnPaintClick4);
    about.Operation("PaintCarByColor", &GaragePaintView::PaintCarByColor);
    about.Operation("PaintCarRed", &GaragePaintView::PaintCarRed);
    about.Operation("LoadPaintCarMaterial", &GaragePaintView::LoadPaintCarMaterial);
    about.Operation("OnBtnToggleReflectionClicked", &GaragePaintView::OnBtnToggleReflectionClicked);
    about.Operation("OnBtnToggleAAClicked", &GaragePaintView::OnBtnToggleAAClicked);
    about.Operation("ChangeCarLod", &GaragePaintView::ChangeCarLod);
    about.Operation("ReduceOneObjInScene", &GaragePaintView::ReduceOneObjInScene);
    about.Operation("ShowOneHideObj", &GaragePaintView::ShowOneHideObj);
    about.Operation("BackToGarage", &GaragePaintView::BackToGarage);
}

void GaragePaintView::OnStart() {
    if (!camObj) camObj = SceneObject::Find("Main Camera");
    if (!CarObj) CarObj = GarageSystem::CurShowCar();
    auto bind = [this](const char* name, void (GaragePaintView::*action)()) {
        Ref<Button> button = UIManager::FindChild<Button>(&Owner(), name);
        if (button) button->onClick.Add(this, action);
        return button;
    };
    startGameBtn = bind("BtnGameStart", &GaragePaintView::StartGameHandler);
    backBtn = bind("BackBtn", &GaragePaintView::BackToGarage);
    lastCarBtn = bind("BtnLastCar", &GaragePaintView::LastCarBtnClick);
    nextCarBtn = bind("BtnNextCar", &GaragePaintView::NextCarBtnClick);
    if (camObj) aa = camObj->GetComponent<AntiAliasing>();
    ShowAA();
    if (CarObj) CarPaintSys = FindPaints();
}

/// The four kinds of paint that the car's own materials have.
Ref<CarPaintSystem> GaragePaintView::FindPaints() const {
    if (Ref<CarPaintSystem> own = CarObj->GetComponent<CarPaintSystem>()) return own;
    Ref<Renderer> shell = Shell();
    if (!shell) return nullptr;
    CarPaintSystem& paints = CarObj->AddComponent<CarPaintSystem>();
    paints.CarPaintMaterial = shell->OwnMaterial();
    paints.CarObjects = {&shell->Owner()};
    std::string model = ModelName(*CarObj);
    for (size_t i = 0; i < paints.CarMaterialArray.size(); ++i)
        paints.CarMaterialArray[i] =
            Assets::Load<Material>("car/" + model, model + "_Body_" + std::string(1, "QJYD"[i]) + "_High");
    return &paints;
}

Ref<Renderer> GaragePaintView::Shell() const {
    Ref<SceneObject> body = CarObj ? CarObj->Place().Find("LOD0/Body") : nullptr;
    return body ? body->GetComponent<Renderer>() : nullptr;
}

void GaragePaintView::SetButtonText(const std::string& strBtnName, const std::string& btnText) {
    Ref<SceneObject> button = SceneObject::Find(strBtnName);
    if (!button || !button->GetComponent<Button>()) return;
    if (Ref<Text> label = button->GetComponentInTree<Text>()) label->SetText(btnText);
    else Log::Info("can not find the btn text!");
}

void GaragePaintView::OnBtnIslandSceneClicked() { Scenes::Load("Island/Scene/PureIsland"); }

void GaragePaintView::OnBtnLightClicked() {
    Ref<BaseCar> car = CarObj ? CarObj->GetComponent<BaseCar>() : nullptr;
    bool wasOn = light ? light->IsActiveSelf() : car && car->bLightEnable;
    if (light) light->SetActive(!wasOn);
    else if (car) car->SwitchCarLight();
    if (!MaterialEmission) return;
    auto glow = MaterialEmission->GetTexture("_EmissionTex");
    if (!wasOn && !glow && CarObj) {
        std::string model = ModelName(*CarObj);
        glow = Assets::Load<Texture>("car/" + model, model + "_Body_E");
    }
    MaterialEmission->SetTexture("_EmissionTex", wasOn ? nullptr : glow);
    MaterialEmission->SetColor("_EmissionColor", wasOn ? Color{0, 0, 0, 1} : Color{1, 1, 1, 1});
}

void GaragePaintView::Paint(int paint) {
    if (CarPaintSys) CarPaintSys->SetColorToMaterial(paint);
}

void GaragePaintView::PaintCarByColor(Color clrPaint) {
    Ref<Renderer> shell = Shell();
    auto old = shell ? shell->OwnMaterial() : nullptr;
    if (!old) return;
    if (old->name.find(maskMaterial) == std::string::npos) {
        auto mask = Assets::LoadBuiltIn<Material>(maskMaterial);
        if (!mask) return;
        auto own = std::make_shared<Material>(*mask);
        own->SetTexture("_MainTex", old->GetTexture("_MainTex"));
        shell->SetOwnMaterial(own);
        old = own;
    }
    old->SetColor("_Color", clrPaint);
}

void GaragePaintView::LoadPaintCarMaterial(const std::string& strMtlName) {
    Ref<Renderer> shell = Shell();
    auto old = shell ? shell->OwnMaterial() : nullptr;
    if (!old || old->name.find(strMtlName) != std::string::npos) return;
    MaterialMask = Assets::LoadBuiltIn<Material>(strMtlName);
    if (MaterialMask) shell->SetOwnMaterial(MaterialMask);
}

void GaragePaintView::OnBtnToggleReflectionClicked() {
    if (Ref<RoadMirror> mirror = reflectionObj ? reflectionObj->GetComponent<RoadMirror>() : nullptr)
        mirror->SetEnabled(!mirror->IsEnabled());
}

void GaragePaintView::OnBtnToggleAAClicked() {
    if (!aa) return;
    aa->SetEnabled(!aa->IsEnabled());
    ShowAA();
}

void GaragePaintView::ShowAA() { SetButtonText("ButtonAA", aa && aa->IsEnabled() ? "抗锯齿(已开)" : "抗锯齿(已关)"); }

void GaragePaintView::ChangeCarLod() {
    if (!CarObj) return;
    CurLod = (CurLod + 1) % MAX_LOD;
    ShowLevel(*CarObj, CurLod);
    SetButtonText("BtnLODTest", "Lod(" + ToText(CurLod) + ")");
}

void GaragePaintView::ReduceOneObjInScene() {
    constexpr int interface = 5;
    for (auto& renderer : SceneObject::FindAll<MeshRenderer>()) {
        SceneObject& object = renderer->Owner();
        if (object.Layer() == interface || object.Name() == "Main Camera") continue;
        object.SetActive(false);
        arrHideObjects.push_back(&object);
        return Say("Hide obj:" + object.Name());
    }
    Environment::Current().skyBox = nullptr;
}

void GaragePaintView::ShowOneHideObj() {
    if (arrHideObjects.empty()) return;
    if (Ref<SceneObject> object = arrHideObjects.back()) {
        object->SetActive(true);
        Say("Show obj:" + object->Name());
    }
    arrHideObjects.pop_back();
}

void GaragePaintView::BackToGarage() {
    UIManager::instance()->HideUI(Owner().Name());
    UIManager::instance()->ShowUINoAsync("Garage", "ui/garage", GameLayer::PANEL, true);
}
