/*
 * Keeps every living list in one static vector, whose order decides which of two with equal
 * sortingOrder lies on top.
 */
#include "engine/render/DrawList.h"

#include "engine/render/Camera.h"

namespace engine {

namespace {
std::vector<DrawList*> lists;
}

DrawList::DrawList() { lists.push_back(this); }
DrawList::~DrawList() { std::erase(lists, this); }
void DrawList::MoveToLast() {
    std::erase(lists, this);
    lists.push_back(this);
}
const std::vector<DrawList*>& DrawList::All() { return lists; }

}  // namespace engine
