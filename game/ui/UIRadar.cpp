/*
 * Draws a radar chart as a filled polygon with a corner per axis, each scaled from the origin by
 * its value in percent; OnStart and ResetData set the values that FillMesh turns into vertices.
 */
#include "game/ui/UIRadar.h"

#include <algorithm>

#include "engine/classes/Describe.h"

void UIRadar::PointColor::Describe(ClassDescription<PointColor>& about) {
    about.Field("Point", &PointColor::Point);
    about.Field("color", &PointColor::color);
}

void UIRadar::Describe(ClassDescription<UIRadar>& about) {
    about.Base<Graphic>();
    about.ForScripts();
    about.Operation("ResetData", &UIRadar::ResetData);
    about.NotForScripts();
    about.Field("PointColorList", &UIRadar::PointColorList);
}

void UIRadar::OnStart() {
    if (PointColorList.size() < 3) return Log::Error("雷达图顶点个数不少于3个");
    if (values.empty()) values.assign(PointColorList.size(), 100);
    MarkDirty();
}

void UIRadar::ResetData(std::vector<float>& data) {
    if (PointColorList.size() < 3 || data.size() < PointColorList.size()) return;
    // Caps the caller's own vector too: 130 becomes 110, a corner at most a tenth beyond its full
    // position.
    for (size_t i = 0; i < PointColorList.size(); ++i) data[i] = std::min(data[i], 110.0f);
    values.assign(data.begin(), data.begin() + PointColorList.size());
    MarkDirty();
}

void UIRadar::FillMesh(UiMesh& mesh) {
    if (values.size() < 4) return;
    const Vector2 corners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    for (size_t i = 0; i < values.size(); ++i) {
        const PointColor& axis = PointColorList[i];
        // A value of 50 halves the distance from the origin and also the colour, alpha included.
        float share = values[i] / 100;
        engine::Color shown{axis.color.r * share, axis.color.g * share, axis.color.b * share, axis.color.a * share};
        mesh.vertices.push_back({.position = axis.Point * share, .color = shown, .uv = corners[i % 4]});
    }
    // A fan around the first corner: five values give 0-1-2, 0-2-3 and 0-3-4.
    for (uint32_t i = 1; i + 1 < values.size(); ++i) mesh.AddTriangle(0, i, i + 1);
}
