/*
 * Noise from slopes on a whole-number grid: hashing a corner's coordinates gives its direction,
 * and the four corners around a point are blended by its place in the cell. On a corner itself the
 * result is 0.5.
 */
#include "engine/base/Noise.h"

#include <cmath>
#include <cstdint>

namespace engine {

/// What a hill's slope at one corner of the grid adds at a distance from it.
static float SlopeAt(int cornerX, int cornerY, float x, float y) {
    // Unsigned, so that negative corners and overflow wrap.
    uint32_t hash = uint32_t(cornerX) * 0x8DA6B343u ^ uint32_t(cornerY) * 0xD8163841u;
    hash = (hash ^ (hash >> 13)) * 0x5BD1E995u;
    float angle = float(hash >> 8) * (6.2831853f / 16777216.0f);
    return std::cos(angle) * x + std::sin(angle) * y;
}

float Noise(float x, float y) {
    float cellX = std::floor(x), cellY = std::floor(y);
    float inX = x - cellX, inY = y - cellY;
    int left = int(cellX), bottom = int(cellY);
    // Flat at 0 and 1, so neighbouring cells join without a crease.
    auto ease = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
    float easeX = ease(inX), easeY = ease(inY);
    float low = std::lerp(SlopeAt(left, bottom, inX, inY), SlopeAt(left + 1, bottom, inX - 1, inY), easeX);
    float high =
        std::lerp(SlopeAt(left, bottom + 1, inX, inY - 1), SlopeAt(left + 1, bottom + 1, inX - 1, inY - 1), easeX);
    return 0.5f + std::lerp(low, high, easeY) * 0.7f;
}

}  // namespace engine
