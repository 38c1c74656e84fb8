// The levels of a track: what a race finds there besides the road. Each becomes a template of the scene's bundle.
#pragma once

#include <functional>

#include "tools/track/Graph.h"

namespace track {

/// One direction of a track.
struct Course {
    const Roads& roads;
    const Graph& graph;
};

/// Tells whether the bundle "levels" has a template of this name.
using TemplateCheck = std::function<bool(const std::string& name)>;

/// The level's object. `fields` is its map in the text.
ObjectText BuildLevel(const std::string& name, const Value& fields, const Course& course, const TrackPlan& plan,
                      const TemplateCheck& hasTemplate);
bool IsReversed(const Value& fields);

}  // namespace track
