// Tracks from text, laps on them, and what the waypoint graph answers.
#include "engine/classes/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "tests/game/TrackGame.h"

namespace {

const char* const ring = R"({ "scene": "Test", "laps": 3, "road": { "width": 14 },
    "main": [ ["s", 200], ["r", 60, 90, { "bank": 4 }], ["s", 100, { "rise": 4 }], ["r", 60, 90], ["close"] ],
    "start": { "at": 40, "line": 30 } })";

const char* const forked = R"({ "scene": "Test",
    "main": [ ["s", 500], ["r", 80, 180], ["s", 500], ["close"] ], "start": { "at": 40, "line": 30 },
    "branches": [ { "from": 120, "to": 420, "width": 10, "weight": 30, "road": [ ["l", 60, 40], ["r", 60, 40], ["s", 60] ] } ] })";

/// Hands the triggers that its body enters to a lap record, as a race car does.
class LapCar final : public Component {
public:
    void OnTriggerEnter(Collider& other) override {
        if (other.Owner().Layer() == GameConfig::LayerWaypoint) laps.OnTriggerEnter(other);
    }
    LapCollector laps;
};

}  // namespace

/// The same ring, driven the other way round when asked to.
class RoundTheRing : public TrackGame, public testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(BothWays, RoundTheRing, testing::Bool());

TEST_P(RoundTheRing, ThreeRoundsAreThreeLaps) {
    std::string text = ring;
    if (GetParam()) text.insert(text.rfind('}'), ", \"levels\": { \"LevelManager\": { \"reversed\": true } }");
    Load(text);
    RegisterClass<LapCar>("LapCar");
    Ref<SceneObject> object = SceneObject::Create("Car");
    object->SetLayer(GameConfig::LayerCar);
    RigidBody& body = object->AddComponent<RigidBody>();
    body.SetUseGravity(false);
    object->AddComponent<BoxCollider>().size = {2, 1.2f, 4};
    LapCollector::wayPtMgr = graph;
    LapCollector& laps = object->AddComponent<LapCar>().laps;
    BaseCar& car = SceneObject::Create("Script")->AddComponent<BaseCar>();
    car.SetEnabled(false);
    laps.Init(car);
    laps.matchStatus.active = true;
    int finished = 0;
    laps.OnStartRace(LapCollector::OnRaceOverCallBack([&](BaseCar&) { ++finished; }));

    // From the grid along the waypoints, about 200 km/h.
    body.JumpTo(level->bornPoints[0]->Position() + Vector3::Up(), level->bornPoints[0]->Rotation());
    std::vector<int> lapAtFrame;
    size_t next = 0;
    for (int frame = 0; frame < 4000 && !finished; ++frame) {
        Vector3 target = graph->wayPoints[next]->Place().Position() + Vector3::Up(), way = target - body.Position();
        if (way.Length() < 1) {
            next = (next + 1) % graph->wayPoints.size();
            continue;
        }
        body.MoveTo(body.Position() + way.Normalized() * std::min(way.Length(), 0.95f), Quaternion::LookRotation(way));
        Engine::RunFrame();
        laps.Update(Time::FrameTime());
        EXPECT_FALSE(laps.IsReverse() && laps.HasPassedFirstPoint()) << frame;
        if (lapAtFrame.empty() || lapAtFrame.back() != laps.matchStatus.lapCount)
            lapAtFrame.push_back(laps.matchStatus.lapCount);
    }
    EXPECT_EQ(lapAtFrame, (std::vector<int>{0, 1, 2, 3}));
    EXPECT_EQ(finished, 1);
    EXPECT_FLOAT_EQ(laps.matchStatus.curDrivingDist, 3 * graph->trackLength);
    EXPECT_NEAR(laps.matchStatus.bestLapTime, graph->trackLength / 57, 1.0f);
    EXPECT_EQ(log, "");
}

