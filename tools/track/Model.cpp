#include "tools/track/Model.h"

#include "engine/assets/Json.h"
#include "tools/track/Fields.h"

namespace track {

using namespace engine;

namespace {

void AddBox(Shape& shape, Vector3 size, Color color) {
    float x = size.x / 2, y = size.y, z = size.z / 2;
    Vector3 a{-x, 0, -z}, b{-x, y, -z}, c{x, y, -z}, d{x, 0, -z}, e{-x, 0, z}, f{-x, y, z}, g{x, y, z}, h{x, 0, z};
    shape.Quad(a, b, c, d, color), shape.Quad(h, g, f, e, color);
    shape.Quad(e, f, b, a, color), shape.Quad(d, c, g, h, color), shape.Quad(b, f, g, c, color);
}

void AddRoof(Shape& shape, Vector3 size, Color color) {
    float x = size.x / 2, z = size.z / 2;
    Vector3 a{-x, 0, -z}, b{x, 0, -z}, c{x, 0, z}, d{-x, 0, z}, front{0, size.y, -z}, back{0, size.y, z};
    shape.Quad(d, back, front, a, color), shape.Quad(b, front, back, c, color);
    shape.Triangle(a, front, b, color), shape.Triangle(c, back, d, color);
    shape.Quad(a, b, c, d, color * Color{0.7f, 0.7f, 0.7f, 1});
}

void AddCone(Shape& shape, Vector3 radiiAndHeight, int sides, bool isClosed, Color color) {
    auto [below, above, height] = std::tuple{radiiAndHeight.x, radiiAndHeight.y, radiiAndHeight.z};
    auto corner = [&](int i, float radius, float y) {
        float angle = 2 * pi * float(i) / float(sides);
        return Vector3{std::sin(angle) * radius, y, std::cos(angle) * radius};
    };
    for (int i = 0; i < sides; ++i) {
        Vector3 a = corner(i, below, 0), b = corner(i, above, height), c = corner(i + 1, above, height),
                d = corner(i + 1, below, 0);
        shape.Quad(d, c, b, a, color);
        if (isClosed) shape.Triangle(b, c, {0, height, 0}, color);
    }
}

/// Twenty faces, a little uneven, so that no two crowns look turned on a lathe.
void AddBall(Shape& shape, Vector3 radii, Color color) {
    const float t = 0.8506508f, s = 0.5257311f;
    const Vector3 corners[] = {{-s, t, 0},  {s, t, 0},  {-s, -t, 0}, {s, -t, 0}, {0, -s, t},  {0, s, t},
                               {0, -s, -t}, {0, s, -t}, {t, 0, -s},  {t, 0, s},  {-t, 0, -s}, {-t, 0, s}};
    const int faces[][3] = {{0, 11, 5},  {0, 5, 1},  {0, 1, 7},  {0, 7, 10}, {0, 10, 11}, {1, 5, 9}, {5, 11, 4},
                            {11, 10, 2}, {10, 7, 6}, {7, 1, 8},  {3, 9, 4},  {3, 4, 2},   {3, 2, 6}, {3, 6, 8},
                            {3, 8, 9},   {4, 9, 5},  {2, 4, 11}, {6, 2, 10}, {8, 6, 7},   {9, 8, 1}};
    auto at = [&](int i) { return Scale(corners[i], radii) * (1 + 0.09f * float((i * 5) % 7 - 3) / 3); };
    for (auto& face : faces) {
        Vector3 a = at(face[0]), b = at(face[1]), c = at(face[2]);
        if (Dot(Cross(b - a, c - a), a + b + c) < 0) std::swap(b, c);
        shape.Triangle(a, b, c, color);
    }
}

}  // namespace

Shape ReadBody(Fields& fields) {
    Shape part, placed;
    Color color = fields.Get("color", Color());
    if (fields.Has("box")) AddBox(part, fields.Get<Vector3>("box"), color);
    else if (fields.Has("roof")) AddRoof(part, fields.Get<Vector3>("roof"), color);
    else if (fields.Has("cone"))
        AddCone(part, fields.Get<Vector3>("cone"), std::clamp(fields.Get("sides", 7), 3, 64),
                fields.Get("closed", false), color);
    else if (fields.Has("ball")) AddBall(part, fields.Get<Vector3>("ball"), color);
    else fields.Fail("it is a box, a roof, a cone or a ball");
    placed.Add(part, Matrix4::Pose(fields.Get("at", Vector3()), Quaternion::Euler(fields.Get("turn", Vector3()))));
    return placed;
}

Shape ReadModel(const std::string& text) {
    Shape model;
    Fields all(ParseJson(text), "a model", 1);
    all.ForEach("parts", "a part", [&](Fields& fields) { model.Add(ReadBody(fields), Matrix4()); });
    all.Done();
    if (model.IsEmpty()) all.Fail("it has no parts");
    return model;
}

}  // namespace track
