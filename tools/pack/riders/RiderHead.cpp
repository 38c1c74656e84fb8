#include <cmath>

#include "tools/pack/riders/RiderBuilder.h"

using namespace engine;

namespace riders {

namespace {

constexpr float chinHeight = 1.527f, headHeight = 0.228f;
constexpr Vector3 faceRight{1, 0, 0};
constexpr View front{faceRight, {0, 0, 1}};

/// A level of the head; all lengths are shares of its height.
struct Level {
    float at, side, front, back;
};
constexpr Level levels[] = {
    {0, 0.105f, 0.31f, 0.1f},         {0.035f, 0.16f, 0.37f, 0.02f},    {0.1f, 0.215f, 0.392f, -0.1f},
    {0.18f, 0.262f, 0.398f, -0.2f},   {0.27f, 0.298f, 0.4f, -0.29f},    {0.37f, 0.322f, 0.398f, -0.37f},
    {0.47f, 0.338f, 0.388f, -0.425f}, {0.56f, 0.346f, 0.402f, -0.455f}, {0.66f, 0.35f, 0.4f, -0.47f},
    {0.76f, 0.342f, 0.376f, -0.45f},  {0.85f, 0.312f, 0.325f, -0.4f},   {0.925f, 0.25f, 0.235f, -0.31f},
    {0.975f, 0.16f, 0.125f, -0.2f},   {1, 0.06f, 0.02f, -0.1f}};
constexpr int levelCount = int(std::size(levels));

class Head {
public:
    explicit Head(const RiderShape& shape) : shape(shape), face(shape.face), hair(shape.hair) {}

    Surface Build() {
        AddNeck();
        AddSkull();
        AddNose();
        AddEars();
        surface.Smooth(50);
        DrawFace();
        return std::move(surface);
    }
    Surface BuildHair() {
        AddHair();
        if (hair.beard > 0) AddBeard();
        for (const RiderStrand& strand : hair.strands) {
            AddStrand(strand, 1);
            if (strand.isMirrored) AddStrand(strand, -1);
        }
        if (face.glasses.a > 0) AddGlasses();
        surface.Smooth(38);
        return std::move(surface);
    }

private:
    Vector3 Place(Vector3 share) const {
        float size = headHeight * shape.build.head;
        return {shape.hipShift + share.x * size, chinHeight + share.y * size, 0.012f + share.z * size};
    }
    Level LevelAt(float height) const {
        int i = 1;
        while (i < levelCount - 1 && levels[i].at < height) ++i;
        const Level &a = levels[i - 1], &b = levels[i];
        float t = Clamp01((height - a.at) / (b.at - a.at));
        float wide = Lerp(face.chin, face.jaw, height / 0.22f);
        wide = Lerp(wide, 1, (height - 0.22f) / 0.22f);
        return {height, Lerp(a.side, b.side, t) * wide, Lerp(a.front, b.front, t), Lerp(a.back, b.back, t)};
    }
    /// `degrees` from the front to the right.
    Vector3 SkullAt(float degrees, float height) const {
        Level level = LevelAt(height);
        float c = std::cos(degrees * degreesToRadians), s = std::sin(degrees * degreesToRadians);
        float middle = (level.front + level.back) * (height < 0.3f ? 0.5f : 0.2f);
        auto rounded = [](float part, float square) {
            return std::copysign(std::pow(std::fabs(part), 2 / square), part);
        };
        float square = c > 0 ? 2.25f : 2.1f;
        return {level.side * rounded(s, square), height,
                middle + (c > 0 ? level.front - middle : middle - level.back) * rounded(c, square)};
    }

    void AddNeck() {
        Color skin{face.skin.r * 0.97f, face.skin.g * 0.95f, face.skin.b * 0.95f, 0.2f};
        float f = shape.build.neck, x = shape.hipShift;
        surface.AddTube({{{x, 1.435f, -0.018f}, 0.056f * f, 0.054f * f, 0.056f * f, skin},
                         {{x, 1.48f, -0.014f}, 0.051f * f, 0.05f * f, 0.052f * f, skin},
                         {{x, 1.53f, -0.004f}, 0.049f * f, 0.049f * f, 0.052f * f, skin},
                         {{x, 1.585f, 0.002f}, 0.05f * f, 0.05f * f, 0.056f * f, skin}},
                        14, Ends::Flat, Ends::Open);
    }

