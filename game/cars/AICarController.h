// Drives a car without a player: looks at the road around the car once per frame and presses the same keys as a player.
// Three use it: AI racers, and the player's and other players' cars while they drive themselves.
//
// Where the track has designed points, it follows them through curves, forks and jump boards (AICarController_Road.cpp);
// elsewhere it steers from the waypoints alone (AICarController_Waypoints.cpp). AICarController.cpp holds what both use.
#pragma once

#include <map>
#include <set>

#include "game/cars/CarDriveBase.h"
#include "game/track/WayPointTypes.h"

class WaypointGizmos;
struct CarAIStrategy;
struct CarStateData;

class AICarController final : public CarDriveBase {
public:
    /// Which part of the road's width a car is on; ordered from left to right.
    enum class CarInRoad { RoadLeftEdge, RoadLeft, RoadMiddle, RoadRight, RoadRightEdge };

    /// Where a place lies on the road.
    struct RoadPlace {
        float wallDist = 0;                              ///< m to the edge on the place's own side; negative beyond it
        bool bLeft = false;                              ///< of the road's middle
        Vector3 roadWallForwad;                          ///< the way that edge runs
        const RoadAssetPoint* curAssetPoint = nullptr;   ///< the designed point behind the place; none without points
        const RoadAssetPoint* nextAssetPoint = nullptr;  ///< and the one ahead
    };

    void Init(BaseCar& car, CarDriveController& carController) override;
    void UpdateInput() override;
    void OnDestroy() override;

    void UpdateAIByWaypoint();
    void UpdateAIRun();        ///< along the designed points
    void UpdateAIRunNormal();  ///< from the waypoints alone

    // steering
    static bool IsVectorRight(Vector3 baseVec, Vector3 targetVec);  ///< seen from above
    void TurnWheelByVector(bool isDrifting, Vector3 velocity, Vector3 carForward, Vector3 target);
    void KeepAwayFromWall(Vector3 velocity, Vector3 target, bool bLeft);  ///< `bLeft`: the wall is on the left
    void SelDirByRelationshipBetweenCars();  ///< away from the nearest car alongside, when nothing else steers
    /// In a drift: holds its angle, so that the car goes round along the curve's edge.
    void LockVelocityByRoadForward(Vector3 velocity, Vector3 carForward, const RoadPlace& place);

    // nitro and drift
    void AITriggerNitro(const CarStateData& state);
    void AITriggerNitroNoRand(const CarStateData& state);
    void AITriggerDrift();

    // the way at forks: drawn one waypoint ahead and kept until the car has passed the fork
    WaypointGizmos* SelectAIRouteNextWaypoint(const WaypointGizmos& cur, WaypointGizmos* next) const;
    WaypointGizmos* SelectNextTargetWaypoint(WaypointGizmos* routeNext);

    // the road around a place
    static CarInRoad GetCarInRoadType(const WaypointGizmos& cur, Vector3 carToCurPointVec, Vector3 carWorldPos);
    /// `lerp`, when given, receives how both edges run at the place, if the road has designed points there.
    static RoadPlace CalculateCar2WallDist(Vector3 carPosition, const WaypointGizmos& cur, const WaypointGizmos& next,
                                           RoadAssetPoint* lerp = nullptr);

    std::shared_ptr<CarAIStrategy> aiStrategy;  ///< the car's own; the default one for cars that have none
    std::map<int, WaypointJumpboard> waypointSelectJumpboard;  ///< the board that this car takes, by waypoint
    DriftStage driftStage = DriftStage::None;                  ///< in the present curve

private:
    struct Step;
    /// To the middle of the nearest car alongside, as far as a driver minds.
    struct Neighbours {
        float left, right;  ///< m
    };
    Neighbours FindNeighbours() const;

    const WaypointGizmos* PointBehindGrid(const WaypointGizmos& first) const;

    // the step along the designed points, in this order
    void ChooseRoute(Step& step);
    void ChooseAim(Step& step);
    void MeasureRoom(Step& step) const;
    void FollowCurveStage(Step& step);
    void ChooseDirection(Step& step) const;
    void SteerAlongRoad(const Step& step);
    void FollowDesignedLine(const Step& step);
    void CheckCurveExit(const Step& step);
    void BackOffWhenStuck(const Step& step);
    void ContinueBackOff(const Step& step);
    bool SwingOutBeforeCurve(const Step& step);
    void KeepOffWalls(const Step& step);
    void KeepOffFlanks(const Step& step);
    void PassSlowerCar(const Step& step);
    void CorrectTurnIn(const Step& step);
    void UseNitroAndTurbo(const Step& step, bool isSwingingOut);

    void SteerLeft() { hasLeft = true, hasRight = false; }
    void SteerRight() { hasLeft = false, hasRight = true; }
    void SteerInto(const WaypointGizmos& curve);
    void TriggerNitro(const CarStateData& state, int firstPercent, int secondPercent);

    std::set<int> selectedJumpboard;            ///< ids of the boards in waypointSelectJumpboard
    Ref<WaypointGizmos> mNextWaypoint;          ///< the step before drove to it
    int mTargetIdx = 0;                         ///< its id
    int mNextTargetIdx = 0;                     ///< the waypoint after it, drawn when it became the next
    RoadAssetPoint lerpAssetPoint;              ///< how the road's edges run beside the car
    RoadType preRoadType = RoadType::Straight;  ///< where the car was in the step before
    float nitro1StartTime = 0;                  ///< s of game time at which the first level was asked for last
    int hitNoneCount = 0;                       ///< frames in a row with the nose against something
    float brakeTime = 0;                        ///< s of backing off that are left
    int backOffs = 0;                           ///< in a row, without getting away
};
