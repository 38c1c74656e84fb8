// Fades and switches off everything below it at once.
#pragma once

#include "engine/scene/Component.h"

namespace engine {

class CanvasGroup final : public Component {
public:
    static void Describe(ClassDescription<CanvasGroup>& about);

    float Alpha() const { return alpha; }
    void SetAlpha(float value);
    bool IsInteractable() const { return interactable; }
    void SetInteractable(bool value);
    bool blocksRaycasts = true;       ///< off: clicks go through
    bool ignoreParentGroups = false;  ///< groups above have no say below this one

    /// No running group at or above `place` switches its controls off.
    static bool AllowsUse(const Transform& place);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    float alpha = 1;
    bool interactable = true;
};

}  // namespace engine
