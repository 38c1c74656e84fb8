#include "game/track/LapCollector.h"

#include "engine/base/Random.h"
#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/core/GameConfig.h"
#include "game/core/RaceState.h"
#include "game/render/WeatherModule.h"
#include "game/shop/ChapterManager.h"
#include "game/track/LevelManager.h"
#include "game/track/WayPointManager.h"

Ref<WayPointManager> LapCollector::wayPtMgr;
int LapCollector::totalLaps = -1;

namespace {
float Now() {
    RaceState* race = RaceState::Current();
    return float(race ? race->Clock() : Time::GameTime());
}
}  // namespace

void LapCollector::Describe(ClassDescription<LapCollector>& about) {
    about.ForScripts();
    about.Property("IsMatchOver", [](LapCollector& laps) { return laps.isMatchOver; });
    about.Property("LapCount", [](LapCollector& laps) { return laps.matchStatus.lapCount; });
    about.Property("RaceTime", [](LapCollector& laps) { return laps.matchStatus.raceTime; });
    about.Property("BestLapTime", [](LapCollector& laps) { return laps.matchStatus.bestLapTime; });
    about.Property("Rank", [](LapCollector& laps) { return laps.matchStatus.rank; });
}

void LapCollector::MatchStatus::Reset() {
    currentLapStartTime = raceStartTime = raceTime = curDrivingDist = bestLapTime = currentLapTime = 0;
    rank = lapCount = 0;
}

void LapCollector::Init(BaseCar& car) {
    carScript = &car;
    static_cast<LapProgress&>(*this) = {};
    // The next race in the same scene may go the other way round.
    if (RaceState* race = RaceState::Current(); race && race->WayPointMgr()) wayPtMgr = race->WayPointMgr();
    if (wayPtMgr) {
        totalLaps = wayPtMgr->raceLaps;
        wayPtMgr->InitRoadSectionPerformInfos();
        wayPtMgr->InitFinishPerform();
        wayPointPassCounts.assign(wayPtMgr->wayPoints.size(), 0);
    }
    matchStatus = {};
    matchStatus.raceStartTime = matchStatus.currentLapStartTime = Now();  // the clock stands at 0 until the start
    // Somebody who is thrown over before he has passed any is put back at the first.
    if (wayPtMgr && !wayPtMgr->wayPoints.empty()) matchStatus.curWayPt = &wayPtMgr->wayPoints.front()->Place();
}

void LapCollector::Restart() {
    if (carScript) Init(*carScript);
}

void LapCollector::ForgetTrack(const WayPointManager& track) {
    if (wayPtMgr && wayPtMgr.Get() != &track) return;
    wayPtMgr = nullptr;
    totalLaps = -1;
}

void LapCollector::OnStartRace(OnRaceOverCallBack func) {
    raceOverCallBack = std::move(func);
    PrepareNewLap(true);
}

void LapCollector::PrepareNewLap(bool isInit) {
    if (isInit) {
        matchStatus.bestLapTime = -1;
        // One lap behind everybody who has passed the start point.
        matchStatus.curDrivingDist = wayPtMgr ? -wayPtMgr->trackLength : 0;
        matchStatus.lapCount = 0;
        matchStatus.raceTime = matchStatus.reverseTime = 0;
        matchStatus.raceStartTime = Now();
        if (wayPtMgr) wayPtMgr->ResetFinishPerform();
        hasFinishPerformed = false;
    }
    matchStatus.currentLapStartTime = Now();
    matchStatus.currentLapTime = 0;
}

void LapCollector::Update(float dt) {
    if (totalLaps > 0) matchStatus.lapCount = std::min(matchStatus.lapCount, totalLaps);
    if (!matchStatus.active || isMatchOver) return;
    matchStatus.currentLapTime = Now() - matchStatus.currentLapStartTime;
    matchStatus.raceTime = Now() - matchStatus.raceStartTime;
    matchStatus.isReverse = IsReverse();
    bool counts = matchStatus.isReverse && GameConfig::Instance()->enableUseReverseAlignment;
    matchStatus.reverseTime = counts ? matchStatus.reverseTime + dt : 0;
}

// --- entering waypoints ---------------------------------------------------------------------------------------------

