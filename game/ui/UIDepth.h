#pragma once

#include "game/core/Game.h"

/// Gives a part of a view its own place in the drawing order, whatever its place among its siblings.
class UIDepth final : public Component {
public:
    static void Describe(ClassDescription<UIDepth>& about);

    int sortingOrder = 0;
    bool isUI = false;          ///< controls; else 3D things shown in the view
    bool Interactable = false;  ///< takes clicks

    void ResetSortingOrder();
    void OnStart() override { ResetSortingOrder(); }
};
