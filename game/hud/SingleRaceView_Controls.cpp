// Driving by buttons and swipes: everything ends as a flag that the local car's input reads in its next step.
#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarDriveController.h"
#include "game/cars/LocalCarDrive.h"
#include "game/hud/ButtonCtrl.h"
#include "game/hud/HudObjects.h"
#include "game/hud/SingleRaceView.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/race/RaceBase.h"
#include "game/tutorial/NoobGuideModule.h"

using hud::Find;
using hud::Show;

namespace {
// TellGuide hands these to the guide module as plain numbers, from 1 for guideLeft to 4 for
// guideNitro, so their order matters.
enum GuideButton { guideLeft = 1, guideRight, guideDrift, guideNitro };
}

// Walks from the race to its local car, the controller and the current drive object. The result is
// null at any gap on that way, and also when the current drive is of another kind, so callers
// check it each time.
LocalCarDrive* SingleRaceView::LocalDrive() const {
    BaseCar* car = race ? race->localCarScript.Get() : nullptr;
    CarDriveController* controller = car ? car->GetCarDriveController() : nullptr;
    return controller ? dynamic_cast<LocalCarDrive*>(controller->currentDriveObj.get()) : nullptr;
}

// Presses ask for this one and releases for LocalDrive: nothing can be pressed outside the running
// race, yet a button still held when its status changes can be let go.
LocalCarDrive* SingleRaceView::RacingDrive() const {
    return race && race->CurrentRaceStatus() == RaceStatus::eRacingContinue ? LocalDrive() : nullptr;
}

void SingleRaceView::TellGuide(int button, bool isPressed) {
    if (IsNewbieRace()) NoobGuideModule::instance()->UpdateUserInput(button, isPressed);
}

// --- steering and brake ---------------------------------------------------------------------------------------------

void SingleRaceView::OnPressLeftSteer() {
    TellGuide(guideLeft, true);
    // The comma keeps both calls under the condition, so the button looks pressed only if a drive
    // took the press.
    if (LocalCarDrive* drive = RacingDrive()) drive->PressLeftSteer(), ShowSteerPressed(true, true);
}

void SingleRaceView::OnReleaseLeftSteer() {
    TellGuide(guideLeft, false);
    if (LocalCarDrive* drive = LocalDrive()) drive->ReleaseLeftSteer();
    // Outside the condition, so that the button returns to normal even when there is no drive
    // left.
    ShowSteerPressed(true, false);
}

void SingleRaceView::OnPressRightSteer() {
    TellGuide(guideRight, true);
    if (LocalCarDrive* drive = RacingDrive()) drive->PressRightSteer(), ShowSteerPressed(false, true);
}

void SingleRaceView::OnReleaseRightSteer() {
    TellGuide(guideRight, false);
    if (LocalCarDrive* drive = LocalDrive()) drive->ReleaseRightSteer();
    ShowSteerPressed(false, false);
}

void SingleRaceView::ShowSteerPressed(bool isLeft, bool isPressed) {
    static constexpr float ctrlBtnScale_direction = 1.1f, ctrlBtnScale_duration = 0.1f;
    // The code below knows only two sets of masks and buttons, one for eType1 and one for eType3.
    if (inputPanelType == InputPanelType::eType2) return;
    bool isType1 = inputPanelType == InputPanelType::eType1;
    Show(isType1 ? (isLeft ? leftBtnMask : rightBtnMask) : (isLeft ? leftBtnMask3 : rightBtnMask3), isPressed);
    Ref<ButtonCtrl> button =
        isType1 ? (isLeft ? leftSteerCP1 : rightSteerCP1) : (isLeft ? leftSteerCP3 : rightSteerCP3);
    float size = isPressed ? ctrlBtnScale_direction : 1;
    // Grows the button to 1.1 on a press and back to 1 on release, in x and y only.
    if (button) Tweens::Scale(button->Place(), Vector3{size, size, 1}, ctrlBtnScale_duration);
}

void SingleRaceView::OnPressHandBrake() {
    TellGuide(guideDrift, true);
    if (LocalCarDrive* drive = RacingDrive()) drive->PressHandBrake(), Show(handBrakeEffect, true);
}

void SingleRaceView::OnReleaseHandBrake() {
    TellGuide(guideDrift, false);
    if (LocalCarDrive* drive = LocalDrive()) drive->ReleaseHandBrake();
    Show(handBrakeEffect, false);
}

/// Without buttons for both hands, the side that was pressed first wins until it is let go.
void SingleRaceView::ShieldSteering() {
    LocalCarDrive* drive = LocalDrive();
    if (!drive) return;
    if (inputPanelType != InputPanelType::eType2) {
        // Clears what eType2 may have left behind, or a side could stay blocked after a change of
        // layout.
        drive->shieldLeft = drive->shieldRight = false;
        return;
    }
    // Both are worked out from the shields of the last call, before any of them changes below.
    bool isLeft = drive->isPressLeft() && !drive->shieldLeft, isRight = drive->isPressRight() && !drive->shieldRight;
    if (drive->shieldLeft) {
        if (!drive->shieldRight && !isRight) drive->shieldLeft = false;
    } else {
        // With left held, the right side is shielded and a later press there does nothing. When
        // left is let go, this call lifts that shield, and the next one sees right as pressed and
        // shields left. If both begin in the same call, left wins.
        drive->shieldRight = isLeft;
        drive->shieldLeft = !isLeft && isRight;
    }
}

