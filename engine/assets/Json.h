// Authored text: JSON, with comments and a comma allowed after the last item.
#pragma once

#include <string>
#include <string_view>

#include "engine/classes/Value.h"

namespace engine {

/// Maps and lists know the line on which they begin. Throws an Error that names the line.
Value ParseJson(std::string_view text);
std::string WriteJson(const Value& value);
/// Throws when the value is no map.
const Container& WantMap(const Value& value);

}  // namespace engine
