/*
 * Runs the controls of a race replay: play and pause, restart, speed, camera and the way out, with
 * a progress bar and images of the keys held in the recording. OnStart binds the buttons and keeps
 * the local car; OnLateFrame then reads the race time and the car's CarRecordDrive to update the
 * display. Speed lives in curTimeScale as well as in the global Time scale, so changes go through
 * SetSpeed, and leaving puts the scale back to 1. An unsaved replay asks first whether to save.
 */
#include "game/hud/RecordRaceView.h"

#include "engine/assets/Assets.h"
#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarDriveController.h"
#include "game/cars/CarRecordDrive.h"
#include "game/cars/RecordModel.h"
#include "game/core/GlobalStrings.h"
#include "game/core/MessageIds.h"
#include "game/core/SceneChange.h"
#include "game/hud/FadeInOutAnimatorNumber.h"
#include "game/hud/HudObjects.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/race/RecordManager.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/ui/LuaManager.h"
#include "game/ui/MessageBox.h"
#include "game/ui/UIManager.h"

using hud::Find;
using hud::Show;

RecordRaceView::RecordRaceView() = default;
// Defined here, where FadeInOutAnimatorNumber is a complete type, as std::unique_ptr needs in
// order to delete one.
RecordRaceView::~RecordRaceView() = default;

void RecordRaceView::Describe(ClassDescription<RecordRaceView>&) {}

void RecordRaceView::OnStart() {
    btnPlay = Bind("BtnPlay", &RecordRaceView::OnBtnPlayClick);
    // Both buttons share one handler, which toggles; ShowPaused then leaves just the fitting one
    // in sight.
    btnPause = Bind("BtnPause", &RecordRaceView::OnBtnPlayClick);
    Bind("BtnRestart", &RecordRaceView::OnBtnRestartClick);
    Bind("BtnQuickPlay", &RecordRaceView::OnBtnQuickPlayClick);
    Bind("BtnSlowPlay", &RecordRaceView::OnBtnSlowPlayClick);
    Bind("BtnCamera", &RecordRaceView::OnBtnCameraClick);
    Bind("BtnExit", &RecordRaceView::OnBtnExitClick);
    txtTimeScale = Find<Text>(Owner(), "TxtTimeScale");
    txtCameraIndex = Find<Text>(Owner(), "BtnCamera/TxtCameraIndex");
    progressRaceTime = Find<Slider>(Owner(), "ProgressRaceTime");
    left = FindKey("ImgLeftPress"), right = FindKey("ImgRightPress");
    nitro = FindKey("ImgNitroPress"), brake = FindKey("ImgBrakePress");
    ShowPaused(false);
    if (txtCameraIndex) txtCameraIndex->SetText("1");
    if (txtTimeScale) txtTimeScale->SetText("X " + ToText(int(Time::Scale())));
    if (auto picture = Find<Image>(Owner(), "CountDown")) {
        std::vector<std::shared_ptr<Sprite>> numbers;
        for (int number = 1; number <= 3; ++number)
            numbers.push_back(Assets::Load<Sprite>("ui/singlerace", "sp_singlerace_rank_" + ToText(number)));
        countDown = std::make_unique<FadeInOutAnimatorNumber>(*picture, std::move(numbers));
    }
    auto race = RaceMode::instance()->RaceController();
    if (!race) return;
    // Taken once. Without a race it stays empty, ReplayDrive gives null and the key images remain
    // unlit.
    localCar = race->localCarScript;
    race->evtStartCountDown.Add(this, &RecordRaceView::CountDown);
}

void RecordRaceView::OnDestroyed() {
    // The race may outlive the view, and its event must not call a view that is gone.
    if (auto race = RaceMode::instance()->RaceController())
        race->evtStartCountDown.Remove(this, &RecordRaceView::CountDown);
}

void RecordRaceView::CountDown() {
    if (!countDown) return;
    countDown->SetFadeTime(3);
    countDown->Play();
}

Ref<SceneObject> RecordRaceView::Bind(const char* name, void (RecordRaceView::*handler)()) {
    if (auto button = Find<Button>(Owner(), name)) button->onClick.Add(this, handler);
    // Returns the object even if it has no Button, so it can still be shown and hidden.
    return Find(Owner(), name);
}

RecordRaceView::KeyImage RecordRaceView::FindKey(const char* name) const {
    // Each key is a pair of images, the second named with "Bright" at the end; one of the two is
    // shown at a time.
    KeyImage key{Find(Owner(), name), Find(Owner(), std::string(name) + "Bright")};
    key.Show(false);
    return key;
}

void RecordRaceView::KeyImage::Show(bool isHeld) const {
    hud::Show(plain, !isHeld);
    hud::Show(bright, isHeld);
}

CarRecordDrive* RecordRaceView::ReplayDrive() const {
    CarDriveController* controller = localCar ? localCar->GetCarDriveController() : nullptr;
    // Null unless the car is driven by a recording at this moment. It is asked for anew on each
    // call, so no pointer to a replaced drive object is kept.
    return controller ? dynamic_cast<CarRecordDrive*>(controller->currentDriveObj.get()) : nullptr;
}

