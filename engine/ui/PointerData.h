// Events of the interface and the two things a component can do about them: receive them, or refuse a point.
#pragma once

#include <cstdint>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"

namespace engine {

class Camera;
class SceneObject;
template <class>
class ClassDescription;

enum class PointerEventKind {
    PointerEnter,
    PointerExit,
    PointerDown,
    PointerUp,
    PointerClick,
    Drag,
    Drop,
    Scroll,
    UpdateSelected,
    Select,
    Deselect,
    Move,
    InitializePotentialDrag,
    BeginDrag,
    EndDrag,
    Submit,
    Cancel,
    Count,
};

/// One bit per kind.
constexpr uint32_t EventBit(PointerEventKind kind) { return 1u << int(kind); }
constexpr uint32_t allPointerEvents = (1u << int(PointerEventKind::Count)) - 1;

struct PointerData {
    int pointerId = 0;      ///< the finger
    Vector2 position;       ///< pixels, origin at the lower left
    Vector2 pressPosition;  ///< where the press began
    Vector2 delta;          ///< since the last event of this finger
    Vector2 scrollDelta;    ///< wheel notches
    Vector2 moveDirection;  ///< of a Move event: one of the four directions
    int clickCount = 0;     ///< 2 for the second of two quick clicks
    bool isDragging = false;

    Ref<SceneObject> hit;       ///< topmost object under the pointer now
    Ref<SceneObject> press;     ///< what took the press
    Ref<SceneObject> drag;      ///< what takes the drag
    Ref<SceneObject> receiver;  ///< whose component is being told

    static void Describe(ClassDescription<PointerData>& about);
};

/// A component that also derives from this is told of interface events. An event goes to the topmost object that was
/// hit or to the nearest one above it that has a receiver for the kind; there every receiver hears it, in component
/// order.
class EventReceiver {
public:
    virtual ~EventReceiver() = default;
    virtual uint32_t ReceivedEvents() const = 0;  ///< EventBit of each kind wanted

    virtual void OnPointerEnter(PointerData&) {}  ///< told to the object and all above it
    virtual void OnPointerExit(PointerData&) {}
    virtual void OnPointerDown(PointerData&) {}
    virtual void OnPointerUp(PointerData&) {}     ///< wherever the finger is by then
    virtual void OnPointerClick(PointerData&) {}  ///< pressed and released on the same object
    virtual void OnInitializePotentialDrag(PointerData&) {}
    virtual void OnBeginDrag(PointerData&) {}
    virtual void OnDrag(PointerData&) {}
    virtual void OnEndDrag(PointerData&) {}
    virtual void OnDrop(PointerData&) {}  ///< another object's drag ended here
    virtual void OnScroll(PointerData&) {}
    virtual void OnSelect(PointerData&) {}
    virtual void OnDeselect(PointerData&) {}
    virtual void OnUpdateSelected(PointerData&) {}  ///< every frame while selected
    virtual void OnMove(PointerData&) {}
    virtual void OnSubmit(PointerData&) {}
    virtual void OnCancel(PointerData&) {}

    void Tell(PointerEventKind kind, PointerData& data);
};

/// A component that also derives from this is asked about each point that reaches its object or one below it.
class RaycastFilter {
public:
    virtual ~RaycastFilter() = default;
    /// False lets the point through to what lies behind.
    virtual bool AcceptsPoint(Vector2 screenPoint, const Camera* camera) = 0;
};

}  // namespace engine
