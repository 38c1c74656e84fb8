#include "engine/platform/Lzma.h"

#include <lzma.h>

#include <algorithm>

#include "engine/base/Log.h"

namespace engine {

std::string UnpackLzma(std::string_view packed, size_t atMost) {
    constexpr size_t headSize = 13;
    if (packed.size() < headSize) throw Error("packed data is cut short");
    uint64_t size = 0;
    for (int i = 0; i < 8; ++i) size |= uint64_t(uint8_t(packed[5 + i])) << 8 * i;
    constexpr uint64_t unknown = ~0ull;
    if (size != unknown && size > atMost) throw Error("packed data claims to be too large");

    lzma_stream stream = LZMA_STREAM_INIT;
    if (lzma_alone_decoder(&stream, 256 << 20) != LZMA_OK) throw Error("packed data cannot be read");
    stream.next_in = reinterpret_cast<const uint8_t*>(packed.data());
    stream.avail_in = packed.size();
    std::string bytes;
    lzma_ret answer = LZMA_OK;
    while (answer == LZMA_OK && bytes.size() <= atMost) {
        size_t before = bytes.size();
        bytes.resize(before + (1 << 20));  // grows with what really comes, not with what the head claims
        stream.next_out = reinterpret_cast<uint8_t*>(bytes.data()) + before;
        stream.avail_out = bytes.size() - before;
        answer = lzma_code(&stream, LZMA_FINISH);
        bytes.resize(bytes.size() - stream.avail_out);
        if (size != unknown && bytes.size() >= size) answer = LZMA_STREAM_END;
    }
    lzma_end(&stream);
    if (answer != LZMA_STREAM_END || (size != unknown && bytes.size() != size)) throw Error("packed data is damaged");
    return bytes;
}

}  // namespace engine
