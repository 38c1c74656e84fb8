#pragma once

#include "game/core/Game.h"

class BaseCar;
class CarDynamicSystem;
class SmoothFollowCamera;
enum class CarRunningEventType : int;

class CameraEffectMgr final : public Component {
public:
    static void Describe(ClassDescription<CameraEffectMgr>&) {}
    void InitData() {}
    void ResetCameraEffects() {}
    void UpdateCameraEffect(BaseCar&, CarDynamicSystem&, SmoothFollowCamera&) {}
    void SetRunningTypeStartTime(CarRunningEventType, float) {}
};
