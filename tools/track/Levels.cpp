/*
 * Turns the text of a level into an object template: a tree of named child points and one
 * LevelManager component whose fields refer to them by name. The builder reads the given fields,
 * places everything by its station along the main road, and gathers the manager's fields in
 * `values` until the end. Items, doodads and traffic also leave their numbers in `counts`, which
 * the areas look up for their targets, so the areas must come after them. Wrong input is reported
 * through Fail, and the code after such a call relies on it not returning.
 */
#include "tools/track/Levels.h"

#include <map>

#include "tools/track/Fields.h"

namespace track {

using namespace engine;

namespace {

Value NumbersOf(const std::vector<Vector2>& list) {
    std::vector<Value> values;
    for (Vector2 v : list) values.push_back(ListOf({Number(v.x), Number(v.y)}));
    return ListOf(values);
}

// Serves for one level only, since Build moves the gathered values away. It keeps references to
// the roads, the graph, the plan and the template check, so these must live until Build is done.
class LevelBuilder {
public:
    LevelBuilder(const std::string& name, const Value& given, const Course& course, const TrackPlan& plan,
                 const TemplateCheck& hasTemplate)
        : level(name),
          fields(given, "the level " + name, plan.line),
          roads(course.roads),
          graph(course.graph),
          plan(plan),
          hasTemplate(hasTemplate) {}

    ObjectText Build() {
        // An open road gets one lap whatever the level's text says; \"laps\" is read for a loop
        // only, with the plan's number as the default.
        int laps = plan.isLoop ? fields.Get("laps", plan.laps) : 1;
        Set("raceLaps", laps);
        Set("reversed", fields.Get("reversed", false));
        Set("startPointIndex", 0);
        // Waypoints count from 0, so the last one of the main road is MainCount - 1.
        Set("endPointIndex", graph.MainCount() - 1);
        Set("minimapName", fields.Get("minimap", std::string()));
        AddGrid();
        AddEndLine();
        AddObjects("items", "an item", "objPoints", "lstObjs", "Item");
        AddObjects("doodads", "a doodad", "doodadPoints", "lstDoodads", "Doodad");
        AddTraffic();
        AddAreas();
        AddBranches();
        // Comes after all the Add methods, when every key that this level uses has been asked for.
        fields.Done();
        level.Component("LevelManager", std::move(values));
        return level;
    }

private:
    // Only appends and does not look for an earlier entry of the same name, so each field should
    // be set once.
    void Set(const std::string& field, Value value) { values.emplace_back(field, std::move(value)); }

    /// A point on the main road; `up` is counted from its surface.
    ObjectText PointAt(const std::string& name, float station, float side, float up) const {
        RoadFrame frame = roads.Main().line.At(station);
        ObjectText point(name);
        point.At(frame.At(side, up), frame.Rotation());
        return point;
    }
    float StationIn(Fields& from, const std::string& key) const {
        // Both ends of the road are allowed. The message rounds the length to whole metres.
        float at = from.Get<float>(key), length = roads.Main().line.Length();
        if (at < 0 || at > length) from.Fail("\"" + key + "\" lies beyond the road's " + Fixed(length, 0) + " m");
        return at;
    }

