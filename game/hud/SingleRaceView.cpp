// Life, race events and buttons.
#include "game/hud/SingleRaceView.h"

#include <algorithm>

#include "engine/animation/AnimationPlayer.h"
#include "engine/animation/Animator.h"
#include "engine/classes/Describe.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/cars/BaseCar.h"
#include "game/core/GlobalStrings.h"
#include "game/core/SceneChange.h"
#include "game/core/SceneHost.h"
#include "game/hud/ButtonCtrl.h"
#include "game/hud/GameResultView.h"
#include "game/hud/HudObjects.h"
#include "game/net/NetMsgService.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/race/TaskModule.h"
#include "game/render/EffectSettingModule.h"
#include "game/render/Minimap.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/services/ProfileCollector.h"
#include "game/shop/ChapterManager.h"
#include "game/shop/PVPHallRoomMate.h"
#include "game/tutorial/NoobGuideView.h"
#include "game/ui/UIManager.h"

SingleRaceView::SingleRaceView() : m_lastCarEvent(CarRunningEventType::eMax) {
    MakeIndicator(), MakeCombos(), MakeTuningPage();
}
SingleRaceView::~SingleRaceView() = default;

// --- life -----------------------------------------------------------------------------------------------------------

void SingleRaceView::OnStart() {
    sInst = this;
    Init();
    InitSettingChange();
    if (race) race->isStartCountDown = false;
    InitStageTasks();
    ControlMotionBlur(EffectSettingModule::instance()->GetEffectState(GameInterfaceEffect::eMotionBlur));
}

void SingleRaceView::OnFrame() {
    UpdateStageTasks();
    __UpdateNitrogenButton();
    SetNitrogenValue();
    UpdateBehindMarks();
    if (RaceMode::instance()->IsReadyPlaying()) {
        bool isCountingDown = race && race->CurrentRaceStatus() == RaceStatus::eStartCountDown;
        if (++updateTime > 2 || isCountingDown) {
            updateTime = 0;
            RefreshInfo();
        }
    }
    UpdateSocketDelay(false);
    UpdateOperateIndicate();
    UpdateTuningPage();
}

void SingleRaceView::OnLateFrame() { RefreshCarInputUI(); }

void SingleRaceView::OnFixedStep() {
    gestureEventHandler.ProcessGestureFrameUpdate();
    ShieldSteering();
}

void SingleRaceView::OnDestroyed() {
    if (race) {
        race->evtMatchOver.Remove(this, &SingleRaceView::OnMatchOver);
        race->evtStartRacing.Remove(this, &SingleRaceView::OnStartRacing);
        race->evtFinishCountDown.Remove(this, &SingleRaceView::OnFinishCountDown);
        race->evtOperateIndicate.Remove(this, &SingleRaceView::SetOperateIndicateVisible);
        race->ShownSpeed = nullptr;
        if (race->MiniMap() && race->MiniMap()->GetCamera()) race->MiniMap()->GetCamera()->targetTexture = nullptr;
        Ref<Camera> mirror = race->carObject ? hud::Find<Camera>(*race->carObject, "RearviewMirror") : nullptr;
        if (mirror) mirror->targetTexture = nullptr;
    }
    if (minimapTexture) minimapTexture->Destroy();
    if (rearviewTexture) rearviewTexture->Destroy();
    ForgetOperateFeedback();
    gestureEventHandler.OnDestroy();
    mSfxEventInstRaceCountDown.StopAtOnce();
    mSfxEventInstRaceCountDown.Release();
    localCarScript = nullptr;
    race.reset();
    if (sInst == Ref<SingleRaceView>(this)) sInst = nullptr;
}

// --- the race -------------------------------------------------------------------------------------------------------

void SingleRaceView::OnStartRacing() {
    OnRacePlayCountDownSfx(false);
    int camera = race && race->traceCamera ? race->traceCamera->CurrentCameraIdx() : 0;
    std::string layout = "eType" + std::to_string(int(inputPanelType) + 1);
    auto quality = EffectSettingModule::CurrentPictureConfiguration();
    std::string qualityName = quality == HighMiddleLowPlace::eLowPlace      ? "eLowPlace"
                              : quality == HighMiddleLowPlace::eMiddlePlace ? "eMiddlePlace"
                              : quality == HighMiddleLowPlace::eHighPlace   ? "eHighPlace"
                                                                            : ToText(int(quality));
    std::string text = Format("操作类型 = {0}, 画质类型 = {1}, 视角类型 = {2}", layout, qualityName, camera);
    NetMsgService::SendLogToServer(300, text);
    ProfileCollector::instance()->WriteLog(text);
}

