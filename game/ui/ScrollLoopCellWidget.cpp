/*
 * Shows a long list through a small grid of cells on a content rectangle that has the size of the
 * whole list. Init sizes the content, builds the pool, then numbers and fills the cells, so the
 * refresh handlers should be set before it. After that, each scroll event moves rows or columns
 * that have left the view to the opposite end, renumbers them and refills the stale ones. The
 * moves rotate items along with the cells, so its order keeps matching their places, and the
 * scroll tests rely on that.
 */
#include "game/ui/ScrollLoopCellWidget.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/ScrollView.h"

void ScrollLoopCellWidget::Describe(ClassDescription<ScrollLoopCellWidget>& about) {
    about.ForScripts();
    about.Field("mapContentRect", &ScrollLoopCellWidget::mapContentRect);
    about.Field("item", &ScrollLoopCellWidget::item);
    about.Field("padding", &ScrollLoopCellWidget::padding);
    about.Field("spacing", &ScrollLoopCellWidget::spacing);
    about.Field("constraintCount", &ScrollLoopCellWidget::constraintCount);
    about.Field("isConstraintRow", &ScrollLoopCellWidget::isConstraintRow);
    about.Field("preloadRowCount", &ScrollLoopCellWidget::preloadRowCount);
    about.Field("preloadColumnCount", &ScrollLoopCellWidget::preloadColumnCount);
    about.Field("lType", &ScrollLoopCellWidget::lType);
    about.State("refreshItemDel", &ScrollLoopCellWidget::refreshItemDel);
    about.Operation("Init", &ScrollLoopCellWidget::Init);
    about.Operation("SetRefreshItemLuaFunc", &ScrollLoopCellWidget::SetRefreshItemLuaFunc);
}

void ScrollLoopCellWidget::OnCreate() {
    scrlRect = GetComponent<ScrollView>();
    if (!scrlRect) return Log::Error("ScrollCellLoopWidget need use with ScrollRect");
    // Read once here; Init and the scrolling use this size even if the template changes later.
    if (item) cellSize = item->Size();
    scrlRect->onValueChanged.Add(this, &ScrollLoopCellWidget::OnScrollValueChanged);
}

// --- laying out -----------------------------------------------------------------------------------------------------

void ScrollLoopCellWidget::Init(int count) {
    if (!mapContentRect || !scrlRect) return;
    itemCount = std::max(0, count);
    // The cells are hidden but kept for the next Init, and an itemCount of 0 also makes
    // OnScrollValueChanged return early.
    if (itemCount == 0) {
        for (Transform* child : mapContentRect->Children()) child->Owner().SetActive(false);
        return;
    }
    int rows = 1, columns = 1;
    if (lType == eLayoutType::Vertical) {
        rows = itemCount;
    } else if (lType == eLayoutType::Horizontal) {
        columns = itemCount;
    } else {
        // Rounds up so that a partly filled line gets its place: 10 items in 3 columns need (10 +
        // 2) / 3 = 4 rows. The lower limit of 1 prevents a division by zero.
        int lines = std::max(1, constraintCount), others = (itemCount + lines - 1) / lines;
        rows = isConstraintRow ? lines : others;
        columns = isConstraintRow ? others : lines;
    }
    // SizeContent, the counts below and PlaceCells all use step, so it has to be set first.
    step = cellSize + spacing;
    SizeContent(rows, columns);

    Vector2 view = scrlRect->View().Size();
    // A view 500 high with a step of 120 needs 5 rows, the last one cut off. The limit keeps a
    // short list from getting more rows than it has, before the preload is added.
    showCountX = std::min(int(std::ceil(view.y / step.y)), rows);
    showCountY = std::min(int(std::ceil(view.x / step.x)), columns);
    // Spare cells are added just along the direction in which the list grows. They can go beyond
    // the last item; Refresh hides those.
    if (FillsByColumn()) showCountY += preloadColumnCount;
    else showCountX += preloadRowCount;
    MakePool(showCountX * showCountY);
    PlaceCells();
    // Stored before the view is moved, so a change event with this same position does nothing. {0,
    // 1} is the top left corner, where PlaceCells has put item 0.
    lastPosition = {0, 1};
    scrlRect->SetNormalizedPosition(lastPosition);
}

