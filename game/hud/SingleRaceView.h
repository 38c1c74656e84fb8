// The view of a running race: speed, nitro, rank, laps, clock, minimap and what the player presses. It stands in the
// view "SingleRace", hidden while a race is set up, and sets itself up when it is first shown; by then cars, minimap
// and camera exist. Whatever the view lacks is left out.
//
// Its bodies lie in these sources: SingleRaceView.cpp (life, race events, buttons), _SetUp.cpp, _Displays.cpp (ranks,
// speed, clock, delay, cars behind), _Controls.cpp (steering, brake, nitro and turbo buttons), _NitroBar.cpp,
// _Panels.cpp (tasks, curve guide, sides) and _Options.cpp (graphics switches). Parts with state of their own are _Combos.cpp
// (driving combos), _Indicator.cpp (expected operations) and _Tuning.cpp (the developers' page).
#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/audio/SoundInstance.h"
#include "game/core/Game.h"
#include "game/hud/CarGestureEventHandler.h"
#include "game/hud/HudTypes.h"
#include "game/track/LapCollector.h"

namespace engine {
class Animator;
class Button;
class Image;
class Material;
class RawImage;
class RectTransform;
class RenderTexture;
class Slider;
class Sprite;
class Text;
class Texture;
class Toggle;
}  // namespace engine
class BaseCar;
class ButtonCtrl;
class CarDynamicSystem;
class CarStatisticInfo;
class LocalCarDrive;
class NoobGuideView;
class RaceBase;
class StageInfo;
class TaskModule;
enum class CarRunningEventType : int;
enum class GameInterfaceEffect : int;

class SingleRaceView final : public Component {
public:
    static void Describe(ClassDescription<SingleRaceView>& about);
    SingleRaceView();
    ~SingleRaceView() override;
    static Ref<SingleRaceView> Instance() { return sInst; }  ///< empty outside a race

    void OnStart() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnFixedStep() override;
    void OnDestroyed() override;

    // the race's way through the view
    void OnStartRacing();
    void OnMatchOver();
    void OnFinishCountDown(float seconds) { DoFadeInOutTextCallBack(seconds, true); }
    void RestartRace();  ///< before the same race is run again
    void OnCarRunningEvt(BaseCar& car, CarRunningEventType evt);
    void OnEffectSwitched(GameInterfaceEffect effect, bool isOn);
    void OnOptionChosen(const std::string& group, int option);
    void OnRacePlayCountDownSfx(bool bCountDown);  ///< a tick, or the start
    /// The countdown to the end: so much of its animation is played.
    static void DoFadeInOutTextCallBack(float seconds, bool start);

    // displays
    void RefreshInfo();
    void UpdateSocketDelay(bool bForce);
    static std::string GetTimeString(float second);
    static std::string ms2secTime(uint32_t msTime);
    void PreCalSpeedMapping();
    float GetScaleSpeed(float realSpeed) const;  ///< what is shown for a speed; both in km/h
    float GetRealSpeed(float scaleSpeed) const;

    // steering, brake, nitro and turbo buttons
    void OnPressLeftSteer();
    void OnReleaseLeftSteer();
    void OnPressRightSteer();
    void OnReleaseRightSteer();
    void OnPressHandBrake();
    void OnReleaseHandBrake();
    void OnClickNitro();
    void OnReleaseNitro();
    void OnClickTurbo();
    void OnReleaseTurbo();
    void OnSwipeUp();
    void OnSwipeDown();
    void OnTouchScreenBegin(Vector2 position);  ///< a swipe upwards is nitro, for views that bind it
    void OnTouchScreenEnd(Vector2 position);
    void CheckMouseOrTouch();

    // their layout
    void SetCurrentInputType(InputPanelType type);
    void OnInputTypeChanged();
    void OnBtnType1Clicked(bool isOn);
    void OnBtnType2Clicked(bool isOn);
    void OnBtnType3Clicked(bool isOn);
    void OnOneKeyDriftBtnClicked(bool isOn);
    bool ToggleEnableAccerSteering() const { return toggleEnableAccerSteering; }
    void SetToggleEnableAccerSteering(bool isOn) { toggleEnableAccerSteering = isOn; }
    void ChangeNitrogenBarMode(CarRunningEventType runningType);  ///< the local car's drift and nitro

