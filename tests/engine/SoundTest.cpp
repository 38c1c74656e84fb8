/*
 * Plays small synthetic sounds through a headless engine and judges them by measuring the captured
 * samples. The fixture starts the engine and loads one bank; a test then starts an event, runs
 * frames through Hear and hands the interleaved stereo it gets back to Loudness or Hertz. Engine
 * and bank are global, so a test that restarts the engine has to load the bank again. The last two
 * tests need no engine and call the synthesis functions directly.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/Engine.h"
#include "engine/audio/Audio.h"
#include "engine/audio/SoundEmitter.h"
#include "engine/audio/SoundRecipe.h"
#include "engine/scene/SceneObject.h"

using namespace engine;

namespace {

// Select picks layers by its windows: in event:/Music the starting value 1 falls into low's 0.5 to
// 1.5, and 2 into high's 1.5 to 2.5. In event:/Nitro the starting value 0 lies in neither window.
const char* bankText = R"({
    "sounds": {
        "low": { "length": 0.5, "isLooping": true, "tones": [ { "from": 200 } ] },
        "high": { "length": 0.5, "isLooping": true, "tones": [ { "from": 1000 } ] },
        "blip": { "length": 0.2, "tones": [ { "from": 600, "decay": 0.05 } ] }
    },
    "events": {
        "event:/Music": { "parameters": { "Select": 1 }, "layers": [
            { "sound": "low", "when": { "Select": [0.5, 1.5] } }, { "sound": "high", "when": { "Select": [1.5, 2.5] } } ] },
        "event:/Blip": { "layers": [ { "sound": "blip" } ] },
        "event:/Car": { "isSpatial": true, "length": 10, "layers": [ { "sound": "low" } ] },
        "event:/Nitro": { "parameters": { "Select": 0 }, "layers": [
            { "sound": "low", "when": { "Select": [0.5, 1] } }, { "sound": "blip", "when": { "Select": [1.5, 2] } } ] }
    } })";

struct SoundTest : testing::Test {
    void SetUp() override {
        Engine::Start({.isHeadless = true, .isConstantStep = true, .hasGraphics = false, .seed = 1});
        ASSERT_TRUE(Audio::LoadBank("Test", bankText, true));
    }
    void TearDown() override { Engine::Stop(); }
    // Counts in frames of a sixtieth of a second; the added half rounds, so 0.15 gives 9 frames
    // even if the product falls just short of 9. With another frameLength, other times pass than
    // the seconds given.
    void Run(float seconds) {
        for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) Engine::RunFrame();
    }
    /// What is heard in the next moment.
    std::vector<float> Hear(float seconds) {
        Audio::BeginCapture();
        Run(seconds);
        return Audio::EndCapture();
    }
    // Root mean square of one channel, 0 being left and 1 right. A channel has half of the
    // interleaved values, hence the doubled sum; an empty capture gives 0.
    static float Loudness(const std::vector<float>& stereo, int channel) {
        double sum = 0;
        for (size_t i = size_t(channel); i < stereo.size(); i += 2) sum += stereo[i] * stereo[i];
        return float(std::sqrt(sum * 2 / std::max<size_t>(stereo.size(), 1)));
    }
    // Counts rises through zero in the left channel, in the second half of the capture. Half a
    // second leaves a quarter to count: 200 Hz makes about 50 rises, and one more or less shifts
    // the result by 4 Hz.
    static float Hertz(const std::vector<float>& stereo) {
        int crossings = 0;
        size_t from = stereo.size() / 4 * 2;  // past the beginning
        for (size_t i = from + 2; i < stereo.size(); i += 2) crossings += stereo[i - 2] < 0 && stereo[i] >= 0;
        return float(crossings) * Audio::sampleRate * 2 / float(stereo.size() - from);
    }
};

TEST_F(SoundTest, ParameterChangesWhatIsHeard) {
    auto music = Audio::Create("event:/Music");
    music.Start();
    EXPECT_NEAR(Hertz(Hear(0.5f)), 200, 10);
    music.SetParameter("Select", 2);
    EXPECT_NEAR(Hertz(Hear(0.5f)), 1000, 30);
    music.SetPitch(0.5f);
    EXPECT_NEAR(Hertz(Hear(0.5f)), 500, 20);
    float loud = Loudness(Hear(0.3f), 0);
    music.SetVolume(0.25f);
    EXPECT_NEAR(Loudness(Hear(0.3f), 0) / loud, 0.25f, 0.02f);
    music.StopAtOnce();
    EXPECT_EQ(Loudness(Hear(0.2f), 0), 0);
}

TEST_F(SoundTest, ClocksRunWithoutAnybodyListening) {
    auto blip = Audio::Create("event:/Blip");
    EXPECT_FALSE(blip.IsPlaying());
    EXPECT_EQ(blip.Length(), 200);
    blip.Start();
    Run(0.1f);
    EXPECT_NEAR(blip.TimelinePosition(), 100, 2);
    blip.SetPaused(true);
    Run(1);
    EXPECT_TRUE(blip.IsPlaying());
    blip.SetPaused(false);
    // The clock stands at 100 ms of 200. Going on from there, the next 150 ms would pass the end;
    // after a new start the sound still plays at 150 and is over by 250.
    blip.Start();  // from the beginning
    Run(0.15f);
    EXPECT_TRUE(blip.IsPlaying());
    Run(0.1f);
    EXPECT_FALSE(blip.IsPlaying());
}

TEST_F(SoundTest, ShortSoundsAreHeardThroughLongFrames) {
    Engine::Stop();
    Engine::Start(
        {.isHeadless = true, .isConstantStep = true, .frameLength = [](int) { return 0.3f; }, .hasGraphics = false});
    ASSERT_TRUE(Audio::LoadBank("Test", bankText, true));
    Audio::Create("event:/Blip").Start();
    // Three frames of 0.3 s run here. The blip of 0.2 s begins and ends within one of them and
    // must still reach the capture.
    EXPECT_GT(Loudness(Hear(0.05f), 0), 0.01f);
}

TEST_F(SoundTest, LoopLetsGoWhenItsParameterLeavesOnlyTheOneShot) {
    auto nitro = Audio::Create("event:/Nitro");
    nitro.Start();
    nitro.SetParameter("Select", 0.8f);
    Run(3);
    EXPECT_TRUE(nitro.IsPlaying());
    // From here only the blip's window matches, and the loop must not keep the event alive: it
    // plays on at 0.15 s and is over by 0.25 s, as the blip lasts 0.2 s.
    nitro.SetParameter("Select", 1.7f);
    Run(0.15f);
    EXPECT_TRUE(nitro.IsPlaying());
    Run(0.1f);
    EXPECT_FALSE(nitro.IsPlaying());
}

TEST_F(SoundTest, EmitterIsHeardFromWhereItsObjectIs) {
    auto ears = SceneObject::Create("ears"), car = SceneObject::Create("car");
    ears->AddComponent<SoundListener>();
    auto& emitter = car->AddComponent<SoundEmitter>();
    emitter.SetEventPath("event:/Car");
    EXPECT_FALSE(emitter.Instance().IsValid());
    emitter.Play();
    car->Place().SetPosition({20, 0, 0});
    auto right = Hear(0.3f);
    EXPECT_GT(Loudness(right, 1), Loudness(right, 0) * 1.5f);
    car->Place().SetPosition({-100, 0, 0});
    auto left = Hear(0.3f);
    EXPECT_GT(Loudness(left, 0), Loudness(left, 1) * 1.5f);
    EXPECT_LT(Loudness(left, 0), Loudness(right, 1) * 0.5f);
    car->Destroy();
    Run(0.5f);
    EXPECT_EQ(Loudness(Hear(0.2f), 0), 0);
}

TEST_F(SoundTest, MissingAndBrokenContentGivesOneLineAndSilence) {
    std::vector<std::string> lines;
    int number = Log::AddListener([&](const std::string& text, auto&, LogKind) { lines.push_back(text); });
    for (int i = 0; i < 3; ++i) Audio::PlayOnce("event:/Nothing");
    // Three plays of the same missing event leave one line. The list isn't cleared, so the later
    // counts include this one.
    EXPECT_EQ(lines.size(), 1u);
    EXPECT_FALSE(Audio::LoadBank("Bad", R"({ "sounds": { "a": { "lenght": 1 } } })", true));
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_NE(lines[1].find("unknown lenght"), std::string::npos) << lines[1];
    EXPECT_TRUE(Audio::HasBank("Test"));

    auto music = Audio::Create("event:/Music");
    music.Start();
    Audio::UnloadBank("Test");
    EXPECT_FALSE(music.IsValid());
    music.Start();
    Run(0.1f);
    Log::RemoveListener(number);
    EXPECT_EQ(lines.size(), 2u);
}

TEST(SynthTest, LoopHasNoSeam) {
    // The periods don't come out even: 3210 Hz over 0.731 s makes about 2346.5 of them, so a tone
    // simply cut off there would not meet its beginning.
    Tone engine{.wave = Wave::Engine, .from = 3210, .lowpass = 3000};
    Tone wind{.wave = Wave::Noise, .lowpass = 900, .resonance = 0.3f, .tremoloRate = 1.3f, .tremolo = 0.5f};
    Tone hum{.wave = Wave::Saw, .from = 111.7f, .lowpass = 1200, .detune = 13, .voices = 3};
    for (const Tone& tone : {engine, wind, hum}) {
        auto samples = MakeSamples({.name = "loop", .length = 0.731f, .isLooping = true, .tones = {tone}}).data;
        int largest = 0;
        for (size_t i = 1; i < samples.size(); ++i) largest = std::max(largest, std::abs(samples[i] - samples[i - 1]));
        EXPECT_LE(std::abs(samples.front() - samples.back()), largest);
        // The slope goes on as well: no kink where the end meets the beginning.
        int bend = std::abs((samples[1] - samples[0]) - (samples[0] - samples.back())), largestBend = 0;
        for (size_t i = 2; i < samples.size(); ++i)
            largestBend = std::max(largestBend, std::abs(samples[i] - 2 * samples[i - 1] + samples[i - 2]));
        EXPECT_LE(bend, largestBend);
    }
}

TEST(SynthTest, SongFollowsItsChords) {
    EXPECT_NEAR(NoteHertz("A4"), 440, 0.01f);
    EXPECT_NEAR(NoteHertz("Bb2"), 116.54f, 0.01f);
    Song song;
    song.tempo = 120;
    song.instruments.Set("bass", {.tones = {{.ratio = 1}}, .length = 2});
    song.sections.Set("A", {.chords = {"A", "Dm"}, .tracks = {{"bass", "1 - - - - - - - - - - - - - - -"}}});
    song.order = {"A"};
    CheckSong(song);
    auto stereo = PlaySong(song);
    ASSERT_NEAR(float(stereo.size()), 2 * 4 * Audio::sampleRate, 4);
    // Counts over one second, so the number of rises is the frequency itself. At tempo 120 a chord
    // lasts a bar of 2 s; the windows 0.5 to 1.5 and 2.5 to 3.5 lie inside the first and the
    // second chord.
    auto hertz = [&](float from) {
        int crossings = 0;
        size_t first = size_t(from * Audio::sampleRate) * 2;
        for (size_t i = first + 2; i < first + Audio::sampleRate * 2; i += 2)
            crossings += stereo[i - 2] < 0 && stereo[i] >= 0;
        return float(crossings);
    };
    EXPECT_NEAR(hertz(0.5f), 220, 2);
    EXPECT_NEAR(hertz(2.5f), 146.8f, 2);
    song.sections.Find("A")->tracks[0].notes = "1 . H";
    EXPECT_THROW(CheckSong(song), Error);
}

}  // namespace
