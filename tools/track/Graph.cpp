#include "tools/track/Graph.h"

#include "tools/track/Fields.h"

namespace track {

using namespace engine;

namespace {

constexpr float triggerDepth = 3, triggerHeight = 14;  ///< m; a car that flies over one misses a lap
constexpr float gentleRadius = 100;                    ///< m; wider curves are driven like straights, without a drift

const char* RoadTypeOf(float curvature, bool isGentleStraight) {
    if (std::fabs(curvature) < (isGentleStraight ? 1 / gentleRadius : 1e-4f)) return "Straight";
    return curvature > 0 ? "RightCurved" : "LeftCurved";
}

/// The arc that a place lies in, or the next one ahead. Null on a road of straights.
struct Ahead {
    const RoadLine::Stretch* arc;
    float distance;  ///< m to its beginning, negative inside
};
Ahead ArcAhead(const RoadLine& line, float station, float narrowerThan) {
    const auto& stretches = line.Stretches();
    Ahead best{nullptr, 1e9f};
    for (const RoadLine::Stretch& stretch : stretches) {
        if (std::fabs(stretch.curvature) < 1 / narrowerThan) continue;
        float distance = stretch.from - station;
        if (stretch.to <= station + 0.01f) {
            if (!line.IsLoop()) continue;
            distance += line.Length();
        }
        if (distance < best.distance) best = {&stretch, distance};
    }
    return best;
}

}  // namespace

Graph::Graph(const Roads& roads, const TrackPlan& plan) : roads(roads), plan(plan), sections(roads.All().size()) {
    PlaceMain();
    for (size_t road = 1; road < roads.All().size(); ++road) PlaceBranch(road);
    if (points.size() > 500)
        Fail(plan.line, "the track has " + ToText(uint64_t(points.size())) + " waypoints, and 500 at most are allowed");
}

float Graph::MainStation(float station) const {
    const RoadLine& main = roads.Main().line;
    return main.IsLoop() ? main.Wrap(station - roads.startAt) : station - roads.startAt;
}

/// Evenly along the road, and one at each end of the stretches on which a branch splits off or joins, with none
/// between.
void Graph::PlaceMain() {
    const RoadLine& main = roads.Main().line;
    float end = main.IsLoop() ? main.Length() : main.Length() - roads.startAt - 25;
    std::vector<std::pair<float, bool>> stops{
        {0, false}};  // where one has to be; whether the way to the next stays empty
    for (const Split& split : roads.Splits()) {
        float from = MainStation(split.from), to = from + (split.to - split.from);
        if (from < plan.spacing || to > end - plan.spacing)
            Fail(plan.line, "a branch splits off or joins too close to the start");
        stops.push_back({from, true});
        stops.push_back({to, false});
    }
    std::sort(stops.begin(), stops.end());
    for (size_t i = 0; i < stops.size(); ++i) {
        auto [from, isEmpty] = stops[i];
        bool isLast = i + 1 == stops.size();
        float to = isLast ? end : stops[i + 1].first;
        if (isEmpty && (isLast || stops[i + 1].second))
            Fail(plan.line, "two branches split off or join at the same place");
        int count = isEmpty ? 1 : std::max(1, int((to - from) / plan.spacing));
        for (int k = 0; k < count; ++k) {
            WayPoint point;
            point.id = point.next = int(points.size());
            ++point.next;
            point.length = from + (to - from) * float(k) / float(count);
            point.station = main.Wrap(point.length + roads.startAt);
            points.push_back(point);
        }
    }
    mainCount = int(points.size());
    points.back().next = 0;
    sections[0].join = mainCount - 1;
    if (mainCount < 4) Fail(plan.line, "the track is too short");
    if (main.IsLoop()) {
        float beforeLine = main.Length() - points.back().length - (roads.startAt - roads.lineAt);
        if (beforeLine < triggerDepth)
            Fail(plan.line, "the last waypoint lies beyond the finish line: bring the line closer to the first one");
    }
}

void Graph::PlaceBranch(size_t index) {
    const Road& road = roads.All()[index];
    const RoadLine &line = road.line, &main = roads.Main().line;
    float forkAt = MainStation(roads.Splits()[index * 2 - 2].from),
          joinAt = MainStation(roads.Splits()[index * 2 - 1].to);
    auto nearest = [&](float length) {
        int best = 0;
        for (int i = 0; i < mainCount; ++i)
            if (std::fabs(points[i].length - length) < std::fabs(points[best].length - length)) best = i;
        return best;
    };
    Section& section = sections[index];
    section.fork = nearest(forkAt), section.join = nearest(joinAt);
    float begin = line.NearestTo(main.At(points[section.fork].station).position).station;
    float end = line.NearestTo(main.At(points[section.join].station).position).station;
    section.length = end - begin;
    section.mainLength = points[section.join].length - points[section.fork].length;
    if (section.length < 1 || section.mainLength < 1) Fail(road.planLine, "a branch without length");

    int count = std::max(2, 1 + int((road.apartTo - road.apartFrom) / plan.spacing));
    section.first = int(points.size()), section.last = section.first + count - 1;
    for (int i = 0; i < count; ++i) {
        WayPoint point;
        point.id = int(points.size());
        point.road = int(index);
        point.next = i + 1 < count ? point.id + 1 : section.join;
        point.station = road.apartFrom + (road.apartTo - road.apartFrom) * float(i) / float(count - 1);
        point.length = points[section.fork].length + section.mainLength * (point.station - begin) / section.length;
        points.push_back(point);
    }
    points[section.fork].branches.push_back(section.first);
    points[section.fork].isShared = points[section.join].isShared = true;
}

RoadFrame Graph::FrameOf(const WayPoint& point) const {
    RoadFrame frame = roads.All()[point.road].line.At(point.station);
    frame.position = roads.Surface(point.road, point.station, 0);
    return frame;
}

int Graph::PointBefore(float station) const {
    float length = MainStation(station);
    int found = mainCount - 1;
    for (int i = 0; i < mainCount && points[i].length <= length; ++i) found = i;
    return found;
}

// --- text -----------------------------------------------------------------------------------------------------------

ObjectText Graph::Text(const std::string& name, const std::vector<Value>& jumpBoards) const {
    ObjectText object(name);
    std::vector<Value> list;
    int pointId = 0;
    for (const WayPoint& point : points) {
        const Road& road = roads.All()[point.road];
        RoadFrame frame = FrameOf(point);
        std::string pointName = "WayPoint_" + ToText(point.id);
        list.push_back(pointName);
        std::vector<Value> branches(point.branches.begin(), point.branches.end()), boards;
        for (const Value& board : jumpBoards)
            if (MapIn(board)->Find("waypointId") == Value(point.id)) boards.push_back(board);
        std::vector<Value> driving{DrivingPoints(point, point.next, pointId)};
        for (int branch : point.branches) driving.push_back(DrivingPoints(point, branch, pointId));
        float width = 2 * road.wall + (point.isShared ? 8.0f : 1.0f);
        float radius = std::fabs(frame.curvature) > 1e-4f ? 1 / std::fabs(frame.curvature) : 0;
        ObjectText child(pointName);
        child.At(frame.position, frame.Rotation()).Set("layer", "WayPointManager");
        child.Component("BoxCollider", {{"isTrigger", true},
                                        {"size", Numbers({width, triggerHeight, triggerDepth})},
                                        {"center", Numbers({0, triggerHeight / 2 - 3, 0})}});
        child.Component("WaypointGizmos", {{"id", point.id},
                                           {"roadId", point.road},
                                           {"nextId", point.next},
                                           {"nextBranchIds", ListOf(branches)},
                                           {"length", Number(point.length)},
                                           {"roadWidth", Number(road.width)},
                                           {"pointRoadType", RoadTypeOf(frame.curvature, false)},
                                           {"curveRadius", Number(radius)},
                                           {"curveTypes", ListOf(CurveTypes(point))},
                                           {"roadAssetPointsSet", ListOf(driving)},
                                           {"jumpboardLst", ListOf(boards)},
                                           {"toneMappingSettig", GlareText(point)}});
        object.Child(child);
    }
    for (Value& path : list) path = "./" + *path.As<std::string>();
    std::vector<Value> cubes;
    Value looks = LooksText(cubes);
    object.Component("WayPointManager", {{"wayPoints", ListOf(list)},
                                         {"roadSectionInfos", SectionsText()},
                                         {"roadSectionPerformInfos", looks},
                                         {"cubeMapNames", ListOf(cubes)},
                                         {"roadCurveSet", CurvesText()},
                                         {"trackLength", Number(roads.Main().line.Length())},
                                         {"loop", plan.isLoop},
                                         {"startPointIndex", 0},
                                         {"endPointIndex", mainCount - 1},
                                         {"raceLaps", plan.laps}});
    return object;
}

Value Graph::SectionsText() const {
    std::vector<Value> list{
        MapOf({{"startIndex", 0}, {"endIndex", mainCount - 1}, {"branchStartIndex", -1}, {"branchEndIndex", -1}})};
    for (size_t i = 1; i < sections.size(); ++i)
        list.push_back(MapOf({{"startIndex", sections[i].fork},
                              {"endIndex", sections[i].join},
                              {"branchStartIndex", sections[i].first},
                              {"branchEndIndex", sections[i].last},
                              {"branchLength", Number(sections[i].length)},
                              {"mainRoadLength", Number(sections[i].mainLength)}}));
    return ListOf(list);
}

/// How bright the picture is from this point on; on tracks without glare nobody touches it.
Value Graph::GlareText(const WayPoint& point) const {
    auto hasGlare = [](const LookPlan& look) { return look.HasGlare(); };
    if (std::none_of(plan.looks.begin(), plan.looks.end(), hasGlare)) return MapOf({});
    for (const LookPlan& look : plan.looks)
        if (look.HasGlare() && point.road == 0 && point.station >= look.from && point.station < look.to)
            return MapOf({{"enableTonemapping", 1},
                          {"middleGrey", Number(look.glare.x)},
                          {"tonemapperAvgWhiteScale", Number(look.glare.y)}});
    return MapOf({{"enableTonemapping", 0}});
}

Value Graph::LooksText(std::vector<Value>& cubes) const {
    std::vector<Value> list;
    for (const LookPlan& look : plan.looks) {
        auto known = std::find(cubes.begin(), cubes.end(), Value(look.cube));
        int cube = int(known - cubes.begin());
        if (known == cubes.end()) cubes.push_back(look.cube);
        int from = PointBefore(look.from), to = PointBefore(look.to);
        if (from == to) Fail(look.line, "a look is shorter than the way between two waypoints");
        list.push_back(MapOf({{"startIndex", from}, {"endIndex", to}, {"matId", cube}, {"useWeather", look.weather}}));
    }
    return ListOf(list);
}

/// What the race view announces before this point; where roads join, for each of them.
std::vector<Value> Graph::CurveTypes(const WayPoint& point) const {
    const RoadLine& line = roads.All()[point.road].line;
    auto typeOf = [&]() -> Value {
        if (!point.branches.empty()) {
            const WayPoint& branch = points[point.branches[0]];
            bool isRight = Dot(FrameOf(branch).position - FrameOf(point).position, FrameOf(point).right) > 0;
            return isRight ? "branch_right" : "branch_left";
        }
        Ahead ahead = ArcAhead(line, point.station, 220);
        // In time to read it, and gone once the car is in it.
        if (!ahead.arc || ahead.distance > 4 * plan.spacing || ahead.distance < -plan.spacing) return "no_curve";
        float degrees = (ahead.arc->to - ahead.arc->from) * std::fabs(ahead.arc->curvature) * radiansToDegrees;
        if (degrees >= 150) return "circuitous";
        std::string size = degrees < 20 ? "tiny" : degrees < 45 ? "slight" : degrees < 80 ? "medium" : "large";
        return size + (ahead.arc->curvature > 0 ? "_right" : "_left");
    };
    std::vector<Value> types{typeOf()};
    for (size_t i = 1; i < sections.size(); ++i)
        if (sections[i].join == point.id) types.push_back(types[0]);
    return types;
}

namespace {
/// Number of the narrow curve that a place lies in; -1 for none.
int CurveAt(const RoadLine& line, float station) {
    int number = 0;
    for (const RoadLine::Stretch& stretch : line.Stretches()) {
        if (std::fabs(stretch.curvature) < 1 / gentleRadius) continue;
        if (station >= stretch.from && station < stretch.to) return number;
        ++number;
    }
    return -1;
}
}  // namespace

/// Cross-sections every 10 m from one waypoint up to, not including, the next.
Value Graph::DrivingPoints(const WayPoint& from, int next, int& pointId) const {
    const WayPoint& to = points[next];
    int index = std::max(from.road, to.road);
    const Road& road = roads.All()[index];
    const RoadLine& line = road.line;
    auto stationOf = [&](const WayPoint& point) {
        return point.road == index ? point.station : line.NearestTo(FrameOf(point).position).station;
    };
    float begin = stationOf(from), end = stationOf(to);
    if (end <= begin && line.IsLoop()) end += line.Length();
    int count = std::max(2, int(std::round((end - begin) / 10)));
    // Past the wall that stands between two roads, drivers keep to the middle of the one they have chosen.
    auto isAtFork = [&](float station) {
        if (index > 0) return station < road.apartFrom + 20;
        return std::any_of(roads.All().begin() + 1, roads.All().end(), [&](const Road& branch) {
            float apart = line.NearestTo(branch.line.At(branch.apartFrom).position).station;
            return station > branch.leaves && station < apart + 20;
        });
    };
    // They also come to the middle before a narrow curve: who enters it along its inner edge ends in the outer wall.
    auto isBeforeCurve = [&](float station) {
        Ahead narrow = ArcAhead(line, line.Wrap(station), gentleRadius);
        return narrow.arc && narrow.distance > 0 && narrow.distance <= 60;
    };
    std::vector<Value> list;
    for (int i = 0; i < count; ++i) {
        float station = begin + (end - begin) * float(i) / float(count);
        RoadFrame frame = line.At(station);
        float side = road.width / 2;
        auto at = [&](float where, float across) { return roads.Surface(index, where, across); };
        Vector3 leftWay = (at(station + 1, -side) - at(station - 1, -side)).Normalized(),
                rightWay = (at(station + 1, side) - at(station - 1, side)).Normalized();
        float wrapped = line.Wrap(station);
        Ahead narrow = ArcAhead(line, wrapped, gentleRadius);
        // Who drifted into a branch would slide past it.
        bool turnsOff = index > 0 && station < road.apartFrom;
        const char* type = turnsOff ? "Straight" : RoadTypeOf(frame.curvature, true);
        bool isStraight = std::string_view(type) == "Straight";
        bool hasLine = isAtFork(station) || isBeforeCurve(station);
        const char* stage = "None";
        if (!isStraight && narrow.arc && std::fabs(frame.curvature) > 1 / 80.0f) {
            float passed = -narrow.distance / (narrow.arc->to - narrow.arc->from);
            stage = passed < 1 / 3.0f ? "Enter" : passed > 2 / 3.0f ? "Leave" : "None";
        }
        list.push_back(MapOf({{"id", pointId++},
                              {"curveId", index == 0 ? CurveAt(line, wrapped) : -1},
                              {"roadWidth", Number(road.width)},
                              {"centerPos", Numbers(at(station, 0))},
                              {"leftPos", Numbers(at(station, -side))},
                              {"rightPos", Numbers(at(station, side))},
                              {"up", FineNumbers(frame.up)},
                              {"right", FineNumbers(frame.right)},
                              {"forward", FineNumbers(frame.forward)},
                              {"leftForard", FineNumbers(leftWay)},
                              {"rightForward", FineNumbers(rightWay)},
                              {"curve", Number(std::fabs(frame.curvature) * radiansToDegrees * 10)},
                              {"curveDist", Number(isStraight && narrow.arc ? narrow.distance : 0)},
                              {"nextRoadType", narrow.arc ? RoadTypeOf(narrow.arc->curvature, true) : "Straight"},
                              {"roadType", type},
                              {"orgRoadType", RoadTypeOf(frame.curvature, false)},
                              {"driftStage", stage},
                              {"designePos", Numbers(hasLine ? at(station, 0) : Vector3())}}));
    }
    return MapOf({{"waypointId", from.id}, {"nextWaypointId", next}, {"assetPointLst", ListOf(list)}});
}

Value Graph::CurvesText() const {
    const RoadLine& line = roads.Main().line;
    std::vector<Value> list;
    for (const RoadLine::Stretch& stretch : line.Stretches()) {
        if (std::fabs(stretch.curvature) < 1 / gentleRadius) continue;
        RoadFrame middle = line.At((stretch.from + stretch.to) / 2);
        Vector3 n = middle.forward;
        auto round = [](float f) { return Value(std::round(double(f) * 1e4) / 1e4); };
        list.push_back(
            MapOf({{"id", int(list.size())},
                   {"roadType", RoadTypeOf(stretch.curvature, true)},
                   {"midPlane", ListOf({round(n.x), round(n.y), round(n.z), round(-Dot(n, middle.position))})},
                   {"midPlaneRight", FineNumbers(middle.right)}}));
    }
    return ListOf(list);
}

}  // namespace track
