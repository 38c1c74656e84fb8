#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Ref.h"

namespace engine {

class AnimationClip;
class SceneObject;

/// A clip bound to the objects and fields that it drives.
class ClipPose {
public:
    void Bind(SceneObject& root, std::shared_ptr<const AnimationClip> newClip);  ///< nothing when already bound so
    void Apply(float seconds);
    /// Calls the events after `from` up to `to`, both in seconds; false when one of them stopped `isStillWanted`.
    bool CallEvents(float from, float to, const std::function<bool()>& isStillWanted);

private:
    struct Binding {
        Ref<Object> target;
        const struct AnimationTrack* track = nullptr;
        void (*set)(Object& target, const float* values, const Binding& binding) = nullptr;
        const class FieldInfo* field = nullptr;
    };
    void BindTrack(SceneObject& root, const AnimationTrack& track);

    Ref<SceneObject> root;
    std::shared_ptr<const AnimationClip> clip;
    std::vector<Binding> bindings;
};

}  // namespace engine
