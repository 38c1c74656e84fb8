// The race view in a real race on the shipped content, driven by injected keys and fingers.
#include <gtest/gtest.h>

#include "engine/platform/Preferences.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/core/GlobalStrings.h"
#include "game/hud/GameResultView.h"
#include "game/hud/SettingSystem.h"
#include "game/hud/SingleRaceView.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/start/DirectRace.h"
#include "game/track/LevelManager.h"
#include "game/track/OperateManager.h"
#include "tests/game/GameViews.h"

class RaceView : public testing::Test {
protected:
    RaceView() {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 3});
        RegisterGameClasses();
        Scenes::Load(DravikSceneConfig::LOADER);
        DirectRace::Begin({"", false, 1, false});
    }
    ~RaceView() override {
        Engine::Stop();
        LuaManager::Destory();
        UIManager::Destory();
        RaceMode::Destory();
    }
    static std::shared_ptr<RaceBase> Race() { return RaceMode::instance()->RaceController(); }
    static BaseCar& Player() { return *Race()->localCarScript; }
    static bool RunUntil(RaceStatus status) {
        for (int i = 0; i < 60 * 30; ++i, Engine::RunFrame())
            if (Race() && Race()->CurrentRaceStatus() == status) return true;
        return false;
    }
    static void Run(float seconds) {
        for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) Engine::RunFrame();
    }
    static SceneObject& Part(const std::string& path, const char* view = "SingleRace") {
        return *UIManager::instance()->GetUI(view)->Place().Find(path);
    }
    static std::string TextOf(SceneObject& object) { return object.GetComponent<Text>()->GetText(); }
    static void Touch(int finger, SceneObject& object, TouchPhase phase) {
        Ref<Canvas> canvas = object.GetComponentInParents<Canvas>();
        Vector2 middle = object.Rect().LocalRect().Center();
        Vector3 place = object.Place().PointToWorld({middle.x, middle.y, 0});
        Input::InjectTouch(finger, phase, canvas->Root().ScreenPoint(place));
        Engine::RunFrame();
    }
};

TEST_F(RaceView, ShowsCountdownRanksAndSpeed) {
    ASSERT_TRUE(RunUntil(RaceStatus::eStartCountDown));
    std::string shown;
    Ref<Button> brake = Part("ControlPanel3/RightBrakeBtnCP3").GetComponent<Button>();
    for (; Race()->CurrentRaceStatus() == RaceStatus::eStartCountDown; Engine::RunFrame()) {
        std::string now;
        for (const char* number : {"3", "2", "1"})
            if (Part(std::string("CountDown") + number).IsActive()) now += number;
        if (!now.empty() && !shown.ends_with(now)) shown += now;
        EXPECT_FALSE(brake->Interactable());
    }
    EXPECT_EQ(shown, "321");
    Input::InjectKey(Key::Up, true);
    Run(5.5f);
    EXPECT_TRUE(brake->Interactable());
    for (const char* number : {"3", "2", "1"}) EXPECT_FALSE(Part(std::string("CountDown") + number).IsActive());
    EXPECT_NEAR(std::stof(TextOf(Part("SpeedPanel/Speed"))), Player().GetCarDynamicSystem()->CarSpeedKMH(), 3);
    EXPECT_GT(std::stof(TextOf(Part("SpeedPanel/Speed"))), 50);
    EXPECT_EQ(TextOf(Part("LapPanel/Time")).substr(0, 6), "00:05:");
    EXPECT_EQ(Part("RankedMatch/RankImage").GetComponent<RawImage>()->Texture()->name,
              "sp_singlerace_rank_" + std::to_string(Player().Rank()));

    // Whoever is further ahead stands higher.
    for (size_t i = 0; i < Race()->carList.size(); ++i)
        for (size_t k = 0; k < Race()->carList.size(); ++k) {
            auto entry = [&](size_t index) -> SceneObject& {
                return Part("RankedMatch").Place().Child(int(index)).Owner();
            };
            bool isAhead = Race()->carList[i]->Rank() < Race()->carList[k]->Rank();
            EXPECT_EQ(entry(i).Place().LocalPosition().y > entry(k).Place().LocalPosition().y, isAhead);
            EXPECT_FALSE(TextOf(*entry(i).Place().Find("Player/text")).empty());
        }

    for (int left : {10, 20}) {  // an online race's server may correct what the client took for granted
        Race()->evtFinishCountDown(float(left));
        Run(0.5f);
        EXPECT_TRUE(Part("FinishCountDown/Number" + std::to_string(left)).IsActive());
    }
}

