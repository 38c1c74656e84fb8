/*
 * Converts between screen pixels, the camera's view and canvas units. The canvas and the
 * interface's camera are looked up by name at first use and kept; a failed lookup is tried again
 * at the next call. The conversions go on without them, with a size or a view position of zero.
 */
#include "game/ui/UIUtil.h"

#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/scene/RectTransform.h"

Ref<SceneObject> UIUtil::FindObject(const std::string& name, SceneObject* fatherNode) const {
    Ref<SceneObject> found = fatherNode ? fatherNode->Place().Find(name) : SceneObject::Find(name);
    if (!found) Log::Error("你想寻找的物体名字：" + name + "获取组件不存在，请自行检查");
    return found;
}

Ref<RectTransform> UIUtil::RectCanvas() {
    if (rectCanvas) return rectCanvas;
    Ref<SceneObject> canvas = FindObject("Canvas", nullptr);
    return rectCanvas = canvas ? &canvas->Rect() : nullptr;
}

Ref<Camera> UIUtil::UiCamera() {
    if (!uiCamera) uiCamera = GetComponentFromName<Camera>("UICamera");
    return uiCamera;
}

Vector2 UIUtil::ScreenPosToCanvasPos(Vector2 screenPos) {
    Ref<RectTransform> canvas = RectCanvas();
    Ref<Camera> camera = UiCamera();
    Vector2 size = canvas ? canvas->Size() : Vector2();
    Vector2 viewport =
        camera ? Vector2{screenPos.x / camera->PixelSize().x, screenPos.y / camera->PixelSize().y} : Vector2();
    // In a 1920 x 1080 view with a 1280 x 720 canvas, (480, 270) is a share of 0.25 each way and
    // becomes (320, 540): y is flipped.
    return size * Vector2{viewport.x, 1 - viewport.y};
}

Vector3 UIUtil::GetUIRelativeCanvasPosition(SceneObject& ui, float x, float y) {
    // Written as a negation so that NaN is refused too.
    if (!(x >= 0 && x <= 1)) {
        Log::Error("要获取的x，设定范围：[0,1]，你传递的数值x:" + ToText(x) + "不符合");
        return {};
    }
    if (!(y >= 0 && y <= 1)) {
        Log::Error("要获取的y，设定范围：[0,1]，你传递的数值y:" + ToText(y) + "不符合");
        return {};
    }
    Ref<RectTransform> canvas = RectCanvas();
    Ref<Camera> camera = UiCamera();
    Vector2 viewport;
    if (camera) {
        Vector3 seen = camera->WorldToViewport(ui.Place().Position());
        viewport = {seen.x, seen.y};
    }
    const RectTransform& rect = ui.Rect();
    Vector2 size = canvas ? canvas->Size() : Vector2();
    // The object's position is that of its pivot, so the offset is counted from there: with the
    // pivot at 0.5 and a width of 100, x = 0 lies 50 to the left.
    Vector2 place = size * viewport + rect.Size() * (Vector2{x, y} - rect.Pivot());
    return {place.x, place.y, 0};
}

Rect UIUtil::GetScreenUIRect(SceneObject& uiTrn) {
    Vector3 corner = GetUIRelativeCanvasPosition(uiTrn, 0, 1);
    Vector2 size = uiTrn.Rect().Size();
    return {corner.x, corner.y, size.x, size.y};
}
