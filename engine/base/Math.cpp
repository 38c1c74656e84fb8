/*
 * Geometry for vectors, rotations, matrices and boxes. Angles go in and come out in degrees and
 * are turned into radians only around the trigonometric calls. Matrices are stored column by
 * column, so the entry at a row and column is m[column * 4 + row] and a translation sits in m[12]
 * to m[14]. Lengths or angles too small to divide by are caught first and get a plain fallback,
 * and the turning functions for vectors are built on those for quaternions.
 */
#include "engine/base/Math.h"

#include <iterator>

namespace engine {

// The clamp keeps rounding from pushing the cosine past 1, where acos gives NaN. A vector of
// almost no length gives 0.
float Angle(Vector3 a, Vector3 b) {
    float lengths = std::sqrt(a.SquaredLength() * b.SquaredLength());
    if (lengths < nearZeroLength * nearZeroLength) return 0;
    return std::acos(std::clamp(Dot(a, b) / lengths, -1.0f, 1.0f)) * radiansToDegrees;
}

// The size is the full angle between `a` and `b`, not the one seen along `axis`; the axis only
// chooses the sign. From x to y about z it is +90, from y to x -90.
float SignedAngle(Vector3 a, Vector3 b, Vector3 axis) {
    float angle = Angle(a, b);
    return Dot(axis, Cross(a, b)) < 0 ? -angle : angle;
}

// `onto` may have any length: (3, 4, 0) onto (2, 0, 0) is scaled by 6 / 4 and gives (3, 0, 0). A
// zero `onto` gives zero, so ProjectOnPlane then returns `v` unchanged.
Vector3 Project(Vector3 v, Vector3 onto) {
    float squared = onto.SquaredLength();
    return squared < nearZeroLength * nearZeroLength ? Vector3{} : onto * (Dot(v, onto) / squared);
}

Vector3 ProjectOnPlane(Vector3 v, Vector3 planeNormal) { return v - Project(v, planeNormal); }

// The normal must have length 1. With normal (0, 1, 0), (1, -1, 0) becomes (1, 1, 0).
Vector3 Reflect(Vector3 v, Vector3 planeNormal) { return v - planeNormal * (2 * Dot(v, planeNormal)); }

namespace {
/// Any unit vector square to `v`, the same one for the same `v`.
Vector3 StablePerpendicular(Vector3 v) {
    Vector3 side = Cross(Vector3::Up(), v);
    // Up and `v` on one line have no usable cross product; Right can't be on that line as well.
    if (side.SquaredLength() < nearZeroLength) side = Cross(Vector3::Right(), v);
    return side.Normalized();
}
}  // namespace

// Turns the direction and blends the length separately: halfway from (2, 0, 0) to (0, 4, 0) is 45
// degrees round with length 3.
Vector3 Slerp(Vector3 a, Vector3 b, float t) {
    t = Clamp01(t);
    float lengthA = a.Length(), lengthB = b.Length();
    if (lengthA < nearZeroLength || lengthB < nearZeroLength) return Lerp(a, b, t);
    Vector3 from = a / lengthA, to = b / lengthB;
    float length = lengthA + (lengthB - lengthA) * t;
    float cosine = std::clamp(Dot(from, to), -1.0f, 1.0f);
    // Nearly equal directions have a cross product too short to give an axis, so they are blended
    // straight.
    if (cosine > 0.99999f) return Lerp(from, to, t).Normalized() * length;
    // Opposite directions leave the axis open; a fixed perpendicular makes the same input take the
    // same way round each time.
    Vector3 axis = cosine < -0.99999f ? Cross(from, StablePerpendicular(from)) : Cross(from, to).Normalized();
    return Quaternion::AngleAxis(std::acos(cosine) * radiansToDegrees * t, axis) * from * length;
}

// Returns `to` itself once it is within reach, so repeated steps arrive exactly and don't swing
// around it.
Vector3 MoveTowards(Vector3 from, Vector3 to, float maxDistance) {
    Vector3 way = to - from;
    float length = way.Length();
    return length <= maxDistance || length < nearZeroLength ? to : from + way * (maxDistance / length);
}

// Direction and length have limits of their own. For vectors 90 degrees apart and a limit of 30,
// the Slerp goes a third of the way.
Vector3 RotateTowards(Vector3 from, Vector3 to, float maxDegrees, float maxLengthChange) {
    float lengthFrom = from.Length(), lengthTo = to.Length();
    if (lengthFrom < nearZeroLength || lengthTo < nearZeroLength) return MoveTowards(from, to, maxLengthChange);
    float angle = Angle(from, to);
    Vector3 direction =
        angle <= maxDegrees ? to / lengthTo : Slerp(from / lengthFrom, to / lengthTo, maxDegrees / angle);
    return direction * MoveTowards(lengthFrom, lengthTo, maxLengthChange);
}

// A quaternion holds half the angle: 90 degrees about y is (0, 0.707, 0, 0.707).
Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
    axis = axis.Normalized();
    float half = degrees * degreesToRadians * 0.5f;
    float s = std::sin(half);
    return {axis.x * s, axis.y * s, axis.z * s, std::cos(half)};
}

