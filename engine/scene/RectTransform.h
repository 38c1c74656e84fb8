// A rectangle of the interface. Anchors are shares of the parent's rectangle; size = sizeDelta + anchored stretch. The
// pivot is the point of the rectangle that anchoredPosition moves, and it may lie outside. A new parent keeps anchors,
// anchoredPosition and sizeDelta, so a stretched view fills whatever it is put into.
#pragma once

#include "engine/scene/Transform.h"

namespace engine {

class RectTransform final : public Transform {
public:
    static void Describe(ClassDescription<RectTransform>& about);

    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    Vector2 Pivot() const { return pivot; }
    Vector2 SizeDelta() const { return sizeDelta; }
    Vector2 AnchoredPosition() const { return Vector2{localPosition.x, localPosition.y} - frame.anchor; }
    Vector3 AnchoredPosition3D() const;
    Vector2 OffsetMin() const { return AnchoredPosition() - pivot * sizeDelta; }  ///< from the lower left anchor
    Vector2 OffsetMax() const { return AnchoredPosition() + (Vector2{1, 1} - pivot) * sizeDelta; }

    /// Changing anchors keeps anchoredPosition and sizeDelta.
    void SetAnchorMin(Vector2 value);
    void SetAnchorMax(Vector2 value);
    void SetPivot(Vector2 value);
    void SetSizeDelta(Vector2 value);
    void SetAnchoredPosition(Vector2 value);
    void SetAnchoredPosition3D(Vector3 value);
    void SetOffsetMin(Vector2 value);
    void SetOffsetMax(Vector2 value);
    void SetSize(Vector2 size);  ///< the resulting size, whatever the anchors
    void Stretch();              ///< fills the parent

    Vector2 Size() const { return frame.size; }
    engine::Rect LocalRect() const;  ///< in this object's own space, the pivot at the origin

    bool IsRect() const override { return true; }
    void CopyLayout(const RectTransform& from);

    /// Grows whenever a rectangle anywhere got another size or place by its anchors.
    static uint32_t LayoutVersion() { return layoutVersion; }
    /// Grows whenever a rectangle anywhere got another parent, child or order.
    static uint32_t FamilyVersion() { return familyVersion; }

protected:
    void OnFamilyChanged() override;

private:
    const RectTransform* ParentRect() const {
        return parent && parent->IsRect() ? static_cast<const RectTransform*>(parent) : nullptr;
    }
    /// What anchors and sizeDelta come to inside the parent.
    struct Frame {
        Vector2 size{100, 100};
        Vector2 anchor;  ///< where anchoredPosition counts from, in the parent's space
        bool operator==(const Frame&) const = default;
    };
    Frame FrameInParent() const;
    void Relayout(Vector2 anchored);  ///< of this one, and of all below that hang on its size
    void FollowParent();              ///< keeps the place relative to the anchors

    Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f}, sizeDelta{100, 100};
    Frame frame;
    static uint32_t layoutVersion, familyVersion;
};

}  // namespace engine
