// The page on which developers tune the player's car and the picture while a race runs. F2 opens it.
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/cars/BaseCar.h"
#include "game/hud/HudObjects.h"
#include "game/hud/SingleRaceView.h"
#include "game/hud/SingleRaceViewParts.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/race/RaceBase.h"
#include "game/render/SoftLight.h"
#include "game/services/HardwareInfo.h"

using hud::Find;
using hud::Show;

// Holds the widgets and handlers of the tuning page apart from the view. SingleRaceView creates
// it, keeps it in tuningPage and forwards its own calls to it; the page reaches car, race and view
// flags back through the view reference.
struct SingleRaceView::TuningPage {
    explicit TuningPage(SingleRaceView& view) : view(view) {}

    void InitTuningFields();
    void InitTuningPage();
    void ExitSetting();
    void OnTabBtnDebugClicked();
    void OnTabBtnInputClicked();
    void OnSettingPanelTypeChanged();
    void InitSoftLightPanel();
    void ToggleShowSoftLightPanel();
    void OnSoftLightToggle(bool isOn);
    void OnDownSampleChanged(float value);
    void OnBlurSizeChanged(float value);
    void OnBlurCountChanged(float value);
    void OnBirghtnessChanged(float value);

    // Not owned. The view holds this page, and the handlers added below use this reference for as
    // long as they can be called.
    SingleRaceView& view;

    // authored
    Ref<SceneObject> panelDebug, panelInput, subSettingPanelParent;
    Ref<Button> tabBtnDebug, tabBtnInput;
    Ref<Toggle> toggleInputType1, toggleInputType2, toggleInputType3, toggleConfigLevel;
    Ref<InputField> inputTxtJudgeAngle, inputTxtKeyCtrlRotCom, inputTxtKeyCtrlRotFast, inputTxtAccerCtrlRotCom;
    Ref<InputField> inputTxtAccerCtrlRotFast, inputTxtAccumTime, inputTxtSensitivity, inputTxtCommonJudgeAngle;
    Ref<InputField> inputTxtRotSpeedDampingScale;

    // Unlike the toggles above, these are not described as fields: InitTuningPage looks them up by
    // name under panelDebug.
    Ref<Toggle> toggleDriftingAid, toggleSteeringCtrlRotSpeed, toggleUseOperateIndicate;
    // Changing this shows nothing by itself; OnSettingPanelTypeChanged turns it into visible
    // panels.
    SettingPanelType settingPanelType = SettingPanelType::eDebug;
    Ref<SceneObject> softLightPanel, operationPanel;
    // Null when there is no race, no camera object or no SoftLight on it, so each handler tests it
    // before writing.
    Ref<SoftLight> softLight;
    Ref<Text> downSampleTxtValue, blurSizeTxtValue, blurCountTxtValue, brightnessTxtValue;
};

// Describes the page's authored widgets as fields of SingleRaceView, although they live in
// TuningPage. PartField gets both steps of the way: the view's tuningPage and the member inside
// it.
void SingleRaceView::DescribeTuningPage(ClassDescription<SingleRaceView>& about) {
// One word gives both the described name and the member: FIELD(panelInput) passes "panelInput" and
// &TuningPage::panelInput. Renaming a member therefore also changes the name under which its data
// is known.
#define FIELD(name) PartField(about, #name, &SingleRaceView::tuningPage, &TuningPage::name)
    FIELD(panelDebug), FIELD(panelInput), FIELD(subSettingPanelParent), FIELD(tabBtnDebug), FIELD(tabBtnInput);
    FIELD(toggleInputType1), FIELD(toggleInputType2), FIELD(toggleInputType3), FIELD(toggleConfigLevel);
    FIELD(inputTxtJudgeAngle), FIELD(inputTxtKeyCtrlRotCom), FIELD(inputTxtKeyCtrlRotFast);
    FIELD(inputTxtAccerCtrlRotCom), FIELD(inputTxtAccerCtrlRotFast), FIELD(inputTxtAccumTime);
    FIELD(inputTxtSensitivity), FIELD(inputTxtCommonJudgeAngle), FIELD(inputTxtRotSpeedDampingScale);
#undef FIELD
}

// Has to run before the other methods here, which go through tuningPage at once.
void SingleRaceView::MakeTuningPage() { tuningPage = std::make_shared<TuningPage>(*this); }
void SingleRaceView::InitTuningPage() {
    tuningPage->InitTuningFields();
    tuningPage->InitTuningPage();
}
void SingleRaceView::ToggleShowSoftLightPanel() { tuningPage->ToggleShowSoftLightPanel(); }
void SingleRaceView::OnSoftLightToggle(bool isOn) { tuningPage->OnSoftLightToggle(isOn); }
void SingleRaceView::ExitSetting() { tuningPage->ExitSetting(); }
// F2 flips the page between shown and hidden. Without a race, or in a network race, the key does
// nothing.
void SingleRaceView::UpdateTuningPage() {
    const Ref<SceneObject>& page = tuningPage->subSettingPanelParent;
    bool isAllowed = race && !race->IsNetworkControlRace();  // against others nobody tunes his car
    if (page && isAllowed && Input::WentDown(Key::F2)) page->SetActive(!page->IsActiveSelf());
}

