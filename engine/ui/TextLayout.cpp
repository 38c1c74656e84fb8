/*
 * Turns a string into lines and textured quads in four steps: Shape gives each 16-bit character a
 * glyph, a style and an advance, BreakLines groups them, PlaceLines sets heights within the
 * rectangle, and Emit writes vertices and caret positions. Shaping doesn't depend on the scale, so
 * best fit shapes once and breaks the lines again for each size it tries. Measure stops after the
 * second step. The steps share static buffers, so calls must not overlap, and units are valid only
 * until the next Shape.
 */
#include "engine/ui/TextLayout.h"

#include "engine/base/Text.h"
#include "engine/ui/Font.h"
#include "engine/ui/TextMarkup.h"
#include "engine/ui/UiAtlas.h"

namespace engine {

/// One 16-bit character: what it draws and how far it moves the pen, in ems of its font size.
struct TextLayout::Unit {
    uint32_t glyph = 0;
    float advance = 0;
    Vector2 offset;
    // Points into markedUp.styles, which the next Read replaces.
    const CharacterStyle* style = nullptr;
    // In units at scale 1, not in ems; stays zero except at the last character of a picture's tag.
    Vector2 picture;
    bool isTag = false, hasGlyph = false;
};

namespace {
MarkedUpText markedUp;  // reused, so that a rebuild allocates little

bool IsWide(char16_t c) {
    // The first range ends before 0xd800, where surrogates begin, so half of a pair doesn't count
    // as wide.
    return (c >= 0x2e80 && c < 0xd800) || (c >= 0xf900 && c < 0xfb00) || (c >= 0xff00 && c < 0xffe0);
}
bool MayNotStartLine(char16_t c) {
    return std::u16string_view(u"，。！？、；：）】》”’…—·,.!?;:)]}%％～").find(c) != std::u16string_view::npos;
}
bool MayNotEndLine(char16_t c) { return std::u16string_view(u"（【《“‘([{￥$").find(c) != std::u16string_view::npos; }

// Never before a space, so blanks stay at the end of the line they follow. Wide characters may
// part without a blank, unless punctuation forbids it: a full stop doesn't start a line, an
// opening bracket doesn't end one.
bool MayBreakBetween(char16_t before, char16_t after) {
    if (after == u' ') return false;
    if (before == u' ' || before == u'\t') return true;
    return (IsWide(before) || IsWide(after) || before == u'-') && !MayNotStartLine(after) && !MayNotEndLine(before);
}

/// A text of a megabyte would stop the program for seconds in each frame, and no view has room for it.
std::u16string Readable(const std::string& text) {
    constexpr size_t mostCharacters = 16'000;
    std::u16string characters = ToUtf16(text);
    if (characters.size() > mostCharacters) characters.resize(mostCharacters);
    return characters;
}

float AdvanceOf(const auto& unit, float scale) {
    // An advance of 0.5 em at font size 24 and scale 2 gives 24 units.
    return unit.isTag ? unit.picture.x * scale : unit.advance * float(unit.style->fontSize) * scale;
}
}  // namespace

void TextLayout::Shape(std::u16string_view text, const TextSettings& settings, std::vector<Unit>& units) {
    CharacterStyle base{settings.fontSize, settings.color, settings.isBold, settings.isItalic};
    markedUp.Read(text, base, settings.isRich);
    // One unit per code unit, drawing nothing and without width by default. Characters that get no
    // glyph of their own, such as the rest of a ligature, keep this and still count in positions.
    units.assign(text.size(), {});
    static std::vector<Font::ShapedGlyph> glyphs;
    for (const MarkedUpText::Run& run : markedUp.runs) {
        for (int i = run.start; i < run.start + run.length; ++i) {
            units[i].style = &markedUp.styles[run.style];
            units[i].isTag = run.isTag;
        }
        if (run.isTag) {
            // The tag's last character carries the whole picture; the others stay without width.
            units[run.start + run.length - 1].picture = run.picture;
            continue;
        }
        if (!settings.font) continue;
        glyphs.clear();
        settings.font->Shape(text, run.start, run.length, glyphs);
        for (const Font::ShapedGlyph& glyph : glyphs) {
            int at = glyph.position, end = run.start + run.length;
            // Three glyphs at position 3 go to units 3, 4 and 5, as long as the run reaches that
            // far.
            while (at + 1 < end && units[at].hasGlyph)
                ++at;  // several glyphs for one cluster: its next characters draw them
            Unit& unit = units[at];
            unit.glyph = glyph.glyph;
            unit.hasGlyph = text[glyph.position] >= u' ';
            // Control characters draw nothing; a tab moves the pen by 2 ems, a line feed by none.
            unit.advance = unit.hasGlyph ? glyph.advance : text[glyph.position] == u'\t' ? 2 : 0;
            unit.offset = glyph.offset;
        }
    }
}

void TextLayout::BreakLines(std::u16string_view text, const std::vector<Unit>& units, const TextSettings& settings,
                            float scale) {
    lines.clear();
    extent = {};
    float ascent = settings.font ? settings.font->Ascent() : 1,
          descent = settings.font ? settings.font->Descent() : 0.2f;
    float lineHeight = std::max(1.32f, ascent + descent);  // Chinese lines want some air
    // Shares the added air between above and below: ascent 0.9 and descent 0.2 leave 0.22 of 1.32,
    // so the ascent becomes 1.01.
    ascent += (lineHeight - ascent - descent) / 2;
    int count = int(text.size()), start = 0;

    // Closes the line before `end` and starts the next one there, so the lines cover the text
    // without gaps.
    auto addLine = [&](int end) {
        Line line{.start = start, .end = end};
        float size = 0, pictureHeight = 0, blankWidth = 0;
        for (int i = start; i < end; ++i) {
            float advance = AdvanceOf(units[i], scale);
            bool isBlank = !units[i].isTag && (text[i] == u' ' || text[i] == u'\n');
            // Sums the blanks since the last visible character. Tags without width keep the sum,
            // so a closing tag after a blank doesn't hide it; anything else resets it.
            blankWidth = isBlank ? blankWidth + advance : units[i].isTag && !advance ? blankWidth : 0;
            line.width += advance;
            if (!units[i].isTag) size = std::max(size, float(units[i].style->fontSize));
            pictureHeight = std::max(pictureHeight, units[i].picture.y * scale);
        }
        line.width -= blankWidth;  // blanks at the end hang over
        // A line that is empty or holds only tags still needs a height, so it takes the style at
        // its start, or the label's size at the end of the text.
        if (size == 0) size = float(start < count ? units[start].style->fontSize : settings.fontSize);
        // A picture 40 high asks for an ascent of 34 and a line height of 42.
        line.ascent = std::max(ascent * size * scale, pictureHeight * 0.85f);
        line.height = std::max(lineHeight * size * scale * settings.lineSpacing, pictureHeight * 1.05f);
        extent = {std::max(extent.x, line.width), extent.y + line.height};
        lines.push_back(line);
        start = end;
    };

    // The small surplus keeps rounding from wrapping a text whose rectangle has just its measured
    // width.
    float width = 0, room = settings.size.x + 0.01f;
    int breakAt = -1, last = -1;  // last: the visible character before this one
    for (int i = 0; i < count; ++i) {
        // Leaves `last` alone, so that a break is judged between the visible characters on both
        // sides of a tag.
        if (units[i].isTag && units[i].picture.x == 0) continue;
        // A picture counts as a wide character, so lines may break beside it.
        char16_t character = units[i].isTag ? u'\u3000' : text[i];
        if (last >= start && MayBreakBetween(units[last].isTag ? u'\u3000' : text[last], character)) breakAt = i;
        width += AdvanceOf(units[i], scale);
        bool isFirst = last < start;
        last = i;
        if (character == u'\n' && !units[i].isTag) {
            addLine(i + 1);
            width = 0, breakAt = -1;
        } else if (settings.wraps && width > room && character != u' ' && !isFirst) {
            // Without a permitted break the word is cut before this character.
            addLine(breakAt > start ? breakAt : i);
            width = 0, breakAt = -1, last = -1;
            i = start - 1;  // measures the rest of the word anew
        }
    }
    // Runs for empty text too, and after a final line feed, so there is at least one line and a
    // place for the caret.
    addLine(count);
}

void TextLayout::PlaceLines(const TextSettings& settings) {
    // Y points up and the pivot is the origin: height 100 with pivot 0.5 spans -50 .. 50.
    float bottom = -settings.pivot.y * settings.size.y, top = bottom + settings.size.y;
    if (!settings.overflowsVertically) {
        float height = 0;
        size_t fitting = 0;
        // The first line stays even if it is too tall, so a low rectangle still shows something.
        while (fitting < lines.size() && (fitting == 0 || height + lines[fitting].height <= settings.size.y + 0.5f))
            height += lines[fitting++].height;
        lines.resize(fitting);
    }
    // Summed after the cut, so that only the lines left are centred or set on the bottom.
    float height = 0;
    for (const Line& line : lines) height += line.height;
    int row = int(settings.alignment) / 3;
    float y = row == 0 ? top : row == 1 ? (top + bottom + height) / 2 : bottom + height;
    for (Line& line : lines) {
        line.top = y;
        y -= line.height;
    }
}

void TextLayout::Emit(const std::vector<Unit>& units, const TextSettings& settings, float scale) {
    vertices.clear();
    outline.clear();
    // Lines that were cut get no vertices and no caret.
    int count = lines.empty() ? 0 : lines.back().end;
    vertices.reserve(size_t(count) * 4);
    caretX.assign(size_t(count) + 1, 0);
    float left = -settings.pivot.x * settings.size.x;
    float pixels = settings.pixelsPerUnit > 0 ? settings.pixelsPerUnit : 1;

    auto addQuad = [](std::vector<UiVertex>& to, Rect place, Rect uv, Color32 color) {
        to.push_back({.position = {place.x, place.y, 0}, .color = color, .uv = {uv.x, uv.y}});
        to.push_back({.position = {place.x, place.Top(), 0}, .color = color, .uv = {uv.x, uv.Top()}});
        to.push_back({.position = {place.Right(), place.Top(), 0}, .color = color, .uv = {uv.Right(), uv.Top()}});
        to.push_back({.position = {place.Right(), place.y, 0}, .color = color, .uv = {uv.Right(), uv.y}});
    };
    auto addGlyph = [&](std::vector<UiVertex>& to, const Unit& unit, Vector2 pen, float outlineWidth, Color32 color) {
        float size = float(unit.style->fontSize) * scale;
        // Glyphs are drawn at a whole pixel size and scaled back: 24 units at 1.5 pixels per unit
        // give 36 pixels, and an outline of 2 units becomes 3 pixels.
        int pixelSize = std::max(1, int(std::lround(size * pixels)));
        float unitsPerPixel = size / float(pixelSize);
        const Font::Glyph& glyph = settings.font->Draw(
            unit.glyph, {pixelSize, outlineWidth / unitsPerPixel, unit.style->isBold, unit.style->isItalic});
        Vector2 at = pen + unit.offset * size;
        // Onto whole screen pixels, which keeps glyphs sharp: 10.4 at 1.5 pixels per unit is 15.6,
        // rounded to 16, so about 10.67.
        at = {std::round(at.x * pixels) / pixels, std::round(at.y * pixels) / pixels};
        addQuad(to,
                {at.x + glyph.bearing.x * unitsPerPixel, at.y + glyph.bearing.y * unitsPerPixel,
                 glyph.area.width * unitsPerPixel, glyph.area.height * unitsPerPixel},
                UiAtlas::Uv(glyph.area), color);
    };

    for (const Line& line : lines) {
        int column = int(settings.alignment) % 3;
        // Column 0, 1 or 2 puts none, half or all of the spare width on the left: 0, 40 or 80 for
        // a line of 120 in 200.
        float x = left + (settings.size.x - line.width) * float(column) / 2;
        float baseLine = line.top - line.ascent;
        for (int i = line.start; i < line.end; ++i) {
            const Unit& unit = units[i];
            caretX[i] = x;
            if (unit.picture.x > 0) {
                Rect place{x, line.top - line.height + (line.height - unit.picture.y * scale) / 2,
                           unit.picture.x * scale, unit.picture.y * scale};
                addQuad(vertices, place, {}, {});
                std::rotate(vertices.end() - 4, vertices.end() - 1,
                            vertices.end());  // starts with the lower right corner
            } else if (unit.hasGlyph && settings.font) {
                if (settings.outlineWidth > 0) addGlyph(outline, unit, {x, baseLine}, settings.outlineWidth, {});
                addGlyph(vertices, unit, {x, baseLine}, 0, unit.style->color);
            } else {
                // An empty quad keeps the count of four vertices per character.
                addQuad(vertices, {x, baseLine, 0, 0}, {}, {});
            }
            x += AdvanceOf(unit, scale);
        }
        // The next line overwrites this with its own start, so a caret at a break stands at the
        // new line's left.
        caretX[line.end] = x;
    }
}

void TextLayout::Build(const std::string& text, const TextSettings& wanted) {
    TextSettings settings = wanted;
    if (!settings.font) settings.font = Font::BuiltIn();
    std::u16string characters = Readable(text);
    static std::vector<Unit> units;
    Shape(characters, settings, units);
    usedFontSize = settings.fontSize;
    float scale = 1;
    if (settings.isBestFit && settings.fontSize > 0) {
        // Mends settings below 1 or with the maximum under the minimum, so the search has a valid
        // range.
        int low = std::max(1, settings.minSize), high = std::max(low, settings.maxSize);
        while (low < high) {  // the largest size that fits
            // Rounded up, else low = middle would repeat forever on neighbours: 24 and 25 try 25.
            // If nothing fits, the minimum remains.
            int middle = (low + high + 1) / 2;
            BreakLines(characters, units, settings, float(middle) / float(settings.fontSize));
            bool fits = extent.y <= settings.size.y + 0.5f && extent.x <= settings.size.x + 0.5f;
            if (fits) low = middle;
            else high = middle - 1;
        }
        usedFontSize = low;
        scale = float(low) / float(settings.fontSize);
    }
    // Needed after the search too, as the last size tried may not be the one chosen.
    BreakLines(characters, units, settings, scale);
    PlaceLines(settings);
    Emit(units, settings, scale);
}

Vector2 TextLayout::Measure(const std::string& text, const TextSettings& wanted) {
    TextSettings settings = wanted;
    if (!settings.font) settings.font = Font::BuiltIn();
    std::u16string characters = Readable(text);
    static std::vector<Unit> units;
    // A layout of its own, so measuring leaves the caller's built lines and vertices alone.
    static TextLayout layout;
    layout.Shape(characters, settings, units);
    layout.BreakLines(characters, units, settings, 1);
    return layout.extent;
}

}  // namespace engine
