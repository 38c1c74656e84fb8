// Opens, stacks and closes the game's views. A view's one name is that of its asset, its object, its entry here and its
// script module. Opening one that is already open shows it again; hidden views stay open until they are destroyed.
#pragma once

#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/audio/SoundInstance.h"
#include "engine/classes/Value.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Game.h"
#include "game/core/Singleton.h"

namespace engine {
class Animator;
class Camera;
class RenderTexture;
class Template;
class Texture;
class Tween;
class TweenSequence;
}  // namespace engine
class RTTManager;

/// Where a view lies; later ones are drawn over earlier ones, except that MASK lies above all.
enum class GameLayer { PANEL = 0, DIALOG = 1, MASK = 2, GUIDE = 3, TIP = 4, CONSOLE = 5 };

/// What the pointer is over in the garage.
enum class CrashType { NOTUICAR = 0, CARTYPR = 1, UITYPE = 2 };

/// An entry of the stack of full-screen panels.
struct UIRes {
    std::string assetName, assetBundleName;
    GameLayer layer = GameLayer::PANEL;
};

class UIManager final : public Singleton<UIManager> {
public:
    using AsyncLoadedCallBack = Delegate<SceneObject*>;
    using Function = std::shared_ptr<ScriptValue>;
    using UIRes = ::UIRes;
    using CrashType = ::CrashType;

    static void Describe(ClassDescription<UIManager>& about);
    UIManager();
    ~UIManager();

    // the root: a camera, a canvas and its six layers, all below an object that outlives the scenes
    void Init(SceneObject* uiRoot);
    void Init();  ///< new layers below the canvas that is there
    Ref<SceneObject> uiRoot() const { return root; }
    Ref<SceneObject> canvas() const { return canvasObject; }
    Ref<SceneObject> uiCamera() const { return cameraObject; }
    Ref<SceneObject> eventSystem() const { return eventObject; }
    Ref<SceneObject> panelLayer() const { return GetLayer(GameLayer::PANEL); }
    Ref<SceneObject> dialogLayer() const { return GetLayer(GameLayer::DIALOG); }
    Ref<SceneObject> maskLayer() const { return GetLayer(GameLayer::MASK); }
    Ref<SceneObject> guideLayer() const { return GetLayer(GameLayer::GUIDE); }
    Ref<SceneObject> tipLayer() const { return GetLayer(GameLayer::TIP); }
    Ref<SceneObject> consoleLayer() const { return GetLayer(GameLayer::CONSOLE); }
    Ref<SceneObject> GetLayer(GameLayer layer) const;
    void AddChild(SceneObject* child, GameLayer layer);  ///< keeps its local pose
    Vector2 referenceResolution() const { return resolution; }
    void SetreferenceResolution(Vector2 value) { resolution = value; }
    static Ref<SceneObject> CreateUICamera(SceneObject* parent);
    static Ref<SceneObject> CreateCanvas(SceneObject* parent);
    static Ref<SceneObject> CreateEventSystem(SceneObject* parent);

    // opening: name of the view, its bundle, where it lies, shown or hidden
    void ShowUINoAsync(const std::string& AssetName, const std::string& AssetBundleName, GameLayer layer, bool bShow);
    /// Loads in the background when needed. A view that is missing, or on its way already, calls nothing back.
    void ShowUI(const std::string& AssetName, const std::string& AssetBundleName, GameLayer layer, bool bShow,
                AsyncLoadedCallBack callBack = {});
    void ShowUIAsync(const std::string& AssetName, const std::string& AssetBundleName, GameLayer layer, bool bShow,
                     AsyncLoadedCallBack callBack);
    /// Takes in an object that the caller made, without a script module.
    void ShowUI(SceneObject* mainUI, const std::string& assetBundleName, GameLayer layer, bool bShow);
    Ref<SceneObject> ShowUIInCached(const std::string& AssetName, const std::string& assetBundleName, GameLayer layer,
                                    bool bShow);
    void PushUI(SceneObject* mainUI, const std::string& assetBundleName, GameLayer layer, bool bShow);
    void InteractiveHint(const std::string& str);

    // open views; names that aren't open are fine
    Ref<SceneObject> GetUI(const std::string& resName) const;
    Ref<SceneObject> GetUIPanel(const std::string& panelName);  ///< hides it
    void HideUI(const std::string& resName);
    void CancelHideUI(const std::string& resName);
    void DestroyUI(const std::string& resName);
    void DestroyAllUI();  ///< at a scene change; also calls off views on their way

    // full-screen panels
    void BackToLastPanel(const std::string& defaultUI, const std::string& defaultUIAsset);
    void UpdatePanelOrder(UIRes uiRes);
    const std::string& GetCurPanelName() const { return curPanelName; }

    // music of the views
    Routine InitUiBgmMusic();
    static bool IsBgmUILoaded();
    void PlayUiBgmMusic(std::string strPanelName, bool bSetVolum);  ///< or only sets the volume anew
    void StopUiBgmMusic();
    void ClearnCurMusicName() { strCurMusicName.clear(); }
    const std::string& CurMusicName() const { return strCurMusicName; }

    // state that the garage's camera and its views share
    void UIRebozarNext(float tTime, bool _isGoTimer) { goBackTimer = tTime, isGoTimer = _isGoTimer; }
    bool IsGoTimer() const { return isGoTimer; }
    void SetIsGoTimer(bool value) { isGoTimer = value; }
    float goBackTimer = 0;  ///< s
    bool isSelectCar = false;
    bool canUseCameraTotate = true;
    CrashType crashType = CrashType::NOTUICAR;