/// Each cell counts with the spacing after it, unless there is only one line of them.
void ScrollLoopCellWidget::SizeContent(int rows, int columns) {
    float width = lType == eLayoutType::Vertical ? cellSize.x : columns * step.x;
    float height = lType == eLayoutType::Horizontal ? cellSize.y : rows * step.y;
    Vector2 view = scrlRect->View().Size();
    // Never smaller than the view, so the room to scroll in OnScrollValueChanged cannot be
    // negative.
    mapContentSize = {std::max(width + padding.left + padding.right, view.x),
                      std::max(height + padding.top + padding.bottom, view.y)};
    mapContentRect->SetSize(mapContentSize);
}

void ScrollLoopCellWidget::MakePool(int count) {
    // A copy, because destroying children changes the list that would be walked.
    std::vector<Transform*> surplus(mapContentRect->Children().begin(), mapContentRect->Children().end());
    for (size_t i = count; i < surplus.size(); ++i) surplus[i]->Owner().DestroyAtOnce();
    while (mapContentRect->ChildCount() < count) {
        Ref<SceneObject> cell = SceneObject::Instantiate(item->Owner(), mapContentRect.Get());
        cell->Place().SetLocalScale({1, 1, 1});
    }
}

void ScrollLoopCellWidget::PlaceCells() {
    items.assign(showCountX, std::vector<CellInfo>(showCountY));
    for (int row = 0; row < showCountX; ++row) {
        for (int column = 0; column < showCountY; ++column) {
            // Children are taken row by row whichever way the items run; the id alone depends on
            // the direction.
            RectTransform* rect = &mapContentRect->Child(row * showCountY + column).Owner().Rect();
            rect->SetAnchorMin({0, 1});
            rect->SetAnchorMax({0, 1});
            rect->SetPivot({0.5f, 0.5f});
            rect->SetSize(cellSize);
            // Positions are cell centres measured from the top left corner, with y falling
            // downwards. With padding 10, cells of 100 and spacing 10, column 2 starts at 230 and
            // has its centre at 280.
            float left = padding.left + column * step.x, top = padding.top + row * step.y;
            rect->SetAnchoredPosition3D({left + cellSize.x / 2, -(top + cellSize.y / 2), 0});
            CellInfo& cell = items[row][column];
            cell.rectTrans = rect;
            // In a pool of 3 rows and 4 columns, the cell in row 1, column 2 gets 1 + 2 * 3 = 7
            // when filled by column and 1 * 4 + 2 = 6 when filled by row.
            cell.id = FillsByColumn() ? row + column * showCountX : row * showCountY + column;
            Refresh(cell);
        }
    }
}

void ScrollLoopCellWidget::Refresh(CellInfo& cell) {
    cell.isStale = false;
    if (!cell.rectTrans) return;
    // Ids past the last item are normal after a move near the end of the list. Such a cell is
    // hidden without calling the handlers, but keeps its id and place so that it can move back.
    bool isShown = cell.id >= 0 && cell.id < itemCount;
    cell.rectTrans->Owner().SetActive(isShown);
    if (!isShown) return;
    cell.rectTrans->Owner().SetName(ToText(cell.id));
    refreshItemDel(cell.rectTrans.Get(), cell.id);
    if (refreshItemLuafunc) refreshItemLuafunc->Call({Ref<Object>(cell.rectTrans.Get()), cell.id});
}

// --- scrolling ------------------------------------------------------------------------------------------------------

