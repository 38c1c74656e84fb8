// Whole races on the shipped content: the program's own start, a lap with all cars, the record of it and its replay.
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawRecord.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/TextMesh.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "game/cars/collision/CarCollisionProcessor.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/core/AudioCommon.h"
#include "game/core/GameConfig.h"
#include "game/core/GameMode.h"
#include "game/core/SceneChange.h"
#include "game/garage/GarageMode.h"
#include "game/garage/GarageSystem.h"
#include "game/net/NetReconnectHandler.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/WheelCollision.h"
#include "game/race/RecordBrowseCamera.h"
#include "game/race/RecordManager.h"
#include "game/race/TestStart.h"
#include "game/render/Minimap.h"
#include "game/start/GameManager.h"
#include "game/track/LapCollector.h"
#include "game/track/LevelManager.h"
#include "tests/game/RaceGame.h"

TEST_F(KeyboardRace, IsDrivenByFewKeys) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    BaseCar& car = *Race()->localCarScript;
    auto wait = [](float seconds) { RunUntil(seconds, [] { return false; }); };
    wait(4);  // the throttle needs no key
    EXPECT_GT(car.GetCarSpeed(), 20);
    Input::InjectKey(Key::N, true);
    wait(0.2f);
    EXPECT_TRUE(car.IsNitroing());
    Vector3 before = car.GetCarVelocity();
    Input::InjectKey(Key::Left, true);
    Input::InjectKey(Key::Space, true);
    wait(0.3f);
    EXPECT_TRUE(car.IsDrifting());
    EXPECT_LT(Cross(before, car.GetCarVelocity()).y, 0);  // to the left
    Input::InjectKey(Key::Left, false);
    Input::InjectKey(Key::Space, false);
    Input::InjectKey(Key::Down, true);
    ASSERT_TRUE(RunUntil(10, [&] { return car.GetCarSpeed() < 1; }));
}

TEST_F(RaceGame, GoesThroughItsStatesToAResult) {
    std::vector<RaceStatus> seen;
    bool isOver = RunUntil(200, [&] {
        if (Race() && (seen.empty() || seen.back() != Race()->CurrentRaceStatus()))
            seen.push_back(Race()->CurrentRaceStatus());
        return Race() && Race()->isMatchOver;
    });
    ASSERT_TRUE(isOver);
    EXPECT_TRUE(std::is_sorted(seen.begin(), seen.end()));
    EXPECT_EQ(seen.back(), RaceStatus::eRaceOver);

    auto& ranks = Race()->rankCarList;
    ASSERT_EQ(ranks.size(), 6u);
    float lastTime = 0;
    for (size_t i = 0; i < ranks.size(); ++i) {
        EXPECT_EQ(ranks[i]->Rank(), int(i) + 1);
        if (!ranks[i]->IsCarMatchOver()) continue;
        float time = ranks[i]->GetLapCollector()->matchStatus.raceTime;
        EXPECT_GE(time, lastTime) << "place " << i + 1;
        lastTime = time;
    }
    EXPECT_GT(lastTime, 20);
}

TEST_F(RaceGame, IsHeard) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    auto loudness = [](int frames) {
        Audio::BeginCapture();
        for (int i = 0; i < frames; ++i) Engine::RunFrame();
        double sum = 0;
        std::vector<float> heard = Audio::EndCapture();
        for (float sample : heard) sum += sample * sample;
        return std::sqrt(sum / double(std::max<size_t>(heard.size(), 1)));
    };
    AudioSounds::AudioCommon::SetMusicVolume(0);
    Race()->PlayBgm(true);
    double cars = loudness(180);
    EXPECT_GT(cars, 0.01);
    AudioSounds::AudioCommon::SetEngineVolume(0);
    AudioSounds::AudioCommon::SetSoundVolume(0);
    loudness(180);  // what sounds now ends
    EXPECT_LT(loudness(60), cars / 4) << "it was not the cars that were heard";
    AudioSounds::AudioCommon::SetMusicVolume(1);
    AudioSounds::AudioCommon::SetEngineVolume(1);
    AudioSounds::AudioCommon::SetSoundVolume(1);
}

