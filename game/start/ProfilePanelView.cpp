#include "game/start/ProfilePanelView.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/ui/Text.h"
#include "game/cars/BaseCar.h"
#include "game/core/RaceState.h"
#include "game/physics/CarDynamicSystem.h"

void ProfilePanelView::Describe(ClassDescription<ProfilePanelView>& about) {
    about.Field("txtFps", &ProfilePanelView::txtFps);
    about.Field("txtMem", &ProfilePanelView::txtMem);
    about.Field("txtDebug", &ProfilePanelView::txtDebug);
}

void ProfilePanelView::OnFrame() {
    if (!txtDebug) return;
    RaceState* race = RaceState::Current();
    CarDynamicSystem* car = race && race->localCarScript ? race->localCarScript->GetCarDynamicSystem() : nullptr;
    if (!car) return txtDebug->SetText("");
    // averaged tilt of the device, then the angle of the front wheels
    txtDebug->SetText(Fixed(car->DebugData().AccerInputCollector.avgAccer.x, 2) + " " +
                      Fixed(car->CarDataCurrentFrame().carSteeringAngle, 2));
}
