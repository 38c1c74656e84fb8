// A window onto larger content that the finger moves; it glides on and springs back from its ends.
#pragma once

#include "engine/base/Delegate.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "engine/ui/PointerData.h"

namespace engine {

class RectTransform;

enum class ScrollMovement { Unrestricted = 0, Elastic = 1, Clamped = 2 };

class ScrollView final : public Component, public EventReceiver {
public:
    static void Describe(ClassDescription<ScrollView>& about);

    Ref<RectTransform> content;
    Ref<RectTransform> viewport;  ///< the view's own rectangle when empty
    bool horizontal = true, vertical = true;
    ScrollMovement movementType = ScrollMovement::Elastic;
    float elasticity = 0.1f;  ///< s to spring back
    bool inertia = true;
    float decelerationRate = 0.135f;  ///< share of the speed left after a second
    float scrollSensitivity = 40;     ///< units per wheel notch

    /// x 0 is the left end, y 1 the top. Beyond 0 .. 1 while it springs back.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);
    float HorizontalNormalizedPosition() const { return NormalizedPosition().x; }
    void SetHorizontalNormalizedPosition(float x) { SetNormalizedPosition({x, NormalizedPosition().y}); }
    float VerticalNormalizedPosition() const { return NormalizedPosition().y; }
    void SetVerticalNormalizedPosition(float y) { SetNormalizedPosition({NormalizedPosition().x, y}); }
    void StopMovement() { velocity = {}; }
    Vector2 velocity;  ///< units per second

    /// Every change of the position, also by code, tweens and gliding.
    Delegate<Vector2> onValueChanged;

    RectTransform& View() const;

    uint32_t ReceivedEvents() const override;
    void OnInitializePotentialDrag(PointerData& data) override;
    void OnBeginDrag(PointerData& data) override;
    void OnDrag(PointerData& data) override;
    void OnEndDrag(PointerData& data) override;
    void OnScroll(PointerData& data) override;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame() override;

private:
    Rect ContentInView() const;  ///< the content's rectangle in the view's space
    Vector2 Overshoot() const;   ///< how far the content would have to move to fill the view again
    void MoveContent(Vector2 by);
    void Glide(float seconds);
    void NotifyWhenMoved();

    Vector2 pointerStart, contentStart, lastContent, shownPosition;
    bool isDragging = false;
};

}  // namespace engine
