#pragma once

#include "engine/ui/Control.h"

namespace engine {

class Button final : public Control {
public:
    static void Describe(ClassDescription<Button>& about);

    Delegate<> onClick;
    bool isWayBack = false;  ///< the back key presses it as well

    /// Presses it if a finger could: what a window covers waits until that is closed.
    bool PressByKey();
    static void GoBack();  ///< by the way back that is in reach

    uint32_t ReceivedEvents() const override;
    void OnPointerClick(PointerData& data) override;
    void OnSubmit(PointerData& data) override;
};

}  // namespace engine
