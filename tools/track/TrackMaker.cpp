/*
 * Makes all files of a track from the text of its plan: meshes, pictures, levels, guides and the
 * scene that ties them together. The steps of Maker::Make each add files to `files` and scene
 * objects to `objects`, and later steps use what earlier ones left behind. AddBoards collects the
 * entries for the waypoints, AddDeadZone measures the extent that the map needs, and AddLevels may
 * still add a second waypoint graph, so the scene itself is written last. MakeTrack is the way in.
 */
#include "tools/track/TrackMaker.h"

#include <map>
#include <set>

#include "engine/assets/Json.h"
#include "engine/platform/Files.h"
#include "tools/track/Fields.h"
#include "tools/track/Guides.h"
#include "tools/track/Land.h"
#include "tools/track/MapPicture.h"
#include "tools/track/Model.h"
#include "tools/track/Surfaces.h"

namespace track {

using namespace engine;

namespace {

class Maker {
public:
    // The plan is read first, the roads are made from it and the graph from both. `hasTemplate` is
    // kept by reference and must outlive the Maker.
    Maker(const std::string& bundle, const std::string& text, const TemplateCheck& hasTemplate,
          const std::string& modelFolder)
        : bundle(bundle),
          hasTemplate(hasTemplate),
          modelFolder(modelFolder),
          plan(text),
          roads(plan),
          graph(roads, plan) {}

    // Good for one call, as it moves the files out at the end.
    std::vector<PackedFile> Make() {
        AddLight();
        AddRoad();
        AddBoards();
        AddDeadZone();
        AddLand();
        AddMap();
        // Levels that are driven the other way round do without this graph, and so without the boards: from behind they
        // are walls.
        ObjectText waypoints = graph.Text("WayPointManager", boards);
        // The boards hang below the waypoints, because their entries name them by the path
        // "WayPointManager/JumpBoard1" and so on.
        for (const ObjectText& board : boardObjects) waypoints.Child(board);
        objects.push_back(waypoints.Text());
        // Has to come before the scene is put together: it may add the reversed waypoints to
        // `objects`.
        AddLevels();
        Value scene = MapOf(
            {{"environment", plan.environment.IsNone() ? MapOf({}) : plan.environment}, {"objects", ListOf(objects)}});
        Put(plan.scene + ".scene.json", WriteJson(scene));
        return std::move(files);
    }

private:
    // Only appends, so two files of the same name would both be in the result. Callers number
    // their names for that.
    void Put(const std::string& name, std::string bytes) { files.push_back({bundle, name, std::move(bytes)}); }

    void AddLight() {
        ObjectText sun("Sun");
        std::vector<std::pair<std::string, Value>> values;
        Value rotation = ListOf({42, 128, 0});
        if (const MapData* given = MapIn(plan.sun))
            for (auto& [key, value] : given->items) {
                // The rotation belongs to the object, all other fields of the plan's sun to its
                // Light component. Without a given one the default above stays.
                if (key == "rotation") rotation = value;
                else values.emplace_back(key, value);
            }
        sun.Set("rotation", rotation).Component("Light", values);
        // The flare asks where on the screen the sun stands: far away on the side that its light comes from.
        Vector3 angles = engine::Convert<Vector3>::From(rotation, nullptr);
        // Light shines along the object's z axis, so the sun stands 20 km back along it: with no
        // rotation at (0, 0, -20000).
        sun.Set("position", Numbers(Quaternion::Euler(angles.x, angles.y, angles.z) * Vector3{0, 0, -20000}));
        sun.Component("LensFlare", {{"brightness", 0.45}}).Component("LensFlareEx", {{"sun", "."}});
        objects.push_back(sun.Text());
    }

    /// An object that shows a mesh and nothing more.
    ObjectText Shown(const std::string& name, const Shape& shape, const std::string& material, bool castsShadows) {
        // The mesh file and the object share the name, and the MeshHolder refers to it without the
        // ending.
        Put(name + ".mesh", shape.MeshFile());
        return ObjectText(name)
            .Component("MeshHolder", {{"mesh", name}})
            .Component("MeshRenderer", {{"sharedMaterials", ListOf({material})}, {"castsShadows", castsShadows}});
    }
    ObjectText Solid(const std::string& name, const Shape& shape, const std::string& layer,
                     const std::string& surface) {
        Put(name + ".mesh", shape.SolidMeshFile());
        std::vector<std::pair<std::string, Value>> values{{"mesh", name}};
        // Without a surface the collider gets no material at all, as for the barriers.
        if (!surface.empty()) values.emplace_back("material", "builtin:surfaces/" + surface);
        return ObjectText(name).Set("layer", layer).Component("MeshCollider", values);
    }

