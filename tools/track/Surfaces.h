// The road as one sees and feels it: asphalt, lines, kerbs, verges, barriers and jump boards.
#pragma once

#include <map>

#include "tools/track/Roads.h"
#include "tools/track/Shape.h"

namespace track {

/// The meshes of a track, in pieces of some hundred metres that are drawn, or left out, one by one.
struct SurfaceMeshes {
    std::vector<Shape> road, sides;                        ///< asphalt with its markings; verges and barriers
    std::vector<Shape> solidRoad, solidVerge, solidWalls;  ///< for colliders
};

SurfaceMeshes BuildSurfaces(const Roads& roads, const TrackPlan& plan);

/// A ramp in its own space: it begins at the origin and rises along z.
Shape BoardShape(const BoardPlan& board, bool isSolid);

}  // namespace track
