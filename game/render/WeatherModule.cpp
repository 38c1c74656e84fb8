#include "game/render/WeatherModule.h"

#include "engine/assets/Assets.h"
#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/core/ResourcesUtil.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/render/EffectSettingModule.h"
#include "game/render/Weather.h"
#include "game/render/WeatherPostScreen.h"
#include "game/render/WeatherSetting.h"
#include "game/render/WeatherTonemapper.h"
#include "game/shop/ChapterManager.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"
#include "game/track/WayPointManager.h"
#include "game/track/WayPointTypes.h"

namespace {

constexpr const char* rootNodeName = "WeatherModule";
constexpr const char* rootCameraNodeName = "CameraWeatherModule";

/// The race's chase camera; null while there is none.
SceneObject* TraceCamera() {
    auto& race = RaceMode::instance()->RaceController();
    return race ? race->traceCameraObj.Get() : nullptr;
}

bool IsWeatherWanted() { return EffectSettingModule::instance()->GetEffectState(GameInterfaceEffect::eWeather); }

}  // namespace

WeatherModule::WeatherModule()
    : random(Random::Shared().Next()), weatherTonemapper(std::make_unique<WeatherTonemapper>()) {}
WeatherModule::~WeatherModule() = default;

void WeatherModule::Describe(ClassDescription<WeatherModule>&) {}

// --- the draw -------------------------------------------------------------------------------------------------------

std::vector<WeatherInfo> WeatherModule::GetWeatherInfoByLevelId(int levelId) {
    const stageData* stage = ExcelData::Instance()->stageDataDic.Find(levelId);
    const weatherData* row = stage ? ExcelData::Instance()->weatherDataDic.Find(stage->m_LevelWeather) : nullptr;
    if (!row) return {};
    auto pick = [this](Weights weights, WeatherType first, WeatherType second) -> WeatherInfo {
        int drawn = RandomIdx(weights);
        if (drawn == 0) return {WeatherType::Sun, WeatherLevel::Light};
        return {drawn <= 2 ? first : second, WeatherLevel((drawn - 1) % 2)};
    };
    WeatherInfo main = pick({row->m_WeightMainFine, row->m_WeightMainRain_Light, row->m_WeightMainRain_Heavy,
                             row->m_WeightMainSnow_Light, row->m_WeightMainSnow_Heavy},
                            WeatherType::Rain, WeatherType::Snow);
    WeatherInfo sub = pick({row->m_WeightSubFine, row->m_WeightSubFog_Light, row->m_WeightSubFog_Heavy,
                            row->m_WeightSubThunder_Light, row->m_WeightSubThunder_Heavy},
                           WeatherType::Fog, WeatherType::Thunder);
    return {main, sub};
}

/// The first entry gets one draw more than its weight, the others theirs; without any weight it is the last.
int WeatherModule::RandomIdx(Weights weights) {
    int total = 0;
    for (int& weight : weights) weight = total += weight;
    int drawn = random.Range(0, total);
    for (size_t i = 0; i < weights.size(); ++i)
        if (weights[i] >= drawn && weights[i] > 0) return int(i);
    return int(weights.size()) - 1;
}

void WeatherModule::SetWeatherInfo(std::vector<WeatherInfo> weatherInfo) {
    if (!curWeatherEffect) curWeatherEffect = std::make_shared<WeatherEffectObject>();
    curWeatherEffect->weatherInfo = std::move(weatherInfo);
}

// --- building -------------------------------------------------------------------------------------------------------

