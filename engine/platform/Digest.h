// Digests, and bytes as text.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

std::string Md5(std::string_view bytes);     ///< 16 bytes; for comparing files, not for secrets
std::string Sha256(std::string_view bytes);  ///< 32 bytes
/// MD5 of a text as login and report servers know it: upper-case digits, letters outside ASCII taken as "?".
std::string AsciiMd5(std::string_view text);
std::string ToHex(std::string_view bytes);  ///< lower case
std::optional<std::string> FromHex(std::string_view text);

}  // namespace engine
