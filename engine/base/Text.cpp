/*
 * Converts, cuts and formats text. UTF-8 is read through TakeCodePoint and written through
 * AppendUtf8, and the conversions between encodings and ToLower are loops around these two.
 * Malformed UTF-8 is replaced, not reported, while text that is no number gives an empty optional.
 * Number parsing trims first and must use up the whole text; FormatTexts relies on it to read the
 * numbers between braces.
 */
#include "engine/base/Text.h"

#include <charconv>
#include <cmath>
#include <cstdio>

namespace engine {

namespace {
/// Takes one code point off the front; anything malformed costs one byte and gives U+FFFD.
char32_t TakeCodePoint(std::string_view& text) {
    // The caller makes sure that `text` is not empty.
    auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    unsigned char first = byte(0);
    // The top bits of the first byte tell the length; 0 means that no character can start with it.
    int length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
    // The mask keeps the payload bits of the first byte. For E2 82 AC the length is 3 and the mask
    // 0x0F, so the code grows from 2 over 0x82 to 0x20AC.
    char32_t code = length == 1 ? first : first & (0x7F >> length);
    bool isValid = length > 0 && text.size() >= size_t(length);
    for (int i = 1; i < length && isValid; ++i) {
        isValid = byte(i) >> 6 == 2;
        code = code << 6 | (byte(i) & 0x3F);
    }
    // Smallest code that needs each length. A lower one is an overlong spelling and is refused, as
    // are surrogates and codes above 0x10FFFF.
    static constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    if (!isValid || code < smallest[length] || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) {
        // Dropping a single byte lets reading resume at the next one: E2 41 gives U+FFFD and then
        // "A".
        text.remove_prefix(1);
        return 0xFFFD;
    }
    text.remove_prefix(length);
    return code;
}

void AppendUtf8(std::string& to, char32_t c) {
    if (c < 0x80) {
        to += char(c);
    } else if (c < 0x800) {
        // U+00E9 becomes C3 A9: the upper bits go into the first byte, the lower six into the
        // second.
        to += {char(0xC0 | c >> 6), char(0x80 | (c & 0x3F))};
    } else if (c < 0x10000) {
        to += {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 0x3F)), char(0x80 | (c & 0x3F))};
    } else {
        to += {char(0xF0 | c >> 18), char(0x80 | (c >> 12 & 0x3F)), char(0x80 | (c >> 6 & 0x3F)),
               char(0x80 | (c & 0x3F))};
    }
}

template <class T>
std::string NumberText(T value) {
    // The longest 64-bit integer takes 20 characters, sign included.
    char buffer[32];
    auto end = std::to_chars(buffer, buffer + sizeof buffer, value).ptr;
    return {buffer, end};
}

std::string ShortestText(double value, int digits) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    char buffer[40];
    // %G drops trailing zeros and changes to an exponent for very large or small values.
    std::snprintf(buffer, sizeof buffer, "%.*G", digits, value);
    return buffer;
}
}  // namespace

std::u16string ToUtf16(std::string_view utf8) {
    std::u16string result;
    // Enough for any input, as no byte yields more than one UTF-16 unit; four bytes give two.
    result.reserve(utf8.size());
    while (!utf8.empty()) {
        char32_t c = TakeCodePoint(utf8);
        if (c >= 0x10000) {
            // U+1F600 becomes D83D DE00. The low half needs no subtraction, because 0x10000 has no
            // bits in the lowest ten.
            result += char16_t(0xD800 + ((c - 0x10000) >> 10));
            result += char16_t(0xDC00 + (c & 0x3FF));
        } else {
            result += char16_t(c);
        }
    }
    return result;
}

std::string ToUtf8(std::u16string_view utf16) {
    std::string result;
    for (size_t i = 0; i < utf16.size(); ++i) {
        char32_t c = utf16[i];
        bool isHigh = c >= 0xD800 && c < 0xDC00, isLow = c >= 0xDC00 && c < 0xE000;
        // A complete pair is joined and `i` steps over its second half; a lone half becomes
        // U+FFFD.
        if (isHigh && i + 1 < utf16.size() && utf16[i + 1] >= 0xDC00 && utf16[i + 1] < 0xE000)
            c = 0x10000 + ((c - 0xD800) << 10) + (utf16[++i] - 0xDC00);
        else if (isHigh || isLow) c = 0xFFFD;
        AppendUtf8(result, c);
    }
    return result;
}

std::u32string ToUtf32(std::string_view utf8) {
    std::u32string result;
    while (!utf8.empty()) result += TakeCodePoint(utf8);
    return result;
}

std::string ToUtf8(std::u32string_view utf32) {
    std::string result;
    for (char32_t c : utf32) AppendUtf8(result, c);
    return result;
}

std::string ToLower(std::string_view text) {
    std::string result;
    result.reserve(text.size());
    while (!text.empty()) {
        char32_t c = TakeCodePoint(text);
        // In these ranges the small letter lies 32 further on; 0xD7 is the multiplication sign.
        // From 0x400 the distance is 80, and from 0x100 setting the lowest bit leads from an even
        // code to the next, U+010C to U+010D.
        if ((c >= 'A' && c <= 'Z') || (c >= 0xC0 && c <= 0xDE && c != 0xD7) || (c >= 0x391 && c <= 0x3A9) ||
            (c >= 0x410 && c <= 0x42F))
            c += 32;
        else if (c >= 0x400 && c <= 0x40F) c += 80;
        else if (c >= 0x100 && c <= 0x137) c |= 1;
        AppendUtf8(result, c);
    }
    return result;
}

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    for (;;) {
        size_t end = text.find(separator);
        pieces.emplace_back(text.substr(0, end));
        // A separator at the end leaves an empty last piece: "a,,b," gives "a", "", "b" and "".
        if (end == std::string_view::npos) return pieces;
        text.remove_prefix(end + 1);
    }
}

