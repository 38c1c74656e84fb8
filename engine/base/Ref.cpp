#include "engine/base/Ref.h"

#include <memory>
#include <string>
#include <vector>

#include "engine/classes/ClassInfo.h"

namespace engine {

namespace {
/// Cells live as long as the process, so that a handle may outlast everything else.
struct CellStore {
    static constexpr size_t blockSize = 1024;
    std::vector<std::unique_ptr<LifeCell[]>> blocks;
    std::vector<LifeCell*> free;

    LifeCell* Take() {
        if (free.empty()) {
            blocks.push_back(std::make_unique<LifeCell[]>(blockSize));
            for (size_t i = blockSize; i-- > 0;) free.push_back(&blocks.back()[i]);
        }
        LifeCell* cell = free.back();
        free.pop_back();
        return cell;
    }
};
CellStore& Cells() {
    static CellStore* store = new CellStore;  // reachable until the very end: handles in static objects read it
    return *store;
}
int lastInstanceId = 0;
}  // namespace

Object::Object() : cell(Cells().Take()), instanceId(++lastInstanceId), classInfo(&ClassInfo::Of<Object>()) {
    cell->target = this;
}

Object::~Object() { EndLife(); }

void Object::EndLife() {
    if (!cell) return;
    cell->target = nullptr;
    ++cell->generation;
    Cells().free.push_back(cell);
    cell = nullptr;
}

void ThrowMissingReference(const char* type) {
    throw MissingReference(std::string("the object behind a handle is gone or was never set: ") + type);
}

}  // namespace engine
