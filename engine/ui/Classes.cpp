#include "engine/EngineClasses.h"
#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/Font.h"
#include "engine/ui/Gui.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Mask.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Raycaster.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"
#include "engine/ui/UiEvents.h"

namespace engine {

namespace {
void RegisterEnums() {
    RegisterEnum<TouchPhase>("TouchPhase", {{"Began", TouchPhase::Began}, {"Moved", TouchPhase::Moved}, {"Stationary", TouchPhase::Stationary},
                                            {"Ended", TouchPhase::Ended}, {"Canceled", TouchPhase::Canceled}});
    RegisterEnum<TextAnchor>("TextAnchor", {{"UpperLeft", TextAnchor::UpperLeft}, {"UpperCenter", TextAnchor::UpperCenter},
                                            {"UpperRight", TextAnchor::UpperRight}, {"MiddleLeft", TextAnchor::MiddleLeft},
                                            {"MiddleCenter", TextAnchor::MiddleCenter}, {"MiddleRight", TextAnchor::MiddleRight},
                                            {"LowerLeft", TextAnchor::LowerLeft}, {"LowerCenter", TextAnchor::LowerCenter},
                                            {"LowerRight", TextAnchor::LowerRight}});
    RegisterEnum<ImageType>("ImageType", {{"Simple", ImageType::Simple}, {"Sliced", ImageType::Sliced}, {"Tiled", ImageType::Tiled}, {"Filled", ImageType::Filled}});
    RegisterEnum<FillMethod>("FillMethod", {{"Horizontal", FillMethod::Horizontal}, {"Vertical", FillMethod::Vertical}, {"Radial360", FillMethod::Radial360}});
    RegisterEnum<SliderDirection>("SliderDirection", {{"LeftToRight", SliderDirection::LeftToRight}, {"RightToLeft", SliderDirection::RightToLeft},
                                                      {"BottomToTop", SliderDirection::BottomToTop}, {"TopToBottom", SliderDirection::TopToBottom}});
    RegisterEnum<InputContent>("InputContent", {{"Standard", InputContent::Standard}, {"Password", InputContent::Password},
                                                {"WholeNumber", InputContent::WholeNumber}, {"SingleWord", InputContent::SingleWord}});
    RegisterEnum<ScrollMovement>("ScrollMovement", {{"Unrestricted", ScrollMovement::Unrestricted}, {"Elastic", ScrollMovement::Elastic}, {"Clamped", ScrollMovement::Clamped}});
    RegisterEnum<GridConstraint>("GridConstraint", {{"Flexible", GridConstraint::Flexible}, {"FixedColumnCount", GridConstraint::FixedColumnCount},
                                                    {"FixedRowCount", GridConstraint::FixedRowCount}});
    using enum PointerEventKind;
    RegisterEnum<PointerEventKind>("PointerEventKind", {{"PointerEnter", PointerEnter}, {"PointerExit", PointerExit}, {"PointerDown", PointerDown},
                                                        {"PointerUp", PointerUp}, {"PointerClick", PointerClick}, {"Drag", Drag}, {"Drop", Drop},
                                                        {"Scroll", Scroll}, {"UpdateSelected", UpdateSelected}, {"Select", Select}, {"Deselect", Deselect},
                                                        {"Move", Move}, {"InitializePotentialDrag", InitializePotentialDrag}, {"BeginDrag", BeginDrag},
                                                        {"EndDrag", EndDrag}, {"Submit", Submit}, {"Cancel", Cancel}});
}

void RegisterKeys() {
    RegisterEnum<Key>("Key", {{"A", Key::A}, {"B", Key::B}, {"C", Key::C}, {"D", Key::D}, {"E", Key::E}, {"F", Key::F}, {"G", Key::G}, {"H", Key::H},
                              {"I", Key::I}, {"J", Key::J}, {"K", Key::K}, {"L", Key::L}, {"M", Key::M}, {"N", Key::N}, {"O", Key::O}, {"P", Key::P},
                              {"Q", Key::Q}, {"R", Key::R}, {"S", Key::S}, {"T", Key::T}, {"U", Key::U}, {"V", Key::V}, {"W", Key::W}, {"X", Key::X},
                              {"Y", Key::Y}, {"Z", Key::Z}, {"Left", Key::Left}, {"Right", Key::Right}, {"Up", Key::Up}, {"Down", Key::Down},
                              {"Space", Key::Space}, {"Enter", Key::Enter}, {"Back", Key::Back}, {"LeftShift", Key::LeftShift}, {"RightShift", Key::RightShift},
                              {"LeftControl", Key::LeftControl}, {"RightControl", Key::RightControl}});
}
}  // namespace

void RegisterUiClasses() {
    RegisterEnums();
    RegisterKeys();
    RegisterClass<Input>("Input");
    RegisterClass<Touch>("Touch");
    RegisterClass<PointerData>("PointerData");
    RegisterClass<UiEvents>("UiEvents");
    RegisterClass<EventTrigger::Entry>("EventTriggerEntry");
    RegisterClass<EventTrigger>("EventTrigger");
    RegisterClass<GuiStyle>("GuiStyle");
    RegisterClass<Gui>("Gui");
    RegisterClass<Font>("Font");
    RegisterClass<Sprite>("Sprite");

    RegisterClass<Canvas>("Canvas");
    RegisterClass<CanvasGroup>("CanvasGroup");
    RegisterClass<Raycaster>("Raycaster");
    RegisterClass<ColliderRaycaster>("ColliderRaycaster");
    RegisterClass<Mask>("Mask");
    RegisterClass<RectMask>("RectMask");

    RegisterClass<Graphic>("Graphic");
    RegisterClass<Image>("Image");
    RegisterClass<RawImage>("RawImage");
    RegisterClass<Text>("Text");
    RegisterClass<InputMarks>("InputMarks");

    RegisterClass<ControlColors>("ControlColors");
    RegisterClass<Control>("Control");
    RegisterClass<Button>("Button");
    RegisterClass<Toggle>("Toggle");
    RegisterClass<ToggleGroup>("ToggleGroup");
    RegisterClass<Slider>("Slider");
    RegisterClass<InputField>("InputField");
    RegisterClass<Dropdown>("Dropdown");
    RegisterClass<ScrollView>("ScrollView");

    RegisterClass<Padding>("Padding");
    RegisterClass<LayoutElement>("LayoutElement");
    RegisterClass<LayoutGroup>("LayoutGroup");
    RegisterClass<LineLayoutGroup>("LineLayoutGroup");
    RegisterClass<HorizontalLayoutGroup>("HorizontalLayoutGroup");
    RegisterClass<VerticalLayoutGroup>("VerticalLayoutGroup");
    RegisterClass<GridLayoutGroup>("GridLayoutGroup");
}

}  // namespace engine
