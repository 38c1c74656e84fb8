#pragma once

#include "game/core/Game.h"

/// On the feedback's effect: the end of its opening animation hands over to what stands on.
class OperateFeedbackAni final : public Component {
public:
    static void Describe(ClassDescription<OperateFeedbackAni>& about);
    void OnStartAniStop();

private:
    Ref<SceneObject> startObj, continueObj;  ///< authored
};
