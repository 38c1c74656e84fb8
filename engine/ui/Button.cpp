#include "engine/ui/Button.h"

#include "engine/classes/Describe.h"

namespace engine {

void Button::Describe(ClassDescription<Button>& about) {
    about.Base<Control>();
    about.ForScripts();
    about.Field("onClick", &Button::onClick);
}

uint32_t Button::ReceivedEvents() const {
    return Control::ReceivedEvents() | EventBit(PointerEventKind::PointerClick) | EventBit(PointerEventKind::Submit);
}

void Button::OnPointerClick(PointerData&) {
    if (!IsUsable()) return;
    Pressed(Owner());
    onClick();
}
void Button::OnSubmit(PointerData& data) { OnPointerClick(data); }

}  // namespace engine
