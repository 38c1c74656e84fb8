#pragma once

#include "engine/ui/Control.h"

namespace engine {

class Button final : public Control {
public:
    static void Describe(ClassDescription<Button>& about);

    Delegate<> onClick;
    bool isWayBack = false;  ///< the back key presses it as well

    /// Presses the way back that a finger could press: one that a window covers waits until that is closed.
    static void GoBack();

    uint32_t ReceivedEvents() const override;
    void OnPointerClick(PointerData& data) override;
    void OnSubmit(PointerData& data) override;
};

}  // namespace engine
