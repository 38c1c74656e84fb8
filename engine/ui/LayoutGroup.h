// Groups that place their active children. They work again by themselves when a child, the size or a setting changes.
#pragma once

#include <vector>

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

    void LayOutNow();  ///< at once instead of in this frame's layout

    void OnEnabled() override;
    void OnDisabled() override;

    static void MarkContent() { ++contentVersion; }  ///< something that a group has measured changed

    // for the frame loop
    static void LayOutAll();

protected:
    struct Child {
        RectTransform* rect;
        const LayoutElement* element;
        Vector2 size;
        Vector2 preferred;  ///< 0 for none, or when the group doesn't measure
    };
    /// Places the children and gives the size that they take, padding included.
    virtual Vector2 PlaceChildren(std::vector<Child>& children) = 0;
    /// Anything that changes when a setting does.
    virtual float SettingsSum() const;
    virtual bool MeasuresChildren() const { return false; }
    void Put(const Child& child, float left, float top);  ///< from the upper left corner of the group
    Vector2 GroupSize() const;

private:
    std::vector<Child> ActiveChildren() const;
    float seenSettings = 0;
    size_t seenChildren = 0;
    static uint32_t contentVersion;
};

class LineLayoutGroup : public LayoutGroup {
public:
    static void Describe(ClassDescription<LineLayoutGroup>& about);
    float spacing = 0;
    bool controlsChildSize = false;  ///< gives children their preferred size instead of the one they have
    bool expandsChildren = false;    ///< shares the room that is left among them

protected:
    Vector2 PlaceAlong(int axis, std::vector<Child>& children);
    float SettingsSum() const override;
    bool MeasuresChildren() const override { return controlsChildSize; }
};

class HorizontalLayoutGroup final : public LineLayoutGroup {
public:
    static void Describe(ClassDescription<HorizontalLayoutGroup>& about);

protected:
    Vector2 PlaceChildren(std::vector<Child>& children) override { return PlaceAlong(0, children); }
};

class VerticalLayoutGroup final : public LineLayoutGroup {
public:
    static void Describe(ClassDescription<VerticalLayoutGroup>& about);

protected:
    Vector2 PlaceChildren(std::vector<Child>& children) override { return PlaceAlong(1, children); }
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
    Vector2 PlaceChildren(std::vector<Child>& children) override;
    float SettingsSum() const override;
};

}  // namespace engine
