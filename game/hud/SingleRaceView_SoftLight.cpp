// The sliders of the tuning page for the soft glow over the race.
#include "engine/base/Text.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/hud/HudObjects.h"
#include "game/hud/SingleRaceView.h"
#include "game/race/RaceBase.h"
#include "game/render/SoftLight.h"

using hud::Find;
using hud::Show;

// Fills the four sliders from the SoftLight on the race's camera and ties each to a handler that
// writes straight back to it. panelDebug must be set before the call, since the first line
// dereferences it.
void SingleRaceView::InitSoftLightPanel() {
    softLightPanel = Find(*panelDebug, "SoftLightPanel");
    operationPanel = Find(*panelDebug, "Panel");
    // Hidden before the early return below, so the panel is also closed when the camera has no
    // SoftLight.
    Show(softLightPanel, false);
    softLight = race && race->traceCameraObj ? race->traceCameraObj->GetComponent<SoftLight>() : nullptr;
    if (!softLightPanel || !softLight) return;
    // Connects one row: item 2 leads to "Item2/Value" for the text and "Item2/Slider" for the
    // slider. The text goes out through the reference, where the handler finds it later.
    auto bind = [this](int item, float value, const std::string& shown, void (SingleRaceView::*changed)(float),
                       Ref<Text>& text) {
        std::string path = "Item" + ToText(item);
        text = Find<Text>(*softLightPanel, path + "/Value");
        if (text) text->SetText(shown);
        Ref<Slider> slider = Find<Slider>(*softLightPanel, path + "/Slider");
        if (!slider) return;
        // Set before the handler is added, so filling in the start value doesn't call it.
        slider->SetValue(value);
        slider->onValueChanged.Add(this, changed);
    };
    SoftLight& light = *softLight;
    bind(1, float(light.downsample), ToText(light.downsample), &SingleRaceView::OnDownSampleChanged,
         downSampleTxtValue);
    bind(2, light.blurSize, ToText(light.blurSize), &SingleRaceView::OnBlurSizeChanged, blurSizeTxtValue);
    bind(3, float(light.blurIterations), ToText(light.blurIterations), &SingleRaceView::OnBlurCountChanged,
         blurCountTxtValue);
    bind(4, light.brightness, ToText(light.brightness), &SingleRaceView::OnBirghtnessChanged, brightnessTxtValue);
}

// int() cuts the fraction off: 2.9 is stored and shown as 2.
void SingleRaceView::OnDownSampleChanged(float value) {
    if (softLight) softLight->downsample = int(value);
    if (softLight && downSampleTxtValue) downSampleTxtValue->SetText(ToText(int(value)));
}
// The effect gets the full value and only the text is shortened: 1.234 is shown as 1.23.
void SingleRaceView::OnBlurSizeChanged(float value) {
    if (softLight) softLight->blurSize = value;
    if (softLight && blurSizeTxtValue) blurSizeTxtValue->SetText(Fixed(value, 2));
}
void SingleRaceView::OnBlurCountChanged(float value) {
    if (softLight) softLight->blurIterations = int(value);
    if (softLight && blurCountTxtValue) blurCountTxtValue->SetText(ToText(int(value)));
}
void SingleRaceView::OnBirghtnessChanged(float value) {
    if (softLight) softLight->brightness = value;
    if (softLight && brightnessTxtValue) brightnessTxtValue->SetText(Fixed(value, 2));
}
void SingleRaceView::OnSoftLightToggle(bool) {
    if (softLight) softLight->SetEnabled(!softLight->IsEnabled());
}
