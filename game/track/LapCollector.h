// Follows one car through the waypoint graph: laps, times, direction, and how far it has come. All cars of a race share
// the track.
#pragma once

#include <map>
#include <set>

#include "game/track/WayPointTypes.h"

namespace engine {
class Collider;
class Texture;
class Transform;
}  // namespace engine
class BaseCar;
class WayPointManager;
class WaypointGizmos;

/// How far a car has come in the present attempt: the next one starts with a fresh value.
struct LapProgress {
    int _pointIndex = -1, _pointPreIndex = -1, _pointNextIndex = -1, _lastPassedPointIndex = -1;
    std::vector<int> wayPointPassCounts;  ///< the lap in which each waypoint was passed last
    int combineCurveId = -1;
    bool hasFinishPerformed = false;
    bool isMatchOver = false;
};

class LapCollector : LapProgress {
public:
    using LapProgress::isMatchOver;
    struct MatchStatus {
        void Reset();

        Ref<Transform> curWayPt;   ///< the waypoint entered last
        float curDrivingDist = 0;  ///< m along the track; ranks the cars
        float bestLapTime = -1;    ///< s; -1: no lap yet
        float currentLapTime = -1;
        int lapCount = 0;    ///< completed laps
        bool active = true;  ///< takes part; else triggers and clocks are ignored
        float raceStartTime = -1, raceTime = 0, currentLapStartTime = 0;
        int rank = 0;                                 ///< 1 = first
        Curve_Type curveType = Curve_Type::no_curve;  ///< the curve ahead
        bool isReverse = false;
        float reverseTime = 0;  ///< s
    };
    using OnRaceOverCallBack = Delegate<BaseCar&>;

    static void Describe(ClassDescription<LapCollector>& about);

    // life
    void Init(BaseCar& car);
    void Restart();
    void OnStartRace(OnRaceOverCallBack func);
    void PrepareNewLap(bool isInit);
    void Update(float dt);
    void OnTriggerEnter(Collider& other);
    void OnRaceOver();
    static void ForgetTrack(const WayPointManager& track);

    // where the car is
    bool HasPassedWayPoint() const { return _pointIndex >= 0; }
    int PointIndex() const { return IndexOrStart(_pointIndex); }
    int LastPassedPointIndex() const { return IndexOrStart(_lastPassedPointIndex); }
    int NextPointIndex() const { return IndexOrStart(_pointNextIndex); }
    bool HasPassedFirstPoint() const { return _pointIndex >= 0; }
    int curRunningLap() const;
    bool IsReverse() const;  ///< drives backwards
    void ResetFromReverseState();
    float TotalLength() const;  ///< m of all laps
    int WayPointCount() const;
    int RankScore() const;
    float GetPointLength(int id) const;  ///< m from the start point, laps included; -1: the current waypoint
    void GetBranchLength(int roadId, float& mainRoadLength, float& branchLength) const;

    // the graph around it; null or false where there is nothing
    Transform* GetWayPointTrans(int id) const;
    WaypointGizmos* GetWaypointGizmos(int id) const;
    Transform* GetLastThroughWayPointTrans() const { return GetWayPointTrans(PointIndex()); }
    Transform* GetLastThroughPrevWayPoint() const { return GetWayPointTrans(LastPassedPointIndex()); }
    Transform* GetLastThroughNextWayPoint() const;
    Transform* GetLastThroughDirNextWayPoint() const;  ///< next in the direction in which the car drives
    void GetPointPreAndNextTransform(Transform*& pre, Transform*& next, int id) const;
    WaypointGizmos* GetLastThroughPreWayPointGiz() const { return GetWaypointGizmos(LastPassedPointIndex()); }
    WaypointGizmos* GetLastThroughWayPointGiz() const { return GetWaypointGizmos(PointIndex()); }
    WaypointGizmos* GetNextWayPointGiz() const { return GetWaypointGizmos(NextPointIndex()); }
    WaypointGizmos* GetStartPointGiz() const;
    const RoadCurve* GetRoadCurve(const RoadAssetPoint* assetPoint) const;
    bool IsCombinePoint(int id) const;
    bool IsBranchStartPoint(int id) const;
    void GetCombineBranchEndPoints(int id, std::vector<int>& ids) const;
    int GetDefaultPreId(int id) const;
    /// Draws the jump boards that an AI car will take in this race.
    void SelectRaceJumpboards(std::set<int>& selectedJumpboardSet,
                              std::map<int, WaypointJumpboard>& waypointSelectJumpboard) const;

    // how the stretch is shown
    void PerformFinishAnim();
    int GetSectionTextureId() const;
    std::shared_ptr<Texture> GetTextureById(int matId) const;
    std::shared_ptr<Texture> GetDefaultTexture(int& matId) const;
    bool GetDefaultUseWeather() const;
    bool GetPointUseWeather() const;
    void SetEnableTonemapping() const;

    MatchStatus matchStatus;

    static Ref<WayPointManager> wayPtMgr;
    static int totalLaps;  ///< -1 without a track

private:
    int IndexOrStart(int index) const;
    int PassCount(int id) const { return id >= 0 && id < int(wayPointPassCounts.size()) ? wayPointPassCounts[id] : 0; }
    void SetPassCounts(int first, int last, int count);  ///< both included
    void OnEndLine();
    void FullUnpassedRoad();
    void FullSkippedPoints(int curLap);
    int FirstMainPointBelow(int lap) const;  ///< -1 when there is none
    int GetPreCurveListId() const;
    void AnnounceCurve(const WaypointGizmos& entered);
    bool HasPerformedStart() const;

    Ref<BaseCar> carScript;
    OnRaceOverCallBack raceOverCallBack;
};
