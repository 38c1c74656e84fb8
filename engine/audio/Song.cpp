/*
 * Turns a song written as text patterns into one stereo loop of samples. A reader splits each
 * track's text into notes on a grid of steps, one chord to a bar, and the mixer makes each
 * distinct note once and adds it wherever it is played. Bass drum hits are gathered first, because
 * the level of the other notes depends on them. The mixer looks up sections and instruments
 * without a test, so a song has to pass CheckSong before PlaySong.
 */
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <map>
#include <tuple>
#include <utility>

#include "engine/audio/Audio.h"
#include "engine/audio/SoundRecipe.h"
#include "engine/base/Log.h"
#include "engine/base/Math.h"

namespace engine {

namespace {

constexpr int stepsPerBar = 16;
constexpr float rate = Audio::sampleRate;

/// Half tones above C; -1 for no note letter.
int Letter(char letter) {
    // The place in this text is the number of half tones: C 0, D 2, E 4, F 5, G 7, A 9, B 11. The
    // blanks stand for the black keys.
    const char* letters = "C D EF G A B";
    // Without the first test a blank would be found at 1, and a zero character at the end of the
    // text.
    const char* found = letter > ' ' ? std::strchr(letters, letter) : nullptr;
    return found ? int(found - letters) : -1;
}

// Sets `read` to the first character after the name, for the caller to go on from; on failure it
// is left alone. "F#m" gives 6 and leaves "m".
int HalfTones(const std::string& name, size_t& read) {
    int tone = name.empty() ? -1 : Letter(name[0]);
    if (tone < 0) return -1;
    read = 1;
    if (read < name.size() && name[read] == '#') ++tone, ++read;
    else if (read < name.size() && name[read] == 'b') --tone, ++read;
    return tone;
}

// MIDI numbers: 69 is A4 at 440 Hz, and 12 more double it, so 81 gives 880.
float Hertz(int midi) { return 440 * std::exp2((midi - 69) / 12.0f); }

/// "Am", "F", "Gsus", "Em7", "Cmaj7": half tones of its notes, the root in octave 3.
std::vector<int> ChordNotes(const std::string& name) {
    size_t read = 0;
    int root = HalfTones(name, read);
    if (root < 0) throw Error("unknown chord " + name);
    static const std::map<std::string, std::vector<int>> kinds = {
        {"", {0, 4, 7}},         {"m", {0, 3, 7}},          {"7", {0, 4, 7, 10}},
        {"m7", {0, 3, 7, 10}},   {"maj7", {0, 4, 7, 11}},   {"sus", {0, 5, 7}},
        {"add9", {0, 4, 7, 14}}, {"m9", {0, 3, 7, 10, 14}}, {"maj9", {0, 4, 7, 11, 14}},
        {"dim", {0, 3, 6}}};
    // What follows the root picks the kind: "Em7" leaves "m7", a bare "F" leaves nothing and is
    // major.
    auto kind = kinds.find(name.substr(read));
    if (kind == kinds.end()) throw Error("unknown chord " + name);
    std::vector<int> notes;
    // 48 is C3. "Am" has root 9 and gives 57, 60, 64. The remainder folds B#, which is 12, back to
    // C.
    for (int offset : kind->second) notes.push_back(48 + (root + 12) % 12 + offset);
    return notes;
}

struct Note {
    int step = 0, length = 1;  ///< in steps; length 0: as the instrument says
    float hertz = 0, volume = 1;
};

/// Reads one bar's worth after the other; shorter texts repeat.
class NoteReader {
public:
    // With a blank anywhere in the text, blanks part the words; without one, each character is a
    // word, so "x..x" is four steps. Longer words such as "%4", "A4" or "x!" therefore need a text
    // with blanks. Bar lines are skipped and take no time.
    NoteReader(const std::string& text, const SongSection& section) : section(section) {
        bool hasBlanks = text.find(' ') != std::string::npos;
        std::string word;
        for (char c : text + " ") {
            if (c == '|') continue;
            if (c != ' ') word += c;
            if ((c != ' ' && hasBlanks) || word.empty()) continue;
            // "%4" stands for four rests.
            if (word[0] == '%' && word.size() > 1)
                words.insert(words.end(), size_t(std::clamp(std::atoi(&word[1]), 1, 999)), ".");
            else words.push_back(word);
            word.clear();
        }
    }
    std::vector<Note> Read() const {
        std::vector<Note> notes;
        int steps = int(section.chords.size()) * stepsPerBar;
        // Words repeat by their own number, not by the bar: 16 words fill each bar alike, 12 words
        // shift against it.
        for (int step = 0; step < steps && !words.empty(); ++step) {
            std::string word = words[step % words.size()];
            if (word == ".") continue;
            if (word == "-") {
                // Lengthens whatever ends exactly here, so the notes of a chord grow together: "1
                // - -" gives one note of length 3. After a rest nothing ends here, and "-" does
                // nothing.
                for (Note& note : notes)
                    if (note.step + note.length == step) ++note.length;
                continue;
            }
            float volume = 0.75f;
            if (word.back() == '!') word.pop_back(), volume = 1;
            if (word == "x") notes.push_back({step, 1, 440, volume});
            else if (word == "X") notes.push_back({step, 1, 440, 1});
            else if (word == "o") notes.push_back({step, 1, 440, 0.4f});
            else AddPitched(word, step, volume, notes);
        }
        return notes;
    }

private:
    void AddPitched(const std::string& word, int step, float volume, std::vector<Note>& notes) const {
        // A fixed note such as "A4" comes first and ignores the chord; 0 means that the word is
        // something else.
        if (float hertz = NoteHertz(word)) return notes.push_back({step, 1, hertz, volume});
        auto chord = ChordNotes(section.chords[step / stepsPerBar]);
        // Each ' goes up an octave, each comma down one.
        int octave = int(std::count(word.begin(), word.end(), '\'')) - int(std::count(word.begin(), word.end(), ','));
        if (word[0] == 'c') {
            for (int tone : chord) notes.push_back({step, 1, Hertz(tone + 12 * octave), volume});
            return;
        }
        // Digits count through the notes of the bar's chord, not through a scale, and go on an
        // octave higher. Over "Am" (57, 60, 64), "4" has degree 3, which is chord[0] + 12 = 69, or
        // A4.
        int degree = word[0] - '1';
        if (degree < 0 || degree > 8) throw Error("unknown note " + word);
        int count = int(chord.size());
        notes.push_back({step, 1, Hertz(chord[degree % count] + 12 * (octave + degree / count)), volume});
    }
    const SongSection& section;
    std::vector<std::string> words;
};

// Mixes one song into a buffer of exactly its length. Play moves that buffer out, so a mixer is
// good for one call.
class Mixer {
public:
    // `mix` holds left and right in turn, `push` one value per frame. `frames` is declared before
    // both because they take their size from it. It must not be 0, since positions are wrapped by
    // it; ReadSong refuses a song without bars.
    explicit Mixer(const Song& song)
        : song(song), frames(size_t(song.BarCount() * song.BarLength() * rate)), mix(frames * 2), push(frames) {}

