/*
 * Turns recipes into 16 bit samples. MakeSamples takes them from a WAV file's bytes, from
 * PlaySong, or from tones that AddTone sums into one float buffer; songs and tones then go through
 * Shape, which sets the level and softens the end. The random numbers are seeded from the recipe's
 * name, which keeps results repeatable. For a loop, frequencies are rounded to whole rounds of its
 * length, so that its end meets its beginning.
 */
#include <algorithm>
#include <cmath>

#include "engine/audio/Audio.h"
#include "engine/audio/SoundRecipe.h"
#include "engine/base/Random.h"

namespace engine {

namespace {

constexpr float rate = Audio::sampleRate;
constexpr float turn = 2 * pi;

// FNV-1a over the bytes. Reading them as unsigned gives the same hash whether or not char is
// signed.
uint32_t Hash(const std::string& text) {
    uint32_t hash = 2166136261u;
    for (unsigned char c : text) hash = (hash ^ c) * 16777619u;
    return hash;
}

/// Two-pole filter with low and high output that stays stable while its pitch moves.
struct Filter {
    void Tune(float hertz, float resonance) {
        // tan grows without bound towards half the sample rate, so the pitch is kept below that.
        g = std::tan(pi * std::clamp(hertz, 10.0f, rate * 0.45f) / rate);
        // The damping goes from 1.42, without a peak, to 0.12, a strong one. It stays above 0, or
        // the filter would ring on forever.
        k = 1.42f - 1.3f * Clamp01(resonance);
        a = 1 / (1 + g * (g + k));
    }
    // s1 and s2 carry the filter from sample to sample, and Tune leaves them alone, so it can be
    // retuned while it runs.
    void Step(float in) {
        high = (in - (g + k) * s1 - s2) * a;
        float band = g * high + s1;
        s1 = g * high + band;
        low = g * band + s2;
        s2 = g * band + low;
    }
    float g = 0, k = 1, a = 1, s1 = 0, s2 = 0, low = 0, high = 0;
};

/// Takes the edge off the jump of saws and squares, so that they do not alias.
float Edge(float phase, float step) {
    // phase runs from 0 to 1 and step is its advance per sample. Only the sample on either side of
    // the wrap is corrected: from -1 up to 0 after it, from 0 up to 1 before it.
    if (phase < step) {
        float t = phase / step;
        return t + t - t * t - 1;
    }
    if (phase > 1 - step) {
        float t = (phase - 1) / step;
        return t * t + t + t + 1;
    }
    return 0;
}

float WaveAt(Wave wave, float phase, float step) {
    switch (wave) {
        case Wave::Triangle: return 1 - 4 * std::fabs(phase - 0.5f);
        case Wave::Saw: return 2 * phase - 1 - Edge(phase, step);
        case Wave::Square: {
            // Shifted by half a round, the fall in the middle lies at the wrap, where Edge can
            // smooth it as well.
            float half = phase < 0.5f ? phase + 0.5f : phase - 0.5f;
            return (phase < 0.5f ? 1.0f : -1.0f) + Edge(phase, step) - Edge(half, step);
        }
        // Sines only: AddTone plays noise and engines from a table.
        default: return std::sin(turn * phase);
    }
}

/// A sine without calling one per sample.
struct Spin {
    Spin(float hertz, float phase)
        : x(std::cos(turn * phase)),
          y(std::sin(turn * phase)),
          c(std::cos(2 * 3.14159265358979 * hertz / rate)),
          s(std::sin(2 * 3.14159265358979 * hertz / rate)) {}
    // Turns the point (x, y) by one sample's angle. The new y needs the old x, hence turned.
    float Next() {
        double turned = x * c - y * s;
        y = x * s + y * c;
        x = turned;
        return float(y);
    }
    double x, y, c, s;  ///< double: it stays on its circle for minutes
};

/// The exhaust of a four-stroke engine: each cylinder fires once in two revolutions. Were they all alike, only
/// multiples of the firing rate would sound; what makes them unlike puts the orders in between.
std::vector<float> EngineNote(const Tone& tone, size_t count, bool isLooping, Random& random) {
    // Revolutions per minute / 60 / 2: at 3000 the cycle is 25 Hz, and four cylinders fire at its
    // 4th order, 100 Hz.
    std::vector<float> note(count);
    float length = count / rate, cycle = tone.from / 120;
    float reach = 200 + 2600 * tone.brightness;  // Hz at which the note has faded to a third
    for (int order = 1; order * cycle < 9000; ++order) {
        float hertz = order * cycle;
        bool isFiring = order % tone.cylinders == 0;
        // Orders midway between two firing ones, such as 2 and 6 with four cylinders; they are
        // stronger than the other uneven ones.
        bool isHalf = order % tone.cylinders * 2 == tone.cylinders;
        float strength = isFiring ? 1 : tone.roughness * (isHalf ? 0.55f : 0.22f) * random.Range(0.5f, 1.0f);
        float ring = hertz / tone.body;
        // Two resonances, at body and at 4.2 times body: 120 and 504 Hz for a body of 120.
        strength *= (0.35f + 1.3f / (1 + 4 * (ring - 1) * (ring - 1)) + 0.5f / (1 + (ring - 4.2f) * (ring - 4.2f)));
        strength *= std::exp(-hertz / reach) / std::pow(float(order), 0.25f);
        if (strength < 0.0008f) continue;
        // In a loop of 2 s, 25.3 Hz would make 50.6 rounds; it becomes 51 rounds, or 25.5 Hz.
        if (isLooping) hertz = std::max(1.0f, std::round(hertz * length)) / length;
        // Slow, unrelated swells keep the loop alive; whole rounds of them close it.
        float swell = tone.roughness * random.Range(0.25f, 0.6f);
        float swellHertz = float(random.Range(1, 7)) / length;
        Spin wave(hertz, random.Value()), slow(swellHertz, random.Value());
        for (size_t i = 0; i < count; ++i) note[i] += strength * (1 + swell * slow.Next()) * wave.Next();
    }
    // Starts above 0, so that a note without any order isn't divided by 0.
    float peak = 0.0001f;
    for (float v : note) peak = std::max(peak, std::fabs(v));
    for (float& v : note) v /= peak;
    return note;
}

void Shape(std::vector<float>& samples, const SoundRecipe& recipe, int channels) {
    float peak = 0;
    for (float v : samples) peak = std::max(peak, std::fabs(v));
    if (peak > 0)
        for (float& v : samples) v *= recipe.level / peak;
    // A fade would tear a hole into the seam of a loop, and a song is one round too.
    if (recipe.isLooping || recipe.song.BarCount()) return;
    // What is cut at its end must not click.
    size_t frames = samples.size() / channels, fade = std::min<size_t>(frames, 200);
    // Counts back from the end: the last frame is multiplied by 0, the one before it by 1 / fade.
    // A sound of fewer than 200 frames fades over its whole length.
    for (size_t i = 0; i < fade; ++i)
        for (int c = 0; c < channels; ++c) samples[(frames - 1 - i) * channels + c] *= float(i) / fade;
}

}  // namespace

void AddTone(const Tone& tone, float noteHertz, float soundLength, bool isLooping, uint32_t seed,
             std::vector<float>& out) {
    float from = tone.ratio > 0 ? tone.ratio * noteHertz : tone.from;
    float to = tone.ratio > 0 || tone.to <= 0 ? from : tone.to;
    float length = tone.length > 0 ? tone.length : soundLength - tone.start;
    size_t first = size_t(tone.start * rate);
    // A tone that begins after the end of the sound adds nothing; one that reaches beyond it is
    // cut in the next line.
    if (length <= 0 || first >= out.size()) return;
    size_t count = std::min(out.size() - first, size_t(length * rate));
    // A looping tone fills the whole round and doesn't glide: its own start and length don't
    // count.
    if (isLooping) first = 0, count = out.size(), length = count / rate, to = from;
    // In a loop everything makes whole rounds, and filters swing in during a first, silent one.
    auto whole = [&](float hertz) {
        // In a loop of 1.5 s, a vibrato of 5 Hz would make 7.5 rounds; it gets 8, which is 5.33
        // Hz. It never gets fewer than one.
        return isLooping && hertz > 0 ? std::max(1.0f, std::round(hertz * length)) / length : hertz;
    };
    size_t total = isLooping ? count * 2 : count;

    Random random(seed);
    std::vector<float> table;
    if (tone.wave == Wave::Engine) table = EngineNote(tone, count, isLooping, random);
    if (tone.wave == Wave::Noise) {
        table.resize(count);
        for (float& v : table) v = random.Range(-1.0f, 1.0f);
    }

    struct Voice {
        float tuning, phase;
        double turns = 0;
        float closing = 0;  ///< per sample: vibrato ends a round elsewhere than it began
    };
    std::vector<Voice> voices;
    // A tone with a table has no voices.
    for (int i = 0; table.empty() && i < std::max(tone.voices, 1); ++i) {
        // Spread evenly around the pitch: three voices with a detune of 10 lie at -10, 0 and 10
        // cents.
        float cents = (i - (tone.voices - 1) / 2.0f) * tone.detune;
        voices.push_back({std::exp2(cents / 1200), tone.voices > 1 ? random.Value() : 0});
    }
    // Unrelated voices add up by power, so four of them get half the volume each.
    float voiceVolume = 1 / std::sqrt(float(std::max(tone.voices, 1)));
    float vibratoHertz = whole(tone.vibratoRate), tremoloHertz = whole(tone.tremoloRate);
    float glideTime = tone.glide > 0 ? tone.glide : length;
    // A moving filter would end the round elsewhere than it began, so in a loop it stands still.
    float lowpassTo = tone.lowpassTo > 0 && !isLooping ? tone.lowpassTo : tone.lowpass;
    Filter low, high;
    if (tone.highpass > 0) high.Tune(tone.highpass, 0);

    float hertz = from;
    for (size_t i = 0; i < total; ++i) {
        // The silent round has shown how far each voice misses a whole turn. With 440.3 turns, the
        // missing -0.3 is spread over the samples of the second round.
        if (isLooping && i == count)
            for (Voice& voice : voices) voice.closing = float((std::round(voice.turns) - voice.turns) / double(count));
        float time = i / rate;
        if (i % 32 == 0) {  // slow enough for the ear
            hertz = from;
            // Even to the ear: halfway from 100 to 400 Hz it is at 200, not 250.
            if (to != from) hertz *= std::pow(to / from, Clamp01(time / glideTime));
            if (tone.vibrato > 0) hertz *= std::exp2(tone.vibrato / 1200 * std::sin(turn * vibratoHertz * time));
            if (tone.lowpass > 0)
                low.Tune(tone.lowpass * std::pow(lowpassTo / tone.lowpass, time / length), tone.resonance);
        }
        float value = 0;
        if (!table.empty()) value = table[i % count];
        for (Voice& voice : voices) {
            float step = whole(hertz * voice.tuning) / rate + voice.closing;
            voice.turns += step;
            if (tone.harmonics.empty()) value += WaveAt(tone.wave, voice.phase, step) * voiceVolume;
            // Harmonics replace the wave. Those near half the sample rate are left out, since they
            // would alias.
            for (size_t h = 0; h < tone.harmonics.size() && step * (h + 1) < 0.45f; ++h)
                value += tone.harmonics[h] * std::sin(turn * voice.phase * (h + 1)) * voiceVolume;
            voice.phase += step;
            voice.phase -= std::floor(voice.phase);
        }
        // Divided by the curve's value at 1, so that a full sample stays full whatever the drive.
        if (tone.drive > 0) value = std::tanh(value * (1 + tone.drive)) / std::tanh(1 + tone.drive);
        if (tone.lowpass > 0) low.Step(value), value = low.low;
        if (tone.highpass > 0) high.Step(value), value = high.high;
        if (tone.tremolo > 0) value *= 1 - tone.tremolo * (0.5f + 0.5f * std::sin(turn * tremoloHertz * time));
        // A loop has no attack, decay or release, as they would be heard in each round.
        if (!isLooping) {
            if (time < tone.attack) value *= time / tone.attack;
            // exp(-1.1) is about a third, reached decay seconds after the attack.
            if (tone.decay > 0) value *= std::exp(-std::max(0.0f, time - tone.attack) * 1.1f / tone.decay);
            float left = length - time;
            if (left < tone.release) value *= std::max(0.0f, left / tone.release);
        }
        // In a loop only the second round passes this test, and i % count puts it at the
        // beginning; any other tone passes with each sample.
        if (i + count >= total) out[first + i % count] += value * tone.volume;
    }
}

Samples MakeSamples(const SoundRecipe& recipe) {
    // A WAV file's samples are used as they are, without level, echo or fade.
    if (!recipe.samples.empty()) return ReadWav(recipe.samples);
    Samples result;
    std::vector<float> samples;
    if (recipe.song.BarCount()) {
        result.channels = 2;
        samples = PlaySong(recipe.song);
    } else {
        samples.resize(size_t(recipe.length * rate));
        uint32_t seed = Hash(recipe.name);
        // Each tone has its own seed, so two noises differ; reordering the tones changes them. The
        // 440 only matters to tones with a ratio.
        for (const Tone& tone : recipe.tones) AddTone(tone, 440, recipe.length, recipe.isLooping, seed++, samples);
        size_t echo = size_t(recipe.echoTime * rate);
        // It reads samples that already contain the echo, so it repeats: with 0.5 the repeats have
        // 0.5, 0.25 and 0.125 of the volume.
        if (recipe.echo > 0)
            for (size_t i = echo; i < samples.size(); ++i) samples[i] += samples[i - echo] * recipe.echo;
    }
    Shape(samples, recipe, result.channels);
    // Clamped first, because a value beyond 1 would not fit into 16 bits.
    for (float v : samples) result.data.push_back(int16_t(std::lround(std::clamp(v, -1.0f, 1.0f) * 32767)));
    return result;
}

}  // namespace engine
