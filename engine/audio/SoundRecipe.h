// Sounds as a few numbers: what a bank's text says, ready to be turned into samples.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"

namespace engine {

enum class Wave { Sine, Triangle, Saw, Square, Noise, Engine };

/// One voice of a sound. Times are seconds, pitches hertz.
struct Tone {
    Wave wave = Wave::Sine;
    float from = 440, to = 0;     ///< glides from one to the other over its length; 0: stays
    float glide = 0;              ///< time of the glide when shorter
    float ratio = 0;              ///< instruments: times the pitch of the note, instead of from and to
    float start = 0, length = 0;  ///< 0: up to the end of the sound
    float volume = 1, pan = 0;    ///< pan -1 left .. 1 right, heard in music only
    float attack = 0.002f, release = 0.01f;
    float decay = 0;                                 ///< time in which it falls to a third; 0: holds
    float lowpass = 0, lowpassTo = 0, highpass = 0;  ///< 0: open
    float resonance = 0;                             ///< 0 soft .. 1 whistling, at the lowpass
    float detune = 0;                                ///< cents between unison voices
    int voices = 1;
    std::vector<float> harmonics;        ///< of a sine: strength of each multiple
    float vibratoRate = 0, vibrato = 0;  ///< cents up and down
    float tremoloRate = 0, tremolo = 0;  ///< share of the volume
    float drive = 0;                     ///< soft saturation: 1 warm, 5 rough

    // engines: `from` is the speed in revolutions per minute
    int cylinders = 4;
    float roughness = 0.3f;   ///< unlike cylinders and a restless idle; 0 is an electric motor
    float brightness = 0.5f;  ///< how far up the exhaust note reaches
    float body = 120;         ///< Hz, where exhaust and chassis ring
};

struct SongTrack {
    std::string instrument;
    std::string notes;  ///< see README
};
struct SongSection {
    std::vector<std::string> chords;  ///< one per bar
    std::vector<SongTrack> tracks;
};
struct Instrument {
    std::vector<Tone> tones;
    float volume = 1, pan = 0;
    float length = 0.25f;  ///< s of a note that is not held
    float echo = 0;        ///< volume of repeats three steps later
    float duck = 0;        ///< how far the bass drum pushes it down
};
struct Song {
    float tempo = 120;  ///< beats per minute, four to the bar
    float swing = 0;    ///< 0 straight .. 0.3: how late every second step comes
    OrderedMap<std::string, Instrument> instruments;
    OrderedMap<std::string, SongSection> sections;
    std::vector<std::string> order;

    float BarLength() const { return 240 / tempo; }
    int BarCount() const;
};

/// A sound before it is samples.
struct SoundRecipe {
    std::string name;
    float length = 1;  ///< s
    bool isLooping = false;
    float level = 0.7f;  ///< its loudest sample
    float echo = 0, echoTime = 0.12f;
    std::vector<Tone> tones;
    Song song;            ///< instead of tones when it has sections
    std::string samples;  ///< instead of tones: a WAV file's bytes

    float Length() const { return song.BarCount() ? song.BarCount() * song.BarLength() : length; }
};

struct Samples {
    int channels = 1;
    std::vector<int16_t> data;  ///< at Audio::sampleRate
};

/// The same recipe always gives the same samples. A looping one has no seam. Any thread.
Samples MakeSamples(const SoundRecipe& recipe);

// parts of it
/// Adds a tone to `out`, which is one round of the loop when `isLooping`.
void AddTone(const Tone& tone, float noteHertz, float soundLength, bool isLooping, uint32_t seed,
             std::vector<float>& out);
void CheckSong(const Song& song);               ///< throws when it names what it doesn't have
std::vector<float> PlaySong(const Song& song);  ///< stereo, one round; wants a checked song
float NoteHertz(const std::string& name);       ///< "A4", "C#3", "Bb2"; 0 for no note
Samples ReadWav(const std::string& bytes);      ///< 16 bit; throws

}  // namespace engine