    std::vector<float> Play() {
        // The bass drum first: the others give way to it.
        int bar = 0;
        for (auto& name : song.order) {
            auto& section = *song.sections.Find(name);
            for (auto& track : section.tracks)
                if (track.instrument == "kick")
                    for (auto& note : NoteReader(track.notes, section).Read())
                        Push(FrameOf(bar * stepsPerBar + note.step));
            // Both passes have to count bars alike, or the others would give way at the wrong
            // moments.
            bar += int(section.chords.size());
        }
        bar = 0;
        for (auto& name : song.order) {
            auto& section = *song.sections.Find(name);
            for (auto& track : section.tracks) {
                const Instrument& instrument = *song.instruments.Find(track.instrument);
                for (const Note& note : NoteReader(track.notes, section).Read())
                    Add(instrument, note, bar * stepsPerBar + note.step);
            }
            bar += int(section.chords.size());
        }
        // Peaks are rounded off instead of setting the level for everything else.
        float square = 0;
        // Brings the mean level to 0.22, then bends peaks below 1: at a mean level of 0.44 the
        // gain is 0.5, and a peak of 1.5 becomes 0.75, then about 0.64. The lower bound keeps a
        // silent song from dividing by zero.
        for (float v : mix) square += v * v / mix.size();
        float gain = 0.22f / std::sqrt(std::max(square, 1e-9f));
        for (float& v : mix) v = std::tanh(v * gain);
        return std::move(mix);
    }

private:
    float StepLength() const { return song.BarLength() / stepsPerBar; }
    // Odd steps come late by `swing`, a share of a step: with 0.2, step 3 sits at 3.2.
    size_t FrameOf(int step) const { return size_t((step + (step % 2 ? song.swing : 0)) * StepLength() * rate); }

