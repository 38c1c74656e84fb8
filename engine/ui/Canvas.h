// Draws the graphics below it. A root canvas stands in front of its camera and fills the camera's picture; its
// rectangle counts in units of the reference size, whatever the window's resolution. A canvas below another one takes
// part in its parent's space and may have an order of its own.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class Camera;
class CanvasDrawing;
class RectTransform;

class Canvas final : public Component {
public:
    Canvas();
    ~Canvas() override;
    static void Describe(ClassDescription<Canvas>& about);

    // root canvases
    Ref<Camera> worldCamera;           ///< empty: straight onto the screen, above all cameras
    float planeDistance = 100;         ///< from the camera
    Vector2 referenceSize{1334, 750};  ///< always fits; screens of another shape add width or height

    // nested canvases
    bool OverridesSorting() const { return overrideSorting; }
    void SetOverrideSorting(bool value);
    /// Canvases and 3D renderers inside views share one order; higher ones lie on top.
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int order);

    bool IsRoot() const;
    Canvas& Root();
    RectTransform& Rect() const;
    Ref<Camera> EventCamera();  ///< through which the root is seen; empty when it lies straight on the screen
    float ScaleFactor();        ///< screen pixels per unit

    /// From a screen point in pixels to a point in the space of `place`; false when it is seen edge-on.
    bool PointOn(const Transform& place, Vector2 screenPoint, Vector2& local);

    Vector2 ScreenPoint(Vector3 world);  ///< where a point of the interface is seen, in pixels

    static const std::vector<Canvas*>& All();  ///< the running ones, lowest first as they are drawn

    /// Something appeared, vanished or changed its texture or material: canvases collect what they draw anew.
    static void MarkStructure() { ++structureVersion; }
    static uint32_t StructureVersion() { return structureVersion; }

    void OnEnabled() override;
    void OnDisabled() override;

    // for the frame loop
    static void Start();      ///< teaches the assets to read fonts and sprites
    static void LayOutAll();  ///< sizes, places and layout groups, every frame
    static void DrawAll();    ///< the triangles of what changed, before cameras draw
    static void Stop();       ///< lets go of fonts, pictures and shared materials
    CanvasDrawing& Drawing() { return *drawing; }
    void FitToView();  ///< of a root canvas: its size, and its place in front of the camera

private:
    void Draw();

    std::unique_ptr<CanvasDrawing> drawing;
    int sortingOrder = 0;
    bool overrideSorting = false;
    float scaleFactor = 1;
    static uint32_t structureVersion;
};

}  // namespace engine