TEST_F(RaceView, TheCameraStartsInTheChosenView) {
    Preferences::SetInt("DEFAULT_ANGLEBG", 1);
    EXPECT_TRUE(RunUntil(RaceStatus::eRacingContinue));
    EXPECT_EQ(Race()->traceCamera->CurrentCameraIdx(), 2);
}

TEST_F(RaceView, FingersDrift) {
    ASSERT_TRUE(RunUntil(RaceStatus::eRacingContinue));
    Input::InjectKey(Key::Up, true);
    Run(5);
    SceneObject &drift = Part("ControlPanel3/RightBrakeBtnCP3"), &left = Part("ControlPanel3/LeftSteer/LeftBtnCP3");
    Touch(0, left, TouchPhase::Began);
    Touch(1, drift, TouchPhase::Began);
    Run(0.4f);
    EXPECT_TRUE(Player().IsDrifting());
    EXPECT_TRUE(left.Place().Find("Pressed")->IsActive());
    Touch(0, left, TouchPhase::Ended);
    Touch(1, drift, TouchPhase::Ended);
    Run(2);
    EXPECT_FALSE(Player().IsDrifting());
    EXPECT_FALSE(left.Place().Find("Pressed")->IsActive());
}

TEST_F(RaceView, TheResultOffersAnotherGo) {
    ASSERT_TRUE(RunUntil(RaceStatus::eRacingContinue));
    for (int round = 1; round <= 2; ++round) {
        Input::InjectKey(Key::Up, true);
        Run(3.9f);
        SceneObject& left = Part("ControlPanel3/LeftSteer/LeftBtnCP3");
        Touch(2, left, TouchPhase::Began);  // held over the finish
        Run(0.1f);
        EXPECT_GT(left.Place().LocalScale().x, 1);
        Race()->SetCurrentRaceStatus(RaceStatus::eRaceOver);
        Run(2);
        EXPECT_FALSE(Part("SpeedPanel").IsActive());
        ASSERT_TRUE(Part("RankPanel", "GameResult").IsActive());
        SceneObject& own = Part("RankPanel/ResultRankItem" + std::to_string(Player().Rank() - 1), "GameResult");
        EXPECT_NE(TextOf(*own.Place().Find("PlayerName")).find("你"), std::string::npos);
        float time = Player().CarRacingStatisticInfo()->FinishTime;
        EXPECT_NEAR(time, 4, 0.05f);
        EXPECT_EQ(TextOf(*own.Place().Find("PlayTime")), GameResultView::Millisecond2String(uint32_t(time * 1000)));
        for (int i = 0; i < 6; ++i)
            EXPECT_TRUE(Part("RankPanel/ResultRankItem" + std::to_string(i), "GameResult").IsActive());

        SceneObject& save = Part("SaveRecord_Btn", "GameResult");
        EXPECT_TRUE(save.GetComponent<Button>()->Interactable());
        Touch(0, save, TouchPhase::Began);
        Touch(0, save, TouchPhase::Ended);
        EXPECT_EQ(TextOf(*save.Place().Find("Text")), "已保存");

        SceneObject& again = Part("TryAgain_Btn", "GameResult");
        Input::InjectKey(Key::Up, false);
        Touch(0, again, TouchPhase::Began);
        Touch(0, again, TouchPhase::Ended);
        ASSERT_TRUE(RunUntil(RaceStatus::eRacingContinue)) << "after attempt " << round;
        EXPECT_TRUE(Part("SpeedPanel").IsActive());
        EXPECT_FALSE(left.Place().Find("Pressed")->IsActive());
        EXPECT_NEAR(left.Place().LocalScale().x, 1, 0.01f);
        Touch(2, left, TouchPhase::Ended);
        EXPECT_LT(Race()->RaceTime(), 0.1f);
        EXPECT_LT(Player().GetCarDrivingDistance(), 0) << "back on the grid, behind the line";
    }
}

TEST_F(RaceView, TheSettingsLeadToTheGarage) {
    ASSERT_TRUE(RunUntil(RaceStatus::eRacingContinue));
    SceneObject& settings = Part("PanelSetting/ButtonSetting");
    Touch(0, settings, TouchPhase::Began);
    Touch(0, settings, TouchPhase::Ended);
    Run(0.5f);
    EXPECT_TRUE(UIManager::instance()->GetUI("SettingPanel"));
    SingleRaceView::Instance()->ReturnGarage();
    Run(1);
    EXPECT_FALSE(SingleRaceView::Instance());
    EXPECT_EQ(Scenes::Active().Name(), "Scene_Garage02");
}

