// A font file, shaped by HarfBuzz and drawn by FreeType into the atlas.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/base/Math.h"

namespace engine {

class Font final : public Asset {
public:
    /// The one that comes with the program: it has Chinese glyphs.
    static std::shared_ptr<Font> BuiltIn();
    /// Null when the bytes are no font.
    static std::shared_ptr<Font> Read(std::string bytes);
    ~Font() override;

    struct ShapedGlyph {
        uint32_t glyph;
        int position;   ///< 16-bit position in the text that it stands for
        float advance;  ///< in ems, as are the offsets
        Vector2 offset;
    };
    /// A piece of `text` in one style. Glyphs arrive from left to right.
    void Shape(std::u16string_view text, int start, int length, std::vector<ShapedGlyph>& glyphs) const;

    float Ascent() const { return ascent; }    ///< ems above the base line
    float Descent() const { return descent; }  ///< ems below it, positive

    struct Glyph {
        Rect area;        ///< in the atlas; no size for blanks
        Vector2 bearing;  ///< pixels from the pen to the lower left corner
    };
    struct GlyphStyle {
        int pixelSize = 24;
        float outline = 0;  ///< pixels; the glyph grown by that much
        bool isBold = false, isItalic = false;
    };
    const Glyph& Draw(uint32_t glyph, const GlyphStyle& style);

    static void ReleaseBuiltIn();

private:
    Font() = default;
    struct Data;
    std::unique_ptr<Data> data;
    float ascent = 0.9f, descent = 0.25f;
};

}  // namespace engine
