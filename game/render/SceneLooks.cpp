#include "game/render/SceneLooks.h"

#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/LensFlare.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "game/render/WeatherModule.h"

// --- baked light ----------------------------------------------------------------------------------------------------

void MeshLightmapData::LightMapParams::Describe(ClassDescription<LightMapParams>& about) {
    about.Field("objName", &LightMapParams::objName);
    about.Field("sharedMesh", &LightMapParams::sharedMesh);
    about.Field("lightmapIndex", &LightMapParams::lightmapIndex);
    about.Field("scaleOffset", &LightMapParams::scaleOffset);
}

void MeshLightmapData::Describe(ClassDescription<MeshLightmapData>& about) {
    about.Field("lightmapSet", &MeshLightmapData::lightmapSet);
}

void MeshLightmapData::OnStart() {
    std::map<std::string, const LightMapParams*> lightmapMap;
    for (const LightMapParams& params : lightmapSet) lightmapMap[params.objName] = &params;
    for (auto& renderer : Owner().GetComponentsInWholeTree<MeshRenderer>()) {
        auto found = lightmapMap.find(renderer->Owner().Name());
        if (found == lightmapMap.end()) continue;
        renderer->lightMapIndex = found->second->lightmapIndex;
        renderer->lightMapScaleOffset = found->second->scaleOffset;
        Ref<MeshHolder> holder = renderer->GetComponent<MeshHolder>();
        if (holder && found->second->sharedMesh) holder->mesh = found->second->sharedMesh;
    }
}

void AlphaBlend::Describe(ClassDescription<AlphaBlend>& about) { about.Field("shader", &AlphaBlend::shader); }

// --- lens flare -----------------------------------------------------------------------------------------------------

void LensFlareEx::Describe(ClassDescription<LensFlareEx>& about) {
    about.Field("sun", &LensFlareEx::sun);
    about.Field("baseWeight", &LensFlareEx::baseWeight);
    about.Field("boardWidth", &LensFlareEx::boardWidth);
}

void LensFlareEx::OnStart() {
    if (sun) lensFlare = sun->GetComponent<LensFlare>();
}

void LensFlareEx::OnLateFrame() {
    Ref<Camera> camera = Camera::Main();
    if (!sun || !lensFlare || !camera) return;
    Vector3 place = camera->WorldToViewport(sun->Place().Position());
    auto isInside = [this](float at) { return at > boardWidth && at < 1 - boardWidth; };
    float weight =
        isInside(place.x) && isInside(place.y) ? 1 : std::min({BorderWeight(place.x), BorderWeight(place.y), 1.0f});
    if (WeatherModule::instance()->HasOwnSky()) weight = 0;  // behind the clouds
    fadeColor = {weight, weight, weight, fadeColor.a};
    lensFlare->color = fadeColor;
}

float LensFlareEx::BorderWeight(float place) const {
    return baseWeight + (place > 1 - boardWidth ? 1 - place : place) / boardWidth;
}

// --- how far layers are seen ----------------------------------------------------------------------------------------

void CameraLayerCullDistances::Describe(ClassDescription<CameraLayerCullDistances>& about) {
    about.Field("layerCullDistances", &CameraLayerCullDistances::layerCullDistances);
    about.Field("layerCullSpherical", &CameraLayerCullDistances::layerCullSpherical);
}

void CameraLayerCullDistances::OnCreate() {
    Ref<Camera> camera = GetComponent<Camera>();
    if (!camera) return;
    camera->layerCullDistances = layerCullDistances;
    camera->cullsBySphere = layerCullSpherical;
}