    void AddSkull() {
        constexpr int sides = 20;
        Color skin{face.skin.r, face.skin.g, face.skin.b, 0.22f};
        Vector3 middle = Place({0, 0.5f, 0});
        auto at = [&](int k, int i) { return Place(SkullAt(360.0f / sides * float(k), levels[i].at)); };
        for (int k = 0; k < sides; ++k) {
            for (int i = 0; i + 1 < levelCount; ++i) {
                Vector3 a = at(k, i), b = at(k + 1, i), c = at(k + 1, i + 1), d = at(k, i + 1);
                surface.AddQuad(a, b, c, d, (a + c) / 2 - middle, skin);
            }
            surface.Add(Place({0, -0.004f, 0.2f}), at(k, 0), at(k + 1, 0), {0, -1, 0}, skin);
        }
    }

    void AddNose() {
        Color skin{face.skin.r, face.skin.g, face.skin.b, 0.25f};
        float f = face.nose, z = 0.39f;
        Vector3 root = Place({0, 0.52f, z + 0.006f}), bridge = Place({0, 0.42f, z + 0.045f * f}),
                tip = Place({0, 0.338f, z + 0.092f * f}), base = Place({0, 0.302f, z + 0.02f});
        for (float side : {-1.0f, 1.0f}) {
            Vector3 brow = Place({side * 0.038f, 0.5f, z - 0.012f}),
                    flank = Place({side * 0.044f * f, 0.4f, z - 0.004f}),
                    wing = Place({side * 0.066f * f, 0.318f, z - 0.005f}),
                    soft = Place({side * 0.026f * f, 0.325f, z + 0.075f * f});
            Vector3 out{side, 0.1f, 0.6f}, down{side * 0.2f, -1, 0.4f};
            surface.Add(root, brow, bridge, out, skin), surface.Add(brow, flank, bridge, out, skin);
            surface.Add(bridge, flank, soft, out, skin), surface.Add(flank, wing, soft, out, skin),
                surface.Add(bridge, soft, tip, out, skin);
            surface.Add(soft, wing, base, down, skin), surface.Add(tip, soft, base, down, skin);
        }
    }

    void AddEars() {
        Color skin{face.skin.r * 0.97f, face.skin.g * 0.94f, face.skin.b * 0.93f, 0.2f};
        float size = headHeight * shape.build.head;
        for (float side : {-1.0f, 1.0f}) {
            auto ring = [&](float h, float z, float wide, float thick) {
                return Ring{Place({side * (0.335f + (h - 0.4f) * 0.12f), h, z}), thick * size, wide * size, wide * size,
                            skin};
            };
            surface.AddTube({ring(0.385f, -0.005f, 0.034f, 0.016f), ring(0.44f, -0.02f, 0.055f, 0.022f),
                             ring(0.51f, -0.04f, 0.075f, 0.028f), ring(0.565f, -0.045f, 0.06f, 0.026f)},
                            6, Ends::Round, Ends::Round);
        }
    }

    void Draw(std::vector<Vector2> shape, Color color, float side = 1) {
        for (Vector2& point : shape) point = ToFace(point, side);
        surface.Draw(shape, color, front);
    }
    void Line(std::vector<Vector2> points, std::vector<float> widths, Color color, float side = 1) {
        for (Vector2& point : points) point = ToFace(point, side);
        for (float& width : widths) width *= headHeight * shape.build.head;
        surface.DrawLine(points, widths, color, front);
    }
    Vector2 ToFace(Vector2 point, float side) const {
        Vector3 at = Place({point.x * side, point.y, 0});
        return {at.x, at.y};
    }

