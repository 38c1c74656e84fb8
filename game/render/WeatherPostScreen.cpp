#include "game/render/WeatherPostScreen.h"

#include "engine/classes/Describe.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "game/render/Weather.h"
#include "game/render/WeatherModule.h"

namespace {

/// The built weather objects; empty without any.
const std::vector<Ref<Weather>>& Objects() {
    static const std::vector<Ref<Weather>> none;
    auto& current = WeatherModule::instance()->CurWeatherEffect();
    return current ? current->weather : none;
}

}  // namespace

void WeatherPostScreen::Describe(ClassDescription<WeatherPostScreen>& about) { about.Base<ScreenPass>(); }

void WeatherPostScreen::ReCalculateWeatherEffect() {
    firstEffect = lastEffect = weatherAtmosphereIdx = -1;
    auto& objects = Objects();
    for (int i = 0; i < int(objects.size()); ++i) {
        const Weather* weather = objects[size_t(i)].Get();
        if (!weather || !weather->IsActive()) continue;
        if (weather->SupportPostScreen()) {
            if (firstEffect < 0) firstEffect = i;
            lastEffect = i;
        }
        if (weatherAtmosphereIdx < 0 && weather->SupportWeatherAtmosphere()) weatherAtmosphereIdx = i;
    }
}

const std::shared_ptr<Material>& WeatherPostScreen::color_material() {
    auto shader = WeatherModule::instance()->GetAdjustAtmosphereShader();
    if (!colorMaterial && shader) colorMaterial = std::make_shared<Material>(shader);
    return colorMaterial;
}

bool WeatherPostScreen::NeedsBrightness() const {
    auto& objects = Objects();
    return weatherAtmosphereIdx < 0 && !objects.empty() && objects[0] && objects[0]->IsNeedAdustAtmosphere();
}

bool WeatherPostScreen::WantsToRun() const { return firstEffect >= 0 || NeedsBrightness(); }

void WeatherPostScreen::OnScreenPass(const std::shared_ptr<RenderTexture>& source,
                                     const std::shared_ptr<RenderTexture>& destination) {
    auto objects = Objects();
    std::shared_ptr<RenderTexture> picture = source;
    auto temporary = [&] {
        return RenderTexture::GetTemporary(source->Width(), source->Height(), 0, source->Format());
    };
    auto goOnWith = [&](const std::shared_ptr<RenderTexture>& next) {
        if (picture != source) RenderTexture::ReleaseTemporary(picture);
        picture = next;
    };
    if (NeedsBrightness() && color_material()) {
        if (firstEffect < 0) return objects[0]->AdjustAtmosphere(source, destination, color_material());
        auto next = temporary();
        objects[0]->AdjustAtmosphere(source, next, color_material());
        goOnWith(next);
    }
    bool isWritten = false;
    for (int i = std::max(0, firstEffect); i <= lastEffect && i < int(objects.size()); ++i) {
        Weather* weather = objects[size_t(i)].Get();
        if (!weather || !weather->IsActive() || !weather->SupportPostScreen()) continue;
        auto material = i == weatherAtmosphereIdx ? color_material() : nullptr;
        isWritten = i == lastEffect;
        auto next = isWritten ? destination : temporary();
        weather->OnUserRenderImage(picture, next, material);
        if (!isWritten) goOnWith(next);
    }
    if (!isWritten) Graphics::Copy(picture, destination);
    goOnWith(nullptr);
}
