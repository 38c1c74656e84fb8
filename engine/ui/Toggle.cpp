#include "engine/ui/Toggle.h"

#include "engine/classes/Describe.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/ToggleGroup.h"

namespace engine {

void Toggle::Describe(ClassDescription<Toggle>& about) {
    about.Base<Control>();
    about.ForScripts();
    about.Field("onValueChanged", &Toggle::onValueChanged);
    about.Field("graphic", &Toggle::graphic);
    about.Field("labelWhileOn", &Toggle::labelWhileOn);
    about.Property("group", &Toggle::Group, &Toggle::SetGroup);
    about.Property("isOn", &Toggle::IsOn, &Toggle::SetIsOn);
}

uint32_t Toggle::ReceivedEvents() const {
    return Control::ReceivedEvents() | EventBit(PointerEventKind::PointerClick) | EventBit(PointerEventKind::Submit);
}

void Toggle::OnPointerClick(PointerData&) {
    if (!IsUsable()) return;
    if (!isOn) Pressed(Owner());
    SetIsOn(!isOn);
}
void Toggle::OnSubmit(PointerData& data) { OnPointerClick(data); }

void Toggle::SetIsOn(bool value) {
    if (value == isOn) return;
    if (!IsInScene()) {
        isOn = value;
        return;
    }
    bool isLast =
        !value && IsRunning() && group && group->IsRunning() && !group->allowSwitchOff && !group->HasOtherOn(*this);
    if (isLast) return;
    isOn = value;
    RefreshGraphic();
    if (isOn && group && IsRunning()) group->SwitchOthersOff(*this);
    onValueChanged(isOn);
}

void Toggle::SetGroup(Ref<ToggleGroup> value) {
    if (IsRunning() && group) group->Remove(*this);
    group = value;
    if (IsRunning() && group) group->Add(*this);
}

void Toggle::RefreshGraphic() {
    if (graphic) graphic->SetTint({1, 1, 1, isOn ? 1.0f : 0.0f});
    StartTransition();
}

void Toggle::OnEnabled() {
    Control::OnEnabled();
    if (group) group->Add(*this);
    RefreshGraphic();
}
void Toggle::OnDisabled() {
    Control::OnDisabled();
    if (group) group->Remove(*this);
}

}  // namespace engine