    void DrawFace() {
        constexpr float x = 0.142f, y = 0.468f;
        Color dark{face.brows.r * 0.55f, face.brows.g * 0.5f, face.brows.b * 0.5f, 0.1f};
        float w = 0.068f * face.eyeSize, h = 0.036f * face.eyeSize;
        auto disc = [](Vector2 at, float wide, float high) {
            std::vector<Vector2> points;
            for (int i = 0; i < 12; ++i) {
                float angle = 2 * pi * float(i) / 12;
                points.push_back(at + Vector2{std::cos(angle) * wide, std::sin(angle) * high});
            }
            return points;
        };
        std::vector<Vector2> eye = {
            {x - w, y - h * 0.25f}, {x - w * 0.6f, y - h * 0.72f}, {x, y - h * 0.92f}, {x + w * 0.6f, y - h * 0.6f},
            {x + w, y + h * 0.2f},  {x + w * 0.62f, y + h * 0.8f}, {x, y + h},         {x - w * 0.6f, y + h * 0.66f}};
        for (float side : {-1.0f, 1.0f}) {
            Draw(eye, {0.95f, 0.93f, 0.9f, 0.5f}, side);
            Vector2 iris{x - 0.002f, y + 0.004f};
            float r = 0.035f * face.eyeSize;
            Draw(Common(disc(iris, r, r), eye), {face.eyes.r, face.eyes.g, face.eyes.b, 0.6f}, side);
            Draw(Common(disc(iris, r * 0.52f, r * 0.52f), eye), {0.03f, 0.025f, 0.03f, 0.6f}, side);
            Vector2 gleam = iris + Vector2{0.012f * side, 0.013f};
            Draw(Common(disc(gleam, r * 0.24f, r * 0.24f), eye), {1, 1, 1, 0.2f}, side);
            float l = face.lashes;
            Line({{x - w * 1.02f, y - h * 0.25f},
                  {x - w * 0.6f, y + h * 0.7f},
                  {x, y + h * 1.04f},
                  {x + w * 0.62f, y + h * 0.84f},
                  {x + w * (1 + 0.14f * l), y + h * (0.2f + 0.25f * l)}},
                 {0.006f, 0.012f * l, 0.015f * l, 0.016f * l, 0.006f}, dark, side);
            Line({{x - w * 0.3f, y + h * 1.55f}, {x + w * 0.3f, y + h * 1.6f}, {x + w * 0.85f, y + h * 1.2f}},
                 {0.003f, 0.005f, 0.003f}, {face.skin.r * 0.75f, face.skin.g * 0.68f, face.skin.b * 0.66f, 0.1f}, side);
            float b = face.browWidth, tilt = face.browTilt;
            Line({{x - 0.074f, y + 0.088f},
                  {x - 0.02f, y + 0.104f + tilt * 0.3f},
                  {x + 0.04f, y + 0.108f + tilt * 0.7f},
                  {x + 0.092f, y + 0.086f + tilt}},
                 {0.02f * b, 0.024f * b, 0.019f * b, 0.006f}, {face.brows.r, face.brows.g, face.brows.b, 0.1f}, side);
        }
        // mouth
        float s = face.smile, m = 0.192f;
        Color lips{face.lips.r, face.lips.g, face.lips.b, 0.4f},
            gap{face.lips.r * 0.5f, face.lips.g * 0.4f, face.lips.b * 0.42f, 0.2f};
        std::vector<Vector2> lower = {{-0.074f, m + 0.006f * s}, {-0.04f, m - 0.022f},     {0, m - 0.03f},
                                      {0.04f, m - 0.022f},       {0.074f, m + 0.006f * s}, {0, m}};
        Draw(lower, lips);
        for (float side : {-1.0f, 1.0f})
            Draw({{0, m - 0.002f}, {0.08f, m + 0.008f * s}, {0.024f, m + 0.021f}, {0, m + 0.016f}},
                 {lips.r * 0.88f, lips.g * 0.85f, lips.b * 0.85f, 0.3f}, side);
        Line({{-0.094f, m + 0.019f * s},
              {-0.06f, m + 0.004f * s},
              {0, m - 0.002f},
              {0.06f, m + 0.004f * s},
              {0.094f, m + 0.019f * s}},
             {0.004f, 0.007f, 0.006f, 0.007f, 0.004f}, gap);
    }

