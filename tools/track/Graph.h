// The waypoints of a track, and all that laps, AI drivers and the race view read from them.
#pragma once

#include "tools/track/Roads.h"
#include "tools/track/SceneText.h"

namespace track {

struct WayPoint {
    int id = 0, road = 0;
    float station = 0;  ///< m along its own road
    float length =
        0;  ///< m along the main road from the first waypoint; on a branch as far as the road that it replaces
    int next = 0;
    std::vector<int> branches;  ///< first points of those that leave here
    bool isShared = false;      ///< passed by cars of two roads
};

class Graph {
public:
    Graph(const Roads& roads, const TrackPlan& plan);

    const std::vector<WayPoint>& Points() const { return points; }
    int MainCount() const { return mainCount; }
    RoadFrame FrameOf(const WayPoint& point) const;
    /// The object with the component that the race finds by its name, one child for each waypoint.
    ObjectText Text(const std::string& name, const std::vector<Value>& jumpBoards) const;
    /// The last waypoint at or before a place of the main road.
    int PointBefore(float station) const;
    int FirstOfBranch(size_t road) const { return sections[road].first; }

private:
    struct Section {
        int fork = 0, join = 0, first = -1, last = -1;
        float length = 0, mainLength = 0;
    };
    void PlaceMain();
    void PlaceBranch(size_t road);
    float MainStation(float station) const;  ///< from the first waypoint on
    Value SectionsText() const;
    Value GlareText(const WayPoint& point) const;
    Value LooksText(std::vector<Value>& cubes) const;
    Value DrivingPoints(const WayPoint& from, int next, int& pointId) const;
    Value CurvesText() const;
    std::vector<Value> CurveTypes(const WayPoint& point) const;

    const Roads& roads;
    const TrackPlan& plan;
    std::vector<WayPoint> points;
    std::vector<Section> sections;
    int mainCount = 0;
};

}  // namespace track