    void AddGrid() {
        // Slot 0, the player's, comes last: he sees the others in front of him.
        std::vector<Value> paths, lines;
        int slots = plan.gridRows * 2;
        for (int slot = 0; slot < slots; ++slot) {
            // With 4 rows there are 8 slots: slot 0 takes place 7, the last, and slots 1 to 7 take
            // places 0 to 6 from the front.
            int place = slot == 0 ? slots - 1 : slot - 1;
            // Two places share a row, and the odd one stands 0.35 of the gap farther back. With a
            // gap of 8 m, place 7 lies 3.5 + 24 + 2.8 = 30.3 m behind the line.
            float station =
                roads.lineAt - 3.5f - float(place / 2) * plan.gridGap.x - float(place % 2) * plan.gridGap.x * 0.35f;
            float side = (place % 2 ? 0.5f : -0.5f) * plan.gridGap.y;
            std::string name = "Born" + ToText(slot);
            // The 5 cm above the road keep the painted bracket from sinking into the surface,
            // since its own corners lie at height 0.
            level.Child(PointAt(name, station, side, 0.05f)
                            .Child(ObjectText("StartLineObj")
                                       .Component("MeshHolder")
                                       .Component("MeshRenderer", {{"sharedMaterials", ListOf({"builtin:track/Paint"})},
                                                                   {"castsShadows", false}})));
            paths.push_back(name);
            // Names and brackets are added in pairs, so the same index in bornPoints and
            // startLineMeshInfos means the same slot.
            lines.push_back(BracketText());
        }
        if (roads.lineAt + 1.5f > roads.startAt - 1.5f)
            Fail(plan.line, "the grid reaches the first waypoint: the line lies 3 m before it at least");
        Set("bornPoints", ListOf(paths));
        Set("startLineMeshInfos", ListOf(lines));
    }

    /// A painted bracket in front of a car's place.
    static Value BracketText() {
        // Three bars form a bracket 3 m wide that is open toward the car. All corners share one
        // texture point, so the bars have a single plain colour.
        std::vector<Value> corners, uvs, triangles;
        auto bar = [&](float x0, float z0, float x1, float z1) {
            // Indices count over the whole mesh, so each bar has to start from the number of
            // corners already there: 0, 4 and 8.
            int first = int(corners.size());
            for (auto [x, z] : {std::pair{x0, z0}, {x0, z1}, {x1, z1}, {x1, z0}}) {
                corners.push_back(Numbers({x, 0, z}));
                uvs.push_back(ListOf({0.5, 0.5}));
            }
            for (int corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + corner);
        };
        bar(-1.5f, 2.7f, 1.5f, 2.9f);
        bar(-1.5f, 1.6f, -1.3f, 2.7f);
        bar(1.3f, 1.6f, 1.5f, 2.7f);
        return MapOf({{"verts", ListOf(corners)}, {"uvs", ListOf(uvs)}, {"triangles", ListOf(triangles)}});
    }

    void AddEndLine() {
        const Road& main = roads.Main();
        // The last lap's flags stand 4 m in from either end: here on the middle of the verges.
        float height = 14, width = main.width + plan.verge + 2 * 4;
        ObjectText line = PointAt("EndLine", roads.lineAt, 0, 0);
        line.Set("layer", "WayPointManager");
        // The box reaches from 2 m below the road to 12 m above it, so a car on a bump or in a
        // jump still passes through it.
        line.Component(
            "BoxCollider",
            {{"isTrigger", true}, {"size", Numbers({width, height, 1})}, {"center", Numbers({0, height / 2 - 2, 0})}});
        line.Child(ObjectText("EndLineObj")
                       .Component("MeshHolder")
                       .Component("MeshRenderer",
                                  {{"sharedMaterials", ListOf({"builtin:track/Checkers"})}, {"castsShadows", false}}));
        level.Child(line);
        float half = main.width / 2, depth = 1.6f;
        std::vector<Value> corners{Numbers({-half, 0.04f, -depth / 2}), Numbers({-half, 0.04f, depth / 2}),
                                   Numbers({half, 0.04f, depth / 2}), Numbers({half, 0.04f, -depth / 2})};
        // The texture repeats width / depth times across the road, which keeps the checkers
        // square: on 12 m it is 12 / 1.6 = 7.5 times.
        Value mesh = MapOf({{"verts", ListOf(corners)},
                            {"uvs", NumbersOf({{0, 0}, {0, 1}, {main.width / depth, 1}, {main.width / depth, 0}})},
                            {"triangles", ListOf({0, 1, 2, 0, 2, 3})}});
        Set("endLine", "EndLine");
        Set("endLineMeshInfo", mesh);
        // The flag is optional: without its template the field is left out and the level is still
        // built.
        if (hasTemplate("FinishFlag")) Set("finishPrefab", "levels:FinishFlag");
    }

