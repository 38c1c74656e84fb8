/*
 * Plays a random idle gesture on a rider's model. Init has to find the animator first; until then
 * ChangeAni does nothing. ChangeAni then draws an index and starts a routine that switches one
 * animator parameter on and off again.
 */
#include "game/garage/RoleAniCtrl.h"

#include "engine/animation/Animator.h"
#include "engine/base/Random.h"
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"

void RoleAniCtrl::Describe(ClassDescription<RoleAniCtrl>& about) {
    about.ForScripts();
    about.State("animator", &RoleAniCtrl::animator);
    about.State("randomClipIdx", &RoleAniCtrl::randomClipIdx);
    about.State("idleAnis", &RoleAniCtrl::idleAnis);
    about.Operation("Init", &RoleAniCtrl::Init);
    about.Operation("ChangeAni", &RoleAniCtrl::ChangeAni);
    about.StaticOperation("GetRandomClip", &RoleAniCtrl::GetRandomClip);
}

void RoleInfoTopView::Describe(ClassDescription<RoleInfoTopView>& about) {
    about.ForScripts();
    about.Field("backBtn", &RoleInfoTopView::backBtn);
}

void RoleAniCtrl::Init() { animator = Owner().GetComponentInTree<Animator>(); }

void RoleAniCtrl::ChangeAni() {
    if (!animator) return;
    randomClipIdx = GetRandomClip(int(idleAnis.size()));
    StartRoutine(Trigger(idleAnis[randomClipIdx]));
}

// The result is used as an index into idleAnis, so it must stay below length.
int RoleAniCtrl::GetRandomClip(int length) { return Random::Shared().Range(0, length); }

/// On for one frame, which is enough for the animator to leave its idle state.
Routine RoleAniCtrl::Trigger(std::string parameter) {
    animator->SetBool(parameter, true);
    co_await EndOfFrame();
    // Tested again, because the animator may have gone during the wait.
    if (animator) animator->SetBool(parameter, false);
}
