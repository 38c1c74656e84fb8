#pragma once

#include "game/core/Game.h"

namespace engine { class Contact; }
class BaseCar;
struct GroundMaterial;

/// What a car throws up, burns and leaves behind.
class CarEffectController {
public:
    void Init(BaseCar&) {}
    void Clear() {}
    void ProcessCollisionEnter(const Contact&) {}
    void ProcessCollisionStay(const Contact&) {}
    void ProcessCollisionExit(const Contact&) {}
    void ProcessCarCarCollisionFx(Vector3) {}
    void ProcessRenderFrameUpdate(float) {}
    void SetAllEffectActive(bool) {}
    void SetCarFlyEffectActive(bool) {}
    void SwitchCarExhaustEffect(bool) {}
    void SwitchHeadlight(bool) {}
    void SwitchTaillight(bool) {}
    void TriggerCarBrokenFx() {}
    void TriggerLandingFx() {}
    void OnStartNitroEject(bool) {}
    void OnStopNitroEject(bool) {}
    void OnStartL2NitroEject() {}
    void OnStopL2NitroEject() {}
    void OnStartTurbo() {}
    void OnStopTurbo() {}
    void UpdateWeatherParticles(const GroundMaterial*, const GroundMaterial*) {}
    void UpdateWeatherParticlesActiveState(const GroundMaterial*, bool) {}
    void UpdateWeatherParticlesBySpeed(const GroundMaterial*, float, float, float) {}
};