void SingleRaceView::RefreshCarInputUI() {
    if (IsNewbieRace() || !race || !localCarScript || !localCarScript->GetCarDriveController()) return;
    const CarDriveController& controller = *localCarScript->GetCarDriveController();
    // The masks follow what the controller reports, not the buttons themselves, so steering from
    // another source shows as well. Both layouts are set, whichever is visible.
    Show(leftBtnMask, controller.HasLeft()), Show(leftBtnMask3, controller.HasLeft());
    Show(rightBtnMask, controller.HasRight()), Show(rightBtnMask3, controller.HasRight());
}

// --- nitro and turbo ------------------------------------------------------------------------------------------------

void SingleRaceView::OnClickNitro() {
    TellGuide(guideNitro, true);
    // In a newbie race the press has gone to the guide above and ends here, without touching the
    // drive's flag.
    LocalCarDrive* drive = IsNewbieRace() ? nullptr : RacingDrive();
    if (!drive || !carDynac) return;
    // Set even when there is nothing to fire; the check below only decides whether the empty sign
    // plays.
    drive->pressUINitro = true;
    NitroReading nitro = ReadNitro();
    // hasFirst and some remaining nitro are needed in either case, and while isFirstLevel is set
    // hasSecond is needed too. With isFirstLevel set and hasSecond false the sign plays, however
    // much remains.
    bool canFire = (!nitro.isFirstLevel || nitro.hasSecond) && nitro.hasFirst && nitro.remain > 0;
    if (canFire) return;
    const AnimatorEX& empty = animatorSet[Nitrogen_Empty];
    Show(empty.animator, true);
    empty.PlayAnimatorState(0);
}

void SingleRaceView::OnReleaseNitro() {
    TellGuide(guideNitro, false);
    if (IsNewbieRace()) return;
    if (LocalCarDrive* drive = LocalDrive()) drive->pressUINitro = false;
}

void SingleRaceView::OnClickTurbo() {
    if (LocalCarDrive* drive = RacingDrive(); drive && carDynac) drive->pressUITurbo = true;
}

void SingleRaceView::OnReleaseTurbo() {
    // Needs neither a running race nor carDynac, unlike the press, so the flag can still be
    // cleared after the race has stopped.
    if (LocalCarDrive* drive = LocalDrive()) drive->pressUITurbo = false;
}

/// Buttons come alive with the race; then those for nitro follow what the bottle allows.
void SingleRaceView::__UpdateNitrogenButton() {
    if (IsNewbieRace() || !race) return;
    bool isOn = race->CurrentRaceStatus() >= RaceStatus::eRacingContinue;
    // Runs only when the race status crosses eRacingContinue, in either direction, not in each
    // call.
    if (isOn != areButtonsOn) {
        areButtonsOn = isOn;
        __ChangeNitroLv1Interactable(isOn);
        __ChangeBrakeInteractable(isOn);
        // No real state is -1, so the comparison below is sure to fail and the nitro buttons are
        // set afresh.
        m_curNitroState = -1;
    }
    if (!isOn) return;
    // 0 is too little for any level, 1 is enough for the first level only, 2 is enough for both.
    int state = !IsEnoughMinNitroLevel(0) ? 0 : !IsEnoughMinNitroLevel(1) ? 1 : 2;
    if (state == m_curNitroState) return;
    m_curNitroState = state;
    __ChangeNitroLv1Interactable(state > 0);
    if (state > 0) __ChangeNitroLv2Interactable(state > 1);
}

static void SetUsable(std::initializer_list<Ref<Button>> buttons, bool isOn) {
    // Empty references are passed over, so a layout may lack some of the buttons.
    for (const Ref<Button>& button : buttons)
        if (button) button->SetInteractable(isOn);
}

void SingleRaceView::__ChangeNitroLv1Interactable(bool isOn) {
    SetUsable({m_panel1_LeftNitrogenBtn1, m_panel1_RightNitrogenBtn1, m_panel3_RightNitrogenBtn1}, isOn);
}

void SingleRaceView::__ChangeNitroLv2Interactable(bool isOn) {
    // While level 1 is being ejected the second-level buttons are left as they are.
    if (carDynac && carDynac->CarNitroEjectingLevel() == 1) return;
    SetUsable({m_panel1_LeftNitrogenBtn2, m_panel1_RightNitrogenBtn2, m_panel3_RightNitrogenBtn2}, isOn);
}

void SingleRaceView::__ChangeBrakeInteractable(bool isOn) {
    SetUsable({m_panel1_LeftBrakeBtn1, m_panel1_RightBrakeBtn1, m_panel3_RightBrakeBtn1}, isOn);
}

// --- swipes ---------------------------------------------------------------------------------------------------------

