#pragma once

#include "engine/ui/Control.h"

namespace engine {

class ToggleGroup;

class Toggle final : public Control {
public:
    static void Describe(ClassDescription<Toggle>& about);

    bool IsOn() const { return isOn; }
    void SetIsOn(bool value);  ///< notifies when the value changes
    Ref<ToggleGroup> Group() const { return group; }
    void SetGroup(Ref<ToggleGroup> value);

    Delegate<bool> onValueChanged;
    Ref<Graphic> graphic;            ///< the check mark, shown while on
    void RefreshGraphic();           ///< after another one was set
    Color labelWhileOn{1, 1, 1, 1};  ///< tints its label while on, so that the text can be dark on a bright mark

    uint32_t ReceivedEvents() const override;
    void OnPointerClick(PointerData& data) override;
    void OnSubmit(PointerData& data) override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Color LabelTint() const override { return isOn ? labelWhileOn : Control::LabelTint(); }

    bool isOn = false;
    Ref<ToggleGroup> group;
};

}  // namespace engine
