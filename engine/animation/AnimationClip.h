// A recorded movement: curves that drive an object and what lies below it, and calls at fixed times.
//
//     { "length": 0.5, "isLooping": false,
//       "tracks": [ { "object": "Icon", "drives": "scale", "keys": [[0, 0, 0, 0], [0.3, 1.2, 1.2, 1.2], [0.5, 1, 1, 1]]
//       },
//                   { "drives": "Image.color", "shape": "linear", "keys": [[0, 1, 1, 1, 0], [0.5, 1, 1, 1, 1]] } ],
//       "events": [ { "time": 0.5, "call": "OnShown", "argument": "icon" } ] }
//
// A track drives "position", "rotation" (Euler angles), "scale", "anchoredPosition", "active", "alpha", or a field of a
// component by name ("Type.field"). Each key is its time and the values. Shapes: "smooth" (else), "linear", "step".
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/base/Curve.h"

namespace engine {

template <class>
class ClassDescription;

struct AnimationEvent {
    float time = 0;         ///< s
    std::string operation;  ///< called on every component of the animated object that has it
    std::string argument;   ///< passed on unless empty
};

struct AnimationTrack {
    std::string object;  ///< path below the animated object, "" for itself
    std::string drives;
    std::vector<Curve> curves;  ///< one per number
};

class AnimationClip final : public Asset {
public:
    static void Describe(ClassDescription<AnimationClip>& about);
    static std::shared_ptr<AnimationClip> Read(const std::string& name, const std::string& text);  ///< throws

    float length = 0;  ///< s
    bool isLooping = false;
    std::vector<AnimationTrack> tracks;
    std::vector<AnimationEvent> events;  ///< by time

    /// Takes the place of an event with the same time and operation.
    void AddEvent(AnimationEvent event);
};

}  // namespace engine
