#include "game/cars/collision/BoxBoundingVolume.h"

#include "game/cars/collision/MathUtil.h"

namespace {

constexpr float BB_EPSILON = 1.1920929e-7f;

/// The latest first contact over all axes so far, and the axis that gave it.
struct LatestContact {
    float time = 0;
    int type = 0;    ///< 0 none, 1 to 3 axes of box 0, 4 to 6 of box 1, 7 to 15 pairs of edges
    float side = 0;  ///< +1 when box 1 lies on the positive side of the axis
};

/// The projected distance of the centres moves from p to q within t, the projected radii add up to r. False when the
/// axis keeps the boxes apart all the time.
bool BB_FIND0(float p, float q, float r, float t, LatestContact& latest, int axis) {
    float side, contact;
    if (p > r) {
        if (q > r) return false;
        side = 1, contact = (r - p) * t / (q - p);
    } else if (p < -r) {
        if (q < -r) return false;
        side = -1, contact = -(p + r) * t / (q - p);
    } else {
        return true;
    }
    // Of two axes with all but equal times the earlier one keeps the contact.
    if (contact > latest.time + BB_EPSILON) latest = {contact, axis, side};
    return true;
}

float Sign(float v) { return v > 0 ? 1.0f : v < 0 ? -1.0f : 0.0f; }

Vector3 PointOfBox(const Box& box, float time, Vector3 velocity, const float (&coordinates)[3]) {
    return box.GetPoint(coordinates[0], coordinates[1], coordinates[2]) + velocity * time;
}

/// Unit length; an arbitrary direction stands in for none.
Vector3 UnitNormal(Vector3 normal) {
    float squared = normal.SquaredLength();
    if (std::fabs(squared - 1) <= BB_EPSILON) return normal;
    return squared > BB_EPSILON ? normal / std::sqrt(squared) : Vector3::Right();
}

/// Puts a point that all but reaches a face of the moved box onto that face.
void SnapToBox(const Box& box, float time, Vector3 velocity, Vector3& point) {
    Vector3 center = box.m_kCenter + velocity * time, offset = point - center;
    point = center;
    for (int k = 0; k < 3; ++k) {
        float u = Dot(offset, box.m_akAxis[k]), extent = box.m_afExtent[k];
        if (u > 0.99f * extent) u = extent;
        else if (u < -0.99f * extent) u = -extent;
        point += box.m_akAxis[k] * u;
    }
}

}  // namespace