void WeatherModule::CreateWeatherEffect(std::shared_ptr<WeatherEffectObject> weatherEffect) {
    weatherOwnSkyIdx = weatherSkyIdx = -1;
    if (!TraceCamera() || !IsWeatherWanted() || !FindRoots()) return;
    if (weatherEffect) curWeatherEffect = weatherEffect;
    if (!curWeatherEffect || curWeatherEffect->weatherInfo.empty()) return;
    DestroyWeatherEffect();
    if (!weatherSetting) {
        settingTemplate = ResourcesUtil::LoadPrefabBundle("weather", "WeatherSetting");
        weatherSetting = settingTemplate ? settingTemplate->Root().GetComponent<WeatherSetting>() : nullptr;
    }
    if (!weatherSetting || !weatherSetting->enableWeather) return;
    bEnableWeather = true;  // the last race may have been left on a stretch without weather
    cameraRootNode->SetActive(true);

    auto& race = *RaceMode::instance()->RaceController();
    int skyId = race.WayPointMgr() ? race.WayPointMgr()->skyCubeId : -1;
    BuildWeatherObjects(skyId);
    TraceCamera()->GetOrAddComponent<WeatherPostScreen>().ReCalculateWeatherEffect();
    if (weatherOwnSkyIdx >= 0) {
        curWeatherEffect->weather[size_t(weatherOwnSkyIdx)]->ResetSky(skyId);
        weatherSkyIdx = skyId;
    }
    auto& stage = RaceMode::instance()->CurStageInfo;
    if (stage && stage->StageData().m_LevelWeatherLight >= 1 && curWeatherEffect->weather[0])
        curWeatherEffect->weather[0]->ResetWeatherLight(stage->StageData().m_LevelWeatherLight);
    race.ResetCarWeatherParticles();
}

bool WeatherModule::FindRoots() {
    rootNode = SceneObject::Find(rootNodeName);
    if (!rootNode) rootNode = SceneObject::Create(rootNodeName);
    Ref<SceneObject> uiCamera = SceneObject::Find("_GameManager/UICamera");
    if (!uiCamera) return false;
    cameraRootNode = uiCamera->Place().Find(rootCameraNodeName);
    if (!cameraRootNode) cameraRootNode = SceneObject::Create(rootCameraNodeName, &uiCamera->Place());
    return true;
}

void WeatherModule::BuildWeatherObjects(int skyId) {
    auto& slots = curWeatherEffect->weather;
    slots.assign(curWeatherEffect->weatherInfo.size(), nullptr);
    for (size_t i = 0; i < slots.size(); ++i) {
        const WeatherInfo& info = curWeatherEffect->weatherInfo[i];
        for (const WeatherPrefab& prefab : weatherSetting->WeatherEffectsPrefabs) {
            if (prefab.weatherType != info.weatherType || prefab.weatherLevel != info.weatherLevel || !prefab.obj)
                continue;
            Ref<SceneObject> made = prefab.obj->Instantiate();
            made->Place().SetParent(&rootNode->Place());
            slots[i] = made->GetComponent<Weather>();
            break;
        }
        bool hasSky = slots[i] && skyId >= 0 && size_t(skyId) < slots[i]->skyLst.size() &&
                      !slots[i]->skyLst[size_t(skyId)].empty();
        if (weatherOwnSkyIdx < 0 && hasSky) weatherOwnSkyIdx = int(i);
    }
}

void WeatherModule::DestroyWeatherEffect() {
    if (!curWeatherEffect) return;
    for (auto& weather : std::exchange(curWeatherEffect->weather, {}))
        if (weather) weather->DestroyWeather();
}

void WeatherModule::DestroyWeather() {
    DestroyWeatherEffect();
    if (auto& race = RaceMode::instance()->RaceController()) race->ResetCarWeatherParticles();
    if (curWeatherEffect) curWeatherEffect->weatherInfo.clear();
    if (SceneObject* camera = TraceCamera())
        if (Ref<WeatherPostScreen> pass = camera->GetComponent<WeatherPostScreen>()) SceneObject::DestroyAtOnce(*pass);
    weatherTonemapper->OnDestroy();
}

void WeatherModule::ClearWeatherEffect(const Weather& weather) {
    if (!curWeatherEffect) return;
    auto& slots = curWeatherEffect->weather;
    for (auto& slot : slots)
        if (slot.Get() == &weather) slot = nullptr;
    if (std::none_of(slots.begin(), slots.end(), [](auto& slot) { return bool(slot); })) slots.clear();
}

