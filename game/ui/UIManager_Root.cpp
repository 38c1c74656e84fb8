// The tree that all views hang in: camera, canvas, layers.
#include "engine/audio/Audio.h"
#include "engine/audio/SoundEmitter.h"
#include "engine/render/Camera.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Raycaster.h"
#include "game/core/AudioCommon.h"
#include "game/core/GameConfig.h"
#include "game/ui/UIManager.h"

using AudioSounds::AudioCommon;

namespace {

constexpr int maskSortingOrder = 99;  ///< above everything on the main canvas

// Gives a camera and canvas that were found in the scene the same depth, clear mode and link that
// CreateUICamera and CreateCanvas give to new ones, since FindOrCreate leaves found objects as
// they are.
void AttachToCamera(Canvas& canvas, Camera& camera) {
    camera.depth = 100;
    camera.clearMode = ClearMode::Depth;
    canvas.worldCamera = &camera;
}

// `create` runs only when `parent` has no such child, so an object that the scene brings along
// keeps its own settings. `parent` must not be null.
Ref<SceneObject> FindOrCreate(SceneObject* parent, const char* name, Ref<SceneObject> (*create)(SceneObject*)) {
    Ref<SceneObject> found = parent->Place().Find(name);
    return found ? found : create(parent);
}

/// As one shot: what is pressed may close its view.
void PlayPressSound(SceneObject& control) {
    Ref<SoundEmitter> emitter = control.GetComponent<SoundEmitter>();
    // A control without an emitter, or with a path that is no valid event, is pressed in silence.
    if (emitter && AudioCommon::IsValidEvent(emitter->EventPath()))
        Audio::PlayOnce(emitter->EventPath(), AudioCommon::SoundVolume());
}

}  // namespace

void UIManager::Init(SceneObject* uiRoot) {
    root = uiRoot;
    Control::Pressed = &PlayPressSound;
    cameraObject = FindOrCreate(uiRoot, "UICamera", CreateUICamera);
    // Has to be asked before the next line, after which there is a canvas in either case.
    bool hadCanvas = bool(cameraObject->Place().Find("Canvas"));
    canvasObject = FindOrCreate(cameraObject.Get(), "Canvas", CreateCanvas);
    // Only a canvas made here sets the resolution; with one that was found, `resolution` stays as
    // it was.
    if (!hadCanvas) resolution = canvasScreen();
    eventObject = FindOrCreate(cameraObject.Get(), "EventSystem", CreateEventSystem);

    auto addLayer = [this](GameLayer layer, const char* name) {
        Ref<SceneObject> made = SceneObject::CreateRect(name, &canvasObject->Place());
        // A camera from CreateUICamera draws nothing but its own layer, so what hangs below the
        // canvas has to share it.
        made->SetLayer(cameraObject->Layer());
        made->Rect().Stretch();
        layers[int(layer)] = made;
    };
    addLayer(GameLayer::PANEL, "PanelLayer");
    addLayer(GameLayer::DIALOG, "DialogLayer");
    // A root of this name stops with the panel and dialog layers.
    if (uiRoot->Name() == "GameTest") {
        AttachToCamera(*canvasObject->GetComponent<Canvas>(), *cameraObject->GetComponent<Camera>());
        return;
    }
    // In this order among the canvas's children: later ones are drawn over earlier ones.
    layers[int(GameLayer::MASK)] = CreateMaskLayer(canvasObject.Get());
    addLayer(GameLayer::GUIDE, "GuideLayer");
    addLayer(GameLayer::TIP, "TipLayer");
    addLayer(GameLayer::CONSOLE, "ConsoleLayer");
}

// Makes only the layers and relies on canvasObject, which it dereferences unchecked. The guide is
// added last here, so among its siblings it comes after the tips and the console, not before them
// as in the other Init.
void UIManager::Init() {
    auto addLayer = [this](GameLayer layer, const char* name) {
        layers[int(layer)] = SceneObject::CreateRect(name, &canvasObject->Place());
    };
    addLayer(GameLayer::PANEL, "PanelLayer");
    addLayer(GameLayer::DIALOG, "DialogLayer");
    layers[int(GameLayer::MASK)] = CreateMaskLayer(canvasObject.Get());
    addLayer(GameLayer::TIP, "TipLayer");
    addLayer(GameLayer::CONSOLE, "ConsoleLayer");
    addLayer(GameLayer::GUIDE, "GuideLayer");
}

Ref<SceneObject> UIManager::CreateUICamera(SceneObject* parent) {
    Ref<SceneObject> made = SceneObject::Create("UICamera", parent ? &parent->Place() : nullptr);
    made->SetLayer(GameConfig::LayerUI);
    Camera& camera = made->AddComponent<Camera>();
    camera.depth = 100;
    camera.fieldOfView = 13;
    camera.clearMode = ClearMode::Depth;
    camera.usesOcclusionCulling = false;
    camera.cullingMask = LayerBit(GameConfig::LayerUI);
    return made;
}

Ref<SceneObject> UIManager::CreateCanvas(SceneObject* parent) {
    Ref<SceneObject> made = SceneObject::CreateRect("Canvas", parent ? &parent->Place() : nullptr);
    Canvas& canvas = made->AddComponent<Canvas>();
    made->AddComponent<Raycaster>();
    // Without a parent there is no layer or camera to take over, so the caller has to set both.
    if (!parent) return made;
    made->SetLayer(parent->Layer());
    canvas.worldCamera = parent->GetComponent<Camera>();
    return made;
}

/// Input reaches the controls without one; views and the garage know it by its name.
Ref<SceneObject> UIManager::CreateEventSystem(SceneObject* parent) {
    return SceneObject::Create("EventSystem", parent ? &parent->Place() : nullptr);
}

Ref<SceneObject> UIManager::CreateMaskLayer(SceneObject* parent) {
    Ref<SceneObject> made = SceneObject::CreateRect("MaskLayer", &parent->Place());
    made->SetLayer(parent->Layer());
    made->Rect().Stretch();
    Canvas& canvas = made->AddComponent<Canvas>();
    // With sorting of its own, the mask's place no longer depends on its position among the
    // canvas's children.
    canvas.SetOverrideSorting(true);
    canvas.SetSortingOrder(maskSortingOrder);
    made->AddComponent<Raycaster>();
    return made;
}

Ref<SceneObject> UIManager::GetLayer(GameLayer layer) const {
    // The number is checked before it is used as an index: -1 or layerCount gives null instead of
    // a read outside the array.
    return int(layer) >= 0 && int(layer) < layerCount ? layers[int(layer)] : nullptr;
}

// If the layer does not exist, the child silently stays where it was. Otherwise its local
// placement is kept and from then on counts from the layer.
void UIManager::AddChild(SceneObject* child, GameLayer layer) {
    if (Ref<SceneObject> parent = GetLayer(layer)) child->Place().SetParentKeepLocal(&parent->Place());
}

// Gives a default Vector2 as long as there is no canvas, so it can be called before Init.
Vector2 UIManager::canvasScreen() const {
    Ref<Canvas> canvas = canvasObject ? canvasObject->GetComponent<Canvas>() : nullptr;
    return canvas ? canvas->referenceSize : Vector2();
}
