#pragma once

#include "engine/ui/PointerData.h"
#include "game/core/Game.h"

/// Tells the view manager whether the pointer is over this area.
class MouseEnterExit final : public Component, public EventReceiver {
public:
    static void Describe(ClassDescription<MouseEnterExit>& about);

    uint32_t ReceivedEvents() const override;
    void OnPointerEnter(PointerData& data) override;
    void OnPointerExit(PointerData& data) override;
};