void LapCollector::OnTriggerEnter(Collider& other) {
    if (!matchStatus.active || !wayPtMgr) return;
    if (wayPtMgr->endLine && &other.Owner() == &wayPtMgr->endLine->Owner()) {
        OnEndLine();
        return;
    }
    matchStatus.curWayPt = &other.Place();
    Ref<WaypointGizmos> entered = other.GetComponent<WaypointGizmos>();
    if (!entered || entered->id == _pointIndex) return;

    _lastPassedPointIndex = _pointIndex >= 0 ? _pointIndex : GetDefaultPreId(-1);
    _pointIndex = entered->id;
    _pointPreIndex = GetDefaultPreId(_pointIndex);
    _pointNextIndex = entered->nextId;
    FullUnpassedRoad();

    const WaypointGizmos* last = GetWaypointGizmos(_lastPassedPointIndex);
    bool isSuccessor = last && (last->nextId == _pointIndex ||
                                std::count(last->nextBranchIds.begin(), last->nextBranchIds.end(), _pointIndex));
    if (!IsReverse() && !isSuccessor) FullSkippedPoints(PassCount(_lastPassedPointIndex));

    SetPassCounts(_pointIndex, _pointIndex, PassCount(_pointPreIndex) + (_pointIndex == wayPtMgr->startPointIndex));
    AnnounceCurve(*entered);
}

void LapCollector::OnEndLine() {
    if (wayPointPassCounts.empty()) return;
    int passed = PassCount(wayPtMgr->endPointIndex);
    if (passed == matchStatus.lapCount) return;  // back and forth over the line
    matchStatus.lapCount = passed;
    if (passed == totalLaps) {
        OnRaceOver();
        return;
    }
    if (passed == 1 || matchStatus.bestLapTime > matchStatus.currentLapTime)
        matchStatus.bestLapTime = matchStatus.currentLapTime;
    PrepareNewLap(false);
}

void LapCollector::AnnounceCurve(const WaypointGizmos& entered) {
    const WaypointGizmos* ahead = GetWaypointGizmos(entered.nextId);
    if (!ahead) return;
    if (ahead->type.size() > 1) {
        if (combineCurveId == -1) combineCurveId = GetPreCurveListId();
        if (combineCurveId < int(ahead->type.size())) matchStatus.curveType = ahead->type[combineCurveId];
        return;
    }
    if (!ahead->type.empty())
        matchStatus.curveType = entered.id == wayPtMgr->endPointIndex ? Curve_Type::no_curve : ahead->type[0];
    combineCurveId = -1;
}

int LapCollector::GetPreCurveListId() const {
    int road = wayPtMgr->GetPointRoadId(PointIndex()), number = 0;
    for (size_t k = 1; k < wayPtMgr->roadSectionInfos.size(); ++k) {
        if (wayPtMgr->roadSectionInfos[k].endIndex != NextPointIndex()) continue;
        ++number;
        if (int(k) == road) return number;
    }
    return 0;
}

void LapCollector::SetPassCounts(int first, int last, int count) {
    for (int id = std::max(first, 0); id <= last && id < int(wayPointPassCounts.size()); ++id)
        wayPointPassCounts[id] = count;
}

/// Roads that end where the car is now, but that it did not take, count as driven in the same lap.
void LapCollector::FullUnpassedRoad() {
    std::vector<int> roads;
    if (wayPtMgr->roadSectionInfos.empty() || !wayPtMgr->IsCombinePoint(PointIndex(), roads)) return;
    int taken = wayPtMgr->GetPointRoadId(LastPassedPointIndex()), lap = PassCount(LastPassedPointIndex());
    for (int road : roads) {
        if (road == taken) continue;
        const RoadSectionInfo& section = wayPtMgr->roadSectionInfos[road];
        if (road != 0) SetPassCounts(section.branchStartIndex, section.branchEndIndex, lap);
        else if (taken > 0) SetPassCounts(wayPtMgr->roadSectionInfos[taken].startIndex, PointIndex(), lap);
    }
}

int LapCollector::FirstMainPointBelow(int lap) const {
    for (int id = 0; id < wayPtMgr->roadSectionInfos[0].count(); ++id)
        if (PassCount(id) < lap) return id;
    return -1;
}

void LapCollector::FullSkippedPoints(int curLap) {
    auto& sections = wayPtMgr->roadSectionInfos;
    if (sections.empty()) return;
    int lastRoad = wayPtMgr->GetPointRoadId(LastPassedPointIndex()), road = wayPtMgr->GetPointRoadId(PointIndex());
    if (road == lastRoad) {
        SetPassCounts(LastPassedPointIndex() + 1, PointIndex() - 1, curLap);
    } else if (road > 0 && road < int(sections.size())) {
        SetPassCounts(sections[road].branchStartIndex, PointIndex(), curLap);
        if (int first = FirstMainPointBelow(curLap); first >= 0)
            SetPassCounts(first, sections[road].startIndex, curLap);
    } else {
        int first = FirstMainPointBelow(curLap);
        SetPassCounts(first >= 0 ? first : PointIndex(), PointIndex(), curLap);
    }
}

