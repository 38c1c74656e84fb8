/*
 * Plays one clip at a time on the object that owns the component. Play picks a clip by name and
 * enters the player in the list of Animations, which then calls Advance once a frame to move the
 * time, pose the object and call the events passed on the way. Events run foreign code that may
 * stop this player or start another clip, so Play and Stop both count up `performance`, and
 * Advance compares it with the number it began with before it goes on.
 */
#include "engine/animation/AnimationPlayer.h"

#include "engine/animation/Animations.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"

namespace engine {

void AnimationPlayer::Describe(ClassDescription<AnimationPlayer>& about) {
    about.Field("clip", &AnimationPlayer::clip);
    about.Field("clips", &AnimationPlayer::clips);
    about.Field("isPlayedAutomatically", &AnimationPlayer::isPlayedAutomatically);
    about.ForScripts();
    about.Operation("Play", static_cast<bool (AnimationPlayer::*)()>(&AnimationPlayer::Play));
    about.Operation("Play", static_cast<bool (AnimationPlayer::*)(const std::string&)>(&AnimationPlayer::Play));
    about.Operation("Stop", &AnimationPlayer::Stop);
    about.Operation("Rewind", &AnimationPlayer::Rewind);
    about.Operation("AddEvent", &AnimationPlayer::AddEvent);
    about.Property("isPlaying", [](AnimationPlayer& player) { return player.IsPlaying(); });
}

bool AnimationPlayer::Play() { return clip && Play(clip->name); }

bool AnimationPlayer::Play(const std::string& clipName) {
    auto* found = Find(clipName);
    if (!found || !IsRunning()) return false;
    playing = *found;
    time = 0;
    isFresh = true;
    ++performance;
    // Adding a player that is already in the list changes nothing, so a clip may be started again
    // while one is playing.
    Animations::Add(*this);
    return true;
}

void AnimationPlayer::Stop() {
    // The player stays in the list for now; Animations drops it after its next pass, once
    // IsPlaying is false.
    playing = nullptr;
    ++performance;
}

void AnimationPlayer::Rewind() {
    time = 0;
    isFresh = true;
}

bool AnimationPlayer::Pose(const std::string& clipName, float atSeconds) {
    auto* found = Find(clipName);
    if (!found) return false;
    // A pose of its own leaves the bindings and the time of a clip that is playing untouched.
    ClipPose moment;
    moment.Bind(Owner(), *found);
    moment.Apply(atSeconds);
    return true;
}

std::shared_ptr<const AnimationClip> AnimationPlayer::Clip(const std::string& clipName) const {
    auto* found = const_cast<AnimationPlayer*>(this)->Find(clipName);
    return found ? *found : nullptr;
}

void AnimationPlayer::AddClip(std::shared_ptr<AnimationClip> added) {
    if (!added) return;
    // Only the slot changes: a performance of the old clip holds its own pointer and plays on to
    // its end.
    if (auto* known = Find(added->name)) *known = std::move(added);
    else clips.push_back(std::move(added));
}

void AnimationPlayer::AddEvent(const std::string& clipName, float atSeconds, const std::string& operation,
                               const std::string& argument) {
    auto* found = Find(clipName);
    if (!found) return;
    // The clip may be shared with other players, so the event goes into a copy.
    auto changed = std::make_shared<AnimationClip>(**found);
    changed->AddEvent({atSeconds, operation, argument});
    // Must come before the slot is overwritten. The running performance takes over the copy, keeps
    // its time, and calls the new event if that still lies ahead.
    if (playing == *found) playing = changed;
    *found = std::move(changed);
}

void AnimationPlayer::OnStart() {
    // A clip that was started before OnStart is not replaced by the default one.
    if (isPlayedAutomatically && !playing) Play();
}

void AnimationPlayer::OnDisabled() { Stop(); }

// Returns the slot and not the clip, so that callers can put another clip there. Adding to `clips`
// may move the slots.
std::shared_ptr<AnimationClip>* AnimationPlayer::Find(const std::string& clipName) {
    if (clip && clip->name == clipName) return &clip;
    for (auto& entry : clips)
        if (entry && entry->name == clipName) return &entry;
    return nullptr;
}

void AnimationPlayer::Advance(float seconds) {
    if (!playing) return;
    int current = performance;
    auto isWanted = [&] { return IsAlive() && performance == current; };
    float length = playing->length, before = std::exchange(isFresh, false) ? ClipPose::beforeStart : time;
    pose.Bind(Owner(), playing);
    time += seconds * speed;
    if (time >= length && playing->isLooping && length > 0) {
        // With a length of 0.5, going from 0.45 to 0.55 first calls the events after 0.45 up to
        // 0.5, then wraps the time to 0.05 and below calls those from the start up to 0.05.
        pose.CallEvents(before, length, isWanted);
        if (!isWanted()) return;
        time = std::fmod(time, length);
        before = ClipPose::beforeStart;
    }
    bool isOver = time >= length;
    time = std::clamp(time, 0.0f, length);
    pose.Apply(time);
    pose.CallEvents(before, time, isWanted);
    // An event at the very end may have started the next clip, which must not be stopped here.
    if (isOver && isWanted()) Stop();
}

}  // namespace engine
