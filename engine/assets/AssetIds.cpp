#include "engine/assets/Assets.h"

namespace engine {

// Weak: gives way to the one that comes with the rest of the assets.
__attribute__((weak)) int Asset::NextId() {
    static int last = 0;
    return ++last;
}

}  // namespace engine
