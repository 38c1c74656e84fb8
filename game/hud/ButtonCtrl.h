#pragma once

#include "engine/ui/PointerData.h"
#include "game/core/Game.h"

/// A button that tells when it is pressed and let go, and goes on telling while it is held.
class ButtonCtrl final : public Component, public EventReceiver {
public:
    static void Describe(ClassDescription<ButtonCtrl>& about);

    bool bPressModel = true;         ///< held from press to release; off: as long as the pointer is over it
    float longPressInterval = 0.1f;  ///< s
    Delegate<> PointerDownEvent, PointerUpEvent, PointerEnterEvent, PointerLeaveEvent;
    Delegate<> PressUpdateEvent;  ///< every frame while held
    Delegate<> LongPressEvent;    ///< at most once per interval while held

    uint32_t ReceivedEvents() const override;
    void OnPointerDown(PointerData& data) override;
    void OnPointerUp(PointerData& data) override;
    void OnPointerExit(PointerData& data) override;
    void OnPointerClick(PointerData& data) override;
    void OnPointerEnter(PointerData& data) override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    void Hold();

    bool isPointDown = false;
    double LongPressLastInvokeTime = 0;  ///< s of game time
};
