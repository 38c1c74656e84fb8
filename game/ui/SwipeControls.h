// Swipes that turn pages, once for each drag.
#pragma once

#include "engine/ui/EventTrigger.h"
#include "game/core/Game.h"

class SwipeTrigger : public EventTrigger {
public:
    bool bEnableDrag = true;  ///< this drag has not turned a page yet
    Vector2 position;         ///< where the drag began, in pixels
    Vector2 touchPos;         ///< where it is

    uint32_t ReceivedEvents() const override;
    void OnBeginDrag(PointerData& data) override;
    void OnDrag(PointerData& data) override;
    void OnEndDrag(PointerData& data) override;

protected:
    static constexpr float swipeLength = 20;  ///< pixels that a finger must move, and more
    virtual bool MayTurn(const PointerData& /*data*/) const { return true; }
    virtual void Turn(bool isToNext) = 0;
};

/// On the car list and the list of chapters.
class ScrollControl final : public SwipeTrigger {
public:
    static void Describe(ClassDescription<ScrollControl>& about);

private:
    bool MayTurn(const PointerData& data) const override;
    void Turn(bool isToNext) override;
};

/// On the posters of the pier shop.
class PosterDragEvent final : public SwipeTrigger {
public:
    static void Describe(ClassDescription<PosterDragEvent>& about);

private:
    void Turn(bool isToNext) override;
};

/// On those of the dealer.
class DealePosterDragEvent final : public SwipeTrigger {
public:
    static void Describe(ClassDescription<DealePosterDragEvent>& about);

private:
    void Turn(bool isToNext) override;
};

/// On the list of cars to choose from.
class MouseEvent final : public SwipeTrigger {
public:
    static void Describe(ClassDescription<MouseEvent>& about);

private:
    void Turn(bool isToNext) override;
};
