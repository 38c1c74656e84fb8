#include "game/ui/UIDepth.h"

#include "engine/classes/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Raycaster.h"

void UIDepth::Describe(ClassDescription<UIDepth>& about) {
    about.ForScripts();
    about.Field("sortingOrder", &UIDepth::sortingOrder);
    about.Field("isUI", &UIDepth::isUI);
    about.Field("Interactable", &UIDepth::Interactable);
    about.Operation("ResetSortingOrder", &UIDepth::ResetSortingOrder);
}

namespace {

template <class T>
void Remove(SceneObject& object) {
    if (Ref<T> found = object.GetComponent<T>()) SceneObject::DestroyAtOnce(*found);
}

}  // namespace

void UIDepth::ResetSortingOrder() {
    if (!isUI) {
        Remove<Canvas>(Owner());
        for (Ref<Renderer> renderer : Owner().GetComponentsInTree<Renderer>()) renderer->sortingOrder = sortingOrder;
        return;
    }
    Canvas& canvas = Owner().GetOrAddComponent<Canvas>();
    canvas.SetOverrideSorting(true);
    canvas.SetSortingOrder(sortingOrder);
    if (Interactable) Owner().GetOrAddComponent<Raycaster>();
    else Remove<Raycaster>(Owner());
}
