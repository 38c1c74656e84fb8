/*
 * Turns the interface's virtual calls into delegates that other code can subscribe to. Each event
 * override passes its data on to the delegate of the same name and does nothing else, so whoever
 * wants an event gets the widget through Get and adds a handler there. UIScene collects these
 * widgets by the name of their object.
 */
#pragma once

#include "engine/ui/EventTrigger.h"
#include "game/core/Game.h"

/// Raises an event of its own for everything that the interface tells it. The base's list of entries is not run.
class UISceneWidget final : public EventTrigger {
public:
    using PointerEvent = Delegate<PointerData&>;
    static void Describe(ClassDescription<UISceneWidget>& about);
    static UISceneWidget& Get(SceneObject& object);  ///< added when missing

    PointerEvent BeginDrag, Cancel, Deselect, Drag, Drop, EndDrag, InitializePotentialDrag, Move, PointerClick, PointerDown,
        PointerEnter, PointerExit, PointerUp, Scroll, Select, Submit, UpdateSelected;

    // The answer doesn't depend on the delegates: a kind without handlers is asked for as well.
    uint32_t ReceivedEvents() const override { return allPointerEvents; }
    // None of these overrides calls the base version. Handlers get the data by reference, so what
    // one changes the next one sees.
    void OnBeginDrag(PointerData& data) override { BeginDrag(data); }
    void OnCancel(PointerData& data) override { Cancel(data); }
    void OnDeselect(PointerData& data) override { Deselect(data); }
    void OnDrag(PointerData& data) override { Drag(data); }
    void OnDrop(PointerData& data) override { Drop(data); }
    void OnEndDrag(PointerData& data) override { EndDrag(data); }
    void OnInitializePotentialDrag(PointerData& data) override { InitializePotentialDrag(data); }
    void OnMove(PointerData& data) override { Move(data); }
    void OnPointerClick(PointerData& data) override { PointerClick(data); }
    void OnPointerDown(PointerData& data) override { PointerDown(data); }
    void OnPointerEnter(PointerData& data) override { PointerEnter(data); }
    void OnPointerExit(PointerData& data) override { PointerExit(data); }
    void OnPointerUp(PointerData& data) override { PointerUp(data); }
    void OnScroll(PointerData& data) override { Scroll(data); }
    void OnSelect(PointerData& data) override { Select(data); }
    void OnSubmit(PointerData& data) override { Submit(data); }
    void OnUpdateSelected(PointerData& data) override { UpdateSelected(data); }
};
