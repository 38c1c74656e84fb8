// What a level does in a race: opponents, branches, paths, trigger areas, marks on the road, and its file.
#include "engine/assets/Xml.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/track/LevelAreaTrigger.h"
#include "game/track/LevelEditComponent.h"
#include "game/track/OperateManager.h"
#include "game/track/RoadPath.h"
#include "tests/game/TrackGame.h"

namespace {

// Adds a LevelManager to the track game; the tests reach it through level.
class LevelGame : public TrackGame {
protected:
    LevelGame() { level = &SceneObject::Create("Level")->AddComponent<LevelManager>(); }

    // Points join the path in the order of the calls. The path holds plain pointers, while the
    // points themselves are components of scene objects.
    PathPoint& AddPoint(RoadPath& path, Vector3 position, Vector3 forward) {
        PathPoint& point = SceneObject::Create("Point")->AddComponent<PathPoint>();
        point.Place().SetPose(position, Quaternion::LookRotation(forward));
        path.pathPoints.push_back(&point);
        return point;
    }
};

}  // namespace

TEST_F(LevelGame, OpponentsStandWhereTheStageSays) {
    stageBornData row;
    // Only the third and fifth places are filled in. The others keep their defaults and count as
    // empty.
    row.m_id = 7, row.m_LevelTeamMode = int(TeamMode::_2v2);
    row.m_Born3CarID = 10003, row.m_Born3CarName = "Lin", row.m_Born3CarOutlook = "3,x,5";
    row.m_Born5CarID = 10001, row.m_Born5CarOutlook = "-1";
    // The table is shared through a singleton, so the row is taken out again at the end.
    ExcelData::Instance()->stageBornDataDic.Set(7, row);
    level->InitListAiCar(7);
    ASSERT_EQ(level->lstAICars.size(), 2u);
    const LevelAICar &first = level->lstAICars[0], &second = level->lstAICars[1];
    // Places are counted from 0 here, so column 3 becomes bornId 2.
    EXPECT_EQ(first.bornId, 2);
    // The outlook text is split at the commas; a part that is no number becomes 0, and so do the
    // missing ones.
    EXPECT_EQ(first.outLookIds, (std::array<int, 7>{3, 0, 5, 0, 0, 0, 0}));
    EXPECT_FALSE(first.needRandomOutlook);
    // A lone -1 asks for a random outlook instead of naming one.
    EXPECT_TRUE(second.needRandomOutlook);
    EXPECT_EQ(level->GetCarName(2), "Lin");
    EXPECT_EQ(level->GetCarName(1), "");
    EXPECT_EQ(level->GetCarTeam(2, false), 1);  // an empty slot shifts the teams
    EXPECT_EQ(level->GetCarTeam(4, false), 2);
    EXPECT_EQ(level->GetCarTeam(-1, true), 1);
    ExcelData::Instance()->stageBornDataDic.Remove(7);
}

TEST_F(LevelGame, CarsSpreadOverTheBranchesByWeight) {
    struct Case {
        std::vector<BranchInfo> weights;
        std::vector<int> branches;
        std::vector<int> wanted;  ///< percent for each branch, then for staying
    };
    // The weights are percentages and what is left over means staying. In the second case 60 + 60
    // passes 100, so branch 50 is cut to the remaining 40. The third shows that a weight for the
    // current branch 16 changes nothing, the fourth that without weights the choice is about even,
    // and the fifth that a negative weight is never drawn.
    const Case cases[] = {
        {{{40, 30}}, {40}, {31, 69}},           {{{40, 60}, {50, 60}}, {40, 50}, {61, 39, 0}},
        {{{40, 20}, {16, 30}}, {40}, {21, 79}}, {{}, {40}, {51, 49}},
        {{{40, -5}}, {40}, {0, 100}},
    };
    for (const Case& given : cases) {
        level->lstBranches = given.weights;
        std::map<int, int> chosen;
        constexpr int draws = 40000;
        // 16 is the branch the car is on, and getting it back means staying.
        for (int i = 0; i < draws; ++i) ++chosen[level->RandBranch(16, given.branches)];
        for (size_t i = 0; i < given.wanted.size(); ++i) {
            // The last wanted share has no branch of its own and belongs to 16.
            int id = i < given.branches.size() ? given.branches[i] : 16;
            // With 40000 draws the standard error is at most 0.25 points, so a tolerance of 1
            // leaves room for chance.
            EXPECT_NEAR(chosen[id] * 100.0 / draws, given.wanted[i], 1) << &given - cases << " " << id;
        }
    }
    level->lstBranches = {{40, 60}, {50, 60}};
    level->RandBranch(16, {40, 50});
    // The cut is written back to the list: 100 - 60 leaves 40 for the second branch. Later draws
    // therefore start from the corrected weights.
    EXPECT_EQ(level->lstBranches[1].weight, 40);
}

