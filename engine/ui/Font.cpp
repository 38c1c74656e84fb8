/*
 * Turns font bytes into a FreeType face and a HarfBuzz font, then text into placed glyphs and
 * glyphs into atlas images. Read sets up both libraries over one block of bytes, and BuiltIn keeps
 * the first candidate file that Read accepts. Shape yields glyph numbers with measures in ems;
 * Draw takes such a number with a style and renders it at the first request. Its results stay
 * cached until the atlas changes its generation.
 */
#include "engine/ui/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_GLYPH_H
#include <hb.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <unordered_map>

#include "engine/platform/Files.h"
#include "engine/ui/UiAtlas.h"

namespace engine {

// Face and shaper both read bytes in place, so the string must stay unchanged while they live. The
// destructor body runs before members are destroyed, so bytes still exists when the two are
// released.
struct Font::Data {
    std::string bytes;
    FT_Face face = nullptr;
    hb_font_t* shaper = nullptr;
    float unitsPerEm = 1000;
    std::unordered_map<uint64_t, Glyph> glyphs;
    uint32_t atlasGeneration = 0;

    ~Data() {
        if (shaper) hb_font_destroy(shaper);
        if (face) FT_Done_Face(face);
    }
};

namespace {
FT_Library Library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

/// The content's own font first, then where Debian keeps fonts with Chinese glyphs.
std::vector<std::string> FontFiles() {
    return {Files::ContentFolder() + "/fonts/ui.ttf",
            Files::ContentFolder() + "/fonts/ui.ttc",
            "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc",
            "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc",
            "/usr/share/fonts/truetype/droid/DroidSansFallbackFull.ttf",
            "/usr/share/fonts/truetype/wqy/wqy-zenhei.ttc",
            "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"};
}

std::shared_ptr<Font> builtIn;
// Kept apart from builtIn so that a failed search is remembered too; ReleaseBuiltIn allows a new
// one.
bool hasLooked = false;
}  // namespace

Font::~Font() = default;

std::shared_ptr<Font> Font::BuiltIn() {
    if (hasLooked) return builtIn;
    hasLooked = true;
    for (const std::string& file : FontFiles()) {
        std::ifstream stream(file, std::ios::binary);
        if (!stream) continue;
        builtIn = Read(std::string(std::istreambuf_iterator<char>(stream), {}));
        if (builtIn) return builtIn;
        Log::Warning(file + " is no font");
    }
    Log::Error("no font found: texts stay invisible; the package fonts-wqy-microhei has one");
    return nullptr;
}

void Font::ReleaseBuiltIn() {
    builtIn.reset();
    hasLooked = false;
}

std::shared_ptr<Font> Font::Read(std::string bytes) {
    std::shared_ptr<Font> font(new Font);
    font->data = std::make_unique<Data>();
    Data& data = *font->data;
    data.bytes = std::move(bytes);
    auto* start = reinterpret_cast<const FT_Byte*>(data.bytes.data());
    // FreeType does not copy the memory, hence the move into Data beforehand. Index 0 takes the
    // first face of a collection. Any nonzero result is an error, and returning drops the font
    // together with a face that may already be open.
    if (FT_New_Memory_Face(Library(), start, FT_Long(data.bytes.size()), 0, &data.face) || !FT_IS_SCALABLE(data.face))
        return nullptr;
    data.unitsPerEm = data.face->units_per_EM;
    // Font units become ems: with 1000 units per em, an ascender of 880 gives 0.88 and a descender
    // of -120 gives 0.12.
    font->ascent = data.face->ascender / data.unitsPerEm;
    font->descent = -data.face->descender / data.unitsPerEm;

    hb_blob_t* blob =
        hb_blob_create(data.bytes.data(), unsigned(data.bytes.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    hb_face_t* face = hb_face_create(blob, 0);
    data.shaper = hb_font_create(face);
    // With this scale HarfBuzz reports distances in font units, which Shape divides by unitsPerEm.
    hb_font_set_scale(data.shaper, int(data.unitsPerEm), int(data.unitsPerEm));
    // The font holds its own reference to the face, and the face to the blob, so the local
    // references can go.
    hb_face_destroy(face);
    hb_blob_destroy(blob);
    return font;
}

void Font::Shape(std::u16string_view text, int start, int length, std::vector<ShapedGlyph>& glyphs) const {
    static hb_buffer_t* buffer = hb_buffer_create();
    // Ligatures would merge characters whose vertices others want to find.
    static const hb_feature_t features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, ~0u},
                                            {HB_TAG('c', 'l', 'i', 'g'), 0, 0, ~0u}};
    hb_buffer_reset(buffer);
    // HarfBuzz gets the whole text and a range in it, so neighbours outside the range serve as
    // context and clusters count from the start of the whole text.
    hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(text.data()), int(text.size()), unsigned(start),
                        length);
    hb_buffer_guess_segment_properties(buffer);
    // The guess fills in script and language but also a direction; setting it afterwards keeps the
    // order left to right for every script.
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_shape(data->shaper, buffer, features, 2);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    float em = 1 / data->unitsPerEm;
    for (unsigned i = 0; i < count; ++i)
        glyphs.push_back({infos[i].codepoint,
                          int(infos[i].cluster),
                          places[i].x_advance * em,
                          {places[i].x_offset * em, places[i].y_offset * em}});
}

