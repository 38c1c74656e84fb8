// One car in a running race: its frame, its motion at any frame rate, and what happens to it on the way.
#include <gmock/gmock.h>

#include <map>

#include "engine/audio/SoundEmitter.h"
#include "engine/input/Input.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/AICarController.h"
#include "game/cars/BaseCar.h"
#include "game/cars/BuffStateSystem.h"
#include "game/cars/CarDriveController.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/cars/collision/CarCollisionProcessor.h"
#include "game/cars/looks/CarEffectController.h"
#include "game/core/GameConfig.h"
#include "game/core/ProfileTool.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/JumpingBoard.h"
#include "game/player/RacePlayerManager.h"
#include "game/track/LapCollector.h"
#include "game/track/WayPointManager.h"
#include "game/track/WaypointGizmos.h"
#include "tests/game/RaceGame.h"

namespace {

/// 8 to 40 ms, without any order.
float Uneven(int frame) { return 0.008f + 0.032f * float(uint32_t(frame) * 2654435761u >> 16) / 65536; }

// Hands Uneven to the race as its frame length. Its product wraps in 32 bits, and the upper 16 of
// them pick a place within 32 ms on top of the 8. A frame number gives the same length in each
// run, so a failure can be repeated.
class UnevenRace : public RaceGame {
protected:
    UnevenRace() : RaceGame(true, Uneven) {}
};

// The others are switched off but stay in the list, so the count of cars doesn't change while
// nobody gets in the way.
void LeaveAlone(RaceBase& race) {
    for (auto& car : race.carList)
        if (car != race.localCarScript) car->Owner().SetActive(false);
}

// The emitter is known by the name of its object; a car without one gives 0.
float EnginePitch(BaseCar& car) {
    for (auto& emitter : car.Owner().GetComponentsInWholeTree<SoundEmitter>())
        if (emitter->Owner().Name() == "Engine") return emitter->Instance().Pitch();
    return 0;
}

}  // namespace

TEST_F(UnevenRace, MovesSoundsAndIsFilmedSmoothly) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    LeaveAlone(*Race());
    BaseCar& car = *Race()->localCarScript;
    // Used twice: for the figures of one frame, and for the fastest change of each per second.
    struct Shown {
        float speed, cameraDistance, pitch;
    };
    auto look = [&]() -> Shown {
        return {car.GetCarSpeed(), Distance(car.Place().Position(), Race()->traceCameraObj->Place().Position()),
                EnginePitch(car)};
    };
    Shown last = look(), fastest{};
    auto contacts = [&] { return car.CarRacingStatisticInfo()->HitCount; };
    int hits = contacts();  // a wall may take speed at once
    // The condition does the measuring, as it is evaluated while the race runs, and ends the drive
    // when the match is over.
    ASSERT_TRUE(RunUntil(200, [&] {
        Shown now = look();
        // Divided by the frame's length, changes in short and long frames can be compared: 1 m/s
        // within 40 ms is 25 m/s², within 8 ms it is 125.
        float dt = Time::FrameTime();
        // The count also catches a contact that has begun and ended between two looks.
        bool isTouching = car.IsCarOnCollision() || contacts() != hits;
        if (!isTouching && Race()->RaceTime() > 0.5f) {
            fastest.speed = std::max(fastest.speed, std::fabs(now.speed - last.speed) / dt);
            fastest.cameraDistance =
                std::max(fastest.cameraDistance, std::fabs(now.cameraDistance - last.cameraDistance) / dt);
            fastest.pitch = std::max(fastest.pitch, std::fabs(now.pitch - last.pitch) / dt);
        }
        // Also kept for frames that aren't judged, so that the next difference spans one frame and
        // not the whole contact.
        last = now, hits = contacts();
        return Race()->isMatchOver;
    }));
    EXPECT_LT(fastest.speed, 40);  // m/s²
    EXPECT_LT(fastest.cameraDistance, 9);
    EXPECT_LT(fastest.pitch, 2);
}

// The rate is a template argument so that Even<20> is a plain function, which fits the pointer
// that Game takes. The frame number plays no part.
template <int rate>
float Even(int) {
    return 1.0f / rate;
}

