// What the text of a track says, checked piece by piece. content/README.md describes the text.
#pragma once

#include <string>
#include <vector>

#include "engine/classes/Value.h"
#include "tools/track/RoadLine.h"

namespace track {

using engine::Color;
using engine::Value;

struct BranchPlan {
    float from = 0, to = 0;  ///< m along the main road
    float width = 10;
    int weight = 50;  ///< percent of the AI cars that take it
    std::vector<RoadPiece> pieces;
    int line = 0;
};

/// A stretch shown with its own mirrored surroundings.
struct LookPlan {
    float from = 0, to = 0;
    std::string cube;
    bool weather = false;
    int line = 0;
    engine::Vector2 glare;  ///< middle grey and the light that turns white; zero: as the rest of the scene
    bool HasGlare() const { return glare.y > 0; }
};

/// A ramp. It pushes cars by `gain.x` km/h per second, `gain.y` at most.
struct BoardPlan {
    float at = 0, side = 0, length = 12, width = 5, rise = 1.5f;
    engine::Vector2 gain;
    int line = 0;
};

/// A model that stands beside the road for good.
struct PropPlan {
    std::string model;
    std::vector<float> stations;  ///< one per copy
    float side = 0, up = 0, turn = 0, scale = 1;
    bool isOnGround = true;  ///< of the land; else on the plane of the road
    int line = 0;
};

/// The country around.
struct LandPlan {
    int seed = 1;
    float hills = 12;      ///< m from valley to top, near the road
    float mountains = 90;  ///< m, at the horizon
    float water = -1000;   ///< m, height of the water
    float seaToward = 0;   ///< degrees, 0 along +z; where the land falls below the water
    float seaFrom = 1e6f;  ///< m from the middle of the track
    float trees = 1;       ///< how dense
    float houses = 0;      ///< how dense
};

struct TrackPlan {
    explicit TrackPlan(const std::string& text);

    std::string scene;
    bool isLoop = true;
    int laps = 3;
    float width = 16, verge = 2, wallHeight = 3, spacing = 20;
    std::string surface = "Asphalt";
    std::vector<RoadPiece> main;
    std::vector<BranchPlan> branches;
    float startAt = 20, lineAt = 8;  ///< m along the road: first waypoint, start and finish line
    int gridRows = 3;
    engine::Vector2 gridGap{8, 5};  ///< m between rows, and between the two cars of a row
    std::vector<LookPlan> looks;
    std::vector<BoardPlan> boards;
    std::vector<PropPlan> props;
    std::vector<PropPlan> details;      ///< props that only fast devices show
    float deadBelow = 8, deadWait = 1;  ///< m below the road; s until the car is back
    LandPlan land;
    Value environment;  ///< fields of the scene's surroundings, as they are
    Value sun;          ///< fields of the light, and "rotation"
    Value levels, guides;
    int line = 1;
};

}  // namespace track
