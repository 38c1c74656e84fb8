#include "tools/pack/rooms/Room.h"

#include <array>
#include <atomic>
#include <filesystem>
#include <map>
#include <thread>
#include <tuple>

#include "engine/assets/Json.h"
#include "engine/platform/Files.h"
#include "engine/render/MeshFile.h"
#include "tools/pack/rooms/RoomLight.h"
#include "tools/track/Fields.h"
#include "tools/track/Model.h"

namespace {

using namespace engine;
using rooms::RoomLight;
using track::Fields;
using track::Shape;

/// The numbers of a colour do not add up; those of light do.
Vector3 ToLight(Color color) { return {std::pow(color.r, 2.2f), std::pow(color.g, 2.2f), std::pow(color.b, 2.2f)}; }
Color ToColor(Vector3 light) {
    auto shown = [](float value) { return std::pow(1 - std::exp(-value), 1 / 2.2f); };
    return {shown(light.x), shown(light.y), shown(light.z), 1};
}

/// A flat side of something; its triangles share their corners.
struct Side {
    Vector3 normal, corner;
    Color color;
    int material;
    bool glows;
};
struct Point {
    Vector3 position, inwards;  ///< a corner of the room belongs to this wall, not to the next one
    int side;
    Color shown;
    bool isCovered;  ///< by something that stands before it: takes on what is around
};
using Triangle = std::array<uint32_t, 3>;

/// Starts with the sides of all parts and divides them until their colours follow the light.
class Room {
public:
    explicit Room(const SourceFile& source) : folder(std::filesystem::path(source.path).parent_path()) {
        Fields all(ParseJson(source.bytes), "a room", 1);
        ReadLight(all);
        if (all.Has("seenFrom")) {
            auto corners = all.Get<std::vector<Vector3>>("seenFrom");
            if (corners.size() != 2) all.Fail("\"seenFrom\" wants two corners");
            eyes = Bounds{corners[0], corners[1]}, hasEyes = true;
        }
        all.ForEach("parts", "a part", [&](Fields& fields) { ReadPart(fields); });
        all.Done();
        if (triangles.empty()) all.Fail("it has no parts");
        light.Finish();
    }

    std::string MeshFile() {
        for (int round = 0; round < 9; ++round) {
            LightNewPoints();
            if (!Refine()) break;
        }
        LightNewPoints();
        ColorCoveredPoints();
        Mesh mesh;
        mesh.triangles.resize(size_t(materialCount));
        for (const Point& point : points) {
            mesh.positions.push_back(point.position);
            mesh.normals.push_back(sides[size_t(point.side)].normal);
            mesh.colors.push_back(point.shown);
        }
        for (const Triangle& triangle : triangles) {
            auto& list = mesh.triangles[size_t(sides[size_t(points[triangle[0]].side)].material)];
            list.insert(list.end(), triangle.begin(), triangle.end());
        }
        return WriteMesh(mesh);
    }

private:
    void ReadLight(Fields& all) {
        brightness = all.Get("brightness", 1.0f);
        auto grain = all.Get("grain", Vector2{0.15f, 0.8f});
        fine = std::max(grain.x, 0.02f), coarse = std::max(grain.y, fine);
        all.ForEach("lamps", "a lamp", [&](Fields& lamp) {
            Matrix4 place = Matrix4::Pose(lamp.Get<Vector3>("at"), Quaternion::Euler(lamp.Get("turn", Vector3())));
            auto size = lamp.Get("size", Vector2{1, 1});
            light.lamps.push_back({place.Point({}), place.Direction({size.x / 2, 0, 0}),
                                   place.Direction({0, 0, size.y / 2}), place.Direction({0, -1, 0}),
                                   ToLight(lamp.Get("color", Color())) * lamp.Get("power", 1.0f)});
        });
        all.In("sun", "the sun", [&](Fields& sun) {
            light.toSun = -(Quaternion::Euler(sun.Get<Vector3>("rotation")) * Vector3{0, 0, 1});
            light.sun = ToLight(sun.Get("color", Color())) * sun.Get("power", 1.0f);
        });
        all.In("sky", "the sky", [&](Fields& sky) {
            float power = sky.Get("power", 1.0f);
            light.skyAbove = ToLight(sky.Get("above", Color())) * power,
            light.skyBelow = ToLight(sky.Get("below", Color())) * power;
        });
    }

