/*
 * Swaps two authored objects when OnStartAniStop is called: startObj goes off and continueObj
 * comes on, and either may be left unassigned, since each is tested by itself.
 */
#include "game/race/OperateFeedbackAni.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"

void OperateFeedbackAni::Describe(ClassDescription<OperateFeedbackAni>& about) {
    about.Field("startObj", &OperateFeedbackAni::startObj);
    about.Field("continueObj", &OperateFeedbackAni::continueObj);
    about.Operation("OnStartAniStop", &OperateFeedbackAni::OnStartAniStop);
}

void OperateFeedbackAni::OnStartAniStop() {
    if (startObj) startObj->SetActive(false);
    if (continueObj) continueObj->SetActive(true);
}
