// Squared distances between a point or a segment and an oriented box.
#pragma once

#include "game/cars/collision/BoundingVolumes.h"

class MathUtil {
public:
    /// The box parameters are the coordinates of the closest box point along the box's axes.
    static float Compute(Vector3 kPoint, const Box& kBox, float& fBoxParam0, float& fBoxParam1, float& fBoxParam2);
    /// The segment parameter, 0 .. 1, names the closest point of the segment.
    static float Compute(const Segment& kSeg, const Box& kBox, float& fSegParam, float& fBoxParam0, float& fBoxParam1,
                         float& fBoxParam2);
};
