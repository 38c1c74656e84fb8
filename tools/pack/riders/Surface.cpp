#include "tools/pack/riders/Surface.h"

#include <cmath>
#include <map>
#include <tuple>

using namespace engine;

namespace riders {

namespace {

constexpr float layerHeight = 0.00015f;  ///< m between drawings

float Rounded(float part, float square) { return std::copysign(std::pow(std::fabs(part), 2 / square), part); }

/// Closes a tube softly: smaller and smaller rings beyond `last`.
std::vector<Ring> Dome(const Ring& last, const Ring& before) {
    Vector3 away = (last.at - before.at).Normalized();
    float reach = std::min(last.side, (last.front + last.back) / 2);
    std::vector<Ring> dome;
    bool isSmall = reach < 0.02f;
    for (float degrees : isSmall ? std::vector<float>{45} : std::vector<float>{8, 36, 65}) {
        Ring ring = last;
        float wide = std::cos(degrees * degreesToRadians);
        ring.at = last.at + away * (reach * std::sin(degrees * degreesToRadians));
        ring.side *= wide, ring.front *= wide, ring.back *= wide;
        dome.push_back(ring);
    }
    return dome;
}

std::vector<Vector2> Clipped(const std::vector<Vector2>& shape, Vector2 a, Vector2 b) {
    auto side = [&](Vector2 p) { return (b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x); };
    std::vector<Vector2> kept;
    for (size_t i = 0; i < shape.size(); ++i) {
        Vector2 from = shape[i], to = shape[(i + 1) % shape.size()];
        float here = side(from), there = side(to);
        if (here >= 0) kept.push_back(from);
        if ((here > 0 && there < 0) || (here < 0 && there > 0))
            kept.push_back(from + (to - from) * (here / (here - there)));
    }
    return kept;
}

float Area(Vector2 a, Vector2 b, Vector2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

}  // namespace

std::vector<Vector2> Common(std::vector<Vector2> a, const std::vector<Vector2>& b) {
    for (size_t i = 0; i < b.size() && a.size() > 2; ++i) a = Clipped(a, b[i], b[(i + 1) % b.size()]);
    return a;
}

void Surface::Add(Vector3 a, Vector3 b, Vector3 c, Vector3 outside, Color color) {
    Vector3 normal = Cross(b - a, c - a);
    if (normal.Length() < 1e-9f) return;
    if (Dot(normal, outside) < 0) std::swap(b, c);
    faces.push_back({{a, b, c}, {}, color});
}

void Surface::AddQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 outside, Color color) {
    Add(a, b, c, outside, color), Add(a, c, d, outside, color);
}

void Surface::AddTube(std::vector<Ring> rings, int sides, Ends begin, Ends end, Vector3 front) {
    if (end == Ends::Round) {
        auto dome = Dome(rings.back(), rings[rings.size() - 2]);
        rings.insert(rings.end(), dome.begin(), dome.end());
    }
    if (begin == Ends::Round) {
        auto dome = Dome(rings[0], rings[1]);
        rings.insert(rings.begin(), dome.rbegin(), dome.rend());
    }
    std::vector<std::vector<Vector3>> points;
    Vector3 lastRight;
    for (size_t i = 0; i < rings.size(); ++i) {
        const Ring& ring = rings[i];
        Vector3 axis = (rings[std::min(i + 1, rings.size() - 1)].at - rings[i > 0 ? i - 1 : 0].at).Normalized();
        Vector3 ahead = ProjectOnPlane(front, axis).Normalized(), right = Cross(axis, ahead);
        if (Dot(right, lastRight) < 0) right = -right;  // where a tube turns back into itself
        lastRight = right;
        std::vector<Vector3> around;
        for (int k = 0; k < sides; ++k) {
            float angle = 2 * pi * (float(k) + 0.5f) / float(sides), c = std::cos(angle), s = std::sin(angle);
            around.push_back(ring.at + right * (ring.side * Rounded(s, ring.square)) +
                             ahead * ((c > 0 ? ring.front : ring.back) * Rounded(c, ring.square)));
        }
        points.push_back(around);
    }
    for (size_t i = 0; i + 1 < rings.size(); ++i)
        for (int k = 0; k < sides; ++k) {
            Vector3 a = points[i][k], b = points[i][(k + 1) % sides], c = points[i + 1][(k + 1) % sides],
                    d = points[i + 1][k];
            AddQuad(a, b, c, d, (a + b + c + d) / 4 - (rings[i].at + rings[i + 1].at) / 2, rings[i].color);
        }
    auto close = [&](size_t ring, size_t next) {
        Vector3 outside = rings[ring].at - rings[next].at, tip;
        for (Vector3 point : points[ring]) tip += point / float(sides);
        for (int k = 0; k < sides; ++k)
            Add(tip, points[ring][k], points[ring][(k + 1) % sides], outside, rings[ring].color);
    };
    if (begin != Ends::Open) close(0, 1);
    if (end != Ends::Open) close(rings.size() - 1, rings.size() - 2);
}

void Surface::Add(const Surface& finished) { faces.insert(faces.end(), finished.faces.begin(), finished.faces.end()); }

void Surface::Mirror() {
    for (Face& face : faces) {
        for (int i = 0; i < 3; ++i) face.at[i].x = -face.at[i].x, face.normals[i].x = -face.normals[i].x;
        std::swap(face.at[1], face.at[2]), std::swap(face.normals[1], face.normals[2]);
    }
}

void Surface::Move(Vector3 by) {
    for (Face& face : faces)
        for (Vector3& corner : face.at) corner += by;
}

void Surface::Turn(Quaternion by) {
    for (Face& face : faces)
        for (int i = 0; i < 3; ++i) face.at[i] = by * face.at[i], face.normals[i] = by * face.normals[i];
}

void Surface::Smooth(float creaseDegrees) {
    auto keyOf = [](Vector3 p) {
        return std::tuple(std::lround(p.x * 8000), std::lround(p.y * 8000), std::lround(p.z * 8000));
    };
    auto normalOf = [](const Face& face) { return Cross(face.at[1] - face.at[0], face.at[2] - face.at[0]); };
    std::map<std::tuple<long, long, long>, std::vector<Vector3>> around;
    for (const Face& face : faces)
        for (Vector3 corner : face.at) around[keyOf(corner)].push_back(normalOf(face));
    float limit = std::cos(creaseDegrees * degreesToRadians);
    for (Face& face : faces) {
        Vector3 own = normalOf(face) / normalOf(face).Length();
        for (int i = 0; i < 3; ++i) {
            Vector3 sum;
            for (Vector3 normal : around[keyOf(face.at[i])])
                if (Dot(normal, own) >= limit * normal.Length()) sum += normal;
            face.normals[i] = sum / sum.Length();
        }
    }
    drawnFrom = faces.size();
}

void Surface::Draw(const std::vector<Vector2>& points, Color color, const View& view) {
    float area = 0;
    for (size_t i = 2; i < points.size(); ++i) area += Area(points[0], points[i - 1], points[i]);
    std::vector<Vector2> shape = points;
    if (area < 0) shape.assign(points.rbegin(), points.rend());
    ++layer;
    for (size_t i = 0; i < drawnFrom; ++i) {
        Face face = faces[i];
        Vector3 normal = Cross(face.at[1] - face.at[0], face.at[2] - face.at[0]);
        normal = normal / normal.Length();
        float facing = Dot(normal, view.from);
        float middle = (face.at[0].x + face.at[1].x + face.at[2].x) / 3;
        bool isBeyond = view.beyond == 0 || (view.beyond > 0 ? middle > view.beyond : middle < view.beyond);
        if (facing < 0.01f || !isBeyond) continue;
        Vector2 flat[3];
        for (int k = 0; k < 3; ++k) flat[k] = {Dot(face.at[k], view.right), face.at[k].y};
        if (Area(flat[0], flat[1], flat[2]) < 0) {
            std::swap(flat[1], flat[2]), std::swap(face.at[1], face.at[2]), std::swap(face.normals[1], face.normals[2]);
        }
        float whole = Area(flat[0], flat[1], flat[2]);
        std::vector<Vector2> piece = shape;
        for (int k = 0; k < 3 && piece.size() > 2; ++k) piece = Clipped(piece, flat[k], flat[(k + 1) % 3]);
        if (piece.size() < 3 || whole < 1e-9f) continue;
        std::vector<Vector3> corners, normals;
        for (Vector2 p : piece) {
            float a = Area(p, flat[1], flat[2]) / whole, b = Area(p, flat[2], flat[0]) / whole, c = 1 - a - b;
            normals.push_back((face.normals[0] * a + face.normals[1] * b + face.normals[2] * c).Normalized());
            corners.push_back(face.at[0] * a + face.at[1] * b + face.at[2] * c +
                              normals.back() * (layerHeight * float(layer)));
        }
        for (size_t k = 2; k < corners.size(); ++k) {
            Face drawn{{corners[0], corners[k - 1], corners[k]}, {normals[0], normals[k - 1], normals[k]}, color};
            Vector3 turn = Cross(drawn.at[1] - drawn.at[0], drawn.at[2] - drawn.at[0]);
            if (turn.Length() < 1e-9f) continue;
            if (Dot(turn, normal) < 0)
                std::swap(drawn.at[1], drawn.at[2]), std::swap(drawn.normals[1], drawn.normals[2]);
            faces.push_back(drawn);
        }
    }
}

void Surface::DrawLine(const std::vector<Vector2>& points, const std::vector<float>& widths, Color color,
                       const View& view) {
    auto across = [&](size_t i) {
        Vector2 along = points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0];
        return Vector2{-along.y, along.x} / std::max(along.Length(), 1e-6f) *
               (widths[std::min(i, widths.size() - 1)] / 2);
    };
    int below = layer;
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        Vector2 a = across(i), b = across(i + 1);
        layer = below;
        Draw({points[i] - a, points[i + 1] - b, points[i + 1] + b, points[i] + a}, color, view);
    }
}

std::shared_ptr<Mesh> Surface::MakeMesh(float scale) const {
    auto mesh = std::make_shared<Mesh>();
    mesh->triangles.resize(1);
    std::map<std::array<long, 7>, uint32_t> known;
    for (const Face& face : faces) {
        Color32 tint = face.color;
        long color = long(tint.r) << 24 | long(tint.g) << 16 | long(tint.b) << 8 | long(tint.a);
        for (int i = 0; i < 3; ++i) {
            Vector3 p = face.at[i], n = face.normals[i];
            std::array<long, 7> key{std::lround(p.x * 2e4f),
                                    std::lround(p.y * 2e4f),
                                    std::lround(p.z * 2e4f),
                                    std::lround(n.x * 100),
                                    std::lround(n.y * 100),
                                    std::lround(n.z * 100),
                                    color};
            auto [entry, isNew] = known.emplace(key, uint32_t(mesh->positions.size()));
            if (isNew) {
                mesh->positions.push_back(p * scale);
                mesh->normals.push_back(n);
                mesh->colors.push_back(tint);
            }
            mesh->triangles[0].push_back(entry->second);
        }
    }
    return mesh;
}

}  // namespace riders
