#pragma once

#include <memory>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class Mesh;
}

/// A chart's line: a flat strip of constant width through points, as wide as its rectangle; 150 is full height.
class UIV2ALine final : public Component {
public:
    static void Describe(ClassDescription<UIV2ALine>& about);

    float thickness = 0;
    std::vector<Vector3> verts;            ///< two per point
    std::vector<Ref<SceneObject>> objList;  ///< a marker at each of them

    void ResetLine(const std::vector<Vector2>& points);
    /// Corner of the strip's edge at `point`, `expend` units to the side.
    static Vector3 GetCrossPoint(Vector3 previous, Vector3 point, Vector3 next, float expend);
    /// From a chart's units into the rectangle.
    static void GetPointPos(float xLength, float yLength, float rectWidth, float rectHeight, Vector3& point);

    void OnCreate() override;

private:
    void MakeMarkers();
    std::shared_ptr<Mesh> mesh;
};
