// Little-endian numbers and texts in byte strings, as files and messages hold them.
#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <type_traits>

static_assert(std::endian::native == std::endian::little, "numbers are copied as they stand in memory");

namespace engine {

class ByteWriter {
public:
    template <class Number>
        requires std::is_arithmetic_v<Number>
    void Put(Number value) {
        bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    void PutBytes(std::string_view text) { bytes.append(text); }
    void PutCounted(std::string_view text) {  ///< a 32-bit byte count first
        Put(int32_t(text.size()));
        PutBytes(text);
    }

    std::string bytes;
};

/// Reading past the end gives zeros and makes the reader bad; look at IsGood once, after the last read.
class ByteReader {
public:
    explicit ByteReader(std::string_view bytes) : bytes(bytes) {}

    template <class Number>
        requires std::is_arithmetic_v<Number>
    Number Get() {
        Number value{};
        std::string_view taken = GetBytes(sizeof value);
        if constexpr (std::is_same_v<Number, bool>) value = !taken.empty() && taken[0] != 0;
        else if (!taken.empty()) std::memcpy(&value, taken.data(), sizeof value);
        return value;
    }
    std::string_view GetBytes(size_t count) {
        if (count > Left()) {
            isGood = false;
            position = bytes.size();
            return {};
        }
        position += count;
        return bytes.substr(position - count, count);
    }
    std::string GetCounted() { return std::string(GetBytes(size_t(GetCount(1)))); }
    /// The 32-bit number of entries that follow, each of `leastSize` bytes or more: a count that cannot be true is bad.
    int32_t GetCount(size_t leastSize) {
        int32_t count = Get<int32_t>();
        if (count >= 0 && uint64_t(count) * leastSize <= Left()) return count;
        isGood = false;
        return 0;
    }
    size_t Left() const { return bytes.size() - position; }
    bool IsGood() const { return isGood; }

private:
    std::string_view bytes;
    size_t position = 0;
    bool isGood = true;
};

}  // namespace engine