    // Marks a bass drum hit in `push`: up within 200 frames, then down in a straight line to 0
    // after 0.22 s. The larger value wins, so hits close together don't add up beyond 1.
    void Push(size_t at) {
        size_t length = size_t(0.22f * rate);
        for (size_t i = 0; i < length; ++i) {
            float rest = 1 - float(i) / length;
            float& value = push[(at + i) % frames];
            value = std::max(value, rest * std::min(1.0f, i / 200.0f));
        }
    }

    /// Notes that ring over the end are heard at the beginning: the song is a loop.
    void Add(const Instrument& instrument, const Note& note, int step) {
        const std::vector<float>& sound = Sound(instrument, note);
        size_t at = FrameOf(step), echo = size_t(3 * StepLength() * rate);
        float volume = note.volume * instrument.volume;
        // The squares of both sides add up to 1, so a note is equally loud wherever it sits; in
        // the middle each side gets 0.71.
        float left = std::sqrt((1 - instrument.pan) / 2), right = std::sqrt((1 + instrument.pan) / 2);
        // The note itself, then up to three echoes, three steps apart. Volume 0.75 with echo 0.3
        // gives 0.75, 0.225, 0.068, 0.02; echo 0 ends after the note.
        for (int repeat = 0; repeat < 4 && volume > 0.01f; ++repeat) {
            for (size_t i = 0; i < sound.size() / 2; ++i) {
                size_t frame = (at + i) % frames;
                float gain = volume * (1 - instrument.duck * push[frame]);
                mix[frame * 2] += sound[i * 2] * gain * left;
                mix[frame * 2 + 1] += sound[i * 2 + 1] * gain * right;
            }
            std::swap(left, right);  // repeats change sides
            volume *= instrument.echo;
            at += echo;
        }
    }

    // Makes a note once per instrument, pitch and length. Volume isn't part of the key, so Add has
    // to apply it. The reference stays good when more are added, as a std::map doesn't move its
    // entries.
    const std::vector<float>& Sound(const Instrument& instrument, const Note& note) {
        auto& sound = sounds[{&instrument, note.hertz, note.length}];
        if (!sound.empty()) return sound;
        // A note of one step lasts as long as the instrument says, a held one at least that long:
        // with steps of 0.125 s and a length of 0.3 s, two steps give 0.3 s and four give 0.5 s.
        float length = note.length > 1 ? std::max(note.length * StepLength(), instrument.length) : instrument.length;
        sound.resize(size_t(length * rate) * 2);
        uint32_t seed = 1;
        for (const Tone& tone : instrument.tones) {
            std::vector<float> voice(sound.size() / 2);
            AddTone(tone, note.hertz, length, false, seed++, voice);
            float left = std::sqrt(1 - tone.pan), right = std::sqrt(1 + tone.pan);
            for (size_t i = 0; i < voice.size(); ++i)
                sound[i * 2] += voice[i] * left, sound[i * 2 + 1] += voice[i] * right;
        }
        return sound;
    }

    const Song& song;
    size_t frames;
    std::vector<float> mix, push;
    std::map<std::tuple<const Instrument*, float, int>, std::vector<float>> sounds;
};

}  // namespace

// Takes a letter, perhaps # or b, and exactly one digit; anything else gives 0. "A4" is 9 + 12 * 5
// = 69, so 440 Hz.
float NoteHertz(const std::string& name) {
    size_t read = 0;
    int tone = HalfTones(name, read);
    if (tone < 0 || read + 1 != name.size() || name[read] < '0' || name[read] > '9') return 0;
    return Hertz(tone + 12 * (name[read] - '0' + 1));
}

// A section counts as often as the order names it; an unknown one counts nothing.
int Song::BarCount() const {
    size_t bars = 0;
    for (auto& name : order)
        if (auto* section = sections.Find(name)) bars += section->chords.size();
    return int(bars);
}

// Reads the notes only to let their errors out at loading, also in sections that the order leaves
// out. A chord's name is looked up only where a track plays a chord or a digit over it.
void CheckSong(const Song& song) {
    for (auto& name : song.order)
        if (!song.sections.Contains(name)) throw Error("unknown section " + name);
    for (auto& [name, section] : song.sections)
        for (auto& track : section.tracks) {
            if (!song.instruments.Contains(track.instrument)) throw Error("unknown instrument " + track.instrument);
            NoteReader(track.notes, section).Read();
        }
}

std::vector<float> PlaySong(const Song& song) { return Mixer(song).Play(); }

}  // namespace engine
