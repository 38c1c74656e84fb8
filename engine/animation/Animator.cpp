/*
 * Runs a state machine on each layer, where a state plays a clip and transitions lead on to other
 * states. OnEnabled puts each layer into its first state and joins the list of Animations, which
 * calls Advance once a frame. AdvanceLayer first looks for a transition to take, then moves the
 * time, poses the object and calls events. Every change of state goes through Enter, whose
 * `performance` count tells a running AdvanceLayer that an event has moved the layer on.
 */
#include "engine/animation/Animator.h"

#include "engine/animation/Animations.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"

namespace engine {

void AnimatorTransition::Describe(ClassDescription<AnimatorTransition>& about) {
    about.Field("to", &AnimatorTransition::to);
    about.Field("when", &AnimatorTransition::when);
    about.Field("isWanted", &AnimatorTransition::isWanted);
    about.Field("atEnd", &AnimatorTransition::atEnd);
}

void AnimatorState::Describe(ClassDescription<AnimatorState>& about) {
    about.Field("name", &AnimatorState::name);
    about.Field("clip", &AnimatorState::clip);
    about.Field("speed", &AnimatorState::speed);
    about.Field("layer", &AnimatorState::layer);
    about.Field("transitions", &AnimatorState::transitions);
}

void Animator::Describe(ClassDescription<Animator>& about) {
    about.Field("states", &Animator::states);
    about.Property("speed", &Animator::Speed, &Animator::SetSpeed);
    about.ForScripts();
    about.Operation("Play", &Animator::Play);
    about.Operation("Play", [](Animator& animator, const std::string& state) { animator.Play(state); });
    about.Operation("SetBool", &Animator::SetBool);
    about.Operation("GetBool", &Animator::Bool);
}

void Animator::Play(const std::string& state, int layer, float normalizedTime) {
    if (!IsRunning()) return;
    int found = FindState(state, layer);
    if (found < 0) {
        Log::Warning(Owner().Name() + ": its animator has no state " + state);
        return;
    }
    float length = states[found].clip ? states[found].clip->length : 0;
    // Half of a 2 s clip enters at 1 s. Events up to that moment are then not called, since Enter
    // marks a state as fresh only when it begins at 0.
    Enter(layer, found, normalizedTime * length);
}

void Animator::Restart(int layer, float normalizedTime) {
    std::string current = CurrentState(layer);
    if (!current.empty()) Play(current, layer, normalizedTime);
}

std::string Animator::CurrentState(int layer) const {
    if (layer < 0 || size_t(layer) >= layers.size() || layers[layer].state < 0) return {};
    return states[layers[layer].state].name;
}

float Animator::NormalizedTime(int layer) const {
    if (CurrentState(layer).empty()) return 0;
    auto& clip = states[layers[layer].state].clip;
    // The layer's time is not wrapped: 1.25 s into a clip of 0.5 s gives 2.5, two rounds and half
    // of the third.
    return clip && clip->length > 0 ? layers[layer].time / clip->length : 0;
}

bool Animator::Bool(const std::string& parameter) const {
    auto* value = bools.Find(parameter);
    // A parameter that was never set counts as false, so a transition that wants false can be
    // taken at once.
    return value && *value;
}
void Animator::SetBool(const std::string& parameter, bool value) { bools.Set(parameter, value); }

void Animator::AddEvent(const std::string& state, float atSeconds, const std::string& operation,
                        const std::string& argument) {
    for (AnimatorState& entry : states) {
        // The name must match exactly here; a path such as "Base Layer.Show" is not shortened.
        // States of that name on every layer get the event, each in its own copy of the clip.
        if (entry.name != state || !entry.clip) continue;
        auto changed = std::make_shared<AnimationClip>(*entry.clip);
        changed->AddEvent({atSeconds, operation, argument});
        entry.clip = std::move(changed);
    }
}

void Animator::OnEnabled() {
    int count = 0;
    // States on layers 0 and 2 make three layers; layer 1 has nothing to enter, and AdvanceLayer
    // passes over a layer whose state is -1.
    for (const AnimatorState& state : states) count = std::max(count, state.layer + 1);
    layers.resize(count);
    for (int layer = 0; layer < count; ++layer)
        for (size_t i = 0; i < states.size(); ++i)
            if (states[i].layer == layer) {
                // Switching the component on again also starts from the first state, while the
                // bool parameters keep their values.
                Enter(layer, int(i), 0);
                break;
            }
    Animations::Add(*this);
}

void Animator::Enter(size_t layer, int state, float time) {
    layers[layer].state = state;
    layers[layer].time = time;
    layers[layer].isFresh = time <= 0;
    ++layers[layer].performance;
}

int Animator::FindState(const std::string& name, int layer) const {
    // "Base Layer.Show" is looked up as "Show". Without a dot, rfind gives npos, and adding 1
    // wraps to 0, which leaves the whole name. The full name is compared too, for states with a
    // dot in their own name.
    std::string_view last = std::string_view(name).substr(name.rfind('.') + 1);
    for (size_t i = 0; i < states.size(); ++i)
        if (states[i].layer == layer && (states[i].name == name || states[i].name == last)) return int(i);
    return -1;
}

void Animator::Advance(float seconds) {
    // An event on one layer may switch the animator off, so the remaining layers are checked again
    // before they move.
    for (size_t layer = 0; layer < layers.size() && IsRunning(); ++layer) AdvanceLayer(layer, seconds * speed);
}

void Animator::AdvanceLayer(size_t layer, float seconds) {
    if (layers[layer].state < 0) return;
    for (const AnimatorTransition& transition : states[layers[layer].state].transitions) {
        if (!transition.when.empty() && Bool(transition.when) != transition.isWanted) continue;
        // A state without a clip has no end to wait for. With one, the end is noticed a frame
        // later, because the time moves only further down: the last pose and its events come
        // before the change.
        if (transition.atEnd && NormalizedTime(int(layer)) < 1 && states[layers[layer].state].clip) continue;
        int next = FindState(transition.to, int(layer));
        if (next >= 0) Enter(layer, next, 0);
        break;
    }

    // Events may play other states, or switch this object off.
    Layer& at = layers[layer];
    const AnimatorState& state = states[at.state];
    if (!state.clip) return;
    int current = at.performance;
    auto isWanted = [&] { return IsRunning() && layers[layer].performance == current; };
    float length = state.clip->length, before = std::exchange(at.isFresh, false) ? ClipPose::beforeStart : at.time;
    bool isLooping = state.clip->isLooping && length > 0;
    at.pose.Bind(Owner(), state.clip);
    at.time += seconds * state.speed;
    // Without looping the pose holds at the end while `at.time` runs on, which lets NormalizedTime
    // pass 1. From then on `before` lies beyond `shown`, so no event is called twice.
    float shown = isLooping ? std::fmod(at.time, length) : std::min(at.time, length);
    at.pose.Apply(shown);
    if (isLooping && before > 0) before = std::fmod(before, length);
    // A smaller position than before means that a new round has begun. With a length of 0.5, going
    // from 0.45 to 0.55 shows 0.05: the events after 0.45 up to the end are called first, then
    // those from the start to 0.05.
    if (isLooping && shown < before) {
        at.pose.CallEvents(before, length, isWanted);
        before = ClipPose::beforeStart;
        if (!isWanted()) return;
    }
    at.pose.CallEvents(before, shown, isWanted);
}

}  // namespace engine
