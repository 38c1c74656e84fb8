/*
 * Ties the types behind a car's looks and sounds, ground materials included, to text names. One
 * function does it in a straight run: first an enum together with the names of its values, then
 * the classes one after another. Nested types go under a dotted name, such as
 * "GroundMaterial.SkidSetting", and stand before the type that encloses them.
 */
#include "engine/classes/Describe.h"
#include "game/cars/looks/CarAudio.h"
#include "game/cars/looks/CarEffectController.h"
#include "game/cars/looks/CarEmissionEffect.h"
#include "game/cars/looks/CarPaintSystem.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/cars/looks/GroundMaterialManager.h"
#include "game/cars/looks/ParticleSystemOneTime.h"
#include "game/cars/looks/ParticleSystemScaleChange.h"
#include "game/cars/looks/ParticleSystemSpeedChange.h"
#include "game/cars/looks/Skidmarks.h"
#include "game/cars/looks/TireParticleEmitter.h"
#include "game/core/GameClasses.h"

void RegisterAppearanceClasses() {
    // Enum values are paired with their names by hand, so a mode added to
    // TireParticleEmitter::Mode gets no text name here until a pair is added for it.
    RegisterEnum<TireParticleEmitter::Mode>("TireParticleEmitter.Mode",
                                            {
                                                {"PressureAndSkid", TireParticleEmitter::Mode::PressureAndSkid},
                                                {"PressureAndVelocity", TireParticleEmitter::Mode::PressureAndVelocity},
                                            });
    // The string is independent of the C++ name: renaming the type leaves the registered name as
    // it was, and editing the string registers the same type under another name.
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
