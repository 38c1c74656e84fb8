#include "game/render/WeatherTonemapper.h"

#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/ScreenEffects.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/core/RaceState.h"
#include "game/track/WayPointTypes.h"

void ToneMappingMaterial::Describe(ClassDescription<ToneMappingMaterial>& about) {
    about.Field("lightScale", &ToneMappingMaterial::lightScale);
    about.Field("obj", &ToneMappingMaterial::obj);
    about.Field("material", &ToneMappingMaterial::material);
}

namespace {

bool HasColor(const ToneMappingMaterial& entry) { return entry.material && entry.material->HasProperty("_Color"); }
void GiveBack(const ToneMappingMaterial& entry) {
    if (HasColor(entry)) entry.material->SetMainColor(entry.orgColor);
}

}  // namespace

void WeatherTonemapper::SetEnabled(bool bEnabled, const ToneMappingSetting* setting) {
    if (!tonemapping && !FindEffect(setting)) return;
    if (camera) camera->isHdr = bEnabled;
    if (bEnabled && setting) {
        if (!tonemapping->IsEnabled()) {
            tonemapping->middleGrey = setting->middleGrey;
            tonemapping->whiteScale = setting->tonemapperAvgWhiteScale;
        }
        StartBlend(*setting);
        for (auto& entry : setting->autoWhiteObjs)
            if (entry) Brighten(entry);
    } else {
        if (setting)
            for (auto& entry : setting->autoWhiteObjs)
                if (entry) GiveBack(*entry);
        for (auto& entry : enabledToneMaterials) GiveBack(*entry);
        enabledToneMaterials.clear();
    }
    tonemapping->SetEnabled(bEnabled);
}

bool WeatherTonemapper::FindEffect(const ToneMappingSetting* setting) {
    RaceState* race = RaceState::Current();
    if (!race || !race->traceCameraObj) return false;
    tonemapping = race->traceCameraObj->GetComponent<Tonemapping>();
    camera = race->traceCameraObj->GetComponent<Camera>();
    if (!tonemapping) return false;
    if (setting) {
        defAutoWhiteScale = tonemapping->whiteScale;
        tonemapping->middleGrey = desMiddleGrey = setting->middleGrey;
        tonemapping->whiteScale = desAutoWhiteScale = setting->tonemapperAvgWhiteScale;
    }
    return true;
}

void WeatherTonemapper::StartBlend(const ToneMappingSetting& setting) {
    startMiddleTime = Time::RealTime();
    startMiddleGrey = tonemapping->middleGrey;
    desMiddleGrey = setting.middleGrey;
    startAutoWhiteScale = tonemapping->whiteScale;
    desAutoWhiteScale = setting.tonemapperAvgWhiteScale;
}

/// An object that several stretches list keeps the colour it had before the first.
void WeatherTonemapper::Brighten(const std::shared_ptr<ToneMappingMaterial>& listed) {
    ToneMappingMaterial& entry = *listed;
    if (!entry.material && entry.obj)
        if (Ref<Renderer> renderer = entry.obj->GetComponent<Renderer>()) entry.material = renderer->OwnMaterial();
    if (!HasColor(entry)) return;
    auto known = std::find_if(enabledToneMaterials.begin(), enabledToneMaterials.end(),
                              [&](auto& other) { return other->obj == entry.obj; });
    bool isKnown = known != enabledToneMaterials.end();
    if (entry.orgColor == Color{0, 0, 0, 1})
        entry.orgColor = isKnown ? (*known)->orgColor : entry.material->MainColor();
    float scale = entry.lightScale;
    entry.material->SetMainColor(entry.orgColor * Color{scale, scale, scale, scale});
    if (!isKnown) enabledToneMaterials.push_back(listed);
}

void WeatherTonemapper::Update() {
    if (!tonemapping || !tonemapping->IsEnabled() || std::fabs(tonemapping->middleGrey - desMiddleGrey) < 0.0001f)
        return;
    float share = float(Time::RealTime() - startMiddleTime) / spaceGreyTime;
    tonemapping->middleGrey = Lerp(startMiddleGrey, desMiddleGrey, share);
    tonemapping->whiteScale = Lerp(startAutoWhiteScale, desAutoWhiteScale, share);
}

void WeatherTonemapper::OnDestroy() {
    for (auto& entry : enabledToneMaterials) GiveBack(*entry);
    enabledToneMaterials.clear();
    if (tonemapping) {
        tonemapping->whiteScale = defAutoWhiteScale;
        tonemapping->middleGrey = defMiddleGrey;
        tonemapping->SetEnabled(false);
    }
    if (camera) camera->isHdr = false;
    defAutoWhiteScale = 5;
    tonemapping = nullptr;
    camera = nullptr;
}
