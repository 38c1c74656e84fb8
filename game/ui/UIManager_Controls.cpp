// Small operations on the controls of a view.
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/core/AssetManager.h"
#include "game/ui/LuaBehaviour.h"
#include "game/ui/RTTManager.h"
#include "game/ui/UIManager.h"

namespace {

template <class T>
Ref<T> ControlOf(SceneObject* object) {
    return object ? object->GetComponent<T>() : nullptr;
}

Vector2 SizeOf(SceneObject* object) { return object && object->Place().IsRect() ? object->Rect().Size() : Vector2(); }

/// What is left of `length` on either side of the items, in whole units.
int Margin(float length, int itemNum, float itemLength, float spacing) {
    return int(length - itemNum * itemLength - (itemNum - 1) * spacing) / 2;
}

Delegate<> WhenDone(const UIManager::Function& function) {
    if (!function) return {};
    return [function] { function->Call({}); };
}

/// On real time: views come and go also over a race that stands still.
UIManager::TweenHandle ScaleView(SceneObject& view, float size, float seconds) {
    Tweens::Kill(view.Place());  // one that still shrinks it would hide it at its end
    return Tweens::Scale(view.Place(), size, seconds)->SetUnscaled(true);
}

}  // namespace

// --- finding and making ---------------------------------------------------------------------------------------------

Ref<SceneObject> UIManager::FindChild(SceneObject* trans, const std::string& childName) {
    if (!trans) return nullptr;
    if (Ref<SceneObject> direct = trans->Place().Find(childName)) return direct;
    for (Transform* child : trans->Place().Children())
        if (Ref<SceneObject> found = FindChild(&child->Owner(), childName)) return found;
    return nullptr;
}

Ref<SceneObject> UIManager::CreateImage(const std::string& imgName) {
    Ref<SceneObject> made = SceneObject::CreateRect(imgName);
    made->AddComponent<RawImage>();
    return made;
}

// --- pictures, texts, switches --------------------------------------------------------------------------------------

void UIManager::SetUIImage(SceneObject* ui, const std::string& imgAssetBundle, const std::string& imgName) {
    if (imgAssetBundle.empty()) return Log::Error("UIManager.SetUIImage failed! - imgAssetBundle is null or empty!");
    if (imgName.empty()) return Log::Error("UIManager.SetUIImage failed! - imgName is null or empty!");
    Ref<RawImage> image = ControlOf<RawImage>(ui);
    if (!image) return;
    if (auto texture = AssetManager::LoadAsset<Texture>(imgAssetBundle, imgName)) image->SetTexture(texture);
}

void UIManager::SetUIImage(SceneObject* ui, std::shared_ptr<Texture> texture) {
    if (Ref<RawImage> image = ControlOf<RawImage>(ui)) image->SetTexture(std::move(texture));
}

void UIManager::SetUIImage(SceneObject* srcObj, SceneObject* desObj) {
    Ref<RawImage> from = ControlOf<RawImage>(srcObj), to = ControlOf<RawImage>(desObj);
    if (!from || !to) return;
    to->SetTexture(from->Texture());
    to->SetUvRect(from->UvRect());
}

std::shared_ptr<Texture> UIManager::GetRawImageTexture(SceneObject* ui) {
    Ref<RawImage> image = ControlOf<RawImage>(ui);
    return image ? image->Texture() : nullptr;
}

std::shared_ptr<Texture> UIManager::GetImageTexture(SceneObject* ui) {
    Ref<Image> image = ControlOf<Image>(ui);
    return image && image->Sprite() ? image->Sprite()->texture : nullptr;
}

void UIManager::SetUIText(SceneObject* UI, const std::string& strText) {
    if (Ref<Text> text = ControlOf<Text>(UI)) text->SetText(strText);
}

void UIManager::SetChildUIText(SceneObject* parentUI, const std::string& strChild, const std::string& strText) {
    if (parentUI) SetUIText(parentUI->Place().Find(strChild).Get(), strText);
}

void UIManager::SetUITextColor(SceneObject* UI, Color colour) {
    if (Ref<Text> text = ControlOf<Text>(UI)) text->SetColor(colour);
}

void UIManager::SetImageColour(SceneObject* image, float R, float G, float B) {
    if (Ref<RawImage> control = ControlOf<RawImage>(image)) control->SetColor({R / 255, G / 255, B / 255});
}

