#include "engine/ui/Dropdown.h"

#include "engine/classes/Describe.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/Raycaster.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace engine {

void Dropdown::Describe(ClassDescription<Dropdown>& about) {
    about.Base<Control>();
    about.ForScripts();
    about.Property("options", &Dropdown::Options, &Dropdown::SetOptions);
    about.Field("captionText", &Dropdown::captionText);
    about.Field("onValueChanged", &Dropdown::onValueChanged);
    about.Property("value", &Dropdown::Value, &Dropdown::SetValue);
    about.Operation("AddOptions", &Dropdown::AddOptions);
    about.Operation("ClearOptions", &Dropdown::ClearOptions);
    about.Operation("RefreshShownValue", &Dropdown::RefreshShownValue);
    about.Operation("Show", &Dropdown::Show);
    about.Operation("Hide", &Dropdown::Hide);
}

void Dropdown::SetOptions(std::vector<std::string> next) {
    options = std::move(next);
    RefreshShownValue();
}
void Dropdown::AddOptions(const std::vector<std::string>& more) {
    options.insert(options.end(), more.begin(), more.end());
    RefreshShownValue();
}

void Dropdown::SetValue(int index) {
    if (IsInScene()) index = std::clamp(index, 0, std::max(0, int(options.size()) - 1));
    if (index == value) return;
    value = index;
    if (!IsInScene()) return;
    RefreshShownValue();
    onValueChanged(value);
}

void Dropdown::RefreshShownValue() {
    if (!captionText || !IsInScene()) return;
    bool isListed = value >= 0 && value < int(options.size());
    captionText->SetText(isListed ? options[size_t(value)] : "");
}

uint32_t Dropdown::ReceivedEvents() const {
    using enum PointerEventKind;
    return Control::ReceivedEvents() | EventBit(PointerClick) | EventBit(Submit) | EventBit(Cancel);
}
void Dropdown::OnPointerClick(PointerData&) { IsOpen() ? Hide() : Show(); }
void Dropdown::OnSubmit(PointerData&) { IsOpen() ? Hide() : Show(); }
void Dropdown::OnCancel(PointerData&) { Hide(); }
void Dropdown::OnEnabled() {
    Control::OnEnabled();
    RefreshShownValue();
}
void Dropdown::OnDisabled() {
    Control::OnDisabled();
    Hide();
}

void Dropdown::Choose(int index) {
    Ref<Dropdown> self = this;
    SetValue(index);
    if (self) self->Hide();
}

void Dropdown::Hide() {
    if (list) list->Destroy();
    list = nullptr;
}

void Dropdown::Show() {
    Ref<Canvas> canvas = Owner().GetComponentInParents<Canvas>();
    if (IsOpen() || !IsUsable() || !canvas || options.empty()) return;
    RectTransform& screen = canvas->Root().Rect();
    RectTransform& own = Owner().Rect();

    // Over everything else lies a layer that closes the list at a touch beside it.
    list = SceneObject::CreateRect("Dropdown List", &screen);
    list->Rect().Stretch();
    Canvas& layer = list->AddComponent<Canvas>();
    layer.SetOverrideSorting(true);
    layer.SetSortingOrder(30000);
    list->AddComponent<Raycaster>();
    list->AddComponent<Image>().SetColor({0, 0, 0, 0});
    Button& beside = list->AddComponent<Button>();
    beside.pressedScale = 1;
    beside.onClick.Add(this, &Dropdown::Hide);

    constexpr float rowHeight = 46, margin = 8;
    Rect place = own.LocalRect();
    Vector3 low = screen.PointToLocal(own.PointToWorld({place.x, place.y, 0})),
            high = screen.PointToLocal(own.PointToWorld({place.Right(), place.Top(), 0}));
    Rect whole = screen.LocalRect();
    float below = low.y - whole.y, above = whole.Top() - high.y,
          wanted = rowHeight * float(options.size()) + 2 * margin;
    bool opensUp = below < wanted + 10 && above > below;
    float height = std::min(wanted, std::max(rowHeight + 2 * margin, (opensUp ? above : below) - 10));

    Image& shade = Controls::MakeImage(list->Place(), "Shade", {high.x - low.x + 44, height + 44});
    shade.SetSprite(look::Picture("shade"));
    ScrollView& view = Controls::MakeScrollView(list->Place(), "Options", {high.x - low.x, height});
    view.horizontal = false;
    view.Owner().Rect().SetPivot({0.5f, opensUp ? 0.0f : 1.0f});
    view.Place().SetLocalPosition({(low.x + high.x) / 2, opensUp ? high.y + 6 : low.y - 6, 0});
    shade.Rect().SetPivot(view.Owner().Rect().Pivot());
    shade.Place().SetLocalPosition(view.Place().LocalPosition() + Vector3{0, opensUp ? -22.0f : 22.0f, 0});
    view.content->SetSize({view.View().Size().x, wanted - 2 * margin});
    for (int i = 0; i < int(options.size()); ++i) {
        Button& row = Controls::MakeButton(*view.content, "Option" + std::to_string(i), options[size_t(i)]);
        RectTransform& rect = row.Owner().Rect();
        rect.SetAnchorMin({0, 1});
        rect.SetAnchorMax({1, 1});
        rect.SetPivot({0.5f, 1});
        rect.SetSizeDelta({0, rowHeight - 4});
        rect.SetAnchoredPosition({0, -rowHeight * float(i) - 2});
        row.pressedScale = 1;
        row.GetComponent<Image>()->SetColor(i == value ? look::accent : Color{0.2f, 0.25f, 0.36f, 0.6f});
        Ref<Text> label = row.Owner().GetComponentInTree<Text>();
        label->SetAlignment(TextAnchor::MiddleLeft);
        label->SetColor(i == value ? look::onAccent : look::text);
        Ref<Dropdown> self = this;
        row.onClick.Add(Delegate<>([self, i] {
            if (self) self->Choose(i);
        }));
    }
    view.SetNormalizedPosition({0, options.size() > 1 ? 1 - float(value) / float(options.size() - 1) : 1});
    list->SetLayerOfTree(Owner().Layer());
}

}  // namespace engine
