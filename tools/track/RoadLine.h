// The middle of a road in space, made from a chain of straights and arcs and known at every metre.
#pragma once

#include <vector>

#include "engine/base/Math.h"

namespace track {

using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

/// One straight or arc. `turn` is positive to the right, 0 for a straight.
struct RoadPiece {
    float length = 0;  ///< m along the middle
    float turn = 0;    ///< degrees
    float rise = 0;    ///< m
    float bank = 0;    ///< degrees by which the inside of an arc lies lower
    int line = 0;      ///< of the text

    float Radius() const { return length / (std::fabs(turn) * engine::degreesToRadians); }
};

/// Where a road is at one place, and how it lies there.
struct RoadFrame {
    Vector3 position, forward, right, up;
    float curvature = 0;  ///< 1 / radius, positive to the right; 0 on a straight
    float bank = 0;

    Vector3 At(float side, float height = 0) const { return position + right * side + up * height; }
    Quaternion Rotation() const { return Quaternion::LookRotation(forward, up); }
};

/// A place on the map, seen from above.
struct MapPlace {
    float x = 0, z = 0;
    float heading = 0;  ///< degrees, 0 along +z, positive to the right
};

class RoadLine {
public:
    RoadLine() = default;
    RoadLine(const std::vector<RoadPiece>& pieces, MapPlace start, float height, bool isLoop);

    float Length() const { return length; }
    bool IsLoop() const { return isLoop; }
    RoadFrame At(float station) const;  ///< a loop goes on beyond its ends, another road stops there
    float Wrap(float station) const;    ///< into 0 .. Length for a loop
    /// The piece of road at a place: a straight or an arc with its ends.
    struct Stretch {
        float from, to, curvature;
    };
    const std::vector<Stretch>& Stretches() const { return stretches; }

    /// The nearest place: metres along, and to the side (positive right) in the plane of the road.
    struct Near {
        float station, side, distance;  ///< distance as seen from above
    };
    Near NearestTo(Vector3 point) const;
    Near NearestTo(Vector3 point, float aroundStation, float reach) const;

    void Move(Vector3 by);
    /// Lifts every metre; the directions follow.
    void SetHeights(const std::vector<float>& heights);
    std::vector<RoadFrame>& Frames() { return frames; }
    const std::vector<RoadFrame>& Frames() const { return frames; }  ///< one per step, the last at the end
    float Step() const { return step; }
    RoadLine Reversed() const;

private:
    void FindDirections();
    Near Refine(Vector3 point, size_t nearest) const;

    std::vector<RoadFrame> frames;
    std::vector<Stretch> stretches;
    float length = 0, step = 1;
    bool isLoop = false;
};

/// The way from one place to another by two arcs of this radius and a straight between them. Empty when it would have
/// to go round in a circle.
std::vector<RoadPiece> Connect(MapPlace from, MapPlace to, float radius);
MapPlace EndOf(const std::vector<RoadPiece>& pieces, MapPlace start);

}  // namespace track
