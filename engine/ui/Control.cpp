#include "engine/ui/Control.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"

namespace engine {

void ControlColors::Describe(ClassDescription<ControlColors>& about) {
    about.ForScripts();
    about.Field("normal", &ControlColors::normal);
    about.Field("highlighted", &ControlColors::highlighted);
    about.Field("pressed", &ControlColors::pressed);
    about.Field("disabled", &ControlColors::disabled);
    about.Field("fadeSeconds", &ControlColors::fadeSeconds);
}

void Control::Describe(ClassDescription<Control>& about) {
    about.ForScripts();
    about.Property("interactable", &Control::Interactable, &Control::SetInteractable);
    about.Field("targetGraphic", &Control::targetGraphic);
    about.Field("colors", &Control::colors);
    about.Field("pressedScale", &Control::pressedScale);
}

namespace {
std::vector<Ref<Control>> moving;
}

bool Control::IsInScene() const { return Owner().InScene() != nullptr; }

bool Control::IsUsable() const { return IsRunning() && interactable && CanvasGroup::AllowsUse(Place()); }

void Control::SetInteractable(bool value) {
    if (interactable == value) return;
    interactable = value;
    if (!value) isPressed = false;
    StartTransition();
}

uint32_t Control::ReceivedEvents() const {
    using enum PointerEventKind;
    return EventBit(PointerEnter) | EventBit(PointerExit) | EventBit(PointerDown) | EventBit(PointerUp) |
           EventBit(Select) | EventBit(Deselect);
}

void Control::OnPointerEnter(PointerData&) {
    isInside = true;
    StartTransition();
}
void Control::OnPointerExit(PointerData&) {
    isInside = false;
    StartTransition();
}
void Control::OnPointerDown(PointerData&) {
    isPressed = IsUsable();
    StartTransition();
}
void Control::OnPointerUp(PointerData&) {
    isPressed = false;
    StartTransition();
}

void Control::OnEnabled() { StartTransition(); }

void Control::OnDisabled() {
    isPressed = isInside = false;
    if (shownScale != 1) Place().SetLocalScale(Place().LocalScale() * (1 / shownScale));
    shownScale = 1;
}

Graphic* Control::Shown() const { return targetGraphic ? targetGraphic.Get() : Owner().GetComponent<Graphic>().Get(); }

void Control::StartTransition() {
    if (isMoving || !IsRunning()) return;
    isMoving = true;
    moving.push_back(this);
}

bool Control::Animate() {
    bool isUsable = IsUsable();
    Color tint = !isUsable               ? colors.disabled
                 : isPressed && isInside ? colors.pressed
                 : isInside              ? colors.highlighted
                                         : colors.normal;
    float scale = isUsable && isPressed && isInside && pressedScale > 0 ? pressedScale : 1;
    float share = colors.fadeSeconds > 0 ? 1 - std::exp(-3 * Time::UnscaledFrameTime() / colors.fadeSeconds) : 1;
    auto isNear = [](float a, float b) { return std::fabs(a - b) < 0.004f; };
    bool hasArrived = isNear(shownScale, scale) && isNear(shownTint.r, tint.r) && isNear(shownTint.g, tint.g) &&
                      isNear(shownTint.b, tint.b) && isNear(shownTint.a, tint.a);
    shownTint = hasArrived ? tint : Lerp(shownTint, tint, share);
    if (Graphic* graphic = Shown()) graphic->SetTint(shownTint);
    Color labelTint = LabelTint();
    if (!isUsable) labelTint.a = colors.disabled.a;  // its label fades with it when it is off
    for (Transform* child : Place().Children())
        if (Ref<Text> label = child->Owner().GetComponent<Text>()) label->SetTint(labelTint);

    float next = hasArrived ? scale : Lerp(shownScale, scale, share);
    // Relative to what the object's scale is now: tweens may move it at the same time.
    if (next != shownScale) Place().SetLocalScale(Place().LocalScale() * (next / shownScale));
    shownScale = next;
    return !hasArrived;
}

void Control::AnimateAll() {
    for (size_t i = 0; i < moving.size();) {
        Control* control = moving[i].Get();
        bool isStillMoving = control && control->IsRunning() && control->Animate();
        if (control) control->isMoving = isStillMoving;
        if (isStillMoving) ++i;
        else moving[i] = moving.back(), moving.pop_back();
    }
}

void Control::RefreshBelow(SceneObject& object) {
    for (auto& control : object.GetComponentsInTree<Control>()) control->StartTransition();
}

}  // namespace engine
