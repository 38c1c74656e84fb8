#include "game/ui/UIEventTriggerListener.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"

UIEventTriggerListener* UIEventTriggerListener::Get(SceneObject* go) {
    return go ? &go->GetOrAddComponent<UIEventTriggerListener>() : nullptr;
}

void UIEventTriggerListener::LuaGet(SceneObject* go, std::shared_ptr<ScriptValue> luafunc) {
    if (go && luafunc) Get(go)->onClick.Add(Convert<VoidDelegate>::From(luafunc, nullptr));
}

uint32_t UIEventTriggerListener::ReceivedEvents() const {
    using enum PointerEventKind;
    return EventTrigger::ReceivedEvents() | EventBit(PointerClick) | EventBit(PointerDown) | EventBit(PointerEnter) |
           EventBit(PointerExit) | EventBit(PointerUp) | EventBit(Select) | EventBit(UpdateSelected);
}

void UIEventTriggerListener::Describe(ClassDescription<UIEventTriggerListener>& about) {
    about.Base<EventTrigger>();
    about.ForScripts();
    about.StaticOperation("Get", &UIEventTriggerListener::Get);
    about.StaticOperation("LuaGet", &UIEventTriggerListener::LuaGet);
    about.State("onClick", &UIEventTriggerListener::onClick);
    about.State("onDown", &UIEventTriggerListener::onDown);
    about.State("onEnter", &UIEventTriggerListener::onEnter);
    about.State("onExit", &UIEventTriggerListener::onExit);
    about.State("onUp", &UIEventTriggerListener::onUp);
    about.State("onSelect", &UIEventTriggerListener::onSelect);
    about.State("onUpdateSelect", &UIEventTriggerListener::onUpdateSelect);
    about.Operation("OnPointerClick", &UIEventTriggerListener::OnPointerClick);
    about.Operation("OnPointerDown", &UIEventTriggerListener::OnPointerDown);
    about.Operation("OnPointerEnter", &UIEventTriggerListener::OnPointerEnter);
    about.Operation("OnPointerExit", &UIEventTriggerListener::OnPointerExit);
    about.Operation("OnPointerUp", &UIEventTriggerListener::OnPointerUp);
    about.Operation("OnSelect", &UIEventTriggerListener::OnSelect);
    about.Operation("OnUpdateSelected", &UIEventTriggerListener::OnUpdateSelected);
}
