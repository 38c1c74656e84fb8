/*
 * Creates the shared random source on first use, with seed 1.
 */
#include "engine/base/Random.h"

namespace engine {

Random& Random::Shared() {
    static Random source;
    return source;
}

}  // namespace engine
