/*
 * Describes two fields by name and, on start, fills an empty car reference from its own object;
 * one set earlier is kept.
 */
#include "game/physics/CarCenterOfMassGizmo.h"

#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/physics/CarDynamicSystem.h"

void CarCenterOfMassGizmo::Describe(ClassDescription<CarCenterOfMassGizmo>& about) {
    about.Field("carCtrl", &CarCenterOfMassGizmo::carCtrl);
    about.Field("ShowColor", &CarCenterOfMassGizmo::ShowColor);
}

void CarCenterOfMassGizmo::OnStart() {
    if (!carCtrl) carCtrl = GetComponent<CarDynamicSystem>();
}
