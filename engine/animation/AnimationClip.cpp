/*
 * Turns the JSON text of a clip into curves and timed events. Read parses the text, has ReadCurves
 * split each track into one curve per number, and adds the events one by one through AddEvent,
 * which keeps them sorted by time. Whatever goes wrong on the way leaves Read as an Error that
 * names the clip, so callers get either a whole clip or none.
 */
#include "engine/animation/AnimationClip.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"

namespace engine {

namespace {

using Json = nlohmann::json;

/// Keys are [time, value, value, ...], the same number of values in each.
std::vector<Curve> ReadCurves(const Json& keys, const std::string& shape) {
    if (!keys.is_array() || keys.empty() || !keys[0].is_array() || keys[0].size() < 2)
        throw Error("a track wants keys: [[time, value, ...], ...]");
    std::vector<Curve> curves;
    // Keys hold a moment per row, curves a number per column: [[0, 5, 7], [1, 6, 8]] becomes the
    // curves (0, 5), (1, 6) and (0, 7), (1, 8).
    for (size_t value = 1; value < keys[0].size(); ++value) {
        std::vector<CurveKey> points;
        for (const Json& key : keys) {
            if (key.size() != keys[0].size()) throw Error("all keys of a track want the same number of values");
            points.push_back({key[0].get<float>(), key[value].get<float>()});
        }
        if (shape == "smooth") curves.push_back(Curve::Smooth(points));
        else if (shape == "linear") curves.push_back(Curve::Lines(points));
        else if (shape == "step") curves.push_back(Curve::Steps(points));
        else throw Error("unknown shape " + shape);
    }
    return curves;
}

}  // namespace

void AnimationClip::Describe(ClassDescription<AnimationClip>& about) {
    about.ForScripts();
    about.State("name", &AnimationClip::name);
    about.State("length", &AnimationClip::length);
    about.State("isLooping", &AnimationClip::isLooping);
}

std::shared_ptr<AnimationClip> AnimationClip::Read(const std::string& name, const std::string& text) {
    auto clip = std::make_shared<AnimationClip>();
    clip->name = name;
    try {
        // The last two arguments make bad text throw and let the file contain comments.
        Json file = Json::parse(text, nullptr, true, true);
        clip->isLooping = file.value("isLooping", false);
        for (const Json& entry : file.value("tracks", Json::array())) {
            AnimationTrack track{entry.value("object", ""), entry.at("drives").get<std::string>(),
                                 ReadCurves(entry.at("keys"), entry.value("shape", "smooth"))};
            for (const Curve& curve : track.curves) clip->length = std::max(clip->length, curve.Length());
            clip->tracks.push_back(std::move(track));
        }
        // A length in the file wins over the longest curve, even when it is shorter; without one,
        // the longest curve decides.
        clip->length = file.value("length", clip->length);
        for (const Json& entry : file.value("events", Json::array()))
            clip->AddEvent(
                {entry.value("time", 0.0f), entry.at("call").get<std::string>(), entry.value("argument", "")});
    } catch (const Json::exception& e) {
        throw Error("animation clip " + name + ": " + e.what());
    } catch (const Error& e) {
        throw Error("animation clip " + name + ": " + e.text);
    }
    return clip;
}

void AnimationClip::AddEvent(AnimationEvent event) {
    for (AnimationEvent& known : events) {
        // Times are compared exactly, so only the argument of the known event can change here and
        // the order by time stays intact.
        if (known.time != event.time || known.operation != event.operation) continue;
        known = std::move(event);
        return;
    }
    // Searching for the first later event puts a new one behind those of the same time, so they
    // are called in the order they were added.
    auto at = std::upper_bound(events.begin(), events.end(), event.time,
                               [](float time, const AnimationEvent& other) { return time < other.time; });
    events.insert(at, std::move(event));
}

}  // namespace engine
