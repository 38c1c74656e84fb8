// Structured text: JSON with // and /* */ comments and trailing commas. Maps remember the line they begin in, so that
// whoever reads them can name the place of a mistake. The packer stores the same data in a compact form.
#pragma once

#include <string>
#include <string_view>

#include "engine/classes/Value.h"

namespace engine {

/// Reads either form. Lists arrive as ListData, maps as MapData. Throws "FILE line N: what is wrong".
Value ReadData(std::string_view bytes, const std::string& file = {});

std::string PackData(const Value& data);
/// As JSON text; what has no form in it is written as null.
std::string WriteJson(const Value& data);

/// Null when the value is no such thing.
const MapData* AsMap(const Value& value);
const ListData* AsList(const Value& value);

}  // namespace engine