    // other buttons
    void ResetCar();
    void OnCameraBtnClicked();
    void SaveCurrentSelectCamera();
    void OnToggleHideCarsClick(bool bValue);
    void StartShadowType();
    void OnTogglePlaying() {}
    void ReturnGarage();

    // driving combos: a word, then its value
    void ShowOperateFeedback(std::string name, std::string value, bool resetAni, int lv);
    void ShowTextFeedback(std::string words, bool resetAni);

    // what the settings panel changes while a race runs
    void ControlMiniMap();
    void ControlCurveIndicator();
    void ChangeSpecialPosition();  ///< moves widgets to the other side of the screen, each time
    bool ShowCurveIndicator() const { return showCurveIndicator; }
    void SetShowCurveIndicator(bool shown) { showCurveIndicator = shown; }

    // graphics switches
    void ControlMotionBlur(bool isOn);
    void ControlRearviewMirror(bool isOn);
    void ControlLowNone(bool isOn);
    void ControlWeather(bool isOn);
    void ControlSecondNitrogen(bool isOn);
    void ControlColorGrading(bool isOn);
    void ControlSoftParticles(bool isOn);

    // the indicator of expected operations
    void SetOperateIndicateVisible(bool show);
    void ResetOperateIndicate();

    // the tuning page
    void ToggleShowSoftLightPanel();
    void OnSoftLightToggle(bool isOn);
    void ToggleDynamicEnvMap(bool isOn);
    void ToggleShowInputSettingPanel();  ///< the settings, which also lead out of the race
    void ExitSetting();

    Ref<SceneObject> GetCarObject() const;
    Ref<NoobGuideView> NoobGuideViewScripts();

    bool displayMapSpeed = true;  ///< speeds go through speedMappingLst
    InputPanelType inputPanelType = InputPanelType::eType3;

private:
    /// A mark at the lower edge for a car close behind.
    struct SDistInfo {
        Ref<Image> img;
        Ref<Text> txt;
        Ref<RectTransform> rectTrans;
    };
    enum ANIMATOR_TYPE { Nitrogen_Lv2_L, Nitrogen_Lv2_R, Nitrogen_Empty, Animator_Num };
    static constexpr int maxCars = 6;

    // set-up, in this order
    void Init();
    void BindButtons();
    void TakeRace();
    void InitMiniMap();
    void InitRearView();
    void InitGestures();
    void InitInputType();
    void InitBehindMarks();
    void InitTurboMarks();
    void HideSettingsInFirstStage();
    void InitSettingChange();
    void MoveLocalCarToFront();
    void FillRankEntry(int index, BaseCar& car);
    void InitCameraChoice();

    // displays
    void ShowStartCountDown();
    void UpdatePlayerRank();
    void PlaceRankEntry(int index, int rank);
    void RefreshCarSpeedInfo();
    void RefreshLapInfo();
    void RefreshTurboMarks();
    void ShowMirror(bool isShown);
    void SortBehindMarks();
    void UpdateBehindMarks();

    // controls
    LocalCarDrive* LocalDrive() const;   ///< null unless the player drives
    LocalCarDrive* RacingDrive() const;  ///< the same, and the race runs
    void TellGuide(int button, bool isPressed);
    void ShowSteerPressed(bool isLeft, bool isPressed);
    void InitNitrogenInputPanels();
    void OnLocalPlayerSteeringTypeToggle();
    void toggleEnableAccerSteeringIsOn(bool isOn);
    void ShieldSteering();
    void RefreshCarInputUI();
    void __UpdateNitrogenButton();
    void __ChangeNitroLv1Interactable(bool isOn);
    void __ChangeNitroLv2Interactable(bool isOn);
    void __ChangeBrakeInteractable(bool isOn);

