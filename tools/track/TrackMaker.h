// Turns the text of a track into everything that a race needs of it: the scene with its meshes, the levels, the picture
// for the map. Throws an Error that names the line for a track on which no race can be driven.
#pragma once

#include <string>
#include <vector>

#include "tools/pack/Converter.h"
#include "tools/track/Levels.h"

namespace track {

/// `modelFolder` holds the models that stand beside the road.
std::vector<PackedFile> MakeTrack(const std::string& bundle, const std::string& text, const TemplateCheck& hasTemplate,
                                  const std::string& modelFolder);

}  // namespace track
