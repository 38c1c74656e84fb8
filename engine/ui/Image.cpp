/*
 * Builds the mesh of a picture in one of several ways. FillMesh first settles the target rectangle
 * and the matching texture area, then hands both to a helper for sectors, shares, tiles or nine
 * parts, or adds a single quad. Setters only store a value and call for a refill; a new sprite is
 * also reported to Canvas, because MainTexture depends on it. Without a sprite, the plain drawing
 * of Graphic supplies the texture coordinates.
 */
#include "engine/ui/Image.h"

#include "engine/classes/Describe.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"

namespace engine {

void Image::Describe(ClassDescription<Image>& about) {
    about.Base<Graphic>();
    about.ForScripts();
    about.Property("sprite", &Image::Sprite, &Image::SetSprite);
    about.Property("picture", &Image::Picture, &Image::SetPicture);
    about.Property("imageType", &Image::Type, &Image::SetType);
    about.Property("fillMethod", &Image::Fill, &Image::SetFill);
    about.Property("fillAmount", &Image::FillAmount, &Image::SetFillAmount);
    about.Property("fillReversed", &Image::IsFillReversed, &Image::SetFillReversed);
    about.Property("preserveAspect", &Image::PreservesAspect, &Image::SetPreserveAspect);
    about.Operation("SetNativeSize", &Image::SetNativeSize);
}

void Image::SetSprite(std::shared_ptr<engine::Sprite> value) {
    if (value == sprite) return;
    sprite = std::move(value);
    MarkDirty();
    Canvas::MarkStructure();
}
std::string Image::Picture() const {
    // Comparing the objects, not just the names, keeps a foreign sprite that happens to share a
    // name from being reported as one of these pictures.
    return sprite && sprite == look::Picture(sprite->name) ? sprite->name : std::string();
}
void Image::SetPicture(const std::string& name) {
    // Picture gives an empty name for other sprites, so writing that value back must leave the
    // sprite in place.
    if (name.empty()) return;
    if (auto picture = look::Picture(name)) SetSprite(picture);
    else Log::Warning("no picture of the house look is named " + name);
}
void Image::SetType(ImageType value) {
    type = value;
    MarkDirty();
}
void Image::SetFillAmount(float value) {
    // Clamped before the comparison, so 1.5 on a full image counts as no change.
    value = Clamp01(value);
    if (value == fillAmount) return;
    fillAmount = value;
    MarkDirty();
}
void Image::SetFill(FillMethod value) {
    fillMethod = value;
    MarkDirty();
}
void Image::SetFillReversed(bool value) {
    isFillReversed = value;
    MarkDirty();
}
void Image::SetPreserveAspect(bool value) {
    preserveAspect = value;
    MarkDirty();
}
void Image::SetNativeSize() {
    if (sprite) Rect().SetSize(sprite->Size());
}

std::shared_ptr<Texture> Image::MainTexture() const { return sprite ? sprite->texture : Graphic::MainTexture(); }
Vector2 Image::PreferredSize() const { return sprite ? sprite->Size() : Vector2{}; }

namespace {
/// Cuts a quad at a share of its width or height.
void AddShare(UiMesh& mesh, Rect place, Rect uv, Color32 color, FillMethod method, float share, bool isReversed) {
    // Position and texture area are cut by the same share, so the picture is uncovered and not
    // squeezed. At share 0.25, a width of 200 starting at 0 keeps 0 to 50, or 150 to 200 when
    // reversed. Vertical filling starts at the bottom, reversed at the top.
    auto cut = [&](Rect r) {
        if (method == FillMethod::Horizontal)
            return isReversed ? Rect{r.Right() - r.width * share, r.y, r.width * share, r.height}
                              : Rect{r.x, r.y, r.width * share, r.height};
        return isReversed ? Rect{r.x, r.Top() - r.height * share, r.width, r.height * share}
                          : Rect{r.x, r.y, r.width, r.height * share};
    };
    mesh.AddQuad(cut(place), cut(uv), color);
}

/// A sector that grows clockwise from the top, as a fan around the middle.
void AddSector(UiMesh& mesh, Rect place, Rect uv, Color32 color, float share, bool isReversed) {
    // Points are given as shares of the rectangle, from 0 to 1, so one point yields both the
    // position and the texture coordinate.
    auto add = [&](Vector2 p) {
        mesh.vertices.push_back({.position = {place.x + place.width * p.x, place.y + place.height * p.y, 0},
                                 .color = color,
                                 .uv = {uv.x + uv.width * p.x, uv.y + uv.height * p.y}});
    };
    // Turn 0 points up and 0.25 right. Dividing by the larger component pushes the point from the
    // circle out to the edge of the square: at 0.125 both components are about 0.707, which gives
    // the corner (1, 1).
    auto rim = [&](float turn) {
        float angle = turn * 2 * pi * (isReversed ? -1.0f : 1.0f);
        Vector2 way{std::sin(angle), std::cos(angle)};
        return Vector2{0.5f, 0.5f} + way * (0.5f / std::max(std::fabs(way.x), std::fabs(way.y)));
    };
    add({0.5f, 0.5f});
    add(rim(0));
    auto last = uint32_t(mesh.vertices.size()) - 1, middle = last - 1;
    for (float at = 0; at < share;) {
        // Share 0.3 stops at 0.125, 0.25 and 0.3. Without a stop at the odd eighths a triangle
        // would cut off the corner there. The 0.001 lets a value just short of an eighth count as
        // having reached it.
        at = std::min(share, (std::floor(at * 8 + 0.001f) + 1) / 8);  // corners and middles of the sides
        add(rim(at));
        // The reversed fan runs the other way round, so two indices are swapped to keep the same
        // winding.
        if (isReversed) mesh.AddTriangle(middle, last + 1, last);
        else mesh.AddTriangle(middle, last, last + 1);
        ++last;
    }
}

void AddNineParts(UiMesh& mesh, Rect place, Rect uv, Vector2 pixels, Vector4 border, float pixelsPerUnit,
                  Color32 color) {
    // Borders keep their size until they would overlap.
    float horizontal = (border.x + border.z) / pixelsPerUnit, vertical = (border.y + border.w) / pixelsPerUnit;
    // Two borders of 20 in a width of 30 give 30 / 40 = 0.75, so each becomes 15. The smaller
    // factor serves both axes, which keeps the corners in proportion.
    float shrink =
        std::min({1.0f, horizontal > 0 ? place.width / horizontal : 1, vertical > 0 ? place.height / vertical : 1});
    // A rectangle of negative size would turn the borders inside out; the lower limit of 0
    // prevents that.
    float unit = std::max(shrink, 0.0f) / pixelsPerUnit;
    float x[4] = {place.x, place.x + border.x * unit, place.Right() - border.z * unit, place.Right()};
    float y[4] = {place.y, place.y + border.y * unit, place.Top() - border.w * unit, place.Top()};
    // Texture borders ignore the shrinking, so a narrowed border still shows all its pixels: 10 of
    // 100 pixels end at a tenth of the area.
    float u[4] = {uv.x, uv.x + uv.width * border.x / pixels.x, uv.Right() - uv.width * border.z / pixels.x, uv.Right()};
    float v[4] = {uv.y, uv.y + uv.height * border.y / pixels.y, uv.Top() - uv.height * border.w / pixels.y, uv.Top()};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            Rect part{x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
            // A border of 0, or borders that meet in the middle, leave parts without size.
            if (part.width <= 0 || part.height <= 0) continue;
            mesh.AddQuad(part, {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]}, color);
        }
}

void AddTiles(UiMesh& mesh, Rect place, Rect uv, Vector2 tile, Color32 color) {
    // Tiny tiles would make the loops below very long or endless, and too many would swell the
    // mesh. A 1000 by 1000 rectangle with tiles of 10 would need 10000, so it gets one stretched
    // quad.
    if (tile.x < 1 || tile.y < 1 || place.width / tile.x * place.height / tile.y > 4000)
        return mesh.AddQuad(place, uv, color);
    // The margin of 0.01 keeps rounding in the repeated sums from adding a sliver at the end.
    for (float y = place.y; y < place.Top() - 0.01f; y += tile.y)
        for (float x = place.x; x < place.Right() - 0.01f; x += tile.x) {
            // The last tile is cut along with its texture: a width of 250 with tiles of 100 gives
            // 100, 100 and 50, the last with half the texture width.
            float width = std::min(tile.x, place.Right() - x), height = std::min(tile.y, place.Top() - y);
            mesh.AddQuad({x, y, width, height}, {uv.x, uv.y, uv.width * width / tile.x, uv.height * height / tile.y},
                         color);
        }
}
}  // namespace

