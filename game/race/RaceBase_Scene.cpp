// What ties the track's road materials to the player's car and to the graphics switches.
#include "engine/assets/Assets.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/core/SceneChange.h"
#include "game/core/SceneHost.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/race/RaceBase.h"
#include "game/render/EffectSettingModule.h"
#include "game/track/LapCollector.h"

void RaceBase::GatherMaterial(MaterialList& list, const std::string& property, const std::string& tag) {
    list.clear();
    for (auto& object : SceneObject::FindAllByTag(tag)) {
        Ref<MeshRenderer> renderer = object->GetComponent<MeshRenderer>();
        if (!renderer) continue;
        for (auto& material : renderer->sharedMaterials) {
            bool fits = material && (property.empty() || material->HasProperty(property));
            if (fits && std::find(list.begin(), list.end(), material) == list.end()) list.push_back(material);
        }
    }
}

void RaceBase::EnableMaterialKey(bool bEnable, const std::string& key, MaterialList& list,
                                 const std::string& property) {
    if (list.empty()) GatherMaterial(list, property, "Road");
    for (auto& material : list) material->SetKeyword(key, bEnable);
}

void RaceBase::EnableRoadWet(bool bEnable) {
    EnableMaterialKey(bEnable, "WETNESS_ON", lstWetRoadMaterial, "_WetLevel");
}

void RaceBase::EnableAcceptSpotLight(bool bEnable) {
    EnableMaterialKey(bEnable, "SPOTLIGHT_ON", lstAcceptSpotLightMaterial, "");
    for (auto& car : carList) {
        if (!car) continue;
        car->EnableAcceptSpotLight(bEnable);
        car->SetFrontLightEnable(bEnable);
    }
}

void RaceBase::SetRoadReflect(const std::shared_ptr<RenderTexture>& texture) {
    for (auto& material : lstWetRoadMaterial)
        if (material->HasProperty("_ReflectionTex")) material->SetTexture("_ReflectionTex", texture);
}

void RaceBase::UpdateSpotLight() {
    if (!localCarScript || lstAcceptSpotLightMaterial.empty()) return;
    Light* light = localCarScript->GetCarShowSystem()->GetSpotLight();
    if (!light) return;
    Vector3 position = light->Place().Position(), direction = light->Place().Forward();
    for (auto& material : lstAcceptSpotLightMaterial) {
        if (!material->HasKeyword("SPOTLIGHT_ON")) continue;
        material->SetVector("spotLightWorldPos", {position.x, position.y, position.z, 0});
        material->SetVector("spotLightDirection", {direction.x, direction.y, direction.z, 0});
        material->SetColor("spotLightColor", light->color);
        material->SetFloat("spotCutOff", light->spotAngle * degreesToRadians);  // the whole cone
        material->SetFloat("spotLightRange", light->range);
        material->SetFloat("spotLightIntensity", light->intensity);
    }
}

void RaceBase::UpdateRoadBlurMotionFactors() {
    float blur = 0;
    if (CarDynamicSystem* physics = localCarScript ? localCarScript->GetCarDynamicSystem() : nullptr)
        if (physics->CarTopSpeedKMH() > 0) blur = Clamp01(physics->CarSpeedKMH() / physics->CarTopSpeedKMH());
    if (blur == lastRoadBlur) return;
    lastRoadBlur = blur;
    for (auto& material : lstRoadMaterial)
        if (material->HasProperty("_RoadBlurFactors")) material->SetFloat("_RoadBlurFactors", blur);
}

/// A plane under the player's car that slides along the way between two waypoints.
Transform* RaceBase::GetNearestReflectPlan() {
    if (!localCarScript) return nullptr;
    LapCollector* laps = localCarScript->GetLapCollector();
    Transform* last = laps ? laps->GetLastThroughWayPointTrans() : nullptr;
    Transform* next = laps ? laps->GetLastThroughDirNextWayPoint() : nullptr;
    if (!last || !next || !lerpedWayPoint) return &localCarScript->Place();

    Vector3 position = localCarScript->Place().Position();
    const VertHitRay& below = localCarScript->GetVertHitRay();
    if (below.hit) {
        position = below.hitInfo.point;
    } else if (CurrentRaceStatus() >= RaceStatus::eRacingContinue) {
        Vector3 way = next->Position() - last->Position();
        float along =
            way.SquaredLength() < 0.0001f ? 0 : Clamp01(Dot(position - last->Position(), way) / way.SquaredLength());
        position = last->Position() + way * along;
    }
    lerpedWayPoint->Place().SetPose(position, last->Rotation());
    return &lerpedWayPoint->Place();
}

void RaceBase::CheckDepthSupport() {
    if (!traceCameraObj || !EffectSettingModule::instance()->GetEffectState(GameInterfaceEffect::eSoftParticles))
        return;
    Ref<Camera> camera = traceCameraObj->GetComponent<Camera>();
    if (camera && Graphics::Quality().softParticles) camera->depthTexture = true;
}

Routine RaceBase::CreateLowNone() {
    bLowNoneLoaded = true;
    bool isWanted = EffectSettingModule::instance()->GetEffectState(GameInterfaceEffect::eLowNone);
    if (auto detail = SceneObject::Find("Lownone")) {
        detail->SetActive(isWanted);
        co_return;
    }
    if (!isWanted) co_return;
    bLowNoneLoaded = false;
    Assets::LoadLater<Template>(SceneHost::Bundle(), "Lownone", [self = shared_from_this()](auto made) {
        if (made) made->Instantiate()->SetName("Lownone");
        self->bLowNoneLoaded = true;
    });
    co_await NextFrame();
}

Routine RaceBase::CreateGroundMaterial() {
    bGroundMaterialMgrLoaded = true;
    if (!SceneObject::Find("GroundMaterialManager")) {
        bGroundMaterialMgrLoaded = false;
        SceneChange::SetLoadingText("加载赛道材质……");
        Assets::LoadLater<Template>("effects/ground", "GroundMaterialManager", [self = shared_from_this()](auto made) {
            // Without a registry no car has any grip.
            if (made) made->Instantiate()->SetName("GroundMaterialManager");
            else Log::Error("there is no GroundMaterialManager: the cars will not move");
            self->bGroundMaterialMgrLoaded = true;
        });
        co_await NextFrame();
    }
    endPointFxObj = SceneObject::Find("FX_end_point");
    if (endPointFxObj) endPointFxObj->SetActive(false);
}

void RaceBase::ResetLocalCarLayer(BaseCar& carScript) { carScript.ResetLocalCarLayer(); }
void RaceBase::ResetGhostCarLayer(BaseCar& carScript) { carScript.ResetLocalCarLayer(); }
