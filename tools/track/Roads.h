// The roads of a track: the main one and the branches that leave it and join it again, and how they lie to each other.
#pragma once

#include "tools/track/TrackPlan.h"

namespace track {

struct Road {
    RoadLine line;
    float width = 0;  ///< m, without the verges
    float wall = 0;   ///< m from the middle to the walls
    // of a branch, in metres along the main road and along itself
    float leaves = 0, joins = 0;       ///< where its middle begins and ends on the main road's
    float apartFrom = 0, apartTo = 0;  ///< between these the two are roads of their own, with walls between them
    int weight = 0;
    int planLine = 0;
};

/// Stretches of the main road on which it and a branch come apart or together: too wide to be one road, not yet two.
struct Split {
    float from, to;  ///< m along the main road; from < to, and `to` may lie beyond a loop's end
};

class Roads {
public:
    explicit Roads(const TrackPlan& plan);
    Roads Reversed() const;

    const Road& Main() const { return roads[0]; }
    const std::vector<Road>& All() const { return roads; }  ///< the main road first
    const std::vector<Split>& Splits() const { return splits; }

    /// A point of a road's surface; near the main road a branch lies in its plane.
    Vector3 Surface(size_t road, float station, float side) const;
    /// Between the walls of another road, moved inwards by `margin`.
    bool IsOnOther(size_t road, Vector3 point, float margin) const;
    /// What another road does to a wall at this place, on this side (-1 left, 1 right) of its own road.
    enum class Opening {
        None,
        Mouth,
        Wedge
    };  ///< stands; lies within the other road; would end in the point between both
    Opening OpeningAt(size_t road, Vector3 point, float side) const;
    /// To the nearest middle of any road, less half its width to the walls. Negative between walls.
    struct Near {
        size_t road;
        float station, side, outside;
        float height;  ///< of the road's surface there
    };
    Near NearestTo(Vector3 point) const;

    // start and finish, in metres along the main road
    float lineAt = 0, startAt = 0;

private:
    void AddBranch(const TrackPlan& plan, const BranchPlan& branch);
    void FindSplits();
    void CheckOverlaps() const;
    void Center();

    std::vector<Road> roads;
    std::vector<Split> splits;
};

}  // namespace track