/// Six cars that touch now and then, the first of them a player's who holds no key after a hit.
TEST(FrameRate, ChangesNoRace) {
    // A fixture would be built once per test, but here a race is needed for each frame rate, so
    // the test makes them itself. TestBody() is pure virtual in testing::Test and has to be there
    // for that.
    struct Game : RaceGame {
        explicit Game(float (*frameLength)(int)) : RaceGame(true, frameLength) {}
        void TestBody() override {}
        void Run() {
            ASSERT_TRUE(RunUntil(200, [] { return IsIn(RaceStatus::eRacingContinue); }));
            std::map<BaseCar*, float> standing;
            // The frame limit is 30 seconds at the highest rate, 144; at lower rates the race time
            // ends the loop first, at 20 after about 600 frames.
            for (int frame = 0; frame < 30 * 144 && Race()->RaceTime() < 30; ++frame) {
                Engine::RunFrame();
                // Cars are slow after the start, so standing still isn't counted in the first 5
                // seconds.
                if (Race()->RaceTime() < 5) continue;
                for (auto& car : Race()->carList) {
                    float& time = standing[car.Get()];
                    // The time adds up while the car is slower than 3 m/s and falls back to 0 once
                    // it is faster or has finished, so it measures one stop and not the sum of
                    // several.
                    time = car->GetCarSpeed() < 3 && !car->IsCarMatchOver() ? time + Time::FrameTime() : 0;
                    longest = std::max(longest, time);
                }
            }
            // The mean distance of all cars, as single ones may well change places from rate to
            // rate.
            for (auto& car : Race()->carList) way += car->GetCarDrivingDistance() / float(Race()->carList.size());
        }
        float way = 0, longest = 0;
    };
    std::vector<float> ways;
    for (auto frameLength : {Even<20>, Even<25>, Even<30>, Even<60>, Even<144>}) {
        // Lives for one turn of the loop, so the race is torn down before the next one is built.
        Game game(frameLength);
        game.Run();
        EXPECT_LT(game.longest, 3) << "s standing still, with frames of " << frameLength(0) << " s";
        ways.push_back(game.way);
    }
    auto [least, most] = std::minmax_element(ways.begin(), ways.end());
    // If the longest mean way is 1000 m, the shortest must be more than 880 m.
    EXPECT_LT(*most - *least, *most * 0.12f) << testing::PrintToString(ways);
}

TEST(FrameRate, ChangesNoTimeThatAThrownCarLies) {
    // Built by the test itself, once per frame rate, as in the test above.
    struct Game : RaceGame {
        explicit Game(float (*frameLength)(int)) : RaceGame(true, frameLength) {}
        void TestBody() override {}
        void Run() {
            ASSERT_TRUE(RunUntil(200, [] { return IsIn(RaceStatus::eRacingContinue); }));
            BaseCar& thrown = *Race()->carList.back();
            // Taken before the throw, so the frame in which the roll begins is part of the
            // measured time.
            float begin = Race()->RaceTime();
            thrown.GetCarCollisionProcessor()->SetAutoCarRolling(*Race()->localCarScript, {}, 1, -1, 3);
            ASSERT_TRUE(RunUntil(60, [&] { return !thrown.GetCarDynamicSystem()->IsCarHitRollover(); }));
            // Two frames at 20 a second are 0.1 s, so the roll may end that much off its 3
            // seconds, but hardly more.
            EXPECT_NEAR(Race()->RaceTime() - begin, 3, 0.11f) << "with frames of " << Time::FrameTime() << " s";
        }
    };
    for (auto frameLength : {Even<20>, Even<144>}) Game(frameLength).Run();
}