TEST_F(LevelGame, PathsRunTheSameLineBothWays) {
    RoadPath path;
    PathPoint &a = AddPoint(path, {0, 0, 0}, {0, 0, 1}), &b = AddPoint(path, {30, 0, 40}, {1, 0, 0});
    // The handle leaving a and the one reaching b belong to the same stretch, so both shape this
    // curve.
    a.outHandleRatio = b.inHandleRatio = 0.4f;
    // An open path ends at its last point and begins at its first; asking beyond gives null, which
    // callers must expect.
    EXPECT_EQ(path.GetNextWayPoint(1), nullptr);
    EXPECT_EQ(path.GetPrevWayPoint(0), nullptr);
    for (float ratio : {0.0f, 0.2f, 0.7f, 1.0f}) {
        Vector3 forward, backward;
        EXPECT_TRUE(RoadPath::GetCurvePoint(&a, &b, ratio, forward));
        // Going backwards swaps the points and counts the ratio from the other end, so 0.2
        // forwards meets 0.8 backwards.
        EXPECT_TRUE(RoadPath::GetCurvePointReverse(&b, &a, 1 - ratio, backward));
        EXPECT_NEAR(Distance(forward, backward), 0, 1e-4f);
    }
    Vector3 early;
    path.GetCurvePoint(0, 0.1f, early);
    // A straight line would have x at three quarters of z, so this needs a real curve.
    EXPECT_GT(early.z, early.x * 5);  // leaves along the first point's direction
    path.loop = true;
    EXPECT_EQ(path.GetNextWayPoint(1), &a);
    path.ReGenerateCurvePoints();
    // Closed, the path has two stretches, a to b and b to a, with 51 points each.
    EXPECT_EQ(path.curvePoints.size(), 2 * 51u);
}

TEST_F(LevelGame, AreasTellWhoStaysAndHowOften) {
    LevelAreaTrigger& area = SceneObject::Create("Area")->AddComponent<LevelAreaTrigger>();
    Ref<SceneObject> lamp = SceneObject::Create("Lamp");
    lamp->SetActive(false);
    TriggerEvent enter, stay;
    enter.mAreaTriggerType = TriggerEvent::Event_TYPE::ActiveCtrlList, enter.ctrlObjList = {lamp},
    enter.totalTriggerCount = 1;
    enter.host = TriggerEvent::Host_Type::LocalPlayer;
    // Copies the first event, then makes it fire after each 2000 ms of staying. A total of 0 means
    // without limit.
    stay = enter, stay.cond = TriggerEvent::Cond_Type::Stay, stay.condValue = 2000, stay.totalTriggerCount = 0;
    area.triggerEvents = {enter, stay};
    // Called once the events are in place, and with the lamp still off, which is the state a reset
    // has to return to.
    area.InitTriggerArea();

    Ref<SceneObject> object = SceneObject::Create("Car");
    object->SetLayer(GameConfig::LayerCar);
    BaseCar& car = object->AddComponent<BaseCar>();
    // The car only serves to tell who is touching the area, so its own updates are kept out.
    car.SetEnabled(false);
    BoxCollider& body = object->AddComponent<BoxCollider>();
    // The area holds copies of the events, so the counts have to be read there and not from enter
    // and stay.
    auto count = [&](int event) { return area.triggerEvents[event].triggeredCount; };

    car.carType = CAR_TYPE::AIRacer;
    area.OnTriggerEnter(body);
    EXPECT_EQ(count(0), 0);
    car.carType = CAR_TYPE::Local;
    // Entering twice counts once, because the event is limited to one trigger.
    area.OnTriggerEnter(body), area.OnTriggerEnter(body);
    EXPECT_EQ(count(0), 1);
    EXPECT_TRUE(lamp->IsActiveSelf());
    // Plays the physics steps by hand, one OnTriggerStay for each fixed step.
    auto stayFor = [&](float seconds) {
        for (int i = 0; i < int(seconds / Time::FixedStep()); ++i) area.OnTriggerStay(body);
    };
    stayFor(1.9f);
    EXPECT_EQ(count(1), 0);
    // 1.9 s was too short; with 0.3 s more the 2 s are passed. Another 2.1 s bring the second
    // trigger.
    stayFor(0.3f);
    EXPECT_EQ(count(1), 1);
    stayFor(2.1f);
    EXPECT_EQ(count(1), 2);
    stayFor(1.5f);
    // Leaving starts the time anew: 1.5 s before and 1.5 s after don't add up to another trigger.
    area.OnTriggerExit(body), area.OnTriggerEnter(body);
    stayFor(1.5f);
    EXPECT_EQ(count(1), 2);

    // Setting up again with the lamp on must not make that the state to return to, or the reset
    // below would leave it on.
    area.InitTriggerArea();  // the next race on the same track, with the lamp still on
    area.ResetTriggerArea();
    EXPECT_FALSE(lamp->IsActiveSelf());
    area.OnTriggerEnter(body);
    EXPECT_EQ(count(0), 1);
}

