// Makes a template for each set of clothes of a rider, with its meshes and the clips of its gestures.
#pragma once

#include "tools/pack/Converter.h"

namespace riders {

std::vector<PackedFile> ConvertRider(const SourceFile& source);

}  // namespace riders
