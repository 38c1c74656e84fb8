// What views carry so that the guide through the menus notices the right click, the wrong one, and a view that comes.
#pragma once

#include <string>

#include "engine/ui/PointerData.h"
#include "game/core/Game.h"

namespace engine {
class RectTransform;
class Text;
}  // namespace engine

/// Stays at the middle of a control, also when the window changes its size.
class StaysAtControl final : public Component {
public:
    static void Describe(ClassDescription<StaysAtControl>&) {}
    void SetControl(SceneObject& control, Vector2 offset = {});
    void OnLateFrame() override;

private:
    Ref<SceneObject> control;
    Vector2 offset;
};

/// An effect of the guide's panel, and how it stands to a control.
struct UIGuideEff {
    /// Null when the panel has no such effect. It isn't shown by this.
    Ref<SceneObject> PlaceAt(SceneObject& control, SceneObject& panel, int sortingOrder) const;

    std::string m_name;
    Vector2 m_pos, m_scale{1, 1};  ///< from the control's middle
};

/// On a dialogue or on the control of a step: a click ends the step.
class OnUIGuideClick final : public Component, public EventReceiver {
public:
    static void Describe(ClassDescription<OnUIGuideClick>& about);

    uint32_t ReceivedEvents() const override { return EventBit(PointerEventKind::PointerClick); }
    void OnPointerClick(PointerData&) override { FinishGuide(); }
    bool FinishGuide();                                         ///< false when it may not be clicked yet, or was
    void StartCountdown(Ref<Text> text, int countdownSeconds);  ///< then the step ends by itself

    int m_state = 0, m_step = 0;
    bool m_canClick = true;

private:
    Routine Countdown(Ref<Text> text, int seconds);

    bool m_isDone = false;
    Ref<Text> m_countdownText;
};

/// Lies over everything, lets each finger through, and notices one that ends on the step's control.
class OnUIGuideClickMask final : public Component, public RaycastFilter {
public:
    static void Describe(ClassDescription<OnUIGuideClickMask>&) {}
    bool AcceptsPoint(Vector2 screenPoint, const Camera* camera) override;

    Ref<RectTransform> m_ui;
};

/// On the guide's panel: a click beside the control shows where to click.
class OnUIGuideErrorClick final : public Component, public EventReceiver {
public:
    static void Describe(ClassDescription<OnUIGuideErrorClick>&) {}
    uint32_t ReceivedEvents() const override { return EventBit(PointerEventKind::PointerClick); }
    void OnPointerClick(PointerData&) override;
    void SetHintEff(SceneObject& control, const UIGuideEff& eff, int sortingOrder);

    bool m_isUseHintEff = false;

private:
    Ref<SceneObject> m_hintEff;
};

/// On views for which a step may wait.
class UIGuideNotify final : public Component {
public:
    static void Describe(ClassDescription<UIGuideNotify>&) {}
    void OnEnabled() override;
};
