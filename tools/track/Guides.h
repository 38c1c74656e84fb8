// What leads a beginner round a track: marks on the road ahead of his car, and the operations that the race view
// expects.
#pragma once

#include "tools/track/Graph.h"

namespace track {

/// The guidance of a level as a template; `fields` is its map in the text.
ObjectText BuildGuide(const std::string& name, const Value& fields, const Roads& roads, const TrackPlan& plan);

}  // namespace track