TEST_F(RaceGame, StepsACarInOneOrder) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    // Static, so that the listener can reach them without a capture. They would keep their
    // contents if the test ran again, hence the clearing below.
    static std::vector<std::string> sections;
    static int depth;
    sections.clear(), depth = 0;
    // A tag opens a section and a null closes the latest one. The indent shows how deep a section
    // lies within others.
    ProfileTool::listener = [](const char* tag) {
        if (tag) sections.push_back(std::string(size_t(depth++) * 2, ' ') + tag);
        else --depth;
    };
    Engine::RunFrame();
    // Taken off right after the one frame, so that nothing later adds to the list.
    ProfileTool::listener = nullptr;
    // Back at 0, so as many sections were closed as were opened.
    EXPECT_EQ(depth, 0);
    // The lines begin with their indent, so the end is compared. Longer tags such as
    // BaseCar.UpdateCarPhysic don't match that way.
    auto begin =
        std::find_if(sections.begin(), sections.end(), [](auto& line) { return line.ends_with("BaseCar.Update"); });
    // The update of the next car marks the end of the first one's steps.
    auto end = std::find_if(begin + 1, sections.end(), [](auto& line) { return line.ends_with("BaseCar.Update"); });
    ASSERT_NE(end, sections.end());
    std::vector<std::string> steps;
    std::string text;
    for (auto line = begin; line != end; ++line) {
        text += *line + "\n";
        std::string tag = line->substr(line->find_first_not_of(' '));
        // Sections of other classes are left out of the comparison but stay in the text that a
        // failure prints.
        if (tag.starts_with("BaseCar")) steps.push_back(tag);
    }
    EXPECT_THAT(steps, testing::ElementsAre("BaseCar.Update", "BaseCar.UpdateDeadAndReborn", "BaseCarUpdateDriveCtrl",
                                            "BaseCarUpdateCamFxAndRecord", "BaseCar.UpdateCarPhysic",
                                            "BaseCar.UpdateWheelGroundMaterial", "BaseCar.UpdateLapCollector",
                                            "BaseCar.UpdateWeatherParticlesBySpeed", "BaseCar.UpdateCarShadow"))
        << text;
}

TEST_F(RaceGame, StandsWhilePausedAndBlinksWhileOffLine) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue) && Race()->RaceTime() > 3; }));
    // The condition is never met, so the whole time is run.
    auto wait = [](float seconds) { RunUntil(seconds, [] { return false; }); };
    std::vector<Vector3> places;
    wait(0.05f);
    Race()->PauseRace();
    // One frame passes after the pause before the places are noted, so that a last movement isn't
    // held against it.
    Engine::RunFrame();
    for (auto& car : Race()->carList) places.push_back(car->Place().Position());
    wait(1);
    for (size_t i = 0; i < places.size(); ++i)
        EXPECT_LT(Distance(places[i], Race()->carList[i]->Place().Position()), 0.01f) << i;
    Race()->ResumeRace();

    BaseCar& other = *Race()->carList[0];
    other.SetIsCarOffLine(true);
    for (auto [until, isShown] : {std::pair(0.3f, false), {0.4f, true}, {0.5f, false}}) {  // at 0.3, 0.7 and 1.2 s
        wait(until);
        EXPECT_EQ(other.deadAndReborn->showModel, isShown);
    }
    other.SetIsCarOffLine(false);
    // Checked without a frame in between: the car was hidden in its blinking and has to be back at
    // once.
    EXPECT_TRUE(other.deadAndReborn->showModel);
}

/// A board's flank throws a car off its line.
TEST_F(RaceGame, DriversJumpFromTheMiddleOfABoardOrPassBesideIt) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue) && Race()->RaceTime() > 3; }));
    auto isRival = [](const Ref<BaseCar>& car) { return car->IsAI(); };
    // The test needs a driver of the AI, because it steers by the boards that this driver has
    // chosen.
    BaseCar& car = **std::find_if(Race()->carList.begin(), Race()->carList.end(), isRival);
    for (auto& other : Race()->carList)
        if (other != &car) other->Owner().SetActive(false);
    // Cast to a reference, so another kind of driver would end the test with an exception instead
    // of a null pointer.
    auto& driver = dynamic_cast<AICarController&>(*car.GetCarDriveController()->currentDriveObj);

    // The waypoints from which a board can be seen, with the first board of each. The map is
    // ordered, so begin() is the one with the lowest id.
    std::map<int, WaypointJumpboard> inSight;
    for (auto& point : Race()->WayPointMgr()->wayPoints)
        if (!point->runtimeJumpboardLst.empty()) inSight[point->id] = point->runtimeJumpboardLst[0];
    ASSERT_FALSE(inSight.empty());
    const Transform& board = inSight.begin()->second.roadJumpBoard.jumbObj->Place();

    for (bool jumps : {true, false}) {
        // With the map the driver heads for the board, with an empty one he has to pass it.
        driver.waypointSelectJumpboard = jumps ? inSight : std::map<int, WaypointJumpboard>();
        for (float side : {-4.2f, -3.0f, -1.5f, 0.0f, 1.5f, 3.0f, 4.2f}) {
            // Each drive starts afresh five waypoints ahead of the first sight of the board, so
            // nothing of the drive before goes into it.
            ASSERT_TRUE(car.ResetToWayPoint(inSight.begin()->first - 5));
            ASSERT_TRUE(RunUntil(2, [&] { return car.GetCarSpeed() > 3; }));  // under way again, and has passed it
            // 90 m before the board at 65 m/s takes about 1.4 seconds, well within the 4 allowed
            // below.
            Vector3 start = board.Position() - board.Forward() * 90 + board.Right() * side;
            car.SetCarTransform(start, board.Rotation(), true, true);
            car.SetCarVelocity(board.Forward() * 65);
            Vector3 place;
            bool hasTouched = false;
            ASSERT_TRUE(RunUntil(4, [&] {
                // In the board's own axes z runs along it and x across, so neither its place nor
                // its direction on the track matters.
                place = board.PointToLocal(car.Place().Position());
                // Contacts count from 3 m before the board's origin; what happens on the way there
                // isn't the board's doing.
                hasTouched |= place.z > -3 && car.IsCarOnCollision();
                return place.z > 10;
            }));
            EXPECT_FALSE(hasTouched) << "from " << side << " m beside the middle";
            // Beyond the board the car must be within 3 m of its middle if it was to jump, and
            // outside of that if it was to pass.
            EXPECT_EQ(std::fabs(place.x) < 3, jumps) << "from " << side << " m to " << place.x;
        }
    }
}

