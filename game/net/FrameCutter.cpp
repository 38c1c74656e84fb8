/*
 * Splits a byte stream into frames of a two-byte length and that many bytes: a length of 3 uses up
 * 5 bytes, and an incomplete end waits in rest.
 */
#include "game/net/FrameCutter.h"

#include "engine/base/Bytes.h"

namespace {

constexpr size_t lengthSize = sizeof(uint16_t);

}  // namespace

void FrameCutter::Add(std::string_view bytes, const Taker& take) {
    if (rest.empty()) {
        rest = bytes.substr(Cut(bytes, take));
        return;
    }
    rest.append(bytes);
    // The views given to take point into rest, so take must copy what it keeps and must not call
    // Add or Clear.
    rest.erase(0, Cut(rest, take));
}

size_t FrameCutter::Cut(std::string_view bytes, const Taker& take) {
    size_t used = 0;
    while (bytes.size() - used >= lengthSize) {
        size_t length = engine::ByteReader(bytes.substr(used)).Get<uint16_t>();
        if (bytes.size() - used - lengthSize < length) break;
        take(bytes.substr(used + lengthSize, length));
        used += lengthSize + length;
    }
    return used;
}

bool FrameCutter::AreWholeFrames(std::string_view bytes) {
    return Cut(bytes, [](std::string_view) {}) == bytes.size();
}
