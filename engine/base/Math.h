// Vectors, rotations and matrices of the whole program.
//
// The space is left-handed: x right, y up, z forward. Angles are degrees; a positive turn about up turns forward
// to the right. Everything is 32-bit float, and degenerate input gives a usable answer instead of not-a-number.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace engine {

constexpr float pi = 3.14159265f;
constexpr float degreesToRadians = 0.017453292f;
constexpr float radiansToDegrees = 57.29578f;
constexpr float nearZeroLength = 1e-5f;  ///< shorter vectors count as zero

inline float Clamp01(float v) { return v < 0 ? 0 : v > 1 ? 1 : v; }
inline float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
/// Moves by at most `step` and never past the target.
inline float MoveTowards(float from, float to, float step) {
    return std::fabs(to - from) <= step ? to : from + (to > from ? step : -step);
}
/// `v` wrapped into 0 .. `length`.
inline float Repeat(float v, float length) { return v - std::floor(v / length) * length; }
/// The way from one angle to another, -180 .. 180.
inline float DeltaAngle(float from, float to) {
    float delta = Repeat(to - from, 360);
    return delta > 180 ? delta - 360 : delta;
}

struct Vector2 {
    float x = 0, y = 0;

    float SquaredLength() const { return x * x + y * y; }
    float Length() const { return std::sqrt(SquaredLength()); }
    Vector2 operator+(Vector2 b) const { return {x + b.x, y + b.y}; }
    Vector2 operator-(Vector2 b) const { return {x - b.x, y - b.y}; }
    Vector2 operator-() const { return {-x, -y}; }
    Vector2 operator*(float s) const { return {x * s, y * s}; }
    Vector2 operator*(Vector2 b) const { return {x * b.x, y * b.y}; }
    Vector2 operator/(float s) const { return {x / s, y / s}; }
    Vector2& operator+=(Vector2 b) { return *this = *this + b; }
    Vector2& operator-=(Vector2 b) { return *this = *this - b; }
    bool operator==(const Vector2&) const = default;
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    static constexpr Vector3 Zero() { return {0, 0, 0}; }
    static constexpr Vector3 One() { return {1, 1, 1}; }
    static constexpr Vector3 Right() { return {1, 0, 0}; }
    static constexpr Vector3 Up() { return {0, 1, 0}; }
    static constexpr Vector3 Forward() { return {0, 0, 1}; }

    float SquaredLength() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(SquaredLength()); }
    /// Length 1, or the zero vector when this one is (near) zero.
    Vector3 Normalized() const {
        float length = Length();
        return length > nearZeroLength ? Vector3{x / length, y / length, z / length} : Vector3{};
    }
    bool IsFinite() const { return std::isfinite(x) && std::isfinite(y) && std::isfinite(z); }

    Vector3 operator+(Vector3 b) const { return {x + b.x, y + b.y, z + b.z}; }
    Vector3 operator-(Vector3 b) const { return {x - b.x, y - b.y, z - b.z}; }
    Vector3 operator-() const { return {-x, -y, -z}; }
    Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
    Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
    Vector3& operator+=(Vector3 b) { return *this = *this + b; }
    Vector3& operator-=(Vector3 b) { return *this = *this - b; }
    Vector3& operator*=(float s) { return *this = *this * s; }
    /// Equal within the squared difference that the whole game counts as equal.
    bool operator==(Vector3 b) const { return (*this - b).SquaredLength() < nearZeroLength * nearZeroLength; }
};
inline Vector3 operator*(float s, Vector3 v) { return v * s; }

inline float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
/// Cross(up, forward) is right.
inline Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Distance(Vector3 a, Vector3 b) { return (a - b).Length(); }
inline Vector3 Scale(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
inline Vector3 Min(Vector3 a, Vector3 b) { return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)}; }
inline Vector3 Max(Vector3 a, Vector3 b) { return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)}; }
inline Vector3 Lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * Clamp01(t); }
inline Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * Clamp01(t); }
/// Unsigned, 0 .. 180; 0 when either vector is near zero.
float Angle(Vector3 a, Vector3 b);
/// Positive when `b` lies clockwise of `a` seen from the tip of `axis` (to the right, for up).
float SignedAngle(Vector3 a, Vector3 b, Vector3 axis);
Vector3 Project(Vector3 v, Vector3 onto);                ///< zero when `onto` is near zero
Vector3 ProjectOnPlane(Vector3 v, Vector3 planeNormal);  ///< `v` itself when the normal is near zero
Vector3 Reflect(Vector3 v, Vector3 planeNormal);
/// Blends direction on the sphere and length linearly; opposite vectors turn about a stable perpendicular.
Vector3 Slerp(Vector3 a, Vector3 b, float t);
Vector3 MoveTowards(Vector3 from, Vector3 to, float maxDistance);
Vector3 RotateTowards(Vector3 from, Vector3 to, float maxDegrees, float maxLengthChange);

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;
    bool operator==(const Vector4&) const = default;
};