TEST_F(KeyboardRace, IsTurnedRoundWhenItDrivesTheWrongWay) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue) && Race()->RaceTime() > 5; }));
    LeaveAlone(*Race());
    BaseCar& car = *Race()->localCarScript;
    // Turned about its own upright axis on the spot, so it faces back along the track.
    car.SetCarTransform(car.Place().Position(), car.Place().Rotation() * Quaternion::Euler(0, 180, 0), true, true);
    // The forward direction is read after the turn, so the car really travels the wrong way.
    car.SetCarVelocity(car.Place().Forward() * 15);
    auto isRightWayRound = [&] {
        // 0.9 allows about 26 degrees off. The waypoint is asked for each time, as it changes with
        // the car.
        return Dot(car.Place().Forward(), car.GetCarCurWayPointTransform()->Forward()) > 0.9f;
    };
    ASSERT_FALSE(isRightWayRound());
    // For 5 seconds the car is left to its player, and it is turned within the 3 that follow.
    ASSERT_FALSE(RunUntil(5, isRightWayRound));
    ASSERT_TRUE(RunUntil(3, isRightWayRound));
    EXPECT_FALSE(car.GetLapCollector()->IsReverse());
    // It must be moving again by then, not just be set down.
    EXPECT_GT(car.GetCarSpeed(), 5);
}

/// Drives wildly, is put on some waypoint, and again from there: both times the car goes the same way.
TEST_F(KeyboardRace, ForgetsAtAResetWhatItWasDoing) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    LeaveAlone(*Race());
    BaseCar& car = *Race()->localCarScript;
    auto wait = [](int frames) {
        while (frames-- > 0) Engine::RunFrame();
    };
    uint32_t dice = 1;
    // A generator of its own with a fixed start, so the same wild drive comes in each run. The low
    // 8 bits are dropped, as they repeat soon in this kind, and what is left fits an int without a
    // sign.
    auto draw = [&](int sides) { return int((dice = dice * 1664525 + 1013904223) >> 8) % sides; };
    // Puts the car on the waypoint and notes its place after each of 110 frames, so two drives can
    // be laid side by side.
    auto way = [&](int point) {
        EXPECT_TRUE(car.ResetToWayPoint(point));
        std::vector<Vector3> places;
        for (int frame = 0; frame < 110; ++frame) Engine::RunFrame(), places.push_back(car.Place().Position());
        return places;
    };
    const Key keys[] = {Key::Left, Key::Right, Key::Space, Key::N, Key::Down};
    int points = int(LapCollector::wayPtMgr->wayPoints.size());
    // The rounds add up to several minutes of driving, and the race must not end in between.
    LapCollector::totalLaps = 99;
    for (int i = 0; i < 80; ++i) {
        for (int part = 0; part < 5; ++part) {
            // Each key is down in about one of three parts and up in the others, so several may be
            // held at once.
            for (Key key : keys) Input::InjectKey(key, draw(3) == 0);
            wait(10 + draw(40));
        }
        // In every fourth round the car is reset with both boosts still running, so these have to
        // be forgotten as well.
        if (i % 4 == 0) car.AddBuff(1, 2.5f), car.AddBuff(2, 1), wait(5);
        // All keys are up before the resets, so a difference between the two drives can't come
        // from the input.
        for (Key key : keys) Input::InjectKey(key, false);
        int point = i % 8 == 7 ? 68 : draw(points);  // that one lies on the jump board
        // The first drive follows the wild one, the second follows the first. They are initialized
        // in this order, on which the comparison rests.
        std::vector<Vector3> first = way(point), second = way(point);
        float apart = 0;
        for (size_t frame = 0; frame < first.size(); ++frame)
            apart = std::max(apart, Distance(first[frame], second[frame]));
        EXPECT_LT(apart, 0.4f) << "m, on waypoint " << point << " in round " << i;
        // Two cars that stand still would also be close together, so the car has to have moved.
        EXPECT_GT(Distance(first.front(), first.back()), 5) << "m, on waypoint " << point;
    }
}

