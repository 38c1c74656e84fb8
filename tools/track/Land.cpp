/*
 * Shapes the country around a track and builds its meshes: ground, water, and scenery of trees and
 * houses. Heights come from two sources, wild land made of noise and the nearest road, which
 * HeightNear blends by the distance from the road. Ground and Scenery both use this blend, so
 * houses and trees follow the surface that the mesh is sampled from. Noise and Hash depend on
 * nothing but position and seed, so the same roads and plan give the same land. Land holds
 * references to both, which must outlive it.
 */
#include "tools/track/Land.h"

#include "engine/base/Random.h"

namespace track {

using namespace engine;

namespace {

// Halving 3200 gives 1600, 800, 400, 200 and 100. A piece of 200 m is still above the limit of
// 128, so the finest pieces are 100 m wide.
constexpr float worldSize = 3200, smallestPiece = 128;  ///< m

// It clamps first, so callers can pass any ramp as (value - start) / width and get 0 before it and
// 1 after it.
float Soft(float t) {
    t = Clamp01(t);
    return t * t * (3 - 2 * t);
}

// Unsigned arithmetic wraps, so negative coordinates work too. The result includes both 0 and 1,
// which matters to code that turns it into an index.
float Hash(int x, int z, int seed) {
    uint32_t h = uint32_t(x) * 374761393u + uint32_t(z) * 668265263u + uint32_t(seed) * 2246822519u;
    h = (h ^ (h >> 13)) * 1274126177u;
    return float((h ^ (h >> 16)) & 0xFFFFFF) / 16777215.0f;
}
/// 0 .. 1, with features of the size 1.
float Noise(float x, float z, int seed) {
    // A plain cast would round toward zero and mix up the cells on both sides of it. With floor, x
    // = -0.3 lies in cell -1 at the fraction 0.7.
    float fx = std::floor(x), fz = std::floor(z);
    int ix = int(fx), iz = int(fz);
    float u = Soft(x - fx), v = Soft(z - fz);
    auto corner = [&](int dx, int dz) { return Hash(ix + dx, iz + dz, seed); };
    return engine::Lerp(engine::Lerp(corner(0, 0), corner(1, 0), u), engine::Lerp(corner(0, 1), corner(1, 1), u), v);
}

}  // namespace

// The angle counts from the z axis toward x: at 90 degrees this is x - seaFrom. The noise shifts
// the shore by up to 45 m either way.
float Land::BeyondShore(float x, float z) const {
    float angle = plan.seaToward * degreesToRadians;
    return x * std::sin(angle) + z * std::cos(angle) - plan.seaFrom +
           (Noise(x / 130, z / 130, plan.seed + 4) - 0.5f) * 90;
}

float Land::Wild(float x, float z) const {
    float rolling = Noise(x / 190, z / 190, plan.seed) * 0.7f + Noise(x / 70, z / 70, plan.seed + 1) * 0.3f;
    float height = rolling * plan.hills - 1.5f;
    float fromMiddle = std::hypot(x, z);
    float ridge = 1 - std::fabs(Noise(x / 330, z / 330, plan.seed + 2) * 2 - 1);
    float peaks = (0.25f + 0.75f * ridge * ridge) * (0.75f + 0.5f * Noise(x / 90, z / 90, plan.seed + 3));
    // Mountains start 540 m from the middle and reach their full height at 1000 m, so the land
    // inside has hills only.
    float range = Soft((fromMiddle - 540) / 460);

    float out = BeyondShore(x, z);
    float sea = Soft(out / 110);
    // Beyond the water another shore closes the view.
    float farShore = Soft((out - 620) / 250) * Soft((fromMiddle - 950) / 250);
    // Mountains fade out from 260 m before the shore to 40 m beyond it, and return at 0.7 of their
    // height on the far shore.
    height += plan.mountains * peaks * range * std::max(1 - Soft((out + 260) / 300), farShore * 0.7f);
    // The sea comes last because it has to pull down what hills and mountains raised: 110 m out
    // the ground lies 9 m under the water, until the far shore cancels that.
    return engine::Lerp(height, plan.water - 9, sea * (1 - farShore));
}

Land::Spot Land::SpotAt(float x, float z) const {
    Roads::Near near = roads.NearestTo({x, 0, z});
    Vector3 forward = roads.All()[near.road].line.At(near.station).forward;
    return {near.outside, near.height, std::atan2(forward.x, forward.z) * radiansToDegrees};
}

/// Just below the road beside it, and slowly up or down to where the land wants to be.
float Land::HeightNear(const Spot& spot, float wild) const {
    // Up to 9 m outside the road the land stays 1.7 m below it; from 69 m on it is wild. At 39 m,
    // a road at 10 m and wild land at 30 m give (8.3 + 30) / 2 = 19.15 m.
    float away = Soft((spot.outside - 9) / 60);
    return engine::Lerp(spot.roadHeight - 1.7f, wild, away);
}

float Land::HeightAt(float x, float z) const { return HeightNear(SpotAt(x, z), Wild(x, z)); }

Color Land::ColorOf(Vector3 center, Vector3 normal) const {
    float patch = Noise(center.x / 45, center.z / 45, plan.seed + 7),
          speck = Hash(int(center.x), int(center.z), plan.seed);
    Color meadow = engine::Lerp(Color{0.47f, 0.64f, 0.29f, 1}, Color{0.63f, 0.71f, 0.34f, 1}, patch);
    Color color = engine::Lerp(meadow, Color{0.38f, 0.55f, 0.28f, 1}, speck * 0.35f);
    float aboveWater = center.y - plan.water;
    // Each layer covers those before it, so the order counts: sand up to 1.4 m above the water and
    // gone at 3 m, then rock, then snow over the rock.
    if (HasWater()) color = engine::Lerp(Color{0.93f, 0.84f, 0.62f, 1}, color, Soft((aboveWater - 1.4f) / 1.6f));
    float steep = Soft((0.80f - normal.y) / 0.14f), high = Soft((center.y - 48 - patch * 18) / 22);
    color = engine::Lerp(color, Color{0.60f, 0.56f, 0.53f, 1}, std::max(steep, high * 0.85f));
    float snow = Soft((center.y - 92 - patch * 22) / 16);
    return engine::Lerp(color, Color{0.97f, 0.98f, 1, 1}, snow);
}

// Measured on the map from the square whose low corner is x, z; a road point inside it gives 0.
// Only every sixth frame is tested, so the true distance can be a little smaller.
float Land::DistanceToRoad(float x, float z, float size) const {
    float least = 1e9f;
    for (const Road& road : roads.All())
        for (size_t i = 0; i < road.line.Frames().size(); i += 6) {
            Vector3 p = road.line.Frames()[i].position;
            float dx = std::max({x - p.x, p.x - x - size, 0.0f}), dz = std::max({z - p.z, p.z - z - size, 0.0f});
            least = std::min(least, dx * dx + dz * dz);
        }
    return std::sqrt(least);
}

std::vector<Shape> Land::Ground() const {
    std::vector<Shape> pieces;
    AddGround(pieces, -worldSize / 2, -worldSize / 2, worldSize);
    return pieces;
}

void Land::AddGround(std::vector<Shape>& pieces, float x, float z, float size) const {
    // A piece of 400 m is split if a road point lies within 100 m of it, one of 200 m within 50 m.
    // The four quarters replace it.
    if (size > smallestPiece && DistanceToRoad(x, z, size) < size * 0.25f) {
        for (float dx : {0.0f, size / 2})
            for (float dz : {0.0f, size / 2}) AddGround(pieces, x + dx, z + dz, size / 2);
        return;
    }
    Shape piece;
    int cells = size <= smallestPiece ? 12 : 8;
    float cell = size / float(cells);
    std::vector<Vector3> corners;
    std::vector<bool> isCovered;
    for (int j = 0; j <= cells; ++j)
        for (int i = 0; i <= cells; ++i) {
            float px = x + cell * float(i), pz = z + cell * float(j);
            Spot spot = SpotAt(px, pz);
            corners.push_back({px, HeightNear(spot, Wild(px, pz)), pz});
            // The margin of 1 m lets the ground run on under the road's edge, so no gap opens
            // beside it.
            isCovered.push_back(spot.outside < -1);
        }
    bool isSunk = HasWater();
    auto face = [&](int a, int b, int c) {
        if (isCovered[a] && isCovered[b] && isCovered[c]) return;  // the road lies over it
        Vector3 center = (corners[a] + corners[b] + corners[c]) / 3;
        // The highest corner decides, so a face that crosses the surface of the water stays.
        if (isSunk && std::max({corners[a].y, corners[b].y, corners[c].y}) < plan.water - 0.5f) return;
        Vector3 normal = Cross(corners[b] - corners[a], corners[c] - corners[a]).Normalized();
        piece.Triangle(corners[a], corners[b], corners[c], ColorOf(center, normal));
    };
    int row = cells + 1;
    for (int j = 0; j < cells; ++j)
        for (int i = 0; i < cells; ++i) {
            // b is the next corner along z and d the next along x. This order turns the normals
            // upward, as ColorOf needs to tell slopes from level ground, and the diagonal
            // alternates like a chessboard.
            int a = j * row + i, b = a + row, c = b + 1, d = a + 1;
            if ((i + j) % 2) face(a, b, c), face(a, c, d);
            else face(a, b, d), face(b, c, d);
        }
    // Pieces of another size have other heights along the border: a skirt closes the cracks.
    Vector3 down{0, -size * 0.03f - 1, 0};
    // Hangs 4 m down from a piece of 100 m and 7 m from one of 200 m. It takes the colour of level
    // ground, so it does not show as a strip of rock.
    auto skirt = [&](int a, int b) {
        if (isSunk && std::max(corners[a].y, corners[b].y) < plan.water - 0.5f) return;
        if (isCovered[a] || isCovered[b]) return;
        piece.Quad(corners[a] + down, corners[a], corners[b], corners[b] + down,
                   ColorOf((corners[a] + corners[b]) / 2, Vector3::Up()));
    };
    // The order of the two corners decides which way a skirt faces: opposite borders run in
    // opposite directions, so all four face outward.
    for (int i = 0; i < cells; ++i) {
        skirt(i, i + 1);
        skirt(cells * row + i + 1, cells * row + i);
        skirt((i + 1) * row, i * row);
        skirt(i * row + cells, (i + 1) * row + cells);
    }
    if (!piece.IsEmpty()) pieces.push_back(std::move(piece));
}

Shape Land::Water() const {
    Shape water;
    constexpr int cells = 16;
    float cell = worldSize / cells;
    for (int i = 0; i < cells; ++i)
        for (int j = 0; j < cells; ++j) {
            float x = -worldSize / 2 + cell * float(i), z = -worldSize / 2 + cell * float(j);
            float y = plan.water;
            water.Quad({{x, y, z}, {x, y, z + cell}, {x + cell, y, z + cell}, {x + cell, y, z}},
                       {{0, 1, 0}, {0, 1, 0}, {0, 1, 0}, {0, 1, 0}}, {}, {1, 1, 1, 1});
        }
    return water;
}

// Scenery asks for its models by these names and skips one that `models` lacks without an error,
// so a new name belongs in both places.
const std::vector<std::string>& Land::ModelNames() {
    static const std::vector<std::string> names{"Pine",    "Oak",     "BigOak",  "Birch",  "Bush",
                                                "FarTree", "House01", "House02", "House03"};
    return names;
}

std::vector<Shape> Land::Scenery(const std::map<std::string, Shape>& models, const std::vector<Vector3>& taken) const {
    std::map<std::pair<int, int>, Shape> cells;
    std::vector<Vector3> houses;
    // The y of a place is its radius, not a height: a house stored with 8 keeps a tree of radius 1
    // away for 9 m.
    auto isFree = [&](const std::vector<Vector3>& places, float x, float z, float radius) {
        return std::none_of(places.begin(), places.end(),
                            [&](Vector3 p) { return std::hypot(p.x - x, p.z - z) < p.y + radius; });
    };
    auto put = [&](const std::string& name, Vector3 at, float turn, float scale, Color tint) {
        auto model = models.find(name);
        if (model == models.end()) return;
        auto cell = std::pair{int(std::floor(at.x / 170)), int(std::floor(at.z / 170))};
        cells[cell].Add(model->second, Matrix4::Pose(at, Quaternion::Euler(0, turn, 0), Vector3::One() * scale), tint);
    };
    auto slopeAt = [&](float x, float z) {
        return std::fabs(HeightAt(x + 4, z) - HeightAt(x - 4, z)) + std::fabs(HeightAt(x, z + 4) - HeightAt(x, z - 4));
    };
    float reach = 780;
    // Moves each grid point by up to 0.4 of a step, so that no rows show. It uses four seeds from
    // `seed` on, so the passes keep their first seeds at least 4 apart.
    auto walk = [&](float step, int seed, auto&& visit) {
        for (float x = -reach; x < reach; x += step)
            for (float z = -reach; z < reach; z += step) {
                int i = int(x / step), j = int(z / step);
                visit(x + (Hash(i, j, seed) - 0.5f) * step * 0.8f, z + (Hash(i, j, seed + 1) - 0.5f) * step * 0.8f,
                      Hash(i, j, seed + 2), Hash(i, j, seed + 3));
            }
    };
    // Villages first: houses look at the road.
    if (plan.houses > 0)
        walk(24, plan.seed + 20, [&](float x, float z, float draw, float kind) {
            // With plan.houses at 1 the noise must reach 0.52; a higher value lowers this bar and
            // the villages grow.
            if (Noise(x / 150, z / 150, plan.seed + 21) < 0.72f - 0.2f * plan.houses || draw > 0.8f) return;
            Spot spot = SpotAt(x, z);
            if (spot.outside < 16 || spot.outside > 95 || !isFree(taken, x, z, 9)) return;
            float y = HeightNear(spot, Wild(x, z));
            if (y < plan.water + 2 || slopeAt(x, z) > 3.5f) return;
            const char* names[] = {"House01", "House02", "House03"};
            float light = 0.94f + 0.1f * draw;
            // The factor 2.99 keeps the index at 2 even when kind is 1. Quarter turns from the
            // road's heading keep the walls square to it.
            put(names[int(kind * 2.99f)], {x, y - 0.4f, z}, spot.heading + 90 + std::floor(draw * 4) * 90,
                0.95f + kind * 0.2f, {light, light, light, 1});
            houses.push_back({x, 8, z});
        });
    walk(8.5f, plan.seed + 30, [&](float x, float z, float draw, float kind) {
        float wood = Noise(x / 85, z / 85, plan.seed + 31);
        // The last term lets single trees stand outside the woods. With plan.trees at 1 and wood
        // at 0.56, a tree stands if draw is at most 0.5 * 0.85 + 0.035 = 0.46.
        if (draw > Soft((wood - 0.36f) / 0.4f) * 0.85f * plan.trees + 0.035f) return;
        if (BeyondShore(x, z) > -45 && draw > 0.02f) return;  // the view over the water stays open
        Spot spot = SpotAt(x, z);
        if (spot.outside < 5.5f || spot.outside > 75) return;
        if (!isFree(taken, x, z, 1.5f) || !isFree(houses, x, z, 1)) return;
        float y = HeightNear(spot, Wild(x, z));
        if (y < plan.water + 1.8f || y > 70) return;
        // Height favours pines: at 30 m a noise above 0.25 is enough, at 0 m it takes 0.55.
        bool isPineWood = Noise(x / 160, z / 160, plan.seed + 32) + y * 0.01f > 0.55f;
        const char* name = kind > 0.9f    ? "Bush"
                           : isPineWood   ? "Pine"
                           : kind > 0.7f  ? "Birch"
                           : kind > 0.45f ? "BigOak"
                                          : "Oak";
        float light = 0.84f + 0.3f * Hash(int(x * 7), int(z * 7), plan.seed);
        put(name, {x, y - 0.25f, z}, kind * 360, 0.8f + 0.55f * Hash(int(x * 3), int(z * 3), plan.seed),
            {light * 1.03f, light, light * 0.92f, 1});
    });
    // Woods on the slopes farther away: a few faces each.
    walk(19, plan.seed + 40, [&](float x, float z, float draw, float kind) {
        float wood = Noise(x / 140, z / 140, plan.seed + 41);
        if (draw > Soft((wood - 0.42f) / 0.3f) * plan.trees) return;
        Spot spot = SpotAt(x, z);
        // Starts at 75 m, where the pass before it ends, so the two kinds of wood do not mix.
        if (spot.outside < 75 || spot.outside > 420) return;
        float y = HeightNear(spot, Wild(x, z));
        if (y < plan.water + 2.5f || y > 62) return;
        float light = 0.8f + 0.3f * kind;
        put("FarTree", {x, y - 1, z}, kind * 360, 0.9f + 0.7f * kind, {light, light, light * 0.95f, 1});
    });
    std::vector<Shape> pieces;
    for (auto& [cell, shape] : cells) pieces.push_back(std::move(shape));
    return pieces;
}

}  // namespace track
