// One waypoint of a track. Its trigger tells cars that they pass it.
#pragma once

#include "game/track/WayPointTypes.h"

class WaypointGizmos final : public Component {
public:
    static void Describe(ClassDescription<WaypointGizmos>& about);
    static constexpr int leftSwichNum = 5;  ///< from a right-hand curve type to the left-hand one of the same size

    bool hasBranch() const { return !nextBranchIds.empty(); }
    const RoadAssetList* GetRoadAssetList(int nextWaypointId) const;

    int id = 0;      ///< also its place in the graph
    int roadId = 0;  ///< 0 main road, k branch k
    int nextId = 0;
    std::vector<int> nextBranchIds;
    float length = 0;  ///< m from the track's origin
    float intervalLengthToNext = 0, nextPointAngle = 0;
    float roadWidth = 0;  ///< m
    RoadType pointRoadType = RoadType::Straight;
    float curveRadius = 0;  ///< m
    std::vector<RoadAssetList> roadAssetPointsSet;
    std::vector<WaypointJumpboard> jumpboardLst;
    std::vector<WaypointJumpboard> runtimeJumpboardLst;  ///< those that can be used in this race
    /// One, or at a point where roads join one per incoming road, the main road's first.
    std::vector<Curve_Type> type;
    int matId = 0;
    bool useWeather = false;
    ToneMappingSetting toneMappingSettig;
};