    // nitro bar
    /// The bottle, whichever model drives the car. Volumes in the car's own unit.
    struct NitroReading {
        float remain = 0, volume = 0, threshold = 0;       ///< the last: what the first level needs
        bool hasFirst = false, hasSecond = false;          ///< that level could fire now
        bool isFirstLevel = false, isSecondLevel = false;  ///< ejects at that level
    };
    NitroReading ReadNitro() const;
    bool IsEnoughMinNitroLevel(int idx) const;
    void InitNitrogenBar();
    void SetNitrogenValue();
    void ShowThreshold(const NitroReading& nitro, float fill);
    void ShowSecondLevel(bool isReady);
    void UpdateBarEffects(const NitroReading& nitro, float fill);
    void RideBarEnd(const Ref<SceneObject>& effect, float fill) const;
    static bool HasBarEffects();  ///< a graphics switch
    static void SetEffActive(const Ref<SceneObject>& effect, bool active);

    // side panels
    void InitStageTasks();
    void UpdateStageTasks();
    std::string TaskText(int index, bool isMet) const;
    void InitOperateFeedbackValue();
    void ForgetOperateFeedback();  ///< of the last attempt
    void ShowCurveGuideUI();
    void ShowReverseWarning(bool isShown, float reverseTime);
    void ShowCurveGuide(int idx, bool isRight);
    void HideCurveGuide();
    static void PlayShowGuideAni(Image& img, bool isRight);
    static void PlayHideGuideAni(Image& img);
    void ChangeLeftAndRightPosition();

    // graphics switches and tuning page
    void HighLowInit();
    void InitUIOnConfigChange();
    void InitTuningPage();

    // parts with a source and state of their own
    struct Indicator;
    struct Combos;
    struct TuningPage;
    void MakeIndicator();
    void MakeCombos();
    void MakeTuningPage();
    static void DescribeIndicator(ClassDescription<SingleRaceView>& about);
    static void DescribeCombos(ClassDescription<SingleRaceView>& about);
    static void DescribeTuningPage(ClassDescription<SingleRaceView>& about);
    void InitOperateIndicate();
    void UpdateOperateIndicate();
    void UpdateTuningPage();
    std::shared_ptr<Indicator> indicator;
    std::shared_ptr<Combos> combos;
    std::shared_ptr<TuningPage> tuningPage;
    bool showOperateIndicateBar = false;  ///< the level expects operations

    static inline Ref<SingleRaceView> sInst;

    // the race
    std::shared_ptr<RaceBase> race;  ///< the controller that the view listens to
    Ref<BaseCar> localCarScript;
    Ref<CarDynamicSystem> carDynac;
    LapCollector* LocalLaps() const;
    const LapCollector::MatchStatus* Status() const;  ///< of the local car; null without one
    bool IsNewbieRace() const;
    int updateTime = 0;         ///< frames since the last refresh
    bool startSetting = false;  ///< the camera choice was applied

    // speed, laps, clock
    std::vector<SpeedMapPair> speedMappingLst;  ///< by rising speed; empty shows real speeds
    Ref<Text> txtSpeed, txtSpeedUnit;
    float curSpeed = -1;  ///< shown last, km/h
    Ref<SceneObject> LapGameObject;
    Ref<Text> txtBestLap, txtCurrentLap, txtLap, txtTotalLap;
    float tempBestLap = 0;
    int tempLap = -1;

    // ranks; entry i belongs to car i of the race's list
    Ref<RawImage> rankImage;
    std::array<std::shared_ptr<Texture>, maxCars> rankImageList;
    Ref<SceneObject> rankedMatch;
    std::vector<Ref<RectTransform>> uiRankList;
    std::vector<int> playerRankList;
    Ref<SceneObject> imgBackCarDist;  ///< copied for each car
    std::array<SDistInfo, maxCars> carRankUIList;
    std::vector<Ref<BaseCar>> behindCars;

    // minimap and mirror
    Ref<RawImage> imgMiniMap, imgRearView;
    std::shared_ptr<RenderTexture> minimapTexture, rearviewTexture;
    Ref<SceneObject> RearViewMirrorBorder, RearviewMirrorOutLine, RearViewMirror;
    bool rearviewMirrorEnable = true;
    Ref<SceneObject> _currentlowNone;  ///< scenery that only fast devices show
    bool isLowNoneWanted = false;

    // countdowns
    std::string SfxEventRaceCountDown;
    SoundInstance mSfxEventInstRaceCountDown;
    std::vector<Ref<Animator>> m_FX_CountDown;  ///< element i shows i + 1
    bool m_hideCountdownFlag = false;
    int lastCountDownSecond = 0;
    Ref<Animator> m_FinishedCountdown;