// The product applies z first, then x, then y. EulerAngles takes this same order apart, so change
// both together.
Quaternion Quaternion::Euler(float x, float y, float z) {
    float hx = x * degreesToRadians * 0.5f, hy = y * degreesToRadians * 0.5f, hz = z * degreesToRadians * 0.5f;
    Quaternion aboutX{std::sin(hx), 0, 0, std::cos(hx)};
    Quaternion aboutY{0, std::sin(hy), 0, std::cos(hy)};
    Quaternion aboutZ{0, 0, std::sin(hz), std::cos(hz)};
    return aboutY * aboutX * aboutZ;
}

namespace {
// Needs unit axes square to each other, with right x up = forward. The branches pick a component
// of at least a half to divide by, so `s` doesn't come near zero. A half turn about y has trace -1
// and up.y = 1, which gives s = 4 and y = 1.
Quaternion FromAxes(Vector3 right, Vector3 up, Vector3 forward) {
    float trace = right.x + up.y + forward.z;
    Quaternion q;
    if (trace > 0) {
        float s = std::sqrt(trace + 1) * 2;
        q = {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4};
    } else if (right.x > up.y && right.x > forward.z) {
        float s = std::sqrt(1 + right.x - up.y - forward.z) * 2;
        q = {s / 4, (right.y + up.x) / s, (forward.x + right.z) / s, (up.z - forward.y) / s};
    } else if (up.y > forward.z) {
        float s = std::sqrt(1 + up.y - right.x - forward.z) * 2;
        q = {(right.y + up.x) / s, s / 4, (up.z + forward.y) / s, (forward.x - right.z) / s};
    } else {
        float s = std::sqrt(1 + forward.z - right.x - up.y) * 2;
        q = {(forward.x + right.z) / s, (up.z + forward.y) / s, s / 4, (right.y - up.x) / s};
    }
    return q.Normalized();
}
}  // namespace

// `up` is only a hint and needn't be square to `forward`; the true up is rebuilt from the other
// two axes. If both lie on one line there is no right, and the default rotation is returned.
Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
    forward = forward.Normalized();
    Vector3 right = Cross(up, forward).Normalized();
    if (right.SquaredLength() == 0) return {};
    return FromAxes(right, Cross(forward, right), forward);
}

Quaternion Quaternion::FromTo(Vector3 from, Vector3 to) {
    from = from.Normalized(), to = to.Normalized();
    if (from.SquaredLength() == 0 || to.SquaredLength() == 0) return {};
    float cosine = Dot(from, to);
    // For opposite vectors the cross product and 1 + cosine both vanish, so a half turn about some
    // perpendicular stands in.
    if (cosine < -0.99999f) return AngleAxis(180, StablePerpendicular(from));
    Vector3 axis = Cross(from, to);
    // Sine and 1 + cosine stand in the same ratio as sine and cosine of half the angle, so
    // normalizing gives the rotation without an acos.
    return Quaternion{axis.x, axis.y, axis.z, 1 + cosine}.Normalized();
}

// Gives angles from 0 up to but not including 360. They may differ from those given to Euler for
// the same rotation: (120, 0, 0) comes back as (60, 180, 180).
Vector3 Quaternion::EulerAngles() const {
    auto wrap = [](float radians) {
        float degrees = radians * radiansToDegrees;
        if (degrees < 0) degrees += 360;
        // A tiny negative angle plus 360 rounds to 360 itself, which has to become 0.
        return degrees >= 360 ? 0 : degrees;
    };
    float sinX = 2 * (w * x - y * z);
    if (std::fabs(sinX) > 0.99999f) {  // looking straight up or down: the turn about z is part of that about y
        return {wrap(std::copysign(pi / 2, sinX)), wrap(2 * std::atan2(y, w)), 0};
    }
    return {wrap(std::asin(sinX)), wrap(std::atan2(2 * (x * z + w * y), 1 - 2 * (x * x + y * y))),
            wrap(std::atan2(2 * (x * y + w * z), 1 - 2 * (x * x + z * z)))};
}

Quaternion Quaternion::Normalized() const {
    float length = std::sqrt(x * x + y * y + z * z + w * w);
    // Written as a negation so that NaN components also give the default rotation.
    if (!(length > nearZeroLength)) return {};
    return {x / length, y / length, z / length, w / length};
}

