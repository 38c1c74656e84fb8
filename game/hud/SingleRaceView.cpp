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
#include "engine/ui/InputField.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/cars/BaseCar.h"
#include "game/core/ProfileCollector.h"
#include "game/core/SceneHost.h"
#include "game/hud/ButtonCtrl.h"
#include "game/hud/GameResultView.h"
#include "game/hud/HudObjects.h"
#include "game/login/LoadingSceneMode.h"
#include "game/net/NetMsgService.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/race/TaskModule.h"
#include "game/render/EffectSettingModule.h"
#include "game/render/Minimap.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/shop/ChapterManager.h"
#include "game/shop/PVPHallRoomMate.h"
#include "game/tutorial/NoobGuideView.h"
#include "game/ui/UIManager.h"

SingleRaceView::SingleRaceView() : m_lastCarEvent(CarRunningEventType::eMax) {}
SingleRaceView::~SingleRaceView() = default;

void SingleRaceView::Describe(ClassDescription<SingleRaceView>& about) {
    about.Order(50);  // after cars and cameras, so that it shows this frame's figures
#define FIELD(name) about.Field(#name, &SingleRaceView::name)
    FIELD(speedMappingLst), FIELD(displayMapSpeed), FIELD(txtSpeed), FIELD(txtSpeedUnit);
    FIELD(LapGameObject), FIELD(txtBestLap), FIELD(txtCurrentLap), FIELD(txtLap), FIELD(txtTotalLap);
    FIELD(rankImage), FIELD(rankedMatch), FIELD(imgBackCarDist), FIELD(imgMiniMap);
    FIELD(SfxEventRaceCountDown), FIELD(m_FX_CountDown), FIELD(m_FinishedCountdown), FIELD(m_netDelaySprites);

    FIELD(inputPanel1), FIELD(inputPanel2), FIELD(inputPanel3);
    FIELD(leftSteerCP1), FIELD(rightSteerCP1), FIELD(leftSteerCP2), FIELD(rightSteerCP2), FIELD(leftSteerCP3),
        FIELD(rightSteerCP3);
    FIELD(leftBtnMask), FIELD(rightBtnMask), FIELD(leftBtnMask3), FIELD(rightBtnMask3);
    FIELD(leftBrakeBtnObj), FIELD(rightBrakeBtnObj), FIELD(toggleOneKeyDrift);
    FIELD(m_panel1_LeftNitrogenBtn1), FIELD(m_panel1_RightNitrogenBtn1), FIELD(m_panel3_RightNitrogenBtn1);
    FIELD(m_panel1_LeftNitrogenBtn2), FIELD(m_panel1_RightNitrogenBtn2), FIELD(m_panel3_RightNitrogenBtn2);
    FIELD(m_panel1_LeftBrakeBtn1), FIELD(m_panel1_RightBrakeBtn1), FIELD(m_panel3_RightBrakeBtn1);
    FIELD(nitrogenMinValueNotice), FIELD(m_minNitrogenSign), FIELD(nitrogenEnoughLevel2);
    FIELD(backEff1), FIELD(backEff2), FIELD(barEff1), FIELD(barEff2);

    FIELD(taskManager), FIELD(imgCurveIndicatorLeft), FIELD(imgCurveIndicatorRight), FIELD(imgCurves),
        FIELD(imgReverse);
    FIELD(txtOperateFeedback);
    FIELD(panelDebug), FIELD(panelInput), FIELD(subSettingPanelParent), FIELD(tabBtnDebug), FIELD(tabBtnInput);
    FIELD(toggleInputType1), FIELD(toggleInputType2), FIELD(toggleInputType3), FIELD(toggleConfigLevel);
    FIELD(inputTxtJudgeAngle), FIELD(inputTxtKeyCtrlRotCom), FIELD(inputTxtKeyCtrlRotFast),
        FIELD(inputTxtAccerCtrlRotCom);
    FIELD(inputTxtAccerCtrlRotFast), FIELD(inputTxtAccumTime), FIELD(inputTxtSensitivity),
        FIELD(inputTxtCommonJudgeAngle);
    FIELD(inputTxtRotSpeedDampingScale);

    FIELD(imgOperateContinues), FIELD(imgOperateIcons), FIELD(SoundEventSingleRaceOperate),
        FIELD(SoundEventOperateVoice);
    FIELD(effOperateIndicateDotTop), FIELD(effOperateIndicateDotBottom);
    FIELD(effOperateIndicateDashTop), FIELD(effOperateIndicateDashBottom);
    FIELD(uiLengthDist), FIELD(offsetDist), FIELD(playVoiceDist);
#undef FIELD

    // what the view's buttons call
#define OPERATION(name) about.Operation(#name, &SingleRaceView::name)
    OPERATION(OnPressLeftSteer), OPERATION(OnReleaseLeftSteer), OPERATION(OnPressRightSteer),
        OPERATION(OnReleaseRightSteer);
    OPERATION(OnPressHandBrake), OPERATION(OnReleaseHandBrake), OPERATION(OnClickNitro), OPERATION(OnReleaseNitro);
    OPERATION(OnClickTurbo), OPERATION(OnReleaseTurbo), OPERATION(OnOneKeyDriftBtnClicked), OPERATION(OnTogglePlaying);
    OPERATION(StartShadowType), OPERATION(ToggleShowSoftLightPanel), OPERATION(OnSoftLightToggle),
        OPERATION(ToggleDynamicEnvMap);
    OPERATION(ToggleShowInputSettingPanel), OPERATION(ExitSetting), OPERATION(ReturnGarage);
#undef OPERATION
}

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
    if (operateIndicateBar && showOperateIndicateBar) UpdateOperateIndicateBar();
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
        race->evtOperateIndicate.Remove(this, &SingleRaceView::SetOperateIndicateVisible);
        race->ShownSpeed = nullptr;
        if (race->MiniMap() && race->MiniMap()->GetCamera()) race->MiniMap()->GetCamera()->targetTexture = nullptr;
        Ref<Camera> mirror = race->carObject ? hud::Find<Camera>(*race->carObject, "RearviewMirror") : nullptr;
        if (mirror) mirror->targetTexture = nullptr;
    }
    if (minimapTexture) minimapTexture->Destroy();
    if (rearviewTexture) rearviewTexture->Destroy();
    hideOperateFeedbackCoroutine.Stop();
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

void SingleRaceView::ToggleMainPlayerCarDriftingAid(bool) {
    if (carDynac && toggleDriftingAid) carDynac->FakeDriftExtData().enableDriftingAssistant = toggleDriftingAid->IsOn();
}

void SingleRaceView::StartShadowType() { SceneHost::Instance()->StartRoutine(RaceMode::instance()->StartRecordRace()); }

void SingleRaceView::ReturnGarage() {
    PVPHallRoomMate::instance()->RoomTypeIn = RoomType::typeSystem;
    PVPHallRoomMate::instance()->RoomGo = RoomGoBack::initial;
    UIManager::instance()->DestroyUI("SingleRace");
    UIManager::instance()->DestroyUI("GameResult");
    LoadingSceneMode::LoadScene(LoadingSceneMode::GarageScene);
    RaceMode::instance()->RequestQuitRace();
}
