/*
 * Keeps the loaded sound banks and the list of playing voices, and moves the voices on with each
 * Advance. An event is looked up by path in the banks, and a voice for it enters the list through
 * Add, which limits how many of one event sound together. Advance tells the output where the
 * listener is, lets the voices proceed and drops those that have ended. During a capture it also
 * mixes the sound itself and collects it until EndCapture.
 */
#include "engine/audio/Audio.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "engine/audio/SoundOutput.h"
#include "engine/audio/SoundVoice.h"
#include "engine/render/Camera.h"
#include "engine/scene/Time.h"
#include "engine/scene/Transform.h"

namespace engine {

namespace {

OrderedMap<std::string, std::shared_ptr<SoundBank>> banks;
OrderedMap<std::string, bool> missing;  ///< events already complained about
std::vector<std::shared_ptr<SoundVoice>> playing;
Ref<Transform> listener;
Vector3 lastListenerPosition;
// `hasTriedDevice` keeps LoadBank from trying the device again with each bank after one attempt.
bool isSilent = true, isShuttingDown = false, isCapturing = false, hasTriedDevice = false;
std::vector<float> captured;
// The part of a sample left over from the last frame of a capture.
double samplesDue = 0;

// Banks are searched in order, so the first that has the path wins.
std::shared_ptr<SoundEvent> FindEvent(const std::string& path) {
    for (auto& [name, bank] : banks)
        if (auto* event = bank->events.Find(path)) return *event;
    return nullptr;
}

/// A listener of its own, else the main camera.
Ref<Transform> Ears() {
    if (listener) return listener;
    Ref<Camera> camera = Camera::Main();
    return camera ? &camera->Place() : nullptr;
}

void HearFrom(float seconds) {
    Vector3 position = lastListenerPosition, velocity;
    Quaternion rotation;
    if (Ref<Transform> ears = Ears()) {
        position = ears->Position();
        rotation = ears->Rotation();
        // A frame without duration keeps the velocity at zero instead of dividing by zero.
        if (seconds > 0) velocity = (position - lastListenerPosition) / seconds;
        // A move of 5 in 0.02 seconds would be a speed of 250, so it counts as a jump and gives no
        // velocity.
        if (velocity.Length() > 150) velocity = {};  // another camera, or a cut
    }
    lastListenerPosition = position;
    SoundOutput::SetListener(position, rotation, velocity);
}

}  // namespace

bool Audio::LoadBank(const std::string& name, const std::string& bytes, bool withSamples) {
    std::shared_ptr<SoundBank> bank;
    try {
        bank = SoundBank::Read(name, bytes);
    } catch (const Error& e) {
        Log::Error(e.text);
        return false;
    }
    // The old bank of this name goes only after the new one was read, so damaged bytes leave it in
    // place.
    UnloadBank(name);
    banks.Set(name, bank);
    // The new bank may bring events that were missing, and those still missing may be warned about
    // again.
    missing.Clear();
    if (!isSilent && !hasTriedDevice) {
        hasTriedDevice = true;
        SoundOutput::OpenDevice();
    }
    if (withSamples) PrepareBank(name);
    return true;
}

void Audio::PrepareBank(const std::string& name) {
    auto bank = banks.Find(name);
    if (!bank || isCapturing) return;
    for (auto& [sound, entry] : (*bank)->sounds) SoundOutput::MakeReady(entry);
}

void Audio::UnloadBank(const std::string& name) {
    if (!banks.Remove(name)) return;
    // The voices stay in the list here; Advance removes them once they no longer play.
    for (auto& voice : playing) {
        if (voice->Event().bank != name) continue;
        voice->Stop();
        voice->isReleased = true;
    }
}

bool Audio::HasBank(const std::string& name) { return banks.Contains(name); }
bool Audio::IsShuttingDown() { return isShuttingDown; }

bool Audio::HasEvent(const std::string& path) { return FindEvent(path) != nullptr; }

SoundInstance Audio::Create(const std::string& path) {
    if (auto event = FindEvent(path)) return SoundInstance(std::make_shared<SoundVoice>(event));
    if (missing.Add(path, true)) Log::Warning("no loaded sound bank has " + path);
    // The caller gets an empty instance and may use it like any other, as PlayOnce does.
    return {};
}

void Audio::PlayOnce(const std::string& path, float volume) {
    SoundInstance instance = Create(path);
    instance.SetVolume(volume);
    instance.Start();
    // Nobody holds the sound after this, so Advance fades it out if it is endless.
    instance.Release();
}

void Audio::PlayOnceAt(const std::string& path, Vector3 position, float volume) {
    SoundInstance instance = Create(path);
    // Set before the start, so that the sound doesn't begin in another place.
    instance.SetPosition(position);
    instance.SetVolume(volume);
    instance.Start();
    instance.Release();
}

void Audio::SetListener(const Transform* newListener) { listener = newListener; }
bool Audio::HasListener() { return bool(Ears()); }

void Audio::BeginCapture() {
    // The voices fall silent before the output beneath them is exchanged.
    for (auto& voice : playing) voice->Silence();
    SoundOutput::OpenBuffer();
    captured.clear();
    samplesDue = 0;
    isCapturing = true;
}

std::vector<float> Audio::EndCapture() {
    for (auto& voice : playing) voice->Silence();
    SoundOutput::Close();
    isCapturing = false;
    if (!isSilent) SoundOutput::OpenDevice();
    // Hands the samples over and leaves the buffer empty.
    return std::exchange(captured, {});
}

// Opens no device yet; the first bank that loads does so, unless `silent` is set.
void Audio::Start(bool silent) {
    isSilent = silent;
    isShuttingDown = hasTriedDevice = false;
}

void Audio::Add(const std::shared_ptr<SoundVoice>& voice) {
    const SoundEvent& event = voice->Event();
    if (std::find(playing.begin(), playing.end(), voice) != playing.end()) return;
    auto isSame = [&](const std::shared_ptr<SoundVoice>& other) {
        return &other->Event() == &event && other->IsPlaying();
    };
    // New voices go to the end, so the first match is the oldest. With a limit of 3 and three
    // playing, that one stops and the new voice takes its place.
    if (std::count_if(playing.begin(), playing.end(), isSame) >= event.atOnce)
        (*std::find_if(playing.begin(), playing.end(), isSame))->Stop();
    playing.push_back(voice);
}

void Audio::Advance() {
    float seconds = Time::UnscaledFrameTime();
    if (SoundOutput::IsOpen()) {
        SoundOutput::BeginFrame();
        HearFrom(seconds);
    }
    for (auto& voice : playing) voice->Advance(seconds);
    // A released loop can't be stopped by anyone any more.
    for (auto& voice : playing)
        if (voice->isReleased && voice->IsEndless()) voice->FadeOut();
    std::erase_if(playing, [](const std::shared_ptr<SoundVoice>& voice) { return !voice->IsPlaying(); });
    if (!isCapturing) return;
    // If 800.5 samples are due, 800 are asked for and 0.5 waits for the next frame, so that
    // rounding doesn't add up over a long capture.
    samplesDue += double(seconds) * sampleRate;
    auto mixed = SoundOutput::Mix(size_t(samplesDue));
    // The mix holds two values per sample, hence the half; what was really delivered is taken off.
    samplesDue -= double(mixed.size() / 2);
    captured.insert(captured.end(), mixed.begin(), mixed.end());
}

void Audio::Stop() {
    // Raised first, so that IsShuttingDown already answers true while the voices are being let go.
    // It stays so until Start.
    isShuttingDown = true;
    playing.clear();
    SoundOutput::Close();
    banks.Clear();
    missing.Clear();
    captured.clear();
    isCapturing = false;
    listener = nullptr;
}

}  // namespace engine
