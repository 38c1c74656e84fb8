/*
 * Reads a bank's JSON text into sounds and events, and the bytes of a WAV file into samples.
 * Sounds are read before events, because a layer looks its sound up by name and shares it. Objects
 * with fixed member names go through one reader that remembers what was asked for, so a misspelt
 * name is an error and not a silent default. Errors in the text leave with the bank's name in
 * front, and no half-read bank is returned.
 */
#include "engine/audio/SoundBank.h"

#include <algorithm>
#include <cstring>
#include <nlohmann/json.hpp>

#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace engine {

namespace {

using Json = nlohmann::ordered_json;

/// Reads the members of one JSON object into fields and complains about those that nobody asked for.
class Members {
public:
    // Keeps a reference, so the JSON must outlive the reader. The message takes `this->place`
    // because the parameter has been moved from.
    Members(const Json& json, std::string place) : json(json), place(std::move(place)) {
        if (!json.is_object()) throw Error(this->place + ": wanted an object");
    }
    template <class T>
    void operator()(const char* name, T& field) {
        // A missing member leaves the field as it was, so the defaults in the structs hold. A
        // wrong type is reported with its place, as in "place.volume: ...".
        if (const Json* found = Find(name)) {
            try {
                field = found->get<T>();
            } catch (const Json::exception& e) {
                throw Error(place + "." + name + ": " + e.what());
            }
        }
    }
    const Json* Find(const char* name) {
        // Remembered even when it is missing: Done needs each name the code understands.
        known.push_back(name);
        auto found = json.find(name);
        return found == json.end() ? nullptr : &*found;
    }
    // Comes after the last read; a member asked for later would be called unknown here.
    void Done() const {
        for (auto& [name, value] : json.items())
            if (std::find(known.begin(), known.end(), name) == known.end()) throw Error(place + ": unknown " + name);
    }

private:
    const Json& json;
    std::string place;
    std::vector<std::string> known;
};

Wave ReadWave(const std::string& name) {
    // In the order of Wave, since the index is cast to it: "saw" becomes Wave(2). A new wave needs
    // its name at the same place, and a higher count below.
    const char* names[] = {"sine", "triangle", "saw", "square", "noise", "engine"};
    for (int i = 0; i < 6; ++i)
        if (name == names[i]) return Wave(i);
    throw Error("unknown wave " + name);
}

/// [[0, 0], [1, 0.5], ...]: straight lines between the points.
Curve ReadPoints(const Json& points, const std::string& place) {
    std::vector<CurveKey> keys;
    for (auto& point : points) {
        // The size has to be checked first: reading past the end of a const JSON array is
        // undefined, not an exception.
        if (!point.is_array() || point.size() != 2) throw Error(place + ": wanted points [[at, value], ...]");
        keys.push_back({point[0].get<float>(), point[1].get<float>()});
    }
    return Curve::Lines(std::move(keys));
}

std::vector<Tone> ReadTones(const Json& list, const std::string& place) {
    std::vector<Tone> tones;
    for (auto& entry : list) {
        Tone tone;
        Members read(entry, place);
        // Read as text and then looked up, so a tone without "wave" is a sine.
        std::string wave = "sine";
        read("wave", wave);
        tone.wave = ReadWave(wave);
        read("from", tone.from), read("to", tone.to), read("glide", tone.glide), read("ratio", tone.ratio);
        read("start", tone.start), read("length", tone.length), read("volume", tone.volume), read("pan", tone.pan);
        read("attack", tone.attack), read("decay", tone.decay), read("release", tone.release);
        read("lowpass", tone.lowpass), read("lowpassTo", tone.lowpassTo), read("highpass", tone.highpass);
        read("resonance", tone.resonance), read("detune", tone.detune), read("voices", tone.voices);
        read("harmonics", tone.harmonics), read("vibratoRate", tone.vibratoRate), read("vibrato", tone.vibrato);
        read("tremoloRate", tone.tremoloRate), read("tremolo", tone.tremolo), read("drive", tone.drive);
        read("cylinders", tone.cylinders), read("roughness", tone.roughness), read("brightness", tone.brightness);
        read("body", tone.body);
        read.Done();
        // Out of range is corrected without a complaint: 40 voices become 16, 0 become 1.
        tone.cylinders = std::clamp(tone.cylinders, 1, 16), tone.voices = std::clamp(tone.voices, 1, 16);
        tone.from = std::clamp(tone.from, 1.0f, 20000.0f);
        tones.push_back(std::move(tone));
    }
    return tones;
}

Song ReadSong(const Json& json, const std::string& place) {
    Song song;
    Members read(json, place);
    read("tempo", song.tempo), read("swing", song.swing), read("order", song.order);
    // Keeps the tempo above 0 and so the length of a bar within bounds: 0 is played as 30.
    song.tempo = std::clamp(song.tempo, 30.0f, 300.0f);
    if (auto* instruments = read.Find("instruments"))
        for (auto& [name, entry] : instruments->items()) {
            Instrument instrument;
            Members part(entry, place + "." + name);
            if (auto* tones = part.Find("tones")) instrument.tones = ReadTones(*tones, place + "." + name);
            part("volume", instrument.volume), part("pan", instrument.pan), part("length", instrument.length);
            part("echo", instrument.echo), part("duck", instrument.duck);
            part.Done();
            song.instruments.Set(name, std::move(instrument));
        }
    if (auto* sections = read.Find("sections"))
        for (auto& [name, entry] : sections->items()) {
            SongSection section;
            Members part(entry, place + "." + name);
            std::string chords;
            part("chords", chords);
            // One chord is one bar. Empty pieces are dropped, so extra blanks between chords add
            // no bars.
            for (auto& chord : Split(chords, ' '))
                if (!chord.empty()) section.chords.push_back(chord);
            if (auto* play = part.Find("play"))
                for (auto& [instrument, notes] : play->items())
                    section.tracks.push_back({instrument, notes.get<std::string>()});
            part.Done();
            song.sections.Set(name, std::move(section));
        }
    read.Done();
    // Only now, with instruments and sections both read, can the names in tracks and order be
    // checked. The bars are counted after that, because the mixer can't work with a loop of no
    // length.
    CheckSong(song);
    if (!song.BarCount()) throw Error(place + ": no bars to play");
    return song;
}

// Skips what is no digit, such as line breaks and the = at the end. Each digit adds 6 bits, and a
// byte goes out once 8 are waiting: "TW" is 19 and 22, 12 bits, which give 77 or "M" and leave 4.
// Bits left at the end are dropped. Older bits fall out of the top of `bits`, but no more than 12
// are ever needed.
std::string FromBase64(const std::string& text) {
    std::string bytes;
    uint32_t bits = 0;
    int count = 0;
    for (char c : text) {
        int digit = c >= 'A' && c <= 'Z'   ? c - 'A'
                    : c >= 'a' && c <= 'z' ? c - 'a' + 26
                    : c >= '0' && c <= '9' ? c - '0' + 52
                    : c == '+'             ? 62
                    : c == '/'             ? 63
                                           : -1;
        if (digit < 0) continue;
        bits = bits << 6 | uint32_t(digit);
        if ((count += 6) >= 8) bytes += char(bits >> (count -= 8) & 0xFF);
    }
    return bytes;
}

// Fills in the recipe only; `samples` and `isReady` stay untouched.
std::shared_ptr<Sound> ReadSound(const std::string& name, const Json& json) {
    auto sound = std::make_shared<Sound>();
    SoundRecipe& recipe = sound->recipe;
    recipe.name = name;
    Members read(json, name);
    read("length", recipe.length), read("isLooping", recipe.isLooping), read("level", recipe.level);
    read("echo", recipe.echo), read("echoTime", recipe.echoTime);
    // Holds for a length from the text; that of a "wav" is set further down and isn't limited.
    recipe.length = std::clamp(recipe.length, 0.01f, 60.0f);
    if (auto* tones = read.Find("tones")) recipe.tones = ReadTones(*tones, name);
    // A song loops whatever "isLooping" says, so this has to come after reading it.
    if (auto* song = read.Find("song")) recipe.song = ReadSong(*song, name), recipe.isLooping = true;
    if (auto* samples = read.Find("wav")) {
        recipe.samples = FromBase64(samples->get<std::string>());
        // Decoded here for its length, and so that a bad file fails at loading; the recipe keeps
        // the undecoded bytes. 88200 values in two channels are 44100 frames, or 1 s.
        Samples wave = ReadWav(recipe.samples);
        recipe.length = float(wave.data.size()) / wave.channels / Audio::sampleRate;
    }
    read.Done();
    return sound;
}

// Null, for a member that isn't there, gives no responses.
std::vector<SoundResponse> ReadResponses(const Json* json, const std::string& place) {
    std::vector<SoundResponse> responses;
    if (json)
        for (auto& [parameter, points] : json->items()) responses.push_back({parameter, ReadPoints(points, place)});
    return responses;
}

SoundLayer ReadLayer(const Json& json, const SoundBank& bank, const std::string& place) {
    SoundLayer layer;
    Members read(json, place);
    std::string sound;
    read("sound", sound);
    auto* found = bank.sounds.Find(sound);
    if (!found) throw Error(place + ": unknown sound " + sound);
    // Shares the sound: layers and events that name the same one use the same samples.
    layer.sound = *found;
    read("volume", layer.volume), read("pitch", layer.pitch), read("fade", layer.fade);
    read("followsPitch", layer.followsPitch);
    layer.volumeBy = ReadResponses(read.Find("volumeBy"), place);
    layer.pitchBy = ReadResponses(read.Find("pitchBy"), place);
    if (auto* when = read.Find("when")) {  // { "parameter": [from, to] }
        // There is room for one range; of several, the last one counts. `at` throws when a bound
        // is missing, and SoundBank::Read turns that into an error with the bank's name.
        for (auto& [parameter, range] : when->items()) {
            layer.when = parameter;
            layer.from = range.at(0).get<float>(), layer.to = range.at(1).get<float>();
        }
    }
    read.Done();
    // ReadEvent divides by it.
    if (layer.pitch <= 0) throw Error(place + ": a pitch must be above 0");
    return layer;
}

// Needs the bank's name and its sounds to be there already.
std::shared_ptr<SoundEvent> ReadEvent(const std::string& path, const Json& json, const SoundBank& bank) {
    auto event = std::make_shared<SoundEvent>();
    event->path = path;
    event->bank = bank.name;
    Members read(json, path);
    if (auto* parameters = read.Find("parameters"))
        for (auto& [name, entry] : parameters->items()) {
            SoundParameter parameter;
            // The short form, a number alone, is the initial value; an object can also say what
            // the parameter follows and how.
            if (entry.is_number()) {
                parameter.initial = entry.get<float>();
            } else {
                Members part(entry, path + "." + name);
                part("initial", parameter.initial), part("follows", parameter.follows);
                part("isOfChange", parameter.isOfChange), part("seconds", parameter.seconds),
                    part("sway", parameter.sway);
                if (auto* points = part.Find("points")) parameter.curve = ReadPoints(*points, path + "." + name);
                part.Done();
            }
            event->parameters.Set(name, std::move(parameter));
        }
    if (auto* layers = read.Find("layers"))
        for (auto& layer : *layers) event->layers.push_back(ReadLayer(layer, bank, path));
    // As long as its longest layer, where pitch counts too: 2 s at pitch 0.5 last 4 s. It stands
    // before the read of "length", so that the text can overrule it.
    for (const SoundLayer& layer : event->layers)
        event->length = std::max(event->length, layer.sound->recipe.Length() / layer.pitch);
    read("length", event->length), read("volume", event->volume), read("fadeOut", event->fadeOut);
    read("isSpatial", event->isSpatial), read("near", event->near), read("far", event->far),
        read("atOnce", event->atOnce);
    read.Done();
    return event;
}

}  // namespace