    /// A number for forehead, temple, ear and nape, anywhere around the head.
    static float Around(const std::vector<float>& places, float degrees) {
        constexpr float at[] = {0, 58, 95, 180};
        float angle = std::fabs(DeltaAngle(0, degrees));
        int i = 1;
        while (i < 3 && at[i] < angle) ++i;
        float t = Clamp01((angle - at[i - 1]) / (at[i] - at[i - 1]));
        return Lerp(places[size_t(i) - 1], places[size_t(i)], t * t * (3 - 2 * t));
    }

    void AddHair() {
        constexpr int sides = 28, steps = 7;
        Color color{hair.color.r, hair.color.g, hair.color.b, 0.45f},
            shade{color.r * 0.88f, color.g * 0.88f, color.b * 0.88f, 0.4f};
        Vector3 middle{0, 0.55f, -0.05f};
        auto at = [&](int k, int i) {
            float degrees = 360.0f / sides * float(k), t = std::min(1.0f, float(i) / steps);
            float edge = Around(hair.edge, degrees) + hair.part * std::sin(degrees * degreesToRadians) *
                                                          std::max(0.0f, std::cos(degrees * degreesToRadians));
            float height = edge + (1 - edge) * std::cos(t * pi / 2);
            Vector3 point = SkullAt(degrees, std::max(height, 0.5f));
            Vector3 away = (point - middle).Normalized();
            if (height < 0.5f) {  // close to the neck, or hanging
                Vector3 low = SkullAt(degrees, std::max(height, 0.0f));
                float hanging = edge < 0.12f ? 1 : 0.25f;
                point = Lerp(low, point, hanging), point.y = height;
                away.y = 0;
            }
            constexpr float pattern[] = {1, 0.25f, -0.7f, 0.1f};
            float thick = Lerp(hair.top, Around(hair.volume, degrees), t) +
                          hair.locks * pattern[k % 4] * std::min(1.0f, t * 1.6f);
            if (i == steps) thick *= 0.72f;
            if (i > steps) thick = -0.035f;
            return Place(point + away * thick);
        };
        for (int k = 0; k < sides; ++k)
            for (int i = 0; i <= steps; ++i) {
                Vector3 a = at(k, i), b = at(k + 1, i), c = at(k + 1, i + 1), d = at(k, i + 1);
                Vector3 outside = i < steps ? (a + c) / 2 - Place(middle) : Vector3{0, -1, 0};
                surface.AddQuad(a, b, c, d, outside, k % 4 == 1 || i == steps ? shade : color);
            }
    }

