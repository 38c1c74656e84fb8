#pragma once

#include "game/core/Game.h"

namespace engine {
class Transform;
}
class CarDynamicSystem;

/// On a car: whether it is in a part of the track where drifts are worth a look from near, and the points from and to which
/// to look.
class DriftingCloseUpCamera final : public Component {
public:
    static void Describe(ClassDescription<DriftingCloseUpCamera>& about);
    void Init();

    void OnStart() override { Init(); }
    void OnFrame() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    uint32_t driftCloseUpAreaLayer = 0;      ///< bits of the layers of those parts
    Ref<Transform> cameraTrns, lookAtTrans;  ///< the children "camera" and "lookAt" unless set
    float viewDistance = 0;                  ///< m between them
    bool triggerCloseUpCamera = false;       ///< the car is there
    float triggerTimeLength = 0;             ///< s for which it has been
    Ref<CarDynamicSystem> carDync;

private:
    bool IsArea(const Collider& other) const;
};
