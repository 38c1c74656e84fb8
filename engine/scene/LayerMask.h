// Layer masks as files write them: by the names of the layers.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

inline std::vector<std::string> LayersOfMask(uint32_t mask) {
    std::vector<std::string> names;
    for (int layer = 0; layer < 32; ++layer)
        if (mask & LayerBit(layer) && !SceneObject::LayerName(layer).empty())
            names.push_back(SceneObject::LayerName(layer));
    return names;
}

/// Unknown names count for nothing.
inline uint32_t MaskOfLayers(const std::vector<std::string>& names) {
    uint32_t mask = 0;
    for (const std::string& name : names)
        if (int layer = SceneObject::LayerByName(name); layer >= 0) mask |= LayerBit(layer);
    return mask;
}

}  // namespace engine