void UIManager::SetToggleIsOn(SceneObject* ui, bool bIsOn) {
    if (Ref<Toggle> toggle = ControlOf<Toggle>(ui)) toggle->SetIsOn(bIsOn);
}

void UIManager::SetChildToggleIsOn(SceneObject* ui, const std::string& childName, bool bIsOn) {
    if (ui) SetToggleIsOn(ui->Place().Find(childName).Get(), bIsOn);
}

void UIManager::SetUIParent(SceneObject* ui, SceneObject* parent, bool bWorldPosStay) {
    if (!ui) return;
    Transform* place = parent ? &parent->Place() : nullptr;
    if (bWorldPosStay) ui->Place().SetParent(place);
    else ui->Place().SetParentKeepLocal(place);
}

void UIManager::SetRectTransformAnchored(SceneObject* ui, Vector2 pos, Vector3 pos3D, Vector3 localScale) {
    if (!ui || !ui->Place().IsRect()) return;
    ui->Rect().SetAnchoredPosition(pos);
    ui->Rect().SetAnchoredPosition3D(pos3D);
    ui->Rect().SetLocalScale(localScale);
}

void UIManager::AddLuabehavoiurClick(SceneObject* ui, const std::string& btnName, Function func) {
    Ref<LuaBehaviour> view = ControlOf<LuaBehaviour>(ui);
    Ref<SceneObject> button = view ? ui->Place().Find(btnName) : nullptr;
    if (button) view->AddClick(button.Get(), std::move(func));
}

// --- layout groups --------------------------------------------------------------------------------------------------

void UIManager::SetVerticalLayoutCell(SceneObject* parent, SceneObject* Group, SceneObject* /*item*/) {
    if (Ref<GridLayoutGroup> grid = ControlOf<GridLayoutGroup>(Group)) grid->cellSize.y = SizeOf(parent).y;
}

void UIManager::SetEnter(SceneObject* go, SceneObject* item) {
    if (Ref<HorizontalLayoutGroup> group = ControlOf<HorizontalLayoutGroup>(go))
        group->padding.left = int(SizeOf(go).x - SizeOf(item).x) / 2;
}

void UIManager::SetGridLayoutGroupCenter(SceneObject* go, int itemNum, bool left, bool top) {
    Ref<GridLayoutGroup> grid = ControlOf<GridLayoutGroup>(go);
    if (!grid) return;
    Vector2 size = SizeOf(go);
    if (left) grid->padding.left = Margin(size.x - grid->padding.left, itemNum, grid->cellSize.x, grid->spacing.x);
    if (top) grid->padding.top = Margin(size.y - grid->padding.top, itemNum, grid->cellSize.y, grid->spacing.y);
}

void UIManager::SetGridLayoutGroupSpaceing(SceneObject* go) {
    Ref<GridLayoutGroup> grid = ControlOf<GridLayoutGroup>(go);
    if (!grid || grid->cellSize.y <= 0) return;
    Vector2 size = SizeOf(go);
    int rows = int(size.y / grid->cellSize.y), columns = grid->constraintCount;
    if (rows <= 1 || columns <= 1) return;
    grid->spacing = {(size.x - grid->padding.left - columns * grid->cellSize.x) / (columns - 1),
                     (size.y - grid->padding.top - rows * grid->cellSize.y) / (rows - 1)};
}

void UIManager::SetVerticalLayoutGroupCenter(SceneObject* go, SceneObject* item, int itemNum) {
    if (Ref<VerticalLayoutGroup> group = ControlOf<VerticalLayoutGroup>(go))
        group->padding.top = Margin(SizeOf(go).y, itemNum, SizeOf(item).y, group->spacing);
}

void UIManager::SetHorizontalLayoutGroupCenter(SceneObject* go, SceneObject* item, int itemNum) {
    if (Ref<HorizontalLayoutGroup> group = ControlOf<HorizontalLayoutGroup>(go))
        group->padding.left = Margin(SizeOf(go).x, itemNum, SizeOf(item).x, group->spacing);
}

// --- movement -------------------------------------------------------------------------------------------------------

UIManager::TweenHandle UIManager::TweenLocalMoveInSine(SceneObject* obj, Vector3 localPosition, float deltaTime,
                                                       Function fnc) {
    return TweenLocalMoveLinear(obj, localPosition, deltaTime, std::move(fnc))->SetEase(Ease::InSine)->Pause();
}

