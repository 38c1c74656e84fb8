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

// clang-format off
namespace {
void RegisterTouchPhase() {
    using enum TouchPhase;
    RegisterEnum<TouchPhase>("TouchPhase", {{"Began", Began}, {"Moved", Moved}, {"Stationary", Stationary},
        {"Ended", Ended}, {"Canceled", Canceled}});
}
void RegisterTextAnchor() {
    using enum TextAnchor;
    RegisterEnum<TextAnchor>("TextAnchor", {{"UpperLeft", UpperLeft}, {"UpperCenter", UpperCenter},
        {"UpperRight", UpperRight}, {"MiddleLeft", MiddleLeft}, {"MiddleCenter", MiddleCenter},
        {"MiddleRight", MiddleRight}, {"LowerLeft", LowerLeft}, {"LowerCenter", LowerCenter},
        {"LowerRight", LowerRight}});
}
void RegisterImageType() {
    using enum ImageType;
    RegisterEnum<ImageType>("ImageType", {{"Simple", Simple}, {"Sliced", Sliced}, {"Tiled", Tiled},
        {"Filled", Filled}});
}
void RegisterFillMethod() {
    using enum FillMethod;
    RegisterEnum<FillMethod>("FillMethod", {{"Horizontal", Horizontal}, {"Vertical", Vertical},
        {"Radial360", Radial360}});
}
void RegisterSliderDirection() {
    using enum SliderDirection;
    RegisterEnum<SliderDirection>("SliderDirection", {{"LeftToRight", LeftToRight},
        {"RightToLeft", RightToLeft}, {"BottomToTop", BottomToTop}, {"TopToBottom", TopToBottom}});
}
void RegisterInputContent() {
    using enum InputContent;
    RegisterEnum<InputContent>("InputContent", {{"Standard", Standard}, {"Password", Password},
        {"WholeNumber", WholeNumber}, {"SingleWord", SingleWord}});
}
void RegisterScrollMovement() {
    using enum ScrollMovement;
    RegisterEnum<ScrollMovement>("ScrollMovement", {{"Unrestricted", Unrestricted}, {"Elastic", Elastic},
        {"Clamped", Clamped}});
}
void RegisterGridConstraint() {
    using enum GridConstraint;
    RegisterEnum<GridConstraint>("GridConstraint", {{"Flexible", Flexible},
        {"FixedColumnCount", FixedColumnCount}, {"FixedRowCount", FixedRowCount}});
}
void RegisterPointerEventKind() {
    using enum PointerEventKind;
    RegisterEnum<PointerEventKind>("PointerEventKind", {{"PointerEnter", PointerEnter},
        {"PointerExit", PointerExit}, {"PointerDown", PointerDown}, {"PointerUp", PointerUp},
        {"PointerClick", PointerClick}, {"Drag", Drag}, {"Drop", Drop}, {"Scroll", Scroll},
        {"UpdateSelected", UpdateSelected}, {"Select", Select}, {"Deselect", Deselect}, {"Move", Move},
        {"InitializePotentialDrag", InitializePotentialDrag}, {"BeginDrag", BeginDrag}, {"EndDrag", EndDrag},
        {"Submit", Submit}, {"Cancel", Cancel}});
}
void RegisterKey() {
    using enum Key;
    RegisterEnum<Key>("Key", {{"A", A}, {"B", B}, {"C", C}, {"D", D}, {"E", E}, {"F", F}, {"G", G}, {"H", H},
        {"I", I}, {"J", J}, {"K", K}, {"L", L}, {"M", M}, {"N", N}, {"O", O}, {"P", P}, {"Q", Q}, {"R", R},
        {"S", S}, {"T", T}, {"U", U}, {"V", V}, {"W", W}, {"X", X}, {"Y", Y}, {"Z", Z}, {"Left", Left},
        {"Right", Right}, {"Up", Up}, {"Down", Down}, {"Space", Space}, {"Enter", Enter}, {"Tab", Tab},
        {"Back", Back}, {"LeftShift", LeftShift}, {"RightShift", RightShift}, {"LeftControl", LeftControl},
        {"RightControl", RightControl}});
}
}  // namespace
// clang-format on

void RegisterUiClasses() {
    RegisterTouchPhase();
    RegisterTextAnchor();
    RegisterImageType();
    RegisterFillMethod();
    RegisterSliderDirection();
    RegisterInputContent();
    RegisterScrollMovement();
    RegisterGridConstraint();
    RegisterPointerEventKind();
    RegisterKey();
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
