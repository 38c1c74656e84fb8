// How a draw uses the stencil buffer: masks of the interface cut with it.
#pragma once

namespace engine {

enum class StencilOperation { Keep = 0, Zero = 1, Replace = 2 };
enum class StencilCompare { Less = 2, Equal = 3, NotEqual = 6, Always = 8 };

struct StencilUse {
    int id = 0;
    StencilOperation operation = StencilOperation::Keep;
    StencilCompare compare = StencilCompare::Always;
    int colorMask = 15;  ///< channels written: 15 all, 0 none
    int readMask = 255, writeMask = 255;
    bool operator==(const StencilUse&) const = default;
};

}  // namespace engine