/// A race that nobody sees leaves all this where it was.
TEST_F(RaceGame, PutsItsPicturesInPlaceWhenACameraLooks) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue) && Race()->RaceTime() > 3; }));
    BaseCar& rival = **std::find_if(Race()->carList.begin(), Race()->carList.end(),
                                    [](auto& car) { return car != Race()->localCarScript; });
    DrawRecord::Start();
    Engine::RunFrame();
    DrawRecord::Stop();

    const WheelCollision& wheel = *rival.GetCarDynamicSystem()->GetWheelCollision(WheelIndex::frontLeft);
    Quaternion rolled = rival.Place().Rotation() * Quaternion::Euler(wheel.wheelRotAngle, wheel.SteerAngle(), 0);
    EXPECT_LT(Angle(wheel.Place().Rotation(), rolled), 0.1f);
    EXPECT_EQ(rival.GetCarShowSystem()->GetCarPartTransform(CarParts::Body, 0)->LocalRotation(),
              rival.GetCarBodyPhysicRot());
    Quaternion view = Race()->traceCameraObj->Place().Rotation();
    EXPECT_LT(Angle(rival.raceCarRankText->Place().Rotation(), view), 0.1f);
    Vector3 map = Race()->MiniMap()->GetCamera()->Place().Position();
    Vector3 player = Race()->localCarScript->Place().Position();
    EXPECT_NEAR(std::hypot(map.x - player.x, map.z - player.z), GameConfig::Instance()->minimapCamForwardOffset, 0.1f);
}

TEST_F(RaceGame, BeginsAnewWithEveryCarOnItsSlot) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    auto distanceFromSlot = [](BaseCar& car) {
        return Distance(car.Place().Position(), Race()->LevelMgr()->bornPoints[car.BornID]->Position());
    };
    ASSERT_TRUE(RunUntil(10, [] { return Race()->RaceTime() > 8; }));
    EXPECT_GT(distanceFromSlot(*Race()->localCarScript), 20);

    Race()->RestartRace();
    ASSERT_TRUE(RunUntil(30, [] { return IsIn(RaceStatus::eRacingContinue); }));
    for (auto& car : Race()->carList) EXPECT_LT(distanceFromSlot(*car), 0.5f) << car->BornID;
    EXPECT_LT(Race()->RaceTime(), 0.1f);
    EXPECT_EQ(Race()->localCarScript->GetLapCollector()->matchStatus.lapCount, 0);
}

TEST_F(RaceGame, IsRecordedSavedLoadedAndReplayed) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    std::vector<std::pair<int, Vector3>> driven;  // ms and place of the player's car
    int framesWithNitro = 0;
    ASSERT_TRUE(RunUntil(200, [&] {
        if (Race()->isPlaying && Race()->raceFrame % 30 == 0)
            driven.emplace_back(int(Race()->RaceTime() * 1000), Race()->localCarScript->Place().Position());
        framesWithNitro += Race()->localCarScript->IsNitroing();
        return Race()->isMatchOver;
    }));
    RecordModel& record = *RecordModel::instance();
    EXPECT_EQ(record.carsRecordFrames.Count(), 6u);
    size_t frames = record.GetLocalCarRecFrames()->framsRecordData.size();
    std::string file = Files::DataFolder() + "/kept";
    ASSERT_TRUE(record.SaveRecordImpl(file));
    ASSERT_TRUE(record.LoadRecord(file));
    ASSERT_EQ(record.GetLocalCarRecFrames()->framsRecordData.size(), frames);
    EXPECT_EQ(record.SceneName(), "Race_Ring01");

    GameManager::Instance()->StartRoutine(RaceMode::instance()->StartRecordRace());
    ASSERT_TRUE(
        RunUntil(60, [] { return Race()->raceType == RaceType::eRecordRace && IsIn(RaceStatus::eRacingContinue); }));
    const Material& road = *SceneObject::FindByTag("Road")->GetComponent<MeshRenderer>()->sharedMaterials.front();
    EXPECT_EQ(road.GetFloat("_RoadBlurFactors"), 0) << "nobody drives yet";
    // Beside the grid stands a volume that shows the car from its front.
    Ref<SceneObject> volume = SceneObject::Create("browse");
    volume->SetActive(false);
    volume->Place().SetPosition(Race()->localCarScript->Place().Position() +
                                Race()->localCarScript->Place().Forward() * 30);
    BoxCollider& box = volume->AddComponent<BoxCollider>();
    box.isTrigger = true;
    box.size = {40, 20, 40};
    RecordBrowseCamera& front = volume->AddComponent<RecordBrowseCamera>();
    front.lookType = RecordBrowseCamera::LookType::eLookBackAtCarFront;
    front.offset = {0, 2, 7};
    volume->SetActive(true);
    auto isBesideCar = [&] {
        const Transform &car = Race()->localCarScript->Place(), &view = Race()->traceCameraObj->Place();
        return Distance(view.Position(), car.Position() + car.Rotation() * front.offset) < 2 &&
               Dot(view.Forward(), car.Forward()) < -0.9f;
    };
    EXPECT_FALSE(isBesideCar());
    bool wasBesideCar = false;

    size_t next = 0;
    float worst = 0;
    BaseCar& rival = *Race()->carList.front();
    ASSERT_TRUE(rival.IsRecordAI());
    RunUntil(200, [&] {
        if (next == driven.size() / 2 && !rival.GetCarDynamicSystem()->IsCarHitRollover())
            rival.GetCarCollisionProcessor()->SetAutoCarRolling(*Race()->localCarScript, {}, 1, -1, 1);
        while (next < driven.size() && driven[next].first <= Race()->RaceTime() * 1000 + 1) {
            worst = std::max(worst, Distance(driven[next].second, Race()->localCarScript->Place().Position()));
            ++next;
        }
        wasBesideCar |= isBesideCar();
        framesWithNitro -= Race()->localCarScript->IsNitroing();
        return next >= driven.size() || Race()->isMatchOver;
    });
    EXPECT_TRUE(wasBesideCar);
    // A record has every fifth frame: each flame may begin and end that much later.
    EXPECT_NEAR(framesWithNitro, 0, 40) << "the flames burn as they did";
    EXPECT_GT(next, driven.size() * 9 / 10);
    EXPECT_LT(worst, 1);  // a hit between two recorded frames costs some decimetres
    const RecordData* now = record.GetRecordDataByTime(rival.RaceIndex, int(Race()->RaceTime() * 1000));
    EXPECT_LT(Distance(rival.Place().Position(), now->carPostion), 10) << "who was hit goes on";
}