TEST_F(LevelGame, MarksAppearAheadAndFade) {
    GuideInitHelp help;
    LineRender line("Road Guide");
    line.Init({{LineType::Road_Guide, {}}}, help);
    // 30 marks, 10 m apart, from 0 to 290 m.
    auto marks = std::make_shared<std::vector<LineData>>(30);
    for (int i = 0; i < 30; ++i)
        (*marks)[i].position = {0, 0, i * 10.0f}, (*marks)[i].currentDrivingDistance = i * 10.0f;
    line.SetLineData(marks);
    Ref<SceneObject> root = SceneObject::Find("GuideMask");
    const Mesh& mesh = *root->GetComponent<MeshHolder>()->mesh;
    // The mesh is rebuilt first, as its corners are what is measured. They are relative to the
    // root, so its position is added.
    auto farthest = [&] {
        line.guideMarks.RefreshSkidMarkMesh();
        float z = 0;
        for (Vector3 corner : mesh.positions) z = std::max(z, root->Place().Position().z + corner.z);
        return z;
    };
    // The window starts with 20 marks, the last at 190 m.
    EXPECT_FLOAT_EQ(farthest(), 190);
    // At exactly -10 nothing moves; from -9.9 on the next mark comes in. Driving far past the end
    // stops at the last mark.
    line.MoveWindow(-10);
    EXPECT_FLOAT_EQ(farthest(), 190);
    line.MoveWindow(-9.9f);
    EXPECT_FLOAT_EQ(farthest(), 200);
    line.MoveWindow(1000);
    EXPECT_FLOAT_EQ(farthest(), 290);

    // Back to the start of the line, since the alpha below is measured from distance 0.
    line.TryAgain();
    line.guideMarks.RefreshSkidMarkMesh();
    line.guideMarks.UpdateAlphaBlend(line.disappearLength, 0);
    EXPECT_EQ(mesh.colors[0].a, 0);                         // the piece from 0 to 10 m: 10 m before its end
    // Each piece has four corners, and corner 2 lies at its far end: piece 5 ends at 60 m, piece 2
    // at 30 m. The marks are clear up to 10 m and gain strength with the square of the way over
    // the next 50.
    EXPECT_NEAR(mesh.colors[4 * 5 + 2].a, 255, 1);          // 60 m ahead
    EXPECT_NEAR(mesh.colors[4 * 2 + 2].a, 255 * 0.16f, 1);  // 30 m ahead: (20 / 50)²
    line.SetLineData(marks);                                // the list that it holds
    EXPECT_TRUE(marks->empty());
}

TEST_F(LevelGame, LevelsAreWrittenAsXml) {
    LevelEditComponent& edit = SceneObject::Create("Edit")->AddComponent<LevelEditComponent>();
    std::string file = folder / "level.xml";
    // Saved while still empty, to show that the frame of the file is there without any points.
    edit.SaveSceneConfigToXML(file);
    std::string text = *Files::Read(file);
    EXPECT_NE(text.find("encoding=\"GBK\""), std::string::npos);
    XmlNode empty = ReadXml(text);
    EXPECT_EQ(empty.Attribute("name"), "scene");
    EXPECT_EQ(empty.Attribute("circle"), "2");
    EXPECT_TRUE(empty.Child("BornPoints")->children.empty());
    // The scale element is written even when it has nothing to say, so a reader finds it in place.
    EXPECT_TRUE(empty.Child("EndPoint")->Child("scale")->attributes.empty());

    for (float x : {1.0f, 2.0f, 3.5f})
        edit.AddBornPoint({.position = {x, 0, 0}, .rotate = Quaternion::Euler(0, 90, 0)});
    // Removing by index takes out the point at x = 2; index 7 doesn't exist and is ignored.
    edit.RemoveBornPoint(1), edit.RemoveBornPoint(7);
    edit.SaveSceneConfigToXML(file);
    XmlNode full = ReadXml(*Files::Read(file));
    ASSERT_EQ(full.Child("BornPoints")->children.size(), 2u);
    EXPECT_EQ(full.Child("BornPoints")->children[1].Child("position")->Attribute("x"), "3.5");
    EXPECT_EQ(full.Child("BornPoints")->children[1].Child("rotate")->Attribute("y"), "90");
    // The object keeps its name Born3, although its point is now the second in the list.
    EXPECT_TRUE(SceneObject::Find("Edit/Born3"));
    // A file that can't be written has to throw, so that a failed save isn't taken for a good one.
    EXPECT_THROW(edit.SaveSceneConfigToXML("/proc/none/level.xml"), std::exception);
}