// Ties the input fields directly to numbers in the car's own data. Without a car it returns before
// touching any field or brake button.
void SingleRaceView::TuningPage::InitTuningFields() {
    if (!view.carDynac) return;
    // The two brake buttons are shown only while one-key drifting is off.
    bool hasBrakeButtons = !view.carDynac->SteeringData().oneKeyDriftingSetting.enableOneKeyDrifting;
    Show(view.leftBrakeBtnObj, hasBrakeButtons);
    Show(view.rightBrakeBtnObj, hasBrakeButtons);

    // References, not copies: what is typed must reach the data that the car itself holds.
    CarFakeDriftExt& drift = view.carDynac->FakeDriftExtData();
    auto& tilt = view.carDynac->SteeringData().acceralaterControlSteering;
    // Connects one field with one float. Old handlers are cleared first, so SetText can't write
    // through one of them and a repeated call doesn't pile them up.
    auto bind = [this](const Ref<InputField>& field, float& value) {
        if (!field) return;
        field->onValueChanged.Clear();
        field->SetText(ToText(value));
        // The float lives inside the car's data, so the handler keeps the car's Ref next to the
        // float's address and tests it before each write.
        field->onValueChanged.Add([car = view.carDynac, &value](const std::string& text) {
            // Text that doesn't parse as a number stores 0, also while the player is still typing:
            // an emptied field sets the value to 0 until digits follow.
            if (car) value = float(ParseNumber(text).value_or(0));
        });
    };
    bind(inputTxtJudgeAngle, drift.acceralaterJudgeAngle);
    bind(inputTxtKeyCtrlRotCom, drift.carForwardRotSpeedKeyCtrlCommon);
    bind(inputTxtKeyCtrlRotFast, drift.carForwardRotSpeedKeyCtrlFast);
    bind(inputTxtAccerCtrlRotCom, drift.carForwardRotSpeedAccerCtrlCommon);
    bind(inputTxtAccerCtrlRotFast, drift.carForwardRotSpeedAccerCtrlFast);
    bind(inputTxtSensitivity, tilt.steeringSensitivity);
    // The same member name as in the first binding, but in the steering data: the two angles are
    // separate values.
    bind(inputTxtCommonJudgeAngle, tilt.acceralaterJudgeAngle);
    bind(inputTxtRotSpeedDampingScale, drift.carForwardRotSpeedDampingScaleInAcceralater);
}

// Hooks up tabs and toggles, then looks up what lies under panelDebug. Handlers are added without
// clearing earlier ones, so this is meant for one call per page; a second would make each click
// act twice.
void SingleRaceView::TuningPage::InitTuningPage() {
    if (tabBtnDebug) tabBtnDebug->onClick.Add(this, &TuningPage::OnTabBtnDebugClicked);
    if (tabBtnInput) tabBtnInput->onClick.Add(this, &TuningPage::OnTabBtnInputClicked);
    // The input types are handled by the view itself, so these handlers are bound to it and not to
    // the page.
    if (toggleInputType1) toggleInputType1->onValueChanged.Add(&view, &SingleRaceView::OnBtnType1Clicked);
    if (toggleInputType2) toggleInputType2->onValueChanged.Add(&view, &SingleRaceView::OnBtnType2Clicked);
    if (toggleInputType3) toggleInputType3->onValueChanged.Add(&view, &SingleRaceView::OnBtnType3Clicked);
    // The page starts closed; UpdateTuningPage opens it.
    Show(subSettingPanelParent, false);
    // Everything below searches under panelDebug, and InitSoftLightPanel dereferences it.
    if (!panelDebug) return;

    toggleDriftingAid = Find<Toggle>(*panelDebug, "DriftingAid");
    toggleSteeringCtrlRotSpeed = Find<Toggle>(*panelDebug, "UseSteeringCtrlRotSpeedToggle");
    toggleUseOperateIndicate = Find<Toggle>(*panelDebug, "UseOperateIndicate");
    if (toggleConfigLevel) toggleConfigLevel->SetIsOn(HardwareInfo::IsHighConfig());
    // The toggle takes the car's present setting before its handler is added, so this first change
    // isn't written back.
    if (toggleDriftingAid && view.carDynac) {
        toggleDriftingAid->SetIsOn(view.carDynac->FakeDriftExtData().enableDriftingAssistant);
        toggleDriftingAid->onValueChanged.Add([car = view.carDynac](bool isOn) {
            if (car) car->FakeDriftExtData().enableDriftingAssistant = isOn;
        });
    }
    if (toggleSteeringCtrlRotSpeed && view.carDynac) {
        toggleSteeringCtrlRotSpeed->SetIsOn(view.carDynac->FakeDriftExtData().useSteeringControlRotSpeedInAcceralater);
        toggleSteeringCtrlRotSpeed->onValueChanged.Add([car = view.carDynac](bool isOn) {
            if (car) car->FakeDriftExtData().useSteeringControlRotSpeedInAcceralater = isOn;
        });
    }
    // Needs no car, because the flag belongs to the view.
    if (toggleUseOperateIndicate) {
        toggleUseOperateIndicate->SetIsOn(view.showOperateIndicateBar);
        toggleUseOperateIndicate->onValueChanged.Add([this](bool isOn) {
            view.showOperateIndicateBar = isOn;
            // Switching off hides the bar at once, while switching on only sets the flag here.
            if (!isOn) view.SetOperateIndicateVisible(false);
        });
    }
    InitSoftLightPanel();
}

