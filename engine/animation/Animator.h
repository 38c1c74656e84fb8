// A machine of states, each playing a clip:
//
//     { "type": "Animator", "states": [
//         { "name": "Idle", "clip": "IdleClip", "transitions": [ { "to": "Show", "when": "isPlay" } ] },
//         { "name": "Show", "clip": "ShowClip", "transitions": [ { "to": "Idle", "atEnd": true } ] } ] }
//
// The first state of a layer is the one it begins with.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/animation/ClipPose.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Component.h"

namespace engine {

struct AnimatorTransition {
    static void Describe(ClassDescription<AnimatorTransition>& about);
    std::string to;
    std::string when;      ///< a bool parameter; "" for none
    bool isWanted = true;  ///< the value that `when` must have
    bool atEnd = false;    ///< only when the clip has been played once
};

struct AnimatorState {
    static void Describe(ClassDescription<AnimatorState>& about);
    std::string name;
    std::shared_ptr<AnimationClip> clip;  ///< none: stands still
    float speed = 1;
    int layer = 0;
    std::vector<AnimatorTransition> transitions;
};

class Animator final : public Component {
public:
    static void Describe(ClassDescription<Animator>& about);

    std::vector<AnimatorState> states;

    /// By name or full path ("Base Layer.Show"), from a share of its length on; does nothing while switched off. An
    /// unknown state gives a log line.
    void Play(const std::string& state, int layer = 0, float normalizedTime = 0);
    void Restart(int layer = 0, float normalizedTime = 0);  ///< the current state
    std::string CurrentState(int layer = 0) const;          ///< "" when the layer has none
    float NormalizedTime(int layer = 0) const;              ///< whole part: rounds played
    float Speed() const { return speed; }
    void SetSpeed(float newSpeed) { speed = newSpeed; }  ///< 0: frames are set by hand
    bool Bool(const std::string& parameter) const;
    void SetBool(const std::string& parameter, bool value);
    /// Calls an operation by name at this time of a state's clip, for this animator alone.
    void AddEvent(const std::string& state, float atSeconds, const std::string& operation,
                  const std::string& argument = {});

    void OnEnabled() override;

private:
    friend class Animations;
    struct Layer {
        int state = -1;
        float time = 0;
        int performance = 0;   ///< grows with each state entered
        bool isFresh = false;  ///< events at time 0 are still to be called
        ClipPose pose;
    };
    void Advance(float seconds);
    void AdvanceLayer(size_t layer, float seconds);
    void Enter(size_t layer, int state, float time);
    int FindState(const std::string& name, int layer) const;

    std::vector<Layer> layers;
    OrderedMap<std::string, bool> bools;
    float speed = 1;
};

}  // namespace engine
