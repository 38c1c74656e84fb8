/*
 * Keeps the lists of players and animators at work and advances them once a frame, animators
 * first. Components enter through Add and are dropped after the pass in which they are found gone
 * or finished. The lists hold Refs, each checked before use, so a component may vanish while it is
 * listed.
 */
#include "engine/animation/Animations.h"

#include <algorithm>

#include "engine/animation/AnimationPlayer.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Time.h"

namespace engine {

namespace {

std::vector<Ref<AnimationPlayer>> players;
std::vector<Ref<Animator>> animators;

template <class T>
void AddOnce(std::vector<Ref<T>>& list, T& component) {
    if (std::find(list.begin(), list.end(), Ref<T>(&component)) == list.end()) list.push_back(&component);
}

/// Those that an event adds wait for the next frame.
template <class T, class Step>
void ForEachRunning(std::vector<Ref<T>>& list, Step step) {
    // Events may add to the list or clear it, so the loop goes by index, stops at the count it
    // began with and checks the current size too.
    for (size_t i = 0, count = list.size(); i < count && i < list.size(); ++i)
        if (T* component = list[i].Get(); component && component->IsRunning())
            Guarded("animation", [&] { step(*component); });
}

}  // namespace

void Animations::Advance() {
    float seconds = Time::FrameTime();
    ForEachRunning(animators, [&](Animator& animator) { animator.Advance(seconds); });
    // The count of players is taken after the animators are through, so a player that an
    // animator's event newly adds already moves in this frame.
    ForEachRunning(players, [&](AnimationPlayer& player) { player.Advance(seconds); });
    std::erase_if(animators, [](const Ref<Animator>& animator) { return !animator || !animator->IsRunning(); });
    std::erase_if(players, [](const Ref<AnimationPlayer>& player) { return !player || !player->IsPlaying(); });
}

void Animations::Stop() {
    players.clear();
    animators.clear();
}

void Animations::Add(AnimationPlayer& player) { AddOnce(players, player); }
void Animations::Add(Animator& animator) { AddOnce(animators, animator); }

}  // namespace engine
