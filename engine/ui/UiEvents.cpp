#include "engine/ui/UiEvents.h"

#include <algorithm>

#include "engine/classes/Describe.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasDrawing.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Raycaster.h"

namespace engine {

float UiEvents::dragThreshold = 8;

void PointerData::Describe(ClassDescription<PointerData>& about) {
    about.ForScripts();
    about.Field("pointerId", &PointerData::pointerId);
    about.Field("position", &PointerData::position);
    about.Field("pressPosition", &PointerData::pressPosition);
    about.Field("delta", &PointerData::delta);
    about.Field("scrollDelta", &PointerData::scrollDelta);
    about.Field("clickCount", &PointerData::clickCount);
    about.Field("dragging", &PointerData::isDragging);
    about.Field("hit", &PointerData::hit);
    about.Field("receiver", &PointerData::receiver);
}

void UiEvents::Describe(ClassDescription<UiEvents>& about) {
    about.ForScripts();
    about.StaticOperation("ObjectAt", &UiEvents::ObjectAt);
    about.StaticOperation("IsOverUi", &UiEvents::IsOverUi);
    about.StaticOperation("Select", &UiEvents::Select);
    about.StaticOperation("Selected", &UiEvents::Selected);
    about.StaticOperation("Click", &UiEvents::Click);
    about.StaticOperation("Submit", &UiEvents::Submit);
}

void EventReceiver::Tell(PointerEventKind kind, PointerData& data) {
    switch (kind) {
        case PointerEventKind::PointerEnter: return OnPointerEnter(data);
        case PointerEventKind::PointerExit: return OnPointerExit(data);
        case PointerEventKind::PointerDown: return OnPointerDown(data);
        case PointerEventKind::PointerUp: return OnPointerUp(data);
        case PointerEventKind::PointerClick: return OnPointerClick(data);
        case PointerEventKind::Drag: return OnDrag(data);
        case PointerEventKind::Drop: return OnDrop(data);
        case PointerEventKind::Scroll: return OnScroll(data);
        case PointerEventKind::UpdateSelected: return OnUpdateSelected(data);
        case PointerEventKind::Select: return OnSelect(data);
        case PointerEventKind::Deselect: return OnDeselect(data);
        case PointerEventKind::Move: return OnMove(data);
        case PointerEventKind::InitializePotentialDrag: return OnInitializePotentialDrag(data);
        case PointerEventKind::BeginDrag: return OnBeginDrag(data);
        case PointerEventKind::EndDrag: return OnEndDrag(data);
        case PointerEventKind::Submit: return OnSubmit(data);
        case PointerEventKind::Cancel: return OnCancel(data);
        case PointerEventKind::Count: return;
    }
}

namespace {
using Kind = PointerEventKind;

/// One finger, or the mouse with no button down.
struct Pointer {
    PointerData data;
    std::vector<Ref<SceneObject>> entered;  ///< the object under it and all above, deepest first
    Ref<SceneObject> clickable;             ///< what a release on the same thing clicks
    Vector3 pressedPoint;                   ///< where it was pressed, in its own space
    Ref<SceneObject> clicked;               ///< what took the last click
    double clickTime = -1;
    bool mayClick = false;
    bool beganOverUi = false;  ///< holds through the frame in which the finger is lifted
};

struct State {
    std::vector<std::unique_ptr<Pointer>> pointers;
    Ref<SceneObject> selected;
    bool isSelecting = false;
    Vector2 hoverPosition{-1, -1};
    uint32_t hoverStructure = 0;
};
State state;

EventReceiver* AsReceiver(Component& component, uint32_t kinds) {
    if (!component.IsRunning()) return nullptr;
    auto* receiver = dynamic_cast<EventReceiver*>(&component);
    return receiver && (receiver->ReceivedEvents() & kinds) ? receiver : nullptr;
}

Ref<SceneObject> FindAnyReceiver(SceneObject* object, uint32_t kinds) {
    for (Transform* at = object ? &object->Place() : nullptr; at; at = at->Parent())
        for (Component* component : at->Owner().Components())
            if (AsReceiver(*component, kinds)) return &at->Owner();
    return nullptr;
}

Pointer& PointerOf(int fingerId) {
    for (auto& pointer : state.pointers)
        if (pointer->data.pointerId == fingerId) return *pointer;
    state.pointers.push_back(std::make_unique<Pointer>());
    state.pointers.back()->data.pointerId = fingerId;
    return *state.pointers.back();
}

/// Groups and filters above an object may refuse a point that its rectangle contains.
bool IsAccepted(SceneObject& object, Vector2 screenPoint, const Camera* camera) {
    bool ignoresGroups = false;
    for (Transform* at = &object.Place(); at; at = at->Parent()) {
        bool isOwnCanvas = false;
        auto components = at->Owner().Components();  // a filter may do anything inside the question
        for (Component* component : components) {
            if (!component->IsAlive() || !component->IsRunning()) continue;
            if (auto* group = dynamic_cast<CanvasGroup*>(component); group && !ignoresGroups) {
                if (!group->blocksRaycasts) return false;
                ignoresGroups = group->ignoreParentGroups;
            }
            if (auto* canvas = dynamic_cast<Canvas*>(component)) isOwnCanvas = canvas->OverridesSorting();
            auto* filter = dynamic_cast<RaycastFilter*>(component);
            if (!filter) continue;
            bool accepts = true;
            Guarded("raycast filter", [&] { accepts = filter->AcceptsPoint(screenPoint, camera); });
            if (!accepts) return false;
        }
        if (isOwnCanvas) return true;
    }
    return true;
}

Ref<SceneObject> Topmost(Vector2 screenPoint) {
    std::vector<Ref<Canvas>> canvases;
    for (Canvas* canvas : Canvas::All()) canvases.push_back(canvas);
    for (size_t i = canvases.size(); i-- > 0;) {
        if (!canvases[i]) continue;
        Canvas& canvas = *canvases[i];
        if (!canvas.IsRoot() && !canvas.OverridesSorting()) continue;
        Ref<Camera> camera = canvas.EventCamera();
        std::vector<std::pair<Ref<Graphic>, Ref<Canvas>>> targets;
        for (auto& target : canvas.Drawing().Targets(canvas)) targets.emplace_back(target.graphic, target.canvas);
        for (size_t k = targets.size(); k-- > 0;) {
            auto& [graphic, nearest] = targets[k];
            Vector2 local;
            if (!graphic || !nearest || !canvas.PointOn(graphic->Place(), screenPoint, local)) continue;
            if (!graphic->Rect().LocalRect().Contains(local)) continue;
            Ref<Raycaster> raycaster = nearest->GetComponent<Raycaster>();
            if (!raycaster || !raycaster->IsRunning()) continue;
            if (!IsAccepted(graphic->Owner(), screenPoint, camera.Get()) || !graphic) continue;
            return &graphic->Owner();
        }
    }
    for (ColliderRaycaster* raycaster : ColliderRaycaster::All())
        if (Ref<SceneObject> hit = raycaster->Nearest(screenPoint)) return hit;
    return nullptr;
}

bool Contains(const std::vector<Ref<SceneObject>>& list, const Ref<SceneObject>& object) {
    return std::find(list.begin(), list.end(), object) != list.end();
}

void MoveOver(Pointer& pointer, Ref<SceneObject> object) {
    pointer.data.hit = object;
    if (!pointer.entered.empty() && object && pointer.entered[0] == object) return;
    std::vector<Ref<SceneObject>> former = std::move(pointer.entered);
    pointer.entered.clear();
    if (object)
        for (Transform* at = &object->Place(); at; at = at->Parent()) pointer.entered.push_back(&at->Owner());
    std::vector<Ref<SceneObject>> now = pointer.entered;
    for (auto& left : former)
        if (left && !Contains(now, left)) UiEvents::Send(*left, Kind::PointerExit, pointer.data);
    for (auto& entered : now)
        if (entered && !Contains(former, entered)) UiEvents::Send(*entered, Kind::PointerEnter, pointer.data);
}

Vector3 PointIn(const Ref<SceneObject>& object, Vector2 screenPoint) {
    Ref<Canvas> canvas = object ? object->GetComponentInParents<Canvas>() : nullptr;
    Vector2 local;
    if (canvas) canvas->PointOn(object->Place(), screenPoint, local);
    return {local.x, local.y, 0};
}

/// A pressed button shrinks away from a finger on its edge: the point that it touched still counts.
Vector2 PointOfRelease(const Pointer& pointer, Vector2 finger) {
    const Ref<SceneObject>& pressed = pointer.clickable;
    Ref<Canvas> canvas = pressed && pointer.mayClick ? pressed->GetComponentInParents<Canvas>() : nullptr;
    if (!canvas) return finger;
    return finger + canvas->Root().ScreenPoint(pressed->Place().PointToWorld(pointer.pressedPoint)) -
           pointer.data.pressPosition;
}

void Press(Pointer& pointer, const Ref<SceneObject>& hit) {
    PointerData& data = pointer.data;
    data.pressPosition = data.position;
    data.isDragging = false;
    pointer.mayClick = true;
    pointer.beganOverUi = bool(hit);

    if (Ref<SceneObject> next = UiEvents::FindReceiver(hit.Get(), Kind::Select); next != state.selected)
        UiEvents::Select(next.Get());
    data.press = UiEvents::FindReceiver(hit.Get(), Kind::PointerDown);
    data.drag = FindAnyReceiver(hit.Get(), EventBit(Kind::BeginDrag) | EventBit(Kind::Drag) | EventBit(Kind::EndDrag));
    pointer.clickable = UiEvents::FindReceiver(hit.Get(), Kind::PointerClick);
    pointer.pressedPoint = PointIn(pointer.clickable, data.position);
    if (data.press) UiEvents::Send(*data.press, Kind::PointerDown, data);
    if (data.drag) UiEvents::Send(*data.drag, Kind::InitializePotentialDrag, data);
}

void Drag(Pointer& pointer) {
    PointerData& data = pointer.data;
    if (!data.drag) return;
    if (!data.isDragging) {
        if ((data.position - data.pressPosition).Length() < UiEvents::dragThreshold) return;
        // Scrolling a list presses none of its buttons.
        if (pointer.clickable != data.drag) pointer.mayClick = false;
        if (data.press && data.press != data.drag)
            UiEvents::Send(*std::exchange(data.press, nullptr), Kind::PointerUp, data);
        data.isDragging = true;
        if (data.drag) UiEvents::Send(*data.drag, Kind::BeginDrag, data);
    }
    if (data.drag) UiEvents::Send(*data.drag, Kind::Drag, data);
}

void Release(Pointer& pointer, bool isCanceled) {
    PointerData& data = pointer.data;
    Ref<SceneObject> under = data.hit, press = data.press;
    if (press) UiEvents::Send(*press, Kind::PointerUp, data);
    Ref<SceneObject> clickable = UiEvents::FindReceiver(under.Get(), Kind::PointerClick);
    if (clickable && clickable == pointer.clickable && pointer.mayClick && !isCanceled) {
        bool isQuick = clickable == pointer.clicked && Time::RealTime() - pointer.clickTime < 0.3;
        data.clickCount = isQuick ? data.clickCount + 1 : 1;
        pointer.clicked = clickable;
        pointer.clickTime = Time::RealTime();
        UiEvents::Send(*clickable, Kind::PointerClick, data);
    } else if (data.isDragging && !isCanceled) {
        if (Ref<SceneObject> target = UiEvents::FindReceiver(under.Get(), Kind::Drop))
            UiEvents::Send(*target, Kind::Drop, data);
    }
    if (data.isDragging && data.drag) UiEvents::Send(*data.drag, Kind::EndDrag, data);
    data.press = data.drag = nullptr;
    data.isDragging = false;
}

void Follow(const Touch& touch) {
    Pointer& pointer = PointerOf(touch.fingerId);
    pointer.data.delta = touch.position - pointer.data.position;
    pointer.data.position = touch.position;
    if (touch.phase == TouchPhase::Stationary) return;
    Ref<SceneObject> hit =
        Topmost(touch.phase == TouchPhase::Ended ? PointOfRelease(pointer, touch.position) : touch.position);
    MoveOver(pointer, hit);
    switch (touch.phase) {
        case TouchPhase::Began: Press(pointer, hit); break;
        case TouchPhase::Moved: Drag(pointer); break;
        case TouchPhase::Ended:
            if (pointer.data.isDragging && pointer.data.delta != Vector2{}) Drag(pointer);
            Release(pointer, false);
            break;
        case TouchPhase::Canceled: Release(pointer, true); break;
        case TouchPhase::Stationary: break;
    }
    bool isOver = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled;
    if (isOver && !(touch.fingerId == 0 && Input::HasMouse())) MoveOver(pointer, nullptr);
}

void Hover() {
    Vector2 position = Input::PointerPosition(), wheel = Input::WheelDelta();
    Pointer& pointer = PointerOf(0);
    bool isSame = position == state.hoverPosition && state.hoverStructure == Canvas::StructureVersion();
    if (!isSame && Input::HasMouse()) {
        state.hoverPosition = position;
        state.hoverStructure = Canvas::StructureVersion();
        pointer.data.delta = position - pointer.data.position;
        pointer.data.position = position;
        MoveOver(pointer, Topmost(position));
    }
    if (wheel == Vector2{}) return;
    pointer.data.position = position;
    pointer.data.scrollDelta = wheel;
    Ref<SceneObject> under = Topmost(position);
    if (Ref<SceneObject> target = UiEvents::FindReceiver(under.Get(), Kind::Scroll))
        UiEvents::Send(*target, Kind::Scroll, pointer.data);
    pointer.data.scrollDelta = {};
}

void TellSelected() {
    if (state.selected && !state.selected->IsActive()) UiEvents::Select(nullptr);
    if (!state.selected) return;
    UiEvents::Send(*state.selected, Kind::UpdateSelected);
    const std::pair<Key, Vector2> ways[] = {
        {Key::Left, {-1, 0}}, {Key::Right, {1, 0}}, {Key::Up, {0, 1}}, {Key::Down, {0, -1}}};
    for (auto& [key, way] : ways) {
        if (!Input::WentDown(key) || !state.selected) continue;
        PointerData data;
        data.moveDirection = way;
        UiEvents::Send(*state.selected, Kind::Move, data);
    }
    if (state.selected && (Input::WentDown(Key::Enter) || Input::WentDown(Key::KeypadEnter)))
        UiEvents::Send(*state.selected, Kind::Submit);
}

void Cancel() {
    if (!Input::ComposingText().empty()) return;  // the key belongs to the composition
    if (!state.selected || !UiEvents::Send(*state.selected, Kind::Cancel)) Button::GoBack();
}
}  // namespace

void UiEvents::Start() { state = {}; }

void UiEvents::RunFrame() {
    auto touches = Input::Touches();
    for (auto& pointer : state.pointers)
        if (!Input::FindTouch(pointer->data.pointerId)) pointer->beganOverUi = false;
    for (const Touch& touch : touches) Follow(touch);
    if (touches.empty()) Hover();
    TellSelected();
    if (Input::WentDown(Key::Back)) Cancel();
}

Ref<SceneObject> UiEvents::ObjectAt(Vector2 screenPoint) { return Topmost(screenPoint); }

bool UiEvents::IsOverUi(int fingerId) {
    for (auto& pointer : state.pointers)
        if (pointer->data.pointerId == fingerId) return pointer->beganOverUi || pointer->data.hit;
    return false;
}

Ref<SceneObject> UiEvents::Selected() { return state.selected; }

void UiEvents::Select(SceneObject* object) {
    if (state.isSelecting || state.selected == Ref<SceneObject>(object)) return;
    state.isSelecting = true;  // a handler that selects something else would never come to an end
    Ref<SceneObject> former = state.selected, next = object;
    state.selected = object;
    if (former) Send(*former, Kind::Deselect);
    if (next) Send(*next, Kind::Select);
    state.isSelecting = false;
}

bool UiEvents::Send(SceneObject& object, PointerEventKind kind, PointerData& data) {
    std::vector<Ref<Component>> components;
    for (Component* component : object.Components())
        if (AsReceiver(*component, EventBit(kind))) components.push_back(component);
    Ref<SceneObject> before = data.receiver;
    data.receiver = &object;
    for (auto& component : components)
        if (EventReceiver* receiver = component ? AsReceiver(*component, EventBit(kind)) : nullptr)
            Guarded("interface event", [&] { receiver->Tell(kind, data); });
    data.receiver = before;
    return !components.empty();
}

bool UiEvents::Send(SceneObject& object, PointerEventKind kind) {
    PointerData data;
    data.position = data.pressPosition = Input::PointerPosition();
    return Send(object, kind, data);
}

Ref<SceneObject> UiEvents::FindReceiver(SceneObject* object, PointerEventKind kind) {
    return FindAnyReceiver(object, EventBit(kind));
}

}  // namespace engine