    const Shape& Model(Fields& fields, const std::string& name) {
        auto [found, isNew] = models.try_emplace(name);
        if (isNew) {
            auto text = Files::Read((folder / (name + ".model.json")).string());
            if (!text) fields.Fail("there is no model \"" + name + "\" here");
            found->second = track::ReadModel(*text);
        }
        return found->second;
    }

    void ReadPart(Fields& fields) {
        int material = std::clamp(fields.Get("material", 0), 0, 15), count = std::max(fields.Get("count", 1), 1);
        bool glows = fields.Get("glows", false);
        auto step = fields.Get("step", Vector3());
        Shape part;
        if (fields.Has("model"))
            part.Add(Model(fields, fields.Get<std::string>("model")),
                     Matrix4::Pose(fields.Get("at", Vector3()), Quaternion::Euler(fields.Get("turn", Vector3())),
                                   Vector3::One() * fields.Get("scale", 1.0f)),
                     fields.Get("color", Color()));
        else part = track::ReadBody(fields);
        materialCount = std::max(materialCount, material + 1);
        for (int i = 0; i < count; ++i) AddSides(part, step * float(i), material, glows);
    }

    void AddSides(const Shape& part, Vector3 away, int material, bool glows) {
        const auto& corners = part.Positions();
        size_t firstSide = sides.size();
        for (size_t i = 0; i < corners.size(); i += 3) {
            Vector3 a = corners[i] + away, b = corners[i + 1] + away, c = corners[i + 2] + away;
            Color color = part.Colors()[i];
            light.Add(a, b, c, ToLight(color));
            Vector3 normal = Cross(b - a, c - a).Normalized();
            if (!IsSeen(a, normal)) continue;
            size_t side = firstSide;  // what lies in one plane is one side
            while (side < sides.size() && !(Dot(sides[side].normal, normal) > 0.9999f && sides[side].color == color &&
                                            std::abs(Dot(sides[side].corner - a, normal)) < 0.002f))
                ++side;
            if (side == sides.size()) sides.push_back({normal, a, color, material, glows});
            Vector3 middle = (a + b + c) * (1 / 3.0f);
            triangles.push_back({PointAt(a, int(side), middle - a), PointAt(b, int(side), middle - b),
                                 PointAt(c, int(side), middle - c)});
        }
    }

    bool IsSeen(Vector3 corner, Vector3 normal) const {
        if (!hasEyes) return true;
        Vector3 eye{normal.x > 0 ? eyes.max.x : eyes.min.x, normal.y > 0 ? eyes.max.y : eyes.min.y,
                    normal.z > 0 ? eyes.max.z : eyes.min.z};
        return Dot(eye - corner, normal) > 0;
    }

    uint32_t PointAt(Vector3 position, int side, Vector3 inwards) {
        auto [found, isNew] = known.try_emplace({side, position.x, position.y, position.z}, uint32_t(points.size()));
        if (isNew) points.push_back({position, {}, side, {}, false});
        if (found->second >= litCount) points[found->second].inwards = points[found->second].inwards + inwards;
        return found->second;
    }

    void LightNewPoints() {
        std::atomic<size_t> next = litCount;
        auto work = [&] {
            for (size_t i; (i = next++) < points.size();) {
                Point& point = points[i];
                const Side& side = sides[size_t(point.side)];
                if (side.glows) {
                    point.shown = side.color;
                    continue;
                }
                Vector3 place =
                    point.position + point.inwards * std::min(0.2f, 0.03f / std::max(point.inwards.Length(), 0.01f));
                Vector3 arriving;
                point.isCovered = !light.At(place, side.normal, arriving);
                point.shown = ToColor(Scale(arriving, ToLight(side.color)) * brightness);
            }
        };
        std::vector<std::thread> threads;
        for (unsigned i = 1; i < std::min(4u, std::thread::hardware_concurrency()); ++i) threads.emplace_back(work);
        work();
        for (std::thread& thread : threads) thread.join();
        litCount = points.size();
    }

