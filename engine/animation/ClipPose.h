#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Ref.h"

namespace engine {

class AnimationClip;
class FieldInfo;
class SceneObject;
struct AnimationTrack;

/// A clip bound to the objects and fields that it drives.
class ClipPose {
public:
    /// Nothing changes when it is bound so already.
    void Bind(SceneObject& newRoot, std::shared_ptr<const AnimationClip> newClip);
    void Apply(float seconds) const;
    /// Calls the events later than `after` and not later than `until`, as long as `isWanted` says so.
    void CallEvents(float after, float until, const std::function<bool()>& isWanted) const;

    static constexpr float beforeStart = -1;  ///< as `after`: includes the events at time 0

private:
    struct Binding {
        const AnimationTrack* track;
        Ref<Object> target;
        void (*set)(Object& target, const Binding& binding, float seconds);
        const FieldInfo* field = nullptr;
    };
    void BindTrack(const AnimationTrack& track);
    void BindField(const AnimationTrack& track, SceneObject& object);

    Ref<SceneObject> root;
    std::shared_ptr<const AnimationClip> clip;
    std::vector<Binding> bindings;
};

}  // namespace engine