    /// Scene items and doodads: a point for each, and what stands there.
    void AddObjects(const std::string& key, const std::string& what, const std::string& pointField,
                    const std::string& listField, const std::string& pointName) {
        // One entry of the text can give many points. Names and ids both count from 1 over all
        // entries, so the point Item3 has the objId 3.
        std::vector<Value> points, list;
        fields.ForEach(key, what, [&](Fields& given) {
            std::string name = given.Get<std::string>("name");
            if (!hasTemplate(name)) given.Fail("the bundle \"levels\" has no template " + name);
            float side = given.Get("side", 0.0f), up = given.Get("up", 0.0f), turn = given.Get("turn", 0.0f);
            bool isHidden = given.Get("hidden", false);
            std::vector<float> stations;
            if (given.Has("every")) {
                // By default the row stops 1 m before the end, since on a loop an object at the
                // full length would stand on the one at 0.
                float every = given.Get<float>("every"), to = given.Get("to", roads.Main().line.Length() - 1);
                // This also keeps the loop below from running forever on a step of zero or less.
                if (every < 2) given.Fail("\"every\" is 2 m at least");
                // `to` itself is included: from 10 to 50 with a step of 20 gives 10, 30 and 50. If
                // `from` lies beyond `to`, the entry gives no points.
                for (float at = given.Get("from", 0.0f); at <= to; at += every) stations.push_back(at);
            } else {
                stations.push_back(StationIn(given, "at"));
            }
            for (float station : stations) {
                RoadFrame frame = roads.Main().line.At(station);
                std::string path = pointName + ToText(int(points.size()) + 1);
                ObjectText point(path);
                point.At(frame.At(side, up), frame.Rotation() * Quaternion::Euler(0, turn, 0));
                if (isHidden) point.Set("active", false);
                level.Child(point);
                points.push_back(path);
                list.push_back(MapOf({{"objId", int(points.size())}, {"objName", name}}));
            }
        });
        // Stored under the key of the text, so a target such as \"items/0\" finds it. The number
        // counts points, not entries.
        counts[key] = {pointName, int(points.size())};
        Set(pointField, ListOf(points));
        Set(listField, ListOf(list));
    }

    void AddTraffic() {
        std::vector<Value> points, cars, paths;
        const RoadLine& line = roads.Main().line;
        fields.ForEach("traffic", "a traffic car", [&](Fields& given) {
            int car = given.Get<int>("car");
            // Without \"from\" the car goes the whole length of the main road, and \"to\" is not
            // read.
            bool isRound = !given.Has("from");
            float from = isRound ? 0 : StationIn(given, "from"), to = isRound ? line.Length() : StationIn(given, "to");
            // Refuses a way whose \"to\" lies before its \"from\" as well, since the difference is
            // then negative.
            if (to - from < 50) given.Fail("its way is shorter than 50 m");
            std::string pathName = "Path" + ToText(int(paths.size()) + 1);
            ObjectText path(pathName);
            // The stops are at least 25 m apart and reach both ends: a way of 110 m gets int(4.4)
            // + 1 = 5 stops with 27.5 m between them.
            int count = std::max(2, int((to - from) / 25) + 1);
            std::vector<Value> stops;
            for (int i = 0; i < count; ++i) {
                // A way round the whole track ends where it begins.
                RoadFrame frame = line.At(from + (to - from) * float(i) / float(count - 1));
                std::string name = "PathPoint_" + ToText(i);
                path.Child(ObjectText(name)
                               .At(frame.position, frame.Rotation())
                               .Component("PathPoint", {{"inHandleRatio", 0.33}, {"outHandleRatio", 0.33}}));
                stops.push_back(pathName + "/" + name);
            }
            level.Child(path);
            // Added before the NpcLogic below is written, so paths.size() there is already this
            // path's number, counted from 1.
            paths.push_back(MapOf({{"levelMgr", "."}, {"pathPoints", ListOf(stops)}}));
            std::string pointName = "Npc" + ToText(int(points.size()) + 1);
            bool isReverse = given.Get("reverse", false);
            // A reversed car starts at the last stop by default. Any other start is brought into
            // the range of stops instead of being refused.
            int born = std::clamp(given.Get("start", isReverse ? count - 1 : 0), 0, count - 1);
            level.Child(ObjectText(pointName).Component("NpcLogic", {{"pathID", int(paths.size())},
                                                                     {"horzOffset", Number(given.Get("side", 0.0f))},
                                                                     {"moveSpeed", Number(given.Get("speed", 10.0f))},
                                                                     {"bornIndex", born},
                                                                     {"isReverseDir", isReverse},
                                                                     {"repeat", given.Get("repeat", true)},
                                                                     {"pauseOnStart", given.Get("waits", false)}}));
            points.push_back(pointName);
            cars.push_back(MapOf({{"npcId", int(points.size())}, {"carId", car}}));
        });
        counts["traffic"] = {"Npc", int(points.size())};
        Set("npcPoints", ListOf(points));
        Set("lstNPCCars", ListOf(cars));
        Set("paths", ListOf(paths));
    }