    void AddRoad() {
        SurfaceMeshes meshes = BuildSurfaces(roads, plan);
        ObjectText road("Roads"), solid("Solid");
        // One count serves all five lists, as BuildSurfaces lets them grow together. Empty meshes
        // give neither file nor object, so numbers may have gaps.
        for (size_t i = 0; i < meshes.road.size(); ++i) {
            std::string number = ToText(int(i));
            if (!meshes.road[i].IsEmpty())
                road.Child(Shown("Road" + number, meshes.road[i], "builtin:track/Road", false).Set("tag", "Road"));
            if (!meshes.sides[i].IsEmpty())
                road.Child(Shown("Side" + number, meshes.sides[i], "builtin:track/Land", false));
            if (!meshes.solidRoad[i].IsEmpty())
                solid.Child(Solid("SolidRoad" + number, meshes.solidRoad[i], "Track", plan.surface));
            if (!meshes.solidVerge[i].IsEmpty())
                solid.Child(Solid("SolidVerge" + number, meshes.solidVerge[i], "Track", "Grass"));
            if (!meshes.solidWalls[i].IsEmpty())
                solid.Child(Solid("SolidWall" + number, meshes.solidWalls[i], "TrackFence", ""));
        }
        objects.push_back(road.Text());
        objects.push_back(solid.Text());
    }

    void AddBoards() {
        for (size_t i = 0; i < plan.boards.size(); ++i) {
            const BoardPlan& board = plan.boards[i];
            const RoadLine& line = roads.Main().line;
            // Distance driven from the start to the board. On a loop of 1000 m with the start at
            // 900, a board at 50 gives -850, which wraps to 150.
            float length = line.Length(),
                  fromStart = line.IsLoop() ? line.Wrap(board.at - roads.startAt) : board.at - roads.startAt;
            // The whole board must lie between the road's ends. On a loop that also rules out one
            // that spans the place where the stations begin again.
            if (board.at < 0 || board.at + board.length > length)
                Fail(board.line, "a jump board lies beyond the road's " + Fixed(length, 0) + " m");
            // On a loop of 1000 m no board may begin more than 880 m after the start.
            if (fromStart > length - 120)
                Fail(board.line, "a jump board lies so close before the line that cars would fly over it");
            std::string name = "JumpBoard" + ToText(int(i) + 1);
            RoadFrame frame = line.At(board.at);
            ObjectText object = Shown(name, BoardShape(board, false), "builtin:track/Land", true);
            // Raised by 1 cm, so that its foot does not flicker against the asphalt.
            object.At(frame.At(board.side, 0.01f), frame.Rotation());
            // Has no position of its own: as a child it lies exactly on the shown board.
            object.Child(Solid(name + "Solid", BoardShape(board, true), "JumpBoard", "JumpBoard"));
            ObjectText trigger("Trigger");
            trigger.Set("layer", "IgnoreObject");  // cars feel for ground with rays, and rays meet triggers
            // The box reaches from 0.5 m below the foot to 2.5 m above the high edge. With a rise
            // of 1.5 it is 4.5 high around 1.75, so from -0.5 to 4.
            trigger.Component("BoxCollider", {{"isTrigger", true},
                                              {"size", Numbers({board.width, board.rise + 3, board.length})},
                                              {"center", Numbers({0, board.rise / 2 + 1, board.length / 2})}});
            // Who jumps out of a drift turns once round, in about the time that he flies.
            trigger.Component("JumpingBoard", {{"rollingSpeedMin", 220},
                                               {"rollingSpeedMax", 280},
                                               {"speedAccumPerSecond", Number(board.gain.x)},
                                               {"speedAccumTotal", Number(board.gain.y)}});
            // Only now, with all its components, as Child takes the trigger as it stands.
            object.Child(trigger);
            boardObjects.push_back(object);
            // One entry for each waypoint in sight. The id counts from 1, like the number in the
            // board's name.
            for (int point : PointsInSight(board))
                boards.push_back(
                    MapOf({{"waypointId", point},
                           {"roadJumpBoard", MapOf({{"id", int(i) + 1}, {"jumbObj", "WayPointManager/" + name}})}}));
        }
    }

    /// From these waypoints on drivers see a board and make for it or for the room beside it: from the end of the curve
    /// before it, 120 m away at most, to its own end.
    std::vector<int> PointsInSight(const BoardPlan& board) const {
        const RoadLine& line = roads.Main().line;
        // Starts 12 m before the board and goes back metre by metre while the road is exactly
        // straight. For a board at 300 after a curve that ends at 250 it stops near 250; without a
        // curve, at 180.
        float from = board.at - 12;
        while (from > std::max(board.at - 120, 0.0f) && line.At(from - 1).curvature == 0) from -= 1;
        std::vector<int> ids;
        // A board close to the road's beginning would start below zero, so the search is cut off
        // there and does not look back across a loop's seam.
        for (float station = std::max(from, 0.0f); station < board.at + board.length; station += 1) {
            int id = graph.PointBefore(station);
            // Several metres in a row belong to the same waypoint; it is listed once.
            if (ids.empty() || ids.back() != id) ids.push_back(id);
        }
        return ids;
    }

