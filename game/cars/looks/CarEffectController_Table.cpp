// Building a car's effects from its row in the table of effects.
#include "engine/physics/SurfaceMaterial.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarEffects.h"
#include "game/cars/looks/GroundMaterialManager.h"
#include "game/core/GameConfig.h"
#include "game/tables/ExcelData.h"
#include "game/tables/TableRows.h"

// Builds a car's effects from its table row and finishes some of them once their assets have
// arrived. Init calls BuildTableEffects after setting the car and the mounts; each Build then
// creates one effect on its mountpoint and hands it to effectMgr. Tyre smoke and speed wind carry
// callbacks that collect particle systems by ground and materials with their full alpha, for the
// nitro smoke and wind code to use later. Headlights and collision pieces have their own way of
// switching: headlights switch all their objects, collisions one piece at a time.
void HeadLightEffect::SetActive(bool bEnabled) {
    for (const Ref<SceneObject>& object : effectObject->GameObjs())
        if (object) object->SetActive(bEnabled);
    EffectBase::SetActive(bEnabled);
}

// The piece's number is its index among the loaded assets, so their order in the table must follow
// the enum. Gives the object just when its state really changed, and null when assets are not
// loaded, the piece is missing or it already was in that state. ShowHitPieces and TriggerLandingFx
// rely on this to move just a newly shown piece.
SceneObject* CarEffectController::CarCollisionEffect::SetActive(CAR_COLLISION_TYPE piece, bool bEnabled) {
    const std::vector<Ref<SceneObject>>& pieces = effectObject->GameObjs();
    if (!effectObject->IsAssetLoaded() || int(piece) >= int(pieces.size()) || !pieces[int(piece)]) return nullptr;
    SceneObject& object = *pieces[int(piece)];
    if (object.IsActiveSelf() == bEnabled) return nullptr;
    object.SetActive(bEnabled);
    if (bEnabled) EffectController::EffectObject::SetEffectObjLayer(object, GameConfig::LayerCarEffect);
    return &object;
}

void CarEffectController::BuildTableEffects() {
    const carVFXData* row = ExcelData::Instance()->carVFXDataDic.Find(carScript->CarId);
    // A car without a row gets no effects at all, even if it has a low one.
    if (!row) return;
    // Generic because the full and the low row are different types that share these field names.
    auto buildShared = [&](const auto& from) {
        Build(Effect_Type::FX_Nitrogen_Start, from.m_nitroStartParent, from.m_nitroStartList);
        Build(Effect_Type::FX_Nitrogen_Stay, from.m_nitroStayParent, from.m_nitroStayList);
        Build(Effect_Type::FX_Nitrogen_End, from.m_nitroEndParent, from.m_nitroEndList);
        Build(Effect_Type::FX_Nitrogen2_Start, from.m_TWOnitroStartParent, from.m_TWOnitroStartList);
        Build(Effect_Type::FX_Nitrogen2_Stay, from.m_TWOnitroContinueParent, from.m_TWOnitroContinueList);
        Build(Effect_Type::FX_Nitrogen2_End, from.m_TWOnitroEndParent, from.m_TWOnitroEndList);
        Build(Effect_Type::FX_Broken, from.m_brokenParent, from.m_brokenEffect);
        Build(Effect_Type::FX_Turbo_Start, from.m_turboStartParent, from.m_turboStartList);
        Build(Effect_Type::FX_Turbo_Stay, from.m_turboStayParent, from.m_turboStayList);
        Build(Effect_Type::FX_Turbo_End, from.m_turboEndParent, from.m_turboEndList);
    };
    // other cars make do with cheaper ones, where there are any
    const carVFXLowData* low =
        carScript->IsLocalCar ? nullptr : ExcelData::Instance()->carVFXLowDataDic.Find(carScript->CarId);
    // A low row replaces all of the shared effects together; no single one is taken from the full
    // row. Smoke and lights below come from the full row for any car.
    if (low) buildShared(*low);
    else buildShared(*row);

    // For the local car alone, so code that uses these effects has to cope with their absence on
    // others.
    if (carScript->IsLocalCar) {
        Build(Effect_Type::FX_Exhause, row->m_carExhaustParent, row->m_carExhaustList);
        Build(Effect_Type::FX_Collision, row->m_collisionParent, row->m_collisionList,
              std::make_shared<CarCollisionEffect>());
        auto wind = std::make_shared<EffectBase>();
        // Set before Build, which starts the creation, so that the end of loading can't be missed.
        // It captures this controller, which must outlive the loading.
        wind->SetAsyncLoadAssetDoneCallBack([this](EffectBase& effect) { TakeWindMaterials(effect); });
        Build(Effect_Type::FX_Wind_Speed, row->m_speedParent, row->m_speedWindList, wind);
        Build(Effect_Type::FX_Wind_Fly, row->m_flyWindParent, row->m_flyWindList);
    }
    // Drops the systems of an earlier build before new ones are collected.
    fxWheelSmokeLst.clear();
    auto buildSmoke = [&](Effect_Type type, const std::string& parent, const std::string& list) {
        auto smoke = std::make_shared<ActiveEffect>();
        smoke->SetAsyncLoadAssetDoneCallBack([this](EffectBase& effect) { TakeSmokeSystems(effect); });
        // Creates the tyre's empty entry right away; SwitchNitrogenSmoke finds nothing in it until
        // TakeSmokeSystems has run.
        fxWheelSmokeLst[type];
        Build(type, parent, list, smoke);
    };
    buildSmoke(Effect_Type::FX_Tire_Back_Left, row->m_WBLSmokeParent, row->m_WBLSmokeList);
    buildSmoke(Effect_Type::FX_Tire_Back_Right, row->m_WBRSmokeParent, row->m_WBRSmokeList);
    Build(Effect_Type::FX_Taillight, row->m_LightHaloParent, row->m_LightHaloList);
    Build(Effect_Type::FX_Headlight, row->m_HeadLightParent, row->m_HeadLightList, std::make_shared<HeadLightEffect>());
}

