// Spray and splashes behind the rear wheels, made when a car first meets a kind of ground in a kind of weather.
#include "engine/physics/SurfaceMaterial.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/looks/CarEffectController.h"
#include "game/cars/looks/GroundMaterialManager.h"
#include "game/render/Weather.h"
#include "game/render/WeatherModule.h"

namespace {

// A system already in the wanted state is skipped, so repeating a call with the same value
// restarts nothing. Empty references are passed over.
void SetPlaying(const std::vector<Ref<ParticleSystem>>& particles, bool isOn) {
    for (const Ref<ParticleSystem>& system : particles) {
        if (!system || system->IsPlaying() == isOn) continue;
        if (isOn) system->Play();
        else system->Stop();
    }
}

/// Null while there is none, or it is not built yet.
const WeatherEffectObject* CurrentWeather() {
    const WeatherEffectObject* weather = WeatherModule::instance()->CurWeatherEffect().get();
    // UpdateWeatherParticles reads both lists with one index, so a weather whose lists are empty
    // or differ in length counts as none.
    return weather && !weather->weather.empty() && weather->weather.size() == weather->weatherInfo.size() ? weather
                                                                                                          : nullptr;
}
const char* NameOf(WeatherType type) {
    static constexpr const char* names[] = {"Sun", "Rain", "Snow", "Fog", "Thunder"};
    return type >= WeatherType::Sun && type < WeatherType::MAX_Weather ? names[int(type)] : "Unknown";
}

}  // namespace

void CarEffectController::UpdateWeatherParticles(const GroundMaterial* pre, const GroundMaterial* cur) {
    if (pre == cur) return;
    // The ground left behind is silenced before the checks below, so its spray ends even when the
    // car is now on no known ground or there is no weather. Its sets stay in the map, stopped, and
    // serve again when the car comes back.
    if (auto left = groundWeatherDic.find(pre); pre && left != groundWeatherDic.end())
        for (auto& [type, set] : left->second) SetPlaying(set.particles, false);
    const WeatherEffectObject* weather = CurrentWeather();
    if (!cur || !weather) return;

    // Makes the entry if this ground is new. MakeWeatherParticles looks up the same key, so `sets`
    // sees what it adds.
    auto& sets = groundWeatherDic[cur];
    for (size_t i = 0; i < weather->weather.size(); ++i) {
        WeatherType type = weather->weatherInfo[i].weatherType;
        const Weather* running = weather->weather[i].Get();
        if (!running) continue;
        // A ground with no emitter for this weather gets no set, so the lookup on the next line
        // can still fail.
        if (!sets.contains(type)) MakeWeatherParticles(*cur, type);
        if (auto set = sets.find(type); set != sets.end()) SetPlaying(set->second.particles, running->IsActive());
    }
}

// Fills one set with the particle systems of both rear wheels; a wheel without a hanging point is
// left out. `particles` and `rates` grow together and must keep the same order.
void CarEffectController::MakeWeatherParticles(const GroundMaterial& ground, WeatherType type) {
    const auto& emitters = ground.envSetting.weatherEmmitObject;
    auto emitter =
        std::find_if(emitters.begin(), emitters.end(), [&](auto& entry) { return entry.weatherType == type; });
    if (emitter == emitters.end() || !emitter->effEmmitObject) return;
    WeatherParticles set;
    for (const Ref<SceneObject>& point : {blWheelHangingPoint, brWheelHangingPoint}) {
        if (!point) continue;
        Ref<SceneObject> made = SceneObject::Instantiate(*emitter->effEmmitObject, &point->Place());
        made->SetName((ground.phyMaterial ? ground.phyMaterial->name : "") + NameOf(type) +
                      emitter->effEmmitObject->Name());
        made->SetActive(true);
        for (const Ref<ParticleSystem>& system : made->GetComponentsInTree<ParticleSystem>()) {
            // Starts out silent; UpdateWeatherParticles sets it playing if that weather is active.
            system->Stop();
            set.particles.push_back(system);
            // The rate as made has to be kept, because UpdateWeatherParticlesBySpeed overwrites
            // the one in the system and scales from the original each time.
            set.rates.push_back(system->rate.constantMax);
        }
    }
    groundWeatherDic[&ground].emplace(type, std::move(set));
}

template <class Call>
void CarEffectController::ForWeatherSets(const GroundMaterial* ground, Call&& call) {
    // Uses find rather than the index operator, so asking about a ground without sets adds no
    // empty entry.
    auto sets = ground ? groundWeatherDic.find(ground) : groundWeatherDic.end();
    const WeatherEffectObject* weather = CurrentWeather();
    if (sets == groundWeatherDic.end() || !weather) return;
    for (const WeatherInfo& info : weather->weatherInfo)
        if (auto set = sets->second.find(info.weatherType); set != sets->second.end()) call(set->second);
}

void CarEffectController::UpdateWeatherParticlesActiveState(const GroundMaterial* cur, bool bActive) {
    ForWeatherSets(cur, [&](WeatherParticles& set) { SetPlaying(set.particles, bActive); });
}

void CarEffectController::UpdateWeatherParticlesBySpeed(const GroundMaterial* cur, float maxSpeed, float minSpeed,
                                                        float curSpeed) {
    // Equal limits would make the division below one by zero.
    if (maxSpeed <= minSpeed) return;
    ForWeatherSets(cur, [&](WeatherParticles& set) {
        // The rate grows in a straight line from 0 at minSpeed to the kept rate at maxSpeed: with
        // limits 10 and 50, a kept rate of 200 and a speed of 30 it is 20 * 200 / 40 = 100.
        for (size_t i = 0; i < set.particles.size(); ++i)
            if (set.particles[i]) set.particles[i]->rate = (curSpeed - minSpeed) * set.rates[i] / (maxSpeed - minSpeed);
    });
}
