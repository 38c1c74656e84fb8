#pragma once

#include <vector>

#include "engine/ui/Graphic.h"
#include "game/core/Game.h"

/// A radar chart: a polygon with a corner on each axis.
class UIRadar final : public Graphic {
public:
    struct PointColor {
        Vector3 Point;  ///< end of the axis, at 100
        engine::Color color;
        static void Describe(ClassDescription<PointColor>& about);
    };
    static void Describe(ClassDescription<UIRadar>& about);

    std::vector<PointColor> PointColorList;

    /// One value per axis, 100 for its end. Larger ones than 110 become 110, in the caller's list as well.
    void ResetData(std::vector<float>& data);

    void FillMesh(UiMesh& mesh) override;
    void OnStart() override;

private:
    std::vector<float> values;  ///< empty without enough axes
};
