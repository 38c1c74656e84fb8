// Marks a car of the kinematic model for whoever edits it; does nothing in the game.
#pragma once

#include "game/core/Game.h"

class CarDynamicSystem;

class CarCenterOfMassGizmo final : public Component {
public:
    static void Describe(ClassDescription<CarCenterOfMassGizmo>& about);
    void OnStart() override;

    Ref<CarDynamicSystem> carCtrl;  ///< the one on its own object unless set
    Color ShowColor;                ///< white unless set
};
