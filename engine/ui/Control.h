// Base of everything that can be pressed: its states and how it looks in them.
#pragma once

#include "engine/base/Delegate.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "engine/ui/PointerData.h"

namespace engine {

class Graphic;

/// Multiplied with the graphic's own colour.
struct ControlColors {
    Color normal{1, 1, 1, 1};
    Color highlighted{0.9f, 0.93f, 1, 1};
    Color pressed{0.82f, 0.83f, 0.88f, 1};
    Color disabled{0.55f, 0.58f, 0.65f, 0.5f};
    float fadeSeconds = 0.09f;
    static void Describe(ClassDescription<ControlColors>& about);
};

class Control : public Component, public EventReceiver {
public:
    static void Describe(ClassDescription<Control>& about);

    bool Interactable() const { return interactable; }  ///< its own flag
    void SetInteractable(bool value);
    bool IsUsable() const;  ///< running, interactable, and no group above says otherwise

    /// A player is about to press a button, or to switch a toggle on: what it does comes after.
    static inline Delegate<SceneObject&> Pressed;

    Ref<Graphic> targetGraphic;  ///< shows the states; the object's own graphic when empty
    ControlColors colors;
    float pressedScale = 0.95f;  ///< size while pressed; 1 for none

    uint32_t ReceivedEvents() const override;
    void OnPointerEnter(PointerData& data) override;
    void OnPointerExit(PointerData& data) override;
    void OnPointerDown(PointerData& data) override;
    void OnPointerUp(PointerData& data) override;

    void OnEnabled() override;
    void OnDisabled() override;

    // for the frame loop
    static void AnimateAll();                       ///< moves those in transition on
    static void RefreshBelow(SceneObject& object);  ///< a group there changed

protected:
    /// Notifying while a template is read would reach listeners that don't stand yet.
    bool IsInScene() const;

    bool interactable = true, isPressed = false, isInside = false;

    virtual Color LabelTint() const { return {1, 1, 1, 1}; }
    void StartTransition();

private:
    Graphic* Shown() const;
    bool Animate();  ///< false when it has arrived

    Color shownTint;
    float shownScale = 1;  ///< what this has multiplied the object's scale with
    bool isMoving = false;
};

}  // namespace engine
