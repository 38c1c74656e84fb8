/*
 * Runs one sound event on a time line and turns its layers into device sources. Advance is the
 * step: it chooses the layers anew after a start, a jump or a parameter change, lets Sound update
 * parameters and sources if a device is open, then moves the clock and decides whether the voice
 * ends or goes round. The vectors layers and parameters run parallel to those of the event, so an
 * index means the same in both. A source id is swapped for 0 whenever it is released, so it is
 * never given back twice.
 */
#include "engine/audio/SoundVoice.h"

#include <algorithm>
#include <limits>

#include "engine/audio/Audio.h"
#include "engine/audio/SoundOutput.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// The sizes are read from event, not from given, which is empty after the move. This relies on
// event being declared before both vectors.
SoundVoice::SoundVoice(std::shared_ptr<const SoundEvent> given)
    : event(std::move(given)), layers(event->layers.size()), parameters(event->parameters.Count()) {
    size_t i = 0;
    for (auto& [name, parameter] : event->parameters) parameters[i++].value = parameter.initial;
    static int count = 0;
    // Steps of 0.618 spread neighbours well: the first voices get 0.618, 0.236 and 0.854. Other
    // events get 0 and begin their loops at the beginning.
    variety = event->isSpatial ? Repeat(float(++count % 1000) * 0.618f, 1) : 0;
}

void SoundVoice::Start() {
    // Must come first: resetting the layers would forget sources that are still taken.
    Silence();
    for (Layer& layer : layers) layer = {};
    position = 0;
    fadeLeft = -1;
    isPlaying = isChanged = isFresh = true;
    isPaused = false;
}

void SoundVoice::Stop() {
    isPlaying = false;
    Silence();
}

void SoundVoice::FadeOut() {
    // The clock of a paused voice stands still, so its fade would never end. A second call during
    // a fade doesn't lengthen it.
    if (isPaused) return Stop();
    if (isPlaying && fadeLeft < 0) fadeLeft = event->fadeOut;
}

// Goes by the layers last chosen; a new voice answers false until its first Advance.
bool SoundVoice::IsEndless() const { return end == std::numeric_limits<float>::infinity(); }

float SoundVoice::Parameter(const std::string& name) const { return Value(name); }

void SoundVoice::SetParameter(const std::string& name, float value) {
    size_t i = 0;
    for (auto& [known, about] : event->parameters) {
        float& present = parameters[i++].value;
        if (known != name) continue;
        // A parameter that follows another is computed in MoveParameters and can't be set by hand.
        if (!about.follows.empty() || present == value) return;
        present = value;
        for (const SoundLayer& layer : event->layers) isChanged |= !layer.when.empty();
        return;
    }
}

void SoundVoice::SetPosition(float seconds) {
    // Loops sound on: a jump in them would click, and they have no place that matters.
    float jump = std::max(seconds, 0.0f) - position;
    position += jump;
    for (size_t i = 0; i < layers.size(); ++i) {
        if (event->layers[i].sound->recipe.isLooping) {
            // Moving start along keeps the loop's own time: at position 10 with start 4, a jump to
            // 2 makes start -4, still 6 s in.
            layers[i].start += jump;
        } else {
            SoundOutput::Release(std::exchange(layers[i].source, 0));
            // Switched off so that ChooseLayers takes it in again at the new position.
            layers[i].isOn = false;
        }
    }
    isChanged = true;
}

/// What the parameters let sound, and when the last of it ends.
void SoundVoice::ChooseLayers() {
    isChanged = false;
    // If no layer is let in, end stays 0 and Advance stops the voice.
    end = 0;
    for (size_t i = 0; i < layers.size(); ++i) {
        const SoundLayer& about = event->layers[i];
        Layer& layer = layers[i];
        bool isWanted = true;
        if (!about.when.empty()) {
            float value = Value(about.when);
            isWanted = value >= about.from && value <= about.to;
        }
        if (isWanted && !layer.isOn) {
            // One that a parameter lets in later begins then, from its own beginning.
            layer.start = about.when.empty() || isFresh ? 0 : position;
            // A layer let in again while it fades out still has its old source, and it needs a new
            // one to start over.
            SoundOutput::Release(std::exchange(layer.source, 0));
            bool isJoined = variety > 0 && about.sound->recipe.isLooping;  // in the middle of its round: that clicks
            // A layer that begins with the voice has full volume at once, which keeps its attack;
            // others swell from 0.
            layer.fade = isJoined || (layer.start <= position && !isFresh) ? 0 : 1;
        }
        layer.isOn = isWanted;
        if (!isWanted) continue;
        const SoundRecipe& recipe = about.sound->recipe;
        // 3 s of samples at layer pitch 1.5 last 2 s, so a layer begun at 4 ends at 6.
        end = std::max(end, recipe.isLooping ? std::numeric_limits<float>::infinity()
                                             : layer.start + recipe.Length() / about.pitch);
    }
    isFresh = false;
}