// --- the frame ------------------------------------------------------------------------------------------------------

void WeatherModule::Update() {
    if (!RaceMode::instance()->RaceController() || !curWeatherEffect || curWeatherEffect->weather.empty()) return;
    weatherTonemapper->Update();
    if (!bEnableWeather) return;
    SceneObject* trace = TraceCamera();
    if (!trace || trace->IsActive()) {
        sceneCamera = trace;
        return;
    }
    Ref<SceneObject> animation = GetCurrentAnimationCamera();
    if (!animation) return;
    if (!animation->GetComponent<WeatherPostScreen>())
        animation->AddComponent<WeatherPostScreen>().ReCalculateWeatherEffect();
    sceneCamera = animation;
}

Ref<SceneObject> WeatherModule::GetCurrentAnimationCamera() const {
    for (Camera* camera : Camera::All())
        if (camera->Owner().Layer() == GameConfig::LayerCarEffect) return &camera->Owner();
    return nullptr;
}

// --- road and camera ------------------------------------------------------------------------------------------------

void WeatherModule::EnabledWeather(bool bEnable) {
    if (bEnable == bEnableWeather) return;
    bEnableWeather = bEnable;
    if (!curWeatherEffect || curWeatherEffect->weather.empty()) return;
    for (auto& weather : curWeatherEffect->weather)
        if (weather && weather->EnableClose() && weather->IsActive() != bEnable) weather->SetActive(bEnable);
    if (cameraRootNode) cameraRootNode->SetActive(bEnable);
    SceneObject* camera = TraceCamera();
    Ref<WeatherPostScreen> pass = camera && IsWeatherWanted() ? camera->GetComponent<WeatherPostScreen>() : nullptr;
    if (pass) pass->ReCalculateWeatherEffect();
}

void WeatherModule::EnabledCamera(bool bEnable) {
    if (!curWeatherEffect) return;
    for (auto& weather : curWeatherEffect->weather)
        if (weather) weather->EnabledCamera(bEnable);
}

void WeatherModule::EnableTonemapping(const ToneMappingSetting& tonemappingSetting) {
    if (tonemappingSetting.enableTonemapping == -1) return;
    // It takes a pass over the whole picture, so it belongs to the quality that grades colours.
    bool isWanted = EffectSettingModule::instance()->GetEffectState(GameInterfaceEffect::eColorGrading);
    if (!isWanted) return weatherTonemapper->SetEnabled(false, nullptr);
    weatherTonemapper->SetEnabled(tonemappingSetting.enableTonemapping == 1, &tonemappingSetting);
}

bool WeatherModule::HasOwnSky() const {
    return curWeatherEffect && weatherSkyIdx >= 0 && weatherOwnSkyIdx >= 0 &&
           size_t(weatherOwnSkyIdx) < curWeatherEffect->weather.size();
}

std::shared_ptr<Texture> WeatherModule::GetSkyBox() const {
    auto& sky = Environment::Current().skyBox;
    return HasOwnSky() && sky && sky->HasProperty("_Tex") ? sky->GetTexture("_Tex") : nullptr;
}

std::shared_ptr<Shader> WeatherModule::GetAdjustAtmosphereShader() const {
    return weatherSetting ? weatherSetting->colorSpaceShader : nullptr;
}

// --- shared components ----------------------------------------------------------------------------------------------

void WeatherModule::RetainComponent(const std::shared_ptr<IWeatherComponent>& key) {
    for (auto& [known, count] : sharedComponent)
        if (known == key) return void(++count);
    sharedComponent.emplace_back(key, 1);
    key->Active();
}

void WeatherModule::ReleaseComponent(const std::shared_ptr<IWeatherComponent>& key) {
    for (size_t i = 0; i < sharedComponent.size(); ++i) {
        if (sharedComponent[i].first != key) continue;
        if (--sharedComponent[i].second > 0) return;
        sharedComponent.erase(sharedComponent.begin() + ptrdiff_t(i));
        return key->Inactive();
    }
}
