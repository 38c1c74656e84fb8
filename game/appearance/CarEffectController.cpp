#include "game/appearance/CarEffectController.h"

CarEffectController::CarEffectController() = default;
CarEffectController::~CarEffectController() = default;

void CarEffectController::Init(BaseCar&) {}
void CarEffectController::ProcessRenderFrameUpdate(float) {}
void CarEffectController::Clear() {}
void CarEffectController::OnStartNitroEject(bool) {}
void CarEffectController::OnStopNitroEject(bool) {}
void CarEffectController::OnStartL2NitroEject() {}
void CarEffectController::OnStopL2NitroEject() {}
void CarEffectController::OnStartTurbo() {}
void CarEffectController::OnStopTurbo() {}
void CarEffectController::SwitchTaillight(bool) {}
void CarEffectController::SwitchHeadlight(bool) {}
void CarEffectController::SetCarFlyEffectActive(bool) {}
void CarEffectController::SwitchCarExhaustEffect(bool) {}
void CarEffectController::TriggerCarBrokenFx() {}
void CarEffectController::TriggerLandingFx() {}
void CarEffectController::ProcessCollisionEnter(const Contact&) {}
void CarEffectController::ProcessCollisionStay(const Contact&) {}
void CarEffectController::ProcessCarCarCollisionFx(Vector3) {}
void CarEffectController::SetAllEffectActive(bool, const std::set<Effect_Type>&) {}
void CarEffectController::SetAudioPause(bool) {}
void CarEffectController::UpdateWeatherParticles(const GroundMaterial*, const GroundMaterial*) {}
void CarEffectController::UpdateWeatherParticlesActiveState(const GroundMaterial*, bool) {}
void CarEffectController::UpdateWeatherParticlesBySpeed(const GroundMaterial*, float, float, float) {}