TEST_F(RaceGame, GoesOnWhenAScriptEmptiesTheRecordThatIsJustReplayed) {
    ASSERT_TRUE(RunUntil(200, [] { return IsIn(RaceStatus::eRaceOver); }));
    GameManager::Instance()->StartRoutine(RaceMode::instance()->StartRecordRace());
    ASSERT_TRUE(RunUntil(20, [] { return Race()->carList.size() == 2; }));
    RecordModel::instance()->Clear();
    EXPECT_TRUE(RunUntil(30, [] { return IsIn(RaceStatus::eRacingContinue); }));
}

TEST(RecordFiles, DamagedOnesLeaveTheRecordEmpty) {
    Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
    RecordModel& record = *RecordModel::instance();
    auto track = std::make_shared<RecordFrames>();
    track->carId = 10003, track->carIndex = 2, track->carType = 5;
    track->netCarProperties[21] = 900;
    for (int i = 0; i < 3; ++i) {
        track->framsRecordData.push_back(std::make_unique<RecordData>());
        track->framsRecordData.back()->recordTime = i * 40;
        track->frameIDList.push_back(i);
    }
    record.carsRecordFrames.Add(2, track);
    std::string file = Files::DataFolder() + "/record";
    ASSERT_TRUE(record.SaveRecordImpl(file));
    ASSERT_TRUE(record.LoadRecord(file));
    const RecordFrames* read = record.GetCarRecord(2);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->carName, "player");
    EXPECT_EQ(*read->netCarProperties.Find(21), 900u);
    EXPECT_EQ(record.GetRecordDataByTime(2, 75, 0)->recordTime, 80);  // 5 ms late is in time
    EXPECT_EQ(record.GetRecordDataByTime(2, 74, 0)->recordTime, 40);

    std::string bytes = *Files::Read(file);
    for (size_t length = 0; length < bytes.size(); length += 7) {
        Files::Write(file, bytes.substr(0, length));
        EXPECT_FALSE(record.LoadRecord(file)) << length;
        EXPECT_TRUE(record.carsRecordFrames.IsEmpty());
    }
    auto isAccepted = [&](int kind, int copies) {
        record.Clear();
        for (int copy = 0; copy < copies; ++copy) {
            auto car = std::make_shared<RecordFrames>();
            car->carIndex = 2, car->carType = kind;
            record.carsRecordFrames.Add(copy, car);
        }
        record.SaveRecordImpl(file);
        return record.LoadRecord(file);
    };
    EXPECT_TRUE(isAccepted(5, 1));
    EXPECT_FALSE(isAccepted(77, 1));                // no such kind of car
    EXPECT_FALSE(isAccepted(5, 2));                 // one car twice
    for (size_t at = 0; at < bytes.size(); ++at) {  // whatever it reads, it ends
        std::string damaged = bytes;
        damaged[at] = char(0xFF);
        Files::Write(file, damaged);
        record.LoadRecord(file);
    }
    RecordModel::Destory();
    Engine::Stop();
}

