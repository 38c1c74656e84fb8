#include "engine/platform/Digest.h"

#include <openssl/evp.h>

#include "engine/base/Text.h"

namespace engine {

namespace {
std::string DigestOf(std::string_view bytes, const EVP_MD* kind) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest, &size, kind, nullptr);
    return std::string(reinterpret_cast<char*>(digest), size);
}
int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    c |= 32;
    return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}
}  // namespace

std::string Md5(std::string_view bytes) { return DigestOf(bytes, EVP_md5()); }
std::string Sha256(std::string_view bytes) { return DigestOf(bytes, EVP_sha256()); }

std::string AsciiMd5(std::string_view text) {
    std::string ascii, digits;
    for (char16_t unit : ToUtf16(text)) ascii += unit < 0x80 ? char(unit) : '?';
    for (char digit : ToHex(Md5(ascii))) digits += char(std::toupper(digit));
    return digits;
}

std::string ToHex(std::string_view bytes) {
    std::string text;
    for (unsigned char byte : bytes) text += "0123456789abcdef"[byte >> 4], text += "0123456789abcdef"[byte & 15];
    return text;
}

std::optional<std::string> FromHex(std::string_view text) {
    if (text.size() % 2) return std::nullopt;
    std::string bytes;
    for (size_t i = 0; i < text.size(); i += 2) {
        int high = HexDigit(text[i]), low = HexDigit(text[i + 1]);
        if (high < 0 || low < 0) return std::nullopt;
        bytes += char(high << 4 | low);
    }
    return bytes;
}

}  // namespace engine
