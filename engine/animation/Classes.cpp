/*
 * Registers the animation types under the names by which files refer to them, as in "type":
 * "Animator"; RegisterEngineClasses calls it.
 */
#include "engine/EngineClasses.h"
#include "engine/animation/AnimationPlayer.h"
#include "engine/animation/Animator.h"
#include "engine/classes/Describe.h"

namespace engine {

void RegisterAnimationClasses() {
    RegisterClass<AnimationClip>("AnimationClip");
    RegisterClass<AnimatorTransition>("AnimatorTransition");
    RegisterClass<AnimatorState>("AnimatorState");
    RegisterClass<AnimationPlayer>("AnimationPlayer");
    RegisterClass<Animator>("Animator");
}

}  // namespace engine
