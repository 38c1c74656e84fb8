// The country around a track: hills that meet the road, mountains on the horizon, water, woods and villages.
#pragma once

#include <map>

#include "tools/track/Roads.h"
#include "tools/track/Shape.h"

namespace track {

class Land {
public:
    Land(const Roads& roads, const LandPlan& plan) : roads(roads), plan(plan) {}

    float HeightAt(float x, float z) const;
    /// The ground in pieces, small ones near the road.
    std::vector<Shape> Ground() const;
    bool HasWater() const { return plan.water > -500; }
    Shape Water() const;

    /// Trees and houses where they like to stand, in pieces that are drawn one by one. `models` by name; `taken` are
    /// places with their radius (y) that stay free.
    std::vector<Shape> Scenery(const std::map<std::string, Shape>& models, const std::vector<Vector3>& taken) const;
    static const std::vector<std::string>& ModelNames();

private:
    struct Spot {
        float outside, roadHeight;
        float heading;  ///< degrees, of the nearest road
    };
    Spot SpotAt(float x, float z) const;
    float BeyondShore(float x, float z) const;  ///< m out on the water, negative on land
    float Wild(float x, float z) const;         ///< as if there were no road
    float HeightNear(const Spot& spot, float wild) const;
    Color ColorOf(Vector3 center, Vector3 normal) const;
    void AddGround(std::vector<Shape>& pieces, float x, float z, float size) const;
    float DistanceToRoad(float x, float z, float size) const;

    const Roads& roads;
    const LandPlan& plan;
};

}  // namespace track
