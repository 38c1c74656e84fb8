#include "game/cars/collision/MathUtil.h"

namespace {

/// How far a coordinate lies outside -extent .. extent, with its sign.
float Excess(float coordinate, float extent) {
    return coordinate > extent ? coordinate - extent : coordinate < -extent ? coordinate + extent : 0;
}

/// Where a segment, 0 .. 1, comes closest to a box, both in the box's frame; where it pierces the box, the point at which
/// it leaves.
///
/// The squared distance is the sum of the squared excesses: convex along the segment, and quadratic between the places
/// where a coordinate enters or leaves its range. So its slope only grows, and the answer lies where the slope is 0.
float ClosestSegmentParameter(const float (&point)[3], const float (&direction)[3],
                              const std::array<float, 3>& extent) {
    float breaks[8] = {0, 1};
    int count = 2;
    for (int i = 0; i < 3; ++i)
        for (float limit : {-extent[i], extent[i]}) {
            float at = (limit - point[i]) / direction[i];  // not finite, and so left out, for a direction of 0
            if (at > 0 && at < 1) breaks[count++] = at;
        }
    std::sort(breaks, breaks + count);

    auto slopeAt = [&](float t) {
        float slope = 0;
        for (int i = 0; i < 3; ++i) slope += direction[i] * Excess(point[i] + t * direction[i], extent[i]);
        return slope;
    };
    float before = slopeAt(0);
    if (before > 0) return 0;
    for (int k = 1; k < count; ++k) {
        float after = slopeAt(breaks[k]);
        if (after > 0) return breaks[k - 1] + (breaks[k] - breaks[k - 1]) * (-before / (after - before));
        before = after;
    }
    return 1;
}

}  // namespace

float MathUtil::Compute(Vector3 kPoint, const Box& kBox, float& fBoxParam0, float& fBoxParam1, float& fBoxParam2) {
    float* const parameters[] = {&fBoxParam0, &fBoxParam1, &fBoxParam2};
    Vector3 offset = kPoint - kBox.m_kCenter;
    float squaredDistance = 0;
    for (int i = 0; i < 3; ++i) {
        float coordinate = Dot(offset, kBox.m_akAxis[i]);
        float excess = Excess(coordinate, kBox.m_afExtent[i]);
        squaredDistance += excess * excess;
        *parameters[i] = coordinate - excess;
    }
    return squaredDistance;
}

float MathUtil::Compute(const Segment& kSeg, const Box& kBox, float& fSegParam, float& fBoxParam0, float& fBoxParam1,
                        float& fBoxParam2) {
    Vector3 offset = kSeg.m_kOrigin - kBox.m_kCenter;
    float point[3], direction[3];
    for (int i = 0; i < 3; ++i) {
        point[i] = Dot(offset, kBox.m_akAxis[i]);
        direction[i] = Dot(kSeg.m_kDirection, kBox.m_akAxis[i]);
    }
    bool isPoint = kSeg.m_kDirection.SquaredLength() == 0;
    fSegParam = isPoint ? 0 : ClosestSegmentParameter(point, direction, kBox.m_afExtent);
    return Compute(kSeg.m_kOrigin + kSeg.m_kDirection * fSegParam, kBox, fBoxParam0, fBoxParam1, fBoxParam2);
}
