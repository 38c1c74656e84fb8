#include "game/start/AssetPicture.h"

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Canvas.h"
#include "game/core/Game.h"
#include "game/tables/ExcelData.h"

namespace {

bool ShowScene(const std::string& name) {
    auto load = Scenes::Load(name);
    while (load && !load->IsDone()) Engine::RunFrame();
    return load != nullptr;
}

bool ShowTemplate(const std::string& bundle, const std::string& name) {
    auto asset = Assets::Load<Template>(bundle, name);
    if (!asset) return false;
    Transform* parent = nullptr;
    if (asset->Root().Place().IsRect()) {
        Canvas& canvas = SceneObject::CreateRect("Canvas")->AddComponent<Canvas>();
        canvas.StartRoutine(ExcelData::Instance()->LoadData());  // labels take their texts from there
        while (!ExcelData::Instance()->HasInit()) Engine::RunFrame();
        parent = &canvas.Place();
    }
    asset->Instantiate(parent)->SetActive(true);
    return true;
}

void AddCamera() {
    bool isAny = false;
    Bounds all;
    for (auto& renderer : SceneObject::FindAll<Renderer>()) {
        Bounds own = renderer->WorldBounds();
        all = isAny ? Bounds{Min(all.min, own.min), Max(all.max, own.max)} : own;
        isAny = true;
    }
    Camera& camera = SceneObject::Create("Camera")->AddComponent<Camera>();
    if (!isAny) return;
    Vector3 center = all.Center();
    float radius = std::max(0.1f, all.HalfSize().Length());
    camera.fieldOfView = 40;
    camera.nearPlane = radius * 0.02f, camera.farPlane = radius * 10;
    camera.Place().SetPosition(center + Vector3{0.55f, 0.45f, -0.7f}.Normalized() * radius * 2.7f);
    camera.Place().LookAt(center);
}

void AddSun() {
    Ref<SceneObject> sun = SceneObject::Create("Sun");
    sun->Place().SetEulerAngles({50, -30, 0});
    sun->AddComponent<Light>();
}

}  // namespace

bool DrawAssetPicture(const std::string& asset, const std::string& file) {
    size_t slash = asset.rfind('/');
    bool isShown =
        slash == std::string::npos ? ShowScene(asset) : ShowTemplate(asset.substr(0, slash), asset.substr(slash + 1));
    if (!isShown) return false;
    if (Camera::All().empty()) AddCamera();
    if (!Light::Sun()) AddSun();
    for (int i = 0; i < 3; ++i) Engine::RunFrame();  // starts have run and layouts have settled
    Engine::TakePicture(file);
    Engine::RunFrame();
    return true;
}
