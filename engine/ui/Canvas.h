// Draws the graphics below it. A root canvas stands in front of its camera and fills the camera's picture; its rectangle
// counts in units of the reference size, whatever the window's resolution. A canvas below another one takes part in its
// parent's space and may have an order of its own.
#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {

class Camera;
class Graphic;
class RectTransform;

class Canvas final : public Component {
public:
    static void Describe(ClassDescription<Canvas>& about);

    // root canvases
    Ref<Camera> worldCamera;        ///< empty: straight onto the screen, above all cameras
    float planeDistance = 100;      ///< from the camera
    Vector2 referenceSize{1334, 750};  ///< size of the rectangle on a screen of that shape
    float matchWidthOrHeight = 0;   ///< 0 keeps the reference width, 1 the height

    // nested canvases
    bool overrideSorting = false;
    /// Canvases and 3D renderers inside views share one order; higher ones lie on top.
    int SortingOrder() const;
    void SetSortingOrder(int order);

    bool IsRoot() const;
    Canvas& Root();
    RectTransform& Rect() const;
    Camera* EventCamera();    ///< through which points are seen: the root's
    float ScaleFactor();      ///< screen pixels per unit

    static const std::vector<Canvas*>& All();  ///< the running ones, oldest first

    void MarkDirty();  ///< the next frame collects its graphics anew

    void OnEnabled() override;
    void OnDisabled() override;

    // for the frame loop
    static void UpdateAll();  ///< sizes, layout groups, and the meshes of what changed

private:
    int sortingOrder = 0;
};

}  // namespace engine