void RecordRaceView::OnLateFrame() {
    auto race = RaceMode::instance()->RaceController();
    if (!race) return;
    if (countDown) countDown->Update();
    int length = RecordModel::instance()->EndRaceTime();  // ms
    // The race time is in seconds and the length in milliseconds: 45 s of a 90000 ms replay gives
    // 0.5. A length of 0 must be skipped because of the division.
    if (progressRaceTime && length > 0) progressRaceTime->SetValue(race->RaceTime() * 1000 / float(length));
    const CarRecordDrive* drive = ReplayDrive();
    if (!drive) return;
    left.Show(drive->hasLeft), right.Show(drive->hasRight);
    brake.Show(drive->hasHandBrake), nitro.Show(drive->hasNitro);
}

// --- playing --------------------------------------------------------------------------------------------------------

void RecordRaceView::ShowPaused(bool isPaused) {
    Show(btnPlay, isPaused);
    Show(btnPause, !isPaused);
}

void RecordRaceView::OnBtnPlayClick() {
    auto race = RaceMode::instance()->RaceController();
    // Outside the running race, as during the countdown, the button does nothing.
    if (!race || race->CurrentRaceStatus() != RaceStatus::eRacingContinue) return;
    race->ToggleRace();
    ShowPaused(race->IsPause());
    // Brings back the speed chosen before the pause, whatever scale the toggle left behind.
    if (!race->IsPause()) Time::SetScale(timeScales[curTimeScale]);
}

void RecordRaceView::SetSpeed(int index) {
    // The index must lie within timeScales, as it is not checked here; the two callers that step
    // through the range keep to its ends.
    curTimeScale = index;
    Time::SetScale(timeScales[index]);
    if (txtTimeScale) txtTimeScale->SetText("X " + ToText(timeScales[index]));
}

void RecordRaceView::OnBtnRestartClick() {
    auto race = RaceMode::instance()->RaceController();
    if (!race) return;
    if (txtCameraIndex) txtCameraIndex->SetText("1");
    SetSpeed(normalSpeed);
    // A paused race is resumed before it restarts, and the clock goes back to 0 first. The camera
    // is set to 1 to agree with the label written above.
    race->ResumeRace();
    race->SetRaceTime(0);
    race->RestartRace();
    if (race->traceCamera) race->traceCamera->SetCurrentCameraIdx(1);
    ShowPaused(false);
}

// Either button leads back to normal speed at an end of the range.
void RecordRaceView::OnBtnQuickPlayClick() {
    // A scale of 0 means paused; SetSpeed would set time moving again while the play button is
    // still shown.
    if (Time::Scale() == 0) return;
    bool isAtEnd = curTimeScale == int(timeScales.size()) - 1;
    // From any slow speed it jumps straight to normal, not one step up. With five speeds and the
    // normal one at index 2, index 0 leads to 2, 2 to 3, and 4 back to 2.
    SetSpeed(curTimeScale < normalSpeed || isAtEnd ? normalSpeed : curTimeScale + 1);
}

void RecordRaceView::OnBtnSlowPlayClick() {
    if (Time::Scale() == 0) return;
    // Both ends lead to normal, the fastest too. With the same five speeds, index 3 leads to 2, 2
    // to 1, and 0 back to 2.
    bool isAtEnd = curTimeScale == 0 || curTimeScale == int(timeScales.size()) - 1;
    SetSpeed(isAtEnd ? normalSpeed : curTimeScale - 1);
}

void RecordRaceView::OnBtnCameraClick() {
    auto race = RaceMode::instance()->RaceController();
    if (!race || !race->traceCamera) return;
    race->traceCamera->NeedSwitchCamera();
    // Read after the switch was requested, so that the label takes its number from the camera and
    // not from a count of its own.
    if (txtCameraIndex) txtCameraIndex->SetText(ToText(race->traceCamera->CurrentCameraIdx()));
}

// --- leaving --------------------------------------------------------------------------------------------------------

void RecordRaceView::OnBtnExitClick() {
    // A replay that is already on file can be left at once. Otherwise the view stays open until
    // one of the two answers calls back.
    if (RecordManager::instance()->IsCurrentRecordExist()) Leave();
    else
        MessageBox::ShowMsgBox(idAsksToSaveRecord, {this, &RecordRaceView::OnSaveRecord},
                               {this, &RecordRaceView::OnCancelSave});
}

void RecordRaceView::Leave() {
    // The time scale is global, so without this the garage would run at the replay's speed.
    Time::SetScale(1);
    UIManager::instance()->DestroyUI(Owner().Name());
    SceneChange::LoadScene(DravikSceneConfig::GARAGE_02);
}

void RecordRaceView::OnCancelSave() { Leave(); }

void RecordRaceView::OnSaveRecord() {
    RecordManager& records = *RecordManager::instance();
    // Below the limit the record is appended here, and the view closes only if that worked. At the
    // limit nothing is written: the race is reset, the view goes, and the script's record panel
    // takes over without the garage being loaded from here.
    if (records.RecordFilesNum() < RecordManager::MAX_RECORD_FILE) {
        if (records.AppendRecordFile()) Leave();
        else MessageBox::ShowMsgBox(idRecordNotSaved);  // he may try again, or leave without it
        return;
    }
    if (auto race = RaceMode::instance()->RaceController()) race->Reset();
    Time::SetScale(1);
    UIManager::instance()->DestroyUI(Owner().Name());
    LuaManager::instance()->CallFunction("RecordFilePanel.OnSaveRecord");
}