    // small operations on controls, mostly for view scripts; an object without the control is left alone
    static Ref<SceneObject> FindChild(SceneObject* trans, const std::string& childName);  ///< a direct path first
    template <class T>
    static Ref<T> FindChild(SceneObject* trans, const std::string& childName) {
        Ref<SceneObject> found = FindChild(trans, childName);
        return found ? found->template GetComponent<T>() : nullptr;
    }
    static Ref<SceneObject> CreateImage(const std::string& imgName);
    Vector2 canvasScreen() const;
    static bool IsOpenGM() { return true; }
    static void SetUIImage(SceneObject* ui, const std::string& imgAssetBundle, const std::string& imgName);
    static void SetUIImage(SceneObject* ui, std::shared_ptr<Texture> texture);
    static void SetUIImage(SceneObject* srcObj, SceneObject* desObj);
    static std::shared_ptr<Texture> GetRawImageTexture(SceneObject* ui);
    static std::shared_ptr<Texture> GetImageTexture(SceneObject* ui);
    static void SetUIText(SceneObject* UI, const std::string& strText);
    static void SetChildUIText(SceneObject* parentUI, const std::string& strChild, const std::string& strText);
    static void SetUITextColor(SceneObject* UI, Color colour);
    static void SetImageColour(SceneObject* image, float R, float G, float B);  ///< 0 .. 255
    static void SetToggleIsOn(SceneObject* ui, bool bIsOn);
    static void SetChildToggleIsOn(SceneObject* ui, const std::string& childName, bool bIsOn);
    static void SetUIParent(SceneObject* ui, SceneObject* parent, bool bWorldPosStay);
    static void SetRectTransformAnchored(SceneObject* ui, Vector2 pos, Vector3 pos3D, Vector3 localScale);
    static void AddLuabehavoiurClick(SceneObject* ui, const std::string& btnName, Function func);

    // layout groups
    static void SetVerticalLayoutCell(SceneObject* parent, SceneObject* Group, SceneObject* item);
    static void SetEnter(SceneObject* go, SceneObject* item);
    static void SetGridLayoutGroupCenter(SceneObject* go, int itemNum, bool left, bool top);
    static void SetGridLayoutGroupSpaceing(SceneObject* go);
    static void SetVerticalLayoutGroupCenter(SceneObject* go, SceneObject* item, int itemNum);
    static void SetHorizontalLayoutGroupCenter(SceneObject* go, SceneObject* item, int itemNum);

    // movement; sine-in and anchor moves are made paused, the others run at once
    using TweenHandle = std::shared_ptr<Tween>;
    using SequenceHandle = std::shared_ptr<TweenSequence>;
    static TweenHandle TweenLocalMoveInSine(SceneObject* obj, Vector3 localPosition, float deltaTime,
                                            Function fnc = {});
    static TweenHandle TweenLocalRotateInSine(SceneObject* obj, Vector3 localRotation, float deltaTime,
                                              Function fnc = {});
    static TweenHandle TweenLocalMoveLinear(SceneObject* obj, Vector3 localPosition, float deltaTime,
                                            Function fnc = {});
    static TweenHandle TweenLocalRotateLinear(SceneObject* obj, Vector3 localRotation, float deltaTime,
                                              Function fnc = {});
    static TweenHandle TweenAnchor2DMove(SceneObject* rc, float x, float y, float deltaTime);
    static TweenHandle TweenAnchor3DMove(SceneObject* rc, float x, float y, float z, float deltaTime);
    static TweenHandle TweenFade(SceneObject* obj, float endValue, float duration, Function fnc = {});
    static TweenHandle TweenScale(SceneObject* obj, float endValue, float duration, Function fnc = {});
    static TweenHandle TweenFOV(Camera* cam, float endValue, float duration, Function fnc = {});
    static void TweenComplete(TweenHandle tween, bool bWithCallBack);
    static void TweenComplete(SceneObject* obj, bool bWithCallBack);
    static bool TweenIsPlaying(SceneObject* obj);
    static void TweenPlayAll();
    static void ShowUIScale(SceneObject* ui, float timeDelta);  ///< grows from nothing
    static void HideUIScale(SceneObject* ui, float timeDelta);  ///< shrinks, then is hidden
    static void DestroyUIScale(const std::string& name, float timeDelta);

    // pictures of 3D objects, and animation
    std::shared_ptr<RenderTexture> RenderGameObject(SceneObject* gameObj, const std::string& rttName, int width,
                                                    int height, Camera* renderCamera = nullptr, int renderLayer = -1);
    void ReleaseRenderTexture(const std::string& rttName);
    static Ref<Animator> PlayAnimatorState(SceneObject* gameObject, float normalizedTime, int layerIndex);

private:
    static constexpr int layerCount = 6;
    static Ref<SceneObject> CreateMaskLayer(SceneObject* parent);
    Ref<SceneObject> OnTemplateLoaded(const std::string& name, const std::string& bundle, GameLayer layer, bool bShow,
                                      const Template& asset);

    Ref<SceneObject> root, canvasObject, cameraObject, eventObject;
    Ref<SceneObject> layers[layerCount];
    Vector2 resolution;
    OrderedMap<std::string, Ref<SceneObject>> uiObjects;  ///< open views, shown or hidden
    std::vector<UIRes> UIDisplayPanels;
    std::unordered_set<std::string> loadedAsset;    ///< bundles to unload at a scene change
    std::unordered_set<std::string> loadingAssets;  ///< views on their way
    int sceneNumber = 0;                            ///< grows with each scene change
    std::string curPanelName, strCurMusicName;
    SoundInstance mMusicBgmUi;
    static constexpr float noSong = -1;
    float curSong = noSong;  ///< what the last view with music chose
    bool isGoTimer = false;
    std::shared_ptr<RTTManager> rttManager;
};