TEST_F(TrackGame, LapsCountWhatWasReallyDriven) {
    Load(ring);
    LapCollector::wayPtMgr = graph;
    BaseCar& car = SceneObject::Create("Script")->AddComponent<BaseCar>();
    car.SetEnabled(false);
    LapCollector laps;
    laps.Init(car);
    laps.matchStatus.active = true;
    laps.OnStartRace({});
    auto enter = [&](int id) { laps.OnTriggerEnter(*graph->wayPoints[id]->GetComponent<BoxCollider>()); };
    auto crossLine = [&] { laps.OnTriggerEnter(*level->endLine->Owner().GetComponent<BoxCollider>()); };
    int last = graph->endPointIndex;

    crossLine();
    EXPECT_EQ(laps.matchStatus.lapCount, 0);
    for (int id : {0, 1, 2, 3, 4, 7}) enter(id);  // flew over 5 and 6
    EXPECT_EQ(laps.curRunningLap(), 1);
    enter(6);
    EXPECT_TRUE(laps.IsReverse());
    for (int id = 7; id <= last; ++id) enter(id);
    crossLine(), crossLine();  // back and forth
    EXPECT_EQ(laps.matchStatus.lapCount, 1);
    for (int id = 0; id < 5; ++id) enter(id);
    EXPECT_FLOAT_EQ(laps.GetPointLength(-1), graph->trackLength + graph->wayPoints[4]->length);
    crossLine();  // turned round: the last waypoint is still one of the first lap
    EXPECT_EQ(laps.matchStatus.lapCount, 1);
}

TEST_F(TrackGame, ABranchReplacesAStretchOfTheMainRoad) {
    Load(forked);
    ASSERT_EQ(graph->roadSectionInfos.size(), 2u);
    EXPECT_TRUE(graph->CheckRoadSectionInfoCorrect(false));
    const RoadSectionInfo& branch = graph->roadSectionInfos[1];
    auto& points = graph->wayPoints;
    for (size_t i = 0; i < points.size(); ++i) EXPECT_EQ(points[i]->id, int(i));
    EXPECT_EQ(points[branch.startIndex]->nextBranchIds, std::vector<int>{branch.branchStartIndex});
    EXPECT_EQ(points[branch.branchEndIndex]->nextId, branch.endIndex);
    EXPECT_GT(branch.branchLength, branch.mainRoadLength);
    std::vector<int> roads;
    EXPECT_TRUE(graph->IsCombinePoint(branch.endIndex, roads));
    EXPECT_EQ(roads, (std::vector<int>{1, 0}));
    EXPECT_EQ(points[branch.endIndex]->type.size(), 2u);

    // Both ways are roads: something to drive on under every waypoint, walls to both sides.
    for (auto& point : points) {
        const Transform& place = point->Place();
        RayHit hit;
        Vector3 above = place.Position() + Vector3::Up();
        ASSERT_TRUE(Physics::RayCast(above, -Vector3::Up(), 3, LayerBit(GameConfig::LayerTrack), hit)) << point->id;
        EXPECT_NEAR(hit.distance, 1, 0.1f) << point->id;
        for (float side : {-1.0f, 1.0f}) {
            ASSERT_TRUE(Physics::RayCast(above, place.Right() * side, 60, LayerBit(GameConfig::LayerTrackFence), hit))
                << point->id;
            EXPECT_LT(hit.distance, 32) << point->id;
        }
    }

    // Picked points choose the road at the fork before them.
    std::vector<Ref<WaypointGizmos>> path;
    graph->GetPathByIds({0, branch.branchStartIndex, branch.endIndex + 1}, path);
    std::vector<int> ids;
    for (auto& point : path) ids.push_back(point->id);
    std::vector<int> expected;
    for (int id = 0; id <= branch.startIndex; ++id) expected.push_back(id);
    for (int id = branch.branchStartIndex; id <= branch.branchEndIndex; ++id) expected.push_back(id);
    expected.push_back(branch.endIndex), expected.push_back(branch.endIndex + 1);
    EXPECT_EQ(ids, expected);
    EXPECT_EQ(log, "");
}

