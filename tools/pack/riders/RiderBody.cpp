#include <cmath>

#include "tools/pack/riders/RiderBuilder.h"

using namespace engine;

namespace riders {

namespace {

constexpr float bodyCrease = 60;
constexpr View frontView{{1, 0, 0}, {0, 0, 1}}, backView{{1, 0, 0}, {0, 0, -1}}, sideView{{0, 0, 1}, {1, 0, 0}};

Color Glossy(Color color, float gloss) { return {color.r, color.g, color.b, gloss}; }
Color Darker(Color color, float by = 0.75f) { return {color.r * by, color.g * by, color.b * by, color.a}; }

struct Leg {
    Vector3 hip, knee, ankle;
};
Leg StandingLeg(const RiderShape& shape, bool isLeft) {
    const RiderFoot& foot = isLeft ? shape.leftFoot : shape.rightFoot;
    float side = isLeft ? -1 : 1;
    constexpr float thigh = 0.417f, shin = 0.401f;
    Leg leg;
    leg.hip = {side * shape.build.hips * 0.52f + shape.hipShift, 0.9f + side * shape.hipShift * 0.6f, -0.005f};
    leg.ankle = {side * foot.at.x, 0.085f, foot.at.y};
    Vector3 way = leg.ankle - leg.hip;
    float length = std::min(way.Length(), thigh + shin - 0.001f);
    float along = (thigh * thigh + length * length - shin * shin) / (2 * length);
    Vector3 toes = Quaternion::Euler(0, side * foot.turn, 0) * Vector3::Forward();
    Vector3 ahead = ProjectOnPlane(toes, way.Normalized()).Normalized();
    leg.knee = leg.hip + way.Normalized() * along + ahead * std::sqrt(std::max(0.0f, thigh * thigh - along * along));
    return leg;
}

/// On legs, strokes are measured from the middle of the leg, and bend with it.
std::vector<Vector2> AlongLeg(const std::vector<Vector2>& points, const Leg& leg, float side, bool isSide) {
    std::vector<Vector2> bent;
    auto add = [&](Vector2 point) {
        const Vector3 &above = point.y > leg.knee.y ? leg.hip : leg.knee,
                      &below = point.y > leg.knee.y ? leg.knee : leg.ankle;
        Vector3 middle = below + (above - below) * ((point.y - below.y) / (above.y - below.y));
        bent.push_back({isSide ? middle.z + point.x : middle.x + side * point.x, point.y});
    };
    for (size_t i = 0; i < points.size(); ++i) {
        if (i > 0) {
            Vector2 a = points[i - 1], b = points[i];
            if ((a.y - leg.knee.y) * (b.y - leg.knee.y) < 0) add(a + (b - a) * ((leg.knee.y - a.y) / (b.y - a.y)));
        }
        add(points[i]);
    }
    return bent;
}

void DrawStrokes(Surface& on, const RiderShape& shape, const RiderClothes& clothes, const std::string& part) {
    for (const RiderStroke& stroke : clothes.strokes) {
        if (stroke.on != part) continue;
        bool isSide = stroke.view == "side", isArm = part != "chest" && part != "legs";
        for (float side : {1.0f, -1.0f}) {
            if (side < 0 && (isArm || !stroke.isMirrored)) break;
            View view = isSide ? sideView : stroke.view == "back" ? backView : frontView;
            if (isSide) view.from.x = side;
            if (isSide || part == "legs") view.beyond = isArm ? 0 : side * 0.03f;
            std::vector<Vector2> points = stroke.points;
            if (part == "legs") points = AlongLeg(points, StandingLeg(shape, side < 0), side, isSide);
            else if (!isSide)
                for (Vector2& point : points) point.x = point.x * side + (part == "chest" ? shape.hipShift : 0);
            Color color = Glossy(stroke.color, stroke.gloss);
            if (stroke.width > 0) on.DrawLine(points, {stroke.width}, color, view);
            else on.Draw(points, color, view);
        }
    }
}

void AddShoe(Surface& to, const RiderClothes& clothes, Vector3 ankle, Vector3 toes) {
    struct Slice {
        float z, side, height;
    };
    constexpr Slice slices[] = {{-0.066f, 0.022f, 0.055f}, {-0.05f, 0.034f, 0.085f}, {-0.01f, 0.038f, 0.1f},
                                {0.035f, 0.039f, 0.094f},  {0.08f, 0.042f, 0.072f},  {0.125f, 0.046f, 0.056f},
                                {0.165f, 0.042f, 0.048f},  {0.19f, 0.026f, 0.036f}};
    constexpr float sole = 0.026f;
    std::vector<Ring> upper, lower;
    Vector3 floor{ankle.x, 0, ankle.z};
    for (const Slice& slice : slices) {
        Vector3 at = floor + toes * slice.z;
        float half = (slice.height - 0.012f) / 2;
        upper.push_back(
            {at + Vector3{0, 0.012f + half, 0}, slice.side, half, half, Glossy(clothes.shoes, 0.35f), 2.7f});
        lower.push_back({at * 1 + toes * (slice.z * 0.03f) + Vector3{0, sole / 2, 0}, slice.side + 0.005f, sole / 2,
                         sole / 2, Glossy(clothes.soles, 0.15f), 7});
    }
    to.AddTube(upper, 9, Ends::Flat, Ends::Flat, Vector3::Up());
    to.AddTube(lower, 6, Ends::Flat, Ends::Flat, Vector3::Up());
}

}  // namespace

RiderJoints::RiderJoints(const RiderShape& shape)
    : waist(shape.hipShift, 1.03f, 0),
      neck(shape.hipShift, 1.475f, -0.012f),
      shoulder(shape.build.shoulders * 0.98f, 1.376f, -0.008f) {}

Surface BuildLegs(const RiderShape& shape, const RiderClothes& clothes) {
    Surface legs;
    const RiderBuild& build = shape.build;
    Color cloth = Glossy(clothes.trousers, clothes.gloss), skin = Glossy(shape.face.skin, 0.2f);
    float loose = clothes.trouserWidth, d = build.depth;
    auto pelvis = [&](float y, float side, float front, float back, Color color) {
        return Ring{{shape.hipShift, y, 0},
                    side + loose * 0.6f,
                    front * d + loose * 0.5f,
                    back * d + loose * 0.5f,
                    color,
                    2.3f};
    };
    float h = build.hips;
    legs.AddTube(
        {pelvis(0.84f, h * 0.2f, 0.04f, 0.085f, cloth), pelvis(0.865f, h * 0.45f, 0.048f, 0.098f, cloth),
         pelvis(0.905f, h * 0.8f, 0.058f, 0.101f, cloth), pelvis(0.95f, h * 0.9f, 0.069f, 0.1f, cloth),
         pelvis(0.99f, h * 0.84f, 0.079f, 0.09f, cloth), pelvis(1.03f, build.waist * 0.88f, 0.075f, 0.075f, cloth)},
        14, Ends::Open, Ends::Open);
    for (bool isLeft : {false, true}) {
        Leg leg = StandingLeg(shape, isLeft);
        float side = isLeft ? -1 : 1, turn = (isLeft ? shape.leftFoot : shape.rightFoot).turn;
        Vector3 toes = Quaternion::Euler(0, side * turn, 0) * Vector3::Forward();
        struct Girth {
            float at, side, front, back;
        };  // 0 hip, 1 knee, 2 ankle
        constexpr Girth girths[] = {{-0.235f, 0.049f, 0.07f, 0.062f}, {-0.11f, 0.074f, 0.091f, 0.106f},
                                    {0.03f, 0.083f, 0.091f, 0.108f},  {0.17f, 0.082f, 0.089f, 0.097f},
                                    {0.42f, 0.073f, 0.08f, 0.08f},    {0.76f, 0.057f, 0.062f, 0.06f},
                                    {0.97f, 0.051f, 0.058f, 0.052f},  {1.36f, 0.05f, 0.046f, 0.062f},
                                    {1.66f, 0.039f, 0.038f, 0.046f},  {2.03f, 0.033f, 0.036f, 0.036f}};
        auto ringAt = [&](const Girth& girth, float extra, Color color) {
            Vector3 at = girth.at <= 1 ? leg.hip + (leg.knee - leg.hip) * girth.at
                                       : leg.knee + (leg.ankle - leg.knee) * (girth.at - 1);
            float f =
                build.limbs * std::min(1.0f, 0.6f + girth.at) + (build.hips / 0.162f) * std::max(0.0f, 0.4f - girth.at);
            return Ring{at,
                        girth.side * f + extra,
                        girth.front * f + extra,
                        girth.back * f + extra,
                        color,
                        2.15f + 1.5f * std::max(0.0f, 0.3f - girth.at)};
        };
        std::vector<Ring> trousers, bare;
        for (const Girth& girth : girths) {
            Ring ring = ringAt(girth, 0, skin);
            if (ring.at.y < clothes.trouserEnd + 0.14f) bare.push_back(ring);
            if (ring.at.y > clothes.trouserEnd)
                trousers.push_back(ringAt(girth, loose * (0.6f + 0.45f * std::max(0.0f, girth.at)), cloth));
        }
        if (trousers.size() > 1) {
            Ring end = trousers.back();
            Vector3 along = (leg.ankle - leg.knee) / (leg.ankle.y - leg.knee.y);
            end.at += along * (clothes.trouserEnd - end.at.y);
            trousers.push_back(end);
            legs.AddTube(trousers, 10, Ends::Open, Ends::Flat, toes);
        }
        if (bare.size() > 1) legs.AddTube(bare, 8, Ends::Open, Ends::Open, toes);
        AddShoe(legs, clothes, leg.ankle, toes);
        if (clothes.shaftHeight > 0.1f) {
            Color shaft = Glossy(clothes.shafts, 0.35f);
            float f = build.limbs, strong = std::max(1.0f, f);  // the shoe below is the same for everybody
            Vector3 up = (leg.knee - leg.ankle) / (leg.knee.y - leg.ankle.y);
            Ring low{leg.ankle + up * -0.02f, 0.037f * strong, 0.042f * strong, 0.044f * strong, shaft},
                high{leg.ankle + up * (clothes.shaftHeight - 0.085f), 0.042f * f, 0.044f * f, 0.05f * f, shaft};
            legs.AddTube(
                {low, {leg.ankle + up * 0.03f, 0.038f * strong, 0.043f * strong, 0.044f * strong, shaft}, high}, 10,
                Ends::Open, Ends::Flat, toes);
        }
    }
    legs.Smooth(bodyCrease);
    DrawStrokes(legs, shape, clothes, "legs");
    return legs;
}

Surface BuildChest(const RiderShape& shape, const RiderClothes& clothes) {
    Surface chest;
    const RiderBuild& b = shape.build;
    Color cloth = Glossy(clothes.top, clothes.gloss);
    auto ring = [&](float y, float side, float front, float back, float square = 2.4f, float extra = 0) {
        float loose = clothes.loose + extra;
        if (y > 1.4f && y < 1.48f) y += loose * 0.8f;
        return Ring{{shape.hipShift, y, 0}, side + loose, front * b.depth + loose,
                    back * b.depth + loose, cloth,        square};
    };
    std::vector<Ring> rings;
    float hem = clothes.hem, hip = hem < 0.96f ? b.hips : b.hips * 0.885f;
    rings.push_back(
        ring(hem, hip, 0.098f + b.belly * 0.5f, hem < 0.96f ? 0.126f : 0.108f, 2.3f, clothes.flare + 0.003f));
    rings.push_back(ring(hem + 0.035f, hip * 0.985f, 0.097f + b.belly * 0.7f, hem < 0.96f ? 0.118f : 0.102f, 2.3f,
                         clothes.flare + 0.004f));
    rings.push_back(ring(1.07f, b.waist * 1.01f, 0.089f + b.belly, 0.084f, 2.3f, clothes.flare * 2));
    rings.push_back(
        ring(1.13f, b.waist * 0.6f + b.chest * 0.4f, 0.093f + b.belly * 0.8f, 0.088f, 2.4f, clothes.flare * 1.4f));
    rings.push_back(ring(1.2f, b.waist * 0.25f + b.chest * 0.75f, 0.1f + b.bust * 0.6f + b.belly * 0.3f, 0.098f));
    rings.push_back(ring(1.265f, b.chest, 0.106f + b.bust, 0.106f));
    rings.push_back(ring(1.375f, b.chest * 0.3f + b.shoulders * 0.7f, 0.093f, 0.102f));
    rings.push_back(ring(1.406f, b.shoulders * 1.02f, 0.072f, 0.082f, 2.3f));
    rings.push_back(ring(1.434f, b.shoulders * 0.895f, 0.062f, 0.072f, 2.2f));
    rings.push_back(ring(1.457f, b.shoulders * 0.68f, 0.057f, 0.069f, 2.1f));
    rings.push_back(ring(1.476f, b.shoulders * 0.46f, 0.054f, 0.066f, 2));
    rings.push_back(ring(1.494f, 0.044f * b.neck, 0.04f, 0.05f, 2));
    chest.AddTube(rings, 14, Ends::Flat, Ends::Flat);
    chest.Smooth(bodyCrease);
    DrawStrokes(chest, shape, clothes, "chest");
    Surface around;
    if (clothes.collarHeight > 0) {
        Color collar = Glossy(clothes.collar, clothes.gloss);
        float wide = 0.05f * b.neck + clothes.collarWidth, top = 1.482f + clothes.collarHeight;
        auto band = [&](float y, float extra) {
            return Ring{{shape.hipShift, y, -0.012f + (y - 1.475f) * 0.25f},
                        wide + extra,
                        wide + extra,
                        wide + extra + 0.004f,
                        collar};
        };
        Ring inner = band(top - 0.022f, -0.005f);
        inner.color = Darker(collar, 0.6f);
        around.AddTube({band(1.469f, 0.003f), band(1.482f, 0.003f), band(top, 0), band(top, -0.0045f), inner}, 12,
                       Ends::Open, Ends::Flat);
    }
    if (clothes.hasHood) {
        Color hood = Glossy(clothes.collar, clothes.gloss);
        std::vector<Ring> roll;
        for (float degrees : {-148.0f, -115.0f, -80.0f, -40.0f, 0.0f, 40.0f, 80.0f, 115.0f, 148.0f}) {
            float c = std::cos(degrees * degreesToRadians), s = std::sin(degrees * degreesToRadians),
                  thick = 0.012f + 0.022f * (c + 1) / 2;
            roll.push_back(
                {{shape.hipShift + s * 0.082f, 1.478f + 0.006f * c - 0.02f * (1 - c) / 2, -0.018f - c * 0.072f},
                 thick,
                 thick * 1.25f,
                 thick * 1.25f,
                 hood});
        }
        around.AddTube(roll, 6, Ends::Round, Ends::Round, Vector3::Up());
    }
    around.Smooth(bodyCrease);
    chest.Add(around);
    return chest;
}

namespace {

struct ArmRing {
    float at, radius;
};  ///< share of the part's length

Surface BuildArmPart(const RiderShape& shape, const RiderClothes& clothes, const std::string& part, float length,
                     float from, const std::vector<ArmRing>& rings) {
    Surface arm;
    float sleeve = Clamp01(clothes.sleeveEnd - from);
    Color skin = Glossy(shape.face.skin, 0.2f), cloth = Glossy(clothes.sleeves, clothes.gloss);
    auto ringAt = [&](ArmRing ring, float extra, Color color) {
        float radius = ring.radius * Lerp(shape.build.limbs, 0.5f + 0.5f * shape.build.limbs, from * ring.at) + extra;
        return Ring{{0, -ring.at * length, 0}, radius * 0.96f, radius * 1.04f, radius * 1.04f, color};
    };
    std::vector<Ring> covered, bare;
    for (ArmRing ring : rings) {
        if (sleeve < 1) bare.push_back(ringAt(ring, 0, skin));
        if (ring.at < sleeve || sleeve >= 1) covered.push_back(ringAt(ring, clothes.loose, cloth));
    }
    if (!bare.empty()) arm.AddTube(bare, 10, Ends::Round, from >= 1 ? Ends::Round : Ends::Open);
    if (sleeve > 0 && covered.size() > 1) {
        if (sleeve < 1) {
            Ring end = covered.back();
            end.at.y = -sleeve * length;
            covered.push_back(end);
        }
        bool isCuffed = from >= 1 && sleeve >= 1;
        if (isCuffed) covered[covered.size() - 2].color = covered.back().color = Glossy(clothes.cuffs, clothes.gloss);
        arm.AddTube(covered, 10, Ends::Round, sleeve < 1 || isCuffed ? Ends::Flat : Ends::Open);
    }
    arm.Smooth(bodyCrease);
    DrawStrokes(arm, shape, clothes, part);
    return arm;
}

}  // namespace

Surface BuildUpperArm(const RiderShape& shape, const RiderClothes& clothes) {
    return BuildArmPart(
        shape, clothes, "arm", RiderJoints::upperArm, 0,
        {{0, 0.05f}, {0.12f, 0.0515f}, {0.3f, 0.0485f}, {0.55f, 0.0435f}, {0.8f, 0.039f}, {1, 0.0375f}});
}

Surface BuildForearm(const RiderShape& shape, const RiderClothes& clothes) {
    return BuildArmPart(
        shape, clothes, "forearm", RiderJoints::forearm, 1,
        {{0, 0.0375f}, {0.2f, 0.0395f}, {0.45f, 0.036f}, {0.7f, 0.03f}, {0.86f, 0.0262f}, {1, 0.0258f}});
}

Surface BuildHand(const RiderShape& shape, const RiderClothes& clothes, const std::string& grip) {
    Surface hand;
    bool hasGloves = clothes.gloves.a > 0;
    Color color = hasGloves ? Glossy(clothes.gloves, 0.3f) : Glossy(shape.face.skin, 0.2f);
    float f = 0.5f + 0.5f * shape.build.limbs, extra = hasGloves ? 0.0012f : 0;
    auto flat = [&](float y, float z, float thick, float wide) {
        return Ring{{0, y * f, z * f}, thick * f + extra, wide * f + extra, wide * f + extra, color, 2.6f};
    };
    hand.AddTube({flat(0.014f, 0, 0.019f, 0.02f), flat(-0.001f, 0, 0.0246f, 0.027f), flat(-0.012f, 0, 0.021f, 0.0268f),
                  flat(-0.032f, 0.001f, 0.0165f, 0.034f), flat(-0.064f, 0, 0.0145f, 0.0385f),
                  flat(-0.09f, -0.001f, 0.011f, 0.037f)},
                 hasGloves ? 8 : 10, Ends::Flat, Ends::Flat);
    bool isFist = grip == "fist" || grip == "thumb", isOpen = grip == "open";
    struct Finger {
        float z, length;
    };
    constexpr Finger fingers[] = {{0.0275f, 0.07f}, {0.0092f, 0.079f}, {-0.0095f, 0.073f}, {-0.0275f, 0.057f}};
    for (int i = 0; i < 4; ++i) {
        float curl = isFist   ? 78.0f
                     : isOpen ? 3.0f
                              : 16.0f + 5.0f * float(i),
              angle = isOpen   ? 2
                      : isFist ? 84
                               : 10 + 3.0f * float(i);
        float spread = isOpen ? fingers[i].z * 3.2f : 0;
        Vector3 at{0, -0.084f * f, fingers[i].z * f};
        std::vector<Ring> rings;
        float radius = 0.0094f * f + extra;
        for (float share : {0.0f, 0.44f, 0.32f, 0.24f}) {
            if (share > 0) {
                Vector3 along{-std::sin(angle * degreesToRadians), -std::cos(angle * degreesToRadians), spread};
                at += along * (fingers[i].length * share * f);
                angle += curl;
            }
            rings.push_back(Round(at, radius, color));
            radius *= 0.93f;
        }
        hand.AddTube(rings, 5, Ends::Open, Ends::Round);
    }
    std::vector<Vector3> thumb = grip == "thumb" ? std::vector<Vector3>{{-0.006f, -0.028f, 0.022f},
                                                                        {-0.012f, -0.05f, 0.05f},
                                                                        {-0.012f, -0.053f, 0.08f},
                                                                        {-0.012f, -0.05f, 0.104f}}
                                 : isFist        ? std::vector<Vector3>{{-0.006f, -0.026f, 0.022f},
                                                                        {-0.024f, -0.055f, 0.042f},
                                                                        {-0.043f, -0.078f, 0.03f},
                                                                        {-0.046f, -0.092f, 0.01f}}
                                 : isOpen        ? std::vector<Vector3>{{-0.002f, -0.022f, 0.02f},
                                                                        {-0.008f, -0.045f, 0.05f},
                                                                        {-0.01f, -0.067f, 0.071f},
                                                                        {-0.01f, -0.088f, 0.083f}}
                                                 : std::vector<Vector3>{{-0.004f, -0.022f, 0.02f},
                                                                        {-0.014f, -0.05f, 0.041f},
                                                                        {-0.02f, -0.076f, 0.049f},
                                                                        {-0.025f, -0.098f, 0.049f}};
    std::vector<Ring> rings;
    constexpr float widths[] = {0.0135f, 0.0125f, 0.0112f, 0.0095f};
    for (int i = 0; i < 4; ++i) rings.push_back(Round(thumb[i] * f, widths[i] * f + extra, color));
    hand.AddTube(rings, 5, Ends::Open, Ends::Round, {-1, 0, 0});
    hand.Smooth(50);
    return hand;
}

}  // namespace riders