void SingleRaceView::OnMatchOver() {
    Owner().SetActive(false);
    RaceType type = race ? race->raceType : RaceType::eNone;
    bool isPlainRace =
        type >= RaceType::eSingleRace && type <= RaceType::eProps;  // no controller of these shows a result itself
    if (isPlainRace || type == RaceType::eAutoTestGhostRace) hud::Show(GameResultView::Instance(), true);
    if (type == RaceType::eGhostTrainRace)
        UIManager::instance()->ShowUI("GhostTrainResultPanel", "ui/singlerace", GameLayer::DIALOG, true);
}

void SingleRaceView::RestartRace() {
    if (race) race->isStartCountDown = false;
    MoveLocalCarToFront();
    ResetOperateIndicate();
    HideCurveGuide();
    ForgetOperateFeedback();
}

void SingleRaceView::MoveLocalCarToFront() {
    if (!race || !localCarScript) return;
    auto at = std::find(race->carList.begin(), race->carList.end(), localCarScript);
    if (at != race->carList.end()) std::rotate(race->carList.begin(), at, at + 1);
}

void SingleRaceView::OnCarRunningEvt(BaseCar&, CarRunningEventType evt) {
    if (evt != CarRunningEventType::eCarTurboEnableUse && evt != CarRunningEventType::eCarTurboDisableUse) return;
    for (auto& effect : turboFxObjs) hud::Show(effect, evt == CarRunningEventType::eCarTurboEnableUse);
}

LapCollector* SingleRaceView::LocalLaps() const { return localCarScript ? localCarScript->GetLapCollector() : nullptr; }
const LapCollector::MatchStatus* SingleRaceView::Status() const {
    return LocalLaps() ? &LocalLaps()->matchStatus : nullptr;
}
bool SingleRaceView::IsNewbieRace() const { return RaceMode::instance()->CurRaceType == RaceType::eNoobGuideRace; }
Ref<SceneObject> SingleRaceView::GetCarObject() const { return race ? race->carObject : nullptr; }

Ref<NoobGuideView> SingleRaceView::NoobGuideViewScripts() {
    if (!_noobGuideViewScripts)
        if (Ref<SceneObject> view = UIManager::instance()->GetUI("NoobGuideView"))
            _noobGuideViewScripts = view->GetComponent<NoobGuideView>();
    return _noobGuideViewScripts;
}

// --- buttons --------------------------------------------------------------------------------------------------------

void SingleRaceView::ResetCar() {
    if (!race || race->CurrentRaceStatus() != RaceStatus::eRacingContinue || !race->localCarScript) return;
    if (race->localCarScript->IsCarDeadAndFreeze()) return;  // it is on its way back already
    if (!race->localCarScript->ResetCar() && carDynac) carDynac->ResetCarInPlace();
}

void SingleRaceView::OnCameraBtnClicked() {
    if (!race || !race->traceCamera) return;
    race->traceCamera->NeedSwitchCamera();
    SaveCurrentSelectCamera();
}

void SingleRaceView::SaveCurrentSelectCamera() {
    if (race && race->traceCamera) Preferences::SetInt("DEFAULT_ANGLEBG", race->traceCamera->CurrentCameraIdx() - 1);
}

void SingleRaceView::OnToggleHideCarsClick(bool bValue) {
    if (!race) return;
    for (auto& car : race->carList) hud::Show(car, !bValue);
}

void SingleRaceView::StartShadowType() { SceneHost::Instance()->StartRoutine(RaceMode::instance()->StartRecordRace()); }

void SingleRaceView::ReturnGarage() {
    PVPHallRoomMate::instance()->RoomTypeIn = RoomType::typeSystem;
    PVPHallRoomMate::instance()->RoomGo = RoomGoBack::initial;
    UIManager::instance()->DestroyUI("SingleRace");
    UIManager::instance()->DestroyUI("GameResult");
    SceneChange::LoadScene(DravikSceneConfig::GARAGE_02);
    RaceMode::instance()->RequestQuitRace();
}
