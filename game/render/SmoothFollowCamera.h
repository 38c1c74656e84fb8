#pragma once

#include "game/core/Game.h"

class SmoothFollowCamera final : public Component {
public:
    static void Describe(ClassDescription<SmoothFollowCamera>&) {}
    void Init() {}
    void EnableCamera(bool) {}
    void ResetCamera() {}
    void ResetDOF(SceneObject&) {}
    void PlayDOFAnimation() {}
    void StartCollision(Transform*, float, float) {}
    void StopCollision() {}
    Ref<Transform> target;
};