    /// "items/0" is the first item, "doodads/2-5" the third to sixth doodad, "traffic/1" the second car of the traffic.
    void AddTargets(Fields& area, const Value& value, std::vector<Value>& targets) const {
        auto* text = value.As<std::string>();
        // A value that is no text is treated like one without a slash, so both end in the same
        // message.
        size_t slash = text ? text->find('/') : std::string::npos;
        if (slash == std::string::npos) area.Fail("a target is \"items/0\", \"doodads/0\" or \"traffic/0\"");
        std::string kind = text->substr(0, slash), range = text->substr(slash + 1);
        size_t dash = range.find('-');
        // Without a dash, substr takes the whole rest and the last number equals the first. For
        // \"doodads/2-5\" the two are 2 and 5.
        auto first = ParseInt(range.substr(0, dash)),
             last = dash == std::string::npos ? first : ParseInt(range.substr(dash + 1));
        auto count = counts.find(kind);
        if (count == counts.end()) area.Fail("there are no targets \"" + kind + "\"");
        // Numbers in the text count from 0, so the last one must stay below the count.
        if (!first || !last || *first > *last || *last >= count->second.number) area.Fail("the level has no " + *text);
        // Point names count from 1, hence the + 1: \"doodads/2-5\" becomes Doodad3 to Doodad6.
        for (int64_t i = *first; i <= *last; ++i) targets.push_back(count->second.name + ToText(i + 1));
    }

