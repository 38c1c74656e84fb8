#include "engine/ui/CanvasGroup.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"

namespace engine {

void CanvasGroup::Describe(ClassDescription<CanvasGroup>& about) {
    about.ForScripts();
    about.Property("alpha", &CanvasGroup::Alpha, &CanvasGroup::SetAlpha);
    about.Property("interactable", &CanvasGroup::IsInteractable, &CanvasGroup::SetInteractable);
    about.Field("blocksRaycasts", &CanvasGroup::blocksRaycasts);
    about.Field("ignoreParentGroups", &CanvasGroup::ignoreParentGroups);
}

void CanvasGroup::SetAlpha(float value) {
    value = Clamp01(value);
    if (value == alpha) return;
    alpha = value;
    Canvas::MarkStructure();
}

void CanvasGroup::SetInteractable(bool value) {
    if (value == interactable) return;
    interactable = value;
    if (IsRunning()) Control::RefreshBelow(Owner());
}

bool CanvasGroup::AllowsUse(const Transform& place) {
    for (const Transform* at = &place; at; at = at->Parent()) {
        Ref<CanvasGroup> group = at->Owner().GetComponent<CanvasGroup>();
        if (!group || !group->IsRunning()) continue;
        if (!group->interactable) return false;
        if (group->ignoreParentGroups) return true;
    }
    return true;
}

void CanvasGroup::OnEnabled() {
    Canvas::MarkStructure();
    if (!interactable) Control::RefreshBelow(Owner());
}
void CanvasGroup::OnDisabled() {
    Canvas::MarkStructure();
    if (!interactable) Control::RefreshBelow(Owner());
}

}  // namespace engine