void SoundVoice::Advance(float seconds) {
    if (!isPlaying || isPaused) return;
    // Read before ChooseLayers clears isFresh. With a first frame of 0.02 s, a sound of 1 s is
    // stopped at 1.02, not cut short.
    if (isFresh) late = seconds * pitch;
    if (isChanged) ChooseLayers();
    if (SoundOutput::IsOpen()) Sound(seconds);
    position += seconds * pitch;
    // The fade counts real seconds, whatever the pitch.
    if (fadeLeft >= 0 && (fadeLeft -= seconds) < 0) return Stop();
    if (position >= end + late) return Stop();
    // An endless event goes round its own length: at 8.01 of 8 it goes to 0.01, where loops sound
    // on and the other layers are taken in anew.
    if (event->length > 0 && position > event->length && IsEndless()) SetPosition(position - event->length);
}

void SoundVoice::Silence() {
    for (Layer& layer : layers) SoundOutput::Release(std::exchange(layer.source, 0));
}

float SoundVoice::Value(const std::string& name) const {
    // The voice's own pitch wins over a parameter of that name. Unknown names give 0.
    if (name == "pitch") return pitch;
    size_t i = 0;
    for (auto& [known, parameter] : event->parameters) {
        if (known == name) return parameters[i].value;
        ++i;
    }
    return 0;
}

void SoundVoice::MoveParameters(float seconds) {
    size_t i = 0;
    for (auto& [name, about] : event->parameters) {
        ParameterState& state = parameters[i++];
        if (about.follows.empty()) continue;
        // Parameters are computed in the event's order: one that follows an earlier one sees this
        // step's value, one that follows a later one sees the last step's.
        float source = Value(about.follows), input = source;
        bool isFirst = position <= 0;
        // Change per second: from 20 to 23 within 0.1 s gives 30. The first step has nothing to
        // compare with.
        if (about.isOfChange) input = seconds > 0 && !isFirst ? (source - state.last) / seconds : 0;
        state.last = source;
        float wanted = about.curve.Evaluate(input);
        // The mean of the two sines stays within -1 .. 1, so a sway of 0.1 keeps the factor
        // between 0.9 and 1.1.
        if (about.sway > 0) wanted *= 1 + about.sway * (std::sin(position * 4.7f) + std::sin(position * 11.3f)) / 2;
        if (isFirst || about.seconds <= 0) state.value = wanted;
        else state.value += (wanted - state.value) * Clamp01(seconds / about.seconds);
    }
}

float SoundVoice::Bend(const std::vector<SoundResponse>& responses) const {
    float factor = 1;
    for (const SoundResponse& response : responses) factor *= response.curve.Evaluate(Value(response.parameter));
    return factor;
}

void SoundVoice::Sound(float seconds) {
    MoveParameters(seconds);
    if (follows) place = follows->Place().Position();
    // On the first step lastPlace says nothing yet, so the speed is 0.
    Vector3 velocity = seconds > 0 && position > 0 ? (place - lastPlace) / seconds : Vector3{};
    if (velocity.Length() > 150) velocity = {};  // it was placed, not driven
    lastPlace = place;
    float whole = volume * event->volume;
    if (fadeLeft >= 0) whole *= event->fadeOut > 0 ? fadeLeft / event->fadeOut : 0;

    for (size_t i = 0; i < layers.size(); ++i) {
        const SoundLayer& about = event->layers[i];
        Layer& layer = layers[i];
        layer.fade = MoveTowards(layer.fade, layer.isOn, about.fade > 0 ? seconds / about.fade : 1);
        // A layer that is on waits for its start; one that was switched off is heard until its
        // fade reaches 0.
        bool isAudible = layer.isOn ? position >= layer.start : layer.fade > 0;
        if (!isAudible) {
            SoundOutput::Release(std::exchange(layer.source, 0));
            continue;
        }
        const SoundRecipe& recipe = about.sound->recipe;
        float loudness = whole * about.volume * layer.fade * Bend(about.volumeBy);
        if (loudness <= 0 && recipe.isLooping) {  // nobody misses it: let others have its place
            SoundOutput::Release(std::exchange(layer.source, 0));
            continue;
        }
        float playedFor = (position - layer.start) * about.pitch;
        if (!layer.source && layer.isOn) {
            // A sound whose time has passed unheard isn't begun any more.
            if (!recipe.isLooping && playedFor >= recipe.Length()) continue;
            SoundOutput::MakeReady(about.sound);
            // A song that is made too late still begins with its first bar.
            if (recipe.isLooping && !about.sound->isReady) layer.start = position;
            layer.source =
                SoundOutput::Play(about.sound, playedFor + (recipe.isLooping ? variety * recipe.Length() : 0));
        }
        // Not ready, or no source free: the next step tries again.
        if (!layer.source) continue;
        if (event->isSpatial && Audio::HasListener())
            SoundOutput::Place(layer.source, place, velocity, event->near, event->far);
        float tuning = about.pitch * Bend(about.pitchBy) * (about.followsPitch ? pitch : 1);
        SoundOutput::Set(layer.source, loudness, tuning * (1 + 0.012f * variety));
    }
}

}  // namespace engine
