#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/Engine.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/core/GameClasses.h"
#include "game/core/GameConfig.h"
#include "game/core/GameMode.h"
#include "game/core/Logger.h"
#include "game/core/Setting.h"
#include "game/core/StringDecode.h"
#include "game/core/TimeManager.h"
#include "game/login/LoadingMode.h"
#include "game/start/GameMain.h"
#include "game/start/GameManager.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/ui/LuaManager.h"
#include "game/ui/UIManager.h"

namespace {

/// The client as its start scene makes it, on the shipped content.
struct ClientCore : testing::Test {
    void SetUp() override {
        dataFolder = std::filesystem::temp_directory_path() / ("client_core_" + std::to_string(getpid()));
        Engine::Start(
            {.dataFolder = dataFolder, .isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        RegisterGameClasses();
        listener =
            Log::AddListener([this](const std::string& text, const std::string&, LogKind) { log.push_back(text); });
        Ref<SceneObject> start = SceneObject::Create("GameMain");
        start->AddComponent<GameConfig>().CollectCrashDump = false;
        start->AddComponent<GameMain>();
    }
    void TearDown() override {
        Engine::Stop();
        Log::RemoveListener(listener);
        LuaManager::Destory();
        LoadingMode::Destory();
        UIManager::Destory();
        std::filesystem::remove_all(dataFolder);
    }
    std::string dataFolder;
    std::vector<std::string> log;
    int listener = 0;
};

struct ProbeMode : GameMode {
    ProbeMode(std::string& heard, char name) : heard(heard), name(name) {}
    void Enter() override { heard += std::string("+") + name; }
    void Update() override { heard += name; }
    void Exist() override { heard += std::string("-") + name; }
    std::string& heard;
    char name;
};

TEST_F(ClientCore, StartsUpOnTheShippedContentAndSwitchesModes) {
    bool isReady = false;
    LoadingMode::instance()->evtFrameworkReady.Add([&] { isReady = true; });
    for (int i = 0; i < 120 && !isReady; ++i) Engine::RunFrame();
    ASSERT_TRUE(isReady);
    EXPECT_EQ(GameManager::Instance()->Owner().Name(), "_GameManager");
    EXPECT_EQ(GameMode::Current(), LoadingMode::instance());
    ASSERT_TRUE(ExcelData::Instance()->HasInit());
    EXPECT_EQ(ExcelData::Instance()->carDataDic.Find(10003)->m_carName, "疾风");
    EXPECT_FLOAT_EQ(TimeManager::DefaultFixedDeltaTime, Time::FixedStep());
    EXPECT_GE(GameConfig::LayerCar, 0);
    auto rows = LuaManager::instance()->DoString(
        "local row = ExcelData.Instance.carDataDic[10009]\n"
        "return row.m_carName .. row.carLevel, ExcelData.Instance.carDataDic[1] == nil, row:GetOrder()[0][1]");
    ASSERT_EQ(rows.size(), 3);
    EXPECT_EQ(rows[0], Value("雷霆2"));
    EXPECT_EQ(rows[1], Value(true));
    EXPECT_EQ(rows[2], Value("int"));
    auto mode = LuaManager::instance()->DoString(
        "local game = GameManager.Instance game.CurrentMode = LoadingMode.instance\n"
        "return game.CurrentMode == LoadingMode.instance");
    EXPECT_EQ(mode.front(), Value(true));

    std::string heard;
    auto a = std::make_shared<ProbeMode>(heard, 'a'), b = std::make_shared<ProbeMode>(heard, 'b');
    GameMode::SetCurrent(a);
    GameMode::SetCurrent(a);
    Engine::RunFrame();
    GameMode::SetCurrent(b);
    GameMode::SetCurrent(nullptr);
    Engine::RunFrame();
    EXPECT_EQ(heard, "+aa-a+b-b");
}

TEST_F(ClientCore, ASecondConfigurationTakesItsObjectWithIt) {
    Ref<GameConfig> first = GameConfig::Instance();
    Ref<SceneObject> second = SceneObject::Create("Second");
    log.clear();
    second->AddComponent<GameConfig>();
    EXPECT_FALSE(second);
    EXPECT_EQ(GameConfig::Instance(), first);
    EXPECT_EQ(log, std::vector<std::string>{"请删除场景里面已经存在的GameConfig对象：Second"});
}

TEST_F(ClientCore, SettingsOutliveTheProgram) {
    Setting::Load();
    Setting::SetString("name", "第一行\nspeed=3");
    Setting::SetBool("isOn", true);
    EXPECT_EQ(Setting::GetInt("laps", 3), 3);
    Setting::Save();
    Setting::SetInt("laps", 9);
    Setting::Load();
    EXPECT_EQ(Setting::GetInt("laps", 0), 3);
    EXPECT_EQ(Setting::GetInt("speed", 7), 7) << "a line break in a value must not make another entry";
    EXPECT_TRUE(Setting::GetBool("isOn", false));
    EXPECT_EQ(Setting::GetInt("isOn", 5), 5) << "unreadable values give the default";
}

TEST_F(ClientCore, TheStepFollowsTheTimeScale) {
    Time::SetFixedStep(0.02f);
    Time::SetScale(0.5f);
    for (int i = 0; i < 4; ++i) Engine::RunFrame();
    EXPECT_FLOAT_EQ(TimeManager::ScaleFixedDeltaTime(), 0.01f);
}

TEST(Dates, CountSecondsAsTheCalendarStands) {
    setenv("TZ", "UTC-8", 1);  // eight hours ahead
    tzset();
    EXPECT_EQ(TimeManager::SecondToDateTime(0), DateTime(1970, 1, 1));
    for (uint64_t seconds : {uint64_t(0), uint64_t(951782400), uint64_t(1700000000)})
        EXPECT_EQ(TimeManager::GetDateTimeSecond(TimeManager::SecondToDateTime(seconds)), seconds);
    EXPECT_EQ(TimeManager::ConvertDateTimeSecond(DateTime(1970, 1, 1, 8)), 0);
    EXPECT_EQ(TimeManager::ConvertUtcDateTimeSecond(DateTime(1970, 1, 1)), 0);
    EXPECT_EQ(TimeManager::GetTime("60"), DateTime(1970, 1, 1, 8, 1));
    EXPECT_EQ(DateTime(2024, 2, 29, 12).ToUtc().ToLocal(), DateTime(2024, 2, 29, 12));
    EXPECT_EQ(DateTime(2024, 2, 29, 15, 4, 5).Format("yyyy-MM-dd hh:mm:ss"), "2024-02-29 03:04:05");
    EXPECT_THROW(DateTime(2023, 2, 29), engine::Error);
    EXPECT_THROW(TimeManager::GetTime("soon"), engine::Error);
    unsetenv("TZ");
    tzset();
}

}  // namespace
