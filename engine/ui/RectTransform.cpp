/*
 * Turns anchors, pivot, size delta and anchored offset into a size and a local position, relative
 * to the parent rectangle. Sizes are worked out on request by walking up the parents, while
 * positions are stored and pushed down by Relayout. Most setters first save the current offset,
 * then change their value and call Relayout. layoutVersion is shared by all rectangles and rises
 * with each Relayout or change of family.
 */
#include "engine/ui/RectTransform.h"

#include "engine/classes/Describe.h"

namespace engine {

uint32_t RectTransform::layoutVersion = 1;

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

Vector2 RectTransform::AnchorPoint() const {
    const RectTransform* above = ParentRect();
    if (!above) return {};
    engine::Rect frame = above->LocalRect();
    // The pivot picks the point between the anchors: anchors 0 and 1 with pivot 0.5 give the
    // middle of the parent.
    Vector2 share = anchorMin + (anchorMax - anchorMin) * pivot;
    return {frame.x + frame.width * share.x, frame.y + frame.height * share.y};
}

Vector2 RectTransform::Size() const {
    const RectTransform* above = ParentRect();
    // With anchors 0 and 1, a parent 200 wide and a delta of -20, the width is 180.
    return above ? sizeDelta + (anchorMax - anchorMin) * above->Size() : sizeDelta;
}

Rect RectTransform::LocalRect() const {
    Vector2 size = Size();
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

void RectTransform::Relayout() {
    ++layoutVersion;
    Vector2 at = AnchorPoint() + anchored;
    localPosition = {at.x, at.y, localPosition.z};
    MarkMoved();
    // Children depend on this rectangle's size and pivot, so they are placed again from their
    // stored offsets.
    for (Transform* child : children)
        if (child->IsRect()) static_cast<RectTransform*>(child)->Relayout();
}

void RectTransform::OnFamilyChanged() {
    ++layoutVersion;
    // The reverse of Relayout: the local position stays and the offset is derived from it.
    Vector2 at = AnchorPoint();
    anchored = Vector2{localPosition.x, localPosition.y} - at;
}

Vector2 RectTransform::AnchoredPosition() const { return Vector2{localPosition.x, localPosition.y} - AnchorPoint(); }
Vector3 RectTransform::AnchoredPosition3D() const {
    Vector2 at = AnchoredPosition();
    return {at.x, at.y, localPosition.z};
}

void RectTransform::SetAnchorMin(Vector2 value) {
    // Must be read before the anchor changes, because the offset is measured from the old anchor
    // point.
    anchored = AnchoredPosition();
    anchorMin = value;
    Relayout();
}
void RectTransform::SetAnchorMax(Vector2 value) {
    anchored = AnchoredPosition();
    anchorMax = value;
    Relayout();
}
void RectTransform::SetPivot(Vector2 value) {
    anchored = AnchoredPosition();
    pivot = value;
    Relayout();
}
void RectTransform::SetSizeDelta(Vector2 value) {
    anchored = AnchoredPosition();
    sizeDelta = value;
    Relayout();
}
void RectTransform::SetAnchoredPosition(Vector2 value) {
    anchored = value;
    Vector2 at = AnchorPoint() + anchored;
    SetLocalPosition({at.x, at.y, localPosition.z});
}
void RectTransform::SetAnchoredPosition3D(Vector3 value) {
    // Set first, since SetAnchoredPosition passes on the z that it finds here.
    localPosition.z = value.z;
    SetAnchoredPosition({value.x, value.y});
}
void RectTransform::SetOffsetMin(Vector2 value) {
    // Read before sizeDelta changes, to hold the upper right corner. With pivot 0.5, a top of 50
    // and a value of 10, the delta is 40 and the offset 30.
    Vector2 top = OffsetMax();
    sizeDelta = top - value;
    anchored = value + pivot * sizeDelta;
    Relayout();
}
void RectTransform::SetOffsetMax(Vector2 value) {
    Vector2 bottom = OffsetMin();
    sizeDelta = value - bottom;
    anchored = bottom + pivot * sizeDelta;
    Relayout();
}
void RectTransform::SetSize(Vector2 size) {
    const RectTransform* above = ParentRect();
    // Solves Size() for the delta, so the result is `size` whatever the anchors are.
    SetSizeDelta(above ? size - (anchorMax - anchorMin) * above->Size() : size);
}
void RectTransform::Stretch() {
    anchorMin = {0, 0}, anchorMax = {1, 1}, sizeDelta = anchored = {};
    Relayout();
}

// Copies values only; localPosition and layoutVersion stay as they are until a Relayout.
void RectTransform::CopyLayout(const RectTransform& from) {
    anchorMin = from.anchorMin, anchorMax = from.anchorMax, pivot = from.pivot, sizeDelta = from.sizeDelta;
    anchored = from.AnchoredPosition();
}

}  // namespace engine
