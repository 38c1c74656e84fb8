// Reads the tags of a marked-up text into the style of each character.
#pragma once

#include <string_view>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

struct CharacterStyle {
    int fontSize = 24;
    Color color;
    bool isBold = false, isItalic = false;
    bool operator==(const CharacterStyle&) const = default;
};

struct MarkedUpText {
    struct Run {
        int start = 0, length = 0;
        int style = 0;
        bool isTag = false;  ///< shows nothing
        Vector2 picture;     ///< of a picture's tag: the place it wants
    };
    std::vector<CharacterStyle> styles;
    std::vector<Run> runs;  ///< in order, covering the whole text

    void Read(std::u16string_view text, const CharacterStyle& base, bool hasTags);
};

}  // namespace engine
