// What happens once, when the view is first shown. The order matters: options and saved choices act on what stands by
// then.
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/base/Text.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarOperateFeedbackSystem.h"
#include "game/core/AudioCommon.h"
#include "game/core/GameConfig.h"
#include "game/hud/HudObjects.h"
#include "game/hud/SettingSystem.h"
#include "game/hud/SingleRaceView.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/render/GameEffects.h"
#include "game/render/Minimap.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/shop/ChapterManager.h"
#include "game/track/LevelManager.h"
#include "game/tutorial/NoobGuideModule.h"
#include "game/tutorial/UIGuideModule.h"
#include "game/ui/UIManager.h"

using hud::Find;
using hud::Show;

void SingleRaceView::Init() {
    PreCalSpeedMapping();
    HighLowInit();
    BindButtons();
    TakeRace();
    if (race) {
        InitMiniMap();
        InitTuningPage();
        InitRearView();
        InitGestures();
        InitOperateFeedbackValue();
        InitUIOnConfigChange();
        InitNitrogenInputPanels();
        InitInputType();
    }
    txtSocketDelay = Find<Text>(Owner(), "Signal/TextSocketDelay");
    imgSignal = Find<Image>(Owner(), "Signal");
    Show(imgSignal, GameConfig::Instance()->UseNetWork);
    UpdateSocketDelay(true);
    if (LocalLaps() && txtTotalLap) txtTotalLap->SetText(ToText(LapCollector::totalLaps));
    InitOperateIndicate();
    InitBehindMarks();
    if (AudioSounds::AudioCommon::IsValidEvent(SfxEventRaceCountDown)) {
        mSfxEventInstRaceCountDown = Audio::Create(SfxEventRaceCountDown);
        mSfxEventInstRaceCountDown.AttachTo(Owner());
    }
    Show(m_FinishedCountdown, false);
    InitTurboMarks();
    if (localCarScript) localCarScript->RegistCarRunningEvt({this, &SingleRaceView::OnCarRunningEvt});
    RefreshInfo();
    HideSettingsInFirstStage();
}

void SingleRaceView::BindButtons() {
    if (!leftBrakeBtnObj) leftBrakeBtnObj = Find(Owner(), "LeftBrakeBtn");
    if (!rightBrakeBtnObj) rightBrakeBtnObj = Find(Owner(), "RightBrakeBtn");
    if (!toggleOneKeyDrift) toggleOneKeyDrift = Find<Toggle>(Owner(), "OneKeyDriftToggle");
    if (auto toggle = Find<Toggle>(Owner(), "ToggleHideCars"))
        toggle->onValueChanged.Add(this, &SingleRaceView::OnToggleHideCarsClick);
    if (auto button = Find<Button>(Owner(), "CameraBtn")) button->onClick = {this, &SingleRaceView::OnCameraBtnClicked};
    if (auto button = Find<Button>(Owner(), "ResetCarBtn")) button->onClick = {this, &SingleRaceView::ResetCar};
}

void SingleRaceView::TakeRace() {
    race = RaceMode::instance()->RaceController();
    if (!race) return;
    localCarScript = race->carObject ? race->carObject->GetComponent<BaseCar>() : nullptr;
    carDynac = localCarScript ? localCarScript->GetCarDynamicSystem() : nullptr;
    race->evtMatchOver.Add(this, &SingleRaceView::OnMatchOver);
    race->evtStartRacing.Add(this, &SingleRaceView::OnStartRacing);
    race->evtFinishCountDown.Add(this, &SingleRaceView::OnFinishCountDown);
    race->evtOperateIndicate.Add(this, &SingleRaceView::SetOperateIndicateVisible);
    if (displayMapSpeed) race->ShownSpeed = [this](float speed) { return GetScaleSpeed(speed); };
    GameEffectBase::evtSwitched.Add(this, &SingleRaceView::OnEffectSwitched);
    SettingSystem::evtOptionChosen.Add(this, &SingleRaceView::OnOptionChosen);
    if (!localCarScript) return;
    localCarScript->evtNitrogenBarMode.Add(this, &SingleRaceView::ChangeNitrogenBarMode);
    localCarScript->GetCarOperateFeedbackSystem().showOperateFeedbackText = {this,
                                                                             &SingleRaceView::ShowOperateFeedback};
}

void SingleRaceView::InitMiniMap() {
    if (!minimapTexture) minimapTexture = std::make_shared<RenderTexture>(512, 512);
    if (imgMiniMap && race->MiniMap() && race->MiniMap()->GetCamera()) {
        Ref<Camera> camera = race->MiniMap()->GetCamera();
        camera->SetEnabled(true);
        camera->targetTexture = minimapTexture;
        imgMiniMap->SetTexture(minimapTexture);
    }
    LevelManager* level = race->LevelMgr();
    // Without a camera the map has nothing to show.
    Show(imgMiniMap, level && race->MiniMap() && race->MiniMap()->GetCamera());
    if (!level) return;
    showCurveIndicator = level->showCurveIndicator;
    showReverseImg = level->showReverseImg;
    showOperateIndicateBar = level->ShowOperateIndicateBar();
}

void SingleRaceView::InitRearView() {
    imgRearView = Find<RawImage>(Owner(), "RearviewMirror");
    if (!imgRearView) return;
    Vector2 size = imgRearView->Rect().Size();
    if (!rearviewTexture)
        rearviewTexture = std::make_shared<RenderTexture>(int(std::max(size.x, 1.0f)), int(std::max(size.y, 1.0f)));
    imgRearView->SetTexture(rearviewTexture);
    Ref<Camera> mirror = race->carObject ? Find<Camera>(*race->carObject, "RearviewMirror") : nullptr;
    if (mirror) mirror->targetTexture = rearviewTexture;
}