void SingleRaceView::OnSwipeUp() {
    if (inputPanelType != InputPanelType::eType2) return;
    if (LocalCarDrive* drive = LocalDrive()) drive->OnSwipeUp();
}

void SingleRaceView::OnSwipeDown() {
    if (inputPanelType != InputPanelType::eType2) return;
    if (LocalCarDrive* drive = LocalDrive()) drive->OnSwipeDown();
}

void SingleRaceView::OnTouchScreenBegin(Vector2 position) {
    touchDown = true;
    touchPos = position;
}

void SingleRaceView::OnTouchScreenEnd(Vector2 position) {
    static constexpr float shortestSwipe = 80;  ///< px
    // An end without a beginning is ignored, and one beginning serves a single end.
    if (!std::exchange(touchDown, false)) return;
    // Only the vertical way counts, and only upwards: from y 100 to 181 fires nitro, to 180 does
    // not.
    if (position.y - touchPos.y > shortestSwipe) OnClickNitro();
}

void SingleRaceView::CheckMouseOrTouch() {
    if (Input::TouchCount() == 0) return;
    // Looks at the first touch alone; further fingers do not start or end a swipe.
    const Touch& touch = Input::Touches().front();
    if (touch.phase == TouchPhase::Began) OnTouchScreenBegin(touch.position);
    if (touch.phase == TouchPhase::Ended) OnTouchScreenEnd(touch.position);
}

// --- layout ---------------------------------------------------------------------------------------------------------

void SingleRaceView::InitNitrogenInputPanels() {
    inputPanels = {{InputPanelType::eType1, inputPanel1},
                   {InputPanelType::eType2, inputPanel2},
                   {InputPanelType::eType3, inputPanel3}};
    // try_emplace leaves an existing set alone, so the buttons of a layout are looked up once even
    // if this is called again.
    for (auto& [type, panel] : inputPanels)
        if (auto [made, isNew] = nitrogenBtns.try_emplace(type); isNew) made->second.InitNitrogenBtn(panel.Get());
}

void SingleRaceView::OnLocalPlayerSteeringTypeToggle() {
    if (!localCarScript) return;
    // The argument tells whether the steering buttons show, hence the negation: with tilt steering
    // on they are hidden. The setting itself is read here, not flipped.
    toggleEnableAccerSteeringIsOn(!toggleEnableAccerSteering);
    if (carDynac) carDynac->SteeringData().enableAcceralaterInput = toggleEnableAccerSteering;
    nitrogenBtns[inputPanelType].ChangeNitrogenLevel(localCarScript.Get(), toggleEnableAccerSteering);
    // Hidden before the reference moves to the current panel's effect, since afterwards nothing
    // here could reach the old one.
    Show(handBrakeEffect, false);
    const Ref<SceneObject>& panel = inputPanels[inputPanelType];
    handBrakeEffect = panel ? Find(*panel, "FX_RightBrakeBtnCP3") : nullptr;
    Show(handBrakeEffect, false);
}

/// What tilting the device makes superfluous.
void SingleRaceView::toggleEnableAccerSteeringIsOn(bool isOn) {
    if (inputPanel1)
        for (const char* path :
             {"LeftSteer", "LeftSteer/LeftBtn", "RightSteer/RightBtn", "LeftNitrogenBtn1", "LeftBrakeBtn"})
            Show(Find(*inputPanel1, path), isOn);
    if (inputPanel3)
        for (const char* path : {"RightSteer/RightBtnCP3", "LeftSteer/LeftBtnCP3", "RightSteer", "LeftSteer"})
            Show(Find(*inputPanel3, path), isOn);
}

void SingleRaceView::OnInputTypeChanged() {
    // Walks the map that InitNitrogenInputPanels fills; before that there is nothing to switch.
    // Hidden panels get their nitrogen buttons refreshed too.
    for (auto& [type, panel] : inputPanels) {
        Show(panel, type == inputPanelType);
        nitrogenBtns[type].ChangeNitrogenLevel(localCarScript.Get(), toggleEnableAccerSteering);
    }
}

void SingleRaceView::SetCurrentInputType(InputPanelType type) {
    // Set first, because OnInputTypeChanged compares each panel with it.
    inputPanelType = type;
    OnInputTypeChanged();
}

void SingleRaceView::OnBtnType1Clicked(bool isOn) {
    // Only switching on selects a layout; a call with false changes nothing.
    if (isOn) SetCurrentInputType(InputPanelType::eType1);
}
void SingleRaceView::OnBtnType2Clicked(bool isOn) {
    if (isOn) SetCurrentInputType(InputPanelType::eType2);
}
void SingleRaceView::OnBtnType3Clicked(bool isOn) {
    if (isOn) SetCurrentInputType(InputPanelType::eType3);
}

void SingleRaceView::OnOneKeyDriftBtnClicked(bool) {
    // The setting is read from the toggle itself, not from the argument.
    if (carDynac && toggleOneKeyDrift)
        carDynac->SteeringData().oneKeyDriftingSetting.enableOneKeyDrifting = toggleOneKeyDrift->IsOn();
}
