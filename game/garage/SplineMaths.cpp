/*
 * Offers scripts the point at t on a cubic Bezier curve.
 */
#include "game/garage/SplineMaths.h"

#include "engine/classes/Describe.h"

void SplineMaths::Describe(ClassDescription<SplineMaths>& about) {
    about.ForScripts();
    about.StaticOperation("CalculateBezierPoint", &SplineMaths::CalculateBezierPoint);
}

Vector2 SplineMaths::CalculateBezierPoint(float t, Vector2 p0, Vector2 p1, Vector2 p2, Vector2 p3) {
    float u = 1 - t, uu = u * u, tt = t * t;
    // The weights add up to 1: t = 0.5 gives 0.125, 0.375, 0.375 and 0.125.
    return p0 * (u * uu) + p1 * (uu * 3 * t) + p2 * (tt * (u * 3)) + p3 * (tt * t);
}