    /// One volume under everything: whoever gets there is put back on the road.
    void AddDeadZone() {
        // Begins with a real point rather than zero, which might lie outside the track. The main
        // road therefore needs at least one frame.
        Vector3 low = roads.Main().line.Frames()[0].position, high = low;
        for (const Road& road : roads.All())
            for (const RoadFrame& frame : road.line.Frames())
                low = Min(low, frame.position), high = Max(high, frame.position);
        // Room around the middles of the roads: with walls at 10 m, 60 m more in x and z, half of
        // it on each side. AddMap uses this extent too.
        extent = high - low + Vector3{1, 0, 1} * (4 * roads.Main().wall + 20);
        ObjectText zone("DeadZone");
        // The box is 20 m thick and its centre 10 m deeper than `deadBelow`, so its upper face
        // lies exactly `deadBelow` under the lowest road. It is centred on the origin and reaches
        // 400 m beyond the extent on each side.
        zone.At({0, low.y - plan.deadBelow - 10, 0}).Set("layer", "DeadZone");
        zone.Component("BoxCollider", {{"isTrigger", true}, {"size", Numbers({extent.x + 800, 20, extent.z + 800})}});
        zone.Component("DeadZone", {{"rebornWaitTime", Number(plan.deadWait)}, {"rebornWayPointID", -1}});
        objects.push_back(zone.Text());
    }

    // Reads each model once. The reference stays good while more are loaded, since a std::map does
    // not move its entries. `line` is the place in the plan that an error points to.
    const Shape& ModelOf(const std::string& name, int line) {
        auto known = models.find(name);
        if (known != models.end()) return known->second;
        std::string path = modelFolder + "/" + name + ".model.json";
        auto text = Files::Read(path);
        if (!text) Fail(line, "there is no model " + name);
        return models.emplace(name, ReadModel(*text)).first->second;
    }

    /// Props as a few meshes, one for each part of the country. `taken` learns where nothing else can stand.
    std::vector<Shape> Place(const std::vector<PropPlan>& props, const Land& land, std::vector<Vector3>* taken) {
        // Squares of 170 m, as keys in a map, so the meshes come out in the same order for the
        // same plan.
        std::map<std::pair<int, int>, Shape> cells;
        for (const PropPlan& prop : props)
            for (float station : prop.stations) {
                RoadFrame frame = roads.Main().line.At(station);
                Vector3 place = frame.At(prop.side);
                // Set 10 cm into the ground, so that no gap shows under it on a slope. `up` is
                // added afterwards and counts from there.
                if (prop.isOnGround) place.y = land.HeightAt(place.x, place.z) - 0.1f;
                place.y += prop.up;
                // Takes only the direction in the plane, so props stand upright where the road
                // climbs or banks. A road along z gives 0, one along x gives 90.
                float heading = std::atan2(frame.forward.x, frame.forward.z) * radiansToDegrees + prop.turn;
                const Shape& model = ModelOf(prop.model, prop.line);
                // Rounds down and not towards zero, or the cells on both sides of an axis would
                // become one: -10 m belongs to cell -1.
                cells[{int(std::floor(place.x / 170)), int(std::floor(place.z / 170))}].Add(
                    model, Matrix4::Pose(place, Quaternion::Euler(0, heading, 0), Vector3::One() * prop.scale));
                if (!taken) continue;
                Vector3 reach;
                // The farthest that the model reaches from its own origin on each axis, to either
                // side.
                for (Vector3 corner : model.Positions()) reach = Max(reach, Max(corner, -corner));
                // The y holds a radius, not a height. A model from -1 to 3 in x and narrower in z,
                // at scale 2, takes 6 m around its place.
                taken->push_back({place.x, std::max(reach.x, reach.z) * prop.scale, place.z});
            }
        std::vector<Shape> shapes;
        for (auto& [cell, shape] : cells) shapes.push_back(std::move(shape));
        return shapes;
    }

