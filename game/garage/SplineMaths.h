#pragma once

#include "game/core/Game.h"

class SplineMaths {
public:
    static void Describe(ClassDescription<SplineMaths>& about);
    /// On the cubic curve from p0 to p3, at t = 0 .. 1.
    static Vector2 CalculateBezierPoint(float t, Vector2 p0, Vector2 p1, Vector2 p2, Vector2 p3);
};
