#pragma once

#include <string>

#include "engine/scene/SceneObject.h"
#include "game/core/Game.h"
#include "game/core/Singleton.h"

namespace engine {
class Camera;
class RectTransform;
}  // namespace engine

/// Where controls lie on the screen, in canvas units.
class UIUtil final : public Singleton<UIUtil> {
public:
    /// Of an object by name, or of the object at that path below `fatherNode`. Null, with a log line, when missing.
    template <class T>
    Ref<T> GetComponentFromName(const std::string& gameObjectName, SceneObject* fatherNode = nullptr) {
        Ref<SceneObject> found = FindObject(gameObjectName, fatherNode);
        return found ? found->template GetComponent<T>() : nullptr;
    }
    Ref<RectTransform> RectCanvas();
    Ref<Camera> UiCamera();

    Vector2 ScreenPosToCanvasPos(Vector2 screenPos);  ///< from the upper left corner, y down
    /// The point at these shares of the control's rectangle, from the canvas's lower left corner, y up.
    Vector3 GetUIRelativeCanvasPosition(SceneObject& ui, float x, float y);
    /// x and y are its upper left corner, from the canvas's lower left; it reaches down from there.
    Rect GetScreenUIRect(SceneObject& uiTrn);

private:
    Ref<SceneObject> FindObject(const std::string& name, SceneObject* fatherNode) const;
    Ref<RectTransform> rectCanvas;
    Ref<Camera> uiCamera;
};
