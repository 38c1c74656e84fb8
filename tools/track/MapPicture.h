#pragma once

#include <string>

#include "tools/track/Roads.h"

namespace track {

/// The roads from above as a picture: bright with a dark rim on nothing. It covers `width` x `depth` metres around the
/// origin, with +z up.
std::string DrawMap(const Roads& roads, float width, float depth);

/// What shiny cars mirror: sky, horizon and ground, six sides of a cube side by side. `number` shifts the mood a
/// little.
std::string DrawSurroundings(int number);

}  // namespace track
