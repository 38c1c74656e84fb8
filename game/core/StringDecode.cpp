#include "game/core/StringDecode.h"

#include "engine/base/Text.h"

std::string StringDecode::Byte2String(const std::string& buf) { return engine::ToUtf8(engine::ToUtf32(buf)); }

std::string StringDecode::PlayerName(const std::string& buf) {
    constexpr size_t longest = 16;  // bytes
    std::string name;
    for (char32_t letter : engine::ToUtf32(buf.substr(0, 4 * longest))) {
        if (letter < U' ' || letter == U'<') continue;  // would begin a tag
        std::string bytes = engine::ToUtf8(std::u32string_view(&letter, 1));
        if (name.size() + bytes.size() > longest) break;
        name += bytes;
    }
    return name;
}