// The glow panel and the operation panel take turns. If the glow panel was hidden, wasShown is
// false: it appears and the other disappears. The state is read first because the next line
// changes it.
void SingleRaceView::TuningPage::ToggleShowSoftLightPanel() {
    if (!softLightPanel || !panelDebug || !operationPanel) return;
    bool wasShown = softLightPanel->IsActiveSelf();
    softLightPanel->SetActive(!wasShown);
    operationPanel->SetActive(wasShown);
}

// Both tabs work alike: store the type, then let OnSettingPanelTypeChanged show one panel and hide
// the other.
void SingleRaceView::TuningPage::OnTabBtnDebugClicked() {
    settingPanelType = SettingPanelType::eDebug;
    OnSettingPanelTypeChanged();
}
void SingleRaceView::TuningPage::OnTabBtnInputClicked() {
    settingPanelType = SettingPanelType::eInput;
    OnSettingPanelTypeChanged();
}
void SingleRaceView::TuningPage::OnSettingPanelTypeChanged() {
    Show(panelDebug, settingPanelType == SettingPanelType::eDebug);
    Show(panelInput, settingPanelType == SettingPanelType::eInput);
}
void SingleRaceView::TuningPage::ExitSetting() { Show(subSettingPanelParent, false); }

// --- the soft glow over the race --------------------------------------------------------------------------------------

void SingleRaceView::TuningPage::InitSoftLightPanel() {
    softLightPanel = Find(*panelDebug, "SoftLightPanel");
    operationPanel = Find(*panelDebug, "Panel");
    Show(softLightPanel, false);
    // Each link is tested in turn, so a missing race or camera object ends in null instead of a
    // dereference.
    softLight = view.race && view.race->traceCameraObj ? view.race->traceCameraObj->GetComponent<SoftLight>() : nullptr;
    if (!softLightPanel || !softLight) return;
    // The handler is passed as a member pointer of TuningPage and bound to this page; a row
    // without a slider keeps its text but gets no handler.
    auto bind = [this](int item, float value, const std::string& shown, void (TuningPage::*changed)(float),
                       Ref<Text>& text) {
        std::string path = "Item" + ToText(item);
        text = Find<Text>(*softLightPanel, path + "/Value");
        if (text) text->SetText(shown);
        Ref<Slider> slider = Find<Slider>(*softLightPanel, path + "/Slider");
        if (!slider) return;
        slider->SetValue(value);
        slider->onValueChanged.Add(this, changed);
    };
    SoftLight& light = *softLight;
    // The two whole numbers go to the slider as float and are cut back to int in their handlers.
    bind(1, float(light.downsample), ToText(light.downsample), &TuningPage::OnDownSampleChanged, downSampleTxtValue);
    bind(2, light.blurSize, ToText(light.blurSize), &TuningPage::OnBlurSizeChanged, blurSizeTxtValue);
    bind(3, float(light.blurIterations), ToText(light.blurIterations), &TuningPage::OnBlurCountChanged,
         blurCountTxtValue);
    bind(4, light.brightness, ToText(light.brightness), &TuningPage::OnBirghtnessChanged, brightnessTxtValue);
}

// Effect and text use the same cut value, so a slider at 3.7 gives 3 in both.
void SingleRaceView::TuningPage::OnDownSampleChanged(float value) {
    if (softLight) softLight->downsample = int(value);
    if (softLight && downSampleTxtValue) downSampleTxtValue->SetText(ToText(int(value)));
}
// At the start the text comes from ToText; from the first change on it has two decimals.
void SingleRaceView::TuningPage::OnBlurSizeChanged(float value) {
    if (softLight) softLight->blurSize = value;
    if (softLight && blurSizeTxtValue) blurSizeTxtValue->SetText(Fixed(value, 2));
}
void SingleRaceView::TuningPage::OnBlurCountChanged(float value) {
    if (softLight) softLight->blurIterations = int(value);
    if (softLight && blurCountTxtValue) blurCountTxtValue->SetText(ToText(int(value)));
}
void SingleRaceView::TuningPage::OnBirghtnessChanged(float value) {
    if (softLight) softLight->brightness = value;
    if (softLight && brightnessTxtValue) brightnessTxtValue->SetText(Fixed(value, 2));
}
// The new state comes from the component and not from the argument, so two calls bring back the
// first state.
void SingleRaceView::TuningPage::OnSoftLightToggle(bool) {
    if (softLight) softLight->SetEnabled(!softLight->IsEnabled());
}
