// Base of everything that can be pressed: its states and how it looks in them.
#pragma once

#include <memory>

#include "engine/base/Delegate.h"
#include "engine/scene/Component.h"
#include "engine/ui/PointerData.h"

namespace engine {

class Graphic;

struct ControlColors {
    Color normal{1, 1, 1, 1}, highlighted{1.08f, 1.08f, 1.08f, 1}, pressed{0.8f, 0.8f, 0.8f, 1}, disabled{0.6f, 0.6f, 0.6f, 0.55f};
    float fadeSeconds = 0.08f;
    static void Describe(ClassDescription<ControlColors>& about);
};

class Control : public Component, public EventReceiver {
public:
    static void Describe(ClassDescription<Control>& about);

    bool Interactable() const { return interactable; }  ///< its own flag
    void SetInteractable(bool value);
    bool IsUsable() const;  ///< running, interactable, and no group above says otherwise

    Ref<Graphic> targetGraphic;  ///< shows the states; the object's own graphic when empty
    ControlColors colors;        ///< times the graphic's own colour
    float pressedScale = 0.96f;  ///< size while pressed; 1 for none

    uint32_t ReceivedEvents() const override;
    void OnPointerEnter(PointerData& data) override;
    void OnPointerExit(PointerData& data) override;
    void OnPointerDown(PointerData& data) override;
    void OnPointerUp(PointerData& data) override;
    void OnSelect(PointerData& data) override;
    void OnDeselect(PointerData& data) override;

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    bool interactable = true, isPressed = false, isInside = false, isSelected = false;
};

}  // namespace engine