std::shared_ptr<SoundBank> SoundBank::Read(const std::string& name, const std::string& text) {
    auto bank = std::make_shared<SoundBank>();
    // Set before anything is read, because events copy it.
    bank->name = name;
    try {
        // The last two arguments: throw on bad JSON, and allow comments in it.
        Json file = Json::parse(text, nullptr, true, true);
        Members read(file, "bank");
        if (auto* sounds = read.Find("sounds"))
            for (auto& [sound, entry] : sounds->items()) bank->sounds.Set(sound, ReadSound(sound, entry));
        if (auto* events = read.Find("events"))
            for (auto& [path, entry] : events->items()) bank->events.Set(path, ReadEvent(path, entry, *bank));
        read.Done();
    } catch (const Json::exception& e) {
        throw Error("sound bank " + name + ": " + e.what());
    } catch (const Error& e) {
        throw Error("sound bank " + name + ": " + e.text);
    }
    return bank;
}

// Walks through the chunks of the file, takes the format from "fmt " and returns at the first
// "data", converted to the engine's rate. Other chunks are skipped.
Samples ReadWav(const std::string& bytes) {
    auto number = [&](size_t at, int size) {
        uint32_t value = 0;
        // Lowest byte first. The cast to uint8_t keeps bytes above 127 from filling the upper bits
        // with ones.
        for (int i = 0; i < size; ++i) value |= uint32_t(uint8_t(bytes.at(at + i))) << (8 * i);
        return value;
    };
    if (bytes.size() < 12 || bytes.compare(0, 4, "RIFF") || bytes.compare(8, 4, "WAVE")) throw Error("no WAV file");
    Samples result;
    uint32_t fileRate = Audio::sampleRate;
    for (size_t at = 12; at + 8 <= bytes.size();) {
        // A chunk that claims more than the file holds is cut to what is there, so a shortened
        // file still plays.
        size_t size = std::min<size_t>(number(at + 4, 4), bytes.size() - at - 8);
        if (!bytes.compare(at, 4, "fmt ") && size >= 16) {
            result.channels = int(number(at + 10, 2));
            fileRate = number(at + 12, 4);
            // Offsets count from the chunk's start, with 8 bytes of name and size: format (1 is
            // plain PCM), channels, rate, and bits per sample at 22.
            if (number(at + 8, 2) != 1 || number(at + 22, 2) != 16 || result.channels < 1 || result.channels > 2 ||
                !fileRate)
                throw Error("a WAV file wants 16 bit in one or two channels");
        } else if (!bytes.compare(at, 4, "data")) {
            // Nearest samples do: our own files have the right rate.
            size_t frames = size / 2 / result.channels, wanted = size_t(double(frames) * Audio::sampleRate / fileRate);
            // 1000 frames at 22050 Hz become 2000, each one taken twice. Without frames `wanted`
            // is 0, and `frames - 1` is never reached.
            for (size_t i = 0; i < wanted; ++i)
                for (int c = 0; c < result.channels; ++c) {
                    size_t frame = std::min(frames - 1, size_t(double(i) * fileRate / Audio::sampleRate));
                    // The cast to int16_t brings the sign back: 0xFFFF is -1.
                    result.data.push_back(int16_t(number(at + 8 + (frame * result.channels + c) * 2, 2)));
                }
            return result;
        }
        // Chunks start at even places: one of 5 bytes takes 8 + 5 + 1 = 14.
        at += 8 + size + size % 2;
    }
    throw Error("a WAV file without samples");
}

}  // namespace engine
