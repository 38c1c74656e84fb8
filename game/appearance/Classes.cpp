#include "engine/classes/Describe.h"
#include "game/appearance/CarAudio.h"
#include "game/appearance/CarEffectController.h"
#include "game/appearance/CarEmissionEffect.h"
#include "game/appearance/CarPaintSystem.h"
#include "game/appearance/CarShowSystem.h"
#include "game/appearance/GroundMaterialManager.h"
#include "game/appearance/ParticleSystemOneTime.h"
#include "game/appearance/ParticleSystemScaleChange.h"
#include "game/appearance/ParticleSystemSpeedChange.h"
#include "game/appearance/Skidmarks.h"
#include "game/appearance/TireParticleEmitter.h"
#include "game/core/GameClasses.h"

void RegisterAppearanceClasses() {
    RegisterEnum<TireParticleEmitter::Mode>("TireParticleEmitter.Mode",
                                            {
                                                {"PressureAndSkid", TireParticleEmitter::Mode::PressureAndSkid},
                                                {"PressureAndVelocity", TireParticleEmitter::Mode::PressureAndVelocity},
                                            });
    RegisterClass<GroundMaterial::SkidSetting>("GroundMaterial.SkidSetting");
    RegisterClass<GroundMaterial::SoundSetting>("GroundMaterial.SoundSetting");
    RegisterClass<GroundMaterial::WeatherEmmiterObj>("GroundMaterial.WeatherEmmiterObj");
    RegisterClass<GroundMaterial::EnvSetting>("GroundMaterial.EnvSetting");
    RegisterClass<GroundMaterial::PhySetting>("GroundMaterial.PhySetting");
    RegisterClass<GroundMaterial>("GroundMaterial");
    RegisterClass<GroundMaterialManager>("GroundMaterialManager");
    RegisterClass<Skidmarks>("Skidmarks");
    RegisterClass<TireParticleEmitter>("TireParticleEmitter");
    RegisterClass<ParticleSystemOneTime>("ParticleSystemOneTime");
    RegisterClass<ParticleSystemScaleChange>("ParticleSystemScaleChange");
    RegisterClass<ParticleSystemSpeedChange>("ParticleSystemSpeedChange");
    RegisterClass<CarShowSystem>("CarShowSystem");
    RegisterClass<CarPaintSystem>("CarPaintSystem");
    RegisterClass<CarEmissionEffect>("CarEmissionEffect");
    RegisterClass<CarAudioBase>("CarAudioBase");
    RegisterClass<CarEngineAudio>("CarEngineAudio");
    RegisterClass<CarAudio>("CarAudio");
    RegisterClass<CarEffectController::CarSpeedWind>("CarEffectController.CarSpeedWind");
    RegisterClass<CarEffectController::CarCollision>("CarEffectController.CarCollision");
    RegisterClass<CarEffectController>("CarEffectController");
}
