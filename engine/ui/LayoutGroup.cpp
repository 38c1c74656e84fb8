/*
 * Places the children of a group in a line or a grid and can fit the group to them. LayOutAll goes
 * through the running groups, deepest first, and repeats until the version counters stand still or
 * four rounds are done. For each group LayOutNow gathers the active children, lets PlaceChildren
 * arrange them and, if the group fits its content, resizes it and arranges them again. Groups
 * share one static list and the counters last seen. They enter and leave the list when enabled and
 * disabled, which must not happen while a layout is walking it.
 */
#include "engine/ui/LayoutGroup.h"

#include <algorithm>

#include "engine/classes/Describe.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

namespace engine {

void Padding::Describe(ClassDescription<Padding>& about) {
    about.ForScripts();
    about.Field("left", &Padding::left);
    about.Field("right", &Padding::right);
    about.Field("top", &Padding::top);
    about.Field("bottom", &Padding::bottom);
}

void LayoutElement::Describe(ClassDescription<LayoutElement>& about) {
    about.ForScripts();
    about.Field("ignoreLayout", &LayoutElement::ignoreLayout);
    about.Field("preferredSize", &LayoutElement::preferredSize);
    about.Field("flexibleSize", &LayoutElement::flexibleSize);
}

// These fields are written without a setter; LayOutAll notices a change by comparing SettingsSum
// with the last one.
void LayoutGroup::Describe(ClassDescription<LayoutGroup>& about) {
    about.ForScripts();
    about.Field("padding", &LayoutGroup::padding);
    about.Field("childAlignment", &LayoutGroup::childAlignment);
    about.Field("fitsWidth", &LayoutGroup::fitsWidth);
    about.Field("fitsHeight", &LayoutGroup::fitsHeight);
    about.Operation("LayOutNow", &LayoutGroup::LayOutNow);
}

void LineLayoutGroup::Describe(ClassDescription<LineLayoutGroup>& about) {
    about.Base<LayoutGroup>();
    about.ForScripts();
    about.Field("spacing", &LineLayoutGroup::spacing);
    about.Field("controlsChildSize", &LineLayoutGroup::controlsChildSize);
    about.Field("expandsChildren", &LineLayoutGroup::expandsChildren);
}
void HorizontalLayoutGroup::Describe(ClassDescription<HorizontalLayoutGroup>& about) {
    about.Base<LineLayoutGroup>();
    about.ForScripts();
}
void VerticalLayoutGroup::Describe(ClassDescription<VerticalLayoutGroup>& about) {
    about.Base<LineLayoutGroup>();
    about.ForScripts();
}
void GridLayoutGroup::Describe(ClassDescription<GridLayoutGroup>& about) {
    about.Base<LayoutGroup>();
    about.ForScripts();
    about.Field("cellSize", &GridLayoutGroup::cellSize);
    about.Field("spacing", &GridLayoutGroup::spacing);
    about.Field("constraint", &GridLayoutGroup::constraint);
    about.Field("constraintCount", &GridLayoutGroup::constraintCount);
}

// Starts ahead of seenContent, so the first LayOutAll has something to do.
uint32_t LayoutGroup::contentVersion = 1;

namespace {
std::vector<LayoutGroup*> groups;  ///< the running ones, deepest first: what holds a group needs its size
// The versions that the last sort and the last round worked from. Setting sortedFor back to 0 asks
// for a new sort.
uint32_t sortedFor = 0, seenLayout = 0, seenFamily = 0, seenContent = 0, seenStructure = 0;

int DepthOf(const Component& component) {
    int depth = 0;
    for (const Transform* at = &component.Place(); at; at = at->Parent()) ++depth;
    return depth;
}
}  // namespace

void LayoutGroup::OnEnabled() {
    // Has to come before push_back, so that a group that throws here never gets into the list.
    Owner().Rect();  // throws where there is none: such a group takes part in nothing
    groups.push_back(this);
    sortedFor = 0;
    seenSettings = -1;
    MarkContent();
}
// The list holds plain pointers, so a group must leave it before it is destroyed.
void LayoutGroup::OnDisabled() { std::erase(groups, this); }

void LayoutGroup::LayOutAll() {
    bool hasNewSettings = false;
    for (LayoutGroup* group : groups) {
        size_t active = 0;
        // Counted because switching a child on or off changes the line without touching any
        // setting of the group.
        for (Transform* child : group->Place().Children()) active += child->Owner().IsActiveSelf();
        float settings = group->SettingsSum();
        // No early exit: the values of every group have to be noted, or the next call would take
        // old changes for new ones.
        hasNewSettings |= settings != group->seenSettings || active != group->seenChildren;
        group->seenSettings = settings;
        group->seenChildren = active;
    }
    if (sortedFor != RectTransform::FamilyVersion()) {
        std::vector<std::pair<int, LayoutGroup*>> byDepth;
        // Negated depths sort the deepest first: 2, 4 and 3 become -4, -3 and -2. The stable sort
        // keeps groups of equal depth in their order.
        for (LayoutGroup* group : groups) byDepth.emplace_back(-DepthOf(*group), group);
        std::stable_sort(byDepth.begin(), byDepth.end(), [](auto& a, auto& b) { return a.first < b.first; });
        for (size_t i = 0; i < groups.size(); ++i) groups[i] = byDepth[i].second;
        sortedFor = RectTransform::FamilyVersion();
    }
    // Sizes travel up and down the tree; what is still moving after a few rounds never settles.
    for (int round = 0; round < 4; ++round) {
        bool isSettled = seenLayout == RectTransform::LayoutVersion() && seenFamily == RectTransform::FamilyVersion() &&
                         seenContent == contentVersion && seenStructure == Canvas::StructureVersion();
        if (isSettled && !hasNewSettings) return;
        hasNewSettings = false;
        // Noted before the groups are laid out, so that changes made by this round show up as a
        // difference in the next.
        seenLayout = RectTransform::LayoutVersion(), seenFamily = RectTransform::FamilyVersion();
        seenContent = contentVersion, seenStructure = Canvas::StructureVersion();
        for (LayoutGroup* group : groups) group->LayOutNow();
    }
}

void LayoutGroup::LayOutNow() {
    std::vector<Child> children = ActiveChildren();
    Vector2 taken = PlaceChildren(children);
    if (!fitsWidth && !fitsHeight) return;
    // An axis that is not fitted keeps its present size.
    Vector2 before = GroupSize(), after{fitsWidth ? taken.x : before.x, fitsHeight ? taken.y : before.y};
    if (after == before) return;
    Owner().Rect().SetSize(after);
    // Positions and shares depend on the group's frame, so the new size calls for a second pass
    // over the same children.
    PlaceChildren(children);
}

std::vector<LayoutGroup::Child> LayoutGroup::ActiveChildren() const {
    std::vector<Child> children;
    for (Transform* place : Place().Children()) {
        if (!place->IsRect() || !place->Owner().IsActiveSelf()) continue;
        const LayoutElement* element = nullptr;
        Graphic* graphic = nullptr;
        for (Component* component : place->Owner().Components()) {
            // Compared by exact class, so a class derived from LayoutElement would not count,
            // while the first graphic of any derived class does.
            if (&component->Class() == &ClassInfo::Of<LayoutElement>())
                element = static_cast<LayoutElement*>(component);
            else if (MeasuresChildren() && !graphic && component->Class().DerivesFrom(ClassInfo::Of<Graphic>()))
                graphic = static_cast<Graphic*>(component);
        }
        if (element && element->ignoreLayout) continue;
        auto* rect = static_cast<RectTransform*>(place);
        Child child{rect, element, rect->Size(), {}};
        if (MeasuresChildren()) {
            Vector2 wanted = element ? element->preferredSize : Vector2{};
            // The element's size wins on each axis where it is positive, and the graphic is
            // measured only if one is missing: an element of 120 by 0 and a graphic of 80 by 24
            // give 120 by 24.
            Vector2 own = graphic && (wanted.x <= 0 || wanted.y <= 0) ? graphic->MeasuredSize() : Vector2{};
            child.preferred = {wanted.x > 0 ? wanted.x : own.x, wanted.y > 0 ? wanted.y : own.y};
        }
        children.push_back(child);
    }
    return children;
}

Vector2 LayoutGroup::GroupSize() const { return Owner().Rect().Size(); }

// Takes distances from the group's upper left corner and turns them into a pivot position, with y
// pointing up. In a frame with x -100 and top 50, a centred 40 by 20 child at left 10, top 5 goes
// to -70, 35.
void LayoutGroup::Put(const Child& child, float left, float top) {
    // Size and position are written only when they differ, so that a finished layout can come to
    // rest instead of counting as changed again.
    if (child.rect->Size() != child.size) child.rect->SetSize(child.size);
    Rect frame = Owner().Rect().LocalRect();
    Vector2 pivot = child.rect->Pivot();
    Vector3 now = child.rect->LocalPosition();
    Vector3 at{frame.x + left + pivot.x * child.size.x, frame.Top() - top - (1 - pivot.y) * child.size.y, now.z};
    if (at.x != now.x || at.y != now.y) child.rect->SetLocalPosition(at);
}

// The weights differ so that exchanged values show too: 4 on the left gives 4, 4 on the right
// gives 12. A new setting must be added to its class's sum, or its change alone starts no layout.
float LayoutGroup::SettingsSum() const {
    return float(padding.left + 3 * padding.right + 7 * padding.top + 13 * padding.bottom + 1009 * int(childAlignment) +
                 10007 * fitsWidth + 20011 * fitsHeight);
}
float LineLayoutGroup::SettingsSum() const {
    return LayoutGroup::SettingsSum() + spacing * 1.37f + 40009.0f * float(controlsChildSize) +
           80021.0f * float(expandsChildren);
}
float GridLayoutGroup::SettingsSum() const {
    return LayoutGroup::SettingsSum() + spacing.x * 1.37f + spacing.y * 2.91f + cellSize.x * 5.3f + cellSize.y * 11.9f +
           float(constraintCount) * 101.0f + float(int(constraint)) * 30011.0f;
}

// Serves both directions: axis 0 runs along x, otherwise along y, and the two accessors swap the
// roles of the coordinates.
Vector2 LineLayoutGroup::PlaceAlong(int axis, std::vector<Child>& children) {
    auto along = [&](Vector2& v) -> float& { return axis == 0 ? v.x : v.y; };
    auto across = [&](Vector2& v) -> float& { return axis == 0 ? v.y : v.x; };
    auto flexible = [&](const Child& child, bool isAlong) {
        Vector2 share = child.element ? child.element->flexibleSize : Vector2{};
        // Expanding gives each child a share of at least 1, even without a LayoutElement.
        return std::max(isAlong ? along(share) : across(share), expandsChildren ? 1.0f : 0.0f);
    };
    Vector2 frame{float(padding.left + padding.right), float(padding.top + padding.bottom)},
        inner = GroupSize() - frame;
    float length = children.empty() ? 0 : spacing * float(children.size() - 1), widest = 0, shares = 0;
    for (Child& child : children) {
        if (controlsChildSize) {
            // Starts again from the preferred size, so the second pass of LayOutNow does not add
            // the gain twice. A child with neither a preferred size nor a share keeps its own.
            if (along(child.preferred) > 0 || flexible(child, true) > 0) along(child.size) = along(child.preferred);
            if (across(child.preferred) > 0 || flexible(child, false) > 0) across(child.size) = across(child.preferred);
        }
        length += along(child.size);
        widest = std::max(widest, across(child.size));
        shares += flexible(child, true);
    }

    // The alignment counts through three rows of three: 5 gives column 1 and row 0.5, the right
    // edge at middle height.
    float column = float(int(childAlignment) % 3) / 2, row = float(int(childAlignment) / 3) / 2;
    float room = along(inner) - length, toAlign = axis == 0 ? column : row;
    // Only spare room is shared. When the children are too long, room is negative and the
    // alignment decides which end runs over.
    bool isShared = shares > 0 && room > 0;
    float at = (axis == 0 ? float(padding.left) : float(padding.top)) + (isShared ? 0 : room * toAlign);
    for (Child& child : children) {
        // Spare room is split by share: 90 between shares of 1 and 2 gives 30 and 60.
        float gain = isShared ? room * flexible(child, true) / shares : 0, offset = 0;
        if (controlsChildSize) along(child.size) += gain;
        else offset = gain * toAlign;  // it keeps its size and stands in its share of the room
        if (controlsChildSize && flexible(child, false) > 0) across(child.size) = across(inner);
        float side = (across(inner) - across(child.size)) * (axis == 0 ? row : column);
        if (axis == 0) Put(child, at + offset, float(padding.top) + side);
        else Put(child, float(padding.left) + side, at + offset);
        at += along(child.size) + (controlsChildSize ? 0 : gain) + spacing;
    }
    // The gains are left out, so a fitting group takes the size its children need and not the one
    // they were stretched to.
    return (axis == 0 ? Vector2{length, widest} : Vector2{widest, length}) + frame;
}

Vector2 GridLayoutGroup::PlaceChildren(std::vector<Child>& children) {
    Vector2 inner = GroupSize() - Vector2{float(padding.left + padding.right), float(padding.top + padding.bottom)};
    int count = int(children.size()), fixed = std::max(1, constraintCount);
    int columns = fixed;
    // Rounds up: 7 children in 3 rows need (7 + 2) / 3 = 3 columns.
    if (constraint == GridConstraint::FixedRowCount) columns = std::max(1, (count + fixed - 1) / fixed);
    if (constraint == GridConstraint::Flexible)
        columns = std::max(1, int((inner.x + spacing.x + 0.001f) / std::max(1.0f, cellSize.x + spacing.x)));
    // Two children in five columns are aligned as a grid two wide. An empty grid still counts as
    // one cell.
    int usedColumns = std::min(columns, std::max(1, count)), rows = std::max(1, (count + columns - 1) / columns);
    Vector2 step = cellSize + spacing;
    Vector2 grid{step.x * float(usedColumns) - spacing.x, step.y * float(rows) - spacing.y};
    float left = float(padding.left) + (inner.x - grid.x) * float(int(childAlignment) % 3) / 2;
    float top = float(padding.top) + (inner.y - grid.y) * float(int(childAlignment) / 3) / 2;
    for (int i = 0; i < count; ++i) {
        children[i].size = cellSize;
        // Fills row by row, also when the number of rows is fixed.
        Put(children[i], left + step.x * float(i % columns), top + step.y * float(i / columns));
    }
    return grid + Vector2{float(padding.left + padding.right), float(padding.top + padding.bottom)};
}

}  // namespace engine
