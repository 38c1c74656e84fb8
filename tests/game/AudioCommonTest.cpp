/*
 * Runs the bank, event and volume code against a headless engine started on a temporary content
 * folder. Each test gets freshly packed banks, then asks for loads and steps frames by hand with
 * Run, because a requested bank arrives only as frames pass. Results are read from AudioCommon,
 * from sound instances, or from the callback counter in the fixture.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/Engine.h"
#include "engine/assets/Bundle.h"
#include "engine/audio/Audio.h"
#include "engine/audio/SoundEmitter.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/core/AudioCommon.h"
#include "game/core/GameClasses.h"
#include "game/core/GameConfig.h"

using namespace AudioSounds;

namespace {

// Empty, because a routine only needs some component to be started on.
class Host : public Component {};

struct AudioCommonTest : testing::Test {
    /// Packs the authored banks as the build does.
    void SetUp() override {
        // The process id keeps test processes that run at the same time out of each other's
        // folder.
        folder = std::filesystem::temp_directory_path() / ("audio_test_" + std::to_string(getpid()));
        for (int bank = 0; bank < int(EnumAudioBank::Bank_Size_Max); ++bank) {
            std::string path = "bundles/" + AudioData::GetAssetBundleName(bank),
                        file = AudioData::GetBankName(bank) + ".json";
            std::stringstream text;
            // The path is relative, so the tests have to be started from the folder that holds
            // content.
            text << std::ifstream("content/" + path + "/" + file).rdbuf();
            Bundle::Write(folder / path, {{file, text.str()}});
        }
        Engine::Start(
            {.contentFolder = folder, .isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        RegisterClass<Host>("AudioCommonHost");
        RegisterGameClasses();
        SceneObject::Create("config")->AddComponent<GameConfig>();
    }
    void TearDown() override {
        // The engine stops first, while the files it was started on still exist.
        Engine::Stop();
        std::filesystem::remove_all(folder);
    }
    std::filesystem::path folder;
    static void Run(int frames) {
        for (int i = 0; i < frames; ++i) Engine::RunFrame();
    }
    int calls = 0;
    Delegate<> count = [this] { ++calls; };
};

TEST_F(AudioCommonTest, BankIsLoadedOnceForAllAndUnloadedForAll) {
    AudioCommon::LoadBankAssetBundle("Car_1234", true, count);  // no such bank: ignored
    AudioCommon::LoadBankAssetBundle("Car_10003", true, count);
    AudioCommon::LoadBankAssetBundle("Car_10003", true, count);  // before the first has arrived
    EXPECT_EQ(calls, 0);
    // Both waiting requests end in one loaded bank, yet each gets its callback, hence 2; the
    // unknown bank never calls back.
    Run(10);
    EXPECT_EQ(calls, 2);
    EXPECT_TRUE(AudioCommon::IsLoadedBanck(EnumAudioBank::Bank_Car_10003));
    EXPECT_EQ(AudioCommon::BankToAssetTextSize(), 1);
    auto engineSound = Audio::Create("event:/10003_Engine");
    engineSound.Start();
    // For a bank already loaded the callback runs inside the call, with no frame between, and the
    // sound that is playing goes on.
    AudioCommon::LoadBankAssetBundle(EnumAudioBank::Bank_Car_10003, true, count);
    EXPECT_EQ(calls, 3);
    EXPECT_TRUE(engineSound.IsPlaying());
    AudioCommon::UnLoadBankAssetBundle("Car_10003");
    // Three requests were accepted, so a count of users would still stand at 1 here; the bank is
    // gone all the same, and the sound instance with it.
    AudioCommon::UnLoadBankAssetBundle("Car_10003");
    EXPECT_FALSE(engineSound.IsValid());
    EXPECT_EQ(AudioCommon::BankToAssetTextSize(), 0);
}

TEST_F(AudioCommonTest, ContentBringsBanksOfItsOwn) {
    // Written after the engine has started, so the load has to find a bundle that was not there at
    // the start.
    Bundle::Write(folder / "bundles/sound/car_10020",
                  {{"Car_10020.json", R"({ "events": { "event:/10020_Engine": { "layers": [] } } })"}});
    AudioCommon::LoadBankAssetBundle("Car_10020", false);
    Run(10);
    EXPECT_TRUE(AudioCommon::IsValidEvent("event:/10020_Engine"));
    AudioCommon::UnLoadBankAssetBundle("Car_10020");
    EXPECT_FALSE(AudioCommon::IsValidEvent("event:/10020_Engine"));
}

TEST_F(AudioCommonTest, InitEndsWithBothMasterBanks) {
    auto& host = SceneObject::Create("host")->AddComponent<Host>();
    auto run = host.StartRoutine(AudioCommon::Init());
    EXPECT_TRUE(run.IsRunning());
    Run(20);
    EXPECT_FALSE(run.IsRunning());
    EXPECT_TRUE(AudioCommon::IsLoadedBanck(EnumAudioBank::Bank_Master_Bank_Strings));
    EXPECT_TRUE(AudioCommon::IsLoadedBanck(EnumAudioBank::Bank_Master_Bank));
}

TEST_F(AudioCommonTest, ObjectSoundsAtTheMusicVolume) {
    AudioCommon::LoadBankAssetBundle(EnumAudioBank::Bank_UI_Panel, false);
    Run(10);
    auto button = SceneObject::Create("button");
    // The result tells whether there was an object, not whether anything sounded: without an
    // emitter, or with an unknown event, it is still true.
    EXPECT_FALSE(AudioCommon::PlaySoundOnObj(nullptr));
    EXPECT_TRUE(AudioCommon::PlaySoundOnObj(button.Get()));
    auto& emitter = button->AddComponent<SoundEmitter>();
    emitter.SetEventPath("event:/Nonsense");
    EXPECT_TRUE(AudioCommon::PlaySoundOnObj(button.Get()));
    EXPECT_FALSE(emitter.IsPlaying());
    emitter.SetEventPath("event:/Panel_Close");
    // The emitter plays at the product of both, 0.5 * 0.8 = 0.4.
    AudioCommon::SetTotalVolume(0.5f);
    AudioCommon::SetMusicVolume(0.8f);
    EXPECT_TRUE(AudioCommon::PlaySoundOnObj(button.Get()));
    EXPECT_TRUE(emitter.IsPlaying());
    EXPECT_NEAR(emitter.Instance().Volume(), 0.4f, 1e-6f);  // also at the very first click
    EXPECT_NEAR(AudioCommon::TotalVolume(), 0.5f, 1e-6f);
    // The coefficient joins that product, 0.4 * 0.5 = 0.2, so MusicVolume does not return the 0.8
    // that was set.
    GameConfig::Instance()->musicVolumeCoefficient = 0.5f;
    EXPECT_NEAR(AudioCommon::MusicVolume(), 0.2f, 1e-6f);
    AudioCommon::SetTotalVolume(1);
    AudioCommon::SetMusicVolume(1);
}

TEST_F(AudioCommonTest, NamesOutsideTheirListsAreReported) {
    std::vector<std::string> lines;
    int number = Log::AddListener([&](const std::string& text, auto&, LogKind) { lines.push_back(text); });
    EXPECT_EQ(AudioData::GetBankName(11), "");
    EXPECT_EQ(AudioData::GetEventName(-1), "");
    // The listener holds a reference to lines, so it must be removed before lines goes.
    Log::RemoveListener(number);
    EXPECT_EQ(lines,
              (std::vector<std::string>{"Audio GetBankName error index : 11", "Audio GetEventName error index : -1"}));
    EXPECT_EQ(AudioData::GetEventName(int(EnumAudioEvent::Event_Common_Landing)), "event:/Common_Landing");
    EXPECT_EQ(AudioCommon::TranslateBankNameToAssetBundleName("Car_10003"), "sound/car_10003");
    EXPECT_FALSE(AudioCommon::IsValidEvent(""));
    EXPECT_TRUE(AudioCommon::IsValidEvent("event:/BGM_UI"));
}

}  // namespace