TEST_F(RaceView, BehindTheSettingsTheRaceStandsAndGoesOnAsItWas) {
    ASSERT_TRUE(RunUntil(RaceStatus::eRacingContinue));
    Time::SetScale(0.2f);
    Race()->traceCamera->StartCollision(&Player().Place(), 2, 0.5f);
    auto press = [](SceneObject& button) {
        Touch(0, button, TouchPhase::Began);
        Touch(0, button, TouchPhase::Ended);
        Run(0.5f);
    };
    press(Part("PanelSetting/ButtonSetting"));
    float time = Race()->RaceTime();
    MessageBox::LoadData();
    MessageBox::ShowMsgBoxLua(130);
    Run(0.5f);
    EXPECT_EQ(Race()->RaceTime(), time);
    EXPECT_FLOAT_EQ(Part("Img_Bg", "MessageTipsPanel").Place().LocalScale().x, 1) << "a tip doesn't wait for the race";
    press(Part("Panel/Btn_Close", "SettingPanel"));
    EXPECT_FLOAT_EQ(Time::Scale(), 0.2f) << "the close-up of the hit isn't over";
    EXPECT_GT(Race()->RaceTime(), time);
    Run(2);
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(RaceView, TheWrongWayBlinksQuickerAndQuicker) {
    ASSERT_TRUE(RunUntil(RaceStatus::eRacingContinue));
    Ref<Image> warning = Part("WrongWay").GetComponent<Image>();
    Ref<SingleRaceView> view = SingleRaceView::Instance();
    auto& status = Player().GetLapCollector()->matchStatus;
    std::string blinks;
    for (int i = 0; i < 20; ++i) {
        status.isReverse = true;
        status.reverseTime = 0.02f + float(i) * 0.1f;
        view->RefreshInfo();
        blinks += warning->IsEnabled() ? '#' : '.';
    }
    EXPECT_EQ(blinks, "#####.....#####....#") << "0.5 s, 0.45 s, ...";
    status.isReverse = false;
    view->RefreshInfo();
    EXPECT_FALSE(warning->IsEnabled());
}

TEST_F(RaceView, TheCurveGuideGoesWhenItIsSwitchedOff) {
    ASSERT_TRUE(RunUntil(RaceStatus::eRacingContinue));
    auto isShown = [] {
        return Part("CurveLeft").GetComponent<Image>()->IsEnabled() ||
               Part("CurveRight").GetComponent<Image>()->IsEnabled();
    };
    for (int frame = 0; frame < 60 * 10 && !isShown(); ++frame) Engine::RunFrame();
    ASSERT_TRUE(isShown());
    Preferences::SetInt("DEFAULT_MAPINDICATE", 1);
    SettingSystem::evtOptionChosen("MapIndicate", 1);
    Run(0.5f);
    EXPECT_FALSE(isShown());
}

TEST_F(RaceView, ExpectedOperationsLightUpWhenDoneInTime) {
    ASSERT_TRUE(RunUntil(RaceStatus::eAwake));
    for (int i = 0; i < 600 && !(Race()->LevelMgr() && Race()->LevelMgr()->itemMgr); ++i) Engine::RunFrame();
    OperateManager& guidance = SceneObject::Create("OperateManager")->AddComponent<OperateManager>();
    guidance.showOperateIndicateBar = true;
    guidance.operates = {{.appearDist = 20, .opBtn = OperateBtnType::Nitro},
                         {.appearDist = 60, .opBtn = OperateBtnType::Nitro},
                         {.appearDist = 70, .opBtn = OperateBtnType::Null}};
    Race()->LevelMgr()->opMgr = &guidance;
    ASSERT_TRUE(RunUntil(RaceStatus::eRacingContinue));
    SingleRaceView::Instance()->SetOperateIndicateVisible(true);
    SceneObject& lit = Part("OperationIndicateBar/MaskBottomBar");
    Input::InjectKey(Key::Up, true);
    auto driveTo = [&](float distance) {
        for (int i = 0; i < 900 && Player().GetCarDrivingDistance() < distance; ++i) Engine::RunFrame();
    };
    driveTo(10);
    EXPECT_EQ(lit.Place().ChildCount(), 0);
    driveTo(20);
    Input::InjectKey(Key::N, true);
    Engine::RunFrame();
    Input::InjectKey(Key::N, false);
    Engine::RunFrame();
    EXPECT_EQ(lit.Place().ChildCount(), 1) << "pressed in time";
    driveTo(66);
    EXPECT_EQ(lit.Place().ChildCount(), 1) << "the second one was missed";
    SingleRaceView::Instance()->RestartRace();
    EXPECT_FALSE(lit.IsActive());
}
