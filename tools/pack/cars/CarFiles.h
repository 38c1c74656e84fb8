#pragma once

#include "tools/pack/Converter.h"

namespace cars {

/// `NAME.car.json` becomes everything that shows the car NAME: meshes, pictures, materials, and the templates `NAME_Model`
/// (for races), `NAME_high` (for the garage) and those of the parts to choose from. The car's own template NAME uses the
/// model and says how it drives.
std::vector<PackedFile> ConvertCar(const SourceFile& source);

}  // namespace cars