void CarEffectController::Build(Effect_Type type, const std::string& parent, const std::string& list,
                                std::shared_ptr<EffectBase> effect) {
    if (!effect) effect = std::make_shared<EffectBase>();
    // Must come before AddEffect, because the move there leaves `effect` empty.
    effectMgr.CreateEffectOnMountpoint(*effect, type, list, parent, fxDummyTrans.Get(), GameConfig::LayerCarEffect);
    effectMgr.AddEffect(std::move(effect));
}

/// The smoke of each kind of ground is a child that the ground names.
void CarEffectController::TakeSmokeSystems(EffectBase& effect) {
    GroundMaterialManager* registry = GroundMaterialManager::GetInstance();
    if (registry) {
        for (const std::shared_ptr<GroundMaterial>& kind : registry->groundMaterialList) {
            if (!kind || !kind->phyMaterial) continue;
            // An empty name means this ground has no smoke, and the search below is skipped.
            std::string name = registry->GetNitroSmokeName(kind->phyMaterial->name);
            for (const Ref<SceneObject>& object : effect.effectObject->GameObjs()) {
                Ref<SceneObject> child = object && !name.empty() ? object->Place().Find(name) : nullptr;
                Ref<ParticleSystem> smoke = child ? child->GetComponent<ParticleSystem>() : nullptr;
                if (!smoke) continue;
                // Kept still until SwitchNitrogenSmoke plays the one that fits the ground.
                smoke->Stop();
                // Filed by tyre and surface id, the same keys SwitchNitrogenSmoke looks up. If
                // several objects have a child of that name, the last one stays.
                fxWheelSmokeLst[effect.effectType][kind->phyMaterial->InstanceId()] = smoke;
            }
        }
    }
    // The effect itself is switched on for good, even without a registry, since the smoke is
    // controlled by playing single systems and not by showing the effect.
    effect.SetActive(true);
}

void CarEffectController::TakeWindMaterials(EffectBase& effect) {
    for (const Ref<SceneObject>& object : effect.effectObject->GameObjs()) {
        if (!object) continue;
        for (const Ref<Renderer>& renderer : object->GetComponentsInTree<Renderer>())
            for (const std::shared_ptr<Material>& material : renderer->OwnMaterials()) {
                // Renderers can share a material. One already known keeps its first alpha, as a
                // later reading could find it scaled down by ProcessCarSpeedWindFrameUpdate and
                // take that for full strength.
                bool isKnown = std::any_of(matAlphaMap.begin(), matAlphaMap.end(),
                                           [&](auto& entry) { return entry.first == material; });
                if (material && !isKnown) matAlphaMap.emplace_back(material, material->GetColor("_TintColor").a);
            }
    }
}
