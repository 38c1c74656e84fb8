/*
 * Draws simple interface shapes by computing, for each pixel, its signed distance to an outline
 * and turning that into alpha. AddPictures feeds these shapes through Draw, which hands the pixels
 * to UiAtlas and keeps the resulting area and border under a name. Picture later builds one Sprite
 * for a name on demand and gives the same one out again. Both maps are shared by these functions,
 * and ReleasePictures empties them together, so that no sprite outlives the atlas area it was made
 * from in this cache.
 */
#include "engine/ui/LookPictures.h"

#include <functional>
#include <map>

#include "engine/ui/Controls.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiAtlas.h"

namespace engine::look {

namespace {
constexpr float pixelsPerUnit = 2;  ///< sharp on large windows as well

struct Drawing {
    Rect area;
    Vector4 border;
};
std::map<std::string, Drawing> drawings;
std::map<std::string, std::shared_ptr<Sprite>> sprites;

/// Distance to a rounded rectangle around (0, 0), negative inside.
float RoundedBox(Vector2 p, Vector2 half, float radius) {
    // Measured from the centre of the corner arc. With half 35.5 and radius 26 the point (35.5, 0)
    // gives x = 26 and y = -9.5, so the result is 26 + 0 - 26 = 0, right on the edge.
    float x = std::fabs(p.x) - half.x + radius, y = std::fabs(p.y) - half.y + radius;
    return std::hypot(std::max(x, 0.0f), std::max(y, 0.0f)) + std::min(std::max(x, y), 0.0f) - radius;
}
float Segment(Vector2 p, Vector2 a, Vector2 b) {
    Vector2 way = b - a, from = p - a;
    // Clamping holds the nearest point between the ends, which makes the stroke ends round. `a`
    // and `b` must differ, since the squared length is the divisor.
    float t = Clamp01((from.x * way.x + from.y * way.y) / way.SquaredLength());
    return (from - way * t).Length();
}
// A ramp one pixel wide smooths the edge: -0.5 gives 1, 0 gives 0.5 and 0.5 gives 0.
float Coverage(float distance) { return Clamp01(0.5f - distance); }
Color Grey(float light, float alpha) { return {light, light, light, alpha}; }

/// `color` gives the colour of a pixel from its place relative to the middle, y up.
void Draw(const char* name, int size, float border, const std::function<Color(Vector2)>& color) {
    std::vector<Color32> pixels(size_t(size) * size);
    // Row 0 is the bottom one. The added half samples pixel centres, so size 8 runs from -3.5 to
    // 3.5.
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            pixels[size_t(y) * size + x] = color({x + 0.5f - size / 2.0f, y + 0.5f - size / 2.0f});
    drawings[name] = {UiAtlas::Add(size, size, pixels), {border, border, border, border}};
}
}  // namespace

void AddPictures() {
    auto box = [](Vector2 p, float half, float radius) { return RoundedBox(p, {half, half}, radius); };

    Draw("white", 8, 0, [](Vector2) { return Grey(1, 1); });
    // A panel catches a little light along its rim, most of it at the top.
    Draw("panel", 72, 32, [&](Vector2 p) {
        float d = box(p, 35.5f, 26);
        // The band covers distances from -2.2 to -0.2. Its strength is 0.35 in the lower half and
        // grows to 1 at y = 30.
        float rim = Coverage(std::fabs(d + 1.2f) - 1) * (0.35f + 0.65f * Clamp01(p.y / 30));
        return Grey(0.72f + 0.28f * rim, Coverage(d));
    });
    Draw("button", 64, 28, [&](Vector2 p) {
        float d = box(p, 31.5f, 20);
        // The last term darkens the lower lip, from nothing at y = -25 to the full 0.16 at y =
        // -31.
        float light = 0.94f + 0.06f * Clamp01((p.y + 32) / 64) - 0.16f * Clamp01((-p.y - 25) / 6);
        return Grey(light, Coverage(d));
    });
    Draw("field", 56, 24, [&](Vector2 p) {
        float d = box(p, 27.5f, 16);
        return Grey(0.86f + 0.14f * Coverage(std::fabs(d + 1.5f) - 1), Coverage(d));
    });
    Draw("frame", 64, 28, [&](Vector2 p) { return Grey(1, Coverage(std::fabs(box(p, 30, 20)) - 1.5f)); });
    Draw("pill", 32, 15, [&](Vector2 p) { return Grey(1, Coverage(box(p, 15.5f, 15.5f))); });
    Draw("round", 64, 0, [](Vector2 p) { return Grey(1, Coverage(p.Length() - 31.5f)); });
    Draw("ring", 64, 0, [](Vector2 p) { return Grey(1, Coverage(std::fabs(p.Length() - 28) - 3)); });
    Draw("check", 48, 0, [](Vector2 p) {
        // The smaller of two distances joins the strokes; taking 3.6 off gives them that half
        // width.
        return Grey(1, Coverage(std::min(Segment(p, {-14, 0}, {-4, -11}), Segment(p, {-4, -11}, {15, 12})) - 3.6f));
    });
    Draw("cross", 48, 0, [](Vector2 p) {
        return Grey(1, Coverage(std::min(Segment(p, {-12, -12}, {12, 12}), Segment(p, {-12, 12}, {12, -12})) - 3.2f));
    });
    // A filled box that a tick is cut out of.
    Draw("checked", 68, 0, [&](Vector2 p) {
        float tick = std::min(Segment(p, {-14, 0}, {-4, -11}), Segment(p, {-4, -11}, {15, 12})) - 4;
        // The larger of the box and the negated tick subtracts the tick: on its middle line -tick
        // is 4, so coverage is 0.
        return Grey(1, Coverage(std::max(box(p, 30, 14), -tick)));
    });
    Draw("arrow", 40, 0, [](Vector2 p) {
        return Grey(1, Coverage(std::min(Segment(p, {-11, 5}, {0, -6}), Segment(p, {0, -6}, {11, 5})) - 2.8f));
    });
    auto soft = [&](Vector2 p) {
        // Full strength is reached 34 pixels inside the outline, which is within the border of 44,
        // so the middle of the shade is even.
        float share = Clamp01(-RoundedBox(p, {47, 47}, 40) / 34);
        return share * share * (3 - 2 * share);
    };
    Draw("shade", 96, 44, [&](Vector2 p) { return Grey(0, soft(p) * 0.6f); });
    Draw("glow", 96, 0, [](Vector2 p) {
        float share = Clamp01(1 - p.Length() / 47);
        return Grey(1, share * share);
    });
}

void ReleasePictures() {
    sprites.clear();
    drawings.clear();
}

std::shared_ptr<Sprite> Picture(const std::string& name) {
    // Must come before the lookup, as `drawings` may still be empty until then.
    const auto& texture = UiAtlas::Texture();  // draws the pictures at the first call
    auto drawn = drawings.find(name);
    if (drawn == drawings.end()) return nullptr;
    // Reached only for known names, so unknown ones leave no empty entries behind.
    std::shared_ptr<Sprite>& sprite = sprites[name];
    if (!sprite) {
        sprite = std::make_shared<Sprite>();
        sprite->name = name;
        sprite->texture = texture;
        sprite->rect = drawn->second.area;
        sprite->border = drawn->second.border;
        sprite->pixelsPerUnit = pixelsPerUnit;
    }
    return sprite;
}

}  // namespace engine::look