    void AddLand() {
        Land land(roads, plan.land);
        std::vector<Vector3> taken;
        // Props claim their room in `taken` for the scenery; details claim none.
        std::vector<Shape> props = Place(plan.props, land, &taken), details = Place(plan.details, land, nullptr);
        // Loads the models that the land may ask for, as Scenery gets only the finished map
        // `models`. Without a folder this is skipped.
        if (!modelFolder.empty())
            for (const std::string& name : Land::ModelNames()) ModelOf(name, plan.line);
        ObjectText around("Land");
        auto show = [&](const std::string& name, const std::vector<Shape>& shapes, bool castsShadows) {
            for (size_t i = 0; i < shapes.size(); ++i)
                if (!shapes[i].IsEmpty())
                    around.Child(Shown(name + ToText(int(i)), shapes[i], "builtin:track/Land", castsShadows));
        };
        show("Ground", land.Ground(), false);
        show("Scenery", land.Scenery(models, taken), true);
        show("Props", props, true);
        if (land.HasWater()) around.Child(Shown("Water", land.Water(), "builtin:track/Water", false));
        objects.push_back(around.Text());

        // The details become a file of their own and are not part of the scene's objects.
        ObjectText high("Lownone");
        for (size_t i = 0; i < details.size(); ++i)
            high.Child(Shown("Detail" + ToText(int(i)), details[i], "builtin:track/Land", true));
        Put("Lownone.json", WriteJson(high.Text()));

        std::set<std::string> cubes;
        // Looks may share a cube, and each name is drawn once. The picture gets its running
        // number, 1 for the first, as the name is already in the set by then.
        for (const LookPlan& look : plan.looks)
            if (cubes.insert(look.cube).second) Put(look.cube + ".png", DrawSurroundings(int(cubes.size())));
    }

    void AddMap() {
        // Scene and picture take the same extent, so places on the map fit those in the scene.
        // AddDeadZone must have measured it before.
        objects.push_back(ObjectText("cubeSize").Set("scale", Numbers({extent.x, 1, extent.z})).Text());
        Put(plan.scene + "_minimap.png", DrawMap(roads, extent.x, extent.z));
    }

    /// "copies" takes over the fields of another level.
    Value WholeLevel(const MapData& levels, const std::string& name, const Value& fields) const {
        const MapData* own = MapIn(fields);
        const std::string* copied = own ? (*own)["copies"].As<std::string>() : nullptr;
        if (!copied) return fields;
        // Looks up the level as the plan gives it; a "copies" of its own is not followed.
        const MapData* other = MapIn(levels[*copied]);
        if (!other) Fail(plan.line, "the level " + name + " copies " + *copied + ", which does not exist");
        // Starts from a copy, so the other level keeps its fields, and then lays this level's own
        // over it: {a: 1, b: 2} under {b: 3} gives {a: 1, b: 3}.
        auto whole = std::make_shared<MapData>(*other);
        for (auto& [key, value] : own->items)
            if (key != "copies") whole->items.Set(key, value);
        return std::shared_ptr<Container>(whole);
    }

    void AddLevels() {
        const MapData* levels = MapIn(plan.levels);
        // No levels at all is fine; something else than a map is an error.
        if (!levels && !plan.levels.IsNone()) Fail(plan.line, "\"levels\" wants a map");
        auto reversedRoads = std::make_unique<Roads>(roads.Reversed());
        std::unique_ptr<Graph> reversedGraph;
        auto add = [&](const std::string& name, const Value& fields) {
            bool isReversed = IsReversed(fields);
            // Made for the first reversed level and shared by the others, so the scene gets these
            // waypoints at most once, and only if a level needs them.
            if (isReversed && !reversedGraph) {
                reversedGraph = std::make_unique<Graph>(*reversedRoads, plan);
                objects.push_back(reversedGraph->Text("WayPointManager_Reversed", {}).Text());
            }
            Course course{isReversed ? *reversedRoads : roads, isReversed ? *reversedGraph : graph};
            Put(name + ".json", WriteJson(BuildLevel(name, fields, course, plan, hasTemplate).Text()));
        };
        // A track always gets a LevelManager; without one in the plan it is built from no fields.
        if (!levels || !levels->items.Contains("LevelManager")) add("LevelManager", MapOf({}));
        if (levels)
            for (auto& [name, fields] : levels->items) add(name, WholeLevel(*levels, name, fields));
        if (const MapData* guides = MapIn(plan.guides))
            for (auto& [name, fields] : guides->items)
                Put(name + ".json", WriteJson(BuildGuide(name, fields, roads, plan).Text()));
    }

    std::string bundle;
    const TemplateCheck& hasTemplate;
    std::string modelFolder;
    // Keep these three in this order: members are made in the order of declaration, and each needs
    // the ones above it.
    TrackPlan plan;
    Roads roads;
    Graph graph;
    Vector3 extent;
    // Filled by ModelOf, by name; AddLand hands the whole map to the scenery.
    std::map<std::string, Shape> models;
    // `boards` holds the entries for the waypoint graph, `boardObjects` below the boards
    // themselves.
    std::vector<Value> objects, boards;
    std::vector<ObjectText> boardObjects;
    std::vector<PackedFile> files;
};

}  // namespace

std::vector<PackedFile> MakeTrack(const std::string& bundle, const std::string& text, const TemplateCheck& hasTemplate,
                                  const std::string& modelFolder) {
    return Maker(bundle, text, hasTemplate, modelFolder).Make();
}

}  // namespace track
