#pragma once

#include <array>
#include <string>

#include "game/core/Game.h"

namespace engine {
class Animator;
}

/// Lets a rider's model make a gesture now and then.
class RoleAniCtrl final : public Component {
public:
    static void Describe(ClassDescription<RoleAniCtrl>& about);

    void Init();       ///< finds the model's animator
    void ChangeAni();  ///< one of the gestures, drawn by lot
    static int GetRandomClip(int length);

    Ref<Animator> animator;
    int randomClipIdx = 0;                                              ///< the last one made
    std::array<std::string, 2> idleAnis{"StandShow01", "StandShow02"};  ///< switches of the animator

private:
    Routine Trigger(std::string parameter);
};

/// The top of the riders' view; its script does all the work.
class RoleInfoTopView final : public Component {
public:
    static void Describe(ClassDescription<RoleInfoTopView>& about);
    Ref<SceneObject> backBtn;
};
