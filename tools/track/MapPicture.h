#pragma once

#include <string>

#include "tools/track/Roads.h"

namespace track {

/// The roads from above as a picture: bright with a dark rim on nothing. It covers `width` x `depth` metres around the
/// origin, with +z up.
std::string DrawMap(const Roads& roads, float width, float depth);

}  // namespace track
