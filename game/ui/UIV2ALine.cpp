/*
 * Builds the strip's mesh from the chart's points. ResetLine maps them into the rectangle with
 * GetPointPos, puts two corners at each one, joins neighbouring pairs by triangles and has a
 * marker set on each corner. The ends are cut straight up and down, while inner corners come from
 * GetCrossPoint, which lets the edges of two segments meet. OnCreate has to run first, since
 * ResetLine does nothing without the mesh.
 */
#include "game/ui/UIV2ALine.h"

#include <cmath>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/render/MeshShapes.h"
#include "engine/render/Renderer.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr float fullHeight = 150;  ///< in the chart's units
constexpr float depth = -0.01f;    ///< just before the view

/// A line through two points, a * x + b * y + c = 0.
struct Line {
    Vector3 start, end;
    // Infinite for a vertical line, NaN when both points are the same; GetCrossPoint handles both
    // cases.
    float Slope() const { return (end.y - start.y) / (end.x - start.x); }
};

// A positive distance moves to the right of the direction of travel: below a line that runs from
// left to right.
Line Beside(Vector3 from, Vector3 to, float distance) {
    Vector3 way = to - from, side = Vector3{way.y, -way.x, 0}.Normalized() * distance;
    return {from + side, to + side};
}

}  // namespace

void UIV2ALine::Describe(ClassDescription<UIV2ALine>& about) {
    about.ForScripts();
    about.Field("thickness", &UIV2ALine::thickness);
    about.State("verts", &UIV2ALine::verts);
    about.State("objList", &UIV2ALine::objList);
    about.Operation("ResetLine", &UIV2ALine::ResetLine);
}

void UIV2ALine::OnCreate() {
    mesh = std::make_shared<Mesh>();
    mesh->name = "v2aLine";
    Owner().GetOrAddComponent<MeshHolder>().mesh = mesh;
    Owner().GetOrAddComponent<MeshRenderer>().castsShadows = false;
}

void UIV2ALine::GetPointPos(float xLength, float yLength, float rectWidth, float rectHeight, Vector3& point) {
    // The rectangle's middle is the origin: with a length of 200 and a width of 400, x = 50
    // becomes -100.
    point = {point.x / xLength * rectWidth - rectWidth / 2, point.y / yLength * rectHeight - rectHeight / 2, depth};
}

void UIV2ALine::ResetLine(const std::vector<Vector2>& points) {
    if (points.empty() || !mesh) return;
    mesh->Clear();
    verts.clear();
    float length = points.back().x - points.front().x;
    if (length != 0) {  // else there is no scale
        Vector2 size = Owner().Rect().Size();
        std::vector<Vector3> mapped;
        for (Vector2 point : points) {
            mapped.push_back({point.x, point.y, 0});
            GetPointPos(length, fullHeight, size.x, size.y, mapped.back());
        }
        for (size_t i = 0; i < mapped.size(); ++i) {
            float half = thickness / 2;
            if (i == 0 || i + 1 == mapped.size()) {
                verts.push_back(mapped[i] - Vector3{0, half, 0});
                verts.push_back(mapped[i] + Vector3{0, half, 0});
            } else {
                // For points that run from left to right the lower corner comes first, as at the
                // ends; another order would twist the strip.
                verts.push_back(GetCrossPoint(mapped[i - 1], mapped[i], mapped[i + 1], half));
                verts.push_back(GetCrossPoint(mapped[i - 1], mapped[i], mapped[i + 1], -half));
            }
        }
        std::vector<uint32_t>& triangles = mesh->triangles.emplace_back();
        // Three points give six corners, so b takes 0 and 2, and two triangles are added each
        // time.
        for (uint32_t b = 0; b + 3 < verts.size(); b += 2)
            triangles.insert(triangles.end(), {b, b + 1, b + 2, b + 1, b + 3, b + 2});
    }
    mesh->positions = verts;
    mesh->Changed();
    MakeMarkers();
}

/// A cube at each corner of the strip.
void UIV2ALine::MakeMarkers() {
    // The markers of the previous line go first, also when the new one has no corners.
    for (const Ref<SceneObject>& marker : objList)
        if (marker) marker->Destroy();
    objList.clear();
    static const std::shared_ptr<Mesh> cube = MakeBox();
    for (size_t i = 0; i < verts.size(); ++i) {
        Ref<SceneObject> marker = SceneObject::Create(ToText(int(i)), &Place());
        marker->SetLayer(Owner().Layer());
        marker->Place().SetLocalPosition(verts[i]);
        marker->AddComponent<MeshHolder>().mesh = cube;
        marker->AddComponent<MeshRenderer>().sharedMaterials = Owner().GetComponent<MeshRenderer>()->sharedMaterials;
        objList.push_back(marker);
    }
}

Vector3 UIV2ALine::GetCrossPoint(Vector3 previous, Vector3 point, Vector3 next, float expend) {
    Line before = Beside(previous, point, expend), after = Beside(point, next, expend);
    Vector3 corner{before.end.x, before.end.y, depth};
    // Nearly straight on: the two edges already meet here.
    if ((before.end - after.start).Length() <= 0.01f) return corner;
    float k1 = before.Slope(), k2 = after.Slope();
    if (k1 == k2 || std::isnan(k1) || std::isnan(k2)) return corner;
    if (std::isinf(k1)) return {before.end.x, after.start.y + k2 * (before.end.x - after.start.x), depth};
    if (std::isinf(k2)) return {after.start.x, before.end.y + k1 * (after.start.x - before.end.x), depth};
    Vector3 l1{k1, -1, before.start.y - before.start.x * k1}, l2{k2, -1, after.start.y - after.start.x * k2};
    // Each line is y = k * x + c in the form (k, -1, c); the cross product of two such is their
    // common point times z. Here z is k2 - k1, not zero after the check above. The points (0, 0),
    // (10, 0), (20, 10) with expend 1 give (10.41, -1).
    Vector3 cross = Cross(l1, l2);
    return {cross.x / cross.z, cross.y / cross.z, depth};
}
