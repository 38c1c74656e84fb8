// A bank: events by path, and the sounds that they are made of. README.md describes its text.
#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "engine/audio/SoundRecipe.h"
#include "engine/base/Curve.h"
#include "engine/base/OrderedMap.h"

namespace engine {

/// A sound that is made into samples when first needed.
struct Sound {
    SoundRecipe recipe;
    Samples samples;  ///< to be read once `isReady`
    std::atomic<bool> isReady{false};
    bool isAsked = false;  ///< main thread: the worker has it, or had it
    unsigned buffer = 0;   ///< in the device, 0 for none yet
};

/// How a parameter bends a value: `curve` read at the parameter's value.
struct SoundResponse {
    std::string parameter;
    Curve curve;
};

/// A parameter of an event. "pitch" is always there, the instance's own.
struct SoundParameter {
    float initial = 0;
    std::string follows;      ///< computed from another one, through `curve`
    bool isOfChange = false;  ///< from how fast the other one grows, per second
    Curve curve;
    float seconds = 0;  ///< how long it takes to get there
    float sway = 0;     ///< share by which it never quite holds still
};

struct SoundLayer {
    std::shared_ptr<Sound> sound;
    float volume = 1, pitch = 1;
    bool followsPitch = true;  ///< off: only `pitchBy` tunes it
    std::vector<SoundResponse> volumeBy, pitchBy;
    std::string when;  ///< heard only while this parameter lies in from .. to
    float from = 0, to = 0;
    float fade = 0.05f;  ///< s, at entering and leaving that range
};

struct SoundEvent {
    std::string path, bank;
    std::vector<SoundLayer> layers;
    OrderedMap<std::string, SoundParameter> parameters;
    float length = 0;  ///< s
    float volume = 1;
    float fadeOut = 0.15f;  ///< s
    bool isSpatial = false;
    float near = 6, far = 150;  ///< m: full volume up to near, no further fall beyond far
    int atOnce = 16;            ///< of more, the oldest one ends
};

struct SoundBank {
    std::string name;
    OrderedMap<std::string, std::shared_ptr<Sound>> sounds;
    OrderedMap<std::string, std::shared_ptr<SoundEvent>> events;

    static std::shared_ptr<SoundBank> Read(const std::string& name, const std::string& text);  ///< throws
};

}  // namespace engine