bool BoxBoundingVolume::BoxBoxFindIntersect(float fTime, const BoxBoundingVolume& kABV0, Vector3 kV0,
                                            const BoxBoundingVolume& kABV1, Vector3 kV1, float& fIntrTime,
                                            Vector3& kIntrPt, bool bCalcNormals, Vector3& kNormal0, Vector3& kNormal1) {
    const Box &box0 = kABV0.m_kBox, &box1 = kABV1.m_kBox;
    const auto &A = box0.m_akAxis, &B = box1.m_akAxis;
    const auto &EA = box0.m_afExtent, &EB = box1.m_afExtent;
    LatestContact latest;
    fIntrTime = 0;
    auto isApart = [&](bool separates) {
        fIntrTime = latest.time;
        return separates;
    };

    Vector3 D = box1.m_kCenter - box0.m_kCenter, W = kV1 - kV0, DT = D + W * fTime;
    float c[3][3], size[3][3], AD[3], ADT[3];  // size is |c|

    for (int i = 0; i < 3; ++i) {
        for (int j = 0; j < 3; ++j) c[i][j] = Dot(A[i], B[j]), size[i][j] = std::fabs(c[i][j]);
        AD[i] = Dot(A[i], D), ADT[i] = Dot(A[i], DT);
        float r = EA[i] + EB[0] * size[i][0] + EB[1] * size[i][1] + EB[2] * size[i][2];
        if (!BB_FIND0(AD[i], ADT[i], r, fTime, latest, 1 + i)) return isApart(false);
    }
    for (int j = 0; j < 3; ++j) {
        float r = EA[0] * size[0][j] + EA[1] * size[1][j] + EA[2] * size[2][j] + EB[j];
        if (!BB_FIND0(Dot(B[j], D), Dot(B[j], DT), r, fTime, latest, 4 + j)) return isApart(false);
    }
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j) {
            int i1 = (i + 1) % 3, i2 = (i + 2) % 3, j1 = (j + 1) % 3, j2 = (j + 2) % 3;
            float p = c[i1][j] * AD[i2] - c[i2][j] * AD[i1], q = c[i1][j] * ADT[i2] - c[i2][j] * ADT[i1];
            float r = EA[i1] * size[i2][j] + EA[i2] * size[i1][j] + EB[j1] * size[i][j2] + EB[j2] * size[i][j1];
            if (!BB_FIND0(p, q, r, fTime, latest, 7 + 3 * i + j)) return isApart(false);
        }

    fIntrTime = latest.time;
    float side = latest.side;
    if (latest.type == 0) {
        kIntrPt = (box0.m_kCenter + box1.m_kCenter) / 2;
        if (bCalcNormals) kNormal0 = UnitNormal(kIntrPt - box0.m_kCenter);
    } else if (latest.type < 4) {
        int i = latest.type - 1;
        float y[3];
        for (int j = 0; j < 3; ++j) y[j] = -side * EB[j] * Sign(c[i][j]);
        kIntrPt = PointOfBox(box1, fIntrTime, kV1, y);
        RefinePoint(fTime, kABV1, kV1, kABV0, kV0, fIntrTime, kIntrPt);
        if (bCalcNormals) kNormal0 = A[i] * side;
    } else if (latest.type < 7) {
        int j = latest.type - 4;
        float x[3];
        for (int i = 0; i < 3; ++i) x[i] = side * EA[i] * Sign(c[i][j]);
        kIntrPt = PointOfBox(box0, fIntrTime, kV0, x);
        RefinePoint(fTime, kABV0, kV0, kABV1, kV1, fIntrTime, kIntrPt);
        if (bCalcNormals) kNormal0 = B[j] * side;
    } else {
        int i = (latest.type - 7) / 3, j = (latest.type - 7) % 3;
        int i1 = (i + 1) % 3, i2 = (i + 2) % 3, j1 = (j + 1) % 3, j2 = (j + 2) % 3;
        // Which edge of either box, then the point on box 0's edge that is closest to box 1's.
        float x[3]{}, y1 = -side * EB[j1] * Sign(c[i][j2]), y2 = side * EB[j2] * Sign(c[i][j1]);
        x[i1] = -side * EA[i1] * Sign(c[i2][j]);
        x[i2] = side * EA[i2] * Sign(c[i1][j]);
        Vector3 between = D + W * fIntrTime;
        float notParallel = 1 - c[i][j] * c[i][j];
        if (std::fabs(notParallel) > 1e-6f)
            x[i] = (Dot(A[i], between) + (x[i1] * c[i1][j] + x[i2] * c[i2][j] - Dot(B[j], between)) * c[i][j] +
                    c[i][j1] * y1 + c[i][j2] * y2) /
                   notParallel;
        kIntrPt = PointOfBox(box0, fIntrTime, kV0, x);
        RefinePoint(fTime, kABV0, kV0, kABV1, kV1, fIntrTime, kIntrPt);
        if (bCalcNormals) kNormal0 = UnitNormal(Cross(A[i], B[j]) * side);
    }
    if (bCalcNormals) kNormal1 = -kNormal0;
    return true;
}

void BoxBoundingVolume::RefinePoint(float fTime, const BoxBoundingVolume& pkBBV0, Vector3 pkV0,
                                    const BoxBoundingVolume& pkBBV1, Vector3 pkV1, float fIntrTime, Vector3& kIntrPt0) {
    const SphereBoundingVolume probe(0.01f, kIntrPt0);
    if (!BoxSphereTestIntersect(fTime, pkBBV0, pkV0, probe, {})) SnapToBox(pkBBV0.m_kBox, fIntrTime, pkV0, kIntrPt0);
    if (!BoxSphereTestIntersect(fTime, pkBBV1, pkV1, probe, {})) SnapToBox(pkBBV1.m_kBox, fIntrTime, pkV1, kIntrPt0);
}

bool BoxBoundingVolume::BoxSphereTestIntersect(float fTime, const BoxBoundingVolume& kBV0, Vector3 kV0,
                                               const SphereBoundingVolume& kBV1, Vector3 kV1) {
    const Box& box = kBV0.m_kBox;
    Vector3 center = kBV1.GetCenter(), offset = center - box.m_kCenter;
    bool isInside = true;
    for (int k = 0; k < 3 && isInside; ++k) isInside = std::fabs(Dot(offset, box.m_akAxis[k])) <= box.m_afExtent[k];
    if (isInside) return true;

    Vector3 W = kV1 - kV0;
    float segment, x, y, z;
    float squaredDistance = W == Vector3{} ? MathUtil::Compute(center, box, x, y, z)
                                           : MathUtil::Compute(Segment{center, W * fTime}, box, segment, x, y, z);
    return squaredDistance <= kBV1.GetRadius() * kBV1.GetRadius();
}
