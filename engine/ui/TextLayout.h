// Puts characters into lines and quads. Usable alone.
//
// Markup: <color=#rrggbb>, <color=red>, <size=24>, <b>, <i>, each closed by its </...>, and
// <quad name=.. size=.. width=.. />, which keeps a place of size * width by size free for a picture. Tags without their
// partner are plain text. Positions count 16-bit code units of the marked-up text, and each of them has exactly four
// vertices, tags included: character i starts at vertex 4 * i. They go lower left, upper left, upper right, lower
// right; the place of a picture belongs to the last character of its tag and starts with the lower right corner.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/ui/UiMesh.h"

namespace engine {

class Font;

enum class TextAnchor {
    UpperLeft = 0,
    UpperCenter = 1,
    UpperRight = 2,
    MiddleLeft = 3,
    MiddleCenter = 4,
    MiddleRight = 5,
    LowerLeft = 6,
    LowerCenter = 7,
    LowerRight = 8,
};

struct TextSettings {
    std::shared_ptr<Font> font;  ///< null: the built-in one
    int fontSize = 24;
    Color color;
    TextAnchor alignment = TextAnchor::UpperLeft;
    float lineSpacing = 1;
    bool isBold = false, isItalic = false;
    bool isRich = true;               ///< reads markup
    bool wraps = true;                ///< breaks lines at the rectangle's width
    bool overflowsVertically = true;  ///< off: lines that don't fit are left out
    bool isBestFit = false;           ///< the largest size between the next two at which everything fits
    int minSize = 10, maxSize = 40;
    float outlineWidth = 0;   ///< units
    float pixelsPerUnit = 1;  ///< sharpness of the glyphs: screen pixels per unit
    Vector2 size;             ///< of the rectangle
    Vector2 pivot;            ///< which point of the rectangle is the origin
};

class TextLayout {
public:
    struct Line {
        int start = 0, end = 0;  ///< characters, from one to before the other
        float top = 0;           ///< in the rectangle's space
        float height = 0, ascent = 0, width = 0;
    };

    void Build(const std::string& text, const TextSettings& settings);

    std::vector<UiVertex> vertices;  ///< four per character; fewer characters when the rectangle cut the text
    std::vector<UiVertex> outline;   ///< four per visible character, white; to be drawn first
    std::vector<Line> lines;
    std::vector<float> caretX;  ///< left edge of each character, and one more for the end
    Vector2 extent;             ///< width of the longest line and height of all of them, cut ones included
    int usedFontSize = 0;

    /// Width of the longest line and height of all, as if nothing cut them; `settings.size.x` wraps.
    static Vector2 Measure(const std::string& text, const TextSettings& settings);

private:
    struct Unit;
    void Shape(std::u16string_view text, const TextSettings& settings, std::vector<Unit>& units);
    void BreakLines(std::u16string_view text, const std::vector<Unit>& units, const TextSettings& settings,
                    float scale);
    void PlaceLines(const TextSettings& settings);
    void Emit(const std::vector<Unit>& units, const TextSettings& settings, float scale);
};

}  // namespace engine
