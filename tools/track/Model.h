// Simple models of coloured bodies, for whatever stands beside a road:
//
//     { "parts": [ { "box": [4, 3, 5], "color": "#f4ead8" },
//                  { "roof": [4.6, 1.8, 5.6], "at": [0, 3, 0], "color": "#c4573a" },
//                  { "cone": [0.5, 0, 2], "sides": 6, "at": [3, 0, 0], "turn": [0, 30, 0], "color": "#3f7d3a" },
//                  { "ball": [1.2, 1, 1.2], "at": [3, 3, 0], "color": "#5c9a3c" } ] }
//
// `at` is the middle of the bottom, of a ball its centre. A cone's numbers are the radii below and above, and the
// height; `closed` gives it a lid.
#pragma once

#include <string>

#include "tools/track/Shape.h"

namespace track {

class Fields;

Shape ReadModel(const std::string& text);
Shape ReadBody(Fields& fields);  ///< one part, where it stands

}  // namespace track
