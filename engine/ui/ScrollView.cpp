/*
 * Moves a content rectangle behind a view by dragging, wheel, script or leftover speed. All of
 * these measure the content in the view's space with ContentInView and shift it with MoveContent,
 * while Overshoot tells how far it must go back to its limits. A drag sets the position directly;
 * OnLateFrame meanwhile measures the speed, and after the release Glide uses it up or pulls the
 * content back. NotifyWhenMoved, called at the end of each late frame and by
 * SetNormalizedPosition, reports changes to listeners.
 */
#include "engine/ui/ScrollView.h"

#include "engine/classes/Describe.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "engine/ui/Canvas.h"

namespace engine {

void ScrollView::Describe(ClassDescription<ScrollView>& about) {
    about.ForScripts();
    about.Field("content", &ScrollView::content);
    about.Field("viewport", &ScrollView::viewport);
    about.Field("horizontal", &ScrollView::horizontal);
    about.Field("vertical", &ScrollView::vertical);
    about.Field("movementType", &ScrollView::movementType);
    about.Field("elasticity", &ScrollView::elasticity);
    about.Field("inertia", &ScrollView::inertia);
    about.Field("decelerationRate", &ScrollView::decelerationRate);
    about.Field("scrollSensitivity", &ScrollView::scrollSensitivity);
    about.Field("onValueChanged", &ScrollView::onValueChanged);
    about.State("velocity", &ScrollView::velocity);
    about.Operation("StopMovement", &ScrollView::StopMovement);
    about.Property("normalizedPosition", &ScrollView::NormalizedPosition, &ScrollView::SetNormalizedPosition);
    about.Property("horizontalNormalizedPosition", &ScrollView::HorizontalNormalizedPosition,
                   &ScrollView::SetHorizontalNormalizedPosition);
    about.Property("verticalNormalizedPosition", &ScrollView::VerticalNormalizedPosition,
                   &ScrollView::SetVerticalNormalizedPosition);
}

RectTransform& ScrollView::View() const { return viewport ? *viewport : Owner().Rect(); }

// `content` must be set. Minimum and absolute value keep the size positive when a scale mirrors
// the content.
Rect ScrollView::ContentInView() const {
    Rect inside = content->LocalRect();
    Vector3 corner = View().PointToLocal(content->PointToWorld({inside.x, inside.y, 0}));
    Vector3 opposite = View().PointToLocal(content->PointToWorld({inside.Right(), inside.Top(), 0}));
    return {std::min(corner.x, opposite.x), std::min(corner.y, opposite.y), std::fabs(opposite.x - corner.x),
            std::fabs(opposite.y - corner.y)};
}

Vector2 ScrollView::NormalizedPosition() const {
    if (!content) return {0, 1};
    Rect view = View().LocalRect(), inside = ContentInView();
    Vector2 room{inside.width - view.width, inside.height - view.height};
    // A view 100 wide at x = 0 and content 300 wide at x = -50 give 50 / 200 = 0.25. Without room
    // to scroll, the division is avoided and the answer is one of the ends.
    return {room.x > 0.01f              ? (view.x - inside.x) / room.x
            : view.x > inside.x + 0.01f ? 1.0f
                                        : 0.0f,
            room.y > 0.01f                      ? (view.y - inside.y) / room.y
            : view.Top() < inside.Top() - 0.01f ? 0.0f
                                                : 1.0f};
}

void ScrollView::SetNormalizedPosition(Vector2 position) {
    if (!content || !Owner().InScene()) return;
    Rect view = View().LocalRect(), inside = ContentInView();
    Vector2 room{std::max(0.0f, inside.width - view.width), std::max(0.0f, inside.height - view.height)};
    // Content smaller than the view stays at the left and the top.
    float x = view.x - room.x * position.x, top = view.Top() + room.y * (1 - position.y);
    // Otherwise the old speed would carry the content away from the new place.
    velocity = {};
    MoveContent({x - inside.x, top - inside.Top()});
    NotifyWhenMoved();
}

void ScrollView::MoveContent(Vector2 by) {
    if (std::fabs(by.x) < 1e-4f && std::fabs(by.y) < 1e-4f) return;
    // `by` counts in the view's space, the content's place in its parent's.
    Vector3 world = View().LocalToWorld().Direction({by.x, by.y, 0});
    Vector3 place = content->Position() + world;
    content->SetPosition(place);
}

// Gives the shift that brings the content back, 0 where it is within its limits. In a view from 0
// to 100, wider content that starts at 20 gives -20, and content that ends at 80 gives +20.
// Narrower content is held at the left, lower content at the top.
Vector2 ScrollView::Overshoot() const {
    Rect view = View().LocalRect(), inside = ContentInView();
    Vector2 back;
    if (inside.width <= view.width || inside.x > view.x) back.x = view.x - inside.x;
    else if (inside.Right() < view.Right()) back.x = view.Right() - inside.Right();
    if (inside.height <= view.height || inside.Top() < view.Top()) back.y = view.Top() - inside.Top();
    else if (inside.y > view.y) back.y = view.y - inside.y;
    return {horizontal ? back.x : 0, vertical ? back.y : 0};
}

uint32_t ScrollView::ReceivedEvents() const {
    using enum PointerEventKind;
    return EventBit(InitializePotentialDrag) | EventBit(BeginDrag) | EventBit(Drag) | EventBit(EndDrag) |
           EventBit(Scroll);
}

namespace {
Vector2 PointIn(const RectTransform& view, Vector2 screenPoint) {
    Ref<Canvas> canvas = view.Owner().GetComponentInParents<Canvas>();
    Vector2 local;
    // Without a canvas the point stays (0, 0).
    if (canvas) canvas->PointOn(view, screenPoint, local);
    return local;
}
}  // namespace

// A press stops gliding content even if no drag follows.
void ScrollView::OnInitializePotentialDrag(PointerData&) { velocity = {}; }

void ScrollView::OnBeginDrag(PointerData& data) {
    if (!content) return;
    isDragging = true;
    pointerStart = PointIn(View(), data.position);
    Rect inside = ContentInView();
    contentStart = {inside.x, inside.y};
}

void ScrollView::OnDrag(PointerData& data) {
    if (!isDragging || !content) return;
    Vector2 way = PointIn(View(), data.position) - pointerStart;
    Rect inside = ContentInView(), view = View().LocalRect();
    // Counted from where the drag began, not from the last event, so the elastic correction below
    // doesn't add up from one event to the next.
    Vector2 by = contentStart + way - Vector2{inside.x, inside.y};
    MoveContent({horizontal ? by.x : 0, vertical ? by.y : 0});
    if (movementType == ScrollMovement::Unrestricted) return;
    Vector2 back = Overshoot();
    if (movementType == ScrollMovement::Elastic) {  // past the end the content follows less and less
        auto held = [](float past, float length) {
            // For 100 past the end in a view of 200, `given` is (1 - 1 / 1.275) * 200, about 43,
            // so the content is pulled back by 57. However far the pointer goes, `given` stays
            // below the view's length.
            float distance = std::fabs(past),
                  given = (1 - 1 / (distance * 0.55f / std::max(length, 1.0f) + 1)) * length;
            return past > 0 ? distance - given : given - distance;
        };
        back = {held(back.x, view.width), held(back.y, view.height)};
    }
    MoveContent(back);
}

void ScrollView::OnEndDrag(PointerData&) { isDragging = false; }

void ScrollView::OnScroll(PointerData& data) {
    if (!content) return;
    Vector2 by{data.scrollDelta.x * -scrollSensitivity, data.scrollDelta.y * -scrollSensitivity};
    // Lets an ordinary wheel scroll a view that doesn't move vertically.
    if (!vertical && by.x == 0) by.x = -by.y;
    MoveContent({horizontal ? by.x : 0, vertical ? by.y : 0});
    // The wheel stops hard at the ends, in elastic views too.
    if (movementType != ScrollMovement::Unrestricted) MoveContent(Overshoot());
}

void ScrollView::OnEnabled() {
    // Taken over silently, so that enabling alone doesn't notify listeners.
    shownPosition = NormalizedPosition();
    isDragging = false;
    velocity = {};
}
void ScrollView::OnDisabled() {
    isDragging = false;
    velocity = {};
}

void ScrollView::OnLateFrame() {
    if (!content) return;
    float seconds = Time::UnscaledFrameTime();
    Rect inside = ContentInView();
    Vector2 now{inside.x, inside.y};
    if (isDragging) {
        // Blends in the newest speed by ten times the frame's seconds, 20% at 0.02 s, so one
        // uneven frame doesn't decide the glide after release.
        if (inertia && seconds > 0) velocity = Lerp(velocity, (now - lastContent) / seconds, seconds * 10);
    } else if (seconds > 0) {
        Glide(seconds);
    }
    inside = ContentInView();
    // Kept up to date without a drag as well, so the first frame of a drag measures one frame's
    // movement only.
    lastContent = {inside.x, inside.y};
    NotifyWhenMoved();
}

void ScrollView::Glide(float seconds) {
    Vector2 back = movementType == ScrollMovement::Unrestricted ? Vector2{} : Overshoot();
    if (velocity == Vector2{} && back == Vector2{}) return;
    auto glide = [&](float& speed, float past) {
        if (past != 0) {
            speed = 0;
            // Small remainders jump, since the exponential return would never quite arrive. The
            // test of elasticity also guards the division below.
            bool jumps = movementType == ScrollMovement::Clamped || std::fabs(past) < 0.3f || elasticity <= 0;
            // Covers the same share of the way for the same time at any frame rate: an elasticity
            // of 0.1 takes back about 63% in 0.1 s.
            return jumps ? past : past * (1 - std::exp(-seconds / elasticity));
        }
        // The rate is what remains of the speed after one second; the power fits it to the frame's
        // length.
        speed *= std::pow(decelerationRate, seconds);
        if (!inertia || std::fabs(speed) < 2) speed = 0;
        return speed * seconds;
    };
    MoveContent({glide(velocity.x, back.x), glide(velocity.y, back.y)});
}

void ScrollView::NotifyWhenMoved() {
    Vector2 position = NormalizedPosition();
    if (std::fabs(position.x - shownPosition.x) < 1e-5f && std::fabs(position.y - shownPosition.y) < 1e-5f) return;
    // Stored before the call, so a handler that sets the position again is compared with the new
    // value.
    shownPosition = position;
    onValueChanged(position);
}

}  // namespace engine
