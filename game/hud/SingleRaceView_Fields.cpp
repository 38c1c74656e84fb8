#include "engine/animation/Animator.h"
#include "engine/classes/Describe.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/hud/ButtonCtrl.h"
#include "game/hud/SingleRaceView.h"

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
#undef FIELD
    DescribeCombos(about), DescribeIndicator(about), DescribeTuningPage(about);

    // what the view's buttons call
#define OPERATION(name) about.Operation(#name, &SingleRaceView::name)
    OPERATION(OnPressLeftSteer), OPERATION(OnReleaseLeftSteer), OPERATION(OnPressRightSteer),
        OPERATION(OnReleaseRightSteer);
    OPERATION(OnPressHandBrake), OPERATION(OnReleaseHandBrake), OPERATION(OnClickNitro), OPERATION(OnReleaseNitro);
    OPERATION(OnClickTurbo), OPERATION(OnReleaseTurbo), OPERATION(OnOneKeyDriftBtnClicked), OPERATION(OnTogglePlaying);
    OPERATION(OnToggleHideCarsClick);
    OPERATION(CheckMouseOrTouch), OPERATION(OnTouchScreenBegin), OPERATION(OnTouchScreenEnd);
    OPERATION(StartShadowType), OPERATION(ToggleShowSoftLightPanel), OPERATION(OnSoftLightToggle),
        OPERATION(ToggleDynamicEnvMap);
    OPERATION(ToggleShowInputSettingPanel), OPERATION(ExitSetting), OPERATION(ReturnGarage);
#undef OPERATION
}