void LapCollector::OnRaceOver() {
    isMatchOver = true;
    matchStatus.active = false;
    matchStatus.curveType = Curve_Type::no_curve;
    matchStatus.raceTime = Now() - matchStatus.raceStartTime;
    matchStatus.curDrivingDist = TotalLength();
    if (carScript) raceOverCallBack(*carScript);
}

// --- where the car is -----------------------------------------------------------------------------------------------

int LapCollector::IndexOrStart(int index) const {
    if (index >= 0) return index;
    return wayPtMgr ? wayPtMgr->startPointIndex : 0;
}

int LapCollector::curRunningLap() const { return PassCount(PointIndex()); }

bool LapCollector::IsReverse() const {
    const WaypointGizmos* point = GetWaypointGizmos(PointIndex());
    if (!point) return false;
    int last = LastPassedPointIndex();
    return point->nextId == last || std::count(point->nextBranchIds.begin(), point->nextBranchIds.end(), last) > 0;
}

void LapCollector::ResetFromReverseState() { _lastPassedPointIndex = GetDefaultPreId(_pointIndex); }

/// Of a point where roads join: the end of the branch that the car drove in its latest lap, or the main road's.
int LapCollector::GetDefaultPreId(int id) const {
    int before = id - 1;
    if (!wayPtMgr || wayPtMgr->roadSectionInfos.empty()) return before;
    auto& sections = wayPtMgr->roadSectionInfos;
    if (id < 1) before = sections[0].endIndex;
    int road = 0;
    if (wayPtMgr->IsBranchFirstPoint(id, road)) before = sections[road].startIndex;
    int lap = PassCount(before);
    for (size_t k = 1; k < sections.size(); ++k)
        if (sections[k].endIndex == id && PassCount(sections[k].branchEndIndex) > lap)
            before = sections[k].branchEndIndex;
    return before;
}

float LapCollector::TotalLength() const { return wayPtMgr ? wayPtMgr->trackLength * float(totalLaps) : 0; }
int LapCollector::WayPointCount() const { return wayPtMgr ? int(wayPtMgr->wayPoints.size()) : 0; }

/// What the places 1 to 6 count in a race of teams.
constexpr std::array<int, 6> rankScore{8, 6, 4, 3, 2, 1};

int LapCollector::RankScore() const {
    if (ChapterManager::instance()->CurRaceMode != EnumRaceMode::ePVE) return 0;
    int place = matchStatus.rank - 1;
    if (place < 0 || place >= int(rankScore.size())) return 0;
    return rankScore[place] + (isMatchOver ? 2 : 0);
}

float LapCollector::GetPointLength(int id) const {
    const WaypointGizmos *point = GetWaypointGizmos(id < 0 ? PointIndex() : id), *start = GetStartPointGiz();
    if (!point || !start) return 0;
    float lap = wayPtMgr->trackLength, driven = float(curRunningLap() - 1) * lap + point->length - start->length;
    return point->length >= start->length ? driven : driven + lap;  // past the place where lengths begin anew
}

void LapCollector::GetBranchLength(int roadId, float& mainRoadLength, float& branchLength) const {
    mainRoadLength = branchLength = 0;
    if (!wayPtMgr || roadId <= 0 || roadId >= int(wayPtMgr->roadSectionInfos.size())) return;
    mainRoadLength = wayPtMgr->roadSectionInfos[roadId].mainRoadLength;
    branchLength = wayPtMgr->roadSectionInfos[roadId].branchLength;
}

// --- the graph around it --------------------------------------------------------------------------------------------

WaypointGizmos* LapCollector::GetWaypointGizmos(int id) const { return wayPtMgr ? wayPtMgr->GetWayPoint(id) : nullptr; }

Transform* LapCollector::GetWayPointTrans(int id) const {
    WaypointGizmos* point = GetWaypointGizmos(id);
    return point ? &point->Place() : nullptr;
}

Transform* LapCollector::GetLastThroughNextWayPoint() const {
    int next = NextPointIndex();
    return next == 0 && wayPtMgr && !wayPtMgr->loop ? nullptr : GetWayPointTrans(next);
}

Transform* LapCollector::GetLastThroughDirNextWayPoint() const {
    if (!IsReverse()) return GetWayPointTrans(NextPointIndex());
    int before = GetDefaultPreId(PointIndex());
    return GetWayPointTrans(before >= 1 && before < WayPointCount() ? before : PointIndex());
}