namespace {
void Put(const FT_Bitmap& bitmap, std::vector<Color32>& pixels) {
    int width = int(bitmap.width), height = int(bitmap.rows);
    pixels.resize(size_t(width) * height);
    // FreeType's first row is the top one and goes last here: of 10 rows, row 0 lands in row 9.
    // Coverage becomes alpha, and pitch steps through the source because its rows may be padded.
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column)
            pixels[size_t(height - 1 - row) * width + column] =
                Color32(255, 255, 255, bitmap.buffer[row * bitmap.pitch + column]);
}
}  // namespace

const Font::Glyph& Font::Draw(uint32_t glyph, const GlyphStyle& style) {
    // Cached areas point into the atlas of an earlier generation, so none of them may be reused.
    if (data->atlasGeneration != UiAtlas::Generation()) {
        data->glyphs.clear();
        data->atlasGeneration = UiAtlas::Generation();
    }
    // Outlines are told apart in quarter pixels: 1.5 becomes 6. In the key the glyph takes the
    // upper 32 bits, the size starts at bit 16, the outline at bit 2, and bold and italic take the
    // last two.
    int outline = int(std::lround(style.outline * 4));
    uint64_t key = uint64_t(glyph) << 32 | uint64_t(std::min(style.pixelSize, 0xfff)) << 16 |
                   uint64_t(std::min(outline, 0x3fff)) << 2 | uint64_t(style.isBold) << 1 | uint64_t(style.isItalic);
    // The entry exists before drawing starts, so a blank or failed glyph is remembered with an
    // empty area and not tried again. References to map elements survive later insertions, but not
    // the clear above.
    auto [found, isNew] = data->glyphs.try_emplace(key);
    Glyph& made = found->second;
    if (!isNew) return made;

    FT_Set_Pixel_Sizes(data->face, 0, FT_UInt(std::clamp(style.pixelSize, 1, 512)));
    if (FT_Load_Glyph(data->face, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING) ||
        data->face->glyph->format != FT_GLYPH_FORMAT_OUTLINE)
        return made;
    FT_Outline& shape = data->face->glyph->outline;
    // The strength is in 64ths of a pixel: size 24 gives 45, about 0.7 pixels.
    if (style.isBold) FT_Outline_Embolden(&shape, style.pixelSize * 64 / 34);
    if (style.isItalic) {
        // In 16.16 fixed point 0x3333 is about 0.2, so a point 10 pixels above the base line moves
        // 2 to the right.
        FT_Matrix slant{0x10000, 0x3333, 0, 0x10000};
        FT_Outline_Transform(&shape, &slant);
    }
    FT_Glyph image = nullptr;
    if (FT_Get_Glyph(data->face->glyph, &image)) return made;
    if (outline > 0) {
        static FT_Stroker stroker = [] {
            FT_Stroker created = nullptr;
            FT_Stroker_New(Library(), &created);
            return created;
        }();
        // Quarter pixels times 16 are 64ths: 6 becomes 96, which is 1.5 pixels. StrokeBorder then
        // replaces the image by its outer border, a filled, grown glyph.
        FT_Stroker_Set(stroker, outline * 16, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&image, stroker, 0, 1);
    }
    if (!FT_Glyph_To_Bitmap(&image, FT_RENDER_MODE_NORMAL, nullptr, 1)) {
        auto* drawn = reinterpret_cast<FT_BitmapGlyph>(image);
        if (drawn->bitmap.width && drawn->bitmap.rows) {
            static std::vector<Color32> pixels;
            Put(drawn->bitmap, pixels);
            made.area = UiAtlas::Add(int(drawn->bitmap.width), int(drawn->bitmap.rows), pixels);
            // The lower edge is top minus height: a top of 18 with 22 rows gives -4, below the
            // base line.
            made.bearing = {float(drawn->left), float(drawn->top - int(drawn->bitmap.rows))};
        }
    }
    FT_Done_Glyph(image);
    return made;
}

}  // namespace engine