    // network delay
    Ref<Text> txtSocketDelay;
    Ref<Image> imgSignal;
    std::vector<std::shared_ptr<Sprite>> m_netDelaySprites;
    uint32_t uSocketDelay = 0;
    int m_networkReachAbility = 0;
    double nextReachabilityCheck = 0;  ///< real time, s

    // buttons
    Ref<SceneObject> inputPanel1, inputPanel2, inputPanel3;
    std::map<InputPanelType, Ref<SceneObject>> inputPanels;
    std::map<InputPanelType, NitrogenBtn> nitrogenBtns;
    bool toggleEnableAccerSteering = false;  ///< the device's tilt steers
    Ref<ButtonCtrl> leftSteerCP1, rightSteerCP1, leftSteerCP2, rightSteerCP2, leftSteerCP3, rightSteerCP3;
    Ref<SceneObject> leftBtnMask, rightBtnMask, leftBtnMask3, rightBtnMask3;
    Ref<SceneObject> handBrakeEffect, leftBrakeBtnObj, rightBrakeBtnObj;
    Ref<Toggle> toggleOneKeyDrift;
    Ref<Button> m_panel1_LeftNitrogenBtn1, m_panel1_RightNitrogenBtn1, m_panel3_RightNitrogenBtn1;
    Ref<Button> m_panel1_LeftNitrogenBtn2, m_panel1_RightNitrogenBtn2, m_panel3_RightNitrogenBtn2;
    Ref<Button> m_panel1_LeftBrakeBtn1, m_panel1_RightBrakeBtn1, m_panel3_RightBrakeBtn1;
    bool areButtonsOn = true;  ///< brake and nitro; off until the race starts
    int m_curNitroState = -1;  ///< nitro levels that the buttons offer
    std::vector<Ref<SceneObject>> trnBtnTurboOnDisable, trnBtnTurboOnActive, turboFxObjs;
    CarGestureEventHandler gestureEventHandler;
    bool touchDown = false;
    Vector2 touchPos;

    // nitro bar
    Ref<Slider> sliderNitro;
    Ref<Image> nitrogenBarImage;
    std::shared_ptr<Sprite> nitrogenBarSprite, nitrogenLv2BarSprite;
    std::shared_ptr<Material> nitrogenLevel0Material;
    std::vector<std::shared_ptr<Material>> nitrogenFlowMaterial;
    int canNitrogenLevel0 = -1;  ///< 1 above the first threshold, 0 below, -1 not measured yet
    std::vector<Ref<SceneObject>> nitrogenMinValueNotice;  ///< element 0: a burst when the first threshold is reached
    Ref<SceneObject> m_minNitrogenSign, nitrogenEnoughLevel2;
    Ref<SceneObject> backEff1, backEff2;  ///< pressed in vain; full
    Ref<SceneObject> barEff1, barEff2;    ///< on the bar's end while drifting, while ejecting
    Ref<SceneObject> nitrogenLv2EffL, nitrogenLv2EffR, comboHuXiDeng;
    Ref<RectTransform> effAnimationRoot;
    std::array<AnimatorEX, Animator_Num> animatorSet;
    CarRunningEventType m_lastCarEvent;

    // stage tasks
    Ref<SceneObject> taskManager;
    std::array<Ref<Text>, 3> txtTasks;
    std::array<Ref<SceneObject>, 3> img_Stars;
    std::array<std::string, 3> taskPatterns;
    std::shared_ptr<TaskModule> taskModule;
    std::shared_ptr<StageInfo> si;
    std::shared_ptr<CarStatisticInfo> carStatisticInfo;

    // curve guide and wrong-way warning
    Ref<Image> imgCurveIndicatorLeft, imgCurveIndicatorRight, imgReverse;
    std::vector<std::shared_ptr<Sprite>> imgCurves;
    bool showCurveIndicator = true, showReverseImg = true;
    int reverseImgTwinkleTime = 0;
    float reverseImgTwinkleStartTime = 0;  ///< s of driving the wrong way
    Curve_Type lastIndicateType = Curve_Type::no_curve;

    Ref<NoobGuideView> _noobGuideViewScripts;
};