// q and -q are the same rotation, hence the fabs. Less than about 0.16 degrees counts as 0, and
// RotateTowards then goes straight to its target.
float Angle(Quaternion a, Quaternion b) {
    float cosine = std::min(std::fabs(Dot(a, b)), 1.0f);
    return cosine > 0.999999f ? 0 : std::acos(cosine) * 2 * radiansToDegrees;
}

Quaternion Nlerp(Quaternion a, Quaternion b, float t) {
    t = Clamp01(t);
    // Flipping the sign of `b` takes the shorter way round.
    float s = Dot(a, b) < 0 ? -t : t;
    return Quaternion{a.x * (1 - t) + b.x * s, a.y * (1 - t) + b.y * s, a.z * (1 - t) + b.z * s,
                      a.w * (1 - t) + b.w * s}
        .Normalized();
}

Quaternion Slerp(Quaternion a, Quaternion b, float t) {
    t = Clamp01(t);
    float cosine = Dot(a, b);
    float sign = cosine < 0 ? -1.0f : 1.0f;
    cosine = std::fabs(cosine);
    // The sine below would be close to zero here. Nlerp gets `b` unflipped because it does its own
    // sign test.
    if (cosine > 0.9995f) return Nlerp(a, b, t);
    float angle = std::acos(cosine), sine = std::sin(angle);
    float fromA = std::sin((1 - t) * angle) / sine, fromB = sign * std::sin(t * angle) / sine;
    return {a.x * fromA + b.x * fromB, a.y * fromA + b.y * fromB, a.z * fromA + b.z * fromB, a.w * fromA + b.w * fromB};
}

Quaternion RotateTowards(Quaternion from, Quaternion to, float maxDegrees) {
    float angle = Angle(from, to);
    return angle <= maxDegrees || angle == 0 ? to : Slerp(from, to, maxDegrees / angle);
}

// Scales first, then rotates, then moves: the columns are the scaled axes, followed by the
// position.
Matrix4 Matrix4::Pose(Vector3 position, Quaternion rotation, Vector3 scale) {
    Vector3 right = rotation * Vector3{scale.x, 0, 0};
    Vector3 up = rotation * Vector3{0, scale.y, 0};
    Vector3 forward = rotation * Vector3{0, 0, scale.z};
    return {{right.x, right.y, right.z, 0, up.x, up.y, up.z, 0, forward.x, forward.y, forward.z, 0, position.x,
             position.y, position.z, 1}};
}

// Looks along -z and maps depth to -1 at the near plane and 1 at the far one. With planes at 1 and
// 3, m[10] is -2 and m[14] is -3: z = -3 gives 6 - 3 = 3, divided by w = 3 makes 1.
Matrix4 Matrix4::Perspective(float verticalDegrees, float aspect, float nearPlane, float farPlane) {
    float f = 1 / std::tan(verticalDegrees * degreesToRadians * 0.5f);
    Matrix4 p;
    p.m[0] = f / aspect, p.m[5] = f;
    p.m[10] = (farPlane + nearPlane) / (nearPlane - farPlane), p.m[11] = -1;
    p.m[14] = 2 * farPlane * nearPlane / (nearPlane - farPlane), p.m[15] = 0;
    return p;
}

// Maps the box to -1 to 1 on each axis: left 0 and right 10 give x * 0.2 - 1. Depth runs along -z
// as in Perspective.
Matrix4 Matrix4::Orthographic(float left, float right, float bottom, float top, float nearPlane, float farPlane) {
    Matrix4 p;
    p.m[0] = 2 / (right - left), p.m[5] = 2 / (top - bottom), p.m[10] = -2 / (farPlane - nearPlane);
    p.m[12] = -(right + left) / (right - left), p.m[13] = -(top + bottom) / (top - bottom);
    p.m[14] = -(farPlane + nearPlane) / (farPlane - nearPlane);
    return p;
}

// The product applies `b` first and this matrix second.
Matrix4 Matrix4::operator*(const Matrix4& b) const {
    Matrix4 r;
    for (int c = 0; c < 4; ++c)
        for (int row = 0; row < 4; ++row)
            r.m[c * 4 + row] = m[row] * b.m[c * 4] + m[4 + row] * b.m[c * 4 + 1] + m[8 + row] * b.m[c * 4 + 2] +
                               m[12 + row] * b.m[c * 4 + 3];
    return r;
}

Vector4 Matrix4::operator*(Vector4 v) const {
    return {m[0] * v.x + m[4] * v.y + m[8] * v.z + m[12] * v.w, m[1] * v.x + m[5] * v.y + m[9] * v.z + m[13] * v.w,
            m[2] * v.x + m[6] * v.y + m[10] * v.z + m[14] * v.w, m[3] * v.x + m[7] * v.y + m[11] * v.z + m[15] * v.w};
}

Matrix4 Matrix4::Transposed() const {
    Matrix4 r;
    for (int c = 0; c < 4; ++c)
        for (int row = 0; row < 4; ++row) r.m[c * 4 + row] = m[row * 4 + c];
    return r;
}

