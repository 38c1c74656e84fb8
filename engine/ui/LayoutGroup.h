// Groups that place their active children. They work again by themselves when a child, the size or a setting changes.
#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/TextLayout.h"

namespace engine {

class RectTransform;

struct Padding {
    int left = 0, right = 0, top = 0, bottom = 0;
    bool operator==(const Padding&) const = default;
    static void Describe(ClassDescription<Padding>& about);
};

/// What a layout group may know of one child beyond its rectangle.
class LayoutElement final : public Component {
public:
    static void Describe(ClassDescription<LayoutElement>& about);
    bool ignoreLayout = false;
    Vector2 preferredSize;  ///< 0: what its graphic prefers
    Vector2 flexibleSize;   ///< its share of the room that is left
};

class LayoutGroup : public Component {
public:
    static void Describe(ClassDescription<LayoutGroup>& about);

    Padding padding;
    TextAnchor childAlignment = TextAnchor::UpperLeft;
    bool fitsWidth = false, fitsHeight = false;  ///< the group takes the size of what it holds

    void MarkDirty();       ///< after writing a field: places again in this frame
    void LayOutNow();       ///< at once

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    virtual void Place() = 0;
    std::vector<RectTransform*> Children() const;
    void PlaceChild(RectTransform& child, Vector2 topLeft, Vector2 size);
};

class LineLayoutGroup : public LayoutGroup {
public:
    static void Describe(ClassDescription<LineLayoutGroup>& about);
    float spacing = 0;
    bool controlsChildSize = false;  ///< gives children their preferred size instead of the one they have
    bool expandsChildren = false;    ///< shares the room that is left among them

protected:
    void PlaceAlong(int axis);
};

class HorizontalLayoutGroup final : public LineLayoutGroup {
public:
    static void Describe(ClassDescription<HorizontalLayoutGroup>& about);

protected:
    void Place() override { PlaceAlong(0); }
};

class VerticalLayoutGroup final : public LineLayoutGroup {
public:
    static void Describe(ClassDescription<VerticalLayoutGroup>& about);

protected:
    void Place() override { PlaceAlong(1); }
};

enum class GridConstraint { Flexible = 0, FixedColumnCount = 1, FixedRowCount = 2 };

class GridLayoutGroup final : public LayoutGroup {
public:
    static void Describe(ClassDescription<GridLayoutGroup>& about);
    Vector2 cellSize{100, 100};
    Vector2 spacing;
    GridConstraint constraint = GridConstraint::Flexible;
    int constraintCount = 2;

protected:
    void Place() override;
};

}  // namespace engine