std::string Join(const std::vector<std::string>& pieces, std::string_view separator) {
    std::string result;
    for (size_t i = 0; i < pieces.size(); ++i) {
        if (i) result += separator;
        result += pieces[i];
    }
    return result;
}

std::string Trim(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n";
    size_t first = text.find_first_not_of(blanks);
    // Without this, text of nothing but blanks would make `substr` throw.
    if (first == std::string_view::npos) return {};
    return std::string(text.substr(first, text.find_last_not_of(blanks) - first + 1));
}

std::string ReplaceAll(std::string text, std::string_view sought, std::string_view replacement) {
    // Empty text is found at every position, so the loop would never end.
    if (sought.empty()) return text;
    // Goes on behind the replacement, so "a" can become "aa" without being found again.
    for (size_t at = 0; (at = text.find(sought, at)) != std::string::npos; at += replacement.size())
        text.replace(at, sought.size(), replacement);
    return text;
}

namespace {
template <class T>
std::optional<T> ParseWhole(std::string_view text) {
    std::string trimmed = Trim(text);
    const char *begin = trimmed.data(), *end = begin + trimmed.size();
    // `from_chars` does not accept a plus sign.
    if (begin != end && *begin == '+') ++begin;
    T value{};
    auto [stop, error] = std::from_chars(begin, end, value);
    // Refuses values out of range, and leftovers as in "12abc".
    if (error != std::errc() || stop != end || begin == end) return std::nullopt;
    return value;
}
}  // namespace

std::optional<int64_t> ParseInt(std::string_view text) { return ParseWhole<int64_t>(text); }
std::optional<double> ParseNumber(std::string_view text) { return ParseWhole<double>(text); }

std::string ToText(int value) { return NumberText(value); }
std::string ToText(unsigned value) { return NumberText(value); }
std::string ToText(int64_t value) { return NumberText(value); }
std::string ToText(uint64_t value) { return NumberText(value); }
// Seven digits hide what widening to double reveals: 0.1f prints as 0.1, not 0.100000001.
std::string ToText(float value) { return ShortestText(value, 7); }
std::string ToText(double value) { return ShortestText(value, 15); }
std::string ToText(bool value) { return value ? "True" : "False"; }

std::string Fixed(double value, int decimals) {
    if (!std::isfinite(value)) return ToText(value);
    double scale = std::pow(10.0, decimals);
    // A step towards the next number first: 1.005 is stored a little below itself and still has to round up.
    double scaled = std::nextafter(std::fabs(value) * scale, INFINITY);
    // 1.005 with two decimals scales to just under 100.5, is stepped up to it and ends as 1.01.
    // From 1e15 on, the value goes to `snprintf` unrounded.
    double rounded = scaled < 1e15 ? std::floor(scaled + 0.5) / scale : std::fabs(value);
    char buffer[400];
    // The minus returns only if something is left after rounding: -0.001 with two decimals gives
    // "0.00".
    std::snprintf(buffer, sizeof buffer, "%.*f", decimals, value < 0 && rounded > 0 ? -rounded : rounded);
    return buffer;
}

std::string FixedWithThousands(double value, int decimals) {
    std::string text = Fixed(value, decimals);
    size_t first = text[0] == '-' ? 1 : 0, point = std::min(text.find('.'), text.size());
    // Works from the right, so the places still to come don't shift, and stops before a comma
    // could lead: "-1234567.5" becomes "-1,234,567.5".
    for (size_t at = point; at > first + 3; at -= 3) text.insert(at - 3, ",");
    return text;
}

std::string PadLeft(std::string text, size_t width, char with) {
    // Zeros go behind a minus, which then doesn't count towards the width: "-5" at width 2 becomes
    // "-05".
    size_t sign = with == '0' && !text.empty() && text[0] == '-' ? 1 : 0;
    if (text.size() - sign < width) text.insert(sign, width - (text.size() - sign), with);
    return text;
}

std::string FormatTexts(std::string_view pattern, std::initializer_list<std::string> arguments) {
    std::string result;
    while (!pattern.empty()) {
        size_t close = pattern[0] == '{' ? pattern.find('}') : std::string_view::npos;
        if (close != std::string_view::npos) {
            auto number = ParseInt(pattern.substr(1, close - 1));
            if (number && *number >= 0 && size_t(*number) < arguments.size()) {
                // Inserted text goes straight to the result, so braces inside an argument are not
                // filled again.
                result += arguments.begin()[*number];
                pattern.remove_prefix(close + 1);
                continue;
            }
        }
        // A brace without a usable number stays as written, and the scan resumes right behind it:
        // "{{0}" gives "{" and the first argument.
        result += pattern[0];
        pattern.remove_prefix(1);
    }
    return result;
}

}  // namespace engine