void SingleRaceView::InitGestures() {
    gestureEventHandler.Init();
    gestureEventHandler.swipeUpEvt = {this, &SingleRaceView::OnSwipeUp};
    gestureEventHandler.swipeDownEvt = {this, &SingleRaceView::OnSwipeDown};
}

void SingleRaceView::InitInputType() {
    int saved = Preferences::GetInt("DEFAULT_OPERATE", 2);
    toggleEnableAccerSteering = saved > 2;
    inputPanelType = toggleEnableAccerSteering ? InputPanelType::eType3 : InputPanelType(saved);
    OnLocalPlayerSteeringTypeToggle();
    OnInputTypeChanged();
}

void SingleRaceView::InitBehindMarks() {
    Show(imgBackCarDist, false);
    if (!imgBackCarDist) return;
    for (SDistInfo& mark : carRankUIList) {
        Ref<SceneObject> copy = SceneObject::Instantiate(*imgBackCarDist, imgBackCarDist->Place().Parent());
        copy->Place().SetSiblingIndex(imgBackCarDist->Place().SiblingIndex());
        copy->Place().SetLocalScale({1, 1, 1});
        mark.img = copy->GetComponentInWholeTree<Image>();
        mark.txt = copy->GetComponentInWholeTree<Text>();
        mark.rectTrans = &copy->Rect();
    }
}

void SingleRaceView::InitTurboMarks() {
    for (const char* button :
         {"ControlPanel3/RightTurboBtn", "ControlPanel1/LeftTurboBtn", "ControlPanel1/RightTurboBtn",
          "ControlPanel2/LeftTurboBtn", "ControlPanel2/RightTurboBtn"}) {
        Ref<SceneObject> found = Find(Owner(), button);
        if (!found) continue;
        trnBtnTurboOnActive.push_back(Find(*found, "BtnTurboOnActive"));
        trnBtnTurboOnDisable.push_back(Find(*found, "BtnTurboOnDisable"));
        turboFxObjs.push_back(Find(*found, "FX_TurboBtn"));
    }
    for (auto* list : {&trnBtnTurboOnActive, &trnBtnTurboOnDisable, &turboFxObjs})
        for (auto& object : *list) Show(object, false);
}

/// Whom the guide has led here shall drive to the end.
void SingleRaceView::HideSettingsInFirstStage() {
    const GameConfig& config = *GameConfig::Instance();
    bool isGuided = config.enableUseNoobGuide && NoobGuideModule::IsFinishNoobGuide() &&
                    int(UIGuideModule::instance()->NetState()) < config.m_uiGuideFinalStep;
    if (!isGuided || RaceMode::instance()->CurRaceType != RaceType::ePVERace) return;
    std::vector<int> stages = ChapterManager::instance()->StageIds();
    if (!stages.empty() && ChapterManager::StageId == stages.front())
        Show(Find(Owner(), "PanelSetting/ButtonSetting"), false);
}

// --- what saved choices change --------------------------------------------------------------------------------------

void SingleRaceView::InitSettingChange() {
    if (IsNewbieRace()) return;
    if (race) {
        MoveLocalCarToFront();
        playerRankList.assign(race->carList.size(), 0);
        for (size_t i = 0; i < race->carList.size(); ++i)
            if (race->carList[i]) FillRankEntry(int(i), *race->carList[i]);
    }
    ControlMiniMap();
    ControlCurveIndicator();
    ChangeLeftAndRightPosition();
    InitCameraChoice();
}

void SingleRaceView::FillRankEntry(int index, BaseCar& car) {
    static const Color teamColors[] = {
        {0.3019608f, 0.45882353f, 0.972549f, 1}, {0, 0.5019608f, 1, 1}, {1, 0, 0, 1}, {1, 1, 0, 1}};
    playerRankList[index] = car.Rank();
    if (!rankedMatch || index >= maxCars || index >= rankedMatch->Place().ChildCount()) return;
    SceneObject& entry = rankedMatch->Place().Child(index).Owner();
    entry.SetActive(true);
    uiRankList.push_back(&entry.Rect());

    bool isLocal = &car == localCarScript.Get();
    LevelManager* level = race->LevelMgr();
    std::string name = car.PlayerName;
    if (name.empty() && level) {
        name = level->GetCarName(car.BornID);
        std::string icon = level->GetCarHeadIcon(car.BornID);
        Ref<SceneObject> head = Find(entry, "Player/imgHead/HeadIcon");
        if (head && !icon.empty()) UIManager::SetUIImage(head.Get(), "ui/headicon", icon);
    }
    if (name.empty() && isLocal) name = "你";
    if (auto text = Find<Text>(entry, "Player/text")) text->SetText(name);
    int team = level ? level->GetCarTeam(car.BornID, isLocal) : 0;
    bool hasColor = (team != 0 || isLocal) && team >= 0 && team < int(std::size(teamColors));
    if (auto back = Find<RawImage>(entry, "Player")) {
        float alpha = back->Alpha();  // the view decides how much of the road shows through
        back->SetColor(hasColor ? teamColors[team] : Color{0, 0, 0, 1});
        back->SetAlpha(alpha);
    }
    Show(Find(entry, "Player/textScore"), false);
    Show(Find(entry, "Player/Finish"), false);
    PlaceRankEntry(index, playerRankList[index]);
}

void SingleRaceView::InitCameraChoice() {
    if (startSetting || !race || !race->traceCamera) return;
    race->traceCamera->SetCurrentCameraIdx(SettingSystem::GetCameraIdx());
    startSetting = true;
}
