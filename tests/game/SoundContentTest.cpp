#include <gtest/gtest.h>

#include <cmath>
#include <fstream>
#include <sstream>

#include "engine/Engine.h"
#include "engine/audio/Audio.h"
#include "game/core/AudioData.h"

using namespace engine;
using namespace AudioSounds;

namespace {

struct SoundContentTest : testing::Test {
    void SetUp() override {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        for (int bank = 0; bank < int(EnumAudioBank::Bank_Size_Max); ++bank) {
            std::string name = AudioData::GetBankName(bank);
            std::ifstream file("content/bundles/" + AudioData::GetAssetBundleName(bank) + "/" + name + ".json");
            ASSERT_TRUE(file) << name;
            std::stringstream text;
            text << file.rdbuf();
            ASSERT_TRUE(Audio::LoadBank(name, text.str(), false)) << name;
        }
    }
    void TearDown() override { Engine::Stop(); }

    static float Loudness(SoundInstance& sound, float seconds, float& peak) {
        Audio::BeginCapture();
        sound.Start();
        for (int i = 0; i < int(seconds * 60); ++i) Engine::RunFrame();
        double sum = 0;
        auto heard = Audio::EndCapture();
        for (float v : heard) sum += v * v, peak = std::max(peak, std::fabs(v));
        return float(std::sqrt(sum / heard.size()));
    }
};

TEST_F(SoundContentTest, EveryEventIsHeardAndNoneIsTooLoud) {
    for (int event = 0; event < int(EnumAudioEvent::Event_Size_Max); ++event) {
        std::string path = AudioData::GetEventName(event);
        SoundInstance sound = Audio::Create(path);
        ASSERT_TRUE(sound.IsValid()) << path;
        sound.SetParameter("Common_Nitro01_Select", 0.8f);
        sound.SetParameter("Common_Nitro02_Select", 0.8f);
        float peak = 0, loudness = Loudness(sound, 0.4f, peak);
        EXPECT_GT(loudness, 0.001f) << path;
        EXPECT_LT(peak, 0.8f) << path;
        sound.StopAtOnce();
    }
}

TEST_F(SoundContentTest, ParametersChooseWhatTheGameMeans) {
    struct Case {
        const char *path, *parameter;
        float value;
        bool isEndless;
    };
    for (const Case& c :
         {Case{"event:/Common_Nitro01", "Common_Nitro01_Select", 0.8f, true},
          Case{"event:/Common_Nitro01", "Common_Nitro01_Select", 1.7f, false},
          Case{"event:/Common_Nitro02", "Common_Nitro02_Select", 0.8f, true},
          Case{"event:/Common_Nitro02", "Common_Nitro02_Select", 1.7f, false},
          Case{"event:/Round_Open", "Round Open", 0, false}, Case{"event:/Round_Open", "Round Open", 1.1f, false},
          Case{"event:/BGM_UI", "UI_BGM_Select", 0, true}, Case{"event:/BGM_UI", "UI_BGM_Select", 1, true}}) {
        SoundInstance sound = Audio::Create(c.path);
        sound.Start();
        sound.SetParameter(c.parameter, c.value);
        Engine::RunFrame();
        EXPECT_TRUE(sound.IsPlaying()) << c.path << c.value;
        for (int i = 0; i < 60 * 6; ++i) Engine::RunFrame();
        EXPECT_EQ(sound.IsPlaying(), c.isEndless) << c.path << c.value;
        sound.StopAtOnce();
    }
}

}  // namespace