/// Colour with components 0 .. 1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    bool operator==(const Color&) const = default;
};
inline Color Lerp(Color a, Color b, float t) {
    t = Clamp01(t);
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}
struct Color32 {
    uint8_t r = 255, g = 255, b = 255, a = 255;
    Color32() = default;
    Color32(uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha = 255) : r(red), g(green), b(blue), a(alpha) {}
    Color32(Color c)
        : r(uint8_t(Clamp01(c.r) * 255 + 0.5f)),
          g(uint8_t(Clamp01(c.g) * 255 + 0.5f)),
          b(uint8_t(Clamp01(c.b) * 255 + 0.5f)),
          a(uint8_t(Clamp01(c.a) * 255 + 0.5f)) {}
    operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
    bool operator==(const Color32&) const = default;
};

/// Axis-parallel rectangle, y up: (x, y) is the lower left corner.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
    float Right() const { return x + width; }
    float Top() const { return y + height; }
    Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    bool Contains(Vector2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
    bool operator==(const Rect&) const = default;
};

/// `a * b` applies `b` first.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static Quaternion Identity() { return {}; }
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    /// Turns about z, then x, then y.
    static Quaternion Euler(float x, float y, float z);
    static Quaternion Euler(Vector3 degrees) { return Euler(degrees.x, degrees.y, degrees.z); }
    /// z along `forward`, y as near to `up` as possible; identity when that is not defined.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::Up());
    static Quaternion FromTo(Vector3 from, Vector3 to);

    Vector3 EulerAngles() const;  ///< each 0 .. 360
    Quaternion Normalized() const;
    Quaternion Inverse() const { return {-x, -y, -z, w}; }
    bool IsFinite() const { return std::isfinite(x) && std::isfinite(y) && std::isfinite(z) && std::isfinite(w); }

    Quaternion operator*(Quaternion b) const {
        return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y + y * b.w + z * b.x - x * b.z,
                w * b.z + z * b.w + x * b.y - y * b.x, w * b.w - x * b.x - y * b.y - z * b.z};
    }
    Vector3 operator*(Vector3 v) const {
        Vector3 q{x, y, z};
        Vector3 t = Cross(q, v) * 2;
        return v + t * w + Cross(q, t);
    }
    bool operator==(const Quaternion& b) const { return std::fabs(x * b.x + y * b.y + z * b.z + w * b.w) > 0.999999f; }
};
inline float Dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
float Angle(Quaternion a, Quaternion b);
Quaternion Slerp(Quaternion a, Quaternion b, float t);  ///< the short way, t clamped
Quaternion Nlerp(Quaternion a, Quaternion b, float t);  ///< the short way, t clamped
Quaternion RotateTowards(Quaternion from, Quaternion to, float maxDegrees);

/// Column-major, for column vectors: `a * b` applies `b` first.
struct Matrix4 {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix4 Pose(Vector3 position, Quaternion rotation, Vector3 scale = Vector3::One());
    /// Depth -1 .. 1, for a camera space that looks along -z.
    static Matrix4 Perspective(float verticalDegrees, float aspect, float nearPlane, float farPlane);
    static Matrix4 Orthographic(float left, float right, float bottom, float top, float nearPlane, float farPlane);

    float& At(int row, int column) { return m[column * 4 + row]; }
    float At(int row, int column) const { return m[column * 4 + row]; }
    Matrix4 operator*(const Matrix4& b) const;
    Vector4 operator*(Vector4 v) const;
    Vector3 Point(Vector3 p) const {
        return {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
                m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
    }
    Vector3 Direction(Vector3 d) const {
        return {m[0] * d.x + m[4] * d.y + m[8] * d.z, m[1] * d.x + m[5] * d.y + m[9] * d.z,
                m[2] * d.x + m[6] * d.y + m[10] * d.z};
    }
    Matrix4 Inverse() const;  ///< all zero for a singular matrix
    Matrix4 Transposed() const;
};

/// Axis-parallel box in space.
struct Bounds {
    Vector3 min, max;

    static Bounds Around(Vector3 center, Vector3 size) { return {center - size * 0.5f, center + size * 0.5f}; }
    Vector3 Center() const { return (min + max) * 0.5f; }
    Vector3 Size() const { return max - min; }
    Vector3 HalfSize() const { return (max - min) * 0.5f; }
    void Include(Vector3 p) { min = Min(min, p), max = Max(max, p); }
    bool Contains(Vector3 p) const {
        return p.x >= min.x && p.y >= min.y && p.z >= min.z && p.x <= max.x && p.y <= max.y && p.z <= max.z;
    }
    bool Overlaps(const Bounds& b) const {
        return min.x <= b.max.x && max.x >= b.min.x && min.y <= b.max.y && max.y >= b.min.y && min.z <= b.max.z &&
               max.z >= b.min.z;
    }
    Bounds Transformed(const Matrix4& by) const;
};

}  // namespace engine
