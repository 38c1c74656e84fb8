#pragma once

#include "engine/scene/SceneObject.h"
#include "game/core/Game.h"

/// Hides its object at the start and shows it again after a while.
class Delay final : public Component {
public:
    static void Describe(ClassDescription<Delay>& about);

    float delayTime = 1;  ///< s

    void OnStart() override {
        Owner().SetActive(false);
        CallLater("DelayFunc", delayTime);
    }
    void DelayFunc() { Owner().SetActive(true); }
};
