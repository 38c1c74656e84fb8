// An oriented box and the test of two such boxes that move at constant velocities without turning.
#pragma once

#include "game/cars/collision/BoundingVolumes.h"

class BoxBoundingVolume final : public IBoundingVolume {
public:
    BoxBoundingVolume(Vector3 kExtent, Vector3 kCenter, Vector3 kXAxis, Vector3 kYAxis, Vector3 kZAxis)
        : m_kBox{kCenter, {kXAxis, kYAxis, kZAxis}, {kExtent.x, kExtent.y, kExtent.z}} {}

    const std::array<Vector3, 3>& GetAxes() const { return m_kBox.m_akAxis; }
    Vector3 GetAxis(int iWhich) const { return m_kBox.m_akAxis[iWhich]; }
    const std::array<float, 3>& GetExtents() const { return m_kBox.m_afExtent; }
    float GetExtent(int i) const { return m_kBox.m_afExtent[i]; }
    Vector3 GetCenter() const { return m_kBox.m_kCenter; }
    const Box& GetBox() const { return m_kBox; }

    /// Do the boxes touch within 0 .. fTime? If so: when first, where, and the unit normals, kNormal0 from box 0 towards
    /// box 1. Boxes that overlap from the start touch at time 0, half way between their centres. On a "no" the point and
    /// the normals stay as they were.
    static bool BoxBoxFindIntersect(float fTime, const BoxBoundingVolume& kABV0, Vector3 kV0,
                                    const BoxBoundingVolume& kABV1, Vector3 kV1, float& fIntrTime, Vector3& kIntrPt,
                                    bool bCalcNormals, Vector3& kNormal0, Vector3& kNormal1);

private:
    static bool BoxSphereTestIntersect(float fTime, const BoxBoundingVolume& kBV0, Vector3 kV0,
                                       const SphereBoundingVolume& kBV1, Vector3 kV1);
    static void RefinePoint(float fTime, const BoxBoundingVolume& pkBBV0, Vector3 pkV0, const BoxBoundingVolume& pkBBV1,
                            Vector3 pkV1, float fIntrTime, Vector3& kIntrPt0);

    Box m_kBox;
};
