// The cabin, and everything that is put on the body.
#include <cmath>

#include "tools/pack/cars/CarBuilder.h"

using namespace engine;

namespace cars {

namespace {

/// From [forward, outward, upward].
Vector3 Turned(Vector3 p) { return {p.y, p.z, p.x}; }

// One description serves both seats: at.x is 0.36 and a CarDetail is mirrored by default, so
// AddDetail puts a second copy at -0.36. Heights are shares of the way up the middle post: with
// its ends at 0.9 and 1.3 m the backrest is centred at 0.964 m and the headrest at 1.148 m. The
// headrest reuses the backrest's tilt, taper and colour.
void AddSeats(CarTriangles& to, const CarShape& shape) {
    float waist = shape.posts[shape.posts.size() / 2].base.z, roof = shape.posts[shape.posts.size() / 2].top.z;
    float middle = (shape.posts.front().top.x + shape.posts.back().top.x) / 2 - 0.05f;
    CarDetail seat;
    seat.color = {0.10f, 0.10f, 0.12f, 1};
    seat.gloss = 0.1f;
    seat.at = {0.36f, Lerp(waist, roof, 0.16f), middle - 0.22f};
    seat.size = {0.46f, 0.36f, 0.14f};
    seat.taper = {0.7f, 0.8f};
    seat.rotation = {-12, 0, 0};
    AddDetail(to, seat, CarPiece::Trim);
    seat.at = {0.36f, Lerp(waist, roof, 0.62f), middle - 0.28f};
    seat.size = {0.24f, 0.15f, 0.09f};
    AddDetail(to, seat, CarPiece::Trim);
}

// Stacks rings of corners from bottom to top, joins neighbouring rings with quads and closes both
// ends with fans. `place` already lies on the right side of the car; `side` only flips the turns
// about y and z, which makes the second copy a mirror image.
void AddBox(CarTriangles& to, const CarDetail& detail, Vector3 place, float side) {
    Quaternion turn = Quaternion::Euler(detail.rotation.x, detail.rotation.y * side, detail.rotation.z * side);
    Vector3 half = detail.size / 2;
    // Held below half of the smallest dimension so that the rings keep their order: a box 0.1 high
    // with a bevel of 0.06 gets 0.045.
    float bevel = std::min({detail.bevel, half.x * 0.9f, half.y * 0.9f, half.z * 0.9f});
    // rings from bottom to top: with a bevel two more, and cut corners
    struct Ring {
        float y, inset;
    };
    std::vector<Ring> rings =
        bevel > 0 ? std::vector<Ring>{{-half.y, bevel}, {-half.y + bevel, 0}, {half.y - bevel, 0}, {half.y, bevel}}
                  : std::vector<Ring>{{-half.y, 0}, {half.y, 0}};
    std::vector<std::vector<Vector3>> around;
    for (Ring ring : rings) {
        // Runs from 0 at the bottom to 1 at the top, so the taper is complete only there: a half
        // width of 0.23 with taper.x 0.7 ends at 0.161. The height is the divisor and must not be
        // zero.
        float t = (ring.y + half.y) / (2 * half.y);
        float x = half.x * Lerp(1, detail.taper.x, t) - ring.inset,
              z = half.z * Lerp(1, detail.taper.y, t) - ring.inset;
        // Limited again per ring, because taper and inset may have made it narrow; the cut corners
        // of one edge would otherwise cross.
        float cut = std::min({bevel, x * 0.8f, z * 0.8f});
        std::vector<Vector2> corners =
            bevel > 0 ? std::vector<Vector2>{{-x + cut, z}, {x - cut, z},   {x, z - cut},   {x, -z + cut},
                                             {x - cut, -z}, {-x + cut, -z}, {-x, -z + cut}, {-x, z - cut}}
                      : std::vector<Vector2>{{-x, z}, {x, z}, {x, -z}, {-x, -z}};
        around.emplace_back();
        for (Vector2 corner : corners) around.back().push_back(place + turn * Vector3{corner.x, ring.y, corner.y});
    }
    size_t count = around[0].size();
    for (size_t r = 0; r + 1 < around.size(); ++r)
        for (size_t i = 0; i < count; ++i) {
            size_t next = (i + 1) % count;
            to.AddQuad(around[r][i], around[r][next], around[r + 1][next], around[r + 1][i]);
        }
    // The bottom fan takes its corners in the opposite order, so that it faces down while the top
    // one faces up.
    for (size_t i = 1; i + 1 < count; ++i) {
        to.Add(around.back()[0], around.back()[i], around.back()[i + 1]);
        to.Add(around[0][0], around[0][i + 1], around[0][i]);
    }
}

/// Along z; `bevel` is the thickness of an open pipe.
void AddTube(CarTriangles& to, const CarDetail& detail, Vector3 place, float side) {
    Quaternion turn = Quaternion::Euler(detail.rotation.x, detail.rotation.y * side, detail.rotation.z * side);
    constexpr int sides = 10;
    auto ring = [&](int i, float scale, float z) {
        float angle = 2 * pi * float(i) / sides;
        return place + turn * Vector3{std::cos(angle) * detail.size.x / 2 * scale,
                                      std::sin(angle) * detail.size.y / 2 * scale, z};
    };
    // Share of the outer radius that is hollow: size.x 0.08 with a wall of 0.01 gives 0.75.
    // Without a bevel it is 0, the rim quads shrink to a closed disc at the rear, and the front
    // end gets a disc too.
    float inner = detail.bevel > 0 ? 1 - 2 * detail.bevel / detail.size.x : 0, half = detail.size.z / 2;
    for (int i = 0; i < sides; ++i) {
        to.AddQuad(ring(i, 1, half), ring(i, 1, -half), ring(i + 1, 1, -half), ring(i + 1, 1, half));
        to.AddQuad(ring(i + 1, 1, -half), ring(i, 1, -half), ring(i, inner, -half), ring(i + 1, inner, -half));
        if (inner > 0)
            to.AddQuad(ring(i + 1, inner, -half), ring(i, inner, -half), ring(i, inner * 0.9f, half * 0.5f),
                       ring(i + 1, inner * 0.9f, half * 0.5f));
        else to.Add(ring(i, 1, half), ring(i + 1, 1, half), place + turn * Vector3{0, 0, half});
    }
    if (inner <= 0) return;
    Color32 outside = to.tint;
    // A nearly black disc closes the bore three quarters of the way in from the rear end. The old
    // tint has to come back afterwards, since AddDetail sets it once for both copies and the
    // mirrored pipe would turn black.
    to.tint = {8, 8, 9, 0};
    for (int i = 1; i + 1 < sides; ++i)
        to.Add(ring(0, inner * 0.9f, half * 0.5f), ring(i + 1, inner * 0.9f, half * 0.5f),
               ring(i, inner * 0.9f, half * 0.5f));
    to.tint = outside;
}

/// `points` [forward, up] around the profile, clockwise seen from the left; `size.x` is its width across the car.
void AddPlate(CarTriangles& to, const CarDetail& detail, Vector3 place, float side) {
    Quaternion turn = Quaternion::Euler(detail.rotation.x, detail.rotation.y * side, detail.rotation.z * side);
    auto at = [&](size_t i, float x) {
        Vector2 p = detail.points[i % detail.points.size()];
        // The face that looks away from the car's middle keeps its full size, the other one is
        // scaled by taper.x towards the profile's origin. Multiplying by `side` keeps this true
        // for the mirrored copy.
        float shrink = x * side > 0 ? 1 : detail.taper.x;
        return place + turn * Vector3{x, p.y * shrink, p.x * shrink};
    };
    float half = detail.size.x / 2;
    size_t count = detail.points.size();
    for (size_t i = 0; i < count; ++i) to.AddQuad(at(i, -half), at(i, half), at(i + 1, half), at(i + 1, -half));
    // Both faces are fans from point 0, so each point of the profile must be in plain view of the
    // first one. With no points nothing is added.
    for (size_t i = 1; i + 1 < count; ++i) {
        to.Add(at(0, half), at(i + 1, half), at(i, half));
        to.Add(at(0, -half), at(i, -half), at(i + 1, -half));
    }
}

}  // namespace

// Sets piece, tint and smoothing on `to` and leaves them so; whoever adds triangles next has to
// set their own. A shape name other than "tube" or "plate" gives a box.
void AddDetail(CarTriangles& to, const CarDetail& detail, CarPiece piece) {
    to.piece = piece;
    Color32 color = detail.color;
    // Alpha carries the gloss, 0.5 becoming 127, and the alpha of the described colour is dropped.
    // A painted part uses neither its colour nor its gloss.
    color.a = uint8_t(Clamp01(detail.gloss) * 255);
    to.tint = detail.isPainted ? Color32() : color;
    for (float side : {1.0f, -1.0f}) {
        // A part exactly on the middle is built once, or its copy would lie in the same place.
        if (side < 0 && (!detail.isMirrored || detail.at.x == 0)) break;
        to.smoothing = 100 + int(to.all.size());  // each one for itself
        Vector3 place{detail.at.x * side, detail.at.y, detail.at.z};
        if (detail.shape == "tube") AddTube(to, detail, place, side);
        else if (detail.shape == "plate") AddPlate(to, detail, place, side);
        else AddBox(to, detail, place, side);
    }
}

void AddCabin(CarTriangles& to, const CarShape& shape, CarDetailLevel level) {
    // The bulge needs rows between base and top to show, so the single row of the far model leaves
    // the windows flat.
    int rows = level == CarDetailLevel::Far ? 1 : level == CarDetailLevel::Race ? 2 : 4;
    const std::vector<CarPost>& posts = shape.posts;
    auto point = [&](size_t i, int row) {
        float t = float(row) / float(rows);
        Vector3 base = Turned(posts[i].base), top = Turned(posts[i].top), p = Lerp(base, top, t);
        Vector3 middle{0, 0, (posts.front().base.x + posts.back().base.x) / 2};
        Vector3 outward = p - middle;
        outward.y = 0;
        // The parabola is 0 at both ends and 1 halfway, which keeps the panes joined to body and
        // roof. With a bulge of 0.02, a quarter of the way up moves out by 0.015. The push is
        // level, away from the middle of the cabin.
        return p + outward.Normalized() * (shape.windowBulge * 4 * t * (1 - t));
    };
    for (size_t i = 0; i + 1 < posts.size(); ++i) {
        const std::string& pane = posts[i].pane;
        // A post's pane reaches to the next post, so that of the last post is not used. Any name
        // besides "glass" and "trim" counts as body.
        to.piece = pane == "glass" ? CarPiece::Glass : pane == "trim" ? CarPiece::Trim : CarPiece::Body;
        to.tint = pane == "trim" ? Color32{10, 10, 12, 200} : Color32();
        to.smoothing = pane == "glass" ? 5 : pane == "trim" ? 6 : 0;
        for (int row = 0; row < rows; ++row)
            to.AddBothSides(point(i, row), point(i + 1, row), point(i + 1, row + 1), point(i, row + 1));
    }

    // the roof, and its dark lining
    float front = posts.front().top.x, rear = posts.back().top.x;
    auto roof = [&](size_t i, float share) {
        Vector3 edge = Turned(posts[i].top);
        float along =
            2 * (front - edge.z) / (front - rear) - 1;  // -1 at the windscreen, 1 at the rear window: flat there
        // `share` is 1 at the roof's edge and 0 on the centre line. Halfway along, a crown of 0.03
        // lifts share 0.6 by 0.0192 and the centre by the full 0.03, while the edge stays on the
        // posts.
        return Vector3{edge.x * share, edge.y + shape.roofCrown * (1 - share * share) * (1 - along * along), edge.z};
    };
    for (size_t i = 0; i + 1 < posts.size(); ++i)
        for (auto [outer, inner] : {std::pair{1.0f, 0.6f}, std::pair{0.6f, 0.0f}}) {
            Vector3 a = roof(i, outer), b = roof(i + 1, outer), c = roof(i + 1, inner), d = roof(i, inner);
            to.piece = CarPiece::Body, to.tint = {}, to.smoothing = 0;
            to.AddBothSides(a, b, c, d);
            if (level == CarDetailLevel::Far) continue;
            // The lining hangs 3 cm below the roof and takes the corners in reverse, so that it
            // faces down into the cabin.
            Vector3 down{0, -0.03f, 0};
            to.piece = CarPiece::Trim, to.tint = {20, 20, 23, 0}, to.smoothing = 7;
            to.AddBothSides(d + down, c + down, b + down, a + down);
        }
    // what one sees through the windows
    to.piece = CarPiece::Trim, to.tint = {14, 14, 16, 0}, to.smoothing = 8;
    // A dark floor at the height of the post bases, 1.5 cm lower, reaches from each pane to the
    // centre line.
    for (size_t i = 0; i + 1 < posts.size(); ++i) {
        Vector3 a = Turned(posts[i].base), b = Turned(posts[i + 1].base), down{0, 0.015f, 0};
        to.AddBothSides(a - down, b - down, {0, b.y - down.y, b.z}, {0, a.y - down.y, a.z});
    }
    if (level != CarDetailLevel::Far) AddSeats(to, shape);
}

CarTriangles BuildWheel(const CarShape& shape, const CarRim& rim, CarDetailLevel level) {
    CarTriangles wheel;
    wheel.piece = CarPiece::Wheel;
    const CarWheelShape& size = shape.wheel;
    int sides = level == CarDetailLevel::Far ? 10 : level == CarDetailLevel::Race ? 16 : 32;
    // x = 0 is the wheel's place at `track`, not its outer face. With the defaults the face lies
    // at -0.08 and the inner side at 0.15.
    float face = size.track - size.face;  // the outer side looks to the left, along -x
    float rimRadius = size.radius * rim.size;
    auto at = [](float x, float radius, float turn) {
        return Vector3{x, std::cos(turn * 2 * pi) * radius, std::sin(turn * 2 * pi) * radius};
    };
    // Turns the profile edge from `from` to `to`, each [x, radius], about the axle. The direction
    // decides which way the surface faces, so edges run from the hub outwards and over the tread.
    auto lathe = [&](Vector2 from, Vector2 to, Color color, float gloss, int smoothing) {
        wheel.tint = color;
        wheel.tint.a = uint8_t(gloss * 255);
        wheel.smoothing = smoothing;
        for (int i = 0; i < sides; ++i) {
            float a = float(i) / float(sides), b = float(i + 1) / float(sides);
            wheel.AddQuad(at(from.x, from.y, a), at(from.x, from.y, b), at(to.x, to.y, b), at(to.x, to.y, a));
        }
    };
    const Color rubber{0.055f, 0.055f, 0.06f, 1}, dark{0.03f, 0.03f, 0.035f, 1}, disc{0.30f, 0.30f, 0.32f, 1};
    float right = face + size.width;
    // from the hub outwards and round the tread to the inner side
    lathe({face + 0.085f, 0}, {face + 0.085f, rimRadius * 0.72f}, disc, 0.5f, 1);
    lathe({face + 0.09f, rimRadius * 0.72f}, {face + 0.075f, rimRadius - 0.012f}, dark, 0.1f, 2);
    lathe({face + 0.075f, rimRadius - 0.012f}, {face + 0.012f, rimRadius - 0.006f}, rim.lip, 0.8f, 3);
    if (level == CarDetailLevel::Garage)
        lathe({face + 0.012f, rimRadius - 0.006f}, {face + 0.012f, rimRadius + 0.006f}, rim.lip, 0.8f, 4);
    // The sidewall is furthest out midway between rim and tread, and falls back 12 mm at the rim
    // and 30 mm at the shoulder. One smoothing number joins the three rubber bands.
    lathe({face + 0.012f, rimRadius + 0.006f}, {face, (rimRadius + size.radius) / 2}, rubber, 0.12f, 5);
    lathe({face, (rimRadius + size.radius) / 2}, {face + 0.03f, size.radius}, rubber, 0.12f, 5);
    lathe({face + 0.03f, size.radius}, {right, size.radius}, rubber, 0.12f, 5);
    if (level == CarDetailLevel::Garage) lathe({right, size.radius}, {right, rimRadius * 0.5f}, dark, 0.1f, 6);

    wheel.tint = rim.color;
    wheel.tint.a = 205;
    for (int i = 0; i < rim.spokes; ++i) {
        int halves = rim.gap > 0 && level != CarDetailLevel::Far ? 2 : 1;
        for (int half = 0; half < halves; ++half) {
            float angle = float(i) / float(rim.spokes) * 2 * pi, width = rim.spokeWidth / float(halves);
            float shift = halves == 2 ? (half ? 1.0f : -1.0f) : 0;
            Vector3 out{0, std::cos(angle), std::sin(angle)}, across{0, -std::sin(angle), std::cos(angle)};
            float hub = 0.035f, end = rimRadius - 0.008f;
            auto corner = [&](float radius, float side, float depth) {
                float t = (radius - hub) / (end - hub);
                // The halves of a double spoke touch at the hub and part towards the rim. A width
                // of 0.06 and a gap of 0.02 give halves 0.03 wide, centred 0.015 off the spoke's
                // axis at the hub and 0.025 at the rim.
                float reach = width * Lerp(1, rim.flare, t) / 2, middle = shift * (width / 2 + rim.gap * t / 2);
                return out * radius + across * (middle + side * reach) +
                       Vector3{face + 0.012f + rim.dish * (1 - t) + depth, 0, 0};
            };
            // Two numbers are kept for each spoke, so that halves never share one, and they start
            // above those of the bands and the cap.
            wheel.smoothing = 20 + i * 2 + half;
            Vector3 a = corner(hub, -1, 0), b = corner(hub, 1, 0), c = corner(end, 1, 0), d = corner(end, -1, 0);
            wheel.AddQuad(a, b, c, d);
            if (level == CarDetailLevel::Far) continue;
            wheel.AddQuad(b, corner(hub, 1, 0.03f), corner(end, 1, 0.03f), c);
            wheel.AddQuad(d, corner(end, -1, 0.03f), corner(hub, -1, 0.03f), a);
        }
    }
    wheel.smoothing = 10;
    // The cap is a shallow cone whose edge lies 4 mm in front of the spokes' inner ends; its
    // radius of 0.05 hides their start at 0.035.
    float cap = 0.05f, front = face + 0.008f + rim.dish;
    for (int i = 0; i < 8; ++i) {
        float a = float(i) / 8, b = float(i + 1) / 8;
        wheel.Add(at(front - 0.008f, 0, 0), at(front, cap, b), at(front, cap, a));
    }
    wheel.Smooth(40);
    return wheel;
}

}  // namespace cars
