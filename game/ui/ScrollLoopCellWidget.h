// A scroll list of any length with a small pool of cells: those that leave at one end come back at the other.
#pragma once

#include <memory>
#include <vector>

#include "engine/classes/Value.h"
#include "engine/ui/LayoutGroup.h"
#include "game/core/Game.h"

namespace engine {
class RectTransform;
class ScrollView;
}  // namespace engine

enum class eLayoutType { Grid = 0, Horizontal = 1, Vertical = 2 };

class ScrollLoopCellWidget final : public Component {
public:
    static void Describe(ClassDescription<ScrollLoopCellWidget>& about);

    Ref<RectTransform> mapContentRect;  ///< the scroll view's content; its children are the cells
    Ref<RectTransform> item;            ///< cells are copies of this
    Padding padding;
    Vector2 spacing;
    int constraintCount = 1;         ///< of a grid: its rows or columns
    bool isConstraintRow = false;    ///< the grid fills column by column
    int preloadRowCount = 1, preloadColumnCount = 1;  ///< cells beyond the visible ones
    eLayoutType lType = eLayoutType::Grid;

    using RefreshItem = Delegate<RectTransform*, int>;
    RefreshItem refreshItemDel;  ///< fills a cell with the item of an index
    void SetRefreshItemLuaFunc(std::shared_ptr<ScriptValue> func) { refreshItemLuafunc = std::move(func); }

    void Init(int count);  ///< shows that many items from the first on

    void OnCreate() override;

private:
    struct CellInfo {
        Ref<RectTransform> rectTrans;
        int id = 0;  ///< of the item shown; cells beyond the items are hidden
        bool isStale = false;
    };
    bool FillsByColumn() const { return lType == eLayoutType::Horizontal || (lType == eLayoutType::Grid && isConstraintRow); }
    void SizeContent(int rows, int columns);
    void MakePool(int count);
    void PlaceCells();
    void Refresh(CellInfo& cell);

    void OnScrollValueChanged(Vector2 position);
    void ScrollColumns(float left, bool isRightwards);
    void ScrollRows(float top, bool isDownwards);
    void MoveColumn(bool isRightwards);
    void MoveRow(bool isDownwards);
    void Renumber(CellInfo& cell, bool isForwards);

    Ref<ScrollView> scrlRect;
    Vector2 cellSize, step, mapContentSize;  ///< step: from one cell to the next
    int itemCount = 0;
    int showCountX = 0, showCountY = 0;  ///< rows and columns of cells
    Vector2 lastPosition{0, 1};
    std::vector<std::vector<CellInfo>> items;  ///< rows from the top, each from the left
    std::shared_ptr<ScriptValue> refreshItemLuafunc;
};
