// An effect's life: described, loading, loaded, released.
#include "game/cars/looks/EffectObject.h"

#include <algorithm>

#include "engine/animation/AnimationPlayer.h"
#include "engine/animation/Animator.h"
#include "engine/base/Log.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "game/core/AssetManager.h"
#include "game/core/GameConfig.h"

namespace EffectController {

EffectBase::EffectBase() : effectObject(std::make_shared<EffectObject>()) { effectObject->effectBase = this; }
// The EffectObject is shared and can outlive its owner, so the plain back pointer is cleared here;
// LoadAssetDone tests it before use.
EffectBase::~EffectBase() { effectObject->effectBase = nullptr; }

void EffectBase::SetAsyncLoadAssetDoneCallBack(std::function<void(EffectBase&)> callback) {
    effectObject->resDoneCallBack = [this, callback = std::move(callback)] { callback(*this); };
}

// --- loading --------------------------------------------------------------------------------------------------------

void EffectObject::LoadAssetAsync(Transform& root, int layer) {
    // Sized before the first request, so that each arrival can store its object under its own
    // index, in whatever order the assets come.
    gameObjs.resize(assetInfoSet.size());
    for (size_t i = 0; i < assetInfoSet.size(); ++i) {
        // The callback holds the effect weakly: a pending load does not keep a dropped effect
        // alive, and an arrival after that is ignored.
        AssetManager::LoadAssetAsync<Template>(assetInfoSet[i].assetBundleName, assetInfoSet[i].assetName,
                                               [self = weak_from_this(), i, root = Ref<Transform>(&root), layer](
                                                   const std::string&, std::shared_ptr<Template> asset) {
                                                   if (auto effect = self.lock())
                                                       effect->OnAssetArrived(int(i), asset, root, layer);
                                               });
    }
    // Marks the effect as not wanted yet. A SetActive(true) made before this call is overwritten,
    // so ask for display after starting the load.
    SetActive(false);
}

void EffectObject::OnAssetArrived(int index, const std::shared_ptr<Template>& asset, Ref<Transform> root, int layer) {
    // A negative index turns into a huge size_t, so one comparison covers both ends. OnDestroy
    // empties assetInfoSet, which makes every late arrival fail here.
    if (size_t(index) >= assetInfoSet.size() || !root) return;  // released meanwhile, or the car is gone
    AssetInfo& info = assetInfoSet[index];
    if (!asset) {
        Log::Error("asset bundle is null, assetBundleName = " + info.assetBundleName +
                   ", assetfile = " + info.assetName);
        return;
    }
    // Without a mount the object is still made, with no parent given, and counts as loaded; the
    // pose from the entry is then not applied.
    Ref<SceneObject> mount = root->Find(info.parent);
    Ref<SceneObject> made = asset->Instantiate(mount ? &mount->Place() : nullptr);
    if (mount && !info.bStayTransform) {
        made->Place().SetLocalPosition(info.localPosition);
        made->Place().SetLocalEulerAngles(info.localEulerAngles);
        made->Place().SetLocalScale(info.localScale);
    }
    // Remembered because hiding moves the object to another layer; SetActive(true) reads the
    // number back from here.
    info.layerMask = layer;
    info.bLoaded = true;
    SetEffectObjLayer(*made, layer);
    gameObjs[index] = made;
    // Arrivals in the order 2, 0, 1 find an unset flag twice; only the third completes the set and
    // runs LoadAssetDone.
    if (std::all_of(assetInfoSet.begin(), assetInfoSet.end(), [](const AssetInfo& one) { return one.bLoaded; }))
        LoadAssetDone();
}

void EffectObject::LoadAssetDone() {
    // Must come first: SetActive, Play and Stop only note the wish while this is false.
    bAssetLoaded = true;
    for (const Ref<SceneObject>& object : gameObjs) {
        if (!object) continue;
        for (const Ref<ParticleSystem>& system : object->GetComponentsInTree<ParticleSystem>())
            particles.push_back(system);
        auto withStates = object->GetComponentsInTree<Animator>();
        for (const Ref<Animator>& animator : withStates) animators.push_back({animator, {}});
        // An object with any Animator has its AnimationPlayers left alone, so each entry holds one
        // kind and the other reference stays empty.
        if (!withStates.empty()) continue;
        for (const Ref<AnimationPlayer>& player : object->GetComponentsInTree<AnimationPlayer>())
            animators.push_back({{}, player});
    }
    // New objects count as shown and playing, as the initial gameObj states say. If Inactive is
    // wanted, both states differ, so the objects change layer and stop; if Active is wanted,
    // neither differs and they simply run on.
    bool isShown = displayStatus == EffectDisplayStatus::Active;
    // Goes through the owner where there is one, so that an override of the virtual SetActive
    // takes part too.
    if (effectBase) effectBase->SetActive(isShown);
    else SetActive(isShown);
    // The slot is emptied before the call, so the callback runs once and may set a new one without
    // losing it.
    if (auto done = std::exchange(resDoneCallBack, nullptr)) done();
}

// --- switching ------------------------------------------------------------------------------------------------------

void EffectObject::SetActive(bool bEnabled) {
    displayStatus = bEnabled ? EffectDisplayStatus::Active : EffectDisplayStatus::Inactive;
    if (!bAssetLoaded) return;
    if (gameObjActiveStatus != displayStatus) {
        // Set before Play is called below, which starts the animators only when this reads Active.
        gameObjActiveStatus = displayStatus;
        for (size_t i = 0; i < gameObjs.size(); ++i)
            if (gameObjs[i])
                SetEffectObjLayer(*gameObjs[i], bEnabled ? assetInfoSet[i].layerMask : GameConfig::LayerIgnoreObject);
    }
    if (bEnabled) Play(true);
    else Stop();
}

void EffectObject::Play(bool withChildren) {
    playStatus = EffectPlayStatus::Play;
    // Playing again while already playing does not restart anything; a Stop has to come between.
    if (!bAssetLoaded || gameObjPlayStatus == EffectPlayStatus::Play) return;
    gameObjPlayStatus = EffectPlayStatus::Play;
    for (const Ref<ParticleSystem>& system : particles) {
        if (!system) continue;
        system->SetTime(0);
        system->Play(withChildren);
    }
    if (gameObjActiveStatus != EffectDisplayStatus::Active) return;
    for (const EffectAnimator& entry : animators) {
        if (entry.animator) {
            entry.animator->SetEnabled(true);
            entry.animator->Restart();
        }
        if (entry.animation) {
            entry.animation->SetEnabled(true);
            entry.animation->Rewind();
            entry.animation->Play();
        }
    }
}

void EffectObject::Stop() {
    playStatus = EffectPlayStatus::Stop;
    if (!bAssetLoaded || gameObjPlayStatus == EffectPlayStatus::Stop) return;
    gameObjPlayStatus = EffectPlayStatus::Stop;
    for (const Ref<ParticleSystem>& system : particles)
        if (system) system->Stop();
    for (const EffectAnimator& entry : animators) {
        if (entry.animator) entry.animator->SetEnabled(false);
        if (entry.animation) entry.animation->SetEnabled(false);
    }
}

void EffectObject::SetEffectObjLayer(SceneObject& object, int layer) {
    // Ends the walk before anything is touched. Below, an inactive child is skipped with its whole
    // subtree and keeps its old layer.
    if (layer < 0) return;
    object.SetLayer(layer);
    for (const Ref<Transform>& child :
         std::vector<Ref<Transform>>(object.Place().Children().begin(), object.Place().Children().end()))
        if (child->Owner().IsActiveSelf()) SetEffectObjLayer(child->Owner(), layer);
}

void EffectObject::OnDestroy() {
    // One unload per entry mirrors the one load per entry, also where several entries name the
    // same bundle.
    for (const AssetInfo& info : assetInfoSet) AssetManager::UnLoadAssetBundle(info.assetBundleName);
    gameObjs.clear();
    particles.clear();
    animators.clear();
    assetInfoSet.clear();
    resDoneCallBack = nullptr;
    effectBase = nullptr;
}

}  // namespace EffectController
