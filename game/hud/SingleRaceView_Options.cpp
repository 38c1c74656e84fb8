// What the graphics options switch in a running race.
#include "engine/assets/Assets.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Texture.h"
#include "game/cars/BaseCar.h"
#include "game/core/SceneHost.h"
#include "game/garage/GarageSystem.h"
#include "game/hud/HudObjects.h"
#include "game/hud/SingleRaceView.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/render/CameraEffectMgr.h"
#include "game/render/ColorGrading.h"
#include "game/render/EffectSettingModule.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/render/WeatherModule.h"
#include "game/shop/ChapterManager.h"
#include "game/ui/UIManager.h"

using hud::Find;
using hud::Show;

// --- graphics switches ----------------------------------------------------------------------------------------------

void SingleRaceView::HighLowInit() {
    RearViewMirrorBorder = Find(Owner(), "RearViewMirrorBorder");
    RearviewMirrorOutLine = Find(Owner(), "RearviewMirrorOutLine");
    RearViewMirror = Find(Owner(), "RearviewMirror");
}

void SingleRaceView::InitUIOnConfigChange() {
    ControlRearviewMirror(EffectSettingModule::instance()->GetEffectState(GameInterfaceEffect::eRearviewMirror));
    ControlSecondNitrogen(true);
    Show(imgBackCarDist, false);
}

void SingleRaceView::OnEffectSwitched(GameInterfaceEffect effect, bool isOn) {
    switch (effect) {
        case GameInterfaceEffect::eMotionBlur: return ControlMotionBlur(isOn);
        case GameInterfaceEffect::eRearviewMirror: return ControlRearviewMirror(isOn);
        case GameInterfaceEffect::eLowNone: return ControlLowNone(isOn);
        case GameInterfaceEffect::eWeather: return ControlWeather(isOn);
        case GameInterfaceEffect::eSecondNitrogen:
            if (!IsNewbieRace()) ControlSecondNitrogen(isOn);
            return;
        case GameInterfaceEffect::eColorGrading: return ControlColorGrading(isOn);
        case GameInterfaceEffect::eSoftParticles: return ControlSoftParticles(isOn);
        default: return;
    }
}

void SingleRaceView::OnOptionChosen(const std::string& group, int option) {
    if (IsNewbieRace()) return;
    if (group == "MapIndicate") ControlCurveIndicator();
    if (group == "MiniMap") ControlMiniMap();
    if (group == "MapLocal") ChangeSpecialPosition();
    if (group == "Operate") SetCurrentInputType(InputPanelType(option));
}

void SingleRaceView::ControlMotionBlur(bool isOn) {
    GarageSystem::SetDepthFieldEnable(isOn);
    QualitySettings& quality = Graphics::Quality();
    quality.shadows = isOn ? ShadowQuality::All : ShadowQuality::Off;
    if (isOn) quality.shadowResolution = 512;
    else quality.antiAliasing = 0;
    CameraEffectMgr::EnableCameraType(CAMERA_TYPE::CAMERA_DYNAMIC_MOTION, isOn);
}

void SingleRaceView::ControlRearviewMirror(bool isOn) {
    isOn = isOn && !IsNewbieRace();  // whose lessons say what is shown
    rearviewMirrorEnable = isOn;
    ShowMirror(isOn);
    for (const SDistInfo& mark : carRankUIList) Show(mark.rectTrans, false);  // without a mirror they come back
    Ref<SceneObject> mirror = race && race->carObject ? Find(*race->carObject, "RearviewMirror") : nullptr;
    if (!mirror || !rearviewTexture) return;
    mirror->SetActive(isOn);
    if (Ref<Camera> camera = mirror->GetComponent<Camera>()) camera->SetEnabled(isOn);
}

void SingleRaceView::ShowMirror(bool isShown) {
    for (const Ref<SceneObject>& object : {RearViewMirrorBorder, RearviewMirrorOutLine, RearViewMirror})
        Show(object, isShown);
}

void SingleRaceView::ControlLowNone(bool isOn) {
    static constexpr const char* name = "Lownone";
    isLowNoneWanted = isOn;
    if (!_currentlowNone) _currentlowNone = SceneObject::Find(name);
    Show(_currentlowNone, isOn);
    if (_currentlowNone || !isOn) return;
    Assets::LoadLater<Template>(SceneHost::Bundle(), name, [view = Ref(this)](std::shared_ptr<Template> made) {
        // Switched off, left or loaded twice meanwhile.
        if (!made || !view || !view->isLowNoneWanted || view->_currentlowNone) return;
        view->_currentlowNone = made->Instantiate();
        view->_currentlowNone->SetName(name);
    });
}

void SingleRaceView::ControlWeather(bool isOn) {
    WeatherModule& weather = *WeatherModule::instance();
    if (!isOn) Log::Info("销毁天气了");
    weather.DestroyWeather();
    if (!isOn) return;
    auto stage = RaceMode::instance()->CurStageInfo;
    if (!stage) {
        Log::Error("当前场景的场景信息是空的RaceMode.instance.CurStageInfo");
        return;
    }
    weather.SetWeatherInfo(weather.GetWeatherInfoByLevelId(stage->StageId()));
    weather.CreateWeatherEffect(nullptr);
}

void SingleRaceView::ControlColorGrading(bool isOn) {
    if (!race || !race->traceCameraObj) return;
    ColorGrading& grading = race->traceCameraObj->GetOrAddComponent<ColorGrading>();
    grading.SetEnabled(isOn);
    if (isOn && !grading.lutTex) race->InitWeatherFilter();
}

void SingleRaceView::ControlSoftParticles(bool isOn) {
    Ref<Camera> camera = race && race->traceCameraObj ? race->traceCameraObj->GetComponent<Camera>() : nullptr;
    if (camera) camera->depthTexture = isOn;
}

void SingleRaceView::ToggleDynamicEnvMap(bool isOn) {
    Ref<BaseCar> car = race && race->carObject ? race->carObject->GetComponent<BaseCar>() : nullptr;
    if (car) car->ToggleDynamicEnvMap(isOn);
}

void SingleRaceView::ToggleShowInputSettingPanel() {
    UIManager::instance()->ShowUI("SettingPanel", "ui/setting", GameLayer::MASK, true);
}
