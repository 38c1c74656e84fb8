// What view scripts may use of the view manager.
#include "engine/animation/Animator.h"
#include "engine/classes/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Texture.h"
#include "engine/scene/RectTransform.h"
#include "engine/tween/Tween.h"
#include "game/ui/UIManager.h"

namespace {

using Object = SceneObject*;
using Function = UIManager::Function;
using Text = const std::string&;
using TweenHandle = UIManager::TweenHandle;
using SequenceHandle = UIManager::SequenceHandle;

// The function is captured by value, so the delegate has its own copy when it runs long after the
// script's call has returned. It is called without arguments and its result is dropped. It must
// not be empty, which the callers below check first.
Delegate<> WhenDone(const Function& function) {
    return [function] { function->Call({}); };
}

/// Scripts may hand over the nothing that a call gave them.
template <class T>
T& Given(const std::shared_ptr<T>& handle) {
    // Thrown before the handle is dereferenced, so a null one ends in an exception that says what
    // is missing.
    if (!handle) throw MissingReference("there is no such tween");
    return *handle;
}

// Methods whose signature suits scripts are bound directly. A lambda stands where an overload has
// to be picked, as the address of an overloaded method alone would be ambiguous, or where
// arguments have to be adapted.
void DescribeViews(ClassDescription<UIManager>& about) {
    about.Operation("ShowUINoAsync", &UIManager::ShowUINoAsync);
    // Shows a view by asset and bundle name and hands `done` on to the manager. The script gets no
    // result from the call itself.
    about.Operation("ShowUI", [](UIManager& views, Text asset, Text bundle, GameLayer layer, bool show,
                                 UIManager::AsyncLoadedCallBack done) {
        views.ShowUI(asset, bundle, layer, show, std::move(done));
    });
    // Same name, but for a view that the script already holds. It arrives as a reference, so the
    // manager gets the address of a real object here, not null.
    about.Operation("ShowUI", [](UIManager& views, SceneObject& view, Text bundle, GameLayer layer, bool show) {
        views.ShowUI(&view, bundle, layer, show);
    });
    // Scripts may name the kind of callback that they hand over; the function serves as it is.
    about.StaticOperation("AsyncLoadedCallBack", [](Value function) { return function; });
    about.Operation("InteractiveHint", &UIManager::InteractiveHint);
    about.Operation("GetUI", &UIManager::GetUI);
    about.Operation("GetUIPanel", &UIManager::GetUIPanel);
    about.Operation("HideUI", &UIManager::HideUI);
    about.Operation("CancelHideUI", &UIManager::CancelHideUI);
    about.Operation("DestroyUI", &UIManager::DestroyUI);
    about.Operation("DestroyAllUI", &UIManager::DestroyAllUI);
    about.Operation("BackToLastPanel", &UIManager::BackToLastPanel);
    about.Operation("GetCurPanelName", &UIManager::GetCurPanelName);
    about.StaticOperation("IsBgmUILoaded", &UIManager::IsBgmUILoaded);
    about.Operation("InitUiBgmMusic", &UIManager::InitUiBgmMusic);
    about.Operation("PlayUiBgmMusic", &UIManager::PlayUiBgmMusic);
    about.Operation("StopUiBgmMusic", &UIManager::StopUiBgmMusic);
    about.Operation("ClearnCurMusicName", &UIManager::ClearnCurMusicName);
    // Bound without a setter: scripts can read the name but not assign it.
    about.Property("CurMusicName", &UIManager::CurMusicName);
    about.Operation("UIRebozarNext", &UIManager::UIRebozarNext);
    about.Property("IsGoTimer", &UIManager::IsGoTimer, &UIManager::SetIsGoTimer);
    // These four are bound as plain members, so an assignment from a script runs no code of the
    // manager, unlike IsGoTimer above with its getter and setter.
    about.State("goBackTimer", &UIManager::goBackTimer);
    about.State("isSelectCar", &UIManager::isSelectCar);
    about.State("canUseCameraTotate", &UIManager::canUseCameraTotate);
    about.State("crashType", &UIManager::crashType);
}

void DescribeRoot(ClassDescription<UIManager>& about) {
    // Views would lose their layers if these were made a second time.
    about.Operation("Init", [](UIManager& views) {
        // That Init needs a canvas to hang the layers in, hence the first test. The panel layer is
        // the first one that either Init makes, so its presence shows that one of them has already
        // run.
        if (views.canvas() && !views.GetLayer(GameLayer::PANEL)) views.Init();
    });
    about.Operation("Init", [](UIManager& views, SceneObject& root) {
        // Init stores the root before anything else, so a second call is ignored, even with
        // another root.
        if (!views.uiRoot()) views.Init(&root);
    });
    // Hands out null for a number outside the layers, so scripts have to check the result.
    about.Operation("GetLayer", &UIManager::GetLayer);
    about.Operation("AddChild",
                    [](UIManager& views, SceneObject& child, GameLayer layer) { views.AddChild(&child, layer); });
    // Scripts can only read these objects and layers; of the properties in this group,
    // referenceResolution alone has a setter.
    about.Property("uiRoot", &UIManager::uiRoot);
    about.Property("canvas", &UIManager::canvas);
    about.Property("uiCamera", &UIManager::uiCamera);
    about.Property("eventSystem", &UIManager::eventSystem);
    about.Property("panelLayer", &UIManager::panelLayer);
    about.Property("dialogLayer", &UIManager::dialogLayer);
    about.Property("maskLayer", &UIManager::maskLayer);
    about.Property("guideLayer", &UIManager::guideLayer);
    about.Property("tipLayer", &UIManager::tipLayer);
    about.Property("consoleLayer", &UIManager::consoleLayer);
    about.Property("referenceResolution", &UIManager::referenceResolution, &UIManager::SetreferenceResolution);
    // These three need no manager and accept a null parent, which leaves the new object without
    // one. CreateMaskLayer dereferences its parent unchecked and is not offered here.
    about.StaticOperation("CreateUICamera", &UIManager::CreateUICamera);
    about.StaticOperation("CreateCanvas", &UIManager::CreateCanvas);
    about.StaticOperation("CreateEventSystem", &UIManager::CreateEventSystem);
}

void DescribeControls(ClassDescription<UIManager>& about) {
    about.StaticOperation("FindChild", [](Object below, Text name) { return UIManager::FindChild(below, name); });
    about.StaticOperation("CreateImage", &UIManager::CreateImage);
    about.Operation("canvasScreen", &UIManager::canvasScreen);
    about.StaticOperation("IsOpenGM", &UIManager::IsOpenGM);
    about.StaticOperation("GetUIFromPrefab", [](Text) { return Value(); });
    // One name for three sources of the picture: a bundle and a name in it, a texture at hand, or
    // another object. Each lambda's parameter types pick the matching overload.
    about.StaticOperation("SetUIImage",
                          [](Object ui, Text bundle, Text name) { UIManager::SetUIImage(ui, bundle, name); });
    about.StaticOperation("SetUIImage",
                          [](Object ui, std::shared_ptr<Texture> texture) { UIManager::SetUIImage(ui, texture); });
    about.StaticOperation("SetUIImage", [](Object from, Object to) { UIManager::SetUIImage(from, to); });
    about.StaticOperation("GetRawImageTexture", &UIManager::GetRawImageTexture);
    about.StaticOperation("GetImageTexture", &UIManager::GetImageTexture);
    about.StaticOperation("SetUIText", &UIManager::SetUIText);
    about.StaticOperation("SetChildUIText", &UIManager::SetChildUIText);
    about.StaticOperation("SetUITextColor", &UIManager::SetUITextColor);
    about.StaticOperation("SetImageColour", &UIManager::SetImageColour);
    about.StaticOperation("SetToggleIsOn", &UIManager::SetToggleIsOn);
    about.StaticOperation("SetChildToggleIsOn", &UIManager::SetChildToggleIsOn);
    about.StaticOperation("SetUIParent", &UIManager::SetUIParent);
    about.StaticOperation("SetRectTransformAnchored", &UIManager::SetRectTransformAnchored);
    about.StaticOperation("AddLuabehavoiurClick", &UIManager::AddLuabehavoiurClick);
    about.StaticOperation("AddLuabehaviourValueChanged", [] {});
    about.StaticOperation("AddLuabehaviourDropdownValueChanged", [] {});
    about.StaticOperation("SetVerticalLayoutCell", &UIManager::SetVerticalLayoutCell);
    about.StaticOperation("SetEnter", &UIManager::SetEnter);
    about.StaticOperation("SetGridLayoutGroupCenter", &UIManager::SetGridLayoutGroupCenter);
    about.StaticOperation("SetGridLayoutGroupSpaceing", &UIManager::SetGridLayoutGroupSpaceing);
    about.StaticOperation("SetVerticalLayoutGroupCenter", &UIManager::SetVerticalLayoutGroupCenter);
    about.StaticOperation("SetHorizontalLayoutGroupCenter", &UIManager::SetHorizontalLayoutGroupCenter);
    about.Operation("RenderGameObject", &UIManager::RenderGameObject);
    // The shorter form for scripts. Default arguments are not part of a method pointer's type, so
    // the binding above takes the full parameter list, while this call lets the compiler fill in
    // the rest.
    about.Operation("RenderGameObject", [](UIManager& views, Object object, Text name, int width, int height) {
        return views.RenderGameObject(object, name, width, height);
    });
    about.Operation("ReleaseRenderTexture", &UIManager::ReleaseRenderTexture);
    about.StaticOperation("PlayAnimatorState", &UIManager::PlayAnimatorState);
}

void DescribeTweens(ClassDescription<UIManager>& about) {
    about.StaticOperation("TweenLocalMoveInSine", &UIManager::TweenLocalMoveInSine);
    // Lets scripts pass three numbers instead of building a vector: 0, 5, 0 and 0.3 become the
    // target {0, 5, 0} and 0.3 seconds.
    about.StaticOperation("TweenLocalMoveInSine", [](Object object, float x, float y, float z, float seconds) {
        return UIManager::TweenLocalMoveInSine(object, {x, y, z}, seconds);
    });
    about.StaticOperation("TweenLocalRotateInSine", &UIManager::TweenLocalRotateInSine);
    about.StaticOperation("TweenLocalRotateInSine", [](Object object, float x, float y, float z, float seconds) {
        return UIManager::TweenLocalRotateInSine(object, {x, y, z}, seconds);
    });
    about.StaticOperation("TweenLocalMoveLinear", &UIManager::TweenLocalMoveLinear);
    about.StaticOperation("TweenLocalRotateLinear", &UIManager::TweenLocalRotateLinear);
    about.StaticOperation("TweenAnchor2DMove", &UIManager::TweenAnchor2DMove);
    // For scripts that hold the RectTransform rather than its object; Owner() leads back to the
    // object that the method expects.
    about.StaticOperation("TweenAnchor2DMove", [](RectTransform& rc, float x, float y, float deltaTime) {
        return UIManager::TweenAnchor2DMove(&rc.Owner(), x, y, deltaTime);
    });
    about.StaticOperation("TweenAnchor3DMove", &UIManager::TweenAnchor3DMove);
    about.StaticOperation("TweenAnchor3DMove", [](RectTransform& rc, float x, float y, float z, float deltaTime) {
        return UIManager::TweenAnchor3DMove(&rc.Owner(), x, y, z, deltaTime);
    });
    about.StaticOperation("TweenFade", &UIManager::TweenFade);
    about.StaticOperation("TweenScale", &UIManager::TweenScale);
    about.StaticOperation("TweenFOV", &UIManager::TweenFOV);
    // Can be completed by the handle of one tween or by the object; `withCall` is passed on
    // unchanged in both forms.
    about.StaticOperation("TweenComplete",
                          [](TweenHandle tween, bool withCall) { UIManager::TweenComplete(tween, withCall); });
    about.StaticOperation("TweenComplete",
                          [](Object object, bool withCall) { UIManager::TweenComplete(object, withCall); });
    about.StaticOperation("TweenIsPlaying", &UIManager::TweenIsPlaying);
    about.StaticOperation("TweenPlayAll", &UIManager::TweenPlayAll);
    about.StaticOperation("ShowUIScale", &UIManager::ShowUIScale);
    about.StaticOperation("HideUIScale", &UIManager::HideUIScale);
    about.StaticOperation("DestroyUIScale", &UIManager::DestroyUIScale);

    // From here on the bindings work on the tween itself instead of going through a method of the
    // manager, so a handle that is used passes through Given first.
    about.StaticOperation("TweenSetAutoKill",
                          [](TweenHandle tween, bool autoKill) { Given(tween).SetAutoKill(autoKill); });
    about.StaticOperation("TweenPause", [](TweenHandle tween) { Given(tween).Pause(); });
    about.StaticOperation("TweenLoops", [](TweenHandle tween, int loopTime) { Given(tween).SetLoops(loopTime); });
    about.StaticOperation("TweenFullPosition", [](TweenHandle tween) { return Given(tween).Elapsed(); });
    // The flag chooses between the length with loops counted in and the length without them.
    about.StaticOperation("TweenDuration", [](TweenHandle tween, bool includeLoops) {
        return includeLoops ? Given(tween).DurationWithLoops() : Given(tween).Duration();
    });
    about.StaticOperation("TweenOnComplete", [](TweenHandle tween, Function function) {
        // An empty function is skipped before the handle is looked at, so such a call does nothing
        // and does not throw, even for a null tween.
        if (function) Given(tween).OnComplete(WhenDone(function));
    });

    about.StaticOperation("TweenCreateSequence", [] { return Tweens::Sequence(); });
    // Despite its name this restarts the sequence, so one that is halfway through begins again
    // instead of playing on.
    about.StaticOperation("TweenSequencePlayForward", [](SequenceHandle sequence) { Given(sequence).Restart(); });
    // This and the two appends below return what the sequence returns, so a script can go on
    // building from the result.
    about.StaticOperation("TweenSequenceInsert", [](SequenceHandle sequence, float atPosition, TweenHandle tween) {
        return Given(sequence).Insert(atPosition, tween);
    });
    about.StaticOperation("TweenSequenceAppend",
                          [](SequenceHandle sequence, TweenHandle tween) { return Given(sequence).Append(tween); });
    about.StaticOperation("TweenSequenceAppendInterval", [](SequenceHandle sequence, float interval) {
        return Given(sequence).AppendInterval(interval);
    });
    about.StaticOperation("TweenSequenceAppendCallback", [](SequenceHandle sequence, Function function) {
        // Without a function the same handle comes back, so a script that chains its calls can
        // carry on. Given is not reached then, and a null sequence is returned as null.
        return function ? Given(sequence).AppendCallback(WhenDone(function)) : sequence;
    });
    about.StaticOperation("TweenKillSequence", [](SequenceHandle sequence, bool complete) {
        // Completing has to come before Kill, which ends the sequence. With `complete` false it is
        // killed where it stands. A null handle throws either way.
        if (complete) Given(sequence).Complete();
        Given(sequence).Kill();
    });
}

}  // namespace

// ForScripts comes before the entries that scripts are to reach. Most of these are called on an
// object, which scripts get from `instance`.
void UIManager::Describe(ClassDescription<UIManager>& about) {
    about.ForScripts();
    about.StaticProperty("instance", &UIManager::instance);
    // Scripts use the short name, but what runs is DestoryByScript.
    about.StaticOperation("Destory", &UIManager::DestoryByScript);
    DescribeRoot(about);
    DescribeViews(about);
    DescribeControls(about);
    DescribeTweens(about);
}
