#pragma once

#include <memory>

#include "engine/classes/Value.h"
#include "engine/ui/EventTrigger.h"
#include "game/core/Game.h"

/// Turns the pointer and selection events of an object into calls with that object. These take the place of the entries
/// that the base keeps for the same events; drags, scrolls and the rest still run their entries.
class UIEventTriggerListener final : public EventTrigger {
public:
    using VoidDelegate = Delegate<SceneObject*>;

    static void Describe(ClassDescription<UIEventTriggerListener>& about);

    static UIEventTriggerListener* Get(SceneObject* go);  ///< added when there is none; null without an object
    static void LuaGet(SceneObject* go, std::shared_ptr<ScriptValue> luafunc);  ///< adds to onClick

    VoidDelegate onClick, onDown, onEnter, onExit, onUp, onSelect, onUpdateSelect;

    uint32_t ReceivedEvents() const override;
    void OnPointerClick(PointerData&) override { onClick(&Owner()); }
    void OnPointerDown(PointerData&) override { onDown(&Owner()); }
    void OnPointerEnter(PointerData&) override { onEnter(&Owner()); }
    void OnPointerExit(PointerData&) override { onExit(&Owner()); }
    void OnPointerUp(PointerData&) override { onUp(&Owner()); }
    void OnSelect(PointerData&) override { onSelect(&Owner()); }
    void OnUpdateSelected(PointerData&) override { onUpdateSelect(&Owner()); }
};
