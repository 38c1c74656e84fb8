#pragma once

#include "engine/ui/Control.h"

namespace engine {

class Button final : public Control {
public:
    static void Describe(ClassDescription<Button>& about);

    Delegate<> onClick;

    uint32_t ReceivedEvents() const override;
    void OnPointerClick(PointerData& data) override;
    void OnSubmit(PointerData& data) override;
};

}  // namespace engine