void ScrollLoopCellWidget::OnScrollValueChanged(Vector2 position) {
    if (items.empty() || items[0].empty() || itemCount == 0 || position == lastPosition) return;
    Vector2 before = std::exchange(lastPosition, position);
    // How far the content can slide under the view. The vertical position is 1 at the top, hence 1
    // - y: with content 1100 high, a view of 500 and y = 0.75, the view starts 0.25 * 600 = 150
    // below the top.
    Vector2 room = mapContentSize - scrlRect->View().Size();
    if (position.x != before.x) ScrollColumns(position.x * room.x, position.x > before.x);
    if (position.y != before.y) ScrollRows((1 - position.y) * room.y, position.y < before.y);
    // Filled last: a long jump passes each cell many times.
    for (auto& row : items)
        for (CellInfo& cell : row)
            if (cell.isStale) Refresh(cell);
}

void ScrollLoopCellWidget::ScrollColumns(float left, bool isRightwards) {
    // From the centre of a cell to the middle of the gap after it. With cells of 100 and spacing
    // 10 reach is 55, so a first column centred at 50 moves once the left edge is beyond 105. The
    // id tests stop the loops at the ends of the list.
    float reach = (cellSize.x + spacing.x) / 2, right = left + scrlRect->View().Size().x;
    auto& row = items[0];
    if (isRightwards)
        while (left > row.front().rectTrans->AnchoredPosition().x + reach && items.back().back().id < itemCount - 1)
            MoveColumn(true);
    else
        while (right < row.back().rectTrans->AnchoredPosition().x - reach && row.front().id > 0) MoveColumn(false);
}

void ScrollLoopCellWidget::ScrollRows(float top, bool isDownwards) {
    float reach = (cellSize.y + spacing.y) / 2, bottom = top + scrlRect->View().Size().y;
    // Positions below the top are negative, so the absolute value gives the distance from the top,
    // comparable with top and bottom.
    auto depth = [](const std::vector<CellInfo>& row) { return std::fabs(row[0].rectTrans->AnchoredPosition().y); };
    if (isDownwards)
        while (top > depth(items.front()) + reach && items.back().back().id < itemCount - 1) MoveRow(true);
    else
        while (bottom < depth(items.back()) - reach && items[0][0].id > 0) MoveRow(false);
}

// The pool shows one unbroken run of ids, so a moved cell jumps by its whole size: with 5 rows of
// 2, the top row 0 and 1 becomes 10 and 11, following 8 and 9. It is just marked here;
// OnScrollValueChanged fills it after all moves.
void ScrollLoopCellWidget::Renumber(CellInfo& cell, bool isForwards) {
    cell.id += isForwards ? showCountX * showCountY : -showCountX * showCountY;
    cell.isStale = true;
}

void ScrollLoopCellWidget::MoveColumn(bool isRightwards) {
    for (auto& row : items) {
        CellInfo& moved = isRightwards ? row.front() : row.back();
        float end = (isRightwards ? row.back() : row.front()).rectTrans->AnchoredPosition().x;
        moved.rectTrans->SetAnchoredPosition(
            {end + (isRightwards ? step.x : -step.x), moved.rectTrans->AnchoredPosition().y});
        Renumber(moved, isRightwards);
        // Comes last because moved refers to a slot of the row, which holds another cell after the
        // rotation.
        if (isRightwards) std::rotate(row.begin(), row.begin() + 1, row.end());
        else std::rotate(row.begin(), row.end() - 1, row.end());
    }
}

void ScrollLoopCellWidget::MoveRow(bool isDownwards) {
    auto& moved = isDownwards ? items.front() : items.back();
    // The cells of a row share their height, so the first one stands for the whole row.
    float end = (isDownwards ? items.back() : items.front())[0].rectTrans->AnchoredPosition().y;
    for (CellInfo& cell : moved) {
        cell.rectTrans->SetAnchoredPosition(
            {cell.rectTrans->AnchoredPosition().x, end + (isDownwards ? -step.y : step.y)});
        Renumber(cell, isDownwards);
    }
    if (isDownwards) std::rotate(items.begin(), items.begin() + 1, items.end());
    else std::rotate(items.begin(), items.end() - 1, items.end());
}