TEST_F(TrackGame, BadTracksAreRefusedWithTheirLine) {
    struct Case {
        const char *text, *wanted;
    };
    const Case cases[] = {
        {"{ \"scene\": \"A\",\n \"main\": [ [\"s\", 100],\n [\"r\", 50, 90] ] }", "line 3: the ring does not close"},
        {"{ \"scene\": \"A\",\n \"main\": [ [\"s\", 100],\n [\"x\", 50] ] }",
         "line 3: there is no piece of road \"x\""},
        {"{ \"scene\": \"A\", \"main\": [ [\"s\", 300], [\"r\", 60, 180], [\"s\", 300], [\"close\"] ],\n \"road\": { "
         "\"spacing\": 5 } }",
         "line 2: the road: waypoints stand"},
        {"{ \"scene\": \"A\", \"main\": [ [\"s\", 300], [\"r\", 60, 180], [\"s\", 300], [\"close\"] ],\n \"road\": { "
         "\"widht\": 5 } }",
         "line 2: the road: there is no \"widht\""},
        {"{ \"scene\": \"A\", \"main\": [ [\"s\", 300], [\"r\", 60, 180], [\"s\", 300], [\"close\"] ],\n \"start\": { "
         "\"at\": 20, \"line\": 19 } }",
         "the grid reaches the first waypoint"},
        {"{ \"scene\": \"A\", \"main\": [ [\"s\", 300], [\"r\", 60, 180], [\"s\", 300], [\"close\"] ],\n \"branches\": "
         "[\n { \"from\": 100, \"to\": 200, \"road\": [ [\"s\", 50] ] } ] }",
         "line 3: a branch never gets away"},
        {"{ \"scene\": \"A\", \"main\": [ [\"s\", 300], [\"r\", 40, 270], [\"s\", 300], [\"r\", 40, 270], [\"close\"] "
         "] }",
         "overlap at the same height"},
        {"{ \"scene\": \"A\", \"main\": [ [\"s\", 5000], [\"r\", 60, 180], [\"s\", 5000], [\"close\"] ], \"road\": { "
         "\"spacing\": 15 } }",
         "500 at most"},
    };
    for (const Case& bad : cases) {
        std::string told;
        try {
            Make(bad.text);
        } catch (const std::exception& e) {
            told = e.what();
        }
        EXPECT_NE(told.find(bad.wanted), std::string::npos) << bad.wanted << "\n  got: " << told;
    }
    std::string missing;
    try {
        track::MakeTrack(
            "scenes/a",
            "{ \"scene\": \"A\", \"main\": [ [\"s\", 300], [\"r\", 60, 180], [\"s\", 300], [\"close\"] ], \"levels\": "
            "{ \"LevelManager\": {\n \"items\": [\n { \"at\": 90, \"name\": \"Nothing\" } ] } } }",
            [](const std::string&) { return false; }, "");
    } catch (const std::exception& e) {
        missing = e.what();
    }
    EXPECT_EQ(missing, "line 3: an item: the bundle \"levels\" has no template Nothing");
}

TEST_F(TrackGame, ShippedTracksCanBeRacedOn) {
    int count = 0;
    for (auto& file : std::filesystem::recursive_directory_iterator("content/bundles/scenes")) {
        if (!file.path().string().ends_with(".track.json")) continue;
        ++count;
        SCOPED_TRACE(file.path().string());
        Load(*Files::Read(file.path()), file.path().stem().stem(), "content/builtin/models");
        EXPECT_GE(level->bornPoints.size(), 6u);
        EXPECT_TRUE(graph->CheckPerformInfoCorrect());
        for (auto& point : graph->wayPoints) {
            RayHit hit;
            ASSERT_TRUE(Physics::RayCast(point->Place().Position() + Vector3::Up(), -Vector3::Up(), 3,
                                         LayerBit(GameConfig::LayerTrack), hit))
                << point->id;
            EXPECT_NEAR(hit.distance, 1, 0.1f) << point->id;
        }
        for (auto& born : level->bornPoints)  // wholly behind the first waypoint's trigger
            EXPECT_LT(graph->wayPoints[0]->Place().PointToLocal(born->Position() + born->Forward() * 2.5f).z, -1.5f);
    }
    EXPECT_GE(count, 2);
}
