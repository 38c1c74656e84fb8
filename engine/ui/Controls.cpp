#include "engine/ui/Controls.h"

#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Mask.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"

namespace engine {

namespace {
Ref<SceneObject> MakeObject(Transform& parent, const std::string& name, Vector2 size) {
    Ref<SceneObject> object = SceneObject::CreateRect(name, &parent);
    object->SetLayer(parent.Owner().Layer());
    object->Rect().SetSizeDelta(size);
    return object;
}

Image& AddPicture(SceneObject& object, const std::string& picture, Color color) {
    Image& image = object.AddComponent<Image>();
    image.SetSprite(look::Picture(picture));
    image.SetColor(color);
    return image;
}

/// Fills the parent but for the distances left, bottom, right and top.
void Inset(Component& component, Vector4 by) {
    RectTransform& rect = component.Owner().Rect();
    rect.Stretch();
    rect.SetOffsetMin({by.x, by.y});
    rect.SetOffsetMax({-by.z, -by.w});
}

/// Keeps a size of its own beside one edge of the parent.
void Dock(Component& component, Vector2 anchor, Vector2 offset) {
    RectTransform& rect = component.Owner().Rect();
    rect.SetAnchorMin(anchor);
    rect.SetAnchorMax(anchor);
    rect.SetAnchoredPosition(offset);
}

Text& AddLabel(Transform& parent, const std::string& name, const std::string& text, TextAnchor alignment, Color color,
               Vector4 inset) {
    Text& label = Controls::MakeText(parent, name, text, 24);
    label.SetAlignment(alignment);
    label.SetColor(color);
    label.isRaycastTarget = false;
    Inset(label, inset);
    return label;
}
}  // namespace

Image& Controls::MakePanel(Transform& parent, const std::string& name, Vector2 size) {
    return AddPicture(*MakeObject(parent, name, size), "panel", look::panel);
}

Image& Controls::MakeImage(Transform& parent, const std::string& name, Vector2 size) {
    return MakeObject(parent, name, size)->AddComponent<Image>();
}

RawImage& Controls::MakeRawImage(Transform& parent, const std::string& name, Vector2 size) {
    return MakeObject(parent, name, size)->AddComponent<RawImage>();
}

Text& Controls::MakeText(Transform& parent, const std::string& name, const std::string& text, int fontSize) {
    Text& label = MakeObject(parent, name, {300, float(fontSize) * 1.5f})->AddComponent<Text>();
    label.SetText(text);
    label.SetFontSize(fontSize);
    label.SetAlignment(TextAnchor::MiddleCenter);
    label.SetColor(look::text);
    return label;
}

Button& Controls::MakeButton(Transform& parent, const std::string& name, const std::string& label) {
    Ref<SceneObject> object = MakeObject(parent, name, {200, 56});
    AddPicture(*object, "button", look::button);
    AddLabel(object->Place(), "Text", label, TextAnchor::MiddleCenter, look::text, {12, 4, 12, 4});
    return object->AddComponent<Button>();
}

void Controls::MakePrimary(Button& button) {
    if (auto image = button.GetComponent<Image>()) image->SetColor(look::accent);
    if (auto label = button.Owner().GetComponentInWholeTree<Text>())
        label->SetColor(look::onAccent), label->SetBold(true);
}

Toggle& Controls::MakeToggle(Transform& parent, const std::string& name, const std::string& label) {
    Ref<SceneObject> object = MakeObject(parent, name, {180, 44});
    object->AddComponent<Image>().SetColor({0, 0, 0, 0});  // the label takes clicks as well
    Image& box = AddPicture(*MakeObject(object->Place(), "Background", {34, 34}), "field", look::field);
    Dock(box, {0, 0.5f}, {19, 0});
    Image& mark = AddPicture(*MakeObject(box.Place(), "Checkmark", {}), "checked", look::accent);
    Inset(mark, {0, 0, 0, 0});
    mark.isRaycastTarget = false;
    AddLabel(object->Place(), "Label", label, TextAnchor::MiddleLeft, look::text, {48, 0, 0, 0});
    Toggle& toggle = object->AddComponent<Toggle>();
    toggle.targetGraphic = &box;
    toggle.graphic = &mark;
    toggle.RefreshGraphic();
    return toggle;
}

Slider& Controls::MakeSlider(Transform& parent, const std::string& name) {
    Ref<SceneObject> object = MakeObject(parent, name, {280, 40});
    object->AddComponent<Image>().SetColor({0, 0, 0, 0});  // easier to hit than the thin track
    Image& track = AddPicture(*MakeObject(object->Place(), "Background", {}), "pill", look::field);
    Inset(track, {0, 15, 0, 15});
    Ref<SceneObject> area = MakeObject(object->Place(), "Area", {});
    area->Rect().Stretch();
    area->Rect().SetSizeDelta({-28, 0});
    Image& fill = AddPicture(*MakeObject(area->Place(), "Fill", {}), "pill", look::accent);
    Inset(fill, {-14, 15, 0, 15});
    Image& handle = AddPicture(*MakeObject(area->Place(), "Handle", {30, 30}), "round", {1, 1, 1, 1});
    track.isRaycastTarget = fill.isRaycastTarget = false;
    Slider& slider = object->AddComponent<Slider>();
    slider.targetGraphic = &handle;
    slider.pressedScale = 1;
    slider.fillRect = &fill.Rect();
    slider.handleRect = &handle.Rect();
    slider.SetValue(0);
    return slider;
}

InputField& Controls::MakeInputField(Transform& parent, const std::string& name, const std::string& placeholder) {
    Ref<SceneObject> object = MakeObject(parent, name, {320, 52});
    AddPicture(*object, "field", look::field);
    Text& hint =
        AddLabel(object->Place(), "Placeholder", placeholder, TextAnchor::MiddleLeft, look::faintText, {16, 4, 16, 4});
    Text& text = AddLabel(object->Place(), "Text", "", TextAnchor::MiddleLeft, look::text, {16, 4, 16, 4});
    InputField& field = object->AddComponent<InputField>();
    field.pressedScale = 1;
    field.textComponent = &text;
    field.placeholder = &hint;
    field.ForceLabelUpdate();
    return field;
}

Dropdown& Controls::MakeDropdown(Transform& parent, const std::string& name, const std::vector<std::string>& options) {
    Ref<SceneObject> object = MakeObject(parent, name, {280, 52});
    AddPicture(*object, "field", look::field);
    Text& caption = AddLabel(object->Place(), "Label", "", TextAnchor::MiddleLeft, look::text, {16, 4, 48, 4});
    Image& arrow = AddPicture(*MakeObject(object->Place(), "Arrow", {20, 20}), "arrow", look::accent);
    arrow.isRaycastTarget = false;
    Dock(arrow, {1, 0.5f}, {-26, 0});
    Dropdown& dropdown = object->AddComponent<Dropdown>();
    dropdown.pressedScale = 1;
    dropdown.captionText = &caption;
    dropdown.SetOptions(options);
    return dropdown;
}

ScrollView& Controls::MakeScrollView(Transform& parent, const std::string& name, Vector2 size) {
    Ref<SceneObject> object = MakeObject(parent, name, size);
    AddPicture(*object, "panel", {0.15f, 0.19f, 0.28f, 1});
    Ref<SceneObject> window = MakeObject(object->Place(), "Viewport", {});
    RectMask& mask = window->AddComponent<RectMask>();
    Inset(mask, {8, 8, 8, 8});
    Ref<SceneObject> content = MakeObject(window->Place(), "Content", {});
    RectTransform& rect = content->Rect();
    rect.SetAnchorMin({0, 1});
    rect.SetAnchorMax({0, 1});
    rect.SetPivot({0, 1});
    rect.SetAnchoredPosition({});
    rect.SetSize(window->Rect().Size());
    ScrollView& view = object->AddComponent<ScrollView>();
    view.viewport = &window->Rect();
    view.content = &rect;
    return view;
}

}  // namespace engine
