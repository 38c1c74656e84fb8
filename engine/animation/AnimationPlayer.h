#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/animation/ClipPose.h"
#include "engine/scene/Component.h"

namespace engine {

/// Plays clips by name, one at a time. An event added here changes a copy of the clip that only this player has.
class AnimationPlayer final : public Component {
public:
    static void Describe(ClassDescription<AnimationPlayer>& about);

    std::shared_ptr<AnimationClip> clip;                ///< the default one
    std::vector<std::shared_ptr<AnimationClip>> clips;  ///< all others
    bool isPlayedAutomatically = true;                  ///< the default one, at the start

    bool Play();                             ///< the default clip, from its beginning
    bool Play(const std::string& clipName);  ///< false when there is no such clip
    void Stop();                             ///< stays as it is posed; no event of the rest is called
    void Rewind();
    bool IsPlaying() const { return playing != nullptr; }
    bool IsPlaying(const std::string& clipName) const { return playing && playing->name == clipName; }
    void SetSpeed(float newSpeed) { speed = newSpeed; }
    /// Shows one moment of a clip without playing it; calls no events.
    bool Pose(const std::string& clipName, float atSeconds);

    std::shared_ptr<const AnimationClip> Clip(const std::string& clipName) const;  ///< null when missing
    void AddClip(std::shared_ptr<AnimationClip> added);                            ///< replaces one of the same name
    /// Calls an operation by name at this time of each performance. Without a clip of that name nothing happens.
    void AddEvent(const std::string& clipName, float atSeconds, const std::string& operation,
                  const std::string& argument = {});

    void OnStart() override;
    void OnDisabled() override;

private:
    friend class Animations;
    std::shared_ptr<AnimationClip>* Find(const std::string& clipName);
    void Advance(float seconds);

    std::shared_ptr<AnimationClip> playing;
    ClipPose pose;
    float time = 0, speed = 1;
    bool isFresh = false;  ///< events at time 0 are still to be called
    int performance = 0;   ///< grows with each start, so that an event that starts the next clip ends this one
};

}  // namespace engine