TEST_F(KeyboardRace, IsPushedByABoostAndFallsBack) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue) && Race()->RaceTime() > 2.5f; }));
    BaseCar& car = *Race()->localCarScript;
    float before = car.GetCarSpeed();
    car.AddBuff(2, 0.1f);  // a push alone has nothing to use, and takes nothing
    RunUntil(0.3f, [] { return false; });
    EXPECT_GE(car.GetCarSpeed(), before);
    car.AddBuff(1, 2.5f);  // a higher top speed, and the push that uses it
    car.AddBuff(2, 1);
    // After 1.2 seconds the push of 1 second is over, but the higher top speed of 2.5 seconds
    // still holds.
    RunUntil(1.2f, [] { return false; });
    EXPECT_GT(car.GetCarSpeed(), before + 17);
    EXPECT_FALSE(car.GetCarDynamicSystem()->NeedLockCarTopSpeed());
    // Now 3.2 seconds have passed since the boosts began, so the usual limit has to be back.
    RunUntil(2, [] { return false; });
    EXPECT_TRUE(car.GetCarDynamicSystem()->NeedLockCarTopSpeed());
}

/// There the top speed of the moment is that of the drift.
TEST_F(KeyboardRace, IsNotBrakedByABoostInADrift) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue) && Race()->RaceTime() > 2.5f; }));
    BaseCar& car = *Race()->localCarScript;
    car.SetCarVelocity(car.Place().Forward() * 60);
    Input::InjectKey(Key::Space, true);
    Input::InjectKey(Key::Left, true);
    // Time for the car to get into the drift, which the next line makes sure of.
    RunUntil(0.4f, [] { return false; });
    ASSERT_TRUE(car.IsDrifting());
    float before = car.GetCarSpeed();
    car.AddBuff(1, 2.5f);
    car.AddBuff(2, 1);
    RunUntil(0.1f, [] { return false; });
    // A tenth of a second after the boost the drift may have cost up to 2 m/s, but a pull down to
    // a lower top speed would show.
    EXPECT_GT(car.GetCarSpeed(), before - 2);
    Input::InjectKey(Key::Space, false);
    Input::InjectKey(Key::Left, false);
}

/// It leaves the board drifting, spins into the fence, and must not be led into the opposite one from there.
TEST_F(KeyboardRace, BouncesOffOneFenceOnlyInASpinningJump) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    LeaveAlone(*Race());
    BaseCar& car = *Race()->localCarScript;
    CarDynamicSystem& physics = *car.GetCarDynamicSystem();
    Transform& board = SceneObject::FindAll<JumpingBoard>().at(0)->Place();
    // At 58 m/s the car covers about 17 m before the keys go down, so it begins to drift some 12 m
    // ahead of the board and is past its origin when Space is released.
    physics.ResetPhysicState(board.Position() - board.Forward() * 30 + Vector3::Up() * 0.5f, board.Rotation());
    car.SetCarVelocity(board.Forward() * 58);
    RunUntil(0.3f, [] { return false; });
    for (Key key : {Key::Left, Key::Space}) Input::InjectKey(key, true);
    RunUntil(0.4f, [] { return false; });
    // Steering stays on until the fence is met, which keeps the car turning in the air.
    Input::InjectKey(Key::Space, false);
    ASSERT_TRUE(RunUntil(2, [&] { return car.IsCarOnCollision(); }));
    ASSERT_TRUE(car.GetCarRollingType() == RollType::eRollDrifting);
    Input::InjectKey(Key::Left, false);
    // A second crash would take the speed away, so for 2 seconds it must not fall below 15 m/s.
    EXPECT_FALSE(RunUntil(2, [&] { return car.GetCarSpeed() < 15; }));
}