void Image::FillMesh(UiMesh& mesh) {
    if (!sprite && type != ImageType::Filled) return Graphic::FillMesh(mesh);
    engine::Rect place = Rect().LocalRect(), uv{0, 0, 1, 1};
    if (!sprite) {
        // Graphic decides between the whole material and the white point; its quad is built aside
        // just to read that area from the opposite corners 0 and 2.
        UiMesh whole;
        Graphic::FillMesh(whole);
        Vector2 from = whole.vertices[0].uv, to = whole.vertices[2].uv;
        uv = {from.x, from.y, to.x - from.x, to.y - from.y};
    } else {
        uv = sprite->Uv();
        Vector2 size = sprite->Size();
        if (preserveAspect && size.x > 0 && size.y > 0) {
            // The smaller ratio makes both sides fit: a 100 by 50 sprite in 200 by 200 is scaled
            // by 2 to 200 by 100 and centred, with 50 left free above and below.
            float scale = std::min(place.width / size.x, place.height / size.y);
            Vector2 fitting = size * scale, middle = place.Center();
            place = {middle.x - fitting.x / 2, middle.y - fitting.y / 2, fitting.x, fitting.y};
        }
    }
    // Filling comes before the other types and ignores borders; at 0 the mesh stays empty.
    if (type == ImageType::Filled) {
        if (fillAmount <= 0) return;
        if (fillMethod == FillMethod::Radial360) AddSector(mesh, place, uv, color, fillAmount, isFillReversed);
        else AddShare(mesh, place, uv, color, fillMethod, fillAmount, isFillReversed);
        return;
    }
    // The sprite is set from here on: without one, the other types left at the top and Filled has
    // just returned.
    bool hasBorder = sprite->border != Vector4{};
    if (type == ImageType::Tiled) AddTiles(mesh, place, uv, sprite->Size(), color);
    else if (hasBorder)
        AddNineParts(mesh, place, uv, {sprite->Area().width, sprite->Area().height}, sprite->border,
                     sprite->pixelsPerUnit, color);
    else mesh.AddQuad(place, uv, color);
}

}  // namespace engine