/// As soon as the view is there.
void PressInView(const std::string& view, const std::string& button) {
    while (!UIManager::instance()->GetUI(view)) Engine::RunFrame();
    UIManager::FindChild(UIManager::instance()->GetUI(view).Get(), button)->GetComponent<Button>()->onClick();
}

TEST_F(RaceGame, LeadsBackToTheGarageAndOutAgainInAnotherCar) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    LoadingSceneMode::LoadScene(DravikSceneConfig::GARAGE_02);
    ASSERT_TRUE(RunUntil(30, IsHallOpen));
    EXPECT_FALSE(UIManager::instance()->GetUI("Loading"));
    EXPECT_EQ(NetReconnectHandler::instance()->netSituation, NetSituation::Lobby) << "a line lost here ends no race";
    EXPECT_EQ(Graphics::Quality().shadows, QualitySettings().shadows) << "the garage looks as before the race";
    int before = GarageSystem::CarType;
    GarageSystem::instance()->ShowNextCar();
    ASSERT_TRUE(RunUntil(30, [] { return !GarageSystem::instance()->IsCurCarLoading(); }));
    EXPECT_NE(GarageSystem::CarType, before);
    EXPECT_EQ(GarageSystem::CurShowCar()->GetComponent<BaseCar>()->CarId, GarageSystem::CarType);

    PressInView("MainHallPanel", "Btn_Race");
    PressInView("SelectMapPanel", "Btn_OK");
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue) && Race()->localCarScript; }));
    EXPECT_EQ(Race()->localCarScript->CarId, GarageSystem::CarType);
    EXPECT_EQ(Race()->carList.size(), 6u);
}

// --- what is missing ends in a clear word, and never behind a loading view -------------------------------------------

TEST_F(RaceGame, WithoutThePlayersCarLeadsBackToTheGarage) {
    GarageSystem::CarType = 4711;
    ASSERT_TRUE(RunUntil(60, [this] { return HasSaid("the player's car could not be loaded"); }));
    EXPECT_TRUE(HasSaid("找不到车辆的配表数据！id = 4711"));
    EXPECT_TRUE(RunUntil(30, IsHallOpen));
}

TEST_F(RaceGame, OnAMissingTrackLeadsBackToTheGarage) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    LoadingSceneMode::LoadScene("Race_Nowhere");
    EXPECT_TRUE(RunUntil(30, IsHallOpen));
    EXPECT_TRUE(HasSaid("there is no scene Race_Nowhere"));
}

TEST_F(RaceGame, CanBeLeftWhileItIsStillBuilt) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eAwake) && Race()->LevelMgr(); }));
    LoadingSceneMode::LoadScene(DravikSceneConfig::GARAGE_02);
    ASSERT_TRUE(RunUntil(30, IsHallOpen));
    RunUntil(5, [] { return false; });
    EXPECT_EQ(GameMode::Current(), GarageMode::instance());
    for (auto& root : Scenes::Active().Roots()) EXPECT_EQ(root->Name().find("AIRacer"), std::string::npos);
    EXPECT_FALSE(HasSaid("Exception")) << said;

    PressInView("MainHallPanel", "Btn_Race");
    PressInView("SelectMapPanel", "Btn_OK");
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue) && Race()->localCarScript; }));
    EXPECT_EQ(Race()->carList.size(), 6u);
}

TEST_F(RaceGame, MeetsThePlayerAgainWhoWasLedToTheLoginOnHisWayToTheGarage) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue); }));
    for (int moment = 0; moment < 16; ++moment) {
        LoadingSceneMode::LoadScene(DravikSceneConfig::GARAGE_02);
        for (int i = 0; i < moment % 4; ++i) Engine::RunFrame();
        SceneChange::BackToLogin();
        for (int i = 0; i < moment / 4; ++i) Engine::RunFrame();
    }
    LoadingSceneMode::LoadScene(DravikSceneConfig::GARAGE_02);
    EXPECT_TRUE(RunUntil(30, IsHallOpen));
}