/// It meets the fence before heading and travel have found together.
TEST_F(KeyboardRace, ComesRoundAtAFenceWhenNitroHasEndedItsDrift) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    LeaveAlone(*Race());
    CarDynamicSystem& physics = *Race()->localCarScript->GetCarDynamicSystem();
    // The way the car stands at the start serves as the direction of the road. The nose is turned
    // 65 degrees from it and the travel below 35, which leaves 30 between them.
    Quaternion road = physics.CarRotation(), heading = road * Quaternion::Euler(0, 65, 0);
    Vector3 nose = heading * Vector3::Forward();
    RayHit fence;
    // The ray starts a metre above the car and asks for the fence layer alone, so the road can't
    // be hit instead.
    ASSERT_TRUE(Physics::RayCast(physics.CarPosition() + Vector3::Up(), nose, 100,
                                 LayerBit(GameConfig::LayerTrackFence), fence));
    // Set 4 m short of the fence, measured along the nose. At 35 m/s it can cover 7 m in the 0.2
    // seconds allowed for the contact.
    physics.SetCarTransform(physics.CarPosition() + nose * (fence.distance - 4), heading, true, true);
    physics.SetCarVelocity(road * Quaternion::Euler(0, 35, 0) * Vector3::Forward() * 35);
    // Set by hand, in place of a real drift that nitro has ended.
    physics.SetNeedBlendOnNitroStopDrifting(true);
    ASSERT_TRUE(RunUntil(0.2f, [&] { return physics.IsCarOnCollision(); }));
    RunUntil(1, [] { return false; });
    // The 30 degrees between nose and travel must have shrunk to less than 20 a second later.
    EXPECT_LT(Angle(physics.CarTransDummy()->Forward(), physics.CarVelocity()), 20);
    EXPECT_GT(physics.CarSpeed(), 10);
}

TEST_F(KeyboardRace, TakesItsTuningFromTheServer) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    BaseCar& car = *Race()->localCarScript;
    CarDynamicSystem& physics = *car.GetCarDynamicSystem();
    size_t ownLevels = physics.SpeedCurveData().speedLevels.size();
    // Sends properties the way a race gets them: as numbers under ids, through the player's info.
    auto tune = [&](std::initializer_list<std::pair<int, uint32_t>> properties) {
        OrderedMap<int, uint32_t> map;
        for (auto& [id, value] : properties) map[id] = value;
        auto player = std::make_shared<NetPlayerInfo>();
        player->SetCarProperties(map);
        car.SetCarDataFromNetwork(player);
    };
    tune({{2, 123456}, {22, 0}});
    // Property 2 arrives in thousandths, so 123456 becomes 123.456.
    EXPECT_FLOAT_EQ(physics.SpeedCurveData().gearShiftTime, 123.456f);
    EXPECT_EQ(physics.SpeedCurveData().speedLevels.size(), ownLevels);  // none sent: the table's stay
    EXPECT_TRUE(physics.SteeringData().steeringAngleLevels.empty());
    // Property 22 gives one nitro level more than its value: 0 makes one, and 1 below makes two.
    EXPECT_EQ(physics.NitroData().nitroEjectLevels.size(), 1u);
    tune({{1, 8}, {33, 3}, {22, 1}});
    EXPECT_EQ(physics.SpeedCurveData().speedLevels.size(), 8u);
    EXPECT_EQ(physics.NitroData().nitroEjectLevels.size(), 2u);
    tune({{1, 2'000'000'000}});
    // The count comes from outside and is capped, or two thousand million levels would be made.
    EXPECT_LE(physics.SpeedCurveData().speedLevels.size(), 64u);
}

TEST_F(RaceGame, IsDrivenByForcesWhenTheConfigSaysSo) {
    // The config doesn't exist in the first frames. The flag is set as soon as it does, so that
    // the race is driven by forces from its start.
    ASSERT_TRUE(RunUntil(10, [] { return GameConfig::Instance() != nullptr; }));
    GameConfig::Instance()->useForceForCalculate = true;
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue) && Race()->RaceTime() > 4; }));
    for (auto& car : Race()->carList) EXPECT_GT(car->GetCarSpeed(), 8) << car->CarId;
}