    /// From their neighbours, so that nothing hidden darkens what is seen.
    void ColorCoveredPoints() {
        for (bool isAnyLeft = true; std::exchange(isAnyLeft, false);) {
            std::vector<Vector4> around(points.size());  // sums of colours, and how many
            for (const Triangle& triangle : triangles)
                for (uint32_t from : triangle)
                    for (uint32_t to : triangle) {
                        Color color = points[from].shown;
                        if (points[from].isCovered || !points[to].isCovered) continue;
                        around[to] = {around[to].x + color.r, around[to].y + color.g, around[to].z + color.b,
                                      around[to].w + 1};
                    }
            for (size_t i = 0; i < points.size(); ++i) {
                Vector4 sum = around[i];
                if (sum.w == 0) continue;
                points[i].shown = {sum.x / sum.w, sum.y / sum.w, sum.z / sum.w, 1};
                points[i].isCovered = false, isAnyLeft = true;
            }
        }
    }

    bool IsCoarse(const Point& a, const Point& b) const {
        float length = (a.position - b.position).Length();
        if (length <= fine * 1.5f || sides[size_t(a.side)].glows) return false;
        if (length > coarse) return true;
        if (a.isCovered || b.isCovered) return a.isCovered != b.isCovered && length > coarse * 0.5f;
        float change = std::max(
            {std::abs(a.shown.r - b.shown.r), std::abs(a.shown.g - b.shown.g), std::abs(a.shown.b - b.shown.b)});
        return change > 0.08f;
    }

    /// Halves edges along which the light changes; both neighbours of an edge agree, so no gaps open.
    bool Refine() {
        std::vector<Triangle> finer;
        for (const Triangle& old : triangles) {
            int64_t middle[3];
            for (int i = 0; i < 3; ++i) {
                Point a = points[old[size_t(i)]], b = points[old[size_t(i + 1) % 3]];
                middle[i] =
                    IsCoarse(a, b)
                        ? int64_t(PointAt((a.position + b.position) * 0.5f, a.side, (a.inwards + b.inwards) * 0.5f))
                        : -1;
            }
            int count = (middle[0] >= 0) + (middle[1] >= 0) + (middle[2] >= 0);
            // turned so that the first edge is halved, and with two halved ones the last is not
            int first = 0;
            while (count && count < 3 && !(middle[first] >= 0 && (count == 1 || middle[(first + 1) % 3] >= 0))) ++first;
            auto corner = [&](int i) { return old[size_t(first + i) % 3]; };
            auto half = [&](int i) { return uint32_t(middle[(first + i) % 3]); };
            if (count == 0) finer.push_back(old);
            else if (count == 1)
                finer.insert(finer.end(), {{corner(0), half(0), corner(2)}, {half(0), corner(1), corner(2)}});
            else if (count == 2)
                finer.insert(
                    finer.end(),
                    {{half(0), corner(1), half(1)}, {corner(0), half(0), half(1)}, {corner(0), half(1), corner(2)}});
            else
                finer.insert(finer.end(), {{corner(0), half(0), half(2)},
                                           {half(0), corner(1), half(1)},
                                           {half(2), half(1), corner(2)},
                                           {half(0), half(1), half(2)}});
        }
        bool isFiner = finer.size() > triangles.size();
        triangles = std::move(finer);
        return isFiner;
    }

    std::filesystem::path folder;
    std::map<std::string, Shape> models;
    RoomLight light;
    float brightness = 1, fine = 0.15f, coarse = 0.8f;
    Bounds eyes;
    bool hasEyes = false;
    int materialCount = 1;
    std::vector<Side> sides;
    std::vector<Point> points;
    std::vector<Triangle> triangles;
    std::map<std::tuple<int, float, float, float>, uint32_t> known;
    size_t litCount = 0;
};

}  // namespace

std::vector<PackedFile> ConvertRoom(const SourceFile& source) {
    std::string name = source.name.substr(0, source.name.size() - std::string_view(".room.json").size());
    return {{source.bundle, name + ".mesh", Room(source).MeshFile()}};
}
