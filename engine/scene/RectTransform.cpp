/*
 * Derives a rectangle's size and anchor point from its parent and caches them in frame, while the
 * position itself lives in localPosition. Setters change their fields and go through Relayout,
 * which renews the frame, restores the anchored offset and lets child rectangles follow.
 * FollowParent stops where the frame comes out the same, so a change travels only as deep as it
 * matters.
 */
#include "engine/scene/RectTransform.h"

#include "engine/classes/Describe.h"

namespace engine {

uint32_t RectTransform::layoutVersion = 1;
uint32_t RectTransform::familyVersion = 1;

void RectTransform::Describe(ClassDescription<RectTransform>& about) {
    about.Base<Transform>();
    about.ForScripts();
    about.Property("anchorMin", &RectTransform::AnchorMin, &RectTransform::SetAnchorMin);
    about.Property("anchorMax", &RectTransform::AnchorMax, &RectTransform::SetAnchorMax);
    about.Property("pivot", &RectTransform::Pivot, &RectTransform::SetPivot);
    about.Property("sizeDelta", &RectTransform::SizeDelta, &RectTransform::SetSizeDelta);
    about.Property("anchoredPosition", &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition);
    about.Property("anchoredPosition3D", &RectTransform::AnchoredPosition3D, &RectTransform::SetAnchoredPosition3D);
    about.Property("offsetMin", &RectTransform::OffsetMin, &RectTransform::SetOffsetMin);
    about.Property("offsetMax", &RectTransform::OffsetMax, &RectTransform::SetOffsetMax);
    about.Property("rect", &RectTransform::LocalRect);
}

Rect RectTransform::LocalRect() const {
    Vector2 size = frame.size;
    // A size of 200 x 100 with pivot (0.5, 0) starts at (-100, 0).
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

RectTransform::Frame RectTransform::FrameInParent() const {
    const RectTransform* above = ParentRect();
    if (!above) return {sizeDelta, {}};
    Vector2 span = anchorMax - anchorMin;
    // On one axis: parent size 400 and pivot 0.5, anchors 0.25 and 0.75, own pivot 0.5, sizeDelta
    // 20. The size is 20 + 0.5 * 400 = 220, the anchor (0.25 + 0.25 - 0.5) * 400 = 0.
    return {sizeDelta + span * above->frame.size, (anchorMin + span * pivot - above->pivot) * above->frame.size};
}

void RectTransform::Relayout(Vector2 anchored) {
    ++layoutVersion;
    // From here on AnchoredPosition would measure from the new anchor, which is why callers work
    // out the offset beforehand and pass it in.
    frame = FrameInParent();
    SetAnchoredPosition(anchored);
    for (Transform* child : children)
        if (child->IsRect()) static_cast<RectTransform*>(child)->FollowParent();
}

void RectTransform::FollowParent() {
    if (!(FrameInParent() == frame)) Relayout(AnchoredPosition());
}

void RectTransform::OnFamilyChanged() {
    // Counts even when the frame stays the same, as after a mere change of order.
    ++familyVersion;
    FollowParent();
}

Vector3 RectTransform::AnchoredPosition3D() const {
    Vector2 at = AnchoredPosition();
    return {at.x, at.y, localPosition.z};
}

void RectTransform::SetAnchorMin(Vector2 value) {
    if (value == anchorMin) return;
    anchorMin = value;
    Relayout(AnchoredPosition());
}
void RectTransform::SetAnchorMax(Vector2 value) {
    if (value == anchorMax) return;
    anchorMax = value;
    Relayout(AnchoredPosition());
}
void RectTransform::SetPivot(Vector2 value) {
    if (value == pivot) return;
    pivot = value;
    Relayout(AnchoredPosition());
}
void RectTransform::SetSizeDelta(Vector2 value) {
    if (value == sizeDelta) return;
    sizeDelta = value;
    Relayout(AnchoredPosition());
}
void RectTransform::SetAnchoredPosition(Vector2 value) {
    Vector2 at = frame.anchor + value;
    if (at.x != localPosition.x || at.y != localPosition.y) SetLocalPosition({at.x, at.y, localPosition.z});
}
void RectTransform::SetAnchoredPosition3D(Vector3 value) {
    SetLocalPosition({frame.anchor.x + value.x, frame.anchor.y + value.y, value.z});
}
// Moves the lower left corner and keeps the upper right. With OffsetMax 50, pivot 0.5 and value
// 10, sizeDelta becomes 40 and the anchored position 10 + 20 = 30.
void RectTransform::SetOffsetMin(Vector2 value) {
    sizeDelta = OffsetMax() - value;
    Relayout(value + pivot * sizeDelta);
}
void RectTransform::SetOffsetMax(Vector2 value) {
    // Read first, because OffsetMin depends on the sizeDelta that the next line replaces.
    Vector2 bottom = OffsetMin();
    sizeDelta = value - bottom;
    Relayout(bottom + pivot * sizeDelta);
}
// frame.size - sizeDelta is the stretch from the anchors. For 300 wanted, at size 220 with
// sizeDelta 20, the new sizeDelta is 100, and 100 + 200 = 300.
void RectTransform::SetSize(Vector2 wanted) { SetSizeDelta(sizeDelta + wanted - frame.size); }
void RectTransform::Stretch() {
    anchorMin = {0, 0}, anchorMax = {1, 1}, sizeDelta = {};
    Relayout({});
}

// Copies the fields without a Relayout: localPosition, the children and the version counters are
// not touched.
void RectTransform::CopyLayout(const RectTransform& from) {
    anchorMin = from.anchorMin, anchorMax = from.anchorMax, pivot = from.pivot, sizeDelta = from.sizeDelta;
    frame = from.frame;
}

}  // namespace engine