UIManager::TweenHandle UIManager::TweenLocalRotateInSine(SceneObject* obj, Vector3 localRotation, float deltaTime,
                                                         Function fnc) {
    return TweenLocalRotateLinear(obj, localRotation, deltaTime, std::move(fnc))->SetEase(Ease::InSine)->Pause();
}

UIManager::TweenHandle UIManager::TweenLocalMoveLinear(SceneObject* obj, Vector3 localPosition, float deltaTime,
                                                       Function fnc) {
    return Tweens::LocalMove(Ref(obj)->Place(), localPosition, deltaTime)->OnComplete(WhenDone(fnc));
}

UIManager::TweenHandle UIManager::TweenLocalRotateLinear(SceneObject* obj, Vector3 localRotation, float deltaTime,
                                                         Function fnc) {
    return Tweens::LocalRotate(Ref(obj)->Place(), localRotation, deltaTime)->OnComplete(WhenDone(fnc));
}

UIManager::TweenHandle UIManager::TweenAnchor2DMove(SceneObject* rc, float x, float y, float deltaTime) {
    return Tweens::AnchoredMove(Ref(rc)->Rect(), {x, y}, deltaTime)->Pause();
}

UIManager::TweenHandle UIManager::TweenAnchor3DMove(SceneObject* rc, float x, float y, float z, float deltaTime) {
    return Tweens::AnchoredMove3D(Ref(rc)->Rect(), {x, y, z}, deltaTime)->Pause();
}

UIManager::TweenHandle UIManager::TweenFade(SceneObject* obj, float endValue, float duration, Function fnc) {
    Ref<Image> image = ControlOf<Image>(obj);
    return image ? Tweens::Fade(*image, endValue, duration)->OnComplete(WhenDone(fnc)) : nullptr;
}

UIManager::TweenHandle UIManager::TweenScale(SceneObject* obj, float endValue, float duration, Function fnc) {
    return Tweens::Scale(Ref(obj)->Place(), endValue, duration)->OnComplete(WhenDone(fnc));
}

UIManager::TweenHandle UIManager::TweenFOV(Camera* cam, float endValue, float duration, Function fnc) {
    return cam ? Tweens::FieldOfView(*cam, endValue, duration)->OnComplete(WhenDone(fnc)) : nullptr;
}

void UIManager::TweenComplete(TweenHandle tween, bool bWithCallBack) {
    if (!tween) return;
    if (bWithCallBack) tween->Complete();
    else tween->CompleteSilently();
}

void UIManager::TweenComplete(SceneObject* obj, bool bWithCallBack) {
    if (!obj) return;
    if (bWithCallBack) Tweens::Complete(obj->Place());
    else Tweens::CompleteSilently(obj->Place());
}

bool UIManager::TweenIsPlaying(SceneObject* obj) { return obj && Tweens::IsTweening(obj->Place()); }
void UIManager::TweenPlayAll() { Tweens::PlayAll(); }

void UIManager::ShowUIScale(SceneObject* ui, float timeDelta) {
    if (!ui) return;
    ui->Place().SetLocalScale({});
    ui->SetActive(true);
    ScaleView(*ui, 1, timeDelta);
}

void UIManager::HideUIScale(SceneObject* ui, float timeDelta) {
    if (ui) ScaleView(*ui, 0, timeDelta)->OnComplete([view = Ref(ui)] { view->SetActive(false); });
}

void UIManager::DestroyUIScale(const std::string& name, float timeDelta) {
    if (Ref<SceneObject> view = instance()->GetUI(name))
        ScaleView(*view, 0, timeDelta)->OnComplete([name] { instance()->DestroyUI(name); });
}

// --- 3D objects -----------------------------------------------------------------------------------------------------

std::shared_ptr<RenderTexture> UIManager::RenderGameObject(SceneObject* gameObj, const std::string& rttName, int width,
                                                           int height, Camera* renderCamera, int renderLayer) {
    return rttManager->RenderGameObject(*Ref(gameObj), rttName, width, height, renderCamera, renderLayer);
}

void UIManager::ReleaseRenderTexture(const std::string& rttName) { rttManager->ReleaseRenderTexture(rttName); }

Ref<Animator> UIManager::PlayAnimatorState(SceneObject* gameObject, float normalizedTime, int layerIndex) {
    Ref<Animator> animator = ControlOf<Animator>(gameObject);
    if (animator) animator->Play(animator->CurrentState(layerIndex), 0, normalizedTime);
    return animator;
}