TEST_F(RaceGame, OnATrackWithoutWaypointsNamesThem) {
    Scenes::Loaded().Add([](Scene& scene) {
        for (auto& root : scene.Roots())
            if (root && root->Name() == "WayPointManager") root->DestroyAtOnce();
    });
    RunUntil(30, [] { return IsIn(RaceStatus::eRacingContinue) && Race()->RaceTime() > 5; });
    EXPECT_TRUE(HasSaid("找不到WayPointManager"));
}

TEST_F(RaceGame, KeepsTwoRecordsOfOneMinuteApart) {
    ASSERT_TRUE(RunUntil(60, [] { return IsIn(RaceStatus::eRacingContinue) && Race()->RaceTime() > 1; }));
    RecordModel& record = *RecordModel::instance();
    RecordManager& list = *RecordManager::instance();
    record.SetFinishTime(DateTime(2024, 3, 5, 7, 8, 10));
    EXPECT_FALSE(list.IsCurrentRecordExist());
    ASSERT_TRUE(list.AppendRecordFile());
    EXPECT_TRUE(list.IsCurrentRecordExist());
    record.SetFinishTime(DateTime(2024, 3, 5, 7, 8, 50));
    EXPECT_FALSE(list.IsCurrentRecordExist());
    ASSERT_TRUE(list.AppendRecordFile());
    EXPECT_TRUE(list.IsCurrentRecordExist());
    EXPECT_NE(list.GetRecordFileData(0)->fileName, list.GetRecordFileData(1)->fileName);
    RecordManager::Destory();  // the next start of the game
    RecordManager& later = *RecordManager::instance();
    ASSERT_EQ(later.RecordFilesNum(), 2);
    EXPECT_TRUE(later.LoadRecord(0));
    EXPECT_EQ(later.GetRecordFileData(0)->GetRecordDateString(), "2024/03/05 07:08");

    std::string file = RecordManager::GetRecordListFilename(), whole = *Files::Read(file), damaged = whole;
    damaged[0] = 1;  // the number of entries
    Files::Write(file, damaged);
    later.InitRecordFiles();
    EXPECT_EQ(later.RecordFilesNum(), 2);
    EXPECT_EQ(Files::Read(file), whole);
    EXPECT_EQ(Files::Read(file + ".damaged"), damaged);

    Files::Delete(file);
    Files::MakeFolder(file);  // cannot be written any more
    EXPECT_FALSE(later.AppendRecordFile());
    EXPECT_EQ(later.RecordFilesNum(), 2);
    RecordManager::Destory();
}

TEST(TestStart, RacesTheCarsThatStandInTheScene) {
    Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
    RegisterGameClasses();
    Scenes::Load("Race_Ring01");
    for (int i = 0; i < 30 && Scenes::Active().Name() != "Race_Ring01"; ++i) Engine::RunFrame();
    SceneObject::Create("GameMain")->AddComponent<GameConfig>();
    auto place = [](const char* car, Transform* parent) {
        Ref<SceneObject> made = Assets::Load<Template>(std::string("car/") + car, car)->Instantiate(parent);
        made->SetName(car);
        return made;
    };
    Ref<SceneObject> group = SceneObject::Create("AICars");
    place("10003", &group->Place());
    place("10009", &group->Place())->SetActive(false);
    Ref<SceneObject> host = SceneObject::Create("GameTest");
    host->SetActive(false);
    TestStart& start = host->AddComponent<TestStart>();
    start.localPlayerCar = place("10001", nullptr);
    host->SetActive(true);

    auto race = [] { return RaceMode::instance()->RaceController(); };
    for (int i = 0; i < 1200 && !(race() && race()->isPlaying); ++i) Engine::RunFrame();
    ASSERT_TRUE(race() && race()->isPlaying);
    EXPECT_EQ(race()->carList.size(), 2u);
    EXPECT_EQ(race()->localCarScript->CarId, 10001);
    for (int i = 0; i < 180; ++i) Engine::RunFrame();
    EXPECT_GT(race()->localCarScript->GetCarSpeed(), 10);
    EndGame();
    TestStart::WHITEBOX_TEST_ENABLE = false;
}