    void AddAreas() {
        std::vector<Value> areas;
        fields.ForEach("areas", "an area", [&](Fields& given) {
            // \"at\" is where the area begins, not its middle. The default width covers the road
            // and the verges on both sides.
            float station = StationIn(given, "at"), length = given.Get("length", 10.0f),
                  width = given.Get("width", roads.Main().width + 2 * plan.verge);
            std::string name = "Area" + ToText(int(areas.size()) + 1);
            std::vector<Value> targets;
            if (given.Has("targets")) {
                const ListData* list = ListIn(given.Find("targets"));
                if (!list) given.Fail("\"targets\" wants a list");
                for (const Value& target : list->items) AddTargets(given, target, targets);
            }
            // Translates a word of the text into the value that the trigger expects. The key may
            // be missing, but an unknown word is refused with the key in the message.
            auto choose = [&](const char* key, const char* otherwise,
                              std::initializer_list<std::pair<const char*, const char*>> names) -> Value {
                std::string chosen = given.Get(key, std::string(otherwise));
                for (auto& [own, value] : names)
                    if (chosen == own) return value;
                given.Fail(std::string("\"") + key + "\" cannot be \"" + chosen + "\"");
            };
            std::string action = given.Get<std::string>("do");
            // Unlike the words that go through `choose`, an action is compared letter for letter
            // and passed on unchanged, so the text must use exactly these spellings.
            const char* const actions[] = {"EnterActive",
                                           "EnterReady",
                                           "EnterDone",
                                           "ReadyOrDone",
                                           "OpenLight",
                                           "CloseLight",
                                           "ActiveCtrlList",
                                           "UnActiveCtrlList",
                                           "ActiveOperateIndicate",
                                           "UnActiveOperateIndicate",
                                           "StartNPCCar",
                                           "StopNPCCar",
                                           "HitStartOperate",
                                           "HitStopOperate",
                                           "StartDuidePost",
                                           "StopDuidePost"};
            if (std::find(std::begin(actions), std::end(actions), action) == std::end(actions))
                given.Fail("there is no action \"" + action + "\"");
            Value event =
                MapOf({{"cond", choose("on", "enter", {{"enter", "Enter"}, {"leave", "Exit"}, {"stay", "Stay"}})},
                       {"condValue", given.Get("time", 0)},
                       {"host",
                        choose("who", "all",
                               {{"all", "All"}, {"player", "LocalPlayer"}, {"ai", "AIPlayer"}, {"traffic", "AINPC"}})},
                       {"lap", given.Get("lap", 0)},
                       {"totalTriggerCount", given.Get("count", 0)},
                       {"mAreaTriggerType", action},
                       {"guidepostIdx", given.Get("guidepost", 0)},
                       {"noobGuideDataIdxString", given.Get("lessons", std::string())},
                       {"ctrlObjList", ListOf(targets)}});
            // The box is centred on its point, so the point moves on by half the length: \"at\"
            // 100 with a length of 10 puts it at 105. The box reaches from 1 m below the road to 7
            // m above.
            ObjectText area = PointAt(name, station + length / 2, 0, 0);
            area.Set("tag", "AreaTrigger");
            area.Component(
                "BoxCollider",
                {{"isTrigger", true}, {"size", Numbers({width, 8, length})}, {"center", Numbers({0, 3, 0})}});
            // The component takes a list, but each area of the text makes exactly one event.
            area.Component("LevelAreaTrigger", {{"triggerEvents", ListOf({event})}});
            level.Child(area);
            areas.push_back(name);
        });
        Set("triggerAreas", ListOf(areas));
    }

    void AddBranches() {
        std::vector<Value> list;
        // Starts at 1 because road 0 is no branch. The same index serves the graph and the roads,
        // so both must keep their branches in one order.
        for (size_t i = 1; i < roads.All().size(); ++i)
            list.push_back(MapOf({{"id", graph.FirstOfBranch(i)}, {"weight", roads.All()[i].weight}}));
        Set("lstBranches", ListOf(list));
    }

    ObjectText level;
    Fields fields;
    const Roads& roads;
    const Graph& graph;
    const TrackPlan& plan;
    const TemplateCheck& hasTemplate;
    // The fields of LevelManager in the order in which they were set; empty again once Build has
    // handed them over.
    std::vector<std::pair<std::string, Value>> values;
    struct Counted {
        std::string name;  ///< of the points, before their number
        int number;
    };
    std::map<std::string, Counted> counts;  ///< what areas can name as their targets
};

}  // namespace

// The builder lives for this one expression only, so the references it keeps stay valid
// throughout.
ObjectText BuildLevel(const std::string& name, const Value& fields, const Course& course, const TrackPlan& plan,
                      const TemplateCheck& hasTemplate) {
    return LevelBuilder(name, fields, course, plan, hasTemplate).Build();
}

// Looks at the raw value without a builder, so it can be asked before the level is built. It is
// true only for a map whose \"reversed\" equals true; a value that is no map gives false.
bool IsReversed(const Value& fields) {
    const MapData* map = MapIn(fields);
    return map && (*map)["reversed"] == Value(true);
}

}  // namespace track
