// Rooms whose lamps and windows stay as they are. Their light is worked out here, once, and lies in the colours of the mesh:
// soft shadows, sun on the floor and coloured walls that shine on each other cost nothing while the game runs.
//
//     { "parts": [ { "box": [9, 0.2, 7], "at": [0, -0.2, 0], "color": "#9aa1a8", "material": 1 },  // as in models, and besides:
//                  { "model": "Tyre", "at": [3, 0, 2], "count": 4, "step": [0, 0.24, 0] },         // one of the same folder
//                  { "box": [2, 0.1, 0.3], "at": [0, 3, 0], "color": "#fff2d8", "glows": true } ], // shows its colour as it is
//       "lamps": [ { "at": [0, 2.9, 0], "size": [2, 0.3], "color": "#fff2d8", "power": 8 } ],      // a surface that shines down
//       "sun": { "rotation": [52, -70, 0], "color": "#ffe9c8", "power": 4 },                       // as the scene's light
//       "sky": { "above": "#a9d3f2", "below": "#5b9fa8", "power": 2 },                             // through windows and gates
//       "brightness": 1, "grain": [0.12, 0.8],        // m between points of light, where it changes quickly and where not
//       "seenFrom": [ [-3, 0, -3], [3, 3, 3] ] }      // a box that holds all cameras: what none of them sees is left out
//
// "material" counts the renderer's materials from 0. Whatever moves, cars above all, keeps being lit by the scene's own light.
#pragma once

#include "tools/pack/Converter.h"

std::vector<PackedFile> ConvertRoom(const SourceFile& source);
