// Unpacks ".lzma" files of the old kind: 5 bytes of properties, 8 bytes of unpacked size, data.
#pragma once

#include <string>
#include <string_view>

namespace engine {

/// Throws when the data is damaged, cut short, or larger than `atMost`.
std::string UnpackLzma(std::string_view packed, size_t atMost = size_t(1) << 30);

}  // namespace engine