void LapCollector::GetPointPreAndNextTransform(Transform*& pre, Transform*& next, int id) const {
    if (id < 0) id = PointIndex();
    const WaypointGizmos* point = GetWaypointGizmos(id);
    pre = GetWayPointTrans(std::max(GetDefaultPreId(id), 0));
    next = point ? GetWayPointTrans(point->nextId) : nullptr;
}

WaypointGizmos* LapCollector::GetStartPointGiz() const {
    return wayPtMgr ? wayPtMgr->GetWayPoint(wayPtMgr->startPointIndex) : nullptr;
}

const RoadCurve* LapCollector::GetRoadCurve(const RoadAssetPoint* assetPoint) const {
    if (!assetPoint || !wayPtMgr) return nullptr;
    auto& curves = wayPtMgr->roadCurveSet;
    return assetPoint->curveId >= 0 && assetPoint->curveId < int(curves.size()) ? &curves[assetPoint->curveId]
                                                                                : nullptr;
}

bool LapCollector::IsCombinePoint(int id) const { return wayPtMgr && wayPtMgr->IsCombinePoint(id); }
bool LapCollector::IsBranchStartPoint(int id) const { return wayPtMgr && wayPtMgr->IsBranchStartPoint(id); }

void LapCollector::GetCombineBranchEndPoints(int id, std::vector<int>& ids) const {
    ids.clear();
    if (!wayPtMgr) return;
    for (auto& section : wayPtMgr->roadSectionInfos)
        if (section.endIndex == id) ids.push_back(section.branchEndIndex);
}

void LapCollector::SelectRaceJumpboards(std::set<int>& selectedJumpboardSet,
                                        std::map<int, WaypointJumpboard>& waypointSelectJumpboard) const {
    selectedJumpboardSet.clear();
    if (!wayPtMgr) return;
    std::set<int> seen;
    Random random(Random::Shared().Next());
    for (auto& point : wayPtMgr->wayPoints) {
        if (!point || point->runtimeJumpboardLst.empty()) continue;
        auto& boards = point->runtimeJumpboardLst;
        const WaypointJumpboard* chosen = nullptr;
        bool isDrawn = true;  // a board seen before was drawn, or refused, at an earlier waypoint
        for (const WaypointJumpboard& board : boards) {
            if (!chosen && selectedJumpboardSet.count(board.roadJumpBoard.id)) chosen = &board;
            if (!seen.insert(board.roadJumpBoard.id).second) isDrawn = false;
        }
        if (chosen) {
            waypointSelectJumpboard[point->id] = *chosen;
        } else if (isDrawn) {
            int draw = random.Range(0, int(boards.size()) + 1);  // the last one means: none of them
            if (draw == int(boards.size())) continue;
            waypointSelectJumpboard[point->id] = boards[draw];
            selectedJumpboardSet.insert(boards[draw].roadJumpBoard.id);
        }
    }
}

// --- how the stretch is shown ---------------------------------------------------------------------------------------

void LapCollector::PerformFinishAnim() {
    if (hasFinishPerformed || !GetStartPointGiz() || curRunningLap() != totalLaps) return;
    int lap = curRunningLap();
    int passed = int(std::count(wayPointPassCounts.begin() + 1, wayPointPassCounts.end(), lap));
    if (passed < wayPtMgr->wayRealTotalPoint / 3 * 2) return;
    wayPtMgr->ActiveFinishPerform();
    hasFinishPerformed = true;
}

int LapCollector::GetSectionTextureId() const {
    const WaypointGizmos* point = GetWaypointGizmos(PointIndex());
    return point ? point->matId : -1;
}

std::shared_ptr<Texture> LapCollector::GetTextureById(int matId) const {
    if (!wayPtMgr || matId < 0 || matId >= int(wayPtMgr->cubeMaps.size())) return nullptr;
    return wayPtMgr->cubeMaps[matId];
}

bool LapCollector::HasPerformedStart() const {
    return GetStartPointGiz() && !wayPtMgr->roadSectionPerformInfos.empty();
}

std::shared_ptr<Texture> LapCollector::GetDefaultTexture(int& matId) const {
    matId = HasPerformedStart() ? GetStartPointGiz()->matId : -1;
    return GetTextureById(matId);
}

bool LapCollector::GetDefaultUseWeather() const { return HasPerformedStart() && GetStartPointGiz()->useWeather; }

bool LapCollector::GetPointUseWeather() const {
    const WaypointGizmos* point = GetWaypointGizmos(PointIndex());
    return point && point->useWeather;
}

void LapCollector::SetEnableTonemapping() const {
    if (const WaypointGizmos* point = GetWaypointGizmos(PointIndex()))
        WeatherModule::instance()->EnableTonemapping(point->toneMappingSettig);
}
