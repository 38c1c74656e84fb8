// Turns fingers, wheel and keys into events of the interface, and knows which object is selected.
#pragma once

#include <vector>

#include "engine/ui/PointerData.h"

namespace engine {

class UiEvents {
public:
    static void Describe(ClassDescription<UiEvents>& about);

    /// The topmost thing below a screen point that takes clicks, or empty.
    static Ref<SceneObject> ObjectAt(Vector2 screenPoint);
    static bool IsOverUi(int fingerId);  ///< the finger is on, or began on, something that takes clicks

    static Ref<SceneObject> Selected();
    static void Select(SceneObject* object);  ///< null selects nothing

    /// Tells the receivers of this very object; false when it has none for the kind.
    static bool Send(SceneObject& object, PointerEventKind kind, PointerData& data);
    static bool Send(SceneObject& object, PointerEventKind kind);
    /// The object itself or the nearest one above it with a receiver for the kind; empty when there is none.
    static Ref<SceneObject> FindReceiver(SceneObject* object, PointerEventKind kind);
    static void Submit(SceneObject& object) { Send(object, PointerEventKind::Submit); }  ///< as if pressed
    static void Click(SceneObject& object) { Send(object, PointerEventKind::PointerClick); }

    static float dragThreshold;  ///< pixels that a finger may move before a press becomes a drag

    // for the frame loop
    static void Start();
    static void RunFrame();
};

}  // namespace engine
