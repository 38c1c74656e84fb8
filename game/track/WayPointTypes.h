// The records of a track's waypoint graph. All of them are authored with the track.
#pragma once

#include <memory>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class SceneObject;
}

/// The curve ahead, as the race view announces it.
enum class Curve_Type {
    no_curve,
    tiny_left,
    slight_left,
    medium_left,
    large_left,
    branch_left,
    tiny_right,
    slight_right,
    medium_right,
    large_right,
    branch_right,
    circuitous,
};
enum class RoadType { Unknown, Straight, LeftCurved, RightCurved };
enum class DriftStage { None, Enter, Leave };

struct ToneMappingMaterial;
/// What the image's brightness does on a stretch of road.
struct ToneMappingSetting {
    static void Describe(ClassDescription<ToneMappingSetting>& about);
    int enableTonemapping = -1;  ///< -1: leave it as it is, 1: on, else off
    float tonemapperAvgWhiteScale = 5;
    float middleGrey = 0.4f;
    std::vector<std::shared_ptr<ToneMappingMaterial>> autoWhiteObjs;
};

/// A designed driving point: one cross-section of the road.
struct RoadAssetPoint {
    static void Describe(ClassDescription<RoadAssetPoint>& about);
    static constexpr float CombineCureveMinWidth = 4;

    float RoadBiasWidth() const { return std::max(roadWidth * 0.25f, 4.0f); }  ///< m kept from either edge

    int id = 0, curveId = 0;
    float roadWidth = 0;
    Vector3 centerPos, leftPos, rightPos, up, right, forward, leftForard, rightForward;
    float curve = 0, curveDist = 0;  ///< degrees; m to the next curve
    RoadType nextRoadType = RoadType::Straight, roadType = RoadType::Straight, orgRoadType = RoadType::Straight;
    DriftStage driftStage = DriftStage::None;
    bool bRightAir = false, bLeftAir = false;  ///< nothing to drive on beyond that edge
    Vector3 designePos;                        ///< on the racing line; zero: there is none
    bool nearestCurve = false;
};

/// The designed points from one waypoint to one of its successors.
struct RoadAssetList {
    static void Describe(ClassDescription<RoadAssetList>& about);
    int waypointId = 0, nextWaypointId = 0;
    std::vector<RoadAssetPoint> assetPointLst;
};

struct RoadCurve {
    static void Describe(ClassDescription<RoadCurve>& about);
    int id = 0;
    std::vector<int> curveAssetPointIds;
    RoadType roadType = RoadType::Unknown;
    int midId = 0;
    Vector4 midPlane;  ///< normal and distance
    Vector3 midPlaneRight;
};

struct RoadJumpboard {
    static void Describe(ClassDescription<RoadJumpboard>& about);
    int id = 0;  ///< the same board may stand at several waypoints
    Ref<SceneObject> jumbObj;
    bool bUsable = true;
};
struct WaypointJumpboard {
    static void Describe(ClassDescription<WaypointJumpboard>& about);
    int waypointId = 0;
    RoadJumpboard roadJumpBoard;
};

/// One road: entry 0 of a track is the main road, entry k branch k.
struct RoadSectionInfo {
    static void Describe(ClassDescription<RoadSectionInfo>& about);
    int count() const {
        return branchStartIndex < 0 ? endIndex - startIndex + 1 : branchEndIndex - branchStartIndex + 1;
    }
    int startIndex = 0, endIndex = 0;  ///< of a branch: where it leaves the main road and where it joins again
    int branchStartIndex = -1, branchEndIndex = -1;
    float branchLength = 0, mainRoadLength = 0;  ///< m; of the branch, and of the main road that it replaces
};

/// How a stretch of road is shown: from startIndex up to, not including, endIndex.
struct RoadSectionPerformInfo {
    static void Describe(ClassDescription<RoadSectionPerformInfo>& about);
    int startIndex = 0, endIndex = 0, matId = 0;
    bool useWeather = false;
};

/// How likely an AI car takes the road that begins at a waypoint.
struct BranchInfo {
    static void Describe(ClassDescription<BranchInfo>& about);
    int id = 0, weight = 0;  ///< waypoint; percent
};
