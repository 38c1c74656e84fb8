// Text is UTF-8 everywhere. These are the few conversions and formats that the program needs.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

std::u16string ToUtf16(std::string_view utf8);  ///< bytes that are no UTF-8 become U+FFFD
std::string ToUtf8(std::u16string_view utf16);
std::u32string ToUtf32(std::string_view utf8);
std::string ToUtf8(std::u32string_view utf32);
std::string ToLower(std::string_view text);  ///< ASCII, Latin, Greek and Cyrillic letters

std::vector<std::string> Split(std::string_view text, char separator);  ///< "" gives one empty piece
std::string Join(const std::vector<std::string>& pieces, std::string_view separator);
std::string Trim(std::string_view text);
std::string ReplaceAll(std::string text, std::string_view sought, std::string_view replacement);

/// Whole text as a number; nothing when it is none. No locale, blanks around it are allowed.
std::optional<int64_t> ParseInt(std::string_view text);
std::optional<double> ParseNumber(std::string_view text);

std::string ToText(int value);
std::string ToText(unsigned value);
std::string ToText(int64_t value);
std::string ToText(uint64_t value);
std::string ToText(float value);   ///< the shortest form, at most 7 digits
std::string ToText(double value);  ///< the shortest form, at most 15 digits
std::string ToText(bool value);    ///< "True" or "False"
inline std::string ToText(std::string_view value) { return std::string(value); }
inline std::string ToText(const char* value) { return value ? value : ""; }
inline std::string ToText(const std::string& value) { return value; }
std::string Fixed(double value, int decimals);               ///< halves away from zero
std::string FixedWithThousands(double value, int decimals);  ///< 1024 -> "1,024.00"
std::string PadLeft(std::string text, size_t width, char with = '0');

std::string FormatTexts(std::string_view pattern, std::initializer_list<std::string> arguments);
/// Fills "{0}", "{1}" and so on.
template <class... Args>
std::string Format(std::string_view pattern, const Args&... args) {
    return FormatTexts(pattern, {ToText(args)...});
}

}  // namespace engine