    /// A shell over chin, jaw and upper lip.
    void AddBeard() {
        Color color{hair.color.r, hair.color.g, hair.color.b, 0.15f};
        Vector3 middle{0, 0.3f, 0.05f};
        constexpr int sides = 24, steps = 4;
        auto at = [&](int k, int i) {
            float degrees = -100 + 200.0f / sides * float(k), angle = std::fabs(degrees);
            float top = Lerp(0.125f, hair.beardEdge, (angle - 8) / 14);
            top = Lerp(top, 0.47f, (angle - 62) / 30);
            float height = top * float(std::min(i, steps - 1)) / float(steps - 1);
            Vector3 point = SkullAt(degrees, height);
            float thick =
                i == steps ? -0.02f : hair.beard * (i == steps - 1 ? 0.75f : 1) * Lerp(1, 0.45f, (angle - 50) / 45);
            return Place(point + (point - middle).Normalized() * thick);
        };
        for (int k = 0; k < sides; ++k) {
            for (int i = 0; i < steps; ++i) {
                Vector3 a = at(k, i), b = at(k + 1, i), c = at(k + 1, i + 1), d = at(k, i + 1);
                surface.AddQuad(a, b, c, d, (a + c) / 2 - Place(middle), color);
            }
            surface.Add(Place({0, -hair.beard, 0.16f}), at(k, 0), at(k + 1, 0), {0, -1, 0}, color);
        }
        for (float side : {-1.0f, 1.0f}) {  // moustache
            auto lip = [&](float x, float y, float out) {
                return Place({side * x, y, SkullAt(side * x * 150, 0.25f).z + out});
            };
            Vector3 a = lip(0, 0.272f, 0.014f), b = lip(0.095f, 0.236f, 0.012f), c = lip(0.115f, 0.185f, 0.01f),
                    d = lip(0.03f, 0.226f, 0.03f), e = lip(0, 0.226f, 0.03f);
            surface.Add(a, b, d, {0, 0.3f, 1}, color), surface.Add(b, c, d, {0, 0, 1}, color),
                surface.Add(a, d, e, {0, 0.2f, 1}, color);
            surface.Add(lip(0.095f, 0.236f, -0.01f), b, a, {0, 1, 0.2f}, color);
        }
    }

    void AddStrand(const RiderStrand& strand, float side) {
        float size = headHeight * shape.build.head;
        Color color = strand.color.a > 0 ? strand.color : hair.color;
        color.a = 0.45f;
        std::vector<Ring> rings;
        for (size_t i = 0; i < strand.points.size(); ++i) {
            Vector3 at = strand.points[i];
            float width = strand.widths[i] * size;
            rings.push_back({Place({at.x * side, at.y, at.z}), width, width * strand.flat, width * strand.flat, color});
        }
        surface.AddTube(rings, 6, Ends::Round, Ends::Round, Vector3{0.05f, 0.1f, 1});
    }

    void AddGlasses() {
        Color frame = face.glasses;
        frame.a = 0.7f;
        float size = headHeight * shape.build.head;
        for (float side : {-1.0f, 1.0f}) {
            std::vector<Vector3> rim;
            for (int i = 0; i < 10; ++i) {
                float angle = 2 * pi * float(i) / 10, c = std::cos(angle), s = std::sin(angle);
                rim.push_back({side * (0.145f + 0.098f * std::copysign(std::pow(std::fabs(c), 0.8f), c)),
                               0.468f + 0.075f * std::copysign(std::pow(std::fabs(s), 0.8f), s),
                               0.43f - 0.05f * (0.145f + c * 0.098f)});
            }
            for (int i = 0; i < 10; ++i) {
                std::vector<Ring> bar = {Round(Place(rim[i]), 0.0085f * size, frame),
                                         Round(Place(rim[(i + 1) % 10]), 0.0085f * size, frame)};
                surface.AddTube(bar, 4, Ends::Open, Ends::Open, {0.1f, 0.2f, 1});
            }
            surface.AddTube({Round(Place({side * 0.24f, 0.49f, 0.415f}), 0.009f * size, frame),
                             Round(Place({side * 0.352f, 0.5f, 0.15f}), 0.008f * size, frame),
                             Round(Place({side * 0.362f, 0.5f, -0.02f}), 0.008f * size, frame)},
                            4, Ends::Flat, Ends::Flat, {0, 1, 0});
        }
        surface.AddTube({Round(Place({-0.05f, 0.49f, 0.437f}), 0.0085f * size, frame),
                         Round(Place({0, 0.5f, 0.447f}), 0.0085f * size, frame),
                         Round(Place({0.05f, 0.49f, 0.437f}), 0.0085f * size, frame)},
                        4, Ends::Flat, Ends::Flat, {0, 0.2f, 1});
    }

    const RiderShape& shape;
    const RiderFace& face;
    const RiderHair& hair;
    Surface surface;
};

}  // namespace

Surface BuildHead(const RiderShape& shape) { return Head(shape).Build(); }
Surface BuildHair(const RiderShape& shape) { return Head(shape).BuildHair(); }

}  // namespace riders
