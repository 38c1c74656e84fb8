/*
 * Plays samples through OpenAL from a fixed pool of sources. Play hands out a muted source, Set
 * gives it a volume and starts it, Release mutes it, and BeginFrame returns it to the pool. With a
 * real device a worker thread turns recipes into samples, and Play answers 0 until they are there;
 * with a loopback device MakeReady makes them on the spot. Both ways of opening run Close first,
 * which drops context, pool and buffers together.
 */
#include "engine/audio/SoundOutput.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <condition_variable>
#include <cstdlib>
#include <deque>
#include <filesystem>
#include <mutex>
#include <thread>

#include "engine/audio/Audio.h"
#include "engine/audio/SoundBank.h"
#include "engine/base/Log.h"

namespace engine {

namespace {

ALCdevice* device = nullptr;
ALCcontext* context = nullptr;
bool isBuffer = false;
// A source is either in freeSources, with the caller of Play, or in endingSources until the next
// BeginFrame. In two of these at once, it would be shared by two sounds.
std::vector<ALuint> freeSources, endingSources;
/// Samples that were handed to the device; those that nobody else holds any more are taken back.
std::vector<std::shared_ptr<Sound>> inDevice;

/// Turns recipes into samples beside the game.
class Worker {
public:
    // The thread starts with the first sound that is added, and after a Stop the next Add starts
    // it anew.
    void Add(std::shared_ptr<Sound> sound) {
        std::lock_guard lock(mutex);
        waiting.push_back(std::move(sound));
        if (!thread.joinable()) thread = std::thread([this] { Run(); });
        wake.notify_one();
    }
    void Stop() {
        {
            // This lock must be gone before the join below, since Run takes the mutex again before
            // it can end. A sound that is being made gets finished; the waiting ones lose isAsked,
            // so that MakeReady can ask for them again.
            std::lock_guard lock(mutex);
            isStopping = true;
            for (auto& sound : waiting) sound->isAsked = false;
            waiting.clear();
        }
        wake.notify_one();
        if (thread.joinable()) thread.join();
        thread = {};
        isStopping = false;
    }
    ~Worker() { Stop(); }

private:
    void Run() {
        std::unique_lock lock(mutex);
        while (!isStopping) {
            if (waiting.empty()) {
                // A wait can end without a cause, so the loop checks isStopping and the queue
                // again.
                wake.wait(lock);
                continue;
            }
            auto sound = std::move(waiting.front());
            waiting.pop_front();
            // Samples are made without the lock, or Add would block the game for as long as that
            // takes.
            lock.unlock();
            sound->samples = MakeSamples(sound->recipe);
            // Set after the samples are stored, because Play reads them once it sees isReady.
            sound->isReady = true;
            sound.reset();
            lock.lock();
        }
    }
    std::mutex mutex;
    std::condition_variable wake;
    std::deque<std::shared_ptr<Sound>> waiting;
    bool isStopping = false;
    std::thread thread;
} worker;

/// On a machine without any sound, the driver would print a page of complaints before it gives up.
bool MayHaveDevice() {
    auto exists = [](const std::string& path) {
        // With an error code, a path that can't be examined counts as missing instead of throwing.
        std::error_code ignored;
        return std::filesystem::exists(path, ignored);
    };
    const char* folder = std::getenv("XDG_RUNTIME_DIR");
    return std::getenv("ALSOFT_DRIVERS") || std::getenv("PULSE_SERVER") || exists("/dev/snd") ||
           (folder && (exists(std::string(folder) + "/pulse") || exists(std::string(folder) + "/pipewire-0")));
}

void Open(ALCdevice* opened, const ALCint* attributes) {
    device = opened;
    context = device ? alcCreateContext(device, attributes) : nullptr;
    // A null device ends here too, so each way of failing gives the same warning and the same
    // closed state.
    if (!context || !alcMakeContextCurrent(context)) {
        Log::Warning("there is no sound device: the game stays silent");
        SoundOutput::Close();
        return;
    }
    alDistanceModel(AL_INVERSE_DISTANCE_CLAMPED);
    alSpeedOfSound(343);
    freeSources.resize(128);
    for (ALuint& source : freeSources) alGenSources(1, &source);
}

}  // namespace

void SoundOutput::OpenDevice() {
    Close();
    Open(MayHaveDevice() ? alcOpenDevice(nullptr) : nullptr, nullptr);
}

void SoundOutput::OpenBuffer() {
    Close();
    const ALCint attributes[] = {ALC_FORMAT_CHANNELS_SOFT,
                                 ALC_STEREO_SOFT,
                                 ALC_FORMAT_TYPE_SOFT,
                                 ALC_FLOAT_SOFT,
                                 ALC_FREQUENCY,
                                 Audio::sampleRate,
                                 ALC_HRTF_SOFT,
                                 ALC_FALSE,
                                 0};
    auto open = LPALCLOOPBACKOPENDEVICESOFT(alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
    // Set between the two calls: Close above clears it, and a failing Open clears it again through
    // its own Close.
    isBuffer = true;
    Open(open ? open(nullptr) : nullptr, attributes);
}

void SoundOutput::Close() {
    // The buffer names die with the device. At 0, Play uploads the samples again to the next one.
    for (auto& sound : inDevice) sound->buffer = 0;
    inDevice.clear();
    freeSources.clear();
    endingSources.clear();
    // A context must not be current when it is destroyed, and it has to go before its device.
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);
    if (device) alcCloseDevice(device);
    context = nullptr, device = nullptr;
    isBuffer = false;
    worker.Stop();
}

bool SoundOutput::IsOpen() { return context != nullptr; }

void SoundOutput::MakeReady(const std::shared_ptr<Sound>& sound) {
    if (!context || sound->isReady) return;
    if (isBuffer) {  // a recording must not depend on how fast the machine is
        sound->samples = MakeSamples(sound->recipe);
        sound->isReady = true;
    } else if (!sound->isAsked) {
        sound->isAsked = true;
        worker.Add(sound);
    }
}

unsigned SoundOutput::Play(const std::shared_ptr<Sound>& wanted, float fromSeconds) {
    Sound& sound = *wanted;
    if (!context || !sound.isReady || sound.samples.data.empty() || freeSources.empty()) return 0;
    // Uploaded once per device; all sources that play this sound share the buffer.
    if (!sound.buffer) {
        alGenBuffers(1, &sound.buffer);
        alBufferData(sound.buffer, sound.samples.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
                     sound.samples.data.data(), ALsizei(sound.samples.data.size() * 2), Audio::sampleRate);
        inDevice.push_back(wanted);
    }
    ALuint source = freeSources.back();
    freeSources.pop_back();
    alSourcei(source, AL_BUFFER, ALint(sound.buffer));
    alSourcei(source, AL_LOOPING, sound.recipe.isLooping);
    // Relative to the listener and at the origin, it is heard centred and at full strength until
    // Place puts it into the world.
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    alSource3f(source, AL_POSITION, 0, 0, 0);
    alSource3f(source, AL_VELOCITY, 0, 0, 0);
    alSourcef(source, AL_GAIN, 0);
    float length = sound.recipe.Length();
    // A loop wraps: 7.5 s into a round of 2 s begins at 1.5 s. A sound that plays once is held at
    // its end instead.
    if (fromSeconds > 0.02f)
        alSourcef(source, AL_SEC_OFFSET,
                  sound.recipe.isLooping ? Repeat(fromSeconds, length) : std::min(fromSeconds, length));
    return source;
}

void SoundOutput::Set(unsigned source, float volume, float pitch) {
    alSourcef(source, AL_GAIN, std::clamp(volume, 0.0f, 1.0f));
    alSourcef(source, AL_PITCH, std::clamp(pitch, 0.01f, 8.0f));
    // A source that has played to its end is AL_STOPPED, not AL_INITIAL, so later calls don't
    // start it again.
    ALint state = 0;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    if (state == AL_INITIAL) alSourcePlay(source);  // only now, so that it begins at this volume
}

void SoundOutput::Place(unsigned source, Vector3 position, Vector3 velocity, float near, float far) {
    alSourcei(source, AL_SOURCE_RELATIVE, AL_FALSE);
    alSource3f(source, AL_POSITION, position.x, position.y, -position.z);  // OpenAL's space is right-handed
    alSource3f(source, AL_VELOCITY, velocity.x, velocity.y, -velocity.z);
    // With the clamped inverse model, the volume is full up to near and then near / distance: with
    // near 5, half at 10. Beyond far it falls no further.
    alSourcef(source, AL_REFERENCE_DISTANCE, near);
    alSourcef(source, AL_MAX_DISTANCE, far);
}

void SoundOutput::Release(unsigned source) {
    if (!context || !source) return;
    alSourcef(source, AL_GAIN, 0);  // fades within the next few samples; stopped outright it would click
    endingSources.push_back(source);
}

void SoundOutput::SetListener(Vector3 position, Quaternion rotation, Vector3 velocity) {
    if (!context) return;
    Vector3 forward = rotation * Vector3::Forward(), up = rotation * Vector3::Up();
    // OpenAL wants the forward vector first and then up, both with z mirrored like the positions.
    const ALfloat orientation[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
    alListener3f(AL_POSITION, position.x, position.y, -position.z);
    alListener3f(AL_VELOCITY, velocity.x, velocity.y, -velocity.z);
    alListenerfv(AL_ORIENTATION, orientation);
}

void SoundOutput::BeginFrame() {
    for (ALuint source : endingSources) {
        // Rewinding brings back AL_INITIAL, which Set waits for. The buffer is detached because
        // OpenAL refuses to delete one that a source still uses.
        alSourceRewind(source);
        alSourcei(source, AL_BUFFER, 0);
        freeSources.push_back(source);
    }
    if (endingSources.empty()) return;
    endingSources.clear();
    std::erase_if(inDevice, [](const std::shared_ptr<Sound>& sound) {
        // One count is inDevice's own. This is only looked at in frames that took a source back,
        // so an unused sound may stay a while longer.
        if (sound.use_count() > 1) return false;
        alDeleteBuffers(1, &sound->buffer);
        return true;
    });
}

// Gives two floats per frame, so 480 frames make 960. Without an open loopback device they are all
// zero.
std::vector<float> SoundOutput::Mix(size_t frames) {
    std::vector<float> mix(frames * 2);
    static auto render = LPALCRENDERSAMPLESSOFT(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
    if (context && isBuffer && frames) render(device, mix.data(), ALCsizei(frames));
    return mix;
}

}  // namespace engine