/// Drivers lose nitro and light it again within a few frames, dozens of times in a race.
TEST_F(RaceGame, FlamesOfNitroDoNotFlicker) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    struct Light {
        bool isOn = false;
        int frames = 60, changes = 0, flickers = 0;  // dark for a while before the start
        // Counts the frames since the last change. When the state changes, exchange() gives the
        // length of the phase that ends and starts the next at 0, so a phase of 3 frames counts as
        // a flicker and one of 4 doesn't.
        void See(bool isOnNow) {
            ++frames;
            if (isOnNow == isOn) return;
            isOn = isOnNow;
            ++changes, flickers += std::exchange(frames, 0) < 4;
        }
    };
    Light nitro[6], flames[6];
    for (int frame = 0; frame < 45 * 60; ++frame) {
        Engine::RunFrame();
        for (size_t i = 0; i < 6; ++i) {
            BaseCar& car = *Race()->carList[i];
            bool hasFlames = false;
            for (auto& effect : car.Owner().GetComponentsInWholeTree<ParticleSystem>()) {
                const std::string& name = effect->Owner().Name();
                // The effects for the end of nitro aren't flames, and one on the ignored layer
                // counts as not shown.
                hasFlames |= name.starts_with("fx_nitro") && !name.starts_with("fx_nitro_end") &&
                             effect->Owner().Layer() != GameConfig::LayerIgnoreObject;
            }
            nitro[i].See(car.IsNitroing() || car.IsNitroing2());
            flames[i].See(hasFlames);
        }
    }
    int flickers = 0;
    for (size_t i = 0; i < 6; ++i) {
        flickers += nitro[i].flickers;
        // Flames that stay dark would never flicker, so they have to have changed as well.
        EXPECT_GT(flames[i].changes, 5) << "car " << i;
        EXPECT_EQ(flames[i].flickers, 0) << "car " << i;
    }
    EXPECT_GT(flickers, 5) << "nothing was put to the test";
}

TEST_F(RaceGame, TyresDoNotMakeUpForTheSmokeOfAPause) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    // May still be null here, so the loop asks again until the object is there.
    Ref<SceneObject> asphalt = SceneObject::Find("SmokeAsphalt");
    int most = 0;
    for (int frame = 0, before = 0; frame < 30 * 60; ++frame) {
        Engine::RunFrame();
        if (!asphalt) asphalt = SceneObject::Find("SmokeAsphalt");  // it is switched on by the first slide
        int now = asphalt ? asphalt->GetComponent<ParticleSystem>()->ParticleCount() : 0;
        // exchange() gives the count of the frame before and keeps the new one, so this is the
        // growth within one frame, less the particles that died in it.
        most = std::max(most, now - std::exchange(before, now));
    }
    // Without smoke the limit below would say nothing.
    EXPECT_GT(most, 0);
    EXPECT_LE(most, 4) << "new ones in one frame";
}

TEST_F(RaceGame, AWallSoundsLikeAWallAfterALanding) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue) && Race()->RaceTime() > 3; }));
    BaseCar& car = *Race()->localCarScript;
    // The path of the event that the impact emitter holds at the moment; empty if the car has no
    // such emitter.
    auto event = [&] {
        for (auto& emitter : car.Owner().GetComponentsInWholeTree<SoundEmitter>())
            if (emitter->Owner().Name() == "Impact") return emitter->EventPath();
        return std::string();
    };
    std::string hit = event();
    // Landing and collision share one emitter, so the landing leaves its own event there, and the
    // next collision has to put the other one back.
    car.GetCarEffectController()->TriggerLandingFx();
    EXPECT_NE(event(), hit);
    car.GetCarEffectController()->ProcessCarCarCollisionFx(car.Place().Position());
    EXPECT_EQ(event(), hit);
}
