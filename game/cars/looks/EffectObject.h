// An effect: objects from bundles that hang on a car and are shown, hidden, played and stopped as one.
//
// They are made once and then only switched. Hidden ones lie on a layer that no camera draws. What is asked for before
// the objects have arrived takes effect when they do.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class AnimationPlayer;
class Animator;
class ParticleSystem;
class Template;
}  // namespace engine

namespace EffectController {

/// The places for effects on a car; the marks between the groups hold none.
enum class Effect_Type : int {
    FX_Unknown = 0,
    FX_Nitrogen_Module_Begin = 1,
    FX_Nitrogen_Start = 2,
    FX_Nitrogen_Stay = 3,
    FX_Nitrogen_End = 4,
    FX_Nitrogen_Trail = 5,
    FX_Nitrogen2_Start = 6,
    FX_Nitrogen2_Stay = 7,
    FX_Nitrogen2_End = 8,
    FX_Nitrogen2_Trail = 9,
    FX_Nitrogen_Module_End = 10,
    FX_Wind_Module_Begin = 11,
    FX_Wind_Speed = 12,
    FX_Wind_Fly = 13,
    FX_Wind_Module_End = 14,
    FX_Exhause_Module_Begin = 15,
    FX_Exhause = 16,
    FX_Exhause_Module_End = 17,
    FX_Tire_Module_Begin = 18,
    FX_Tire_Back_Left = 19,
    FX_Tire_Back_Right = 20,
    FX_Tire_Module_End = 21,
    FX_Collision_Module_Begin = 22,
    FX_Collision = 23,
    FX_Collision_Module_End = 24,
    FX_Taillight_Module_Begin = 25,
    FX_Taillight = 26,
    FX_Taillight_Module_End = 27,
    FX_Headlight_Module_Begin = 28,
    FX_Headlight = 29,
    FX_Headlight_Module_End = 30,
    FX_Broken_Module_Begin = 31,
    FX_Broken = 32,
    FX_Broken_Module_End = 33,
    FX_Turbo_Module_Begin = 34,
    FX_Turbo_Start = 35,
    FX_Turbo_Stay = 36,
    FX_Turbo_End = 37,
    FX_TurboModule_End = 38,
    FX_Maxnum = 39,
};

enum class EffectPlayStatus : int { Unknown = 0, Play = 1, Pause = 2, Stop = 3 };
enum class EffectDisplayStatus : int { Unknown = 0, Active = 1, Inactive = 2 };

struct AssetInfo {
    std::string assetBundleName, assetName;
    bool bStayTransform = true;  ///< keeps the template's own pose below the mount instead of the next three
    Vector3 localPosition, localEulerAngles, localScale{1, 1, 1};
    std::string parent;  ///< path of the mount
    bool bLoaded = false;
    int layerMask = 0;  ///< the layer's number
};

class EffectBase;

class EffectObject : public std::enable_shared_from_this<EffectObject> {
public:
    void LoadAssetAsync(Transform& root, int layer);
    void SetActive(bool bEnabled);
    void Play(bool withChildren);
    void Stop();
    void OnDestroy();  ///< the objects stay with the car
    bool IsAssetLoaded() const { return bAssetLoaded; }
    const std::vector<Ref<SceneObject>>& GameObjs() const { return gameObjs; }
    static void SetEffectObjLayer(SceneObject& object, int layer);  ///< a negative one changes nothing

    std::vector<AssetInfo> assetInfoSet;
    std::function<void()> resDoneCallBack;  ///< once, when everything is there
    EffectBase* effectBase = nullptr;

private:
    struct EffectAnimator {
        Ref<Animator> animator;
        Ref<AnimationPlayer> animation;
    };

    void OnAssetArrived(int index, const std::shared_ptr<Template>& asset, Ref<Transform> root, int layer);
    void LoadAssetDone();

    std::vector<Ref<SceneObject>> gameObjs;
    std::vector<Ref<ParticleSystem>> particles;
    std::vector<EffectAnimator> animators;
    bool bAssetLoaded = false;
    EffectPlayStatus playStatus = EffectPlayStatus::Unknown;           ///< wanted
    EffectDisplayStatus displayStatus = EffectDisplayStatus::Unknown;  ///< wanted
    EffectPlayStatus gameObjPlayStatus = EffectPlayStatus::Play;
    EffectDisplayStatus gameObjActiveStatus = EffectDisplayStatus::Active;
};

/// What owners of an effect hold.
class EffectBase {
public:
    EffectBase();
    virtual ~EffectBase();
    virtual void SetActive(bool bEnabled) { effectObject->SetActive(bEnabled); }

    void Play(bool withChildren) { effectObject->Play(withChildren); }
    void Stop() { effectObject->Stop(); }
    void SetAsyncLoadAssetDoneCallBack(std::function<void(EffectBase&)> callback);
    void OnDestroy() { effectObject->OnDestroy(); }

    Effect_Type effectType = Effect_Type::FX_Unknown;
    const std::shared_ptr<EffectObject> effectObject;
};

}  // namespace EffectController
