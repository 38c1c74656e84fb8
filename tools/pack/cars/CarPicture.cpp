/*
 * Paints a list of strokes into a square texture, in list order, so that later ones lie over
 * earlier ones. Points given in metres go through InPicture to their place in the picture and are
 * then scaled to pixels. Painter works out how much of each pixel a stroke covers, and Blend turns
 * that into colour and alpha by the kind of picture. DrawCarPicture chooses the ground, which
 * Blend's rules rely on.
 */
#include "tools/pack/cars/CarPicture.h"

#include <cmath>

#include "engine/base/Log.h"
#include "tools/pack/cars/CarTriangles.h"

using namespace engine;

namespace cars {

namespace {

// `p` is a copy, and `outward` refers to whichever of its coordinates points away from the middle.
// In the front view {0, 0.5} becomes {-0.012, 0.5}; points further across are drawn back to the
// same 12 mm.
Vector2 InPicture(const CarStroke& stroke, Vector2 p) {
    // The picture holds one half; what touches the middle goes a little beyond it, so that no seam shows.
    float& outward = stroke.view == "top" ? p.y : p.x;
    if (stroke.view != "side" && outward <= 0) outward = -0.012f;
    if (stroke.view == "side") return PlaceInPicture(CarView::Side, {0, p.y, p.x});
    if (stroke.view == "top") return PlaceInPicture(CarView::Top, {p.y, 0, p.x});
    if (stroke.view == "front") return PlaceInPicture(CarView::Front, {p.x, p.y, 0});
    if (stroke.view == "rear") return PlaceInPicture(CarView::Rear, {p.x, p.y, 0});
    throw Error("there is no view " + stroke.view);
}

/// The same outline with its corners cut by arcs.
std::vector<Vector2> Rounded(const std::vector<Vector2>& points, float radius) {
    if (radius <= 0) return points;
    std::vector<Vector2> result;
    size_t count = points.size();
    for (size_t i = 0; i < count; ++i) {
        Vector2 corner = points[i], before = points[(i + count - 1) % count] - corner, after = points[(i + 1) % count] - corner;
        // Stays under half of either edge so that neighbouring arcs cannot meet: on an edge of 0.1
        // a radius of 0.08 shrinks to 0.045. Doubled points give a reach of 0.
        float reach = std::min({radius, before.Length() * 0.45f, after.Length() * 0.45f});
        Vector2 from = corner + before * (reach / std::max(before.Length(), 1e-5f)), to = corner + after * (reach / std::max(after.Length(), 1e-5f));
        for (int step = 0; step <= 4; ++step) {
            float t = float(step) / 4;
            result.push_back(from * ((1 - t) * (1 - t)) + corner * (2 * t * (1 - t)) + to * (t * t));
        }
    }
    return result;
}

// Counts the edges crossed on the way to the right; an odd number means inside, so areas an
// outline covers twice are left out. Comparing with > on both ends counts a shared corner once and
// skips level edges, whose height would be a zero divisor.
bool IsInside(const std::vector<Vector2>& outline, Vector2 p) {
    bool isInside = false;
    for (size_t i = 0, j = outline.size() - 1; i < outline.size(); j = i++) {
        Vector2 a = outline[i], b = outline[j];
        if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) isInside = !isInside;
    }
    return isInside;
}
// Measures to the pieces between points, without closing the line, and the clamp gives it round
// ends. Fewer than two points leave the distance huge, so nothing is drawn.
float DistanceToLine(const std::vector<Vector2>& points, Vector2 p) {
    float nearest = 1e9f;
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        Vector2 way = points[i + 1] - points[i], from = p - points[i];
        float t = Clamp01((way.x * from.x + way.y * from.y) / std::max(way.SquaredLength(), 1e-9f));
        nearest = std::min(nearest, (from - way * t).Length());
    }
    return nearest;
}

class Painter {
public:
    Painter(int size, Color ground) : size(size), pixels(size_t(size) * size_t(size), ground) {}

    void Draw(const CarStroke& stroke, CarPictureKind kind) {
        bool isLine = stroke.width > 0;
        std::vector<Vector2> outline = isLine ? stroke.points : Rounded(stroke.points, stroke.round);
        // a millimetre is as wide as the view is enlarged
        float scale = (InPicture(stroke, {0.5f, 0.5f}) - InPicture(stroke, {0.4f, 0.5f})).Length() * 10 * float(size);
        Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
        for (Vector2& p : outline) {
            p = InPicture(stroke, p) * float(size);
            low = {std::min(low.x, p.x), std::min(low.y, p.y)}, high = {std::max(high.x, p.x), std::max(high.y, p.y)};
        }
        // `scale` is pixels per metre: at 200, a width of 0.01 is 2 pixels and `half` is 1. The
        // margin leaves room for the soft edge.
        float half = stroke.width * scale / 2, margin = half + 1.5f;
        for (int y = std::max(0, int(low.y - margin)); y <= std::min(size - 1, int(high.y + margin)); ++y)
            for (int x = std::max(0, int(low.x - margin)); x <= std::min(size - 1, int(high.x + margin)); ++x) {
                float cover = 0;
                if (isLine) {
                    // Lines thinner than a pixel grow fainter instead of breaking up: at 0.4
                    // pixels the strongest cover is 0.7 * 0.4 = 0.28.
                    cover = Clamp01(half + 0.5f - DistanceToLine(outline, {float(x) + 0.5f, float(y) + 0.5f})) * std::min(1.0f, half * 2);
                } else {
                    // Sixteen samples in a 4 by 4 grid give the edge its steps of cover.
                    for (int i = 0; i < 16; ++i)
                        cover += IsInside(outline, {float(x) + float(i % 4) / 4 + 0.125f, float(y) + float(i / 4) / 4 + 0.125f}) / 16.0f;
                }
                if (cover > 0) Blend(pixels[size_t(y) * size_t(size) + size_t(x)], stroke, cover * stroke.color.a, kind);
            }
    }

    std::shared_ptr<Texture> Finish() const {
        auto texture = std::make_shared<Texture>(size, size);
        texture->SetPixels({pixels.begin(), pixels.end()});
        return texture;
    }

private:
    // A decal's alpha rises with cover, from 0 to 0.5 at half cover. In the other kinds it starts
    // at 1 and falls to 0 under a stroke, except that a tint multiplies the colour and keeps the
    // alpha.
    static void Blend(Color& pixel, const CarStroke& stroke, float cover, CarPictureKind kind) {
        Color to = stroke.color;
        if (kind == CarPictureKind::Decal) {  // the colour also where it is see-through, or edges get a dark rim
            if (pixel.a == 0) pixel = {to.r, to.g, to.b, 0};
            to.a = 1;
        } else if (stroke.isTint) {
            to = {to.r * pixel.r, to.g * pixel.g, to.b * pixel.b, pixel.a};
        } else {
            to.a = 0;
        }
        pixel = Lerp(pixel, to, cover);
    }

    int size;
    std::vector<Color> pixels;
};

}  // namespace

std::shared_ptr<Texture> DrawCarPicture(const std::vector<CarStroke>& strokes, CarPictureKind kind, int size) {
    // Paintwork starts white so that a tint on bare ground yields its own colour.
    Painter painter(size, kind == CarPictureKind::Paintwork ? Color{1, 1, 1, 1} : Color{0, 0, 0, kind == CarPictureKind::Glow ? 1.0f : 0.0f});
    for (const CarStroke& stroke : strokes)
        if (kind != CarPictureKind::Glow || stroke.glows) painter.Draw(stroke, kind);
    return painter.Finish();
}

}  // namespace cars