Matrix4 Matrix4::Inverse() const {
    // Cofactors from the 2x2 minors of the upper and the lower two rows.
    auto a = [this](int row, int column) { return m[column * 4 + row]; };
    float s0 = a(0, 0) * a(1, 1) - a(1, 0) * a(0, 1), s1 = a(0, 0) * a(1, 2) - a(1, 0) * a(0, 2);
    float s2 = a(0, 0) * a(1, 3) - a(1, 0) * a(0, 3), s3 = a(0, 1) * a(1, 2) - a(1, 1) * a(0, 2);
    float s4 = a(0, 1) * a(1, 3) - a(1, 1) * a(0, 3), s5 = a(0, 2) * a(1, 3) - a(1, 2) * a(0, 3);
    float c5 = a(2, 2) * a(3, 3) - a(3, 2) * a(2, 3), c4 = a(2, 1) * a(3, 3) - a(3, 1) * a(2, 3);
    float c3 = a(2, 1) * a(3, 2) - a(3, 1) * a(2, 2), c2 = a(2, 0) * a(3, 3) - a(3, 0) * a(2, 3);
    float c1 = a(2, 0) * a(3, 2) - a(3, 0) * a(2, 2), c0 = a(2, 0) * a(3, 1) - a(3, 0) * a(2, 1);
    float determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    Matrix4 r;
    // A matrix without an inverse gives all zeros, not the identity. Only an exact zero counts, so
    // nearly flat matrices still yield very large entries.
    if (determinant == 0 || !std::isfinite(determinant)) {
        std::fill(std::begin(r.m), std::end(r.m), 0.0f);
        return r;
    }
    float d = 1 / determinant;
    r.At(0, 0) = (a(1, 1) * c5 - a(1, 2) * c4 + a(1, 3) * c3) * d;
    r.At(0, 1) = (-a(0, 1) * c5 + a(0, 2) * c4 - a(0, 3) * c3) * d;
    r.At(0, 2) = (a(3, 1) * s5 - a(3, 2) * s4 + a(3, 3) * s3) * d;
    r.At(0, 3) = (-a(2, 1) * s5 + a(2, 2) * s4 - a(2, 3) * s3) * d;
    r.At(1, 0) = (-a(1, 0) * c5 + a(1, 2) * c2 - a(1, 3) * c1) * d;
    r.At(1, 1) = (a(0, 0) * c5 - a(0, 2) * c2 + a(0, 3) * c1) * d;
    r.At(1, 2) = (-a(3, 0) * s5 + a(3, 2) * s2 - a(3, 3) * s1) * d;
    r.At(1, 3) = (a(2, 0) * s5 - a(2, 2) * s2 + a(2, 3) * s1) * d;
    r.At(2, 0) = (a(1, 0) * c4 - a(1, 1) * c2 + a(1, 3) * c0) * d;
    r.At(2, 1) = (-a(0, 0) * c4 + a(0, 1) * c2 - a(0, 3) * c0) * d;
    r.At(2, 2) = (a(3, 0) * s4 - a(3, 1) * s2 + a(3, 3) * s0) * d;
    r.At(2, 3) = (-a(2, 0) * s4 + a(2, 1) * s2 - a(2, 3) * s0) * d;
    r.At(3, 0) = (-a(1, 0) * c3 + a(1, 1) * c1 - a(1, 2) * c0) * d;
    r.At(3, 1) = (a(0, 0) * c3 - a(0, 1) * c1 + a(0, 2) * c0) * d;
    r.At(3, 2) = (-a(3, 0) * s3 + a(3, 1) * s1 - a(3, 2) * s0) * d;
    r.At(3, 3) = (a(2, 0) * s3 - a(2, 1) * s1 + a(2, 2) * s0) * d;
    return r;
}

// Absolute entries add up the farthest reach on each axis, without visiting eight corners: half
// size (2, 1, 0) turned 90 degrees about z becomes (1, 2, 0). The result encloses the turned box
// and can be larger than it, so transform the original bounds, not an earlier result. The extent
// ignores the bottom row, so projections don't fit here.
Bounds Bounds::Transformed(const Matrix4& by) const {
    Vector3 center = by.Point(Center()), half = HalfSize();
    Vector3 extent{std::fabs(by.m[0]) * half.x + std::fabs(by.m[4]) * half.y + std::fabs(by.m[8]) * half.z,
                   std::fabs(by.m[1]) * half.x + std::fabs(by.m[5]) * half.y + std::fabs(by.m[9]) * half.z,
                   std::fabs(by.m[2]) * half.x + std::fabs(by.m[6]) * half.y + std::fabs(by.m[10]) * half.z};
    return {center - extent, center + extent};
}

}  // namespace engine
